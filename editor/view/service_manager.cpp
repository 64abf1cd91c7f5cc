/*
 * Keeps the language services that an editor has looked up and tells providers and sinks when
 * views come and go. Services are stored by type and view, and they hold for one language: a
 * look-up first attaches the document's language if that has changed. Attaching empties the store,
 * as does any service added to or removed from the language.
 */
#include "editor/view/service_manager.h"

#include "editor/view/adornments/adornment_manager.h"
#include "editor/view/corvanta.h"
#include "editor/view/editor_event_sinks.h"
#include "platform/windows/control_thread.h"

namespace veltramond::editor {

Ref<Object> ServiceManager::ObjectOf(TextView* view) {
    return view ? view->shared_from_this() : nullptr;
}

std::shared_ptr<const void>& ServiceManager::KnownServices(const Type& type, const TextView* view) {
    // Others may hear of a new language before the control does, and ask for its services.
    if (auto current = corvanta.Document()->Language(); current != language) AttachLanguage(current);
    // Returns a reference into the map. A pair not asked for before gets an empty entry, which the
    // caller can fill.
    return knownServices[{&type, view}];
}

void ServiceManager::InvalidateAll() {
    knownServices.clear();
}

// The language

void ServiceManager::AttachLanguage(const Ref<text::SyntaxLanguage>& newLanguage) {
    language = newLanguage;
    if (language) {
        // Services may come and go on any thread; what is known of them belongs to the control's.
        auto invalidate = [this](auto&, auto&) {
            corvanta.Thread()->Invoke(corvanta.weak_from_this(), [this] { InvalidateAll(); });
        };
        serviceAdded = language->ServiceAdded().Subscribe(invalidate);
        serviceRemoved = language->ServiceRemoved().Subscribe(invalidate);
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
    // Asks the old language itself, because the stored services may already belong to the new one.
    auto sinks = text::OrderableHelper::Sort(oldLanguage.GetServices<ITextViewLifecycleEventSink>());
    for (const auto& view : corvanta.Views()) {
        for (const auto& sink : sinks) sink->NotifyViewDetached(*view);
    }
}

// Views

void ServiceManager::NotifyViewAttached(EditorView& view) {
    // Adornment managers are added before the sinks hear of the view, so the sinks find them in
    // place.
    for (const auto& provider : GetServices<IAdornmentManagerProvider>()) {
        view.AddAdornmentManager(provider->GetAdornmentManager(view));
    }
    for (const auto& sink : GetServices<ITextViewLifecycleEventSink>()) sink->NotifyViewAttached(view);
}

void ServiceManager::NotifyViewDetached(EditorView& view) {
    // The keys hold the bare address of the view, which must not stay behind when the view goes.
    std::erase_if(knownServices, [&](const auto& entry) { return entry.first.second == &view; });
    for (const auto& sink : GetServices<ITextViewLifecycleEventSink>()) sink->NotifyViewDetached(view);
}

}  // namespace veltramond::editor
