#pragma once

#include "veltramond/editor/names.h"

namespace veltramond::platform {
class KeyRoutedEventArgs;
}
namespace veltramond::ui {
class InputPointerButtonEventArgs;
class InputPointerEventArgs;
class InputPointerWheelEventArgs;
}  // namespace veltramond::ui

namespace veltramond::editor {

class Corvanta;
class EditorView;
struct EditorSnapshotChangedEventArgs;
struct EditorSnapshotChangingEventArgs;
struct EditorViewSelectionEventArgs;
struct TextCompositionEventArgs;

// What services of a language, and open popups, can take part in. A view offers its input to each sink in turn, before it
// acts itself; the first that marks the event as handled ends that. A service implements as many of these as it needs.

class IEditorViewKeyInputEventSink {
    INTERFACE(IEditorViewKeyInputEventSink)
public:
    virtual ~IEditorViewKeyInputEventSink() = default;
    virtual void NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) = 0;
    virtual void NotifyKeyUp(EditorView& /*view*/, platform::KeyRoutedEventArgs& /*arguments*/) {}
};

class IEditorViewTextInputEventSink {
    INTERFACE(IEditorViewTextInputEventSink)
public:
    virtual ~IEditorViewTextInputEventSink() = default;
    /// Before the text is inserted.
    virtual void NotifyTextInput(EditorView& view, TextCompositionEventArgs& arguments) = 0;
};

class IEditorViewPointerInputEventSink {
    INTERFACE(IEditorViewPointerInputEventSink)
public:
    virtual ~IEditorViewPointerInputEventSink() = default;
    virtual void NotifyPointerEntered(EditorView&, const ui::InputPointerEventArgs&) {}
    virtual void NotifyPointerExited(EditorView&, const ui::InputPointerEventArgs&) {}
    virtual void NotifyPointerMoved(EditorView&, const ui::InputPointerEventArgs&) {}
    /// The pointer has rested for a while.
    virtual void NotifyPointerHovered(EditorView&, const ui::InputPointerEventArgs&) {}
    virtual void NotifyPointerPressed(EditorView&, const ui::InputPointerButtonEventArgs&) {}
    /// After the view itself, unlike all others.
    virtual void NotifyPointerReleased(EditorView&, const ui::InputPointerButtonEventArgs&) {}
    virtual void NotifyPointerWheel(EditorView&, const ui::InputPointerWheelEventArgs&) {}
};

class IEditorDocumentTextChangeEventSink {
    INTERFACE(IEditorDocumentTextChangeEventSink)
public:
    virtual ~IEditorDocumentTextChangeEventSink() = default;
    virtual void NotifyDocumentTextChanging(Corvanta&, EditorSnapshotChangingEventArgs&) {}
    /// The views show the new text already.
    virtual void NotifyDocumentTextChanged(Corvanta&, EditorSnapshotChangedEventArgs&) {}
};

class IEditorViewSelectionChangeEventSink {
    INTERFACE(IEditorViewSelectionChangeEventSink)
public:
    virtual ~IEditorViewSelectionChangeEventSink() = default;
    virtual void NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) = 0;
};

class IActiveEditorViewChangeEventSink {
    INTERFACE(IActiveEditorViewChangeEventSink)
public:
    virtual ~IActiveEditorViewChangeEventSink() = default;
    virtual void NotifyActiveEditorViewChanged(Corvanta& corvanta, const Ref<EditorView>& oldView,
                                               const Ref<EditorView>& newView) = 0;
};

/// Told of each view that a language serves, from the moment that both are there until one goes.
class ITextViewLifecycleEventSink {
    INTERFACE(ITextViewLifecycleEventSink)
public:
    virtual ~ITextViewLifecycleEventSink() = default;
    virtual void NotifyViewAttached(EditorView& view) = 0;
    virtual void NotifyViewDetached(EditorView& view) = 0;
};

}  // namespace veltramond::editor
