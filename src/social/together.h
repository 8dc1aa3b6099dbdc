// What two people do with each other for some seconds. Both are held meanwhile, whatever ends it.
#pragma once
#include <optional>

#include "character/claims.h"
#include "character/poses.h"

class Character;

/// Awake, carried by nobody, and neither fallen nor frozen.
bool isUp(const Character& who);
/// Is up, and held by nothing else.
bool isOnItsFeet(const Character& who);

/// Ends their talk and holds both. Whoever sat sits there again afterwards.
class Together {
public:
    Together(Character& one, Character& other);
    /// Are both still up, and in the same place? Whatever they do is broken off otherwise.
    explicit operator bool() const;
    const Ref<Character> one, other;

private:
    /// Who is held, and where it was.
    struct Side {
        explicit Side(Character& who);
        Side(const Side&) = delete;
        Side& operator=(const Side&) = delete;
        ~Side();
        Ref<Character> who;
        std::optional<Pose> sat;
        vec3 at;
        quat turn;
        int state;  ///< what it did; who is called away meanwhile doesn't come back
        Holding still;
    };
    Side first_, second_;
};

/// The first steps to a place, as far as there is ground, and both turn to each other; within a second.
Routine<> comeTogether(Ref<Character> one, vec3 place, Ref<Character> other);
/// Where somebody stands who asks for something that takes a bow: no head comes to the other one's chest.
vec3 roomToBow(const Character& who, const Character& other);
