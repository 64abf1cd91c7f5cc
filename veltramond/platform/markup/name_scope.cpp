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
    auto entry = std::ranges::find(entries, name, &Entry::name);
    return entry == entries.end() ? nullptr : entry->object;
}

// --- Seen from items

static Ref<const PropertyMetadata> Inherited() {
    return std::make_shared<const PropertyMetadata>(Value(), nullptr, Affects::Descendants);
}

const DependencyProperty& KnownNames::OfPageProperty() {
    static const auto& property = DependencyProperty::Register(u"NamesOfPage", StaticType(), StaticType(), Inherited());
    return property;
}

static const DependencyProperty& OfItemProperty() {
    static const auto& property =
        DependencyProperty::Register(u"NamesOfItem", KnownNames::StaticType(), KnownNames::StaticType());
    return property;
}

void KnownNames::Set(DependencyObject& root, const DependencyProperty& property, const NameScope& names) {
    if (names.entries.empty()) return;
    auto known = Make<KnownNames>();
    for (const auto& [name, object] : names.entries) known->entries.push_back({name, object});
    root.SetValue(property, known);
}

void KnownNames::SetOfPage(DependencyObject& root, const NameScope& names) {
    Set(root, OfPageProperty(), names);
}

void KnownNames::SetOfItem(DependencyObject& root, const NameScope& names) {
    Set(root, OfItemProperty(), names);
}

Ref<DependencyObject> KnownNames::FindAround(UIElement& element, std::u16string_view name) {
    auto route = EventRoute::OfKeys(element);
    std::vector<Ref<KnownNames>> known;
    for (const auto& around : route.Elements()) known.push_back(around->Get<Ref<KnownNames>>(OfItemProperty()));
    known.push_back(element.Get<Ref<KnownNames>>(OfPageProperty()));
    for (const auto& names : known) {
        if (!names) continue;
        auto entry = std::ranges::find_if(names->entries, [&](const auto& each) { return each.first == name; });
        if (entry != names->entries.end()) return entry->second.lock();
    }
    for (const auto& around : route.Elements()) {
        auto* control = As<Control>(around.get());
        auto found = control && control->TemplateScope() ? control->TemplateScope()->Find(name) : nullptr;
        if (found) return found;
    }
    return nullptr;
}

}  // namespace veltramond::platform
