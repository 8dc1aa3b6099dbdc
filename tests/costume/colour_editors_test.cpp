/*
 * Presses the buttons of the colour editors as a player would and checks the mixed colours of
 * hair, eyes and clothes. A mixed colour lives in env1 as separate parts, where -1 in the red part
 * means that none is set. The hair test reads the palette of the material in use, so frames run
 * before each look at it.
 */
#include <doctest/doctest.h>

#include "character/character.h"
#include "core/first_day.h"
#include "costume/tubes.h"
#include "engine/render/renderer.h"
#include "engine/ui/widget.h"

TEST_CASE("a mixed hair colour stays when the player changes glasses, until it is reset") {
    FirstDay day;
    Main& main = *day.main;
    main.env1 = {};
    auto hair = [] { return person(2)->myHair->material()->palette; };
    day.frames(3);
    const uint32_t before = hair()[colour::hair];

    main.onButtonClick(1, 23);
    find("/Canvas/HairColor/Color3")->get<Picture>()->rgb = 0xCC6633;
    main.onButtonClick(15, 18);
    // 0xCC is 204, and 204 / 255 gives the 0.80 shown.
    CHECK(find("/Canvas/HairColor/Text")->get<Text>()->text().ends_with("0.80"));
    CHECK(find("/Canvas/HairColor/Text5")->get<Text>()->text().ends_with("0.72"));
    main.onButtonClick(15, 8);  // closed without saving
    day.frames(3);
    CHECK(hair()[colour::hair] == before);
    CHECK(find("/Canvas/TopMenu"));

    main.onButtonClick(1, 23);
    main.onButtonClick(15, 18);
    // From 0.80, six presses bring red to its end, so 0xCC6633 becomes 0xFF6633.
    for (int i = 0; i < 6; i++) main.onButtonClick(15, 2);  // red ends at 1
    main.onButtonClick(15, 7);
    main.onButtonClick(1, 9);  // other glasses keep the hair's colour
    day.frames(3);
    CHECK(hair()[colour::hair] == 0xFF6633);
    CHECK(main.env1.hairR == 1);

    main.onButtonClick(1, 30);
    main.onButtonClick(16, 16 + 23);
    main.onButtonClick(16, 7);
    day.frames(3);
    CHECK(main.env1.eyeR >= 0);
    main.onButtonClick(1, 8);  // choosing an eye from the list replaces the mixed colour
    CHECK(main.env1.eyeR == -1);

    main.onButtonClick(1, 23);
    main.onButtonClick(15, 15);
    day.frames(3);
    CHECK(hair()[colour::hair] == before);
}

TEST_CASE("skirt, cloth and ribbon of a dyeable outfit each get their own colour") {
    FirstDay day;
    Main& main = *day.main;
    main.env1 = {};
    Character& player = *person(2);
    player.sex = player.model = 0;
    player.cosNo = 51;
    main.setupHair(2, 1, false, 0, 0, 0, 51);
    main.onButtonClick(1, 29);
    main.colorEditMode2 = 0;
    // Button 9 moves on to the next part, so each turn must find its red still at -1; after three
    // turns the mode is 0 again.
    float* reds[] = {&main.env1.clothR, &main.env1.clothR2, &main.env1.clothR3};
    for (float* red : reds) {
        CHECK(*red == -1);
        main.onButtonClick(16, 1);
        CHECK(*red >= 0);
        main.onButtonClick(16, 9);
    }
    CHECK(main.colorEditMode2 == 0);
}
