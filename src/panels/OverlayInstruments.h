#pragma once

#include <memory>

#include "panels/IPanel.h"

class Context;

/// An attitude indicator and a compass that lie over everything else: where a dialog wants them, and at the
/// top of the help manual. A tap on one makes both half as large, another one as they were. Made for the
/// screen as it is, so another screen needs others.
class OverlayInstruments {
public:
    explicit OverlayInstruments(const Context& context);

    /// Makes the instruments, in the skin's present colours.
    void load(Context& context);
    void unload();

    /// Without a place the last one stays.
    void setAttitudeIndicator(bool on, const irr::core::recti* place) { attitude_.set(on, place); }
    void setCompass(bool on, const irr::core::recti* place) { compass_.set(on, place); }

    /// What both cover of the manual's page, or of a dialog.
    irr::core::recti getCoveredArea(bool inManual) const;

    /// Calls the function with the rectangle of each that is shown.
    template <class Function>
    void forEachPlace(bool inManual, Function function) const {
        for (const Overlay* overlay : {&compass_, &attitude_})
            if (overlay->isShown(inManual)) function(getPlace(*overlay, inManual));
    }
    /// Both are shown in the manual, whether a dialog has them on or not.
    void render(bool inManual) const;
    /// Whether one of them can be seen there.
    bool cover(irr::core::position2di place, bool inManual) const;
    /// False when the finger is theirs.
    bool processEvent(const irr::SEvent& event, bool inManual);

private:
    struct Overlay {
        irr::core::recti manualPlace;
        irr::core::recti place = {};  // the dialog's
        bool on = false;
        std::unique_ptr<IPanel> instrument = nullptr;  // null while there is no layout

        void set(bool shallBeOn, const irr::core::recti* newPlace);
        bool isShown(bool inManual) const { return instrument && (on || inManual); }
    };
    irr::core::recti getPlace(const Overlay& overlay, bool inManual) const;

    Overlay compass_, attitude_;  // left and right
    irr::s32 screenMiddle_ = 0;
    bool minimized_ = false;
    bool pressed_ = false;
    bool tapped_ = false;  // the finger has stayed on them
};
