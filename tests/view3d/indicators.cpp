// The indicators over the scene, by what they ask a canvas to draw.

#include "view3d/overlay/indicators.h"

#include <gmock/gmock.h>

#include "foundation/geo/units.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "view3d/overlay/TrackBar.h"
#include "view3d/overlay/ViewSheet.h"

using namespace irr;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;

namespace {

/// A panel of 700 x 600 pixels, so that a bar is 100 wide. Letters are 10 x 20.
class Indicators : public testing::Test, public ICanvas {
protected:
    // What the canvas was asked to draw. For a line, the corners of the place are its two ends in
    // the order given, so the box may be turned over.
    struct Shape {
        core::recti place;
        u32 color;
        float angle = 0;
    };

    Indicators() {
        // Without the small addition, a seventh of 700 could come out just below 100 and be cut to
        // 99.
        setup.barWidthFraction = 1.0 / 7 + 1e-9;
        setup.pfdVertRatio = 0.25;
        flight.hasAltitude = true;
    }

    // Forgets what was drawn before and starts a sheet that draws on this fixture. Call it for
    // each drawing, after setting the panel size; otherwise texts and shapes of the former one
    // would be counted again.
    ViewSheet startSheet() {
        texts.clear();
        textBoxes.clear();
        boxes.clear();
        pictures.clear();
        return {*this, panel, 600, setup, flight, units, line_};
    }
    void drawAll() {
        const ViewSheet sheet = startSheet();
        for (const auto draw : {drawSpeedBar, drawAngleOfAttack, drawAltitudeBar, drawVerticalSpeedBar,
                                drawBankIndicator, drawHeadingText})
            draw(sheet);
        // The track bar is an object because it remembers turn rates from one drawing to the next;
        // the other indicators are plain functions.
        trackBar.draw(sheet, 100);
    }
    const Shape& boxBehind(const std::wstring& text) {
        // Finds the box drawn with exactly the rectangle of the text. There must be one, since the
        // result is dereferenced unchecked.
        return *std::ranges::find(boxes, textBoxes.at(text), &Shape::place);
    }

    core::dimension2di panel{700, 600};
    ViewSetup setup;
    FlightData flight;
    units::UnitConverter units{true};
    TrackBar trackBar;

    std::vector<std::wstring> texts;
    // A text drawn twice keeps its last place here, while the list above keeps both and their
    // order.
    std::map<std::wstring, core::recti> textBoxes;
    std::vector<Shape> boxes;
    std::map<CanvasPicture, std::vector<Shape>> pictures;

private:
    void drawBox(CanvasBox, const core::recti& box, video::SColor color) override {
        boxes.push_back({box, color.color});
    }
    void drawPicture(CanvasPicture picture, core::vector2di position, core::dimension2di size,
                     video::SColor color, float angle, core::vector2df) override {
        pictures[picture].push_back({{position, size}, color.color, angle});
    }
    void drawLine(CanvasPicture stroke, core::vector2df from, core::vector2df to, int,
                  video::SColor color) override {
        // Coordinates are cut to whole pixels, which is one reason why rows are compared with a
        // tolerance of 1.
        pictures[stroke].push_back({{s32(from.X), s32(from.Y), s32(to.X), s32(to.Y)}, color.color});
    }
    void drawText(const wchar_t* text, const core::recti& box, const TextLook&) override {
        texts.push_back(text);
        textBoxes[text] = box;
    }
    core::dimension2di measure(const wchar_t* text, float scale) const override {
        // With letters of one fixed size, the expected places can be worked out by hand and don't
        // depend on a font.
        return {s32(10 * scale * std::wcslen(text)), s32(20 * scale)};
    }
    float fit(const wchar_t*, core::dimension2di) const override { return 1; }
    float getRatio(CanvasPicture) const override { return 0.5f; }

    std::wstring line_;
};

using Texts = std::vector<std::wstring>;

}  // namespace

TEST_F(Indicators, ShowTheBestSpeedAndTheOthersBelowIt) {
    const struct {
        std::optional<double> air, ground, trueAir;
        bool wantsTrue;
        Texts last;
    } cases[] = {
        {{}, 80, {}, false, {L"GS kts", L"80"}},
        {{}, {}, {}, true, {L"GS kts", L"n/A", L"TAS kts", L"n/A"}},
        {12, {}, 12, false, {L"IAS kts", L"0", L"TAS kts", L"0"}},
        {101.5, 93, 110, true, {L"IAS kts", L"102", L"GS kts", L"93", L"TAS kts", L"110"}},
    };
    for (const auto& each : cases) {
        flight = {};
        flight.airSpeed = each.air;
        flight.groundSpeed = each.ground;
        flight.trueAirspeed = each.trueAir;
        setup.options.renderTrueAirspeed = each.wantsTrue;
        drawSpeedBar(startSheet());
        // The labels of the scale are drawn before these texts, so just the end of the list is
        // compared.
        EXPECT_EQ(Texts(texts.end() - each.last.size(), texts.end()), each.last);
        EXPECT_THAT(texts, Not(Contains(L"-10")));
    }
}

TEST_F(Indicators, SlideTheSpeedScaleWithItsRanges) {
    // 384 pixels at 9.6 a knot show 40 knots, here from 115 to 155. The mark for 140 lies 5 knots
    // above the middle, at 300 - 5 * 9.6 = 252.
    flight.airSpeed = 135;
    flight.vSpeeds = {.Vso = 40, .Vs = 50, .Vfe = 120, .Vno = 140, .Vne = 150, .Vsse = 90};
    drawSpeedBar(startSheet());
    // The inside is (108, 108) to (192, 492): 9.6 pixels a knot around row 300.
    EXPECT_EQ(boxes[0].place, core::recti(100, 99, 200, 500));
    EXPECT_NEAR(textBoxes.at(L"140").getCenter().Y, 252, 1);
    EXPECT_NEAR(textBoxes.at(L"120").getCenter().Y, 444, 1);
    const std::vector<Shape>& bands = pictures[CanvasPicture::Band];
    ASSERT_EQ(bands.size(), 3u);
    // Green reaches from Vs to Vno, but 50 knots are far below the scale, so it ends at its lower
    // edge, 492. Yellow goes from 140 up to 150, at 300 - 15 * 9.6 = 156, and white from 120, at
    // 444, down to the edge.
    for (const auto& [index, color, top, bottom] :
         {std::tuple(0, 0xff00ff00, 252, 492), {1, 0xffffff00, 156, 252}, {2, 0xffffffff, 444, 492}}) {
        EXPECT_EQ(bands[index].color, color);
        EXPECT_NEAR(bands[index].place.UpperLeftCorner.Y, top, 1);
        EXPECT_NEAR(bands[index].place.LowerRightCorner.Y, bottom, 1);
    }
    const auto countLines = [&](u32 color) {
        return std::ranges::count(pictures[CanvasPicture::RoundLine], color, &Shape::color);
    };
    EXPECT_EQ(countLines(0xffff0000), 1);
    EXPECT_EQ(countLines(0xff004589), 0) << "off the scale";
    // A line for every 5 knots makes seven.
    EXPECT_EQ(countLines(white), 7) << "120 to 150: the next would cross the title";
}

TEST_F(Indicators, SplitAltitudesOfFourDigits) {
    flight.altimeterSetting = L"1013";
    // From 1000 ft on, the hundreds and the rest are separate texts: 3517 is shown as 3520, in 35
    // and 20, and 12004 as 12000. Smaller values stay in one piece.
    const std::pair<std::optional<double>, Texts> cases[] = {
        {3517, {L"35", L"20"}}, {12004, {L"120", L"00"}}, {980, {L"980"}}, {-40, {L"-40"}}, {{}, {L"n/A"}}};
    for (auto [feet, expected] : cases) {
        flight.indicatedAltitude = feet ? std::optional(*feet * metresPerFoot) : std::nullopt;
        drawAltitudeBar(startSheet());
        // The title comes before the value and the altimeter setting after it. Labels of the scale
        // stand before all of them and are missing without an altitude.
        expected.insert(expected.begin(), L"MSL (100ft)");
        expected.push_back(L"1013");
        EXPECT_EQ(Texts(texts.end() - expected.size(), texts.end()), expected);
        EXPECT_EQ(texts.size() > expected.size(), feet.has_value()) << "the scale";
    }
}

TEST_F(Indicators, WarnOfTheSafeAltitude) {
    flight.safeAltitude = 2345 * metresPerFoot;
    flight.terrainElevation = 345 * metresPerFoot;
    // A foot is 0.96 pixels, so the label moves from row 291 to 195 when the aircraft is 100 ft
    // too low. At 200 ft above it is near the lower end of the scale, and at 400 ft it is held
    // there. Exactly at the safe altitude is still red.
    for (const auto& [above, color, row] : {std::tuple(-100, 0xffff0000, 195),
                                            {0, 0xffff0000, 291},
                                            {200, 0xffffff00, 484},
                                            {400, 0xff00ff00, 494}}) {
        flight.indicatedAltitude = flight.altitude = *flight.safeAltitude + above * metresPerFoot;
        drawAltitudeBar(startSheet());
        EXPECT_EQ(boxBehind(L"2345").color, color);
        EXPECT_NEAR(textBoxes.at(L"2345").getCenter().Y, row, 1);
        // The terrain lies 2000 ft below the safe altitude.
        EXPECT_EQ(texts.back(), L"AGL: " + std::to_wstring(2000 + above) + L" ft");
    }
    // Takes away one condition at a time and restores it, so that each is shown to be needed on
    // its own.
    for (bool* const needed : {&flight.hasAltitude, &setup.options.terrain}) {
        *needed = false;
        drawAltitudeBar(startSheet());
        EXPECT_THAT(texts, Not(Contains(testing::AnyOf(L"2345", L"AGL: 2400 ft"))));
        *needed = true;
    }
}

TEST_F(Indicators, MoveTheVerticalSpeedAlongAFixedScale) {
    flight.verticalSpeed = 3002 * metresPerFoot / 60;
    drawVerticalSpeedBar(startSheet());
    EXPECT_EQ(texts, (Texts{L"ft/min", L"-1 ", L"1 ", L"3000"}));
    // The marks are 2000 ft/min apart, so half their distance stands for 1000. A climb of 3000
    // lies three times that above the middle row, 300.
    const int perThousand = (textBoxes.at(L"-1 ").getCenter().Y - textBoxes.at(L"1 ").getCenter().Y) / 2;
    EXPECT_NEAR(textBoxes.at(L"3000").getCenter().Y, 300 - 3 * perThousand, 3);

    flight.verticalSpeed = 99000 * metresPerFoot / 60;
    drawVerticalSpeedBar(startSheet());
    EXPECT_EQ(textBoxes.at(L"99000").UpperLeftCorner.Y, 0) << "it stops at the panel's edge";
    flight.terrainElevation = 0;
    flight.verticalSpeed = -*flight.verticalSpeed;
    drawAltitudeBar(startSheet());
    // Copied, because the next sheet forgets the boxes. The label of a steep descent has to stay
    // below the scale's lower mark without covering this text.
    const core::recti heightAboveGround = textBoxes.at(L"AGL: 0 ft");
    drawVerticalSpeedBar(startSheet());
    EXPECT_GT(textBoxes.at(L"-99000").UpperLeftCorner.Y, textBoxes.at(L"-1 ").LowerRightCorner.Y);
    EXPECT_FALSE(textBoxes.at(L"-99000").isRectCollided(heightAboveGround));

    // The marks are 5 m/s in the unit shown, rounded: 9.7 knots give 10, 18 km/h give 18 and 11.2
    // mph give 11. Values have one decimal, which is dropped when it is 0. 1.25 lies exactly
    // between two and becomes 1.2.
    const struct {
        std::string unit;
        std::optional<double> speed;  // m/s
        Texts texts;
    } cases[] = {
        {"m/s", -2, {L"m/s", L"-5 ", L"5 ", L"-2"}},    {"m/s", 1.25, {L"m/s", L"-5 ", L"5 ", L"1.2"}},
        {"m/s", {}, {L"m/s", L"-5 ", L"5 ", L"n/A"}},   {"knots", 5, {L"kts", L"-10 ", L"10 ", L"9.7"}},
        {"km/h", 5, {L"km/h", L"-18 ", L"18 ", L"18"}}, {"mph", 5, {L"mph", L"-11 ", L"11 ", L"11.2"}}};
    for (const auto& each : cases) {
        IniFile settings;
        settings.set("", "VERTICAL_SPEED", each.unit);
        units.readDefaultUnitsFromIni(settings, "");
        flight.verticalSpeed = each.speed;
        drawVerticalSpeedBar(startSheet());
        EXPECT_EQ(texts, each.texts);
    }
}

TEST_F(Indicators, LightTheStepOfTheAngleOfAttack) {
    // Seven pictures follow one another in the enumeration, and a share outside 0 to 1 takes the
    // first or the last. The pointer isn't held back: at 1.4 it stands above the gauge, at -0.3
    // below it.
    for (const auto& [share, step] : {std::pair(-0.3, 0), {0.5, 3}, {1.4, 6}}) {
        flight.angleOfAttack = share;
        drawAngleOfAttack(startSheet());
        const core::recti gauge =
            pictures.at(CanvasPicture(int(CanvasPicture::AngleOfAttack) + step))[0].place;
        EXPECT_NEAR(pictures.at(CanvasPicture::AngleOfAttackPointer)[0].place.getCenter().Y,
                    gauge.LowerRightCorner.Y - share * gauge.getHeight(), 1);
    }
}

TEST_F(Indicators, TurnTheBankScaleOnlyWithAnAttitude) {
    flight.slip = -0.4;
    flight.orientation = createRollMatrix(-0.5236);  // right wing down
    drawBankIndicator(startSheet());
    // The roll is already set, but without hasAttitude it must not be shown as if it were
    // measured.
    EXPECT_THAT(pictures[CanvasPicture::BankScale], IsEmpty());

    flight.hasAttitude = true;
    drawBankIndicator(startSheet());
    const Shape scale = pictures.at(CanvasPicture::BankScale).at(0);
    // 0.5236 radians are 30 degrees. The scale turns by a positive angle for the right wing down,
    // against the sign of the matrix.
    EXPECT_NEAR(scale.angle, 30, 0.01);
    EXPECT_NEAR(pictures.at(CanvasPicture::SlipBall)[0].place.UpperLeftCorner.X,
                350 - scale.place.getWidth() / 4, 2);
}

TEST_F(Indicators, AverageTheTurnRate) {
    // The text changes every 0.3 s and shows the mean of the rates since the last change, without
    // the one just drawn: at 0.3 it is (2 + 4 + 6) / 3 = 4.0, and at 0.6 just the -0.5. The -0.004
    // must not read "-0.0". An arrow shows for 0.5 but not for 0.35.
    for (const auto& [secs, rate, text, arrows] : {std::tuple(0.0, 2.0, L"0.0", 0),
                                                   {0.1, 4, L"0.0", 0},
                                                   {0.15, 6, L"0.0", 0},
                                                   {0.3, -0.5, L"4.0", 1},
                                                   {0.6, 0.35, L"-0.5", 1},
                                                   {0.9, -0.004, L"0.4", 0},
                                                   {1.2, 0, L"0.0", 0}}) {
        flight.turnRate = rate;
        // The same bar is drawn each time, since the mean depends on the earlier calls.
        trackBar.draw(startSheet(), 100 + secs);
        const std::wstring shown = text + std::wstring(L" \u00B0/s");
        ASSERT_THAT(texts, Contains(shown));
        EXPECT_EQ(std::ranges::count(pictures[CanvasPicture::Pointer], white, &Shape::color), arrows) << secs;
        EXPECT_EQ(textBoxes.at(shown).getCenter().X < 345, shown[0] == L'-');
    }
}

TEST_F(Indicators, TellTheWayToTheTarget) {
    const struct {
        std::optional<double> lengthNm;
        std::optional<int> secs;
        const wchar_t* text;
    } cases[] = {{9.96, 11140, L"XSMP 10.0NM 03:06h"},
                 {10.4, 3580, L"XSMP 10NM 01:00h"},
                 {0, 90, L"XSMP 0.0NM 00:01h"},
                 {{}, {}, L"XSMP "}};
    for (const auto& each : cases) {
        flight.guidance = {true, L"XSMP", {}, each.lengthNm, each.secs};
        const core::recti covered = trackBar.draw(startSheet(), 0);
        EXPECT_EQ(texts, (Texts{each.text, L"0"}));
        // The caller learns how far down the bar reaches, text included.
        EXPECT_EQ(covered.LowerRightCorner.Y, textBoxes.at(each.text).LowerRightCorner.Y);
    }

    flight.heading = 350;  // the scale has 6.1 pixels a degree
    // A bearing of 5 lies 15 degrees to the right across north: 350 + 15 * 6.1 = 441. At 330, 20
    // degrees to the left, the end of the scale is reached. Beyond it the number stays near that
    // side, and the pointer turns sideways, 180 for left and 0 for right.
    for (const auto& [bearing, column, angle] :
         {std::tuple(5, 441, -90), {330, 228, -90}, {329, 263, 180}, {100, 437, 0}}) {
        flight.guidance.bearing = bearing;
        trackBar.draw(startSheet(), 0);
        EXPECT_NEAR(textBoxes.at(std::to_wstring(bearing)).getCenter().X, column, 1);
        EXPECT_EQ(pictures[CanvasPicture::Pointer][0].angle, angle);
    }
}

TEST_F(Indicators, PreferTheTrueHeading) {
    drawHeadingText(startSheet());
    EXPECT_EQ(texts, (Texts{L"Mag. Heading:", L"n/A"}));
    flight.magneticHeading = 123.6;
    drawHeadingText(startSheet());
    EXPECT_EQ(texts, (Texts{L"Mag. Heading:", L"124"}));
    flight.trueHeading = 359.5;
    drawHeadingText(startSheet());
    // 359.5 is rounded up to 360 and doesn't turn into 0.
    EXPECT_EQ(texts, (Texts{L"True Heading:", L"360"}));
}

TEST_F(Indicators, MakeRoomInALowPanel) {
    panel.Height = 400;
    flight.turnRate = 0;
    flight.guidance = {true, L"XSMP", {}, {}, {}};
    drawAll();
    // The bar narrows from 100 to 72 pixels and keeps 54 free above and below, where the texts of
    // the track bar need the room.
    EXPECT_EQ(boxes[0].place, core::recti(114, 54, 186, 346));
    EXPECT_EQ(textBoxes.at(L"XSMP ").LowerRightCorner.Y, 400);
}

TEST_F(Indicators, KeepBothSpeedBoxesInALowPanel) {
    panel.Height = 400;
    flight.airSpeed = 102;
    flight.groundSpeed = 93;
    flight.trueAirspeed = 111;
    drawSpeedBar(startSheet());
    // The true airspeed ends at the panel's lower edge, and the ground speed stands 27 pixels
    // higher, so that neither is cut off or covered.
    EXPECT_EQ(textBoxes.at(L"93").LowerRightCorner.Y, 373);
    EXPECT_EQ(textBoxes.at(L"111").LowerRightCorner.Y, 400);
}

TEST_F(Indicators, GiveTheTitlesPlaceToTheSafeAltitude) {
    flight.safeAltitude = 1000;
    // At 100 ft above the aircraft the label of the safe altitude is still clear of the title. At
    // 185 ft, some 178 pixels further up, it reaches the title's place, and the title gives way.
    // At 500 ft the title is back.
    for (const auto& [belowFt, titles] : {std::pair(100, 1), {185, 0}, {500, 1}}) {
        flight.indicatedAltitude = flight.altitude = 1000 - belowFt * metresPerFoot;
        drawAltitudeBar(startSheet());
        EXPECT_EQ(std::ranges::count(texts, L"MSL (100ft)"), titles) << belowFt;
    }
}

TEST_F(Indicators, StayFewWithAnySettingsAndValues) {
    flight.airSpeed = flight.verticalSpeed = flight.angleOfAttack = flight.turnRate = 999999;
    flight.indicatedAltitude = flight.safeAltitude = flight.heading = -999999;
    // With a range of 0, below 0 or far too large, the steps of a scale could come out as nothing
    // or as millions.
    for (const int range : {0, -5, 2000000000}) {
        for (const double ratio : {0.0, -1.0, 0.3, 1e300, std::nan("")}) {
            for (const core::dimension2di size :
                 {core::dimension2di(1, 1), {700, 30}, {30, 600}, {700, 600}}) {
                setup.speedRange = setup.altRange = setup.trackRange = range;
                setup.pfdVertRatio = ratio;
                panel = size;
                drawAll();
                // The limit is generous; it is there to catch a scale that draws without end, not
                // to fix an exact number.
                EXPECT_LT(pictures[CanvasPicture::RoundLine].size() + texts.size(), 1500u);
            }
        }
    }
}
