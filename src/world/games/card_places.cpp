// Where each card of the floor game is: in a hand, on the pile, or moving. Also places the hands that hold them.
#include "character/character.h"
#include "costume/own_hands.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/signs.h"
#include "engine/scene/scene.h"
#include "world/games/card_table.h"

using cards::Spot, cards::self;

namespace {
// Builds the mesh of a card, 0 to 51, on first use and keeps it for later tables. For card 7 the
// rank is 7 / 4 + 1 = 2 and the suit is 7 % 4 = 3, which gives a red 2 of hearts.
MeshRef faceOf(int card) {
    static std::array<MeshRef, cards::deck> faces;
    MeshRef& face = faces[size_t(card)];
    if (face) return face;
    constexpr const char* ranks[] = {"A", "2", "3", "4", "5", "6", "7", "8", "9", "10", "J", "Q", "K"};
    constexpr const char* suits[] = {"♠", "♦", "♣", "♥"};
    const bool red = cards::suit(card) % 2 == 1;
    const Paint ink{red ? 0xC8303Au : 0x22252Eu, Surface::marking};
    Mesh mesh;
    // The card is drawn upright and then turned to lie flat, its width along x and its height
    // along z. cardAt() relies on this when it takes the corners.
    mesh.at = glm::mat4_cast(euler(90, 0, 0));
    addSign(mesh, {0, 0.019f, -0.0014f}, {0, 0, -1}, 0.056f, 0.046f, ranks[cards::rank(card) - 1], ink);
    addSign(mesh, {0, -0.023f, -0.0014f}, {0, 0, -1}, 0.05f, 0.038f, suits[cards::suit(card)], ink);
    mesh.board({0, 0, 0.0008f}, {0, 0, 1}, {0, 1, 0}, 0.0656f, 0.0916f, {0x3F62B0, Surface::smooth});  // its back
    return face = meshes::keep(std::move(mesh));
}
}  // namespace

void trump::Table::makeCards() {
    for (int number = 0; number < cards::deck; number++) {
        // The cards start in one place; moveCards() later brings them to their spots. Each number
        // stays tied to the same object for good.
        const ObjectRef made = create("trump2/Card", ring.middle);
        made->rename("card " + std::to_string(number));
        createObject("face", made)->add<Renderer>()->setMesh(faceOf(number));
        card[size_t(number)] = made;
    }
    // Index 0 is the left hand and 1 the right one, the same order that moveHands() uses. The
    // player's seat must be filled by now, since their looks are used for drawing.
    for (size_t side : {0, 1}) {
        ownHands[side] = createObject("own hand");
        const Ref<Renderer> hand = ownHands[side]->add<Renderer>();
        hand->castsShadow = false;
        drawHandOf(*guests[self].who, side ? 1 : -1, *hand);
    }
}

/// Distance between the cards in the player's hand. Thirteen cards take less than two thirds of the screen, clear of
/// the buttons at both sides.
float trump::Table::handStep() const {
    constexpr float ahead = 0.62f, share = 0.63f;
    // Size of the view at the cards' distance, for a camera that opens 40 degrees from top to
    // bottom. At 16:9 it is 0.45 high and 0.80 wide, so the step is 0.63 * 0.80 / 13 = 0.039.
    // Wider screens end at the limit of 0.045.
    const float high = 2 * ahead * std::tan(glm::radians(20.f)), wide = high * screen::size().x / screen::size().y;
    return std::min(0.045f, share * wide / 13);
}

Spot trump::Table::inOwnHand(size_t place, const ObjectRef& eye) const {
    constexpr float low = -0.063f, ahead = 0.62f, aside = -0.024f, raised = 0.03f, width = 0.064f;
    const std::vector<int>& own = hand(self);
    const float apart = handStep();
    const bool up = std::find(chosen.begin(), chosen.end(), own[place]) != chosen.end();
    // The cursor is shown for devices that don't point by themselves, while the player has to
    // choose. It may lie beyond the end after cards were played, so it is held at the last card.
    const bool pointed = input::lastUsed() != input::Device::touch && input::lastUsed() != input::Device::mouse &&
                         round.turn == self && step == Step::thinking &&
                         int(place) == std::min(cursor, int(own.size()) - 1);
    // The row is centred: of 13 cards, the first is 6 steps left of the middle. Each card lies
    // slightly farther away than the one before, which keeps their faces from flickering into each
    // other. The size follows the step, so that neighbours stay just clear of each other even on
    // narrow screens.
    return {eye,
            {aside + apart * (float(place) - float(own.size() - 1) / 2),
             low + (up ? raised : 0.f) + (pointed ? 0.012f : 0.f), ahead + 0.0004f * float(place)},
            euler(-90, 0, 0),
            apart / width * 0.97f};
}

/// Height at which opponents hold their cards. Those at the sides hold them higher, visible above the player's hand.
static float heldAt(int seat) { return seat == 2 ? 0.7f : 0.79f; }

void trump::holdCards(const Character& who) const {
    // Somebody who isn't at the table gets the number one past the last seat, which the next line
    // sorts out.
    const auto seat = int(std::find(member.begin(), member.end(), who.no) - member.begin());
    if (!table_ || seat == self || seat == cards::seats) return;
    const Table::Guest& guest = table_->guests[size_t(seat)];
    if (!guest.stays || guest.left || table_->hand(seat).empty()) return;
    // The hands grip below the middle of the cards, so they have to follow the same height that
    // spotOf() uses.
    const float low = heldAt(seat) - 0.085f;
    who.anim->reach(Limb::leftHand, who.object().toWorld({-0.055f, low, 0.25f}));
    who.anim->reach(Limb::rightHand, who.object().toWorld({0.055f, low, 0.25f}));
}

Spot trump::Table::spotOf(int number, const ObjectRef& eye) const {
    const quat level = yaw(ring.turn);
    // The first `dealt` cards of the order have left the deck. This test must come before the
    // hands, because a Round puts the whole deck into the hands at once, while the table shows the
    // dealing card by card.
    if (auto found = std::find(order.begin(), order.begin() + dealt, number); found == order.begin() + dealt) {
        // Counts the cards from this one to the end of the order, so the next card to be dealt
        // lies on top. The last one has 1 and lies lowest.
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
        // The cards of a guest who is gone lie face down on their place, since there is no body
        // left to hold them.
        if (!guest.who || guest.left) return {nullptr, ring.place(seat) + vec3(0, 0.01f, 0), level * euler(0, 0, 180)};
        const float aside = float(place) - float(held.size() - 1) / 2;
        // A fan in the guest's own space: cards away from the middle sit lower and tilt outwards.
        // With five cards, the outer ones are 2 steps aside, 0.0032 lower and turned by 6 degrees.
        return {ObjectRef(guest.who->object()),
                {0.016f * aside, heldAt(seat) - 0.0008f * aside * aside, 0.3f - 0.002f * float(place)},
                euler(-80, 0, 0) * yaw(3 * aside),
                0.9f};
    }
    const auto found = std::find(laid.begin(), laid.end(), number);
    if (found == laid.end()) return {nullptr, ring.middle - vec3(0, 1, 0)};  // played and swept away
    // The pile stands upright, facing the player, above their hand and beside the face behind it.
    const auto place = found - laid.begin(), lastGroup = long(laid.size()) - long(round.pile.size());
    // The last group is spread out, a pair by half a step to each side, while older cards stay in
    // the middle. This needs the pile to be the tail of `laid`. With an empty pile, no card counts
    // as part of the last group.
    const float aside = place >= lastGroup ? float(place - lastGroup) - float(round.pile.size() - 1) / 2 : 0;
    // The small tilt depends on the card's number alone, so it stays the same from frame to frame.
    // Card 10 gives 370 % 11 - 5 = 2 degrees.
    return {nullptr, ring.middle + level * vec3(0.26f + 0.08f * aside, 0.86f, -0.002f * float(place)),
            level * euler(-80, 0, 0) * yaw(float(number * 37 % 11) - 5), 1.45f};
}

void trump::Table::moveCards(const ObjectRef& eye) const {
    // Cards cover a share of the remaining way, so they slow down as they arrive. The limit of 1
    // keeps a long frame from carrying them past the spot.
    const float share = std::min(1.f, frameTime * cards::speed * 4);
    for (int number = 0; number < cards::deck; number++) {
        const ObjectRef& one = card[size_t(number)];
        if (!one) continue;
        const Spot spot = spotOf(number, eye);
        if (one->parent() != spot.on) one->setParent(spot.on);
        // Read after the change of parent, because the spot is given in the new parent's space.
        const vec3 at = one->localPosition();
        if (distance(at, spot.at) < 0.0002f && one->localSize().x == spot.size) continue;
        // Within 2 millimetres the size is set exactly instead of blended. Otherwise the test for
        // equal size above might not be met, and a card at rest would be moved on and on.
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
        // The hands move apart with the row but keep a least distance for the last few cards. They
        // are farther from the eye than the cards, which therefore cover them.
        const vec3 at(-0.024f + side * std::max(0.03f, half * 0.8f), -0.15f, 0.645f);
        one->setLocalPose(at, euler(0, 0, 14 * side), vec3(0.8f));
    }
}

int trump::cardAt(vec2 finger) const {
    const Ref<Camera> eye = table_ ? Camera::main() : nullptr;
    if (!eye) return -1;
    const std::vector<int>& own = table_->hand(self);
    // Gives a place in the hand, not a card number, or -1 for none. The search goes on after a
    // hit, so where two areas overlap, the later card wins.
    int found = -1;
    for (size_t i = 0; i < own.size(); i++) {
        const Object& card = *table_->card[size_t(own[i])];
        // Two opposite corners are enough because the player's cards stand upright before the
        // camera. Which of them ends up left or lower on the screen is left open, hence the min
        // and max below.
        const vec3 low = eye->toScreen(card.toWorld({-0.034f, 0, -0.047f})),
                   high = eye->toScreen(card.toWorld({0.034f, 0, 0.047f}));
        if (finger.x >= std::min(low.x, high.x) && finger.x <= std::max(low.x, high.x) &&
            finger.y >= std::min(low.y, high.y) && finger.y <= std::max(low.y, high.y))
            found = int(i);
    }
    return found;
}
