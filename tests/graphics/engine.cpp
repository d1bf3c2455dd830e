/*
 * Draws quads, render targets, viewports and scene nodes through the engine functions in a real
 * window and compares single pixels with colours worked out by hand. Most tests follow one path:
 * begin() clears the frame and sets pixel coordinates, draw() sends a quad through
 * engine::drawBuffer(), pixels are read, and only then endScene() closes the frame. Transforms
 * belong to the driver and outlast a change of target or viewport, so usePixels() has to be called
 * again after one. Textures made by a test stay with the driver until engine::removeTexture().
 */
#include "graphics/engine.h"

#include <gtest/gtest.h>

#include "support/TestWindow.h"

using namespace irr;
using namespace video;

namespace {

/// Texture times vertex colour, as most of the system's shaders do.
struct Modulate : IShaderConstantSetCallBack {
    void OnSetConstants(IMaterialRendererServices* services, s32) override {
        // A sampler is set to the number of a texture unit, not to a texture, hence an integer.
        const s32 unit = 0;
        services->setPixelShaderConstant("picture", &unit, 1);
    }
    // The coordinates go through the texture matrix, so that whatever the driver sets there, such
    // as a flip, takes effect in the shader as well.
    static constexpr auto vertex =
        "varying vec2 place;"
        "void main() {"
        "  gl_Position = ftransform();"
        "  gl_FrontColor = gl_Color;"
        "  place = (gl_TextureMatrix[0] * gl_MultiTexCoord0).xy;"
        "}";
    static constexpr auto pixel =
        "uniform sampler2D picture;"
        "varying vec2 place;"
        "void main() { gl_FragColor = gl_Color * texture2D(picture, place); }";
};

class Engine : public testing::Test {
protected:
    /// Positions are pixels of the current viewport, the origin at its upper left.
    void usePixels(core::dimension2du size) {
        const core::dimension2df pixels(size);
        core::matrix4 projection;
        // The negative height turns Y downwards, and the view moves the origin from the middle to
        // the corner. With 800 by 480, pixel (0, 0) becomes (-400, -240) and then (-1, 1), the
        // upper left of clip space.
        projection.buildProjectionMatrixOrthoLH(pixels.Width, -pixels.Height, -1, 1);
        core::matrix4 view;
        view.setTranslation({-pixels.Width / 2, -pixels.Height / 2, 0});
        driver.setTransform(ETS_PROJECTION, projection);
        driver.setTransform(ETS_VIEW, view);
        driver.setTransform(ETS_WORLD, core::IdentityMatrix);
    }

    void begin(SColor clear) {
        engine::beginFrame(driver, clear);
        // The size is read after beginFrame(), since the window may have been resized since the
        // last frame.
        usePixels(driver.getScreenSize());
    }

    ITexture* texture(SColor upper, SColor lower) {
        // Rows 0 to 3 get the upper colour and rows 4 to 7 the lower one. The image is ours to
        // drop because a create function returned it; the texture belongs to the driver and must
        // not be dropped.
        IImage* image = driver.createImage(ECF_A8R8G8B8, {8, 8});
        for (u32 y = 0; y < 8; ++y)
            for (u32 x = 0; x < 8; ++x) image->setPixel(x, y, y < 4 ? upper : lower);
        ITexture* result = driver.addTexture("test", image);
        image->drop();
        return result;
    }
    ITexture* texture(SColor colour) { return texture(colour, colour); }

    void draw(core::rectf area, SColor colour, ITexture* texture, E_MATERIAL_TYPE type,
              ITexture* second = nullptr) {
        scene::SMeshBuffer buffer;
        const auto corner = [&](f32 x, f32 y, f32 u, f32 v) {
            buffer.Vertices.push_back(S3DVertex(x, y, 0, 0, 0, -1, colour, u, v));
        };
        corner(area.UpperLeftCorner.X, area.UpperLeftCorner.Y, 0, 0);
        corner(area.LowerRightCorner.X, area.UpperLeftCorner.Y, 1, 0);
        corner(area.LowerRightCorner.X, area.LowerRightCorner.Y, 1, 1);
        corner(area.UpperLeftCorner.X, area.LowerRightCorner.Y, 0, 1);
        for (u16 index : {0, 1, 2, 0, 2, 3}) buffer.Indices.push_back(index);

        SMaterial material;
        material.MaterialType = type;
        material.Lighting = false;
        material.BackfaceCulling = false;
        // This leaves the depth test off rather than rejecting all pixels. Quads therefore cover
        // each other in the order they are drawn.
        material.ZBuffer = ECFN_NEVER;
        material.ZWriteEnable = false;
        material.setTexture(0, texture);
        material.setTexture(1, second);
        material.TextureLayer[0].TextureWrapU = material.TextureLayer[0].TextureWrapV = ETC_CLAMP;
        engine::drawBuffer(driver, buffer, material);
    }

    /// What 2D drawing and the user interface leave behind must not matter to the next draw.
    void disturb() { driver.draw2DRectangle(SColor(100, 1, 2, 3), core::recti(0, 0, 5, 5)); }

    // Has to stay ahead of the driver reference, which is initialised from it.
    TestWindow window;
    IVideoDriver& driver = window.driver;
};

const SColor white(255, 255, 255, 255);

TEST_F(Engine, BlendsEveryTypeDirectlyAndThroughATarget) {
    Modulate* callback = new Modulate;
    const E_MATERIAL_TYPE shader = engine::addShader(driver, Modulate::vertex, Modulate::pixel, *callback,
                                                     EMT_TRANSPARENT_ALPHA_CHANNEL);
    // Gives up only the reference that came with new; the material keeps its own for as long as it
    // needs the callback.
    callback->drop();
    // Built-in types end here, so a greater number proves that the shader compiled and addShader()
    // did not fall back to the base type.
    ASSERT_GT(shader, EMT_ONETEXTURE_BLEND);
    ITexture* target = driver.addRenderTargetTexture({64, 64}, "target", ECF_A8R8G8B8);

    const SColor background(255, 0, 100, 200);
    // Texture times vertex colour is (200, 100, 0). Both alphas multiply: 128 and 128 make a
    // quarter, so red is 200 / 4 = 50 and blue is 3 / 4 of the background's 200, which is 150.
    const struct {
        u32 textureAlpha, vertexAlpha;
        SColor blended;
    } cases[] = {
        {255, 255, {255, 200, 100, 0}},  {128, 255, {255, 100, 100, 100}}, {255, 128, {255, 100, 100, 100}},
        {128, 128, {255, 50, 100, 150}}, {0, 255, {255, 0, 100, 200}},     {255, 0, {255, 0, 100, 200}},
    };
    for (E_MATERIAL_TYPE type :
         {EMT_SOLID, EMT_TRANSPARENT_ALPHA_CHANNEL, EMT_TRANSPARENT_VERTEX_ALPHA, shader}) {
        for (const auto& row : cases) {
            SCOPED_TRACE("type " + std::to_string(type) + ", texture alpha " +
                         std::to_string(row.textureAlpha) + ", vertex alpha " +
                         std::to_string(row.vertexAlpha));
            ITexture* picture = texture(SColor(row.textureAlpha, 255, 128, 255));
            const SColor colour(row.vertexAlpha, 200, 200, 0);

            begin(background);
            disturb();
            draw({100, 100, 164, 164}, colour, picture, type);
            {
                // Grey with an alpha of 0 must leave no trace in the result. Blended in plainly at
                // half alpha, it would turn the red of 100 into 196 within the target.
                const engine::TargetScope scope(driver, *target, SColor(0x00c0c0c0));
                usePixels(target->getSize());
                disturb();
                draw({10, 10, 54, 54}, colour, picture, type);
            }
            // Until this call a unit is still a pixel of the 64 by 64 target.
            usePixels(driver.getScreenSize());
            disturb();
            draw({200, 100, 264, 164}, white, target, EMT_TRANSPARENT_ALPHA_CHANNEL);

            const bool opaque = row.textureAlpha == 255 && row.vertexAlpha == 255;
            const SColor expected = type == EMT_SOLID ? SColor(255, 200, 100, 0) : row.blended;
            EXPECT_TRUE(isNear(window.pixel(130, 130), expected));
            // EMT_SOLID ignores alpha in the window. Through the target, though, the second draw
            // blends by the alpha stored there, so the solid type is compared only where both
            // alphas are full.
            if (type != EMT_SOLID || opaque) {
                EXPECT_TRUE(isNear(window.pixel(232, 132), expected));
            }
            // This is texel (60, 60) of the target, outside the quad that ends at 54, where the
            // transparent clear colour has to let the background through.
            EXPECT_TRUE(isNear(window.pixel(260, 160), background));
            driver.endScene();
            engine::removeTexture(driver, picture);
        }
    }
    engine::removeTexture(driver, target);
}

TEST_F(Engine, DrawsEveryTypeRightAfterEveryOther) {
    Modulate* callback = new Modulate;
    const E_MATERIAL_TYPE shaders[] = {
        engine::addShader(driver, Modulate::vertex, Modulate::pixel, *callback,
                          EMT_TRANSPARENT_ALPHA_CHANNEL),
        engine::addShader(driver, Modulate::vertex, Modulate::pixel, *callback, EMT_SOLID)};
    callback->drop();
    ITexture* picture = texture(SColor(153, 255, 128, 255));
    // The texture's alpha of 153 is 0.6, so blending gives 200 * 0.6 = 120 for red and 200 * 0.4 =
    // 80 for blue. The REF type only tests alpha and draws this one in full. Adding colour weakens
    // the background by the source: green is 100 + 100 * (1 - 100 / 255) = 161.
    const struct {
        E_MATERIAL_TYPE type;
        SColor result;
    } cases[] = {
        {EMT_SOLID, {255, 200, 100, 0}},
        {EMT_TRANSPARENT_ALPHA_CHANNEL, {255, 120, 100, 80}},
        {EMT_TRANSPARENT_VERTEX_ALPHA, {255, 120, 100, 80}},
        {EMT_TRANSPARENT_ALPHA_CHANNEL_REF, {255, 200, 100, 0}},
        {EMT_TRANSPARENT_ADD_COLOR, {255, 200, 161, 200}},
        {shaders[0], {255, 120, 100, 80}},
        {shaders[1], {255, 200, 100, 0}},
    };
    // All pairs are drawn, a type after itself included, so a state that one type leaves behind
    // shows up in the second quad.
    for (const auto& first : cases)
        for (const auto& second : cases) {
            SCOPED_TRACE("type " + std::to_string(second.type) + " after " + std::to_string(first.type));
            begin(SColor(255, 0, 100, 200));
            draw({0, 0, 10, 10}, SColor(255, 200, 200, 0), picture, first.type);
            draw({20, 0, 30, 10}, SColor(255, 200, 200, 0), picture, second.type);
            EXPECT_TRUE(isNear(window.pixel(5, 5), first.result));
            EXPECT_TRUE(isNear(window.pixel(25, 5), second.result));
            driver.endScene();
        }
    engine::removeTexture(driver, picture);
}

TEST_F(Engine, GivesShadersTheirSecondTexture) {
    struct Second : IShaderConstantSetCallBack {
        void OnSetConstants(IMaterialRendererServices* services, s32) override {
            // Unit 1 makes the same pixel shader read the second texture, so the quads show the
            // colour of the last argument of draw().
            const s32 unit = 1;
            services->setPixelShaderConstant("picture", &unit, 1);
        }
    };
    Second* callback = new Second;
    const E_MATERIAL_TYPE shader = engine::addShader(driver, Modulate::vertex, Modulate::pixel, *callback,
                                                     EMT_TRANSPARENT_ALPHA_CHANNEL);
    callback->drop();
    const SColor red(255, 255, 0, 0), blue(255, 0, 0, 255);
    ITexture* pictures[] = {texture(red), texture(blue)};
    begin(white);
    draw({0, 0, 10, 10}, white, pictures[0], shader, pictures[1]);
    draw({20, 0, 30, 10}, white, pictures[1], shader, pictures[0]);
    // The 2D rectangle may change what is bound to the units, so the third quad repeats the second
    // to show that both textures are set again.
    disturb();
    draw({40, 0, 50, 10}, white, pictures[1], shader, pictures[0]);
    EXPECT_TRUE(isNear(window.pixel(8, 8), blue));
    EXPECT_TRUE(isNear(window.pixel(25, 5), red));
    EXPECT_TRUE(isNear(window.pixel(45, 5), red));
    driver.endScene();
    for (ITexture* picture : pictures) engine::removeTexture(driver, picture);
}

TEST_F(Engine, KeepsTargetsUpright) {
    ITexture* target = driver.addRenderTargetTexture({64, 64}, "target", ECF_A8R8G8B8);
    Modulate* callback = new Modulate;
    const E_MATERIAL_TYPE shader = engine::addShader(driver, Modulate::vertex, Modulate::pixel, *callback,
                                                     EMT_TRANSPARENT_ALPHA_CHANNEL);
    callback->drop();
    const SColor red(255, 255, 0, 0), blue(255, 0, 0, 255);
    begin(white);
    {
        const engine::TargetScope scope(driver, *target, red);
        usePixels(target->getSize());
        // Only the lower half turns blue. OpenGL counts texture rows from the bottom, so without a
        // flip the blue would come out on top, and the flip has to reach both the built-in type
        // and the shader.
        draw({0, 32, 64, 64}, blue, nullptr, EMT_SOLID);
    }
    usePixels(driver.getScreenSize());
    draw({0, 0, 64, 64}, white, target, EMT_TRANSPARENT_ALPHA_CHANNEL);
    draw({100, 0, 164, 64}, white, target, shader);
    for (s32 x : {30, 130}) {
        EXPECT_TRUE(isNear(window.pixel(x, 10), red));
        EXPECT_TRUE(isNear(window.pixel(x, 50), blue));
    }
    driver.endScene();
    engine::removeTexture(driver, target);
}

TEST_F(Engine, DrawsAgainIntoATargetThatKeepsItsPicture) {
    ITexture* target = driver.addRenderTargetTexture({64, 64}, "target", ECF_A8R8G8B8);
    const SColor half(128, 255, 0, 0);
    begin(white);
    // A temporary, so its destructor gives the window back at the end of this statement.
    engine::TargetScope(driver, *target, half);  // clears it
    {
        // Without a colour the scope must not clear, or the right half would lose its red.
        const engine::TargetScope scope(driver, *target, std::nullopt);
        usePixels(target->getSize());
        draw({0, 0, 32, 64}, SColor(255, 0, 0, 255), nullptr, EMT_SOLID);
    }
    usePixels(driver.getScreenSize());
    draw({0, 0, 64, 64}, white, target, EMT_TRANSPARENT_ALPHA_CHANNEL);
    EXPECT_TRUE(isNear(window.pixel(10, 10), SColor(255, 0, 0, 255)));
    // Red at half alpha over white: red stays 255, green and blue keep 127 of their 255.
    EXPECT_TRUE(isNear(window.pixel(50, 10), SColor(255, 255, 127, 127)));
    driver.endScene();
    engine::removeTexture(driver, target);
}

TEST_F(Engine, CutsViewportsAndGivesThemBack) {
    const core::recti whole(0, 0, 800, 480);
    // Ten units span the current viewport whatever its size, so a fill shows exactly how far the
    // viewport reaches.
    const auto fill = [&](SColor colour) {
        usePixels(core::dimension2du(10, 10));
        draw({0, 0, 10, 10}, colour, nullptr, EMT_SOLID);
    };
    const SColor red(255, 255, 0, 0), blue(255, 0, 0, 255);
    begin(white);
    {
        // The part left of the window is cut off, and the scope's area tells what remains.
        const engine::ViewportScope panel(driver, {-50, 100, 200, 300});
        ASSERT_TRUE(panel);
        EXPECT_EQ(panel.area, core::recti(0, 100, 200, 300));
        fill(red);
        {
            // This rectangle starts where the window ends, so nothing is left of it and the scope
            // is false. Its end must leave the panel's viewport alone.
            const engine::ViewportScope nothing(driver, {800, 0, 900, 100});
            EXPECT_FALSE(nothing);
        }
        {
            // Given in window coordinates, not relative to the panel: the blue begins at pixel
            // (100, 200).
            const engine::ViewportScope inner(driver, {100, 200, 120, 220});
            fill(blue);
        }
        EXPECT_EQ(driver.getViewPort(), panel.area);
    }
    EXPECT_EQ(driver.getViewPort(), whole);
    EXPECT_TRUE(isNear(window.pixel(0, 100), red));
    EXPECT_TRUE(isNear(window.pixel(199, 299), red));
    EXPECT_TRUE(isNear(window.pixel(200, 299), white));
    EXPECT_TRUE(isNear(window.pixel(0, 99), white));
    EXPECT_TRUE(isNear(window.pixel(100, 200), blue));
    EXPECT_TRUE(isNear(window.pixel(99, 200), red));
    driver.endScene();
}

TEST_F(Engine, GivesTheViewportBackAfterATarget) {
    // The driver remembers the last rectangle, but not that the target has changed it.
    const SColor red(255, 255, 0, 0);
    // With a side of 64 the target's rectangle equals the panel's, so comparing rectangles cannot
    // tell that the viewport has to be set again. The other sides differ from it.
    for (u32 side : {64, 100, 480}) {
        ITexture* target = driver.addRenderTargetTexture({side, side}, "target", ECF_A8R8G8B8);
        begin(white);
        {
            const core::recti square(0, 0, 64, 64);
            const engine::ViewportScope panel(driver, square);
            {
                const engine::TargetScope scope(driver, *target, red);
                EXPECT_EQ(driver.getViewPort(), core::recti(0, 0, side, side));
                const engine::ViewportScope corner(driver, square);
            }
            EXPECT_EQ(driver.getViewPort(), square);
            usePixels({10, 10});
            draw({0, 0, 10, 10}, red, nullptr, EMT_SOLID);
        }
        EXPECT_TRUE(isNear(window.pixel(63, 63), red));
        EXPECT_TRUE(isNear(window.pixel(64, 63), white));
        EXPECT_TRUE(isNear(window.pixel(63, 64), white));
        driver.endScene();
        engine::removeTexture(driver, target);
    }
}

TEST_F(Engine, BeginsFramesOnTheWholeWindow) {
    begin(white);
    driver.setViewPort({10, 10, 20, 20});  // left behind by a careless panel
    driver.endScene();
    // The new frame must take neither the small viewport nor the old size, so the corner at (639,
    // 399) has to be reachable.
    window.resize({640, 400});
    begin(SColor(255, 0, 0, 255));
    EXPECT_EQ(driver.getViewPort(), core::recti(0, 0, 640, 400));
    draw({600, 360, 640, 400}, SColor(255, 255, 0, 0), nullptr, EMT_SOLID);
    EXPECT_TRUE(isNear(window.pixel(639, 399), SColor(255, 255, 0, 0)));
    EXPECT_TRUE(isNear(window.pixel(599, 399), SColor(255, 0, 0, 255)));
    driver.endScene();
}

TEST_F(Engine, ClampsToTheEdgeOfTheTextureOnly) {
    const SColor black(255, 0, 0, 0);
    begin(black);
    // A new texture often gets the memory of the one just removed, and the driver compares pointers.
    for (const SColor upper : {SColor(255, 255, 0, 0), white, SColor(255, 0, 255, 0)}) {
        ITexture* picture = texture(upper, black);
        // One texel is 37.5 pixels wide here, so the edge pixels lie within half a texel of the
        // border. With a repeating texture, filtering would mix the black bottom row into the top
        // one.
        draw({100, 100, 400, 400}, white, picture, EMT_TRANSPARENT_ALPHA_CHANNEL);
        EXPECT_TRUE(isNear(window.pixel(100, 100), upper));
        EXPECT_TRUE(isNear(window.pixel(399, 399), black));
        engine::removeTexture(driver, picture);
    }
    engine::removeTexture(driver, nullptr);
    // The interface draws once the last texture is gone, so a reference to it left in the driver's
    // state would be used here.
    window.gui.drawAll();
    driver.endScene();
}

TEST_F(Engine, DrawsTheBaseTypeWhenAShaderFails) {
    Modulate* callback = new Modulate;
    // A failure in either shader returns the base type, which callers can draw with as it is. Our
    // own reference to the callback is dropped once, whether or not compiling worked.
    EXPECT_EQ(engine::addShader(driver, "void main() { nonsense }", Modulate::pixel, *callback,
                                EMT_TRANSPARENT_ALPHA_CHANNEL),
              EMT_TRANSPARENT_ALPHA_CHANNEL);
    EXPECT_EQ(engine::addShader(driver, Modulate::vertex, "nonsense", *callback, EMT_SOLID), EMT_SOLID);
    callback->drop();
}

TEST_F(Engine, GivesTheOuterTargetBack) {
    ITexture* outer = driver.addRenderTargetTexture({64, 64}, "outer", ECF_A8R8G8B8);
    ITexture* inner = driver.addRenderTargetTexture({32, 32}, "inner", ECF_A8R8G8B8);
    const SColor red(255, 255, 0, 0), blue(255, 0, 0, 255);
    begin(white);
    {
        const engine::TargetScope outerScope(driver, *outer, red);
        // Clears the inner target and ends at once. The outer one must then be the current target
        // again, not the window.
        engine::TargetScope(driver, *inner, blue);
        usePixels(outer->getSize());
        draw({0, 0, 64, 32}, white, inner, EMT_TRANSPARENT_ALPHA_CHANNEL);
    }
    usePixels(driver.getScreenSize());
    draw({100, 0, 164, 64}, white, outer, EMT_TRANSPARENT_ALPHA_CHANNEL);
    EXPECT_TRUE(isNear(window.pixel(110, 10), blue));
    EXPECT_TRUE(isNear(window.pixel(110, 50), red));
    // White proves that the quad at the same place two draws earlier went into the outer target.
    EXPECT_TRUE(isNear(window.pixel(10, 10), white));
    driver.endScene();
    engine::removeTexture(driver, inner);
    engine::removeTexture(driver, outer);
}

TEST_F(Engine, DrawsSceneNodesOneByOne) {
    scene::ISceneManager& scene = *window.device.getSceneManager();
    scene::ICameraSceneNode* camera = scene.addCameraSceneNode(nullptr, {0, 0, -10}, {0, 0, 0});
    scene::ILightSceneNode* light = scene.addLightSceneNode(nullptr, {0, 0, 0}, SColorf(1, 1, 1), 100);
    scene::IMesh* cube = scene.getGeometryCreator()->createCubeMesh({4, 4, 4});
    scene::IMeshSceneNode* solid = scene.addMeshSceneNode(cube);
    scene::IMeshSceneNode* glass = scene.addMeshSceneNode(cube);
    cube->drop();
    // At half size the glass covers X 0 to 2 and ends at the front of the solid cube, Z = -2, so
    // it hides only the right half from the camera.
    glass->setScale({0.5, 0.5, 0.5});
    SMaterial& material = glass->getMaterial(0);
    material.MaterialType = EMT_TRANSPARENT_ALPHA_CHANNEL;
    material.Lighting = false;
    ITexture* halfBlack = texture(SColor(128, 0, 0, 0));
    material.setTexture(0, halfBlack);

    const auto brightness = [&](f32 lightZ) {
        light->setPosition({0, 0, lightZ});
        glass->setPosition({1, 0, -3});
        engine::beginFrame(driver, SColor(255, 0, 0, 0));
        // Drawing the light node adds a light to the driver. Without this the one from the first
        // call would still shine in the second.
        driver.deleteAllDynamicLights();
        // The order matters: the camera sets the view, the light must exist before the cube it
        // shines on, and the glass blends with what is already there.
        for (scene::ISceneNode* node : {(scene::ISceneNode*)camera, (scene::ISceneNode*)light,
                                        (scene::ISceneNode*)solid, (scene::ISceneNode*)glass})
            engine::drawNode(scene, *node, 0);
        const u32 seen = window.pixel(360, 240).getRed();
        // Black at an alpha of 128 lets half of the light through; the pixel at 360 sees the cube
        // directly.
        EXPECT_NEAR(window.pixel(440, 240).getRed(), seen / 2, 12);
        driver.endScene();
        return seen;
    };
    // At -50 the light is on the camera's side and reaches the face in view. At 50 it is behind
    // the cube, and that face stays dark.
    EXPECT_GT(brightness(-50), 200u);
    EXPECT_LT(brightness(50), 20u);

    // The glass node's material refers to the texture, so the nodes go first.
    scene.clear();
    engine::removeTexture(driver, halfBlack);
    scene.drawAll();  // knows nothing of nodes that are gone
}

TEST_F(Engine, TakesAPictureOfTheWindow) {
    begin(SColor(255, 10, 20, 30));
    draw({600, 400, 800, 480}, SColor(255, 250, 120, 60), nullptr, EMT_SOLID);
    driver.endScene();
    // Taken after endScene(), when the frame is in the window. The caller owns the picture and has
    // to drop it.
    IImage* picture = engine::captureWindow(driver);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->getDimension(), driver.getScreenSize());
    EXPECT_TRUE(isNear(picture->getPixel(0, 0), SColor(255, 10, 20, 30)));
    EXPECT_TRUE(isNear(picture->getPixel(799, 479), SColor(255, 250, 120, 60)));
    picture->drop();

    // There is no picture of a window that does not fit on the screen, so callers must be ready
    // for null.
    window.resize({3000, 400});  // wider than the screen
    EXPECT_FALSE(engine::captureWindow(driver));
}

TEST_F(Engine, KnowsTheDesktopAndHasTheFocus) {
    EXPECT_EQ(engine::desktopSize(), core::dimension2du(2560, 1600));
    // Focus arrives as a window event, which has to be processed before the device can report it.
    window.device.run();
    EXPECT_TRUE(window.device.isWindowActive());
}

}  // namespace
