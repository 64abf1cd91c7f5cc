/*
 * Turns property values into text and back, offers their usual values, and lists what is inside
 * objects and collections. Converters and collection access are kept in static maps by type, and
 * most lookups climb from a type to its bases. Calls made for a property are passed on to the
 * overloads for its value type. For collections, ExpandableCollectionConverter makes one
 * descriptor per item, which reads and changes that item by index or key through the registered
 * access functions, so a type must be registered before its items can be edited.
 */
#include "veltramond/grids/properties/type_converter.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/grids/properties/property_model.h"
#include "veltramond/grids/properties/value_text.h"
#include "veltramond/grids/string_resources.h"

#include <algorithm>
#include <map>

namespace veltramond::grids {

using base::Culture;
using base::TypeOf;

Ref<TypeConverter> TypeConverter::Default() {
    static const auto converter = Make<TypeConverter>();
    return converter;
}

/// That of the class or of its nearest base, or null.
template <class T>
static const T* FindFor(const Type* type, const std::map<const Type*, T>& known) {
    // What is registered for a base serves derived types too, unless a nearer one has its own
    // entry. A null type gives null at once. The result points into the map, where a std::map
    // keeps it in place while other entries are added.
    for (; type; type = type->BaseType()) {
        auto found = known.find(type);
        if (found != known.end()) return &found->second;
    }
    return nullptr;
}

static std::map<const Type*, Ref<TypeConverter>>& KnownConverters() {
    // Made on first use, so that Register also works while other static objects are still being
    // set up.
    static std::map<const Type*, Ref<TypeConverter>> known;
    return known;
}

// Registering a type again replaces its former converter. The key is the address of the Type, so
// that object must stay alive.
void TypeConverter::Register(const Type& type, Ref<TypeConverter> converter) {
    KnownConverters()[&type] = std::move(converter);
}

// Never null unless a null converter was registered, so callers such as PropertyModel::Converter
// use the result directly.
Ref<TypeConverter> TypeConverter::Find(const Type& type) {
    const auto* known = FindFor(&type, KnownConverters());
    return known ? *known : Default();
}

// --- For one property

std::optional<std::u16string> TypeConverter::ConvertToString(const PropertyModelBase& property, const Value& value) const {
    // Here and in the next four methods the property contributes only its ValueType; a converter
    // that needs more of the property has to work at this level.
    return ConvertToString(property.ValueType(), value);
}

std::optional<Value> TypeConverter::ConvertFromString(const PropertyModelBase& property, std::u16string_view text) const {
    return ConvertFromString(property.ValueType(), text);
}

bool TypeConverter::CanConvertFromString(const PropertyModelBase& property) const {
    return CanConvertFromString(property.ValueType());
}

std::vector<Value> TypeConverter::GetStandardValues(const PropertyModelBase& property) const {
    return GetStandardValues(property.ValueType());
}

bool TypeConverter::GetStandardValuesExclusive(const PropertyModelBase& property) const {
    return GetStandardValuesExclusive(property.ValueType());
}

// --- Text

std::optional<std::u16string> TypeConverter::ConvertToString(const Type&, const Value& value) const {
    // The declared type is ignored and the value's own type decides, so a number in a property of
    // type Object is still written as a number. Null has no text, which differs from an empty one.
    if (value.IsNull()) return std::nullopt;
    const Type& type = *value.Type();
    if (type.IsEnumeration()) return type.FormatMember(*value.ToInteger());
    if (const auto* known = ValueText::Find(type)) return known->write(value);
    // A value that is itself a type shows the name of that type. Anything else without a known
    // text form shows the name of its class, which cannot be read back into the value.
    const auto* named = value.TryGet<const Type*>();
    return std::u16string((named ? **named : type).Name());
}

std::optional<Value> TypeConverter::ConvertFromString(const Type& type, std::u16string_view text) const {
    // An Object property accepts any text and keeps it as text: 12 does not become a number here.
    if (type == Object::StaticType()) return Value(text);
    if (type.IsEnumeration()) {
        auto member = type.ParseMember(base::Trim(text), true);
        return member ? std::optional(type.MakeMember(*member)) : std::nullopt;
    }
    // No result means that the text could not be read; it is not the same as a null value.
    const auto* known = ValueText::Find(type);
    return known ? known->read(text) : std::nullopt;
}

// For TypeConverter itself the answer matches the routes in ConvertFromString: Object,
// enumerations and types known to ValueText. A derived converter answers true for every type
// unless it overrides this.
bool TypeConverter::CanConvertFromString(const Type& type) const {
    // One of its own kind knows what it reads.
    return !(GetType() == StaticType()) || type == Object::StaticType() || type.IsEnumeration() || ValueText::Find(type);
}

// --- Usual values

std::vector<Value> TypeConverter::GetStandardValues(const Type& type) const {
    if (type == TypeOf<bool>()) return {true, false};
    std::vector<Value> values;
    // Flags are left out because their values can be combined: members 1 and 2 also allow 3, which
    // a list of members would not show.
    if (type.IsEnumeration() && !type.IsFlags()) {
        for (const auto& member : type.Members()) values.push_back(type.MakeMember(member.value));
    }
    return values;
}

// The condition has to match GetStandardValues. If it held for a type without listed values, an
// editor limited to the list would have nothing to offer.
bool TypeConverter::GetStandardValuesExclusive(const Type& type) const {
    return type == TypeOf<bool>() || (type.IsEnumeration() && !type.IsFlags());
}

// --- What is inside

std::vector<Ref<ui::PropertyDescriptor>> ExpandableObjectConverter::GetProperties(const Ref<Object>& value) const {
    std::vector<Ref<ui::PropertyDescriptor>> properties;
    if (!value) return properties;
    // The actual class of the object is asked, not the declared type of the property, so
    // properties added by a derived class appear too.
    for (const auto* each : base::PropertiesOf(value->GetType())) {
        properties.push_back(Make<ui::PropertyInfoPropertyDescriptor>(*each));
    }
    return properties;
}

// --- Lists

static std::map<const Type*, CollectionHelper::Access>& KnownCollections() {
    static std::map<const Type*, CollectionHelper::Access> known;
    return known;
}

void CollectionHelper::Register(const Type& type, Access access) {
    KnownCollections()[&type] = std::move(access);
}

static std::map<const Type*, CollectionHelper::DictionaryAccess>& KnownDictionaries() {
    static std::map<const Type*, CollectionHelper::DictionaryAccess> known;
    return known;
}

void CollectionHelper::RegisterDictionary(const Type& type, DictionaryAccess access) {
    KnownDictionaries()[&type] = std::move(access);
}

const CollectionHelper::DictionaryAccess* CollectionHelper::FindDictionary(const Value& dictionary) {
    return FindFor(dictionary.Type(), KnownDictionaries());
}

// Only a type registered itself counts here, not one derived from it. The overload for a value is
// wider: it takes any IReadOnlyList, registered or not, and dictionaries whose base is registered.
bool CollectionHelper::IsCollection(const Type& type) {
    return KnownCollections().contains(&type) || KnownDictionaries().contains(&type);
}

bool CollectionHelper::IsCollection(const Value& value) {
    return base::As<base::IReadOnlyList>(value.Object().get()) || FindDictionary(value);
}

// Anything that is neither list nor dictionary counts as 0, so callers can loop over the result
// without testing first.
int CollectionHelper::GetCount(const Value& collection) {
    auto* items = base::As<base::IReadOnlyList>(collection.Object().get());
    if (items) return items->Count();
    const auto* dictionary = FindDictionary(collection);
    return dictionary ? static_cast<int>(dictionary->keys(*collection.Object()).size()) : 0;
}

// Null means that there is no way to change the list, though it may still be readable through
// IReadOnlyList. The descriptors below use this as their test for editing.
const CollectionHelper::Access* CollectionHelper::Find(const Value& list) {
    return FindFor(list.Type(), KnownCollections());
}

ListItemPropertyDescriptor::ListItemPropertyDescriptor(const Ref<Object>& list, int index, bool isCollectionReadOnly,
                                                       bool areItemsReadOnly)
    : CollectionItemPropertyDescriptor(list, isCollectionReadOnly, areItemsReadOnly), index(index) {
    // An unregistered list leaves itemType as the base class set it. The name is built once from
    // the index, counted from 0, in the culture current at that moment.
    if (const auto* access = CollectionHelper::Find(list)) itemType = access->itemType;
    auto number = base::FormatNumber(index, u"", Culture::Current());
    name = SR::GetString(SRName::UIExpandableCollectionConverterIndexFormat, {number});
}

// A collection that is gone also makes the item read-only, as the descriptor does not keep it
// alive. isCollectionReadOnly does not count here: it concerns adding and removing, not replacing
// an item.
bool ListItemPropertyDescriptor::IsReadOnly() const {
    return areItemsReadOnly || !CollectionHelper::Find(collection.lock());
}

Value ListItemPropertyDescriptor::GetValue(const Object& component) const {
    auto* items = dynamic_cast<const base::IReadOnlyList*>(&component);
    // The list may have shrunk since the descriptor was made: index 2 in a list of two items gives
    // null.
    return items && index < items->Count() ? items->ItemAt(index) : Value();
}

void ListItemPropertyDescriptor::SetValue(Object& component, const Value& value) const {
    auto self = component.weak_from_this().lock();
    const auto* access = CollectionHelper::Find(self);
    // Writing an equal value is skipped, which spares listeners a replacement that changes
    // nothing.
    if (access && index < CollectionHelper::GetCount(self) && GetValue(component) != value)
        access->set(component, index, value);
}

Subscription ListItemPropertyDescriptor::AddValueChanged(Object& component, ValueChangedHandler handler) const {
    auto* notifier = base::As<base::INotifyCollectionChanged>(&component);
    if (!notifier) return {};
    // The index is copied into the handler, so the subscription does not depend on this descriptor
    // staying alive. Items added or removed are not reported here, as they concern the list and
    // not a value at this position.
    return notifier->CollectionChanged().Subscribe([index = index, handler](Object& sender, const auto& change) {
        if (change.action == base::CollectionChange::Replace && change.newStartingIndex == index) handler(sender);
    });
}

bool ListItemPropertyDescriptor::CanRemove() const {
    return !isCollectionReadOnly && CollectionHelper::Find(collection.lock());
}

bool ListItemPropertyDescriptor::Remove() const {
    Value items = collection.lock();
    const auto* access = CollectionHelper::Find(items);
    // Descriptors go by position, so after a removal those behind it mean other items: with a, b
    // and c, removing index 1 makes index 1 read c. They need to be fetched again.
    if (!access || index >= CollectionHelper::GetCount(items)) return false;
    access->removeAt(*items.Object(), index);
    return true;
}

DictionaryItemPropertyDescriptor::DictionaryItemPropertyDescriptor(const Ref<Object>& dictionary, Value key,
                                                                   bool isCollectionReadOnly, bool areItemsReadOnly)
    : CollectionItemPropertyDescriptor(dictionary, isCollectionReadOnly, areItemsReadOnly),
      access(CollectionHelper::FindDictionary(dictionary)),
      key(std::move(key)) {
    // The dictionary must be alive and its type registered, as GetProperties ensures, because
    // access is used without a test. A null value leaves itemType as it was.
    if (const Type* type = GetValue(*dictionary).Type()) itemType = type;
    // this->key is needed, since the parameter of the same name has been moved from. A null or
    // empty key would leave the row without a name, so it gets the text for null.
    name = TypeConverter::Default()->ConvertToString(Object::StaticType(), this->key).value_or(u"");
    if (name.empty()) name = SR::GetString(SRName::UIExpandableCollectionConverterNullText);
}

Value DictionaryItemPropertyDescriptor::GetValue(const Object& component) const {
    return access->get(component, key);
}

void DictionaryItemPropertyDescriptor::SetValue(Object& component, const Value& value) const {
    access->set(component, key, value);
}

// True only if the key was there to remove, so a second call for the same key returns false.
bool DictionaryItemPropertyDescriptor::Remove() const {
    auto dictionary = collection.lock();
    if (!dictionary || isCollectionReadOnly) return false;
    auto keys = access->keys(*dictionary);
    if (std::ranges::find(keys, key) == keys.end()) return false;
    access->remove(*dictionary, key);
    return true;
}

std::optional<std::u16string> ExpandableCollectionConverter::ConvertToString(const Type&, const Value& value) const {
    // A null value has a count of 0 and reads as a collection without items.
    int count = CollectionHelper::GetCount(value);
    if (count == 0) return SR::GetString(SRName::UIExpandableCollectionConverterNoItemsText);
    if (count == 1) return SR::GetString(SRName::UIExpandableCollectionConverterOneItemText);
    return SR::GetString(SRName::UIExpandableCollectionConverterMultipleItemsFormat,
                         {base::FormatNumber(count, u"", Culture::Current())});
}

std::vector<Ref<ui::PropertyDescriptor>> ExpandableCollectionConverter::GetProperties(const Ref<Object>& value) const {
    std::vector<Ref<ui::PropertyDescriptor>> items;
    // The descriptors mirror the keys or the count at this moment; items added later appear only
    // after another call.
    if (const auto* dictionary = CollectionHelper::FindDictionary(value)) {
        for (const auto& key : dictionary->keys(*value)) {
            items.push_back(Make<DictionaryItemPropertyDescriptor>(value, key, isCollectionReadOnly, areItemsReadOnly));
        }
        return items;
    }
    for (int i = 0; i < CollectionHelper::GetCount(value); ++i) {
        items.push_back(Make<ListItemPropertyDescriptor>(value, i, isCollectionReadOnly, areItemsReadOnly));
    }
    return items;
}

bool ExpandableCollectionConverter::CanAddItem(const Value& list) const {
    // A trial item is created and thrown away to find out whether one can be made, so createItem
    // runs on each question and should have no lasting effects.
    return !isCollectionReadOnly && !CreateItem(list).IsNull();
}

Value ExpandableCollectionConverter::CreateItem(const Value& list) const {
    // Looks among lists only: a type registered just as a dictionary gives null, and so offers no
    // adding.
    const auto* access = CollectionHelper::Find(list);
    return access ? access->createItem() : Value();
}

// True means that the item was handed to the access function; a read-only collection or an
// unregistered type gives false and stays unchanged.
bool ExpandableCollectionConverter::AddItem(const Value& list, const Value& item) const {
    const auto* access = isCollectionReadOnly ? nullptr : CollectionHelper::Find(list);
    if (access) access->add(*list.Object(), item);
    return access != nullptr;
}

}  // namespace veltramond::grids
