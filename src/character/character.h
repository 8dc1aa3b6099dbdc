// Everybody in the game: the player, pupils, staff, townspeople, zombies. The record is made of one plain struct for
// each subject, which lives in that subject's folder; everybody reads and writes it directly. The methods are declared
// here once, by the folder that holds their bodies: this is the index of what a person can do.
#pragma once
#include "character/body_parts.h"
#include "character/countdowns.h"
#include "character/identity.h"
#include "character/kinds.h"
#include "character/looking.h"
#include "character/overhead.h"
#include "character/senses.h"
#include "character/walk.h"
#include "combat/carrying.h"
#include "combat/crime.h"
#include "combat/fighting.h"
#include "combat/health.h"
#include "costume/looks.h"
#include "items/hands.h"
#include "npc/activity.h"
#include "npc/states.h"
#include "player/haunts.h"
#include "player/hud.h"
#include "player/posture.h"
#include "social/phrases.h"
#include "social/relations.h"
#include "social/talk.h"
#include "town/needs.h"
#include "world/places.h"
#include "world/riding.h"

class Character final : public Component,
                        public Identity,
                        public BodyParts,
                        public Walk,
                        public Senses,
                        public Looking,
                        public Overhead,
                        public Countdowns,
                        public Activity,
                        public Needs,
                        public Relations,
                        public Talk,
                        public Health,
                        public Crime,
                        public Fighting,
                        public Carrying,
                        public Hands,
                        public Looks,
                        public Places,
                        public Riding,
                        public Posture,
                        public Hud,
                        public Haunts,
                        public Phrases {
public:
    // --- character/
    void onCreate() override;
    /// Binds the body that is present: flag true for the animated one, false for the fallen one.
    void setupNPC(int no2, bool flag);
    void UpdateStatusName();                     ///< the label over the head
    void showTalkText(const std::string& text);  ///< the balloon; an empty text hides it
    void showMessage(const std::string& text);   ///< the player's message line
    void BaloonUpdate();                         ///< places the speech balloon
    // The player's prompt lines and the help line; a line is laid out anew only when its text changed.
    void showActionText(const std::string& text);
    void showActionText1(const std::string& text);
    void showActionText2(const std::string& text);
    void showActionStatic(const std::string& text);
    void playSound(std::string_view clip);      ///< once, heard near this person
    bool isAnime(std::string_view name) const;  ///< does this movement play? The same answer for the whole frame
    bool inSeaWater(int no2) const;
    void personalSpace();  ///< steps aside from everybody who is too near
    void LookAtNow(int no2);

    // --- npc/
    void newGoal();  ///< begins what `state` asks for

    // --- player/
    void Player();                             ///< the player's frame: ground under the feet, actions, needs, steps
    void Player2();                            ///< the context actions: the first that applies
    void PlayerControl();                      ///< what the sticks do: walk, run, fly, ride a crouching person
    void drive();                              ///< the same on a vehicle
    void zombieControl();                      ///< the same for a player who is a zombie
    void gunLine(vec3 p1, vec3 p2);            ///< the aiming line; two equal points hide it
    void playerStatusUpdate();                 ///< the status line
    void information(int no2);                 ///< the panel about a person
    void GameOver();                           ///< the arrest screen
    void rideNearHuman(ObjectRef platform);    ///< takes those who stand round the player along
    void getoffNearHuman(ObjectRef platform);  ///< and lets them go again
    Routine<> Jump(int no2);
    Routine<> tobibako();                 ///< vaults over the box at hand
    Routine<> slipDown(ObjectRef chair);  ///< pulls a chair away, whoever sits on it
    void punchSound();

    // --- social/
    void informationUpdate();            ///< whom this person likes best and least, and how it is seen
    void sendEval0(int no2, float val);  ///< rates somebody without a word
    void loverComeOn();                  ///< a lover near by kneels beside the player

    // --- items/
    void itemEquipTorso(ObjectRef ob);  ///< stows a thing on the back, the head or the left hand
    bool isAimWeapon() const;           ///< holds a gun, or sits in the helicopter
    bool isSwingWeapon() const;         ///< holds a blade or a stick

    // --- combat/
    void ZombieModeCheck();       ///< is a living zombie or killer near?
    void clearMurderNo(int no2);  ///< everybody forgives somebody
    void AimWeaponOff();
    bool isPistol() const;  ///< a gun for one hand
    void killedVoice();

    // --- town/
    Routine<> statePee();

    // --- costume/
    void updateKasa();  ///< opens the umbrella in rain

    // --- world/

    // --- ui/
};

/// The person in a slot; none for -1, for an empty slot and for a number past the end.
Ref<Character> person(int slot);
