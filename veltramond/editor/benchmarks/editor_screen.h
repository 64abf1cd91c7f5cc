/*
 * Gives the benchmarks a headless window with an editor in it, sample text to fill it and a clock
 * for its frames. A Screen is built with its text and language but shows nothing until Show is
 * called, which leaves room to prepare the document or to time the first picture alone. After
 * that, callers change something and call DrawFrame, which also keeps the slowest frame for
 * WorstFrame.
 */
#pragma once

#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/editor/register_types.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <ctime>
#include <string>

namespace veltramond::editor {

// Keywords, numbers and comments all occur in CodeLine, so each line has several colours. The
// look-ahead wants the end of the word after a keyword, so that `int` is not found at the start of
// `integer`.
inline constexpr std::string_view ColoredCode = R"(
<LanguageDefinition xmlns="http://veltramond.example/langdef/1.0" LanguageKey="Code">
  <LanguageDefinition.ClassificationTypes>
    <ClassificationType Key="Comment" DefaultStyle="#FF008000"/>
    <ClassificationType Key="Keyword" DefaultStyle="#FF0000FF"/>
    <ClassificationType Key="Number" DefaultStyle="#FF800080"/>
  </LanguageDefinition.ClassificationTypes>
  <LanguageDefinition.Lexer>
    <DynamicLexer>
      <State Key="Default">
        <ExplicitPatternGroup TokenKey="Keyword" ClassificationTypeKey="Keyword" LookAheadPattern="{NonWordMacro}|\z">
          <ExplicitPatterns>for int return static_cast</ExplicitPatterns>
        </ExplicitPatternGroup>
        <RegexPatternGroup TokenKey="Number" ClassificationTypeKey="Number" Pattern="{DigitMacro}+"/>
        <RegexPatternGroup TokenKey="Comment" ClassificationTypeKey="Comment" Pattern="// .*"/>
      </State>
    </DynamicLexer>
  </LanguageDefinition.Lexer>
</LanguageDefinition>)";

// 113 characters and the line break. The first 100 end within `17`, ahead of the comment, which is
// why the benchmarks of long lines cut there.
inline constexpr std::u16string_view CodeLine =
    u"    for (int index = 0; index < static_cast<int>(values.size()); ++index) total += values[index] * 17; // sums up\n";

// The count must not be negative: converted to size_t it would ask for an enormous reserve. Zero
// gives an empty string.
inline std::u16string Repeat(std::u16string_view text, int count) {
    std::u16string result;
    result.reserve(text.size() * static_cast<size_t>(count));
    for (int i = 0; i < count; ++i) result += text;
    return result;
}

/// An editor that fills a big screen, in colours and with line numbers, and has the focus.
class Screen {
public:
    explicit Screen(std::u16string_view text, bool wraps = false) : host({1800, 1400}) {
        RegisterTypes();
        auto language = Make<text::SyntaxLanguage>(u"Code");
        SyntaxLanguageDefinitionSerializer().InitializeFromStream(language, ColoredCode);
        corvanta = Make<Corvanta>();
        corvanta->Document()->SetLanguage(language);
        corvanta->Document()->SetText(text);
        corvanta->SetIsLineNumberMarginVisible(true);
        corvanta->SetIsWordWrapEnabled(wraps);
    }

    void Show() {
        host.SetContent(corvanta);
        corvanta->Focus(platform::FocusState::Keyboard);
        host.RunUntilIdle();
    }
    EditorView& View() { return *corvanta->ActiveView(); }
    EditorViewScroller& Scroller() { return View().Scroller(); }
    /// Lays out and paints what has changed.
    void DrawFrame() {
        // Only the time this thread spends computing counts, not its waiting or the work of other
        // threads. Frames painted through Show or PressKey do not pass here and leave worstFrame
        // as it is.
        double start = ProcessorTime();
        host.RunTurn();
        worstFrame = std::max(worstFrame, ProcessorTime() - start);
    }
    /// Of those above, in milliseconds: one slow frame among many is what a user notices.
    double WorstFrame() const { return worstFrame; }
    /// A key goes down, and the frame that shows what it typed is painted.
    void PressKey() { host.KeyDown(platform::VirtualKey::X, u"x"); }
    /// Somebody else edits the text.
    void Type(int32_t offset) { corvanta->Document()->InsertText(text::TextChangeTypes::Typing, offset, u"x"); }

private:
    // In milliseconds: 2 s and 500,000,000 ns give 2,500.
    static double ProcessorTime() {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    }

    // The order of these members matters. The scope needs the host's view and is in force before
    // the constructor's body creates the editor; on destruction the editor's reference goes first,
    // then the scope, then the host.
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<Corvanta> corvanta;
    double worstFrame = 0;
};

}  // namespace veltramond::editor
