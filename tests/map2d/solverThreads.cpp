// The solver that moves labels apart, on its own and on its worker.

#include <gtest/gtest.h>

#include <numbers>
#include <random>
#include <thread>

#include "foundation/geo/geodesy.h"
#include "map2d/labels/ConcurrentRectangleGradientDescent.h"
#include "map2d/labels/RGDContent.h"
#include "map2d/labels/RectangleQuadTree.h"

using Box = RectangleGradientDescent::Box;
using Rectangle = RectangleGradientDescent::Rectangle;

// The solver takes and stores its angles in radians. The tests multiply by this on the way in and
// divide by it to compare in degrees.
constexpr double degree = std::numbers::pi / 180;
static const Box space(-2400, -1440, 2400, 1440);

// Both labels are 40 by 10 and start at the same angle with their anchors only 10 apart, so they
// overlap until the solver has turned them.
static void addTwoNeighbours(RectangleGradientDescent& descent) {
    for (const double x : {0, 10}) descent.addRectangle({x, 0, 40, 10, 0, 10, 10});
}

// It has no time limit of its own. The steps or seconds given to start() must end the run, or the
// test hangs here.
static void waitForEnd(ConcurrentRectangleGradientDescent& solver) {
    while (solver.isRunning()) std::this_thread::yield();
}

TEST(LabelSolver, KeepsABoxAtItsAnchorAndWithinItsLimit) {
    Rectangle label{0, 0, 40, 10, 0, 10, 10};
    for (int angle = 0; angle < 360; angle += 15) {
        label.angle = angle * degree;
        const Box box = label.convertToRect();
        // The anchor box reaches from -5 to 5. On each axis the gap is positive when the label
        // lies beside it and negative when the two overlap there.
        const double gapX = std::max(box.UpperLeftCorner.X - 5, -5 - box.LowerRightCorner.X);
        const double gapY = std::max(box.UpperLeftCorner.Y - 5, -5 - box.LowerRightCorner.Y);
        // A larger gap of 0 means that they touch without overlapping. A box from (5, -5) to (45,
        // 5) has gapX 0 and gapY -10, which gives 0.
        EXPECT_NEAR(std::max(gapX, gapY), 0, 1e-9) << angle;
    }
    const Box limit(-10, -12, 100, 100);
    // The limit moves the box and does not cut it: -10 + 40 = 30 and -12 + 10 = -2. It also
    // outranks the contact with the anchor, which this box overlaps.
    EXPECT_EQ((Rectangle{0, 0, 40, 10, 0, 10, 10, &limit}.convertToRect()), Box(-10, -12, 30, -2));
}

TEST(LabelSolver, TurnsTwoNeighboursApart) {
    RectangleGradientDescent descent(space);
    // Without a step nothing can be found to have converged, not even an empty solver. One step is
    // enough for that.
    EXPECT_FALSE(descent.optimize(0, degree, 0.01, false));
    EXPECT_TRUE(descent.optimize(1, degree, 0.01, false));
    addTwoNeighbours(descent);
    // Each step turns a label by half a degree here, so 67 steps make 33.5. The next step reports
    // the end and leaves the angles as they are.
    EXPECT_FALSE(descent.optimize(67, degree, 0.01, false));
    EXPECT_TRUE(descent.optimize(1, degree, 0.01, false));
    EXPECT_NEAR(descent.getRectangle(0)->rectangle.angle / degree, -33.5, 1e-6);
    EXPECT_NEAR(descent.getRectangle(1)->rectangle.angle / degree, 33.5, 1e-6);
    EXPECT_FALSE(descent.getRectangle(0)->box.isRectCollided(descent.getRectangle(1)->box));
}

TEST(LabelSolver, MakesRoomForALabelThatStaysOnItsAnchor) {
    // The second anchor lies 35 units along x from the first. That is less than the label width of
    // 60, so the labels start in collision.
    const ChartPosition anchor{11, 49}, beside = Vector3df642ChartPosition(anchor, {35, 0, 0});
    const RGDContent::Frame frame{anchor, 0, 1};
    ConcurrentRectangleGradientDescent solver(space);
    RGDContent fixed({.anchor = anchor, .side = LabelPlace::Side::None}, {60, 20}, frame);
    RGDContent free({.anchor = beside, .angle = 290}, {60, 20}, frame);
    // The order sets the indices used below: rectangle 0 is the fixed label, rectangle 1 the free
    // one.
    for (RGDContent* label : {&fixed, &free}) label->calculateRGDRect(solver, frame);
    RectangleGradientDescent& descent = solver.getRectangleGradientDescent();
    EXPECT_TRUE(descent.getRectangle(0)->box.isRectCollided(descent.getRectangle(1)->box));
    descent.optimize(400, degree, 0.01, false);
    EXPECT_FALSE(descent.getRectangle(0)->box.isRectCollided(descent.getRectangle(1)->box));
    // This carries the solved rectangle back into the label. It needs the same frame as
    // calculateRGDRect, or the position would not return to the anchor.
    fixed.backAnnotatePosition(frame);
    EXPECT_LT(calcDistance2(fixed.getLabelPosition(), anchor), 0.1);
}

TEST(LabelSolver, AvoidsOtherAnchorsOnlyWhenAsked) {
    for (const bool obstacles : {false, true}) {
        RectangleGradientDescent descent(space);
        // Both pointers are used after another addRectangle and after the solve, so the solver
        // must not move its rectangles in memory.
        const auto* label = descent.addRectangle({0, 0, 40, 10, 0, 10, 10});
        const auto* other = descent.addRectangle({18, -12, 4, 4, 0, 10, 10});
        EXPECT_TRUE(descent.optimize(400, degree, 0.01, obstacles));
        // Without obstacles the overlap has to remain. This proves that the starting position does
        // cover the other anchor, and that the flag makes the difference.
        EXPECT_EQ(label->box.isRectCollided(other->rectangle.getAnchorBox()), !obstacles);
    }
}

TEST(RectangleQuadTree, FindsWhatAPlainSearchFinds) {
    std::mt19937 random(7);
    std::uniform_real_distribution<double> place(-150, 150), side(1, 30);
    // Equal points fall into the same quarter at every level, so a tree that splits until its
    // boxes are separate would not come to an end.
    std::vector<Box> boxes{{3, 3, 3, 3}, {3, 3, 3, 3}};  // no split tells these apart
    while (boxes.size() < 300) {
        // Places reach to 150 while the tree covers only 100 to each side, so boxes across its
        // border and wholly outside have to be found too.
        const double x = place(random), y = place(random);
        boxes.emplace_back(x, y, x + side(random), y + side(random));
    }
    RectangleQuadTree tree({-100, -100, 100, 100});
    for (const Box& box : boxes) tree.insert(&box);
    for (const Box& query : boxes) {
        double sum = 0;
        for (const Box& box : boxes) {
            // A tree with a single box serves as the plain search. It gets the same first argument
            // as the full tree, so both treat the query's own box alike.
            RectangleQuadTree single({0, 0, 1, 1});
            single.insert(&box);
            sum += single.calcOverlappingArea(&query, query);
        }
        EXPECT_NEAR(tree.calcOverlappingArea(&query, query), sum, 1e-6);
    }
}

TEST(ConcurrentLabelSolver, EndsByConvergenceStepsOrTime) {
    struct Case {
        unsigned steps;
        double secs, angle;
    };
    ConcurrentRectangleGradientDescent solver(space);
    RectangleGradientDescent& descent = solver.getRectangleGradientDescent();
    // In turn the run ends by convergence, after 10 steps of half a degree, before the first step,
    // and by time. With 0 seconds one step is still made, hence 0.5.
    for (const Case c : {Case{400, 100, 33.5}, {10, 100, 5}, {0, 100, 0}, {400, 0, 0.5}}) {
        descent.clear();
        addTwoNeighbours(descent);
        ASSERT_TRUE(solver.start(c.steps, degree, 0.01, false, c.secs));
        waitForEnd(solver);
        EXPECT_NEAR(descent.getRectangle(1)->rectangle.angle / degree, c.angle, 1e-6);
    }
}

TEST(ConcurrentLabelSolver, GivesItsRectanglesBackWhenAborted) {
    for (int round = 0; round < 20; ++round) {
        ConcurrentRectangleGradientDescent solver(space);
        RectangleGradientDescent& descent = solver.getRectangleGradientDescent();
        // Neither the steps nor the 1000 seconds run out during the test, so the run lasts until
        // it is aborted.
        const auto startEndless = [&] { return solver.start(~0u, degree, 0, false, 1000); };
        addTwoNeighbours(descent);
        ASSERT_TRUE(startEndless());
        // A second start is refused while the worker still has the rectangles.
        EXPECT_FALSE(startEndless());
        solver.abort();
        EXPECT_FALSE(solver.isRunning());
        // Even an immediate abort leaves at least one step done. No wait is needed before reading,
        // since abort() returns after the worker has stopped.
        EXPECT_NE(descent.getRectangle(0)->rectangle.angle, 0);
        descent.clear();
        addTwoNeighbours(descent);
        ASSERT_TRUE(startEndless());  // and is destroyed in mid-solve
    }
}
