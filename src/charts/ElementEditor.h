#pragma once

#include <string>
#include <vector>

#include "foundation/text/IniFile.h"
#include "gui/settings/IniEntry.h"

class Context;
class IChart;

/// What the editors of all element kinds share: one or more forms over one ini document, which becomes one of
/// the user's own elements at the end.
///
///     ElementEditor editor(context, chart, isNew, id);
///     if (editor.runStage(form) && editor.runStage(vertexForm, "0")) editor.store();
class ElementEditor {
public:
    /// The document is empty for a new element, else it has the keys of the user's element of that id.
    ElementEditor(Context& context, IChart& chart, bool isNew, int id);

    IniFile& getFile() { return file_; }

    /// Shows a form over one section until the user is done with it. True after Ok, which a place that isn't
    /// on earth refuses. False at once when the id names no element.
    [[nodiscard]] bool runStage(const std::vector<IniEntry>& entries, const std::string& section = {});

    /// Saves the document as the element and tells the panels. It needs the key "Type".
    void store();

private:
    bool readElement();

    Context& context_;
    IChart& chart_;
    const bool isNew_;
    const int id_;
    IniFile file_;
    const bool editable_;
};
