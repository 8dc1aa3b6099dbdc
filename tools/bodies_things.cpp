/*
 * Poses students in an open field with things in their hands and saves sheets of many small
 * pictures. Foods and clips are first gathered into lists of uses; each list is cut into groups of
 * at most eight, and each group is cast, filmed at several moments and cleared away. A use fills
 * one column, and the rows vary height and posture. The next group may call on the same students,
 * so a group has to end with empty hands and nobody in view.
 */
#include "bodies_things.h"

#include <cstdio>
#include <set>

#include "bodies_stage.h"
#include "character/everybody.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/files/data.h"
#include "engine/render/renderer.h"
#include "items/kinds.h"
#include "world/seats.h"

namespace {
constexpr vec3 field(-66, 0, -62);  // an open field
constexpr size_t columns = 8, rows = 4;

struct Use {
    std::string thing, movement;
    bool canSit;
};

// Creates each food briefly to measure its mesh. The vertex count stands for the shape and is
// noted last, so that a food refused by the other tests can't keep out a later one with the same
// count.
std::vector<Use> meals(const std::string& only) {
    std::vector<Use> found;
    std::set<size_t> shapes;
    std::vector<std::string> names(Character::foods.begin(), Character::foods.end());
    for (std::string& more : furtherFoods()) names.push_back(std::move(more));
    for (const std::string& name : names) {
        const ObjectRef food = create("foods/" + name);
        const MeshRef mesh = food->getBelow<Renderer>()->mesh();
        const vec3 size = mesh->high - mesh->low;
        // Without sea animals, and without those that differ from others only in their colours.
        if (Character::isFoods(food) && name.starts_with(only) && size.x + size.y + size.z < 1 &&
            shapes.insert(mesh->vertices.size()).second)
            found.push_back({"foods/" + name, "Eat", true});
        food->destroy();
    }
    return found;
}

// Eat is left out because meals() covers it. Only movements of the upper layer can sit; the others
// leave the seated rows empty.
std::vector<Use> uses(const std::string& only) {
    std::vector<Use> found;
    for (const auto& [name, clip] : Data::load("animation/clips.json").field("people").fields())
        if (clip.has("holds") && name != "Eat" && std::string(name).starts_with(only))
            found.push_back({clip.text("holds"), name, clip.text("layer") == "upper"});
    return found;
}

/// Draws a sheet for each moment, given in seconds. Each use has a column.
void film(const std::string& path, std::span<const Use> shown, std::span<const float> moments) {
    struct Actor {
        Ref<Character> who;
        const Use* use;
    };
    std::array<Actor, columns * rows> actors{};
    std::vector<ObjectRef> chairs;
    size_t cell = 0;
    for (Character& who : everybody()) {
        if (who.type != student || who.no == Character::playerNo) continue;
        // Passes over columns without a use and seated rows of a use that can't sit. With three
        // uses that can all sit, cells 3 to 7 are skipped and the fourth person gets cell 8, the
        // first of row 1.
        while (cell < actors.size() &&
               (cell % columns >= shown.size() || (cell / columns % 2 && !shown[cell % columns].canSit)))
            cell++;
        if (cell == actors.size()) break;
        const size_t row = cell / columns, column = cell % columns;
        const vec3 at = field + vec3(float(column) * 2.2f - 8, 0, float(row) * 4 - 6);
        who.putDownBag();
        place(who, at);
        // The factor is relative to the present height, so it also fits someone whom an earlier
        // sheet has already resized.
        who.height *= (row < 2 ? 110 : 195) / centimetresOf(who);
        who.object().setLocalSize(vec3(sizeOf(who)));
        if (row % 2) {
            chairs.push_back(create("Chair", at));
            settle(who, *chairs.back());
        }
        who.takeInHand(create(shown[column].thing));
        actors[cell++] = {who, &shown[column]};
    }
    frames(90);
    Sheet sheet{.columns = columns, .rows = rows};
    for (const auto& [who, use] : actors) {
        // An empty cell still needs a camera, since Sheet::look places pictures by the order of
        // calls. It looks straight up.
        if (!who) {
            constexpr vec3 sky(0, 60, 0);
            sheet.look(field + sky, field + 2.f * sky);
            continue;
        }
        const vec3 chest = who->anim->bone(Bone::chest)->position();
        const float size = sizeOf(*who);
        sheet.look(chest + vec3(-0.6f, 0.25f, 2) * size, chest + vec3(0, 0, 0.1f) * size, use->canSit ? 26 : 45);
        who->anim->trigger(use->movement);
        if (use->movement == "FlyBroom") who->anim->set("FlyMove", 3);
    }
    constexpr float longest = 6.5f;  // seconds until every movement has ended
    float passed = 0;
    for (float moment : moments) {
        for (const auto& [who, use] : actors)
            if (who) who->anim->set(use->movement, true);  // students don't sweep for long outside of cleaning time
        // Moments count from the start, so only the difference is played: 1 and 2.2 give 60 frames
        // and then 72.
        frames(int((moment - std::exchange(passed, moment)) * 60));
        sheet.take(path + "-" + std::to_string(int(moment * 10)));
    }
    frames(int((longest - passed) * 60));
    // Gets everyone up and away before the chairs are destroyed below.
    for (const auto& [who, use] : actors) {
        if (!who) continue;
        who->anim->set(use->movement, false);
        who->anim->set("FlyMove", 0);
        who->itemDelete();
        place(*who, field - vec3(0, 0, 40));  // out of the next sheet
    }
    for (const ObjectRef& chair : chairs) chair->destroy();
}

void filmAll(const std::string& path, std::span<const Use> all, std::span<const float> moments) {
    for (size_t first = 0; first < all.size(); first += columns) {
        const std::string name = path + std::to_string(first / columns + 1);
        const std::span<const Use> shown = all.subspan(first, std::min(columns, all.size() - first));
        film(name, shown, moments);
        std::printf("%s:", name.c_str());
        for (const Use& use : shown) std::printf(" %s with %s", use.movement.c_str(), use.thing.c_str());
        std::printf("\n");
    }
}
}  // namespace

void filmThings(const std::string& folder, const std::string& only) {
    filmAll(folder + "/eating", meals(only), std::array{1.f, 2.2f});
    filmAll(folder + "/using", uses(only), std::array{0.4f, 0.7f, 1.1f, 3.2f});
}
