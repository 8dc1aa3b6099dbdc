// From the gates of a way to the corners of a path.
#pragma once
#include <DetourNavMeshQuery.h>

#include "engine/nav/graph.h"

namespace nav {
/// Pulls a string through the gates, and adds corners where the ground changes its slope, so that whoever walks
/// straight from corner to corner stays on stairs and hills.
void straighten(const dtNavMeshQuery& query, const Graph& graph, uint32_t from, vec3 start, vec3 goal,
                const std::vector<uint32_t>& way, std::vector<vec3>& corners);
}  // namespace nav
