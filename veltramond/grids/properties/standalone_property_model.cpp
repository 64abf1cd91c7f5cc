/*
 * Implements a property that keeps its own name, value, type and looks in dependency properties. A
 * change of Value from outside goes through OnValueChanged, where the host may refuse or replace
 * it; text is then read as the value type and listeners are told. Writes made by the model itself
 * run under isSettingValue, which keeps them out of that path. Where no type, converter or
 * standard values are set, the getters derive them from the value or ask the base class. Changes
 * to the template properties are gathered into one PropertyEditor.
 */
#include "veltramond/base/temporarily.h"
#include "veltramond/grids/properties/property_model.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::grids {

using platform::Affects;
// The name of the member hides the class.
using AnyValue = base::Value;

// ValueType, Converter and the standard values are registered with Own getters, which return just
// what was set on this model; the public getters of those names add the fallbacks. ValueType also
// has ReadValueAsType as its change handler, so giving a type to a model that already holds text
// tries to convert that text.
DEFINE_PROPERTY(PropertyModel, Name, {}, Affects::Nothing, &PropertyModel::OnNameChanged)
DEFINE_PROPERTY(PropertyModel, DisplayName, {}, Affects::Nothing, &PropertyModel::OnDisplayNameChanged)
DEFINE_PROPERTY(PropertyModel, Description, {})
DEFINE_PROPERTY(PropertyModel, Category, {})
DEFINE_PROPERTY(PropertyModel, SortImportance, DataModelSortImportance::Property)
DEFINE_PROPERTY(PropertyModel, SortOrder, 0)
DEFINE_PROPERTY(PropertyModel, Tag, nullptr)
DESCRIBE_PROPERTY(Ordinary, PropertyModel, Target, PropertyModel, &PropertyModel::OwnTarget, nullptr)
DESCRIBE_PROPERTY(Ordinary, PropertyModel, TargetType, PropertyModel, &PropertyModel::OwnTargetType, &Object::StaticType())
DEFINE_READABLE_PROPERTY(Ordinary, PropertyModel, Value, nullptr, Affects::Nothing, &PropertyModel::OnValueChanged)
DESCRIBE_PROPERTY(Ordinary, PropertyModel, ValueType, PropertyModel, &PropertyModel::OwnValueType, std::nullopt,
                  Affects::Nothing, &PropertyModel::ReadValueAsType)
DESCRIBE_PROPERTY(Ordinary, PropertyModel, Converter, PropertyModel, &PropertyModel::OwnConverter, nullptr)
DEFINE_PROPERTY(PropertyModel, IsValueReadOnly, false)
DEFINE_PROPERTY(PropertyModel, IsImmutable, false)
DEFINE_PROPERTY(PropertyModel, IsModified, false)
DEFINE_PROPERTY(PropertyModel, CanResetValue, false)
DEFINE_PROPERTY(PropertyModel, DefaultValue, nullptr)
DESCRIBE_PROPERTY(Ordinary, PropertyModel, StandardValues, PropertyModel, &PropertyModel::OwnStandardValues, nullptr)
DESCRIBE_PROPERTY(Ordinary, PropertyModel, StandardValuesAsStrings, PropertyModel, &PropertyModel::OwnStandardTexts, nullptr)
DESCRIBE_PROPERTY(Ordinary, PropertyModel, IsLimitedToStandardValues, PropertyModel, &PropertyModel::OwnIsLimited, false)
DEFINE_PROPERTY(PropertyModel, NameTemplate, nullptr, Affects::Nothing, &PropertyModel::OnTemplatesChanged)
DEFINE_PROPERTY(PropertyModel, NameTemplateSelector, nullptr, Affects::Nothing, &PropertyModel::OnTemplatesChanged)
DEFINE_PROPERTY(PropertyModel, NameTemplateKey, nullptr, Affects::Nothing, &PropertyModel::OnTemplatesChanged)
DEFINE_PROPERTY(PropertyModel, ValueTemplate, nullptr, Affects::Nothing, &PropertyModel::OnTemplatesChanged)
DEFINE_PROPERTY(PropertyModel, ValueTemplateSelector, nullptr, Affects::Nothing, &PropertyModel::OnTemplatesChanged)
DEFINE_PROPERTY(PropertyModel, ValueTemplateKey, nullptr, Affects::Nothing, &PropertyModel::OnTemplatesChanged)
DEFINE_PROPERTY(PropertyModel, ValueTemplateKind, DefaultValueTemplateKind::None, Affects::Nothing,
                &PropertyModel::OnTemplatesChanged)

PropertyModel::PropertyModel(std::u16string name, AnyValue value, const Type& valueType)
    : given({std::move(name), std::move(value), &valueType}) {}

// Applies the constructor's arguments once, as the exchange empties given. The type goes in before
// the value: ReadValueAsType then finds no text to convert, and WriteValue stores the value as it
// came, without asking the host. In the other order a text value would be converted.
void PropertyModel::OnConstructed() {
    PropertyModelBase::OnConstructed();
    auto values = std::exchange(given, std::nullopt);
    if (!values) return;
    SetName(values->name);
    DependencyObject::SetValue(ValueTypeProperty(), values->valueType);
    WriteValue(values->value);
}

// Only properties declared by this class are announced by name. IsReadOnly gets a notice of its
// own because it is not the property that changed. New standard values call for a refresh, as an
// editor's list of choices depends on them.
void PropertyModel::OnPropertyChanged(const platform::PropertyChange& change) {
    PropertyModelBase::OnPropertyChanged(change);
    const auto& property = change.property;
    if (property == ValueProperty()) return;  // which tells more
    if (property.OwnerType() == StaticType()) NotifyPropertyChanged(property.Name());
    if (property == IsValueReadOnlyProperty()) NotifyPropertyChanged(u"IsReadOnly");
    bool isChoice = property == StandardValuesProperty() || property == StandardValuesAsStringsProperty();
    if (isChoice) Refresh(PropertyRefreshReason::StandardValuesChanged);
}

// --- Name

void PropertyModel::OnNameChanged() {
    // The display name follows the name until somebody sets or binds it. A model named Width shows
    // Width; once its display name is set to Breadth, renaming it leaves Breadth alone. isNaming
    // marks the copy below, so that OnDisplayNameChanged does not take it for somebody's own
    // choice.
    if (hasOwnDisplayName || GetBindingExpression(DisplayNameProperty())) return;
    base::Temporarily naming(isNaming, true);
    SetDisplayName(Name());
}

void PropertyModel::OnDisplayNameChanged() {
    if (!isNaming) hasOwnDisplayName = true;
}

// --- Whose it seems to be

Ref<Object> PropertyModel::OwnTarget() const {
    return Get<Ref<Object>>(TargetProperty());
}

const Type* PropertyModel::OwnTargetType() const {
    return Get<const Type*>(TargetTypeProperty());
}

// --- Value

std::optional<const Type*> PropertyModel::OwnValueType() const {
    return Get<std::optional<const Type*>>(ValueTypeProperty());
}

// A type that was set wins, even over a value of another type. Without one, the value's actual
// type counts, so it may change with each new value; a null value gives Object.
const Type& PropertyModel::ValueType() const {
    if (auto own = OwnValueType()) return **own;
    return Value().IsNull() ? Object::StaticType() : *Value().Type();
}

Ref<TypeConverter> PropertyModel::OwnConverter() const {
    return Get<Ref<TypeConverter>>(ConverterProperty());
}

// The lookup uses ValueType(), so without a type of its own the model may get another converter
// when its value changes.
Ref<TypeConverter> PropertyModel::Converter() const {
    auto own = OwnConverter();
    return own ? own : TypeConverter::Find(ValueType());
}

void PropertyModel::SetConverter(Ref<TypeConverter> value) {
    DependencyObject::SetValue(ConverterProperty(), std::move(value));
}

// Turns text into the declared type: with type int and the text 12, the number 12 is stored if the
// converter can read it. Text that it cannot read stays as it is. Nothing happens without a
// declared type, for a text type, for a value that is not text, or for a bound value.
void PropertyModel::ReadValueAsType() {
    auto type = OwnValueType();
    const auto* text = Value().TryGet<std::u16string>();
    if (!type || !text || **type == base::TypeOf<std::u16string>() || GetBindingExpression(ValueProperty())) return;
    if (auto value = Converter()->ConvertFromString(*this, *text)) WriteValue(*value);
}

// OnValueChanged returns at once during this write, so neither host nor listeners hear of it. A
// caller that wants them told has to do so itself.
void PropertyModel::WriteValue(const AnyValue& newValue) {
    base::Temporarily setting(isSettingValue, true);
    DependencyObject::SetValue(ValueProperty(), newValue);
}

/// Somebody has changed the property itself: its binding, or an editor.
void PropertyModel::OnValueChanged(const platform::PropertyChange& change) {
    if (isSettingValue) return;
    AnyValue former = change.oldValue;
    AnyValue proposed = change.newValue;
    // The host sees the value as proposed, perhaps still text, since conversion comes later. Its
    // handlers may set cancel or put another value into the arguments; without a host the proposal
    // stands.
    PropertyModelValueChangeEventArgs arguments(RefTo<PropertyModelBase>(this), proposed);
    if (auto host = Host()) host->RaisePropertyValueChangingEvent(arguments);
    auto binding = arguments.cancel ? GetBindingExpression(ValueProperty()) : nullptr;
    if (binding) {
        // What it is bound to has not heard of it yet, or has begun it.
        base::Temporarily setting(isSettingValue, true);
        // Reading the source again brings Value back without writing over the binding. The flag
        // keeps the update from being put to the host as a new proposal.
        binding->UpdateTarget();
    } else if (arguments.cancel || arguments.value != proposed) {
        // If 12 is proposed and a handler puts 10 in its place, 10 is written; if it cancels, the
        // former value returns. An accepted, unaltered proposal needs no second write.
        WriteValue(arguments.cancel ? former : arguments.value);
    }
    ReadValueAsType();
    // Told after a cancellation too, so that an editor showing the refused input reads the value
    // again. The children and TellValueChanged are for accepted changes alone.
    NotifyValueChanged();
    if (arguments.cancel) return;
    RefreshChildren();
    TellValueChanged();
}

// --- Usual values

Ref<Object> PropertyModel::OwnStandardValues() const {
    return Get<Ref<Object>>(StandardValuesProperty());
}

Ref<Object> PropertyModel::OwnStandardTexts() const {
    return Get<Ref<Object>>(StandardValuesAsStringsProperty());
}

bool PropertyModel::OwnIsLimited() const {
    return Get<bool>(IsLimitedToStandardValuesProperty());
}

// A list of values comes first, then a list of texts, then the base class. An own list that is
// empty gives no values rather than falling back. Texts the converter cannot read are left out: of
// 1, x and 3 for a number, 1 and 3 remain if x is unreadable.
std::vector<AnyValue> PropertyModel::StandardValues() const {
    std::vector<AnyValue> values;
    auto own = OwnStandardValues();
    if (auto* list = base::As<base::IReadOnlyList>(own.get())) {
        for (int i = 0; i < list->Count(); ++i) values.push_back(list->ItemAt(i));
        return values;
    }
    auto texts = OwnStandardTexts();
    auto* list = base::As<base::IReadOnlyList>(texts.get());
    if (!list) return PropertyModelBase::StandardValues();
    for (int i = 0; i < list->Count(); ++i) {
        auto value = Converter()->ConvertFromString(*this, list->ItemAt(i).As<std::u16string>());
        if (value) values.push_back(*value);
    }
    return values;
}

// The own limit counts only beside own values or texts; set alone, it has no effect.
bool PropertyModel::IsLimitedToStandardValues() const {
    return OwnStandardValues() || OwnStandardTexts() ? OwnIsLimited() : PropertyModelBase::IsLimitedToStandardValues();
}

void PropertyModel::SetStandardValues(std::vector<AnyValue> values, bool isLimited) {
    // The limit is set first because setting the values triggers a refresh, which should find both
    // in place.
    DependencyObject::SetValue(IsLimitedToStandardValuesProperty(), isLimited);
    DependencyObject::SetValue(StandardValuesProperty(), Make<base::ObservableCollection<AnyValue>>(std::move(values)));
}

// --- Looks

void PropertyModel::OnTemplatesChanged() {
    // A fresh editor is built from all the template properties at each change, not just from the
    // one that changed.
    auto editor = Make<PropertyEditor>(PropertyMatch(), ValueTemplateKind());
    editor->SetNameTemplate(NameTemplate());
    editor->SetNameTemplateSelector(NameTemplateSelector());
    editor->SetNameTemplateKey(NameTemplateKey());
    editor->SetValueTemplate(ValueTemplate());
    editor->SetValueTemplateSelector(ValueTemplateSelector());
    editor->SetValueTemplateKey(ValueTemplateKey());
    // look remembers the last editor made here, so that it can be told from one set by somebody
    // else. When a name template is removed, the editor cannot match a name any more; if the
    // property still holds the former one, it is reset to null.
    auto former = std::exchange(look, editor);
    // An editor that somebody has set stays where there is no template.
    if (editor->CanMatchNameTemplate() || NamePropertyEditor() == former) {
        ChangeValue(NamePropertyEditorProperty(), editor->CanMatchNameTemplate() ? editor : nullptr);
    }
    // Name and value are decided apart, so a model with only a name template keeps a value editor
    // set elsewhere.
    if (editor->CanMatchValueTemplate() || ValuePropertyEditor() == former) {
        ChangeValue(ValuePropertyEditorProperty(), editor->CanMatchValueTemplate() ? editor : nullptr);
    }
}

}  // namespace veltramond::grids
