/*
 * Lays out a grid of streets and blocks under one parent object and fills the blocks at random.
 * After `read` has set the corner and the areas to keep free, `onStart` looks for the parent and
 * builds nothing without it. `mapRender` goes through the cells and either puts a piece of street
 * or calls `putHouse`, which places offices and houses lot by lot. `offices_` holds the offices of
 * the current block, so that houses keep their distance.
 */
#include "world/scenery/auto_city.h"

#include "engine/base/random.h"
#include "engine/files/data.h"
#include "engine/scene/scene.h"
#include "world/scenery/builders/plan_words.h"

namespace {
ComponentType<AutoCity> type("AutoCity");

constexpr int rows = 11, columns = 9, wide = 60, deep = 45;

constexpr const char* houses[] = {
    "House/cornerterrace1c", "House/cornerterrace1cm", "House/terraced1a",  "House/terraced1am", "House/terraced1c",
    "House/terraced1cm",     "House/terraced3c",       "House/terraced3cm", "House/terraced4a",  "House/terraced4am"};
constexpr const char* tallHouses[] = {
    "House3/terracedcorner3story1", "House3/modernterrace3story1cm", "House3/modernterrace3story1",
    "House3/modernterrace3story1c", "House3/modernterrace3story1m",  "House3/modernterrace3story2",
    "House3/modernterrace3story2m", "House3/modernterrace3story3",   "House3/modernterrace3story3m",
    "House3/modernterrace3story4b", "House3/modernterrace3story4c"};
constexpr const char* buildings[] = {"building/build_1", "building/build_2", "building/build_3"};

/// A place in a block where an office building may stand, by row and column of the lots.
struct Place {
    int i, j;
    float share;      ///< share of the blocks with a building there
    bool needsOther;  ///< only if the last building wasn't of the second kind
    bool counts;      ///< its kind counts as the last one for `needsOther`
    vec2 shift;
    /// Yaws: `secondKind` for buildings of the second kind; of the others three in ten have `turn`.
    float turn, otherTurn, secondKind;
};
constexpr Place places[] = {
    {3, 4, 0.7f, false, true, {14, 31.5f}, -90, 0, 180},  {3, 6, 0.7f, true, true, {40, 31.5f}, -90, 0, 180},
    {3, 2, 0.5f, true, false, {-17, 31.5f}, -90, 0, 180}, {3, 0, 0.7f, false, true, {-38, 31.5f}, -90, 0, 180},
    {-2, 0, 0.7f, false, true, {-38, -21}, -90, 180, 0},  {-2, 2, 0.5f, true, false, {-17, -21}, 90, 180, 0}};

// Streets run along odd rows and columns: cell (1, 2) is a street, (2, 2) a block. The outermost
// cells are blocks, and cells beyond the grid count as no street, so `mapRender` can ask about
// neighbours without checking the range.
bool isStreet(int r, int c) { return r >= 1 && r <= 9 && c >= 1 && c <= 7 && (r % 2 == 1 || c % 2 == 1); }

// Rows on both sides of a lane get opposite yaws: at the lane i = -1, row -2 has 0 and row 0 has
// 180. The last line is reached only for i = -1 and 2, which have houses only if the lanes are at
// j = 2 and 5. There, columns 1 and 3 get 90 and -90.
float houseTurn(int i, int j, bool tall) {
    if (j == 0) return std::abs(i) == 3 && tall ? 0.f : -90.f;
    if (j == 7) return i == -3 ? 180.f : i == 3 ? 0.f : 90.f;
    if (i == -3 || i == 0) return 180;
    if (i == 3 || i == -2 || i == 1) return 0;
    return j % 3 == 1 ? 90.f : j % 3 == 2 ? 0.f : -90.f;
}
}  // namespace

void AutoCity::read(const Data& data) {
    topx = data.whole("topx", topx);
    topy = data.whole("topy", topy);
    for (const Data& one : data.field("keepFree").list()) keepFree.push_back(readRect(one));
}

void AutoCity::onStart() {
    pa = find("/AutoCity/Road");
    if (pa) mapRender();
}

void AutoCity::mapRender() {
    for (int r = 0; r < rows; r++)
        for (int c = 0; c < columns; c++) {
            const auto x = float(topx + wide * c), z = float(topy - deep * r);
            if (!isStreet(r, c)) {
                putHouse(x, z);
                continue;
            }
            const bool left = isStreet(r, c - 1), right = isStreet(r, c + 1), up = isStreet(r - 1, c),
                       down = isStreet(r + 1, c);
            // A crossing at the edge of the street grid has three arms, and one in its corner has
            // two that aren't opposite.
            const int arms = left + right + up + down;
            if (arms == 2 && left && right)
                put(x, z, "Road/Street1Lane90m", {-90, 90, 0});
            else if (arms == 2 && up && down)
                put(x, z, "Road/Street1Lane60m", {-90, 0, 0});
            else if (arms == 3)
                put(x, z, "Road/CrossT", {-90, !right ? 0 : !down ? 90 : !left ? 180 : -90, 0});
            else
                put(x, z, "Road/CrossX", {-90, 0, 0});  // also for bends
        }
}

void AutoCity::putHouse(float x, float y) {
    // Turns the position back into the cell of `mapRender`. The outermost blocks need it below.
    const int c = int(x - float(topx)) / wide, r = int(float(topy) - y) / deep;
    const bool alongX = chance(0.5f);  // direction of the two lanes, and of the houses' offsets
    int lastKind = -1;
    bool rowThreeLeft = false;
    offices_.clear();
    for (int i = -3; i <= 3; i++)
        for (int j = 0; j <= 7; j++) {
            // Only the side of the outermost blocks that faces the town is built.
            if ((c == 0 && j <= 5) || (c == columns - 1 && j >= 2) || (r == 0 && i >= -1) || (r == rows - 1 && i <= 2))
                continue;
            // About one in ten is kind 1. Of the rest, about seven in ten are kind 2 and the
            // others kind 0.
            const int d1 = randomInt(0, 9999), d2 = randomInt(0, 9999), kind = d2 < 1000 ? 1 : d1 > 2999 ? 2 : 0;
            bool built = false;
            for (const Place& place : places) {
                if (place.i != i || place.j != j || (place.needsOther && lastKind == 1) || !chance(place.share))
                    continue;
                const float turn = kind == 1 ? place.secondKind : chance(0.3f) ? place.turn : place.otherTurn;
                const vec2 at = vec2(x, y) + place.shift;
                if (isFree(at.x, at.y, 8)) {
                    put(at.x, at.y, buildings[kind], {0, turn, 0});
                    offices_.push_back(at);
                }
                if (place.counts) lastKind = kind;
                if (i == 3 && j <= 2) rowThreeLeft = true;
                // The lot is used up even if `keepFree` ruled the office out, so no house fills
                // the gap.
                built = true;
                break;
            }
            const bool lane = alongX ? i == -1 || i == 2 : j == 2 || j == 5;
            if (built || lane || (i == 3 && j <= 1 && rowThreeLeft)) continue;

            const bool corner = std::abs(i) == 3 && (j == 0 || j == 7), tall = !chance(0.7f);
            // Entry 0 is the corner house. Other lots draw from entry 2 up to the last one, 10 or
            // 9.
            const int model = corner ? 0 : randomInt(2, tall ? 10 : 9);
            // Lots are 12.5 by 10 metres. Column 0 lies at x - 44, column 7 at x + 43.5.
            float px = x + 12.5f * float(j - 4) + 6, pz = y + 10 * float(i);
            if (!corner) (alongX ? px : pz) += randomFloat(-2, 2);
            const bool beside = std::none_of(offices_.begin(), offices_.end(), [&](vec2 at) {
                return std::abs(at.x - px) < 11 && std::abs(at.y - pz) < 8;
            });
            if (beside && isFree(px, pz, 4))
                put(px, pz, tall ? tallHouses[model] : houses[model], {0, houseTurn(i, j, tall), 0});
        }
}

// Treats the object as a square, and the areas as x0, z0, x1, z1. An object that just touches an
// edge still counts as free.
bool AutoCity::isFree(float x, float z, float radius) const {
    return std::none_of(keepFree.begin(), keepFree.end(), [&](vec4 r) {
        return x + radius > r.x && x - radius < r.z && z + radius > r.y && z - radius < r.w;
    });
}

void AutoCity::put(float x, float y, const char* model, vec3 turn) {
    create(model, pa)->setPose({x, 0, y}, euler(turn.x, turn.y, turn.z));
}
