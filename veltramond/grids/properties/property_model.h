#pragma once

#include "veltramond/grids/properties/data_model.h"
#include "veltramond/grids/properties/property_editor.h"
#include "veltramond/grids/properties/type_converter.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/data/event_args.h"
#include "veltramond/ui/input/delegate_command.h"

#include <algorithm>
#include <functional>

namespace veltramond::grids {

/// What a model is told to read again.
enum class PropertyRefreshReason {
    ValueChanged = 0,
    ChildPropertyValueChanged = 1,
    CollectionItemAdded = 2,
    CollectionItemRemoved = 3,
    StandardValuesChanged = 4,
};

/// A property with its value, as the grid shows and edits it. Reading one never changes the objects behind it. Everything is
/// read anew when somebody asks; PropertyChanged tells when that is worth while.
class PropertyModelBase : public DataModelBase {
    CLASS(PropertyModelBase, DataModelBase)
public:
    // The value
    virtual base::Value Value() const = 0;
    /// Asks the grid's listeners first. One that is equal changes nothing; null is also equal to no value in common, but not
    /// to values that differ.
    void SetValue(const base::Value& value);
    /// Null for no value, or for several that differ.
    std::optional<std::u16string> ValueAsString() const;
    /// Text that is no value leaves the property as it is.
    void SetValueAsString(const std::optional<std::u16string>& text);
    virtual const Type& ValueType() const = 0;
    /// One for each object.
    virtual std::vector<base::Value> Values() const { return {Value()}; }
    /// They have no value in common: that there is none means nothing.
    bool HasDifferentValues() const;
    /// The object that has the property, and its class.
    virtual Ref<Object> Target() const { return nullptr; }
    virtual const Type& TargetType() const { return Object::StaticType(); }
    virtual std::u16string Category() const { return {}; }
    /// Whether having no value is one of its values.
    virtual bool IsNullable() const { return Value().IsNull(); }
    virtual Ref<TypeConverter> Converter() const { return TypeConverter::Default(); }

    virtual std::vector<base::Value> StandardValues() const;
    std::vector<std::u16string> StandardValuesAsStrings() const;
    bool HasStandardValues() const { return !StandardValues().empty(); }
    // Where standard values are objects: what of them is shown in the list, and what of the chosen one becomes the value.
    PROPERTY(std::u16string, StandardValuesDisplayMemberPath)
    PROPERTY(std::u16string, StandardValuesSelectedValuePath)
    virtual bool IsLimitedToStandardValues() const;
    /// To the one after the present value, and round again. Answers whether it could.
    bool CycleToNextStandardValue();

    // What can be done with it
    bool IsReadOnly() const;
    bool IsHostReadOnly() const { return isHostReadOnly; }
    void SetIsHostReadOnly(bool value);
    virtual bool IsValueReadOnly() const { return givenIsValueReadOnly.value_or(false); }
    /// Whatever the property itself says.
    virtual void SetIsValueReadOnly(bool value);
    /// What is inside the value cannot be changed by itself.
    virtual bool IsImmutable() const { return false; }
    virtual bool IsMergeable() const { return true; }
    virtual bool CanResetValue() const { return false; }
    virtual void ResetValue() {}
    virtual bool CanAddChild() const { return false; }
    virtual void AddChild() {}
    virtual bool CanRemove() const { return false; }
    virtual void Remove() {}
    const Ref<ui::DelegateCommand>& ResetValueCommand();
    const Ref<ui::DelegateCommand>& AddChildCommand();
    const Ref<ui::DelegateCommand>& RemoveCommand();
    virtual bool ShouldNotifyParentOnValueChange() const { return false; }

    void Refresh(PropertyRefreshReason reason);

    /// What the object says is wrong with the value (INotifyDataErrorInfo), and with itself as a whole.
    virtual std::vector<std::u16string> GetErrorMessages() const { return {}; }
    virtual std::vector<std::u16string> GetObjectErrorMessages() const { return {}; }
    // With the value
    std::optional<std::u16string> Error() const;
    bool HasErrors() const { return !GetErrorMessages().empty(); }

    /// Supplies the templates; null where the grid chooses.
    PROPERTY(Ref<PropertyEditor>, ValuePropertyEditor)
    PROPERTY(Ref<PropertyEditor>, NamePropertyEditor)

    // How editors in markup reach the value. What the object refuses is logged, and the editor shows the old value again.
    void SetEditedValue(base::Value value);
    void SetEditedText(std::optional<std::u16string> value);
    /// For editors that write each letter: the text stays as it is typed until the editor is left.
    std::optional<std::u16string> TypedText() const;
    void SetTypedText(std::optional<std::u16string> value);
    void EndTyping();
    bool IsEditable() const { return !IsReadOnly(); }
    /// Whether the value can be typed: what shows less than there is only shows it.
    bool IsTextEditable() const { return IsEditable() && Converter()->CanConvertFromString(Described()); }
    Ref<Object> StandardTexts() const;
    /// The one of them that stands for the value.
    std::optional<std::u16string> ChosenText() const;
    void SetChosenText(std::optional<std::u16string> value);
    /// Of a colour or brush, to show beside its text; else null.
    Ref<platform::Brush> Swatch() const;

protected:
    void NotifyPropertyChanged(std::u16string_view name) override;
    virtual void WriteValue(const base::Value& value) = 0;
    /// What converters are told about: one property of one object.
    virtual const PropertyModelBase& Described() const { return *this; }
    void NotifyValueChanged();
    void NotifyErrorsChanged();
    /// Whether it stands for an item of a collection: for another one, once the collection has changed.
    virtual bool IsItem() const { return false; }
    std::optional<bool> GivenIsValueReadOnly() const { return givenIsValueReadOnly; }
    /// The value is another one: so is what stands below it.
    void RefreshChildren();
    void TellValueChanged();

private:
    friend class MergedPropertyModel;

    struct Choice {
        std::u16string text;
        base::Value value;
    };
    std::vector<Choice> Choices() const;
    void OnStandardValuesPathChanged(const platform::PropertyChange& change);
    void OnPropertyEditorChanged(const platform::PropertyChange& change);

    Ref<ui::DelegateCommand> resetValueCommand, addChildCommand, removeCommand;
    struct Typed {
        std::u16string text;
        base::Value value;  // that it has led to
    };
    std::optional<Typed> typed;
    std::optional<Typed> writtenText;  // while SetValueAsString writes it
    std::optional<bool> givenIsValueReadOnly;
    bool isHostReadOnly = false;
};

/// A described property of one object.
class PropertyDescriptorPropertyModel : public PropertyModelBase {
    CLASS(PropertyDescriptorPropertyModel, PropertyModelBase)
public:
    PropertyDescriptorPropertyModel(Ref<Object> target, Ref<const ui::PropertyDescriptor> propertyDescriptor);

    std::u16string Name() const override { return descriptor->Name(); }
    std::u16string DisplayName() const override;
    std::u16string Description() const override;
    std::u16string Category() const override;
    int SortOrder() const override;
    base::Value Value() const override;
    const Type& ValueType() const override { return descriptor->PropertyType(); }
    Ref<Object> Target() const override { return target; }
    const Type& TargetType() const override { return target->GetType(); }
    Ref<TypeConverter> Converter() const override;
    bool IsValueReadOnly() const override;
    bool IsMergeable() const override;
    bool IsNullable() const override;
    std::vector<std::u16string> GetErrorMessages() const override { return GetErrors(Name()); }
    std::vector<std::u16string> GetObjectErrorMessages() const override;
    bool IsModified() const override { return descriptor->ShouldSerializeValue(*target); }
    bool CanResetValue() const override { return descriptor->CanResetValue(*target); }
    void ResetValue() override;
    bool CanRemove() const override;
    void Remove() override;
    bool ShouldNotifyParentOnValueChange() const override;
    const Ref<const ui::PropertyDescriptor>& PropertyDescriptor() const { return descriptor; }

protected:
    void OnConstructed() override;
    void WriteValue(const base::Value& value) override;
    bool IsItem() const override;
    virtual void OnValueChangedOutside();

private:
    std::vector<std::u16string> GetErrors(std::u16string_view of) const;
    /// Only once somebody has looked: most rows are never seen.
    void FollowTarget() const;
    void OnTargetChanged(std::u16string_view news);

    Ref<Object> target;
    Ref<const ui::PropertyDescriptor> descriptor;
    mutable Subscription changed, targetChanged, errorsChanged;
    mutable std::vector<std::u16string> offeredTexts;
    mutable bool isFollowing = false;
    bool isUpdatingValue = false;
};

/// A property that holds a list: its items stand below it, and can be added and removed.
class CollectionPropertyDescriptorPropertyModel : public PropertyDescriptorPropertyModel {
    CLASS(CollectionPropertyDescriptorPropertyModel, PropertyDescriptorPropertyModel)
public:
    CollectionPropertyDescriptorPropertyModel(Ref<Object> target, Ref<const ui::PropertyDescriptor> propertyDescriptor,
                                              bool isCollectionReadOnly, bool areItemsReadOnly);
    /// That of the class where it has given one, else one that opens up the items.
    Ref<TypeConverter> Converter() const override;
    base::Value Value() const override;
    bool CanAddChild() const override;
    void AddChild() override;

private:
    void FollowItems(const base::Value& list) const;
    const ExpandableCollectionConverter& Items() const;

    Ref<ExpandableCollectionConverter> converter;
    mutable WeakRef<Object> followed;
    mutable Subscription itemsChanged;
};

/// The same property of several objects. Its value is theirs where they agree, and null where they don't.
class MergedPropertyModel : public PropertyModelBase {
    CLASS(MergedPropertyModel, PropertyModelBase)
public:
    explicit MergedPropertyModel(std::vector<Ref<PropertyModelBase>> propertyModels);

    std::u16string Name() const override { return First().Name(); }
    std::u16string DisplayName() const override { return First().DisplayName(); }
    std::u16string Description() const override { return First().Description(); }
    std::u16string Category() const override { return First().Category(); }
    int SortOrder() const override { return First().SortOrder(); }
    base::Value Value() const override;
    std::vector<base::Value> Values() const override;
    const Type& ValueType() const override { return First().ValueType(); }
    /// A list of all.
    Ref<Object> Target() const override;
    /// The nearest class that all of them have in common.
    const Type& TargetType() const override;
    Ref<TypeConverter> Converter() const override { return First().Converter(); }
    bool IsValueReadOnly() const override {
        return GivenIsValueReadOnly().value_or(Any(&PropertyModelBase::IsValueReadOnly));
    }
    bool IsImmutable() const override { return Any(&PropertyModelBase::IsImmutable); }
    bool IsMergeable() const override { return false; }
    bool ShouldNotifyParentOnValueChange() const override {
        return Any(&PropertyModelBase::ShouldNotifyParentOnValueChange);
    }
    /// No value may only mean that they differ.
    bool IsNullable() const override {
        return std::ranges::all_of(propertyModels, [](const auto& model) { return model->IsNullable(); });
    }
    std::vector<base::Value> StandardValues() const override { return First().StandardValues(); }
    bool IsLimitedToStandardValues() const override { return Any(&PropertyModelBase::IsLimitedToStandardValues); }
    // Those of the first object that has any.
    std::vector<std::u16string> GetErrorMessages() const override {
        return FirstErrors(&PropertyModelBase::GetErrorMessages);
    }
    std::vector<std::u16string> GetObjectErrorMessages() const override {
        return FirstErrors(&PropertyModelBase::GetObjectErrorMessages);
    }
    bool IsModified() const override { return Any(&PropertyModelBase::IsModified); }
    bool CanResetValue() const override;
    void ResetValue() override;

protected:
    void OnConstructed() override;
    void WriteValue(const base::Value& value) override;

private:
    bool IsItem() const override { return First().IsItem(); }
    const PropertyModelBase& Described() const override { return First(); }
    const PropertyModelBase& First() const { return *propertyModels.front(); }
    bool Any(bool (PropertyModelBase::*question)() const) const;
    std::vector<std::u16string> FirstErrors(std::vector<std::u16string> (PropertyModelBase::*getter)() const) const;
    /// Once for all objects that change together: whoever is told asks every one of them.
    void TellLater(const std::u16string& name);
    void Tell(const std::u16string& name);

    std::vector<Ref<PropertyModelBase>> propertyModels;
    std::vector<Subscription> changed;
    bool isUpdatingValue = false;
    std::vector<std::u16string> untold;
};

/// A value of its own, for properties that no object has: PropertyGrid::Properties. In markup:
///
///     <grids:PropertyGrid.Properties>
///         <grids:PropertyModel Name="Zoom" ValueType="Double" Value="{Binding ZoomLevel, Mode=TwoWay}"/>
///     </grids:PropertyGrid.Properties>
class PropertyModel : public PropertyModelBase {
    CLASS(PropertyModel, PropertyModelBase)
public:
    PropertyModel() = default;
    PropertyModel(std::u16string name, base::Value value, const Type& valueType);

    OVERRIDING_PROPERTY(std::u16string, Name)
    /// The name, unless it has another one.
    OVERRIDING_PROPERTY(std::u16string, DisplayName)
    OVERRIDING_PROPERTY(std::u16string, Description)
    OVERRIDING_PROPERTY(std::u16string, Category)
    OVERRIDING_PROPERTY(DataModelSortImportance, SortImportance)
    OVERRIDING_PROPERTY(int, SortOrder)
    PROPERTY(base::Value, Tag, override)
    /// For templates. The model asks nothing of it: its value is its own.
    static const platform::DependencyProperty& TargetProperty();
    /// The class that editors take it for; they are chosen by it, too.
    const Type& TargetType() const override { return *OwnTargetType(); }
    static const platform::DependencyProperty& TargetTypeProperty();

    READ_ONLY_PROPERTY(base::Value, Value, override)
    /// Without one, that of the value. A text that is set as the value is read as this type.
    const Type& ValueType() const override;
    static const platform::DependencyProperty& ValueTypeProperty();
    /// Without one, that of the type.
    Ref<TypeConverter> Converter() const override;
    void SetConverter(Ref<TypeConverter> value);
    static const platform::DependencyProperty& ConverterProperty();
    PROPERTY(bool, IsValueReadOnly, override)
    OVERRIDING_PROPERTY(bool, IsImmutable)
    OVERRIDING_PROPERTY(bool, IsModified)
    OVERRIDING_PROPERTY(bool, CanResetValue)
    PROPERTY(base::Value, DefaultValue)
    void ResetValue() override { SetValue(DefaultValue()); }

    /// Without a list, those of the type.
    std::vector<base::Value> StandardValues() const override;
    bool IsLimitedToStandardValues() const override;
    void SetStandardValues(std::vector<base::Value> values, bool isLimited);
    static const platform::DependencyProperty& StandardValuesProperty();
    /// In place of the list: texts that stand for the values.
    static const platform::DependencyProperty& StandardValuesAsStringsProperty();
    static const platform::DependencyProperty& IsLimitedToStandardValuesProperty();

    // What shows it, before all that the grid knows for such properties
    PROPERTY(Ref<platform::DataTemplate>, NameTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, NameTemplateSelector)
    PROPERTY(base::Value, NameTemplateKey)
    PROPERTY(Ref<platform::DataTemplate>, ValueTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, ValueTemplateSelector)
    PROPERTY(base::Value, ValueTemplateKey)
    PROPERTY(DefaultValueTemplateKind, ValueTemplateKind)

protected:
    void OnConstructed() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void WriteValue(const base::Value& newValue) override;

private:
    Ref<Object> OwnTarget() const;
    const Type* OwnTargetType() const;
    std::optional<const Type*> OwnValueType() const;
    Ref<TypeConverter> OwnConverter() const;
    Ref<Object> OwnStandardValues() const;
    Ref<Object> OwnStandardTexts() const;
    bool OwnIsLimited() const;
    void OnNameChanged();
    void OnDisplayNameChanged();
    void OnValueChanged(const platform::PropertyChange& change);
    void ReadValueAsType();
    void OnTemplatesChanged();

    struct Given {
        std::u16string name;
        base::Value value;
        const Type* valueType;
    };
    std::optional<Given> given;  // to the constructor
    Ref<PropertyEditor> look;    // made of the templates
    bool hasOwnDisplayName = false;
    bool isNaming = false;
    bool isSettingValue = false;
};

/// Stands above all that a grid shows, and has no row.
class RootModel : public PropertyModelBase {
    CLASS(RootModel, PropertyModelBase)
public:
    RootModel(const Ref<PropertyModelHost>& host, std::vector<base::Value> dataObjects);
    std::u16string Name() const override { return u"__root"; }
    base::Value Value() const override { return dataObjects.empty() ? base::Value() : dataObjects.front(); }
    std::vector<base::Value> Values() const override { return dataObjects; }
    const Type& ValueType() const override { return Object::StaticType(); }
    /// The grid shows something else now.
    void Leave();

protected:
    void WriteValue(const base::Value&) override {}
    Ref<PropertyModelHost> OwnHost() const override { return host.lock(); }

private:
    WeakRef<PropertyModelHost> host;
    std::vector<base::Value> dataObjects;
};

/// A value is about to change, or has changed. Handlers may put another one in its place, or cancel.
struct PropertyModelValueChangeEventArgs : ui::CancelableEventArgs {
    PropertyModelValueChangeEventArgs(Ref<PropertyModelBase> propertyModel, Value value)
        : propertyModel(std::move(propertyModel)), value(std::move(value)) {}
    const Ref<PropertyModelBase> propertyModel;
    Value value;
};

/// An item comes into a list, or goes. Handlers may put another one in.
struct PropertyModelChildChangeEventArgs : ui::CancelableEventArgs {
    PropertyModelChildChangeEventArgs(Ref<PropertyModelBase> parentPropertyModel, Ref<PropertyModelBase> childPropertyModel,
                                      Value childValue)
        : parentPropertyModel(std::move(parentPropertyModel)),
          childPropertyModel(std::move(childPropertyModel)),
          childValue(std::move(childValue)) {}
    const Ref<PropertyModelBase> parentPropertyModel;
    /// Null for an item that is not there yet.
    const Ref<PropertyModelBase> childPropertyModel;
    Value childValue;
};

/// The grid, as its models know it.
class PropertyModelHost {
    INTERFACE(PropertyModelHost)
public:
    virtual ~PropertyModelHost() = default;
    /// Puts below the model what belongs there now.
    virtual void InitializeChildren(DataModelBase& model) = 0;
    virtual void RaisePropertyValueChangingEvent(PropertyModelValueChangeEventArgs& e) = 0;
    virtual void RaisePropertyValueChangedEvent(PropertyModelValueChangeEventArgs& e) = 0;
    virtual void RaiseChildPropertyAddingEvent(PropertyModelChildChangeEventArgs& e) = 0;
    virtual void RaiseChildPropertyAddedEvent(PropertyModelChildChangeEventArgs& e) = 0;
    virtual void RaiseChildPropertyRemovingEvent(PropertyModelChildChangeEventArgs& e) = 0;
    virtual void RaiseChildPropertyRemovedEvent(PropertyModelChildChangeEventArgs& e) = 0;
};

/// Lets markup read the models.
void DescribePropertyModels();

}  // namespace veltramond::grids
