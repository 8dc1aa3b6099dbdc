// Reading asset files: JSON with comments. Whatever is missing, misspelt or of the wrong kind is reported with file and
// line, and a sensible value is used instead.
#pragma once
#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/maths.h"

struct AssetFile;

/// One value of an asset file: an object with named fields, a list, a number or a text.
class Data {
public:
    using Json = nlohmann::ordered_json;
    Data() = default;
    Data(const Json* node, const AssetFile* file) : node_(node), file_(file) {}

    /// A file below the asset folder, e.g. "scenes/school.json"; kept in memory once read. An unreadable one is
    /// reported and gives an empty value.
    static Data load(const std::string& path);

    bool present() const { return node_; }
    bool has(std::string_view key) const;

    // Fields of an object. What isn't there keeps the value given: `angle = data.number("angle", angle)`.
    float number(std::string_view key, float otherwise = 0) const;
    int whole(std::string_view key, int otherwise = 0) const;
    bool flag(std::string_view key, bool otherwise = false) const;
    std::string text(std::string_view key, std::string_view otherwise = {}) const;
    vec2 pair(std::string_view key, vec2 otherwise = vec2(0)) const;
    /// Three numbers; one number stands for all three.
    vec3 triple(std::string_view key, vec3 otherwise = vec3(0)) const;
    /// Degrees: [x, y, z], or one number for a yaw.
    quat turn(std::string_view key, const quat& otherwise = quat(1, 0, 0, 0)) const;
    Data field(std::string_view key) const;

    // The value itself.
    bool isText() const;
    bool isNumber() const;
    bool isList() const;
    bool isObject() const;
    std::string asText() const;
    float asNumber(float otherwise = 0) const;
    vec3 asTriple(vec3 otherwise = vec3(0)) const;
    std::vector<Data> list() const;          ///< a single value counts as a list of one
    std::vector<std::string> texts() const;  ///< the same for a list of texts
    std::vector<std::pair<std::string, Data>> fields() const;
    const Json& json() const { return *node_; }

    /// "assets/scenes/school.json:112"
    std::string where() const;
    void complain(const std::string& what) const;
    /// Reports fields that nobody asked for: they are misspelt, or nothing reads them.
    void complainAboutRest(std::string_view what) const;

private:
    const Json* find(std::string_view key) const;
    const Json* node_ = nullptr;
    const AssetFile* file_ = nullptr;
    mutable uint64_t asked_ = 0;
};

/// The folder with everything that is seen, heard and read.
const std::string& assetFolder();
void setAssetFolder(const std::string& folder);
/// All files below a folder of the assets, by path, in order.
std::vector<std::string> assetFiles(const std::string& folder, std::string_view ending);
