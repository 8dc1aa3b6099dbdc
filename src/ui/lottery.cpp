/*
 * Runs a number guessing game with one particular seller. sellsTicket tells whether a game may
 * start, buyTicket places the two face to face, and play leads through the panel, the guess and
 * the server's reply as a coroutine. The panel's buttons reach it only through the fields of Main,
 * which kujiButtonClick sets and play checks once a frame. The time of the next ticket is stored
 * in env1, and each outcome except an interrupted meeting moves it forward.
 */
#include "ui/lottery.h"

#include <charconv>
#include <cstdio>

#include "character/character.h"
#include "character/claims.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/device.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "services/web.h"
#include "town/purse.h"
#include "ui/texts.h"
#include "ui/windows.h"

namespace {
constexpr int price = 500, hour = 3600;

/// Seconds until the next ticket. An impossibly long wait comes from a wrong clock, and counts as none.
int64_t waitingTime(const Main& main) {
    const int64_t left = main.env1.kujiTimer2 - device::seconds();
    // With 1800 seconds left the result is 1800. A time that has passed gives 0, and so does 4000,
    // which is more than the hour that lock sets at most.
    return left > hour ? 0 : std::max<int64_t>(left, 0);
}

bool hasTickets(const Character& player, const Character& seller) {
    return seller.no == player.main->reimuNo && player.money >= price && Main::hasOnline() && device::online();
}
}  // namespace

std::string lotteryLine(const Character& player, const Character& seller) {
    if (!hasTickets(player, seller)) return {};
    const int64_t left = waitingTime(*player.main);
    if (!left) return words("\n宝くじ購入可能", "\nPossible to buy lottery");
    // Whole minutes, rounded down: 119 seconds are shown as 1, and the last minute as 0.
    return filled(words("\n宝くじ購入可まで{minutes}分", "\nLottery can be purchased in {minutes}min"),
                  {{"minutes", std::to_string(left / 60)}});
}

bool sellsTicket(const Character& player, const Character& seller) {
    // isKuji is set on both for the length of a game, so neither can start a second one meanwhile.
    return hasTickets(player, seller) && !waitingTime(*player.main) && !player.isKuji && !seller.isKuji;
}

namespace {
void lock(Main& main, int seconds) {
    main.env1.kujiTimer2 = device::seconds() + seconds;
    main.envSave();
}

// Grows by 100 with each ticket played: after 37 tickets it is 37 * 100 + 2000 = 5700.
int prize(const Main& main) { return main.kujiPrize * 100 + 2000; }

/// Reads "37/5": 37 tickets have been played in the fifth lottery.
void readDraw(Main& main, std::string_view reply) {
    constexpr int most = 1'000'000;
    const auto parts = web::split(reply, "/");
    std::array<int, 2> values{};
    if (parts.size() != 2) return;
    for (size_t i = 0; i < 2; i++) {
        // Cuts off spaces and line breaks at the end. If nothing else is there, npos + 1 is 0 and
        // the text becomes empty, which from_chars rejects below.
        const std::string_view text = parts[i].substr(0, parts[i].find_last_not_of(" \r\n") + 1);
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), values[i]);
        // The whole piece must be a number from 0 to a million. Main's values are only replaced
        // after both pieces have passed, so a bad reply leaves them as they were.
        if (error != std::errc() || end != text.data() + text.size() || values[i] < 0 || values[i] > most) return;
    }
    std::tie(main.kujiPrize, main.kujiLevel) = std::pair(values[0], values[1]);
    const ObjectRef panel = panelNamed("Kuji");
    const ObjectRef shown = panel ? panel->childNamed("Text") : nullptr;
    if (!shown) return;
    shown->get<::Text>()->setText(filled(words("第{number}回宝くじ 1回{price}\n正解番号で{prize}\n通算{count}回",
                                               "{number}th lottery {price}\nCorrect prize {prize}\nchallenge {count}"),
                                         {{"number", std::to_string(main.kujiLevel)},
                                          {"price", priceText(price)},
                                          {"prize", priceText(prize(main))},
                                          {"count", std::to_string(main.kujiPrize)}}));
}

/// True while both stand together and neither has been called away.
struct Meeting {
    Ref<Character> player, seller;
    // The seller's state when the game began. Any other state means that the seller has turned to
    // something else.
    int doing;
    bool goesOn() const {
        constexpr float apart = 2;
        return player && seller && !player->isDead && !seller->isDead && player->isNoRagDoll && seller->isNoRagDoll &&
               seller->state == doing && player->isDakkoed < 0 && seller->isDakkoed < 0 && !Main::isGameOver &&
               distance(player->object().position(), seller->object().position()) < apart;
    }
};

/// Says the result, and pays or takes the money.
void settle(Main& main, Character& player, Character& seller, const std::string& reply) {
    const std::string guess = std::to_string(main.kujiNumber);
    std::string text = words("失敗", "failed");
    // A correct guess adds the prize, and "upper" or "lower" takes the price. Any other reply only
    // says that it failed and moves no money.
    if (reply == "good") {
        player.money += float(prize(main));
        if (seller.anim) seller.anim->trigger("Joy");
        text = filled(words("正解！\n賞金{prize}\nおめでとう", "Correct!\nprize is {prize}"),
                      {{"prize", priceText(prize(main))}});
    } else if (reply == "upper" || reply == "lower") {
        player.money -= price;
        text =
            filled(reply == "upper" ? words("正解は\n{guess}より\nもっと上よ", "The answer \nis upper than \n{guess}")
                                    : words("正解は\n{guess}より\nもっと下よ", "The answer \n is lower than \n{guess}"),
                   {{"guess", guess}});
    }
    seller.showTalkText(text);
}

Routine<> stay(const Meeting& scene, float time) {
    const double end = timeNow() + time;
    while (timeNow() < end && scene.goesOn()) co_await nextFrame();
}

Routine<> play(Meeting scene) {
    // The scene is passed by value, so the coroutine keeps its own references across the frames.
    Main& main = *scene.player->main;
    // The destructor hides the panel on each way out of the block, including the early co_return.
    struct Panel {
        Panel() { Main::SetActive(Main::canvas, "Kuji", true); }
        ~Panel() { Main::SetActive(Main::canvas, "Kuji", false); }
    };
    // Declared outside the player's block, so the seller is held longer. After the result the
    // player is free within 3 seconds, while the seller stays up to 5 more, or until the player
    // has walked off.
    const Holding sellerStays(*scene.seller, &Character::wait), sellerIsBusy(*scene.seller, &Character::isKuji);
    {
        const Holding stays(*scene.player, &Character::wait), isBusy(*scene.player, &Character::isKuji);
        // Must come before the loop, or a press from an earlier game would end this one at once.
        main.kujiGuessed = main.kujiLeft = false;
        {
            const Panel panel;
            const web::Question draw("/kuji.cgi?act=kuji3");
            // The buttons already work while the draw is being fetched. Its answer is read once,
            // and a failed one leaves the panel's text unchanged.
            for (bool read = false; !main.kujiGuessed && !main.kujiLeft; co_await nextFrame()) {
                if (!scene.goesOn()) co_return;
                if (!read && draw.done()) {
                    if (auto reply = draw.answer()) readDraw(main, *reply);
                    read = true;
                }
            }
        }
        if (main.kujiLeft) {
            // Leaving costs nothing, but blocks the next ticket for ten seconds.
            lock(main, 10);
            co_return;
        }
        const web::Question guess("/kuji.cgi?act=kuji&val=" + std::to_string(main.kujiNumber));
        while (!guess.done()) {
            co_await nextFrame();
            if (!scene.goesOn()) co_return;
        }
        const std::string reply = guess.answer().value_or("");
        // A failed request and an empty reply are treated alike: no money changes hands, and the
        // wait is short.
        if (reply.empty()) {
            scene.seller->showTalkText(words("今日はお休みです", "It's closed\n just now"));
            lock(main, 10);
            co_return;
        }
        settle(main, *scene.player, *scene.seller, reply);
        lock(main, hour);
        co_await stay(scene, 3);
    }
    co_await stay(scene, 5);
}
}  // namespace

void buyTicket(Character& player, Character& seller) {
    constexpr float apart = 0.7f;
    const vec3 here = player.object().position(), there = seller.object().position();
    // The player turns first, because the seller's place is 0.7 in front of the player along the
    // new direction.
    player.object().setRotation(lookYaw(there - here, player.object().rotation()));
    seller.object().setPose(nav::walkStraight(there, here + player.object().forward() * apart),
                            lookYaw(here - there, seller.object().rotation()));
    player.start(play({player, seller, seller.state}));
}

void Main::kujiButtonClick(int button) {
    int* digits[] = {&kujiNumber1, &kujiNumber2, &kujiNumber3, &kujiNumber4};
    // Buttons 1 to 4 raise a digit and 5 to 8 lower one. Button 6 gives index 5 % 4 = 1, so it
    // lowers the second digit.
    if (button >= 1 && button <= 8) *digits[(button - 1) % 4] += button <= 4 ? 1 : -1;
    kujiNumber = 0;
    // Each digit stops at 0 and 9 without carrying over. The digits 0, 0, 4, 2 make 42, which is
    // shown as "0042".
    for (int* digit : digits) kujiNumber = kujiNumber * 10 + (*digit = std::clamp(*digit, 0, 9));

    if (button == 9) kujiGuessed = true;
    if (button == 10) kujiLeft = true;
    // Buttons 9 and 10 only set their flag for play and leave the shown number alone.
    if (button > 8) return;
    char text[8];
    std::snprintf(text, sizeof text, "%04d", kujiNumber);
    if (ObjectRef shown = panelNamed("Kuji")->childNamed("Text (1)")) shown->get<::Text>()->setText(text);
}
