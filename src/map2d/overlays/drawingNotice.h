#pragma once

class MapScene;
class MapText;

/// Tells that the chart isn't complete yet.
void drawDrawingNotice(const MapScene& scene, MapText& text);
