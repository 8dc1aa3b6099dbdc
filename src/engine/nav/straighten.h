// Turns the gates of a route into the corners of a path.
#pragma once
#include <DetourNavMeshQuery.h>

#include "engine/nav/graph.h"

namespace nav {
/// Finds the shortest line through the gates, like a string that is pulled tight. Adds corners where the slope changes,
/// so that people who walk straight from corner to corner stay on the surface of stairs and hills.
void straighten(const dtNavMeshQuery& query, const Graph& graph, uint32_t from, vec3 start, vec3 goal,
                const std::vector<uint32_t>& way, std::vector<vec3>& corners);
}  // namespace nav
