/*
 * Parses the C# sources embedded as resources under `types/core_library/` and joins them into one
 * assembly named MsCorLib, which the whole process shares.
 */
#include "veltramond/languages/dotnet/types/core_library.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/csharp_parser.h"
#include "veltramond/languages/dotnet/types/project_model.h"

namespace veltramond::languages::dotnet {

const base::Ref<const Assembly>& GetCoreLibrary() {
    // The work is done at the first call, and C++ lets other threads wait until it is finished.
    // Later calls return the same object, so the reference stays valid while the program runs.
    static const base::Ref<const Assembly> library = [] {
        constexpr std::string_view Library = "languages/dotnet";
        auto name = base::Make<AssemblyName>(u"MsCorLib");
        auto parser = base::Make<csharp::CSharpParser>();
        ProjectTypes::SourceFiles files;
        for (std::string_view file : base::ResourceNames(Library, "types/core_library/")) {
            auto data = ParseText(parser, base::FromUtf8(*base::Resource(Library, file)));
            files.push_back(
                base::Make<SourceFile>(base::FromUtf8(file), name, static_cast<const CompilationUnit&>(*data->Ast()), true));
        }
        return base::Make<ProjectTypes>(name, std::move(files), true);
    }();
    return library;
}

}  // namespace veltramond::languages::dotnet
