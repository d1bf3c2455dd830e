/*
 * Checks a tree of terrain tiles by writing made-up grids into a temporary folder and asking the
 * root for heights, the highest ground in a box or a test image. Data goes from a grid in memory
 * through a tile file into the nodes and their shared cache, and queries answer from there. A tile
 * once cached, or once found missing, hides later changes on disk, so tests write first and ask
 * afterwards, or reset the loadable marks and clear the cache in between. The index file is tested
 * on its own.
 */
#include <gmock/gmock.h>
#include <zlib.h>

#include <cmath>

#include "foundation/files/Logger.h"
#include "foundation/geo/geodesy.h"
#include "support/corruption.h"
#include "terrain/TerrainTree.h"
#include "terrain/terrainFolder.h"
#include "terrain/tiles/ocean.h"

struct Tiles : testing::Test, TerrainTree {
    MMTerrainNode& leaf = find(8, 48, 9, 47);

    /// At a place counted in samples of the leaf.
    float getHeightAt(double column, double row, bool interpolate = true) {
        // A degree holds 1200 steps and rows count southwards, so (600, 600) is 8.5 E, 47.5 N. The
        // 200 lies above the leaf's density of 172.678, which lets the leaf answer, and the last
        // false gives infinity instead of 0 where there is no height.
        return root.getHeight({8 + column / 1200, 48 - row / 1200}, 200, interpolate, false);
    }
};

TEST_F(Tiles, AreNumberedDepthFirst) {
    EXPECT_EQ(root.countChildren(), 133150);
    // Density goes by area: a node two leaves wide has half of the leaf's 172.678, one of four by
    // two about an eighth. It grows as the meridians close in, from 116.664 at the equator, and is
    // 0 beyond the poles, where the tree goes on to 100 and -100.
    const struct {
        double west, north, east, south;
        int id;
        double density;
        bool ocean;
    } nodes[] = {{0, 100, 1, 99, 6, 0, true},           {8, 48, 9, 47, 27860, 172.678, false},
                 {8, 48, 10, 47, 27859, 86.339, false}, {8, 48, 12, 46, 27858, 21.383, false},
                 {0, 1, 1, 0, 55428, 116.664, true},    {399, -99, 400, -100, 133150, 0, true}};
    for (const auto& expected : nodes) {
        const MMTerrainNode& node = find(expected.west, expected.north, expected.east, expected.south);
        EXPECT_EQ(node.getId(), expected.id);
        EXPECT_NEAR(node.getDensity(), expected.density, 0.001) << expected.id;
        EXPECT_EQ(isAllOcean(expected.id), expected.ocean) << expected.id;
    }
    // The root has 5 by 5 children of 80 by 40 degrees, each heading 133150 / 25 = 5326 nodes.
    // Going east, the second child is 1 + 5326 = 5327, and the first of the next row is 1 + 5 *
    // 5326 = 26631.
    EXPECT_EQ(find(80, 100, 160, 60).getId(), 5327);
    EXPECT_EQ(find(0, 60, 80, 20).getId(), 26631);
    EXPECT_FALSE(root.findFittingNode({8, 48}, {11, 47}));
    EXPECT_FALSE(isAllOcean(0));
    EXPECT_EQ(getLeafId(8, 47), 27860);
    EXPECT_EQ(getLeafId(-1, -90), find(359, -89, 360, -90).getId());
    EXPECT_THROW(getLeafId(0, 90), std::out_of_range);
}

TEST_F(Tiles, AnswerFromTheFinestLevelBelowTheDensity) {
    write(leaf, makeFlat(6));
    write(find(8, 48, 10, 47), makeFlat(5));
    write(find(0, 52, 16, 44), makeFlat(2));
    write(find(8, 55, 9, 54), makeFlat(16));
    write(find(8, 55, 10, 54), makeFlat(15));
    write(find(358, 85, 360, 84), makeFlat(25));
    const float none = INFINITY;
    // At 172 the leaf is just too dense, so its parent answers. At 54.5 degrees north a leaf has
    // about 201, above the 200 asked for, and its parent answers again. The leaf at 9.5 is missing
    // and gives no height, although the parent over it holds 5.
    const struct {
        ChartPosition position;
        double density;
        float height;
    } cases[] = {{{8.5, 47.5}, 200, 6},    {{8.5, 47.5}, 172, 5},   {{8.5, 47.5}, 5, 2},
                 {{8.5, 54.5}, 200, 15},   {{368.5, 47.5}, 200, 6}, {{-1, 95.5}, 800, 25},
                 {{9.5, 47.5}, 200, none}, {{NAN, 47.5}, 200, none}};
    for (const auto& [position, density, height] : cases) {
        SCOPED_TRACE(position.longitude);
        EXPECT_EQ(root.getHeight(position, density, true, false), height);
        EXPECT_EQ(root.getHeight(position, density, true, true), height == none ? 0 : height);
    }
}

TEST_F(Tiles, InterpolateAndFillVoidsFromAbove) {
    MMData data = makeFlat(voidHeight);
    data.at(10, 20) = 100, data.at(10, 21) = 200;
    data.at(11, 20) = 300, data.at(11, 21) = 404;
    write(leaf, data);
    MMData above = makeFlat(voidHeight);
    above.at(500, 250) = 77;
    write(find(8, 48, 10, 47), above);

    // The mean of 100, 200, 300 and 404 is 251. Where some of the four samples around a place are
    // void, the first with a height counts, even if another is nearer. Where all are void the next
    // level answers: leaf column 500 is column 250 in a node twice as wide.
    EXPECT_EQ(getHeightAt(20.5, 10.5), 251);
    EXPECT_EQ(getHeightAt(20.25, 10.0001), 125);
    EXPECT_EQ(getHeightAt(20.6, 10.4, false), 200);
    EXPECT_EQ(getHeightAt(19.5, 10.5), 100) << "the first sample with a height";
    EXPECT_EQ(getHeightAt(20.9, 11.5), 300);
    EXPECT_EQ(getHeightAt(500, 500), 77);
    EXPECT_TRUE(std::isinf(getHeightAt(800, 800))) << "void in two levels, and no third";
}

TEST_F(Tiles, TellVoidsFromMissingGridsInTheirRawHeights) {
    MMData data = makeFlat(voidHeight);
    data.at(600, 600) = -12;
    MMTerrainNode& sea = find(0, 1, 1, 0);
    write(sea, data);
    // This leaf is one of those that isAllOcean reports, and getHeight gives 0 there for a depth
    // of -12. Raw heights keep the depth and tell a void, -32768, from a missing grid, -32767.
    EXPECT_EQ(sea.getHeight({0.5, 0.5}, 200, false, false), 0);
    EXPECT_EQ(sea.getRawHeight({360.5, 0.5}, 200, false), -12);
    EXPECT_EQ(sea.getRawHeight({0.1, 0.5}, 200, false), -32768);
    EXPECT_EQ(root.getRawHeight({8.5, 47.5}, 200, false), -32767);
}

TEST_F(Tiles, ShowTheirSamplesInATestImage) {
    MMData data = makeFlat(voidHeight);
    data.at(0, 1) = 0x11ec, data.at(1200, 0) = -2;
    write(leaf, data);
    const Counted<irr::IrrlichtDevice> device(irr::createDevice(irr::video::EDT_NULL));
    const auto image = leaf.calculateTestImage(*device->getVideoDriver());
    // A pixel is (column, row) where the grid takes (row, column). The height fills the low bytes,
    // a height below 0 is black, and voids and tiles without data are red.
    EXPECT_EQ(image->getPixel(1, 0).color, 0xff0011ec);
    EXPECT_EQ(image->getPixel(0, 1200).color, 0xff000000);
    EXPECT_EQ(image->getPixel(1200, 1200).color, 0xffff0000);
    EXPECT_EQ(root.calculateTestImage(*device->getVideoDriver())->getPixel(1, 0).color, 0xffff0000);
}

TEST_F(Tiles, TellTheHighestGroundInABox) {
    MMData data = makeFlat(100);
    data.at(600, 600) = 900, data.at(600, 1200) = 300, data.at(0, 0) = 400;
    for (int row = 900; row < 1000; ++row)
        for (int column = 900; column < 1000; ++column) data.at(row, column) = voidHeight;
    data.at(950, 950) = 50;
    write(leaf, data);
    write(find(9, 48, 10, 47), makeFlat(200));
    write(find(0, 48, 1, 47), makeFlat(-20));
    MMData west = makeFlat(-30);
    west.at(600, 1190) = 7;
    write(find(359, 48, 360, 47), west);

    constexpr double step = metresPerDegree / tileSteps;  // to the next row
    // The sides are whole widths around the middle. With the summit three rows away, a side of 7
    // reaches 3.5 rows and finds 900, while one of 5 stops after 2.5, halfway between 100 and 900.
    const struct {
        double column, row, east, north;  // where it is in samples of the leaf, and its sides in rows
        float height;
        const char* what;
    } cases[] = {{600, 600, 0, 0, 900, "the ground itself"},
                 {600, 600.5, 0, 0, 500, "between two samples"},
                 {600, 603, 2, 7, 900, "a summit inside"},
                 {600, 603, 2, 5, 500, "on the way up to it"},
                 {600, 603, 2, 3.9, 100, "beside it"},
                 {590, 603, 20, 7, 900, "columns stand closer than rows"},
                 {1199, 600, 10, 10, 300, "two tiles"},
                 {1199, 800, 10, 10, 200, "two tiles"},
                 {600, 600, 1190, 1190, 900, "nearly all of a tile"},
                 {950, 950, 5, 5, 50, "the only height"},
                 {900, 950, 5, 5, 100, "the edge of a void"},
                 {0, 0, 5, 5, 400, "and none beyond the corner"},
                 {-9600, 600, 50, 5, 7, "across 0 degrees"},
                 {-9600 + 1200 * 360., 600, 50, 5, 7, "across 360 degrees"},
                 {-9590, 600, 50, 5, 7, "from the east of it"},
                 {-9590, 600, 5, 5, -20, "east of it"}};
    for (const auto& [column, row, east, north, height, what] : cases) {
        const ChartPosition middle{8 + column / 1200, 48 - row / 1200};
        EXPECT_NEAR(root.getHighest(middle, {east * step, north * step}, 0), height, 1) << what;
    }
    for (const ChartPosition nowhere : {ChartPosition{8.5, 48.5}, ChartPosition{NAN, 47.5}})
        EXPECT_TRUE(std::isinf(root.getHighest(nowhere, {100, 100}, 0)));

    write(find(8, 48, 10, 47), makeFlat(77));
    root.resetLoadable();
    cache.clear();
    EXPECT_EQ(root.getHighest({8.5, 47.5}, {1000, 1000}, 1000), 77) << "without summits, the coarser level";
    EXPECT_EQ(root.getHighest({8 + 930 / 1200., 48 - 930 / 1200.}, {100, 100}, 0), 77) << "for voids, too";
    writeBytes(getPath(leaf), "damaged");
    cache.clear();
    EXPECT_EQ(root.getHighest({8.5, 47.5}, {100, 100}, 0), 77) << "and for a damaged tile";
}

TEST_F(Tiles, AreALengthAndAZlibStreamOfLittleEndianHeights) {
    MMData data = makeFlat(0);
    data.at(0, 1) = 4588, data.at(1, 0) = -2;
    ASSERT_TRUE(writeLeafTile(folder.path(), 8, 47, *data.heights));
    const std::string file = readBytes(folder.path("27860.terr"));
    // The length 2884802, two bytes for each of 1201 * 1201 heights, is 0x002C04C2 and stored
    // lowest byte first. The string needs its own length given because it contains a zero byte.
    EXPECT_EQ(file.substr(0, 6), std::string("\xC2\x04\x2C\x00\x78\xDA", 6));
    std::vector<Bytef> bytes(2884802);
    uLongf size = bytes.size();
    ASSERT_EQ(uncompress(bytes.data(), &size, reinterpret_cast<const Bytef*>(&file[4]), file.size() - 4),
              Z_OK);
    EXPECT_THAT((std::array{bytes[2], bytes[3], bytes[2402], bytes[2403]}),
                testing::ElementsAre(0xEC, 0x11, 0xFE, 0xFF));

    EXPECT_TRUE(root.saveCorrespondingData(folder.path(), {}));
    writeBytes(folder.path("007.terr"), "");
    EXPECT_THAT(listTiles(folder.path()), testing::ElementsAre(27860));
}

TEST_F(Tiles, ThatAreMissingAreNotLookedForAgain) {
    EXPECT_FALSE(load(leaf).heights);
    write(leaf, makeFlat(1));
    EXPECT_FALSE(load(leaf).heights);
    root.resetLoadable();
    EXPECT_TRUE(load(leaf).heights);
}

TEST_F(Tiles, ThatAreDamagedGiveNoHeightsAndAreNamed) {
    MMData data = makeFlat(500);
    std::mt19937 random(1);
    for (int i = 0; i < 5000; ++i) data.at(random() % tileSide, random() % tileSide) = random() % 4000;
    write(leaf, data);
    const std::string good = readBytes(getPath(leaf));
    // The first two files claim a length one byte too short and one too long. The cuts fall inside
    // the length, right behind it, within the stream and in the checksum that ends a zlib stream.
    std::vector<std::string> files = {"\xC1" + good.substr(1), "\xC3" + good.substr(1)};
    for (const std::size_t size :
         std::initializer_list<std::size_t>{0, 3, 4, 7, good.size() / 2, good.size() - 5, good.size() - 1})
        files.push_back(good.substr(0, size));
    for (int i = 0; i < 30; ++i) files.push_back(corrupt(good, random));

    for (const std::string& file : files) {
        const Logger log(folder.path("/"));
        writeBytes(getPath(leaf), file);
        // Damage may leave the heights intact, so a file that still loads passes if it gives the
        // right ones.
        if (const MMData loaded = load(leaf); loaded.heights)
            EXPECT_TRUE(*loaded.heights == *data.heights) << "wrong heights from " << file.size() << " bytes";
        else
            EXPECT_THAT(readBytes(folder.path("log.txt")),
                        testing::EndsWith("Corrupted file: " + getPath(leaf) + "\n"));
        EXPECT_TRUE(leaf.isLoadable());
    }
    writeBytes(getPath(leaf), files[0]);
    EXPECT_FALSE(load(leaf).heights);
}

TEST_F(Tiles, StayInTheCacheUntilMemoryIsShort) {
    write(leaf, makeFlat(1));
    EXPECT_EQ(getHeightAt(5, 5), 1);
    write(leaf, makeFlat(2));
    EXPECT_EQ(getHeightAt(5, 5), 1);
    // Each call takes two from the capacity, down to a floor of 9. By then the tile has left the
    // cache and is read from disk again.
    for (const int capacity : {19, 17, 15, 13, 11, 9, 9}) {
        cache.OnMustFreeMemory();
        EXPECT_EQ(cache.getCapacity(), capacity);
    }
    EXPECT_EQ(getHeightAt(5, 5), 2);
}

TEST(TerrainIndex, IsReadLineByLine) {
    const TemporaryFolder folder;
    const std::string path = folder.path("common.ti");
    EXPECT_THAT(parseTIFile(path), testing::IsEmpty());
    ASSERT_TRUE(writeTIFile(path, {27859, 0}));
    EXPECT_THAT(parseTIFile(path), testing::ElementsAre(27859, 0));

    // The first line must be exactly 0. A line counts once its line break is there, so the
    // trailing 13 is dropped and a lone 1 is not even an error. Leading blanks and a tail such as
    // km are passed over, and an empty line or a word reads as 0.
    const struct {
        std::string text;
        std::vector<int> ids;
        std::string console = "";
    } cases[] = {{"0\n12\n13", {12}},
                 {"0\n\n7\n", {0, 7}},
                 {"0\n \t5 km\nx\n", {5, 0}},
                 {"1", {}},
                 {"1\n12\n", {}, "Error: Wrong format.\n"},
                 {"00\n12\n", {}, "Error: Wrong format.\n"}};
    for (const auto& [text, ids, console] : cases) {
        writeBytes(path, text);
        testing::internal::CaptureStdout();
        const std::vector<int> read = parseTIFile(path);
        EXPECT_EQ(testing::internal::GetCapturedStdout(), console) << text;
        EXPECT_EQ(read, ids) << text;
    }
}
