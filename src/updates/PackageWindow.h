#pragma once

#include <optional>
#include <string>
#include <vector>

#include "gui/Question.h"
#include "shell/LayoutWindow.h"
#include "updates/packages/CatalogueLoader.h"
#include "updates/packages/PackageStore.h"

class UpdateManager;

/// The window in which the user installs and removes packages. It fills the screen from open() to close(),
/// and keeps menu and messages away meanwhile.
class PackageWindow {
public:
    PackageWindow(Context& context, UpdateManager& manager) : context_(context), manager_(manager) {}

    /// Asks the mirrors of the settings what they have.
    void open();
    bool isOpen() const { return layout_.has_value(); }
    /// For a new screen. Does nothing while it is closed.
    void rebuild();

    /// Once a frame.
    void update();
    /// What is installed or being fetched has changed.
    void refresh();
    void processEvent(const irr::SEvent& event);

private:
    struct Row {
        Package package;  // as it is offered, else as it is installed
        bool isOffered;
        std::optional<PackageStore::Installed> installed;
    };

    void build();
    void close();
    void loadCatalogue(std::vector<Mirror> mirrors);
    std::wstring describe(const Row& row) const;
    const Row* getSelectedRow() const;
    void enableButtons() const;
    void showWayToPackages() const;
    void showInfo(const std::wstring& text);
    void followTiles();

    void install();
    void removeOrCancel();
    void chooseFolder();
    void move();
    void loadTiles();
    void openAccount();

    Context& context_;
    UpdateManager& manager_;
    std::optional<LayoutWindow> layout_;

    std::vector<Mirror> mirrors_;  // of the catalogue
    std::optional<CatalogueLoader> loader_;
    std::vector<Package> catalogue_;
    std::vector<Row> rows_;
    std::wstring info_;
    bool followsTiles_ = false;
    Question removal_;
};
