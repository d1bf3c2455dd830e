#pragma once

/// Weather that covers an area of the map, such as a radar picture.
class IWeatherLayer {
public:
    /// Picks the renderer. No kind of layer is defined so far.
    enum class Type : int {};

    virtual ~IWeatherLayer() = default;

    virtual Type getType() const = 0;
};
