#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/Counted.h"
#include "map2d/MapScene.h"

class AggregateGUIElement;

/// Lists a place on the map and the elements there, to fly to them or to read about them. The map goes on
/// behind it. It is closed when the chart changes, since its elements may have other ids then.
class LongTapMenu {
public:
    explicit LongTapMenu(MapScene& scene) : scene_(scene) {}
    ~LongTapMenu() { removeLongTapWin(); }
    LongTapMenu(const LongTapMenu&) = delete;
    LongTapMenu& operator=(const LongTapMenu&) = delete;

    /// It is seen from the map's next frame on, so that all else can make room before.
    void askForDirect(ChartPosition position);
    /// Once a frame.
    void show();
    /// Something else needs the screen. A menu that isn't seen waits: for its first frame, or behind the
    /// details of an element.
    void makeRoom();
    void processLangTapGUIEvents(const irr::SEvent::SGUIEvent& event);
    void removeLongTapWin();

private:
    struct LongTapMenuItem {
        std::optional<int> element;  // none for the place itself
        // Null where it has none.
        const irr::gui::IGUIElement* info = nullptr;
        const irr::gui::IGUIElement* direct = nullptr;
        const irr::gui::IGUIElement* insert = nullptr;
    };
    struct Row {
        std::wstring title, subtitle;
        std::optional<int> element;
        bool canFlyThere;
    };

    std::vector<int> findElements() const;
    std::vector<Row> makeRows() const;
    AggregateGUIElement* openWindow(int elementCount);
    void addLongTapItem(AggregateGUIElement& list, float share, const Row& row);

    void showDetails(int element);
    void addDirect(std::optional<int> element, bool shortest);

    MapScene& scene_;
    ChartPosition position_;
    Counted<irr::gui::IGUIWindow> window_;  // null while it is closed
    const irr::gui::IGUIElement* close_ = nullptr;
    std::vector<LongTapMenuItem> items_;
};

/// Lets the user choose among the procedures to an element, and waits for that.
void offerProcedures(Context& context, int element);
