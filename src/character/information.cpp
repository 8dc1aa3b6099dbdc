// The text of the panel about a person, as the player may know it.
#include "character/information.h"

#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/ui/widget.h"
#include "npc/states.h"
#include "town/purse.h"
#include "ui/texts.h"

namespace {
// A float argument is promoted to double and lands here, while an int takes the overload below.
// Changing a field's type therefore changes how it is printed.
std::string number(double value) { return formatNumber(value, 1); }
std::string number(int value) { return std::to_string(value); }

/// What one person thinks of another, or 0 if one of them doesn't exist.
float ratingOf(int who, int other) {
    // The list belongs to `who` and is indexed by the slot of `other`. The sign must be tested
    // before the cast to size_t, which would turn -1 into a huge index. Swapping the arguments
    // asks the opposite question.
    Ref<Character> rater = person(who);
    return rater && other >= 0 && size_t(other) < rater->reputation.size() ? rater->reputation[size_t(other)] : 0;
}

// Empty for the types without a case, such as `crowd`. roleAndOffice and information0 both test
// for that.
std::string role(const Character& who) {
    const std::string place = number(Main::getMyClassNo(who.no));
    switch (who.type) {
        case student:
            return classAndNumber(who);
        case classTeacher:
            return filled(words("教師 担任:{class}組", "Teacher class{class}"), {{"class", place}});
        case clerk:
            return words("事務員", "Clerk");
        case principal:
            return words("校長", "Principal");
        case nurse:
            return words("養護教諭", "Nurse");
        case lecturer:
            return words("講師", "Lecture");
        case hairdresser:
            return words("美容師", "Hairdresser");
        default:
            return {};
    }
}

// Each text begins with a space because information0 puts it right behind the role. roleAndOffice
// strips that space again. Codes without a case, such as `sadohClub`, give an empty text.
std::string club(int number) {
    switch (number) {
        case noClub:
            return words(" 部活：なし", " Club:none");
        case tennisClub:
            return words(" 部活：テニス部", " Club:Tennis");
        case swimmingClub:
            return words(" 部活：水泳部", " Club:Swimming");
        case gameClub:
            return words(" 部活：ゲーム部", " Club:Game");
        case karateClub:
            return words(" 部活：空手部", " Club:Karate");
        case basketClub:
            return words(" 部活：バスケ部", " Club:Baske");
        case gardeningClub:
            return words(" 部活：園芸部", " Club:Gardening");
        case musicClub:
            return words(" 部活：音楽部", " Club:Music");
        case cookingClub:
            return words(" 部活：調理部", " Club:Cooking");
        case soccerClub:
            return words(" 部活：サッカー部", " Club:Soccer");
        case president:
            return words(" 生徒会長", " President");
        case secretary:
            return words(" 生徒会書記", " Secretary");
        case treasurer:
            return words(" 生徒会会計", " Treasurer");
        case librarian:
            return words(" 図書委員", " Librarian");
        case safetyCommittee:
            return words(" 安全風紀委員", " Safety Committee");
        default:
            return {};
    }
}

// Empty for anybody but students. Students need `main` to be set, since the leaders are read from
// it.
std::string office(const Character& who) {
    if (who.type != student) return {};
    std::string text = club(who.clubNo);
    // `leaders` holds cast slots, not club codes, so the mark depends only on the person's own
    // slot. The tennis leader gets " Club:Tennis(Leader)".
    for (int leader : who.main->leaders)
        if (leader == who.no) text += words("(部長)", "(Leader)");
    return text;
}

std::string condition(const Character& who) {
    std::string text = filled(
        words("知性:{wits} 体力:{power} H.P:{hp}/{most}\n", "Inteligence:{wits} Power:{power} H.P:{hp}/{most}\n"),
        {{"wits", number(who.inteli)},
         {"power", number(who.power)},
         {"hp", Character::getHP(who.no)},
         {"most", Character::getHPMax(who.no)}});
    text += filled(words("空腹:{hungry} トイレ:{urine} O2:{air}\n", "Hungry:{hungry} Restroom:{urine} O2:{air}\n"),
                   {{"hungry", number(who.hungry)}, {"urine", number(who.urine)}, {"air", number(who.o2)}});
    text += priceText(who.money) + " ";
    // GP is kept by the game manager and not by the person, so it is shown for the player alone.
    if (isPlayer(who)) text += filled(words("{gp}GP", "{gp}GP"), {{"gp", number(who.main->mis1.GP)}}) + " ";
    return text + words("感情:", "Emotion:") + number(who.emotion) + "\n";
}

// Slots count from 0 but are shown from 1, as in classAndNumber: slot 16 becomes "(#17)".
std::string named(int slot) { return Character::getName(slot) + "(#" + number(slot + 1) + ")"; }

std::string feelings(const Character& who) {
    std::string text;
    if (who.lover >= 0) text += words("恋人:", "Lover:") + named(who.lover) + "\n";
    // Appends one line in either case, so the panel keeps its number of lines whether a feeling is
    // strong or not.
    auto add = [&](const std::string& label, const std::string& none, int slot, float rating) {
        // The limits are uneven and exclusive: 10.5 and -6 are shown with name and rating, while
        // 10 and -5 still give the "none" text.
        const bool isStrong = rating > 10 || rating < -5;
        text += isStrong ? label + named(slot) + words("評価:", "Eval:") + number(rating) + "\n" : none + "\n";
    };
    // The first two ratings come from this person's own list, the last two from the lists of the
    // others, hence the swapped arguments. A slot without a person yields 0 and so ends as "none".
    const float like = ratingOf(who.no, who.LoveMaxNo), hate = ratingOf(who.no, who.HateMaxNo),
                liked = ratingOf(who.LovedMaxNo, who.no), hated = ratingOf(who.HatedMaxNo, who.no);
    // Cutting off the wrong sign keeps dislike out of this line. If the best rating were -8, it
    // would pass the -5 limit in `add` and be shown as the most liked; as 0 it gives "none".
    add(words("好きな相手:", "The most like:"), words("好きな相手:特になし", "The most like:none"), who.LoveMaxNo,
        std::max(like, 0.f));
    // The mirror image: a lowest rating of 12 becomes 0, so a friend isn't listed as hated.
    add(words("嫌いな相手:", "The most hate:"), words("嫌いな相手:特になし", "The most hate:none"), who.HateMaxNo,
        std::min(hate, 0.f));
    add(words("好かれている人:", "The most being liked:"),
        words("好かれている人:特になし", "The most being liked:none"), who.LovedMaxNo, std::max(liked, 0.f));
    add(words("一番嫌われている人:", "The most being hated:"),
        words("嫌われている人:特になし", "The most being hated:none"), who.HatedMaxNo, std::min(hated, 0.f));
    return text + filled(words("総合評価:{total} 平均評価{average}\n", "Total Eval:{total} Avg Eval{average}\n"),
                         {{"total", number(who.TotalEval)}, {"average", number(who.AVGEval)}});
}

// A negative slot means that there is no rumour. The space at the end separates the good rumour
// from the bad one and from the text that information0 adds next.
std::string rumours(const Character& who) {
    auto rumour = [](const std::string& label, int about, int power) {
        return about < 0 ? std::string() : label + Character::getName(about) + "(" + number(power) + ") ";
    };
    return rumour(words("良い噂:", "good rumor:"), who.goodRumorNo, who.goodRumorPower) +
           rumour(words("悪い噂:", "bad rumor:"), who.badRumorNo, who.badRumorPower);
}
}  // namespace

std::string classAndNumber(const Character& who) {
    return filled(words("学籍番号#{number} クラス:{class}組", "#{number} Class {class}"),
                  {{"number", number(who.no + 1)}, {"class", number(Main::getMyClassNo(who.no))}});
}

std::string roleAndOffice(const Character& who) {
    // The local string hides the function of the same name within its own initializer, so the call
    // needs the `::`.
    const std::string text = role(who), office = ::office(who);
    if (text.empty()) return words("町の人", "From the town");
    // The leading space is dropped because the office starts its own line here: " Club:Tennis"
    // becomes "Club:Tennis".
    return office.empty() ? text : text + "\n" + office.substr(office.find_first_not_of(' '));
}

// Main::TL handing back the key itself is taken to mean that there is no translation. The result
// is then empty, so that the raw key doesn't reach the screen.
std::string activityName(int state) {
    const std::string key = std::string("state ") + st::name(state), name = Main::TL(key);
    return name == key ? std::string() : name;
}

// `no2` is the person described, and `this` is the one who reads: the rating and the distance are
// relative to `no`. The result is empty if nobody has the slot.
std::string Character::information0(int no2) const {
    Ref<Character> who = person(no2);
    if (!who) return {};
    // Townspeople have neither role nor office. The line break is then left out below, to avoid an
    // empty line.
    const std::string work = role(*who) + office(*who);
    std::string text = getName(no2) + words("の情報", "'s information") + "\n\n" + work + (work.empty() ? "" : "\n") +
                       condition(*who) + feelings(*who);
    if (!isPlayer(*who))
        text += words("あなたへの評価:", "eval for you:") + number(ratingOf(no2, no)) + " " +
                words("距離:", "Distance:") + number(getDistance(no2)) + "\n";
    text += rumours(*who);
    if (!isSteered(*who)) text += words("\nstate:", "state:") + activityName(who->state);
    if (isPlayer(*who))
        text += filled(words("\n累計ゾンビ撃退数:{zombies}\n暗殺成功数:{people}",
                             "\nzombie killer count:{zombies}\nassassinations:{people}"),
                       {{"zombies", number(main->env1.zombieKillerCount)}, {"people", number(Main::humanKillerCount)}});
    return text;
}

// Shows the person in slot `no2`, or empties the panel if there is nobody in it. Does nothing
// until the `Text` widget exists.
void Character::information(int no2) {
    if (!Text) return;
    const std::string text = information0(no2);
    // The widget is touched only when the text differs, so repeated calls with unchanged values
    // cost no update.
    if (text != Text->text()) Text->setText(text);
}

void lookOver(Character& player, int whom) {
    // Must be worked out before the two fields are overwritten. With the panel open on 5, choosing
    // 5 closes it and stores -1; choosing 8 keeps it open and switches to 8.
    const bool closes = player.informationWindow && player.informationNo == whom;
    player.informationWindow = !closes;
    player.informationNo = closes ? -1 : whom;
    // Uses the new informationNo, so this has to come after the assignments.
    player.information(player.informationNo);
}
