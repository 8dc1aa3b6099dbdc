#include "engine/text/layout.h"

#include <iconv.h>

#include <cctype>
#include <unordered_map>

namespace letters {
namespace {
bool chineseFirst = false;

/// Tells whether an old national character set has a letter. That distinguishes Chinese letters from Japanese ones,
/// such as 们 from 髪.
class National {
public:
    explicit National(const char* set) : converter_(iconv_open(set, "UTF-32LE")) {}
    bool usable() const { return converter_ != iconv_t(-1); }
    bool has(char32_t letter) {
        char out[8], *to = out, *from = reinterpret_cast<char*>(&letter);
        size_t left = sizeof letter, room = sizeof out;
        iconv(converter_, nullptr, nullptr, nullptr, nullptr);
        return iconv(converter_, &from, &left, &to, &room) == 0;
    }

private:
    iconv_t converter_;
};

bool isHan(char32_t c) { return (c >= 0x3400 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00); }
bool isKana(char32_t c) { return c >= 0x3041 && c < 0x3100; }
bool isHiragana(char32_t c) { return c >= 0x3041 && c < 0x30A0; }
bool isKatakana(char32_t c) { return c >= 0x30A0 && c < 0x3100 && c != U'・'; }
/// Letters between which a line may break.
bool isWide(char32_t c) { return isHan(c) || (c >= 0x3000 && c < 0x3100) || (c >= 0xFF00 && c < 0xFFEF); }

bool mayNotBegin(char32_t c) {
    static const std::u32string all =
        U"、。，．・：；？！゛゜ヽヾゝゞ々ー’”）〕］｝〉》」』】°′″℃％ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ…‥,.:"
        U";?!)]}%";
    return all.find(c) != all.npos;
}
bool mayNotEnd(char32_t c) {
    static const std::u32string all = U"（〔［｛〈《「『【‘“([{";
    return all.find(c) != all.npos;
}

/// A letter, or a whole key such as "(A)".
struct Piece {
    char32_t letter;
    bool key = false;
    bool isFirm = false;  ///< a line break that is always kept
};

std::vector<Piece> piecesOf(const std::u32string& text) {
    std::vector<Piece> pieces;
    for (size_t i = 0; i < text.size(); i++) {
        bool key = text[i] == '(' && i + 2 < text.size() && text[i + 2] == ')' &&
                   std::u32string_view(U"ABXYLR").find(text[i + 1]) != std::u32string_view::npos;
        pieces.push_back({key ? text[i + 1] : text[i], key});
        if (key) i += 2;
    }
    return pieces;
}

/// Replaces two line breaks in a row by one that is always kept.
void partMessages(std::vector<Piece>& pieces) {
    auto ends = [](const Piece& piece) { return !piece.key && piece.letter == '\n'; };
    for (size_t i = 0; i + 1 < pieces.size(); i++) {
        if (!ends(pieces[i]) || !ends(pieces[i + 1])) continue;
        pieces.erase(pieces.begin() + long(i));
        pieces[i].isFirm = true;
    }
}

/// Replaces the text's own line breaks by blanks, or by nothing between letters that need none.
void joinLines(std::vector<Piece>& pieces) {
    for (size_t i = 1; i + 1 < pieces.size(); i++) {
        if (pieces[i].key || pieces[i].letter != '\n' || pieces[i].isFirm) continue;
        if (isWide(pieces[i - 1].letter) || isWide(pieces[i + 1].letter))
            pieces.erase(pieces.begin() + long(i--));
        else
            pieces[i].letter = ' ';
    }
}

constexpr float slack = 0.001f;                       ///< a text fits the room that it was measured for
constexpr float badgeSize = 1.38f, badgeGap = 0.32f;  // shares of the text's size

struct Line {
    size_t from, to;
    float width;
};

class Breaker {
public:
    Breaker(const std::vector<Piece>& pieces, Face face, bool wraps) : pieces_(pieces), face_(face), wraps_(wraps) {}

    bool keepsWords = false;    ///< also Japanese ones, which have no blanks between them
    bool keepsLoans = false;    ///< of those at least the ones written in katakana
    bool keepsActions = false;  ///< a key and all that it does: "(A)Put down"
    bool keepsRuns = false;     ///< what stands between blanks: a name and its number

    /// True if a line begins within a Japanese word. Most of these begin with a kanji, or are written in katakana
    /// alone.
    bool splitsWord(const Line& line) const {
        return line.from > 0 && line.from < pieces_.size() &&
               isWithinWord(pieces_[line.from - 1].letter, pieces_[line.from].letter);
    }

    bool splitsLoan(const Line& line) const {
        return line.from > 0 && line.from < pieces_.size() &&
               isWithinLoan(pieces_[line.from - 1].letter, pieces_[line.from].letter);
    }

    bool splitsAction(const Line& line) const {
        return line.from > 0 && line.from < pieces_.size() && isWithinAction(line.from);
    }

    bool splitsRun(const Line& line) const {
        if (line.from == 0 || line.from >= pieces_.size() || pieces_[line.from].key) return false;
        const Piece& before = pieces_[line.from - 1];
        return !before.key && before.letter != ' ' && before.letter != '\n';
    }

    float width(const Piece& piece) const { return piece.key ? badgeSize + badgeGap : advance(face_, piece.letter); }

    /// Breaks the text into lines. Widths are in sizes of the text.
    std::vector<Line> lines(float room) const {
        std::vector<Line> lines;
        size_t start = 0, cut = 0;
        float length = 0, upToCut = 0, afterCut = 0, inked = 0;  // `inked` leaves out blanks at the end
        auto end = [&](size_t to, float wide, size_t next) {
            lines.push_back({start, to, wide});
            start = next;
        };
        for (size_t i = 0; i < pieces_.size(); i++) {
            char32_t c = pieces_[i].letter;
            if (c == '\n' && !pieces_[i].key) {
                end(i, inked, i + 1);
                length = inked = 0, cut = start;
                continue;
            }
            if (i > start && mayBreak(i)) cut = i, upToCut = inked, afterCut = length;
            length += width(pieces_[i]);
            if (c == ' ') continue;
            inked = length;
            if (wraps_ && inked > room + slack && cut > start) {
                end(cut, upToCut, cut);
                length -= afterCut, inked -= afterCut;
            }
        }
        end(pieces_.size(), inked, pieces_.size());
        return lines;
    }

private:
    static bool isWithinLoan(char32_t before, char32_t next) { return isKatakana(before) && isKatakana(next); }
    bool isWithinWord(char32_t before, char32_t next) const {
        if (isHan(before) && isHan(next)) return !face_.chinese;  // Chinese has no kana between its words
        return (isHiragana(next) && (isKana(before) || isHan(before))) || isWithinLoan(before, next);
    }
    bool isWithinAction(size_t i) const {
        if (pieces_[i].key) return false;
        while (i > 0 && !pieces_[i - 1].key && pieces_[i - 1].letter != '\n') i--;
        return i > 0 && pieces_[i - 1].key;
    }
    bool mayBreak(size_t i) const {
        const Piece &before = pieces_[i - 1], &next = pieces_[i];
        if (next.key) return !before.key;
        if (keepsActions && isWithinAction(i)) return false;
        if (before.key || next.letter == ' ') return false;
        // "<< Hairstyle" and "n.º 5" stay on one line.
        if (before.letter == ' ')
            return next.letter != '>' && (i < 2 || (pieces_[i - 2].letter != '<' && pieces_[i - 2].letter != U'º'));
        if (keepsRuns || mayNotBegin(next.letter) || mayNotEnd(before.letter)) return false;
        if (keepsWords && isWithinWord(before.letter, next.letter)) return false;
        if (keepsLoans && isWithinLoan(before.letter, next.letter)) return false;
        return isWide(before.letter) || isWide(next.letter);
    }

    const std::vector<Piece>& pieces_;
    Face face_;
    bool wraps_;
};

float widest(const std::vector<Line>& lines) {
    float most = 0;
    for (const Line& line : lines) most = std::max(most, line.width);
    return most;
}

/// Breaks a text with the narrowest room that needs no more lines, so that all lines are of similar length.
std::vector<Line> balanced(const Breaker& breaker, float room) {
    std::vector<Line> best = breaker.lines(room);
    if (best.size() < 2 || best.size() > 3) return best;
    float low = 0, high = room;
    for (int i = 0; i < 7; i++) {
        float middle = (low + high) / 2;
        std::vector<Line> tried = breaker.lines(middle);
        bool good = tried.size() <= best.size() && widest(tried) <= room + slack;
        (good ? high : low) = middle;
        if (good) best = std::move(tried);
    }
    return best;
}

/// Keeps actions, what stands between blanks, and words whole if that takes no further line.
std::vector<Line> broken(Breaker& breaker, float room) {
    std::vector<Line> lines = balanced(breaker, room);
    auto keep = [&](bool Breaker::* whole, bool (Breaker::*splits)(const Line&) const) {
        if (std::ranges::none_of(lines, [&](const Line& line) { return (breaker.*splits)(line); })) return;
        breaker.*whole = true;
        std::vector<Line> kept = balanced(breaker, room);
        if (kept.size() <= lines.size() && widest(kept) <= room + slack)
            lines = std::move(kept);
        else
            breaker.*whole = false;
    };
    keep(&Breaker::keepsActions, &Breaker::splitsAction);
    keep(&Breaker::keepsRuns, &Breaker::splitsRun);
    keep(&Breaker::keepsWords, &Breaker::splitsWord);
    keep(&Breaker::keepsLoans, &Breaker::splitsLoan);
    breaker.keepsActions = breaker.keepsRuns = breaker.keepsWords = breaker.keepsLoans = false;
    return lines;
}
}  // namespace

std::u32string decode(std::string_view text) {
    std::u32string letters;
    letters.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        uint8_t first = uint8_t(text[i++]);
        int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
        char32_t letter = more ? first & (0x3F >> more) : first;
        for (; more && i < text.size() && (uint8_t(text[i]) & 0xC0) == 0x80; more--)
            letter = letter << 6 | (uint8_t(text[i++]) & 0x3F);
        letters += letter;
    }
    return letters;
}

void preferChinese(bool on) { chineseFirst = on; }

bool isChinese(const std::u32string& text) {
    static National japan("SHIFT_JIS"), china("GB2312");
    static std::unordered_map<char32_t, int> known;  // 1 only in Chinese, -1 only in Japanese
    int votes = 0;
    for (char32_t c : text) {
        if (isKana(c)) return false;
        if (!isHan(c) || !japan.usable() || !china.usable()) continue;
        auto [place, added] = known.try_emplace(c, 0);
        if (added) place->second = int(china.has(c)) - int(japan.has(c));
        votes += place->second;
    }
    return votes ? votes > 0 : chineseFirst;
}

Layout lay(std::string_view text, const Style& style, vec2 room) {
    Layout out;
    std::u32string decoded = decode(text);
    Face face{style.bold, isChinese(decoded)};
    std::vector<Piece> pieces = piecesOf(decoded);
    size_t keys = 0;
    for (const Piece& piece : pieces) keys += piece.key;
    // One key before a button's caption stands beside all of its lines. In prompts, which begin at the left, each key
    // stands in its own line.
    bool aside = keys == 1 && pieces[0].key && style.align == Align::middle;
    if (aside) pieces.erase(pieces.begin());
    if (style.flows) partMessages(pieces);
    Breaker breaker(pieces, face, style.wraps);
    if (style.flows && breaker.lines(room.x / std::round(style.size)).size() > breaker.lines(1e6f).size())
        joinLines(pieces);

    std::vector<Line> lines;
    float spacing = keys && !aside ? std::max(style.spacing, 1.56f) : style.spacing, before = 0;
    for (float share : {1.f, 0.95f, 0.9f, 0.85f, 0.8f}) {
        out.font = std::round(std::max(style.size * share, std::min(style.size, style.smallest)));
        before = aside ? badgeSize + badgeGap : 0;
        float most = room.x / out.font - before;
        lines = broken(breaker, most);
        out.size = vec2(widest(lines) + before, float(lines.size()) * spacing) * out.font;
        if (aside) out.size.y = std::max(out.size.y, badgeSize * out.font);
        out.fits = out.size.x <= room.x + 0.5f && out.size.y <= room.y + 0.5f &&
                   (!style.lines || int(lines.size()) <= style.lines);
        if (out.fits) break;
    }
    out.lines = int(lines.size());
    out.badge = badgeSize * out.font;

    float top = (out.size.y - float(lines.size()) * spacing * out.font) / 2;
    if (aside) out.marks.push_back({decoded[1], out.badge / 2, out.size.y / 2, {true, false}, true});
    for (size_t l = 0; l < lines.size(); l++) {
        float middle = top + (float(l) + 0.5f) * spacing * out.font;
        float free = out.size.x - (lines[l].width + before) * out.font;
        float x = before * out.font + (style.align == Align::left ? 0 : style.align == Align::right ? free : free / 2);
        for (size_t i = lines[l].from; i < lines[l].to; i++) {
            float wide = breaker.width(pieces[i]) * out.font;
            if (pieces[i].key)
                out.marks.push_back({pieces[i].letter, x + out.badge / 2, middle, {true, false}, true});
            else if (pieces[i].letter != ' ' && pieces[i].letter != 0x3000)
                out.marks.push_back({pieces[i].letter, x, middle + 0.37f * out.font, face});
            x += wide;
        }
    }
    return out;
}

bool splitCaption(std::string_view caption, std::string& name, std::string& value) {
    constexpr std::string_view blanks = " \n:=";
    auto cutAt = [&](size_t from) {
        size_t start = caption.find_first_not_of(blanks, from), end = caption.find_last_not_of(blanks, from);
        if (start == caption.npos || end == caption.npos) return false;
        name = caption.substr(0, end + 1), value = caption.substr(start);
        for (size_t i = name.find('\n'); i != name.npos; i = name.find('\n', i)) {
            bool latin = i == 0 || uint8_t(name[i - 1]) < 0x80;  // kanji and kana need no blank between them
            name.replace(i, 1, latin ? " " : "");
        }
        return true;
    };
    auto isState = [](std::string_view word) {
        std::string plain(word);
        for (char& c : plain) c = char(std::tolower(uint8_t(c)));
        return plain == "on" || plain == "off" || plain == "ok" || plain == "ng" || plain == "开" || plain == "关" ||
               plain == "sí" || plain == "no" || plain == "オン" || plain == "オフ" ||
               (!plain.empty() && std::isdigit(uint8_t(plain[0])));
    };
    if (size_t sign = caption.find_last_of(":="); sign != caption.npos) return cutAt(sign);
    size_t lineEnd = caption.find_last_of('\n'), last = caption.find_last_of(" \n");
    // "3D On, Gyro Off" on two lines is two states, not one.
    std::string_view first = caption.substr(0, lineEnd == caption.npos ? 0 : lineEnd);
    bool twoStates = isState(first.substr(first.find_last_of(' ') + 1));
    if (last != caption.npos && !twoStates && isState(caption.substr(last + 1))) return cutAt(last);
    for (std::string_view state : {"On", "Off", "あり", "なし"}) {  // "自動カメラOn", "影なし"
        size_t from = caption.size() - std::min(caption.size(), state.size());
        if (from > 0 && caption.substr(from) == state && uint8_t(caption[from - 1]) >= 0x80) {
            name = caption.substr(0, from), value = state;
            return true;
        }
    }
    return lineEnd != caption.npos && cutAt(lineEnd);
}
}  // namespace letters
