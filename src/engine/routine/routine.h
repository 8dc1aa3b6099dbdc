// Long activities, written as one function that waits: walk there, sit, wait ten seconds, stand up.
//
//     Routine<> Character::stateLibrary() {
//         co_await gotoPos(seat.position());     // runs another routine to its end
//         co_await seconds(10);
//     }
//     start(stateLibrary());                     // runs at once up to its first wait
//
// A routine is a method or a function, never a capturing lambda. Its arguments are plain values, or references to what
// outlives it. Stopping a routine destroys its locals, so whatever it holds (a seat, somebody's attention) belongs in a
// guard whose destructor gives it back.
#pragma once
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <utility>

class Component;

namespace routines {

/// One started routine with everything nested in it.
struct Root;
using Handle = std::coroutine_handle<>;

struct PromiseBase {
    Handle parent;
    std::exception_ptr error;
    Root* root = nullptr;

    std::suspend_always initial_suspend() noexcept { return {}; }
    void unhandled_exception() noexcept { error = std::current_exception(); }
    struct Final {
        bool await_ready() noexcept { return false; }
        void await_resume() noexcept {}
        template <class P>
        Handle await_suspend(std::coroutine_handle<P> ended) noexcept {
            Handle next = ended.promise().parent;
            return next ? next : std::noop_coroutine();
        }
    };
    Final final_suspend() noexcept { return {}; }
};

template <class T>
struct Promise : PromiseBase {
    std::optional<T> value;
    template <class U = T>
    void return_value(U&& v) {
        value.emplace(std::forward<U>(v));
    }
    T take() { return std::move(*value); }
};
template <>
struct Promise<void> : PromiseBase {
    void return_void() noexcept {}
    void take() noexcept {}
};

enum class Wait { frames, seconds, endOfFrame, other };
/// Suspends a routine in its innermost function.
void suspend(Root* root, Handle leaf, Wait kind, double seconds, const std::shared_ptr<Root>* other = nullptr);

struct Pause {
    Wait kind;
    double seconds = 0;
    bool await_ready() const noexcept { return false; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> h) {
        suspend(h.promise().root, h, kind, seconds);
    }
    void await_resume() noexcept {}
};
}  // namespace routines

template <class T = void>
class [[nodiscard]] Routine {
public:
    struct promise_type : routines::Promise<T> {
        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    };
    Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(frame_, other.frame_);
        return *this;
    }
    ~Routine() {
        if (frame_) frame_.destroy();  // nested routines live in this coroutine's frame and are destroyed with it
    }

    /// Awaiting a routine runs it as part of the routine that awaits. If it never waits, it takes no extra frame.
    struct Awaiter {
        std::coroutine_handle<promise_type> frame;
        bool await_ready() const noexcept { return false; }
        template <class P>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<P> outer) noexcept {
            frame.promise().parent = outer;
            frame.promise().root = outer.promise().root;
            return frame;
        }
        T await_resume() {
            if (frame.promise().error) std::rethrow_exception(frame.promise().error);
            return frame.promise().take();
        }
    };
    Awaiter operator co_await() && noexcept { return {frame_}; }

    std::coroutine_handle<promise_type> release() noexcept { return std::exchange(frame_, nullptr); }

private:
    explicit Routine(std::coroutine_handle<promise_type> frame) : frame_(frame) {}
    std::coroutine_handle<promise_type> frame_;
};

/// Handle to a routine that was started. It may be dropped: the routine goes on.
class Running {
public:
    Running() = default;
    explicit Running(std::shared_ptr<routines::Root> root) : root_(std::move(root)) {}
    bool done() const;
    /// Ends the routine at once; its guards release what they hold. A routine that stops itself goes on to its next
    /// wait.
    void stop();
    /// Pauses the routine until `resume`.
    void hold();
    void resume();

    struct Awaiter {
        std::shared_ptr<routines::Root> other;
        bool await_ready() const noexcept { return Running(other).done(); }
        template <class P>
        void await_suspend(std::coroutine_handle<P> h) {
            routines::suspend(h.promise().root, h, routines::Wait::other, 0, &other);
        }
        void await_resume() noexcept {}
    };
    Awaiter operator co_await() const { return {root_}; }

private:
    std::shared_ptr<routines::Root> root_;
};

inline routines::Pause nextFrame() { return {routines::Wait::frames}; }
/// Waits for frame time; 0 waits for the next frame.
inline routines::Pause seconds(double time) { return {routines::Wait::seconds, time}; }
/// Waits until this frame has been drawn.
inline routines::Pause endOfFrame() { return {routines::Wait::endOfFrame}; }

namespace routines {
/// Starts a routine that belongs to `owner`. Without an owner it belongs to the game and runs until it ends by itself.
Running start(Component* owner, Routine<> body);
void stopAll(Component* owner);
/// Resumes all routines whose wait is over, in the order in which they began to wait.
void resumeDue();
void resumeEndOfFrame();
/// Ends all routines, between scenes and between tests.
void clear();
int alive();
}  // namespace routines
