#pragma once

#include "veltramond/editor/popups/code_snippet.h"
#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/text_view_tagging.h"
#include "veltramond/text/model/text_snapshot_range.h"

namespace veltramond::editor {

class CodeSnippetSelectionSession;

class ICodeSnippetProvider {
    INTERFACE(ICodeSnippetProvider)
public:
    virtual ~ICodeSnippetProvider() = default;
    /// All that it offers; null for nothing.
    virtual const Ref<CodeSnippetFolder>& RootFolder() const = 0;
    /// Whether the case of letters matters in shortcuts.
    virtual bool IsCaseSensitive() const = 0;
    /// Lets the user choose a snippet for one purpose. Answers false when there is none.
    virtual bool RequestSelectionSession(EditorView& view, CodeSnippetTypes snippetType) = 0;
    /// Puts a snippet in place of the selected text.
    virtual bool RequestTemplateSession(EditorView& view, const Ref<CodeSnippet>& codeSnippet) = 0;
};

/// Offers a folder of snippets in all documents of a language. A shortcut and the Tab key insert one:
///
///     auto provider = Make<CodeSnippetProvider>(u"Snippets");
///     provider->SetRootFolder(folder);
///     language->RegisterService<ICodeSnippetProvider>(provider);
class CodeSnippetProvider : public PopupProviderBase<ICodeSnippetProvider>,
                            public IEditorViewKeyInputEventSink,
                            public ITextViewLifecycleEventSink,
                            public ITextViewTaggerProvider {
    CLASS(CodeSnippetProvider, PopupProviderBase<ICodeSnippetProvider>)
public:
    CodeSnippetProvider() = default;
    explicit CodeSnippetProvider(std::u16string key, std::vector<text::Ordering> orderings = {})
        : PopupProviderBase(std::move(key), std::move(orderings)) {}

    const Ref<CodeSnippetFolder>& RootFolder() const override { return rootFolder; }
    void SetRootFolder(Ref<CodeSnippetFolder> value) { rootFolder = std::move(value); }
    bool IsCaseSensitive() const override { return isCaseSensitive; }
    void SetIsCaseSensitive(bool value) { isCaseSensitive = value; }

    bool RequestSelectionSession(EditorView& view, CodeSnippetTypes snippetType) override;
    bool RequestTemplateSession(EditorView& view, const Ref<CodeSnippet>& codeSnippet) override;
    /// Puts the snippet in place of the shortcut that ends at the caret. Answers false when there is none.
    bool CheckForShortcut(EditorView& view);

    void NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) override;
    void NotifyViewAttached(EditorView&) override {}
    void NotifyViewDetached(EditorView& view) override;
    std::vector<const Type*> TagTypes() const override;
    Ref<text::Tagger> GetTagger(const Type& tagType, TextView& view) const override;

protected:
    /// The word that ends at an offset; deleted when none does.
    virtual text::TextSnapshotRange GetPossibleShortcutSnapshotRange(const text::TextSnapshotOffset& snapshotOffset) const;
    virtual Ref<CodeSnippetSelectionSession> CreateSelectionSession(const Ref<CodeSnippetFolder>& folder,
                                                                    CodeSnippetTypes snippetType);

private:
    Ref<CodeSnippetFolder> rootFolder;
    bool isCaseSensitive = true;
};

}  // namespace veltramond::editor
