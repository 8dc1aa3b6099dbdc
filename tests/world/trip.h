#pragma once
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "core/first_day.h"
#include "engine/physics/physics.h"

/// The player with a friend before it, on a day that has begun.
struct Trip : FirstDay {
    Character *player, *friend_;
    Trip() {
        play();
        pass(1);  // the first bell
        player = &*person(Character::playerNo), friend_ = &*person(20);
        friend_->stopAll();
        friend_->object().setPosition(player->object().position() + player->object().forward() * 1.5f);
    }
    /// Something solid in the way.
    void block(vec3 middle, vec3 size, float turn = 0) {
        const ObjectRef thing = createObject("thing");
        thing->add<Collider>()->setShape(Collider::Shape::box, size);
        thing->setPose(middle, yaw(turn));
    }
    /// Straight ahead, without a stick.
    void drive(float speed, float seconds) {
        for (int i = 0; i < int(seconds * 60); i++) {
            player->ax = player->ay = 0;
            player->speed = speed;
            player->drive();
            Engine::frame();
        }
    }
};
