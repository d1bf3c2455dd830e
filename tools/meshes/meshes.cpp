// Builds the models of the 3D views:
//   meshes FOLDER

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>
#include <span>

#include "Mesh.h"

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

/// Lies flat, one unit long and wide, and starts at z = -1. Later faces lie on top of earlier ones.
std::vector<MeshPart> runway() {
    MeshPart surface{.isLit = false};
    const auto paint = [&surface](float left, float right, float near, float far, float brightness) {
        surface.addFace({left, 0, near}, {left, 0, far}, {right, 0, far}, {right, 0, near},
                        Vector(1, 1, 1) * brightness);
    };
    constexpr float Asphalt = 0.3F;
    constexpr float White = 0.95F;
    paint(-0.5F, 0.5F, -1, 0, Asphalt);
    for (const float edge : {-0.47F, 0.45F}) paint(edge, edge + 0.02F, -1, 0, White);
    for (float z = -0.8F; z < -0.1F; z += 0.05F) paint(-0.015F, 0.015F, z, z + 0.03F, White);
    for (float x = -0.39F; x < 0.36F; x += 0.12F) paint(x, x + 0.06F, -0.05F, -0.01F, White);

    MeshPart number{.isLit = false, .texture = "runway00.png"};  // the program puts the right one there
    number.addFace({-0.4F, 0, -0.99F}, {-0.4F, 0, -0.85F}, {0.4F, 0, -0.85F}, {0.4F, 0, -0.99F});
    return {surface, number};
}

/// Carries the icon of an obstacle for those who come from any side. Its colour begins in that one of its 128
/// rows, and reaches the model's top: there the obstacle ends.
std::vector<MeshPart> obstruction(int firstRow) {
    MeshPart part{.showsBothSides = true};
    part.addFace({-0.5F, 0, 0}, {-0.5F, 1, 0}, {0.5F, 1, 0}, {0.5F, 0, 0});
    part.addFace({0, 0, -0.5F}, {0, 1, -0.5F}, {0, 1, 0.5F}, {0, 0, 0.5F});
    for (Vertex& vertex : part.vertices)
        if (vertex.position.Y > 0) vertex.texture.Y = float(firstRow) / 128;
    return {part};
}

/// The edges of a box to fly through: walls would take the pilot's sight while he is inside. Each of its
/// vertices is copied a few hundred times, so faces share them.
std::vector<MeshPart> frame() {
    const Vector outer(0.5F), inner(0.45F, 0.45F, 0.4F);  // the ends are deep enough to be seen from the side
    const Vector axes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    MeshPart part;
    // Of the box's corner with those signs, the point that lies outside along the axes given.
    const auto vertexAt = [&](const Vector& signs, const Vector& outside) {
        const Vector position = signs * (inner + (outer - inner) * outside);
        const auto known = std::ranges::find(part.vertices, position, &Vertex::position);
        if (known != part.vertices.end()) return int(known - part.vertices.begin());
        part.vertices.push_back({position, (signs * (outside * 2 - Vector(1))).normalize()});
        return int(part.vertices.size() - 1);
    };
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {-1.F, 1.F}) {
            const Vector normal = axes[axis] * side, u = axes[(axis + 1) % 3] * side,
                         v = axes[(axis + 2) % 3];
            const Vector corners[] = {normal - u - v, normal + u - v, normal + u + v, normal - u + v};
            const auto addRing = [&](const Vector& from, const Vector& to) {
                for (int i = 0; i < 4; ++i) {
                    const Vector &first = corners[i], &second = corners[(i + 1) % 4];
                    const int a = vertexAt(first, from), b = vertexAt(second, from);
                    const int c = vertexAt(second, to), d = vertexAt(first, to);
                    part.triangles.insert(part.triangles.end(), {a, b, c, a, c, d});
                }
            };
            addRing(Vector(1), axes[axis]);  // around the opening of this side
            addRing(axes[axis], Vector(0));  // into it
        }
    }
    return {part};
}

/// Shows an attitude, so that everybody sees which side is up.
std::vector<MeshPart> tablet() {
    constexpr float Back = 0.15F;
    MeshPart part{.isLit = false};
    // Its edges are bevelled: the front and the back are smaller than the middle.
    const auto ring = [](float size, float z) {
        std::vector<Vector> corners;
        for (const auto& [x, y] : {std::pair{-1, -1}, {-1, 1}, {1, 1}, {1, -1}})
            corners.emplace_back(float(x) * (2 - size), float(y) * (1.5F - size), z);
        return corners;
    };
    const std::vector<std::vector<Vector>> rings = {ring(0.08F, -Back + 0.006F), ring(0, -0.07F),
                                                    ring(0, 0.07F), ring(0.08F, Back)};
    const Vector grey(0.2F, 0.22F, 0.24F);
    for (std::size_t i = 0; i + 1 < rings.size(); ++i) {
        for (std::size_t side = 0; side < 4; ++side) {
            const std::size_t next = (side + 1) % 4;
            constexpr float Brightness[] = {0.9F, 1.9F, 1.2F, 0.6F};  // left, top, right, bottom
            part.addFace(rings[i][side], rings[i + 1][side], rings[i + 1][next], rings[i][next],
                         grey * Brightness[side]);
        }
    }
    part.addFace(rings[3][3], rings[3][2], rings[3][1], rings[3][0], grey);
    part.addFace(rings[0][0], rings[0][1], rings[0][2], rings[0][3], Vector(0.05F, 0.055F, 0.06F));

    // What lies on the glass, one sheet over the other.
    float z = -Back + 0.0055F;
    const auto show = [&](float left, float right, float bottom, float top, const Vector& colour) {
        z -= 0.0005F;
        part.addFace({left, bottom, z}, {left, top, z}, {right, top, z}, {right, bottom, z}, colour);
    };
    const Vector white(0.95F, 0.95F, 0.95F);
    const Vector amber(1, 0.69F, 0);
    show(-1.7F, 1.7F, 0, 1.25F, {0.12F, 0.47F, 0.78F});
    show(-1.7F, 1.7F, -1.25F, 0, {0.48F, 0.29F, 0.12F});
    show(-1.7F, 1.7F, -0.015F, 0.015F, white);
    for (const float y : {-0.8F, -0.4F, 0.4F, 0.8F}) show(-0.35F, 0.35F, y - 0.015F, y + 0.015F, white);
    show(-1.1F, -0.45F, -0.04F, 0.04F, amber);
    show(0.45F, 1.1F, -0.04F, 0.04F, amber);
    show(-0.05F, 0.05F, -0.05F, 0.05F, amber);
    return {part};
}

/// A wing or fin between two profiles. thickness is a vector across it.
void addWing(MeshPart& part, const Vector& rootNose, float rootChord, const Vector& tipNose, float tipChord,
             const Vector& thickness) {
    const auto profile = [&thickness](const Vector& nose, float chord, float fullness) {
        std::vector<Vector> ring;
        constexpr int Points = 16;
        for (int i = 0; i < Points; ++i) {
            const float angle = 2 * Pi * float(i) / Points;
            const float back = (1 - std::cos(angle)) / 2;  // 0 at the nose, 1 at the trailing edge
            const float half = std::sin(angle) * (1 - 0.75F * back) * 0.6F;
            ring.push_back(nose + Vector(0, 0, -chord * back) + thickness * (chord * half * fullness));
        }
        return ring;
    };
    const Vector span = tipNose - rootNose;
    part.addBody({profile(rootNose, rootChord, 1), profile(tipNose, tipChord, 1),
                  profile(tipNose + span * 0.02F - Vector(0, 0, tipChord * 0.12F), tipChord * 0.8F, 0.3F)});
}

struct Section {
    float z, halfWidth, top, bottom;
};

/// Rounded boxes around each section.
std::vector<std::vector<Vector>> rings(std::span<const Section> sections) {
    std::vector<std::vector<Vector>> rings;
    for (const Section& section : sections) {
        auto& ring = rings.emplace_back();
        constexpr int Points = 20;
        for (int i = 0; i < Points; ++i) {
            const float angle = 2 * Pi * float(i) / Points;
            const auto squarer = [](float value) {
                return std::copysign(std::pow(std::abs(value), 0.8F), value);
            };
            const float middle = (section.top + section.bottom) / 2;
            ring.emplace_back(section.halfWidth * squarer(std::cos(angle)),
                              middle + (section.top - section.bottom) / 2 * squarer(std::sin(angle)),
                              section.z);
        }
    }
    return rings;
}

/// A light aircraft in metres, its nose towards +z.
MeshPart aircraft() {
    MeshPart part;
    constexpr Section Fuselage[] = {
        {3.3F, 0.02F, 0.02F, -0.02F}, {3.2F, 0.13F, 0.13F, -0.13F},  {2.95F, 0.22F, 0.22F, -0.22F},
        {2.93F, 0.42F, 0.32F, -0.4F}, {2.7F, 0.52F, 0.4F, -0.52F},   {1.5F, 0.6F, 0.5F, -0.62F},
        {0.3F, 0.61F, 0.56F, -0.65F}, {-1.2F, 0.52F, 0.56F, -0.57F}, {-2.1F, 0.38F, 0.52F, -0.4F},
        {-3.3F, 0.2F, 0.43F, -0.14F}, {-4.35F, 0.07F, 0.36F, 0.06F}, {-4.5F, 0.02F, 0.3F, 0.14F},
    };
    constexpr Section Canopy[] = {
        {1.15F, 0.4F, 0.48F, 0.3F}, {0.4F, 0.47F, 1.04F, 0.3F}, {-0.3F, 0.47F, 1.14F, 0.3F},
        {-1.1F, 0.4F, 1, 0.3F},     {-2.2F, 0.2F, 0.62F, 0.3F}, {-2.5F, 0.1F, 0.5F, 0.3F},
    };
    part.addBody(rings(Fuselage));
    part.addBody(rings(Canopy), {0.2F, 0.3F, 0.4F});
    for (const float side : {-1.0F, 1.0F}) {
        addWing(part, {side * 0.2F, -0.42F, 1.05F}, 1.6F, {side * 5.2F, 0.05F, 0.8F}, 1, {0, 0.16F, 0});
        addWing(part, {0, 0.3F, -3.4F}, 1, {side * 1.75F, 0.3F, -3.65F}, 0.65F, {0, 0.1F, 0});
        addWing(part, {0, 0, 3.1F}, 0.08F, {side * 0.85F, side * 0.5F, 3.12F}, 0.1F, {side * -0.5F, 0.8F, 0});
    }
    addWing(part, {0, 0.2F, -2.9F}, 1.6F, {0, 1.75F, -3.95F}, 0.7F, {0.1F, 0, 0});
    return part;
}

/// Seen far away and without lights in the scene: its shades are part of it. The nose points to -z.
std::vector<MeshPart> traffic() {
    MeshPart part = aircraft();
    part.isLit = false;
    const Vector toSun = Vector(0.4F, 1, -0.3F).normalize();
    for (Vertex& vertex : part.vertices) {
        vertex.position.rotateXZBy(180);
        vertex.normal.rotateXZBy(180);
        vertex.colour *= (0.62F + 0.38F * vertex.normal.dotProduct(toSun));
    }
    return {part};
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: meshes FOLDER\n", stderr);
        return 2;
    }
    const struct {
        const char* name;
        std::vector<MeshPart> parts;
    } meshes[] = {
        {"airport", runway()},   {"obstruction", obstruction(26)}, {"high_obstruction", obstruction(12)},
        {"plane", {aircraft()}}, {"traffic", traffic()},           {"rect", frame()},
        {"tablet", tablet()}};
    for (const auto& [name, parts] : meshes) {
        const std::string path = std::string(arguments[1]) + '/' + name + ".b3d";
        if (writeMesh(path, parts)) continue;
        std::fprintf(stderr, "meshes: cannot write %s\n", path.c_str());
        return 1;
    }
    return 0;
}
