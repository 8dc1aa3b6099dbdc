#include "engine/animation/animator.h"

#include "engine/animation/footwork.h"
#include "engine/animation/movement.h"
#include "engine/animation/posture.h"
#include "engine/animation/upright.h"
#include "engine/base/log.h"
#include "engine/files/data.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<Animator> animator("Animator");

std::vector<AnimatorParts*>& everybody() {
    static auto* all = new std::vector<AnimatorParts*>;
    return *all;
}

Bone boneOf(Limb limb) {
    static constexpr Bone bones[] = {Bone::leftHand, Bone::rightHand, Bone::leftFoot, Bone::rightFoot};
    return bones[size_t(limb)];
}
bool isFoot(Limb limb) { return limb == Limb::leftFoot || limb == Limb::rightFoot; }
}  // namespace

/// The data of an animator. It places the bones only when somebody reads their place in the world.
struct AnimatorParts final : Placer {
    /// Targets for limbs, body and eyes, set in `onPose` and cleared before the next frame.
    struct Goals {
        struct {
            vec3 place;
            quat turn;
            float reach = 0, turned = 0;
        } limbs[4];
        vec3 centre, point;
        bool moved = false, looks = false;
        Animator::LookWeights weights;
    };
    /// The pose of a fallen body when physics gave it back, from which it gets up.
    struct Lying {
        std::array<quat, boneCount> turn;
        vec3 hips;
        float time, left;
    };

    Animator& self;
    Movement movement;
    Figure* figure = nullptr;  ///< on the same object, so it lives as long
    ObjectRef hips;
    Object* above = nullptr;  ///< the person whose body it is; looked up again after any object got a new parent
    uint32_t hung = 0;
    Goals goals;
    std::unique_ptr<Lying> lying;
    vec3 walkedFrom{0}, stoodAt{0}, stoodThere{0}, drawnAt{0};
    static constexpr quat nowhere{0, 0, 0, 0};
    quat faced = nowhere, turnOfThing{1, 0, 0, 0};
    Footwork footwork;
    Foothold foothold;
    float unplaced = 0;     ///< seconds since the bones were last placed
    float unspent = 0;      ///< seconds of the frames that it skipped: see `canWait`
    float strideAside = 0;  ///< degrees between the direction in which the legs walk and the one that the chest faces
    vec3 pace{0};           ///< metres a second, smoothed: the body leans into every change
    vec2 leaning{0};        ///< how far the body leans, in degrees: forward, and to the right
    float below = 0;        ///< metres by which the hips have yet to follow the feet up a step
    bool due = false, isFar = false, hasGoals = false, free = false, strode = false, strideBack = false, gazed = false;

    AnimatorParts(Animator& animator, const Graph& graph) : self(animator), movement(graph, 0) { become(graph); }

    void become(const Graph& graph) {
        movement = Movement(graph, int(everybody().size()));
        movement.holds = [this](Name thing) {
            const ObjectRef hand = self.bone(Bone::rightHand), held = hand ? hand->childNamed(thing.text()) : nullptr;
            return held && held->isOn();
        };
    }

    Object& person() {
        if (std::exchange(hung, Scene::reparented) != Scene::reparented || !above) {
            above = self.object().parent().get();
            if (!above) above = &self.object();
        }
        return *above;
    }

    bool bind() {
        figure = self.object().get<Figure>().get();
        if (!figure || !figure->bone(Bone::hips)) {
            figure = nullptr;
            return false;
        }
        hips = figure->bone(Bone::hips);
        if (!free) hips->setPlacer(this);
        refresh();
        return true;
    }

    void refresh() {
        if (free || !hips) return;
        due = true;
        hips->placeLater();
    }

    // --- every frame

    /// True if this body may skip frames, and only advance in every third. That holds if it isn't shown or is far away,
    /// doesn't move its person, and goes on as before. It skips no frame after a foot was set down, because that is
    /// told in one frame only.
    bool canWait() const {
        return (isFar || !self.posed) && !self.rootMotion && !hasGoals && !lying && landed() < 0 && movement.goesOn();
    }
    int landed() const { return movement.landed() >= 0 ? movement.landed() : footwork.landed(); }

    void advance(float seconds) {
        bool bound = figure || bind();
        seconds = (seconds + std::exchange(unspent, 0.f)) * self.speed;
        unplaced += seconds;
        Object& who = person();
        bool strides = movement.strides();
        movement.travelling = self.rootMotion;
        movement.advance(seconds, strides && bound && seconds > 0 ? walked(who, seconds) : 0);
        strode = strides;
        if (!strides && strideAside != 0) strideAside = moveTowards(strideAside, 0, 300 * seconds);
        if (self.rootMotion && bound) carry();
        if (hasGoals) {
            goals = {};
            hasGoals = false;
        }
        if (lying && (lying->left -= seconds) <= 0) lying = nullptr;
        if (bound && seconds > 0 && self.posed)
            leanInto(who, seconds), comeRound(who, seconds);
        else if (!self.posed && faced != nowhere)
            beginAnew();  // once it is seen again
        if (bound) refresh();
    }

    /// Forgets how the body stood and moved, so that it doesn't turn or lean on from there.
    void beginAnew() { faced = nowhere, pace = vec3(0), leaning = vec2(0), footwork.stop(); }

    /// How far the person walked since the last frame, scaled to the height for which the clips are written. The steps
    /// follow this distance, so that feet don't slide at any speed, nor in front of a wall. Negative when the person
    /// walks backwards.
    float walked(const Object& who, float seconds) {
        const vec3 at = who.localPosition();
        vec3 by = at - std::exchange(walkedFrom, at), ahead = who.localRotation() * vec3(0, 0, 1);
        // Aboard a vehicle, only movement within it counts. But somebody who carries the player on their back hangs
        // below the player, and walks as the player moves.
        if (who.parent()) {
            const vec3 there = who.position(), moved = there - std::exchange(stoodThere, there);
            if (by == vec3(0)) by = moved, ahead = who.forward();
        }
        float size = figure->scale() * std::max(who.localSize().y, 0.01f);
        const float gone = glm::length(vec2(by.x, by.z));
        if (!strode || gone > (2 * movement.value(0) + 1.5f) * seconds * size)
            return movement.value(0) * seconds / size;  // this wasn't a step, but a teleport for example
        if (gone < 1e-5f) return 0;
        if (!self.posed) return gone / size;
        float aside = angleBetween(yawOf(ahead) + footwork.behind(), yawOf(by));
        const bool backwards = std::abs(aside) > (strideBack ? 75 : 105);
        strideBack = backwards;
        if (backwards) aside = angleBetween(180.f, aside);
        strideAside = moveTowards(strideAside, std::clamp(aside, -40.f, 40.f), 90 * seconds);
        return (backwards ? -gone : gone) / size;
    }

    /// Leans the body forward when it starts, back when it stops, and inwards in a curve.
    void leanInto(const Object& who, float seconds) {
        if (faced == nowhere) return;
        constexpr float degrees = 4, most = 9, habit = 6;
        vec3 now = (who.localPosition() - stoodAt) / seconds;
        now.y = 0;
        if (!(glm::length(now) < 15) || self.rootMotion) now = pace = vec3(0);  // a teleport, or a dance
        const vec3 change = now - pace;
        if (change == vec3(0) && leaning == vec2(0)) return;
        pace = glm::length(change) < 0.01f ? now : pace + change * std::min(habit * seconds, 1.f);
        const vec3 seen = glm::conjugate(who.localRotation()) * change * degrees;
        vec2 wanted(seen.z, seen.x);
        if (float length = glm::length(wanted); length > most) wanted *= most / length;
        leaning =
            glm::length(wanted - leaning) < 0.05f ? wanted : glm::mix(leaning, wanted, std::min(12 * seconds, 1.f));
    }

    /// Turns the body after its person. A person may turn round within one frame; the body takes a moment.
    void comeRound(const Object& who, float seconds) {
        const quat now = who.localRotation();
        // The body may still be on its way to where its person is, so compare the places where it was drawn.
        const vec3 shown = stoodAt + faced * self.object().localPosition() * who.localSize().x;
        vec3 shifted = glm::conjugate(now) * (shown - std::exchange(drawnAt, shown));
        if (!(glm::length(shifted) < 0.3f)) shifted = vec3(0);
        float turned = 0;
        bool follows = true;
        if (now != faced) {
            const vec3 ahead = now * vec3(0, 0, 1), before = faced * vec3(0, 0, 1);
            turned = angleBetween(yawOf(before), yawOf(ahead));
            follows = faced != nowhere && std::abs(ahead.y) + std::abs(before.y) < 0.5f &&
                      glm::length(who.localPosition() - stoodAt) < 1.7f;
            faced = now;
        }
        // The parameter "speed" of somebody who runs; it is higher when the game runs faster.
        constexpr float fastest = 5;
        if (follows)
            footwork.advance(seconds, turned, {shifted.x, shifted.z}, movement.stands(),
                             std::max(1.f, movement.value(0) / fastest));
        else
            footwork.stop();
        stoodAt = who.localPosition();
        if (below != 0) below = moveTowards(below * std::exp(-9 * seconds), 0, 0.1f * seconds);
    }

    void carry() {
        const Movement::Step& step = movement.step();
        if (step.by == vec3(0) && step.turn == 0) return;
        Object& who = person();
        quat turn = who.localRotation();
        vec3 by = yaw(yawOf(turn * vec3(0, 0, 1)) - step.turned) * step.by;
        who.setLocalPosition(who.localPosition() + by * figure->scale() * who.localSize().y);
        who.setLocalRotation(yaw(step.turn) * turn);
    }

    /// Takes over how another body of the same person stands and turns.
    void goOnFrom(const AnimatorParts& other) {
        footwork = other.footwork;
        walkedFrom = other.walkedFrom, stoodAt = other.stoodAt, stoodThere = other.stoodThere, drawnAt = other.drawnAt;
        faced = other.faced, strideAside = other.strideAside, strideBack = other.strideBack;
        pace = other.pace, leaning = other.leaning, below = other.below, strode = other.strode;
    }

    /// Keeps an arm away from the leg while its hand carries something.
    void carryAside(Moment& m) const {
        if (!movement.atEase()) return;
        for (int side : {-1, 1})
            for (Object& held : figure->bone(side < 0 ? Bone::leftHand : Bone::rightHand)->children())
                if (held.isOn() && !held.name().startsWith("chouchou")) {  // a chouchou is worn, not carried
                    quat& arm = m[side < 0 ? Bone::leftArm : Bone::rightArm];
                    arm = euler(vec3(0, 0, float(side) * 8)) * arm;
                    break;
                }
    }

    // --- bones

    /// The pose as the body leans, turns and strides, before its feet and hands go to their targets.
    Moment now() const {
        Moment m = movement.moment();
        m.shift.y -= below;
        if (leaning != vec2(0)) lean(m, euler(leaning.x, 0, -leaning.y));
        if (footwork.busy()) footwork.place(m, figure->animal(), std::max(figure->scale(), 0.01f));
        if (std::abs(strideAside) > 1 && !figure->animal()) goAside(m, strideAside);
        return m;
    }

    /// The size with which a body is fitted to a chair. Tiny people count as 1, because their feet don't reach the
    /// floor: they are lifted onto the chair instead.
    float sizeOnChair() const {
        const float size = self.object().size().y;
        return size > 0.7f ? size : 1;
    }

    void place() override {
        if (!due) return;
        due = false;
        if (!figure) return;
        Moment moment = now();
        turnOfThing = moment.thing;
        if (!figure->animal() && !person().parent())
            foothold.keep(moment, self.object(), std::max(figure->scale(), 0.01f), std::exchange(unplaced, 0.f),
                          movement.strides() || movement.atEase(), movement.rests());
        std::array<quat, boneCount> turn;
        vec3 middle;
        if (figure->animal()) {
            turn = moment.turn;
            middle = figure->joints()[0] + moment.shift * figure->scale();
        } else {
            carryAside(moment);
            Posture posture(figure->joints(), moment, sizeOnChair());
            if (hasGoals || gazed) follow(posture);
            turn = posture.turn;
            middle = posture.hips;
            for (Limb hand : {Limb::leftHand, Limb::rightHand})  // a hand that turns to its target closes round it
                figure->grip[size_t(hand)] = goals.limbs[size_t(hand)].turned > 0 ? 0.9f : moment.grip;
        }
        if (lying) {
            float t = 1 - lying->left / lying->time;
            t = t * t * (3 - 2 * t);
            for (size_t i = 0; i < boneCount; i++) turn[i] = between(lying->turn[i], turn[i], t);
            middle = blend(lying->hips, middle, t);
        }
        for (size_t i = 0; i < boneCount; i++) {
            Object* bone = figure->bone(Bone(i)).get();
            if (bone) bone->placed(i == 0 ? middle : figure->offset(Bone(i)), turn[i]);
        }
    }

    void follow(Posture& posture) {
        const Object& body = self.object();
        if (goals.moved) posture.moveCentre(body.toLocal(goals.centre));
        vec2 eyes(0);
        if (goals.looks) eyes = posture.look(body.toLocal(goals.point), goals.weights);
        figure->face.gaze = glm::clamp(eyes / vec2(-30, 20), vec2(-1), vec2(1));  // -1..1, to the left and up
        gazed = goals.looks;
        quat unturned = glm::conjugate(body.rotation());
        for (Limb limb : {Limb::leftHand, Limb::rightHand, Limb::leftFoot, Limb::rightFoot}) {
            const auto& goal = goals.limbs[size_t(limb)];
            Bone bone = boneOf(limb);
            quat wanted = unturned * goal.turn * Posture::level(limb);
            if (goal.reach > 0) {
                vec3 at = body.toLocal(goal.place);
                if (isFoot(limb))
                    at += (goal.turned > 0 ? wanted : posture.bearing(bone)) * vec3(0, figure->measures().ankle, 0);
                posture.reach(bone, at, goal.reach);
            }
            if (goal.turned > 0) posture.setBearing(bone, between(posture.bearing(bone), wanted, goal.turned));
        }
    }

    static bool isUpright(const Animator& body) {
        const AnimatorParts& parts = *body.parts_;
        return parts.movement.atEase() && !parts.movement.fading() && !parts.lying && !parts.goals.moved;
    }

    Goals& goal() {
        hasGoals = true;
        refresh();
        return goals;
    }
};

bool isUpright(const Animator& body) { return AnimatorParts::isUpright(body); }

// --- the component

Animator::Animator() : parts_(std::make_unique<AnimatorParts>(*this, Graph::of("person"))) {}
Animator::~Animator() = default;

void Animator::onCreate() { everybody().push_back(parts_.get()); }

void Animator::onDestroy() {
    std::erase(everybody(), parts_.get());
    if (parts_->hips) parts_->hips->setPlacer(nullptr);
}

void Animator::read(const Data& data) {
    if (data.has("kind")) {
        const Graph& graph = Graph::of(data.text("kind"));
        if (&graph != &parts_->movement.graph()) parts_->become(graph);
    }
    if (data.has("state")) fadeTo(data.text("state"));
    speed = data.number("speed", speed);
}

void Animator::set(std::string_view name, float value) {
    if (int parameter = Graph::parameters().find(name); parameter >= 0) parts_->movement.set(parameter, value);
}
float Animator::value(std::string_view name) const {
    int parameter = Graph::parameters().find(name);
    return parameter >= 0 ? parts_->movement.value(parameter) : 0;
}
void Animator::trigger(std::string_view name) {
    if (int parameter = Graph::parameters().find(name); parameter >= 0) parts_->movement.trigger(parameter);
}
void Animator::fadeTo(std::string_view state, float seconds, int layer) {
    int number = Graph::stateNames().find(state);
    if (number >= 0)
        parts_->movement.fadeTo(number, seconds, layer > 0);
    else
        logFault("there is no movement " + std::string(state));
}

void Animator::cut() { parts_->movement.cut(), parts_->beginAnew(); }

bool Animator::playing(std::string_view state) const {
    return parts_->movement.playing(Graph::stateNames().find(state));
}
bool Animator::changing(std::string_view from, std::string_view to) const {
    return parts_->movement.changing(Graph::stateNames().find(from), Graph::stateNames().find(to));
}
float Animator::stateTime() const { return parts_->movement.stateTime(); }

ObjectRef Animator::bone(Bone role) const {
    return parts_->figure || parts_->bind() ? parts_->figure->bone(role) : ObjectRef();
}

void Animator::goOnFrom(const Animator& other) {
    auto holds = std::move(parts_->movement.holds);
    parts_->movement = other.parts_->movement;
    parts_->movement.holds = std::move(holds);
    parts_->goOnFrom(*other.parts_);
    speed = other.speed;
    rootMotion = other.rootMotion;
}

std::optional<Limb> Animator::landed() const {
    const int side = parts_->landed();
    if (side < 0) return std::nullopt;
    return side ? Limb::rightFoot : Limb::leftFoot;
}

void Animator::reach(Limb limb, vec3 position, float weight) {
    auto& goal = parts_->goal().limbs[size_t(limb)];
    goal.place = position;
    goal.reach = weight;
}
void Animator::turnLimb(Limb limb, const quat& rotation, float weight) {
    auto& goal = parts_->goal().limbs[size_t(limb)];
    goal.turn = rotation;
    goal.turned = weight;
}
void Animator::turnBone(Limb limb, const quat& rotation, float weight) {
    turnLimb(limb, rotation * glm::conjugate(Posture::level(limb)), weight);
}
quat Animator::boneTurn(Limb limb, const quat& rotation) { return rotation * Posture::level(limb); }
vec3 Animator::limb(Limb limb) const {
    const auto& goal = parts_->goals.limbs[size_t(limb)];
    if (goal.reach >= 1) return goal.place;
    ObjectRef end = bone(boneOf(limb));
    if (!end) return object().position();
    return isFoot(limb) ? end->toWorld({0, -parts_->figure->measures().ankle, 0}) : end->position();
}
quat Animator::turnOfThing() const {
    bone(Bone::rightHand)->rotation();  // places the bones if that is due
    return parts_->turnOfThing;
}
void Animator::stepUp(float height) {
    constexpr float most = 0.35f;
    parts_->below = std::clamp(parts_->below + height, -most, most);
}

void Animator::moveBody(vec3 centre) {
    AnimatorParts::Goals& goals = parts_->goal();
    goals.centre = centre;
    goals.moved = true;
}
vec3 Animator::bodyCentre() const {
    if (parts_->goals.moved) return parts_->goals.centre;
    if (!bone(Bone::hips)) return object().position();
    Posture posture(parts_->figure->joints(), parts_->now(), parts_->sizeOnChair());
    return object().toWorld(posture.centre());
}
void Animator::lookAt(vec3 point, LookWeights weights) {
    AnimatorParts::Goals& goals = parts_->goal();
    goals.point = point;
    goals.weights = weights;
    goals.looks = true;
}

void Animator::letGo() {
    AnimatorParts& parts = *parts_;
    if (parts.free || !bone(Bone::hips)) return;
    parts.hips->matrix();  // places the bones, so that they fall from where they are now
    parts.hips->setPlacer(nullptr);
    parts.free = true;
}

void Animator::takeBack(float seconds) {
    AnimatorParts& parts = *parts_;
    if (!parts.free) return;
    parts.free = false;
    if (!parts.hips) return;
    parts.hips->setPlacer(&parts);
    if (seconds > 0 && parts.figure) {
        parts.lying = std::make_unique<AnimatorParts::Lying>();
        parts.lying->time = parts.lying->left = seconds;
        parts.lying->hips = parts.hips->localPosition();
        for (size_t i = 0; i < boneCount; i++)
            if (ObjectRef bone = parts.figure->bone(Bone(i))) parts.lying->turn[i] = bone->localRotation();
        if (parts.lying->hips.y < parts.figure->joints()[0].y * 0.6f) parts.movement.getUp();
    }
    parts.refresh();
}

bool Animator::rises() const { return parts_->lying || parts_->movement.getsUp(); }

void animation::advance(float seconds) {
    constexpr size_t turns = 3;
    constexpr float far = 40;
    const Ref<Camera> camera = Camera::main();
    const vec3 eye = camera ? camera->object().position() : vec3(0);
    for (size_t i = 0; i < everybody().size(); i++) {
        AnimatorParts& one = *everybody()[i];
        if ((i + size_t(frameNumber())) % turns != 0 && one.canWait())
            one.unspent += seconds;
        else
            one.advance(seconds), one.isFar = camera && glm::distance(one.person().position(), eye) > far;
    }
}
