#include "social/phrases.h"

#include <span>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "social/closeness.h"
#include "social/conversations.h"
#include "ui/texts.h"

const std::vector<std::string> Phrases::good{"またまたあ", "ほんとにい？", "うれしい", "もっと言って", "ありがとう"};
const std::vector<std::string> Phrases::b_good{"またまた", "ほんとに？", "うれしいな", "もっと言ってよ", "ありがとう"};
const std::vector<std::string> Phrases::goodE{"No such thing.", "Really?\nThank you", "I'm happy.", "Say more.",
                                              "Thank you."};

const std::vector<std::string> Phrases::bad{"ひどい", "まじで言ってる？", "なにそれ？", "うざ",
                                            "うげ",   "いいかげんにして"};
const std::vector<std::string> Phrases::b_bad{"ひでえ", "まじで言ってる？", "なにそれ？", "うざ",
                                              "うげ",   "いいかげんにしろ"};
const std::vector<std::string> Phrases::badE{"Terrible.", "Are you serious?", "What is that?",
                                             "annoying.", "disgusting.",      "That's enough."};

const std::vector<std::string> Phrases::good2{"かわいいね", "かわいい髪型ね", "元気そうだね", "君かわいいね",
                                              "美人",       "素敵ね",         "きれい",       "好き",
                                              "・・・好き", "頭良いね"};
const std::vector<std::string> Phrases::b_good2{"かわいいね",   "かわいい髪型だね", "元気そうだね", "君かわいいね",
                                                "美人",         "素敵だね",         "きれいだよ",   "好きだよ",
                                                "・・・好きだ", "頭良いね"};
const std::vector<std::string> Phrases::good2E{
    "You look cute", "You have \na cute hairstyle.", "You look thinner", "You're so cute", "You look beauty",
    "You're lovely", "You look nice\n today",        "I like you",       "...I love you",  "You're smart"};

const std::vector<std::string> Phrases::bad2{
    "へんな顔",         "うげ",   "ださ", "どんくさい", "あっち行ってよ", "うざ",
    "寝ぐせついてるよ", "きらい", "バカ", "あほ",       "ばーか",         "ださださじゃん"};
const std::vector<std::string> Phrases::b_bad2{
    "へんな顔",         "うげ",     "ださ", "どんくさい", "あっち行けよ", "うざ",
    "寝ぐせついてるぜ", "きらいだ", "バカ", "あほ",       "ばーか",       "ださださじゃん"};
const std::vector<std::string> Phrases::bad2E{
    "You're Ugly", "disgusting",      "It's unreasonable.", "You're getting bigger.",
    "Go away",     "That's annoying", "You have bed hair",  "I hate you",
    "You're Fool", "You're stupid",   "You're idiot",       "unreasonable"};

const std::vector<std::string> Phrases::teach{"E=mc^2",
                                              "F=ma",
                                              "f'=3x^2+x",
                                              "Nutrition is \nabsorbed \nin the\n small intestine",
                                              "Antibiotics are \nnot valid\n for virus",
                                              "Edison was born\n on 1847 "};
const std::vector<std::string> Phrases::teachJ{"E=mc^2",
                                               "F=ma",
                                               "f'=3x^2+x",
                                               "栄養は小腸で\n吸収される",
                                               "抗生物質は\nウイルスには\n効かない",
                                               "エジソンは\n1847年に\n生まれた"};

const std::vector<std::string> Phrases::clubNameJ{"",     "テニス", "水泳", "ゲーム",   "空手", "バスケ",
                                                  "園芸", "音楽",   "調理", "サッカー", "茶道"};
const std::vector<std::string> Phrases::clubNameE{"",          "tennis", "swimming", "game",   "karate", "basket",
                                                  "gardening", "music",  "cooking",  "soccer", "sadoh"};

const std::vector<std::string> Phrases::toyName{"Bear00",     "Bear12",      "Bunny04",   "Bunny12",
                                                "Cat00",      "Cat08",       "Cat12",     "Naoko_toy",
                                                "Naoko_toy2", "ZomGirl_toy", "Sakura_toy"};

namespace {
std::string anyLine(const std::vector<std::string>& japanese, const std::vector<std::string>& second) {
    const auto at = size_t(randomInt(0, int(second.size()) - 1));
    return words(japanese[at], second[at]);
}

/// Compliments and insults between adults and students: nothing romantic, and nothing hurtful.
struct Courtesy {
    const char *toElders, *toTheYoung, *second;
};
constexpr Courtesy praises[] = {{"すてきな髪型ですね", "すてきな髪型だね", "You have \na cute hairstyle."},
                                {"物知りですね", "頭が良いね", "You're smart"}};
constexpr Courtesy teasing[] = {{"寝ぐせがついてますよ", "寝ぐせがついてるよ", "You have bed hair"}};
constexpr Courtesy thanks[] = {{"そんなことないです", "そんなことないですよ", "No such thing."},
                               {"ありがとうございます", "ありがとう", "Thank you."}};
constexpr Courtesy protests[] = {{"ひどいです", "それは失礼ですよ", "Terrible."},
                                 {"もうやめてください", "いいかげんにしなさい", "That's enough."}};

std::string anyOf(std::span<const Courtesy> lines, const Character& other) {
    const Courtesy& said = lines[size_t(randomInt(0, int(lines.size()) - 1))];
    return words(isGrownUp(other) ? said.toElders : said.toTheYoung, said.second);
}
}  // namespace

std::string Character::praise(const Character& other) const {
    return may(Closeness::court, *this, other) ? anyLine(sex ? b_good2 : good2, good2E) : anyOf(praises, other);
}

std::string Character::insult(const Character& other) const {
    return areOfOneAge(*this, other) ? anyLine(sex ? b_bad2 : bad2, bad2E) : anyOf(teasing, other);
}

std::string Character::answerTo(const Character& other, float value) const {
    if (isGrownUp(*this) || isGrownUp(other)) return anyOf(value > 0 ? thanks : protests, other);
    if (value <= 0) return anyLine(sex ? b_bad : bad, badE);
    constexpr size_t more = 3;
    const std::vector<std::string>& lines = sex ? b_good : good;
    std::string said = anyLine(lines, goodE);
    while (said == words(lines[more], goodE[more]) && isPlayer(other) && !talksOn(*this, other))
        said = anyLine(lines, goodE);  // the person is about to leave
    return said;
}

std::string Character::lecture() { return anyLine(teachJ, teach); }
