/*
 * Registers the marker components and fills their fields, the numbers from the scene's data and
 * the objects from children found by name.
 */
#include "world/markers.h"

#include "engine/files/data.h"
#include "engine/scene/object.h"

namespace {
ComponentType<chair> seats("Chair");
ComponentType<OneRoom> flats("OneRoom");
ComponentType<Store> stores("Store");
ComponentType<Ticket> tickets("Ticket");
ComponentType<suna> sandPits("Suna");
}  // namespace

std::vector<ObjectRef> listed(const Object& object, std::string_view name) {
    std::vector<ObjectRef> all;
    // Without such a child the list stays empty.
    if (ObjectRef holder = object.childNamed(name))
        for (Object& one : holder->children()) all.push_back(one);
    return all;
}

// The present value is passed as the fallback, so a missing field keeps it.
void chair::read(const Data& data) { type = data.whole("type", type); }

void Ticket::read(const Data& data) { no = data.whole("no", no); }

void OneRoom::onStart() {
    home = object().childNamed("home");
    chair = object().childNamed("chair01");
    bed = object().childNamed("bed");
    toilet = object().childNamed("toilet");
}

void Store::onStart() {
    orderNo = -1;
    waitPoint = object().childNamed("waitPoint");
    orderPoint = object().childNamed("orderPoint");
    clerkArea = object().childNamed("clerkArea");
    items = listed(object(), "items");
}
