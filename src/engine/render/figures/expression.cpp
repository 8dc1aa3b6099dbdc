#include "engine/render/figures/expression.h"

#include "engine/scene/scene.h"

void addBlendShapes(Face& face, const std::array<float, 16>& ofFace, const std::array<float, 16>& ofEyes,
                    const std::array<float, 16>& ofBrow) {
    auto share = [](float weight) { return std::clamp(weight / 100, 0.f, 1.f); };
    float smile = share(ofFace[0]), sad = share(ofEyes[2]), angry = share(ofEyes[4]), closed = share(ofEyes[6]);
    float frown = std::max(share(ofFace[4]), std::max(sad, angry));
    face.mouthCurve = glm::mix(glm::mix(face.mouthCurve, 1.f, smile), -0.9f, frown);
    face.mouthOpen = glm::mix(face.mouthOpen, 0.042f, smile);
    face.mouthWidth = glm::mix(face.mouthWidth, 0.070f, smile);
    face.squint += 0.22f * smile + 0.12f * angry;
    face.blush = glm::mix(face.blush, 0.55f, smile);
    face.browRaise += 0.014f * share(ofBrow[0]) - 0.026f * share(ofBrow[4]);
    face.browTilt += 0.42f * share(ofBrow[4]) - 0.36f * share(ofBrow[2]);
    face.lidTilt += 0.034f * angry - 0.030f * sad;
    face.open *= (1 - 0.18f * sad) * (1 - 0.14f * angry) * (1 - closed);
}

Face Expression::now(const Figure* figure, int person) {
    if (!figure) return {};
    Face face = figure->face;
    if (!looked_) {
        looked_ = true;
        auto part = [&](const char* name) {
            ObjectRef found = figure->object().findNamed(name);
            return found ? found->get<Renderer>() : Ref<Renderer>();
        };
        face_ = part("Face_A");
        eyes_ = part("FaceB");
        brow_ = part("Brow");
    }
    static constexpr std::array<float, 16> calm{};
    if (face_ || eyes_ || brow_)
        addBlendShapes(face, face_ ? face_->blendShapes : calm, eyes_ ? eyes_->blendShapes : calm,
                       brow_ ? brow_->blendShapes : calm);

    // People blink every few seconds, each in their own time, now and then twice.
    auto time = float(timeNow()) + float(person) * 1.37f;
    float every = 3.1f + float(person % 7) * 0.37f, since = std::fmod(time, every);
    if (person % 3 == 0 && since > 0.26f && since < 0.52f) since -= 0.26f;
    if (since < 0.16f && face.open > 0.3f) face.open *= std::abs(since / 0.08f - 1);
    if (face.talking > 0) {  // lips move in syllables
        float syllable = std::abs(std::sin(time * 13)) * (0.55f + 0.45f * std::sin(time * 4.3f));
        face.mouthOpen = std::max(face.mouthOpen, 0.006f + 0.050f * face.talking * syllable);
        face.mouthWidth *= 1 - 0.25f * face.talking * std::abs(std::sin(time * 7));
    }
    return face;
}
