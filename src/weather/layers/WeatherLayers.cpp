#include "weather/layers/WeatherLayers.h"

#include <utility>

#include "foundation/files/Logger.h"

void WeatherLayers::registerWeatherLayer(const std::string& name, std::unique_ptr<IWeatherLayer> layer) {
    weatherLayers_[name] = {std::move(layer)};
}

IWeatherLayer* WeatherLayers::getWeatherLayer(const std::string& name) const {
    const auto found = weatherLayers_.find(name);
    return found == weatherLayers_.end() ? nullptr : found->second.layer.get();
}

void WeatherLayers::setWeatherLayerVisible(const std::string& name, bool visible) {
    const auto found = weatherLayers_.find(name);
    if (found != weatherLayers_.end()) found->second.visible = visible;
}

bool WeatherLayers::isWeatherLayerVisible(const std::string& name) const {
    const auto found = weatherLayers_.find(name);
    return found != weatherLayers_.end() && found->second.visible;
}

void WeatherLayers::setWeatherLayerRenderer(IWeatherLayer::Type type,
                                            std::unique_ptr<IWeatherLayerRenderer> renderer) {
    layerRenderers_[type] = std::move(renderer);
}

IWeatherLayerRenderer* WeatherLayers::getWeatherLayerRenderer(IWeatherLayer::Type type) const {
    const auto found = layerRenderers_.find(type);
    return found == layerRenderers_.end() ? nullptr : found->second.get();
}

void WeatherLayers::renderWeatherLayers(Map2D* map, const ChartPosition& northWest,
                                        const ChartPosition& southEast, double scale) const {
    for (const auto& [name, params] : weatherLayers_) {
        if (!params.visible) continue;
        if (IWeatherLayerRenderer* const renderer = getWeatherLayerRenderer(params.layer->getType()))
            renderer->render(map, *params.layer, northWest, southEast, scale);
        else
            writeLog("ERROR: Weather Layer Renderer is missing.\n");
    }
}
