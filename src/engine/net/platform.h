// What the platform below the game offers beyond a screen: videos, counted events, sharing.
#pragma once
#include <functional>
#include <memory>
#include <string>

/// This class itself stands in for a device without such services. A build for a store overrides what the store has;
/// tests override what they want to see.
class Platform {
public:
    enum class Video { failed, skipped, finished };

    static Platform& here();
    /// Null: the stand-in again.
    static void use(std::unique_ptr<Platform> other);

    virtual ~Platform() = default;
    /// True if the service that has the videos can be reached. The stand-in always can.
    virtual bool reachable();
    virtual bool videoReady(const std::string& placement);
    /// Calls `then` once, inside the call or in a later frame. The stand-in has no videos: each counts as seen at once.
    virtual void showVideo(const std::string& placement, const std::function<void(Video)>& then);
    /// Counts an event. Nobody waits for it, and nothing depends on it.
    virtual void count(const std::string& event);
    /// Offers a text and a picture to other programs. The stand-in shows the picture and puts the text on the
    /// clipboard.
    virtual void share(const std::string& text, const std::string& picturePath);
};
