#include "character/food_in_hand.h"

#include "character/character.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"

namespace {
/// The food itself, or the dish that was lifted into the hand from a tray.
ObjectRef foodInHand(const Character& who) {
    if (who.playerRightHand && (who.holdItem || who.tempItem))
        for (Object& thing : who.playerRightHand->children())
            if (thing.isOn() && Character::isFoods(thing)) return thing;
    return nullptr;
}

/// How a kind of food is held and eaten, told by its shape.
struct Serving {
    vec3 middle{0};
    vec3 bitten{0};  ///< the point that comes to the lips, seen from the middle
    float high = 0;
    float thick = 0;      ///< between the palm and the middle
    bool onPalm = false;  ///< plates, and what is too big for a grip; the other hand takes the bites
    bool isDrink = false;
    quat turn{1, 0, 0, 0};

    explicit Serving(Object& food) {
        constexpr float widest = 0.15f, thickest = 0.13f;
        const Ref<Collider> shape = food.getBelow<Collider>();
        if (!shape) return;
        const bool isBox = shape->shape == Collider::Shape::box, isBall = shape->shape == Collider::Shape::sphere;
        const float across = 2 * shape->size.x;
        const vec3 box = isBox ? shape->size : vec3(across, isBall ? across : shape->size.y, across);
        const float width = std::max(box.x, box.z), narrow = std::min(box.x, box.z);
        // Plates have their origin below them, other food in the middle, where it is gripped.
        onPalm = std::min(narrow, box.y) > thickest || (shape->centre.y > 0 && width > widest);
        isDrink = Character::isDrink(food);
        middle = food.toLocal(shape->object().toWorld(shape->centre));
        high = box.y;
        thick = (onPalm ? box.y : narrow) / 2;
        const bool isLong = box.x > 2.2f * box.y && box.x > 1.5f * box.z;  // a banana is eaten from its end
        if (isLong) turn = yaw(90);
        if (food.name() == "carrot") turn = euler(180, 0, 0);  // leaves down
        if (isDrink || box.y > 1.2f * width)
            bitten = {0, box.y / 2, -box.z / 4};
        else
            bitten = {0, box.y / 4, 0.015f - (isLong ? box.x : box.z) / 2};
    }
};

constexpr float raises = 4;  ///< the share of its way that the hand covers in a second

/// Lowers the hand after the last bite.
void lowerHand(Character& who) {
    if (who.holdsLevel <= 0) return;
    who.holdsLevel = moveTowards(who.holdsLevel, 0, raises * stepTime());
    who.anim->reach(Limb::rightHand, who.anim->bone(Bone::chest)->toWorld(who.holdsAt),
                    glm::smoothstep(0.f, 1.f, who.holdsLevel));
}
}  // namespace

void holdFood(Character& who) {
    constexpr float palm = 0.08f, flesh = 0.025f;  // from the wrist to the middle of the palm, and below its skin
    constexpr vec3 beforeChest{0.1f, 0.01f, 0.27f}, lips{0, 0.015f, 0.1f}, hanging{-0.02f, -0.075f, 0.01f};
    const ObjectRef food = foodInHand(who);
    if (!food) return lowerHand(who);
    const Serving serving(*food);
    const float size = sizeOf(who);

    // Read before the first `reach`, which would change them.
    Animator& anim = *who.anim;
    const Object &hand = *who.playerRightHand, &chest = *anim.bone(Bone::chest);
    const vec3 mouth = anim.bone(Bone::head)->toWorld(lips), wrist = hand.position();
    const quat turned = hand.rotation(), facing = yaw(yawOf(chest.forward()));
    const vec3 up(0, 1, 0), ahead = facing * vec3(0, 0, 1), right = facing * vec3(1, 0, 0);

    // The movement is the clock: the nearer it brings the hand to the mouth, the farther the bite is.
    const bool eats = anim.playing("Eat") || anim.playing("Eat2");
    const float away = glm::distance(wrist, mouth) / size;
    const float bites = eats ? 1 - glm::smoothstep(0.12f, 0.25f, away) : 0;
    const bool isFree = !who.isMobile && who.isDakko == -1 && chest.up().y > 0.5f;
    const bool raised = isFree && (eats || serving.onPalm || who.isSitdown);
    who.holdsLevel = moveTowards(who.holdsLevel, raised ? 1 : 0, raises * stepTime());
    const float firm = glm::smoothstep(0.f, 1.f, who.holdsLevel);

    const quat tilted = facing * euler(serving.isDrink ? -35 * bites : 0, 0, 0), lies = tilted * serving.turn;
    const vec3 held = chest.position() + facing * beforeChest * size;
    const bool comesToMouth = !serving.onPalm || who.kasa;  // the other hand may hold an umbrella
    const vec3 at = comesToMouth ? blend(held, mouth - tilted * serving.bitten * size, bites) : held;
    const quat grip = serving.onPalm ? lookRotation(ahead - right * 0.5f, facing, -up)
                                     : lookRotation(ahead * 0.6f - right * 0.8f, facing, ahead * 0.8f + right * 0.6f);
    const vec3 inGrip(0, -flesh - serving.thick, palm);
    const quat now = glm::slerp(turned, Animator::boneTurn(Limb::rightHand, grip), firm), inHand = glm::conjugate(now);
    if (firm > 0) {
        const vec3 there = at - grip * inGrip * size;
        who.holdsAt = chest.toLocal(there);
        anim.reach(Limb::rightHand, blend(wrist, there, firm));
        anim.turnBone(Limb::rightHand, now);
    }
    const vec3 gripped = glm::conjugate(Animator::boneTurn(Limb::rightHand, quat(1, 0, 0, 0))) * inGrip;
    const vec3 atRim = serving.onPalm ? hanging + inHand * right * (0.04f - serving.bitten.z) : hanging;
    food->setLocalPose(blend(atRim, gripped, firm) - inHand * lies * serving.middle, inHand * lies);
    if (comesToMouth || !eats) return;

    const float takes = firm * (1 - glm::smoothstep(0.3f, 0.5f, away));
    const vec3 tips = blend(at + up * (serving.high / 2 * size), mouth, bites);
    const vec3 way = normalized(blend((ahead + right) * 0.5f - up, (up - ahead) * 0.6f + right * 0.5f, bites));
    anim.reach(Limb::leftHand, tips - way * (0.1f * size), takes);
    anim.turnLimb(Limb::leftHand, lookRotation(way, facing, ahead - right), takes);
}
