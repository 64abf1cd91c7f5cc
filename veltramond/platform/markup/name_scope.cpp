/*
 * Keeps objects by name and lets elements find one another by name later. A NameScope holds its
 * objects strongly; KnownNames::Leave copies the entries to the root as weak references, and
 * FindAround searches those along a route of elements, then the scopes of control templates.
 */
#include "veltramond/platform/markup/name_scope.h"

#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/markup/template_scope.h"

#include <algorithm>

namespace veltramond::platform {

void NameScope::Add(std::u16string name, Ref<DependencyObject> object) {
    entries.push_back({std::move(name), std::move(object)});
}

Ref<DependencyObject> NameScope::Find(std::u16string_view name) const {
    // The first entry wins when a name was added twice.
    auto entry = std::ranges::find(entries, name, &Entry::name);
    return entry == entries.end() ? nullptr : entry->object;
}

// --- Seen from inside

static const DependencyProperty& NamesProperty() {
    static const auto& property = DependencyProperty::Register(u"Names", KnownNames::StaticType(), KnownNames::StaticType());
    return property;
}

void KnownNames::Leave(DependencyObject& root, const NameScope& names) {
    if (names.entries.empty()) return;
    auto known = Make<KnownNames>();
    // These references are weak, since the root may be among the named objects and would otherwise
    // keep itself alive.
    for (const auto& [name, object] : names.entries) known->entries.push_back({name, object});
    root.SetValue(NamesProperty(), known);
}

Ref<DependencyObject> KnownNames::FindAround(UIElement& element, std::u16string_view name) {
    auto route = EventRoute::OfKeys(element);
    for (const auto& around : route.Elements()) {
        auto known = around->Get<Ref<KnownNames>>(NamesProperty());
        if (!known) continue;
        auto entry = std::ranges::find_if(known->entries, [&](const auto& each) { return each.first == name; });
        // The first root that knows the name decides, even when the object is gone: the result is
        // then null, and templates are not searched.
        if (entry != known->entries.end()) return entry->second.lock();
    }
    for (const auto& around : route.Elements()) {
        auto* control = As<Control>(around.get());
        auto found = control && control->TemplateScope() ? control->TemplateScope()->Find(name) : nullptr;
        if (found) return found;
    }
    return nullptr;
}

}  // namespace veltramond::platform
