/*
 * Turns a mood into the numbers of a face and mixes two faces field by field, so that one
 * expression can pass gradually into another. Neither function keeps state; both return a new
 * Face. A mood names just the fields it sets, so changing a default in Face also changes the moods
 * that leave that field out.
 */
#include "costume/moods.h"

Face faceFor(Mood mood) {
    switch (mood) {
        case Mood::calm:
            return {};
        case Mood::happy:
            // Designated initializers must follow the order in which Face declares its fields.
            return {.open = 0.97f,
                    .squint = 0.22f,
                    .browRaise = 0.012f,
                    .mouthCurve = 1,
                    .mouthOpen = 0.042f,
                    .mouthWidth = 0.070f,
                    .blush = 0.55f};
        case Mood::delighted:
            return {.open = 0,
                    .closedArc = 1,
                    .browRaise = 0.030f,
                    .mouthCurve = 1,
                    .mouthOpen = 0.085f,
                    .mouthWidth = 0.088f,
                    .blush = 0.9f};
        // The tilts have the opposite sign to those of the angry face: browTilt is -0.36 here and
        // 0.42 there.
        case Mood::sad:
            return {.open = 0.80f,
                    .lidTilt = -0.030f,
                    .browRaise = 0.010f,
                    .browTilt = -0.36f,
                    .mouthCurve = -0.8f,
                    .mouthWidth = 0.045f,
                    .blush = 0.15f};
        case Mood::angry:
            return {.open = 0.84f,
                    .squint = 0.12f,
                    .iris = 0.92f,
                    .lidTilt = 0.034f,
                    .browRaise = -0.026f,
                    .browTilt = 0.42f,
                    .mouthCurve = -1,
                    .mouthWidth = 0.058f,
                    .blush = 0.2f};
        case Mood::surprised:
            return {.open = 1.14f,
                    .iris = 0.74f,
                    .browRaise = 0.050f,
                    .mouthCurve = 0,
                    .mouthOpen = 0.060f,
                    .mouthWidth = 0.032f,
                    .blush = 0.25f};
        case Mood::frightened:
            return {.open = 1.10f,
                    .iris = 0.66f,
                    .browRaise = 0.036f,
                    .browTilt = -0.30f,
                    .mouthCurve = -0.7f,
                    .mouthOpen = 0.045f,
                    .mouthWidth = 0.060f,
                    .blush = 0};
        case Mood::asleep:
            return {.open = 0, .mouthCurve = 0.2f, .mouthWidth = 0.040f};
    }
    // Reached only by a value that is no enumerator, such as a cast number; it then gets the calm
    // face.
    return {};
}

Face blend(const Face& a, const Face& b, float t) {
    // With floats this picks another overload, so it doesn't call itself.
    auto mix = [t](float x, float y) { return blend(x, y, t); };
    // A field left out here would fall back to its default during a blend. glm::mix extrapolates,
    // so t is clamped for the gaze: 1.2 gives exactly b.gaze.
    return {.open = mix(a.open, b.open),
            .closedArc = mix(a.closedArc, b.closedArc),
            .squint = mix(a.squint, b.squint),
            .iris = mix(a.iris, b.iris),
            .lidTilt = mix(a.lidTilt, b.lidTilt),
            .browRaise = mix(a.browRaise, b.browRaise),
            .browTilt = mix(a.browTilt, b.browTilt),
            .mouthCurve = mix(a.mouthCurve, b.mouthCurve),
            .mouthOpen = mix(a.mouthOpen, b.mouthOpen),
            .mouthWidth = mix(a.mouthWidth, b.mouthWidth),
            .blush = mix(a.blush, b.blush),
            .gaze = glm::mix(a.gaze, b.gaze, std::clamp(t, 0.f, 1.f)),
            .talking = mix(a.talking, b.talking)};
}
