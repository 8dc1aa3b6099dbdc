// Prepares what only the player has: texts and windows on the screen, vehicles, and an aim.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "world/rides/vehicles.h"

namespace {
/// Finds a widget even if its panel is closed.
template <class T>
Ref<T> widget(const char* path) {
    ObjectRef found = findAny(path);
    return found ? found->get<T>() : Ref<T>();
}
template <class T>
Ref<T> hiddenWidget(const char* path) {
    Ref<T> found = widget<T>(path);
    if (found) found->setEnabled(false);
    return found;
}
}  // namespace

void Character::startPlayer() {
    if (LR) LR->width = 0.01f;
    if (cc) cc->setEnabled(true);
    myLocker = getLocker(playerNo);
    gunTarget = find("GunTarget");

    mobiles.clear();
    if (main) main->mobilesCC.assign(std::size(vehicles) + 1, nullptr);
    for (const Vehicle& row : vehicles) {
        mobiles.push_back(find(std::string("/Mobiles/") + row.name));
        Ref<Mover> mover = mobiles.back() ? mobiles.back()->get<Mover>() : nullptr;
        if (!mover || !main) continue;
        mover->setEnabled(false);  // until somebody drives the vehicle
        main->mobilesCC[mobiles.size() - 1] = mover;
    }
    mobiles.push_back(nullptr);

    crosshair = hiddenWidget<Picture>("/Canvas/Game/crosshair");
    crosshair2 = hiddenWidget<Picture>("/Canvas/Game/crosshair2");
    PanelImage = hiddenWidget<Picture>("/Canvas/Game/Panel");
    Text = widget<::Text>("/Canvas/Game/Text");
    ActionText = widget<::Text>("/Canvas/Game/ActionText");
    ActionText1 = widget<::Text>("/Canvas/Game/ActionText (1)");
    ActionText2 = widget<::Text>("/Canvas/Game/ActionText (2)");
    ActionStatic = widget<::Text>("/Canvas/Game/ONOFF/ActionStatic");
    StatusText2 = widget<::Text>("/Canvas/Game/StatusText2");
    gameMessage = widget<::Text>("/Canvas/Game/Message");
    for (const Ref<::Text>& line : {Text, ActionText, ActionText1, ActionText2, ActionStatic, gameMessage})
        if (line) line->setText("");
}
