#pragma once

#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/languages/dotnet/completion/completion_table.h"

namespace veltramond::editor {
class CompletionSession;
}

namespace veltramond::languages::dotnet {

/// Lists what can stand at the caret: behind a dot, at the first letter of a word where a known name is likely, and whenever
/// somebody asks. In documentation comments it lists their tags.
class DotNetCompletionProvider final : public editor::CompletionProviderBase,
                                       public editor::IEditorDocumentTextChangeEventSink {
    CLASS(DotNetCompletionProvider, editor::CompletionProviderBase)
public:
    explicit DotNetCompletionProvider(const CompletionTable& table)
        : editor::CompletionProviderBase(std::u16string(table.languageKey)), table(table) {}

    /// Whether the first letter of a word opens the list.
    bool CanShowOnTypedWordStart() const { return canShowOnTypedWordStart; }
    void SetCanShowOnTypedWordStart(bool value) { canShowOnTypedWordStart = value; }

    bool RequestSession(editor::EditorView& view, bool canCommitWithoutPopup) override {
        return Open(view, canCommitWithoutPopup, false);
    }
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;

private:
    /// An automatic list stays away from places where new names are written.
    bool Open(editor::EditorView& view, bool canCommitWithoutPopup, bool isAutomatic);
    void ListCode(editor::CompletionSession& session, editor::EditorView& view, DotNetContext context,
                  bool isAutomatic) const;
    bool IsKnownNameLikely(editor::EditorView& view) const;

    const CompletionTable& table;
    bool canShowOnTypedWordStart = true;
};

}  // namespace veltramond::languages::dotnet
