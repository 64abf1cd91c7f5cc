#pragma once

#include "veltramond/editor/view/editor_event_args.h"

#include <memory>
#include <vector>

namespace veltramond::editor {

class EditorView;

/// Hands on to a view what is typed while it has the focus. Services of the language are asked first. Part of its view.
class EditorViewTextInput {
public:
    explicit EditorViewTextInput(EditorView& view) : view(view) {}

    void Attach();
    void Detach() {
        subscriptions.clear();
        refusal.reset();
    }
    void ProcessTyping(TextCompositionEventArgs& arguments);

private:
    void OnCharacterReceived(char32_t character);
    /// In text that nobody can change, only a search takes what an input method composes.
    void UpdateRefusal();
    /// Of an input method, at the carets
    void ShowComposition();
    /// Input methods show what they offer beside the caret.
    void UpdateCaretArea();

    EditorView& view;
    std::vector<Subscription> subscriptions;  // while the view has the focus
    std::shared_ptr<const void> refusal;
};

}  // namespace veltramond::editor
