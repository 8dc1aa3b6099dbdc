#include "player/camera/tps_camera.h"

#include "character/character.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "engine/render/figure.h"
#include "engine/render/screen.h"
#include "engine/ui/labels.h"
#include "world/rides/rides.h"

namespace {
ComponentType<TPSCamera> type("TPSCamera");

/// The player's face before the school. The title has no player yet.
Framing title() {
    const float shape = screen::size().x / screen::size().y;
    return {.position = {-72, 1.2f,
                         shape >= 2     ? 22.36f
                         : shape < 1.5f ? 22.65f
                                        : 22.5f},
            .rotation = euler(3.4f, -253, 0)};
}
}  // namespace

void TPSCamera::onStart() {
    cam = object().get<Camera>();
    main = gameManager();
    target = find("/Target");
}

Shot TPSCamera::shotOf(Character& player) {
    return {.player = player,
            .camera = *cam,
            .last = shown_,
            .look = *this,
            .target = follow_,
            .turn = turn_,
            .fight = fight_,
            .desired = desired_,
            .partner = partner_};
}

/// Keeps names and words off the faces of the player and the person the player speaks with.
void TPSCamera::showFaces(const Character& player) const {
    constexpr float radius = 0.15f, ownEyes = 0.5f;
    auto show = [&](const Character& who) {
        const vec3 face = who.playerHead ? who.playerHead->position() : facePoint(who);
        if (glm::distance(face, object().position()) > ownEyes) labels::faces.push_back({face, radius * who.titan});
    };
    show(player);
    if (const Ref<Character> other = partner_ ? partner_ : person(player.lookTarget); other && other->no != player.no)
        show(*other);
}

void TPSCamera::show(const Framing& picture) {
    shown_ = picture;
    object().setPose(picture.position, picture.rotation);
    cam->fieldOfView = picture.fieldOfView;
    cam->subject = picture.subject;
    cam->through = picture.through;
    cam->cuts = picture.cuts;
    cam->pieces = picture.pieces;
    if (const Ref<Camera> secondEye = main->subCamera ? main->subCamera->get<Camera>() : nullptr)
        secondEye->fieldOfView = cam->fieldOfView;
}

void TPSCamera::onLateFrame() {
    if (!main || !cam) return;
    const Ref<Character> player = person(main->playerNo);
    labels::faces.clear();
    cam->covered = player && player->isBus && isPublicCar(player->busName);
    if (player) {
        showFaces(*player);
        fight_.watch(*player);
        fader_.fade(shotOf(*player));
    }
    peeks = 0;
    if (Main::isTopMenu) {
        follow_.forget();
        show(title());
        if (target) target->setPose(shown_.position, shown_.rotation);
        return;
    }
    if (!player || !player->playerHead || !main->loadComplete) return;
    Shot now = shotOf(*player);
    now.partner = nullptr;
    for (const CameraView& view : views_) {
        const std::optional<Framing> picture = view(now);
        if (!picture) continue;
        partner_ = now.partner;
        show(*picture);
        if (const Ref<Figure> body = player->modelObject ? player->modelObject->get<Figure>() : nullptr)
            body->solid = picture->playerSolid;
        if (target) target->setPose(desired_.orbit, desired_.facing);
        return;
    }
}
