/*
 * Puts together the C# and VB languages from their syntax, parser and tables. Both go through one
 * helper that registers the same set of services, so the languages differ only in what is passed
 * to it. A service added there reaches both.
 */
#include "veltramond/languages/dotnet/dotnet_languages.h"

#include "veltramond/languages/dotnet/completion/completion_provider.h"
#include "veltramond/languages/dotnet/completion/documentation_comments.h"
#include "veltramond/languages/dotnet/completion/parameter_info_provider.h"
#include "veltramond/languages/dotnet/completion/quick_info_provider.h"
#include "veltramond/languages/dotnet/csharp/csharp_language.h"
#include "veltramond/languages/dotnet/csharp/csharp_parser.h"
#include "veltramond/languages/dotnet/editing/editing_services.h"
#include "veltramond/languages/dotnet/types/project_files.h"
#include "veltramond/languages/dotnet/vb/vb_language.h"
#include "veltramond/languages/dotnet/vb/vb_parser.h"

namespace veltramond::languages::dotnet {
namespace {

using base::Make;
using base::Ref;

// Fills the language it is given and returns the same object as its base type. Language and parser
// must exist.
Ref<text::SyntaxLanguage> Complete(Ref<DotNetSyntaxLanguage> language, Ref<DotNetParserBase> parser,
                                   const EditingTable& editing, const CompletionTable& table) {
    RegisterEditingServices(*language, editing);
    // The parser is handed over here and must not be used further down. Whether names differ by
    // case comes from the completion table, so that both follow one rule.
    ProjectFiles::Register(*language, std::move(parser), table.contexts.rules.isCaseSensitive);
    language->RegisterService<DocumentationCommentAutoCompleter>(Make<DocumentationCommentAutoCompleter>(table));
    // The type in angle brackets is the key for `GetService`: this provider is found by its
    // interface, the completer above by its own class.
    language->RegisterService<editor::ICompletionProvider>(Make<DotNetCompletionProvider>(table));
    language->RegisterService<editor::IParameterInfoProvider>(Make<DotNetParameterInfoProvider>(table));
    language->RegisterService<editor::IQuickInfoProvider>(Make<DotNetQuickInfoProvider>(table));
    return language;
}

}  // namespace

Ref<text::SyntaxLanguage> MakeCSharpLanguage() {
    return Complete(Make<csharp::CSharpSyntaxLanguage>(), Make<csharp::CSharpParser>(), CSharpEditing, CSharpCompletion);
}

Ref<text::SyntaxLanguage> MakeVBLanguage() {
    return Complete(Make<vb::VBSyntaxLanguage>(), Make<vb::VBParser>(), VBEditing, VBCompletion);
}

}  // namespace veltramond::languages::dotnet
