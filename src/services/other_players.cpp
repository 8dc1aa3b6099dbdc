#include "services/other_players.h"

#include <charconv>

#include "character/bystanders.h"
#include "character/everybody.h"
#include "character/privacy.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/kinds.h"
#include "services/web.h"
#include "ui/dialog.h"
#include "ui/texts.h"
#include "ui/windows.h"

using std::literals::operator""sv;

namespace {
constexpr std::string_view record = "/share.cgi?act="sv;

std::string openName(const Main& main) {
    for (auto& [panel, field] : {std::pair("Ghost", main.GhostNameField), std::pair("Chat", main.ChatNameField)})
        if (field && isOpen(panel)) return web::plainName(field->text);
    return {};
}

/// The player's name and number. Server and games cut it to 32 letters, so a long name is cut first.
std::string idOf(const Main& main, std::string_view name) {
    constexpr size_t longest = 28;
    return web::plain(name, longest, "<>,") + ":" + main.env1.uniqueStr;
}

bool isOwn(const Main& main, std::string_view id) { return id.ends_with(":" + main.env1.uniqueStr); }
}  // namespace

std::string onlineId(const Main& main) {
    const bool open = isOpen("Ghost") || isOpen("Chat");
    return open ? idOf(main, openName(main)) : "";
}

// --- sending this player's place

namespace {
std::string tenth(float value) {
    char text[48];
    return {text, std::to_chars(text, std::end(text), value, std::chars_format::fixed, 1).ptr};
}

std::string placeRecord(const Character& player) {
    const vec3 at = player.object().position();
    const float facing = std::fmod(player.object().angles().y + 360, 360.f);
    std::string text;
    for (float value : {at.x, at.y, at.z, facing}) text += tenth(value) + ",";
    const int held = player.holdItem ? itemCode(player.holdItem->name().text()) : -1;
    for (int value : {player.sex, player.hairNo, player.cosNo, player.megane, held})
        text += std::to_string(value) + ",";
    return text + tenth(player.speed);
}

Routine<> tell(std::string query) {
    if (co_await web::ask(std::move(query)) || !isOpen("Ghost")) co_return;
    tellPlayer(words("ほかの人に届きません", "Can't reach the others"));
}
}  // namespace

void Main::webPosSendNow(const std::string& name) {
    const Ref<Character> player = person(playerNo);
    if (!player) return;
    if (privacyOf(*player) != Privacy::none) {
        if (isOpen("Ghost")) tellPlayer(words("ここからは知らせません", "Nobody is told of this place"));
        return;
    }
    start(tell(std::string(record) + "pos&no=" + std::to_string(env1.chatRoomNo) +
               "&val=" + web::escape(idOf(*this, name)) + "<>" + web::escape(placeRecord(*player))));
}

// --- showing the other players

namespace {
/// Part of a ghost, which stands for another player online. Keeps their name and place.
class Friend final : public Component {
public:
    vec3 sentPlace{0};  ///< the last place received; while it doesn't change, the ghost stays where it is
    Ref<Label> name;

    void onStart() override {
        figure = object().get<Figure>();
        usual = figure ? figure->solid : 1;
    }
    /// Shows the name in front of everything while the player is within 3 m. The ghost fades out when the camera is
    /// closer than 2 m, as people do.
    void onFrame() override {
        constexpr float near = 3, gone = 1, whole = 2;
        const Ref<Character> player = person(Character::playerNo);
        if (!name || !figure || !player) return;
        name->alwaysInFront = distance(object().position(), player->object().position()) < near;
        if (!player->cameraTransform) return;
        const float share =
            glm::smoothstep(gone, whole, flatDistance(object().position(), player->cameraTransform->position()));
        figure->solid = usual * share;
        name->opacity = share;
    }

private:
    Ref<Figure> figure;
    float usual = 1;  ///< opacity of the ghost's model, which is slightly transparent
};
ComponentType<Friend> friendType("Friend");
}  // namespace

void Main::makeGhosts() {
    for (size_t i = 0; i < size_t(env1.ghostMax); i++) {
        if (netGhost[i]) continue;
        netGhost[i] = create("Velmora/netGhost");
        netGhostName[i] = netGhost[i]->getBelow<Label>(true);
        netGhost[i]->add<Friend>()->name = netGhostName[i];
        netGhostIsItemHave[i] = 0;
        netGhost[i]->setOn(false);  // hidden until the server names a player for it
    }
}

namespace {
/// What the server tells of another player.
struct Place {
    std::string label;
    vec3 at;
    float facing;
    std::optional<int> item;
};

template <class T>
std::optional<T> number(std::string_view text) {
    T value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

/// Reads a line such as "Anna:x7F>12.5,0.0,-3.1,90.0,...": name and id, then x, y, z and yaw.
std::optional<Place> readPlace(std::string_view line) {
    constexpr float worldEnd = 2000, highest = 300;
    const auto parts = web::split(line, ">");
    if (parts.size() < 2) return std::nullopt;
    const auto fields = web::split(parts[1], ",");
    if (fields.size() < 4) return std::nullopt;
    std::array<float, 4> values;
    for (size_t i = 0; i < 4; i++) {
        const std::optional<float> value = number<float>(fields[i]);
        if (!value || !(std::abs(*value) < (i == 1 ? highest : worldEnd))) return std::nullopt;
        values[i] = *value;
    }
    Place place{web::plainName(parts[0]), vec3(values[0], values[1], values[2]), values[3], {}};
    if (fields.size() > 8) place.item = number<int>(fields[8]);
    return place;
}

/// The floor below a place that was sent, whatever its height. In water a ghost stands up to its neck.
std::optional<vec3> floorBelow(vec3 at) {
    constexpr float knees = 0.6f, deepest = 400, neck = -1.6f;
    const Hit floor = castRay(at + vec3(0, std::max(knees, knees - at.y), 0), {0, -1, 0}, deepest);
    if (!floor) return {};
    return vec3(at.x, std::max(floor.point.y, neck), at.z);
}

/// Is nobody within `apart` metres of `at`? People who lie or bow low need more room. Of the ghosts, only those with a
/// lower number count.
bool isClear(const Main& main, size_t ghost, vec3 at, float apart) {
    constexpr float storey = 2, nearby = 3, low = 1, beforeLow = 1.6f;
    auto isWithin = [&](vec3 other, float room) {
        return flatDistance(other, at) < room && std::abs(other.y - at.y) < storey;
    };
    auto isThere = [&](vec3 other) { return isWithin(other, apart); };
    for (const Character& who : everybody()) {
        if (isThere(who.object().position())) return false;
        if (!isWithin(who.object().position(), nearby) || !who.anim || !who.playerHead) continue;
        const vec3 head = who.playerHead->position();
        if (head.y - who.object().position().y > low) continue;
        if (isWithin(head, isBentLow(who) ? beforeLow : apart)) return false;
        for (Bone foot : {Bone::leftFoot, Bone::rightFoot})
            if (const ObjectRef bone = who.anim->bone(foot); bone && isThere(bone->position())) return false;
    }
    for (size_t i = 0; i < ghost; i++)
        if (main.netGhost[i] && main.netGhost[i]->isOn() && isThere(main.netGhost[i]->position())) return false;
    return true;
}

/// Where a ghost stands. If somebody stands at the place that was sent, it's a free place nearby: many players are at
/// the same seat, or where the game starts.
std::optional<vec3> standingPlace(const Main& main, size_t number, vec3 sent) {
    constexpr float apart = 0.6f, inIt = 0.3f, farthest = 4, ring = 0.35f, turn = 30;
    constexpr vec3 breast(0, 1.2f, 0);
    Object& ghost = *main.netGhost[number];
    const bool stays = std::exchange(ghost.get<Friend>()->sentPlace, sent) == sent && ghost.isOn();
    if (stays && isClear(main, number, ghost.position(), inIt)) return ghost.position();

    const std::optional<vec3> floor = floorBelow(sent);
    if (!floor) return {};
    for (float away = 0; away < farthest; away += away == 0 ? 2 * ring : ring)
        for (float angle = 0; angle < 360; angle += away == 0 ? 360 : turn) {
            const std::optional<vec3> wish = floorBelow(*floor + yaw(angle) * vec3(0, 0, away));
            vec3 place;  // on the navigation mesh, so not on a chair or a bed
            if (wish && nav::nearest(*wish, ring / 2, place) && isClear(main, number, place, apart) &&
                !lineBlocked(*floor + breast, place + breast))
                return place;
        }
    return isClear(main, number, *floor, apart) ? floor : std::nullopt;
}

/// Shows a ghost for each line of the server's reply, but none for this player. Ghosts without a line are hidden.
void showGhosts(Main& main, std::string_view reply) {
    auto lines = web::split(reply, "\n");
    std::erase_if(lines, [&](std::string_view line) { return isOwn(main, line.substr(0, line.find('>'))); });
    for (size_t i = 0; i < main.netGhost.size(); i++) {
        const ObjectRef ghost = main.netGhost[i];
        if (!ghost) continue;
        const std::optional<Place> place = i < lines.size() ? readPlace(lines[i]) : std::nullopt;
        std::optional<vec3> at = place ? standingPlace(main, i, place->at) : std::nullopt;
        if (at && privacyAt(*at) != Privacy::none) at.reset();
        // The animation runs only until the ghost is in its pose. After that it stands still, which costs next to
        // nothing.
        if (Ref<Animator> anim = ghost->getBelow<Animator>(true)) anim->setEnabled(!ghost->isOn());
        if (ghost->isOn() != at.has_value()) ghost->setOn(at.has_value());
        if (!at) continue;
        ghost->setPose(*at, yaw(place->facing));
        if (main.netGhostName[i]) main.netGhostName[i]->setText(place->label);
        if (place->item) main.netGhostIsItemHave[i] = *place->item;
    }
}
}  // namespace

Routine<> Main::UserUpdate() {
    while (true) {
        co_await seconds(5);
        const int room = env1.chatRoomNo;
        const auto reply = co_await web::ask(std::string(record) + "user&no=" + std::to_string(room));
        if (reply && room == env1.chatRoomNo) showGhosts(*this, *reply);
    }
}

// --- gifts

namespace {
constexpr int lastGift = 12;  ///< the last index of `Main::foods` that every version of the game accepts

bool isGift(const Main& main, const ObjectRef& thing) {
    const int code = thing ? main.getItemNo(thing->name().text()) : -1;
    return code >= 0 && code <= lastGift;
}

Routine<> handOver(Main& main, std::string target) {
    const Ref<Character> player = person(main.playerNo);
    const ObjectRef food = player->holdItem;
    const std::string name = openName(main);
    main.givenFood = food;
    const auto reply = co_await web::ask(std::string(record) + "set&val=" + web::escape(onlineId(main)) + "<>" +
                                         web::escape(target) + "<>" + web::escape("give," + food->name().text()));
    main.givenFood = nullptr;
    if (!player || !food) co_return;
    if (!reply) {
        player->showMessage(words("渡せなかった", "It could not be handed over"));
    } else if (player->holdItem == food) {
        player->holdItem = nullptr;
        player->isItemHave = -1;
        destroy(food);
        main.webPosSendNow(name);  // tells the others that the hand is empty
    }
}
}  // namespace

int ghostToGive(const Main& main, const Character& player) {
    constexpr float reach = 0.7f;
    if (!isGift(main, player.holdItem) || onlineId(main).empty()) return -1;
    int nearest = -1;
    float least = 2 * reach;
    for (size_t i = 0; i < main.netGhost.size(); i++) {
        const ObjectRef& ghost = main.netGhost[i];
        if (!ghost || !ghost->isOn() || !main.netGhostName[i] || main.netGhostName[i]->text().empty() ||
            main.netGhostIsItemHave[i] != -1)
            continue;
        const float away = distance(ghost->position(), player.object().position());
        const bool isBehind = player.object().toLocal(ghost->position()).z < 0;
        if (const float rank = away + (isBehind ? reach : 0); away <= reach && rank < least)
            least = rank, nearest = int(i);
    }
    return nearest;
}

void giveToGhost(Main& main, int ghost) { main.start(handOver(main, main.netGhostName[size_t(ghost)]->text())); }

namespace {
struct Gift {
    std::string line, giver;
    size_t food;  ///< index in `Main::foods`
};

/// The gifts for this player that haven't been taken yet. A line looks like "giver<>receiver<>give,Cola".
std::vector<Gift> newGifts(const Main& main, std::string_view reply) {
    std::vector<Gift> found;
    std::vector<std::string> known = main.giftsTaken;
    for (std::string_view line : web::split(reply, "\n")) {
        const auto parts = web::split(line, "<>");
        if (parts.size() < 3 || !isOwn(main, parts[1])) continue;
        const auto action = web::split(parts[2], ",");
        const int code = action.size() > 1 && action[0] == "give" ? main.getItemNo(action[1]) : -1;
        if (code < 0 || code > lastGift) continue;
        if (auto taken = std::find(known.begin(), known.end(), line); taken != known.end())
            known.erase(taken);
        else
            found.push_back({std::string(line), web::plainName(parts[0]), size_t(code)});
    }
    return found;
}

void take(Main& main, Character& player, const Gift& gift) {
    const ObjectRef food = create("foods/" + main.foods[gift.food]);
    player.takeInHand(food);
    player.showMessage(
        filled(words("{name}より{thing}を受け取った", "{name} gives {thing} to you"),
               {{"name", gift.giver.empty() ? words("名無し", "noname") : gift.giver}, {"thing", thingName(food)}}));
    main.giftsTaken.push_back(gift.line);
}

/// Asks the server to clear this player's gifts. It clears all at once, so this is called only when none is left to
/// take. Gifts taken are remembered until the server has answered, or the player would get them twice.
Routine<> clearGifts(Main& main, std::string id) {
    if (main.giftsTaken.empty() || id.empty()) co_return;
    const auto reply = co_await web::ask(std::string(record) + "unset&val=" + web::escape(id));
    if (reply) main.giftsTaken.clear();
}

/// Clears the gifts when the panel closes, but only if the player has taken all. The others are there the next time.
Routine<> leaveGifts(Main& main, std::string id) {
    if (main.giftsTaken.empty()) co_return;
    const auto reply = co_await web::ask(std::string(record) + "cmd");
    if (reply && newGifts(main, *reply).empty()) co_await clearGifts(main, std::move(id));
}
}  // namespace

Routine<> Main::CmdUpdate() {
    while (true) {
        co_await seconds(4);
        const auto reply = co_await web::ask(std::string(record) + "cmd");
        const Ref<Character> player = person(playerNo);
        const std::string id = onlineId(*this);
        if (!reply || !player || id.empty()) continue;
        const std::vector<Gift> gifts = newGifts(*this, *reply);
        if (gifts.empty())  // never right after taking a gift: another one may have come meanwhile, and would be lost
            co_await clearGifts(*this, id);
        else if (!player->holdItem)
            take(*this, *player, gifts[0]);
    }
}

void Main::chatOff() {
    if (iOS) return;
    if (isOpen("Chat") || isOpen("Ghost")) {
        start(leaveGifts(*this, onlineId(*this)));
        env1.chatUserName = openName(*this);
        envSave();
    }
    for (Running* routine : {&cmdRoutine, &chatRoutine, &ghostRoutine}) routine->stop();
    for (size_t i = 0; i < netGhost.size(); i++) {
        destroy(std::exchange(netGhost[i], nullptr));
        netGhostName[i] = nullptr;
    }
}
