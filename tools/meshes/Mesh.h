#pragma once

#include <string>
#include <vector>

#include "foundation/irrlicht.h"

/// X to the right, y up, z away from who looks at them.
using Vector = irr::core::vector3df;

struct Vertex {
    Vector position;
    Vector normal;
    Vector colour = {1, 1, 1};  // red, green, blue; only seen when the part is not lit
    irr::core::vector2df texture = {};
};

/// Becomes one mesh buffer.
struct MeshPart {
    bool isLit = true;
    bool showsBothSides = false;
    std::string texture = {};  // a file beside the mesh, or none
    std::vector<Vertex> vertices = {};
    std::vector<int> triangles = {};  // three vertices each, clockwise for those who see them

    /// A flat face. Its corners run clockwise and start at the lower left of the texture.
    void addFace(const Vector& lowerLeft, const Vector& upperLeft, const Vector& upperRight,
                 const Vector& lowerRight, const Vector& colour = {1, 1, 1});

    /// A smooth closed body, spanned over rings with the same number of points.
    void addBody(const std::vector<std::vector<Vector>>& rings, const Vector& colour = {1, 1, 1});
};

/// Writes a B3D file.
bool writeMesh(const std::string& path, const std::vector<MeshPart>& parts);
