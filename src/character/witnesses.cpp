// What people see of others' misdeeds and misfortunes, and what they do about it: run, tell a teacher, give chase.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "ui/texts.h"

namespace {
/// Values of `captureReason`.
enum Reason : int { violence = 0, restroom = 2, weapon = 3, dressingRoom = 5, bath = 6 };

// Looks at the club alone, so callers check for `CharaType::student` themselves.
bool isCouncil(const Character& c) { return c.clubNo == ClubCode::president || c.clubNo == ClubCode::safetyCommittee; }
bool isBystander(const Character& c) {
    return isOneOf(c.type, {CharaType::crowd, CharaType::crowd2, CharaType::naoko, CharaType::reimu});
}
}  // namespace

void Character::tellPlayerSeen(bool now) {
    if (!now && !Main::English) return;
    // The number shown counts from one: a person whose `no` is 4 appears as "(#5)".
    std::string who = getName(no) + "(#" + std::to_string(no + 1) + ")";
    if (Ref<Character> player = person(playerNo))
        player->showMessage(filled(words("{who}に見られた", "It was seen by {who}"), {{"who", who}}));
}

void Character::fleeFrom(int no2) {
    targetNo = no2;
    state = st::escape2;
    newGoal();
}

// Fills in culprit, reason and goal before `newGoal`, as `fleeFrom` does with its target. If `no2`
// is nobody, the goal stays empty but the state still becomes `gotoCapture`.
void Character::chase(int no2, int reason) {
    captureReason = reason;
    murderNo = goalNo = no2;
    Ref<Character> culprit = person(no2);
    goal = culprit ? ObjectRef(culprit->object()) : nullptr;
    state = st::gotoCapture;
    newGoal();
}

// Takes the sights in order of urgency: a racing player close by, a murder or remembered culprit,
// then a mere swing. True means that the person now flees or goes to tell. A chase begun here
// still returns false, so false doesn't mean that nothing has changed.
bool Character::witnessCrime() {
    Ref<Character> player = person(playerNo);
    if (!player || no == playerNo) return false;
    bool racing = player->isMobile && player->speed > 0.5f;
    // A `murderNo` of 0 or more is a culprit this person remembers. It keeps the checks below
    // going even when the player does nothing unusual now.
    if (!player->nowMurder && !player->nowSwing && murderNo < 0 && !racing) return false;  // an ordinary day

    // Those already in `escape2` are left out, so one flight costs the player 10 points of
    // reputation once, not again in each call.
    if (racing && state != st::escape2 && glm::distance(player->object().position(), object().position()) < 1.3f) {
        showTalkText(words("あぶない", "Be careful!"));
        setReputation2(no, playerNo, -10);
        fleeFrom(playerNo);
        return true;
    }
    // During a zombie outbreak, fresh murders and swings count for nothing; a remembered culprit
    // still does.
    bool peace = !main->isZombie;
    bool swing = peace && player->nowSwing && !player->nowMurder && lookable(playerNo, 12);
    // An aimed weapon is noticed up to 20 away even without `lookable`. Other murders have to pass
    // it with 15.
    bool murder =
        peace && player->nowMurder && (lookable(playerNo, 15) || (isAimWeapon() && getDistance(playerNo) <= 20));
    bool remembers = murderNo >= 0 && lookable(murderNo, 15);
    if (!swing && !murder && !remembers) return false;
    bool saw = murder || remembers;
    if (saw) Main::humanKillerCount = 0;

    if (isBystander(*this) && saw && !isOneOf(state, {st::escape, st::escape2, st::gotoCapture})) {
        showTalkText(words("きゃー", "Oh god!"));
        fleeFrom(murder ? playerNo : murderNo);
        return true;
    }
    bool pupil = type == CharaType::student && !isCouncil(*this);
    // `escape2` is missing from this list on purpose of the order: a pupil who is merely running
    // away can still turn to telling the teachers. Council members are no `pupil` here and give
    // chase below.
    if (pupil && saw && !isOneOf(state, {st::escape, st::gotoCapture, st::gotoPrison})) {
        showTalkText(words(sex ? "うわ\n先生に言わないと" : "きゃー\n先生に伝えないと",
                           "Oh god!\nI'm gonna go\ntell the teachers"));
        tellPlayerSeen(murder);
        // A fresh murder replaces what the person remembered. Otherwise the old culprit, body and
        // `captureReason` stay, and those are what gets told.
        if (murder) {
            deadNo = GetNearest0(humanDead);
            captureReason = violence;
            murderNo = playerNo;
        }
        Ref<Character> culprit = person(murderNo);
        goal = culprit ? ObjectRef(culprit->object()) : nullptr;
        state = st::escape;
        newGoal();
        return true;
    }
    bool guards = isTeacher(type) || (type == CharaType::student && isCouncil(*this));
    if (guards && saw && !isOneOf(state, {st::gotoCapture, st::gotoPrison})) {
        showTalkText(words("なにやってるの！？", "What are you up to?"));
        tellPlayerSeen(murder);
        // Someone recognised from memory is chased for the reason already stored, which may be
        // trespassing and not violence, since `guardPrivacy` fills the same fields.
        chase(murder ? playerNo : murderNo, murder ? int(violence) : captureReason);
    }
    if (!swing) return false;
    bool chases = isOneOf(state, {st::gotoCapture, st::gotoPrison});
    // Guards who have a culprit in mind aren't diverted by a swing. This also stops a second chase
    // right after the one above, which has set `murderNo`.
    if (guards && !chases && murderNo < 0) {
        targetNo = playerNo;
        showTalkText(words(sex ? "あぶないだろ" : "あぶないでしょ", "Watch out!"));
        tellPlayerSeen(true);
        setReputation(no, playerNo, -10);
        chase(playerNo, weapon);
    } else if ((isBystander(*this) || pupil) && !chases && state != st::escape2) {
        showTalkText(words("あぶない", "Be careful!"));
        fleeFrom(playerNo);
        return true;
    } else if (isOneOf(type, {CharaType::badBoy, CharaType::badGirl}) && state != st::gotoCapture && murderNo < 0 &&
               lookable(playerNo, 5)) {
        // These types react to a swing within 5, although `swing` itself reaches 12.
        targetNo = playerNo;
        showTalkText(words("なんだお前？", "Watch out!"));
        tellPlayerSeen(true);
        chase(playerNo, weapon);
    }
    return false;
}

void Character::guardPrivacy() {
    struct Room {
        // A pointer to member lets one loop test a different flag in each row. It is applied to a
        // `Character`, so the flags must stay in a base class of it.
        bool Places::*inside;
        int guests;  ///< the sex that belongs there
        float reach;
        int reason;
    };
    // For example, when somebody of sex 0 in `inOnsen2` sees somebody of sex 1 there within 8, the
    // second row applies and the reason is `bath`.
    static constexpr Room rooms[] = {{&Places::inWomensToilet, 0, 5, restroom},
                                     {&Places::inOnsen2, 0, 8, bath},
                                     {&Places::inOnsen3, 1, 8, bath},
                                     {&Places::inDressingArea, 0, 5, dressingRoom}};
    // Asked of both sides: people who are fleeing, chasing or on their way to an accident neither
    // complain nor are complained about.
    auto busy = [](const Character& c) {
        return isOneOf(c.state, {st::escape, st::escape2, st::gotoAccident, st::gotoCapture, st::gotoPrison});
    };
    for (const Room& room : rooms) {
        if (!(this->*room.inside) || sex != room.guests || busy(*this)) continue;
        for (const Ref<Character>& other : Main::chcc) {
            if (!other || !((*other).*room.inside) || other->sex == sex || other->no == lover || other->isDead ||
                other->isExit || other->zomFlag || busy(*other) || !lookable(other->no, room.reach))
                continue;
            if (anim) anim->trigger("Surprised");
            LookAtNow(other->no);
            // People of sex 1 leave it at the question: no goal, state or culprit changes.
            if (sex == 1) return showTalkText(getName(other->no) + words("\nなんでいるの?", "\nWhy？"));
            showTalkText(words("入っちゃだめ", "Get out!"));
            if (isTeacher(type)) {
                reportNo = other->no;
                deadNo = -1;
                return chase(other->no, room.reason);
            }
            captureReason = room.reason;
            // `murderNo` holds any culprit, here a trespasser. From now on `witnessCrime` treats
            // this person as remembered.
            murderNo = other->no;
            goal = other->object();
            state = st::escape;
            return newGoal();
        }
    }
}

// The undead come first; the human counts only with `killerFlag`. Pass -1 for nobody. On false
// nothing has changed, so the caller can go on to other reactions.
bool Character::attackWhoeverThreatens(int undeadNo, int humanNo) {
    Ref<Character> monster = person(undeadNo), other = person(humanNo);
    bool slayer = other && other->killerFlag;
    if (!monster && !slayer) return false;
    targetNo = monster ? undeadNo : humanNo;
    showTalkText(monster ? words("ゾンビだ", "zombie!") : words("殺人鬼だ", "killer!"));
    state = st::attack;
    newGoal();
    return true;
}

// Dangers come before evidence: zombies and killers, then a bloodstained player, then a corpse.
// Killers and zombies themselves notice nothing.
bool Character::noticeAlarms() {
    if (killerFlag || zomFlag) return false;
    auto inSight = [&](int kind) {
        // One candidate of each kind is tried. If it is out of sight, the answer is -1 and no
        // other is looked for.
        int found = GetNearest0(kind);
        return found >= 0 && lookable(found, 15) ? found : -1;
    };
    int monster = inSight(undead), near = inSight(human), body = inSight(humanDead);
    if (monster < 0 && near < 0 && body < 0) return false;
    Ref<Character> walkingDead = person(monster), neighbour = person(near), corpse = person(body);

    bool fights = isOneOf(state, {st::gotoCapture, st::attack});
    bool turned = walkingDead && !isOneOf(walkingDead->type, {CharaType::zombie, CharaType::zombieGirl});
    // Stands before the test of `fights`, so naoko breaks off even a chase for someone who has
    // turned into a zombie without being of a zombie type.
    if (type == CharaType::naoko && turned && state != st::attack) return attackWhoeverThreatens(monster, -1);
    if (!fights && (type == CharaType::sakura || isAimWeapon()) && attackWhoeverThreatens(monster, near)) return true;
    if (!fights && state != st::escape2 && (walkingDead || (neighbour && neighbour->killerFlag))) {
        showTalkText(walkingDead ? words("ゾンビだ", "zombie!") : words("殺人鬼だ", "Killer!"));
        fleeFrom(walkingDead ? monster : near);
        return true;
    }
    bool calm = !isOneOf(state, {st::escape, st::escape2, st::gotoAccident, st::gotoCapture, st::attack});
    bool timid = type == CharaType::student || type == CharaType::naoko;
    if (timid && calm && near == playerNo && neighbour->bloody > 2) {
        showTalkText(words(sex ? "血まみれだ!" : "血まみれよ!", "You have\nbloood!"));
        fleeFrom(playerNo);
        return true;
    }
    // `findBody` stores the corpse in `deadNo`, so the same one doesn't alarm this person again.
    // Whoever has a culprit in mind passes bodies by.
    return corpse && body != deadNo && murderNo < 0 && findBody(*corpse, timid);
}

bool Character::findBody(Character& corpse, bool timid) {
    if (timid) {
        if (isOneOf(state, {st::escape, st::escape2, st::gotoCapture, st::attack})) return false;
        showTalkText(words("死んでる", "Oh my gosh!\n What have you done!"));
        state = st::escape;
    } else {
        // Relies on the order of `CharaType`: a type inserted between these two becomes staff
        // here.
        bool staffMember = type >= CharaType::classTeacher && type <= CharaType::lecturer;
        bool comrade = type == CharaType::sakura && corpse.type == CharaType::sakura;
        if (!staffMember && !comrade) return false;
        if (isOneOf(state, {st::gotoAccident, st::gotoCapture, st::attack, st::gotoPrison})) return false;
        // A corpse that has its `targetedTeacher` is left to them, except by the nurse, who goes
        // anyway.
        if (type != CharaType::nurse && corpse.targetedTeacher != -1) {
            showTalkText(words("まかせる", "It’s up to you"));
            return false;
        }
        showTalkText(words("死んでる", "Oh my!\nThat's horrible!\nWho could have done this!"));
        state = st::gotoAccident;
    }
    deadNo = corpse.no;
    murderNo = -1;
    newGoal();
    return true;
}

// Called on the teacher who is told. Without effect if teacher, witness, culprit and body aren't
// distinct where they must be, or if the teacher is already after somebody.
void Character::report(int murderNo2, int deadNo2, int talkNo, int reason) {
    Ref<Character> culprit = person(murderNo2), witness = person(talkNo), body = person(deadNo2);
    if (!witness || !isTeacher(type) || isOneOf(no, {talkNo, murderNo2, deadNo2})) return;
    if (culprit && (culprit == witness || culprit->killerFlag)) return;
    if (body && body == witness) return;
    if (isOneOf(state, {st::gotoCapture, st::gotoPrison}) || murderNo >= 0) return;
    // Without a culprit there must be a body, and the teacher mustn't have one to see to already.
    // Past this check `body` is set whenever `culprit` isn't, which the last lines need.
    if (!culprit && (!body || deadNo >= 0 || state == st::gotoAccident || !anim ||
                     (type == CharaType::sakura && body->type != CharaType::sakura)))
        return;

    setPace(0);
    // Counts as arrival, so a walk still waiting in `walkToGoal` ends instead of competing with
    // the new goal.
    isGoal = true;
    LookAtNow(talkNo);
    reportNo = talkNo;
    deadNo = deadNo2;
    if (culprit) {
        std::string me = getName(no), who = getName(talkNo) + "(#" + std::to_string(talkNo + 1) + ")";
        if (Ref<Character> player = person(playerNo))
            player->showMessage(filled(words("{me}が{who}から報告を受けた", "{me} got a report from {who}"),
                                       {{"me", me}, {"who", who}}));
        return chase(murderNo2, reason);
    }
    goal = nullptr;
    // Heads for the place where the body lies now, with no object to follow if it is moved later.
    goalPos = body->object().position();
    state = st::gotoAccident;
    newGoal();
}
