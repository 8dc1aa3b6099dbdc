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

    // --- npc/

    // --- player/

    // --- social/

    // --- items/
    void itemEquipTorso(ObjectRef ob);  ///< stows a thing on the back, the head or the left hand

    // --- combat/

    // --- town/

    // --- costume/

    // --- world/

    // --- ui/
};

/// The person in a slot; none for -1, for an empty slot and for a number past the end.
Ref<Character> person(int slot);
