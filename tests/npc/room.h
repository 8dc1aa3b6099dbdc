#pragma once
#include <doctest/doctest.h>

#include "character/people.h"
#include "engine/nav/ground.h"
#include "engine/physics/physics.h"
#include "world/landmarks.h"

/// Makes the place round here a beach, a changing room or the like.
inline void makeZone(const char* name, const char* tag = "") {
    const ObjectRef place = createObject(name);
    place->setTag(tag);
    place->setLayer(Layer::zone);
    const Ref<Collider> room = place->add<Collider>();
    room->setShape(Collider::Shape::box, {9, 4, 9});
    room->setTrigger(true);
}

/// A floor of 40 x 40 m to walk on, with two chairs and two landmarks.
struct Room : People {
    Ref<Main2> landmarks;
    Room() {
        static const nav::Bytes mesh = [] {
            nav::Ground g;
            g.addBox({0, -0.25f, 0}, {40, 0.5f, 40});
            return nav::buildMesh(g);
        }();
        REQUIRE(nav::use(mesh));
        main->loadComplete3 = true;
        Main::isTopMenu = false;
        ObjectRef place = createObject("Main2");
        ObjectRef seats = createObject("libChairs", place);
        for (float x : {2.f, 4.f}) createObject("Chair", seats)->setPosition({x, 0, 0});
        ObjectRef marks = createObject("wayPoints", place);
        for (const char* name : {"0 door", "2 window"}) createObject(name, marks);
        landmarks = place->add<Main2>();
        frames(1);
    }
    ~Room() {
        Main::isTopMenu = true;
        nav::clear();
    }
};
