#pragma once

#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/languages/dotnet/completion/completion_table.h"

namespace veltramond::languages::dotnet {

/// Shows the parameters of the call that is being typed, and follows the caret through its arguments.
class DotNetParameterInfoProvider final : public editor::ParameterInfoProviderBase,
                                          public editor::IEditorDocumentTextChangeEventSink,
                                          public editor::IEditorViewSelectionChangeEventSink {
    CLASS(DotNetParameterInfoProvider, editor::ParameterInfoProviderBase)
public:
    explicit DotNetParameterInfoProvider(const CompletionTable& table)
        : editor::ParameterInfoProviderBase(std::u16string(table.languageKey)), table(table) {}

    bool RequestSession(editor::EditorView& view) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;
    void NotifySelectionChanged(editor::EditorView& view, const editor::EditorViewSelectionEventArgs& arguments) override;

private:
    const CompletionTable& table;
};

}  // namespace veltramond::languages::dotnet
