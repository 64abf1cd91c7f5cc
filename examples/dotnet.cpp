// An editor for C# and VB: it marks mistakes, folds, indents while one types and lists what a file declares. It knows what
// can be written behind a dot, what a name under the pointer means, and what a method takes. The files beside the opened one
// belong to its project. "each" and the Tab key write a loop; F8 tidies the layout.
//
//     example_dotnet Program.cs

#include "veltramond/base/files.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/popups/navigable_symbol_selector.h"
#include "veltramond/editor/register_types.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/dotnet/completion/dotnet_languages.h"
#include "veltramond/languages/dotnet/completion/snippet_provider.h"
#include "veltramond/languages/dotnet/types/project_files.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/text_file.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"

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

static base::Ref<text::SyntaxLanguage> MakeLanguage(bool isVB) {
    auto language = isVB ? dotnet::MakeVBLanguage() : dotnet::MakeCSharpLanguage();
    language->GetService<dotnet::ProjectAssembly>()->SetImplicitImports(
        {u"System", u"System.Collections.Generic", u"System.IO", u"System.Linq"});

    auto loop = Make<editor::CodeSnippet>();
    loop->title = u"Loop over all items";
    loop->shortcut = u"each";
    loop->codeText = isVB ? u"For Each $item$ In $items$\n\t$end$\nNext" : u"foreach (var $item$ in $items$) {\n\t$end$\n}";
    loop->declarations = {{.id = u"item", .defaultText = u"item"}, {.id = u"items", .defaultText = u"items"}};
    auto folder = Make<editor::CodeSnippetFolder>(u"Loops");
    folder->items = {loop};
    auto snippets = Make<dotnet::DotNetSnippetProvider>(isVB ? dotnet::VBCompletion : dotnet::CSharpCompletion);
    snippets->SetRootFolder(folder);
    language->RegisterService<editor::ICodeSnippetProvider>(snippets);
    return language;
}

int main(int argumentCount, char** arguments) {
    platform::Desktop desktop;
    editor::RegisterTypes();
    // Code is parsed in the background.
    AmbientParseRequestDispatcherProvider::SetDispatcher(Make<text::parsing::ParseRequestDispatcher>());

    std::filesystem::path path = argumentCount > 1 ? arguments[1] : "";
    auto language = MakeLanguage(path.extension() == ".vb");
    auto window = platform::Desktop::MakeWindow({900, 600});
    base::Subscription loaded;
    {
        platform::ViewContext::Scope scope(window->View());
        auto editor = Make<editor::Corvanta>();
        auto document = editor->Document();
        document->SetLanguage(language);
        document->SetAutoConvertTabsToSpaces(true);
        if (std::filesystem::is_regular_file(path)) {
            path = std::filesystem::absolute(path);
            document->SetFileName(base::FromPath(path));
            document->SetText(text::ReadTextFile(path).text);
            for (const auto& entry : std::filesystem::directory_iterator(path.parent_path()))
                if (entry.path().extension() == path.extension())
                    language->GetService<dotnet::ProjectFiles>()->AddFile(entry.path()).Forget();
        } else {
            document->SetText(language->GetService<text::IExampleTextProvider>()->ExampleText());
        }
        editor->InputBindings().emplace_back(editor::EditorCommands::FormatDocument(), platform::VirtualKey::F8,
                                             platform::VirtualKeyModifiers::None);
        loaded = editor->Loaded().Subscribe([](auto& sender, auto) { sender.Focus(platform::FocusState::Programmatic); });
        window->SetContent(MakeScreen(editor));
        window->SetTitle(language->Key());
        window->Activate();
    }
    int exitCode = platform::Desktop::Run();
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
    return exitCode;
}
