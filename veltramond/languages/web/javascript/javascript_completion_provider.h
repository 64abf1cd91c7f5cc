#pragma once

#include "veltramond/editor/popups/popup_providers.h"

namespace veltramond::languages::javascript {

/// Offers the names that the text uses, and the keywords.
class JavaScriptCompletionProvider final : public editor::CompletionProviderBase {
    CLASS(JavaScriptCompletionProvider, editor::CompletionProviderBase)
public:
    JavaScriptCompletionProvider() : PopupProviderBase(u"JavaScript") {}

    bool RequestSession(editor::EditorView& view, bool canCommitWithoutPopup) override;
};

}  // namespace veltramond::languages::javascript
