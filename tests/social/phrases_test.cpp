/*
 * Samples what people say to each other: the same pair speaks hundreds of times, the lines go into
 * a set, and the set is compared with the complete expected one. A missing phrase therefore fails
 * a case just as an unexpected one does. The language is a static switch on Main, so both cases
 * set it before anybody speaks.
 */
#include <doctest/doctest.h>

#include <set>

#include "character/people.h"
#include "ui/texts.h"

TEST_CASE("compliments are neutral between people who may not court each other") {
    People people;
    Main::English = false;
    Ref<Character> girl = people.add(0, {}), lad = people.add(1, boy), teacher = people.add(3, {.type = classTeacher});
    auto heard = [](const Ref<Character>& from, const Ref<Character>& to) {
        std::set<std::string> all;
        // The comparison needs each expected phrase to turn up at least once, hence far more draws
        // than there are phrases.
        for (int i = 0; i < 500; i++) all.insert(from->praise(*to));
        return all;
    };
    using Lines = std::set<std::string>;
    CHECK(heard(girl, lad) == Lines(Character::good2.begin(), Character::good2.end()));
    CHECK(heard(lad, girl) == Lines(Character::b_good2.begin(), Character::b_good2.end()));
    CHECK(heard(girl, teacher) == Lines{"すてきな髪型ですね", "物知りですね"});
    CHECK(heard(teacher, lad) == Lines{"すてきな髪型だね", "頭が良いね"});
    for (auto [height, titan] : {std::pair(0.7f, 1.f), {1.f, 3.f}, {1.f, 0.3f}}) {  // as small as a child, or a giant
        lad->height = height, lad->titan = titan;
        CHECK(heard(girl, lad) == Lines{"すてきな髪型だね", "頭が良いね"});
    }
    // Being static, the switch would otherwise stay on Japanese for the cases that run afterwards.
    Main::English = true;
}

TEST_CASE("insults between teachers and students stay mild") {
    People people;
    Main::MultiLang.clear();
    Main::English = true;
    Ref<Character> girl = people.add(0, {}), teacher = people.add(3, {.type = classTeacher});
    std::set<std::string> heard;
    for (int i = 0; i < 200; i++)
        for (auto [one, other] : {std::pair(girl, teacher), std::pair(teacher, girl)})
            heard.insert(one->insult(*other)), heard.insert(other->answerTo(*one, -10));
    CHECK(heard == std::set{words("", "You have bed hair"), words("", "Terrible."), words("", "That's enough.")});
}
