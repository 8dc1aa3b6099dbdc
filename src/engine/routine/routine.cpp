#include "engine/routine/routine.h"

#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/scene/component.h"
#include "engine/scene/scene.h"

namespace routines {

struct Root {
    Component* owner = nullptr;  ///< never dangles: `stopAll` runs before the owner is destroyed
    std::coroutine_handle<Routine<>::promise_type> body;
    Handle leaf;  ///< the innermost function, the one that waits
    Wait kind = Wait::frames;
    double wake = 0;
    long since = 0;  ///< the frame in which the wait began
    std::shared_ptr<Root> other;
    int running = 0;  ///< above 0 while its code runs
    bool stopped = false, held = false, done = false;

    void finish() {
        done = true;
        leaf = nullptr;
        other.reset();
        auto frame = std::exchange(body, nullptr);
        if (frame) frame.destroy();
    }
    ~Root() { finish(); }
};

namespace {
using List = std::vector<std::shared_ptr<Root>>;

/// A waiting routine. It isn't looked at before `until`, because most routines wait for seconds.
struct Sleeper {
    double until;
    std::shared_ptr<Root> root;
};

struct Schedule {
    std::vector<Sleeper> waiting, fresh;  ///< `fresh` began to wait while others were being resumed
    List atEnd;
    /// Routines that run now; `suspend` moves the last of them to the list in which it waits.
    std::vector<std::shared_ptr<Root>*> stack;
    int alive = 0;
};
Schedule& schedule() {
    static auto* all = new Schedule;
    return *all;
}

void report(Root& root) {
    std::exception_ptr error = root.body.promise().error;
    if (!error) return;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        std::string what = std::string("a routine ended early: ") + e.what();
        root.owner ? Scene::report(*root.owner, what.c_str()) : logFault(what);
    }
}

/// Resumes a root until it waits again, is over, or was stopped meanwhile.
void run(std::shared_ptr<Root> running) {
    Schedule& s = schedule();
    Root& root = *running;
    s.stack.push_back(&running);
    root.running++;
    Handle leaf = std::exchange(root.leaf, nullptr);
    leaf.resume();
    root.running--;
    s.stack.pop_back();
    if (root.done) return;
    if (root.stopped || root.body.done()) {
        if (!root.stopped) report(root);
        s.alive--;
        root.finish();
    }
}

void stop(Root& root) {
    if (root.done) return;
    root.stopped = true;
    if (root.running) return;  // it goes on to its next wait, where run() ends it
    schedule().alive--;
    root.finish();
}

bool due(const Root& root) {
    if (root.held) return false;
    switch (root.kind) {
        case Wait::frames:
            return frameNumber() > root.since;
        case Wait::seconds:
            return timeNow() >= root.wake && frameNumber() > root.since;
        case Wait::other:
            return !root.other || root.other->done;
        case Wait::endOfFrame:
            return false;
    }
    return true;
}
}  // namespace

void suspend(Root* root, Handle leaf, Wait kind, double seconds, const std::shared_ptr<Root>* other) {
    Schedule& s = schedule();
    root->leaf = leaf;
    root->kind = kind;
    root->wake = timeNow() + seconds - 1e-6;
    root->since = frameNumber();
    root->other = other ? *other : nullptr;
    if (root->stopped) return;
    if (kind == Wait::endOfFrame)
        s.atEnd.push_back(std::move(*s.stack.back()));
    else
        s.fresh.push_back({kind == Wait::seconds ? root->wake : 0, std::move(*s.stack.back())});
}

Running start(Component* owner, Routine<> routine) {
    auto root = std::make_shared<Root>();
    root->owner = owner;
    root->body = routine.release();
    root->body.promise().root = root.get();
    root->leaf = root->body;
    schedule().alive++;
    if (owner) owner->keepRoutine(root);
    run(root);
    return Running(root);
}

void stopAll(Component* owner) {
    auto mine = owner->takeRoutines();
    for (auto& root : mine)
        if (root) stop(*root);
}

void resumeDue() {
    Schedule& s = schedule();
    s.waiting.insert(s.waiting.end(), std::make_move_iterator(s.fresh.begin()), std::make_move_iterator(s.fresh.end()));
    s.fresh.clear();
    size_t kept = 0, count = s.waiting.size();
    const double now = timeNow();
    for (size_t i = 0; i < count; i++) {
        Sleeper& one = s.waiting[i];
        if (one.until <= now) {
            if (one.root->done) continue;
            if (due(*one.root)) {
                run(std::move(one.root));
                continue;
            }
        }
        if (kept != i) s.waiting[kept] = std::move(one);
        kept++;
    }
    s.waiting.resize(kept);
}

void resumeEndOfFrame() {
    List now = std::exchange(schedule().atEnd, {});
    for (auto& root : now)
        if (!root->done) run(root);
}

void clear() {
    Schedule& s = schedule();
    for (std::vector<Sleeper>* list : {&s.waiting, &s.fresh})
        for (const Sleeper& one : std::exchange(*list, {})) stop(*one.root);
    for (const std::shared_ptr<Root>& root : std::exchange(s.atEnd, {})) stop(*root);
}

int alive() { return schedule().alive; }
}  // namespace routines

bool Running::done() const { return !root_ || root_->done; }
void Running::stop() {
    if (root_) routines::stop(*root_);
}
void Running::hold() {
    if (root_) root_->held = true;
}
void Running::resume() {
    if (root_) root_->held = false;
}
