#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/editboxes/parts/incremental_change.h"
#include "veltramond/editboxes/parts/part.h"
#include "veltramond/platform/properties/binding.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editboxes {

/// The order of two members of an enumeration: negative when the first comes first.
class IEnumValueComparer {
    INTERFACE(IEnumValueComparer)
public:
    virtual ~IEnumValueComparer() = default;
    virtual int Compare(const Value& left, const Value& right) const = 0;
};

/// By their names, whatever the case of the letters.
class EnumValueNameSortComparer : public Object, public IEnumValueComparer {
    CLASS(EnumValueNameSortComparer, Object)
public:
    static const Ref<EnumValueNameSortComparer>& Instance();
    int Compare(const Value& left, const Value& right) const override;
};

/// What people see of enumerations: members and combinations of flags, as names or as the texts that stand for them.
class EnumHelper {
public:
    // What a member is to people, beyond its name in the program. For RegisterTypes.
    static void SetDisplayName(const Value& member, std::u16string name);
    /// Nobody is offered the member.
    static void Hide(const Value& member);

    /// Those that people may choose, in ascending order of their numbers without sign. Each number once.
    static std::vector<Value> GetBrowsableValues(const Type& type);
    static bool IsFlagEnum(const Type* type) { return type && type->IsFlags(); }
    /// Null when nothing has this name or display name.
    static Value GetValue(const Type& type, std::u16string_view name);
    /// Empty when the member has none.
    static std::u16string GetDisplayAttributeName(const Type& type, const Value& value);
    /// The display name of a member, else its name; empty when there is no such member.
    static std::u16string GetDisplayAttributeName(const Type& type, std::u16string_view memberName);
    static bool IsValidValue(const Type* type, const Value& value);
    /// The lowest member; null when there is none.
    static Value GetDefaultValue(const Type* type);

    static std::u16string ConvertToString(const Value& value, bool useDisplayAttributes);
    /// Null for an empty text. None for a text with anything in it that is no name.
    static std::optional<Value> TryConvertFromString(const Type* type, std::u16string_view text, bool useDisplayAttributes);
    static PartList GenerateParts();
};

/// The whole text of an enumeration's value. Steps go to the neighbours that the request brings along.
class EnumPart : public PartBase, public ISpinnablePart<Value> {
public:
    std::optional<int> TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                    const base::Culture& culture) const override;
    bool ApplyIncrementalChange(IncrementalChangeRequest<Value>& request) const override;
};

/// Shows members in templates.
class EnumValueToStringConverter : public Object, public platform::IValueConverter {
    CLASS(EnumValueToStringConverter, Object)
public:
    Value Convert(const Value& value, const Type& targetType, const Value& parameter, std::u16string_view language) override;
    Value ConvertBack(const Value& value, const Type& targetType, const Value& parameter,
                      std::u16string_view language) override;
};

}  // namespace veltramond::editboxes
