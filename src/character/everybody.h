// Loops over all people in play: for (Character& who : everybody()) if (isFree(who)) ...
#pragma once
#include "character/character.h"
#include "core/main_manager.h"

/// All people who are in play and alive, in the order of their slots. People who are added during the loop are visited,
/// too.
class everybody {
public:
    struct Iterator {
        size_t slot;
        Character& operator*() const { return *Main::chcc[slot]; }
        Iterator& operator++() {
            slot++;
            return skip();
        }
        bool operator!=(std::nullptr_t) const { return slot < Main::chcc.size(); }
        Iterator& skip() {
            for (; slot < Main::chcc.size(); slot++)
                if (const Character* one = Main::chcc[slot].get(); one && !one->isDead && !one->isExit) break;
            return *this;
        }
    };
    Iterator begin() const { return Iterator{0}.skip(); }
    std::nullptr_t end() const { return nullptr; }
};

/// In play and alive. Zombies count.
inline bool isAlive(const Character& who) { return !who.isDead && !who.isExit; }
/// Dead, and the body is still there.
inline bool isBody(const Character& who) { return who.isDead && !who.isExit; }
/// Alive, and not a zombie.
inline bool isHuman(const Character& who) { return isAlive(who) && !who.zomFlag; }
/// Alive, and not a zombie. For a handle to a person who may be gone.
inline bool isHere(const Ref<Character>& who) { return who && isHuman(*who); }

inline bool isPlayer(const Character& who) { return who.no == Character::playerNo; }
/// True if the player is controlling this person; false on autopilot.
inline bool isSteered(const Character& who) { return isPlayer(who) && !Main::Auto; }

/// Shows a message to the player, if there is one.
void tellPlayer(const std::string& text);

/// Distance between two people in metres.
inline float apart(const Character& one, const Character& other) {
    return glm::distance(one.object().position(), other.object().position());
}

/// Frozen or turned to stone, and so unable to act.
inline bool isPetrified(const Character& who) { return who.isIced || who.isRocked; }
/// Human and conscious.
inline bool isAwake(const Character& who) { return isHuman(who) && !who.isSleep && !who.sleep && !isPetrified(who); }
/// Awake, standing freely and held by nobody, so that the person can be asked for something.
inline bool isFree(const Character& who) {
    return isAwake(who) && !who.freeze && !who.wait && !who.isCommunicate && who.isNoRagDoll && who.isDakkoed < 0;
}
