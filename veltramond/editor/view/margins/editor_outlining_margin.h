#pragma once

#include "veltramond/editor/outlining/outlining_node.h"
#include "veltramond/editor/view/margins/editor_view_margin.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/ui/input/input_adapter.h"

#include <memory>
#include <optional>
#include <vector>

namespace veltramond::editor {

class Adornment;
class ITextViewLine;
class OutliningManager;
class TextView;

/// Shows which regions can be folded: a button where one starts, and a line along it. Where the pointer is, the region is
/// marked, here and behind the text; a double tap beside the buttons folds it.
class EditorOutliningMargin final : public EditorViewMargin {
    CLASS(EditorOutliningMargin, EditorViewMargin)
public:
    explicit EditorOutliningMargin(EditorView& view);
    ~EditorOutliningMargin() override;

    void Draw(TextViewDrawContext& context) override;
    void UpdateVisibility() override;

    /// The region under the pointer.
    const std::optional<text::TextSnapshotRange>& HighlightSnapshotRange() const { return highlightSnapshotRange; }
    /// The square in the middle of a line's part of the margin. Its sides are odd, so that the signs have a middle.
    static Rect GetButtonBounds(const Rect& rect);

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void FollowDocument();
    const Ref<OutliningManager>& Outlining() const;
    void OnPressed(const ui::InputPointerButtonEventArgs& arguments);
    void OnMoved(const ui::InputPointerEventArgs& arguments);
    void SetHighlightSnapshotRange(std::optional<text::TextSnapshotRange> value);
    std::optional<OutliningNode> GetHighlightNode(const ITextViewLine& viewLine) const;
    /// Answers whether anything was folded or unfolded.
    bool ToggleNodes(const ITextViewLine& viewLine);
    void DrawHighlight(TextViewDrawContext& context) const;
    void DrawLine(TextViewDrawContext& context, const ITextViewLine& viewLine) const;

    WeakRef<TextView> owner;
    std::unique_ptr<ui::InputAdapter> input;
    std::vector<Subscription> events;
    Subscription regionsChanged;
    platform::TapCounter presses;
    std::optional<text::TextSnapshotRange> highlightSnapshotRange;
    Ref<Adornment> highlight;
};

}  // namespace veltramond::editor
