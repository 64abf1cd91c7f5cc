/*
 * Translates between the type keywords of C# or VB and full names of the core library. Each
 * language has one table and one NativeTypes object over it, and both lookups scan that table from
 * the top and return the first match.
 */
#include "veltramond/languages/dotnet/syntax/native_types.h"

#include "veltramond/base/unicode.h"

namespace veltramond::languages::dotnet {
namespace {

// Entries marked false are understood but not shown: `dynamic` resolves to System.Object, which is
// shown as `object`.
constexpr NativeTypes::Entry CSharpEntries[] = {
    {u"bool", u"System.Boolean"},
    {u"byte", u"System.Byte"},
    {u"char", u"System.Char"},
    {u"decimal", u"System.Decimal"},
    {u"double", u"System.Double"},
    {u"dynamic", u"System.Object", false},
    {u"float", u"System.Single"},
    {u"int", u"System.Int32"},
    {u"long", u"System.Int64"},
    // Most code writes the names of these two types.
    {u"nint", u"System.IntPtr", false},
    {u"nuint", u"System.UIntPtr", false},
    {u"object", u"System.Object"},
    {u"sbyte", u"System.SByte"},
    {u"short", u"System.Int16"},
    {u"string", u"System.String"},
    {u"uint", u"System.UInt32"},
    {u"ulong", u"System.UInt64"},
    {u"ushort", u"System.UInt16"},
    {u"void", u"System.Void"},
};

constexpr NativeTypes::Entry VBEntries[] = {
    {u"Boolean", u"System.Boolean"}, {u"Byte", u"System.Byte"},       {u"Char", u"System.Char"},
    {u"Date", u"System.DateTime"},   {u"Decimal", u"System.Decimal"}, {u"Double", u"System.Double"},
    {u"Integer", u"System.Int32"},   {u"Long", u"System.Int64"},      {u"Object", u"System.Object"},
    {u"SByte", u"System.SByte"},     {u"Short", u"System.Int16"},     {u"Single", u"System.Single"},
    {u"String", u"System.String"},   {u"UInteger", u"System.UInt32"}, {u"ULong", u"System.UInt64"},
    {u"UShort", u"System.UInt16"},
};

}  // namespace

// The objects hold spans over the tables, which live as long as the program. The flag makes C#
// keywords case-sensitive and VB keywords not.
constinit const NativeTypes CSharpNativeTypes(CSharpEntries, true);
constinit const NativeTypes VBNativeTypes(VBEntries, false);

// `Int` finds nothing in C#, while `INTEGER` finds System.Int32 in VB.
std::u16string_view NativeTypes::GetResolvedNativeType(std::u16string_view keyword) const {
    for (const Entry& entry : entries)
        if (isCaseSensitive ? entry.keyword == keyword : base::EqualsIgnoreCase(entry.keyword, keyword))
            return entry.fullName;
    return {};
}

// Full names are compared with case in both languages. System.IntPtr yields an empty result, as
// its C# entry is not shown and VB has none.
std::u16string_view NativeTypes::GetNativeTypeKeyword(std::u16string_view fullName) const {
    for (const Entry& entry : entries)
        if (entry.isShown && entry.fullName == fullName) return entry.keyword;
    return {};
}

}  // namespace veltramond::languages::dotnet
