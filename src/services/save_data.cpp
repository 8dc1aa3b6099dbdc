#include "services/save_data.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <unordered_map>

#include "engine/files/save_file.h"
#include "services/background_writer.h"
#include "services/crypt.h"
#include "services/record_text.h"
#include "services/records.h"

namespace {
using Json = nlohmann::json;

/// Texts by key. They keep the order in which the keys were added.
class Texts {
public:
    using Entry = std::pair<std::string, std::string>;
    std::string* find(const std::string& key) {
        auto found = places_.find(key);
        return found == places_.end() ? nullptr : &entries_[found->second].second;
    }
    void set(const std::string& key, std::string text) {
        auto [place, isNew] = places_.emplace(key, entries_.size());
        if (isNew)
            entries_.emplace_back(key, std::move(text));
        else
            entries_[place->second].second = std::move(text);
    }
    const std::vector<Entry>& entries() const { return entries_; }

private:
    std::vector<Entry> entries_;
    std::unordered_map<std::string, size_t> places_;
};

/// What is in the save file. Empty until the file has been read.
struct Store {
    std::string path;
    Texts texts;
    /// Keys set by this game but not yet written, each with the value of `turn` when it was set.
    std::map<std::string, int> changed;
    int turn = 0;
};
std::optional<Store> savedatabase;

/// What the save file contained after the last successful write. The writer's thread sets it.
struct Written {
    std::mutex lock;
    std::optional<Store> store;
} written;
SaveData::Warning warning = SaveData::none;

BackgroundWriter& writer() {
    // Initialises the cipher before `one` exists, so that it's still there for the last write at exit.
    static const std::string first = Crypt::EncryptB("");
    static BackgroundWriter one;
    return one;
}

/// Reads the texts from the bytes of a save file. If anything in it is invalid, or a key comes twice, the whole file is
/// refused.
bool understand(const std::string& bytes, Texts& texts) {
    std::string text = Crypt::DecryptB(bytes);
    text.resize(text.find_last_not_of('\0') + 1);
    Json file = Json::parse(text, nullptr, false);
    if (!file.is_object()) return false;
    auto keys = file.find("keys"), values = file.find("values");
    if (keys == file.end() || values == file.end() || !keys->is_array() || !values->is_array()) return false;
    Texts found;
    for (size_t i = 0; i < std::min(keys->size(), values->size()); i++) {
        const Json &key = (*keys)[i], &value = (*values)[i];
        if (!key.is_string() || !value.is_string()) return false;
        std::string name = key, record = value;
        if (found.find(name) || !Json::parse(record, nullptr, false).is_object()) return false;
        found.set(name, std::move(record));
    }
    texts = std::move(found);
    return true;
}

Store load(const std::string& path) {
    files::Turn turn(path);
    Store store{path};
    std::error_code error;
    bool there = std::filesystem::exists(path, error);
    bool refused = false;
    auto found = files::readSafely(path, [&](const std::string& bytes) {
        bool good = understand(bytes, store.texts);
        refused = refused || !good;
        return good;
    });
    if (found == files::Found::previous)
        warning = SaveData::olderLoaded;
    else if (found == files::Found::nothing && (there || refused))
        warning = SaveData::nothingLoaded;
    return store;
}

/// Takes over the result of the last write: keys that were written no longer count as changed, and what another running
/// game has saved is known here, too.
void takeUpWritten(Store& ours) {
    const std::lock_guard guard(written.lock);
    const std::optional<Store> there = std::exchange(written.store, std::nullopt);
    if (!there || there->path != ours.path) return;
    for (const auto& [key, turn] : there->changed)
        if (auto own = ours.changed.find(key); own != ours.changed.end() && own->second == turn)
            ours.changed.erase(own);
    for (const auto& [key, text] : there->texts.entries())
        if (!ours.changed.contains(key)) ours.texts.set(key, text);
}

Store& store() {
    std::string path = SaveData::path();
    if (!savedatabase || savedatabase->path != path) {
        writer().finish();
        written.store.reset();  // the writer's thread is idle now
        savedatabase = load(path);
    }
    takeUpWritten(*savedatabase);
    return *savedatabase;
}

/// The text stored for a key, or null.
std::string* textUnder(const std::string& key) {
    if (key.empty()) throw std::invalid_argument("invalid key!!");
    return store().texts.find(key);
}

std::string fileText(const Texts& texts) {
    auto list = [&](std::string Texts::Entry::* part) {
        std::string all;
        for (auto& entry : texts.entries()) {
            all += all.empty() ? "" : ",";
            all += Json(entry.*part).dump(-1, ' ', false, Json::error_handler_t::replace);
        }
        return "[" + all + "]";
    };
    return "{\"keys\":" + list(&Texts::Entry::first) + ",\"values\":" + list(&Texts::Entry::second) + "}";
}

/// Writes the save file. Another running game may have saved since: its records stay, unless this game has changed
/// them, too.
bool write(Store ours) {
    files::Turn turn(ours.path);
    Texts &texts = ours.texts, there;
    std::string bytes;
    std::error_code error;
    if (files::read(ours.path, bytes) && understand(bytes, there)) {
        for (auto& [key, text] : there.entries())
            if (!ours.changed.contains(key)) texts.set(key, text);
    } else if (std::filesystem::exists(ours.path, error) && files::setAside(ours.path).empty()) {
        return false;  // or the damaged file would replace the good backup
    }
    if (!files::writeSafely(ours.path, Crypt::EncryptB(fileText(texts)))) return false;
    const std::lock_guard guard(written.lock);
    written.store = std::move(ours);
    return true;
}
}  // namespace

std::string SaveData::path() { return files::dataFolder() + "/" SAVE_COMPANY "." SAVE_PRODUCT ".savedata.json"; }

template <class Record>
Record SaveData::GetClass(const std::string& key, const Record& otherwise) {
    const std::string* text = textUnder(key);
    if (!text) return otherwise;
    Record record;
    Json object = Json::parse(*text, nullptr, false);
    record.each(RecordReader(object));
    fit(record);
    return record;
}

template <class Record>
void SaveData::SetClass(const std::string& key, const Record& record) {
    if (key.empty()) throw std::invalid_argument("invalid key!!");
    auto& all = store();
    all.texts.set(key, RecordWriter::text(record));
    all.changed[key] = ++all.turn;
}

void SaveData::Save() {
    writer().write([all = store()] { return write(all); });
}

bool SaveData::SaveNow() {
    Save();
    return writer().finish();
}

void SaveData::close() {
    writer().finish();
    savedatabase.reset();
}

bool SaveData::takeFailure() {
    static bool told = false;
    bool failed = writer().failed();
    bool known = std::exchange(told, failed);
    return failed && !known;
}

SaveData::Warning SaveData::takeWarning() { return std::exchange(warning, none); }

#define RECORD(Type)                                                         \
    template Type SaveData::GetClass<Type>(const std::string&, const Type&); \
    template void SaveData::SetClass<Type>(const std::string&, const Type&);
RECORD(EnvData)
RECORD(MissionData)
RECORD(User)
RECORD(User2)
#undef RECORD
