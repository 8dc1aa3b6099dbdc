#pragma once
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "core/first_day.h"
#include "engine/physics/physics.h"

/// The player and a friend in front of them, after the first bell of a day.
struct Trip : FirstDay {
    Character *player, *friend_;
    Trip() {
        play();
        pass(1);  // the first bell
        player = &*person(Character::playerNo), friend_ = &*person(20);
        friend_->stopAll();
        friend_->object().setPosition(player->object().position() + player->object().forward() * 1.5f);
    }
    /// Puts a solid box in the way.
    void block(vec3 middle, vec3 size, float turn = 0) {
        const ObjectRef thing = createObject("thing");
        thing->add<Collider>()->setShape(Collider::Shape::box, size);
        thing->setPose(middle, yaw(turn));
    }
    /// Drives straight ahead without the stick.
    void drive(float speed, float seconds) {
        for (int i = 0; i < int(seconds * 60); i++) {
            player->ax = player->ay = 0;
            player->speed = speed;
            player->drive();
            Engine::frame();
        }
    }
};
