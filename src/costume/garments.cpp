/*
 * Turns lists of garment names into meshes. A name in the table `garments` leads to a function
 * that composes one garment from shared building blocks such as `addTop`, `addSkirt` and
 * `addBelt`. `makeBody` and `makeClothes` give a builder to `inThreeLevels`, which runs it once
 * per level of detail, and the builder passes its words on to `wear`. Everything goes through one
 * `Making`: its slots and the flag `bare` have to be set before the garments are added, because
 * the functions in the table get nothing else.
 */
#include "costume/garments.h"

#include "costume/clothes.h"
#include "engine/base/log.h"

namespace {
using namespace colour;
using Cut = SleeveCut;

/// Variants of the painted patterns. The shader has the same numbers.
enum Front : uint8_t { buttons, tie, insert, doubleRow, highCollar, plain };
// The three enums all start at 0, so a number means something only together with its surface:
// `tie`, `pleated` and `flowers` are all 1. New patterns go at the end, or the later ones would no
// longer match the shader.
enum Hem : uint8_t { check, pleated, hemLines, smooth, frills, seamless };
// Skirts of robes add 10 to these, so that `10 + crossed` is 10 and can't be taken for `check`,
// which is 0.
enum Robe : uint8_t { crossed, flowers, whiteBelt };

// Sleeves get 0.6 of the looseness of the trunk: 0.012 for a blazer becomes 0.0072. `Cut::none` is
// passed on as well, so that a garment can add sleeves of another colour afterwards.
void top(Making& o, Surface surface, float style, float hem, float loose, Cut::Length sleeves, float sleeveStyle = 0) {
    addTop(o, {o.cloth(colour::top, surface), hem, loose, style});
    addSleeves(o, {o.cloth(colour::top, sleeves == Cut::half ? Surface::plain : Surface::sleeve), sleeves, loose * 0.6f,
                   sleeveStyle});
}
// The collar gets the same looseness as the blouse, so that it follows the cloth. The place of the
// bow depends on the body: for a height of 1.6 it's 0.112 * 1.6 - 0.010 = 0.169.
void sailorBlouse(Making& o, Cut::Length sleeves) {
    top(o, Surface::shirt, insert, 0.055f, 0.009f, sleeves, 1);
    addSailorCollar(o, 0.009f);
    addBow(o, topAccent, 1.15f, 0.112f * o.m.shape.height - 0.010f, 0.014f);
}
void shoes(Making& o) {
    for (float side : {-1.f, 1.f}) addShoe(o, side, o.cloth(colour::shoes, Surface::shoe));
}
// `makeClothes` clears `o.bare`, so a skirt that is a mesh of its own brings no shorts with it.
void shorts(Making& o) {
    if (o.bare) addShortsBelowSkirt(o);
}
/// What a body wears below clothes that are meshes of their own.
void sportsSuit(Making& o) {
    // The looseness of -0.004 is less than that of the tops in the table, the tightest of which
    // has 0.002, so this layer stays beneath them.
    addTop(o, {o.cloth(under), 0.02f, -0.004f, plain});
    addSleeves(o, {o.cloth(under), Cut::none, 0});
    addShorts(o, o.cloth(under), 0.50f, 0.002f);
    addLegs(o, 0, true);
}
// The skirt takes the colour of the top, to match what `top` has made. `long jacket` and `coat`
// call `addSkirt` themselves instead, and so bring no shorts.
void dressSkirt(Making& o, float length, float flare, Surface surface, float style, float pleats = 0.022f) {
    addSkirt(
        o,
        {.paint = o.cloth(colour::top, surface), .length = length, .flare = flare, .pleats = pleats, .style = style});
    shorts(o);
}

// `add` is a plain function pointer, so the lambdas in the table can't capture anything and have
// to take measures, colours and detail from `o`.
struct Garment {
    const char* name;
    void (*add)(Making& o);
};
// clang-format off
const Garment garments[] = {
    // for the upper body
    {"sailor blouse",        [](Making& o) { sailorBlouse(o, Cut::half); }},
    {"long sailor blouse",   [](Making& o) { sailorBlouse(o, Cut::full); }},
    {"shirt",                [](Making& o) { top(o, Surface::shirt, buttons, 0.09f, 0.006f, Cut::half); addCollar(o, o.cloth(colour::top)); }},
    {"shirt with tie",       [](Making& o) { top(o, Surface::shirt, tie, 0.09f, 0.006f, Cut::half); addCollar(o, o.cloth(colour::top)); }},
    {"long shirt",           [](Making& o) { top(o, Surface::shirt, buttons, 0.09f, 0.006f, Cut::full); addCollar(o, o.cloth(colour::top)); }},
    {"blazer",               [](Making& o) { top(o, Surface::blazer, buttons, 0.012f, 0.012f, Cut::full); addCollar(o, o.cloth(topSecond)); }},
    {"blazer with tie",      [](Making& o) { top(o, Surface::blazer, tie, 0.012f, 0.012f, Cut::full); addCollar(o, o.cloth(topSecond)); }},
    {"double blazer",        [](Making& o) { top(o, Surface::blazer, doubleRow, 0.004f, 0.013f, Cut::full); addCollar(o, o.cloth(topSecond)); }},
    {"high-collared jacket", [](Making& o) { top(o, Surface::blazer, highCollar, 0.000f, 0.012f, Cut::full); addCollar(o, o.cloth(colour::top), 1.35f); }},
    {"long jacket",          [](Making& o) { top(o, Surface::blazer, highCollar, 0.000f, 0.013f, Cut::full); addCollar(o, o.cloth(colour::top), 1.5f);
                                             addSkirt(o, {.paint = o.cloth(colour::top, Surface::skirt), .length = 0.9f, .flare = 0.030f, .pleats = 0, .style = seamless}); }},
    {"cardigan",             [](Making& o) { top(o, Surface::cardigan, buttons, 0.012f, 0.011f, Cut::full); addCollar(o, o.cloth(topSecond)); }},
    {"knit vest",            [](Making& o) { top(o, Surface::knit, tie, 0.030f, 0.010f, Cut::none);
                                             // The vest asked `top` for `Cut::none`, so the
                                             // sleeves of the shirt below it are added here, in
                                             // the second colour.
                                             addSleeves(o, {o.cloth(topSecond), Cut::half, 0.004f}); addCollar(o, o.cloth(topSecond)); }},
    {"track jacket",         [](Making& o) { top(o, Surface::track, buttons, 0.012f, 0.014f, Cut::full); addCollar(o, o.cloth(topSecond), 1.2f); }},
    {"gym shirt",            [](Making& o) { top(o, Surface::track, plain, 0.030f, 0.010f, Cut::half); }},
    {"swim shirt",           [](Making& o) { top(o, Surface::track, insert, 0.070f, 0.002f, Cut::half); addCollar(o, o.cloth(topSecond), 1.1f); }},
    {"hooded top",           [](Making& o) { top(o, Surface::cardigan, plain, 0.008f, 0.016f, Cut::full); addCollar(o, o.cloth(colour::top), 1.7f); }},
    {"pyjama top",           [](Making& o) { top(o, Surface::shirt, buttons, 0.000f, 0.014f, Cut::full); addCollar(o, o.cloth(topSecond)); }},
    {"karate jacket",        [](Making& o) { top(o, Surface::robe, whiteBelt, -0.040f, 0.016f, Cut::full); addBelt(o, topAccent, -0.020f, 0.018f, 0.022f, false); }},
    {"robe top",             [](Making& o) { top(o, Surface::robe, crossed, 0.015f, 0.010f, Cut::wide); }},
    // whole dresses
    {"dress",                [](Making& o) { top(o, Surface::shirt, buttons, 0.09f, 0.007f, Cut::half); addCollar(o, o.cloth(topSecond));
                                             dressSkirt(o, 1, 0.040f, Surface::skirt, smooth, 0.010f); addBelt(o, topAccent, -0.004f, 0.020f, 0.012f, false); }},
    {"sun dress",            [](Making& o) { top(o, Surface::shirt, plain, 0.09f, 0.006f, Cut::puffed);
                                             dressSkirt(o, 1.06f, 0.075f, Surface::skirt, hemLines, 0.012f); addBelt(o, topAccent, -0.006f, 0.022f, 0.012f, true); }},
    {"maid dress",           [](Making& o) { top(o, Surface::shirt, plain, 0.09f, 0.007f, Cut::puffed); addCollar(o, o.cloth(topSecond));
                                             dressSkirt(o, 1, 0.090f, Surface::skirt, frills); addApron(o, 0.092f, 0.016f, true); addBow(o, topAccent, 0.9f, 0.022f, 0.008f); }},
    {"frilled dress",        [](Making& o) { top(o, Surface::blazer, plain, 0.09f, 0.007f, Cut::puffed); addCollar(o, o.cloth(topSecond), 1.2f);
                                             dressSkirt(o, 1, 0.115f, Surface::skirt, frills, 0.035f); addBow(o, topAccent, 1.5f, 0.030f, 0.010f); addBelt(o, topAccent, -0.004f, 0.024f, 0.012f, true); }},
    {"festival robe",        [](Making& o) { top(o, Surface::robe, flowers, 0.015f, 0.008f, Cut::wide);
                                             // The same pattern is style 1 on the top and style 11
                                             // on the skirt. The final 0 replaces the default
                                             // pleats of 0.022.
                                             dressSkirt(o, 1.72f, -0.004f, Surface::robe, 10 + flowers, 0); addBelt(o, extra, -0.030f, 0.085f, 0.018f, true); }},
    {"sports suit", sportsSuit},
    {"bath robe",            [](Making& o) { top(o, Surface::robe, crossed, 0.015f, 0.016f, Cut::full);
                                             dressSkirt(o, 1.28f, 0.012f, Surface::robe, 10 + crossed, 0); addBelt(o, topAccent, -0.016f, 0.020f, 0.024f, false); }},
    {"coat",                 [](Making& o) { top(o, Surface::blazer, tie, 0.012f, 0.018f, Cut::full); addCollar(o, o.cloth(topSecond));
                                             addSkirt(o, {.paint = o.cloth(colour::top, Surface::robe), .length = 0.92f, .flare = 0.090f, .pleats = 0, .style = 12}); }},
    // for the lower body
    {"skirt",                [](Making& o) { addSkirt(o, {.paint = o.cloth(bottom, Surface::skirt)}); shorts(o); }},
    {"plain skirt",          [](Making& o) { addSkirt(o, {.paint = o.cloth(bottom, Surface::skirt), .style = pleated}); shorts(o); }},
    {"long skirt",           [](Making& o) { addSkirt(o, {.paint = o.cloth(bottom, Surface::skirt), .length = 1.45f, .flare = 0.046f, .style = pleated}); shorts(o); }},
    {"very long skirt",      [](Making& o) { addSkirt(o, {.paint = o.cloth(bottom, Surface::skirt), .length = 1.78f, .flare = 0.050f, .style = pleated}); shorts(o); }},
    {"narrow skirt",         [](Making& o) { addSkirt(o, {.paint = o.cloth(bottom, Surface::skirt), .flare = 0.002f, .pleats = 0, .style = seamless}); shorts(o); }},
    {"wide trousers",        [](Making& o) { addSkirt(o, {.paint = o.cloth(bottom, Surface::skirt), .length = 1.80f, .flare = 0.050f, .pleats = 0.02f, .style = pleated}); shorts(o); }},
    {"trousers",             [](Making& o) { addTrousers(o, o.cloth(bottom)); }},
    {"track trousers",       [](Making& o) { addTrousers(o, o.cloth(bottom, Surface::trackLeg)); }},
    {"loose trousers",       [](Making& o) { addTrousers(o, o.cloth(bottom), 0, 0.009f); }},
    {"short trousers",       [](Making& o) { addShorts(o, o.cloth(bottom, Surface::trackLeg), 0.78f, 0.012f); }},
    {"swim shorts",          [](Making& o) { addShorts(o, o.cloth(bottom, Surface::trackLeg), 0.62f, 0.006f); }},
    // legs and feet
    {"knee socks",           [](Making& o) { addLegs(o, 0.80f); }},
    {"ankle socks",          [](Making& o) { addLegs(o, 0.22f); }},
    {"long socks",           [](Making& o) { addLegs(o, 1.30f); }},
    {"tights",               [](Making& o) { addLegs(o, 1.60f); }},
    {"bare feet",            [](Making& o) { addLegs(o, 0, true); }},
    {"shoes",                shoes},
    {"sandals",              [](Making& o) { for (float side : {-1.f, 1.f}) addSandal(o, side, o.cloth(colour::shoes), o.cloth(extra)); }},
    {"boots",                [](Making& o) { for (float side : {-1.f, 1.f}) addShoe(o, side, o.cloth(colour::shoes, Surface::shoe), 0.62f); }},
    // worn over the rest
    {"bow",                  [](Making& o) { addBow(o, topAccent, 1, 0.012f, 0.010f); }},
    {"apron",                [](Making& o) { addApron(o, 0.056f, 0.029f, false); }},
    {"armour",               [](Making& o) { addArmour(o); addBelt(o, extraAccent, -0.030f, 0.008f, 0.020f, false); }},
};
// clang-format on

const Garment* find(std::string_view word) {
    // Compares the text itself and needs an exact match, including case. The first hit wins, so a
    // second entry with the same name would never be worn.
    for (const Garment& g : garments)
        if (g.name == word) return &g;
    return nullptr;
}

// Adds the garments in the order of the words. An unknown word is skipped and the others are still
// worn. The builder runs at detail 2, 1 and 0, and only the last run logs the fault, so it's
// reported once per list and not three times.
void wear(Making& o, const std::vector<std::string>& words) {
    for (const std::string& word : words) {
        if (const Garment* garment = find(word))
            garment->add(o);
        else if (!o.detail)
            logFault("nobody knows how to sew a " + word);
    }
}
}  // namespace

// Capturing by reference works because `inThreeLevels` calls the builder before it returns. Each
// level starts with a fresh `Making`, so all settings have to be made inside the builder.
MeshRef makeBody(const BodyShape& shape, const BodyMesh& body) {
    return inThreeLevels(Measures(shape), [&](Making& o) {
        o.faceSlot = body.faceSlot;
        o.wearSlot = body.wearSlot;
        if (body.head) {
            addHead(o);
            addEars(o);
        }
        // Without the rest there are no clothes either. A body without a head still gets its neck,
        // hands and garments.
        if (!body.rest) return;
        addNeck(o);
        for (float side : {-1.f, 1.f}) addHand(o, side);
        wear(o, body.garments);
        // Has to stand between the two calls of `wear`: what was added before keeps
        // `body.wearSlot`, what follows gets slot 3.
        o.wearSlot = 3;
        wear(o, body.dress);
    });
}

MeshRef makeClothes(const BodyShape& shape, const std::vector<std::string>& words) {
    return inThreeLevels(Measures(shape), [&](Making& o) {
        o.wearSlot = 0;
        // Has to be set before `wear`, since `shorts` reads it while the skirts are being built.
        o.bare = false;
        wear(o, words);
    });
}
