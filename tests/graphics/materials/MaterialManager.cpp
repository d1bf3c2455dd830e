/*
 * Most tests here choose a material by name, fill the window with it and compare the pixel in the
 * middle with a colour worked out beforehand. The fixture holds the textures in one material and
 * the light, heights and warnings in the shader callbacks of the manager, and both keep their
 * values from one drawing to the next. A test therefore has to set whatever an earlier case may
 * have changed before it draws again. The tests without the fixture compile the shader sources,
 * ask a device that has no shaders, and widen height limits.
 */
#include "graphics/materials/MaterialManager.h"

#include "graphics/materials/VertexAndTextureColorCB.h"
#include "support/TestWindow.h"
#include "support/glsl.h"

using namespace irr;
using namespace video;

static const SColor black(255, 0, 0, 0), white(255, 255, 255, 255);

/// Fills the window with one material and looks at its middle.
class Materials : public testing::Test {
protected:
    Materials() {
        material.Lighting = false;
        material.BackfaceCulling = false;
        material.ZBuffer = ECFN_NEVER;
        for (SMaterialLayer& layer : material.TextureLayer) {
            // Without filtering and with clamped edges, a texture coordinate picks exactly one of
            // the two texels, so no mixture of both can blur the expected colours.
            layer.BilinearFilter = false;
            layer.TextureWrapU = layer.TextureWrapV = ETC_CLAMP_TO_EDGE;
        }
    }

    // Gives a layer a texture of two texels: coordinates below 0.5 show the left one, those above
    // it the right one.
    void useTexture(u32 layer, SColor left, SColor right) {
        IImage* image = driver.createImage(ECF_A8R8G8B8, {2, 1});
        image->setPixel(0, 0, left);
        image->setPixel(1, 0, right);
        material.setTexture(layer, driver.addTexture("test", image));
        // createImage hands over a reference, which is given back here. The texture itself belongs
        // to the driver and must not be dropped.
        image->drop();
    }

    SColor draw(const char* name, SColor background, SColor colour = white, float height = 0,
                float textureCoordinate = 0.25f) {
        scene::SMeshBuffer buffer;
        // The corners at -1 and 1 match the projection of 2 by 2, so the square covers the whole
        // window. All corners share one texture coordinate, so a single point of the texture
        // colours everything; the usual 0.25 is the middle of the left texel.
        for (const auto& [x, z] : {std::pair(-1, -1), {1, -1}, {1, 1}, {-1, 1}})
            buffer.Vertices.push_back(S3DVertex({f32(x), height, f32(z)}, {0, 1, 0}, colour,
                                                {textureCoordinate, textureCoordinate}));
        for (u16 index : {0, 1, 2, 0, 2, 3}) buffer.Indices.push_back(index);

        engine::beginFrame(driver, background);
        core::matrix4 camera, projection;
        // The camera looks straight down, so its upward direction has to be z; with y it would be
        // parallel to the line of sight and the matrix would be useless. The projection is
        // orthographic, so a greater height changes the colour but not the size of the square.
        camera.buildCameraLookAtMatrixLH({0, 3000, 0}, {0, 0, 0}, {0, 0, 1});
        projection.buildProjectionMatrixOrthoLH(2, 2, 1, 9000);
        driver.setTransform(ETS_WORLD, core::IdentityMatrix);
        driver.setTransform(ETS_VIEW, camera);
        driver.setTransform(ETS_PROJECTION, projection);
        material.MaterialType = materials.getMaterialType(name);
        engine::drawBuffer(driver, buffer, material);
        // The pixel has to be read before endScene, which hands the finished frame to the screen.
        const SColor result = window.pixel(400, 240);
        driver.endScene();
        return result;
    }

    // The order of these members matters: the driver and the materials are made from the window,
    // so it has to be built before them and destroyed after them.
    TestWindow window;
    IVideoDriver& driver = window.driver;
    MaterialManager materials{window.device};
    SMaterial material;
};

/// A texel of the 2D map's terrain: where the ground's normal points (x and z, 0 to 255), and the height.
static SColor texel(int height, u32 x = 128, u32 z = 128) {
    // The offset keeps heights below zero positive, down to -12000, and the sum is split into two
    // bytes. A height of 100 gives 12100, which is 47 * 256 + 68, so green is 47 and blue 68.
    const u32 value = static_cast<u32>(height + 12000);
    return SColor(x, z, value >> 8, value & 255);
}

TEST(MaterialManager, ShadersSuitOpenGLAndES2) {
    for (const char* shader : {OGLES2TerrainVS, VertexAndTextureColorVS})
        EXPECT_TRUE(compilesEverywhere("vert", shader));
    for (const std::string& shader : {std::string(OGLES2Terrain), GLSLTerrain2D, GLSLTerrain2DForRaster,
                                      std::string(VertexAndTextureColorFS)})
        EXPECT_TRUE(compilesEverywhere("frag", shader));
}

TEST_F(Materials, AreKnownByName) {
    const std::pair<const char*, E_MATERIAL_TYPE> plain[] = {
        {"Solid", EMT_SOLID},
        {"VertexAlpha", EMT_TRANSPARENT_VERTEX_ALPHA},
        {"TextureAlpha", EMT_TRANSPARENT_ALPHA_CHANNEL},
        {"Alpha", EMT_TRANSPARENT_ALPHA_CHANNEL},
        {"AlphaRef", EMT_TRANSPARENT_ALPHA_CHANNEL_REF},
        {"Aircraft", EMT_SOLID},
        {"alpha", EMT_SOLID},
        {"", EMT_SOLID},
    };
    const std::pair<const char*, E_MATERIAL_TYPE> shaded[] = {
        {"Terrain", EMT_SOLID},
        {"Terrain2D", EMT_SOLID},
        {"Terrain2DForRasterChart", EMT_SOLID},
        {"VertexAndTextureColor", EMT_TRANSPARENT_ALPHA_CHANNEL},
    };
    for (const auto& [name, type] : plain) EXPECT_EQ(materials.getMaterialType(name), type) << name;
    // Irrlicht numbers added shader materials after its built-in ones, of which
    // EMT_ONETEXTURE_BLEND is the last. A greater number thus proves that the shader was compiled
    // and registered, and that the name didn't fall back to a plain material.
    for (const auto& [name, type] : shaded)
        EXPECT_GT(materials.getMaterialType(name), EMT_ONETEXTURE_BLEND) << name;
}

TEST(MaterialManager, DoesWithoutShaders) {
    // The null driver can't run shaders, so the shader names have to end up at built-in types:
    // solid for terrain, and the alpha channel for the material that has to stay transparent.
    IrrlichtDevice* device = createDevice(EDT_NULL);
    const MaterialManager materials(*device);
    EXPECT_EQ(materials.getMaterialType("Alpha"), EMT_TRANSPARENT_ALPHA_CHANNEL);
    EXPECT_EQ(materials.getMaterialType("Terrain"), EMT_SOLID);
    EXPECT_EQ(materials.getMaterialType("Terrain2D"), EMT_SOLID);
    EXPECT_EQ(materials.getMaterialType("VertexAndTextureColor"), EMT_TRANSPARENT_ALPHA_CHANNEL);
    device->drop();
}

TEST_F(Materials, VertexAndTextureColourMultiply) {
    useTexture(0, SColor(128, 255, 64, 255), black);
    // The product has the alpha 128 * 128 / 255 = 64, about a quarter, and the colours 200, 50 and
    // 40. Blended over black, a quarter of them is left: 50, 13 and 10.
    EXPECT_TRUE(isNear(draw("VertexAndTextureColor", black, SColor(128, 200, 200, 40)), {255, 50, 13, 10}));
}

TEST(TerrainHeights, CoverAtLeastAThousandMetres) {
    const struct {
        float heights[3], widened[3];
    } cases[] = {
        {{500, 500.05f, 500.08f}, {500, 501, 1500}},
        {{0, 100, 200}, {-200, 100, 800}},
        {{0, 100, 1500}, {0, 100, 1500}},
    };
    // Each case is copied because the function changes its three arguments in place. The limits
    // end up at least 1000 apart: 0 to 200 becomes -200 to 800 around an unchanged middle, while 0
    // to 1500 is wide enough and stays. In the nearly flat case the middle is also lifted to 1
    // above the lowest.
    for (auto c : cases) {
        auto& [lowest, middle, highest] = c.heights;
        correctHeightLimitsForTerrainGradient(lowest, middle, highest);
        EXPECT_FLOAT_EQ(lowest, c.widened[0]);
        EXPECT_FLOAT_EQ(middle, c.widened[1]);
        EXPECT_FLOAT_EQ(highest, c.widened[2]);
    }
}

TEST_F(Materials, TerrainHasColoursByHeightAndWarnsOfItself) {
    useTexture(0, SColor(255, 0, 128, 0), SColor(255, 0, 255, 0));
    useTexture(1, white, white);
    const float betweenLines = 0.0025f, onLine = 0.005f;
    const struct {
        float height, altitude;
        bool warnings;
        float textureCoordinate;
        SColor expected;
    } cases[] = {
        {100, 9000, true, betweenLines, {255, 0, 112, 0}},  // seen from above, with the sun at the horizon
        {1400, 9000, true, betweenLines, {255, 0, 250, 0}}, {100, 9000, true, onLine, {255, 0, 74, 0}},
        {0, 9000, true, betweenLines, {255, 0, 22, 85}},  // water
        {100, 120, true, betweenLines, {255, 210, 6, 0}},   {100, 0, true, betweenLines, {255, 210, 6, 0}},
        {100, 0, false, betweenLines, {255, 0, 112, 0}},
    };
    // Both lights must give the same colours: the length of the vector doesn't count, and one
    // without any length has to act like a sun at the horizon instead of spoiling the shader's
    // arithmetic.
    for (const core::vector3df& light : {core::vector3df(7, 0, 0), core::vector3df(0, 0, 0)}) {
        materials.terrain->setLightDirection(light);
        for (const auto& c : cases) {
            materials.terrain->setHeightLimits(0, 100, 1500, c.altitude);
            materials.terrain->setWarningColorsEnabled(c.warnings);
            EXPECT_TRUE(isNear(draw("Terrain", black, white, c.height, c.textureCoordinate), c.expected))
                << c.height << " m seen from " << c.altitude << " m, light " << light.X;
        }
    }
}

TEST_F(Materials, Terrain2DHasColoursByHeightAndWarnsOfItself) {
    useTexture(1, SColor(255, 0, 128, 0), SColor(255, 0, 255, 0));
    OGLTerrain2DCB& terrain = *materials.terrain2D;
    // With this ambient light the slopes don't darken anything, so the texels of the colour
    // texture come out unchanged, as 128 or 255 of green.
    terrain.setAmbientLight(1, 1);
    const struct {
        int height;
        float altitude;
        bool warnings;
        SColor expected;
    } cases[] = {
        {100, 9000, true, {255, 0, 128, 0}}, {1400, 9000, true, {255, 0, 255, 0}},
        {100, 283, true, {255, 0, 128, 0}},  {100, 258, true, {255, 128, 190, 0}},
        {100, 120, true, {255, 228, 7, 0}},  {100, 0, true, {255, 228, 7, 0}},
        {100, 0, false, {255, 0, 128, 0}},   {0, -50, true, {255, 0, 50, 108}},
        {1, 9000, true, {255, 0, 128, 0}},   {-1, 9000, true, {255, 0, 128, 0}},
    };
    // At 183 m above the ground there is no warning yet, at 158 m it is mixed in, and at 20 m it
    // has the same strength as below the ground. Water never warns here, even when seen from -50
    // m, and just the height 0 is water: 1 and -1 are drawn as land.
    for (const auto& c : cases) {
        useTexture(0, texel(c.height), texel(c.height));
        terrain.setHeightLimits(0, 100, 1500, c.altitude);
        terrain.setWarningColorsEnabled(c.warnings);
        EXPECT_TRUE(isNear(draw("Terrain2D", white), c.expected))
            << c.height << " m seen from " << c.altitude << " m";
    }
}

TEST_F(Materials, Terrain2DIsShadedByItsSlopes) {
    useTexture(1, SColor(255, 0, 128, 0), SColor(255, 0, 255, 0));
    OGLTerrain2DCB& terrain = *materials.terrain2D;
    terrain.setHeightLimits(0, 100, 1500, 9000);
    terrain.setMinColor({255, 100, 0, 0});
    const struct {
        core::vector3df light;
        u32 slope;
        SColor expected;
    } cases[] = {
        {{0, -2, 0}, 128, {255, 100, 128, 0}},
        {{1, 0, 0}, 0, {255, 100, 128, 0}},
        {{1, 0, 0}, 128, {255, 90, 20, 0}},
        {{0, 0, 0}, 128, {255, 90, 20, 0}},
    };
    // A slope of 128 is level ground, and 0 leans towards negative x, so it faces a light that
    // travels along positive x and is fully lit. The same light merely grazes level ground, which
    // looks as it does without any light direction.
    for (const auto& c : cases) {
        useTexture(0, texel(100, c.slope), black);
        terrain.setLightDirection(c.light);
        EXPECT_TRUE(isNear(draw("Terrain2D", white), c.expected)) << c.light.X << " " << c.light.Y;
    }
    useTexture(0, texel(0), black);
    terrain.setWaterColor({255, 0, 100, 200});
    // The first number is the opacity of water. Half of it over white gives (0 + 255) / 2 = 128,
    // (100 + 255) / 2 = 178 and (200 + 255) / 2 = 228. Red would be higher if the minimum colour
    // applied to water too.
    terrain.setAlpha(0.5f, 1);
    EXPECT_TRUE(isNear(draw("Terrain2D", white), {255, 128, 178, 228}));
}

TEST_F(Materials, TerrainOverAChartOnlyShadesAndWarns) {
    OGLTerrain2DCB& terrain = *materials.terrain2DForRasterChart;
    const SColor chart(255, 0, 0, 200);
    const core::vector3df fromTheSide(1, 0, 0), fromAbove(0, -1, 0);
    const struct {
        core::vector3df light;
        u32 slope;
        float altitude;
        SColor expected;
    } cases[] = {
        {fromTheSide, 0, 9000, white},
        {fromTheSide, 128, 9000, chart},
        {fromAbove, 128, 9000, chart},
        {fromTheSide, 0, 120, {255, 128, 0, 100}},
        {fromAbove, 128, 120, {255, 128, 0, 100}},
    };
    // Level ground leaves the chart as it is under either light, and a slope that faces the light
    // is brightened to white. A warning lays half of red over the chart, (255 + 0) / 2 = 128 and
    // 200 / 2 = 100, and takes the place of the shading, so the lit slope gets the same colour.
    for (const auto& c : cases) {
        useTexture(0, texel(100, c.slope), black);
        terrain.setLightDirection(c.light);
        terrain.setHeightLimits(0, 100, 1500, c.altitude);
        EXPECT_TRUE(isNear(draw("Terrain2DForRasterChart", chart), c.expected))
            << "slope " << c.slope << ", light " << c.light.X << ", from " << c.altitude << " m";
    }
}
