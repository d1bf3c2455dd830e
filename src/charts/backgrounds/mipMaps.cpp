#include "charts/backgrounds/mipMaps.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <set>

#include "charts/areas/AreaNode.h"
#include "charts/areas/AreaTree.h"
#include "charts/backgrounds/bgFile.h"
#include "foundation/Counted.h"
#include "foundation/files/disk.h"
#include "foundation/files/files.h"
#include "foundation/irrlicht.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/strings.h"

using namespace irr;

namespace {

/// The picture of an area, in which each pixel is the mean of the children's pixels that fall on it.
class Accumulator {
public:
    Accumulator(const IArea& area, int size) : area_(area), size_(size), cells_(size * size) {}

    void add(const IArea& child, const video::IImage& image) {
        const core::dimension2du source = image.getDimension();
        const u32 width = enlarge(source.Width, findColumn(child, 1) - findColumn(child, 0)),
                  height = enlarge(source.Height, findRow(child, 1) - findRow(child, 0));
        std::vector<long> columns(width);
        for (u32 i = 0; i < width; ++i) columns[i] = findColumn(child, double{1} * i / width);
        for (u32 j = 0; j < height; ++j) {
            const long y = findRow(child, double{1} * j / height);
            if (y < 0 || y >= size_) continue;
            for (u32 i = 0; i < width; ++i)
                if (const long x = columns[i]; x >= 0 && x < size_)
                    cells_[y * size_ + x].add(
                        image.getPixel(i * source.Width / width, j * source.Height / height));
        }
    }

    void paint(video::IImage& image) const {
        for (int y = 0; y < size_; ++y)
            for (int x = 0; x < size_; ++x) image.setPixel(x, y, cells_[y * size_ + x].getMean(), false);
    }

private:
    struct Cell {
        u32 red = 0, green = 0, blue = 0, count = 0;

        void add(video::SColor color) {
            if (color.getAlpha() == 0) return;
            red += color.getRed();
            green += color.getGreen();
            blue += color.getBlue();
            ++count;
        }
        video::SColor getMean() const {
            return count == 0 ? video::SColor(0)
                              : video::SColor(255, red / count, green / count, blue / count);
        }
    };

    /// The least multiple of a picture's side that misses none of the cells on which it falls.
    static u32 enlarge(u32 side, long cells) {
        const u32 needed = std::max(static_cast<u32>(cells), side);
        return (needed + side - 1) / side * side;
    }

    // `share` runs over the child's picture from 0 to 1, from the left or from the top.

    long findColumn(const IArea& child, double share) const {
        const double childWest = child.getNWEdge().longitude, childEast = child.getSEEdge().longitude;
        const double west = area_.getNWEdge().longitude, east = area_.getSEEdge().longitude;
        return std::lround((childWest + share * (childEast - childWest) - west) / (east - west) * size_);
    }

    long findRow(const IArea& child, double share) const {
        const double childNorth = child.getNWEdge().latitude, childSouth = child.getSEEdge().latitude;
        const double north = area_.getNWEdge().latitude, south = area_.getSEEdge().latitude;
        const double latitude = childSouth + (1 - share) * (childNorth - childSouth);
        return std::lround((1 - (latitude - south) / (north - south)) * size_);
    }

    const IArea& area_;
    const int size_;
    std::vector<Cell> cells_;
};

std::string getPicturePath(const std::string& prefix, int area) {
    return prefix + std::to_string(area) + ".png";
}

int getDepth(AreaTree& tree, int area) {
    int depth = 0;
    for (; area != IArea::rootIndex; area = tree.getArea(area)->getParentIndex()) ++depth;
    return depth;
}

}  // namespace

bool calculateMipMapLevel(AreaTree& tree, int area, int size, const std::string& prefix,
                          video::IVideoDriver& driver) {
    const IArea& parent = *tree.getArea(area);
    if (parent.isLeaf()) return true;
    const std::string path = getPicturePath(prefix, area);
    constexpr std::uint64_t bytesPerPixel = 4;  // when nothing can be packed
    if (!hasRoomFor(bytesPerPixel * size * size, stripFile(path))) return false;
    Accumulator accumulator(parent, size);
    for (const int child : static_cast<const AreaNode&>(parent).getChildren()) {
        const std::string source = getPicturePath(prefix, child);
        if (!fileExist(source)) continue;  // most are missing, and Irrlicht would complain of each
        const Counted<video::IImage> image(driver.createImageFromFile(source.c_str()));
        if (image) accumulator.add(*tree.getArea(child), *image);
    }

    const Counted<video::IImage> image(
        driver.createImage(video::ECF_A8R8G8B8, core::dimension2du(size, size)));
    accumulator.paint(*image);
    std::printf("writing: %s\n", path.c_str());
    if (driver.writeImageToFile(image.get(), path.c_str(), 0)) return true;
    std::remove(path.c_str());
    return false;
}

std::optional<std::vector<int>> calculateMipMaps(const std::vector<int>& leaves, int size,
                                                 const std::string& prefix, video::IVideoDriver& driver,
                                                 const MipMapProgress& progress) {
    static const ConstantLanguagePhrases defaultPhrases{
        {L"MipMaps::PROGRESS",
         L"Calculating MipMap levels for Background Charts...\nThis will take a long time.\n"
         L"Processing level %s of %s."}};
    AreaTree tree;
    const int depth = leaves.empty() ? 0 : getDepth(tree, leaves.front());
    std::vector<int> generated;
    std::set<int> current(leaves.begin(), leaves.end());
    for (int level = 0;; ++level) {
        std::set<int> parents;
        for (const int area : current) parents.insert(tree.getArea(area)->getParentIndex());
        if (parents.empty() || parents.contains(IArea::noParent)) return generated;

        const std::wstring text = translate(L"MipMaps::PROGRESS", defaultPhrases,
                                            {std::to_wstring(level + 1), std::to_wstring(depth)});
        double done = 0;
        for (const int area : parents) {
            if (progress(text, (level + done++ / static_cast<double>(parents.size())) / depth)) return {};
            if (!calculateMipMapLevel(tree, area, size, prefix, driver)) {
                for (const int made : generated) std::remove(getPicturePath(prefix, made).c_str());
                return {};
            }
            generated.push_back(area);
        }
        current = std::move(parents);
    }
}

bool bgSync(const BackgroundLibrary::Group& group, video::IVideoDriver& driver,
            const MipMapProgress& progress) {
    if (group.empty()) return true;
    std::set<int> leaves;
    for (const VendorBackgrounds& set : group) {
        if (set.isCommon()) {
            set.deleteFromStorage();
            continue;
        }
        for (const int area : set.calculateLeafList())
            if (AreaTree::isLeafIndex(area)) leaves.insert(area);
    }

    constexpr int pictureSize = 512;
    const VendorBackgrounds& first = group.front();
    const auto generated = calculateMipMaps({leaves.begin(), leaves.end()}, pictureSize,
                                            first.getTexturePrefix(), driver, progress);
    return generated && writeBgFile(stripFile(first.getBgFilePath()) + first.getVendor() + "Common.bg",
                                    first.getVendor(), first.getBgType(), true, *generated);
}
