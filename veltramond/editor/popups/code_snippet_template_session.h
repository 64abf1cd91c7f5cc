#pragma once

#include "veltramond/editor/popups/code_snippet_field_tagger.h"
#include "veltramond/editor/popups/vessimar_session.h"

#include <map>
#include <string>

namespace veltramond::editor {

class CodeSnippetTemplateSession;

/// A service that is told how the user gets on with a snippet.
class ICodeSnippetTemplateSessionEventSink {
    INTERFACE(ICodeSnippetTemplateSessionEventSink)
public:
    virtual ~ICodeSnippetTemplateSessionEventSink() = default;
    virtual void NotifyActiveDeclarationChanged(CodeSnippetTemplateSession&) {}
    virtual void NotifyActiveDeclarationChanging(CodeSnippetTemplateSession&) {}
    virtual void NotifyDependentFieldsUpdated(CodeSnippetTemplateSession&) {}
    virtual void NotifySessionClosed(CodeSnippetTemplateSession&) {}
    virtual void NotifySessionOpened(CodeSnippetTemplateSession&) {}
};

/// Puts a snippet into the text, and goes with the user through its fields. Tab leads to the next one, Shift and Tab to the
/// one before, and Enter to the place where the snippet says that one goes on. What is typed into a field also goes to its
/// repetitions, as soon as the caret leaves it. Without fields the session ends at once.
class CodeSnippetTemplateSession final : public VessimarSessionBase,
                                         public IEditorDocumentTextChangeEventSink,
                                         public IEditorViewKeyInputEventSink,
                                         public IEditorViewSelectionChangeEventSink {
    CLASS(CodeSnippetTemplateSession, VessimarSessionBase)
public:
    explicit CodeSnippetTemplateSession(Ref<editor::CodeSnippet> codeSnippet) : codeSnippet(std::move(codeSnippet)) {}

    const VessimarSessionType& SessionType() const override { return VessimarSessionTypes::CodeSnippetTemplate; }

    const Ref<editor::CodeSnippet>& CodeSnippet() const { return codeSnippet; }
    /// Whether the lines take over the indent of the first.
    bool IsAutoIndentEnabled() const { return isAutoIndentEnabled; }
    void SetIsAutoIndentEnabled(bool value) { isAutoIndentEnabled = value; }
    /// Whether the text that it replaces is what called it.
    void SetIsInvokedFromShortcut(bool value) { isInvokedFromShortcut = value; }
    /// The field that is being filled in; null for none.
    const CodeSnippetDeclaration* ActiveDeclaration() const;

    using VessimarSessionBase::Open;
    /// In place of the selected text, without the indent of its first line.
    void Open(EditorView& newView);

    std::optional<Rect> Bounds() const override { return std::nullopt; }
    void Reposition() override {}
    bool ClosesOnLostFocus() const override { return false; }

    void NotifyDocumentTextChanging(Corvanta& corvanta, EditorSnapshotChangingEventArgs& arguments) override;
    void NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) override;
    void NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) override;
    void NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) override;

protected:
    void OnConstructed() override;
    bool CanOpenForReadOnlyTextRanges() const override { return false; }
    void OnOpened() override;
    void OnClosed(const ui::CancelableEventArgs& arguments) override;

private:
    struct Field {
        text::TextRange range;  // in the view's present text
        Ref<CodeSnippetFieldTag> tag;
    };
    using Notification = void (ICodeSnippetTemplateSessionEventSink::*)(CodeSnippetTemplateSession&);

    /// Answers false when the text cannot be changed.
    bool InsertTemplate();
    /// As they are tagged now.
    std::vector<Field> GetFields() const;
    /// The field at an offset, rather one that is no repetition.
    std::optional<Field> FindField(int32_t offset) const;
    std::optional<Field> FindActiveField() const;
    /// Where one can type; none in a repetition.
    std::optional<Field> FindPrimaryFieldAtCaret() const;
    void ActivateNextField(const Field& from, bool forward);
    void SetActiveDeclaration(const std::u16string& id, bool moveSelection);
    /// Writes the text of the active field into its repetitions, if it has changed.
    void UpdateRepetitions();
    void FollowChange(Corvanta& corvanta, const EditorSnapshotChangedEventArgs& arguments);
    /// Whether the user goes on outside of the snippet.
    bool IsMadeElsewhere(const text::TextChange& change, const Corvanta& corvanta) const;
    /// Tags that touch both take in what is written between them, but it belongs to one field. Mends the tags where needed.
    void KeepFieldsApart(const text::TextChange& change);
    /// The index of the field that takes in what replaces a range: rather the active one or, when that is being repeated,
    /// one of the others. The number of fields for none.
    size_t FindOwner(const text::TextRange& replaced, bool isRepeated) const;
    void TagFields();
    void GoToCommitOffset();
    void Notify(Notification notification);

    Ref<editor::CodeSnippet> codeSnippet;
    bool isAutoIndentEnabled = true;
    bool isInvokedFromShortcut = false;

    // While it is open
    text::TextSnapshotRange templateSnapshotRange;
    text::TextSnapshotOffset commitSnapshotOffset;
    std::vector<Field> fields;                   // as of the last change, in the order of the template
    Ref<text::TextSnapshot> snapshotBeforeUndo;  // while a step is undone or redone
    Ref<CodeSnippetFieldTag> activeField;
    std::map<std::u16string, std::u16string> repeatedTexts;  // what the repetitions of each field hold
    bool wasInActiveField = false;
};

}  // namespace veltramond::editor
