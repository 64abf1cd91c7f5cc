/*
 * Collects the known attributes of an assembly once, as a flat list sorted by owner, so that
 * ForEach finds those of one owner by binary search. The constructor goes from each attribute row
 * to the constructor it calls, from there to the declaring type, and compares that with the table
 * of names. Arguments stay undecoded until ForEach hands the callback a reader for them.
 */
#include "veltramond/languages/dotnet/types/binary/attribute_table.h"

#include <algorithm>
#include <iterator>
#include <map>

namespace veltramond::languages::dotnet {
namespace {

struct KnownName {
    std::string_view namespaceName;
    std::string_view name;
    KnownAttribute attribute;
};
constexpr KnownName Names[] = {
    {"System.Reflection", "DefaultMemberAttribute", KnownAttribute::DefaultMember},
    {"System.Runtime.CompilerServices", "DynamicAttribute", KnownAttribute::Dynamic},
    {"System.ComponentModel", "EditorBrowsableAttribute", KnownAttribute::EditorBrowsable},
    {"System.Runtime.CompilerServices", "ExtensionAttribute", KnownAttribute::Extension},
    {"System", "ObsoleteAttribute", KnownAttribute::Obsolete},
    {"System", "ParamArrayAttribute", KnownAttribute::ParamArray},
    {"Microsoft.VisualBasic.CompilerServices", "StandardModuleAttribute", KnownAttribute::StandardModule},
    {"System.Runtime.CompilerServices", "TupleElementNamesAttribute", KnownAttribute::TupleElementNames},
};

/// The type whose constructor makes an attribute.
Token FindAttributeType(const Metadata& metadata, Token constructor) {
    if (constructor.row == 0) return {};
    if (constructor.table == Table::MemberRef) return metadata.GetToken(Table::MemberRef, constructor.row, 0);
    // The last type whose methods begin before it, or with it.
    uint32_t first = 1, end = metadata.RowCount(Table::TypeDef) + 1;
    // The type at first begins at or before the constructor, the one at end behind it. If three
    // types begin at methods 1, 4 and 4, constructor 4 moves first to 2 and then to 3: the second
    // type is empty, and the third owns the method.
    while (end - first > 1) {
        uint32_t middle = first + (end - first) / 2;
        (metadata.Get(Table::TypeDef, middle, 5) <= constructor.row ? first : end) = middle;
    }
    return {Table::TypeDef, first};
}

KnownAttribute Recognize(const Metadata& metadata, Token constructor) {
    Token type = FindAttributeType(metadata, constructor);
    // The parent of a MemberRef can also be something other than a plain type. For TypeRef and
    // TypeDef alike, column 1 is the name and column 2 the namespace.
    if (type.row == 0 || (type.table != Table::TypeRef && type.table != Table::TypeDef)) return KnownAttribute::None;
    std::string_view name = metadata.NameAt(metadata.Get(type.table, type.row, 1));
    // Finds one entry at most, so the simple names in the table must stay distinct.
    auto found = std::ranges::find(Names, name, &KnownName::name);
    if (found == std::end(Names) || metadata.NameAt(metadata.Get(type.table, type.row, 2)) != found->namespaceName)
        return KnownAttribute::None;
    return found->attribute;
}

}  // namespace

AttributeTable::AttributeTable(const Metadata& metadata) : metadata(metadata) {
    std::map<Token, KnownAttribute> constructors;
    for (uint32_t row = 1; row <= metadata.RowCount(Table::CustomAttribute); ++row) {
        try {
            Token constructor = metadata.GetToken(Table::CustomAttribute, row, 1);
            auto [known, isNew] = constructors.try_emplace(constructor);
            // Should this throw, the constructor stays in the map as None, and later rows that use
            // it are skipped.
            if (isNew) known->second = Recognize(metadata, constructor);
            if (known->second == KnownAttribute::None) continue;
            entries.push_back({metadata.GetToken(Table::CustomAttribute, row, 0), known->second,
                               metadata.Get(Table::CustomAttribute, row, 2)});
        } catch (const DamagedAssembly&) {
            // Its owner goes without it.
        }
    }
    // ForEach relies on this order; being stable, it keeps the attributes of one owner in the
    // order of their rows.
    std::ranges::stable_sort(entries, {}, &Entry::owner);
}

void AttributeTable::ForEach(Token owner, const Read& read) const {
    for (const Entry& entry : std::ranges::equal_range(entries, owner, {}, &Entry::owner)) {
        ByteReader arguments = metadata.BlobAt(entry.blob);
        // Two bytes of prolog stand before the arguments.
        if (arguments.BytesLeft() > 2) arguments.Skip(2);
        read(entry.attribute, arguments);
    }
}

std::string_view AttributeTable::ReadText(ByteReader& arguments) {
    uint32_t size = arguments.Compressed();
    return arguments.Take(size);
}

}  // namespace veltramond::languages::dotnet
