/*
 * Listens to the window while its view has the focus. A received character becomes text in
 * OnCharacterReceived and goes to ProcessTyping, which offers it to the incremental search, then
 * to the services, and finally types it. Beside that path, the other subscriptions keep the window
 * informed of the caret's place and of whether text is wanted, and show its composition in the
 * view. The handlers hold this object by pointer, so Detach has to come before its end.
 */
#include "veltramond/editor/view/selection/editor_view_text_input.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/search/incremental_search.h"
#include "veltramond/editor/view/adornments/text_composition_adornment.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/input/keyboard.h"

namespace veltramond::editor {

void EditorViewTextInput::Attach() {
    // Attaching twice would otherwise leave two handlers, and each character would be typed twice.
    // The view has to be in a window here, unlike in the methods below.
    Detach();
    subscriptions.push_back(view.View()->CoreWindow().CharacterReceived().Subscribe(
        [this](platform::CoreWindow&, platform::CharacterReceivedEventArgs& arguments) {
            if (!arguments.Handled()) OnCharacterReceived(arguments.KeyCode());
            // This also holds for characters that are left out as commands or control characters:
            // nobody behind this handler gets them.
            arguments.SetHandled(true);
        }));
    subscriptions.push_back(
        view.View()->CoreWindow().CompositionChanged().Subscribe([this](auto&, auto&) { ShowComposition(); }));
    subscriptions.push_back(view.SelectionChanged().Subscribe([this](auto&, auto&) {
        ShowComposition();
        UpdateCaretArea();
    }));
    subscriptions.push_back(view.TextAreaLayout().Subscribe([this](auto&, auto&) { UpdateCaretArea(); }));
    subscriptions.push_back(
        view.Corvanta().DocumentIsReadOnlyChanged().Subscribe([this](auto&, auto&) { UpdateRefusal(); }));
    subscriptions.push_back(
        view.Corvanta().ViewIsIncrementalSearchActiveChanged().Subscribe([this](auto&, auto&) { UpdateRefusal(); }));
    // The events only tell of changes, so the present state is reported once at the start.
    UpdateCaretArea();
    UpdateRefusal();
}

// The view may leave its window before it hears that the focus has gone.

void EditorViewTextInput::UpdateRefusal() {
    bool takesText = !view.Corvanta().IsDocumentReadOnly() || view.Corvanta().IncrementalSearch().IsActiveIn(view);
    // The refusal is an object to hold on to; a null pointer lets go of it, as Detach does.
    refusal = takesText || !view.View() ? nullptr : view.View()->CoreWindow().RefuseText();
}

void EditorViewTextInput::ShowComposition() {
    if (view.View()) view.CompositionTagger().Show(view.View()->CoreWindow().Composition());
}

void EditorViewTextInput::UpdateCaretArea() {
    if (!view.View()) return;
    auto bounds = view.GetCharacterBounds(view.Selection().CaretPosition());
    // Without a valid vertical place for the caret, the window keeps the area it was last told.
    if (!bounds.IsYValid()) return;
    Rect place = view.TransformFromTextArea(bounds.rect);
    view.View()->CoreWindow().SetCaretArea(view.TransformToVisual(nullptr).TransformBounds(place));
}

void EditorViewTextInput::OnCharacterReceived(char32_t character) {
    TextCompositionEventArgs arguments;
    // A character beyond U+FFFF becomes two units here: U+1F600 is D83D and DE00. A control
    // character is a single unit, so looking at the first one is enough.
    base::AppendCodePoint(arguments.text, character);
    // Control and the space bar are a command.
    bool isCommand = character == U' ' && ui::Keyboard::IsKeyDown(platform::VirtualKey::Control);
    if (!isCommand && !base::IsControl(arguments.text.front())) ProcessTyping(arguments);
}

void EditorViewTextInput::ProcessTyping(TextCompositionEventArgs& arguments) {
    if (view.Corvanta().IncrementalSearch().ProcessTyping(view, arguments.text)) arguments.handled = true;
    for (const auto& sink : view.Corvanta().ServiceManager().GetServices<IEditorViewTextInputEventSink>(&view)) {
        // Asked before each service, so that none gets what the search or an earlier service has
        // taken.
        if (arguments.handled) return;
        sink->NotifyTextInput(view, arguments);
    }
    // A service may have changed the text in the arguments, even to nothing, so it is tested again
    // before it reaches the document.
    if (arguments.handled || arguments.text.empty() || base::IsControl(arguments.text.front())) return;
    arguments.handled = true;
    view.TextChangeActions().PerformTyping(arguments.text);
}

}  // namespace veltramond::editor
