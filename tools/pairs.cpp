// Looks for rules that conflict. Puts the player into each state, lets each event happen there, and checks conditions
// that must always hold. Reports only faults of the combination, not those that the state or the event has by itself.
#define DOCTEST_CONFIG_IMPLEMENT
#include <map>
#include <mutex>
#include <set>

#include "engine/base/log.h"
#include "pairs_deeds.h"

namespace {
using Faults = std::set<std::string>;
// main fills these from the first three arguments, in this order. Empty lists select everything.
// The part is written like 1/4 and shares the requested states among several runs.
std::string states, deeds, part;  ///< as requested
// A folder for pictures. If the variable is set, the study renders and saves a picture of the
// pairs whose state began; otherwise it runs headless.
const char* const pictures = std::getenv("PICTURES");

// Guards logged, which the fault reader fills and play clears and reads.
std::mutex lock;
Faults logged;  ///< since the state began

/// The situation before the event.
struct Before {
    const ObjectRef hand, back;
    const int money, hat;
    std::set<int> alive;  ///< slots
    std::vector<vec3> parked;
    explicit Before(const Character& who) : hand(who.holdItem), back(who.holdItem2), money(who.money), hat(who.hatNo) {
        // Those who were dead before the event are left out, so compare doesn't blame it for them.
        for (const Character& one : everybody())
            if (!one.isDead) alive.insert(one.no);
        // The index here is the number of the vehicle, and compare relies on that to find the same
        // one again.
        for (size_t i = 0; i < std::size(vehicles); i++) parked.push_back(vehicleAt(int(i))->position());
    }
};

// The ray starts 2.5 above the point, so the vehicle's own body and low things don't count as a
// roof. It finds what lies between 2.5 and 14.5 above.
bool isBelowRoof(vec3 at) { return bool(castRay(at + vec3(0, 2.5f, 0), {0, 1, 0}, 12)); }
// Something below must be within 2.1 of the point, as the ray starts 0.4 above it. A thing at
// height 3 over a floor at 1.2 is fine (3.4 - 1.2 = 2.2), over one at 0.5 it hangs (2.9). Up to a
// height of 0.3 nothing is tested.
bool hangsInAir(vec3 at) {
    return at.y > 0.3f && !castRay(at + vec3(0, 0.4f, 0), {0, -1, 0}, 2.5f, seesStandard | seesItems);
}

/// Adds the faults that the event has left behind.
void compare(const Character& who, const Before& was, Faults& all) {
    auto is = [&](bool wrong, const std::string& what) {
        if (wrong) all.insert(what);
    };
    for (const ObjectRef& thing : {was.hand, was.back}) {
        // What has gone, is switched off, or is with somebody again can't be lying around in a
        // wrong place.
        if (!thing || !thing->isOn() || holderOf(thing) || thing->getAbove<Character>()) continue;
        is(hangsInAir(thing->position()), "what it had hangs in the air");
        is(thing->position().y < -6, "what it had fell out of the world");
    }
    for (int one : was.alive) is(one != who.no && person(one) && person(one)->isDead, "somebody died");
    is(who.money < was.money, "money gone");
    is(who.hatNo != was.hat, "another hat");
    for (size_t i = 0; i < was.parked.size(); i++) {
        const ObjectRef one = vehicleAt(int(i));
        const vec3 at = one->position();
        // A vehicle that has hardly moved isn't tested further, so one that merely tipped over on
        // its spot isn't reported.
        if (glm::distance(at, was.parked[i]) < 2) continue;
        const std::string name = one->name().text();
        is(isBelowRoof(at) && !isBelowRoof(was.parked[i]), name + " stands below a roof");
        // An up.y below 0.7 is a tilt of more than about 45 degrees. The vehicle that the player
        // is riding is exempt, as it may be in the middle of a jump or a turn.
        is(who.Mobile != one && one->up().y < 0.7f, name + " lies on its side");
        is(who.Mobile != one && hangsInAir(at), name + " hangs in the air");
    }
}

/// Adds what is wrong with the player now.
void lookNow(Life& life, Faults& all) {
    const Character& who = life.player();
    const vec3 at = who.object().position();
    auto is = [&](bool wrong, const std::string& what) {
        if (wrong) all.insert("now: " + what);
    };
    const bool hangs = who.anim && who.anim->value("FlyMove") == 2;  // about to land
    const bool flies = who.isJump || who.isJump2 || hangs,
               rides = who.isMobile || who.isBus || who.isSki || who.carrier;
    // The flags add up as 0 or 1, so more than one posture shows as a sum above 1. low leaves out
    // sitting, which therefore doesn't count as a fault while driving.
    const int low = who.isSleep + who.isBath + who.isCrouch, postures = low + who.isSitdown;
    is(postures > 1 && !(who.isCrouch && who.isBath), "two postures at once");
    is(flies && postures, "flies in a posture");
    is(who.isMobile && (low || who.isBus || who.isSki || who.seat), "drives and does something else");
    // These fields hold the number of a person, and a negative one stands for nobody, so 0 is a
    // valid partner.
    is(who.isDakkoed >= 0 && (who.isDakko >= 0 || rides), "is carried and does something else");
    is(who.isHandShake && (takesBothHands(who.holdItem) || hasBurden(who)), "hand in hand with both hands full");
    const bool isMenuOpen =
        who.itemWindow || who.messageWindow || who.lockerWindow || who.isCommunicate || who.isConfess;
    is(who.PanelImage && who.PanelImage->enabled() && !isMenuOpen, "the view is dark for nothing");
    for (const char* cover : {"Dark", "Flash"})
        if (const ObjectRef found = panelNamed("Game")->childNamed(cover))
            is(found->get<Picture>()->enabled(), "something covers the whole picture");
    if (const Ref<Character> other = person(life.other)) {
        is(other->isDead, "the other one is dead");
        is(other->object().position().y < -5, "the other one is below the world");
        is(other->waterDepth() > 1.5f, "the other one is in deep water");
        is(isInBaths(*other) && other->sex != who.sex, "the other one is in the wrong bath");
    }
    // The tests of the ground make sense just for a player who stands on their own. Vehicles,
    // flight, water, a ragdoll or a parent object all put the feet somewhere else.
    const bool isFree = !rides && !flies && who.isNoRagDoll && who.isDakkoed < 0 && who.isStraddle < 0 && !who.isDead &&
                        !who.object().parent() && !who.inWater && !who.inSeaWater(who.no);
    if (isFree) {
        const bool stands = !postures && !who.isPoseDanceAnime && !who.seat && !who.sitType;
        // The ray starts 0.6 above the feet. Somebody standing needs ground within 0.4 below them;
        // in a posture, a seat or a dance it may be 0.8 below.
        is(!castRay(at + vec3(0, 0.6f, 0), {0, -1, 0}, stands ? 1.0f : 1.4f, seesStandard | seesItems),
           "nothing below the feet");
        // The box has a fixed size, so it fits a player of normal size. Its middle is 0.9 above
        // the feet, which keeps the floor out of it. Things that the player or somebody else wears
        // or holds are skipped.
        if (stands && who.titan == 1)
            for (const Ref<Collider>& one : touchingBox(at + vec3(0, 0.9f, 0), {0.12f, 0.5f, 0.12f},
                                                        who.object().rotation(), seesStandard | seesItems, false))
                is(!one->object().isBelow(who.object()) && !one->object().getAbove<Character>(),
                   "stands in " + one->object().name().text());
    }
    for (const Character& one : everybody()) {
        // People who carry, straddle or ride with one another share a place on purpose. Both
        // directions are asked, since either of the two may be the one who carries.
        const bool areTogether = isCarried(one, person(who.no)) || isCarried(who, person(one.no)) ||
                                 who.isStraddle == one.no || one.ridesWith == who.no;
        if (&one == &who || one.isExit || one.isDead || one.sleep || areTogether) continue;
        const vec3 there = one.object().position();
        is(flatDistance(at, there) < 0.22f && std::abs(at.y - there.y) < 1, "somebody stands in it");
    }
    const bool isShown = !rides && !Main::isGameOver && !who.isDead && !life.main->inPrecra && !life.main->isSniper;
    is(isShown && who.titan == 1 && !isSeen(life), "isn't in the picture");
}

// Ends what would keep the player from walking by themselves. cleanUp needs it before a pair, and
// play before it tries to walk off.
void release(Character& who) {
    if (isPetrified(who)) uncover(who);
    if (who.sleep) wake(who);
    if (who.informationWindow) lookOver(who, who.informationNo);
    who.isJailed = false;
}
/// Ends everything that a study may have done to the player.
void cleanUp(Life& life) {
    // A pair that threw while a button was down never released it, and the next one would begin
    // with that button held.
    for (const char* button : {a, b, x, y, l, r}) input::sendPad(button, false);
    Main& main = *life.main;
    main.allWindowFalse();
    main.pause = false;
    main.day = 0, main.leaptFrom = 0;  // a new day, whatever this one was like
    // This is the button that also starts the autopilot, so it may be pressed only while that is
    // on.
    if (Main::Auto) main.onButtonClick(int(UiPanel::SetupMenu), 12);
    Character& who = life.player();
    if (who.titan != 1) main.setTitan(who.no, 1);
    release(who);
    // Both sides must forget each other. The exchange clears the player's side and gives the
    // number with which to find the other.
    if (const Ref<Character> love = person(std::exchange(who.lover, -1))) love->lover = -1;
    if (who.isDead) who.Heal(who.no);
    if (who.zomFlag) who.RestoreZombie(who.no), life.pass(4);  // they are confused for a while
    // Companions would otherwise follow the player into the next pair, and sleepers would stay
    // where they are.
    for (Character& one : everybody()) {
        if (one.sleep) wake(one);
        if (one.state == st::FollowMe) send(one, st::freetime);
        one.hungry = one.urine = 0, one.power = 100;  // it is always noon, and nobody gets to eat
    }
}

/// Returns vehicles to their places. The last pair may have left them where nobody can get on, such as in the baths.
void parkVehicles() {
    // The first call takes the present places as the right ones, so it has to happen before any
    // event. play ensures that by parking before it begins a state.
    static std::vector<std::pair<vec3, quat>> places;
    for (size_t i = 0; i < std::size(vehicles); i++) {
        const ObjectRef one = vehicleAt(int(i));
        if (places.size() <= i) places.emplace_back(one->position(), one->rotation());
        if (glm::distance(one->position(), places[i].first) > 2) one->setPose(places[i].first, places[i].second);
    }
}

/// Restarts the same game with rendering.
void startDrawing(Life& life) {
    Engine::stop();
    // Life has already started the engine by now, hence the stop before it. The scene must be
    // loaded and the game begun again, as the first one is gone.
    Engine::start({.mode = Settings::Mode::offscreen,
                   .width = 800,
                   .height = 450,
                   .language = "ja",  // tests read the Japanese screen
                   .platform = "desktop",
                   .data = freshFolder()});
    // With one drawn frame in a million, the study runs almost without drawing. takePicture
    // switches to every frame for a moment and then back.
    Engine::drawOneIn(1000000);
    loadScene("Velmora");
    life.frames(3);
    life.begin();
}
void takePicture(Life& life) {
    Engine::drawOneIn(1);
    life.frames(3);
    // Includes the buttons that press has added to playing, so the picture's name tells how it
    // came about.
    std::string name = playing;
    std::replace(name.begin(), name.end(), ' ', '_');
    screen::savePicture(std::string(pictures) + "/" + name + ".png");
    life.frames(2);
    screen::finishPictures();
    Engine::drawOneIn(1000000);
}

/// Brings friends back to within some steps of the player.
void bringCompany(Life& life) {
    const Character& who = life.player();
    for (Character& one : everybody())
        if (comesAlong(one, who) && isAwake(one) && one.ridesWith != who.no && apart(one, who) > 5) {
            comeNear(life, one, 1.5f);
            life.pass(3);
        }
}

/// All faults after this pair of state and event.
Faults play(Life& life, const Doing& state, const Interruption& deed) {
    cleanUp(life);
    tidy(life);
    parkVehicles();
    // injectItself works with what is in the hand, so the syringe has to be there before the state
    // begins. Events are recognised by how their name starts.
    if (std::string_view(deed.name).starts_with("injects")) life.player().takeInHand(life.make("syringe"));
    state.begin(life);
    // The state alone gives the same answer if it can't begin at all, and playAll then drops it
    // from the pairs.
    if (!state.lasts(life)) return {"(didn't begin)"};
    life.crouched = life.player().isCrouch;
    {
        const std::lock_guard hold(lock);
        // Faults logged while the state was set up don't belong to the event. The lock is released
        // before the event comes, or the fault reader would wait for it forever.
        logged.clear();
    }
    // Has to be taken between state and event: earlier, it would blame the event for what the
    // state changed.
    const Before was(life.player());
    playing = std::string(state.name) + " + " + deed.name;
    deed.comes(life);
    bringCompany(life);
    life.pass(2.5f);
    Faults all;
    // Must come before the walk, which ends the state and with it the contradictions to be found
    // here.
    lookNow(life, all);
    if (pictures) takePicture(life);
    if (!Main::Auto) {  // ends the state, which should leave nothing behind
        release(life.player());
        const std::string left = walkOff(life);
        // Splits the list at ", " and cuts each entry at a '#'. Something like "stuck to #7,
        // walked only 1 m" gives "then: stuck to " and "then: can't walk", so the same fault with
        // other people or distances counts once.
        for (size_t from = 0, to; from < left.size(); from = to + 2) {
            to = std::min(left.find(", ", from), left.size());
            // Without the person's number.
            const std::string one = left.substr(from, std::min(to, left.find('#', from)) - from);
            all.insert("then: " + (one.starts_with("walked only") ? "can't walk" : one));
        }
    }
    compare(life.player(), was, all);
    const std::lock_guard hold(lock);
    all.insert(logged.begin(), logged.end());
    return all;
}
// Whatever a pair throws becomes a fault of that pair, and the study goes on with the next one.
Faults playSafely(Life& life, const Doing& state, const Interruption& deed) {
    try {
        return play(life, state, deed);
    } catch (const std::exception& fault) {
        return {std::string("threw ") + fault.what()};
    } catch (...) {
        return {"(nobody had time)"};
    }
}

bool isAsked(const std::string& list, std::string_view name) {
    // Commas around both keep a name from matching a part of another: "bag" isn't found in "bag on
    // the back,giant", but "giant" is.
    return list.empty() || list == "all" || ("," + list + ",").find("," + std::string(name) + ",") != list.npos;
}
}  // namespace

TEST_CASE("pairs") {
    std::vector<Interruption> played;
    auto add = [&](const char* group, std::span<const Interruption> all) {
        for (const Interruption& one : all)
            if (isAsked(deeds, group) || isAsked(deeds, one.name)) played.push_back(one);
    };
    add("places", places), add("fates", fates), add("menus", menus), add("others", others), add("buttons", buttons);
    add("presses", presses), add("interruptions", interruptions);
    std::vector<Interruption> activities;  // one state after another
    // The beginning of a state serves as an event here, so states can interrupt each other.
    // Whether the second one lasts isn't asked.
    for (const Doing& one : moreDoings) activities.push_back({one.name, one.begin});
    for (const Doing& one : doings) activities.push_back({one.name, one.begin});
    add("activities", activities), add("later", later);

    setFaultReader([](const std::string& line) {
        const std::lock_guard hold(lock);
        logged.insert("log: " + line);
    });
    Life life(pictures ? Settings::Mode::offscreen : Settings::Mode::headless);
    if (pictures) startDrawing(life);
    seedRandom(unsigned(std::atoi(asked("SEED").c_str())));
    const Doing onFoot{"on foot", [](Life&) {}, isThere};
    const Interruption nothing{"nothing", [](Life&) {}};
    std::map<std::string, Faults> ofDeed;
    // What an event does to somebody just standing there is its own doing. These sets are
    // subtracted from the pairs later.
    for (const Interruption& deed : played) ofDeed[deed.name] = playSafely(life, onFoot, deed);
    std::map<std::string, std::string> pairsOf;  // by fault
    int count = 0, first = 0, of = 1;
    // Without a part nothing is read, and 0 of 1 means all states. With 1/4, the requested states
    // 1, 5, 9 and so on are played, counted from 0.
    std::sscanf(part.c_str(), "%d/%d", &first, &of);
    auto playAll = [&](const Doing& state) {
        // States that weren't requested aren't counted, because the second condition isn't reached
        // for them. The parts therefore stay equally large.
        if (!isAsked(states, state.name) || count++ % of != first) return;
        const Faults ofState = playSafely(life, state, nothing);
        std::printf("%s:", state.name);
        for (const std::string& one : ofState) std::printf(" [%s]", one.c_str());
        std::printf("\n");
        for (const Interruption& deed : played) {
            std::string told;
            for (const std::string& fault : playSafely(life, state, deed)) {
                // Leaves what takes both: a fault that the state shows without an event, or the
                // event shows on foot, isn't news.
                if (ofState.count(fault) || ofDeed[deed.name].count(fault)) continue;
                told += " [" + fault + "]";
                pairsOf[fault] += std::string(" ") + state.name + " + " + deed.name + ";";
            }
            if (!told.empty()) std::printf("    + %s:%s\n", deed.name, told.c_str());
            // If a pair brings the whole program down, the results so far are already written.
            std::fflush(stdout);
        }
    };
    for (const Doing& state : moreDoings) playAll(state);
    for (const Doing& state : doings) playAll(state);
    std::printf("\nEach fault with its pairs\n");
    for (const auto& [fault, pairs] : pairsOf) std::printf("%s:%s\n", fault.c_str(), pairs.c_str());
}

int main(int count, char** words) {
    // Selects the silent output of OpenAL Soft, but the 0 keeps a value that is already set.
    setenv("ALSOFT_DRIVERS", "null", 0);
    // The test reads these strings, so they must be filled before the context runs. The arguments
    // aren't passed on to doctest.
    std::string* const asked[] = {&states, &deeds, &part};
    for (int i = 1; i < count && i <= 3; i++) *asked[i - 1] = words[i];
    doctest::Context context;
    context.setOption("no-breaks", true);
    return context.run();
}
