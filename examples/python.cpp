// An editor for Python that knows what can be imported: the modules below the folders that it is started with.
//
//     example_python /usr/lib/python3.13 ~/project

#include "base/files.h"
#include "editor/register_types.h"
#include "editor/view/corvanta.h"
#include "editor/view/editor_document.h"
#include "languages/python/modules/file_based_package_repository.h"
#include "languages/python/modules/project.h"
#include "languages/python/syntax/python_language.h"
#include "platform/native/desktop.h"
#include "platform/windows/window.h"
#include "text/parsing/parse_request_dispatcher.h"

#include <span>

using namespace veltramond;
using base::Make;
using text::parsing::AmbientParseRequestDispatcherProvider;
namespace python = languages::python;

int main(int argumentCount, char** arguments) {
    platform::Desktop desktop;
    editor::RegisterTypes();

    // Code and packages are read in the background, and packages only once: what is known of them stays in a folder.
    AmbientParseRequestDispatcherProvider::SetDispatcher(Make<text::parsing::ParseRequestDispatcher>());
    auto packages = Make<python::FileBasedPackageRepository>(base::StateFolder() / "python");
    python::AmbientPackageRepositoryProvider::SetRepository(packages);

    auto project = Make<python::Project>();
    for (const char* folder : std::span(arguments, size_t(argumentCount)).subspan(1))
        project->AddSearchPath(base::FromPath(folder));
    auto language = Make<python::PythonSyntaxLanguage>();
    RegisterProject(*language, project);

    auto window = platform::Desktop::MakeWindow({900, 600});
    base::Subscription loaded;
    {
        platform::ViewContext::Scope scope(window->View());
        auto editor = Make<editor::Corvanta>();
        editor->Document()->SetLanguage(language);
        editor->Document()->SetAutoConvertTabsToSpaces(true);
        loaded = editor->Loaded().Subscribe([](auto& sender, auto) { sender.Focus(platform::FocusState::Programmatic); });
        window->SetContent(editor);
        window->SetTitle(u"Python");
        window->Activate();
    }
    int exitCode = platform::Desktop::Run();
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
    return exitCode;
}
