#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/editor/popups/overlay_pane.h"

#include <string_view>
#include <vector>

namespace veltramond::editor {

class SearchOverlayPane;
class TextAreaOverlayPaneLayer;

/// The open panes of a view: whatever is put into the list is shown, and closed when it leaves. Part of its view.
class OverlayPaneCollection final : public base::ObservableCollection<Ref<IOverlayPane>> {
    CLASS(OverlayPaneCollection, base::ObservableCollection<Ref<IOverlayPane>>)
public:
    /// Closes the panes with a key in all views of the process, and without one all panes.
    static void RequestClose(std::u16string_view key);

    explicit OverlayPaneCollection(EditorView& view) : view(view) {}

    using ObservableCollection::Contains;
    using ObservableCollection::Remove;
    /// Null when there is none.
    Ref<IOverlayPane> Find(std::u16string_view key) const;
    bool Contains(std::u16string_view key) const { return Find(key) != nullptr; }
    bool Remove(std::u16string_view key);
    Ref<SearchOverlayPane> AddSearch(bool isReplaceVisible);
    /// The room that the panes take from the corner on, in the text area's units.
    Size Extent() const;

protected:
    void InsertItem(int index, Ref<IOverlayPane> pane) override;
    void RemoveItem(int index) override;
    void SetItem(int index, Ref<IOverlayPane> pane) override;
    void ClearItems() override;

private:
    TextAreaOverlayPaneLayer& Layer();

    EditorView& view;
    std::vector<Subscription> closed;  // one for each pane
    Subscription closeRequested;       // while there is a pane
};

}  // namespace veltramond::editor
