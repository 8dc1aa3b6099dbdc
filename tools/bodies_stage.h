// For studies: people who stand where they are put, and sheets of many small pictures.
#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "character/character.h"
#include "combat/bodies.h"
#include "engine/engine.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"

inline void frames(int count) {
    for (int i = 0; i < count; i++) Engine::frame();
}

/// A text of several lines as one, for printing.
inline std::string oneLine(std::string text) {
    std::replace(text.begin(), text.end(), '\n', '/');
    return text;
}

/// Puts a person somewhere, to stay there.
inline void place(Character& who, vec3 at, float turn = 0) {
    setFree(who);
    if (who.isDead) who.Heal(who.no);
    who.stopAll();
    who.standUp();
    who.wait = true;
    who.state = st::attack;  // nothing frightens people in this state
    who.isGoal = true;
    who.object().setParent(nullptr);
    who.object().setPose(at, yaw(turn));
}

/// Makes the player a girl (0) or a boy (1) in the school uniform.
inline void beOfSex(Character& player, int sex) {
    if (player.sex == sex) return;
    gameManager()->env1.sex = player.sex = sex;
    player.cosNo = sex ? 6 : 1;
    player.changeBody(sex ? "Velmora/m01_h_noRag" : "Velmora/f02_h_noRag");
    frames(3);
}

/// Begins the morning of a weekday, 0 is Monday.
inline void beginDay(Main& main, int weekday) {
    main.day = weekday - 1;
    main.leapTo(clockAt(23, 55));
    while (main.day < weekday) Engine::frame();
    main.leapTo(clockAt(7));
}

struct Sheet {
    int columns, rows;
    std::vector<ObjectRef> cameras;
    void look(vec3 eye, vec3 target, float field = 40) {
        const int n = int(cameras.size());
        const float w = 1.f / float(columns), h = 1.f / float(rows);
        cameras.push_back(createObject("Camera"));
        Ref<Camera> camera = cameras.back()->add<Camera>();
        camera->viewport = {float(n % columns) * w, 1 - float(n / columns + 1) * h, w, h};
        camera->fieldOfView = field;
        camera->depth = 5;
        cameras.back()->setPosition(eye);
        cameras.back()->lookAt(target);
    }
    void take(const std::string& path) {
        const Ref<Camera> covered = gameManager()->mainCamera;  // the sheet's cameras replace it
        if (covered) covered->setEnabled(false);
        Engine::drawOneIn(1);
        frames(1);
        screen::savePicture(path + ".png");
        frames(1);
        Engine::drawOneIn(1000);
        if (covered) covered->setEnabled(true);
    }
    ~Sheet() {
        for (const ObjectRef& camera : cameras) camera->destroy();
    }
};
