/*
 * Opens a completion list on request or after a typed dot, both by way of RequestSession. Open
 * shows what is known at once, and FillWhenRead calls it again after missing packages have been
 * read. The project is shared and only read from here.
 */
#pragma once

#include "veltramond/base/task.h"
#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/languages/python/modules/result_content.h"

namespace veltramond::languages::python {

/// Lists what can stand at the caret: behind a dot by itself, everywhere else when somebody asks.
class PythonCompletionProvider final : public editor::CompletionProviderBase,
                                       public editor::IEditorDocumentTextChangeEventSink {
    CLASS(PythonCompletionProvider, editor::CompletionProviderBase)
public:
    explicit PythonCompletionProvider(base::Ref<const Project> project)
        : editor::CompletionProviderBase(u"Python"), project(std::move(project)) {}

    PythonDocstringDisplayMode DocstringDisplayMode() const { return docstrings; }
    // Handed to each item's content while Open builds a list.
    void SetDocstringDisplayMode(PythonDocstringDisplayMode value) { docstrings = value; }

    bool RequestSession(editor::EditorView& view, bool canCommitWithoutPopup) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;

private:
    // With remainingWaits at 0, missing packages are not waited for any more.
    bool Open(editor::EditorView& view, bool canCommitWithoutPopup, int remainingWaits);
    /// Once the folders have been read, the list has more.
    static base::Task<> FillWhenRead(base::Ref<PythonCompletionProvider> self, base::WeakRef<editor::EditorView> view,
                                     PythonContext context, std::vector<std::u16string> folders, int remainingWaits);

    // Used without a check for null, so the constructor needs a real project; RegisterProject
    // makes sure of that.
    base::Ref<const Project> project;
    PythonDocstringDisplayMode docstrings = PythonDocstringDisplayMode::Summary;
};

}  // namespace veltramond::languages::python
