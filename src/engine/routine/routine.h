// Long activities, written as one function that waits: walk there, sit, wait ten seconds, stand up.
//
//     Routine<> Character::stateLibrary() {
//         co_await gotoPos(seat.position());     // another routine, to its end
//         co_await seconds(10);
//     }
//     start(stateLibrary());                     // runs at once up to its first wait
//
// A routine is a method or a function, never a capturing lambda; its arguments are plain values or references to what
// outlives it. Locals are destroyed when a routine is stopped: whatever it holds (a seat, somebody's attention) belongs
// into a guard that gives it back in its destructor.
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
/// Puts the innermost waiting function of a root to sleep.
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
        if (frame_) frame_.destroy();  // nested routines live in the frame and go with it
    }

    /// Waiting for a routine runs it as a part of the waiting one; one that never waits costs no frame.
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

/// A routine that was started. May be dropped: the routine goes on without it.
class Running {
public:
    Running() = default;
    explicit Running(std::shared_ptr<routines::Root> root) : root_(std::move(root)) {}
    bool done() const;
    /// Ends it at once, its guards release what they hold. The routine that calls this on itself goes on to its next
    /// wait.
    void stop();
    /// Halts it where it stands, and lets the same one go on.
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
/// Frame time; 0 is the next frame.
inline routines::Pause seconds(double time) { return {routines::Wait::seconds, time}; }
/// After this frame has been drawn.
inline routines::Pause endOfFrame() { return {routines::Wait::endOfFrame}; }

namespace routines {
/// Starts a routine that belongs to `owner` (none: it belongs to the game and ends by itself).
Running start(Component* owner, Routine<> body);
void stopAll(Component* owner);
/// Resumes everyone whose wait is over, in the order in which they began to wait.
void resumeDue();
void resumeEndOfFrame();
/// Ends everything; used between scenes and tests.
void clear();
int alive();
}  // namespace routines
