#pragma once

#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/languages/dotnet/completion/completion_table.h"

namespace veltramond::languages::dotnet {

/// Writes what always stands in documentation comments: a third slash above a member becomes a comment to fill in, a start
/// tag gets its end tag, and a new line goes on with the comment.
class DocumentationCommentAutoCompleter final : public base::Object, public editor::IEditorDocumentTextChangeEventSink {
    CLASS(DocumentationCommentAutoCompleter, base::Object)
public:
    explicit DocumentationCommentAutoCompleter(const CompletionTable& table) : table(table) {}

    bool IsEndTagCompletionEnabled() const { return completesEndTags; }
    void SetIsEndTagCompletionEnabled(bool value) { completesEndTags = value; }
    bool IsNewLineGenerationEnabled() const { return goesOnInNewLines; }
    void SetIsNewLineGenerationEnabled(bool value) { goesOnInNewLines = value; }
    bool IsStubGenerationEnabled() const { return writesStubs; }
    void SetIsStubGenerationEnabled(bool value) { writesStubs = value; }

    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;

private:
    /// The declaration below the line, if that holds nothing but a new delimiter.
    text::TextSnapshotOffset FindTarget(editor::EditorView& view) const;
    void InsertStub(editor::EditorView& view) const;
    void CompleteEndTag(editor::EditorView& view) const;
    void GoOnInNewLine(editor::EditorView& view) const;

    const CompletionTable& table;
    bool completesEndTags = true;
    bool goesOnInNewLines = true;
    bool writesStubs = true;
};

}  // namespace veltramond::languages::dotnet
