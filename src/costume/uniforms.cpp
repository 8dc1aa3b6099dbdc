// Which uniform each person wears, and who wears one at all. The setup menu says what the numbers of the settings mean.
#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"

namespace {
// Outfit numbers for one value of the uniform setting, which is the index into `uniforms`.
struct Uniform {
    int boys, girls, slimGirls;
};
constexpr int summer = -1;  ///< each girl has her own summer uniform
constexpr Uniform uniforms[] = {{6, summer, 1}, {0, 0, 0},    {7, 30, 30}, {7, 31, 31}, {-2, -2, -2}, {8, 36, 33},
                                {9, 37, 34},    {10, 38, 35}, {0, 42, 39}, {0, 43, 40}, {0, 44, 41}};
// The row of this setting is never looked up, because pupilsUniform() replaces it with 0 or 1
// first.
constexpr int mixed = 4;

// Setting 5 gives a boy 8, a girl 36 and a slim girl 33. Settings outside the table and bodies
// with a dress of their own get 0.
int pupilsUniform(const Character& who, const EnvData& settings) {
    int setting = who.sex ? settings.uniform2 : settings.uniform;
    if (setting < 0 || setting >= int(std::size(uniforms)) || hasOwnDress(who.model)) return 0;
    // This comes before the mixed setting is resolved, so council girls get their own outfit there
    // too.
    if (!who.sex && setting >= 2 && setting <= 7 && isInCouncil(who.clubNo)) return who.model == build::slim ? 46 : 45;
    // Drawn anew at each call, so a pupil can change between the two rows when uniforms are set
    // again.
    if (setting == mixed) setting = chance(0.5f) ? 0 : 1;
    const Uniform& row = uniforms[setting];
    int outfit = who.sex ? row.boys : who.model == build::slim ? row.slimGirls : row.girls;
    return outfit == summer ? summerUniform(who.no) : outfit;
}

// Both ends belong to the range.
struct Range {
    int from, to;
};
template <size_t count>
bool isIn(const Range (&ranges)[count], int number) {
    return std::any_of(std::begin(ranges), std::end(ranges),
                       [&](Range r) { return number >= r.from && number <= r.to; });
}
}  // namespace

// Depends on the slot alone, so a girl gets the same uniform each time. The three special cases go
// first: slot 23 gives 16, while 26 gives 13 and 7 gives 1.
int summerUniform(int slot) {
    switch (slot % 20) {
        case 5:
            return 19;
        case 3:
            return 16;
        case 1:
            return 14;
    }
    return slot % 4 == 2 ? 13 : slot % 4 == 0 ? 10 : 1;
}

// Judges person no2 by cosNo, not by what is worn at the moment. True is also the answer for an
// empty slot, a body that takes no outfits and types without a rule here.
bool Character::isUniform(int no2) {
    Ref<Character> who = person(no2);
    if (!who || !takesOutfits(who->model)) return true;
    int cosNo = who->cosNo;
    switch (who->type) {
        case classTeacher:
        case clerk:
        case principal:
            return cosNo == girls::suit;
        case lecturer:
            return cosNo == boys::lecturersSuit;
        case CharaType::nurse:
            return cosNo == girls::nursesCoat;
        case badGirl:
            return cosNo == girls::delinquents;
        case crowd:
        case crowd2:
            return cosNo == girls::townClothes;
        case student:
            break;
        default:
            return true;
    }
    // All results of pupilsUniform() lie in these ranges. A new number there must be added here as
    // well, or setupAllUniform() will pass over its wearers.
    constexpr Range boys[] = {{0, 0}, {6, 10}};
    constexpr Range girls[] = {{0, 1}, {8, 10}, {13, 23}, {25, 25}, {30, 31}, {36, 48}, {51, 53}};
    constexpr Range slimGirls[] = {{0, 1}, {9, 10}, {13, 23}, {25, 25}, {30, 31}, {33, 41}, {46, 53}};
    return who->sex ? isIn(boys, cosNo) : who->model == build::slim ? isIn(slimGirls, cosNo) : isIn(girls, cosNo);
}

bool isDressedAsGrownUp(const Character& who) {
    if (!takesOutfits(who.model)) return wearsParts(who.model);
    return who.sex ? who.wornNo == boys::lecturersSuit : isOneOf(who.wornNo, {girls::suit, girls::nursesCoat});
}

// Goes back to the plain body of the same build. `who.main` must be set, which setSchoolUniform()
// checks beforehand.
void leaveOwnDress(Character& who) {
    if (!dressesOf(who.model)) return;
    who.model = who.model == build::slimInDress ? build::slim : build::usual;
    who.main->costumeChangePlus(who.no);
}

void Character::setSchoolUniform() {
    if (!main || wearsParts(model)) return;
    const int count = dressesOf(model);
    if (count && cosNo == count) return;  // it is on already
    if (cosNo <= dresses::yukata) leaveOwnDress(*this);
    // The model is read after leaveOwnDress(), which may have changed it. Types that just break
    // keep their cosNo but are dressed anew, while the default leaves without dressing.
    if (model < build::summerSailor) switch (type) {
            case student:
                cosNo = pupilsUniform(*this, main->env1);
                break;
            case classTeacher:
            case clerk:
            case principal:
                cosNo = girls::suit;
                break;
            case CharaType::nurse:
                cosNo = girls::nursesCoat;
                break;
            case lecturer:
                cosNo = boys::lecturersSuit;
                break;
            case badGirl:
                cosNo = no == slot::gangLeader ? int(girls::delinquents) : 37;
                break;
            case crowd:
            case crowd2:
            case badBoy:
                break;
            default:
                return;
        }
    dressAnew(*this);
}

void Main::setupAllUniform() {
    for (const Ref<Character>& who : chcc) {
        if (!who || isPlayer(*who) || !takesOutfits(who->model) || !who->isUniform(who->no)) continue;
        // Both are read first, because setSchoolUniform() changes cosNo. If somebody with cosNo 36
        // wears 20, cosNo becomes the new uniform and they are put back into 20.
        const int worn = who->wornNo, before = who->cosNo;
        who->setSchoolUniform();
        if (worn != before) changeInto(*who, worn);  // people in bed or at the sea keep what they wear
    }
}

// Unlike setupAllUniform(), this also reaches people out of uniform and doesn't give back what
// they wore.
void Main::setupAllUniformForce() {
    for (const Ref<Character>& who : chcc)
        if (who && !isPlayer(*who)) who->setSchoolUniform();
}

// The row is the body model, so takesOutfits() may let through only 0 and 1. Ticket 3 gives 43 for
// model 0 and 40 for model 1; an unsuitable ticket or body gives 0.
int Main::getTicket2CosNo(int ticketNo, int model) {
    constexpr int outfits[2][9] = {{39, 40, 43, 44, 47, 48, 10, 42, 8}, {36, 37, 40, 41, 48, 49, 10, 39, 50}};
    if (ticketNo < 1 || ticketNo > 9 || model < 0 || !takesOutfits(model)) return 0;
    return outfits[model][ticketNo - 1];
}
