/*
 * Finds out what lies at a point of an editor control. The constructor does the work: it converts
 * the point into the coordinates of the first view under it and tests that view's margins, then
 * its text area. If this gives nothing, or a margin where trays may exist, it searches the
 * control's visual tree for scroll bars and their like. The accessors build on the stored view,
 * snapshot and position.
 */
#include "veltramond/editor/view/hit_test_result.h"

#include "veltramond/base/number_text.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/splitters.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/text/lexing/lexers/token.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::editor {

using platform::UIElement;

// Converts a place from the parent's coordinates to the element's. For an element that is merely
// shifted by (30, 10), the place (35, 12) becomes (5, 2).
static Point PlaceIn(const UIElement& element, const UIElement& parent, Point place) {
    return ui::VisualTreeHelperExtended::TransformTo(parent, element).Transform(place);
}

static bool IsOver(const UIElement& element, Point place) {
    return Rect({}, element.RenderSize()).Contains(place);
}

HitTestResult::HitTestResult(editor::Corvanta& corvanta, Point location) : corvanta(corvanta), location(location) {
    for (const auto& candidate : corvanta.Views()) {
        Point viewLocation = PlaceIn(*candidate, corvanta, location);
        if (!IsOver(*candidate, viewLocation)) continue;
        view = candidate;
        // Margins go first because the text area test overwrites the type and the visual element
        // wherever the viewport contains the place.
        TestMargins(viewLocation);
        TestTextArea(viewLocation);
        break;
    }
    // Outside the views the position stays Empty, but the active view still provides a snapshot.
    // With neither, the snapshot stays null.
    auto textView = view ? view : corvanta.ActiveView();
    if (textView) snapshot = textView->CurrentSnapshot();

    bool canBeInTray = corvanta.ScrollBarTrayLeftTemplate() || corvanta.ScrollBarTrayTopTemplate() ||
                       corvanta.ScrollBarTrayRightTemplate() || corvanta.ScrollBarTrayBottomTemplate();
    // A margin is only a preliminary answer when a tray template is set. It stands if the search
    // finds no part.
    if (type == HitTestResultType::Other || (type == HitTestResultType::ViewMargin && canBeInTray)) {
        TestScrollBars(corvanta, location);
    }
}

void HitTestResult::TestMargins(Point viewLocation) {
    for (const auto& margin : view->Margins()) {
        bool isVisible = margin->Visibility() == platform::Visibility::Visible;
        if (!isVisible || !IsOver(*margin, PlaceIn(*margin, *view, viewLocation))) continue;
        type = HitTestResultType::ViewMargin;
        viewMargin = margin;
        visualElement = margin;
        return;
    }
}

void HitTestResult::TestTextArea(Point viewLocation) {
    textAreaLocation = view->TransformToTextArea(viewLocation);
    // This exact lookup decides whether text is hit. The looser one below only supplies a
    // position, and both precede the viewport check so that places in margins get one too.
    position = view->LocationToPosition(textAreaLocation, LocationToPositionAlgorithm::Absolute);
    bool isOverText = !position.IsEmpty();
    if (!isOverText) position = view->LocationToPosition(textAreaLocation, LocationToPositionAlgorithm::Block);
    if (!view->TextAreaViewportBounds().Contains(viewLocation)) return;

    visualElement = view;
    type = HitTestResultType::ViewTextArea;
    auto line = view->GetViewLine(textAreaLocation.y, LocationToPositionAlgorithm::Absolute);
    if (!line) return;
    Rect text = line->TextBounds();
    // The bottom is exclusive: with text from 20 to 36, y = 20 is on the text and y = 36 is in the
    // space around it.
    if (textAreaLocation.y < text.Top() || textAreaLocation.y >= text.Bottom()) {
        type = HitTestResultType::ViewTextAreaOverIntraLineSpacer;
    } else if (!isOverText) {
        type = HitTestResultType::ViewTextAreaOverLine;
    } else {
        int index = line->LocationToCharacterIndex(textAreaLocation.x, LocationToPositionAlgorithm::Absolute);
        intraTextSpacerTag = line->GetIntraTextSpacerTag(index);
        type = intraTextSpacerTag.tag ? HitTestResultType::ViewTextAreaOverIntraTextSpacer
                                      : HitTestResultType::ViewTextAreaOverCharacter;
    }
}

static HitTestResultType GetPartType(const UIElement& element) {
    if (base::As<const platform::ScrollBar>(&element)) return HitTestResultType::ViewScrollBar;
    if (base::As<const EditorViewSplitter>(&element)) return HitTestResultType::Splitter;
    if (base::As<const ScrollBarBlock>(&element)) return HitTestResultType::ViewScrollBarBlock;
    if (base::As<const ScrollBarSplitter>(&element)) return HitTestResultType::ViewScrollBarSplitter;
    if (base::As<const ScrollBarTray>(&element)) return HitTestResultType::ViewScrollBarTray;
    return HitTestResultType::Other;
}

// Goes depth first, converting the place anew for each level. A recognised element ends the search
// before its own children are looked at. A child that is hidden, closed to hit tests or not under
// the place is skipped with all its contents.
bool HitTestResult::TestScrollBars(const UIElement& element, Point place) {
    for (const auto& child : element.VisualChildren()) {
        Point childPlace = PlaceIn(*child, element, place);
        bool canBeHit = child->IsHitTestVisible() && child->Visibility() == platform::Visibility::Visible;
        if (!canBeHit || !IsOver(*child, childPlace)) continue;
        HitTestResultType partType = GetPartType(*child);
        if (partType != HitTestResultType::Other) {
            type = partType;
            visualElement = child;
            return true;
        }
        if (TestScrollBars(*child, childPlace)) return true;
    }
    return false;
}

int32_t HitTestResult::Offset() const {
    return snapshot ? snapshot->PositionToOffset(position) : -1;
}

std::optional<text::TextSnapshotReader> HitTestResult::GetReader() const {
    return Offset() < 0 ? std::nullopt : std::optional(snapshot->GetReader(Offset()));
}

Ref<ITextViewLine> HitTestResult::ViewLine() const {
    return view && !position.IsEmpty() ? view->GetViewLine(position) : nullptr;
}

static std::u16string DescribeCharacter(char16_t character) {
    switch (character) {
        case u'\0':
            return u"(EOF)";
        case u'\t':
            return u"(TAB)";
        case u'\n':
            return u"(EOL)";
        default:
            return std::u16string(1, character);
    }
}

std::u16string HitTestResult::ToString() const {
    using base::ToText;
    std::u16string text = u"HitTestResult[Type=" + base::TypeOf<HitTestResultType>().FormatMember(static_cast<int>(type));
    if (type == HitTestResultType::ViewTextAreaOverCharacter) {
        // This type is set only after the exact lookup gave a position, so the reader is taken
        // without a check.
        auto reader = *GetReader();
        text += u", Position=(" + ToText(position.line) + u"," + ToText(position.character) + u"), Offset=" +
                ToText(reader.Offset()) + u", Char='" + DescribeCharacter(reader.Character()) + u"'";
        if (auto token = reader.Token()) {
            text += u", Token=" + (token->Key().empty() ? ToText(token->Id()) : std::u16string(token->Key()));
        }
    } else if (viewMargin && type == HitTestResultType::ViewMargin) {
        // The stored margin remains when text or a scroll bar part takes over the type, so the
        // condition asks for both.
        text += u": " + viewMargin->Key();
    }
    return text + u"]";
}

}  // namespace veltramond::editor
