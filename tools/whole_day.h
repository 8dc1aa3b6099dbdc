// A day as a whole: who stands in somebody, sits on nothing or never gets where it is going. Rules that are right one
// by one have sums that nobody meant, and these are found by watching everybody, near the eye or not.
#pragma once
#include <map>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "character/character.h"

class WholeDay {
public:
    /// Pictures of the first cases of each kind go there, and all cases into places.txt.
    explicit WholeDay(std::string folder) : folder_(std::move(folder)) {}
    /// Once a frame.
    void look();
    /// A line for each kind: how often, for how long, and the worst of them.
    void tell();

private:
    struct Kind {
        const char* name;
        float patience;  ///< seconds after which it is a case
    };
    struct Case {
        const Kind* kind;
        float seconds = 0;
        long seen = 0;  ///< in which frame, last
        std::string text;
        ObjectRef star;  ///< somebody, or a thing
        bool isCase() const { return seconds > kind->patience; }
    };
    /// Measured again only when somebody has moved.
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
    std::map<int, vec3> stays_;  ///< where somebody was when it last got on
    std::map<int, Height> heights_;
    std::map<const Object*, vec3> placed_;  ///< things, where the scene has put them
    std::string folder_;
    std::set<std::string> pictured_;  ///< kind and activity
};

/// An assembly and a graduation, from the bell on: when they begin, and who is there by then.
void watchCeremonies(const std::string& folder);
