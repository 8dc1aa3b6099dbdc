/*
 * Lays out short texts and compares the marks that come back with expected results: line breaks,
 * font size, the place of key badges. Other cases ask about single texts, whether they are Chinese
 * and how a caption splits into name and value. The last one fills the shared letter atlas. The
 * tables hold the rules for breaking and splitting, so a changed rule shows up as a changed row.
 */
#include <doctest/doctest.h>

#include "engine/text/atlas.h"
#include "engine/text/layout.h"

namespace {
/// The lines of a laid out text, joined by "|". `room` is the width in letters.
std::string broken(const char* text, float room, bool wraps = true, bool flows = false) {
    // With a size of 100, a room of 4.2 becomes 420 units of width. The height of 10000 is far
    // more than these texts need, so that only the width matters.
    letters::Layout out = letters::lay(text, {.size = 100, .wraps = wraps, .flows = flows}, {room * 100, 10000});
    std::string lines;
    float y = -1;
    for (const letters::Mark& mark : out.marks) {
        // A new line is seen only by a change of y, and -1 stands for "no mark yet". Spaces and
        // blank lines leave no mark, so "one\n\ntwo" comes out as "one|two".
        if (y >= 0 && mark.y != y) lines += '|';
        y = mark.y;
        // Back to UTF-8, since the expected lines are written in it. The ó of "misión" is 0xF3 and
        // becomes the two bytes 0xC3 0xB3; kana and kanji take three.
        char32_t c = mark.letter;
        if (c < 0x80)
            lines += char(c);
        else if (c < 0x800)
            lines += {char(0xC0 | c >> 6), char(0x80 | (c & 63))};
        else
            lines += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
    }
    return lines;
}
}  // namespace

TEST_CASE("where a text breaks into lines") {
    // The expected lines have no spaces, because spaces have no marks. The same text with two
    // widths shows which rule gives way: エディター has five letters and moves down whole at 5.1, but
    // is split at 4.1, where it can't fit on a line.
    struct {
        const char* text;
        float room;
        const char* lines;
    } cases[] = {
        {"one two three", 20, "onetwothree"},
        {"one two three", 4.2f, "onetwo|three"},
        {"a\nb", 20, "a|b"},
        {"unbreakable", 2, "unbreakable"},
        {"misión n.º 12345678", 7, "misión|n.º12345678"},  // a number stays with the sign before it
        {"日本語の文章です", 4.1f, "日本語の|文章です"},
        {"ここで終わる。次", 7.1f, "ここで|終わる。次"},
        {"服色エディター", 5.1f, "服色|エディター"},  // words stay whole if there is room
        {"服色エディター", 4.1f, "服色エ|ディター"},
        {"シュガードーナツください", 8.9f, "シュガードーナツ|ください"},
        {"残弾300/10 HP96 1500円 評判0.0 高度0.1m 速度0.0km/h", 21, "残弾300/10HP961500円|評判0.0高度0.1m速度0.0km/h"},
        {"(A)Yes (B)Put down", 9, "A|Yes|B|Putdown"},  // a button stays with its text
        {"あいうえお。", 5.1f, "あいう|えお。"},       // no line begins with a full stop
        {"あい「うえ」お", 3.1f, "あい|「う|え」お"},
        {"クラブ活動に入る", 100, "クラブ活動に入る"},
        {"", 5, ""},
    };
    for (auto& [text, room, lines] : cases) CHECK_MESSAGE(broken(text, room) == lines, text);
    CHECK(broken("one two three", 1, false) == "onetwothree");
    // In flowing text a single line feed is no break: "six\nten" shares a line if there is room.
    const auto flowing = [](const char* text, float room) { return broken(text, room, true, true); };
    CHECK(flowing("one two\nthree", 20) == "onetwo|three");
    CHECK(flowing("four five six\nten", 5) == "fourfive|sixten");
    CHECK(flowing("あいうえお\nか", 3.1f) == "あいう|えおか");
    CHECK(flowing("four five\nsix\n\nten", 5) == "fourfive|six|ten");  // a blank line begins another message
    CHECK(flowing("one\n\ntwo", 20) == "one|two");
}

TEST_CASE("a caption shrinks to fit, and reports when it is still too long") {
    letters::Layout roomy = letters::lay("Load game", {.size = 40}, {400, 60});
    CHECK(roomy.font == 40);
    // 0.87 of the width needed at size 40 allows 34.8, and the font ends at the whole number
    // below. One line is the limit, so wrapping can't help instead.
    letters::Layout tight = letters::lay("Load game", {.size = 40, .lines = 1}, {roomy.size.x * 0.87f, 60});
    CHECK(tight.font == 34);
    CHECK(tight.fits);
    // Shrinking stops at 32, four fifths of the wanted 40, even though the text is still wider
    // than 50. Then `fits` is the only sign of it.
    letters::Layout hopeless = letters::lay("Load game", {.size = 40, .wraps = false}, {50, 60});
    CHECK(hopeless.font == 32);
    CHECK(!hopeless.fits);
}

TEST_CASE("a key in brackets becomes a badge beside all lines of a button, and in its own line of a prompt") {
    letters::Layout caption = letters::lay("(A)Give\nmelon bread", {}, {1000, 1000});
    REQUIRE(caption.marks[0].key);
    CHECK(caption.marks[0].y == doctest::Approx(caption.size.y / 2));
    letters::Layout prompt = letters::lay("(L)Info\nNaomi", {.align = letters::Align::left}, {1000, 1000});
    // The prompt has two lines of equal height, so the middle of the first is a quarter of the way
    // down.
    CHECK(prompt.marks[0].y == doctest::Approx(prompt.size.y / 4));
    int keys = 0;
    // "(down)" is a word in brackets and must stay text; only (A) and (B) count.
    for (const letters::Mark& mark : letters::lay("(A)Pick up\n(B)Sit (down)", {}, {1000, 1000}).marks)
        keys += mark.key;
    CHECK(keys == 2);
}

TEST_CASE("Chinese text is recognised by its letters") {
    // 髪型 has no kana and is still Japanese, so a lack of kana can't be what decides.
    for (auto& [text, chinese] : std::initializer_list<std::pair<const char*, bool>>{
             {"离开园艺俱乐部", true}, {"園芸部を退部", false}, {"髪型", false}, {"头发", true}, {"Hello", false}})
        CHECK_MESSAGE(letters::isChinese(letters::decode(text)) == chinese, text);
}

TEST_CASE("a caption is split into the name of a setting and its value") {
    struct {
        const char *caption, *name, *value;
    } cases[] = {{"BGM:70%", "BGM", "70%"},
                 {"Camera Rotate\nSpeed = 1.0", "Camera Rotate Speed", "1.0"},
                 {"First Person\nView Off", "First Person View", "Off"},
                 {"3D On\nGyro Off", "3D On", "Gyro Off"},
                 {"Boys\nSummer", "Boys", "Summer"},
                 {"Cars 5", "Cars", "5"},
                 {"Shadow On", "Shadow", "On"},
                 {"高画質", "", ""},
                 {"自動カメラOn", "自動カメラ", "On"},
                 {"影なし", "影", "なし"},
                 {"カメラ回転\n速度 = 1.0", "カメラ回転速度", "1.0"},
                 {"Revive all", "", ""},
                 {"髪物理\nOff", "髪物理", "Off"},
                 {"systemSpeed:", "", ""}};
    // An empty expected value means that the caption can't be split: the function returns false
    // and both strings stay empty. A line feed within a name becomes a space between Latin words,
    // but nothing between Japanese ones.
    for (auto& [caption, name, value] : cases) {
        std::string a, b;
        CHECK_MESSAGE(letters::splitCaption(caption, a, b) == (*value != 0), caption);
        CHECK(a == name);
        CHECK(b == value);
    }
}

TEST_CASE("hundreds of large letters can be shown at once") {
    int round = -1;
    // The round is noted before the 400 letters are requested. If it has moved on afterwards, the
    // pass is repeated, up to five times; a pass that leaves it unchanged ends the loop.
    for (int tries = 0; tries < 5 && round != letters::atlas().round; tries++) {
        round = letters::atlas().round;
        for (char32_t letter = 0x4E00; letter < 0x4E00 + 400; letter++)
            CHECK(letters::letter({}, letter, 140).width > 0);
    }
    CHECK(round == letters::atlas().round);
}
