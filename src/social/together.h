// Short activities of two people, such as a hug. Both are held until it ends in any way.
#pragma once
#include "character/claims.h"
#include "character/poses.h"

class Character;

/// True if the person is awake, carried by nobody, and neither on the ground nor frozen.
bool isUp(const Character& who);
/// The same, and nothing else holds the person.
bool isOnItsFeet(const Character& who);

/// Ends both people's talk and holds them. People who were sitting sit down again afterwards.
class Together {
public:
    Together(Character& one, Character& other);
    /// False once one of them is no longer standing there. The activity stops then.
    explicit operator bool() const;
    const Ref<Character> one, other;

private:
    /// One of the two, with their place before.
    struct Side {
        explicit Side(Character& who);
        Side(const Side&) = delete;
        Side& operator=(const Side&) = delete;
        ~Side();
        Ref<Character> who;
        Pose sat;
        vec3 at;
        quat turn;
        int state;  ///< the previous activity; people who are called away don't return to it
        Holding still;
    };
    Side first_, second_;
};

/// Walks to a place if the ground allows it, and turns both people to each other. Takes up to a second.
Routine<> comeTogether(Ref<Character> one, vec3 place, Ref<Character> other);
/// A place with enough distance to bow, so that no head touches the other person's chest.
vec3 roomToBow(const Character& who, const Character& other);
