// Card games: cards are chosen by touch or with a gamepad's stick. Nothing else is offered at the table.
#include "engine/input/input.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "world/games/cards.h"

namespace {
void touch(trump& game) {
    for (const input::Finger& finger : input::fingers())
        if (finger.phase == input::Finger::Phase::began)
            if (const int place = game.cardAt(finger.position); place >= 0) game.selectCard(place);
}

// Makes the stick work like a key: one push moves the cursor by one card, however long it is held.
// held keeps the last direction between calls, so another step needs a return to the middle or a
// swing to the other side. Readings of 0.3, 0.7 and 0.9 move it once, at 0.7.
void along(const Moment& now, trump& game) {
    constexpr float pushed = 0.5f;
    static int held = 0;
    const float stick = now.main.joystickLx();
    const int way = stick > pushed ? 1 : stick < -pushed ? -1 : 0;
    if (way && way != held) game.moveCursor(way);
    held = way;
}

void play(Moment& now) {
    // game stays null unless MiniGameMode is 1, so in other modes the action returns before it
    // touches the input or the text.
    trump* game = now.main.MiniGameMode == 1 ? now.main.trumpGame.get() : nullptr;
    if (!game) return;
    now.end();
    const bool isMyTurn = game->isMyTurn();
    if (isMyTurn) {
        touch(*game);
        along(now, *game);
    }
    std::string text = game->line();
    if (isMyTurn) text += words("\n(X)えらぶ (A)出す", "\n(X)Choose (A)Play");
    text += game->canPass() ? words("\n(B)パス (R)やめる", "\n(B)Pass (R)Leave") : words("\n(R)やめる", "\n(R)Leave");
    switch (now.offer(text, Main::se22, Moment::Line::lasting)) {
        case 'X':
            // X picks the card under the cursor that along() moves, while touch() picks the
            // touched card directly.
            return game->selectCard(game->cursor());
        case 'A':
            return game->dropCard();
        case 'B':
            return game->passCard();
        case 'R':
            return game->endGame();
    }
}

constexpr Action all[] = {play};
}  // namespace

const Actions actions::cardTable = all;
