#pragma once

#include "foundation/Counted.h"
#include "foundation/geo/geodesy.h"
#include "graphics/engine.h"

/// A mesh that a worker thread has built in the metre frame of a place. May be empty.
struct PlacedMesh {
    Counted<irr::scene::IMesh> mesh;
    ChartPosition origin;

    explicit operator bool() const { return mesh != nullptr; }

    /// In the scene around the aircraft, where a degree of longitude has other metres than at the origin.
    void draw(irr::video::IVideoDriver& driver, ChartPosition aircraft,
              const irr::video::SMaterial& material) const {
        const auto measureDegree = [](ChartPosition at) {
            return ChartPosition2Vector3df64(at, {at.longitude + 1, at.latitude}).X;
        };
        irr::core::matrix4 place;
        place.setScale({static_cast<float>(measureDegree(aircraft) / measureDegree(origin)), 1, 1});
        place.setTranslation(ChartPosition2Vector3df(aircraft, origin));
        driver.setTransform(irr::video::ETS_WORLD, place);
        for (irr::u32 i = 0; i < mesh->getMeshBufferCount(); ++i)
            engine::drawBuffer(driver, *mesh->getMeshBuffer(i), material);
    }
};
