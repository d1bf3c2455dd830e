/*
 * Operates the file chooser as a user would, by tapping visible texts and typing, on real files in
 * a temporary folder. The open helper creates a chooser whose callback stores each step as a
 * Report and then runs onReport, if set. The tests compare these reports, the rows on the screen
 * and the messages shown. A confirmed or cancelled chooser has to vanish from the GUI.
 */
#include "gui/dialogs/ItemSelectElement.h"

#include "gui/dialogs/FileSystemItemOrganizer.h"
#include "gui/dialogs/createItemSelectElement.h"
#include "gui/keyboard/typing.h"
#include "support/AppWindow.h"
#include "support/TemporaryFolder.h"

using namespace irr;
using namespace gui;
namespace fs = std::filesystem;

class FileChoosers : public AppWindow {
protected:
    FileChoosers() {
        // Each file's content is its own name, so "b.csv" has 5 bytes, which matters when rows are
        // sorted by size.
        fs::create_directory(folder.path("Flights"));
        fs::create_directory(folder.path("Old"));
        for (const char* name : {"b.csv", "a.csv", "notes.txt", "Flights/2024.csv"})
            writeBytes(folder.path(name), name);
    }
    ~FileChoosers() override { EXPECT_EQ(fs::current_path(), workingDirectory); }

    ItemSelectElement* open(bool save = false, const std::string& name = "", const std::string& ending = "") {
        // Lets each chooser start with an empty record; reports of an earlier one are lost here.
        reports.clear();
        auto* chooser = createItemSelectElement(
            window.device, drawer, skin->getItemSelectIconSource(),
            [this](auto action, auto* item, const std::string& path, auto* element, auto* organizer) {
                // item is null for steps without a selected row and is stored as an empty name.
                // The organizer's folder is read at the moment of the report.
                reports.push_back({action, item ? item->name : "", path, organizer->pwd()});
                // Comes after the report is stored and still runs inside the chooser's callback,
                // so a test can remove the chooser from there.
                if (onReport) onReport(*element);
            },
            {.title = L"Choose",
             .save = save,
             .startPath = folder.path(name),
             .ending = ending,
             .filter = std::regex(".*\\.csv")});
        frame();
        return chooser;
    }

    struct Report {
        IItemSelectCallback::Action action;
        std::string item, path, folder;
        bool operator==(const Report&) const = default;
    };
    std::vector<Report> reports;
    std::function<void(ItemSelectElement&)> onReport;

    // What is on the screen

    static void collect(IGUIElement* element, std::vector<IGUIElement*>& all) {
        // Leaves out the whole subtree of a hidden element. The others are collected with a parent
        // before its children, and find returns the first match in that order.
        if (!element->isVisible()) return;
        all.push_back(element);
        for (IGUIElement* child : element->getChildren()) collect(child, all);
    }
    std::vector<IGUIElement*> getElements() const {
        std::vector<IGUIElement*> all;
        collect(window.gui.getRootGUIElement(), all);
        return all;
    }
    IGUIElement* find(const std::wstring& text) const {
        for (IGUIElement* element : getElements())
            if (element->getText() == text) return element;
        return nullptr;
    }
    void tapOn(const std::wstring& text) {
        IGUIElement* element = find(text);
        // A failed ASSERT leaves only this helper; the test itself goes on.
        ASSERT_TRUE(element) << std::string(text.begin(), text.end());
        tap(element);
        frame();
    }
    IGUIElement* getNameField() const {
        for (IGUIElement* element : getElements())
            if (element->getType() == EGUIET_EDIT_BOX) return element;
        return nullptr;
    }
    void tapNewFolder() {
        // Aims 10 pixels left of the name field's right edge and 20 below its bottom, where the
        // button for a new folder is. It is found by its place, not by a text.
        tap(getNameField()->getAbsolutePosition().LowerRightCorner + core::vector2di(-10, 20));
        frame();
    }
    void type(wchar_t character) { typeKey(window.device, character, getKeyCode(character)); }

    /// Of the rows, from the top.
    std::vector<std::wstring> getNames() const {
        // Knows just the five names below. Rows with other names, such as "2024.csv", are not
        // returned and have to be looked up with find.
        std::vector<std::wstring> names;
        for (const IGUIElement* element : getElements())
            for (const wchar_t* name : {L"Flights", L"Old", L"a.csv", L"b.csv", L"notes.txt"})
                if (std::wstring(element->getText()) == name) names.emplace_back(name);
        return names;
    }
    bool isAnythingShown() const { return !window.gui.getRootGUIElement()->getChildren().empty(); }

    const fs::path workingDirectory = fs::current_path();
    const TemporaryFolder folder;
    // Reports carry paths with links resolved, so expected paths start from this one and not from
    // folder.path().
    const std::string path = fs::canonical(folder.path());
};

using Action = IItemSelectCallback;
using ShownNames = std::vector<std::wstring>;

TEST_F(FileChoosers, OpenAFileOfAnyFolder) {
    open();
    // The filter hides notes.txt but not the folders, which don't match it either.
    EXPECT_EQ(getNames(), (ShownNames{L"Flights", L"Old", L"a.csv", L"b.csv"}));
    tapOn(L"Open");
    tapOn(L"OK");  // "No file selected"
    EXPECT_TRUE(reports.empty());

    tapOn(L"Flights");
    tapOn(L"2024.csv");
    // Forgets the steps on the way, so that only the confirmation is compared.
    reports.clear();
    tapOn(L"Open");
    // The last report names the process's working directory and not Flights: by then the organizer
    // is no longer in the folder that was shown.
    EXPECT_EQ(reports, (std::vector<Report>{{Action::OPEN_CONFIRMED, "2024.csv", path + "/Flights/2024.csv",
                                             workingDirectory}}));
    EXPECT_FALSE(isAnythingShown());
    EXPECT_FALSE(window.gui.getFocus());
}

TEST_F(FileChoosers, ReportEachStep) {
    open();
    tapOn(L"a.csv");
    // A second tap on the selected row clears the selection.
    tapOn(L"a.csv");
    tapOn(L"b.csv");
    tapOn(L"Flights");
    const Report cleared{Action::SELECTION_CLEARED, "", "", path};
    // Four taps, four reports: a.csv is selected, then cleared, b.csv is selected, and entering
    // Flights clears that. The last report already gives the new folder.
    EXPECT_EQ(reports, (std::vector<Report>{{Action::ITEM_SELECTED, "a.csv", path + "/a.csv", path},
                                            cleared,
                                            {Action::ITEM_SELECTED, "b.csv", path + "/b.csv", path},
                                            {Action::SELECTION_CLEARED, "", "", path + "/Flights"}}));
    reports.clear();
    tapOn(L"Cancel");
    EXPECT_EQ(reports, (std::vector<Report>{{Action::CANCELLED, "", "", workingDirectory}}));
    EXPECT_FALSE(isAnythingShown());
}

TEST_F(FileChoosers, SortByTheColumnTapped) {
    // Makes a.csv larger than the 5 bytes of b.csv, so that order by size differs from order by
    // name.
    writeBytes(folder.path("a.csv"), std::string(5000, ' '));
    open();
    tapOn(L"b.csv");
    // The rows start in rising order of names, so the first tap on this column turns the order
    // round. It also clears the selection, which is why Open finds no file.
    tapOn(L"Name");
    EXPECT_EQ(getNames(), (ShownNames{L"Old", L"Flights", L"b.csv", L"a.csv"}));
    EXPECT_EQ(reports.back().action, Action::SELECTION_CLEARED);
    tapOn(L"Open");
    EXPECT_TRUE(find(L"Error: No file selected."));
    tapOn(L"OK");

    // A column not yet in use starts in rising order: 5 bytes before 5000. The next tap reverses
    // the files, while the folders keep the order of their names.
    tapOn(L"Size");
    EXPECT_EQ(getNames(), (ShownNames{L"Flights", L"Old", L"b.csv", L"a.csv"}));
    tapOn(L"Size");
    EXPECT_EQ(getNames(), (ShownNames{L"Flights", L"Old", L"a.csv", L"b.csv"}));
}

TEST_F(FileChoosers, SaveUnderANewName) {
    open(true, "log.csv");
    window.gui.setFocus(getNameField());
    // Goes behind the "log.csv" taken from the start path. No file is called log.csv2, so Save
    // confirms without a question.
    type(L'2');
    reports.clear();
    tapOn(L"Save");
    EXPECT_EQ(reports,
              (std::vector<Report>{{Action::SAVE_CONFIRMED, "", path + "/log.csv2", workingDirectory}}));
    EXPECT_FALSE(isAnythingShown());

    open(true);  // a folder alone
    EXPECT_STREQ(getNameField()->getText(), L"");
    tapOn(L"Save");
    EXPECT_TRUE(find(L"Error: No filename specified."));
    tapOn(L"OK");
    EXPECT_TRUE(isAnythingShown());
}

TEST_F(FileChoosers, AskBeforeTheyOverwrite) {
    open(true, "log.csv");
    tapOn(L"a.csv");
    EXPECT_STREQ(getNameField()->getText(), L"a.csv");
    // Drops the report of the selection, so that an empty list below means that Save has reported
    // nothing yet.
    reports.clear();
    tapOn(L"Save");
    // Leads back to the chooser with the name kept, so Save can be tapped again.
    tapOn(L"No");
    EXPECT_TRUE(reports.empty());
    EXPECT_STREQ(getNameField()->getText(), L"a.csv");

    tapOn(L"Save");
    tapOn(L"Yes");
    EXPECT_EQ(reports,
              (std::vector<Report>{{Action::SAVE_CONFIRMED, "", path + "/a.csv", workingDirectory}}));
    EXPECT_FALSE(isAnythingShown());
}

TEST_F(FileChoosers, CompleteANameBeforeTheyAsk) {
    open(true, "notes", ".txt");
    // With an ending given, the rows follow it: notes.txt is shown and the csv files are not,
    // although the filter passed by open would choose the opposite.
    EXPECT_EQ(getNames(), (ShownNames{L"Flights", L"Old", L"notes.txt"}));
    // "notes" becomes "notes.txt" before the chooser looks for an existing file. Looking for
    // "notes" would find none, and notes.txt would be overwritten without a question.
    tapOn(L"Save");
    EXPECT_TRUE(reports.empty());
    tapOn(L"Yes");
    EXPECT_EQ(reports.back().path, path + "/notes.txt");

    // The ending is added to "new" but not doubled on "new.txt".
    for (const char* name : {"new", "new.txt"}) {
        open(true, name, ".txt");
        tapOn(L"Save");
        EXPECT_EQ(reports.back().path, path + "/new.txt");
    }
    // An empty name is refused and not completed to a bare ".txt".
    open(true, "", ".txt");
    tapOn(L"Save");
    EXPECT_TRUE(find(L"Error: No filename specified."));
}

TEST_F(FileChoosers, SaveUnderNamesThatCannotBeShown) {
    writeBytes(folder.path("M\xFCnchen.csv"), "");
    open(true);
    // The row shows a question mark for the byte that isn't valid UTF-8. As long as the row stays
    // selected, Save uses the file's real name and not the text in the field.
    tapOn(L"M?nchen.csv");
    tapOn(L"Save");
    tapOn(L"Yes");
    EXPECT_EQ(reports.back().path, path + "/M\xFCnchen.csv");

    open(true);
    tapOn(L"M?nchen.csv");
    tap(getNameField());
    // Editing drops the selection, and with it the link to the real name. From here on the field
    // is taken literally, question mark included.
    type(L'2');  // no longer the file's name
    EXPECT_EQ(reports.back().action, Action::SELECTION_CLEARED);
    tapOn(L"Save");
    EXPECT_EQ(reports.back().path, path + "/M?nchen.csv2");
}

TEST_F(FileChoosers, MakeFolders) {
    open(true, "log.csv");
    tapNewFolder();
    ASSERT_TRUE(find(L"Please enter the name of the new directory:"));
    tapOn(L"OK");  // without a name
    EXPECT_TRUE(reports.empty());

    // The typing below goes straight into the prompt, which has to have the focus without a tap.
    // "Old" exists already, so it cannot be made.
    tapNewFolder();
    for (const wchar_t letter : {L'O', L'l', L'd'}) type(letter);
    tapOn(L"OK");
    EXPECT_TRUE(find(L"Error while creating new directory."));
    tapOn(L"OK");

    tapNewFolder();
    type(L'N');
    tapOn(L"OK");
    EXPECT_TRUE(fs::is_directory(folder.path("N")));
    // The chooser has moved into the new folder and kept the name in the field.
    tapOn(L"Save");
    EXPECT_EQ(reports.back().path, path + "/N/log.csv");
}

TEST_F(FileChoosers, StayWhenAFolderHasVanished) {
    open();
    fs::remove_all(folder.path("Flights"));
    // The row is still there because the list was read before the folder went. The failed change
    // must leave both the rows and the current folder as they were.
    tapOn(L"Flights");
    EXPECT_TRUE(find(L"Error: Unable to change directory.\nPlease check your permissions."));
    tapOn(L"OK");
    EXPECT_EQ(getNames(), (ShownNames{L"Flights", L"Old", L"a.csv", L"b.csv"}));
    tapOn(L"a.csv");
    tapOn(L"Open");
    EXPECT_EQ(reports.back().path, path + "/a.csv");
}

TEST_F(FileChoosers, ShowTheWayToTheFolder) {
    // Stands in for a real folder: pwd gives a place that the test sets, and cd only records the
    // path and claims success.
    struct Elsewhere : FileSystemItemOrganizer {
        explicit Elsewhere(ShownNames& entered) : entered(entered) {}
        const std::string& pwd() const override { return place; }
        bool cd(const std::string& path) override {
            entered.emplace_back(path.begin(), path.end());
            return true;
        }
        ShownNames& entered;
        std::string place = "/home/user";
    };
    struct Deaf : IItemSelectCallback {
        void OnItemSelect(Action, const IItemOrganizer::Item*, const std::string&, ItemSelectElement*,
                          IItemOrganizer*) override {}
    };
    ShownNames entered;
    auto organizer = std::make_unique<Elsewhere>(entered);
    // Taken before the organizer is moved into the chooser. The move passes on the pointer and not
    // the object, so the reference stays valid while the chooser lives.
    std::string& place = organizer->place;
    new ItemSelectElement(window.device, drawer, skin->getItemSelectIconSource(), std::move(organizer),
                          std::make_unique<Deaf>(), {});
    frame();
    // As pwd stays the same whatever is tapped, the way keeps all its parts and each can be tapped
    // in turn.
    for (const wchar_t* name : {L"user", L"home", L"/"}) tapOn(name);
    // The root is "/" and a separator follows it, hence the doubled slash in front of home.
    EXPECT_EQ(entered, (ShownNames{L"//home/user", L"//home", L"/"}));

    // Takes effect on the next cd, after which the way is built anew from pwd.
    place = "/";
    tapOn(L"user");
    EXPECT_TRUE(find(L"/"));
    EXPECT_FALSE(find(L"home"));
}

TEST_F(FileChoosers, LeadToPlaces) {
    // Must come before open, so that the chooser's places are made with this folder as Home.
    setenv("HOME", folder.path("Flights").c_str(), 1);
    open();
    // The second round shows that places still work after one has been left for another.
    for (int times = 0; times < 2; ++times) {
        tapOn(L"Home");
        EXPECT_TRUE(find(L"2024.csv"));
        tapOn(L"/");
        EXPECT_FALSE(find(L"2024.csv"));
    }
}

TEST_F(FileChoosers, FillOnlyRowsInSight) {
    for (int i = 0; i < 2000; ++i) writeBytes(folder.path(std::to_string(i) + ".csv"), "");
    open();
    // Allows about one element per file and 300 for the rest. Filling every row with a text for
    // name, size and date would take several thousand.
    EXPECT_LT(getElements().size(), 2300u);
}

TEST_F(FileChoosers, MayBeRemovedAtAnyTime) {
    // Removes the chooser from inside its own callback, so code that runs after a report must not
    // touch it any more.
    onReport = [](ItemSelectElement& chooser) { chooser.remove(); };
    for (const wchar_t* text : {L"a.csv", L"Flights", L"Name", L"Cancel"}) {
        open();
        tapOn(text);
        EXPECT_FALSE(isAnythingShown());
    }
    // Otherwise a report during the taps below would remove the chooser first, and the later
    // remove would use a dead pointer.
    onReport = nullptr;
    // Three states to be removed in: while asking whether to overwrite a.csv, while prompting for
    // a folder's name, and after changing to another folder.
    for (const auto& tapSomething : std::vector<std::function<void()>>{
             [this] { tapOn(L"Save"); }, [this] { tapNewFolder(); }, [this] { tapOn(L"Flights"); }}) {
        ItemSelectElement* chooser = open(true, "a.csv");
        tapSomething();
        chooser->remove();  // with the question that it asks
        EXPECT_FALSE(isAnythingShown());
        // Keys, taps and drawing must find nothing left of the chooser or its question.
        type(L'x');
        tap({400, 240});
        frame();
    }
}
