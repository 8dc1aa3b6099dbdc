#include "services/save_data.h"

#include <filesystem>
#include <optional>
#include <set>
#include <stdexcept>

#include "engine/files/save_file.h"
#include "services/background_writer.h"
#include "services/crypt.h"
#include "services/record_text.h"
#include "services/records.h"

namespace {
using Json = nlohmann::json;
using Texts = std::vector<std::pair<std::string, std::string>>;  ///< in the order in which the keys came

/// Not created: read the file first.
struct Store {
    std::string path;
    Texts texts;
    std::set<std::string> changed;  ///< the keys that this game has set
    bool writable = true;           ///< false while the file is neither read nor moved out of the way
};
std::optional<Store> savedatabase;
bool warning = false;

BackgroundWriter& writer() {
    static const std::string first = Crypt::EncryptB("");  // made earlier, the cipher outlives the last write
    static BackgroundWriter one;
    return one;
}

/// All or nothing: a text that isn't ours, a key that comes twice or a record that is none refuses the whole file.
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
        for (auto& [earlier, _] : found)
            if (earlier == key.get<std::string>()) return false;
        found.emplace_back(key, value);
        if (!Json::parse(found.back().second, nullptr, false).is_object()) return false;
    }
    texts = std::move(found);
    return true;
}

Store load(const std::string& path) {
    Store store{path};
    std::error_code error;
    bool there = std::filesystem::exists(path, error);
    bool first = true, read = false;
    files::readSafely(path, [&](const std::string& bytes) {
        read = understand(bytes, store.texts);
        warning = warning || !(read && first);
        first = false;
        return read;
    });
    // A file that can't even be opened was refused unseen.
    warning = warning || (there && first);
    store.writable = read || !std::filesystem::exists(path, error);
    return store;
}

Store& store() {
    std::string path = SaveData::path();
    if (!savedatabase || savedatabase->path != path) {
        writer().finish();
        savedatabase = load(path);
    }
    return *savedatabase;
}

std::string* find(Texts& texts, const std::string& key) {
    for (auto& [name, text] : texts)
        if (name == key) return &text;
    return nullptr;
}

/// Null when nothing is stored there.
std::string* textUnder(const std::string& key) {
    if (key.empty()) throw std::invalid_argument("invalid key!!");
    return find(store().texts, key);
}

std::string fileText(const Texts& texts) {
    auto list = [&](std::string Texts::value_type::*part) {
        std::string all;
        for (auto& entry : texts) {
            all += all.empty() ? "" : ",";
            all += Json(entry.*part).dump(-1, ' ', false, Json::error_handler_t::replace);
        }
        return "[" + all + "]";
    };
    return "{\"keys\":" + list(&Texts::value_type::first) + ",\"values\":" + list(&Texts::value_type::second) + "}";
}

/// The game may run twice. What the other one has saved since, and this one never changed, stays.
bool write(const Store& ours) {
    files::Turn turn(ours.path);
    Texts texts = ours.texts, there;
    std::string bytes;
    if (files::read(ours.path, bytes) && understand(bytes, there))
        for (auto& [key, text] : there) {
            if (ours.changed.contains(key)) continue;
            if (std::string* old = find(texts, key))
                *old = std::move(text);
            else
                texts.emplace_back(key, std::move(text));
        }
    return files::writeSafely(ours.path, Crypt::EncryptB(fileText(texts)));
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
    std::string text = RecordWriter::text(record);
    if (std::string* old = textUnder(key))
        *old = std::move(text);
    else
        store().texts.emplace_back(key, std::move(text));
    store().changed.insert(key);
}

void SaveData::Save() {
    if (store().writable) writer().write([all = store()] { return write(all); });
}

bool SaveData::SaveNow() {
    Save();
    return store().writable && writer().finish();
}

void SaveData::close() {
    writer().finish();
    savedatabase.reset();
}

bool SaveData::takeFailure() {
    static bool told = false;
    bool failed = !store().writable || writer().failed();
    bool known = std::exchange(told, failed);
    return failed && !known;
}

bool SaveData::takeWarning() { return std::exchange(warning, false); }

#define RECORD(Type)                                                         \
    template Type SaveData::GetClass<Type>(const std::string&, const Type&); \
    template void SaveData::SetClass<Type>(const std::string&, const Type&);
RECORD(EnvData)
RECORD(MissionData)
RECORD(User)
RECORD(User2)
#undef RECORD
