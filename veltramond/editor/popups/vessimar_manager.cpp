/*
 * Keeps the list of open sessions and closes them when their view is done with or loses the focus.
 * The collection announces each addition and removal, and the manager responds by invalidating the
 * services and choosing anew which focused element to watch. When that element loses the focus,
 * sessions that close on lost focus are closed unless the focus is still around their view.
 * Closing a session changes the list and may close others, so loops that close or reposition run
 * over a copy.
 */
#include "veltramond/editor/popups/vessimar_manager.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/elements/popup_extensions.h"

#include <algorithm>
#include <ranges>

namespace veltramond::editor {

using SessionList = std::vector<Ref<VessimarSessionBase>>;

int32_t VessimarSessionCollection::IndexOf(const VessimarSessionType& sessionType) const {
    auto isOfType = [&](const auto& session) { return session->SessionType() == sessionType; };
    auto place = std::find_if(begin(), end(), isOfType);
    return place == end() ? -1 : static_cast<int32_t>(place - begin());
}

Ref<VessimarSessionBase> VessimarSessionCollection::Find(const VessimarSessionType& sessionType) const {
    int32_t index = IndexOf(sessionType);
    return index < 0 ? nullptr : (*this)[index];
}

void VessimarSessionCollection::CloseAllSessions() {
    // Each takes itself out of the list, and may close others.
    for (const auto& session : std::views::reverse(SessionList(begin(), end()))) session->Close(true);
}

// Newer sessions go first. The copy holds references, so a session stays alive even if closing
// another has already removed it from the list.
void VessimarSessionCollection::CloseSessionsExcept(const VessimarSessionType& sessionType,
                                                    const Ref<VessimarSessionBase>& sessionToKeep) {
    for (const auto& session : std::views::reverse(SessionList(begin(), end()))) {
        if (session != sessionToKeep && session->SessionType() == sessionType) session->Close(true);
    }
}

void VessimarSessionCollection::RepositionAll() {
    for (const auto& session : SessionList(begin(), end())) session->Reposition();
}

// The session joins the list before its rivals are closed, so its index can shift. If A is listed
// and B of the same exclusive type is added, B starts at 1, A leaves, and B is announced at 0.
void VessimarSessionCollection::Add(const Session& session) {
    sessions.push_back(session);
    if (!session->SessionType().AreMultipleSessionsAllowed()) CloseSessionsExcept(session->SessionType(), session);
    // Whoever heard of that may have closed the new one as well.
    auto place = std::ranges::find(sessions, session);
    if (place != sessions.end()) itemAdded.Raise(*this, {static_cast<int32_t>(place - sessions.begin()), session});
}

bool VessimarSessionCollection::Remove(const Session& session) {
    auto place = std::ranges::find(sessions, session);
    // Removing a session that is not listed does nothing and raises no event.
    if (place == sessions.end()) return false;
    // The index is taken before the erase, which invalidates the iterator, and tells listeners
    // where the session was.
    auto index = static_cast<int32_t>(place - sessions.begin());
    sessions.erase(place);
    itemRemoved.RaiseToAll(*this, {index, session});
    return true;
}

VessimarManager::VessimarManager(Corvanta& corvanta) : corvanta(corvanta) {
    auto follow = [this](auto&, auto&) { OnSessionsChanged(); };
    sessionEvents.push_back(sessions.ItemAdded().Subscribe(follow));
    sessionEvents.push_back(sessions.ItemRemoved().Subscribe(follow));
}

void VessimarManager::CloseSessions(const EditorView& view) {
    for (const auto& session : SessionList(sessions.begin(), sessions.end())) {
        if (session->View().get() == &view) session->Close(true);
    }
}

void VessimarManager::OnSessionsChanged() {
    corvanta.ServiceManager().InvalidateAll();
    FollowFocus();
}

// The focus

/// What has the focus inside a view, or in a popup that belongs to something inside; null for anything else.
static Ref<platform::UIElement> FindFocusAround(const EditorView& view) {
    auto focused = view.View() ? view.View()->Focus().FocusedElement() : nullptr;
    for (auto element = focused; element;) {
        if (platform::VisualTreeHelper::IsAncestorOf(view, *element)) return focused;
        auto* popup = platform::Popup::Around(*element);
        element = popup ? ui::PopupExtensions::GetPlacementTarget(*popup) : nullptr;
    }
    return nullptr;
}

void VessimarManager::FollowFocus() {
    Ref<platform::UIElement> focused;
    for (const auto& session : sessions) {
        auto view = session->ClosesOnLostFocus() ? session->View() : nullptr;
        if (view && !focused) focused = FindFocusAround(*view);
    }
    // Sessions come and go often, so a subscription that still watches the right element is kept.
    if (base::IsSame(focusedElement, focused) && lostFocus.IsActive()) return;
    focusedElement = focused;
    // One subscription is held at a time; with no focus to watch, an empty one takes its place.
    lostFocus = focused ? focused->LostFocus().Subscribe([this](auto&, auto&) { OnLostFocus(); }) : Subscription();
}

void VessimarManager::OnLostFocus() {
    for (const auto& session : SessionList(sessions.begin(), sessions.end())) {
        auto view = session->ClosesOnLostFocus() ? session->View() : nullptr;
        // The focus is looked up anew for each session, since closing one may move it.
        if (view && !FindFocusAround(*view)) session->Close(true);
    }
    // If the focus only moved within the view, no session closes and the list raises no event, so
    // the new element has to be picked up here.
    FollowFocus();
}

}  // namespace veltramond::editor
