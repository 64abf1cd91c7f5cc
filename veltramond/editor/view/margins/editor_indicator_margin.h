/*
 * Declares a margin that keeps no glyphs of its own: it holds the source of the tags and asks it
 * again at each drawing.
 */
#pragma once

#include "veltramond/editor/marks/indicator_tags.h"
#include "veltramond/editor/view/margins/editor_view_margin.h"
#include "veltramond/editor/view/text_view_tagging.h"

namespace veltramond::editor {

/// Shows bookmarks, breakpoints and other indicators beside their lines.
class EditorIndicatorMargin final : public EditorViewMargin {
    CLASS(EditorIndicatorMargin, EditorViewMargin)
public:
    explicit EditorIndicatorMargin(EditorView& view);

    void Draw(TextViewDrawContext& context) override;
    void UpdateVisibility() override;

protected:
    void OnConstructed() override;

private:
    bool IsHidden(const text::TagSnapshotRange<IIndicatorTag>& tagRange) const;

    // Set in OnConstructed and used by Draw without a check, so construction has to be complete
    // before the first drawing.
    Ref<TextViewTagAggregator<IIndicatorTag>> tags;
    Subscription tagsChanged;
};

}  // namespace veltramond::editor
