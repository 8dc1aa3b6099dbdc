/*
 * Works out what a single hit does to a person. `takeHarm` drops hits that can't count, packs the
 * rest into a `Hurt`, scales damage and push by kind, size and body part, and hands it to one of
 * three paths: limp bodies, the undead or living people. The steps change `h.harm` in place, so
 * their order decides the numbers. Money, ratings and the cause of death are settled before
 * `kill`, and survivors pick their reaction from a table. `timer3` links successive hits: while it
 * runs, further ones are ignored.
 */
#include "combat/harm.h"
#include "character/poses.h"
#include "combat/captivity.h"
#include "combat/deeds.h"

#include "character/character.h"
#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/blood.h"
#include "combat/bodies.h"
#include "combat/dying.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/requests.h"
#include "player/menus.h"
#include "social/courtesies.h"
#include "social/ratings.h"
#include "ui/missions.h"
#include "ui/texts.h"

namespace {
constexpr uint32_t red = 0xFF0000;

/// A single hit, while the functions below work out its effects.
struct Hurt {
    Character& who;
    const HarmKind& kind;
    // A copy, which the steps of `takeHarm` scale in place: `killHuman` sees the weighted damage
    // and push, not those of the caller.
    Harm harm;
    Ref<Character> by;  ///< the attacker; none for cars, falls and soldiers

    bool isPlayers() const { return by && isPlayer(*by); }
    // Searches inside the part's name and minds the case: "Spine1" counts as "Spine".
    bool isOn(std::initializer_list<std::string_view> parts) const {
        return std::any_of(parts.begin(), parts.end(),
                           [&](std::string_view part) { return harm.part.find(part) != harm.part.npos; });
    }
    bool isOnHead() const { return isOn({"Head", "Neck"}); }
    // Close hits can behead those for whom `isBornZombie` holds, hits from afar just the type
    // `zombie`. In `hurtUndead` a true answer kills, whatever `hp` is left.
    bool takesHead() const {
        const bool isLoose = kind.isFromAfar ? who.type == zombie : isBornZombie(who.type);
        return isLoose && who.existHead && isOnHead() && !kind.isPlain();
    }
    void pays(float share) const;  ///< moves a share of the victim's money to the attacker
    void please(float much) const {
        if (by) by->emotion += much;
    }
};

// Rounds down: 10% of 15 is 1. The money leaves the victim even if there is no attacker to receive
// it.
void Hurt::pays(float share) const {
    const int loot = int(float(who.money) * share);
    who.money -= loot;
    if (by) by->money += loot;
}

/// Large people feel less, unless the attacker is large, too.
void weighBySize(Hurt& h) {
    // A victim with `titan` 2 takes half: 10 damage becomes 5. If the attacker's `titan` is above
    // 1, too, the factor is multiplied by 2 again and the 10 stay. Plain kinds skip this second
    // step.
    float by = 1;
    if (h.who.titan > 1) by /= h.who.titan;
    if (h.by && h.by->titan > 1 && h.kind.answer != HarmKind::none) by *= h.who.titan;
    h.harm.damage *= by;
    h.harm.push *= by;
}
// The head is asked first and doubles the damage. The trunk takes half as much again and twice the
// push; other parts keep both values.
void weighByPart(Hurt& h) {
    if (h.isOnHead()) {
        h.harm.damage *= 2;
    } else if (h.isOn({"Torso", "Hips", "Spine", "HipMaster"})) {
        h.harm.damage *= 1.5f;
        h.harm.push *= 2;
    }
}

/// Fighting monsters is no crime, and earlier crimes are forgotten.
void beginDanger(Character& player) {
    player.clearMurderNo(player.no);
    player.freeze = false;
    // While this is set, `blame` clears the player's record as soon as it has made it, and
    // `killHuman` adds nothing to `humanKillerCount`.
    player.main->isZombie = true;
}

/// Marks the player as violent. With monsters near this is forgiven at once.
void blame(Character& by) {
    by.setNowMurder();
    if (by.main->isZombie) by.clearMurderNo(by.no);
}

// Gets the hit before size and part are weighed, so the push isn't reduced for a large body. `hp`
// and money stay as they are, but the player can still be blamed for hitting a corpse.
void hurtTheDead(Hurt& h) {
    if (h.isPlayers()) {
        h.by->emotion++;
        if (h.who.zomFlag || h.who.killerFlag)
            h.by->clearMurderNo(h.by->no);
        else if (h.kind.isCrime)
            blame(*h.by);
    }
    pushBody(h.who, h.harm.along, h.harm.push, 1);
    if (h.takesHead() && !h.kind.isFromAfar) loseHead(h.who);
}

void countZombie(Hurt& h) {
    Character& who = h.who;
    Main& main = *who.main;
    if (h.isPlayers()) {
        h.by->zombieKillCount++;
        // With 120 kills the missions for 10 and 100 are both reported, and again after each
        // further kill, so `SetMissionComplete` has to bear repeated calls.
        const int kills = ++main.env1.zombieKillerCount;
        main.SetMissionComplete(mission::zombie);
        for (auto [mission, from] :
             {std::pair(mission::zombies10, 10), {mission::zombies100, 100}, {mission::zombies200, 200}})
            if (kills >= from) main.SetMissionComplete(mission);
        Ref<Character> saved = person(who.goalNo);
        if (saved && saved != h.by && !h.kind.isFromAfar) saved->start(ThankYou(saved));
    } else if (h.by && h.by->type == student) {
        main.SetMissionComplete(mission::classmateWins);
    }
}

// Dropping coins doesn't lower `who.money`, so `pays` takes its share from the full sum. In a
// `purse` of 1000 with a share of 0.3, the player finds 300 on the ground and gets about 90 at
// once; another attacker gets about 300, and nothing is dropped.
void lootUndead(Hurt& h) {
    Character& who = h.who;
    const bool girl = who.type == zombieGirl;
    auto drop = [&](float share) {
        if (h.isPlayers()) who.main->dropCoin(float(who.money) * share, who.object().position());
    };
    if (h.kind.ofUndead == HarmKind::most) return h.pays(0.9f);
    if (h.kind.ofUndead == HarmKind::coins && isBornZombie(who.type))
        return drop(randomFloat(0.1f, 0.2f) * (girl ? 2 : 1));
    if (h.kind.ofUndead != HarmKind::purse) return;
    const float share = randomFloat(0.2f, 0.4f) * (girl ? 3 : 1);
    drop(share);
    // The share of a `zombieGirl` can reach 0.4 * 3 = 1.2, and without the cap her money would
    // fall below zero.
    h.pays(std::min(h.isPlayers() ? share * 0.3f : share, 1.f));
}

/// Stores what the player reads when the game is over.
void rememberEnd(const Hurt& h) {
    Character& who = h.who;
    who.endedBy = h.by ? h.by->no : -1;
    // A known attacker outweighs the cause of the kind: a blast set off by somebody else reads as
    // `somebody`. If the victims set it off themselves, `takeHarm` has left `by` empty and it
    // reads as `blast`.
    if (h.by)
        who.diedOf = DeathBy::somebody;
    else if (h.kind.cause)
        who.diedOf = *h.kind.cause;
    else if (h.harm.by != who.no)  // falls and bad food have set the cause themselves
        who.diedOf = h.harm.by == soldierNo ? DeathBy::soldier : DeathBy::vehicle;
}

void tellDeath(const Hurt& h) {
    if (h.kind.isPlain()) return h.who.killedVoice();
    h.who.pointText(words("死亡", "Killed"), red, h.isPlayers());
    h.please(10);
}

void killUndead(Hurt& h) {
    Character& who = h.who;
    // Settled before `kill`, so that nothing done to the body there can change the answer.
    const bool beheaded = h.takesHead();
    who.hp = 0;
    rememberEnd(h);
    countZombie(h);
    lootUndead(h);
    tellDeath(h);
    who.kill(h.harm.along, h.harm.push);
    if (beheaded) loseHead(who);
    if (h.by && h.kind.answer == HarmKind::ofShots && h.by->anim) h.by->anim->trigger("Joy");
    if (isPlayer(who)) endGame(who);
}

void hurtUndead(Hurt& h) {
    Character& who = h.who;
    if (h.isPlayers() && h.kind.isCrime) beginDanger(*h.by);
    who.hp -= h.harm.damage;
    if (!h.kind.isPlain()) {
        who.playSound(Main::se5);
        who.emotion -= 30;
    }
    if (h.by && isOfSchool(h.by->type) && h.kind.isResented) setAllReputation(*h.by, h.harm.damage / 60);
    if (who.hp <= 0 || h.takesHead()) return killUndead(h);
    if (who.anim && !who.isCrouch) who.anim->trigger("damage");
    if (h.kind.isPlain()) return;
    who.pointText(filled(words("HP -{n}", "-{n} HP"), {{"n", formatNumber(h.harm.damage, 1)}}), red, h.isPlayers());
    h.please(3);
    crouch(who);  // wounded zombies crawl
    who.pose("ZomWalk", false);
}

void killHuman(Hurt& h) {
    Character& who = h.who;
    who.hp = 0;
    rememberEnd(h);
    // The reason for which the attacker was after this victim, or -1. It is read before the steps
    // below can change it, and handed to the player at the end.
    const int why = h.by && h.by->murderNo == who.no ? h.by->captureReason : -1;
    if (h.kind.isCrimeWhenFatal) blame(*h.by);
    tellDeath(h);
    const float loot = randomFloat(h.kind.lootFrom, h.kind.lootTo);
    // Killers leave twice the share on the ground besides what the attacker gets: of 1000 at 0.08,
    // about 160 in coins and 80 for the attacker. This comes before `pays`, which lowers the sum.
    if (who.killerFlag && loot > 0) who.main->dropCoin(float(who.money) * loot * 2, who.object().position());
    h.pays(loot);
    who.kill(h.harm.along, h.harm.push);
    if (isPlayer(who)) {
        who.captureReason = why;
        return endGame(who);
    }
    // Staff count whoever killed them, whereas the next count asks for the player as the attacker
    // and for no monsters near.
    if (isStaff(who.type) && h.kind.counts != HarmKind::nobody) Main::teacherKillCount++;
    if (h.isPlayers() && h.kind.counts == HarmKind::everybody && !who.main->isZombie) Main::humanKillerCount++;
}

// --- what the victim does

bool always(const Character&) { return true; }
bool isKiller(const Character& who) { return who.killerFlag; }
bool isOfficer(const Character& who) { return who.type == sakura; }
bool isBrawler(const Character& who) { return isRowdy(who.type, who.sex); }
bool hitsBack(const Character& who) { return isBrawler(who) || isStaff(who.type) || keepsOrder(who.clubNo); }
bool isSchoolPerson(const Character& who) { return isOfSchool(who.type); }
// Relies on the order of the character types: one added between `crowd` and `hairdresser` becomes
// timid, too.
bool isTimid(const Character& who) { return (who.type >= crowd && who.type <= hairdresser) || who.type == naoko; }

// A test and the state it leads to. Order matters in the tables: in `toBlows`, staff match
// `hitsBack` before `isSchoolPerson` and give chase. `toShots` asks for `isBrawler` instead, so
// staff who aren't rowdy run to tell.
struct Reaction {
    bool (*is)(const Character& who);
    int state;
};
// The first matching row counts.
constexpr Reaction toBlows[] = {{isKiller, st::escape2},
                                {isOfficer, st::gotoCapture},
                                {hitsBack, st::gotoCapture},
                                {isSchoolPerson, st::escape},
                                {always, st::escape2}},
                   toShots[] = {{isKiller, st::escape2},
                                {isOfficer, st::gotoCapture},
                                {isBrawler, st::gotoCapture},
                                {isTimid, st::escape2},
                                {always, st::escape}},
                   toKillers[] = {{isKiller, st::escape2}, {isSchoolPerson, st::escape}, {always, st::escape2}},
                   toDanger[] = {{always, st::escape2}};

/// Starts the reaction, unless the person is already doing it.
void react(Character& who, int state, int by) {
    // `targetNo` moves to the newest attacker even if the person is already fleeing, but the
    // flight itself isn't started again.
    if (state == st::escape2) {
        who.targetNo = by;
        if (!isOneOf(who.state, {st::escape, st::escape2, st::attack})) fleeFrom(who, by);
        return;
    }
    // Without this, a second blow from the same person would restart the chase or the run.
    if (who.state == state && who.murderNo == by) return;
    const Deed deed{.murderNo = by, .captureReason = reason::violence};
    if (state == st::gotoCapture)
        giveChase(who, deed);
    else if (who.state != st::attack)
        runToTell(who, deed);
}

/// Calls other officers, however far away they are.
void callReinforcements(Character& who, int by) {
    who.showTalkText(words("応援要請", "Send reinforcements"));
    tellPlayer(filled(words("{who}より応援要請", "{who}: send reinforcements"),
                      {{"who", Character::getName(who.no) + "(#" + std::to_string(who.no + 1) + ")"}}));
    // The others are sent through `react`, not `answer`, so they don't call for help in turn.
    // Those already chasing this person are skipped and don't reply again.
    for (Character& other : everybody()) {
        if (&other == &who || other.type != sakura || other.keepsPost || other.zomFlag || other.no == by) continue;
        if (other.murderNo == by && other.state == st::gotoCapture) continue;
        other.reportNo = who.no;
        react(other, st::gotoCapture, by);
        other.angrySakura();
        other.showTalkText(words("了解", "roger"));
    }
}

// `toKillers` has no chase in it, so even officers and staff run from a masked attacker. Kinds
// with `dodge`, such as `farShot`, lead to flight although the attacker may be known.
const Reaction* reactionsTo(const Hurt& h) {
    const bool isNamed = h.by && !h.by->isDead;  // somebody who can be chased
    if (!isNamed || h.kind.answer == HarmKind::dodge) return toDanger;
    if (h.by->killerFlag) return toKillers;
    return h.kind.answer == HarmKind::ofBlows ? toBlows : toShots;
}

void answer(Hurt& h) {
    Character& who = h.who;
    if (h.kind.answer == HarmKind::none || h.harm.by == who.no) return;  // nobody is to blame for a fall
    if (isCaptive(who)) return;                                          // can't get away
    // The tables end with `always`, which stops the loop below. A new table needs such a last row,
    // too.
    const Reaction* row = reactionsTo(h);
    while (!row->is(who)) row++;
    react(who, row->state, h.harm.by);
    // `h.by` is set here: `gotoCapture` stands just in `toBlows` and `toShots`, which
    // `reactionsTo` picks for a living attacker.
    if (row->state == st::gotoCapture && isOfficer(who) && !who.keepsPost) callReinforcements(who, h.by->no);
}

void hurtHuman(Hurt& h) {
    Character& who = h.who;
    if (h.isPlayers() && h.kind.isCrime) {
        if (who.killerFlag)
            beginDanger(*h.by);
        else
            blame(*h.by);
    }
    if (!h.kind.isPlain()) {
        if (!isPetrified(who)) who.killedVoice();
        who.emotion -= 30;
    }
    // Comes before `mercy`: a shot worth 39 costs 9.75 in the rating but takes 13 from `hp`. Even
    // a hit without damage costs 2.
    if (h.by && isOfSchool(h.by->type) && h.kind.isResented)
        who.setReputation2(who.no, h.by->no, -std::max(h.harm.damage * 0.25f, 2.f));
    if (!isPlayer(who)) h.harm.damage *= h.kind.mercy;
    // Damage equal to `hp` kills. A hit of 0 can't, as `isLimp` has already sorted out people
    // without `hp`.
    if (h.harm.damage >= who.hp) return killHuman(h);

    who.hp -= h.harm.damage;
    if (isSteered(who)) breakOff(who);
    if (who.sleep) wake(who);
    if (!h.kind.isPlain()) {
        if (h.harm.damage > 0)
            who.pointText(filled(words("HP -{n}", "-{n} HP"), {{"n", formatNumber(h.harm.damage, 1)}}), red,
                          h.isPlayers());
        h.please(3);
    }
    if (isPetrified(who)) return;  // frozen people don't complain
    if (who.anim) who.anim->trigger("damage");
    who.exclaim(words("痛い", "Ouch!"));
    who.sadSakura();
    answer(h);
}
}  // namespace

// A living person who has gone limp counts, too, and `takeHarm` then takes no `hp` from them.
bool isLimp(const Character& who) { return who.isDead || who.isRagDoll || who.hp <= 0; }

void takeHarm(Character& who, const HarmKind& kind, Harm harm) {
    if (!who.main || who.isExit || who.timer3 > 0) return;
    Ref<Character> by = harm.by == who.no ? nullptr : person(harm.by);
    // People under arrest can be hurt by the player, zombies and killers. Cars and soldiers leave
    // `by` empty and so do nothing to them.
    const bool isLawless = by && (isPlayer(*by) || by->zomFlag || by->killerFlag);
    if (isArrested(who) && !isLawless) return;  // a shot may have been fired before the arrest
    const bool lies = isLimp(who);
    Hurt h{who, kind, harm, by};
    // Returns before the guard is set, so that fire on a body doesn't shield it from the next
    // blow.
    if (lies && kind.answer == HarmKind::none) return;
    who.timer3 = kind.guard;
    // Still a hit: the guard time runs, and living victims may bleed and react as usual.
    if (!who.main->caniOS() && who.type <= nurse) h.harm.damage = 0;
    h.harm.damage *= kind.weight;
    if (kind.bleeds && !isPetrified(who) && bloodAllowed()) {
        who.playSound(Main::se6);
        splashBlood(harm.at);
    }
    if (lies) return hurtTheDead(h);
    weighBySize(h);
    // A `blow` of 10 weighs 13 by now. On a human head it becomes 26; on a zombie's it stays 13,
    // since `undeadByPart` is off.
    if (who.zomFlag ? kind.undeadByPart : kind.byPart) weighByPart(h);
    who.zomFlag ? hurtUndead(h) : hurtHuman(h);
}

// Without a torso, a point one unit above the person's position, whatever their size.
vec3 chestOf(const Character& who) {
    return who.playerTorso ? who.playerTorso->position() : who.object().position() + vec3(0, 1, 0);
}

// `parts` is viewed, not copied, which is enough because the `Harm` ends with this call.
void Character::getDamage2(int no2, const std::string& parts, vec3 pos, vec3 forward, float power, float damage) {
    takeHarm(*this, harm::blow, {no2, parts, pos, forward, power, damage});
}
void Character::getDamage2b(int no2, const std::string& parts, vec3 pos, vec3 forward, float power, float damage) {
    takeHarm(*this, harm::farShot, {no2, parts, pos, forward, power, damage});
}
// Unlike `getDamage2b`, this kind lets people chase or report the shooter, and spares those who
// aren't the player two thirds of the damage.
void Character::getDamage3(int no2, const std::string& parts, vec3 pos, vec3 forward, float power, float damage) {
    takeHarm(*this, harm::shot, {no2, parts, pos, forward, power, damage});
}
// Survivors don't react, and the part makes no difference. Of human deaths, those of staff are
// counted.
void Character::getDamage(int no2, const std::string& parts, vec3 pos, vec3 forward, float power, float damage) {
    takeHarm(*this, harm::blast, {no2, parts, pos, forward, power, damage});
}
