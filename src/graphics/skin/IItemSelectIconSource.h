/*
 * Carries five textures from whoever loaded them to whoever draws a file chooser. The set is fixed
 * by the constructor, as there are no setters.
 */
#pragma once

#include "foundation/irrlicht.h"

/// The pictures of a file chooser.
class IItemSelectIconSource {
public:
    IItemSelectIconSource(irr::video::ITexture* ascending, irr::video::ITexture* descending,
                          irr::video::ITexture* mkdir, irr::video::ITexture* item,
                          irr::video::ITexture* folder)
        : ascending_(ascending), descending_(descending), mkdir_(mkdir), item_(item), folder_(folder) {}

    irr::video::ITexture* getAscendingIcon() const { return ascending_; }
    irr::video::ITexture* getDescendingIcon() const { return descending_; }
    irr::video::ITexture* getMkdirIcon() const { return mkdir_; }
    irr::video::ITexture* getItemIcon() const { return item_; }
    irr::video::ITexture* getFolderIcon() const { return folder_; }

private:
    // Plain pointers: this class neither grabs nor drops the textures, so they must outlive it. It
    // doesn't check them either, so a null handed in comes out of the getter.
    irr::video::ITexture* ascending_;
    irr::video::ITexture* descending_;
    irr::video::ITexture* mkdir_;
    irr::video::ITexture* item_;
    irr::video::ITexture* folder_;
};
