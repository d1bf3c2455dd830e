/*
 * Checks the mapping from geographic views to web map tiles: the edges of a tile, the zoom chosen
 * for a view, and the order and number of the tiles that cover it. The view tests go through one
 * helper that fixes the last two arguments, so just the corners and the share vary.
 */
#include "foundation/geo/OSMTileIndex.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

static std::vector<OSMTileIndex> getTiles(ChartPosition northWest, ChartPosition southEast,
                                          double share = 1) {
    std::vector<OSMTileIndex> tiles;
    addBestResolutionTileIndices(tiles, northWest, southEast, share, 921600, 11);
    return tiles;
}

// Zoom 5 has 32 columns of 11.25 degrees, so column 17 starts at 17 * 11.25 - 180 = 11.25.
TEST(OSMTileIndex, KnowsItsCorners) {
    const OSMTileIndex tile{17, 11, 5};
    EXPECT_EQ(tile.getNWEdge().longitude, 11.25);
    EXPECT_NEAR(tile.getNWEdge().latitude, 48.922499, 1e-6);
    EXPECT_EQ(tile.getSEEdge().longitude, 22.5);
    EXPECT_NEAR(tile.getSEEdge().latitude, 40.979898, 1e-6);
    // Column and row are larger here, so the order holds only because zoom is compared before
    // them.
    EXPECT_LT((OSMTileIndex{99, 99, 4}), tile);
}

TEST(OSMTileIndex, CoversAViewAtTheZoomThatFitsTheScreen) {
    const std::vector<OSMTileIndex> tiles = getTiles({8, 50}, {10, 49});
    // Seven columns, 534 to 540, times five rows, 347 to 351, listed from the north-west to the
    // south-east tile.
    ASSERT_EQ(tiles.size(), 35u);
    EXPECT_EQ(tiles.front(), (OSMTileIndex{534, 347, 10}));
    EXPECT_EQ(tiles.back(), (OSMTileIndex{540, 351, 10}));
    // A step down in zoom quarters the number of tiles over an area, so a quarter of the share
    // costs one level.
    EXPECT_EQ(getTiles({8, 50}, {10, 49}, 0.25).front().zoom, 9);

    EXPECT_THAT(getTiles({359.99, 0.02}, {0.01, 0.01}),
                ElementsAre(OSMTileIndex{1023, 1023, 11}, OSMTileIndex{1024, 1023, 11}));
    // Tiles run from west to east, so column 0 follows 2047 across the antimeridian.
    EXPECT_THAT(getTiles({179.99, 0.02}, {180.01, 0.01}),
                ElementsAre(OSMTileIndex{2047, 1023, 11}, OSMTileIndex{0, 1023, 11}));
}

TEST(OSMTileIndex, StaysWithinTheWebMapAndAHundredTiles) {
    EXPECT_EQ(getTiles({0, 90}, {360, -90}).size(), 16u);
    // The Web Mercator map ends near latitude 85.05, so this view lies wholly beyond it.
    EXPECT_THAT(getTiles({10, 89}, {20, 86}), ElementsAre());
    EXPECT_THAT(getTiles({10, NAN}, {20, 0}), ElementsAre());
    // A sliver this flat has little area but would span over 2000 columns at zoom 11, so the limit
    // must hold for the width too.
    EXPECT_THAT(getTiles({0, 90}, {359, 85.05}).size(), testing::AllOf(testing::Gt(0u), testing::Le(100u)));
}
