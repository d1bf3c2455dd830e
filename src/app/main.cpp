#include <cstdio>

#include "foundation/irrlicht.h"

int main() {
    irr::SIrrlichtCreationParameters parameters;
    parameters.DriverType = irr::video::EDT_OPENGL;
    parameters.WindowSize = {800, 480};
    irr::IrrlichtDevice* device = irr::createDeviceEx(parameters);
    if (!device) {
        std::fputs("Aurilon needs a display with OpenGL.\n", stderr);
        return 1;
    }
    device->setWindowCaption(L"Aurilon");
    irr::gui::IGUIEnvironment* gui = device->getGUIEnvironment();
    gui->addStaticText(L"Aurilon", {20, 20, 400, 60})->setOverrideColor({255, 255, 255, 255});
    while (device->run()) {
        device->getVideoDriver()->beginScene(true, true, {255, 17, 20, 23});
        gui->drawAll();
        device->getVideoDriver()->endScene();
        device->sleep(36);
    }
    device->drop();
}
