/*
 * Maps names to Irrlicht's material types. The constructor enters built-in types first, then
 * replaces or adds those whose shaders it compiles, each tied to the callback that feeds it.
 * Lookups afterwards only read the map.
 */
#include "graphics/materials/MaterialManager.h"

#include "graphics/engine.h"
#include "graphics/materials/VertexAndTextureColorCB.h"

using namespace irr;
using namespace video;

MaterialManager::MaterialManager(IrrlichtDevice& device)
    : types_{{"Solid", EMT_SOLID},
             {"VertexAlpha", EMT_TRANSPARENT_VERTEX_ALPHA},
             {"TextureAlpha", EMT_TRANSPARENT_ALPHA_CHANNEL},
             {"Alpha", EMT_TRANSPARENT_ALPHA_CHANNEL},
             {"AlphaRef", EMT_TRANSPARENT_ALPHA_CHANNEL_REF},
             {"Aircraft", EMT_SOLID},
             {"Terrain", EMT_SOLID},
             {"VertexAndTextureColor", EMT_TRANSPARENT_ALPHA_CHANNEL}} {
    IVideoDriver& driver = *device.getVideoDriver();
    // Without OpenGL, "Terrain" stays solid and "VertexAndTextureColor" keeps the built-in alpha
    // material. The two "Terrain2D" names then have no entry, so getMaterialType gives EMT_SOLID
    // for them.
    if (driver.getDriverType() != EDT_OPENGL) return;  // others run no GLSL
    const auto add = [&](const char* name, const char* vertex, const char* pixel,
                         IShaderConstantSetCallBack& callback) {
        types_[name] = engine::addShader(driver, vertex, pixel, callback, EMT_TRANSPARENT_ALPHA_CHANNEL);
    };
    add("Terrain", OGLES2TerrainVS, OGLES2Terrain, *terrain);
    add("Terrain2D", OGLSimpleVS, GLSLTerrain2D.c_str(), *terrain2D);
    add("Terrain2DForRasterChart", OGLSimpleVS, GLSLTerrain2DForRaster.c_str(), *terrain2DForRasterChart);
    // Unlike the three terrain callbacks this one has no settings that a caller must reach later,
    // so it needs no member.
    const Counted<VertexAndTextureColorCB> modulate(new VertexAndTextureColorCB);
    add("VertexAndTextureColor", VertexAndTextureColorVS, VertexAndTextureColorFS, *modulate);
}

E_MATERIAL_TYPE MaterialManager::getMaterialType(std::string_view name) const {
    const auto found = types_.find(name);
    return found == types_.end() ? EMT_SOLID : found->second;
}
