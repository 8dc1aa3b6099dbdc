/*
 * Keeps the table of slots through which handles reach their targets. A new `Tracked` takes a
 * freed slot or a fresh one; `perish` empties the slot and raises its generation, so old handles
 * no longer match when the slot is used again.
 */
#include "engine/scene/ref.h"

#include <cxxabi.h>

#include <cstdlib>
#include <string>

namespace {
std::vector<uint32_t>& freeSlots() {
    static auto* slots = new std::vector<uint32_t>;
    return *slots;
}

std::string readable(const char* type) {
    char* plain = abi::__cxa_demangle(type, nullptr, nullptr, nullptr);
    std::string name = plain ? plain : type;
    std::free(plain);
    return name;
}
}  // namespace

NothingThere::NothingThere(const char* type) : std::runtime_error("no " + readable(type) + " there") {}

void reportNothing(const std::type_info& type) { throw NothingThere(type.name()); }

std::vector<Tracked::Life>& Tracked::lives() {
    static auto* all = new std::vector<Life>(1);  // slot 0 is the null handle
    return *all;
}

Tracked::Tracked() {
    if (freeSlots().empty()) {
        slot_ = uint32_t(lives().size());
        lives().emplace_back();
    } else {
        slot_ = freeSlots().back();
        freeSlots().pop_back();
    }
    // Adding a slot can move the vector's memory, so the copied pointer is renewed before its use.
    table_ = lives().data();
    table_[slot_].thing = this;
}

void Tracked::perish() {
    if (!slot_) return;
    Life& life = table_[slot_];
    life.thing = nullptr;
    life.generation++;
    freeSlots().push_back(slot_);
    slot_ = 0;
}
