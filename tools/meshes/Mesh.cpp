/*
 * Collects flat faces and closed bodies in parts and writes the parts as a B3D file. Triangle
 * indices count within their own part until the file is put together, where they are shifted into
 * one common vertex list. Chunks are built in memory from the inside out, since the length of each
 * goes in front of it. The order of the parts ties the chunks together: a part's position is its
 * brush number, and textures are numbered in the same order.
 */
#include "Mesh.h"

#include <cstdint>
#include <fstream>

#include "foundation/files/ByteWriter.h"

namespace {

constexpr std::int32_t NotLit = 1;
constexpr std::int32_t BothSides = 16;
constexpr std::int32_t Multiply = 2;
constexpr std::int32_t ReplaceColour = 1;

void putInts(ByteWriter& body, std::initializer_list<std::int32_t> values) {
    for (const std::int32_t value : values) body.little<std::int32_t>(value);
}

void putFloats(ByteWriter& body, std::initializer_list<float> values) {
    for (const float value : values) body.little<float>(value);
}

void putName(ByteWriter& body, const std::string& name) { body.text(name + '\0'); }

// The body must be complete by now. Its length leaves out the eight bytes of name and length
// before it.
void putChunk(ByteWriter& file, const char* name, const ByteWriter& body) {
    file.text(name);
    file.little<std::int32_t>(std::int32_t(body.getBytes().size()));
    file.text(body.getBytes());
}

ByteWriter textures(const std::vector<MeshPart>& parts) {
    ByteWriter body;
    for (const MeshPart& part : parts) {
        if (part.texture.empty()) continue;
        putName(body, part.texture);
        putInts(body, {0, Multiply});
        putFloats(body, {0, 0, 1, 1, 0});  // offset, scale, turn
    }
    return body;
}

ByteWriter brushes(const std::vector<MeshPart>& parts, bool isTextured) {
    ByteWriter body;
    putInts(body, {isTextured ? 1 : 0});
    int texture = 0;
    for (const MeshPart& part : parts) {
        putName(body, "part");
        putFloats(body, {1, 1, 1, 1, 0});  // white, without shine
        // The flags are separate bits, so they add up: an unlit part seen from both sides gets 1 +
        // 16 = 17.
        putInts(body, {ReplaceColour, (part.isLit ? 0 : NotLit) + (part.showsBothSides ? BothSides : 0)});
        // Counts just as the texture list was filled: parts with a.png, none and b.png get 0, -1
        // and 1. A file used by two parts is listed twice, which keeps the count right.
        if (isTextured) putInts(body, {part.texture.empty() ? -1 : texture++});
    }
    return body;
}

ByteWriter geometry(const std::vector<MeshPart>& parts) {
    constexpr std::int32_t NormalsAndColours = 3;
    ByteWriter vertices;
    putInts(vertices, {NormalsAndColours, 1, 2});
    for (const MeshPart& part : parts) {
        for (const Vertex& v : part.vertices) {
            putFloats(vertices, {v.position.X, v.position.Y, v.position.Z, v.normal.X, v.normal.Y, v.normal.Z,
                                 v.colour.X, v.colour.Y, v.colour.Z, 1, v.texture.X, v.texture.Y});
        }
    }
    ByteWriter body;
    putInts(body, {-1});
    putChunk(body, "VRTS", vertices);
    std::int32_t first = 0;
    for (std::int32_t brush = 0; brush < std::int32_t(parts.size()); ++brush) {
        const MeshPart& part = parts[std::size_t(brush)];
        ByteWriter triangles;
        putInts(triangles, {brush});
        // With 4 vertices in the first part, index 2 of the second becomes 6.
        for (const int vertex : part.triangles) putInts(triangles, {first + vertex});
        putChunk(body, "TRIS", triangles);
        first += std::int32_t(part.vertices.size());
    }
    return body;
}

}  // namespace

void MeshPart::addFace(const Vector& lowerLeft, const Vector& upperLeft, const Vector& upperRight,
                       const Vector& lowerRight, const Vector& colour) {
    // Clockwise corners make this point towards the viewer: up (0, 1, 0) times the diagonal (1, 1,
    // 0) gives (0, 0, -1).
    const Vector normal = (upperLeft - lowerLeft).crossProduct(upperRight - lowerLeft).normalize();
    const int first = int(vertices.size());
    vertices.push_back({lowerLeft, normal, colour, {0, 1}});
    vertices.push_back({upperLeft, normal, colour, {0, 0}});
    vertices.push_back({upperRight, normal, colour, {1, 0}});
    vertices.push_back({lowerRight, normal, colour, {1, 1}});
    for (const int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
}

void MeshPart::addBody(const std::vector<std::vector<Vector>>& rings, const Vector& colour) {
    const int first = int(vertices.size());
    const int around = int(rings.front().size());
    for (const auto& ring : rings)
        for (const Vector& point : ring) vertices.push_back({point, {}, colour});
    // Kept apart from the part's triangles, so that turning and smoothing leave earlier shapes
    // alone.
    std::vector<int> body;
    for (int ring = 0; ring + 1 < int(rings.size()); ++ring) {
        for (int i = 0; i < around; ++i) {
            const int a = first + ring * around + i;
            // The remainder joins a ring's last point to its first.
            const int b = first + ring * around + (i + 1) % around;
            body.insert(body.end(), {a, b, b + around, a, b + around, a + around});
        }
    }
    const int last = first + int(rings.size() - 1) * around;
    // Closes both ends with fans, wound opposite ways because they face opposite ways.
    for (int i = 1; i + 1 < around; ++i)
        body.insert(body.end(), {first, first + i + 1, first + i, last, last + i, last + i + 1});

    const auto corner = [&](std::size_t i) { return vertices[std::size_t(body[i])].position; };
    float volume = 0;
    // Sums six times the signed volume, which is negative if the triangles face inwards. This
    // relies on the body being closed.
    for (std::size_t i = 0; i < body.size(); i += 3)
        volume += corner(i).dotProduct(corner(i + 1).crossProduct(corner(i + 2)));
    for (std::size_t i = 0; i < body.size(); i += 3) {
        if (volume < 0) std::swap(body[i + 1], body[i + 2]);  // the rings ran the other way round
        const Vector normal = (corner(i + 1) - corner(i)).crossProduct(corner(i + 2) - corner(i));
        // The normal isn't normalized yet, so larger triangles weigh more in the shared vertices.
        for (std::size_t j = i; j < i + 3; ++j) vertices[std::size_t(body[j])].normal += normal;
    }
    for (std::size_t i = std::size_t(first); i < vertices.size(); ++i) vertices[i].normal.normalize();
    triangles.insert(triangles.end(), body.begin(), body.end());
}

bool writeMesh(const std::string& path, const std::vector<MeshPart>& parts) {
    const ByteWriter texs = textures(parts);
    const bool isTextured = !texs.getBytes().empty();
    ByteWriter node;
    putName(node, "mesh");
    putFloats(node, {0, 0, 0, 1, 1, 1, 1, 0, 0, 0});  // place, size, turn
    putChunk(node, "MESH", geometry(parts));
    ByteWriter body;
    putInts(body, {1});
    if (isTextured) putChunk(body, "TEXS", texs);
    putChunk(body, "BRUS", brushes(parts, isTextured));
    putChunk(body, "NODE", node);
    ByteWriter file;
    putChunk(file, "BB3D", body);
    std::ofstream out(path, std::ios::binary);
    out << file.getBytes();
    // Buffered data may fail only when flushed; a file that didn't open also ends up false here.
    return bool(out.flush());
}
