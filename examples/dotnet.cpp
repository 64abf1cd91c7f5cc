// An editor for C# and VB: it marks mistakes, folds, indents while one types and lists what a file declares. It knows what
// can be written behind a dot, what a name under the pointer means, and what a method takes. The files beside the opened one
// belong to its project. "each" and the Tab key write a loop; F8 tidies the layout.
//
//     example_dotnet Program.cs

#include "veltramond/base/files.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/popups/navigable_symbol_selector.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/dotnet/completion/snippet_provider.h"
#include "veltramond/languages/dotnet/dotnet_languages.h"
#include "veltramond/languages/dotnet/types/project_files.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/native/main_window.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/text_file.h"

#include <filesystem>

using namespace veltramond;
using base::Make;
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

static void Open(const std::filesystem::path& path, text::CodeDocument& document) {
    document.SetFileName(base::FromPath(path));
    document.SetText(text::ReadTextFile(path).text);
    for (const auto& entry : std::filesystem::directory_iterator(path.parent_path()))
        if (entry.path().extension() == path.extension())
            document.Language()->GetService<dotnet::ProjectFiles>()->AddFile(entry.path()).Forget();
}

int main(int argumentCount, char** arguments) {
    std::filesystem::path path = argumentCount > 1 ? std::filesystem::absolute(arguments[1]) : "";
    bool isVB = path.extension() == ".vb";
    platform::MainWindow window(isVB ? u"VB" : u"C#", {900, 600});

    auto editor = Make<editor::Corvanta>();
    auto document = editor->Document();
    document->SetLanguage(MakeLanguage(isVB));
    document->SetAutoConvertTabsToSpaces(true);
    if (std::filesystem::is_regular_file(path)) {
        Open(path, *document);
    } else {
        document->SetText(document->Language()->GetService<text::IExampleTextProvider>()->ExampleText());
    }
    editor->InputBindings().emplace_back(editor::EditorCommands::FormatDocument(), platform::VirtualKey::F8,
                                         platform::VirtualKeyModifiers::None);
    return window.Run(MakeScreen(editor));
}
