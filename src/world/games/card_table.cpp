// What one sees of the card game. The rules are in card_rules.h; here people kneel, cards lie and fly, and time passes.
#include <numeric>

#include "character/claims.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/signs.h"
#include "engine/scene/scene.h"
#include "npc/requests.h"
#include "npc/states.h"
#include "player/tps_camera.h"
#include "social/company.h"
#include "ui/texts.h"
#include "world/games/card_rules.h"
#include "world/games/cards.h"

namespace {
ComponentType<trump> type("Trump");

constexpr int self = 0;        ///< the seat of the person at the controls
constexpr float speed = 2.5f;  ///< of cards and thoughts

/// Where the four kneel: round a middle, looking at it.
struct Ring {
    vec3 middle{0};
    float turn = 0;
    static constexpr float radius = 0.75f;
    vec3 place(int seat) const { return middle - yaw(turn + 90 * float(seat)) * vec3(0, 0, radius); }
    float facing(int seat) const { return turn + 90 * float(seat); }
};

/// Can somebody kneel there, and get there from here?
bool isFreeSpot(vec3 from, vec3 spot) {
    vec3 ground;
    return nav::nearest(spot, 0.3f, ground) && std::abs(ground.y - from.y) < 0.3f &&
           flatDistance(nav::walkStraight(from, spot), spot) < 0.15f;
}

/// Before the player if there is room, else a little to the side.
bool findRing(const Character& player, Ring& ring) {
    const vec3 at = player.object().position();
    const float ahead = player.object().angles().y;
    for (int step = 0; step < 24; step++) {
        const float aside = 15 * float((step + 1) / 2) * (step % 2 ? 1.f : -1.f);
        ring = {at + yaw(ahead + aside) * vec3(0, 0, Ring::radius), ahead + aside};
        bool free = true;
        for (int seat = 1; seat < cards::seats; seat++) free = free && isFreeSpot(at, ring.place(seat));
        if (free) return true;
    }
    return false;
}

/// The next three in the cast who can come, and aren't behind a wall. A friend steps out from behind a pillar.
std::vector<Ref<Character>> findMembers(const Character& player) {
    constexpr float reach = 6;
    constexpr vec3 eyes{0, 1.2f, 0};
    const vec3 at = player.object().position();
    std::vector<Ref<Character>> found;
    for (const Ref<Character>& who : Main::chcc) {
        if (found.size() == cards::seats - 1) break;
        if (!who || who->no == player.no || who->type >= zombie || !player.main->canChangeEventNPC(who->no)) continue;
        const vec3 there = who->object().position();
        const bool sees = comesAlong(*who, player) || !lineBlocked(at + eyes, there + eyes);
        if (distance(at, there) <= reach && std::abs(at.y - there.y) < 0.5f && sees) found.push_back(who);
    }
    return found;
}

MeshRef faceOf(int card) {
    static std::array<MeshRef, cards::deck> faces;
    MeshRef& face = faces[size_t(card)];
    if (face) return face;
    constexpr const char* ranks[] = {"A", "2", "3", "4", "5", "6", "7", "8", "9", "10", "J", "Q", "K"};
    constexpr const char* suits[] = {"♠", "♦", "♣", "♥"};
    const bool red = cards::suit(card) % 2 == 1;
    const Paint ink{red ? 0xC8303Au : 0x22252Eu, Surface::marking};
    Mesh mesh;
    mesh.at = glm::mat4_cast(euler(90, 0, 0));
    addSign(mesh, {0, 0.019f, -0.0014f}, {0, 0, -1}, 0.056f, 0.046f, ranks[cards::rank(card) - 1], ink);
    addSign(mesh, {0, -0.023f, -0.0014f}, {0, 0, -1}, 0.05f, 0.038f, suits[cards::suit(card)], ink);
    mesh.board({0, 0, 0.0008f}, {0, 0, 1}, {0, 1, 0}, 0.0656f, 0.0916f, {0x3F62B0, Surface::smooth});  // its back
    return face = meshes::keep(std::move(mesh));
}

/// The colours of somebody's hands.
MaterialRef skinOf(const Character& who) {
    if (!who.skinRender || !who.skinRender->mesh()) return materials::get("fair skin");
    for (const Vertex& v : who.skinRender->mesh()->vertices)
        if (v.surface == Surface::skin) return who.skinRender->material(v.slot);
    return materials::get("fair skin");
}

/// Where a card is to be: on an object, or in the world.
struct Spot {
    ObjectRef on;
    vec3 at{0};
    quat turn{1, 0, 0, 0};
    float size = 1;
};
}  // namespace

struct trump::Table {
    enum class Step { dealing, thinking, laying };
    cards::Round round;
    Ring ring;
    Step step = Step::dealing;
    double until = 0;  ///< when the step ends
    std::array<int, cards::deck> order;
    int dealt = 0;
    std::array<ObjectRef, cards::deck> card;
    std::array<ObjectRef, 2> ownHands;  ///< left and right, behind the own cards
    std::vector<int> laid;              ///< of this trick, the latest last
    std::vector<int> chosen;
    int cursor = 6;
    std::string status, status2;
    std::string advice;  ///< in their place, to whoever has chosen in vain
    struct Guest {
        Ref<Character> who;
        std::unique_ptr<Holding> stays;  ///< once it kneels
        double since = 0;
        Running way;
        bool left = false;
    };
    std::array<Guest, cards::seats> guests;

    void say(std::string text) {
        status2 = std::exchange(status, std::move(text));
        advice.clear();
    }
    std::string nameOf(int seat) const { return Character::getLname(guests[size_t(seat)].who->no); }
    const std::vector<int>& hand(int seat) const { return round.hands[size_t(seat)]; }
    Spot spotOf(int number, const ObjectRef& eye) const;
    Spot inOwnHand(size_t place, const ObjectRef& eye) const;
    float handStep() const;
    void moveCards(const ObjectRef& eye) const;
    void moveHands(const ObjectRef& eye) const;
    void shuffle();
    bool seat(int number);
    void beginTurn();
    void lay(const std::vector<int>& group);
    void think();
    void explain();
    void tellPlace() const;
};

trump::trump() = default;
trump::~trump() = default;

// --- people

namespace {
/// Whoever plays leaves what it did, and of the player's company the others go. Who plays comes along again afterwards.
void gather(Character& player, const std::vector<Ref<Character>>& members) {
    std::vector<Ref<Character>> friends;
    for (Character& who : everybody()) {
        if (!comesAlong(who, player)) continue;
        if (std::ranges::find(members, Ref<Character>(&who)) != members.end())
            friends.emplace_back(&who);
        else
            takeLeave(who, player);
    }
    sendByeBye(player);
    for (const Ref<Character>& who : friends) who->leaderNo = player.no;
    for (const Ref<Character>& who : members) {
        who->giveBackClaims();
        takePose(*who, Pose::stand);
        send(*who, st::idle);
    }
}
}  // namespace

void trump::initGame() {
    Ref<Main> main = object().get<Main>();
    Ref<Character> player = main ? person(main->playerNo) : nullptr;
    if (!player || table_) return;
    const std::vector<Ref<Character>> others = findMembers(*player);
    if (others.size() < cards::seats - 1)
        return player->showTalkText(words("メンバーが\n足りない", "Not enough\n people near"));
    Ring ring;
    if (!findRing(*player, ring)) return player->showTalkText(words("ここは\nせまい", "There's no\n room here"));

    table_ = std::make_unique<Table>();
    Table& table = *table_;
    table.ring = ring;
    table.guests[self].who = player;
    member[self] = player->no;
    for (size_t i = 0; i < others.size(); i++) {
        table.guests[i + 1].who = others[i];
        member[i + 1] = others[i]->no;
    }
    main->MiniGameMode = 1;
    gather(*player, others);
    player->showTalkText("");
    player->object().setRotation(yaw(ring.facing(self)));
    table.guests[self].stays = std::make_unique<Holding>(*player, &Character::wait);
    takePose(*player, Pose::kneel);
    if (Ref<TPSCamera> eye = main->mainCamera ? main->mainCamera->object().get<TPSCamera>() : nullptr)
        eye->horizontalAngle = ring.facing(self), eye->verticalAngle = 12;  // into the others' faces
    table.shuffle();
}

/// Shuffles the cards, and puts them into the middle.
void trump::Table::shuffle() {
    std::iota(order.begin(), order.end(), 0);
    for (size_t i = order.size(); i > 1; i--) std::swap(order[i - 1], order[size_t(randomInt(0, int(i) - 1))]);
    status = words("カードを配っている", "The cards are dealt");
    round = cards::Round(order, randomInt(0, cards::seats - 1));
    for (int number = 0; number < cards::deck; number++) {
        const ObjectRef made = create("trump2/Card", ring.middle);
        made->rename("card " + std::to_string(number));
        createObject("face", made)->add<Renderer>()->setMesh(faceOf(number));
        card[size_t(number)] = made;
    }
    for (size_t side : {0, 1}) {
        ownHands[side] = create(side ? "trump2/right hand" : "trump2/left hand", ring.middle);
        ownHands[side]->get<Renderer>()->setMaterial(0, skinOf(*guests[self].who));
    }
}

void trump::endGame() {
    if (!table_) return;
    const std::unique_ptr<Table> table = std::move(table_);
    member.fill(-1);
    object().get<Main>()->MiniGameMode = 0;
    for (const ObjectRef& card : table->card) ::destroy(card);
    for (const ObjectRef& one : table->ownHands) ::destroy(one);
    for (Table::Guest& guest : table->guests) {
        guest.way.stop();
        guest.stays = nullptr;
        if (!guest.who || !isAlive(*guest.who) || guest.left) continue;
        Character& who = *guest.who;
        who.lookTarget2 = -1;
        takePose(who, Pose::stand);
        who.showTalkText(words("また遊ぼうね", "Let's play\n again soon"));
        if (isPlayer(who)) continue;
        if (who.state == st::idle) who.state = st::freetime;  // else it was asked for something meanwhile
        who.newGoal();
    }
}

/// Keeps somebody at their place; brings them there first. False for who can't play any more.
bool trump::Table::seat(int number) {
    Guest& guest = guests[size_t(number)];
    if (guest.left) return false;
    constexpr float near = 0.25f;
    constexpr double patience = 8;
    const bool lost = !guest.who || !isAlive(*guest.who) || !guest.who->isNoRagDoll || guest.who->type >= zombie ||
                      guest.who->zomFlag || guest.who->isDakkoed >= 0 || isBeyondCall(*guest.who);
    if (lost) {
        guest.left = true;
        guest.way.stop();
        guest.stays = nullptr;
        round.leave(number);
        return false;
    }
    if (guest.stays) {
        if (!guest.who->isPoseDanceAnime) takePose(*guest.who, Pose::kneel);
        return true;
    }
    const vec3 place = ring.place(number);
    if (!guest.since) guest.since = timeNow();
    const bool tooLate = timeNow() - guest.since > patience;
    if (flatDistance(guest.who->object().position(), place) > near && !tooLate) {
        if (guest.way.done()) {
            guest.who->speed = 1.6f;
            guest.way = guest.who->start(
                [](Ref<Character> who, vec3 to) -> Routine<> { co_await who->gotoPos(to); }(guest.who, place));
        }
        return true;
    }
    guest.way.stop();
    guest.who->object().setPose({place.x, guest.who->object().position().y, place.z}, yaw(ring.facing(number)));
    guest.stays = std::make_unique<Holding>(*guest.who, &Character::wait);
    takePose(*guest.who, Pose::kneel);
    return true;
}

// --- cards

/// Half the width of the screen belongs to thirteen cards, clear of the buttons on both sides.
float trump::Table::handStep() const {
    constexpr float ahead = 0.62f, share = 0.63f;
    const float high = 2 * ahead * std::tan(glm::radians(20.f)), wide = high * screen::size().x / screen::size().y;
    return std::min(0.045f, share * wide / 13);
}

Spot trump::Table::inOwnHand(size_t place, const ObjectRef& eye) const {
    constexpr float low = -0.063f, ahead = 0.62f, aside = -0.024f, raised = 0.03f, width = 0.064f;
    const std::vector<int>& own = hand(self);
    const float apart = handStep();
    const bool up = std::find(chosen.begin(), chosen.end(), own[place]) != chosen.end();
    const bool pointed = input::lastUsed() != input::Device::touch && input::lastUsed() != input::Device::mouse &&
                         round.turn == self && step == Step::thinking &&
                         int(place) == std::min(cursor, int(own.size()) - 1);
    return {eye,
            {aside + apart * (float(place) - float(own.size() - 1) / 2),
             low + (up ? raised : 0.f) + (pointed ? 0.012f : 0.f), ahead + 0.0004f * float(place)},
            euler(-90, 0, 0),
            apart / width * 0.97f};
}

/// How high the others hold their cards. Those at the sides hold them a little higher, to be seen over the own hand.
static float heldAt(int seat) { return seat == 2 ? 0.7f : 0.79f; }

void trump::holdCards(const Character& who) const {
    const auto seat = int(std::find(member.begin(), member.end(), who.no) - member.begin());
    if (!table_ || seat == self || seat == cards::seats) return;
    const Table::Guest& guest = table_->guests[size_t(seat)];
    if (!guest.stays || guest.left || table_->hand(seat).empty()) return;
    const float low = heldAt(seat) - 0.085f;
    who.anim->reach(Limb::leftHand, who.object().toWorld({-0.055f, low, 0.25f}));
    who.anim->reach(Limb::rightHand, who.object().toWorld({0.055f, low, 0.25f}));
}

Spot trump::Table::spotOf(int number, const ObjectRef& eye) const {
    const quat level = yaw(ring.turn);
    if (auto found = std::find(order.begin(), order.begin() + dealt, number); found == order.begin() + dealt) {
        const auto below = order.end() - std::find(order.begin(), order.end(), number);
        return {nullptr, ring.middle + level * vec3(-0.25f, 0.01f + 0.0012f * float(below), 0.1f),
                level * euler(0, 0, 180)};
    }
    for (int seat = 0; seat < cards::seats; seat++) {
        const std::vector<int>& held = hand(seat);
        const auto found = std::find(held.begin(), held.end(), number);
        if (found == held.end()) continue;
        const size_t place = size_t(found - held.begin());
        if (seat == self) return inOwnHand(place, eye);
        const Guest& guest = guests[size_t(seat)];
        if (!guest.who || guest.left) return {nullptr, ring.place(seat) + vec3(0, 0.01f, 0), level * euler(0, 0, 180)};
        const float aside = float(place) - float(held.size() - 1) / 2;
        return {ObjectRef(guest.who->object()),
                {0.016f * aside, heldAt(seat) - 0.0008f * aside * aside, 0.3f - 0.002f * float(place)},
                euler(-80, 0, 0) * yaw(3 * aside),
                0.9f};
    }
    const auto found = std::find(laid.begin(), laid.end(), number);
    if (found == laid.end()) return {nullptr, ring.middle - vec3(0, 1, 0)};  // played and swept away
    // The pile stands up towards the player, over the own hand and beside the face behind it.
    const auto place = found - laid.begin(), lastGroup = long(laid.size()) - long(round.pile.size());
    const float aside = place >= lastGroup ? float(place - lastGroup) - float(round.pile.size() - 1) / 2 : 0;
    return {nullptr, ring.middle + level * vec3(0.26f + 0.08f * aside, 0.86f, -0.002f * float(place)),
            level * euler(-80, 0, 0) * yaw(float(number * 37 % 11) - 5), 1.45f};
}

void trump::Table::moveCards(const ObjectRef& eye) const {
    const float share = std::min(1.f, frameTime * speed * 4);
    for (int number = 0; number < cards::deck; number++) {
        const ObjectRef& one = card[size_t(number)];
        if (!one) continue;
        const Spot spot = spotOf(number, eye);
        if (one->parent() != spot.on) one->setParent(spot.on);
        const vec3 at = one->localPosition();
        if (distance(at, spot.at) < 0.0002f && one->localSize().x == spot.size) continue;
        one->setLocalPose(
            blend(at, spot.at, share), glm::slerp(one->localRotation(), spot.turn, share),
            distance(at, spot.at) < 0.002f ? vec3(spot.size) : blend(one->localSize(), vec3(spot.size), share));
    }
}

void trump::Table::moveHands(const ObjectRef& eye) const {
    const size_t count = hand(self).size();
    const float half = handStep() * float(count) / 2;
    for (float side : {-1.f, 1.f}) {
        const ObjectRef& one = ownHands[side > 0];
        if (!one || !eye) continue;
        one->setOn(count > 0 && dealt == cards::deck);
        if (one->parent() != eye) one->setParent(eye);
        const vec3 at(-0.024f + side * std::max(0.03f, half * 0.8f), -0.15f, 0.645f);
        one->setLocalPose(at, euler(0, 0, 14 * side), vec3(0.8f));
    }
}

// --- turns

void trump::Table::beginTurn() {
    step = Step::thinking;
    until = timeNow() + randomFloat(1.5f, 5) * 4 / speed;
    chosen.clear();
    if (round.leads()) laid.clear();
    const int now = round.turn;
    if (now == self) return say(words("あなたの番", "your turn"));
    say(nameOf(now) + words(" 考え中", " thinking"));
    guests[size_t(now)].who->showTalkText(words("考え中", "thinking"));
    for (int seat = 1; seat < cards::seats; seat++)
        if (guests[size_t(seat)].who && seat != now)
            guests[size_t(seat)].who->lookTarget2 = guests[size_t(now)].who->no;
}

void trump::Table::lay(const std::vector<int>& group) {
    if (round.leads()) laid.clear();
    const int seat = round.turn;
    if (!round.play(group)) return;
    laid.insert(laid.end(), group.begin(), group.end());
    const std::string text = cards::names(group);
    const std::string out =
        filled(words("あがり!\n{place}位", "Win! {place}"), {{"place", std::to_string(round.places.size())}});
    say((seat == self ? words("あなた ", "You ") : nameOf(seat) + " ") + text);
    if (seat != self)
        guests[size_t(seat)].who->showTalkText(
            hand(seat).empty() ? out : filled(words("{cards}\n出した", "drop\n{cards}"), {{"cards", text}}));
    else if (hand(self).empty())
        say(out);
    step = Step::laying;
    until = timeNow() + 1;
}

void trump::Table::think() {
    const int seat = round.turn;
    if (const std::vector<int> group = round.choice(randomFloat(0, 1)); !group.empty()) return lay(group);
    round.pass();
    say(nameOf(seat) + words(" パス", " pass"));
    guests[size_t(seat)].who->showTalkText(words("パス", "pass"));
    beginTurn();
}

/// To the person at the controls, whose cards are gone or the last.
void trump::Table::tellPlace() const {
    const auto mine = std::find(round.places.begin(), round.places.end(), self);
    if (mine == round.places.end() && round.places.size() + 1 < cards::seats) return;  // the others have gone
    const Character& player = *guests[self].who;
    if (mine == round.places.begin()) player.main->playSound(Main::se40);
    guests[self].who->showMessage(filled(words("トランプは4人中{place}位でした", "Cards: you took place {place} of 4"),
                                         {{"place", std::to_string(mine - round.places.begin() + 1)}}));
}

void trump::onLateFrame() {
    if (!table_) return;
    Table& table = *table_;
    Ref<Main> main = object().get<Main>();
    if (main && main->pause) {  // a menu is open: nobody plays on behind it
        table.until += frameTime;
        return;
    }
    const Ref<Character>& player = table.guests[self].who;
    const bool away = player && flatDistance(player->object().position(), table.ring.place(self)) > 0.6f;
    const int before = table.round.turn;
    bool complete = true;
    for (int seat = 0; seat < cards::seats; seat++) {
        complete = table.seat(seat) && complete;
        if (seat == self && !complete) return endGame();
    }
    if (away || Main::Auto || Main::isGameOver || !main) return endGame();
    if (table.step == Table::Step::dealing) {
        if (timeNow() >= table.until && table.dealt < cards::deck) {
            table.dealt++;
            table.until = timeNow() + 0.12;
            if (table.dealt == cards::deck) table.beginTurn();
        }
    } else if (table.round.over()) {
        if (timeNow() >= table.until) {
            table.tellPlace();
            return endGame();
        }
    } else if (table.round.turn != before) {
        table.beginTurn();  // whoever was next has gone
    } else if (timeNow() >= table.until) {
        if (table.step == Table::Step::laying)
            table.beginTurn();
        else if (table.round.turn != self)
            table.think();
    }
    const ObjectRef eye = main->mainCamera ? ObjectRef(main->mainCamera->object()) : nullptr;
    table.moveCards(eye);
    table.moveHands(eye);
}

// --- the person at the controls

bool trump::isMyTurn() const {
    return table_ && table_->step == Table::Step::thinking && table_->round.turn == self && !table_->round.over();
}
std::string trump::line() const {
    if (!table_) return "";
    if (!table_->advice.empty()) return table_->advice;
    return table_->status2 + (table_->status2.empty() ? "" : "\n") + table_->status;
}

/// Tells what could be played.
void trump::Table::explain() {
    const auto answers = [&](int card) { return !round.touched({}, card).empty(); };
    const size_t count = round.pile.size();
    if (round.leads())
        advice = words("先に出すカードを選ぼう。\n同じ数字なら、まとめて出せる",
                       "Choose what to play: one card,\nor several of the same number");
    else if (std::ranges::none_of(hand(self), answers))
        advice = words("出せるカードがない。パスしよう", "Nothing in your hand beats that: pass");
    else if (count == 1)
        advice = words("もっと強いカードを1枚選ぼう。\n3が一番弱く、Kの上はA、2",
                       "Choose a higher card.\n3 is the lowest, and above K come A and 2");
    else
        advice = filled(words("もっと強い、同じ数字のカードを{count}枚選ぼう。\n3が一番弱く、Kの上はA、2",
                              "Choose {count} of one number, and higher.\n3 is the lowest, and above K come A and 2"),
                        {{"count", std::to_string(count)}});
}

void trump::dropCard() {
    if (!isMyTurn()) return;
    if (!table_->round.allows(table_->chosen)) return table_->explain();
    table_->lay(std::exchange(table_->chosen, {}));
}

void trump::passCard() {
    if (!isMyTurn() || !table_->round.pass()) return;
    table_->say(words("あなた パス", "You pass"));
    table_->beginTurn();
}

void trump::selectCard(int place) {
    if (!isMyTurn() || place < 0 || place >= int(table_->hand(self).size())) return;
    table_->cursor = place;
    std::vector<int> now = table_->round.touched(table_->chosen, table_->hand(self)[size_t(place)]);
    if (now == table_->chosen) {
        if (std::ranges::find(now, table_->hand(self)[size_t(place)]) == now.end()) table_->explain();
        return;
    }
    table_->chosen = std::move(now);
    table_->advice.clear();
}

bool trump::canPass() const { return isMyTurn() && !table_->round.leads(); }

int trump::cursor() const { return table_ ? std::min(table_->cursor, int(table_->hand(self).size()) - 1) : -1; }
void trump::moveCursor(int by) {
    if (isMyTurn()) table_->cursor = std::clamp(cursor() + by, 0, int(table_->hand(self).size()) - 1);
}

int trump::cardAt(vec2 finger) const {
    const Ref<Camera> eye = table_ ? Camera::main() : nullptr;
    if (!eye) return -1;
    const std::vector<int>& own = table_->hand(self);
    int found = -1;
    for (size_t i = 0; i < own.size(); i++) {
        const Object& card = *table_->card[size_t(own[i])];
        const vec3 low = eye->toScreen(card.toWorld({-0.034f, 0, -0.047f})),
                   high = eye->toScreen(card.toWorld({0.034f, 0, 0.047f}));
        if (finger.x >= std::min(low.x, high.x) && finger.x <= std::max(low.x, high.x) &&
            finger.y >= std::min(low.y, high.y) && finger.y <= std::max(low.y, high.y))
            found = int(i);
    }
    return found;
}
