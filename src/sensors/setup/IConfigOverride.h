#pragma once

#include <string>

#include "foundation/irrlicht.h"

class IniFile;

/// A sensor profile: one common answer to the question where the flight data comes from, ready to be chosen.
class IConfigOverride {
public:
    virtual ~IConfigOverride() = default;

    /// May have several lines.
    virtual std::wstring getName() const = 0;
    /// The driver's. Null for the usual one.
    virtual irr::video::ITexture* getIcon() const { return nullptr; }
    virtual std::wstring getDescription() const { return L"No description available."; }

    // A web page that tells more

    virtual bool isApplicableWebsiteURL() const { return false; }
    virtual std::string getWebsiteURL() const { return {}; }
    virtual std::wstring getWebsiteButtonLabel() const { return L"Website"; }

    /// Writes the profile's sensors into the settings, if need be after questions to the pilot. False when
    /// nothing shall come of it; the pilot knows why.
    virtual bool OnConfigChosen(IniFile&) { return true; }
};
