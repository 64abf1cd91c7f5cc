#pragma once

#include "veltramond/editor/popups/parameter_info_provider.h"
#include "veltramond/languages/dotnet/completion/completion_table.h"

namespace veltramond::languages::dotnet {

/// Shows the parameters of the call that is being typed, and follows the caret through its arguments.
class DotNetParameterInfoProvider final : public editor::CaretParameterInfoProvider {
    CLASS(DotNetParameterInfoProvider, editor::CaretParameterInfoProvider)
public:
    explicit DotNetParameterInfoProvider(const CompletionTable& table)
        : editor::CaretParameterInfoProvider(std::u16string(table.languageKey)), table(table) {}

protected:
    std::unique_ptr<editor::CallAtCaret> FindCall(editor::EditorView& view) const override;
    bool BeginsArgument(editor::EditorView& view, char16_t typed) const override;

private:
    const CompletionTable& table;
};

}  // namespace veltramond::languages::dotnet
