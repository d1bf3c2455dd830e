#pragma once

#include <map>
#include <memory>
#include <string>

#include "weather/layers/IWeatherLayer.h"
#include "weather/layers/IWeatherLayerRenderer.h"

/// Weather layers by name, and a renderer for each type. The getters answer null or false for what isn't
/// here.
class WeatherLayers {
public:
    /// The layer is visible, and replaces one of the same name.
    void registerWeatherLayer(const std::string& name, std::unique_ptr<IWeatherLayer> layer);
    IWeatherLayer* getWeatherLayer(const std::string& name) const;

    void setWeatherLayerVisible(const std::string& name, bool visible);
    bool isWeatherLayerVisible(const std::string& name) const;

    void setWeatherLayerRenderer(IWeatherLayer::Type type, std::unique_ptr<IWeatherLayerRenderer> renderer);
    IWeatherLayerRenderer* getWeatherLayerRenderer(IWeatherLayer::Type type) const;

    /// The visible ones, in the order of their names.
    void renderWeatherLayers(Map2D* map, const ChartPosition& northWest, const ChartPosition& southEast,
                             double scale) const;

private:
    struct WXLayerParams {
        std::unique_ptr<IWeatherLayer> layer;
        bool visible = true;
    };

    std::map<std::string, WXLayerParams> weatherLayers_;
    std::map<IWeatherLayer::Type, std::unique_ptr<IWeatherLayerRenderer>> layerRenderers_;
};
