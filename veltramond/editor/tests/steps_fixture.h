/*
 * Sets up an editor with the small test language and puts its state into short texts that tests
 * can compare. A test passes text with '|' at the caret, types through the host, lets time pass
 * with Rest, and then reads Offered or Line.
 */
#pragma once

#include "veltramond/editor/tests/steps_language.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/text/model/undo_history.h"

#include <chrono>

namespace veltramond::editor {

inline constexpr std::u16string_view StepsText =
    u"group Kitchen {\n"
    u"    # Bakes until it is brown.\n"
    u"    task Bake(dough, minutes) {\n"
    u"        |\n"
    u"    }\n"
    u"    task BringBowl(size) {\n"
    u"    }\n"
    u"}\n";

/// An editor with a document of the small language.
struct StepsFixture : TypingFixture {
    explicit StepsFixture(std::u16string_view markedText = StepsText, Size windowSize = {800, 600})
        : TypingFixture(u"|", windowSize) {
        // The language comes before the text, so the text is read as this language from the start.
        Document().SetLanguage(steps::MakeLanguage());
        SetText(markedText);
        host.RunUntilIdle();
    }

    VessimarSessionCollection& Sessions() { return corvanta->Vessimar().Sessions(); }
    // Null when no completion list is open.
    Ref<CompletionSession> Completion() {
        return base::As<CompletionSession>(Sessions().Find(VessimarSessionTypes::Completion));
    }
    /// The texts in the list, with the selected one in brackets, or in parentheses when it is only suggested.
    std::u16string Offered() {
        // With "apple" fully selected, the result is "[apple] ape". Without a session it is
        // "closed".
        auto session = Completion();
        if (!session) return u"closed";
        std::u16string texts;
        for (const auto& item : session->FilteredItems()->Items()) {
            if (!texts.empty()) texts += u' ';
            bool isSelected = session->Selection() && session->Selection()->item == item;
            bool isFull = isSelected && session->Selection()->state == CompletionSelectionState::Full;
            texts += !isSelected ? item->Text() : isFull ? u"[" + item->Text() + u"]" : u"(" + item->Text() + u")";
        }
        return texts;
    }
    /// The caret's line, with the caret.
    std::u16string Line() {
        std::u16string text = Text();
        size_t caret = text.find(u'|');
        // On the first line nothing is found, and npos + 1 wraps around to 0, the start of the
        // text. On the last line, substr cuts the overlong length.
        size_t start = text.rfind(u'\n', caret) + 1;
        return std::u16string(base::Trim(std::u16string_view(text).substr(start, text.find(u'\n', caret) - start)));
    }
    void Rest(std::chrono::milliseconds time = std::chrono::milliseconds(500)) { host.Advance(time); }
};

}  // namespace veltramond::editor
