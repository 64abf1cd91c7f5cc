#include "veltramond/platform/properties/binding.h"

#include "veltramond/base/log.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/markup/name_scope.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/core_dispatcher.h"

#include <algorithm>
#include <set>
#include <utility>

namespace veltramond::platform {

namespace {

/// One write and all those that follow from it. What a source does not keep, it is not asked again until they are done: the
/// target may make the same of the source's value once more. Then both keep their own. A source that has taken another value
/// meanwhile is asked again: somebody has only shown that one for a moment.
class RunningWrites {
public:
    RunningWrites(Ref<Object> givenBinding, const Value& value) : binding(std::move(givenBinding)) {
        ++depth;
        refused.emplace_back(binding, value);
    }
    ~RunningWrites() {
        if (--depth == 0) auto ending = std::exchange(refused, {});
    }
    RunningWrites(const RunningWrites&) = delete;

    void OnKept() {
        std::erase_if(refused, [this](const Write& write) { return write.first == binding; });
    }
    static bool AreRefused(const Ref<Object>& binding, const Value& value) {
        return std::ranges::find(refused, Write(binding, value)) != refused.end();
    }

private:
    using Write = std::pair<Ref<Object>, Value>;

    const Ref<Object> binding;
    static inline int depth = 0;
    static inline std::vector<Write> refused;
};

}  // namespace

Binding::Binding(Settings given)
    : settings(std::move(given)), source(settings.source), hasSource(settings.source != nullptr) {
    settings.source.reset();
}

BindingExpression::BindingExpression(DependencyObject& target, const DependencyProperty& property,
                                     Ref<const Binding> binding, DependencyObject& owner)
    : target(&target), property(property), binding(std::move(binding)), owner(owner.weak_from_this()) {}

void BindingExpression::Attach() {
    auto start = std::static_pointer_cast<DependencyObject>(owner.lock());
    if (!binding->ElementName().empty()) {
        // An item is built before it joins the page.
        if (auto* element = As<FrameworkElement>(start.get())) {
            surroundingsChanged = element->Loaded().Subscribe([this](auto&, auto) {
                auto keep = shared_from_this();
                UpdateTarget();
                static std::set<std::u16string> told;
                const auto& name = binding->ElementName();
                if (!target || DataItem().Object() || !told.insert(name).second) return;
                base::Log(u"There is no element \"" + name + u"\" for the binding \"" + binding->Path().Path() + u"\".");
            });
        }
    } else if (start && !binding->HasSource() && !binding->StartsAtOwner()) {
        surroundingsChanged = start->RegisterPropertyChangedCallback(
            FrameworkElement::DataContextProperty(), [this](DependencyObject&, const DependencyProperty& changed) {
                // A bound data context is read from the one above, and its own change means nothing to it.
                if (!(changed == property)) UpdateTarget();
            });
    }
    UpdateTarget();
}

void BindingExpression::Detach() {
    target = nullptr;
    surroundingsChanged.End();
    links.clear();
}

Value BindingExpression::DataItem() const {
    if (binding->HasSource()) return binding->Source();
    auto start = std::static_pointer_cast<DependencyObject>(owner.lock());
    if (!start || binding->StartsAtOwner()) return start;
    if (const auto& name = binding->ElementName(); !name.empty()) {
        auto* element = As<UIElement>(start.get());
        return element ? KnownNames::FindAround(*element, name) : nullptr;
    }
    const auto& dataContext = FrameworkElement::DataContextProperty();
    if (!(property == dataContext)) return start->GetValue(dataContext);
    const auto* above = start->InheritanceParent();
    return above ? above->GetValue(dataContext) : Value();
}

void BindingExpression::TellOfWrongPath(const Type& type, const std::u16string& name) {
    // Later: the right data may only be on their way to the target.
    auto tell = [this, &type, name] {
        if (target && !ReachesSource() && DataItem().Object()) binding->Path().LogWrongStep(type, name);
    };
    CoreDispatcher::Find()->RunAsync(CoreDispatcherPriority::Low, tell, shared_from_this()).Forget();
}

void BindingExpression::Follow(size_t step) {
    // What somebody has typed is meant for the data that the box has shown until now.
    bool isTyped = target && isUnwritten && target->WritesBackLater(property) &&
                   binding->UpdateSourceTrigger() != UpdateSourceTrigger::Explicit;
    if (isTyped && ReachesSource() && step < links.size() && !IsUpToDate()) {
        isUnwritten = false;
        PropertyReference former = links.back().reference;
        Application::Current().Guard(u"Binding", [&] {
            Value value = ConvertBack(SetValueOfTarget(), former);
            if (value != DependencyProperty::UnsetValue() && former.CanWrite()) former.Write(value);
        });
    }
    links.resize(std::min(step, links.size()));
    const auto& steps = binding->Path().Steps();
    for (; step < steps.size(); ++step) {
        auto object = (step == 0 ? DataItem() : links.back().reference.Read()).Object();
        PropertyReference reference(object, steps[step]);
        if (!reference) {
            if (object && steps[step].index < 0) TellOfWrongPath(object->GetType(), steps[step].name);
            return;
        }
        Subscription changed;
        if (binding->Mode() != BindingMode::OneTime) changed = reference.Subscribe([this, step] { OnLinkChanged(step); });
        links.push_back({std::move(reference), std::move(changed)});
    }
}

void BindingExpression::OnLinkChanged(size_t step) {
    auto keep = shared_from_this();
    bool isSource = step + 1 == binding->Path().Steps().size();
    if (!isSource) Follow(step + 1);
    if (!isSource || !isWriting) Transfer();
}

bool BindingExpression::IsUpToDate() const {
    Value object = DataItem();
    for (const auto& link : links) {
        if (object.Object() != link.reference.Target()) return false;
        if (!link.changed.IsActive()) return true;
        object = link.reference.Read();
    }
    return true;
}

void BindingExpression::UpdateTarget() {
    if (!target) return;
    auto keep = shared_from_this();
    Follow(0);
    Transfer();
}

Value BindingExpression::ReadSource() const {
    if (!ReachesSource()) return DependencyProperty::UnsetValue();
    Value value = links.empty() ? DataItem() : links.back().reference.Read();
    if (value == DependencyProperty::UnsetValue()) return value;

    const Type& type = property.PropertyType();
    if (const auto& converter = binding->Converter()) {
        value = converter->Convert(value, type, binding->ConverterParameter(), binding->ConverterLanguage());
    }
    if (value.IsNull() && !property.Accepts(value)) return ZeroOf(type);
    try {
        return ConvertTo(type, value);
    } catch (const base::FormatException&) {
        return value;  // text that does not fit is no worse than any other value
    }
}

void BindingExpression::Transfer() {
    Value value = ReadSource();
    if (!target) return;
    isUnwritten = false;
    if (value == DependencyProperty::UnsetValue()) {
        auto* keeping = dynamic_cast<const IKeepsUnreadValues*>(target);
        if (keeping && keeping->KeepsUnreadValue(property)) return;
        value = property.DefaultValue();
    } else if (!property.Accepts(value)) {
        // The right data may only be on their way to the target.
        auto tell = [this] {
            Value late = ReadSource();
            if (!target || late == DependencyProperty::UnsetValue() || property.Accepts(late)) return;
            base::Log(u"The value at \"" + binding->Path().Path() + u"\" does not fit " + std::u16string(property.Name()) +
                      u".");
        };
        CoreDispatcher::Find()->RunAsync(CoreDispatcherPriority::Low, tell, shared_from_this()).Forget();
        value = property.DefaultValue();
    }
    base::Temporarily transferring(isTransferring, true);
    target->TakeFromBinding(property, std::move(value));
}

void BindingExpression::Correct(Value value) {
    if (target) target->TakeFromBinding(property, std::move(value));
}

void BindingExpression::OnTargetSet() {
    if (binding->Mode() != BindingMode::TwoWay) return;
    isUnwritten = true;
    auto trigger = binding->UpdateSourceTrigger();
    bool waitsForFocus = trigger == UpdateSourceTrigger::LostFocus ||
                         (trigger == UpdateSourceTrigger::Default && target && target->WritesBackLater(property));
    bool isLater = trigger == UpdateSourceTrigger::Explicit || (waitsForFocus && target && target->HoldsFocus());
    if (!isLater) UpdateSource();
}

void BindingExpression::Settle() {
    if (!target || binding->Mode() != BindingMode::TwoWay) return;
    if (binding->UpdateSourceTrigger() == UpdateSourceTrigger::Explicit) return;
    auto keep = shared_from_this();
    // Other data may disable the box before its text follows them: what is typed still belongs to the former ones.
    if (isUnwritten && target->WritesBackLater(property) && !IsUpToDate()) {
        return Application::Current().Guard(u"Binding", [&] { UpdateTarget(); });
    }
    // A number may have been typed in another way than the source writes it.
    bool mayDiffer = isUnwritten || target->WritesBackLater(property);
    // A source that fails on the value keeps its own.
    if (isUnwritten) Application::Current().Guard(u"Binding", [&] { UpdateSource(); });
    if (mayDiffer && ReachesSource()) Application::Current().Guard(u"Binding", [&] { Transfer(); });
}

/// What to write for the target's value, or UnsetValue() for what the source cannot hold.
Value BindingExpression::ConvertBack(Value value, const PropertyReference& source) const {
    value = target->ValueToWriteBack(property, std::move(value));
    const Type& type = source.ValueType();
    if (const auto& converter = binding->Converter()) {
        value = converter->ConvertBack(value, type, binding->ConverterParameter(), binding->ConverterLanguage());
    }
    if (value == DependencyProperty::UnsetValue()) return value;
    try {
        value = ConvertTo(type, value);
    } catch (const base::FormatException&) {
        // Somebody is still typing a number, or wants none any more.
        if (value != Value(u"")) return DependencyProperty::UnsetValue();
        value = nullptr;
    }
    return source.Accepts(value) ? value : DependencyProperty::UnsetValue();
}

void BindingExpression::UpdateSource(bool isForced) {
    if (!target || isWaiting || binding->Mode() != BindingMode::TwoWay || links.empty()) return;
    if (!ReachesSource() || !IsUpToDate()) return;
    auto keep = shared_from_this();
    // A list that still has the items of the data before refuses what is selected now: that says nothing about the source.
    if (UpdateSiblings()) return Transfer();
    PropertyReference source = links.back().reference;
    if (!source.CanWrite()) return;

    const Value written = SetValueOfTarget();
    const Value value = ConvertBack(written, source);
    if (value == DependencyProperty::UnsetValue() || RunningWrites::AreRefused(keep, value)) return;

    RunningWrites running(keep, value);
    isUnwritten = false;
    // The source tells of the change while it is written, maybe before it has settled: look at it afterwards.
    if (isForced || source.Read() != value) {
        base::Temporarily writing(isWriting, true);
        source.Write(value);
    }
    bool isKept = source.Read() == value;
    if (isKept) running.OnKept();
    // So with the target: whoever was told may have made it read the old value once more.
    if (target && (!isKept || SetValueOfTarget() != written)) Transfer();
}

}  // namespace veltramond::platform
