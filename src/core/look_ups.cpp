// Finds parts of objects by name, and exchanges them.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"

// Looks the manager up again when the known one is gone or inactive, so callers should ask each
// time and be ready for an empty result.
Ref<Main> gameManager() {
    static Ref<Main> known;  // cached, since it is needed many times a frame
    if (!known || !known->object().isActive()) {
        ObjectRef found = find("/Main");
        known = found ? found->get<Main>() : nullptr;
    }
    return known;
}

// An inactive start object counts as not found, even if it has a matching part.
ObjectRef Main::FindDeep(ObjectRef self, std::string_view name) {
    ObjectRef found = self && self->isActive() ? self->findContaining(name) : nullptr;
    if (!found) logNote("finddeep:Notfound name=" + std::string(name));
    return found;
}

ObjectRef Main::FindDeep2(ObjectRef self, std::string_view name) {
    ObjectRef found = self && self->isActive() ? self->findNamed(name) : nullptr;
    if (!found) logNote("finddeep:Notfound name=" + std::string(name));
    return found;
}

void Main::SetActive(ObjectRef parent, std::string_view name, bool b) {
    if (ObjectRef child = parent ? parent->childNamed(name) : nullptr)
        child->setOn(b);
    else
        logNote("setActive:Notfound name=" + std::string(name));
}

void Main::AllDestroy2(ObjectRef o) {
    if (!o) return;
    for (Object& child : o->children())
        if (child.name() != "gravel") child.destroy();
}

// Both objects must exist. A part without a twin of the same name is skipped together with
// everything below it.
void Main::CopyTransformRecursively(ObjectRef src, ObjectRef dst) {
    dst->setLocalPose(src->localPosition(), src->localRotation());
    for (Object& part : src->children())
        if (ObjectRef twin = dst->childNamed(part.name().text())) CopyTransformRecursively(part, twin);
}

// With 0.25 the draws from 0 to 2500 count, which is 2501 of 10000.
bool Main::Random(float val) { return float(randomInt(0, 9999)) <= val * 10000; }

// The tests run from left to right, so a missing player, body or animator gives false.
bool Main::isAnime(std::string_view name) const { return cc && cc->anim && cc->anim->playing(name); }
