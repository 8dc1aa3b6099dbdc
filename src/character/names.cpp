// People's names, and the labels over their heads.
#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/render/effects.h"
#include "ui/texts.h"

namespace {
/// Given names of the male students and the lecturer.
struct BoysName {
    int slot;
    const char *japanese, *second;
};
// Keyed by cast slot, not by type: getLname searches this before it turns to the name lists, so a
// person moved to another slot loses the name.
constexpr BoysName boysNames[] = {
    {7, "そら", "Sora"},      {14, "あさと", "Asato"}, {22, "きょうた", "Kyota"},    {30, "けいや", "Keiya"},
    {34, "はやと", "Hayato"}, {36, "だいき", "Daiki"}, {38, "ゆうたろう", "Yutaro"}, {40, "よしき", "Yoshiki"},
    {44, "あきら", "Akira"},  {45, "りん", "Rin"},     {64, "ゆずる", "Yuzuru"},
};

/// The name that replaces the given one: "Unknown" behind a mask, or a name from the settings. False if there is none.
bool chosenName(int no, const Character& who, std::string& name) {
    // Comes first, so a hidden identity beats the names from the settings, even for the player.
    if (Character::unknown(no)) {
        name = words("不明", "Unknown");
        return true;
    }
    if (!who.main) return false;
    const EnvData& settings = who.main->env1;
    Ref<Character> player = person(who.playerNo);
    // The names from the settings replace the whole name. The lover's is tried first, and an empty
    // setting counts as not chosen.
    if (player && player->lover == no && !settings.loverName.empty())
        name = settings.loverName;
    else if (isPlayer(who) && !settings.userName.empty())
        name = settings.userName;
    // The result relies on the caller passing in an empty `name`.
    return !name.empty();
}

// An empty result means that the person goes by a personal name; the callers branch on that.
// killerFlag is tested before the type, so it overrides "Sakura" or "Bad boy".
std::string kindName(const Character& who) {
    if (who.killerFlag) return words("Killer", "Killer");
    switch (who.type) {
        case sakura:
            return "Sakura";
        case naoko:
            return "Naoko";
        case zombie:
            return words("ゾンビ", "Zombie");
        case zombieGirl:
            return words("ゾンビガール", "ZombieGirl");
        case badBoy:
            return words("不良", "Bad boy");
        case badGirl:
            return words("女不良", "Bad girl");
        case reimu:
            return words("巫女", "Shrine girl");
        default:
            return {};
    }
}

/// A name from the list, with a capital letter: some entries are in small letters.
std::string entry(const std::vector<std::string>& japanese, const std::vector<std::string>& second, int number) {
    const auto& table = Main::English ? second : japanese;
    // An index outside the list gives an empty name instead of reading past the end.
    if (number < 0 || size_t(number) >= table.size()) return {};
    return capital(table[size_t(number)]);
}

/// "(Clerk)", "(Class 3 #17)"
std::string roleOf(const Character& who) {
    // The English forms begin with a line break, which puts the role below the name; the Japanese
    // ones stay on the same line. Slot 16 in class 3 gives "(Class3 #17)".
    std::string form = [&] {
        switch (who.type) {
            case student:
                return words("({class}組#{number})", "\n(Class{class} #{number})");
            case classTeacher:
                return words("({class}組担任)", "\n(Class{class} teacher)");
            case clerk:
                return words("(事務)", "\n(Clerk)");
            case principal:
                return words("(校長)", "\n(Principal)");
            case nurse:
                return words("(養護)", "\n(Nurse)");
            case lecturer:
                return words("(講師)", "\n(Lecturer)");
            case hairdresser:
                return words("(美容師)", "\n(Hairdresser)");
            case sakura:
                // Has no line break in either language, so an officer's label reads "Sakura(#51)"
                // for slot 50.
                return std::string("(#{number})");
            default:
                return words("(モブ)", "\n(crowd)");
        }
    }();
    return filled(form,
                  {{"class", std::to_string(Character::getMyClassNo(who.no))}, {"number", std::to_string(who.no + 1)}});
}
}  // namespace

std::string Character::getName(int no2) {
    Ref<Character> who = person(no2);
    if (!who) return {};
    std::string name;
    // Has to be asked before the parts are joined: getLname and getFname both return the chosen
    // name whole, so it would appear twice.
    if (chosenName(no2, *who, name)) return name;
    if (name = kindName(*who); !name.empty()) return name;
    // `lname` is the given name and `fname` the family name. English puts the given name first,
    // "Satoshi Itoh", and Japanese the family name.
    if (Main::English) return getLname(no2) + " " + getFname(no2);
    // Only the male player's fixed name has a space between its parts in Japanese.
    bool fixed = isPlayer(*who) && who->sex;
    return getFname(no2) + (fixed ? " " : "") + getLname(no2);
}

std::string Character::getLname(int no2) {
    Ref<Character> who = person(no2);
    if (!who) return {};
    std::string name;
    if (chosenName(no2, *who, name)) return name;
    if (isPlayer(*who) && who->sex) return Main::English ? "Satoshi" : "さとし";
    if (who->type == hairdresser) return Main::English ? "Chisato" : "ちさと";
    // Searched before kindName, whereas getName asks kindName first. With killerFlag set on slot
    // 7, and unless `unknown` hides it, getName gives "Killer" but this still gives "Sora".
    for (const BoysName& boy : boysNames)
        if (boy.slot == no2) return Main::English ? boy.second : boy.japanese;
    if (name = kindName(*who); !name.empty()) return name;
    return entry(Main::lnames, Main::lnamesE, who->lname);
}

// Has no step for boysNames: those people take their family name from the list like others. For a
// kind such as "Zombie" it returns the same word as getLname.
std::string Character::getFname(int no2) {
    Ref<Character> who = person(no2);
    if (!who) return {};
    std::string name;
    if (chosenName(no2, *who, name)) return name;
    if (isPlayer(*who) && who->sex) return Main::English ? "Itoh" : "伊藤";
    if (name = kindName(*who); !name.empty()) return name;
    return entry(Main::fnames, Main::fnamesE, who->fname);
}

void Character::UpdateStatusName() {
    if (!StatusText) return;
    // The label is blanked during root motion and in the photo booth. It comes back with the next
    // call after that.
    if ((anim && anim->rootMotion) || (main && main->inPrecra)) return StatusText->setText("");
    std::string text = unknown(no) ? words("不明", "Unknown") : kindName(*this);
    if (text.empty()) text = getName(no);
    // Kinds such as "Zombie" get no role behind them. Officers are the exception, as they share
    // one name and the number tells them apart; one with killerFlag shows just "Killer".
    bool named = kindName(*this).empty() || (type == sakura && !killerFlag);
    if (named && !unknown(no)) text += roleOf(*this);
    // Marks people who have turned. Those who were zombies from the start already have it in their
    // name.
    if (zomFlag && !isBornZombie(type)) text += words("\n(ゾンビ)", "\n(Zombie)");
    StatusText->setText(text);
}
