#pragma once

#include "veltramond/editor/popups/vessimar_session.h"
#include "veltramond/text/model/change_event_args.h"

#include <vector>

namespace veltramond::platform {
class UIElement;
}

namespace veltramond::editor {

class Corvanta;

/// The open sessions of a control, in the order of their opening. A new one first closes others of its type. Sessions join
/// and leave by opening and closing, which the handlers of both events may make them do as well.
class VessimarSessionCollection {
public:
    using Session = Ref<VessimarSessionBase>;
    using Event = base::Event<VessimarSessionCollection&, const text::CollectionChangeEventArgs<Session>&>;

    int32_t Count() const { return static_cast<int32_t>(sessions.size()); }
    const Session& operator[](int32_t index) const { return sessions.at(static_cast<size_t>(index)); }
    auto begin() const { return sessions.begin(); }
    auto end() const { return sessions.end(); }

    Event& ItemAdded() { return itemAdded; }
    Event& ItemRemoved() { return itemRemoved; }

    // The first session of a type
    int32_t IndexOf(const VessimarSessionType& sessionType) const;
    bool Contains(const VessimarSessionType& sessionType) const { return IndexOf(sessionType) >= 0; }
    /// Null when there is none.
    Session Find(const VessimarSessionType& sessionType) const;

    // The last session goes first. Each is cancelled.
    void CloseAllSessions();
    void CloseSessionsExcept(const VessimarSessionType& sessionType, const Session& sessionToKeep);
    void RepositionAll();

private:
    friend class VessimarSessionBase;
    void Add(const Session& session);
    /// Answers false when it has left already.
    bool Remove(const Session& session);

    std::vector<Session> sessions;
    Event itemAdded;
    Event itemRemoved;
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
