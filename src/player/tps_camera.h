// The eye of the player: behind the shoulders, where a wall hides nobody.
#pragma once
#include <optional>

#include "engine/scene/component.h"
#include "player/camera/collision/camera_room.h"
#include "player/camera/collision/furniture_at_walls.h"
#include "player/fight_view.h"

class Camera;
class Character;
class Main;

/// The compass from where new games begin, up the way to the school's entrance.
constexpr float towardsSchool = 270;

/// Sits on the main camera. The right stick turns it round a point at the player's head; "/Target" shows where it would
/// be without walls. The sticks turn it at once, while it follows the player's steps softly.
class TPSCamera final : public Component {
public:
    float horizontalAngle = 0;  ///< degrees: where it looks, as a compass
    /// Looks that way from now on, also where the player is taken in the same moment.
    void face(float compass) { horizontalAngle = compass, isFaced = true; }
    float verticalAngle = 5;  ///< degrees: positive ones look down
    float kick = 0;           ///< by which a shot has lifted the view; it comes down by itself
    /// What was ahead when the eye began to come round somebody who drove towards it, or ran into a corner there: until
    /// the left stick points elsewhere, it means the same way as before.
    std::optional<float> keepsAhead;
    float peeks = 0;  ///< degrees that it looks aside round a doorpost for a moment: the left stick doesn't follow that

    void onStart() override;
    void onLateFrame() override;
    bool looksRound() const { return stick != vec2(0); }  ///< does the player turn it in this frame?

private:
    static constexpr float usualTilt = 5;         ///< degrees that it looks down: at what lies ahead, not at the floor
    static constexpr float usualDistance = 3.6f;  ///< the whole figure is seen, and what lies before it
    struct Wish;
    /// One frame of the view.
    struct Shot {
        Ref<Character> player;
        quat view{1, 0, 0, 0}, facing{1, 0, 0, 0};  ///< as the sticks turn it, and as the eye looks
        vec3 orbit{0};                              ///< where the eye would be without walls
        vec3 eyes{0};                               ///< the player's own
    };

    // The first that answers has the frame, see views.cpp.
    using View = bool (TPSCamera::*)(Shot& now);
    static const std::vector<View> views;
    bool title(Shot& now);
    bool drawing(Shot& now);
    bool photoBooth(Shot& now);
    bool follow(Shot& now);
    bool ending(Shot& now);
    bool looks(Shot& now);
    bool talk(Shot& now);
    bool aim(Shot& now);
    bool phone(Shot& now);
    bool miniGame(Shot& now);
    bool selfie(Shot& now);
    bool scope(Shot& now);
    bool ownEyes(Shot& now);
    bool crane(Shot& now);
    bool head(Shot& now);
    bool lesson(Shot& now);
    bool behind(Shot& now);
    // In end_view.cpp.
    static float freeBehind(vec3 middle, float tilt, float heading, float away);
    void goRoundFallen(const Character& player, float away);
    // In talk_view.cpp.
    bool hasAnswered(const Character& player) const;

    bool place(vec3 position, const quat& rotation);  ///< and answers that it did, as the two below
    bool placeInHead(const Character& player, const quat& view);
    bool holdAt(const Shot& now, vec3 position, const quat& rotation);

    Wish wish(const Character& player);
    float roomAbove(vec3 place, float reach);
    static float belowHead(const Character& player);  ///< from the head down to the point that it looks at
    void steer(const Character& player, const Wish& wish);
    void turnBehind(const Character& player);
    void keepAhead(const Character& player);
    void forgetAhead(const Character& player);
    void comeRound(const Character& driver);
    void comeAlong(const Character& player);  ///< at arm's length
    void beginScope(const Character& player);
    void goBeside(const Character& player);
    void showAddressee(const Character& player);
    void rideAlong(const Character& player);
    void riseOverHips(const Character& player);
    void findRoom(const Character& player, vec3 look);
    static constexpr float touching = 0.95f;  ///< metres before the eye: nobody who passes so near is to be seen
    float nearness(const Character& who) const;
    bool seesNoFaceOf(const Character& who) const;
    float patienceWith(const Character& who, vec3 way, float margin) const;
    static bool ridesWheel(const Character& player);
    void showFaces(const Character& player) const;
    void lookThrough(const Character& player, vec3 eye);
    void bowOver(const Character& player, vec3 eye);
    void lookForThings(vec3 eye, vec3 face);
    bool isBeforeBoard(const Character& who) const;
    void thinOut(const Character& player, bool looksOn);
    void hide(std::vector<ObjectRef> things);
    bool movesOn() const;  ///< is a stick used? Then nobody watches any longer how something ends
    vec2 mouse() const;
    static void setSolid(const Character& player, float share);

    Ref<Main> main;
    Ref<Camera> cam;
    ObjectRef target;
    float watched = 0, around = 0;  ///< seconds since a stick was used; degrees that it still goes round the player
    float blind = 0;                ///< seconds that a vehicle has driven towards it
    float pulled = 0;               ///< where the left stick pointed then, in degrees
    bool turnsSeated = false;       ///< a hand has turned the view since the player sat down
    bool comesRound = false;        ///< to the vehicle's back
    float haste = 0;                ///< 0..1: how long the right stick has been at its rim
    vec2 stick{0};                  ///< the right one, or the mouse of who plays with keys, in this frame
    vec3 Offset{0};                 ///< of the point it looks at from the player's feet, calm however the head bobs
    vec3 follows{0};                ///< where it thinks that the feet are
    vec3 before{0};                 ///< where they were a frame ago
    bool inHull = false;            ///< of a car, a boat or a helicopter
    ObjectRef carrier;              ///< bus, tram, ropeway, wheel or animal that takes the player along ...
    float carrierFaces = 0;         ///< ... where that headed a frame ago ...
    bool sitsAboard = false;        ///< ... whether the player sat there then ...
    vec3 placeAboard{0};            ///< ... the player's place there, then ...
    vec3 carried{0};                ///< ... and how far it has taken that since
    float distance = 3;
    CameraRoom room;
    FurnitureAtWalls furniture;
    float bows = 0;        ///< degrees that it looks down farther, from over the player's head
    float overGiants = 0;  ///< metres that a phone is held higher
    float rises = 0;  ///< metres over the player's feet, to look over the hips of those who stand round somebody low
    FightView fight;
    bool holdsPhone = false, takesSelfie = false, looksFar = false;
    float armsWay = 0, armLags = 0;  ///< where the body that takes a selfie looked last; how far the arm is behind it
    Ref<Character> listener;         ///< whom the player talks with, or who still answers
    int talkNo = -1;                 ///< their talk
    float addressed = 0;             ///< seconds that the buttons name somebody, see `showAddressee`
    float aside = 0;                 ///< 0..1: how far the two make room for the talk window
    bool over = false;               ///< the game
    bool isHeldOver = false;         ///< the right stick, since before that
    float endsAt = 0;                ///< the heading from which the end is shown
    vec3 scene{0};                   ///< where that happened
    vec3 carAt{0};                   ///< what carries the player then, in the last frame
    ObjectRef machine;               ///< the crane that is or was just played
    float watches = 0;               ///< seconds that it stays in view
    bool attends = false;            ///< a lesson
    float seesSelf = 0;  ///< 0..1, in a lesson: who looks down does; ears and hats stay out of the lesson itself
    struct Hider {
        Ref<Character> who;
        bool isThin = false;
        float waited = 0;  ///< seconds since that should be otherwise
    };
    std::vector<Hider> hiders;        ///< whoever stands or stood in the way
    std::vector<ObjectRef> undrawn;   ///< in the hands of whoever is too far away to be drawn
    std::vector<ObjectRef> unseen;    ///< all that is hidden: that, in the hands of the thin ones, or round the eye
    std::vector<ObjectRef> inView;    ///< things at the eye, and doors that stand open before the face
    vec3 lookedFrom{0}, lookedTo{0};  ///< eye and face when it was looked for
    vec3 below{0};                    ///< a point under a ceiling,
    float above = 0;                  ///< ... and how far up that is
    bool orbits = false;              ///< in the last frame it looked at the player from outside
    bool fresh = true;                ///< nothing to follow yet: it takes its place at once
    bool isFaced = false;             ///< told where to look since the last frame
};
