/*
 * Collects the services that take part in a control's work and keeps each answer under the type
 * and view asked for. Every request first compares the document's language with the one known here
 * and looks for a noted change, so stale answers are dropped before a lookup. The notifications
 * then use these lists to tell services about views.
 */
#include "veltramond/editor/view/service_manager.h"

#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/adornments/adornment_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_event_sinks.h"

#include <ranges>

namespace veltramond::editor {

Ref<Object> ServiceManager::ObjectOf(TextView* view) {
    return view ? view->shared_from_this() : nullptr;
}

Ref<Object> ServiceManager::Outlining() const {
    return corvanta.Document()->OutliningManager();
}

// Goes backwards through the open sessions, so the last opened comes first. Without a view,
// sessions of all views count.
std::vector<Ref<text::ServiceLocator>> ServiceManager::OpenSessions(const TextView* view) const {
    std::vector<Ref<text::ServiceLocator>> sessions;
    auto& open = corvanta.Vessimar().Sessions();
    for (const auto& session : std::views::reverse(std::ranges::subrange(open.begin(), open.end()))) {
        if (!view || session->View().get() == view) sessions.push_back(session);
    }
    return sessions;
}

// Returns the slot itself, empty if nothing is known yet, for the caller to fill. The reference
// must not be used after the answers are cleared.
std::shared_ptr<const void>& ServiceManager::KnownServices(const Type& type, const TextView* view) {
    // Others may hear of a new language before the control does, and ask for its services.
    if (auto current = corvanta.Document()->Language(); current != language) AttachLanguage(current);
    // The flag is reset before clearing, so a change noted meanwhile sets it again and the next
    // request clears once more.
    if (haveServicesChanged.exchange(false)) InvalidateAll();
    return knownServices[{&type, view}];
}

void ServiceManager::InvalidateAll() {
    knownServices.clear();
}

// The language

void ServiceManager::AttachLanguage(const Ref<text::SyntaxLanguage>& newLanguage) {
    language = newLanguage;
    if (language) {
        constexpr int BeforeOthersAsk = -1;
        // May run on another thread, so it only sets the flag and leaves the map alone.
        auto noteChange = [this](auto&, auto&) { haveServicesChanged = true; };
        serviceAdded = language->ServiceAdded().Subscribe(BeforeOthersAsk, noteChange);
        serviceRemoved = language->ServiceRemoved().Subscribe(BeforeOthersAsk, noteChange);
    }
    InvalidateAll();
}

void ServiceManager::DetachLanguage() {
    serviceAdded = {};
    serviceRemoved = {};
    language.reset();
    InvalidateAll();
}

void ServiceManager::NotifyLanguageAttached() {
    for (const auto& view : corvanta.Views()) NotifyViewAttached(*view);
}

void ServiceManager::NotifyLanguageDetached(const text::SyntaxLanguage& oldLanguage) {
    // Asks the old language directly, because the kept answers belong to whatever language is
    // current. The order must therefore be made here.
    auto sinks = text::OrderableHelper::Sort(oldLanguage.GetServices<ITextViewLifecycleEventSink>());
    for (const auto& view : corvanta.Views()) {
        for (const auto& sink : sinks) sink->NotifyViewDetached(*view);
    }
}

// Views

void ServiceManager::NotifyViewAttached(TextView& view) {
    // Adornment managers come first, and for any text view, so they are in place when the sinks
    // hear of an editor view.
    for (const auto& provider : GetServices<IAdornmentManagerProvider>()) {
        view.AddAdornmentManager(provider->GetAdornmentManager(view));
    }
    auto* editorView = base::As<EditorView>(&view);
    if (!editorView) return;
    for (const auto& sink : GetServices<ITextViewLifecycleEventSink>()) sink->NotifyViewAttached(*editorView);
}

void ServiceManager::NotifyViewDetached(TextView& view) {
    // The keys hold bare pointers to views, so entries of a departing view must go.
    std::erase_if(knownServices, [&](const auto& entry) { return entry.first.second == &view; });
    auto* editorView = base::As<EditorView>(&view);
    if (!editorView) return;
    for (const auto& sink : GetServices<ITextViewLifecycleEventSink>()) sink->NotifyViewDetached(*editorView);
}

}  // namespace veltramond::editor
