#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/ui/data/property_descriptor.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::grids {

class PropertyModelBase;

/// What an editor can do with the values of a type: write them as text, list the usual ones, open them up. As it stands, it
/// knows enumerations and whatever has a ValueText. A property has one of its own where its class gives it as an attribute,
/// and a class where somebody has registered it:
///
///     TypeConverter::Register<Address>(Make<ExpandableObjectConverter>());
class TypeConverter : public Object {
    CLASS(TypeConverter, Object)
public:
    static Ref<TypeConverter> Default();
    /// For all values of the class, and of those derived from it.
    template <class T>
    static void Register(Ref<TypeConverter> converter) {
        Register(base::TypeOf<T>(), std::move(converter));
    }
    static void Register(const Type& type, Ref<TypeConverter> converter);
    /// That of the class or of its nearest base; else the default one.
    static Ref<TypeConverter> Find(const Type& type);

    /// None for null.
    virtual std::optional<std::u16string> ConvertToString(const Type& type, const Value& value) const;
    /// None for what is no value of the type.
    virtual std::optional<Value> ConvertFromString(const Type& type, std::u16string_view text) const;
    /// Whether anything that somebody types could be a value of the type.
    virtual bool CanConvertFromString(const Type& type) const;

    virtual std::vector<Value> GetStandardValues(const Type& type) const;
    /// Whether there are no others.
    virtual bool GetStandardValuesExclusive(const Type& type) const;

    virtual bool GetPropertiesSupported() const { return false; }
    virtual std::vector<Ref<ui::PropertyDescriptor>> GetProperties(const Ref<Object>&) const { return {}; }

    // What property grids ask. The answers may depend on the property and on the object that has it, its Target; without an
    // override, the type decides.
    virtual std::optional<std::u16string> ConvertToString(const PropertyModelBase& property, const Value& value) const;
    virtual std::optional<Value> ConvertFromString(const PropertyModelBase& property, std::u16string_view text) const;
    virtual bool CanConvertFromString(const PropertyModelBase& property) const;
    virtual std::vector<Value> GetStandardValues(const PropertyModelBase& property) const;
    virtual bool GetStandardValuesExclusive(const PropertyModelBase& property) const;
    virtual bool GetPropertiesSupported(const PropertyModelBase&) const { return GetPropertiesSupported(); }
    virtual std::vector<Ref<ui::PropertyDescriptor>> GetProperties(const PropertyModelBase&,
                                                                   const Ref<Object>& value) const {
        return GetProperties(value);
    }
};

/// Opens up any object.
class ExpandableObjectConverter : public TypeConverter {
    CLASS(ExpandableObjectConverter, TypeConverter)
public:
    bool CanConvertFromString(const Type& type) const override { return Default()->CanConvertFromString(type); }
    bool GetPropertiesSupported() const override { return true; }
    std::vector<Ref<ui::PropertyDescriptor>> GetProperties(const Ref<Object>& value) const override;
};

/// What can be done to lists of a type that is not known here. A list that nobody has registered is only read.
class CollectionHelper {
public:
    struct Access {
        const Type* itemType;
        /// Null when nobody can make one.
        std::function<Value()> createItem;
        std::function<void(Object& list, const Value& item)> add;
        std::function<void(Object& list, int index, const Value& item)> set;
        std::function<void(Object& list, int index)> removeAt;
    };
    /// For collections with Add, Set and RemoveAt: Register<base::ObservableCollection<std::u16string>>().
    template <class Collection>
    static void Register();

    /// Values under keys.
    struct DictionaryAccess {
        std::function<std::vector<Value>(const Object& dictionary)> keys;
        std::function<Value(const Object& dictionary, const Value& key)> get;
        std::function<void(Object& dictionary, const Value& key, const Value& item)> set;
        std::function<void(Object& dictionary, const Value& key)> remove;
    };
    static void RegisterDictionary(const Type& type, DictionaryAccess access);
    /// Null for what is no dictionary.
    static const DictionaryAccess* FindDictionary(const Value& dictionary);

    static bool IsCollection(const Type& type);
    static bool IsCollection(const Value& value);
    static int GetCount(const Value& list);
    /// Null for a list that cannot be changed.
    static const Access* Find(const Value& list);

private:
    static void Register(const Type& type, Access access);
};

template <class Collection>
void CollectionHelper::Register() {
    using Item = std::remove_cvref_t<decltype(std::declval<const Collection&>()[0])>;
    Access access{.itemType = &base::TypeOf<Item>()};
    if constexpr (base::RefTarget<Item>::IsRef) {
        access.createItem = [] {
            const Type& type = base::TypeOf<Item>();
            return base::CanMakeObject(type) ? Value(base::MakeObject(type)) : Value();
        };
    } else {
        access.createItem = [] { return Value(Item()); };
    }
    access.add = [](Object& list, const Value& item) { dynamic_cast<Collection&>(list).Add(item.As<Item>()); };
    access.set = [](Object& list, int index, const Value& item) {
        dynamic_cast<Collection&>(list).Set(index, item.As<Item>());
    };
    access.removeAt = [](Object& list, int index) { dynamic_cast<Collection&>(list).RemoveAt(index); };
    Register(Collection::StaticType(), std::move(access));
}

/// An item of a collection as a property of it.
class CollectionItemPropertyDescriptor : public ui::PropertyDescriptor {
    CLASS(CollectionItemPropertyDescriptor, ui::PropertyDescriptor)
public:
    const std::u16string& Name() const override { return name; }
    const Type& ComponentType() const override { return Object::StaticType(); }
    const Type& PropertyType() const override { return *itemType; }
    const std::vector<Value>& Attributes() const override { return attributes; }
    bool ShouldSerializeValue(const Object&) const override { return false; }
    bool CanResetValue(const Object&) const override { return false; }
    void ResetValue(Object&) const override {}

    virtual bool CanRemove() const = 0;
    /// Answers whether the item was there.
    virtual bool Remove() const = 0;

protected:
    CollectionItemPropertyDescriptor(const Ref<Object>& collection, bool isCollectionReadOnly, bool areItemsReadOnly)
        : collection(collection), isCollectionReadOnly(isCollectionReadOnly), areItemsReadOnly(areItemsReadOnly) {}

    WeakRef<Object> collection;
    bool isCollectionReadOnly;
    bool areItemsReadOnly;
    const Type* itemType = &Object::StaticType();
    std::u16string name;

private:
    std::vector<Value> attributes;
};

/// Named "[3]".
class ListItemPropertyDescriptor : public CollectionItemPropertyDescriptor {
    CLASS(ListItemPropertyDescriptor, CollectionItemPropertyDescriptor)
public:
    ListItemPropertyDescriptor(const Ref<Object>& list, int index, bool isCollectionReadOnly, bool areItemsReadOnly);

    bool IsReadOnly() const override;
    Value GetValue(const Object& component) const override;
    void SetValue(Object& component, const Value& value) const override;
    Subscription AddValueChanged(Object& component, ValueChangedHandler handler) const override;
    bool CanRemove() const override;
    bool Remove() const override;

private:
    int index;
};

/// Named as its key. It has the type of the present value: dictionaries hold anything.
class DictionaryItemPropertyDescriptor : public CollectionItemPropertyDescriptor {
    CLASS(DictionaryItemPropertyDescriptor, CollectionItemPropertyDescriptor)
public:
    DictionaryItemPropertyDescriptor(const Ref<Object>& dictionary, Value key, bool isCollectionReadOnly,
                                     bool areItemsReadOnly);

    bool IsReadOnly() const override { return areItemsReadOnly; }
    Value GetValue(const Object& component) const override;
    void SetValue(Object& component, const Value& value) const override;
    Subscription AddValueChanged(Object&, ValueChangedHandler) const override { return {}; }
    bool CanRemove() const override { return !isCollectionReadOnly; }
    bool Remove() const override;

private:
    const CollectionHelper::DictionaryAccess* access;
    Value key;
};

/// Shows how many items a list or dictionary has, and opens it up.
class ExpandableCollectionConverter : public TypeConverter {
    CLASS(ExpandableCollectionConverter, TypeConverter)
public:
    explicit ExpandableCollectionConverter(bool isCollectionReadOnly = false, bool areItemsReadOnly = false)
        : isCollectionReadOnly(isCollectionReadOnly), areItemsReadOnly(areItemsReadOnly) {}

    std::optional<std::u16string> ConvertToString(const Type& type, const Value& value) const override;
    std::optional<Value> ConvertFromString(const Type&, std::u16string_view) const override { return std::nullopt; }
    bool CanConvertFromString(const Type&) const override { return false; }
    bool GetPropertiesSupported() const override { return true; }
    std::vector<Ref<ui::PropertyDescriptor>> GetProperties(const Ref<Object>& value) const override;

    // Others may make items that nobody can make from nothing.
    virtual bool CanAddItem(const Value& list) const;
    virtual Value CreateItem(const Value& list) const;
    virtual bool AddItem(const Value& list, const Value& item) const;

private:
    bool isCollectionReadOnly;
    bool areItemsReadOnly;
};

}  // namespace veltramond::grids
