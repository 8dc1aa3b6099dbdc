// Watches everybody for a whole day, and finds people who stand in each other, sit on nothing, or never arrive. Rules
// that are right one by one can lead to such results together.
#pragma once
#include <map>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "character/character.h"

class WholeDay {
public:
    /// Writes all cases to places.txt in this folder, with pictures of the first ones of each kind.
    explicit WholeDay(std::string folder) : folder_(std::move(folder)) {}
    /// Checks everybody. Call it once a frame.
    void look();
    /// Prints a line for each kind: number, duration, and the worst cases.
    void tell();

private:
    struct Kind {
        const char* name;
        float patience;  ///< seconds after which it is reported
    };
    struct Case {
        const Kind* kind;
        float seconds = 0;
        long seen = 0;  ///< frame in which it was last seen
        std::string text;
        ObjectRef star;  ///< the person or thing
        bool isCase() const { return seconds > kind->patience; }
    };
    /// Cached height, measured again only when the person has moved.
    struct Height {
        vec3 at{0};
        float hips = 0, feet = 0;
    };
    static const Kind inOther, touches, onNothing, besideSeat, nowhere, inAir;

    void takePicture(const Case& one);
    void note(const Kind& kind, Object& one, const Object* other, const std::string& text);
    void lookAtPairs();
    void lookBelow(Character& who);
    void lookAtSeat(Character& who);
    void lookAtWay(Character& who);
    void lookAtThings();
    std::string told(const Character& who) const;

    std::map<std::tuple<const Kind*, const Object*, const Object*>, Case> going_;
    std::vector<Case> ended_;
    std::map<int, vec3> stays_;  ///< position where the person last made progress
    std::map<int, Height> heights_;
    std::map<const Object*, vec3> placed_;  ///< positions in the scene
    std::string folder_;
    std::set<std::string> pictured_;  ///< kinds and activities with a picture
};

/// Watches an assembly and a graduation from the bell on, and prints when they begin and who is there.
void watchCeremonies(const std::string& folder);
