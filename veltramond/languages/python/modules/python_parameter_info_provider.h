#pragma once

#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/languages/python/modules/result_content.h"

namespace veltramond::languages::python {

/// Shows the parameters of the call that is being typed, and follows the caret through its arguments.
class PythonParameterInfoProvider final : public editor::ParameterInfoProviderBase,
                                          public editor::IEditorDocumentTextChangeEventSink,
                                          public editor::IEditorViewSelectionChangeEventSink {
    CLASS(PythonParameterInfoProvider, editor::ParameterInfoProviderBase)
public:
    explicit PythonParameterInfoProvider(base::Ref<const Project> project)
        : editor::ParameterInfoProviderBase(u"Python"), project(std::move(project)) {}

    PythonDocstringDisplayMode DocstringDisplayMode() const { return docstrings; }
    void SetDocstringDisplayMode(PythonDocstringDisplayMode value) { docstrings = value; }

    bool RequestSession(editor::EditorView& view) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;
    void NotifySelectionChanged(editor::EditorView& view, const editor::EditorViewSelectionEventArgs& arguments) override;

private:
    base::Ref<const Project> project;
    PythonDocstringDisplayMode docstrings = PythonDocstringDisplayMode::Summary;
};

}  // namespace veltramond::languages::python
