/*
 * Checks that the skin owns its extensions, one for each pair of name and id, and frees them when
 * they are replaced or when it dies itself. It also checks that a skin can be recognised by its
 * address while it lives.
 */
#include "graphics/skin/IExtendableSkin.h"

#include "graphics/skin/SkinWindow.h"

using namespace irr;

namespace {

struct Extension : ISkinExtension {
    Extension(std::string name, int& living) : name(std::move(name)), living(living) { ++living; }
    ~Extension() override { --living; }
    const std::string& getName() const override { return name; }

    const std::string name;
    int& living;
};

class ExtendableSkin : public SkinWindow {};

}  // namespace

TEST_F(ExtendableSkin, KeepsOneExtensionForEachNameAndId) {
    int living = 0;
    const auto add = [&](const char* name, unsigned id) {
        auto extension = std::make_unique<Extension>(name, living);
        ISkinExtension* const result = extension.get();
        skin->registerExtension(std::move(extension), id);
        return result;
    };
    add("dial", 1);
    ISkinExtension* const second = add("dial", 1);
    ISkinExtension* const other = add("dial", 2);
    // Registering nothing doesn't remove what is there: the extension with id 2 is still found
    // below.
    skin->registerExtension(nullptr, 2);

    EXPECT_EQ(living, 2);
    EXPECT_EQ(skin->getExtension("dial", 1), second);
    EXPECT_EQ(skin->getExtension("dial", 2), other);
    EXPECT_EQ(skin->getExtension("dial", 3), nullptr);
    EXPECT_EQ(skin->getExtension("Dial", 1), nullptr);

    // The GUI holds a reference to the skin too, so it needs another one before reset can destroy
    // it.
    window.gui.setSkin(classicSkin().get());
    skin.reset();
    EXPECT_EQ(living, 0);
}

TEST_F(ExtendableSkin, IsKnownAsLongAsItLives) {
    const gui::IGUISkin* const address = skin.get();
    EXPECT_TRUE(isExtendableSkin(address));
    EXPECT_FALSE(isExtendableSkin(&skin->getParentSkin()));
    EXPECT_FALSE(isExtendableSkin(nullptr));

    window.gui.setSkin(classicSkin().get());
    skin.reset();
    // The address now points to nothing, so the answer has to come without looking behind it.
    EXPECT_FALSE(isExtendableSkin(address));
}
