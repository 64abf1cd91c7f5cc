/*
 * Sets up an editor in a headless window and translates between marked text and real selections.
 * SetText strips the marks, loads the plain text and then selects the ranges it found; Text goes
 * the other way and writes the current selections back as marks. Tests can thus state text and
 * selection in one string, and reach the host, the view and the document directly for the rest.
 */
#pragma once

#include "veltramond/editor/register_types.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/editor/view/selection/text_position_finder.h"
#include "veltramond/platform/windows/headless_host.h"

#include <string>
#include <vector>

namespace veltramond::editor {

/// A real editor in a window, with the focus. Texts show each caret as | and a selected range as [text|], or [|text] when it
/// runs backwards.
struct TypingFixture {
    explicit TypingFixture(std::u16string_view markedText, Size windowSize = {800, 600}) : host(windowSize) {
        // The expected columns in the tests are worked out for this size.
        corvanta->Document()->SetTabSize(4);
        host.SetContent(corvanta);
        corvanta->Focus(platform::FocusState::Keyboard);
        SetText(markedText);
        host.RunUntilIdle();
    }

    EditorView& View() { return *corvanta->ActiveView(); }
    EditorViewSelection& Selection() { return View().Selection(); }
    EditorDocument& Document() { return *corvanta->Document(); }

    /// The last range is the primary one.
    void SetText(std::u16string_view markedText) {
        std::u16string text;
        std::vector<text::TextRange> ranges;
        int32_t opened = -1, caret = -1;
        for (char16_t character : markedText) {
            // Marks are not copied, so the length so far is the offset in the plain text.
            auto offset = static_cast<int32_t>(text.size());
            if (character == u'[') {
                opened = offset;
            } else if (character == u'|') {
                caret = offset;
                if (opened < 0) ranges.emplace_back(caret);
            } else if (character == u']') {
                // A caret right at the bracket means a backward range. a[|bc] has both at 1 and
                // closes at 3, giving 3 to 1, while a[bc|] gives 1 to 3. Every bracket pair needs
                // its own caret mark.
                ranges.emplace_back(caret == opened ? offset : opened, caret);
                opened = -1;
            } else {
                text += character;
            }
        }
        // The text must be in place first, because the offsets are turned into positions of its
        // snapshot. Without marks nothing is selected here.
        Document().SetText(text);
        std::vector<text::TextPositionRange> positions;
        for (const auto& range : ranges) positions.push_back(Document().CurrentSnapshot()->TextRangeToPositionRange(range));
        if (!positions.empty()) Selection().SelectRanges(std::move(positions));
    }

    std::u16string Text() {
        std::u16string text = Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline);
        // Going from the last range to the first keeps the earlier offsets valid while marks are
        // inserted; this needs ranges in text order. For the same reason the far end of a range is
        // marked before the near one.
        for (int32_t i = Selection().Ranges().Count(); i-- > 0;) {
            auto range = View().CurrentSnapshot()->PositionRangeToTextRange(Selection().Ranges()[i]);
            auto insert = [&](int32_t offset, const char16_t* mark) { text.insert(static_cast<size_t>(offset), mark); };
            if (range.IsZeroLength()) {
                insert(range.endOffset, u"|");
            } else {
                insert(range.LastOffset(), range.IsNormalized() ? u"|]" : u"]");
                insert(range.FirstOffset(), range.IsNormalized() ? u"[" : u"[|");
            }
        }
        return text;
    }

    void SelectBlock(text::TextPosition anchor, text::TextPosition caret) {
        Selection().SelectRange({anchor, caret}, SelectionModes::Block);
    }

    /// The middle of the left edge of a character, in the window.
    Point PlaceOf(int32_t line, int32_t character) {
        Rect cell = View().GetCharacterBounds({line, character}).rect;
        return View().TransformToVisual(nullptr).Transform(View().TransformFromTextArea({cell.x, cell.Center().y}));
    }

    platform::HeadlessHost host;
    // Members are built in this order: the scope needs the host's view, and the editor is made
    // inside the scope, after its types are registered.
    platform::ViewContext::Scope scope{host.View()};
    Ref<Corvanta> corvanta = (RegisterTypes(), Make<Corvanta>());
};

}  // namespace veltramond::editor
