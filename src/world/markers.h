// Small components that mark what things in the world are for. Other code finds them and reads their fields.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

/// The children of the child with this name, in order. Scenes write lists in this way.
std::vector<ObjectRef> listed(const Object& object, std::string_view name);

/// A seat that people reserve.
class chair final : public Component {
public:
    int reserveNo = -1;  ///< slot of the person who has it, -1 free
    int type = 0;        ///< for seats of the canteen: 0 cafe, 1 burger shop
    void read(const Data& data) override;
};

/// A one-room flat. The fields are its children of the same names.
class OneRoom final : public Component {
public:
    ObjectRef home;                ///< where its occupant starts the day and returns to
    ObjectRef chair, bed, toilet;  ///< used in the evening
    void onStart() override;
};

/// A stand that sells food. The clerk stands at its origin. The fields are its children of the same names, and the
/// goods are the children of "items".
class Store final : public Component {
public:
    std::vector<ObjectRef> items;     ///< named like the goods they stand for
    ObjectRef waitPoint, orderPoint;  ///< where customers queue, and where they order
    ObjectRef clerkArea;              ///< zone behind the counter
    int orderNo = -1;                 ///< slot of the customer whose turn it is, -1 none
    void onStart() override;
};

/// The kind of a clothes store's ticket.
class Ticket final : public Component {
public:
    int no = 0;  ///< number of the outfit it buys; 0 any
    void read(const Data& data) override;
};

/// A sand pit to dig in.
class suna final : public Component {
public:
    int count = 0;      ///< depth in digs, 0 to 5
    bool flag = false;  ///< true once the pit is dug out, until it is filled again
};
