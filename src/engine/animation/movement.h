// Chooses the animation state of one body and computes its pose: parameters go in, a pose comes out. Knows nothing of
// objects.
#pragma once
#include <functional>
#include <memory>

#include "engine/animation/graph.h"

class Movement {
public:
    /// `number` makes each person stand a little differently.
    Movement(const Graph& graph, int number);

    float value(int parameter) const { return values_[size_t(parameter)]; }
    void set(int parameter, float value);
    void trigger(int parameter) { triggers_.push_back({parameter, graph_->patience}); }
    void fadeTo(int state, float seconds, bool upper) { (upper ? upperWish_ : wish_) = {state, seconds, upper}; }
    /// The next state begins at once, without a fade, for a person who is put somewhere else.
    void cut() { cuts_ = true; }
    /// Lets a person who lies get up step by step, if they are to stand next.
    void getUp() { wish_ = {graph_->getUp, 0, false, true}; }

    /// Called for everybody, in view or not. `distance` is how far the person walked meanwhile, scaled to a height of
    /// 1.60 m; it is negative when they walk backwards.
    void advance(float seconds, float distance);
    /// True if nothing was asked of it since the last frame. It then goes on as before, and several frames may be taken
    /// together.
    bool goesOn() const { return !changed_ && triggers_.empty() && !cuts_ && wish_.state < 0 && upperWish_.state < 0; }
    /// True if both feet stay where they are.
    bool stands() const { return !strides() && !travelling && !graph_->states[size_t(body_.state)].legsStay; }
    /// True if the person stands, walks or runs, and does nothing else.
    bool atEase() const {
        return upper_.state < 0 &&
               (body_.state == graph_->start || body_.state == graph_->walk || body_.state == graph_->run);
    }
    /// True if the person stands on both feet, even if the speed says otherwise, as in front of a wall.
    bool rests() const { return atEase() && (!strides() || pace_ < 0.12f); }
    /// The foot that touched the ground in the last frame, while walking: 0 left, 1 right, -1 none.
    int landed() const { return landed_; }
    /// True if the clip advances by the distance walked instead of by time.
    bool strides() const { return graph_->states[size_t(body_.state)].clip->stride > 0; }

    // These answers are the same for the whole frame. During a transition, the old state still counts.
    bool playing(int state) const { return state >= 0 && (state == shown_ || state == shownUpper_); }
    bool getsUp() const { return playing(graph_->getUp); }
    bool changing(int from, int to) const { return body_.past.left > 0 && from == shown_ && to == body_.state; }
    bool fading() const { return body_.past.left > 0 || upper_.past.left > 0; }
    float stateTime() const { return body_.time; }

    Moment moment() const;

    /// The clip's own movement moves the person. `step` says how far in the last frame; it isn't part of the pose.
    bool travelling = false;
    struct Step {
        vec3 by{0};        ///< in the person's direction when the clip began
        float turned = 0;  ///< degrees that the person had turned since the clip began
        float turn = 0;
    };
    const Step& step() const { return step_; }

    /// True if the right hand holds a thing of this name. Asked when a pose depends on it.
    std::function<bool(Name)> holds;

    const Graph& graph() const { return *graph_; }

private:
    struct Past {
        int state = -1;
        float time = 0, fade = 0, left = 0;
        bool counts = true;  ///< still counts as playing while it fades out
        /// The pose between two movements, if a third one began before the second had faded in.
        std::shared_ptr<const Moment> still;
    };
    /// One layer: the state that plays, and the one that still fades out.
    struct Track {
        int state = -1;
        Until until = Until::due;
        float time = 0, clock = 1;
        Past past;
        void enter(int next, float fade, Until how, bool counts = true);
        void advance(float seconds);
    };
    struct Wish {
        int state = -1;
        float seconds = 0;
        bool upper = false, onlyToStand = false;
    };
    struct Waiting {
        int parameter;
        float left;
    };

    const Clip& clip(int state) const { return *graph_->states[size_t(state)].clip; }
    bool isMove(int state) const;
    float speed() const { return values_[0]; }
    void travel(float before);
    void setDown(float before, float after);
    void takeTriggers(float seconds);
    void take(const Wish& wish);
    const Graph::Pose* due(const std::vector<Graph::Pose>& rows) const;
    int dueState(const Graph::Pose* pose) const;
    float fadeOf(int state) const;
    void enter(Track& track, int next, float fade, Until how, bool counts = true);
    void cutTo(Track& track, int next, float seconds, Until how);
    Moment legs() const;
    void followPoses();
    void followUpperPoses();
    Moment sample(int state, float time) const;
    Moment sample(const Past& past) const { return past.still ? *past.still : sample(past.state, past.time); }
    Moment gait() const;
    void breathe(Moment& m) const;
    float running() const;
    float reach() const;

    const Graph* graph_;
    Track body_, upper_;
    std::vector<float> values_;
    std::vector<Waiting> triggers_;
    Wish wish_, upperWish_;  ///< two, because somebody's arms may carry a person while their legs walk
    Step step_;
    const Graph::Pose* pose_ = nullptr;  ///< the row of `poses` that applies, kept until a parameter changes
    int shown_, shownUpper_ = -1, landed_ = -1;
    float life_, phase_ = 0, pace_ = 0;
    float legsToo_ = 1;  ///< 0..1, how much a gesture of the upper body moves the whole body
    bool changed_ = true, interrupted_ = false, cuts_ = false, odd_;
};
