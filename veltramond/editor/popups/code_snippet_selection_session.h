#pragma once

#include "veltramond/editor/popups/code_snippet.h"
#include "veltramond/editor/popups/vessimar_session.h"

#include <memory>

namespace veltramond::editor {

class CompletionSession;
class IContentProvider;
class SessionPopup;
class VessimarCodeSnippetSelector;

/// Lets the user look for a snippet: a line with the way through the folders, and below it a list of what is in the last
/// one. What is typed narrows the list and never reaches the text; Backspace leads back.
class CodeSnippetSelectionSession : public VessimarSessionBase {
    CLASS(CodeSnippetSelectionSession, VessimarSessionBase)
public:
    /// The label stands in front of the way.
    CodeSnippetSelectionSession(Ref<CodeSnippetFolder> rootFolder, std::u16string label);
    ~CodeSnippetSelectionSession() override;

    const VessimarSessionType& SessionType() const override { return VessimarSessionTypes::CodeSnippetSelection; }
    const Ref<CodeSnippetFolder>& RootFolder() const { return rootFolder; }
    const std::u16string& Label() const { return label; }

    using VessimarSessionBase::Open;
    void Open(EditorView& newView);

    // The folders from the first to the one that is shown
    const std::vector<Ref<CodeSnippetFolder>>& FolderStack() const { return folderStack; }
    void PushFolder(const Ref<CodeSnippetFolder>& folder);
    void PopFolder();

    const std::u16string& InputText() const { return inputText; }
    void SetInputText(std::u16string value);
    /// With nothing typed, back to the folder before.
    void BackspaceInputText();
    /// Closes, and puts the snippet into the text.
    void ActivateCodeSnippet(const Ref<CodeSnippetMetadata>& metadata);

    /// Where the typed text stands, in the view's coordinates.
    std::optional<Rect> FindInputTextPlace() const;
    std::optional<Rect> Bounds() const override;
    void Reposition() override;
    bool ClosesOnLostFocus() const override { return true; }

protected:
    bool CanOpenForReadOnlyTextRanges() const override { return false; }
    void OnOpened() override;
    void OnClosed(const ui::CancelableEventArgs& arguments) override;

    /// What the tip beside the list says of a snippet; null for nothing.
    virtual Ref<IContentProvider> CreateDescriptionProvider(const CodeSnippetMetadata& metadata) const;
    virtual void OnCompletionSessionInitializing(CompletionSession& session);

private:
    class List;

    void ShowFolder();

    Ref<CodeSnippetFolder> rootFolder;
    std::u16string label;

    // While it is open
    std::vector<Ref<CodeSnippetFolder>> folderStack;
    std::u16string inputText;
    Ref<VessimarCodeSnippetSelector> selector;
    std::shared_ptr<SessionPopup> popup;
    Ref<List> list;
};

}  // namespace veltramond::editor
