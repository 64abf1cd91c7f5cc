#include "veltramond/editor/marks/indicator_manager.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/tests/actions_fixture.h"

#include <random>

namespace veltramond::editor {
namespace {

/// Does one thing that a user could do.
void DoAnything(TypingFixture& editor, const std::vector<Ref<EditActionBase>>& commands, std::mt19937& random) {
    auto choose = [&](size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(random); };
    switch (choose(8)) {
        case 0: {
            constexpr std::u16string_view Texts[] = {u"x", u"  ",      u"\U0001F600",  u"Word ",
                                                     u"(", u"e\u0301", u"\u0915\u093F"};
            return editor.host.Type(std::u16string(Texts[choose(std::size(Texts))]));
        }
        case 1: {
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
        editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(seed % 2 == 1);
        editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(seed % 2 == 1);
        editor.corvanta->SetIsWordWrapEnabled(seed % 3 == 1);
        editor.Document().SetAutoConvertTabsToSpaces(seed % 5 > 2);
        // Some of the text is marked, and some hidden.
        const auto& snapshot = editor.Document().CurrentSnapshot();
        for (const auto& line : snapshot->Lines())
            editor.Document().IndicatorManager().Bookmarks().GetTagger()->Add(line, Make<BookmarkIndicatorTag>());
        if (seed % 4 == 2) editor.Document().OutliningManager()->AddManualNode({snapshot, 11, 25});
        for (int step = 0; step < 60 && editor.View().CurrentSnapshot()->Length() < 5000; ++step) {
            DoAnything(editor, commands, random);
            ExpectWholeCharacters(editor.Document().Text());
        }
        auto& history = editor.Document().UndoHistory();
        while (history.Redo()) continue;
        std::u16string end = editor.Document().Text();
        while (history.Undo()) continue;
        EXPECT_EQ(editor.Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline), Start);
        while (history.Redo()) continue;
        EXPECT_EQ(editor.Document().Text(), end);
    }
}

}  // namespace
}  // namespace veltramond::editor
