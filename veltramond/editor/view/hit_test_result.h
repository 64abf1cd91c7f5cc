#pragma once

#include "veltramond/editor/view/editor_view.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <optional>
#include <string>

namespace veltramond::editor {

enum class HitTestResultType {
    Other = 0,
    Splitter = 1,
    ViewTextAreaOverCharacter = 2,
    ViewTextAreaOverIntraTextSpacer = 3,
    ViewTextAreaOverIntraLineSpacer = 4,
    ViewTextAreaOverLine = 5,
    ViewTextArea = 6,
    ViewMargin = 7,
    ViewScrollBar = 8,
    ViewScrollBarBlock = 9,
    ViewScrollBarSplitter = 10,
    ViewScrollBarTray = 11,
};

/// What lies at a place of a control. It does not follow later changes.
class HitTestResult {
public:
    /// The location is in the control's coordinates.
    HitTestResult(editor::Corvanta& corvanta, Point location);

    editor::Corvanta& Corvanta() const { return corvanta; }
    HitTestResultType Type() const { return type; }
    Point Location() const { return location; }
    /// Null where there is none.
    const Ref<EditorView>& View() const { return view; }
    const Ref<EditorViewMargin>& ViewMargin() const { return viewMargin; }
    const Ref<platform::UIElement>& VisualElement() const { return visualElement; }
    Point TextAreaLocation() const { return textAreaLocation; }

    /// The text of the view, or that of the active view when there is none at the place.
    const Ref<text::TextSnapshot>& Snapshot() const { return snapshot; }
    /// In margins and beside lines, the nearest one in the same row; Empty where there is none.
    const text::TextPosition& Position() const { return position; }
    /// -1 where there is none.
    int32_t Offset() const;
    /// At the offset, if there is one.
    std::optional<text::TextSnapshotReader> GetReader() const;
    Ref<ITextViewLine> ViewLine() const;
    /// Without a tag where there is no gap.
    const ITextViewLine::IntraTextSpacer& IntraTextSpacerTag() const { return intraTextSpacerTag; }

    /// For logs.
    std::u16string ToString() const;

private:
    void TestMargins(Point viewLocation);
    void TestTextArea(Point viewLocation);
    /// Looks through the element's children, and answers whether one is a part around the text.
    bool TestScrollBars(const platform::UIElement& element, Point place);

    editor::Corvanta& corvanta;
    Point location;
    HitTestResultType type = HitTestResultType::Other;
    Ref<EditorView> view;
    Ref<EditorViewMargin> viewMargin;
    Ref<platform::UIElement> visualElement;
    Point textAreaLocation;
    Ref<text::TextSnapshot> snapshot;
    text::TextPosition position = text::TextPosition::Empty;
    ITextViewLine::IntraTextSpacer intraTextSpacerTag;
};

}  // namespace veltramond::editor

ENUMERATION(veltramond::editor::HitTestResultType, u"HitTestResultType", {u"Other", 0}, {u"Splitter", 1},
            {u"ViewTextAreaOverCharacter", 2}, {u"ViewTextAreaOverIntraTextSpacer", 3},
            {u"ViewTextAreaOverIntraLineSpacer", 4}, {u"ViewTextAreaOverLine", 5}, {u"ViewTextArea", 6}, {u"ViewMargin", 7},
            {u"ViewScrollBar", 8}, {u"ViewScrollBarBlock", 9}, {u"ViewScrollBarSplitter", 10}, {u"ViewScrollBarTray", 11})
