/*
 * Registers the two traffic components under their names, "CarAI" and "Bus".
 */
#include "world/traffic.h"

#include "engine/scene/object.h"

namespace {
ComponentType<CarAI> traffic("CarAI");
ComponentType<bus> buses("Bus");
}  // namespace
