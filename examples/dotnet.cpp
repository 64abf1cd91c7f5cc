// An editor for C# and VB: it marks mistakes, folds, indents while one types and lists what a file declares. F8 tidies the
// layout.
//
//     example_dotnet Program.cs

#include "editor/editing/editor_commands.h"
#include "editor/popups/navigable_symbol_selector.h"
#include "editor/register_types.h"
#include "editor/view/corvanta.h"
#include "languages/dotnet/editing/editing_services.h"
#include "platform/elements/grid.h"
#include "platform/native/desktop.h"
#include "platform/windows/window.h"
#include "text/model/example_text_provider.h"
#include "text/model/text_file.h"
#include "text/parsing/parse_request_dispatcher.h"

#include <filesystem>

using namespace veltramond;
using base::Make;
using text::parsing::AmbientParseRequestDispatcherProvider;
namespace dotnet = languages::dotnet;

static base::Ref<platform::UIElement> MakeScreen(const base::Ref<editor::Corvanta>& editor) {
    auto symbols = Make<editor::NavigableSymbolSelector>();
    symbols->SetCorvanta(editor);
    auto symbolRow = Make<platform::RowDefinition>(), editorRow = Make<platform::RowDefinition>();
    symbolRow->SetHeight(platform::GridLength::Auto());
    auto screen = Make<platform::Grid>();
    screen->RowDefinitions().Add(symbolRow);
    screen->RowDefinitions().Add(editorRow);
    screen->Children().Add(symbols);
    screen->Children().Add(editor);
    platform::Grid::SetRow(*editor, 1);
    return screen;
}

int main(int argumentCount, char** arguments) {
    platform::Desktop desktop;
    editor::RegisterTypes();
    // Code is parsed in the background.
    AmbientParseRequestDispatcherProvider::SetDispatcher(Make<text::parsing::ParseRequestDispatcher>());

    std::filesystem::path path = argumentCount > 1 ? arguments[1] : "";
    auto language = path.extension() == ".vb" ? dotnet::MakeVBLanguage() : dotnet::MakeCSharpLanguage();
    auto window = platform::Desktop::MakeWindow({900, 600});
    {
        platform::ViewContext::Scope scope(window->View());
        auto editor = Make<editor::Corvanta>();
        auto document = editor->Document();
        document->SetLanguage(language);
        document->SetAutoConvertTabsToSpaces(true);
        if (std::filesystem::is_regular_file(path)) {
            document->SetText(text::ReadTextFile(path).text);
        } else {
            document->SetText(language->GetService<text::IExampleTextProvider>()->ExampleText());
        }
        editor->InputBindings().emplace_back(editor::EditorCommands::FormatDocument(), platform::VirtualKey::F8,
                                             platform::VirtualKeyModifiers::None);
        window->SetContent(MakeScreen(editor));
        window->SetTitle(language->Key());
        window->Activate();
        editor->Focus(platform::FocusState::Programmatic);
    }
    int exitCode = platform::Desktop::Run();
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
    return exitCode;
}
