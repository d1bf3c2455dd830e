#pragma once

#include <string>
#include <unordered_map>

#include "foundation/irrlicht.h"

class AirspaceElement;
class ElementPainter;

/// How each class of airspace looks in one of the chart styles.
class AirspaceStyle {
public:
    struct ClassStyle {
        irr::video::ITexture* texture;  // of the band along the outline
        irr::video::SColor colour;
        float textureScale;  // larger: shorter dashes
        float width;         // pixels
        bool joined;         // the texture bends through corners
        bool fillAtSurface;
        irr::video::SColor fillColour;
    };

    AirspaceStyle(const ElementPainter& painter, bool light);

    const ClassStyle& find(const AirspaceElement& airspace) const;

private:
    const ClassStyle& findOr(const std::string& name, const char* otherwise) const;

    bool light_;
    std::unordered_map<std::string, ClassStyle> classes_;
};
