#pragma once

#include "veltramond/base/notify.h"
#include "veltramond/editor/names.h"
#include "veltramond/text/model/service_locator.h"
#include "veltramond/text/model/text_snapshot_range.h"
#include "veltramond/ui/data/event_args.h"

#include <optional>
#include <string_view>

namespace veltramond::editor {

class EditorView;

/// A kind of popup session. There is one object per kind, alive as long as the process, and kinds are compared by it.
class VessimarSessionType {
public:
    constexpr explicit VessimarSessionType(std::u16string_view key, bool areMultipleSessionsAllowed = false)
        : key(key), areMultipleSessionsAllowed(areMultipleSessionsAllowed) {}
    VessimarSessionType(const VessimarSessionType&) = delete;

    std::u16string_view Key() const { return key; }
    /// Otherwise a new session closes the one before.
    bool AreMultipleSessionsAllowed() const { return areMultipleSessionsAllowed; }

    friend bool operator==(const VessimarSessionType& left, const VessimarSessionType& right) { return &left == &right; }

private:
    std::u16string_view key;
    bool areMultipleSessionsAllowed;
};

class VessimarSessionTypes {
public:
    static constexpr VessimarSessionType Completion{u"Completion"};
    static constexpr VessimarSessionType CompletionDescriptionTip{u"CompletionDescriptionTip"};
    static constexpr VessimarSessionType CodeSnippetSelection{u"CodeSnippetSelection"};
    static constexpr VessimarSessionType CodeSnippetTemplate{u"CodeSnippetTemplate"};
    static constexpr VessimarSessionType ParameterInfo{u"ParameterInfo"};
    static constexpr VessimarSessionType QuickInfo{u"QuickInfo"};
    static constexpr VessimarSessionType SmartTag{u"SmartTag"};
};

/// Something that helps the user at a place of the text for a while, mostly in a popup: a list, a tip, the fields of a
/// template. Open sessions belong to the control, and know their view weakly. One that has closed may open again.
///
/// While it is open, the services that it has registered with itself take part in the view's work, before those of the
/// language and before those of sessions that opened earlier. So it gets keys, text and news of the selection: it implements
/// the event sinks that it needs, and registers itself for them.
class VessimarSessionBase : public text::ServiceLocator, public base::INotifyPropertyChanged {
    CLASS(VessimarSessionBase, text::ServiceLocator)
public:
    using PlainEvent = base::Event<VessimarSessionBase&, const base::EventArgs&>;
    using ClosedEvent = base::Event<VessimarSessionBase&, const ui::CancelableEventArgs&>;

    virtual const VessimarSessionType& SessionType() const = 0;

    bool IsOpen() const { return isOpen; }
    /// Does nothing where the text is read-only and the session wants to change it. An error while it opens closes it again,
    /// and reaches the caller. An open session is an InvalidOperationException.
    void Open(EditorView& newView, const text::TextRange& textRange);
    /// Cancelled, unless the session has done what it was there for.
    void Close(bool cancelled);
    PlainEvent& Opened() { return opened; }
    /// The arguments say whether the session was cancelled. View and range are still known.
    ClosedEvent& Closed() { return closed; }

    /// Null while the session is closed.
    Ref<EditorView> View() const { return view.lock(); }
    /// The text that it is about, as it was when the session opened. Deleted while the session is closed.
    const text::TextSnapshotRange& SnapshotRange() const { return snapshotRange; }

    /// Where its popup stands, in the view's coordinates.
    virtual std::optional<Rect> Bounds() const = 0;
    /// Puts the popup where it belongs now.
    virtual void Reposition() = 0;
    /// Whether the session ends when the focus leaves its view, and the popups around that.
    virtual bool ClosesOnLostFocus() const = 0;

    INotifyPropertyChanged::Event& PropertyChanged() override { return propertyChanged; }

protected:
    virtual bool CanOpenForReadOnlyTextRanges() const { return true; }
    /// Overrides show themselves, and call this when they are there. Whoever hears of something on the way may close the
    /// session: after each call into foreign code, they ask whether it is still open.
    virtual void OnOpened();
    /// Overrides clean up, and call this at the end.
    virtual void OnClosed(const ui::CancelableEventArgs& arguments);
    virtual void OnPropertyChanged(std::u16string_view name);

    /// The text of the session, in the view's coordinates; Empty when it is out of view. Popups that follow the caret take
    /// its line.
    Rect GetTextRangeBasedPlacementRectangle(bool adjustAroundCaretLine) const;

private:
    bool isOpen = false;
    WeakRef<EditorView> view;
    text::TextSnapshotRange snapshotRange;
    PlainEvent opened;
    ClosedEvent closed;
    INotifyPropertyChanged::Event propertyChanged;
};

}  // namespace veltramond::editor
