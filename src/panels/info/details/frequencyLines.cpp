#include "panels/info/details/frequencyLines.h"

#include <algorithm>

#include "charts/frequencyText.h"
#include "foundation/text/utf8.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/Skin.h"
#include "shell/Context.h"

using namespace irr;

unsigned addFrequenciesToListbox(const Context& context, const FrequencyMap& groups, gui::IGUIListBox& list) {
    const gui::IGUIFont& font = *context.skin->getFont();
    const auto width = static_cast<u32>(list.getRelativePosition().getWidth() * 9 / 10);
    unsigned height = 0;
    for (const auto& [label, frequencies] : groups) {
        const std::wstring name = convertUtf8ToWString(label);
        if (frequencies.empty() || frequencies == std::vector{Frequency{}}) {
            list.addItem(name.c_str());
            continue;
        }
        const std::wstring numbers = convertUtf8ToWString(formatFrequencies(frequencies));
        std::wstring line = name + L": " + numbers;
        if (font.getDimension(line.c_str()).Width > width)
            line = makeWordWrappedText(name + L":\n" + numbers, width, font, true, true);
        height = std::max(height, font.getDimension(line.c_str()).Height);
        list.addItem(line.c_str());
    }
    return height;
}
