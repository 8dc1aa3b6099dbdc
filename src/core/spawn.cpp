// Creates people. No other file does.
#include "core/whole_cast.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "world/landmarks.h"

namespace {
// The slot list counts for students alone; for others the type decides. The result picks the body
// in kindOf and becomes the person's sex in spawn.
bool isBoy(int type, int slot) {
    return type == lecturer || type == badBoy || type == hairdresser ||
           (type == student && isOneOf(slot, {7, 14, 22, 30, 34, 36, 38, 40, 44, 45}));
}
/// Students, and one delinquent, with the second girls' body.
bool isSlim(int slot) { return isOneOf(slot, {31, 37, 41, 47, 65, 70, 71}); }

// Where a new person waits: in a line beside the start mark, scattered around the patrol point, or
// at SpawnZ.
enum class Anchor { row, town, zombies };
struct Kind {
    int type;
    Anchor anchor;
    const char* body;
};
// Types with a body or waiting place of their own. A type that isn't listed gets its body from the
// last two lines of kindOf and waits in the row.
constexpr Kind kinds[] = {
    {standClerk, Anchor::town, "Velmora/f05_h_noRagNPC"}, {killer, Anchor::row, "Velmora/m01_h_noRagNPC"},
    {hairdresser, Anchor::row, "Velmora/m01_h_noRag"},    {sakura, Anchor::town, "Velmora/Sakura_noRagNPC"},
    {badGirl, Anchor::town, "Velmora/f05_h_noRagNPC"},    {naoko, Anchor::town, "Velmora/Naoko_noRagNPC"},
    {badBoy, Anchor::town, "Velmora/furyo_norag"},        {reimu, Anchor::town, "Velmora/Reimu_norag"},
    {zombie, Anchor::zombies, "Velmora/zomOyaji"},        {zombieGirl, Anchor::zombies, "Velmora/zgirl_noRag"}};

Kind kindOf(int type, int slot) {
    for (Kind kind : kinds)
        if (kind.type == type) {
            // The loop variable is a copy, so this changes the body for the gang leader without
            // touching the table.
            if (type == badGirl && slot == slot::gangLeader) kind.body = "Velmora/f02_h_noRagNPC";
            return kind;
        }
    if (isBoy(type, slot)) return {type, Anchor::row, "Velmora/m01_h_noRagNPC"};
    return {type, Anchor::row, isSlim(slot) ? "Velmora/f05_h_noRagNPC" : "Velmora/f02_h_noRagNPC"};
}

std::string playerBody(const EnvData& env) {
    // Sex outranks the saved model: with any value but 0 the model isn't looked at.
    if (env.sex != 0) return "Velmora/m01_h_noRag";
    switch (env.model) {
        case build::slim:
            return "Velmora/f05_h_noRag";
        case build::cafeClerk:
            return "Velmora/Naoko_noRag";
        case build::officer:
            return "Velmora/Sakura_noRag";
        default:
            return hasOwnDress(env.model) ? Main::NewModelName(env.model, env.cosNo) + "noRag" : "Velmora/f02_h_noRag";
    }
}

/// The number of a name that nobody has yet. After many tries, takes any.
int drawName(const std::vector<std::string>& names, std::unordered_map<std::string, bool>& taken) {
    if (names.empty()) return 0;
    int index = 0;
    // The limit ends the search when the list has fewer free names than people. The last number
    // drawn is then used although its name is taken.
    for (int i = 0; i < 10000; i++) {
        index = randomInt(0, int(names.size()) - 1);
        // emplace reports false for a name that is already in the map. Names are stored as text,
        // so first and last names in the same map also exclude each other.
        if (taken.emplace(names[size_t(index)], true).second) break;
    }
    return index;
}

/// Puts a new person beside the previous one until they get their place.
void stand(ObjectRef root, ObjectRef anchor, int place = 0) {
    // Slot 10 stands 4 to the side of the anchor. Without an anchor the person stays where they
    // were created.
    if (anchor) root->setPose(anchor->position() + vec3(0.4f * float(place), 0, 0), anchor->rotation());
}
}  // namespace

void Main::spawn(int type) {
    // The slot must equal the person's index in both `ch` and `chcc`. That holds because both grow
    // by one here and Awake2 resets them together with chIndex.
    const int slot = chIndex++;
    const bool isPlayer = slot == playerNo && type == student;

    ObjectRef root = create(isPlayer ? "Velmora/player" : "Velmora/npc");
    Ref<Character> newcomer = root->getOrAdd<Character>();
    newcomer->no = slot;
    newcomer->type = type;
    ch.push_back(root);
    chcc.push_back(newcomer);
    // Slots are never reused, so everything that is stored by slot grows here.

    if (isPlayer) {
        stand(root, find("/WayPoint/TopMenu"));
        newcomer->modelObject = create(playerBody(env1), root);
        newcomer->model = env1.model;
    } else {
        Kind kind = kindOf(type, slot);
        ObjectRef town = pointAt(point::patrol);
        switch (kind.anchor) {
            case Anchor::row:
                stand(root, landmark(main2, mark::startB), slot);
                break;
            case Anchor::town:
                stand(root, town);
                // getStartPos gives an offset, and stand has just put the person on the patrol
                // point. They are already in `ch`, so they count as standing there, and a spot
                // found is at least 0.6 from the centre.
                root->setPosition(root->position() + getStartPos(town, 3));
                break;
            case Anchor::zombies:
                stand(root, SpawnZ);
        }
        newcomer->modelObject = create(kind.body, root);
    }
    if (type == reimu) reimuNo = slot;

    // Relies on the order of the types: those after reimu get no name, character or sex here.
    if (type <= reimu) {
        newcomer->lname = drawName(English ? lnamesE : lnames, hensu);
        newcomer->fname = drawName(English ? fnamesE : fnames, hensu);
        // First name 12 and last name 40 give 12 + 120 = 132, so character 32. It uses the drawn
        // names and therefore comes before the fixed ones below.
        newcomer->character = (newcomer->fname + 3 * newcomer->lname) % 100;
        if (type == hairdresser) newcomer->fname = 170;
        // The names drawn above remain marked as taken, so others are unlikely to get them.
        if (isPlayer) newcomer->fname = 23, newcomer->lname = 103;
        newcomer->sex = isBoy(type, slot);
        if (isSlim(slot)) newcomer->model = build::slim;
    }

    newcomer->isNoRagDoll = true;
    newcomer->power = newcomer->o2 = 100;
    newcomer->height = 1;
    // These two lines come last so that they win over the slim build set by slot.
    if (type == sakura) newcomer->model = build::officer;
    if (type == naoko) newcomer->model = build::cafeClerk;
}
