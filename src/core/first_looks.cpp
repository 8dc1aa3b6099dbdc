// The initial looks and needs of each kind of person, from assets/tables/roster.json.
#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/base/random.h"
#include "engine/files/data.h"
#include "engine/scene/scene.h"

namespace {
/// Reads a number: a fixed one, [from, to] for a random whole number, or {"min", "max"} for any random number.
float drawn(const Data& value) {
    if (value.isObject()) return randomFloat(value.number("min"), value.number("max"));
    if (!value.isList()) return value.asNumber();
    std::vector<Data> ends = value.list();
    // Only the first and the last entry count, and both lose their fraction before the draw. An
    // empty list has no ends and must not get here.
    return float(randomInt(int(ends.front().asNumber()), int(ends.back().asNumber())));
}

// Maps names in the roster to whole-number fields. A new entry is enough to let the table set
// another field, as long as it is an int member of Character.
constexpr std::pair<const char*, int Character::*> numbers[] = {
    {"sex", &Character::sex},           {"model", &Character::model},
    {"hairNo", &Character::hairNo},     {"hairColor", &Character::hairColor},
    {"eyeColor", &Character::eyeColor}, {"megane", &Character::megane},
    {"cosNo", &Character::cosNo},       {"hatNo", &Character::hatNo},
    {"clubNo", &Character::clubNo},     {"fname", &Character::fname},
    {"lname", &Character::lname},       {"money", &Character::money}};
// Kept apart from the whole numbers because these keep their fraction, while apply() cuts the
// others to int.
constexpr std::pair<const char*, float Character::*> amounts[] = {{"height", &Character::height},
                                                                  {"inteli", &Character::inteli},
                                                                  {"hungry", &Character::hungry},
                                                                  {"urine", &Character::urine},
                                                                  {"hp", &Character::hp}};

// An empty slot counts as no squad member, so a gap in the slots starts a new squad.
bool isSquad(int slot) {
    Ref<Character> one = person(slot);
    return one && one->type == sakura;
}

/// The first two officers guard the post, the third is the captain.
void rankInSquad(Main& main, Character& officer) {
    // Hair 22 marks the captain, so whoever drew it by chance first gets another one.
    if (officer.hairNo == 22) officer.hairNo = randomInt(23, 33);
    int s = officer.no;
    // The rank follows from the lower neighbours alone. With a squad in slots 60 to 63, 60 and 61
    // lack two colleagues below them and keep the post, 62 has exactly two and becomes captain,
    // and 63 has three and stays ordinary. The lower slots must therefore be filled before this
    // runs.
    if (!isSquad(s - 1) || !isSquad(s - 2)) {
        officer.keepsPost = true;
        officer.cosNo = 1;
        officer.hp = randomFloat(350, 500);
    } else if (!isSquad(s - 3)) {
        main.captainSakura = s;
        officer.hairNo = 22;
    }
}

void drawGlasses(Character& one) {
    // One in ten gets 2. Of the other nine tenths, again one in ten gets 1, so about 9% have 1 and
    // 81% have 0.
    if (chance(0.1f))
        one.megane = 2;
    else
        one.megane = chance(0.1f);
}

void lookLikePupil(const Main& main, Character& one) {
    const int s = one.no;
    // The player's looks come from the saved settings instead of chance, and nothing below may
    // replace them.
    if (isPlayer(one)) {
        const EnvData& env = main.env1;
        one.sex = env.sex, one.cosNo = env.cosNo, one.clubNo = env.clubNo;
        one.hairNo = env.hairNo, one.rev = env.rev, one.hairColor = env.hairColor;
        one.megane = env.megane, one.eyeColor = env.eyeColor;
        one.hatNo = env.hatNo, one.nekoMimi = env.nekoMimi, one.soxNo = env.soxNo;
        one.height = env.height;
        return;
    }
    // The list of heights may be shorter than the cast; people beyond its end get height 1.
    one.height = size_t(s) < main.sincho.size() ? main.sincho[size_t(s)] : 1;
    drawGlasses(one);
    if (one.sex == 1) {
        one.hairNo = one.cosNo = one.hairColor = 0;
        one.rev = false;
        one.eyeColor = randomInt(0, 4);
        return;
    }
    // Comes after the row of the kind, so a 6 drawn there turns into 14. A row for this one person
    // is applied later and can still set 6.
    if (one.hairNo == 6) one.hairNo = 14;
    one.cosNo = summerUniform(s);
}

// Fields that the row doesn't name keep their value. This lets a second row change a few details
// of the first.
void apply(Character& one, const Data& row) {
    for (auto [name, field] : numbers)
        if (row.has(name)) one.*field = int(drawn(row.field(name)));
    for (auto [name, field] : amounts)
        if (row.has(name)) one.*field = drawn(row.field(name));
    // Here the number in the row is a probability, not a value: 0.3 sets the flag for about three
    // people in ten.
    if (row.has("rev")) one.rev = chance(row.number("rev"));
}
}  // namespace

void Main::setCharaStatus(int startNo) {
    for (int s = std::max(startNo, 0); s < int(ch.size()); s++) setFirstLook(s);
}

void Main::setFirstLook(int no) {
    Ref<Character> who = person(no);
    if (!who) return;
    Character& one = *who;
    if (one.type == clerk) shopperNo = no;
    if (one.type == ::nurse) nurseNo = no;
    if (one.type == standClerk) shopperNo3 = no;
    if (no == slot::townClerk) shopperNo2 = no;
    one.height = 1;
    one.zomFlag = isBornZombie(one.type);

    std::vector<Data> rows;  // first the row of the kind, then the row of this person
    // A row without a slot falls back to this person's own number and so fits everybody of the
    // type. As the first match is used as the row of the kind, it has to stand before the personal
    // rows in the table.
    for (const Data& row : Data::load("tables/roster.json").field("kinds").list())
        if (row.whole("type") == one.type && row.whole("slot", no) == no) rows.push_back(row);
    if (!rows.empty()) apply(one, rows.front());
    if (one.type == student) lookLikePupil(*this, one);
    if (one.type == crowd || one.type == crowd2) drawGlasses(one);
    if (!isPlayer(one))
        for (size_t i = 1; i < rows.size(); i++) apply(one, rows[i]);
    if (one.type == sakura) rankInSquad(*this, one);
    // Has to follow all the rows and the squad ranks, since each of them can change hp.
    one.hpMax = one.hp;

    one.bindBody();
    if (one.type <= standClerk || one.type == hairdresser) setSincho(no);
    if (one.type == hairdresser || one.type == sakura || one.type == naoko || one.type == standClerk)
        setupHair(no, one.hairNo, one.rev, one.hairColor, one.eyeColor, one.megane, one.cosNo);

    if (one.type == crowd || one.type == crowd2) {
        if (ObjectRef square = find("/WayPoint/mob3"))
            one.object().setPosition(square->position() + getStartPos(square, 0.5f));
    } else if (one.type == zombie) {
        // The offset is added to the current position, so another call would move the zombie on
        // from there.
        one.object().setPosition(one.object().position() + getStartPos(one.object(), 8));
    }
    setStartPos(one.type, no);
}
