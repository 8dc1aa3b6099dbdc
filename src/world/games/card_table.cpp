// The course of a card game: people kneel down, play in turn, and announce their moves. card_rules.h has the rules.
#include <numeric>

#include "character/claims.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/requests.h"
#include "npc/states.h"
#include "player/camera/tps_camera.h"
#include "player/stance.h"
#include "social/company.h"
#include "ui/texts.h"
#include "world/games/card_table.h"

using cards::Ring, cards::self;

namespace {
ComponentType<trump> type("Trump");

/// True if somebody can walk straight from here to this spot and kneel there.
bool isFreeSpot(vec3 from, vec3 spot) {
    vec3 ground;
    // Floor more than 0.3 higher or lower is refused, and the straight walk has to end within 0.15
    // of the spot, so one behind a wall fails.
    return nav::nearest(spot, 0.3f, ground) && std::abs(ground.y - from.y) < 0.3f &&
           flatDistance(nav::walkStraight(from, spot), spot) < 0.15f;
}

/// Finds room for the ring of players: in front of the player, or a little to the side.
bool findRing(const Character& player, Ring& ring) {
    const vec3 at = player.object().position();
    const float ahead = player.object().angles().y;
    for (int step = 0; step < 24; step++) {
        // Integer division makes the turns 0, 15, -15, 30, -30 and so on, up to 180 at step 23.
        // The direction closest to the player's view wins, but the ring may end up behind them.
        const float aside = 15 * float((step + 1) / 2) * (step % 2 ? 1.f : -1.f);
        // The middle lies one radius ahead, so ring.place(self) is where the player already
        // stands. That is why the test below starts with seat 1.
        ring = {at + yaw(ahead + aside) * vec3(0, 0, Ring::radius), ahead + aside};
        bool free = true;
        for (int seat = 1; seat < cards::seats; seat++) free = free && isFreeSpot(at, ring.place(seat));
        if (free) return true;
    }
    return false;
}

/// The first three people who can play: free, near, and in sight. Friends of the player count even behind a pillar.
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

}  // namespace

// Both are defined here, where card_table.h makes Table complete: unique_ptr can't destroy an
// incomplete type.
trump::trump() = default;
trump::~trump() = default;

// --- people

namespace {
/// Calls the players away from what they do, and says goodbye to the player's other friends. Friends who play follow
/// the player again afterwards.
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
        who->standUp();
        send(*who, st::idle);
    }
}
}  // namespace

// Sets table_ only after enough people and room are found; from then on onLateFrame runs the game.
// A call during a game does nothing.
void trump::initGame() {
    Ref<Main> main = object().get<Main>();
    Ref<Character> player = main ? person(main->playerNo) : nullptr;
    if (!player || table_) return;
    const std::vector<Ref<Character>> others = findMembers(*player);
    if (others.size() < cards::seats - 1)
        return player->showTalkText(words("メンバーが\n足りない", "Not enough\n people near"));
    getUp(*player);  // the game is played on the floor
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
    // Only the player is settled here. The others have no Holding yet, which tells seat() that
    // they still have to walk to their places.
    table.guests[self].stays = std::make_unique<Holding>(*player, &Character::wait);
    takePose(*player, Pose::kneel);
    if (Ref<TPSCamera> eye = main->mainCamera ? main->mainCamera->object().get<TPSCamera>() : nullptr)
        eye->horizontalAngle = ring.facing(self), eye->verticalAngle = 12;  // shows the others' faces
    table.shuffle();
}

/// Shuffles the cards and puts the deck into the middle.
void trump::Table::shuffle() {
    std::iota(order.begin(), order.end(), 0);
    // Fisher-Yates shuffle: going down from the end, a place swaps with a random one at or before
    // it, so a card once placed isn't moved again.
    for (size_t i = order.size(); i > 1; i--) std::swap(order[i - 1], order[size_t(randomInt(0, int(i) - 1))]);
    status = words("カードを配っている", "The cards are dealt");
    round = cards::Round(order, randomInt(0, cards::seats - 1));
    makeCards();
}

void trump::endGame() {
    if (!table_) return;
    // With table_ emptied first, the game counts as over during the clean-up: isMyTurn() is false
    // and another endGame() returns at once. The table is freed when this method ends.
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
        who.standUp();
        who.showTalkText(words("また遊ぼうね", "Let's play\n again soon"));
        if (isPlayer(who)) continue;
        if (who.state == st::idle) who.state = st::freetime;  // otherwise somebody called them meanwhile
        who.newGoal();
    }
}

/// Brings a player to their seat and keeps them there. False if they can't play any more.
bool trump::Table::seat(int number) {
    // Called again and again by onLateFrame, this takes a guest from walking to kneeling. It is
    // also true while they are still on the way, so the dealing doesn't wait for them.
    Guest& guest = guests[size_t(number)];
    if (guest.left) return false;
    constexpr float near = 0.25f;
    constexpr double patience = 8;
    const bool lost = !guest.who || !isAlive(*guest.who) || !guest.who->isNoRagDoll || guest.who->type >= zombie ||
                      guest.who->zomFlag || guest.who->isDakkoed >= 0 || isBeyondCall(*guest.who);
    if (lost) {
        // Set once and for good. round.leave() can hand the turn to somebody else, which
        // onLateFrame notices by comparing round.turn.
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
    // 0 means that the clock hasn't started. After 8 seconds of walking the guest is put on the
    // place directly, so a blocked way can't keep them from kneeling.
    if (!guest.since) guest.since = timeNow();
    const bool tooLate = timeNow() - guest.since > patience;
    if (flatDistance(guest.who->object().position(), place) > near && !tooLate) {
        if (guest.way.done()) {
            guest.who->speed = 1.6f;
            // The lambda captures nothing, because a coroutine copies its parameters into its own
            // frame, while captures would be gone with the temporary lambda.
            guest.way = guest.who->start(
                [](Ref<Character> who, vec3 to) -> Routine<> { co_await who->gotoPos(to); }(guest.who, place));
        }
        return true;
    }
    // The walk ends before the guest is moved, so that it can't lead them off the seat again.
    guest.way.stop();
    guest.who->object().setPose({place.x, guest.who->object().position().y, place.z}, yaw(ring.facing(number)));
    guest.stays = std::make_unique<Holding>(*guest.who, &Character::wait);
    takePose(*guest.who, Pose::kneel);
    return true;
}

// --- turns

void trump::Table::beginTurn() {
    step = Step::thinking;
    // 1.5 to 5 times 4 / 2.5 gives 2.4 to 8 seconds. This binds the others only: onLateFrame sets
    // the player no limit.
    until = timeNow() + randomFloat(1.5f, 5) * 4 / cards::speed;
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
    // Read before round.play(), which hands the turn on; the messages below are about the one who
    // has just played.
    const int seat = round.turn;
    if (!round.play(group)) return;
    laid.insert(laid.end(), group.begin(), group.end());
    const std::string text = cards::names(group);
    // A seat without cards has been added to places by now, so the size is its place: 1 for the
    // first to finish. The text is used only if the hand is empty.
    const std::string out =
        filled(words("あがり!\n{place}位", "Win! {place}"), {{"place", std::to_string(round.places.size())}});
    // say() moves the former line to status2. After the player's last cards, the second say()
    // therefore shows the win below the cards.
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

/// Tells the player their place, once they have no cards left or are the last.
void trump::Table::tellPlace() const {
    const auto mine = std::find(round.places.begin(), round.places.end(), self);
    if (mine == round.places.end() && round.places.size() + 1 < cards::seats) return;  // the others have left the game
    const Character& player = *guests[self].who;
    if (mine == round.places.begin()) player.main->playSound(Main::se40);
    // Positions in places count from 0: with {2, 0, 3}, seat 0 is at 1 and took place 2. With {2,
    // 1, 3}, find() returns the end, at 3, and the player is fourth.
    guests[self].who->showMessage(filled(words("トランプは4人中{place}位でした", "Cards: you took place {place} of 4"),
                                         {{"place", std::to_string(mine - round.places.begin() + 1)}}));
}

// One frame of the game: the seats, then the reasons to end it, then at most one step of play, and
// last the cards and hands, so that these show the new state.
void trump::onLateFrame() {
    if (!table_) return;
    Table& table = *table_;
    Ref<Main> main = object().get<Main>();
    if (main && main->pause) {  // the game waits while a menu is open
        table.until += frameTime;
        return;
    }
    const Ref<Character>& player = table.guests[self].who;
    const bool away = player && flatDistance(player->object().position(), table.ring.place(self)) > 0.6f;
    // Kept because seat() can change the turn when a guest leaves; the comparison further down
    // then begins the new turn.
    const int before = table.round.turn;
    bool complete = true;
    for (int seat = 0; seat < cards::seats; seat++) {
        // seat() stands left of && so that it runs for each guest, even after one has failed. As
        // seat 0 comes first, `complete` is then the player's own result; without other guests the
        // game goes on.
        complete = table.seat(seat) && complete;
        if (seat == self && !complete) return endGame();
    }
    // endGame() frees what `table` and `player` refer to, so nothing may use them afterwards:
    // hence the return.
    if (away || Main::Auto || Main::isGameOver || !main) return endGame();
    if (table.step == Table::Step::dealing) {
        if (timeNow() >= table.until && table.dealt < cards::deck) {
            table.dealt++;
            table.until = timeNow() + 0.12;
            if (table.dealt == cards::deck) table.beginTurn();
        }
    } else if (table.round.over()) {
        // Asked before the change of turn, so a round that ends because somebody left doesn't
        // begin another turn.
        if (timeNow() >= table.until) {
            table.tellPlace();
            return endGame();
        }
    } else if (table.round.turn != before) {
        table.beginTurn();  // the next player has left the game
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

/// Tells the player what they could play.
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
    // exchange() empties the selection at once; beginTurn() would clear it only after the laying
    // step.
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
        // The selection stayed the same without the touched card, so that card can't be part of a
        // move, and the player is told what can.
        if (std::ranges::find(now, table_->hand(self)[size_t(place)]) == now.end()) table_->explain();
        return;
    }
    table_->chosen = std::move(now);
    table_->advice.clear();
}

bool trump::canPass() const { return isMyTurn() && !table_->round.leads(); }

// The hand shrinks while the stored place stays: 6 with four cards left gives 3. An empty hand
// gives -1.
int trump::cursor() const { return table_ ? std::min(table_->cursor, int(table_->hand(self).size()) - 1) : -1; }
void trump::moveCursor(int by) {
    if (isMyTurn()) table_->cursor = std::clamp(cursor() + by, 0, int(table_->hand(self).size()) - 1);
}
