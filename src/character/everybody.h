// Whoever is there: for (Character& who : everybody()) if (isFree(who)) ...
#pragma once
#include "character/character.h"
#include "core/main_manager.h"

/// All who are in play and alive, in the order of their slots. Who joins meanwhile is visited, too.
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

/// In play, and alive.
inline bool isAlive(const Character& who) { return !who.isDead && !who.isExit; }
/// Dead, and not taken away yet.
inline bool isBody(const Character& who) { return who.isDead && !who.isExit; }
/// Alive, and no zombie.
inline bool isHuman(const Character& who) { return isAlive(who) && !who.zomFlag; }
/// Alive, and no zombie; for a handle to somebody who may have gone.
inline bool isHere(const Ref<Character>& who) { return who && isHuman(*who); }

inline bool isPlayer(const Character& who) { return who.no == Character::playerNo; }
/// The player has this one in hand, and it doesn't do what it likes.
inline bool isSteered(const Character& who) { return isPlayer(who) && !Main::Auto; }

/// In the message line, if there is a player.
void tellPlayer(const std::string& text);

/// Metres between them.
inline float apart(const Character& one, const Character& other) {
    return glm::distance(one.object().position(), other.object().position());
}

/// In ice or stone: nothing goes on until it thaws.
inline bool isPetrified(const Character& who) { return who.isIced || who.isRocked; }
/// Human, and knows what goes on around it.
inline bool isAwake(const Character& who) { return isHuman(who) && !who.isSleep && !who.sleep && !isPetrified(who); }
/// Awake, on its own feet, and held by nobody: it can be asked for something.
inline bool isFree(const Character& who) {
    return isAwake(who) && !who.freeze && !who.wait && !who.isCommunicate && who.isNoRagDoll && who.isDakkoed < 0;
}
