/*
 * Loads JSON files from the asset folder and hands out `Data`, a light view of one value in such a
 * file. Files stay in memory once loaded, so views can point straight into them. The typed readers
 * return a fallback for a missing word without a sound, but report a value of the wrong type with
 * its file and line. Looking a word up also marks it as asked for, and `complainAboutRest` reports
 * the unmarked ones, so it must come after all reads through the same `Data`.
 */
#include "engine/files/data.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/base/log.h"

// The text is kept beside the parsed tree because the tree has no line numbers; `where` reads the
// text again to find them.
struct AssetFile {
    std::string path, text;
    Data::Json root;
};

namespace {
using Json = Data::Json;

std::string& folder() {
    static std::string path = [] {
        if (const char* set = std::getenv("QUORVANE_ASSETS")) return std::string(set);
        std::error_code none;  // looks beside the program's folder first, wherever the program was started
        const auto program = std::filesystem::read_symlink("/proc/self/exe", none).parent_path();
        // A program at /games/build/play looks for /games/assets.
        const auto own = program.parent_path() / "assets";
        // If this is the same folder as "assets" in the working directory, the short relative path
        // is used.
        if (std::filesystem::exists(own, none) && !std::filesystem::equivalent(own, "assets", none))
            return own.string();
        return std::string("assets");
    }();
    return path;
}

/// Finds the line of a value: reads the file once more, counting lines, until the value with the given running number
/// begins.
class LineFinder : public nlohmann::json_sax<Json> {
public:
    // An iterator that counts the line breaks it passes. The count lies behind a pointer, so
    // copies made by the parser go on with the same one.
    struct Reader {
        using iterator_category = std::input_iterator_tag;
        using value_type = char;
        using difference_type = std::ptrdiff_t;
        using pointer = const char*;
        using reference = const char&;
        const char* at;
        int* line;
        const char& operator*() const { return *at; }
        Reader& operator++() {
            if (*at == '\n') ++*line;
            ++at;
            return *this;
        }
        Reader operator++(int) {
            Reader old = *this;
            ++*this;
            return old;
        }
        bool operator==(const Reader& o) const { return at == o.at; }
        bool operator!=(const Reader& o) const { return at != o.at; }
    };

    static int line(const std::string& text, long number) {
        LineFinder finder;
        finder.left_ = number;
        int line = 1;
        finder.line_ = &line;
        // The last `true` allows comments, as the parse in `load` does; otherwise this pass would
        // stop at the first comment.
        Json::sax_parse(Reader{text.data(), &line}, Reader{text.data() + text.size(), &line}, &finder,
                        nlohmann::detail::input_format_t::json, true, true);
        return finder.found_;
    }

    bool null() override { return value(); }
    bool boolean(bool) override { return value(); }
    bool number_integer(number_integer_t) override { return value(); }
    bool number_unsigned(number_unsigned_t) override { return value(); }
    bool number_float(number_float_t, const string_t&) override { return value(); }
    bool string(string_t&) override { return value(); }
    bool binary(binary_t&) override { return value(); }
    bool start_object(std::size_t) override { return value(); }
    // Keys and closing brackets aren't counted, because `numberOf` counts values only.
    bool key(string_t&) override { return true; }
    bool end_object() override { return true; }
    bool start_array(std::size_t) override { return value(); }
    bool end_array() override { return true; }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }

private:
    bool value() {
        found_ = *line_;
        // Returning false ends the parse. With `left_` at 2, two values pass and the third stops
        // it, leaving its line in `found_`.
        return left_-- > 0;
    }
    long left_ = 0;
    int* line_ = nullptr;
    int found_ = 0;
};

/// Counts values in the order of the file until `wanted`.
bool numberOf(const Json& here, const Json* wanted, long& number) {
    // Compares addresses, since equal values can occur in many places. In {"a": [1, 2], "b": 3}
    // the root has number 0, the list 1, its elements 2 and 3, and the value of "b" 4.
    if (&here == wanted) return true;
    number++;
    // Needed to end the recursion: iterating over a plain JSON value yields that value itself.
    if (here.is_structured())
        for (const Json& inner : here)
            if (numberOf(inner, wanted, number)) return true;
    return false;
}
}  // namespace

const std::string& assetFolder() { return folder(); }
// Views of files loaded earlier stay valid, because `load` keeps files under their full path,
// folder included.
void setAssetFolder(const std::string& path) { folder() = path; }

std::vector<std::string> assetFiles(const std::string& below, std::string_view ending) {
    std::vector<std::string> files;
    std::error_code none;
    std::filesystem::recursive_directory_iterator all(folder() + "/" + below, none);
    // A folder that doesn't exist simply has no files.
    if (none) return files;
    for (const auto& entry : all) {
        std::string path = entry.path().string();
        // Cuts off the folder and its slash, which leaves a path that `load` accepts:
        // "assets/scenes/a.json" becomes "scenes/a.json".
        if (entry.is_regular_file() && path.ends_with(ending)) files.push_back(path.substr(folder().size() + 1));
    }
    // The file system promises no order, so sorting makes the list repeatable.
    std::sort(files.begin(), files.end());
    return files;
}

Data Data::load(const std::string& path) {
    static auto* files = new std::map<std::string, std::unique_ptr<AssetFile>>;
    auto& file = (*files)[folder() + "/" + path];
    if (!file) {
        // The entry is stored before reading, so a missing or damaged file is reported once and
        // then stays empty, without another attempt.
        file = std::make_unique<AssetFile>();
        file->path = folder() + "/" + path;
        std::ifstream stream(file->path, std::ios::binary);
        if (!stream) {
            logFault(file->path + ": can't be read");
        } else {
            std::ostringstream all;
            all << stream.rdbuf();
            file->text = all.str();
            try {
                file->root = Json::parse(file->text, nullptr, true, true);
            } catch (const Json::parse_error& error) {
                // The line is one more than the number of line breaks before the error. The
                // position is held to the size of the text, because an error at the end can lie
                // beyond it.
                long line = 1 + std::count(file->text.begin(),
                                           file->text.begin() + long(std::min(error.byte, file->text.size())), '\n');
                logFault(file->path + ":" + std::to_string(line) + ": " + error.what());
            }
        }
    }
    // After a failed read or parse the root is still null, so the caller gets an empty `Data`, and
    // its readers return their fallbacks.
    return file->root.is_null() ? Data() : Data(&file->root, file.get());
}

std::string Data::where() const {
    if (!node_ || !file_) return "?";
    long number = 0;
    // Walks the tree and then parses the text again, which is slow, but happens only when a place
    // has to be named.
    numberOf(file_->root, node_, number);
    return file_->path + ":" + std::to_string(LineFinder::line(file_->text, number));
}

void Data::complain(const std::string& what) const { logFault(where() + ": " + what); }

const Data::Json* Data::find(std::string_view key) const {
    if (!node_ || !node_->is_object()) return nullptr;
    // Each word has the bit of its position in the object: the third has 4. `complainAboutRest`
    // counts in the same way, and the two must stay in step.
    uint64_t bit = 1;
    const auto& object = node_->get_ref<const Json::object_t&>();
    for (const auto& [name, value] : object) {
        if (name == key) {
            asked_ |= bit;
            return &value;
        }
        bit <<= 1;
    }
    return nullptr;
}

void Data::complainAboutRest(std::string_view what) const {
    if (!node_ || !node_->is_object()) return;
    uint64_t bit = 1;
    for (const auto& [name, value] : node_->items()) {
        // After 64 words the bit has been shifted out and is 0. Such words can't be marked, so
        // they aren't complained about.
        if (bit && !(asked_ & bit))
            Data(&value, file_).complain("\"" + name + "\" is no word for " + std::string(what));
        bit <<= 1;
    }
}

bool Data::has(std::string_view key) const { return find(key); }
Data Data::field(std::string_view key) const {
    const Json* value = find(key);
    // An empty `Data` answers further questions with fallbacks, so calls can be chained without
    // testing each step.
    return value ? Data(value, file_) : Data();
}

float Data::number(std::string_view key, float otherwise) const { return field(key).asNumber(otherwise); }
int Data::whole(std::string_view key, int otherwise) const {
    const Json* value = find(key);
    if (!value) return otherwise;
    // 3.0 is refused, because JSON with a decimal point is read as a floating-point number.
    if (value->is_number_integer()) return value->get<int>();
    Data(value, file_).complain("a whole number is needed here");
    return otherwise;
}
bool Data::flag(std::string_view key, bool otherwise) const {
    const Json* value = find(key);
    if (!value) return otherwise;
    if (value->is_boolean()) return value->get<bool>();
    Data(value, file_).complain("true or false is needed here");
    return otherwise;
}
std::string Data::text(std::string_view key, std::string_view otherwise) const {
    const Json* value = find(key);
    if (!value) return std::string(otherwise);
    if (value->is_string()) return value->get<std::string>();
    Data(value, file_).complain("a text is needed here");
    return std::string(otherwise);
}
vec2 Data::pair(std::string_view key, vec2 otherwise) const {
    const Json* value = find(key);
    if (!value) return otherwise;
    if (value->is_array() && value->size() == 2 && (*value)[0].is_number() && (*value)[1].is_number())
        return {(*value)[0].get<float>(), (*value)[1].get<float>()};
    Data(value, file_).complain("two numbers are needed here");
    return otherwise;
}
vec3 Data::triple(std::string_view key, vec3 otherwise) const {
    const Json* value = find(key);
    return value ? Data(value, file_).asTriple(otherwise) : otherwise;
}
quat Data::turn(std::string_view key, const quat& otherwise) const {
    const Json* value = find(key);
    if (!value) return otherwise;
    // A single number is a yaw, so 90 looks toward +x; three numbers are angles about x, y and z.
    if (value->is_number()) return yaw(value->get<float>());
    return euler(Data(value, file_).asTriple());
}

bool Data::isText() const { return node_ && node_->is_string(); }
bool Data::isNumber() const { return node_ && node_->is_number(); }
bool Data::isList() const { return node_ && node_->is_array(); }
bool Data::isObject() const { return node_ && node_->is_object(); }
std::string Data::asText() const {
    if (isText()) return node_->get<std::string>();
    // Complains only about a value that exists; a missing one gives an empty text silently.
    if (node_) complain("a text is needed here");
    return {};
}
float Data::asNumber(float otherwise) const {
    if (isNumber()) return node_->get<float>();
    if (node_) complain("a number is needed here");
    return otherwise;
}
vec3 Data::asTriple(vec3 otherwise) const {
    // One number stands for all three: 2 becomes (2, 2, 2).
    if (isNumber()) return vec3(node_->get<float>());
    if (isList() && node_->size() == 3 && (*node_)[0].is_number() && (*node_)[1].is_number() && (*node_)[2].is_number())
        return {(*node_)[0].get<float>(), (*node_)[1].get<float>(), (*node_)[2].get<float>()};
    if (node_) complain("three numbers are needed here");
    return otherwise;
}
// A single value counts as a list of one, so a file may leave out the brackets. An empty `Data`
// gives an empty list.
std::vector<Data> Data::list() const {
    std::vector<Data> all;
    if (isList())
        for (const Json& one : *node_) all.emplace_back(&one, file_);
    else if (node_)
        all.push_back(*this);
    return all;
}
std::vector<std::string> Data::texts() const {
    std::vector<std::string> all;
    // A wrong element is reported and added as an empty text, so the others keep their positions.
    for (const Data& one : list()) all.push_back(one.asText());
    return all;
}
// Doesn't mark the words as asked for, unlike `find`. Anything but an object gives an empty list
// without complaint.
std::vector<std::pair<std::string, Data>> Data::fields() const {
    std::vector<std::pair<std::string, Data>> all;
    if (isObject())
        for (const auto& [name, value] : node_->get_ref<const Json::object_t&>())
            all.emplace_back(name, Data(&value, file_));
    return all;
}
