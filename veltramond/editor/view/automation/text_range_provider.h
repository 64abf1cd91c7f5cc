#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <string>
#include <vector>

namespace veltramond::editor {

class EditorView;

/// A piece of a view's text, as assistive programs ask for it. It stands in the snapshot that it was made in, and follows
/// the text from there. Once the view is gone, it answers with an InvalidOperationException what only a view knows.
class TextRangeProvider final : public Object, public platform::ITextRangeProvider {
    CLASS(TextRangeProvider, Object)
public:
    TextRangeProvider(EditorView& view, const text::TextRange& range);

    Ref<ITextRangeProvider> Clone() const override;
    bool Compare(const Ref<ITextRangeProvider>& range) const override;
    int CompareEndpoints(platform::TextPatternRangeEndpoint endpoint, const Ref<ITextRangeProvider>& targetRange,
                         platform::TextPatternRangeEndpoint targetEndpoint) const override;

    std::u16string GetText(int maxLength) const override;
    /// In the coordinates of the view, as far as the text is in view.
    std::vector<Rect> GetBoundingRectangles() const override;
    Ref<ITextRangeProvider> FindText(std::u16string_view text, bool isBackward, bool ignoreCase) const override;
    void Select() override;
    void ScrollIntoView(bool alignToTop) override;

    // The text is one piece without attributes, and the range stays where it is.
    std::vector<Ref<platform::AutomationPeer>> GetChildren() const override { return {}; }
    Ref<platform::AutomationPeer> GetEnclosingElement() const override { return nullptr; }
    Value GetAttributeValue(int) const override { return {}; }
    Ref<ITextRangeProvider> FindAttribute(int attributeId, const Value& value, bool isBackward) const override;
    void ExpandToEnclosingUnit(platform::TextUnit) override {}
    int Move(platform::TextUnit, int) override { return 0; }
    int MoveEndpointByUnit(platform::TextPatternRangeEndpoint, platform::TextUnit, int) override { return 0; }
    void MoveEndpointByRange(platform::TextPatternRangeEndpoint, const Ref<ITextRangeProvider>&,
                             platform::TextPatternRangeEndpoint) override {}
    void AddToSelection() override;
    void RemoveFromSelection() override;

private:
    Ref<EditorView> View() const;
    text::TextRange CurrentRange() const;

    WeakRef<EditorView> view;
    text::TextSnapshotRange snapshotRange;
};

}  // namespace veltramond::editor
