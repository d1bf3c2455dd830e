/*
 * Reads the colour of a panel's box from the settings and picks colours that stand out from the
 * ground behind.
 */
#include "panels/info/boxColours.h"

#include <algorithm>

#include "gui/settings/iniColors.h"

using namespace irr;

IniEntry getBoxColourEntry() { return {"Color", L"Select Color", "0,0,128", IniEntry::COLOR_RGB}; }

video::SColor readBoxColour(const IniFile& ini, const std::string& section) {
    IniEntry entry = getBoxColourEntry();
    entry.byDefault.clear();
    return readColor(ini, section, entry).color | 0xFF000000;
}

video::SColor getVisibleColour(video::SColor colour, video::SColor ground) {
    const auto areNear = [](u32 a, u32 b) { return std::max(a, b) - std::min(a, b) < 96; };
    // One channel that differs by 96 or more is enough to keep the colour. Grey 150 on grey 100
    // differs by only 50 in each, so it becomes white.
    if (!areNear(colour.getRed(), ground.getRed()) || !areNear(colour.getGreen(), ground.getGreen()) ||
        !areNear(colour.getBlue(), ground.getBlue()))
        return colour;
    return ground.getLuminance() < 128 ? 0xFFFFFFFF : 0xFF000000;
}

video::SColor getLabelColour(video::SColor box, video::SColor ground) {
    return getVisibleColour(~box.color | 0xFF000000, ground);
}
