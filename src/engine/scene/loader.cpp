/*
 * Turns asset data into objects. buildObject expands "repeat" and passes each copy to buildOne,
 * which creates the object and lets apply fill it in. apply calls itself for a used model and for
 * named parts, and goes through addChildren back to buildObject, so one call builds a whole tree.
 * create enters the same path from a stored model's name. The index of stored models is read once,
 * on first use, and serves all look-ups.
 */
#include "engine/scene/loader.h"

#include <cctype>
#include <map>

#include "engine/base/log.h"

namespace {
std::map<std::string, Data, std::less<>>& models() {
    static auto* all = [] {
        auto* index = new std::map<std::string, Data, std::less<>>;
        // emplace keeps the entry that is already there, so of two models with the same name the
        // first one read stays.
        for (const std::string& file : assetFiles("models", ".json"))
            for (auto& [name, data] : Data::load(file).fields())
                if (!index->emplace(name, data).second) data.complain("two stored models are called " + name);
        return index;
    }();
    return *all;
}

// An unknown word is reported and gives `otherwise`, which apply sets to the object's present
// layer.
Layer layerNamed(const Data& data, Layer otherwise) {
    static const std::map<std::string, Layer, std::less<>> names = {{"standard", Layer::standard},
                                                                    {"ignoreRaycast", Layer::ignoreRaycast},
                                                                    {"zone", Layer::zone},
                                                                    {"item", Layer::item},
                                                                    {"effect", Layer::effect}};
    std::string word = data.text("layer");
    auto found = names.find(word);
    if (found != names.end()) return found->second;
    data.complain("there is no layer " + word);
    return otherwise;
}

// "foods/Tuna" gives "Tuna"; a name without a slash comes back whole.
std::string_view plainName(std::string_view model) {
    size_t slash = model.rfind('/');
    return slash == model.npos ? model : model.substr(slash + 1);
}

int depth = 0;  ///< how deeply models are nested at the moment; stops a model that contains itself

void addChildren(Object& object, const Data& data) {
    for (const Data& child : data.field("children").list()) buildObject(child, object);
}

/// Applies an object's data from a file. Properties that the file doesn't name stay as they are.
void apply(Object& object, const Data& data) {
    // The used model goes first, so that whatever this data names afterwards overrides it.
    if (Data model = data.field("use"); model.present()) {
        std::string name = model.asText();
        Data stored = modelData(name);
        if (!stored.present()) {
            model.complain("there is no stored model " + name);
            stored = modelData("stand-in");
        }
        // The count starts at 0, so 21 models can be nested and the 22nd is refused. It stays
        // raised while a model's children are built, so a model that contains itself through a
        // child is caught too.
        if (depth > 20) {
            model.complain(name + " contains itself");
        } else {
            depth++;
            apply(object, stored);
            depth--;
        }
    }
    if (data.has("tag")) object.setTag(data.text("tag"));
    if (data.has("layer")) object.setLayer(layerNamed(data, object.layer()));
    // The present values serve as defaults, so a field that is missing here keeps what the used
    // model has set.
    object.setLocalPose(data.triple("at", object.localPosition()), data.turn("turn", object.localRotation()),
                        data.triple("size", object.localSize()));
    for (auto& [word, value] : data.fields()) {
        if (!std::isupper(static_cast<unsigned char>(word[0]))) continue;
        data.has(word);
        ComponentTypes::GetOrAdd type = ComponentTypes::find(word);
        if (!type) {
            value.complain("there is no component " + word);
            continue;
        }
        // Returns a component that the used model has already added, so naming it again changes
        // its fields instead of adding a second one.
        Ref<Component> component = type(object);
        Scene::guarded(*component, [&] { component->read(value); });
        value.complainAboutRest(word);
    }
    // Children come before "parts", so a path can reach those listed here as well as those of the
    // used model.
    addChildren(object, data);
    for (auto& [path, changes] : data.field("parts").fields()) {
        if (ObjectRef part = object.findPath(path, true))
            apply(*part, changes);
        else
            changes.complain("there is no part " + path);
    }
    // Comes last, after the used model had its say: "off": false switches on an object that the
    // model left off.
    if (data.has("off")) object.setOn(!data.flag("off"));
}

ObjectRef buildOne(const Data& data, ObjectRef parent, std::string name, vec3 shift, float turn) {
    if (name.empty()) name = plainName(data.text("use"));
    ObjectRef object = createObject(name, parent);
    bool off = data.flag("off");
    if (off) object->setOn(false);  // its parts are created switched off
    apply(*object, data);
    // The copy's shift is added to the "at" that apply has just set, so it has to follow it.
    object->setLocalPosition(object->localPosition() + shift);
    if (turn != 0) object->setLocalRotation(yaw(turn) * object->localRotation());
    data.complainAboutRest("an object");
    return object;
}

struct Row {
    int count;
    vec3 step;
    float turn;
};
}  // namespace

// Only a name that isn't in the index and begins with "scenes/" is looked for as a file of its
// own.
Data modelData(std::string_view name) {
    auto found = models().find(name);
    if (found != models().end()) return found->second;
    if (name.starts_with("scenes/")) return Data::load(std::string(name) + ".json");
    return {};
}

std::vector<std::string> storedModels() {
    std::vector<std::string> names;
    for (auto& [name, data] : models()) names.push_back(name);
    return names;
}

bool modelExists(std::string_view model) { return models().find(model) != models().end(); }

// Returns the first copy, or null when a count of 0 leaves nothing to build.
ObjectRef buildObject(const Data& data, ObjectRef parent) {
    std::string name = data.text("name");
    Data repeat = data.field("repeat");
    if (!repeat.present()) return buildOne(data, parent, name, vec3(0), 0);

    std::vector<Row> rows;  // several rows make a grid; the last one counts fastest
    int number = 0, total = 1;
    // The copies' numbers begin at the last "from" given, or at 0. A count of 0 makes the total 0,
    // so the loop below never divides by it.
    for (const Data& row : repeat.list()) {
        rows.push_back({row.whole("count", 1), row.triple("step"), row.number("turn")});
        number = row.whole("from", number);
        total *= rows.back().count;
    }
    ObjectRef first;
    for (int i = 0; i < total; i++) {
        vec3 shift(0);
        float turn = 0;
        // Splits the copy's index into one place for each row. With counts 2 and 3, copy 4 has
        // place 4 % 3 = 1 in the last row; 4 / 3 leaves 1, which is its place in the first.
        for (int left = i, r = int(rows.size()) - 1; r >= 0; r--) {
            int place = left % rows[size_t(r)].count;
            shift += rows[size_t(r)].step * float(place);
            turn += rows[size_t(r)].turn * float(place);
            left /= rows[size_t(r)].count;
        }
        std::string copy = name;
        // Only the first "{}" is replaced: with "from" 1, "Chair {}" becomes "Chair 1" for copy 0.
        if (size_t hole = copy.find("{}"); hole != copy.npos) copy.replace(hole, 2, std::to_string(number + i));
        ObjectRef made = buildOne(data, parent, copy, shift, turn);
        if (!first) first = made;
    }
    return first;
}

// Goes on after a broken file, so that one call reads them all.
bool canReadScenes() {
    bool can = true;
    for (const char* folder : {"models", "scenes"})
        for (const std::string& file : assetFiles(folder, ".json"))
            if (!Data::load(file).present()) can = false;
    return can;
}

bool buildScene(const std::string& name) {
    Data data = Data::load("scenes/" + name + ".json");
    if (!data.present()) return false;
    for (const Data& object : data.list()) buildObject(object);
    return true;
}

namespace {
ObjectRef createBelow(std::string_view model, ObjectRef parent) {
    ObjectRef object = createObject(plainName(model), parent);
    Data data = modelData(model);
    if (!data.present()) {
        logFault("there is no stored model " + std::string(model));
        data = modelData("stand-in");
    }
    // A name in the model's own data beats the last part of its resource name.
    if (std::string name = data.text("name"); !name.empty()) object->rename(name);
    apply(*object, data);
    return object;
}
}  // namespace

ObjectRef create(std::string_view model, vec3 position, const quat& rotation) {
    ObjectRef object = createBelow(model, nullptr);
    // Replaces the position and rotation that the model's data has set; its size stays.
    object->setPose(position, rotation);
    return object;
}

ObjectRef create(std::string_view model, ObjectRef parent) { return createBelow(model, parent); }
