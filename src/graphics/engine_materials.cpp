#include "graphics/engine_materials.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

#include <algorithm>
#include <string>

#include "graphics/engine.h"

using namespace irr;
using namespace video;

u8 engine::maxAnisotropy = 16;

namespace {

/// Texture times vertex colour in all four channels, blended over what is there. The target's alpha grows as
/// that of stacked glass does, and a texture that was drawn into already holds colour times alpha.
class Blend : public IMaterialRenderer {
public:
    /// `painter`: Irrlicht's blending type, or a shader.
    Blend(IMaterialRenderer& painter, bool isShader) : painter_(painter), isShader_(isShader) {}

    void OnSetMaterial(const SMaterial& material, const SMaterial& last, bool reset,
                       IMaterialRendererServices* services) override {
        if (isShader_) {
            painter_.OnSetMaterial(material, last, reset, services);
            glEnable(GL_BLEND);
        } else {
            material_ = material;
            material_.MaterialTypeParam = pack_textureBlendFunc(
                EBF_SRC_ALPHA, EBF_ONE_MINUS_SRC_ALPHA, EMFN_MODULATE_1X, EAS_TEXTURE | EAS_VERTEX_COLOR);
            painter_.OnSetMaterial(material_, last, reset, services);
        }
        const ITexture* texture = material.getTexture(0);
        glBlendFuncSeparate(texture && texture->isRenderTarget() ? GL_ONE : GL_SRC_ALPHA,
                            GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }

    bool OnRender(IMaterialRendererServices* services, E_VERTEX_TYPE type) override {
        return painter_.OnRender(services, type);
    }

    void OnUnsetMaterial() override {
        painter_.OnUnsetMaterial();
        glDisable(GL_BLEND);
    }

    bool isTransparent() const override { return true; }
    s32 getRenderCapability() const override { return painter_.getRenderCapability(); }

private:
    IMaterialRenderer& painter_;
    const bool isShader_;
    SMaterial material_;  // kept, since a copy allocates
};

}  // namespace

static E_MATERIAL_TYPE blendType;

static E_MATERIAL_TYPE addBlend(IVideoDriver& driver, s32 painter, bool isShader) {
    auto* blend = new Blend(*driver.getMaterialRenderer(static_cast<u32>(painter)), isShader);
    const s32 type = driver.addMaterialRenderer(blend);
    blend->drop();
    return static_cast<E_MATERIAL_TYPE>(type);
}

static bool isBlended(E_MATERIAL_TYPE type) {
    return type == EMT_TRANSPARENT_ALPHA_CHANNEL || type == EMT_TRANSPARENT_VERTEX_ALPHA;
}

void engine::addBlending(IVideoDriver& driver) { blendType = addBlend(driver, EMT_ONETEXTURE_BLEND, false); }

/// Copies without Irrlicht's four allocations for texture matrices.
static void assign(SMaterial& to, const SMaterial& from) {
    for (u32 i = 0; i < MATERIAL_MAX_TEXTURES; ++i) {
        SMaterialLayer& layer = to.TextureLayer[i];
        const SMaterialLayer& source = from.TextureLayer[i];
        layer.Texture = source.Texture;
        layer.TextureWrapU = source.TextureWrapU;
        layer.TextureWrapV = source.TextureWrapV;
        layer.BilinearFilter = source.BilinearFilter;
        layer.TrilinearFilter = source.TrilinearFilter;
        layer.AnisotropicFilter = source.AnisotropicFilter;
        layer.LODBias = source.LODBias;
        layer.getTextureMatrix() = source.getTextureMatrix();
    }
    to.MaterialType = from.MaterialType;
    to.AmbientColor = from.AmbientColor;
    to.DiffuseColor = from.DiffuseColor;
    to.EmissiveColor = from.EmissiveColor;
    to.SpecularColor = from.SpecularColor;
    to.Shininess = from.Shininess;
    to.MaterialTypeParam = from.MaterialTypeParam;
    to.MaterialTypeParam2 = from.MaterialTypeParam2;
    to.Thickness = from.Thickness;
    to.ZBuffer = from.ZBuffer;
    to.AntiAliasing = from.AntiAliasing;
    to.ColorMask = from.ColorMask;
    to.ColorMaterial = from.ColorMaterial;
    to.BlendOperation = from.BlendOperation;
    to.PolygonOffsetFactor = from.PolygonOffsetFactor;
    to.PolygonOffsetDirection = from.PolygonOffsetDirection;
    to.Wireframe = from.Wireframe;
    to.PointCloud = from.PointCloud;
    to.GouraudShading = from.GouraudShading;
    to.Lighting = from.Lighting;
    to.ZWriteEnable = from.ZWriteEnable;
    to.BackfaceCulling = from.BackfaceCulling;
    to.FrontfaceCulling = from.FrontfaceCulling;
    to.FogEnable = from.FogEnable;
    to.NormalizeNormals = from.NormalizeNormals;
    to.UseMipMaps = from.UseMipMaps;
}

void engine::drawBuffer(IVideoDriver& driver, const scene::IMeshBuffer& buffer, const SMaterial& material) {
    static SMaterial drawn;
    assign(drawn, material);
    if (isBlended(drawn.MaterialType)) drawn.MaterialType = blendType;
    const IMaterialRenderer* renderer = driver.getMaterialRenderer(static_cast<u32>(drawn.MaterialType));
    drawn.BlendOperation = renderer && renderer->isTransparent() ? EBO_ADD : EBO_NONE;
    for (SMaterialLayer& layer : drawn.TextureLayer) {
        if (layer.TextureWrapU == ETC_CLAMP) layer.TextureWrapU = ETC_CLAMP_TO_EDGE;
        if (layer.TextureWrapV == ETC_CLAMP) layer.TextureWrapV = ETC_CLAMP_TO_EDGE;
        layer.AnisotropicFilter = std::min(layer.AnisotropicFilter, maxAnisotropy);
        if (layer.AnisotropicFilter == 1) layer.AnisotropicFilter = 0;
    }
    driver.setMaterial(drawn);
    driver.drawMeshBuffer(&buffer);
}

E_MATERIAL_TYPE engine::addShader(IVideoDriver& driver, const char* vertex, const char* pixel,
                                  IShaderConstantSetCallBack& callback, E_MATERIAL_TYPE base) {
    IGPUProgrammingServices* gpu = driver.getGPUProgrammingServices();
    if (!gpu) return base;
    const std::string version = "#version 120\n";
    const s32 type = gpu->addHighLevelShaderMaterial((version + vertex).c_str(), "main", EVST_VS_1_1,
                                                     (version + pixel).c_str(), "main", EPST_PS_1_1,
                                                     &callback, isBlended(base) ? EMT_SOLID : base);
    if (type < 0) return base;
    return isBlended(base) ? addBlend(driver, type, true) : static_cast<E_MATERIAL_TYPE>(type);
}
