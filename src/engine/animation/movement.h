// Which movement a body is in, and what it looks like: parameters go in, a moment comes out. Knows nothing of objects.
#pragma once
#include <functional>
#include <memory>

#include "engine/animation/graph.h"

class Movement {
public:
    /// `number` makes people differ in how they stand.
    Movement(const Graph& graph, int number);

    float value(int parameter) const { return values_[size_t(parameter)]; }
    void set(int parameter, float value);
    void trigger(int parameter) { triggers_.push_back({parameter, graph_->patience}); }
    void fadeTo(int state, float seconds, bool upper) { (upper ? upperWish_ : wish_) = {state, seconds, upper}; }
    /// Onto one's feet, step by step, if standing is what is due.
    void getUp() { wish_ = {graph_->getUp, 0, false, true}; }

    /// Runs for everybody, in view or not. `distance` is how far the person walked meanwhile, were it 1.60 m tall;
    /// backwards it is negative.
    void advance(float seconds, float distance);
    /// Nothing was asked of it since then: it goes on as it does, and a few frames may be taken together.
    bool goesOn() const { return !changed_ && triggers_.empty() && wish_.state < 0 && upperWish_.state < 0; }
    /// On two feet that stay where they are.
    bool stands() const { return !strides() && !travelling && !graph_->states[size_t(body_.state)].legsStay; }
    /// Stands, walks or runs, and does nothing else.
    bool atEase() const {
        return upper_.state < 0 &&
               (body_.state == graph_->start || body_.state == graph_->walk || body_.state == graph_->run);
    }
    /// On both feet, whatever the speed says: before a wall, too.
    bool rests() const { return atEase() && (!strides() || pace_ < 0.12f); }
    /// The foot that touched the ground in the last frame, while walking: 0 left, 1 right, -1 none.
    int landed() const { return landed_; }
    /// Does time pass by the distance gone?
    bool strides() const { return graph_->states[size_t(body_.state)].clip->stride > 0; }

    // Answers for the whole frame alike; while a transition runs, the old state still counts.
    bool playing(int state) const { return state >= 0 && (state == shown_ || state == shownUpper_); }
    bool changing(int from, int to) const { return body_.past.left > 0 && from == shown_ && to == body_.state; }
    bool fading() const { return body_.past.left > 0 || upper_.past.left > 0; }
    float stateTime() const { return body_.time; }

    Moment moment() const;

    /// The movement carries the person along: `step` is how far in the last frame, and isn't part of the pose.
    bool travelling = false;
    struct Step {
        vec3 by{0};        ///< seen from where the movement began
        float turned = 0;  ///< degrees by which the person had turned since then
        float turn = 0;
    };
    const Step& step() const { return step_; }

    /// Does the right hand hold a thing of this name? Asked when a pose depends on it.
    std::function<bool(Name)> holds;

    const Graph& graph() const { return *graph_; }

private:
    struct Past {
        int state = -1;
        float time = 0, fade = 0, left = 0;
        bool counts = true;                   ///< as what plays, while it fades
        std::shared_ptr<const Moment> still;  ///< the body halfway between two movements, when a third one began
    };
    /// One layer: what plays, and what it is still blending from.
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
    Wish wish_, upperWish_;  ///< a carrier's hold and its steps are two things
    Step step_;
    const Graph::Pose* pose_ = nullptr;  ///< the row that is due, kept until a parameter changes
    int shown_, shownUpper_ = -1, landed_ = -1;
    float life_, phase_ = 0, pace_ = 0;
    float legsToo_ = 1;  ///< how much an upper gesture moves the whole body
    bool changed_ = true, interrupted_ = false, odd_;
};
