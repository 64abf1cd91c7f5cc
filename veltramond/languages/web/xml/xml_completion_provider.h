#pragma once

#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/editor_event_sinks.h"

namespace veltramond::languages::xml {

/// Offers what can stand between tags: the end tag that is missing, a comment, a section of plain text. The list opens with
/// "<", and never takes the place of a name that was typed.
class XmlCompletionProvider final : public editor::CompletionProviderBase,
                                    public editor::IEditorDocumentTextChangeEventSink {
    CLASS(XmlCompletionProvider, editor::CompletionProviderBase)
public:
    XmlCompletionProvider() : PopupProviderBase(u"XML") {}

    bool RequestSession(editor::EditorView& view, bool canCommitWithoutPopup) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;
};

}  // namespace veltramond::languages::xml
