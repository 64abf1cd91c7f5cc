// An editor for Python that knows what can be imported: the modules below the folders that it is started with.
//
//     example_python /usr/lib/python3.13 ~/project

#include "veltramond/base/files.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/python/modules/file_based_package_repository.h"
#include "veltramond/languages/python/modules/project.h"
#include "veltramond/languages/python/syntax/python_language.h"
#include "veltramond/platform/native/main_window.h"
#include "veltramond/text/model/example_text_provider.h"

#include <span>

using namespace veltramond;
using base::Make;
namespace python = languages::python;

int main(int argumentCount, char** arguments) {
    platform::MainWindow window(u"Python", {900, 600});

    // Packages are read in the background, and only once: what is known of them stays in a folder.
    auto packages = Make<python::FileBasedPackageRepository>(base::StateFolder("example_python"));
    python::AmbientPackageRepositoryProvider::SetRepository(packages);
    auto project = Make<python::Project>();
    for (const char* folder : std::span(arguments, size_t(argumentCount)).subspan(1))
        project->AddSearchPath(base::FromPath(folder));
    auto language = Make<python::PythonSyntaxLanguage>();
    RegisterProject(*language, project);

    auto editor = Make<editor::Corvanta>();
    editor->Document()->SetLanguage(language);
    editor->Document()->SetAutoConvertTabsToSpaces(true);
    editor->SetText(language->GetService<text::IExampleTextProvider>()->ExampleText());
    return window.Run(editor);
}
