/*
 * Turns values into text and back for the rows of a grid, and lists what is inside objects, lists
 * and dictionaries. Lists and dictionaries are reached through two registries of access functions,
 * keyed by type, so that code without knowledge of the item type can read and change them.
 * ExpandableCollectionConverter makes one descriptor per item; the descriptor keeps only a weak
 * reference to its collection and looks again whether the item is still there before it changes a
 * list or removes anything. A list type has to be registered before its items can be edited.
 */
#include "grids/properties/type_converter.h"

#include "base/culture.h"
#include "base/date_parser.h"
#include "base/date_text.h"
#include "base/number_text.h"
#include "base/observable_collection.h"
#include "base/text_comparison.h"
#include "grids/grids_strings.h"
#include "platform/drawing/brush.h"
#include "platform/drawing/font.h"
#include "ui/shared/media/ui_color.h"

#include <algorithm>
#include <map>

namespace veltramond::grids {

using base::Culture;
using base::NumberStyles;
using base::TypeOf;

// One shared instance, made at the first call.
Ref<TypeConverter> TypeConverter::Default() {
    static const auto converter = Make<TypeConverter>();
    return converter;
}

// --- Text

namespace {

// Alpha comes first and each channel has two digits, so opaque red gives "#FFFF0000". The
// invariant culture keeps the text the same everywhere.
std::u16string ToWebColor(Color color) {
    std::u16string text = u"#";
    for (uint8_t channel : {color.a, color.r, color.g, color.b}) {
        text += base::FormatNumber(static_cast<int32_t>(channel), u"X2", Culture::Invariant());
    }
    return text;
}

template <class Integer>
std::optional<Value> ToInteger(std::u16string_view text) {
    // The limits of the type go to the parser, so that the cast below only narrows numbers that
    // fit.
    auto number = base::ParseInteger(text, NumberStyles::Integer, Culture::Current(), std::numeric_limits<Integer>::min(),
                                     std::numeric_limits<Integer>::max());
    return number ? std::optional(Value(static_cast<Integer>(*number))) : std::nullopt;
}

// Removes spaces and tabs at both ends; the result is a view into the given text and lives no
// longer. Text of blanks alone gives an empty view.
std::u16string_view Trimmed(std::u16string_view text) {
    size_t start = text.find_first_not_of(u" \t");
    return start == text.npos ? u"" : text.substr(start, text.find_last_not_of(u" \t") - start + 1);
}

}  // namespace

std::optional<std::u16string> TypeConverter::ConvertToString(const Type&, const Value& value) const {
    if (value.IsNull()) return std::nullopt;
    // The value's own type decides, not the declared one, so a property declared as Object still
    // shows a number as a number.
    const Type& type = *value.Type();
    if (auto* text = value.TryGet<std::u16string>()) return *text;
    // Has to come before the integers: an enumeration also yields an integer, and would show as a
    // number instead of its name.
    if (type.IsEnumeration()) return type.FormatMember(*value.ToInteger());
    if (auto* isTrue = value.TryGet<bool>()) return *isTrue ? u"True" : u"False";
    if (auto* number = value.TryGet<double>()) return base::FormatNumber(*number, u"", Culture::Current());
    if (auto* number = value.TryGet<float>()) return base::FormatNumber(*number, u"", Culture::Current());
    if (auto number = value.ToInteger()) return base::FormatNumber(*number, u"", Culture::Current());
    if (auto* date = value.TryGet<base::DateTime>()) return base::FormatDate(*date, u"g", Culture::Current());
    if (auto* color = value.TryGet<Color>()) return ToWebColor(*color);
    if (auto* family = value.TryGet<platform::FontFamily>()) return family->source;
    // Only a brush of one colour has a short text; other brushes fall through to the name of their
    // type.
    if (auto brush = base::As<platform::SolidColorBrush>(value.Object())) return ToWebColor(brush->Color());
    if (auto* named = value.TryGet<const Type*>()) return std::u16string((*named)->Name());
    return std::u16string(type.Name());
}

std::optional<Value> TypeConverter::ConvertFromString(const Type& type, std::u16string_view text) const {
    // Text is taken as it stands, blanks included, and so is the name of a font family below. An
    // Object property receives a string, whatever it held before.
    if (type == TypeOf<std::u16string>() || type == Object::StaticType()) return Value(text);
    if (type == TypeOf<platform::FontFamily>()) return Value(platform::FontFamily{std::u16string(text)});
    auto word = Trimmed(text);
    if (type.IsEnumeration()) {
        auto member = type.ParseMember(word, true);
        return member ? std::optional(type.MakeMember(*member)) : std::nullopt;
    }
    if (type == TypeOf<bool>()) {
        bool isTrue = base::EqualsText(word, u"True", base::StringComparison::OrdinalIgnoreCase);
        bool isFalse = base::EqualsText(word, u"False", base::StringComparison::OrdinalIgnoreCase);
        // Any other word gives none rather than false, so a typing error does not change the
        // value.
        return isTrue || isFalse ? std::optional(Value(isTrue)) : std::nullopt;
    }
    if (type == TypeOf<int32_t>()) return ToInteger<int32_t>(text);
    if (type == TypeOf<int64_t>()) return ToInteger<int64_t>(text);
    if (type == TypeOf<uint32_t>()) return ToInteger<uint32_t>(text);
    if (type == TypeOf<base::DateTime>()) {
        auto date = base::ParseDate(text, Culture::Current());
        return date ? std::optional(Value(*date)) : std::nullopt;
    }
    if (type == TypeOf<double>()) {
        auto number = base::ParseDouble(text, NumberStyles::Float | NumberStyles::Groups, Culture::Current());
        return number ? std::optional(Value(*number)) : std::nullopt;
    }
    if (type == TypeOf<float>()) {
        auto number = base::ParseDouble(text, NumberStyles::Float | NumberStyles::Groups, Culture::Current());
        return number ? std::optional(Value(static_cast<float>(*number))) : std::nullopt;
    }
    // True for SolidColorBrush and for the types it derives from, so a property declared as a
    // general brush can be set from a colour as well.
    bool isBrush = type.IsAssignableFrom(platform::SolidColorBrush::StaticType()) && !(type == Object::StaticType());
    if (type == TypeOf<Color>() || isBrush) {
        auto color = ui::UIColor::TryFromWebColor(word);
        if (!color) return std::nullopt;
        // Makes a new brush each time, so a brush that other objects share keeps its colour.
        return isBrush ? Value(Make<platform::SolidColorBrush>(color->ToColor())) : Value(color->ToColor());
    }
    return std::nullopt;
}

// --- Usual values

std::vector<Value> TypeConverter::GetStandardValues(const Type& type) const {
    if (type == TypeOf<bool>()) return {true, false};
    std::vector<Value> values;
    // Flags are left out because their members can be combined, and a list of single members would
    // not cover all values.
    if (type.IsEnumeration() && !type.IsFlags()) {
        for (const auto& member : type.Members()) values.push_back(type.MakeMember(member.value));
    }
    return values;
}

// True for just those types whose list above is complete. Both conditions have to change together,
// or a grid would offer a closed choice with values missing.
bool TypeConverter::GetStandardValuesExclusive(const Type& type) const {
    return type == TypeOf<bool>() || (type.IsEnumeration() && !type.IsFlags());
}

// --- What is inside

std::vector<Ref<ui::PropertyDescriptor>> ExpandableObjectConverter::GetProperties(const Ref<Object>& value) const {
    std::vector<Ref<ui::PropertyDescriptor>> properties;
    if (!value) return properties;
    // Goes by the class of the object itself, so properties of a derived class appear even where
    // the property is declared with its base.
    for (const auto* each : base::PropertiesOf(value->GetType())) {
        properties.push_back(Make<ui::PropertyInfoPropertyDescriptor>(*each));
    }
    return properties;
}

// --- Lists

static std::map<const Type*, CollectionHelper::Access>& KnownCollections() {
    // Made at the first use, so a type can be registered even while other statics are still being
    // initialised.
    static std::map<const Type*, CollectionHelper::Access> known;
    return known;
}

void CollectionHelper::Register(const Type& type, Access access) {
    // Registering a type again replaces its functions in place. The entries of a map do not move,
    // so pointers handed out by Find stay valid.
    KnownCollections()[&type] = std::move(access);
}

static std::map<const Type*, CollectionHelper::DictionaryAccess>& KnownDictionaries() {
    static std::map<const Type*, CollectionHelper::DictionaryAccess> known;
    return known;
}

void CollectionHelper::RegisterDictionary(const Type& type, DictionaryAccess access) {
    KnownDictionaries()[&type] = std::move(access);
}

/// That of the class or of its nearest base, or null.
template <class Access>
static const Access* FindFor(const Value& collection, const std::map<const Type*, Access>& known) {
    // Starts at the actual type and climbs, so a derived list without an entry uses that of its
    // base, and an entry of its own takes precedence. Without a type the loop does not run.
    for (const Type* type = collection.Type(); type; type = type->BaseType()) {
        auto found = known.find(type);
        if (found != known.end()) return &found->second;
    }
    return nullptr;
}

const CollectionHelper::DictionaryAccess* CollectionHelper::FindDictionary(const Value& dictionary) {
    return FindFor(dictionary, KnownDictionaries());
}

// Looks for this very type and does not climb to its bases, unlike the search by value.
bool CollectionHelper::IsCollection(const Type& type) {
    return KnownCollections().contains(&type) || KnownDictionaries().contains(&type);
}

// A list needs no registration to count here. Its items can then be shown, but without access
// functions they are read-only.
bool CollectionHelper::IsCollection(const Value& value) {
    return base::As<base::IReadOnlyList>(value.Object().get()) || FindDictionary(value);
}

int CollectionHelper::GetCount(const Value& collection) {
    auto* items = base::As<base::IReadOnlyList>(collection.Object().get());
    if (items) return items->Count();
    const auto* dictionary = FindDictionary(collection);
    // A dictionary is counted by collecting its keys, so the cost grows with its size.
    return dictionary ? static_cast<int>(dictionary->keys(*collection.Object()).size()) : 0;
}

const CollectionHelper::Access* CollectionHelper::Find(const Value& list) {
    return FindFor(list, KnownCollections());
}

ListItemPropertyDescriptor::ListItemPropertyDescriptor(const Ref<Object>& list, int index, bool isCollectionReadOnly,
                                                       bool areItemsReadOnly)
    : CollectionItemPropertyDescriptor(list, isCollectionReadOnly, areItemsReadOnly), index(index) {
    // Without an entry the item type stays as the base class set it.
    if (const auto* access = CollectionHelper::Find(list)) itemType = access->itemType;
    auto number = base::FormatNumber(index, u"", Culture::Current());
    name = SR::GetString(SRName::UIExpandableCollectionConverterIndexFormat, {number});
}

bool ListItemPropertyDescriptor::IsReadOnly() const {
    // A list that no longer exists locks to null, finds no access and so counts as read-only. A
    // read-only collection alone does not lock its items: that flag bars adding and removing.
    return areItemsReadOnly || !CollectionHelper::Find(collection.lock());
}

Value ListItemPropertyDescriptor::GetValue(const Object& component) const {
    auto* items = dynamic_cast<const base::IReadOnlyList*>(&component);
    // The list may have shrunk since this descriptor was made; an index past the end gives a null
    // value.
    return items && index < items->Count() ? items->ItemAt(index) : Value();
}

void ListItemPropertyDescriptor::SetValue(Object& component, const Value& value) const {
    // The registry is searched by value, which needs an owning reference. An object that no Ref
    // owns gives null here, and nothing is set.
    auto self = component.weak_from_this().lock();
    const auto* access = CollectionHelper::Find(self);
    // A value equal to the present one is not written, so the list has no needless change to
    // announce.
    if (access && index < CollectionHelper::GetCount(self) && GetValue(component) != value)
        access->set(component, index, value);
}

Subscription ListItemPropertyDescriptor::AddValueChanged(Object& component, ValueChangedHandler handler) const {
    auto* notifier = base::As<base::INotifyCollectionChanged>(&component);
    if (!notifier) return {};
    // The index is copied, so the subscription does not depend on the life of this descriptor.
    // Only a replacement that starts at this index reaches the handler; insertions and removals,
    // which shift the items, do not.
    return notifier->CollectionChanged().Subscribe([index = index, handler](Object& sender, const auto& change) {
        if (change.action == base::CollectionChange::Replace && change.newStartingIndex == index) handler(sender);
    });
}

bool ListItemPropertyDescriptor::CanRemove() const {
    return !isCollectionReadOnly && CollectionHelper::Find(collection.lock());
}

// The index is fixed while the items move up: after item 1 of a, b, c is removed, descriptor 1
// reads c and descriptor 2 finds nothing, for which Remove gives false.
bool ListItemPropertyDescriptor::Remove() const {
    Value items = collection.lock();
    const auto* access = CollectionHelper::Find(items);
    if (!access || index >= CollectionHelper::GetCount(items)) return false;
    access->removeAt(*items.Object(), index);
    return true;
}

DictionaryItemPropertyDescriptor::DictionaryItemPropertyDescriptor(const Ref<Object>& dictionary, Value key,
                                                                   bool isCollectionReadOnly, bool areItemsReadOnly)
    : CollectionItemPropertyDescriptor(dictionary, isCollectionReadOnly, areItemsReadOnly),
      access(CollectionHelper::FindDictionary(dictionary)),
      key(std::move(key)) {
    // GetValue uses access unchecked, so the dictionary must be non-null and registered, itself or
    // by a base; GetProperties below makes these descriptors only after finding an entry. A null
    // value leaves the item type as it was.
    if (const Type* type = GetValue(*dictionary).Type()) itemType = type;
    // The member is meant: the parameter of the same name has already been moved from.
    name = TypeConverter::Default()->ConvertToString(Object::StaticType(), this->key).value_or(u"");
    // A null key has no text, and an empty string would leave the row without a name; both get the
    // text for null.
    if (name.empty()) name = SR::GetString(SRName::UIExpandableCollectionConverterNullText);
}

Value DictionaryItemPropertyDescriptor::GetValue(const Object& component) const {
    return access->get(component, key);
}

void DictionaryItemPropertyDescriptor::SetValue(Object& component, const Value& value) const {
    access->set(component, key, value);
}

bool DictionaryItemPropertyDescriptor::Remove() const {
    auto dictionary = collection.lock();
    if (!dictionary || isCollectionReadOnly) return false;
    auto keys = access->keys(*dictionary);
    // The key may have been removed since; false then tells the caller that nothing changed.
    if (std::ranges::find(keys, key) == keys.end()) return false;
    access->remove(*dictionary, key);
    return true;
}

std::optional<std::u16string> ExpandableCollectionConverter::ConvertToString(const Type&, const Value& value) const {
    int count = CollectionHelper::GetCount(value);
    // Zero also stands for a value that is neither list nor dictionary.
    if (count == 0) return SR::GetString(SRName::UIExpandableCollectionConverterNoItemsText);
    if (count == 1) return SR::GetString(SRName::UIExpandableCollectionConverterOneItemText);
    return SR::GetString(SRName::UIExpandableCollectionConverterMultipleItemsFormat,
                         {base::FormatNumber(count, u"", Culture::Current())});
}

std::vector<Ref<ui::PropertyDescriptor>> ExpandableCollectionConverter::GetProperties(const Ref<Object>& value) const {
    std::vector<Ref<ui::PropertyDescriptor>> items;
    // Dictionaries come first, since their items are found by key, not by index.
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
    // Makes a trial item and drops it, so createItem runs at each call and should be cheap and
    // free of side effects. A null item means that none can be added.
    return !isCollectionReadOnly && !CreateItem(list).IsNull();
}

Value ExpandableCollectionConverter::CreateItem(const Value& list) const {
    // Searches the lists only: a type registered just as a dictionary gives null, and so offers no
    // adding.
    const auto* access = CollectionHelper::Find(list);
    return access ? access->createItem() : Value();
}

bool ExpandableCollectionConverter::AddItem(const Value& list, const Value& item) const {
    const auto* access = isCollectionReadOnly ? nullptr : CollectionHelper::Find(list);
    if (access) access->add(*list.Object(), item);
    // True means that add was called. The list itself may still have its own say about the item.
    return access != nullptr;
}

}  // namespace veltramond::grids
