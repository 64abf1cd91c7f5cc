/*
 * Edits sample texts at random and checks that the colours on screen after an edit equal those of
 * a text coloured from scratch. For each language sample the test scrolls somewhere, draws, makes
 * one edit and lets IsFresh compare two pictures. The comparison is by pixels, so whatever else
 * could change the picture is switched off or cut away.
 */
#include "app/tests/colored_text.h"
#include "app/tests/language_samples.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/register_types.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::app {
namespace {

/// An editor that is small, so that most of a text lies outside.
struct ColorsInView {
    ColorsInView() : editor(u"", {400, 150}) {
        editor.corvanta->SetIsCurrentLineHighlightingEnabled(false);
        // The folds of a parsed text come from another thread, whenever that is ready.
        editor.Document().SetOutliningMode(editor::OutliningMode::None);
    }

    /// Without the scroll bars.
    std::vector<platform::Color> Picture() {
        // Work still waiting in the host would otherwise be missing from the picture.
        editor.host.RunUntilIdle();
        const platform::CanvasBitmap& picture = editor.host.Picture();
        std::vector<platform::Color> pixels;
        for (int y = 0; y < picture.PixelHeight() - 20; ++y)
            for (int x = 0; x < picture.PixelWidth() - 20; ++x) pixels.push_back(picture.PixelAt(x, y));
        return pixels;
    }
    /// Whether the view shows what it would if it had just been opened.
    bool IsFresh(const base::Ref<text::SyntaxLanguage>& language) {
        // The picture has to be taken before the language changes. The detour through another
        // language makes setting the old one a real change, and the document ends up with the
        // language it had.
        auto shown = Picture();
        editor.Document().SetLanguage(base::Make<text::SyntaxLanguage>(u"Other"));
        editor.Document().SetLanguage(language);
        return shown == Picture();
    }
    void Replace(int32_t offset, int32_t length, std::u16string_view text) {
        editor.Document().ReplaceText(text::TextChangeTypes::Typing, offset, length, text);
    }

    editor::TypingFixture editor;
};

TEST(ColorsInView, FollowEachEdit) {
    // A new seed for each run. The trace prints it with a failure, so that the run can be
    // repeated.
    const unsigned seed = std::random_device()();
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    // Gives 0 to limit - 1. The limit must not be 0, so the samples must not be empty.
    auto below = [&](size_t limit) { return static_cast<int32_t>(random() % limit); };
    ColorsInView view;
    auto& document = view.editor.Document();
    for (const LanguageSample& sample : Samples) {
        auto language = sample.LoadLanguage();
        const std::u16string text = Unmark(sample.marked);
        document.SetLanguage(language);
        document.SetText(text + text);
        for (int round = 0; round < 8; ++round) {
            // Scrolling and drawing come before the edit, so that the view already has colours
            // which the edit may make wrong.
            view.editor.View().Scroller().ScrollTo(
                {.verticalAnchorTextPosition = {below(document.CurrentSnapshot()->Lines().Count()), 0}});
            view.Picture();
            int32_t length = document.CurrentSnapshot()->Length();
            // The offset may also be the very end of the text, where the limit on the next line
            // leaves nothing to delete. Otherwise about half of the rounds delete up to 3
            // characters.
            int32_t offset = below(length + 1);
            int32_t deleted = below(2) ? std::min(below(4), length - offset) : 0;
            // About three rounds in four replace text, the others undo. Two in three replacements
            // insert up to 3 characters of the sample itself, which are likely to contain quotes
            // or comment signs that matter to the language.
            if (below(4)) {
                view.Replace(offset, deleted, below(3) ? text.substr(below(text.size()), below(4)) : u"");
            } else {
                document.UndoHistory().Undo();
            }
            ASSERT_TRUE(view.IsFresh(language))
                << base::ToUtf8(sample.language) << ", round " << round << ", offset " << offset << " of\n"
                << base::ToUtf8(document.CurrentSnapshot()->GetText(text::LineTerminator::Newline));
        }
    }
}

}  // namespace
}  // namespace veltramond::app
