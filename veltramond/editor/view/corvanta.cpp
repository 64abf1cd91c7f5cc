/*
 * Sets up the editor control's helper objects and connects them with the platform's element
 * events. OnConstructed supplies the default settings, a document, the views and the keys, and the
 * template later supplies the host that displays the views. Changes of looks and styles meet in
 * InvalidateLineLayouts, which passes them on to the views. News from the views goes to the
 * listeners of the control's events, in some cases after the registered services. A key press
 * either asks for the menu or looks for a command among the bindings.
 */
#include "veltramond/editor/view/corvanta.h"

#include "veltramond/base/log.h"
#include "veltramond/editor/editing/default_key_bindings.h"
#include "veltramond/editor/editing/drag_drop_manager.h"
#include "veltramond/editor/editing/edit_action_base.h"
#include "veltramond/editor/editing/macro_recording.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/popups/element_transparency_manager.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/editor/search/incremental_search.h"
#include "veltramond/editor/view/automation/editor_automation_peers.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/editor_view_host.h"
#include "veltramond/editor/view/editor_view_manager.h"
#include "veltramond/editor/view/margins/editor_view_margin.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection_event_args.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/platform/windows/control_thread.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace veltramond::editor {

// The helpers receive the control while it is still being built, so their constructors cannot
// count on members declared after them. Work that needs a finished control waits for
// OnConstructed.
Corvanta::Corvanta()
    : thread(std::make_shared<platform::ControlThread>()),
      caretManager(std::make_unique<editor::CaretManager>(*this)),
      serviceManager(std::make_unique<editor::ServiceManager>(*this)),
      incrementalSearch(std::make_unique<editor::IncrementalSearch>(*this)),
      elementTransparencyManager(std::make_unique<editor::ElementTransparencyManager>()),
      vessimar(std::make_unique<VessimarManager>(*this)),
      dragDropManager(std::make_unique<editor::DragDropManager>(*this)),
      macroRecording(std::make_unique<editor::MacroRecording>(*this)),
      viewManager(std::make_unique<EditorViewManager>(*this)),
      userInterfaceUpdateTimer([this] { userInterfaceUpdate.Raise(*this, {}); }) {}

Corvanta::~Corvanta() {
    // Nobody could catch what a listener throws here.
    auto attempt = [](const auto& end) {
        // An exception that left the destructor would end the program. Each step is guarded
        // separately, so a failure in one view does not keep the others from leaving.
        try {
            end();
        } catch (...) {
            base::Log(u"The end of an editor", std::current_exception());
        }
    };
    // The helpers still exist here, because members are destroyed only after this body has run.
    attempt([&] { vessimar->CloseAllSessions(); });
    // An open menu, or whatever else is bound to a view, may keep it for longer.
    for (const auto& view : Views()) attempt([&] { view->LeaveControl(); });
}

void Corvanta::OnConstructed() {
    Control::OnConstructed();
    viewMarginFactories.push_back(Make<DefaultEditorViewMarginFactory>());
    SetSearchOptions(Make<EditorSearchOptions>());
    SetPrintSettings(Make<editor::PrintSettings>());
    SetAllowDrop(true);
    dragDropManager->Attach();
    // Null stands for a new, empty document, so there is one before the views are reset.
    SetDocument(nullptr);
    viewManager->ResetViews();
    // This call is virtual, so the keys of a derived control are added too. Made from the
    // constructor, it would not reach the override.
    ResetInputBindings();

    treeEvents.push_back(Loading().Subscribe([this](auto&, std::nullptr_t) {
        thread->FollowToWindow();
        // Loading can happen more than once, for example after a move to another place, and each
        // time the earlier subscription is replaced.
        AttachToHighlightingStyleRegistry();
        // Styles may have changed while the control did not listen.
        InvalidateLineLayouts(EditorViewInvalidationKinds::CaretProperties);
        CorrectText();
        RequestUserInterfaceUpdate();
    }));
    treeEvents.push_back(Unloaded().Subscribe([this](auto&, std::nullptr_t) {
        // After a move, the control may already stand in its new place when this event arrives.
        // The subscription made there must then survive, so it is dropped only when there is no
        // view around the control.
        bool wasOnlyMoved = View() != nullptr;
        if (!wasOnlyMoved) highlightingStyleRegistryChanged = {};
        vessimar->CloseAllSessions();
    }));
}

// Template

void Corvanta::OnApplyTemplate() {
    SetViewHost(GetTemplateChild<EditorViewHost>(u"PART_EditorViewHost"));
    UpdateVisualState();
}

void Corvanta::SetViewHost(Ref<EditorViewHost> value) {
    // The same host may come again, and taking its children away and giving them back would be
    // wasted work.
    if (viewHost == value) return;
    // The old host gives up the views before the new one takes them, since an element cannot have
    // two parents at once.
    if (viewHost) viewHost->UpdateViewVisualChildren(nullptr);
    viewHost = std::move(value);
    if (viewHost) viewHost->UpdateViewVisualChildren(viewManager.get());
}

void Corvanta::UpdateVisualState() {
    auto commonState = [&] {
        // The first state that applies wins: a disabled control shows as disabled even under the
        // pointer, and focus hides the pointer's state.
        if (!IsEnabled()) return u"Disabled";
        if (ActiveView() && ActiveView()->HasFocus()) return u"Focused";
        return isPointerOver ? u"PointerOver" : u"Normal";
    };
    platform::VisualStateManager::GoToState(*this, commonState(), true);
    platform::VisualStateManager::GoToState(*this, IsMultiLine() ? u"MultiLine" : u"SingleLine", false);
}

void Corvanta::SetIsPointerOver(bool value) {
    // The exchange returns the former value, so a repeated event does not touch the visual state.
    if (std::exchange(isPointerOver, value) != value) UpdateVisualState();
}

void Corvanta::OnPointerEntered(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerEntered(arguments);
    SetIsPointerOver(true);
}

void Corvanta::OnPointerExited(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerExited(arguments);
    SetIsPointerOver(false);
}

Ref<platform::AutomationPeer> Corvanta::OnCreateAutomationPeer() {
    return Make<CorvantaAutomationPeer>(*this);
}

// Styles

void Corvanta::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    if (change.property == IsEnabledProperty()) UpdateVisualState();
    // Text that has no style looks as the control says.
    static const platform::DependencyProperty* const textLooks[] = {
        &BackgroundProperty(), &ForegroundProperty(), &FontFamilyProperty(), &FontSizeProperty(),
        &FontWeightProperty(), &FontStyleProperty(),  &PaddingProperty()};
    // Properties are told apart by their addresses, which is why the list holds pointers.
    if (std::ranges::find(textLooks, &change.property) != std::end(textLooks)) {
        InvalidateLineLayouts(EditorViewInvalidationKinds::CaretProperties);
    }
}

Ref<editor::HighlightingStyleRegistry> Corvanta::HighlightingStyleRegistryResolved() const {
    auto own = HighlightingStyleRegistry();
    return own ? own : AmbientHighlightingStyleRegistry::Instance();
}

void Corvanta::OnHighlightingStyleRegistryChanged() {
    // Outside a window there is nothing to attach to yet; Loading will do it with whatever
    // registry is set by then.
    if (View()) AttachToHighlightingStyleRegistry();
    InvalidateLineLayouts(EditorViewInvalidationKinds::CaretProperties);
}

void Corvanta::AttachToHighlightingStyleRegistry() {
    // What a former window had queued went with it.
    isStyleUpdateQueued = false;
    // Assigning the new subscription ends the former one, so a registry that has been replaced is
    // no longer heard.
    highlightingStyleRegistryChanged = HighlightingStyleRegistryResolved()->Changed().Subscribe([this](auto&, auto&) {
        // Styles change in crowds: a whole theme, or all that a language brings.
        if (std::exchange(isStyleUpdateQueued, true)) return;
        // Only the first change of a burst gets here. If fifty styles change before the queued
        // call runs, the lines are invalidated once.
        RunLater([this] {
            // The flag is cleared before the work, so that a change which arrives during it can
            // queue another update.
            isStyleUpdateQueued = false;
            InvalidateLineLayouts(EditorViewInvalidationKinds::CaretProperties);
        });
    });
}

// Views

std::vector<Ref<EditorView>> Corvanta::Views() const {
    return viewManager->Views();
}

void Corvanta::InvalidateLineLayouts(EditorViewInvalidationKinds kinds) {
    // The order matters: the views renew their default font properties first, then the carets are
    // invalidated, and last the lines, which are laid out with the new values.
    if (Has(kinds, EditorViewInvalidationKinds::CaretProperties)) {
        // Carets stand out from the background, which the views know.
        for (const auto& view : Views()) view->InvalidateDefaultFontProperties();
        caretManager->Invalidate();
    }
    for (const auto& view : Views()) view->InvalidateLineLayout(kinds);
}

void Corvanta::SetViewMarginFactories(std::vector<Ref<IEditorViewMarginFactory>> value) {
    viewMarginFactories = std::move(value);
    for (const auto& view : Views()) view->InitializeMargins();
}

void Corvanta::OnActiveViewChanged(const EditorViewChangedEventArgs& arguments) {
    // Registered services hear of the change before the listeners of the event do.
    for (const auto& sink : serviceManager->GetServices<IActiveEditorViewChangeEventSink>()) {
        sink->NotifyActiveEditorViewChanged(*this, arguments.oldValue, arguments.newValue);
    }
    activeViewChanged.Raise(*this, arguments);
}

void Corvanta::OnViewOpened(TextView& view) {
    // Services are attached first, so that a handler of ViewOpened finds them in place. The view
    // may also be a printed page, hence the more general type.
    serviceManager->NotifyViewAttached(view);
    viewOpened.Raise(*this, {view});
}

void Corvanta::OnViewClosed(TextView& view) {
    serviceManager->NotifyViewDetached(view);
    viewClosed.Raise(*this, {view});
}

void Corvanta::OnViewSelectionChanged(const EditorViewSelectionEventArgs& arguments) {
    RequestUserInterfaceUpdate();
    viewSelectionChanged.Raise(*this, arguments);
}

void Corvanta::RequestUserInterfaceUpdate() {
    constexpr int Delay = 1000;  // milliseconds
    // Every further change calls Start again, so the event is meant for the pause after a burst of
    // typing, not for each letter.
    if (View()) userInterfaceUpdateTimer.Start(Delay);
}

void Corvanta::OnViewActionExecuting(EditActionEventArgs& arguments) {
    viewActionExecuting.Raise(*this, arguments);
}

// Keys

void Corvanta::ResetInputBindings() {
    // The whole list is replaced, and bindings added earlier are lost. This is why overrides must
    // call their base before they add their own.
    inputBindings = CreateDefaultKeyBindings(HasSearchOverlayPaneKeyBindings());
}

Ref<platform::ICommand> Corvanta::FindCommandFromKeyBinding(platform::VirtualKeyModifiers modifiers,
                                                            platform::VirtualKey key) const {
    // Searching from the end lets later bindings win. The modifiers must match exactly, so a
    // binding for Ctrl+Z does not answer to Ctrl+Shift+Z.
    for (const auto& binding : std::views::reverse(inputBindings)) {
        if (binding.Key() == key && binding.Modifiers() == modifiers) return binding.Command();
    }
    return nullptr;
}

bool Corvanta::ExecuteKeyBinding(platform::VirtualKey key) {
    auto command = FindCommandFromKeyBinding(ui::Keyboard::ModifierKeys(), key);
    if (!command) return false;
    auto view = ActiveView();
    // Edit actions run through the view instead of their own Execute, and its answer decides
    // whether the key counts as used.
    if (auto action = base::As<EditActionBase>(command)) return view->ExecuteEditAction(*action);
    // A command that cannot run now leaves the key unhandled, so that others may still use it.
    if (!command->CanExecute(Value(view))) return false;
    command->Execute(Value(view));
    return true;
}

/// Many keyboards have no key of its own for the menu.
static bool IsMenuKey(platform::VirtualKey key) {
    using enum platform::VirtualKey;
    // F10 needs Shift and no other modifier, while the menu key counts whatever else is held.
    return key == Application || (key == F10 && ui::Keyboard::ModifierKeys() == platform::VirtualKeyModifiers::Shift);
}

void Corvanta::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    if (!arguments.Handled()) {
        bool asksForMenu = IsMenuKey(arguments.Key());
        // A menu key is not looked up in the bindings, even when no menu opens. The null hit
        // places the menu at the caret. The key is marked as handled only if something was done.
        arguments.SetHandled(asksForMenu ? RequestMenu(*this, nullptr) : ExecuteKeyBinding(arguments.Key()));
    }
    // The base runs in either case and can see from the arguments whether the key has been used.
    Control::OnKeyDown(arguments);
}

}  // namespace veltramond::editor
