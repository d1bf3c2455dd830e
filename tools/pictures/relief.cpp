#include "relief.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <queue>
#include <utility>

namespace {

constexpr int FirstSide = 128;
constexpr int CarvedSide = 512;
constexpr int FinalSide = 2048;

/// The land at one resolution. Coarse land finds its valleys quickly, finer land only adds to them.
class Carver {
public:
    /// rise: metres that the land gains with each step, on average
    Carver(Tile height, std::uint32_t seed, float waterShare, float rise);

    /// Lets the land rise once and the rivers cut into it.
    void step();
    const Tile& height() const { return height_; }

private:
    void findRivers();
    void drain(int cell);
    void cut();

    /// Calls visit(neighbour, metres) for the eight cells around one, as far as they are in a state.
    enum State : char { Dry, Shore, Drained };
    template <class Visit>
    void visitNeighbours(int cell, State state, Visit visit);

    struct Cell {
        float rise;
        float steepest;        // rock falls from steeper slopes
        float shiftX, shiftY;  // it lies beside the grid, or the valleys would follow that
        bool isWater = false;
        State state = Dry;
        int next = 0;  // where its water flows
        float metresToNext = 0;
        float drained = 0;  // square metres of land whose water comes by
    };

    Tile height_;
    const float cellMetres_;
    std::vector<Cell> cells_;
    std::vector<int> upstream_;  // all land, each cell after the one that it flows to
};

Carver::Carver(Tile height, std::uint32_t seed, float waterShare, float rise)
    : height_(std::move(height)), cellMetres_(TileMetres / float(height_.side())) {
    const int side = height_.side();
    std::vector<float> lowland;
    for (int row = 0; row < side; ++row) {
        for (int column = 0; column < side; ++column) {
            const float x = (float(column) + 0.5F) / float(side);
            const float y = (float(row) + 0.5F) / float(side);
            lowland.push_back(fractal(x, y, 2, 6, seed));
            cells_.push_back({.rise = rise * (0.15F + 1.7F * std::pow(fractal(x, y, 4, 3, seed + 50), 1.5F)),
                              .steepest = 0.35F + 0.9F * fractal(x, y, 16, 4, seed + 90),
                              .shiftX = 0.7F * randomAt(column, row, seed + 1),
                              .shiftY = 0.7F * randomAt(column, row, seed + 2)});
        }
    }
    std::vector<float> sorted = lowland;
    const auto limit = sorted.begin() + std::ptrdiff_t(waterShare * float(sorted.size()));
    std::nth_element(sorted.begin(), limit, sorted.end());
    for (std::size_t i = 0; i < cells_.size(); ++i) cells_[i].isWater = lowland[i] <= *limit;
}

template <class Visit>
void Carver::visitNeighbours(int cell, State state, Visit visit) {
    const int column = cell % height_.side();
    const int row = cell / height_.side();
    const Cell& here = cells_[std::size_t(cell)];
    for (int down = -1; down <= 1; ++down) {
        for (int right = -1; right <= 1; ++right) {
            const int neighbour = height_.cell(column + right, row + down);
            const Cell& there = cells_[std::size_t(neighbour)];
            if (neighbour == cell || there.state != state) continue;
            const float x = float(right) + there.shiftX - here.shiftX;
            const float y = float(down) + there.shiftY - here.shiftY;
            visit(neighbour, cellMetres_ * std::sqrt(x * x + y * y));
        }
    }
}

/// Floods the land from the lakes up, lowest cells first: so water finds its way out of every hollow.
void Carver::findRivers() {
    using Wet = std::pair<float, int>;  // level and cell
    std::priority_queue<Wet, std::vector<Wet>, std::greater<>> shore;
    upstream_.clear();
    for (int i = 0; i < height_.count(); ++i) {
        Cell& cell = cells_[std::size_t(i)];
        cell.state = cell.isWater ? Shore : Dry;
        cell.drained = cellMetres_ * cellMetres_;
        if (!cell.isWater) continue;
        height_[i] = 0;
        shore.emplace(0.0F, i);
    }
    while (!shore.empty()) {
        const auto [level, cell] = shore.top();
        shore.pop();
        if (!cells_[std::size_t(cell)].isWater) drain(cell);
        cells_[std::size_t(cell)].state = Drained;
        visitNeighbours(cell, Dry, [&, level = level, cell = cell](int neighbour, float metres) {
            Cell& wet = cells_[std::size_t(neighbour)];
            wet.state = Shore;
            wet.next = cell;
            wet.metresToNext = metres;
            shore.emplace(std::max(level, height_[neighbour]), neighbour);
        });
    }
}

/// Water takes the steepest way down. In a hollow it stays with the way that the flood came.
void Carver::drain(int cell) {
    float steepest = 0;
    visitNeighbours(cell, Drained, [&](int neighbour, float metres) {
        const float slope = (height_[cell] - height_[neighbour]) / metres;
        if (slope <= steepest) return;
        steepest = slope;
        cells_[std::size_t(cell)].next = neighbour;
        cells_[std::size_t(cell)].metresToNext = metres;
    });
    upstream_.push_back(cell);
}

/// The more land a river drains, the deeper it cuts.
void Carver::cut() {
    for (auto i = upstream_.rbegin(); i != upstream_.rend(); ++i) {
        const Cell& cell = cells_[std::size_t(*i)];
        cells_[std::size_t(cell.next)].drained += cell.drained;
    }
    for (const int i : upstream_) {
        const Cell& cell = cells_[std::size_t(i)];
        const float below = height_[cell.next];
        const float force = std::sqrt(cell.drained) / cell.metresToNext;
        height_[i] = std::min((height_[i] + cell.rise + force * below) / (1 + force),
                              below + cell.steepest * cell.metresToNext);
    }
}

void Carver::step() {
    findRivers();
    cut();
}

Tile doubled(const Tile& tile) {
    Tile result(tile.side() * 2);
    for (int row = 0; row < result.side(); ++row)
        for (int column = 0; column < result.side(); ++column)
            result[result.cell(column, row)] = tile.smooth((float(column) + 0.5F) / float(result.side()),
                                                           (float(row) + 0.5F) / float(result.side()));
    return result;
}

/// Makes the land finer and bends it: what the grid has left straight becomes curved.
Tile bent(const Tile& tile, int side, std::uint32_t seed) {
    constexpr float Reach = 0.12F;
    const Tile right = fractalTile(256, 4, 5, seed);
    const Tile down = fractalTile(256, 4, 5, seed + 10);
    Tile result(side);
    for (int row = 0; row < side; ++row) {
        for (int column = 0; column < side; ++column) {
            const float x = (float(column) + 0.5F) / float(side);
            const float y = (float(row) + 0.5F) / float(side);
            result[result.cell(column, row)] =
                tile.smooth(x + Reach * (right.quick(x, y) - 0.5F), y + Reach * (down.quick(x, y) - 0.5F));
        }
    }
    return result;
}

}  // namespace

Tile carveRelief(std::uint32_t seed, float waterShare, float peakMetres) {
    const float rise = peakMetres / 5.5F;
    Tile height = fractalTile(FirstSide, FirstSide, 1, seed);
    for (int steps = 80;; steps /= 3) {
        Carver carver(std::move(height), seed, waterShare, rise);
        for (int step = 0; step < steps; ++step) carver.step();
        height = carver.height();
        if (height.side() == CarvedSide) break;
        height = doubled(height);
    }
    height = bent(height, FinalSide, seed + 70);
    float highest = 0;
    for (int cell = 0; cell < height.count(); ++cell) highest = std::max(highest, height[cell]);
    for (int cell = 0; cell < height.count(); ++cell) height[cell] *= peakMetres / highest;
    return height;
}
