/*
 * Runs random sequences of commands, typing and added carets, and checks what must hold after any
 * of them. The first test looks for broken characters after each step, then undoes everything and
 * repeats it. In the second, BusyHost changes the same editor from within its events, and the log
 * must stay empty. Both draw all their choices from one generator per seed, so the seed in the
 * trace is enough to run a failure again.
 */
#include "veltramond/base/log.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/editor/marks/indicator_manager.h"
#include "veltramond/editor/tests/actions_fixture.h"
#include "veltramond/editor/tests/outlining_fixture.h"
#include "veltramond/editor/view/editor_view_scroller.h"

#include <random>

namespace veltramond::editor {
namespace {

/// Does one thing that a user could do.
void DoAnything(TypingFixture& editor, const std::vector<Ref<EditActionBase>>& commands, std::mt19937& random) {
    // Both ends of the distribution are inclusive, hence the minus one; a count of zero would wrap
    // around to a huge range.
    auto choose = [&](size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(random); };
    // One time in eight it types, one time in eight it adds a caret, and otherwise it tries a
    // command.
    switch (choose(8)) {
        case 0: {
            // Several of these are one character to the user but more than one UTF-16 unit: a
            // surrogate pair, a letter with a combining accent and a consonant with a vowel sign.
            constexpr std::u16string_view Texts[] = {u"x", u"  ",      u"\U0001F600",  u"Word ",
                                                     u"(", u"e\u0301", u"\u0915\u093F"};
            return editor.host.Type(std::u16string(Texts[choose(std::size(Texts))]));
        }
        case 1: {
            // One more than the length, so that the end of the text can be chosen and an empty
            // text still leaves one choice.
            auto length = static_cast<size_t>(editor.View().CurrentSnapshot()->Length()) + 1;
            auto position = editor.View().OffsetToPosition(static_cast<int32_t>(choose(length)));
            editor.Selection().AddRange(text::TextPositionRange(position), false);
            return;
        }
        default: {
            const auto& command = commands[choose(commands.size())];
            if (command->CanExecute(editor.View())) command->Execute(editor.View());
        }
    }
}

void ExpectWholeCharacters(std::u16string_view text) {
    for (size_t i = 0; i < text.size(); ++i) {
        if (!base::IsHighSurrogate(text[i]) && !base::IsLowSurrogate(text[i])) continue;
        // A high surrogate must have its low one right behind it, which is then skipped. A low one
        // met here stands alone and fails.
        ASSERT_TRUE(base::IsHighSurrogate(text[i]) && i + 1 < text.size() && base::IsLowSurrogate(text[i + 1]));
        ++i;
    }
}

TEST(AnyActions, CanBeTakenBackAndRepeated) {
    const auto commands = AllCommands();
    constexpr std::u16string_view Start = u"int main() {\n    return \U0001F600 + 1;  \n\n\t// two words\n}\n";
    for (unsigned seed = 0; seed < 40; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        TypingFixture editor(Start, {300, 200});
        // The remainders mix the settings across the seeds: seed 7 has virtual space and word
        // wrap, but keeps tabs and has no fold.
        editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(seed % 2 == 1);
        editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(seed % 2 == 1);
        editor.corvanta->SetIsWordWrapEnabled(seed % 3 == 1);
        editor.Document().SetAutoConvertTabsToSpaces(seed % 5 > 2);
        // Some of the text is marked, and some hidden.
        const auto& snapshot = editor.Document().CurrentSnapshot();
        for (const auto& line : snapshot->Lines())
            editor.Document().IndicatorManager().Bookmarks().GetTagger()->Add(line, Make<BookmarkIndicatorTag>());
        if (seed % 4 == 2) editor.Document().OutliningManager()->AddManualNode({snapshot, 11, 25});
        // Commands that duplicate or paste can multiply the text, so the length ends a run early
        // as well.
        for (int step = 0; step < 60 && editor.View().CurrentSnapshot()->Length() < 5000; ++step) {
            DoAnything(editor, commands, random);
            ExpectWholeCharacters(editor.Document().Text());
        }
        // Redoing first brings the history to its end, should the last steps have undone
        // something. The text noted as the end is then the one that redoing has to reach again.
        auto& history = editor.Document().UndoHistory();
        while (history.Redo()) continue;
        std::u16string end = editor.Document().Text();
        while (history.Undo()) continue;
        EXPECT_EQ(editor.Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline), Start);
        while (history.Redo()) continue;
        EXPECT_EQ(editor.Document().Text(), end);
    }
}

/// A program that edits, selects, folds and adds carets whenever it hears of a layout, another selection or another text.
class BusyHost {
public:
    BusyHost(TypingFixture& editor, std::mt19937& random) : editor(editor), random(random) {
        // Takes any arguments, as the events pass different ones. It holds on to this object, so
        // the host must stay where it was built while it is subscribed.
        auto act = [this](auto&&...) { Act(); };
        subscriptions.push_back(editor.View().TextAreaLayout().Subscribe(act));
        subscriptions.push_back(editor.View().ClassificationTags()->TagsChanged().Subscribe(act));
        subscriptions.push_back(editor.View().Scroller().VerticalScrollBar()->ValueChanged().Subscribe(act));
        subscriptions.push_back(platform::UIElement::LayoutUpdated().Subscribe(act));
        subscriptions.push_back(editor.corvanta->ViewSelectionChanged().Subscribe(act));
        subscriptions.push_back(editor.corvanta->DocumentTextChanged().Subscribe(act));
    }

private:
    void Act() {
        // What it does raises the same events again, and without the flag it would call itself
        // from within. Otherwise it acts about one time in three.
        if (isActing || random() % 3 != 0) return;
        base::Temporarily acting(isActing, true);
        auto snapshot = editor.Document().CurrentSnapshot();
        int32_t length = snapshot->Length();
        auto offset = static_cast<int32_t>(random() % (static_cast<unsigned>(length) + 1));
        text::TextPosition position = snapshot->OffsetToPosition(offset);
        switch (random() % 5) {
            case 0:
                // Brackets give the outliner something new to fold. From 3000 characters on only a
                // single letter is added, which keeps the text from growing fast.
                editor.Document().InsertText(text::TextChangeTypes::Typing, offset, length < 3000 ? u"{\n}\n" : u"x");
                return;
            case 1:
                // Never past the end: with 5 characters left it deletes 5, and at the very end
                // none.
                editor.Document().DeleteText(text::TextChangeTypes::Typing, offset, std::min(9, length - offset));
                return;
            case 2:
                return editor.Selection().SelectRange(text::TextPositionRange({}, position));
            case 3:
                editor.Selection().AddRange(text::TextPositionRange(position), random() % 2 == 0);
                return;
            default:
                editor.Document().OutliningManager()->ToggleOutliningExpansion({snapshot, offset});
        }
    }

    TypingFixture& editor;
    std::mt19937& random;
    bool isActing = false;
    // Declared last and so destroyed first, while the members that Act uses still exist.
    std::vector<Subscription> subscriptions;
};

TEST(AnyActions, WorkInTheHandsOfABusyHost) {
    const auto commands = AllCommands();
    for (unsigned seed = 0; seed < 40; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        // A view only 80 high can't show all lines, so scrolling comes into play too.
        TypingFixture editor(u"int main() {\n    while (true) {\n        \n    }\n}\n\nint other() {\n}\n|", {300, 80});
        auto language = Make<text::SyntaxLanguage>(u"Brackets");
        language->RegisterService<IOutliner>(Make<BracketOutliner>());
        editor.Document().SetLanguage(language);
        editor.corvanta->SetIsWordWrapEnabled(seed % 3 == 1);
        BusyHost host(editor, random);
        std::vector<std::u16string> mistakes;
        // Lines logged while the listener exists are gathered, and comparing them with an empty
        // list prints them if the test fails.
        base::LogListener listener([&](const std::u16string& line) { mistakes.push_back(line); });
        for (int step = 0; step < 200; ++step) {
            DoAnything(editor, commands, random);
            // Idle work runs only about one time in four, so commands also meet an editor whose
            // layout is still pending.
            if (random() % 4 == 0) editor.host.RunUntilIdle();
        }
        EXPECT_EQ(mistakes, std::vector<std::u16string>());
    }
}

}  // namespace
}  // namespace veltramond::editor
