#pragma once

#include "panels/NoSetupGUIPanelFactory.h"
#include "sideview/HandleDrag.h"
#include "sideview/ProfilePainter.h"
#include "sideview/SideViewButtons.h"
#include "sideview/VerticalScale.h"

/// The remaining route seen from the side: terrain, airspaces, the planned altitude with a handle for each
/// leg, and the own aircraft. A finger on it sends "gotoPos" to the other panels of the page.
class SideViewPanel final : public IPanel {
public:
    explicit SideViewPanel(Context& context);

    std::string getName() const override { return "SideViewPanel"; }
    bool hasRoomForMessages() const override { return true; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent& event) override;
    void OnPageChange() override { OnHideGUI(); }
    void OnHideGUI() override;
    void OnFingerLost() override { drag_.cancel(); }
    void OnChartChanged() override { painter_.forgetTargetNames(); }
    void OnProcedureChanged() override { drag_.OnProcedureChanged(); }

    /// As of the last frame.
    const ProfileFrame& getFrame() const { return frame_; }

private:
    /// How far the search for the airspaces along the route is. It begins in one step that may be long, so
    /// the frame before announces it.
    enum class Fill { Idle, Announced, Running };

    irr::core::recti widen(irr::core::recti area) const;
    bool isFullScreen() const;
    void drawBackground() const;
    void renderProfile(PointCall& call);
    void fillAirspaces(PointCall& call);
    void drawWaitNotice();

    bool OnButton(SideViewButtons::Button button);
    bool OnTouch(const engine::Touch& touch);
    bool OnMouse(const irr::SEvent::SMouseInput& mouse);
    void OnMove(irr::core::position2di position);
    void OnRelease(irr::core::position2di position, bool inside);
    bool isNearTapStart(irr::core::position2di position) const;
    bool contains(irr::core::position2di position) const;
    void emitSetPosition(irr::core::position2di position) const;

    Context& context_;
    irr::gui::IGUIEnvironment& gui_;
    ProfilePainter painter_;
    PanelText text_;
    SideViewButtons buttons_;
    VerticalScale scale_;
    HandleDrag drag_;

    ProfileFrame frame_;
    Fill fill_ = Fill::Idle;
    bool wide_ = false;
    irr::core::position2di tapStart_;
    bool tapCandidate_ = false;  // the last press was inside, and the finger has stayed near it
};

class SideViewPanelFactory final : public NoSetupGUIPanelFactory {
public:
    explicit SideViewPanelFactory(Context& context)
        : NoSetupGUIPanelFactory(context, "media/sidePanel.png", "SideViewPanel") {}

private:
    std::unique_ptr<IPanel> createPanel() override { return std::make_unique<SideViewPanel>(context_); }
};
