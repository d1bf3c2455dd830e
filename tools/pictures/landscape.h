#pragma once

#include "Scene.h"

/// Paints the scene over the whole image.
void paintLandscape(const Scene& scene, irr::video::IImage& image);
