/*
 * Shows one document in two windows, destroys the first and checks that work begun there is still
 * finished. In one test the work is a save started while the window closes, in the other the
 * background lexing of a long text. After the first window is gone only the second one is run, so
 * any completion has to arrive without the first. Windows, editors and saves are set up under the
 * view context of the window they belong to.
 */
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/text/model/syntax_language.h"

#include <chrono>
#include <filesystem>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace veltramond::editor {
namespace {

using platform::HeadlessHost;

constexpr auto Definition = R"(
<LanguageDefinition xmlns="http://veltramond.example/langdef/1.0" LanguageKey="Blue">
  <LanguageDefinition.ClassificationTypes>
    <ClassificationType Key="Keyword" DefaultStyle="#0000FF"/>
  </LanguageDefinition.ClassificationTypes>
  <LanguageDefinition.Lexer>
    <DynamicLexer>
      <State Key="Default">
        <RegexPatternGroup TokenKey="Keyword" ClassificationTypeKey="Keyword" Pattern="{Word}+"/>
      </State>
    </DynamicLexer>
  </LanguageDefinition.Lexer>
</LanguageDefinition>)";

/// Two windows that show one document.
class ClosedWindows : public testing::Test {
protected:
    // Each window gets an editor of its own, made in that window's view context. Only the document
    // is shared.
    void Show() {
        for (auto* host : {first.get(), &second}) {
            platform::ViewContext::Scope code(host->View());
            auto corvanta = Make<Corvanta>();
            corvanta->SetDocument(document);
            host->SetContent(corvanta);
        }
    }
    /// Runs the second window until something has happened, but not for ever.
    template <class Condition>
    bool IsTrueSoon(Condition condition) {
        // Waits at least 5000 times one millisecond in total before giving up. The condition is
        // asked again after each run, so it must be harmless to repeat.
        for (int wait = 0; wait < 5000; ++wait) {
            second.RunUntilIdle();
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }

    // Held by a pointer so that a test can destroy it early, while the second window lives as long
    // as the test.
    std::unique_ptr<HeadlessHost> first = std::make_unique<HeadlessHost>();
    HeadlessHost second;
    Ref<EditorDocument> document = Make<EditorDocument>();
};

TEST_F(ClosedWindows, FinishTheSaveThatTheyBeganWhileClosing) {
    // The process number keeps test runs at the same time from writing to one file.
    auto path = std::filesystem::temp_directory_path() / ("closed-window-" + std::to_string(getpid()));
    document->SetText(u"first");
    Show();
    // The task only comes into being in the Closing handler, hence the optional. It is kept here
    // because it has to outlive the window.
    std::optional<base::Task<>> saved;
    auto closing = first->Window().Closing().Subscribe(
        [&](auto&, auto&) { saved = document->SaveFileAsync(path, text::LineTerminator::Newline); });
    first->Window().Close();
    first->RunTurn();
    // The window goes right after one turn, without waiting for the save. From here on only the
    // second window's runs can bring its completion.
    first.reset();
    EXPECT_TRUE(IsTrueSoon([&] { return saved->IsCompleted(); }));
    EXPECT_FALSE(document->IsModified());

    // The document must be able to save again. The new text has six bytes and the old one five, so
    // the size of the file tells which was written.
    document->SetText(u"second");
    platform::ViewContext::Scope code(second.View());
    auto savedAgain = document->SaveFileAsync(path, text::LineTerminator::Newline);
    EXPECT_TRUE(IsTrueSoon([&] { return savedAgain.IsCompleted(); }));
    EXPECT_EQ(std::filesystem::file_size(path), 6u);
    std::filesystem::remove(path);
}

/// The end of a long text has no colors until it was lexed in the background, for whoever asked first.
TEST_F(ClosedWindows, LeaveTheColorsOfALongTextToTheOthers) {
    auto language = Make<text::SyntaxLanguage>(u"Blue");
    SyntaxLanguageDefinitionSerializer().InitializeFromStream(language, Definition);
    document->SetLanguage(language);
    std::u16string text;
    // 1.3 million characters, enough that the lines near the end are not yet lexed when they are
    // first shown.
    for (int line = 0; line < 100'000; ++line) text += u"WWWWWWWWWWWW\n";
    document->SetText(text);
    Show();
    for (auto* host : {first.get(), &second}) {
        platform::ViewContext::Scope code(host->View());
        auto view = base::As<Corvanta>(host->Window().Content())->ActiveView();
        view->SetScrollState({.verticalAnchorTextPosition = {90'000, 0}});
        host->RunTurn();
    }
    first.reset();
    // Looks for one clearly blue pixel in a strip of 100 by 20 within the text. Blue must exceed
    // red by more than 100, which neither black, grey nor white does.
    auto isBlue = [&] {
        for (int y = 100; y < 120; ++y) {
            for (int x = 0; x < 100; ++x) {
                auto color = second.Picture().PixelAt(x, y);
                if (color.b > color.r + 100) return true;
            }
        }
        return false;
    };
    // Shows that the colours were still missing after the first window went. Without this check
    // the lexing might have been finished before.
    EXPECT_FALSE(isBlue());
    EXPECT_TRUE(IsTrueSoon(isBlue));
}

}  // namespace
}  // namespace veltramond::editor
