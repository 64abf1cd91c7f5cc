#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/editor/popups/tip_session.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/properties/command.h"

#include <functional>
#include <optional>

namespace veltramond::editor {

class VessimarParameterInfo;

/// One way to call something.
class SignatureItem : public Object {
    CLASS(SignatureItem, Object)
public:
    explicit SignatureItem(Ref<IContentProvider> contentProvider, Value tag = {})
        : contentProvider(std::move(contentProvider)), tag(std::move(tag)) {}

    const Ref<IContentProvider>& ContentProvider() const { return contentProvider; }
    void SetContentProvider(Ref<IContentProvider> value) { contentProvider = std::move(value); }
    const Value& Tag() const { return tag; }
    void SetTag(Value value) { tag = std::move(value); }

private:
    Ref<IContentProvider> contentProvider;
    Value tag;
};

using SignatureItemCollection = base::ObservableCollection<Ref<SignatureItem>>;

/// Shows what to write between the parentheses of a call, while somebody writes it: one signature at a time, with the arrow
/// keys for the others. The language that opened it marks the current parameter, and closes it when the caret leaves the
/// call.
class ParameterInfoSession : public TipSessionBase,
                             public IEditorViewKeyInputEventSink,
                             public IEditorViewPointerInputEventSink,
                             public IEditorViewSelectionChangeEventSink {
    CLASS(ParameterInfoSession, TipSessionBase)
public:
    const VessimarSessionType& SessionType() const override { return VessimarSessionTypes::ParameterInfo; }

    SignatureItemCollection& Items() { return *items; }
    /// The signature that is shown. The first one, unless there is another.
    const Ref<SignatureItem>& Selection() const { return selection; }
    void SetSelection(Ref<SignatureItem> value);
    PlainEvent& SelectionChanged() { return selectionChanged; }
    /// Whether the user has chosen one since the session opened.
    bool HasSelectionChanged() const { return hasSelectionChanged; }
    /// Counted from 1; 0 for none.
    int DisplaySelectedIndex() const { return items->IndexOf(selection) + 1; }
    /// From the last to the first, and back.
    void SelectNext() { SelectNeighbour(1); }
    void SelectPrevious() { SelectNeighbour(-1); }
    bool IsArrowKeySelectionEnabled() const { return isArrowKeySelectionEnabled; }
    void SetIsArrowKeySelectionEnabled(bool value) { isArrowKeySelectionEnabled = value; }

    /// Marks the current parameter in each signature whose content is an IParameterizedContentProvider. The function says
    /// which one that is, for signatures differ.
    void MarkParameters(const std::function<std::optional<int>(const SignatureItem&)>& findIndex);
    /// The items have something else to show.
    void Refresh();

    void NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) override;
    void NotifyPointerPressed(EditorView& view, const ui::InputPointerButtonEventArgs& arguments) override;
    void NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) override;

protected:
    void OnConstructed() override;
    Ref<platform::ContentControl> CreatePopupContent() override;
    Rect TextPlacementRectangle() const override { return GetTextRangeBasedPlacementRectangle(true); }
    void OnOpened() override;
    virtual void OnSelectionChanged() { selectionChanged.Raise(*this, {}); }

private:
    void SelectNeighbour(int distance);
    void UpdateContent();

    Ref<SignatureItemCollection> items = Make<SignatureItemCollection>();
    Ref<SignatureItem> selection;
    bool hasSelectionChanged = false;
    bool isArrowKeySelectionEnabled = true;
    PlainEvent selectionChanged;
};

/// The control in the popup of a parameter info session: the signature, and where there are several, which one it is.
class VessimarParameterInfo final : public platform::ContentControl {
    CLASS(VessimarParameterInfo, platform::ContentControl)
public:
    /// "2 of 3"
    READ_ONLY_PROPERTY(std::u16string, SelectionText)
    READ_ONLY_PROPERTY(bool, IsSelectionPanelVisible)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, SelectNextCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, SelectPreviousCommand)

    VessimarParameterInfo() = default;
    explicit VessimarParameterInfo(const Ref<ParameterInfoSession>& session) : session(session) {}
    void UpdateSelection();

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    WeakRef<ParameterInfoSession> session;  // the session owns the control
};

}  // namespace veltramond::editor
