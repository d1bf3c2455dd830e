#pragma once

#include <string>

#include "foundation/irrlicht.h"

/// What the settings forms need to know of the application.
class IIniEditorCustomization {
public:
    virtual ~IIniEditorCustomization() = default;

    /// Shows a help page and returns when the user has closed it.
    virtual void OnHelpButtonPressed(const std::string& page) = 0;

    // Ids, which choose the look: for the buttons see Skin::getButtonStyle(), for the others
    // IAggregatableSkinExtension

    virtual int getCancelButtonId() const = 0;
    virtual int getOkButtonId() const = 0;
    virtual int getAggregationID() const = 0;           ///< Of the list of rows and what is around it.
    virtual int getInvisibleAggregationID() const = 0;  ///< Of each row.
    virtual int getAggregatableID() const = 0;          ///< Of the room between them.
    virtual int getScrollBarID() const = 0;

    /// Lies under colours that the user picks, to show how transparent they are. May be null.
    virtual irr::video::ITexture* getAlphaBackground() const = 0;
};
