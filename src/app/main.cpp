#include <cstdio>

#include "graphics/engine.h"

int main() {
    irr::IrrlichtDevice* device = engine::openDevice({800, 480}, false, 16);
    if (!device) {
        std::fputs("Aurilon needs a display with OpenGL.\n", stderr);
        return 1;
    }
    device->setWindowCaption(L"Aurilon");
    irr::gui::IGUIEnvironment* gui = device->getGUIEnvironment();
    gui->addStaticText(L"Aurilon", {20, 20, 400, 60})->setOverrideColor({255, 255, 255, 255});
    while (device->run()) {
        engine::beginFrame(*device->getVideoDriver(), {255, 17, 20, 23});
        gui->drawAll();
        device->getVideoDriver()->endScene();
        device->sleep(36);
    }
    device->drop();
}
