#pragma once

#include "veltramond/platform/properties/property_path.h"

#include <string>
#include <vector>

namespace veltramond::platform {

enum class BindingMode { OneWay, TwoWay, OneTime };
/// When a two-way binding writes to its source.
enum class UpdateSourceTrigger {
    /// At each change; what somebody types, when the focus leaves.
    Default,
    PropertyChanged,
    /// When the focus leaves the target, if it is there.
    LostFocus,
    Explicit,
};

/// Changes values on their way through a binding. Errors reach whoever caused the transfer.
class IValueConverter {
    INTERFACE(IValueConverter)
public:
    virtual ~IValueConverter() = default;
    virtual Value Convert(const Value& value, const Type& targetType, const Value& parameter,
                          std::u16string_view language) = 0;
    virtual Value ConvertBack(const Value& value, const Type& targetType, const Value& parameter,
                              std::u16string_view language) = 0;
};

/// For targets that keep some values as they are while the binding reaches no source. All others go back to their default.
class IKeepsUnreadValues {
    INTERFACE(IKeepsUnreadValues)
public:
    virtual ~IKeepsUnreadValues() = default;
    virtual bool KeepsUnreadValue(const DependencyProperty& property) const = 0;
};

/// Says where a property gets its value from. Never changes, and serves any number of targets:
///
///     title->SetBinding(TextBlock::TextProperty(), Make<Binding>(Binding::Settings{.path = u"Title", .source = document}));
class Binding : public Object {
    CLASS(Binding, Object)
public:
    struct Settings {
        PropertyPath path;
        /// Held weakly; without one the data context counts.
        Ref<Object> source;
        /// The path begins at what the page around the owner calls so, once that stands there.
        std::u16string elementName;
        /// The path begins at the very object that SetBinding is given as the owner, and not at its data context.
        bool startsAtOwner = false;
        BindingMode mode = BindingMode::OneWay;
        Ref<IValueConverter> converter;
        Value converterParameter;
        std::u16string converterLanguage;
        UpdateSourceTrigger updateSourceTrigger = UpdateSourceTrigger::Default;
    };
    explicit Binding(Settings settings);

    const PropertyPath& Path() const { return settings.path; }
    bool HasSource() const { return hasSource; }
    const std::u16string& ElementName() const { return settings.elementName; }
    bool StartsAtOwner() const { return settings.startsAtOwner; }
    Ref<Object> Source() const { return source.lock(); }
    BindingMode Mode() const { return settings.mode; }
    const Ref<IValueConverter>& Converter() const { return settings.converter; }
    const Value& ConverterParameter() const { return settings.converterParameter; }
    const std::u16string& ConverterLanguage() const { return settings.converterLanguage; }
    platform::UpdateSourceTrigger UpdateSourceTrigger() const { return settings.updateSourceTrigger; }

private:
    Settings settings;
    WeakRef<Object> source;
    bool hasSource;
};

/// One bound property: follows the source, and writes back to it. Belongs to its target, and ends with it or with the next
/// SetValue, SetBinding or ClearValue.
class BindingExpression : public Object {
    CLASS(BindingExpression, Object)
public:
    BindingExpression(DependencyObject& target, const DependencyProperty& property, Ref<const Binding> binding,
                      DependencyObject& owner);

    const Binding& ParentBinding() const { return *binding; }
    /// What the path starts from.
    Value DataItem() const;
    /// Writes the target's value to the source now. If the source does not keep it, the target takes what the source has.
    /// Nothing is written to an object that the path no longer leads to, even if the target has not heard of that yet.
    ///
    /// Forced, it also writes what the source seems to have: several objects may have answered as one.
    void UpdateSource(bool isForced = false);
    /// Reads the source again.
    void UpdateTarget();
    /// The focus has left the target: writes what waited for that. What the source cannot take gives way to its value.
    void Settle();
    /// Gives the target another value than the source's, until that changes. The source keeps its own.
    void Correct(Value value);
    /// Whether the target is taking the source's value right now, and not one that somebody gives it.
    bool IsTransferring() const { return isTransferring; }

private:
    friend class DependencyObject;

    /// One step of the path on a living object.
    struct Link {
        PropertyReference reference;
        Subscription changed;
    };

    void Attach();
    void Detach();
    void OnTargetSet();

    /// Finds the objects along the path anew, from this step on.
    void Follow(size_t step);
    void OnLinkChanged(size_t step);
    void TellOfWrongPath(const Type& type, const std::u16string& name);
    /// Whether the path still leads to the objects that it was followed to, as far as they tell of changes.
    bool IsUpToDate() const;
    /// Lets other properties of the target read their sources where those are others now. Answers whether any was.
    bool UpdateSiblings();
    /// What was set, also while an animation shows something else.
    Value SetValueOfTarget() const;
    bool ReachesSource() const { return links.size() == binding->Path().Steps().size(); }
    Value ReadSource() const;
    Value ConvertBack(Value value, const PropertyReference& source) const;
    void Transfer();

    DependencyObject* target;  // null once detached
    const DependencyProperty& property;
    Ref<const Binding> binding;
    WeakRef<Object> owner;
    Subscription surroundingsChanged;  // the data context, or the page
    std::vector<Link> links;
    // What was set on the target and is not in the source yet: it waits, or the source cannot take it.
    bool isUnwritten = false;
    bool isWriting = false;
    bool isTransferring = false;
    bool isWaiting = false;  // for the other properties of the target
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::BindingMode, u"BindingMode", {u"OneWay", 0}, {u"TwoWay", 1}, {u"OneTime", 2})
ENUMERATION(veltramond::platform::UpdateSourceTrigger, u"UpdateSourceTrigger", {u"Default", 0}, {u"PropertyChanged", 1},
            {u"LostFocus", 2}, {u"Explicit", 3})
