#pragma once

#include "veltramond/editor/popups/code_snippet_provider.h"
#include "veltramond/languages/dotnet/completion/completion_table.h"

namespace veltramond::languages::dotnet {

/// Offers snippets in code, and not in its texts and comments. A host gives it a folder of them, and adds it to a language:
///
///     auto snippets = Make<DotNetSnippetProvider>(CSharpCompletion);
///     snippets->SetRootFolder(folder);
///     language->RegisterService<editor::ICodeSnippetProvider>(snippets);
class DotNetSnippetProvider final : public editor::CodeSnippetProvider {
    CLASS(DotNetSnippetProvider, editor::CodeSnippetProvider)
public:
    explicit DotNetSnippetProvider(const CompletionTable& table)
        : CodeSnippetProvider(std::u16string(table.languageKey)), table(table) {
        SetIsCaseSensitive(table.contexts.rules.isCaseSensitive);
    }

protected:
    text::TextSnapshotRange GetPossibleShortcutSnapshotRange(const text::TextSnapshotOffset& snapshotOffset) const override;

private:
    const CompletionTable& table;
};

}  // namespace veltramond::languages::dotnet
