#include "ui/quality.h"

#include "core/main_manager.h"
#include "engine/render/screen.h"

/// At the lowest quality the picture is as sharp as the others if the computer is fast enough. Otherwise the world is
/// drawn with a width of 1024 pixels, or fewer without a graphics card. Buttons and texts stay sharp.
void showQuality(Main& main) {
    EnvData& env = main.env1;
    const float enough = screen::byProcessor() ? 832 : 1024;
    if (env.quality == 0) env.shadow = env.outline = false;
    screen::setSharpness(1, env.quality ? 1 : std::min(1.f, enough / std::max(1.f, screen::size().x)));
    screen::setSmoothing(true);
    screen::setShadows(env.shadow);
    screen::setFineShadows(env.quality > 0);
    screen::setLooseHair(env.hairPsysics);
    main.setOutline();
    if (main.shadow) main.shadow->setOn(!env.shadow);
}

void Main::setOutline() { screen::setOutline(env1.outline); }
