#pragma once

#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/text/model/text_range.h"

#include <memory>
#include <optional>
#include <vector>

namespace veltramond::editor {

class SignatureItem;

/// A call that the caret is in, as a language knows it.
class CallAtCaret {
public:
    virtual ~CallAtCaret() = default;
    /// Where the tip stands. Its start tells one call from another.
    virtual text::TextRange TextRange() const = 0;
    /// None when nothing is known about what is called.
    virtual std::vector<Ref<SignatureItem>> FindSignatures(EditorView& view) const = 0;
    /// Which parameter of a signature the caret's argument is for.
    virtual std::optional<int> FindParameter(const SignatureItem& signature) const = 0;
};

/// The base of those who show the parameters of a call while it is typed. The tip opens with the call, marks the parameter
/// of the argument that the caret is in, and goes when the call is left. Subclasses find the call.
class CaretParameterInfoProvider : public ParameterInfoProviderBase,
                                   public IEditorDocumentTextChangeEventSink,
                                   public IEditorViewSelectionChangeEventSink {
    CLASS(CaretParameterInfoProvider, ParameterInfoProviderBase)
public:
    bool RequestSession(EditorView& view) override;
    void NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) override;
    void NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) override;

protected:
    using ParameterInfoProviderBase::ParameterInfoProviderBase;

    /// Null when there is none around the caret.
    virtual std::unique_ptr<CallAtCaret> FindCall(EditorView& view) const = 0;
    /// Whether the sign that was just typed begins the arguments of a call, or the next one behind a comma.
    virtual bool BeginsArgument(EditorView& view, char16_t typed) const;
};

}  // namespace veltramond::editor
