#pragma once

#include <map>
#include <string>
#include <string_view>

#include "foundation/Counted.h"
#include "graphics/materials/OGLES2TerrainCB.h"
#include "graphics/materials/OGLTerrain2DCB.h"

/// The materials of the system by their names: "Solid", "VertexAlpha", "TextureAlpha", "Alpha", "AlphaRef",
/// "Aircraft", "Terrain", "Terrain2D", "Terrain2DForRasterChart" and "VertexAndTextureColor".
class MaterialManager {
public:
    /// Compiles the shaders: make one for each device.
    explicit MaterialManager(irr::IrrlichtDevice& device);

    /// EMT_SOLID for a name that there isn't.
    irr::video::E_MATERIAL_TYPE getMaterialType(std::string_view name) const;

    // What the terrain materials go by. Set it before drawing with the one of that name.
    const Counted<OGLES2TerrainCB> terrain{new OGLES2TerrainCB};
    const Counted<OGLTerrain2DCB> terrain2D{new OGLTerrain2DCB};
    const Counted<OGLTerrain2DCB> terrain2DForRasterChart{new OGLTerrain2DCB};

private:
    std::map<std::string, irr::video::E_MATERIAL_TYPE, std::less<>> types_;
};
