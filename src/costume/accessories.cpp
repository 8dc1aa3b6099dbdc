/*
 * Builds the meshes of things people wear, each looked up by name in one table. An entry gives the
 * bone that carries the thing and a small function that puts it together from the shapes in Craft.
 * makeAccessory finds the entry, and for the mesh it is handed sets the grip and then the
 * transform mesh.at before it calls that function. The order matters, because the entries give
 * bare numbers that only mesh.at turns into places on the body: shares of the head's height above
 * the chin, or metres from a joint. The other public functions answer questions from the same
 * table, so a new entry is known to them at once.
 */
#include "costume/accessories.h"

#include "costume/garments.h"

namespace {
using enum Bone;

/// Builds the mesh of one accessory, to the measures of a student. On the head, lengths are in head heights from the
/// chin up. Elsewhere they are in metres from the joint.
struct Craft {
    // Gives the body's measures and the cloth colours that armBand and wristband need.
    // makeAccessory passes the mesh of this same object as `mesh`.
    Making& o;
    Mesh& mesh;
    int sides;  ///< corners in the cross-section of round parts
    bool fine;  ///< finest level of detail: small parts are built, too

    // A colour fixed in the code, unlike o.cloth in armBand, which takes it from the material.
    // Flat or open shapes pass Surface::thin, since their back can come into view.
    static Paint own(uint32_t rgb, Surface surface = Surface::plain) { return {.rgb = rgb, .surface = surface}; }
    /// A round shape around the skull, from pairs of height and radius, the lowest first. Its inside can be seen when
    /// the hat is taken off.
    void round(const std::vector<vec2>& profile, uint32_t rgb, float back = -0.05f) const {
        // Heights run along y and the axis is moved by `back` along z, where the face is on the
        // positive side. RastaHat uses this to sag: its bands go from -0.05 through -0.08 and
        // -0.12 to -0.14 as they rise. A profile whose last radius is 0.004 closes at the top, and
        // one that ends wide, such as a hat band, stays open.
        mesh.lathe({0, 0, back}, profile, own(rgb, Surface::thin), sides);
    }
    void ball(vec3 at, float radius, uint32_t rgb) const { mesh.ball(at, vec3(radius), own(rgb), fine ? 8 : 5); }
    /// Calls `add` with -1 for the left side and with 1 for the right.
    template <class Add>
    void both(Add add) const {
        // Callers multiply x by the side, so one description gives both mirrored halves.
        for (float side : {-1.f, 1.f}) add(side);
    }
    /// A bow with two loops and two ends. The ends hang clear of the hair.
    void ribbon(vec3 at, float size, uint32_t rgb) const {
        // A bow behind z = -0.3 sits at the back of the head, so its ends lean backwards, and
        // others lean a little forwards. The lean grows with the size: for "ribbon", at z = -0.54
        // and size 1.25, the ends reach z = -0.54 - 0.08 * 1.25 = -0.64.
        const float away = at.z < -0.3f ? -0.08f : 0.03f;
        both([&](float side) {
            // Offsets are from the knot for a bow of size 1, with x growing outwards on either
            // side. The thickness passed to bar has to be scaled separately, as it doesn't go
            // through here.
            auto p = [&](float x, float y, float z) { return at + vec3(side * x, y, z) * size; };
            mesh.bar(p(0.02f, 0, 0), p(0.24f, 0.07f, 0.02f), 0.03f * size, 0.11f * size, own(rgb), 5, true);
            if (fine)
                mesh.bar(p(0.01f, -0.02f, 0), p(0.12f, -0.26f, away), 0.02f * size, 0.05f * size, own(rgb), 4, true);
        });
        // The knot is mixed with a little black so that it stands out between loops of the same
        // colour.
        ball(at, 0.055f * size, mixColours(rgb, 0, 0.12f));
    }
    void pointedEars(uint32_t outer, uint32_t inner, float high, float wide, vec3 at = {0.27f, 0.96f, -0.02f}) const {
        // `at` is the foot of the right ear, and the left one mirrors it. With high = 0.30 and the
        // usual foot, the ear rises from (0.27, 0.96) to (0.35, 1.26), leaning outwards.
        both([&](float side) {
            constexpr float lean = 0.08f;
            vec3 foot(side * at.x, at.y, at.z), tip(side * (at.x + lean), at.y + high, at.z - 0.02f);
            // Two bars, because the ear is still 72% of its width at half height and only then
            // runs to a point. A single bar would give a straight cone.
            mesh.bar(foot, glm::mix(foot, tip, 0.5f), wide, wide * 0.72f, own(outer), 6);
            mesh.bar(glm::mix(foot, tip, 0.5f), tip, wide * 0.72f, 0.004f, own(outer), 6);
            if (fine) {
                // Moves the inner ear forwards, out of the outer one, or it would be hidden
                // inside. It stops at 80% of the way to the tip, so that a rim of the outer colour
                // remains: for a foot at 0.96 and a tip at 1.26 it ends at 1.20.
                vec3 out(0, 0, wide * 0.62f);
                mesh.bar(foot + out, tip * 0.8f + foot * 0.2f + out * 0.4f, wide * 0.58f, 0.004f, own(inner), 5);
            }
        });
    }
    /// One bent bar through several points, each with its radius in w. Separate bars would leave gaps where they meet.
    void bent(const std::vector<vec4>& rings, uint32_t rgb, int corners) const {
        // The mesh may already hold other parts, so indices count from `first`. A ring has one
        // vertex more than it has corners, because the last repeats the place of the first: 6
        // corners make a row of 7.
        const auto first = uint32_t(mesh.vertices.size()), row = uint32_t(corners) + 1;
        vec3 across(1, 0, 0);
        for (size_t i = 0; i < rings.size(); i++) {
            // The direction at a ring runs from the ring before to the ring after, so the
            // cross-section halves the bend. The first and last ring use themselves in place of
            // the neighbour they lack. There must be at least two rings, and these neighbours must
            // not share one place, or there is no direction.
            const vec3 along = normalized(vec3(rings[std::min(i + 1, rings.size() - 1)] - rings[i > 0 ? i - 1 : 0]));
            // The x axis can't serve as a start for a bar that itself sets off along x, since
            // almost nothing would be left after the next step takes out that part. The z axis
            // takes its place there.
            if (i == 0 && std::abs(along.x) > 0.9f) across = {0, 0, 1};
            // Carries the direction over from the ring before and only makes it perpendicular
            // again. Corners of neighbouring rings thus stay opposite each other, and the tube
            // doesn't twist. On the headband it begins as x at the left ear and points down at the
            // crown. Choosing it afresh for each ring could make the corners jump.
            across = normalized(across - along * glm::dot(across, along));
            const vec3 other = glm::cross(along, across);
            for (int corner = 0; corner <= corners; corner++) {
                const float turn = glm::radians(360.f * float(corner) / float(corners));
                const vec3 out = across * std::cos(turn) + other * std::sin(turn);
                // The point lies w away from the middle of the ring, and the same direction serves
                // as the normal. No faces close the two ends, so a shape that should end in a
                // point needs a last ring with a tiny radius, such as 0.003.
                mesh.add(vec3(rings[i]) + out * rings[i].w, out, {9, 9, 18, 18}, own(rgb));
            }
        }
        // Joins each ring to the next. The condition leaves out the last ring, which has no
        // successor.
        for (uint32_t i = first; i + row < uint32_t(mesh.vertices.size()); i++) {
            // The repeated corner at the end of a row has no neighbour within its ring. Without
            // this, i + 1 would be the first vertex of the next ring, and a stray face would cross
            // the bar. With 6 corners the offsets 6, 13, 20 and so on are skipped.
            if ((i - first) % row == row - 1) continue;
            mesh.triangle(i, i + row, i + row + 1);
            mesh.triangle(i, i + row + 1, i + 1);
        }
    }
    void headband(uint32_t rgb, float wide = 0.03f) const {
        // The arc runs from -1.65 to 1.65 radians, slightly more than a quarter turn to each side
        // of the crown. It therefore peaks at 0.56 + 0.57 = 1.13 and ends near x = 0.50 at a
        // height of about 0.515, just below its own centre. headphone relies on these ends.
        const int steps = fine ? 12 : 6;
        std::vector<vec4> rings;
        for (int i = 0; i <= steps; i++) {
            const float a = (float(i) / float(steps) * 2 - 1) * 1.65f;
            rings.emplace_back(std::sin(a) * 0.50f, 0.56f + std::cos(a) * 0.57f, 0.06f, wide);
        }
        // Four corners give the band a square cross-section. `wide` is the distance from its
        // middle to a corner.
        bent(rings, rgb, 4);
    }
    /// A point above flat hair. `around` is in degrees around the head, 0 in front; `down` is in degrees from the
    /// crown.
    static vec3 onHair(float around, float down, float above) {
        // The hair is taken as an ellipsoid around (0, 0.555, -0.03), and `above` lengthens its
        // three radii alike. Straight up, with down = 0 and above = 0, gives the height 1.055.
        // With around = 90 and down = 90 the point is at x = 0.452, level with the centre.
        // flowers() repeats this centre and must change along with it.
        const float a = glm::radians(around), d = glm::radians(down);
        return vec3(0, 0.555f, -0.03f) + vec3(std::sin(d) * std::sin(a), std::cos(d), std::sin(d) * std::cos(a)) *
                                             (vec3(0.452f, 0.500f, 0.478f) + above);
    }
    /// A cord through the points that `point` returns for values from 0 to 1.
    template <class Point>
    void cord(int steps, float thick, uint32_t rgb, Point point) const {
        // `point` is asked for both ends of each bar, so neighbours share a place, and t reaches
        // exactly 0 and 1. A closed cord needs a `point` that returns the same place for both.
        // With steps = 0 nothing is built.
        for (int i = 0; i < steps; i++)
            mesh.bar(point(float(i) / float(steps)), point(float(i + 1) / float(steps)), thick, thick, own(rgb), 4);
    }
    /// A hood with a fur seam. It covers head and neck, and leaves the face free.
    void hood(uint32_t rgb, uint32_t fur) const {
        // The opening for the face reaches 64 degrees to each side and begins 40 degrees below the
        // crown. Only the first 95 of the 190 down to the hem are really an angle. What goes
        // beyond measures how far the cloth has fallen.
        constexpr float open = 64, brow = 40, hem = 190,
                        above = 0.085f;  // degrees to the side, and down from the crown
        const int columns = fine ? 20 : 10, rows = fine ? 8 : 5;
        auto at = [&](float around, float far) {  // below the ears the cloth hangs down and closes around the neck
            // Goes from 0 at 95 degrees, just below the level of the ears, to 1 at the hem: (190 -
            // 95) / 95 = 1.
            const float fallen = std::max(0.f, far - 95) / 95;
            // Falling cloth is also drawn towards the front, most at the sides and not at all at
            // the nape. The front edge at 64 degrees ends at about 64 - 0.90 * 38 = 30 degrees at
            // the hem, which closes the hood below the chin.
            vec3 p = onHair(around - std::sin(glm::radians(around)) * 38 * fallen, std::min(far, 95.f), above);
            // At 95 degrees the cloth is at a height of about 0.50, so the hem ends near -0.16,
            // below the chin and over the neck.
            p.y -= fallen * 0.66f;
            // Narrows the cloth to 76% of its width and 80% of its depth at the hem. The square
            // keeps it wide beside the cheeks and lets it close mainly near the bottom.
            p.x *= 1 - 0.24f * fallen * fallen, p.z *= 1 - 0.20f * fallen * fallen;
            return p;
        };
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++) {
                // Runs from 64 degrees around the back of the head to 296, which is the other edge
                // of the face.
                auto side = [&](int c) { return open + float(c) / float(columns) * (360 - 2 * open); };
                // Runs across the forehead from 64 to -64 degrees and so fills the gap that `side`
                // leaves.
                auto front = [&](int c) { return open - float(c) / float(columns) * 2 * open; };
                // Builds one piece of cloth for this row and column. Both parts share the same
                // number of rows but not the same reach: with 8 rows, a row is 23.75 degrees high
                // at the sides and 5 above the brow.
                auto patch = [&](auto around, float reach) {
                    const float high = reach * float(row) / float(rows), low = reach * float(row + 1) / float(rows);
                    mesh.quad(at(around(column), low), at(around(column + 1), low), at(around(column + 1), high),
                              at(around(column), high), own(rgb, Surface::thin));
                };
                patch(side, hem);
                // Stops at the brow, and everything below stays open for the face.
                patch(front, brow);
            }
        // On the finest level the fur is a row of balls, steps + 1 of them. On the others one cord
        // with a third as many pieces stands in, so both 12 and 14 steps become 4.
        auto seam = [&](int steps, auto point) {
            for (int i = 0; fine && i <= steps; i++)
                mesh.ball(point(float(i) / float(steps)), vec3(0.062f), own(fur), 6);
            if (!fine) cord(steps / 3, 0.055f, fur, point);
        };
        seam(12, [&](float t) { return at(open - 2 * open * t, brow); });
        // Follows the two edges of the cloth from the brow to the hem. With the seam across the
        // brow this frames the whole opening, and it must use the same `at` to stay on the edge.
        both([&](float s) { seam(14, [&](float t) { return at(s * open, glm::mix(brow, hem, t)); }); });
    }
    void headphone(uint32_t rgb, uint32_t cushion) const {
        // The band ends at a height of about 0.515. The cushions below are centred at 0.42 and
        // large enough to cover those ends.
        headband(rgb, 0.028f);
        both([&](float side) {
            mesh.bar({side * 0.44f, 0.42f, 0.02f}, {side * 0.53f, 0.42f, 0.02f}, 0.14f, 0.15f, own(cushion), sides,
                     true);
            // The shell starts at 0.52 and the cushion ends at 0.53, so they overlap and leave no
            // gap.
            mesh.bar({side * 0.52f, 0.42f, 0.02f}, {side * 0.58f, 0.42f, 0.02f}, 0.13f, 0.10f, own(rgb), sides, true);
        });
    }
    void frill(uint32_t rgb, uint32_t band, float size) const {
        // Places steps + 1 flattened balls, 15 or 9, over about 60 degrees to each side of the
        // crown. Their arc peaks at 1.16, a little above the band's 1.13, so that the frill stands
        // up from it. `size` changes the balls but not the arc.
        const int steps = fine ? 14 : 8;
        for (int i = 0; i <= steps; i++) {
            float a = (float(i) / float(steps) * 2 - 1) * 1.05f;
            vec3 out(std::sin(a), std::cos(a), 0);
            mesh.ball(vec3(0, 0.56f, 0.05f) + out * vec3(0.53f, 0.60f, 0), vec3(0.075f, 0.075f, 0.03f) * size, own(rgb),
                      fine ? 6 : 4);
        }
        headband(band, 0.022f);
    }
    /// A mask over mouth and nose, with loops around the ears.
    void mask(uint32_t rgb) const {
        // The cloth is a grid over the face, bent by onFace, which takes degrees to the side, a
        // height and a distance from the skin.
        const int columns = fine ? 10 : 4, rows = fine ? 4 : 2;
        auto at = [&](int row, int column) {
            const float across = float(column) / float(columns) * 2 - 1, up = float(row) / float(rows);
            // Is 0 in the middle and 1 at both edges. The mask is thus tall in the middle, from
            // 0.030 to 0.285, and short at the sides, from 0.100 to 0.255. The distance is
            // greatest at the upper middle, 0.052, to leave room for the nose, and 0.022 at the
            // edges.
            const float aside = across * across;
            return onFace(across * 58, glm::mix(0.030f + 0.070f * aside, 0.285f - 0.030f * aside, up),
                          0.022f + 0.030f * (1 - aside) * up);
        };
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
                mesh.quad(at(row, column + 1), at(row, column), at(row + 1, column), at(row + 1, column + 1),
                          own(rgb, Surface::thin));
        if (!fine) return;
        both([&](float side) {
            for (float up : {0.f, 1.f})
                cord(4, 0.006f, rgb, [&](float t) {
                    // The two loops of a side start at the mask's corners, 58 degrees at 0.100 and
                    // 0.255, and meet at 92 degrees by the ear. A change to the corners in `at`
                    // has to be repeated here.
                    return onFace(side * glm::mix(58.f, 92.f, t), glm::mix(up > 0 ? 0.255f : 0.100f, 0.36f, t), 0.018f);
                });
        });
    }
    /// An eye patch over the left eye. Its band runs across the brow and around the head.
    void patch(uint32_t rgb) const {
        // Hides the member of the same name: the patch has 12 or 6 corners, whatever the round
        // parts use.
        const int sides = fine ? 12 : 6;
        // `out` is 0 for the middle and 1 for the edge. The middle stands 0.030 off the face and
        // the edge 0.016, which gives a shallow dome. Negative degrees are the left side, so the
        // eye is at -24.
        auto at = [&](int i, float out) {
            const float a = float(i) * 6.2832f / float(sides);
            return onFace(-24 + std::cos(a) * 17 * out, 0.395f + std::sin(a) * 0.130f * out, 0.030f - 0.014f * out);
        };
        // The middle is given twice, which turns each quad into a triangle of a fan.
        for (int i = 0; i < sides; i++) mesh.quad(at(i, 0), at(i, 1), at(i + 1, 1), at(i, 0), own(rgb, Surface::thin));
        // Starts on the patch's upper edge and rises to 90 degrees on the right, at a height of
        // 0.67. The next cord starts just inside the outer edge and runs to 90 degrees on the
        // left.
        cord(8, 0.010f, rgb, [](float t) { return onFace(-14 + 104 * t, 0.50f + 0.17f * t, 0.014f); });
        cord(4, 0.010f, rgb, [](float t) { return onFace(-39 - 51 * t, 0.42f + 0.02f * t, 0.014f); });
    }
    /// A wreath of flowers that lies on the hair.
    void flowers() const {
        constexpr uint32_t petals[] = {0xF2A0B4, 0xFBF3E6, 0xF3D56A, 0x9FB8E8};
        // Tilts the wreath: it lies 46 degrees below the crown in front and 62 at the back.
        auto at = [](float around) { return onHair(around, 54 - 8 * std::cos(glm::radians(around)), 0.070f); };
        // The stem closes by itself, as 0 and 360 degrees are the same place.
        cord(fine ? 24 : 10, 0.030f, 0x5E9A7C, [&](float t) { return at(t * 360); });
        const int count = fine ? 18 : 9;
        for (int i = 0; i < count; i++) {
            const vec3 middle = at(float(i) * 360 / float(count));
            // Points away from the centre that onHair uses, so the flowers face outwards from the
            // head.
            const vec3 out = normalized(middle - vec3(0, 0.555f, -0.03f));
            // These two span the plane in which the petals lie. That works because the wreath
            // keeps at least 46 degrees from the crown. A flower exactly on top would have `out`
            // parallel to the y axis, and the cross product would vanish.
            const vec3 aside = normalized(glm::cross(out, vec3(0, 1, 0))), up = glm::cross(aside, out);
            for (int petal = 0; fine && petal < 5; petal++) {
                // A fifth of a full turn for each petal.
                const float a = float(petal) * 1.2566f;
                ball(middle + out * 0.02f + (aside * std::cos(a) + up * std::sin(a)) * 0.042f, 0.036f, petals[i % 4]);
            }
            // On the finest level this is the yellow middle, set in front of the petals. On the
            // others there are no petals, so one larger ball in the petals' colour stands for the
            // whole flower.
            ball(middle + out * (fine ? 0.045f : 0.02f), fine ? 0.030f : 0.07f, fine ? 0xE5A93C : petals[i % 4]);
        }
    }
    void horn(float side, uint32_t rgb, float length, float out) const {
        // Bows outwards and then back in, with the tip leaning forwards. For side = 1, length =
        // 0.26 and out = 0.02, x goes from 0.24 to 0.32 and 0.28, while the height goes from 0.98
        // to 1.136 and 1.24.
        bent({{side * 0.24f, 0.98f, 0.10f, 0.065f},
              {side * (0.30f + out), 0.98f + length * 0.6f, 0.08f, 0.048f},
              {side * (0.26f + out), 0.98f + length, 0.14f, 0.003f}},
             rgb, 6);
    }
    /// Two wings behind the back, made of broad feathers.
    void wings(uint32_t rgb, float size, int feathers, float droop) const {
        both([&](float side) {
            vec3 root(side * 0.04f, 0.06f, -0.14f);
            for (int i = 0; i < feathers; i++) {
                // Runs from 0 for the top feather to 1 for the lowest. There must be at least two
                // feathers, or this divides zero by zero; the table asks for 3 to 6.
                float t = float(i) / float(feathers - 1), broad = 0.105f * size;
                // Spreads the feathers like a fan. Before scaling, the top one reaches 0.44
                // outwards and 0.30 up. The lowest reaches 0.22 outwards and 0.30 - droop up,
                // which for "wing" is -0.22, so it hangs down.
                vec3 tip = root + vec3(side * (0.44f - 0.22f * t), 0.30f - droop * t, -0.10f + 0.02f * t) * size;
                // Perpendicular to the feather and nearly so to the z axis, so that the broad side
                // faces backwards.
                vec3 along = normalized(tip - root), across = normalized(glm::cross(along, vec3(0, 0.1f, 1))) * broad;
                // The middle of every second feather is set 0.012 further back, so that
                // overlapping feathers don't lie in one plane. Their slightly greyer tone keeps
                // them apart to the eye.
                vec3 middle = glm::mix(root, tip, 0.6f) + vec3(0, 0, -0.012f * float(i % 2));
                uint32_t tone = mixColours(rgb, 0x8890B0, 0.10f * float(i % 2));
                mesh.quad(root - across * 0.3f, middle - across, middle + across, root + across * 0.3f,
                          own(tone, Surface::thin));
                // The tip is given twice, so this half of the feather ends in a point.
                mesh.quad(middle - across, tip, tip, middle + across, own(tone, Surface::thin));
            }
        });
    }
    void wristband(uint32_t rgb) const {
        // The beads form a circle of radius 0.026 around the direction of the right arm. The table
        // therefore has to hang this on the right hand, whose joint is the origin.
        vec3 along = o.m.armDirection(1);
        for (int i = 0; i < (fine ? 10 : 5); i++) {
            float a = float(i) * 6.2832f / (fine ? 10.f : 5.f);
            vec3 u = normalized(glm::cross(along, vec3(0, 0, 1))), w = glm::cross(along, u);
            mesh.ball((u * std::cos(a) + w * std::sin(a)) * 0.026f, vec3(0.0125f), own(rgb), 5);
        }
    }
    /// An armband. Its colours come from the material, and show the person's office.
    void armBand() const {
        // The whole upper arm as a vector from the shoulder, so the factors below are shares of
        // its length: the band covers 24% to 54%. The side -1 has to match the bone leftArm in the
        // table.
        vec3 along = o.m.armDirection(-1) * o.m.upperArm;
        float r = 0.0520f * o.m.limb;  // wider than the widest sleeves
        mesh.bar(along * 0.24f, along * 0.54f, r, r * 1.02f, o.cloth(0), 10);
        // The stripe lies over the middle of the band and is about 3% wider, or it would disappear
        // inside.
        if (fine) mesh.bar(along * 0.34f, along * 0.44f, r * 1.025f, r * 1.03f, o.cloth(1), 10);
    }
    void neckRing(float low, float high, float r, uint32_t rgb, uint32_t second) const {
        // The full radius holds over the middle half of the height, and both edges draw in to 80%
        // of it, which makes the ring look padded.
        mesh.lathe(
            {0, 0, 0},
            {{low, r * 0.8f}, {low + (high - low) * 0.25f, r}, {low + (high - low) * 0.75f, r}, {high, r * 0.8f}},
            own(rgb), sides);
        // Only rings more than 2 cm high get a stripe in the second colour. The Choker is 0.036 -
        // 0.018 = 0.018 high and has none, while the Muffler, 0.067 high, has one.
        if (fine && high - low > 0.02f)
            mesh.lathe({0, 0, 0}, {{(low + high) / 2 - 0.004f, r * 1.02f}, {(low + high) / 2 + 0.004f, r * 1.02f}},
                       own(second), sides);
    }
    /// Glasses with rims, bridge and temples. `square` is 0 for round rims and 1 for angular ones.
    void glasses(uint32_t rgb, float wide, float high, float thick, float square, uint32_t lens = 0) const {
        // Thin rims are left out on the coarser levels, but glasses with dark lenses are still
        // built there. Since 0 means no lens, black itself can't be chosen as a lens colour.
        if (!fine && !lens) return;
        const int steps = fine ? 14 : 8;
        // Puts a point, given from the centre of one lens, onto a surface that bends back around
        // the face: at 0.335 from the nose, z has dropped from 0.428 to about 0.388. Note that x
        // isn't mirrored, so callers who mean outwards must multiply it by the side themselves.
        auto place = [&](float side, float x, float y) {
            float across = side * 0.185f + x;
            return vec3(across, 0.405f + y, 0.428f - std::abs(across) * 0.12f);
        };
        both([&](float side) {
            auto rim = [&](int i, float shrink) {
                float a = float(i) * 6.2832f / float(steps), c = std::cos(a), s = std::sin(a);
                // Pushes the points of an ellipse out towards the corners of its box. With square
                // = 1 the power is 0.4, and 0.707 at 45 degrees becomes about 0.87. The sign is
                // taken off and put back, because a negative number has no real power of this
                // kind.
                auto corner = [&](float v) { return std::copysign(std::pow(std::abs(v), 1 - 0.6f * square), v); };
                return place(side, corner(c) * (wide - shrink), corner(s) * (high - shrink));
            };
            for (int i = 0; i < steps; i++)
                mesh.quad(rim(i, thick), rim(i + 1, thick), rim(i + 1, 0), rim(i, 0), own(rgb, Surface::thin));
            // The lens is a fan of triangles around its centre and ends at the inner edge of the
            // rim.
            if (lens)
                for (int i = 0; i < steps; i++)
                    mesh.quad(place(side, 0, 0), place(side, 0, 0), rim(i + 1, thick), rim(i, thick),
                              own(lens, Surface::thin));
            // The temple runs from the outer end of the rim back to the ear, as a flat strip 0.016
            // high.
            vec3 hinge = place(side, side * wide, 0.03f), ear(side * 0.42f, 0.45f, -0.04f);
            mesh.quad(hinge - vec3(0, 0.008f, 0), ear - vec3(0, 0.008f, 0), ear + vec3(0, 0.008f, 0),
                      hinge + vec3(0, 0.008f, 0), own(rgb, Surface::thin));
        });
        // The bridge reaches 0.05 to each side. The rims begin at 0.185 - wide, at most 0.037 for
        // the widths in the table, so the parts overlap. Narrower glasses than about 0.135 would
        // leave a gap.
        mesh.quad({-0.05f, 0.415f, 0.43f}, {0.05f, 0.415f, 0.43f}, {0.05f, 0.433f, 0.43f}, {-0.05f, 0.433f, 0.43f},
                  own(rgb, Surface::thin));
    }
    void peak(uint32_t rgb, float y, float reach, float turn = 0) const {
        mat4 before = mesh.at;
        // Turns only the peak, in degrees around the vertical axis. The old transform is put back
        // at the end, or parts added later, such as the button of a cap, would be turned as well.
        // streetCap passes 150 to wear its peak towards the back.
        mesh.at = mesh.at * glm::rotate(mat4(1), glm::radians(turn), vec3(0, 1, 0));
        const int steps = fine ? 8 : 4;
        for (int i = 0; i < steps; i++) {
            auto edge = [&](int k, float out) {
                // The peak spans about 60 degrees to each side. `out` is 0 where it meets the hat.
                // Further out it sinks by 0.16 of that distance and widens by only a quarter of
                // it, so for a reach of 0.34 the front edge is about 0.054 lower.
                float a = (float(k) / float(steps) * 2 - 1) * 1.05f;
                return vec3(std::sin(a) * (0.50f + out * 0.25f), y - out * 0.16f, std::cos(a) * (0.50f + out) - 0.05f);
            };
            mesh.quad(edge(i, reach), edge(i + 1, reach), edge(i + 1, 0), edge(i, 0), own(rgb, Surface::thin));
        }
        mesh.at = before;
    }
    void cap(uint32_t rgb, uint32_t peakRgb, float turn = 0) const {
        round({{0.74f, 0.545f}, {0.90f, 0.545f}, {1.05f, 0.46f}, {1.15f, 0.27f}, {1.185f, 0.004f}}, rgb);
        // Sits slightly above the rim of the cap, which begins at 0.74, so that it grows out of
        // the cloth.
        peak(peakRgb, 0.78f, 0.34f, turn);
        if (fine) ball({0, 1.185f, -0.05f}, 0.03f, peakRgb);
    }
    /// A knitted cap that looks like an animal's head, worn down to the brow.
    void plushCap(uint32_t fur, uint32_t muzzle) const {
        round({{0.72f, 0.55f}, {0.75f, 0.60f}, {0.94f, 0.585f}, {1.10f, 0.45f}, {1.20f, 0.22f}, {1.22f, 0.004f}}, fur);
        // The coarser levels lose the muzzle and the eyes. The ears come from the table's entries
        // after this returns, so the animal can still be told from afar.
        if (!fine) return;
        mesh.ball({0, 0.86f, 0.52f}, {0.15f, 0.09f, 0.08f}, own(muzzle), 8);
        ball({0, 0.90f, 0.60f}, 0.035f, 0x3A3440);
        both([&](float side) { ball({side * 0.21f, 0.99f, 0.47f}, 0.042f, 0x2E2A34); });
    }
    void brimmed(uint32_t rgb, uint32_t band, float brim, float high, float droop = 0.04f) const {
        // The profile goes out to the edge of the brim and comes back above it, which gives an
        // upper and a lower side. A positive droop lowers the edge: for SunHat it is at 0.76 -
        // 0.10 = 0.66 with a radius of 0.98. CowboyHat passes -0.04 and turns its edge up to 0.80.
        round({{0.76f, 0.50f}, {0.76f - droop, 0.54f + brim}, {0.785f, 0.545f}}, rgb);
        round({{0.775f, 0.545f}, {0.87f, 0.535f}}, band);
        // Starts just below the upper end of the band, so no gap shows. The top is at 0.865 +
        // high. `high` must stay above 0.065, or the profile would no longer rise from its start.
        round({{0.865f, 0.530f}, {0.80f + high, 0.49f}, {0.85f + high, 0.40f}, {0.865f + high, 0.004f}}, rgb);
    }
};

// One entry of the table below.
struct Accessory {
    const char* name;
    // The joint of this bone is the origin for the shapes, except on the head, where the origin is
    // the chin.
    Bone bone;
    // A plain function pointer, so the lambdas in the table can't capture anything. What they need
    // has to come through Craft.
    void (*add)(const Craft& c);
    // Stays false unless an entry ends with onHair. It has no effect on the mesh and is only
    // reported by standsOnHair().
    bool standsOnHair = false;
};
// Lets the entries say what their last value means. Within Craft the same name is the function
// that finds a point above the hair.
constexpr bool onHair = true;
// clang-format off
const Accessory accessories[] = {
    // hats
    {"ArmyHat",        head, [](const Craft& c) { c.cap(0x6E7350, 0x585C40); }},
    {"CapHat",         head, [](const Craft& c) { c.cap(0xC8404A, 0xF4F0EA); }},
    {"streetCap",      head, [](const Craft& c) { c.cap(0x3A3F52, 0x3F7F8C, 150); }},
    {"CowboyHat",      head, [](const Craft& c) { c.brimmed(0x9A6A42, 0x5A3A2A, 0.36f, 0.36f, -0.04f); }},
    {"EarFlapsHat",    head, [](const Craft& c) { c.round({{0.68f, 0.50f}, {0.70f, 0.57f}, {0.92f, 0.56f}, {1.10f, 0.42f}, {1.18f, 0.004f}}, 0x8A5A3C); c.round({{0.69f, 0.52f}, {0.72f, 0.60f}, {0.84f, 0.60f}, {0.87f, 0.54f}}, 0xE8D8BE);
                                                  // The flaps hang from under the fur rim at 0.74 down
                                                  // beside the cheeks to 0.16, and get narrower on the
                                                  // way.
                                                  c.both([&](float s) { c.mesh.bar({s * 0.49f, 0.74f, 0.02f}, {s * 0.47f, 0.16f, 0.02f}, 0.15f, 0.09f, c.own(0x8A5A3C), 6, true); }); }},
    {"WinterHat",      head, [](const Craft& c) { c.round({{0.72f, 0.52f}, {0.74f, 0.56f}, {0.86f, 0.56f}, {0.88f, 0.54f}}, 0xF2EDE4); c.round({{0.86f, 0.545f}, {1.04f, 0.47f}, {1.17f, 0.27f}, {1.21f, 0.004f}}, 0x5D7FC4); c.ball({0, 1.28f, -0.05f}, 0.11f, 0xF2EDE4); }},
    {"PoliceCap",      head, [](const Craft& c) { c.round({{0.76f, 0.535f}, {0.90f, 0.535f}}, 0x2A2F45); c.round({{0.89f, 0.535f}, {1.03f, 0.66f}, {1.08f, 0.62f}, {1.11f, 0.004f}}, 0x35456E); c.peak(0x22242E, 0.79f, 0.24f); if (c.fine) c.ball({0, 0.93f, 0.50f}, 0.05f, 0xE0BE62); }},
    {"XmasHat",        head, [](const Craft& c) { c.round({{0.74f, 0.52f}, {0.76f, 0.58f}, {0.87f, 0.58f}, {0.89f, 0.53f}}, 0xF8F5F0); c.round({{0.87f, 0.54f}, {1.10f, 0.42f}, {1.32f, 0.20f}}, 0xC8404A); c.mesh.bar({0, 1.31f, -0.05f}, {-0.36f, 1.18f, -0.16f}, 0.20f, 0.05f, c.own(0xC8404A), 6); c.ball({-0.40f, 1.13f, -0.17f}, 0.10f, 0xF8F5F0); }},
    {"Hat",            head, [](const Craft& c) { c.brimmed(0x3A3640, 0x7A3A44, 0.18f, 0.30f); }},
    {"Hat2",           head, [](const Craft& c) { c.round({{0.80f, 0.50f}, {0.84f, 0.56f}, {0.98f, 0.68f}, {1.10f, 0.52f}, {1.16f, 0.004f}}, 0x9A3F4C, -0.10f); c.ball({0, 1.17f, -0.10f}, 0.03f, 0x7A2F3C); }},
    {"Hat3",           head, [](const Craft& c) { c.brimmed(0xD9C7A0, 0xC9B387, 0.14f, 0.28f, 0.14f); }},
    {"Tsuyu_hat",      head, [](const Craft& c) { c.round({{0.84f, 0.52f}, {0.88f, 0.60f}, {0.95f, 0.54f}}, 0xFFFFFF); c.round({{0.93f, 0.53f}, {1.14f, 0.50f}, {1.24f, 0.30f}, {1.26f, 0.004f}}, 0xF6F0EE); c.ribbon({0, 0.94f, 0.50f}, 0.7f, 0x5F9C8A); }},
    {"crown",          head, [](const Craft& c) { c.round({{1.02f, 0.30f}, {1.12f, 0.315f}}, 0xE5BE55); for (int i = 0; i < 7; i++) { float a = float(i) * 0.8976f; vec3 p(std::sin(a) * 0.31f, 1.11f, std::cos(a) * 0.31f - 0.05f); c.mesh.bar(p, p + vec3(0, 0.15f, 0), 0.07f, 0.004f, c.own(0xE5BE55), 4); if (c.fine) c.ball(p + vec3(0, 0.16f, 0), 0.025f, i % 2 ? 0xC8404A : 0x4F8FC8); } }},
    {"hairpin",        head, [](const Craft& c) { for (int i = 0; i < 5; i++) { float a = float(i) * 1.2566f; c.mesh.ball(vec3(-0.36f, 0.80f, 0.33f) + vec3(std::cos(a), std::sin(a), 0) * 0.055f, vec3(0.045f), c.own(0xF2A0B4), 5); } c.ball({-0.37f, 0.80f, 0.37f}, 0.03f, 0xF3D56A); }},
    {"SunHat",         head, [](const Craft& c) { c.brimmed(0xF1E0B4, 0xE58BA2, 0.44f, 0.30f, 0.10f); }},
    {"Rin_hat",        head, [](const Craft& c) { c.round({{0.76f, 0.53f}, {0.86f, 0.55f}, {0.98f, 0.70f}, {1.12f, 0.60f}, {1.20f, 0.004f}}, 0x6A5A8A); c.peak(0x4F4370, 0.80f, 0.22f); c.ball({0, 1.20f, -0.05f}, 0.035f, 0x4F4370); }},
    {"kankanhat",      head, [](const Craft& c) { c.brimmed(0xEBCB8B, 0x35456E, 0.24f, 0.24f, 0); }},
    {"Soldier_helmet", head, [](const Craft& c) { c.round({{0.66f, 0.56f}, {0.70f, 0.60f}, {0.90f, 0.585f}, {1.09f, 0.45f}, {1.20f, 0.24f}, {1.225f, 0.004f}}, 0x6B7268); c.both([&](float s) { c.mesh.bar({s * 0.50f, 0.70f, 0.04f}, {s * 0.30f, 0.06f, 0.12f}, 0.018f, 0.018f, c.own(0x3A3D38), 4); c.mesh.bar({s * 0.53f, 0.72f, 0}, {s * 0.57f, 0.72f, 0}, 0.11f, 0.09f, c.own(0x4A4F48), 7, true); }); }},
    {"nurseHat",       head, [](const Craft& c) { c.mesh.bar({0, 0.96f, 0.10f}, {0, 1.17f, 0.06f}, 0.27f, 0.34f, c.own(0xFDFBF8), 6, true); if (c.fine) { c.mesh.board({0, 1.07f, 0.385f}, {0, 0.1f, 1}, {0, 1, 0}, 0.15f, 0.045f, c.own(0x5F9C8A, Surface::thin)); c.mesh.board({0, 1.07f, 0.386f}, {0, 0.1f, 1}, {0, 1, 0}, 0.045f, 0.15f, c.own(0x5F9C8A, Surface::thin)); } }},
    {"MagicHat",       head, [](const Craft& c) { c.brimmed(0x2E2A38, 0xC8404A, 0.20f, 0.62f, 0); }},
    {"RastaHat",       head, [](const Craft& c) { c.round({{0.74f, 0.54f}, {0.84f, 0.57f}}, 0x3A3440); c.round({{0.83f, 0.57f}, {0.95f, 0.63f}}, 0xC8404A, -0.08f); c.round({{0.94f, 0.63f}, {1.08f, 0.58f}}, 0xF2B84B, -0.12f); c.round({{1.07f, 0.585f}, {1.20f, 0.36f}, {1.25f, 0.004f}}, 0x4F8F6A, -0.14f); }},
    {"witchCap",       head, [](const Craft& c) { c.brimmed(0x45386A, 0xF2B84B, 0.46f, 0.18f, 0.05f); c.round({{0.97f, 0.49f}, {1.30f, 0.24f}, {1.52f, 0.12f}}, 0x45386A); c.mesh.bar({0, 1.51f, -0.05f}, {0.10f, 1.78f, -0.26f}, 0.12f, 0.004f, c.own(0x45386A), 6); }},
    {"santaHood",      head, [](const Craft& c) { c.hood(0xC8404A, 0xF8F5F0); }},
    // things that are found and held like any other, and then put on
    {"Helmet",         head, [](const Craft& c) { c.round({{0.58f, 0.55f}, {0.66f, 0.59f}, {0.92f, 0.575f}, {1.09f, 0.44f}, {1.20f, 0.22f}, {1.22f, 0.004f}}, 0x2B3A67); c.peak(0x2B3A67, 0.80f, 0.20f); c.both([&](float s) { c.ball({s * 0.53f, 0.50f, 0}, 0.17f, 0x2B3A67); }); if (c.fine) c.ball({0, 0.98f, 0.50f}, 0.06f, 0xFAF6EE); }},
    {"Worker_Helm",    head, [](const Craft& c) { c.round({{0.74f, 0.54f}, {0.75f, 0.66f}, {0.79f, 0.57f}, {0.96f, 0.555f}, {1.12f, 0.42f}, {1.21f, 0.20f}, {1.225f, 0.004f}}, 0xFFC45A); c.peak(0xFFC45A, 0.76f, 0.20f); c.mesh.bar({0, 1.19f, -0.40f}, {0, 1.19f, 0.28f}, 0.06f, 0.06f, c.own(0xEE8B45), 6, true); if (c.fine) c.mesh.board({0, 0.94f, 0.53f}, {0, 0.2f, 1}, {0, 1, 0}, 0.20f, 0.10f, c.own(0x4F9C6A, Surface::thin)); }},
    {"Earphone",       head, [](const Craft& c) { c.both([&](float s) { c.ball({s * 0.50f, 0.46f, 0.02f}, 0.075f, 0xFAF6EE); c.mesh.bar({s * 0.50f, 0.44f, 0.04f}, {s * 0.46f, 0.22f, 0.10f}, 0.026f, 0.022f, c.own(0xFAF6EE), 5, true); }); }},
    {"Bear",           head, [](const Craft& c) { c.plushCap(0xA8744A, 0xF3E0C8); c.both([&](float s) { c.ball({s * 0.34f, 1.16f, 0}, 0.16f, 0xA8744A); c.ball({s * 0.34f, 1.16f, 0.08f}, 0.10f, 0xF3E0C8); }); }},
    {"Cat",            head, [](const Craft& c) { c.plushCap(0x8E94A2, 0xFAF6EE); c.pointedEars(0x8E94A2, 0xF2A0B5, 0.34f, 0.16f); }},
    {"Bunny",          head, [](const Craft& c) { c.plushCap(0xFBF6F0, 0xFFDCE4); c.both([&](float s) { c.bent({{s * 0.18f, 1.08f, -0.04f, 0.07f}, {s * 0.24f, 1.40f, -0.06f, 0.11f}, {s * 0.30f, 1.66f, 0, 0.03f}, {s * 0.30f, 1.67f, 0, 0.003f}}, 0xFBF6F0, 6); }); }},
    {"ShampooHat",     head, [](const Craft& c) { c.round({{0.80f, 0.50f}, {0.78f, 0.86f}, {0.815f, 0.50f}}, 0x8FD0E0); }},
    {"HandTowel",      head, [](const Craft& c) { c.mesh.box({0, 1.08f, -0.02f}, {0.44f, 0.07f, 0.30f}, c.own(0xF7F4EE)); c.mesh.box({0, 1.13f, -0.02f}, {0.42f, 0.05f, 0.28f}, c.own(0xBFD8E6)); }},
    // ears, horns, tails and wings
    {"Neko01",         head, [](const Craft& c) { c.pointedEars(0x35303D, 0xE58BA2, 0.30f, 0.15f); c.headband(0x35303D, 0.018f); }, onHair},
    {"Neko02",         head, [](const Craft& c) { c.pointedEars(0xF6F2EC, 0xF2B4C0, 0.30f, 0.15f); c.headband(0xF6F2EC, 0.018f); }, onHair},
    {"Neko03",         head, [](const Craft& c) { c.pointedEars(0x9A5434, 0xF1C8AA, 0.30f, 0.15f); c.headband(0x9A5434, 0.018f); }, onHair},
    {"FoxEar",         head, [](const Craft& c) { c.pointedEars(0xD9793F, 0xFBF3E6, 0.42f, 0.17f); }, onHair},
    {"usamimi",        head, [](const Craft& c) { c.both([&](float s) { vec3 a(s * 0.17f, 1.00f, -0.03f), b(s * 0.24f, 1.48f, -0.05f), e(s * 0.30f, 1.72f, 0.03f); c.bent({vec4(a, 0.065f), vec4(b, 0.105f), vec4(e, 0.02f), vec4(e + vec3(0, 0.01f, 0), 0.003f)}, 0xF8F4F0, 6); if (c.fine) c.mesh.bar(a + vec3(0, 0.08f, 0.055f), b + vec3(0, 0.05f, 0.065f), 0.03f, 0.06f, c.own(0xF2B4C0), 5, true); }); c.headband(0xF8F4F0, 0.02f); }, onHair},
    {"usaRibbon",      head, [](const Craft& c) { c.headband(0xC8404A, 0.026f); c.both([&](float s) { c.bent({{s * 0.03f, 1.12f, 0.06f, 0.03f}, {s * 0.20f, 1.45f, 0.04f, 0.10f}, {s * 0.26f, 1.60f, 0.08f, 0.004f}}, 0xC8404A, 5); }); }, onHair},
    {"horn",           head, [](const Craft& c) { c.horn(-1, 0xEFE6D2, 0.26f, 0.02f); }, onHair},
    {"horn1",          head, [](const Craft& c) { c.horn(1, 0xEFE6D2, 0.26f, 0.02f); }, onHair},
    {"Hara_horn",      head, [](const Craft& c) {
         // Both horns in one accessory, whereas "horn" is only the left one and "horn1" only the
         // right. With out = 0 they stand closer together.
         c.both([&](float side) { c.horn(side, 0xB23A48, 0.20f, 0.00f); });
     }, onHair},
    {"CatTail",        hips, [](const Craft& c) { std::vector<vec4> rings; for (int i = 0; i <= 7; i++) { float t = float(i) / 7; rings.emplace_back(0.05f * std::sin(t * 5), -0.01f - 0.16f * std::sin(t * 2.6f) + 0.20f * t * t, -0.10f - 0.30f * t, i == 7 ? 0.003f : 0.020f); } c.bent(rings, 0x35303D, 5); }},
    {"wing",           chest, [](const Craft& c) { c.wings(0xFBFAF7, 0.95f, c.fine ? 6 : 3, 0.52f); }},
    {"Hara_wing",      chest, [](const Craft& c) { c.wings(0x4A3A52, 0.62f, c.fine ? 4 : 3, 0.40f); }},
    // ribbons and bands
    {"headdress",      head, [](const Craft& c) { c.frill(0xFFFFFF, 0x35303D, 1); }, onHair},
    {"headdress2",     head, [](const Craft& c) { c.frill(0xFFFFFF, 0xE58BA2, 1); }, onHair},
    {"headdress3",     head, [](const Craft& c) { c.frill(0x3A3440, 0xC8404A, 1); c.ribbon({-0.34f, 0.98f, 0.10f}, 0.8f, 0xC8404A); }, onHair},
    {"FlowerCrown",    head, [](const Craft& c) { c.flowers(); }, onHair},
    {"Hairband",       head, [](const Craft& c) { c.headband(0xC8404A); }, onHair},
    {"HairBand2",      head, [](const Craft& c) { c.headband(0x35303D); c.ribbon({-0.38f, 0.92f, 0.12f}, 0.6f, 0x35303D); }, onHair},
    {"bigRibbon",      head, [](const Craft& c) { c.ribbon({0, 0.98f, -0.44f}, 2.1f, 0xC8404A); }},
    {"ribbon",         head, [](const Craft& c) { c.ribbon({0, 0.86f, -0.54f}, 1.25f, 0xC8404A); }},
    {"ribbon 1",       head, [](const Craft& c) { c.ribbon({0, 0.86f, -0.54f}, 1.25f, 0x5D7FC4); }},
    {"ribbon 2",       head, [](const Craft& c) { c.ribbon({0, 0.86f, -0.54f}, 1.25f, 0xE58BA2); }},
    {"ribbon 3",       head, [](const Craft& c) { c.ribbon({0, 0.86f, -0.54f}, 1.25f, 0xF2B84B); }},
    {"ribbon 4",       head, [](const Craft& c) { c.ribbon({0, 0.86f, -0.54f}, 1.25f, 0x4F8F6A); }},
    {"ribbon 5",       head, [](const Craft& c) { c.ribbon({0, 0.86f, -0.54f}, 1.25f, 0x8566A8); }},
    {"ribbon 6",       head, [](const Craft& c) { c.ribbon({0, 0.86f, -0.54f}, 1.25f, 0x35303D); }},
    {"ribbon 7",       head, [](const Craft& c) { c.ribbon({0, 0.86f, -0.54f}, 1.25f, 0xF8F5F0); }},
    {"dangoCap",       head, [](const Craft& c) { c.both([&](float s) { c.ball({s * 0.34f, 0.93f, -0.16f}, 0.20f, 0xF8F5F0); c.ribbon({s * 0.38f, 0.80f, -0.06f}, 0.5f, 0xC8404A); }); }, onHair},
    {"dangoCap1",      head, [](const Craft& c) { c.both([&](float s) { c.ball({s * 0.34f, 0.93f, -0.16f}, 0.20f, 0xC8404A); c.ribbon({s * 0.38f, 0.80f, -0.06f}, 0.5f, 0xF2B84B); }); }, onHair},
    {"chouchou",       rightHand, [](const Craft& c) { c.wristband(0xE58BA2); }},
    {"chouchou2",      rightHand, [](const Craft& c) { c.wristband(0x8FB8E0); }},
    {"chouchou3",      rightHand, [](const Craft& c) { c.wristband(0xF6F2EC); }},
    // on the face and over the ears
    {"gantai",         head, [](const Craft& c) { c.patch(0xF8F6F2); }},
    {"gantai2",        head, [](const Craft& c) { c.patch(0x2E2A34); }},
    {"healthMask",     head, [](const Craft& c) { c.mask(0xF8F8F6); }},
    {"healthMask2",    head, [](const Craft& c) { c.mask(0xF4B8C4); }},
    {"healthMask3",    head, [](const Craft& c) { c.mask(0x35343E); }},
    {"musk",           head, [](const Craft& c) { c.mask(0x4A5A7A); }},
    {"Anbumask",       head, [](const Craft& c) { c.mesh.ball({0, 0.40f, 0.20f}, {0.40f, 0.42f, 0.27f}, c.own(0xFBF8F2), c.fine ? 12 : 6); c.pointedEars(0xFBF8F2, 0xC8404A, 0.20f, 0.09f, {0.23f, 0.74f, 0.41f}); if (c.fine) c.both([&](float s) { c.mesh.ball({s * 0.17f, 0.42f, 0.435f}, {0.075f, 0.022f, 0.03f}, c.own(0x2E2A34), 6); c.mesh.ball({s * 0.21f, 0.27f, 0.40f}, {0.085f, 0.012f, 0.03f}, c.own(0xC8404A), 5); }); }},
    {"Anbumask2",      head, [](const Craft& c) { c.mesh.ball({0, 0.40f, 0.20f}, {0.40f, 0.42f, 0.27f}, c.own(0x35343E), c.fine ? 12 : 6); c.pointedEars(0x35343E, 0xC8404A, 0.20f, 0.09f, {0.23f, 0.74f, 0.41f}); if (c.fine) c.both([&](float s) { c.mesh.ball({s * 0.17f, 0.42f, 0.435f}, {0.075f, 0.022f, 0.03f}, c.own(0xE8E0D2), 6); c.mesh.ball({s * 0.21f, 0.27f, 0.40f}, {0.085f, 0.012f, 0.03f}, c.own(0xC8404A), 5); }); }},
    {"JasonMask",      head, [](const Craft& c) { c.mesh.ball({0, 0.44f, 0.17f}, {0.42f, 0.50f, 0.31f}, c.own(0xE9E4D2), c.fine ? 12 : 7); if (c.fine) { c.both([&](float s) { c.mesh.ball({s * 0.165f, 0.46f, 0.445f}, {0.080f, 0.058f, 0.03f}, c.own(0x1E1C22), 7); c.ball({s * 0.10f, 0.24f, 0.445f}, 0.016f, 0x1E1C22); c.ball({s * 0.20f, 0.30f, 0.420f}, 0.016f, 0x1E1C22); }); c.ball({0, 0.20f, 0.440f}, 0.016f, 0x1E1C22); c.mesh.ball({0, 0.74f, 0.415f}, {0.045f, 0.075f, 0.03f}, c.own(0xB23A3A), 6); } }},
    {"Headphone",      head, [](const Craft& c) { c.headphone(0x35303D, 0x6E7486); }},
    {"Headphone2",     head, [](const Craft& c) { c.headphone(0xF4F0EA, 0xC9C4BC); }},
    {"Headphone3",     head, [](const Craft& c) { c.headphone(0xC8404A, 0x35303D); }},
    {"Headphone4",     head, [](const Craft& c) { c.headphone(0x5D7FC4, 0xF4F0EA); }},
    {"Headphone5",     head, [](const Craft& c) { c.headphone(0xE58BA2, 0xFBF3E6); c.pointedEars(0xE58BA2, 0xFBF3E6, 0.22f, 0.12f); }},
    {"Headphone6",     head, [](const Craft& c) { c.headphone(0xF2B84B, 0x35303D); }},
    {"megane",         head, [](const Craft& c) { c.glasses(0x3A3440, 0.150f, 0.122f, 0.016f, 0); }},
    {"megane2",        head, [](const Craft& c) { c.glasses(0x3A3440, 0.150f, 0.098f, 0.020f, 1); }},
    {"megane3",        head, [](const Craft& c) { c.glasses(0xB23A48, 0.152f, 0.104f, 0.018f, 0.6f); }},
    {"megane4",        head, [](const Craft& c) { c.glasses(0xC9A24F, 0.156f, 0.140f, 0.011f, 0); }},
    {"megane5",        head, [](const Craft& c) { c.glasses(0x2E2A34, 0.160f, 0.108f, 0.016f, 0.5f, 0x3C3A4A); }},
    {"megane6",        head, [](const Craft& c) { c.glasses(0x4F6FA8, 0.148f, 0.112f, 0.018f, 0.4f); }},
    {"ArmBand", leftArm, [](const Craft& c) { c.armBand(); }},
    // around the neck
    {"Choker",         neck, [](const Craft& c) { c.neckRing(0.018f, 0.036f, 0.046f, 0x2E2A34, 0x2E2A34); c.ball({0, 0.022f, 0.050f}, 0.007f, 0xE0BE62); }},
    {"Muffler",        neck, [](const Craft& c) { c.neckRing(-0.012f, 0.055f, 0.090f, 0xC8404A, 0xF4EDE2); c.mesh.bar({-0.045f, 0.015f, 0.075f}, {-0.055f, -0.25f, 0.125f}, 0.030f, 0.034f, c.own(0xC8404A), 5, true); }},
    {"scarf",          neck, [](const Craft& c) { c.neckRing(-0.010f, 0.048f, 0.088f, 0x6E8A5A, 0xE8D8BE); c.mesh.bar({0.04f, 0.012f, -0.075f}, {0.06f, -0.30f, -0.150f}, 0.032f, 0.036f, c.own(0x6E8A5A), 5, true); }},
};
// clang-format on

constexpr std::pair<const char*, const char*> otherSpellings[] = {{"UsaRibbon", "usaRibbon"}, {"hairband", "Hairband"}};

// Compares exactly, including upper and lower case. The result points into the constant table, so
// it stays valid and belongs to nobody. It is null for an unknown name.
const Accessory* accessoryNamed(std::string_view name) {
    // Swaps another spelling for the one in the table before the search. The right-hand name of a
    // pair must therefore be an entry, or the other spelling finds nothing.
    for (auto [other, usual] : otherSpellings)
        if (name == other) name = usual;
    // The first match wins, so a second entry with the same name would never be reached.
    for (const Accessory& a : accessories)
        if (a.name == name) return &a;
    return nullptr;
}
}  // namespace

// Returns null for a name that isn't in the table, so callers can pass any name but must check the
// result.
MeshRef makeAccessory(std::string_view name) {
    const Accessory* accessory = accessoryNamed(name);
    if (!accessory) return nullptr;
    // Uses the default measures and not those of a wearer. One mesh per name is thus enough, but
    // it isn't fitted to anybody here.
    return inThreeLevels(Measures(), [&](Making& o) {
        o.wearSlot = 0;
        o.mesh.grip = grip(accessory->bone);
        // Uses the bone's number as an index, so the joints must come in the order of the enum.
        vec3 joint = o.m.joints()[size_t(accessory->bone)];
        // On the head, points are first scaled by the head's height and then moved up to the chin,
        // so that 1 means one head height above it. Other bones only move the origin to the joint,
        // and lengths remain metres.
        o.mesh.at = accessory->bone == head ? glm::scale(glm::translate(mat4(1), vec3(0, o.m.chin, 0)), vec3(o.m.head))
                                            : glm::translate(mat4(1), joint);
        // Round parts get 16, 10 or 7 corners from the finest level to the coarsest, and only
        // level 0 counts as fine.
        accessory->add({o, o.mesh, o.detail == 0 ? 16 : o.detail == 1 ? 10 : 7, o.detail == 0});
    });
}

// True for the other spellings, too, since it asks the same search as makeAccessory.
bool isAccessory(std::string_view name) { return accessoryNamed(name); }

bool standsOnHair(std::string_view name) {
    const Accessory* accessory = accessoryNamed(name);
    // An unknown name gives false, the same answer as for an accessory that isn't marked, so this
    // can't be used to test whether a name exists.
    return accessory && accessory->standsOnHair;
}

std::vector<std::string> accessoryNames() {
    std::vector<std::string> names;
    for (const Accessory& a : accessories) names.push_back(a.name);
    // The other spellings follow the table's own names, so two names in the list can stand for the
    // same accessory. Each of them is accepted by makeAccessory.
    for (auto [other, usual] : otherSpellings) names.push_back(other);
    return names;
}
