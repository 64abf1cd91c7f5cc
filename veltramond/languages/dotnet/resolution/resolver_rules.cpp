/*
 * Holds the rules of C# and VB as constant data, and tells from the kind and text of a literal
 * which type it has. GetLiteralType answers kinds with a fixed type directly and hands numbers to
 * FindType with the suffix tables of the rules it is called on, so one path serves both languages.
 * The names it returns are views of string literals, which live as long as the program.
 */
#include "veltramond/languages/dotnet/resolution/resolver_rules.h"

#include "veltramond/base/unicode.h"

namespace veltramond::languages::dotnet {
namespace {

using Suffix = ResolverRules::Suffix;

// Longer suffixes stand before those they end with: were `L` first, `1UL` would match it and
// become Int64 instead of UInt64.
constexpr Suffix CSharpIntegerSuffixes[] = {{u"UL", u"UInt64"}, {u"LU", u"UInt64"}, {u"L", u"Int64"}, {u"U", u"UInt32"}};
constexpr Suffix CSharpRealSuffixes[] = {{u"F", u"Single"}, {u"M", u"Decimal"}};
// `US` has to come before `S` for the same reason, and `UL` before `L`: `5US` is UInt16, `5S` is
// Int16.
constexpr Suffix VBIntegerSuffixes[] = {
    {u"US", u"UInt16"}, {u"UI", u"UInt32"}, {u"UL", u"UInt64"}, {u"S", u"Int16"}, {u"L", u"Int64"}};
constexpr Suffix VBRealSuffixes[] = {{u"F", u"Single"}, {u"D", u"Decimal"}};

std::u16string_view FindType(std::span<const Suffix> suffixes, std::u16string_view text, std::u16string_view otherwise) {
    for (const Suffix& suffix : suffixes) {
        // At least one character must remain before the suffix. This also keeps the subtraction
        // below from wrapping around, as sizes are unsigned.
        if (text.size() <= suffix.text.size()) continue;
        if (base::EqualsIgnoreCase(text.substr(text.size() - suffix.text.size()), suffix.text)) return suffix.typeName;
    }
    return otherwise;
}

}  // namespace

constinit const ResolverRules CSharpResolverRules = {
    .nativeTypes = CSharpNativeTypes,
    .isCaseSensitive = true,
    .hasWideImports = false,
    .canCallWithoutParentheses = false,
    .hasFieldKeyword = true,
    .hasSharedSwitchVariables = true,
    .hasRealDivision = false,
    .hasImplicitProjections = false,
    .constructorName = {},
    .integerSuffixes = CSharpIntegerSuffixes,
    .realSuffixes = CSharpRealSuffixes,
};
constinit const ResolverRules VBResolverRules = {
    .nativeTypes = VBNativeTypes,
    .isCaseSensitive = false,
    .hasWideImports = true,
    .canCallWithoutParentheses = true,
    .hasFieldKeyword = false,
    .hasSharedSwitchVariables = false,
    .hasRealDivision = true,
    .hasImplicitProjections = true,
    .constructorName = u"New",
    .integerSuffixes = VBIntegerSuffixes,
    .realSuffixes = VBRealSuffixes,
};

std::u16string_view ResolverRules::GetLiteralType(LiteralExpressionKind kind, std::u16string_view text) const {
    switch (kind) {
        case LiteralExpressionKind::Boolean:
            return u"Boolean";
        case LiteralExpressionKind::DecimalInteger:
        case LiteralExpressionKind::OctalInteger:
        case LiteralExpressionKind::BinaryInteger:
        case LiteralExpressionKind::HexadecimalInteger:
            return FindType(integerSuffixes, text, u"Int32");
        // `1.5` matches no suffix and is Double. `1.5D` stays Double in C#, whose table has no
        // `D`, but is Decimal in VB.
        case LiteralExpressionKind::Real:
            return FindType(realSuffixes, text, u"Double");
        case LiteralExpressionKind::Character:
            return u"Char";
        case LiteralExpressionKind::String:
        case LiteralExpressionKind::VerbatimString:
        case LiteralExpressionKind::InterpolatedString:
        case LiteralExpressionKind::InterpolatedVerbatimString:
            return u"String";
        case LiteralExpressionKind::DateTime:
            return u"DateTime";
        // Names are relative to System, so a deeper namespace has to be spelled out here.
        case LiteralExpressionKind::Xml:
            return u"Xml.Linq.XElement";
        case LiteralExpressionKind::None:
        case LiteralExpressionKind::Null:
            return {};
    }
    return {};
}

}  // namespace veltramond::languages::dotnet
