/*
 * Keeps what people think of others in their `reputation`, indexed by the slot of the person
 * judged, and turns events into changes of rating and mood. Single changes pass through
 * changeRating, which checks both people and applies the limits, while setAllReputation writes to
 * the lists directly. sendEval and sendEval0 add what can be seen: a look, a gesture, a bobbing
 * mark and a number. informationUpdate searches the ratings for those who stand out, so its
 * results are as old as its last full run.
 */
#include "social/ratings.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "costume/size.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "social/closeness.h"
#include "ui/texts.h"

namespace {
constexpr float lowest = -100, highest = 700;
constexpr uint32_t white = 0xFFFFFF, red = 0xFF0000, blue = 0x0000FF, pink = 0xFF8080;

std::string signedNumber(float value) { return (value > 0 ? "+" : "") + formatNumber(double(value)); }

void showChange(Character& of, float by, bool byPlayer = false) {
    if (by != 0) of.pointText(filled(Main::TL("{n}eval"), {{"n", signedNumber(by)}}), by > 0 ? white : red, byPlayer);
}
}  // namespace

bool canRate(const Character& who, int of) { return of >= 0 && size_t(of) < who.reputation.size() && of != who.no; }

float rating(const Character& who, int of) { return canRate(who, of) ? who.reputation[size_t(of)] : 0; }

// The sum is cut at the limits and the surplus is lost: 690 + 30 gives 700, and a later -30 leads
// to 670. True means that the change was allowed, even if the value already stood at a limit.
bool changeRating(Character& who, const Character& of, float by) {
    if (!canRate(who, of.no) || who.zomFlag || of.zomFlag || who.isDead || of.isDead) return false;
    float& value = who.reputation[size_t(of.no)];
    value = std::clamp(value + by, lowest, highest);
    return true;
}

// The number shown is the sum over the raters: 20 raters at -5 show -100. No limit is applied
// here, so 698 + 10 stays at 708 until a changeRating clamps it.
void setAllReputation(Character& of, float by) {
    float total = 0;
    for (Character& who : everybody())
        if (isOfSchool(who.type) && canRate(who, of.no)) {
            who.reputation[size_t(of.no)] += by;
            total += by;
        }
    showChange(of, total);
}

void Character::setReputation(int no2, int no3, float v) {
    Ref<Character> who = person(no2), of = person(no3);
    if (who && of && changeRating(*who, *of, v)) showChange(*of, v, isPlayer(*who));
}

void Character::setReputation2(int no2, int no3, float v) {
    Ref<Character> who = person(no2), of = person(no3);
    if (who && of) changeRating(*who, *of, v);
}

void cheer(Character& who, int points) {
    who.emotion += float(points);
    who.pointText(filled(Main::TL("{n}emotion"), {{"n", signedNumber(float(points))}}), points > 0 ? pink : blue);
}

namespace {
/// Shows a person's reaction.
void react(Character& who, float value) {
    const char* gesture = value > 0 ? "Joy" : "Sad";
    who.emotion += value;
    if (!who.isAnime(gesture)) showGesture(who, gesture);
    who.start(who.EmotionMarkMoving(value > 0 ? "Smile" : "Namida"));
}
}  // namespace

// Works in both directions: the two ratings move by the same value, while the mood and the mark
// are this person's. With 0 the person just looks.
void Character::sendEval(int no2, float value) {
    LookAtNow(no2);
    if (value == 0) return;
    react(*this, value);
    if (const Ref<Character> other = person(no2)) showTalkText(answerTo(*other, value));
    setReputation(no, no2, value);
    setReputation(no2, no, value);
}

// One-sided: the other person's opinion stays as it is. A further positive value during the Joy
// gesture adds no mood and no mark, but still counts for the rating.
void Character::sendEval0(int no2, float val) {
    LookAtNow(no2);
    if (val != 0 && !(val > 0 && isAnime("Joy"))) react(*this, val);
    setReputation(no, no2, val);
}

void Character::informationUpdate() {
    auto counts = [](const Character& who) { return !who.zomFlag && !who.killerFlag && who.type != sakura; };
    if (!counts(*this) || isDead || isExit || reputation.empty()) return;
    LoveMaxNo = HateMaxNo = LovedMaxNo = HatedMaxNo = -1;
    LoveMax = LovedMax = 10;  // a lower rating is no love
    // Starts above the usual limit, so that the first person counted takes the place. Hate here
    // means the lowest rating, even a positive one: 30, 5, 80 ends with 5.
    HateMax = HatedMax = 10000;
    TotalEval = 0;
    int raters = 0;
    auto keep = [](bool better, float value, int of, float& best, int& bestNo) {
        if (better) best = value, bestNo = of;
    };
    for (const Character& other : everybody()) {
        if (&other == this || !counts(other) || !canRate(*this, other.no) || !canRate(other, no)) continue;
        const float given = rating(*this, other.no), received = rating(other, no);
        const bool courts = areOfOneAge(*this, other);
        keep(courts && given > LoveMax, given, other.no, LoveMax, LoveMaxNo);
        keep(courts && received > LovedMax, received, other.no, LovedMax, LovedMaxNo);
        keep(given < HateMax, given, other.no, HateMax, HateMaxNo);
        keep(received < HatedMax, received, other.no, HatedMax, HatedMaxNo);
        TotalEval += received;
        raters++;
    }
    AVGEval = raters ? TotalEval / float(raters) : 0;
}

namespace {
/// A mark that moves up and down beside the head, on the side away from the player, where neither balloon nor name
/// hides it. It returns to its place however this ends.
class Bob {
public:
    // `mark` has been moved from by the time at_ is set, so at_ reads mark_. This needs mark_ to
    // be declared before at_.
    Bob(Character& who, Ref<Sprite> mark) : who_(who), mark_(std::move(mark)), at_(mark_->object().localPosition()) {}
    Bob(const Bob&) = delete;
    Bob& operator=(const Bob&) = delete;
    ~Bob() {
        if (!mark_) return;
        mark_->object().setLocalPosition(at_);
        mark_->setEnabled(false);
    }
    void rise(float by) const {
        if (!mark_ || !who_ || !who_->Baloon) return;
        constexpr float aside = 0.46f, below = 0.16f, before = 0.25f;  // not behind the hair or a raised arm
        const Object& eye = who_->cameraTransform ? *who_->cameraTransform : who_->object();
        const vec3 right = eye.right(), ahead = eye.forward();
        const Ref<Character> player = person(Character::playerNo);
        const float away = player ? glm::dot(who_->object().position() - player->object().position(), right) : 0;
        const vec3 place = right * std::copysign(aside, away) - ahead * before + vec3(0, by - below, 0);
        mark_->object().setPosition(who_->Baloon->position() + place * sizeOf(*who_));
    }

private:
    Ref<Character> who_;
    Ref<Sprite> mark_;
    vec3 at_;
};
}  // namespace

Routine<> Character::EmotionMarkMoving(const char* name) {
    const std::string_view wanted = name;
    const Ref<Sprite> mark = wanted == "Smile" ? SmileImage : wanted == "Namida" ? NamidaImage : WarnImage;
    if (zomFlag || !mark || mark->enabled()) co_return;
    for (const Ref<Sprite>& other : {SmileImage, NamidaImage, WarnImage})
        if (other) other->setEnabled(false);
    if (wanted == "Smile") smileSakura();
    if (wanted == "Namida") sadSakura();
    mark->setEnabled(true);
    // Remembered so that the end of this routine doesn't break off a different talk begun in the
    // meantime.
    const int during = talk;
    {
        // The inner block ends Bob, which hides the mark, before the five seconds of waiting
        // begin.
        const Bob bob(*this, mark);
        constexpr float beat = 1 / 3.f, high = 0.1f;
        // Seven hops of a third of a second, about 2.3 s together. At 1/6 s the sine is 1 and the
        // mark is 0.1 up.
        for (float time = 0; time < 7 * beat; time += frameTime) {
            bob.rise(high * std::abs(std::sin(time / beat * 3.14159f)));
            co_await nextFrame();
        }
    }
    co_await seconds(5);
    if (isCommunicate && talk == during) stopTaklingEachOther();
}
