#pragma once

#include <any>
#include <string>
#include <unordered_map>

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"
#include "terrain/ITerrainImageReceiver.h"

class IniFile;
class IPanelFactory;

/// A rectangle of the screen that draws itself in every frame: an instrument, a map, the main menu.
/// Main thread only.
class IPanel : public ITerrainImageReceiver {
public:
    /// What the user flies by. Panels with many settings adapt them to it; the numbers are stored.
    enum OptimizedSettings { Default = 0, Glider = 1, VFR = 2, LowIFR = 3, HighIFR = 4 };

    IPanel(const IPanel&) = delete;
    IPanel& operator=(const IPanel&) = delete;

    virtual std::string getName() const = 0;

    // Each frame, while the panel's page is shown. Rectangles are pixels of the window and never empty.

    virtual void render(const irr::core::recti& area) = 0;
    /// Draws over all panels, once they are drawn. False asks for another pass, with the next number, in
    /// which all panels of the page draw again. Passes start at 1; in the end all must agree.
    virtual bool renderOnTop(int /*pass*/, const irr::core::recti& /*area*/) { return true; }

    /// Whether messages may lie on the panel, except for what it has given to PanelManager::keepReadable().
    /// They cover any other panel only when there is no such room.
    virtual bool hasRoomForMessages() const { return false; }

    /// False keeps the event from the panels below and from everybody else. A panel that keeps a press also
    /// gets the finger's moves and its release, wherever it goes; no other panel does.
    virtual bool processEvent(const irr::SEvent& event) = 0;
    /// Instead of the release: something else has opened over the panel. What the finger began comes to
    /// nothing.
    virtual void OnFingerLost() {}

    // What happens around the panel, shown or not

    virtual void OnPageChange() = 0;
    /// Something else needs the screen: hide all elements of the user interface.
    virtual void OnHideGUI() {}
    virtual void OnChartChanged() {}
    virtual void OnChartStyleChanged() {}
    virtual void OnProcedureChanged() {}
    virtual void OnFISDataChanged(bool /*newReport*/) {}

    // The boxes along the route: the old ones go, new ones are there.

    virtual void OnProcedureNodesDelete() {}
    virtual void OnProcedureMeshExchanged() {}

    /// Only a panel that has asked for an image gets one.
    void OnTerrainImageResult(const ChartPosition&, const ChartPosition&, irr::video::IImage*, bool, float,
                              float, float) override {}

    /// Writes the panel's options into its section of the layout.
    virtual void applyCurrentConfiguration(IniFile& /*ini*/, const std::string& /*section*/) {}
    virtual void applyOptimizedSettings(OptimizedSettings /*settings*/) {}

    // What the pilot has chosen there and no settings hold. When the panels are made anew, the one of the
    // same kind and page gets it.
    virtual std::any getChoices() const { return {}; }
    virtual void setChoices(const std::any& /*choices*/) {}

    /// What another panel tells by PanelManager::emitPanelEvent().
    using EventParameters = std::unordered_map<std::string, std::string>;
    virtual void processPanelEvent(const std::string& /*event*/, const EventParameters& /*parameters*/) {}

    /// Who made the panel; null for those outside of the layout.
    IPanelFactory* getFactory() const { return factory_; }

protected:
    IPanel() = default;

private:
    friend class IPanelFactory;
    IPanelFactory* factory_ = nullptr;
};
