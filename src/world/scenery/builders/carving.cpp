/*
 * Builds walls from blocks and cut-out spaces, on a grid whose lines are the edges of these
 * volumes. `cut` and `addBlock` only collect the volumes in order. `cells` works out what each
 * cell of the grid is, afresh for each call of `faces` or `boxes`. `faces` returns the surfaces
 * between wall and air, `boxes` the parts that need a collider, and both join neighbouring cells
 * greedily, so that fewer pieces result.
 */
#include "world/scenery/builders/carving.h"

#include <algorithm>

// The first space gets the number 2, `firstSpace`. The same number becomes the `kind` of its
// cells, by which `look` can tell spaces apart.
int16_t Carving::cut(const Box& box, bool passed) {
    volumes_.push_back({box, next_, passed});
    return next_++;
}

Carving::Cells Carving::cells() const {
    Cells cells;
    for (const Volume& v : volumes_)
        for (int a = 0; a < 3; a++) cells.at[a].insert(cells.at[a].end(), {v.box.low[a], v.box.high[a]});
    cells.at[1].insert(cells.at[1].end(), heights_.begin(), heights_.end());
    for (auto& line : cells.at) {
        std::sort(line.begin(), line.end());
        // Lines less than 5 mm after the last one kept are dropped, so that no slivers arise. Of 0
        // and 0.004 only 0 stays, and `place` still finds it for 0.004, as it searches from
        // -0.001.
        line.erase(std::unique(line.begin(), line.end(), [](float a, float b) { return b - a < 0.005f; }), line.end());
    }
    size_t all = size_t(cells.count(0)) * size_t(cells.count(1)) * size_t(cells.count(2));
    cells.kind.assign(all, outside);
    cells.passed.assign(all, true);
    auto place = [](const std::vector<float>& line, float value) {
        return int(std::lower_bound(line.begin(), line.end(), value - 0.005f) - line.begin());
    };
    // The order of the volumes matters: a block added after a cut fills it again, and a cut made
    // before its block does nothing.
    for (const Volume& v : volumes_) {
        int from[3], to[3];
        for (int a = 0; a < 3; a++)
            from[a] = place(cells.at[a], v.box.low[a]), to[a] = place(cells.at[a], v.box.high[a]);
        for (int y = from[1]; y < to[1]; y++)
            for (int z = from[2]; z < to[2]; z++)
                for (int x = from[0]; x < to[0]; x++) {
                    size_t i = cells.index(x, y, z);
                    if (v.kind != solid && cells.kind[i] == outside) continue;  // outside, there is nothing to cut
                    cells.kind[i] = v.kind;
                    cells.passed[i] = v.passed;
                }
    }
    return cells;
}

std::vector<Carving::Face> Carving::faces(const Look& look) const {
    const Cells cells = this->cells();
    std::vector<Face> found;
    // Beyond the grid everything is outside. This gives the outer walls their faces on the first
    // and last plane.
    auto kindAt = [&](const int(&at)[3]) {
        for (int a = 0; a < 3; a++)
            if (at[a] < 0 || at[a] >= cells.count(a)) return int16_t(outside);
        return cells.kind[cells.index(at[0], at[1], at[2])];
    };
    std::vector<int> mask;
    for (int axis = 0; axis < 3; axis++) {
        const int u = (axis + 1) % 3, v = (axis + 2) % 3;
        const int columns = cells.count(u), rows = cells.count(v);
        for (int plane = 0; plane <= cells.count(axis); plane++)
            for (int side = -1; side <= 1; side += 2) {
                mask.assign(size_t(columns * rows), -1);
                bool any = false;
                for (int r = 0; r < rows; r++)
                    for (int c = 0; c < columns; c++) {
                        int wall[3], air[3];
                        // With side +1 the wall is the cell before the plane and the air is the
                        // one after it; with -1 it is the other way round.
                        wall[axis] = side > 0 ? plane - 1 : plane, air[axis] = side > 0 ? plane : plane - 1;
                        wall[u] = air[u] = c, wall[v] = air[v] = r;
                        int16_t space = kindAt(air);
                        if (kindAt(wall) != solid || space == solid) continue;
                        vec3 middle;
                        middle[axis] = cells.at[axis][size_t(plane)];
                        middle[u] = (cells.at[u][size_t(c)] + cells.at[u][size_t(c) + 1]) / 2;
                        middle[v] = (cells.at[v][size_t(r)] + cells.at[v][size_t(r) + 1]) / 2;
                        // The middle is that of a single cell. If `divideAt(1)` splits a wall from
                        // 0 to 3, `look` gets the heights 0.5 and 2 and can return two colours.
                        mask[size_t(r * columns + c)] = look(space, axis, float(side), middle);
                        any = true;
                    }
                if (!any) continue;
                for (int r = 0; r < rows; r++)
                    for (int c = 0; c < columns; c++) {
                        // Grows along the row first, then by whole rows of the same look. Cells
                        // that are used become -1, so no later face covers them again.
                        int wanted = mask[size_t(r * columns + c)];
                        if (wanted < 0) continue;
                        int c1 = c + 1, r1 = r + 1;
                        while (c1 < columns && mask[size_t(r * columns + c1)] == wanted) c1++;
                        auto fits = [&](int row) {
                            for (int k = c; k < c1; k++)
                                if (mask[size_t(row * columns + k)] != wanted) return false;
                            return true;
                        };
                        while (r1 < rows && fits(r1)) r1++;
                        for (int row = r; row < r1; row++) std::fill_n(mask.begin() + row * columns + c, c1 - c, -1);
                        Face face{axis, float(side), vec3(0), vec3(0), wanted};
                        face.low[axis] = face.high[axis] = cells.at[axis][size_t(plane)];
                        face.low[u] = cells.at[u][size_t(c)], face.high[u] = cells.at[u][size_t(c1)];
                        face.low[v] = cells.at[v][size_t(r)], face.high[v] = cells.at[v][size_t(r1)];
                        found.push_back(face);
                    }
            }
    }
    return found;
}

std::vector<Box> Carving::boxes() const {
    const Cells cells = this->cells();
    std::vector<bool> left(cells.kind.size());
    // True for cells that still need a box: walls, and spaces that can't be passed.
    for (size_t i = 0; i < left.size(); i++) left[i] = cells.kind[i] == solid || !cells.passed[i];
    std::vector<Box> found;
    // True if all cells in this range still need a box. Covered cells fail, so boxes don't
    // overlap.
    auto free = [&](const int(&from)[3], const int(&to)[3]) {
        for (int y = from[1]; y < to[1]; y++)
            for (int z = from[2]; z < to[2]; z++)
                for (int x = from[0]; x < to[0]; x++)
                    if (!left[cells.index(x, y, z)]) return false;
        return true;
    };
    // Growing along x first can end in another box than growing along y first, so four orders are
    // tried.
    constexpr int orders[][3] = {{0, 2, 1}, {2, 0, 1}, {1, 0, 2}, {1, 2, 0}};
    for (int y = 0; y < cells.count(1); y++)
        for (int z = 0; z < cells.count(2); z++)
            for (int x = 0; x < cells.count(0); x++) {
                if (!left[cells.index(x, y, z)]) continue;
                int from[3] = {x, y, z}, best[3] = {};
                float most = 0;
                for (auto& order : orders) {  // the largest box that begins here
                    int to[3] = {x + 1, y + 1, z + 1};
                    for (int a : order)
                        while (to[a] < cells.count(a)) {
                            // Only the layer to be added is checked, as the rest already fits.
                            int edge[3] = {from[0], from[1], from[2]}, end[3] = {to[0], to[1], to[2]};
                            edge[a] = to[a], end[a] = to[a] + 1;
                            if (!free(edge, end)) break;
                            to[a]++;
                        }
                    float volume = 1;
                    for (int a = 0; a < 3; a++) volume *= cells.at[a][size_t(to[a])] - cells.at[a][size_t(from[a])];
                    // Compares real volume, not the number of cells. Lines are about 5 mm or more
                    // apart, so even a single cell beats 0 and `best` gets set.
                    if (volume > most) {
                        most = volume;
                        std::copy_n(to, 3, best);
                    }
                }
                Box box;
                for (int a = 0; a < 3; a++)
                    box.low[a] = cells.at[a][size_t(from[a])], box.high[a] = cells.at[a][size_t(best[a])];
                found.push_back(box);
                for (int b = y; b < best[1]; b++)
                    for (int c = z; c < best[2]; c++)
                        for (int a = x; a < best[0]; a++) left[cells.index(a, b, c)] = false;
            }
    return found;
}
