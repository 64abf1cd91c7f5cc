#pragma once

#include "veltramond/platform/properties/dependency_property.h"

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

namespace veltramond::platform {

class Binding;
class BindingExpression;
class CoreDispatcher;

/// Anything with properties that can be styled, bound and animated. A property that was never set here costs nothing.
///
/// The value in force is the first of: an animation's or a visual state's, the one set here or bound, the style's, that of
/// the nearest ancestor that has one (inherited properties only), the default. Whenever it changes, and only then, the
/// property's callback runs, inside the very call that changed it.
class DependencyObject : public Object {
    CLASS(DependencyObject, Object)
public:
    ~DependencyObject() override;

    Value GetValue(const DependencyProperty& property) const;
    /// The same for a known type: Get<double>(Canvas::LeftProperty()).
    template <class T>
    T Get(const DependencyProperty& property) const;
    /// For the program's own code. Ends a one-way binding. A two-way one stays, and writes the value to its source.
    void SetValue(const DependencyProperty& property, Value value);
    /// For controls, which change their own properties when somebody uses them: as SetValue, but every binding stays. A
    /// one-way one shows its source again as soon as that changes.
    void ChangeValue(const DependencyProperty& property, Value value);
    /// Takes back what was set or bound here.
    void ClearValue(const DependencyProperty& property);
    /// What was set on this very object: a value, a BindingExpression, or DependencyProperty::UnsetValue().
    Value ReadLocalValue(const DependencyProperty& property) const;

    /// The source's value is there when the call returns. Where the binding names no source, the data context of the owner
    /// counts: this very object, unless another one is given.
    Ref<BindingExpression> SetBinding(const DependencyProperty& property, Ref<const Binding> binding,
                                      DependencyObject* owner = nullptr);
    Ref<BindingExpression> GetBindingExpression(const DependencyProperty& property) const;
    /// The focus has left this object and all inside it: bindings that waited for that write to their sources.
    void SettleBindings();

    /// Runs after each change of the property's value, whatever caused it.
    using PropertyObserver = std::function<void(DependencyObject&, const DependencyProperty&)>;
    [[nodiscard]] Subscription RegisterPropertyChangedCallback(const DependencyProperty& property,
                                                               PropertyObserver observer);

    /// The queue of the view that this object belongs to: how other threads reach it. What stands in no window is reached
    /// through any. An InvalidOperationException when none is open.
    virtual Ref<CoreDispatcher> Dispatcher() const;
    /// Runs the work on that queue, never inside the call. The object lives until it is done.
    void RunLater(std::function<void()> work);

    /// Layers above all other values, each with one writer: a visual state, or an animation. The last one to begin is in
    /// force; when it ends, the one below counts again. An animation takes the property over from another one: what that
    /// says about it from then on does nothing.
    using OverlayWriter = uint64_t;
    static OverlayWriter NewOverlayWriter();
    void BeginOverlay(const DependencyProperty& property, OverlayWriter writer, bool isAnimation = false);
    bool HasOverlay(const DependencyProperty& property, OverlayWriter writer) const;
    void SetOverlay(const DependencyProperty& property, Value value, OverlayWriter writer);
    /// The animation has ended: its value stays until code sets another one, unless code did so while it ran.
    void HoldOverlay(const DependencyProperty& property, OverlayWriter writer);
    void EndOverlay(const DependencyProperty& property, OverlayWriter writer);

protected:
    DependencyObject();

    /// Runs before the property's own callback. Overrides call their base.
    virtual void OnPropertyChanged(const PropertyChange&) {}

    /// The style's value, or null.
    virtual const Value* StyleValue(const DependencyProperty&) const { return nullptr; }
    /// Whose values count for inherited properties that have none here.
    virtual const DependencyObject* InheritanceParent() const { return nullptr; }
    /// An inherited property changed: calls OnInheritedChange of those who take the value over from this object.
    virtual void PassOn(const PropertyChange&) {}
    void OnInheritedChange(const PropertyChange& change);

    /// The value in force, in place: valid until the next change.
    const Value& Effective(const DependencyProperty& property) const;
    /// The same without inheritance and default: null when neither this object nor its style says anything.
    const Value* Own(const DependencyProperty& property) const;
    /// Whether it, or something inside it, takes the keys.
    virtual bool HoldsFocus() const { return false; }
    /// Whether a two-way binding waits until the focus leaves unless it says otherwise: texts that somebody types.
    virtual bool WritesBackLater(const DependencyProperty&) const { return false; }
    /// What a two-way binding writes for the value: a box may show more than there is.
    virtual Value ValueToWriteBack(const DependencyProperty&, Value value) const { return value; }
    /// Tells everybody about a change that came from outside the slots: a style, a new parent.
    void Announce(const PropertyChange& change);

private:
    friend class BindingExpression;
    struct Overlay;
    struct Slot;
    struct Observed;

    const Slot* Find(const DependencyProperty& property) const;
    Slot* Find(const DependencyProperty& property);
    Slot& FindOrAdd(const DependencyProperty& property);
    /// Applies a change, and tells everybody if it changed the value in force.
    template <class Change>
    void ChangeSlot(const DependencyProperty& property, Change change);
    void Check(const DependencyProperty& property, const Value& value) const;
    void Store(const DependencyProperty& property, Value value);
    void TakeFromBinding(const DependencyProperty& property, Value value);
    Ref<BindingExpression> EndBinding(const DependencyProperty& property);

    std::vector<Slot> slots;  // ordered by the property's address
    std::unique_ptr<std::vector<Observed>> observed;
};

template <class T>
T DependencyObject::Get(const DependencyProperty& property) const {
    using Target = typename base::RefTarget<T>::Type;
    const Value& value = Effective(property);
    // A property only takes values of its own type, so there is no need to look again.
    if constexpr (base::RefTarget<T>::IsRef && std::is_base_of_v<Object, Target>) {
        return std::static_pointer_cast<Target>(value.Object());
    } else {
        return value.As<T>();
    }
}

}  // namespace veltramond::platform
