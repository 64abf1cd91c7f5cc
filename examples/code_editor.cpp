// An editor for a small language of one's own: a definition says how it looks, a list says what can be written. The pen at
// the right does what the text says, again and again, while one types. Ctrl+Space shows the words.
//
//     example_code_editor

#include "veltramond/base/unicode.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"
#include "veltramond/text/model/syntax_language.h"

#include <cmath>
#include <numbers>
#include <sstream>

using namespace veltramond;
using base::Make;
using platform::VisualTreeHelper;

constexpr auto Definition = R"(
<LanguageDefinition xmlns="http://veltramond.example/langdef/1.0" LanguageKey="Pen">
  <LanguageDefinition.ClassificationTypes>
    <ClassificationType Key="Keyword" DefaultStyle="#0000FF"/>
    <ClassificationType Key="Number" DefaultStyle="#098658"/>
    <ClassificationType Key="Comment" DefaultStyle="#008000"/>
  </LanguageDefinition.ClassificationTypes>
  <LanguageDefinition.Lexer>
    <DynamicLexer>
      <State Key="Default">
        <RegexPatternGroup TokenKey="Comment" ClassificationTypeKey="Comment" Pattern="\# .*"/>
        <RegexPatternGroup TokenKey="Number" ClassificationTypeKey="Number" Pattern="-? [0-9.]+"/>
        <ExplicitPatternGroup TokenKey="Keyword" ClassificationTypeKey="Keyword" LookAheadPattern="{NonWord}|\z">
          <ExplicitPatterns>forward turn grow</ExplicitPatterns>
        </ExplicitPatternGroup>
        <RegexPatternGroup TokenKey="Word" Pattern="{Word}+"/>
      </State>
    </DynamicLexer>
  </LanguageDefinition.Lexer>
</LanguageDefinition>)";

constexpr auto Page = R"(
<Grid xmlns='platform' xmlns:e='editor'>
  <Grid.ColumnDefinitions><ColumnDefinition Width='2*'/><ColumnDefinition Width='3*'/></Grid.ColumnDefinitions>
  <e:Corvanta IsLineNumberMarginVisible='True'/>
  <Polyline Grid.Column='1' Margin='32' Stretch='Uniform' Stroke='{ThemeResource AccentBrush}' StrokeThickness='1'/>
</Grid>)";

class Words : public editor::CompletionProviderBase {
    CLASS(Words, editor::CompletionProviderBase)
public:
    bool RequestSession(editor::EditorView& view, bool canCommitWithoutPopup) override {
        auto session = Make<editor::CompletionSession>();
        for (const char16_t* word : {u"forward", u"grow", u"turn"}) session->Items().Add(Make<editor::CompletionItem>(word));
        session->SetCanCommitWithoutPopup(canCommitWithoutPopup);
        session->Open(view);
        return true;
    }
};

static platform::PointCollection Draw(const std::u16string& program) {
    platform::PointCollection way{{0, 0}};
    double angle = 0, growth = 0;
    for (int round = 0; round < 200; ++round) {
        std::istringstream lines(base::ToUtf8(program));
        for (std::string line, word; std::getline(lines, line);) {
            double number = 0;
            std::istringstream(line) >> word >> number;
            if (word == "turn") angle += number * std::numbers::pi / 180;
            if (word == "grow") growth += number;
            if (word != "forward") continue;
            double length = number + growth;
            way.push_back({way.back().x + length * std::cos(angle), way.back().y + length * std::sin(angle)});
        }
    }
    return way;
}

int main() {
    platform::MainWindow window(u"Pen", {960, 600});
    auto language = Make<text::SyntaxLanguage>(u"Pen");
    editor::SyntaxLanguageDefinitionSerializer().InitializeFromStream(language, Definition);
    language->RegisterService<editor::ICompletionProvider>(Make<Words>());

    auto page = platform::Markup::Build<platform::Grid>(Page);
    auto editor = VisualTreeHelper::GetDescendant<editor::Corvanta>(*page);
    auto drawing = VisualTreeHelper::GetDescendant<platform::Polyline>(*page);
    auto changed = editor->DocumentTextChanged().Subscribe(
        [&](editor::Corvanta& sender, auto&) { drawing->SetPoints(Draw(sender.Text())); });
    editor->Document()->SetLanguage(language);
    editor->SetText(u"# Change a number, and see.\nforward 10\nturn 89\ngrow 2\n");
    return window.Run(page);
}
