// Everybody in the game: the player, students, staff, townspeople, zombies. A Character is put together from one plain
// struct for each subject, which lives in that subject's folder; all code reads and writes them directly. The methods
// are declared here, sorted by the folder that implements them. What else people can do is declared with its subject,
// such as `takePose` in character/poses.h.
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
    void onPose() override;       ///< moves hands, feet and head, between animation and drawing
    void onLateFrame() override;  ///< moves the face
    void findHaunts();
    /// Attaches the current body, gives it the things of its kind, and dresses it.
    void setupNPC();
    void bindBody();   ///< finds the bones and renderers of a new body
    void setupNPC2();  ///< restores a missing armband or balloon
    void wearGear();
    static void setTriggerRightFoot(int no2);  ///< lets the player's whole right leg hit things
    void takePen();                            ///< creates pen and chalk, hidden until somebody writes
    void restoreRagDoll(bool stands);          ///< stands the body up, or lets it fall as a ragdoll
    void followFall();
    /// Replaces the body. Everything held, worn or carried moves to the new one.
    void changeBody(std::string_view model);
    static ObjectRef getLocker(int no2);  ///< the locker for clothes
    static bool isTeacher(int type0);     ///< staff and officers
    static int getMyClassNo(int no2);
    static bool Random(float val);  ///< true with about this probability

    static std::string getName(int no2);   ///< full name, as texts show it
    static std::string getLname(int no2);  ///< given name
    static std::string getFname(int no2);  ///< family name
    void UpdateStatusName();               ///< updates the name over the head
    static std::string getHP(int no2);     ///< health as texts show it: giants have more
    static std::string getHPMax(int no2);
    std::string information0(int no2) const;     ///< what this person can tell about another
    void showTalkText(const std::string& text);  ///< shows a balloon; an empty text hides it
    void exclaim(const std::string& text);       ///< shows a balloon that soon disappears
    void BaloonUpdate();                         ///< places or hides the balloon
    // The player's action lines, help line and message. Each text is only written when it has changed.
    void showActionText(const std::string& text);
    void showActionText1(const std::string& text);
    void showActionText2(const std::string& text);
    void showActionStatic(const std::string& text);
    void showMessage(const std::string& text);
    void playSound(std::string_view clip, float vol = 1);  ///< plays a sound once at this person's place
    void playSoundLoop(std::string_view clip);
    void stopSound();

    /// True if this movement is playing. The answer stays the same for the whole frame.
    bool isAnime(std::string_view name) const;

    // Finding other people. Distances are up to two seconds old; new people count as far away until they are measured.
    void getAllDist();
    float getDistance(int no2) const;
    static float getDistance(int no2, int no3);
    float getDot(int no2) const;  ///< metres ahead of this person; negative behind them
    static float getDot(int no2, int no3);
    bool lookable(int no2, float maxDis) const;  ///< true if the other is in front, within this distance and not hidden
    int GetNearest0(int kind);  ///< slot of the nearest visible person of this kind, or -1; for the kinds see senses.h
    int GetNearest() { return GetNearest0(living); }
    int GetNearestTeacher() { return GetNearest0(staff); }
    int GetNearestHuman() { return GetNearest0(human); }
    int GetNearestHumanDead() { return GetNearest0(humanDead); }
    int GetNearestAll() { return GetNearest0(anybody); }
    void LookNearestCharacter();  ///< glances at a nearby person
    /// Turns to somebody at once. Sitting people don't turn.
    void LookAtNow(int no2);
    void LookAtNow(vec3 target);
    void LookAtNow(ObjectRef target);
    void LookAtNow2(vec3 target);  ///< also turns sitting people
    void LookAtTarget(int no2);    ///< turns the head to a person who comes near
    void LOD();                    ///< chooses the level of detail by distance
    void showBody(bool on);        ///< shows or hides the body with everything worn and carried
    // Parts of `onPose`.
    void glide();
    void useHands();
    void holdHands();
    void turnHead();
    void standOnGround(bool near);
    void floatUp();

    // Walking. Each of these waits until the person has arrived; `runTo` (character/walking.h) only starts the walk.
    void calcPath();  ///< plans the path to the goal in `Walk`
    /// Walks to the goal. If the way is blocked, waits and plans again. Returns false after three tries.
    Routine<bool> walkToGoal();
    Routine<bool> walkTo(ObjectRef thing);       ///< walks to a thing, or beside it by `goalBias`
    Routine<bool> walkNear(vec3 pos);            ///< walks to a point, or beside it by `goalBias`
    Routine<bool> gotoPos(vec3 pos);             ///< walks to exactly this point
    Routine<bool> gotoPosBias(vec3 pos);         ///< walks to a random point near this one, to spread people
    Routine<bool> move(ObjectRef pos);           ///< walks to a thing's exact place, and turns as it is turned
    Routine<bool> move(vec3 pos, quat rot);      ///< walks to a point, and turns to this direction
    void personalSpace();                        ///< spreads out people who were placed on one spot
    void personalSpaceMini();                    ///< spreads people less far, for narrow rooms
    static vec3 getPosWithY(vec3 pos, float y);  ///< `y` metres above this point, never below ground; not used yet
    static bool inSeaWater(int no2);
    float waterDepth() const;  ///< metres of water at the person's place; 0 on land

    // These choose a destination; the caller does the walking.
    vec3 getEscapePos(float dis);             ///< a point away from the danger
    vec3 getEscapePos(vec3 pos0, float dis);  ///< a point to flee to near `pos0`
    vec3 getPosInSight(float dis);            ///< a point in the same room to stroll to
    vec3 getZombieNextPos(float dis);         ///< a point for a zombie to wander to
    void getEscapeGoalPos();                  ///< sets the goal of a person who panics
    void getSeat();                           ///< reserves a free chair as `seat` and `goal`, or this person's own desk

    /// Called when a witness tells this member of staff about a culprit or a body; -1 if there is none.
    void report(int murderNo2, int deadNo2, int talkNo, int reason);
    void leaveScene();  ///< switches the person off, with everything that is shown of them

    // --- npc/
    void newGoal();           ///< starts the activity in `state`
    int dueClub() const;      ///< the club that this person should go to now, or st::none
    void stateCheckUpdate();  ///< sends the person to a lesson when its bell rings
    bool hasLesson() const;   ///< true for students and class teachers who are expected in a lesson now, wherever it is
    /// Starts a school period or event, unless this person doesn't take part.
    void newGoal0(int state, ObjectRef goal);
    Routine<> eventSystem();  ///< runs one activity after the other, as long as each names the next
    /// Gives back everything the person has reserved: seats, stalls, orders. This is the only place for it, also when
    /// somebody dies or leaves.
    void giveBackClaims();
    // Parts that most activities use.
    void goOnWith(int next);                     ///< sets the activity that follows this one
    void pose(std::string_view name, bool on);   ///< starts or ends a lasting pose: "SitDown", "Crouch"
    Routine<> gesture(const char* movement);     ///< plays one movement to its end
    Routine<> scaledWait(float from, float to);  ///< waits a random number of seconds, shorter if the game runs faster
    /// Sits down in the seat's exact place and direction. If somebody else has it, returns false and stays beside it.
    bool sitDown(const Object& seat);
    void standUp();
    Routine<> sayGoodbye();       ///< says goodbye to a nearby person
    ObjectRef getMySeat() const;  ///< the seat at the person's own desk, or in the staff room
    /// Hangs the school bag from this slot (hand or back) beside the desk.
    void hangUpBag(ObjectRef& slot, int& code);
    void takeBag();     ///< puts the school bag on the back, wherever it is
    void putDownBag();  ///< puts the school bag on the floor
    // Activities, named after their states. `npc/activities.cpp` lists which state starts which.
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
    // Hit one of the school's balls: on the soccer field, in the pool, under the baskets.
    void kick();
    void punch();
    void kick2();
    // Parts of activities.
    Routine<> stateKaguChair();        ///< now and then rests on a chair that the player has placed
    Routine<> stateKaguChair2();       ///< a follower rests on such a chair as long as the leader rests
    Routine<> stateGetItemFromDesk();  ///< finds what the player has put into the desk
    Routine<> stateSakura2();          ///< an officer lands the helicopter
    void getFreeTimeGoal();            ///< sets the goal for a break
    static ObjectRef getLockerDoor(int no2);

    // --- player/
    void startPlayer();    ///< the player's part of `onStart`
    void Player();         ///< the player's frame: ground below the feet, actions, needs, footsteps
    void Player2();        ///< the action buttons: chooses the first action that applies
    void PlayerControl();  ///< moves the player by the sticks: walking, running, flying, riding on a person's back
    void drive();          ///< steers a vehicle by the sticks
    void zombieControl();  ///< moves a player who is a zombie
    void aim();            ///< aims the player's gun or throw
    void gunLine(vec3 p1, vec3 p2);  ///< draws the aiming line; two equal points hide it
    void playerStatusUpdate();       ///< updates the status line
    void information(int no2);       ///< writes the panel about a person; -1 empties it
    void GameOver();                 ///< shows the screen after an arrest
    void GameOver0();                ///< stops and disarms the player after the game is over
    void GameOver2();                ///< shows the screen after the player's death
    Routine<> Jump(int no2);
    Routine<> tobibako();                 ///< vaults over the vaulting box in reach
    Routine<> slipDown(ObjectRef chair);  ///< pulls a chair away, also from under a sitting person
    void punchSound();
    void restControls();  ///< closes menus and action lines while the player can't move

    // --- social/
    /// Ends this person's side of a talk. The interrupted activity goes on, unless another one has been requested.
    void stopTalking();
    std::string praise(const Character& other) const;                 ///< romantic only if the two may court each other
    std::string insult(const Character& other) const;                 ///< harmless between adults and students
    std::string answerTo(const Character& other, float value) const;  ///< answers praise (above 0) or an insult
    static std::string lecture();                                     ///< a sentence of a lesson
    Routine<> EmotionMarkMoving(const char* name);  ///< lets "Smile", "Namida" or "Warn" float over the head
    void informationUpdate();  ///< updates who this person likes most and least, and what others think of them
    void sendEval(int no2, float value);             ///< reacts to praise or an insult; changes both people's ratings
    void sendEval0(int no2, float val);              ///< rates somebody silently
    void setReputation(int no2, int no3, float v);   ///< changes what `no2` thinks of `no3`, and shows it
    void setReputation2(int no2, int no3, float v);  ///< changes what `no2` thinks of `no3` without showing it
    void talkNearest();                              ///< starts a talk with a person nearby
    void stopTaklingEachOther();                     ///< ends the talk for both people
    void loverComeOn();                              ///< the player's partner kneels beside the player, if near
    /// Draws onlookers, except for `other`, who takes part. With `flag`, this person's partner is hurt.
    void wow(bool flag, const Character* other = nullptr);

    // --- items/
    void itemEquipRightHand(ObjectRef ob);  ///< puts a thing into the hand
    void itemEquipTorso(ObjectRef ob);      ///< puts a thing on the back, the head or the left hand
    void playerRightHandSetJoint();         ///< lets the player's hand drag a body
    bool isAimWeapon() const;               ///< holds a gun, or flies the helicopter
    bool isPistol() const;                  ///< a one-handed gun
    bool isSwingWeapon() const;             ///< holds a blade or a stick
    void ItemHandToInventry();              ///< moves the thing in the hand to the back; what was there falls down
    void takeInHand(ObjectRef ob);          ///< takes a thing from wherever it is into the empty hand
    void stow(ObjectRef ob);                ///< takes a thing from wherever it is and puts it on the back or the head
    /// Bends down and takes it; what the hand held goes into the bag or onto the back.
    Routine<> itemPickup(ObjectRef ob);
    void itemDelete();  ///< destroys the thing in the hand
    void ItemDrop();    ///< drops the thing in the hand at once
    void ItemDrop2();   ///< drops the thing on the back or the head
    Routine<> ItemDrop(bool throws);
    Routine<> ItemRolling();
    void ItemInventryToHand();          ///< takes the thing on the back into the empty hand; school bags stay there
    static bool unknown(int no2);       ///< masked: nobody recognises this person
    static bool isFoods(ObjectRef ob);  ///< food or a drink
    static bool isBuyFood(int num);     ///< sold in the shops; `num` counts in `foods`

    // --- combat/
    void kill(vec3 forward, float attackpower);
    Routine<> damageMotion(std::string part);  ///< staggers from a hit on this part of the body, and dies; not used yet
    void Heal(int no2);                        ///< brings a dead person back to life
    // Hits by a person on a part of the body: from close range, by a shot from far away, by other people's guns, by an
    // explosion. combat/harm.h lists their differences. `getDamage2b` isn't used yet.
    void getDamage2(int no2, const std::string& parts, vec3 pos, vec3 forward, float attackpower, float damage);
    void getDamage2b(int no2, const std::string& parts, vec3 pos, vec3 forward, float attackpower, float damage);
    void getDamage3(int no2, const std::string& parts, vec3 pos, vec3 forward, float attackpower, float damage);
    void getDamage(int no2, const std::string& parts, vec3 pos, vec3 forward, float attackpower, float damage);
    void setNowMurder();           ///< marks an act of violence for a second, so that witnesses react
    void setNowSwing();            ///< marks a dangerous swing or throw for a second, so that witnesses react
    void clearMurderNo(int no2);   ///< makes everybody forget what this person did
    void setDakkoMotion(int no2);  ///< places a carried person in the carrier's arms or on the back
    void dragConnect(int no2, const std::string& name);  ///< grabs a body by this bone
    void dragDisConnect(int no2);                        ///< lets go of a dragged body
    void makeDeadbodyToExit(int no2);                    ///< removes a body that was sold, buried or burned
    void ZombieModeCheck();                              ///< checks for dangerous zombies or killers nearby
    void makeZombie(int no2);         ///< turns somebody into a zombie after a bite, an injection or bad food
    void RestoreZombie(int no2);      ///< makes a zombie human again
    Routine<> ZombieAttack(int no2);  ///< bites somebody, who then becomes a zombie
    void lostTarget();                ///< a zombie gives up its hunt
    void fire();                      ///< fires the player's gun at the crosshair
    bool heliFire();                  ///< fires from the helicopter; false while it can't
    void AimWeaponOn();               ///< raises the gun, or loads the helicopter's guns
    void AimWeaponOff();              ///< lowers the gun
    void killedVoice();
    void NPCfire(int no2);  ///< shoots at somebody half a second later
    void SakuraFire();      ///< an officer shoots at the culprit
    // Activities: fleeing, dealing with a body, a chase, the cell, a fight.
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
    Routine<> eatFood();  ///< eats the food in the hand
    static bool isDrink(ObjectRef ob);
    void EatOrDrinkSound();  ///< takes one bite or sip, with its sound
    void buySnack();         ///< pays for a random snack, and takes it into the hand
    Routine<> stateGotoToilet();
    Routine<> stateMensToilet();
    Routine<> stateGotoShop();   ///< the school shop
    Routine<> stateGotoShop2();  ///< the shop in town

    // --- costume/
    void AcceEquip(ObjectRef ob);  ///< puts on a hat, ears, a mask ...
    void delayedChange();          ///< saves the player's new look and dresses the player; not used yet
    void removeAcce(const std::string& name);
    void removeOrSetAcce(const std::string& name);  ///< takes it off if it is worn, and puts it on otherwise
    bool isUniform(int no2);                        ///< wears the uniform of the school or the job
    void setSchoolUniform();
    void updateKasa();  ///< opens an umbrella in the rain, and closes it under a roof
    /// Shows an expression for about three seconds. Ignored while another one lasts.
    void smileSakura();
    void angrySakura();
    void sadSakura();
    // These set `emotionFace`, which lasts, and which nothing reads yet.
    void NormalFace();
    void AngryFace();
    void ScaredFace();
    void DeadFace();

    // --- ui/
    /// Shows a short text rising beside the head. Only the player sees it, and only if the event concerns the player.
    void pointText(const std::string& text, uint32_t col, bool concernsPlayer = false);
};

/// The person in this slot. Nothing for -1, an empty slot or a number that is too high.
Ref<Character> person(int slot);
