#pragma once

#include <array>
#include <cstdint>

/// The colours of the map itself in one of the chart styles, as 0xAARRGGBB.
struct MapStyle {
    std::uint32_t background;

    // The terrain, see OGLTerrain2DCB
    std::uint32_t water;
    std::uint32_t minimum;
    float ambient;
    float ambientUnderWarnings;

    // Traffic
    double nearLevel = 255;  // the most red in its altitude
    double farLevel = 255;   // the most green
    std::uint32_t text;

    std::uint32_t zoomWidget;
    std::uint32_t zoomWidgetPressed;
    std::uint32_t scale;
    std::uint32_t overlay;
    bool tileBackgrounds;
};

inline constexpr MapStyle darkMapStyle{.background = 0xff518949,
                                       .water = 0xff00326c,
                                       .minimum = 0xff000000,
                                       .ambient = 0.5f,
                                       .ambientUnderWarnings = 0.5f,
                                       .text = 0xffffffff,
                                       .zoomWidget = 0xa0ffffff,
                                       .zoomWidgetPressed = 0xc8ffffff,
                                       .scale = 0xffffffff,
                                       .overlay = 0x80ffffff,
                                       .tileBackgrounds = false};

constexpr MapStyle makeLightMapStyle(bool tileBackgrounds) {
    return {.background = 0xffe8ffdb,
            .water = 0xffa1cfe6,
            .minimum = 0xffe8ffdb,
            .ambient = 0,
            .ambientUnderWarnings = 0.5f,
            .text = 0xff202020,
            .zoomWidget = 0xff808080,
            .zoomWidgetPressed = 0xff808080,
            .scale = 0xff000000,
            .overlay = 0x40606060,
            .tileBackgrounds = tileBackgrounds};
}

/// By IChartElementRenderer::Style2D.
inline constexpr std::array<MapStyle, 3> map2dStyle{darkMapStyle, makeLightMapStyle(false),
                                                    makeLightMapStyle(true)};

inline constexpr std::uint32_t opaqueWhite = 0xffffffff;
