// Small components that sit on things of the world and say what they are for. Others find them and read their fields.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

/// How a scene writes a list: the children of the child that bears its name, in their order.
std::vector<ObjectRef> listed(const Object& object, std::string_view name);

/// A seat that people reserve.
class chair final : public Component {
public:
    int reserveNo = -1;  ///< slot of whoever reserved it, -1 free
    int type = 0;        ///< of a cafe seat: 0 maid cafe, 1 burger shop
    void read(const Data& data) override;
};

/// A one-room flat. Its parts are children of the same names.
class OneRoom final : public Component {
public:
    ObjectRef home;                ///< where its occupant starts the game and goes home to
    ObjectRef chair, bed, toilet;  ///< used in the evening
    void onStart() override;
};

/// A stand that sells food. Its own place is where the clerk stands; its parts are children of the same names, and
/// the goods are the children of "items".
class Store final : public Component {
public:
    std::vector<ObjectRef> items;     ///< named like the goods
    ObjectRef waitPoint, orderPoint;  ///< where customers queue, and where they order
    ObjectRef clerkArea;              ///< zone behind the counter
    int orderNo = -1;                 ///< slot of the customer whose turn it is, -1 none
    void onStart() override;
};

/// On a ticket for the clothes store.
class Ticket final : public Component {
public:
    int no = 0;  ///< which outfit it is good for; 0 any
    void read(const Data& data) override;
};

/// A sand pit to dig in.
class suna final : public Component {
public:
    int count = 0;      ///< how many digs deep it is, 0 to 5
    bool flag = false;  ///< dug out, until it is filled again
};
