#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/native/data_package.h"
#include "veltramond/text/model/text_position.h"
#include "veltramond/text/model/text_version_range.h"

#include <optional>
#include <vector>

namespace veltramond::platform {
class DragEventArgs;
class DragStartingEventArgs;
class DropCompletedEventArgs;
}  // namespace veltramond::platform

namespace veltramond::editor {

class Corvanta;
class DataStore;
class EditorView;

/// Lets the user drag selected text out of a control's views, and drop text from anywhere into them. Part of its control.
class DragDropManager {
public:
    explicit DragDropManager(Corvanta& corvanta) : corvanta(corvanta) {}
    DragDropManager(const DragDropManager&) = delete;

    void Attach();
    /// A single range, or a block. Whoever takes the text decides whether it leaves this place.
    void StartDrag(EditorView& view);

private:
    /// What is on its way, and where it will be when it has arrived.
    struct Dragged {
        WeakRef<EditorView> view;
        Ref<DataStore> dataStore;
        std::vector<text::TextVersionRange> ranges;
    };
    /// Where dragged text comes from.
    enum class Source { OtherDocument, ThisDocument, DropPosition };

    // For the control that the text comes from
    void OnDragStarting(platform::DragStartingEventArgs& arguments);
    void OnDropCompleted(const platform::DropCompletedEventArgs& arguments);

    // For the control that it comes to
    void OnDragEnter(platform::DragEventArgs& arguments);
    void OnDragOver(platform::DragEventArgs& arguments);
    void OnDragLeave();
    void OnDrop(platform::DragEventArgs& arguments);
    Ref<EditorView> FindView(const platform::DragEventArgs& arguments) const;
    void ScrollNearEdge(EditorView& view, const platform::DragEventArgs& arguments) const;
    platform::DataPackageOperation FindOperation(const platform::DragEventArgs& arguments) const;
    static Source FindSource(const EditorView& view, const DataStore& dataStore, const text::TextPosition& position);

    /// Answer whether the text has come there.
    bool Insert(EditorView& view, const DataStore& dataStore, std::u16string_view text, const text::TextPosition& position);
    bool MoveOrCopy(EditorView& view, const text::TextPositionRange& source, const text::TextPosition& position,
                    bool isMove);
    bool MoveOrCopyBlock(EditorView& view, const text::TextPositionRange& source, const text::TextPosition& position,
                         bool isMove);

    Corvanta& corvanta;
    std::vector<Subscription> subscriptions;
    std::optional<Dragged> dragged;
    bool isDropAllowed = false;
};

}  // namespace veltramond::editor
