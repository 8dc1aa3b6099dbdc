/*
 * Swaps a pane for a burst of shards. An explosion looks up the panes in its reach and breaks each
 * at its closest point. Breaking switches the pane off and starts a routine on the game manager,
 * which adds one shard in each frame. The shards then age by themselves, while a shared queue
 * keeps their number at 80 or fewer by destroying the oldest.
 */
#include "world/glass.h"

#include <deque>

#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace {
/// A shard of glass. It lies about for a while, shrinks and disappears.
class Shard final : public Component {
public:
    vec3 whole{1};
    float timer = 0;
    void onFrame() override {
        constexpr float fading = 1.5f;
        timer -= frameTime;
        if (timer <= 0) return object().destroy();
        // Scales from the full size, not the present one, so the shrinking is even: with 0.75
        // seconds left the shard has half its size.
        if (timer < fading) object().setLocalSize(whole * (timer / fading));
    }
};

std::deque<ObjectRef> shards;
constexpr size_t mostShards = 80;

void makeShard(vec3 at, float wide) {
    auto any = [](float from, float to) { return randomFloat(from, to); };
    const vec3 place = at + vec3(any(-1, 1), any(-1, 1), any(-1, 1)) * wide;
    ObjectRef piece = create("GlassBreak", place, euler(any(-20, 20), any(0, 360), 0));
    const Ref<Shard> shard = piece->add<Shard>();
    shard->whole = vec3(0.3f, 0.3f, 0.03f) * any(0.5f, 1.3f);
    shard->timer = any(14, 20);
    piece->setLocalSize(shard->whole);
    if (Ref<Body> body = piece->get<Body>()) body->push(vec3(any(-1, 1), any(0.5f, 1.5f), any(-1, 1)) * 0.3f);
    // Shards that timed out leave empty references. They have to go first, or they would count
    // towards the limit and front() could be one of them.
    std::erase_if(shards, [](const ObjectRef& one) { return !one; });
    if (shards.size() >= mostShards) {
        shards.front()->destroy();
        shards.pop_front();
    }
    shards.push_back(piece);
}

/// Creates the shards, one in each frame.
Routine<> shatter(vec3 at, int count) {
    for (int i = 0; i < count; i++) {
        makeShard(at, float(count) / 10);
        co_await nextFrame();
    }
}
}  // namespace

bool isPane(const Object& thing) {
    return isOneOf(thing.name(), {"win", "win1", "win2", "win3", "win4", "win5", "bigWin"});
}

void breakPane(Object& pane, vec3 at) {
    // A broken pane is inactive, so a second hit throws no more shards.
    if (!pane.isActive()) return;
    const bool isBig = pane.name() == "bigWin";
    if (isBig) destroy(findAny("/BlackBoard2"));  // the drawing was on this pane
    pane.setOn(false);
    Ref<Main> main = gameManager();
    if (!main) return;
    main->playSound(Main::se42);
    main->start(shatter(at, isBig ? 20 : 6));
}

void breakPanes(vec3 at, float reach) {
    for (const Ref<Collider>& shape : touchingSphere(at, reach, seesStandard, false))
        if (shape && isPane(shape->object())) breakPane(shape->object(), shape->closestPoint(at));
}
