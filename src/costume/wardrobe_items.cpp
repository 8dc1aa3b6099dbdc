// What the items of the title menu's wardrobe do to the player.
#include "character/character.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "costume/sets.h"
#include "costume/tailor.h"
#include "engine/files/data.h"
#include "engine/scene/scene.h"
#include "ui/dialog.h"
#include "ui/looks_buttons.h"
#include "ui/texts.h"

namespace {
/// Reads a number that is the same for everybody, or one of two numbers for two bodies.
int choice(const Data& data, bool second) {
    // The list needs at least one number. A single one serves both bodies, whatever `second` says;
    // of 12 and 15, `second` picks 15.
    std::vector<Data> both = data.list();
    return int(both[both.size() > 1 && second ? 1 : 0].asNumber());
}

// Loaded at the first call and kept until the program ends, so the reference stays valid. Later
// changes to the file aren't seen.
const Data& entries() {
    static const Data* items = new Data(Data::load("costume/wardrobe.json"));
    return *items;
}
Data entryOf(int item) { return entries().field(std::to_string(item)); }

// An item with a single hairstyle is refused to males, because setLockItems() takes the second
// number for them. Without a list of bodies, any body will do.
bool suits(const Data& item, const Character& who) {
    if (who.sex && (item.flag("girls") || (item.has("hair") && item.field("hair").list().size() < 2))) return false;
    if (!item.has("bodies")) return true;
    std::vector<Data> bodies = item.field("bodies").list();
    return std::any_of(bodies.begin(), bodies.end(),
                       [&](const Data& body) { return int(body.asNumber()) == who.model; });
}

/// A message that this body can't wear an item, with the names of the bodies that can.
std::string whomItSuits(const Data& item) {
    // Bodies that share a name are listed once. If the item names no bodies, the first sentence
    // stands alone.
    std::string text = words("この体型では着られません", "This body can't wear it"), names;
    for (const Data& body : item.field("bodies").list())
        if (const std::string name = bodyName(0, int(body.asNumber())); names.find(name) == names.npos)
            names += (names.empty() ? "" : ", ") + name;
    return names.empty() ? text : text + "\n" + words("着られる体型：", "It fits: ") + names;
}

// Each child has one bit, in the order of the children: 5 shows the first and the third and hides
// the others. Each child needs a Renderer.
void showPieces(const Object& pieces, int shown) {
    int bit = 1;
    for (Object& piece : pieces.children()) {
        piece.get<Renderer>()->setVisible(shown & bit);
        bit *= 2;
    }
}

/// Puts on clothes that are worn piece by piece. Each further call shows the next choice of pieces, and the last one
/// takes them off.
void wearPieces(Character& who, const Data& item) {
    // With two steps, the first call creates the set, the second and third show the steps, and the
    // fourth takes it off. Another set is destroyed before the new one is made.
    std::string set = item.text("pieces");
    std::vector<Data> steps = item.field("steps").list();
    if (!who.pieces || who.pieces->name() != set) {
        if (who.pieces) who.pieces->destroy();
        who.pieces = create("cloth/" + set, who.modelObject);
        who.piecesFor = who.cosNo;
        who.cloth_separate = 0;
    } else if (size_t(who.cloth_separate) < steps.size()) {
        // cloth_separate counts the steps shown so far, which is what setOf() stores and wearSet()
        // replays.
        showPieces(*who.pieces, int(steps[size_t(who.cloth_separate++)].asNumber()));
    } else {
        takeSetOff(who);
    }
}

// Covers the extras that setLockItems() switches on and off. MadeUp may be absent, but the person
// needs a modelObject.
bool wearsExtra(const Character& who, const Data& item) {
    const Ref<MadeUp> extra = who.modelObject->get<MadeUp>();
    return (item.flag("apron") && who.modelObject->childNamed("apron")) ||
           (item.flag("zombie") && extra && extra->isZombie) ||
           (item.has("colours") && extra && extra->colours == item.text("colours"));
}
}  // namespace

// The keys in the file must be numbers, as std::stoi throws on other text.
WornSet setOf(const Character& who) {
    WornSet set;
    if (who.pieces) set = {who.pieces->name().text(), who.cloth_separate, {}};
    for (const auto& [number, item] : entries().fields())
        if (wearsExtra(who, item)) set.extras.push_back(std::stoi(number));
    return set;
}

// Puts back what setOf() noted. Extras already worn are skipped, because setLockItems() would
// switch them off. It works on `cc`, so `who` must be that person.
void wearSet(Character& who, const WornSet& set) {
    for (const int extra : set.extras)
        if (!wearsExtra(who, entryOf(extra))) who.main->setLockItems(extra);
    if (set.name.empty() || who.pieces) return;
    // One call creates the set and each step needs another: step 2 takes three calls.
    for (const auto& [number, item] : entries().fields())
        if (item.text("pieces") == set.name)
            for (int chosen = 0; chosen <= set.step; chosen++) wearPieces(who, item);
}

// Resetting both fields lets wearPieces() begin again with a new set. Calling this with nothing on
// does no harm, and extras such as the apron stay.
void takeSetOff(Character& who) {
    if (who.pieces) who.pieces->destroy();
    who.pieces = nullptr;
    who.cloth_separate = 0;
}

bool suitsWardrobe(int item, const Character& who) {
    Data entry = entryOf(item);
    return entry.present() && suits(entry, who);
}

// An item can have several of these parts, which are handled in order. Unsuitable items end in a
// message before anything has changed.
void Main::setLockItems(int b) {
    Data item = entryOf(b);
    if (!item.present() || !cc || !cc->modelObject) return;
    if (!suits(item, *cc)) return ask(*this, ::KakuninMode::none, whomItSuits(item));
    Character& who = *cc;

    if (item.has("hair")) {
        who.hairNo = choice(item.field("hair"), who.sex);
        // Without "mirrored" in the item, the present direction stays.
        who.rev = item.flag("mirrored", who.rev);
        dressAnew(who);
    }
    if (item.has("outfit")) {
        // Pieces come off before the outfit changes. The long skirt is switched off too unless the
        // item asks for it.
        takeSetOff(who);
        who.cosNo = choice(item.field("outfit"), who.model == build::slim);
        who.isLongSkirt = item.flag("longSkirt");
        dressAnew(who);
    }
    // What the item replaces goes first, then its own things are switched.
    for (const Data& other : item.field("instead").list()) removeAcce(other.asText());
    for (const Data& thing : item.field("toggles").list()) removeOrSetAcce(thing.asText());
    if (item.flag("hood")) {
        who.removeOrSetAcce("santaHood");
        dressAnew(who);  // the hair lies flat below the hood
    }
    if (item.flag("apron")) {
        if (ObjectRef apron = who.modelObject->childNamed("apron"))
            apron->destroy();
        else
            create("cloth/apron", who.modelObject);
    }
    if (item.has("pieces")) {
        wearPieces(who, item);
        dressAnew(who);
    }
    if (item.flag("zombie")) {
        const Ref<MadeUp> extra = who.modelObject->getOrAdd<MadeUp>();
        extra->isZombie = !extra->isZombie;
        dressAnew(who);
    }
    // Choosing the same colours again clears them; different ones replace them at once.
    if (item.has("colours")) {  // the two adult bodies wear the same clothes in other colours
        const std::string colours = item.text("colours");
        const Ref<MadeUp> extra = who.modelObject->getOrAdd<MadeUp>();
        extra->colours = extra->colours == colours ? "" : colours;
        dressAnew(who);
    }
}
