#pragma once

#include <string>

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

class FlexibleFont;
class IMenu;

/// The screen with its panels, as those know it who stand below them: it takes their news and requests.
/// Main thread only.
class IScreen {
public:
    /// How urgent a message is; the highest level gives all of them their colour.
    enum MESSAGECOLOR { GREEN = 0, GREY = 1, YELLOW = 2, RED = 3 };

    virtual ~IScreen() = default;

    // For the loops of dialogs

    virtual void processEvent(const irr::SEvent& event) = 0;
    /// Draws what lies over the user interface. Every loop calls it.
    virtual void RenderAfterGUI() = 0;
    /// Keeps mouse and touch from all panels but the menu.
    virtual void setLock(bool locked) = 0;
    virtual void hideAllPanelGUI() = 0;
    /// Null while there is no layout.
    virtual IMenu* getMenu() const = 0;
    /// The menu, also a new one, is hidden as long as anybody wants it. The owner is as for messages.
    virtual void setMenuHidden(const void* owner, bool hidden) = 0;
    /// Null until a font was loaded.
    virtual FlexibleFont* getFlexibleFont() const = 0;

    // The message line

    /// Replaces the owner's earlier message. The owner is any address of the caller's own.
    virtual void setMessage(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs) = 0;
    virtual void removeMessage(const void* owner) = 0;
    /// Dialogs that fill the screen refuse messages that don't warn. Those that still count then show up
    /// afterwards.
    virtual void setAcceptMessagesEnabled(bool enabled) = 0;
    virtual bool isAcceptMessagesEnabled() const = 0;
    /// Rows of the panels that messages shall not cover. They keep clear of the user interface by themselves.
    virtual void updateNonMessageYArea(int top, int bottom) = 0;
    virtual void clearNonMessageYArea() = 0;

    /// Shows a page of media/amlDoc in a box, in the user's language.
    virtual void gotoAMLManualPage(const std::string& page) = 0;

    // Instruments over a dialog, until it takes them off

    virtual void setAttitudeIndicatorOverlay(bool on, const irr::core::recti* place) = 0;
    virtual void setCompassOverlay(bool on, const irr::core::recti* place) = 0;

    /// A place that all maps point out; null for none.
    virtual void setInterestingPoint(const ChartPosition* position) = 0;

    // News for all panels

    virtual void OnChartChanged() = 0;
    virtual void OnChartStyleChanged() = 0;
    virtual void OnProcedureChanged() = 0;
    virtual void OnFISDataChanged(bool newReport) = 0;
    virtual void OnProcedureNodesDelete() = 0;
    virtual void OnProcedureMeshExchanged() = 0;
    virtual void OnMustFreeMemory() = 0;
};
