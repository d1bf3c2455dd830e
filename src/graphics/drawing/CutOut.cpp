#include "graphics/drawing/CutOut.h"

#include <algorithm>
#include <array>
#include <set>
#include <vector>

#include "graphics/drawing/vertex2D.h"

using namespace irr;

namespace {

/// A picture is looked at in a grid of so many cells in each direction.
constexpr s32 Cells = 32;

/// Which of two by two parts of each cell hold anything.
using Parts = std::array<std::array<bool, 2 * Cells>, 2 * Cells>;

Parts findVisibleParts(video::ITexture& picture) {
    Parts parts{};
    const auto* row = static_cast<const u8*>(picture.lock(video::ETLM_READ_ONLY));
    if (!row || picture.getColorFormat() != video::ECF_A8R8G8B8) {
        for (auto& line : parts) line.fill(true);
    } else {
        const core::dimension2du size = picture.getSize();
        for (u32 y = 0; y < size.Height; ++y, row += picture.getPitch()) {
            auto& line = parts[y * 2 * Cells / size.Height];
            for (u32 x = 0; x < size.Width; ++x)
                if (row[4 * x + 3] > 0) line[x * 2 * Cells / size.Width] = true;
        }
    }
    picture.unlock();
    return parts;
}

/// A filter spreads into the cell what lies up to half a cell beside it.
bool isVisible(const Parts& parts, s32 column, s32 row) {
    const auto from = [](s32 cell) { return std::max(2 * cell - 1, 0); };
    const auto to = [](s32 cell) { return std::min(2 * cell + 2, 2 * Cells - 1); };
    for (s32 y = from(row); y <= to(row); ++y)
        for (s32 x = from(column); x <= to(column); ++x)
            if (parts[y][x]) return true;
    return false;
}

/// Few rectangles that cover the visible cells: triangles take time, too.
std::vector<core::recti> findRectangles(const Parts& parts) {
    std::vector<core::recti> rectangles;
    const auto add = [&rectangles](s32 from, s32 to, s32 row) {
        const auto above =
            std::ranges::find(rectangles, core::recti(from, 0, to, row), [](core::recti other) {
                other.UpperLeftCorner.Y = 0;
                return other;
            });
        if (above != rectangles.end())
            ++above->LowerRightCorner.Y;
        else
            rectangles.emplace_back(from, row, to, row + 1);
    };
    for (s32 row = 0; row < Cells; ++row) {
        s32 from = 0;
        for (s32 column = 0; column <= Cells; ++column) {
            if (column < Cells && isVisible(parts, column, row)) continue;
            if (from < column) add(from, column, row);
            from = column + 1;
        }
    }
    return rectangles;
}

/// Fills rectangles so that they share all places at which they touch: turned ones could otherwise leave out
/// pixels between them.
class Triangles {
public:
    Triangles(const std::vector<core::recti>& rectangles, scene::SMeshBuffer& buffer) : buffer_(buffer) {
        for (const core::recti& r : rectangles)
            for (const s32 row : {r.UpperLeftCorner.Y, r.LowerRightCorner.Y})
                corners_[row].insert({r.UpperLeftCorner.X, r.LowerRightCorner.X});
        for (const core::recti& r : rectangles) {
            const core::vector2di from = r.UpperLeftCorner, to = r.LowerRightCorner;
            addFan({from.X, to.Y}, from.Y, from.X, to.X);
            addFan({to.X, from.Y}, to.Y, from.X, to.X);
        }
    }

private:
    /// From one corner to all places on the opposite side.
    void addFan(core::vector2di corner, s32 row, s32 from, s32 to) {
        const u16 center = addVertex(corner);
        u16 previous = addVertex({from, row});
        for (auto x = corners_[row].upper_bound(from); x != corners_[row].end() && *x <= to; ++x) {
            const u16 next = addVertex({*x, row});
            for (const u16 vertex : {center, previous, next}) buffer_.Indices.push_back(vertex);
            previous = next;
        }
    }

    u16 addVertex(core::vector2di corner) {
        const core::vector2df place(f32(corner.X) / Cells, f32(corner.Y) / Cells);
        buffer_.Vertices.push_back(vertex2D(place, 0xFFFFFFFF, place));
        return static_cast<u16>(buffer_.Vertices.size() - 1);
    }

    scene::SMeshBuffer& buffer_;
    std::array<std::set<s32>, Cells + 1> corners_;  // columns, for each row
};

}  // namespace

CutOut::CutOut(video::ITexture& picture) : picture_(hold(&picture)) {
    Triangles(findRectangles(findVisibleParts(picture)), triangles_);
}

const scene::IMeshBuffer& CutOut::inColor(video::SColor color) {
    auto& vertices = triangles_.Vertices;
    if (!vertices.empty() && vertices[0].Color != color)
        for (u32 i = 0; i < vertices.size(); ++i) vertices[i].Color = color;
    return triangles_;
}
