// Distances, visibility, and the nearest person of a kind. Everybody asks for these all the time, so the answers are
// kept for two seconds.
#include "character/everybody.h"
#include "character/reaching.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"

namespace {
constexpr float outOfSight = 50;  ///< metres beyond which nobody is looked for
constexpr float atHand = 1.5f;    ///< metres within which there is hardly ever anything between two people

// Apart from `anybody`, the kinds split the living from the dead first. A dead person with
// `zomFlag` therefore counts as `dead`, but neither as `undead` nor as `humanDead`.
bool fits(int kind, const Character& c) {
    switch (kind) {
        case Character::living:
            return !c.isDead;
        case Character::dead:
            return c.isDead;
        case Character::staff:
            return !c.isDead && Character::isTeacher(c.type);
        case Character::human:
            return !c.isDead && !c.zomFlag;
        case Character::undead:
            return !c.isDead && c.zomFlag;
        case Character::riding:
            return !c.isDead && c.isMobile;
        case Character::humanDead:
            return c.isDead && !c.zomFlag;
        case Character::anybody:
            return true;
    }
    return false;
}

/// The vehicle of a driver, since people are visible inside it.
ObjectRef windowsOf(const Character& who) { return who.isMobile ? who.Mobile : ObjectRef(); }

/// True if the other person's face is visible. The player can also see through bars, but not round a near wall.
bool sees(const Character& who, const Character& other, float distance) {
    // Within this distance other people skip the line of sight altogether. The player still gets a
    // test for walls.
    const bool isNear = distance < atHand;
    if (!isPlayer(who)) return isNear || !lineBlocked(facePoint(who), facePoint(other), seesStandard, windowsOf(other));
    if (other.object().isHidden()) return false;  // in a restroom's cabin
    return isNear ? !isWallBetween(who, other) : !isHidden(facePoint(who), facePoint(other));
}
}  // namespace

// `ahead` is in metres along the view, not a cosine. Somebody 0.3 m behind the shoulder line
// counts as behind at 4 m, but not at 2 m, and nobody does within 0.2 m.
bool isBehind(float ahead, float distance) {
    constexpr float touches = 0.2f, near = 3;
    return distance > near ? ahead < -0.2f : distance > touches && ahead < -0.4f;
}

void Character::getAllDist() {
    vec3 here = object().position();
    // The list only grows here, and new entries start at `farAway`. Entries that the loop skips
    // keep their former value.
    if (distCache.size() < Main::chcc.size()) distCache.resize(Main::chcc.size(), farAway);
    for (size_t i = 0; i < Main::chcc.size(); i++) {
        Character* c = Main::chcc[i].get();
        if (c && c != this && !c->isExit) distCache[i] = glm::distance(here, c->object().position());
    }
    // Forgets the answers for all kinds, so that the next `GetNearest0` of each kind searches with
    // the new distances.
    nearest.fill(notAsked);
}

float Character::getDistance(int no2) const {
    return no2 >= 0 && size_t(no2) < distCache.size() ? distCache[size_t(no2)] : farAway;
}

// Reads the other person's own list, which may have been filled at another moment than this one's.
float Character::getDistance(int no2, int no3) {
    Ref<Character> c = person(no2);
    return c ? c->getDistance(no3) : farAway;
}

float Character::getDot(int no2) const {
    Ref<Character> c = person(no2);
    // The offset isn't normalized, so the result is how many metres the other person is ahead,
    // negative if behind.
    return c ? glm::dot(object().forward(), c->object().position() - object().position()) : 0;
}

float Character::getDot(int no2, int no3) {
    Ref<Character> c = person(no2);
    return c ? c->getDot(no3) : 0;
}

bool Character::lookable(int no2, float maxDis) const {
    Ref<Character> c = person(no2);
    return c && c != this && getDistance(no2) < maxDis && getDot(no2) > 0.1f &&
           !lineBlocked(facePoint(*this), facePoint(*c), seesStandard, windowsOf(*c));
}

int Character::GetNearest0(int kind) {
    // A reference, so assigning to `kept` stores the answer. `nobody` is an answer too and stands
    // until `getAllDist` runs.
    int& kept = nearest[size_t(kind)];
    if (kept == nobody) return nobody;
    // A kept person is tested again only for presence and kind, not for distance or sight. If that
    // fails, the search below runs at once.
    if (kept >= 0)
        if (Ref<Character> c = person(kept); c && !c->isExit && fits(kind, *c)) return kept;

    // Checks the nearest first, so that hardly any lines of sight are needed.
    struct Candidate {
        float distance;
        int no;
    };
    // Shared by all characters to save allocations, so its contents are valid only during one
    // call, and calls must not overlap.
    static std::vector<Candidate> candidates;
    candidates.clear();
    vec3 here = object().position(), ahead = object().forward();
    // People may have been added since the distances were taken, so only numbers valid in both
    // lists are visited.
    const int count = int(std::min(distCache.size(), Main::chcc.size())), dragged = draggedBy(*this);
    for (int i = 0; i < count; i++) {
        float distance = distCache[size_t(i)];
        if (distance >= outOfSight || i == isDakko || i == dragged) continue;
        Character* c = Main::chcc[size_t(i)].get();
        if (!c || c == this || c->isExit || !fits(kind, *c)) continue;
        // Somebody at 10 m counts as 9.5 m and comes before a person at 9.8 m. The reduced value
        // also goes to `isBehind` and `sees`.
        if (!c->isGoal) distance *= 0.95f;  // people who walk count as a little nearer
        if (isBehind(glm::dot(ahead, c->object().position() - here), distance)) continue;
        candidates.push_back({distance, i});
    }
    kept = nobody;
    // The standard heap keeps its largest element in front, so the order is reversed to get the
    // nearest there. Equal distances go to the lower number.
    auto later = [](const Candidate& a, const Candidate& b) {
        return a.distance != b.distance ? a.distance > b.distance : a.no > b.no;
    };
    // A heap is cheaper than sorting, because the loop usually needs just the first few
    // candidates.
    std::make_heap(candidates.begin(), candidates.end(), later);
    while (!candidates.empty()) {
        Candidate next = candidates.front();
        if (sees(*this, *person(next.no), next.distance)) return kept = next.no;
        std::pop_heap(candidates.begin(), candidates.end(), later);
        candidates.pop_back();
    }
    return nobody;
}

void Character::LookNearestCharacter() {
    if (main && main->inPrecra) {
        lookTarget = -1;
        return;
    }
    int other = GetNearest0(human);
    // The search leaves out `isDakko`, but an answer kept from before may still name that person.
    if (other == nobody || other == isDakko) {
        emotion -= 0.01f * stepTime();
        return;
    }
    float distance = getDistance(other);
    // Between 8 and 10 m company still raises `emotion`, without a greeting or a turn of the head.
    // Farther away it stays unchanged.
    if (distance < 10) emotion += 0.01f * stepTime();
    if (distance > 8 || other == lookTarget) return;
    if (state == st::gotoSchool && (!fukidasi || fukidasi->text().empty()))
        showTalkText(words("おはー", "Good morning"));
    if (lookTargetFlag) LookAtTarget(other);
}
