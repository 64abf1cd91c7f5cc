#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

#include <optional>

namespace veltramond::editor {

// These ask the providers of the document's language, one after another, until one opens something.

/// An action for languages with a provider of that type. One that leads to an edit needs a document that can be edited.
template <class Provider, bool NeedsWritableDocument>
class RequestVessimarActionBase : public EditActionBase {
    CLASS(RequestVessimarActionBase, EditActionBase)
public:
    using EditActionBase::CanExecute;
    using EditActionBase::Execute;
    bool CanExecute(EditorView& view) const override;
    void Execute(EditorView& view) override;

protected:
    virtual bool Request(EditorView& view, Provider& provider) = 0;
};

class ICodeSnippetProvider;
class ICompletionProvider;
class IParameterInfoProvider;
class IQuickInfoProvider;

#define REQUEST_ACTION(Name, Provider, NeedsWritableDocument)                                                       \
    class RequestVessimar##Name##Action final : public RequestVessimarActionBase<Provider, NeedsWritableDocument> { \
        CLASS(RequestVessimar##Name##Action, EditActionBase)                                                        \
    protected:                                                                                                      \
        bool Request(EditorView& view, Provider& provider) override;                                                \
    };

/// Completes the word at the caret, with a list where several things fit.
REQUEST_ACTION(AutoComplete, ICompletionProvider, true)
/// Always opens the list.
REQUEST_ACTION(CompletionSession, ICompletionProvider, true)
REQUEST_ACTION(InsertSnippetSession, ICodeSnippetProvider, true)
REQUEST_ACTION(SurroundWithSession, ICodeSnippetProvider, true)
REQUEST_ACTION(ParameterInfoSession, IParameterInfoProvider, false)
#undef REQUEST_ACTION

class RequestVessimarQuickInfoSessionAction final : public RequestVessimarActionBase<IQuickInfoProvider, false> {
    CLASS(RequestVessimarQuickInfoSessionAction, EditActionBase)
public:
    /// What to explain; without one, what is at the caret.
    std::optional<int32_t> TargetOffset() const { return targetOffset; }
    void SetTargetOffset(std::optional<int32_t> value) { targetOffset = value; }

protected:
    bool Request(EditorView& view, IQuickInfoProvider& provider) override;

private:
    std::optional<int32_t> targetOffset;
};

}  // namespace veltramond::editor
