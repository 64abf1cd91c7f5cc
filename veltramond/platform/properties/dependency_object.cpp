#include "veltramond/platform/properties/dependency_object.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/core_dispatcher.h"

#include <algorithm>

namespace veltramond::platform {

struct DependencyObject::Overlay {
    Value value;
    OverlayWriter writer;
    bool isAnimation;
    bool isHeld = false;
    bool isSetBelow = false;  // by code, while the animation ran
    std::unique_ptr<Overlay> below;
};

/// All that was done to one property of this very object.
struct DependencyObject::Slot {
    const DependencyProperty* property;
    Value local = DependencyProperty::UnsetValue();
    Ref<BindingExpression> binding;
    std::unique_ptr<Overlay> overlay;  // the one in force

    bool HasLocal() const { return local != DependencyProperty::UnsetValue(); }
    bool IsEmpty() const { return !overlay && !binding && !HasLocal(); }

    Overlay* Find(OverlayWriter writer) const {
        auto* each = overlay.get();
        while (each && each->writer != writer) each = each->below.get();
        return each;
    }
    template <class Condition>
    void RemoveIf(const Condition& condition) {
        for (auto* place = &overlay; *place;) {
            if (condition(**place)) {
                *place = std::move((*place)->below);
            } else {
                place = &(*place)->below;
            }
        }
    }
    /// Code has set or cleared the value below the overlays.
    void OnSetByCode() {
        RemoveIf([](const Overlay& each) { return each.isHeld; });
        for (auto* each = overlay.get(); each; each = each->below.get()) each->isSetBelow = true;
    }
};

struct DependencyObject::Observed {
    const DependencyProperty* property;
    std::unique_ptr<Event<DependencyObject&, const DependencyProperty&>> changed;
};

DependencyObject::DependencyObject() = default;

DependencyObject::~DependencyObject() {
    for (auto& slot : slots) {
        if (slot.binding) slot.binding->Detach();
    }
}

// --- Slots

const DependencyObject::Slot* DependencyObject::Find(const DependencyProperty& property) const {
    auto place = std::lower_bound(slots.begin(), slots.end(), &property,
                                  [](const Slot& slot, const DependencyProperty* key) { return slot.property < key; });
    return place != slots.end() && place->property == &property ? &*place : nullptr;
}

DependencyObject::Slot* DependencyObject::Find(const DependencyProperty& property) {
    return const_cast<Slot*>(std::as_const(*this).Find(property));
}

DependencyObject::Slot& DependencyObject::FindOrAdd(const DependencyProperty& property) {
    auto place = std::lower_bound(slots.begin(), slots.end(), &property,
                                  [](const Slot& slot, const DependencyProperty* key) { return slot.property < key; });
    if (place == slots.end() || place->property != &property) place = slots.insert(place, Slot{&property});
    return *place;
}

template <class Change>
void DependencyObject::ChangeSlot(const DependencyProperty& property, Change change) {
    Value oldValue = Effective(property);
    Slot& slot = FindOrAdd(property);
    change(slot);
    if (slot.IsEmpty()) slots.erase(slots.begin() + (&slot - slots.data()));
    Value newValue = Effective(property);
    if (oldValue != newValue) Announce({property, oldValue, newValue});
}

// --- Values

const Value* DependencyObject::Own(const DependencyProperty& property) const {
    const Slot* slot = Find(property);
    const Value* own = nullptr;
    if (slot && slot->overlay) {
        own = &slot->overlay->value;
    } else if (slot && slot->HasLocal()) {
        own = &slot->local;
    } else {
        own = StyleValue(property);
    }
    bool saysNothing = own && property.Affects(Affects::DescendantsAtDefault) && *own == property.DefaultValue();
    return saysNothing ? nullptr : own;
}

const Value& DependencyObject::Effective(const DependencyProperty& property) const {
    if (const Value* own = Own(property)) return *own;
    if (property.Affects(Affects::Descendants)) {
        for (const auto* ancestor = InheritanceParent(); ancestor; ancestor = ancestor->InheritanceParent()) {
            if (const Value* inherited = ancestor->Own(property)) return *inherited;
        }
    }
    return property.DefaultValue();
}

Value DependencyObject::GetValue(const DependencyProperty& property) const {
    return Effective(property);
}

Value DependencyObject::ReadLocalValue(const DependencyProperty& property) const {
    const Slot* slot = Find(property);
    if (!slot) return DependencyProperty::UnsetValue();
    return slot->binding ? Value(slot->binding) : slot->local;
}

void DependencyObject::SetValue(const DependencyProperty& property, Value value) {
    Check(property, value);
    auto binding = GetBindingExpression(property);
    auto ending = binding && binding->ParentBinding().Mode() != BindingMode::TwoWay ? EndBinding(property) : nullptr;
    Store(property, std::move(value));
}

void DependencyObject::ChangeValue(const DependencyProperty& property, Value value) {
    Check(property, value);
    Store(property, std::move(value));
}

void DependencyObject::Check(const DependencyProperty& property, const Value& value) const {
    if (!property.Accepts(value)) {
        throw base::InvalidCastException(std::u16string(property.Name()) + u" must be of type " +
                                         std::u16string(property.PropertyType().Name()) + u".");
    }
    property.Metadata().Validate(*this, value);
}

void DependencyObject::Store(const DependencyProperty& property, Value value) {
    auto binding = GetBindingExpression(property);
    ChangeSlot(property, [&](Slot& slot) {
        slot.local = std::move(value);
        slot.OnSetByCode();
    });
    if (binding) binding->OnTargetSet();
}

void DependencyObject::ClearValue(const DependencyProperty& property) {
    if (!Find(property)) return;
    auto ending = EndBinding(property);
    ChangeSlot(property, [](Slot& slot) {
        slot.local = DependencyProperty::UnsetValue();
        slot.OnSetByCode();
    });
}

void DependencyObject::Announce(const PropertyChange& change) {
    const DependencyProperty& property = change.property;
    // Everybody follows the new value even if somebody fails on it: the value stays.
    std::exception_ptr failure;
    try {
        OnPropertyChanged(change);
    } catch (...) {
        failure = std::current_exception();
    }
    // A text inside a control takes over whether that is enabled, but only controls act upon it.
    bool isPassingThrough = property.Affects(Affects::Descendants) && !property.OwnerType().IsAssignableFrom(GetType());
    if (const auto& callback = property.Metadata().Changed(); callback && !isPassingThrough) {
        try {
            callback(*this, change);
        } catch (...) {
            failure = std::current_exception();
        }
    }
    if (observed) {
        auto entry = std::ranges::find(*observed, &property, &Observed::property);
        if (entry != observed->end()) entry->changed->Raise(*this, property);
    }
    // Unless somebody has set another value meanwhile: then they know better already.
    if (property.Affects(Affects::Descendants) && Effective(property) == change.newValue) PassOn(change);
    if (failure) std::rethrow_exception(failure);
}

void DependencyObject::OnInheritedChange(const PropertyChange& change) {
    if (!Own(change.property)) {
        Announce(change);
    } else if (auto binding = GetBindingExpression(change.property)) {
        binding->UpdateTarget();  // a data context that is read from the one above
    }
}

Subscription DependencyObject::RegisterPropertyChangedCallback(const DependencyProperty& property,
                                                               PropertyObserver observer) {
    if (!observed) observed = std::make_unique<std::vector<Observed>>();
    auto entry = std::ranges::find(*observed, &property, &Observed::property);
    if (entry == observed->end()) {
        auto event = std::make_unique<Event<DependencyObject&, const DependencyProperty&>>();
        entry = observed->insert(entry, Observed{&property, std::move(event)});
    }
    return entry->changed->Subscribe(std::move(observer));
}

Ref<CoreDispatcher> DependencyObject::Dispatcher() const {
    return CoreDispatcher::Find();
}

void DependencyObject::RunLater(std::function<void()> work) {
    Dispatcher()->RunAsync(CoreDispatcherPriority::Normal, std::move(work), shared_from_this()).Forget();
}

// --- Bindings

Ref<BindingExpression> DependencyObject::SetBinding(const DependencyProperty& property, Ref<const Binding> binding,
                                                    DependencyObject* owner) {
    if (!binding) throw base::ArgumentNullException(u"binding");
    auto ending = EndBinding(property);
    auto expression = Make<BindingExpression>(*this, property, std::move(binding), owner ? *owner : *this);
    FindOrAdd(property).binding = expression;
    expression->Attach();
    return expression;
}

Ref<BindingExpression> DependencyObject::GetBindingExpression(const DependencyProperty& property) const {
    const Slot* slot = Find(property);
    return slot ? slot->binding : nullptr;
}

void DependencyObject::SettleBindings() {
    std::vector<Ref<BindingExpression>> bindings;
    for (const auto& slot : slots) {
        if (slot.binding) bindings.push_back(slot.binding);
    }
    for (const auto& binding : bindings) binding->Settle();
}

Ref<BindingExpression> DependencyObject::EndBinding(const DependencyProperty& property) {
    Slot* slot = Find(property);
    if (!slot || !slot->binding) return nullptr;
    auto ending = std::move(slot->binding);
    ending->Detach();
    return ending;
}

bool BindingExpression::UpdateSiblings() {
    std::vector<Ref<BindingExpression>> outdated;
    for (const auto& slot : target->slots) {
        if (slot.binding && slot.binding.get() != this && !slot.binding->IsUpToDate()) outdated.push_back(slot.binding);
    }
    base::Temporarily waiting(isWaiting, true);
    for (const auto& sibling : outdated) sibling->UpdateTarget();
    return !outdated.empty();
}

Value BindingExpression::SetValueOfTarget() const {
    const auto* slot = std::as_const(*target).Find(property);
    return slot && slot->HasLocal() ? slot->local : target->GetValue(property);
}

void DependencyObject::TakeFromBinding(const DependencyProperty& property, Value value) {
    property.Metadata().Validate(*this, value);
    ChangeSlot(property, [&](Slot& slot) { slot.local = std::move(value); });
}

// --- Overlays

DependencyObject::OverlayWriter DependencyObject::NewOverlayWriter() {
    static OverlayWriter latest = 0;
    return ++latest;
}

void DependencyObject::BeginOverlay(const DependencyProperty& property, OverlayWriter writer, bool isAnimation) {
    auto overlay = std::make_unique<Overlay>(Overlay{Effective(property), writer, isAnimation});
    Slot& slot = FindOrAdd(property);
    if (isAnimation) slot.RemoveIf([](const Overlay& each) { return each.isAnimation; });
    overlay->below = std::move(slot.overlay);
    slot.overlay = std::move(overlay);
}

bool DependencyObject::HasOverlay(const DependencyProperty& property, OverlayWriter writer) const {
    const Slot* slot = Find(property);
    return slot && slot->Find(writer);
}

void DependencyObject::SetOverlay(const DependencyProperty& property, Value value, OverlayWriter writer) {
    if (!HasOverlay(property, writer)) return;
    property.Metadata().Validate(*this, value);
    ChangeSlot(property, [&](Slot& slot) { slot.Find(writer)->value = std::move(value); });
}

void DependencyObject::HoldOverlay(const DependencyProperty& property, OverlayWriter writer) {
    if (!HasOverlay(property, writer)) return;
    Overlay& overlay = *Find(property)->Find(writer);
    if (overlay.isSetBelow) {
        EndOverlay(property, writer);
    } else {
        overlay.isHeld = true;
    }
}

void DependencyObject::EndOverlay(const DependencyProperty& property, OverlayWriter writer) {
    if (!HasOverlay(property, writer)) return;
    ChangeSlot(property, [&](Slot& slot) { slot.RemoveIf([&](const Overlay& each) { return each.writer == writer; }); });
}

}  // namespace veltramond::platform
