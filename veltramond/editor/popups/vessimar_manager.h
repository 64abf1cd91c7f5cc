#pragma once

#include "veltramond/editor/popups/vessimar_session.h"
#include "veltramond/text/model/observable_collection.h"

namespace veltramond::platform {
class UIElement;
}

namespace veltramond::editor {

class Corvanta;

/// The open sessions of a control, in the order of their opening. A new one first closes others of its type.
class VessimarSessionCollection final : public text::SimpleObservableCollection<Ref<VessimarSessionBase>> {
public:
    using SimpleObservableCollection::Contains;
    using SimpleObservableCollection::IndexOf;

    // The first session of a type
    int32_t IndexOf(const VessimarSessionType& sessionType) const;
    bool Contains(const VessimarSessionType& sessionType) const { return IndexOf(sessionType) >= 0; }
    /// Null when there is none.
    Ref<VessimarSessionBase> Find(const VessimarSessionType& sessionType) const;

    // The last session goes first. Each is cancelled.
    void CloseAllSessions();
    void CloseSessionsExcept(const VessimarSessionType& sessionType, const Ref<VessimarSessionBase>& sessionToKeep);
    void RepositionAll();

protected:
    void OnItemAdded(int32_t index, const Ref<VessimarSessionBase>& session) override;
};

/// Knows what popup sessions a control has open, and closes them when the user turns to something else. Part of its control.
class VessimarManager {
public:
    explicit VessimarManager(Corvanta& corvanta);
    VessimarManager(const VessimarManager&) = delete;

    VessimarSessionCollection& Sessions() { return sessions; }
    void CloseAllSessions() { sessions.CloseAllSessions(); }
    void CloseSessions(const VessimarSessionType& sessionType) { sessions.CloseSessionsExcept(sessionType, nullptr); }
    /// The view is about to go.
    void CloseSessions(const EditorView& view);
    void RepositionAll() { sessions.RepositionAll(); }

private:
    void OnSessionsChanged();
    /// Listens to the element that has the focus, as long as a session depends on that.
    void FollowFocus();
    void OnLostFocus();

    Corvanta& corvanta;
    VessimarSessionCollection sessions;
    std::vector<Subscription> sessionEvents;
    WeakRef<platform::UIElement> focusedElement;
    Subscription lostFocus;
};

}  // namespace veltramond::editor
