#pragma once

#include "foundation/irrlicht.h"

// Sends values to the shader that draws next, by the names of its uniforms. A name that the shader doesn't
// use is ignored.

inline void setUniform(irr::video::IMaterialRendererServices& shader, const char* name, irr::f32 value) {
    shader.setPixelShaderConstant(name, &value, 1);
}

inline void setUniform(irr::video::IMaterialRendererServices& shader, const char* name,
                       const irr::core::vector3df& value) {
    shader.setPixelShaderConstant(name, &value.X, 3);
}

inline void setUniform(irr::video::IMaterialRendererServices& shader, const char* name,
                       const irr::core::matrix4& value) {
    shader.setPixelShaderConstant(name, value.pointer(), 16);
}

/// For a sampler: the number of the material's texture layer.
inline void setTextureUnit(irr::video::IMaterialRendererServices& shader, const char* name, irr::s32 layer) {
    shader.setPixelShaderConstant(name, &layer, 1);
}

/// From the vertices of what is drawn next to the screen.
inline irr::core::matrix4 worldViewProjection(const irr::video::IVideoDriver& driver) {
    irr::core::matrix4 transform = driver.getTransform(irr::video::ETS_PROJECTION);
    transform *= driver.getTransform(irr::video::ETS_VIEW);
    transform *= driver.getTransform(irr::video::ETS_WORLD);
    return transform;
}
