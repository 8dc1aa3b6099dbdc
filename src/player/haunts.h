// Places and things that are found once, when a person starts.
#pragma once
#include "engine/scene/component.h"

struct Haunts {
    /// "/WayPoint/home", landmark 46, "/WayPoint/myDress" and the principal's chair "/School/TeacherRoom/Chair (6)"
    ObjectRef home, spawnp, dress, principalDesk;
    ObjectRef shop;  ///< The school store counter "/School/shop2"
    /// The vending machines "/SCHOOL_ALL/RESTAURANT/cold", "/SCHOOL_ALL/RESTAURANT/cold2",
    /// "/SCHOOL_ALL/RESTAURANT/cold3" and "/Beach/cold"
    ObjectRef drink, drink2, drink3, drink4;
    /// Way points "/WayPoint/nurse", "/WayPoint/nurse2", "/WayPoint/nurse3", "/WayPoint/nurse4" of the physical
    /// measurement
    ObjectRef nurse, nurse2, nurse3, nurse4;
    /// The scene balls "/ball" (soccer club, kicks), "/ball2" (swimming club, punches) and "/ball3" (basketball
    /// club)
    ObjectRef ball, ball2, ball3;
};
