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
#include "world/rides/riding.h"

class OneRoom;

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
    void onStart() override;
    void onFrame() override;
    void onPose() override;       ///< hands, feet and head, between animation and drawing
    void onLateFrame() override;  ///< the face
    void findHaunts();
    /// Binds the body that is present, animated or fallen, gives it what its kind wears, and dresses it.
    void setupNPC();
    void bindBody();   ///< finds bones and renderers of a new body
    void setupNPC2();  ///< puts back what went missing of armband and balloon
    void wearGear();
    static void setTriggerRightFoot(int no2);  ///< the player kicks with the whole right leg
    void takePen();                            ///< pen and chalk, hidden until somebody writes
    void restoreRagDoll(bool stands);          ///< stands the body up, or lets it fall as it stands
    void followFall();
    /// Another body in place of the present one. What is held, worn or carried moves over to it.
    void changeBody(std::string_view model);
    static ObjectRef getLocker(int no2);  ///< for clothes
    static bool isTeacher(int type0);     ///< staff, officers included
    static int getMyClassNo(int no2);
    static bool Random(float val);  ///< true with about this probability

    static std::string getName(int no2);   ///< as every text shows it
    static std::string getLname(int no2);  ///< given name
    static std::string getFname(int no2);  ///< family name
    void UpdateStatusName();               ///< the label over the head
    static std::string getHP(int no2);     ///< health as texts show it: a giant has more
    static std::string getHPMax(int no2);
    std::string information0(int no2) const;     ///< what this person can learn about somebody
    void showTalkText(const std::string& text);  ///< the balloon; an empty text hides it
    void exclaim(const std::string& text);       ///< says it in a balloon that is soon gone
    void BaloonUpdate();                         ///< places the balloon, or hides it
    // The player's prompt lines, help line and message line; written anew only when the text changed.
    void showActionText(const std::string& text);
    void showActionText1(const std::string& text);
    void showActionText2(const std::string& text);
    void showActionStatic(const std::string& text);
    void showMessage(const std::string& text);
    void playSound(std::string_view clip, float vol = 1);  ///< once, heard near this person
    void playSoundLoop(std::string_view clip);
    void stopSound();

    bool isAnime(std::string_view name) const;  ///< does this movement play? The same answer for the whole frame

    // The others. Distances are up to two seconds old; somebody new is far away until measured.
    void getAllDist();
    float getDistance(int no2) const;
    static float getDistance(int no2, int no3);
    float getDot(int no2) const;  ///< so many metres ahead; behind when negative
    static float getDot(int no2, int no3);
    bool lookable(int no2, float maxDis) const;  ///< in front, near enough, and nothing in between
    int GetNearest0(int kind);                   ///< the nearest one in sight, or -1; kinds are in senses.h
    int GetNearest() { return GetNearest0(living); }
    int GetNearestTeacher() { return GetNearest0(staff); }
    int GetNearestHuman() { return GetNearest0(human); }
    int GetNearestHumanDead() { return GetNearest0(humanDead); }
    int GetNearestAll() { return GetNearest0(anybody); }
    void LookNearestCharacter();  ///< glances at whoever is near
    /// Turns to somebody at once; those who sit stay as they are.
    void LookAtNow(int no2);
    void LookAtNow(vec3 target);
    void LookAtNow(ObjectRef target);
    void LookAtNow2(vec3 target);  ///< also while sitting
    void LookAtTarget(int no2);    ///< the head turns to somebody who comes near
    void LOD();                    ///< how much of somebody is drawn and moved, by distance
    void showBody(bool on);        ///< with all that it wears and carries
    // Parts of `onPose`.
    void glide();
    void useHands();
    void holdHands();
    void turnHead();
    void standOnGround(bool near);
    void floatUp();

    // Walking. Each waits until it has arrived; `runTo` (character/walking.h) only sets out.
    void calcPath();  ///< plans the way to the goal in `Walk`
    /// Goes there. When the way is blocked: waits, plans again, and answers false after three tries.
    Routine<bool> walkToGoal();
    Routine<bool> walkTo(ObjectRef thing);       ///< to a thing, or as near as `goalBias` says
    Routine<bool> walkNear(vec3 pos);            ///< to a point, or as near as `goalBias` says
    Routine<bool> gotoPos(vec3 pos);             ///< to a point, exactly
    Routine<bool> gotoPosBias(vec3 pos);         ///< to a point near it, so that people don't stand on one spot
    Routine<bool> move(ObjectRef pos);           ///< to a thing, ending in its place and turned as it is
    Routine<bool> move(vec3 pos, quat rot);      ///< to a point, ending turned like this
    void personalSpace();                        ///< makes room where several people were put down on one spot
    void personalSpaceMini();                    ///< makes less room, for narrow rooms
    static vec3 getPosWithY(vec3 pos, float y);  ///< higher by so much, never below the ground
    static bool inSeaWater(int no2);
    float waterDepth() const;  ///< metres of water over the ground on which somebody stands; 0 on land

    // Where to? These choose; the caller walks.
    vec3 getEscapePos(float dis);             ///< a point to flee to, away from whatever threatens
    vec3 getEscapePos(vec3 pos0, float dis);  ///< a point to flee to around another point
    vec3 getPosInSight(float dis);            ///< a point to stroll to in the same room
    vec3 getZombieNextPos(float dis);         ///< a point to wander to
    void getEscapeGoalPos();                  ///< where to run in panic, as the walk request
    void getSeat();                           ///< takes a free chair as `seat` and `goal`, or else the own desk

    /// A witness tells this member of staff of a culprit, or of a body; -1 for none.
    void report(int murderNo2, int deadNo2, int talkNo, int reason);
    void leaveScene();  ///< out of play: nothing of the person is shown

    // --- npc/
    void newGoal();                            ///< begins what `state` asks for
    int dueClub() const;                       ///< the club that waits for somebody in its outfit, or st::none
    void stateCheckUpdate();                   ///< notices the bell: off to the lesson
    bool hasLesson() const;                    ///< one begins, or has just begun
    void newGoal0(int state, ObjectRef goal);  ///< begins a period or an event, which not everybody follows
    Routine<> eventSystem();                   ///< one activity after the other, as long as each names the next
    /// The one place where a person gives back whatever is shared: seats, stalls, orders. Also of the dead and gone.
    void giveBackClaims();
    // What most activities are made of.
    void goOnWith(int next);                     ///< the activity that follows when this one ends
    void pose(std::string_view name, bool on);   ///< one that lasts: "SitDown", "Crouch"
    Routine<> gesture(const char* movement);     ///< one movement, to its end
    Routine<> scaledWait(float from, float to);  ///< so many seconds, fewer when the game runs faster
    /// Exactly there, turned as it is. False when somebody else has it: then this one waits beside it.
    bool sitDown(const Object& seat);
    void standUp();
    Routine<> sayGoodbye();       ///< to whoever is near
    ObjectRef getMySeat() const;  ///< at the own desk, or in the staff room
    /// Hangs a school bag from the hand or the back beside the own desk.
    void hangUpBag(ObjectRef& slot, int& code);
    void takeBag();     ///< onto the back, wherever it is
    void putDownBag();  ///< onto the floor
    // Activities, by the names of the states. `npc/activities.cpp` says which belongs to which.
    Routine<> stateFreeTime();
    Routine<> stateGotoGate();
    Routine<> stateGotoGate2();
    Routine<> stateGotoSchool();
    Routine<> stateGotoClassRoom();
    Routine<> stateCleanSchool();
    Routine<> stateAfterSchool();
    Routine<> stateHome();
    Routine<> stateHome2();
    Routine<> stateLocker();
    Routine<> stateLocker2();
    Routine<> stateLibrary();
    Routine<> stateCouncil();
    Routine<> stateMusicClub();
    Routine<> stateCookingClub();
    Routine<> stateGardeningClub();
    Routine<> stateGameClub();
    Routine<> statekarateClub();
    Routine<> stateSadouClub();
    Routine<> stateSoccerClub();
    Routine<> stateBaskeClub();
    Routine<> stateSwimmingClub();
    Routine<> stateTennisClub();
    Routine<> stateBaseBallClub();  ///< pitches to the player
    Routine<> stateFollowMe();
    Routine<> stateCall();
    Routine<> stateCatchBall();  ///< throws a ball back
    // Each hits one of the school's balls: on the soccer field, in the pool, under the baskets.
    void kick();
    void punch();
    void kick2();
    // Parts of activities.
    Routine<> stateKaguChair();        ///< a rest on a chair that the player has placed, now and then
    Routine<> stateKaguChair2();       ///< a follower's rest on one, as long as the leader rests
    Routine<> stateGetItemFromDesk();  ///< finds what the player has put there
    Routine<> stateSakura2();          ///< an officer lands the helicopter
    void getFreeTimeGoal();            ///< where to in a break, as the walk request
    static ObjectRef getLockerDoor(int no2);

    // --- player/
    void startPlayer();              ///< the player's part of the start step
    void Player();                   ///< the player's frame: ground under the feet, actions, needs, steps
    void Player2();                  ///< the context actions: the first that applies
    void PlayerControl();            ///< what the sticks do: walk, run, fly, ride a crouching person
    void drive();                    ///< what the sticks do on a vehicle
    void zombieControl();            ///< what the sticks do for a player who is a zombie
    void aim();                      ///< aims the player's gun, or what the player is about to throw
    void gunLine(vec3 p1, vec3 p2);  ///< the aiming line; two equal points hide it
    void playerStatusUpdate();       ///< the status line
    void information(int no2);       ///< the panel about a person
    void GameOver();                 ///< the arrest screen
    void GameOver0();                ///< the game is over: `isGameOver` is set
    void GameOver2();                ///< the screen after the player's death
    Routine<> Jump(int no2);
    Routine<> tobibako();                 ///< vaults over the box at hand
    Routine<> slipDown(ObjectRef chair);  ///< pulls a chair away, whoever sits on it
    void punchSound();
    void restControls();  ///< while the player is held, no steps are heard and no buttons offered

    // --- social/
    /// Ends one side of a conversation: what it interrupted goes on, unless something else was asked for meanwhile.
    void stopTalking();
    std::string praise(const Character& other) const;  ///< sweet words only for those whom this person may court
    std::string insult(const Character& other) const;  ///< harmless between the old and the young
    std::string answerTo(const Character& other, float value) const;  ///< to a praise (above 0) or an insult
    static std::string lecture();                                     ///< a line of a lesson
    void LookAtMe(int no2);                          ///< turns somebody to this person; those who sit stay as they are
    Routine<> EmotionMarkMoving(const char* name);   ///< "Smile", "Namida" or "Warn" bobs over the head
    void informationUpdate();                        ///< whom this person likes best and least, and how it is seen
    void sendEval(int no2, float value);             ///< answers a praise or an insult; both think so of each other
    void sendEval0(int no2, float val);              ///< rates somebody without a word
    void setReputation(int no2, int no3, float v);   ///< changes what the first thinks of the second, and shows it
    void setReputation2(int no2, int no3, float v);  ///< changes what the first thinks of the second, unseen
    void talkNearest();                              ///< begins to talk with somebody near
    void stopTaklingEachOther();                     ///< ends the conversation on both sides
    void loverComeOn();                              ///< a lover near by kneels beside the player
    /// Onlookers come, but for whoever has a part in it; with a flag the own lover is hurt.
    void wow(bool flag, const Character* other = nullptr);

    // --- items/
    void itemEquipRightHand(ObjectRef ob);  ///< puts a thing into the hand
    void itemEquipTorso(ObjectRef ob);      ///< stows a thing on the back, the head or the left hand
    void playerRightHandSetJoint();         ///< lets the player's hand drag a body
    bool isAimWeapon() const;               ///< holds a gun, or sits in the helicopter
    bool isPistol() const;                  ///< a gun for one hand
    bool isSwingWeapon() const;             ///< holds a blade or a stick
    void ItemHandToInventry();              ///< what the hand holds onto the back; what is there falls
    void takeInHand(ObjectRef ob);          ///< out of whatever holds it now, and into the empty hand
    void stow(ObjectRef ob);                ///< out of whatever holds it now, and onto the back or the head
    Routine<> itemPickup(ObjectRef ob);  ///< bends down for it; what was in the hand goes into the bag or onto the back
    void itemDelete();                   ///< what the hand holds is used up
    void ItemDrop();                     ///< drops what the hand holds, at once
    void ItemDrop2();                    ///< drops what is stowed
    Routine<> ItemDrop(bool throws);
    Routine<> ItemRolling();
    void ItemInventryToHand();          ///< what is stowed, but for a school bag, into the empty hand
    static bool unknown(int no2);       ///< masked: nobody knows who it is
    static bool isFoods(ObjectRef ob);  ///< something to eat or to drink
    static bool isBuyFood(int num);     ///< sold in the shops, by its place among `foods`

    // --- combat/
    void kill(vec3 forward, float attackpower);
    Routine<> damageMotion(std::string part);  ///< reels from a blow on this part of the body, and dies of it
    void Heal(int no2);                        ///< brings somebody back to life
    // Hits by somebody, on a part of the body: from near by, a shot from afar, one of people's own guns, a blast. How
    // they differ is a table: combat/harm.h.
    void getDamage2(int no2, const std::string& parts, vec3 pos, vec3 forward, float attackpower, float damage);
    void getDamage2b(int no2, const std::string& parts, vec3 pos, vec3 forward, float attackpower, float damage);
    void getDamage3(int no2, const std::string& parts, vec3 pos, vec3 forward, float attackpower, float damage);
    void getDamage(int no2, const std::string& parts, vec3 pos, vec3 forward, float attackpower, float damage);
    void setNowMurder();                                 ///< violence, for a second: witnesses act
    void setNowSwing();                                  ///< a dangerous swing or throw, for a second: witnesses act
    void clearMurderNo(int no2);                         ///< everybody forgives somebody
    void setDakkoMotion(int no2);                        ///< places who is carried as the carrier holds them
    void dragConnect(int no2, const std::string& name);  ///< takes a body by this bone
    void dragDisConnect(int no2);                        ///< lets go of a dragged body
    void makeDeadbodyToExit(int no2);                    ///< a body is gone: sold, buried, burned
    void ZombieModeCheck();                              ///< is a living zombie or killer near?
    void makeZombie(int no2);                            ///< somebody was bitten, injected, or ate what it shouldn't
    void RestoreZombie(int no2);                         ///< human again, after a moment of wonder
    Routine<> ZombieAttack(int no2);                     ///< a bite; the victim gets up as a zombie
    void lostTarget();                                   ///< a zombie forgets whom it hunts
    void fire();                                         ///< the player's gun, where the crosshair points
    bool heliFire();                                     ///< fires from the helicopter; false while it can't
    void AimWeaponOn();                                  ///< the gun is raised, or the helicopter's are loaded
    void AimWeaponOff();                                 ///< the gun is lowered
    void killedVoice();
    void NPCfire(int no2);  ///< shoots at somebody, half a second later
    void SakuraFire();      ///< an officer shoots at the culprit
    // Activities: flight, a body, a chase, the cell, a fight.
    Routine<> stateEscape();
    Routine<> stateEscape2();
    Routine<> stateGotoAccident();
    Routine<> stateGotoCapture();
    Routine<> stateGotoPrison();
    Routine<> stateBasement();
    Routine<> stateAttack();
    Routine<> stateZombie();
    Routine<> stateZombie2();
    Routine<> stateJason();  ///< a masked killer

    // --- town/
    Routine<> eatFood();  ///< eats what the hand holds
    static bool isDrink(ObjectRef ob);
    void EatOrDrinkSound();  ///< one bite or sip of it
    void buySnack();         ///< pays for whatever there is, and has it in the hand
    Routine<> stateGotoToilet();
    Routine<> stateMensToilet();
    Routine<> stateGotoShop();   ///< the school store
    Routine<> stateGotoShop2();  ///< the store in the town

    // --- costume/
    void AcceEquip(ObjectRef ob);  ///< puts on a hat, ears, a mask ...
    void delayedChange();          ///< saves the new look of the player, and dresses it
    void removeAcce(const std::string& name);
    void removeOrSetAcce(const std::string& name);  ///< takes it off, or puts it on
    bool isUniform(int no2);                        ///< wears what the school, or the job, asks for
    void setSchoolUniform();
    void updateKasa();  ///< opens an umbrella in the rain, and closes it under a roof
    /// An expression of some three seconds; ignored while another one lasts.
    void smileSakura();
    void angrySakura();
    void sadSakura();
    // Kept in `emotionFace`.
    void NormalFace();
    void AngryFace();
    void ScaredFace();
    void DeadFace();

    // --- ui/
    /// A word that rises beside the head, for the player's eyes: of what others do among themselves it tells nothing.
    void pointText(const std::string& text, uint32_t col, bool concernsPlayer = false);
};

/// The person in a slot; none for -1, for an empty slot and for a number past the end.
Ref<Character> person(int slot);
