/*
 * Defines the enumerations that syntax nodes store for words and signs of C# and VB. Modifiers and
 * ParameterModifiers are sets of bits, joined with `|` and tested with Has; the others are single
 * choices numbered from 0. Apart from TypeDeclarationKind and TypeMemberDeclarationKind, each is
 * listed again below the namespace with its names as text. Those lists repeat the numbers by hand,
 * so a change to an enumeration has to be made in both places.
 */
#pragma once

#include "veltramond/base/type.h"

#include <cstdint>

namespace veltramond::languages::dotnet {

/// The words before a declaration, by their meaning. The lowest four bits tell who has access.
enum class Modifiers : uint32_t {
    // Has(set, None) is true for every set, because `set & 0` is 0; compare with None to find an
    // empty set.
    None = 0,
    Private = 1,
    Assembly = 2,
    Family = 4,
    Public = 8,
    // 4 | 2 = 6, which is `protected internal` in C#. Has(FamilyOrAssembly, Family) is true as
    // well, so compare the bits under AccessMask when the exact access matters.
    FamilyOrAssembly = Family | Assembly,
    // 1 + 2 + 4 + 8, for cutting out the access: (Public | Static) & AccessMask is 1048584 & 15 =
    // 8, so Public.
    AccessMask = 15,
    // From here each value is twice the one before, up to ByRef at bit 27. Bits 4 to 7 are unused.
    Abstract = 256,
    Async = 512,
    Default = 1024,
    External = 2048,
    // IsStandardModule requires this bit before it looks at any attribute.
    Final = 4096,
    Iterator = 8192,
    Narrowing = 16384,
    New = 32768,
    Partial = 65536,
    Overloads = 131072,
    Override = 262144,
    ReadOnly = 524288,
    Static = 1048576,
    Unsafe = 2097152,
    Virtual = 4194304,
    Volatile = 8388608,
    Widening = 16777216,
    WithEvents = 33554432,
    WriteOnly = 67108864,
    ByRef = 134217728,
};
// One byte is enough: all five bits together make 31.
enum class ParameterModifiers : uint8_t {
    None = 0,
    ByReference = 1,
    Output = 2,
    ParameterArray = 4,
    Optional = 8,
    Extension = 16
};

// Scoped enumerations have no `|` or `&` of their own, so this makes them. The detour over
// uint32_t holds the values of both sets. Has asks for all bits: with Final | Public = 4104,
// testing for Final gives 4104 & 4096 = 4096 and is true, while Has(Public, Final | Public) gets 8
// instead of 4104 and is false.
#define FLAG_OPERATIONS(Flags)                                                                 \
    constexpr Flags operator|(Flags left, Flags right) {                                       \
        return static_cast<Flags>(static_cast<uint32_t>(left) | static_cast<uint32_t>(right)); \
    }                                                                                          \
    constexpr Flags operator&(Flags left, Flags right) {                                       \
        return static_cast<Flags>(static_cast<uint32_t>(left) & static_cast<uint32_t>(right)); \
    }                                                                                          \
    constexpr bool Has(Flags set, Flags all) {                                                 \
        return (set & all) == all;                                                             \
    }
FLAG_OPERATIONS(Modifiers)
FLAG_OPERATIONS(ParameterModifiers)
#undef FLAG_OPERATIONS

enum class TypeDeclarationKind : uint8_t { Class, Delegate, Enumeration, Interface, Structure };
enum class TypeMemberDeclarationKind : uint8_t {
    Constructor,
    EnumerationMember,
    Event,
    Field,
    FixedSizeBuffer,
    InterfaceEvent,
    InterfaceMethod,
    InterfaceProperty,
    Method,
    Operator,
    Property,
};
enum class AccessorKind : uint8_t { Get, Set, Add, Remove, Raise };
enum class AttributeTargetKind : uint8_t {
    Default,
    Assembly,
    Module,
    Field,
    Event,
    Method,
    Parameter,
    Property,
    Return,
    Type,
};
enum class ConstructorInitializerKind : uint8_t { None, This, Base };
enum class VarianceAnnotation : uint8_t { Invariant, Covariant, Contravariant };
enum class VariableDeclaratorKind : uint8_t { Default, Constant, Static };
enum class ContinueKind : uint8_t { Default, Do, For, While };
// The first four values have the same names and numbers as in ContinueKind, but the types do not
// convert into each other.
enum class ExitKind : uint8_t { Default, Do, For, While, Switch, Try, TypeMember };
enum class InvocationExpressionKind : uint8_t { Default, NullConditional };
// The base of an integer is part of the kind, since the prefixes differ: `0x1F` in C# and `&H1F`
// in VB are both 31.
enum class LiteralExpressionKind : uint8_t {
    None,
    Null,
    Boolean,
    DecimalInteger,
    HexadecimalInteger,
    OctalInteger,
    BinaryInteger,
    Real,
    Character,
    String,
    VerbatimString,
    InterpolatedString,
    InterpolatedVerbatimString,
    DateTime,
    Xml,
};
// Some kinds have a sign of their own in VB: Dictionary is `a!b`, XmlAttribute `a.@b` and
// XmlDescendant `a...<b>`.
enum class MemberAccessKind : uint8_t {
    Default,
    NullConditional,
    ThisType,
    BaseType,
    Global,
    PointerDereference,
    Dictionary,
    XmlAttribute,
    XmlDescendant,
};
// The kind says what an operator means, not how it is written: `^` is ExclusiveOr in C# and
// Exponentiation in VB. Numbers follow from the position; a new value right after None would make
// Addition 2 while the list below still says 1, so add at the end or renumber that list.
enum class OperatorKind : uint8_t {
    None,
    Addition,
    Subtraction,
    Multiplication,
    Division,
    Modulus,
    BitwiseAnd,
    BitwiseOr,
    ExclusiveOr,
    Negation,
    OnesComplement,
    LessThan,
    GreaterThan,
    PreIncrement,
    PreDecrement,
    PostIncrement,
    PostDecrement,
    LeftShift,
    RightShift,
    ValueEquality,
    ValueInequality,
    LessThanOrEqual,
    GreaterThanOrEqual,
    IsTrue,
    IsFalse,
    ImplicitCast,
    ExplicitCast,
    ConditionalOr,
    ConditionalAnd,
    PointerIndirection,
    AddressOf,
    NullCoalescing,
    // VB `Is` compares references, while `=` compares values, hence ValueEquality beside this.
    ReferenceEquality,
    ReferenceInequality,
    WildcardPatternMatch,
    StringConcatenation,
    IntegerDivision,
    Exponentiation,
    Range,
};
enum class OrderingDirection : uint8_t { Ascending, Descending };

}  // namespace veltramond::languages::dotnet

// Stands outside the namespace, so the types need their full names. FamilyOrAssembly and
// AccessMask are written out as 6 and 15 here.
FLAGS(veltramond::languages::dotnet::Modifiers, u"Modifiers", {u"None", 0}, {u"Private", 1}, {u"Assembly", 2},
      {u"Family", 4}, {u"Public", 8}, {u"FamilyOrAssembly", 6}, {u"AccessMask", 15}, {u"Abstract", 256}, {u"Async", 512},
      {u"Default", 1024}, {u"External", 2048}, {u"Final", 4096}, {u"Iterator", 8192}, {u"Narrowing", 16384}, {u"New", 32768},
      {u"Partial", 65536}, {u"Overloads", 131072}, {u"Override", 262144}, {u"ReadOnly", 524288}, {u"Static", 1048576},
      {u"Unsafe", 2097152}, {u"Virtual", 4194304}, {u"Volatile", 8388608}, {u"Widening", 16777216},
      {u"WithEvents", 33554432}, {u"WriteOnly", 67108864}, {u"ByRef", 134217728})
FLAGS(veltramond::languages::dotnet::ParameterModifiers, u"ParameterModifiers", {u"None", 0}, {u"ByReference", 1},
      {u"Output", 2}, {u"ParameterArray", 4}, {u"Optional", 8}, {u"Extension", 16})
ENUMERATION(veltramond::languages::dotnet::AccessorKind, u"AccessorKind", {u"Get", 0}, {u"Set", 1}, {u"Add", 2},
            {u"Remove", 3}, {u"Raise", 4})
ENUMERATION(veltramond::languages::dotnet::AttributeTargetKind, u"AttributeTargetKind", {u"Default", 0}, {u"Assembly", 1},
            {u"Module", 2}, {u"Field", 3}, {u"Event", 4}, {u"Method", 5}, {u"Parameter", 6}, {u"Property", 7},
            {u"Return", 8}, {u"Type", 9})
ENUMERATION(veltramond::languages::dotnet::ConstructorInitializerKind, u"ConstructorInitializerKind", {u"None", 0},
            {u"This", 1}, {u"Base", 2})
ENUMERATION(veltramond::languages::dotnet::VarianceAnnotation, u"VarianceAnnotation", {u"Invariant", 0}, {u"Covariant", 1},
            {u"Contravariant", 2})
ENUMERATION(veltramond::languages::dotnet::VariableDeclaratorKind, u"VariableDeclaratorKind", {u"Default", 0},
            {u"Constant", 1}, {u"Static", 2})
ENUMERATION(veltramond::languages::dotnet::ContinueKind, u"ContinueKind", {u"Default", 0}, {u"Do", 1}, {u"For", 2},
            {u"While", 3})
ENUMERATION(veltramond::languages::dotnet::ExitKind, u"ExitKind", {u"Default", 0}, {u"Do", 1}, {u"For", 2}, {u"While", 3},
            {u"Switch", 4}, {u"Try", 5}, {u"TypeMember", 6})
ENUMERATION(veltramond::languages::dotnet::InvocationExpressionKind, u"InvocationExpressionKind", {u"Default", 0},
            {u"NullConditional", 1})
ENUMERATION(veltramond::languages::dotnet::LiteralExpressionKind, u"LiteralExpressionKind", {u"None", 0}, {u"Null", 1},
            {u"Boolean", 2}, {u"DecimalInteger", 3}, {u"HexadecimalInteger", 4}, {u"OctalInteger", 5}, {u"BinaryInteger", 6},
            {u"Real", 7}, {u"Character", 8}, {u"String", 9}, {u"VerbatimString", 10}, {u"InterpolatedString", 11},
            {u"InterpolatedVerbatimString", 12}, {u"DateTime", 13}, {u"Xml", 14})
ENUMERATION(veltramond::languages::dotnet::MemberAccessKind, u"MemberAccessKind", {u"Default", 0}, {u"NullConditional", 1},
            {u"ThisType", 2}, {u"BaseType", 3}, {u"Global", 4}, {u"PointerDereference", 5}, {u"Dictionary", 6},
            {u"XmlAttribute", 7}, {u"XmlDescendant", 8})
ENUMERATION(veltramond::languages::dotnet::OperatorKind, u"OperatorKind", {u"None", 0}, {u"Addition", 1},
            {u"Subtraction", 2}, {u"Multiplication", 3}, {u"Division", 4}, {u"Modulus", 5}, {u"BitwiseAnd", 6},
            {u"BitwiseOr", 7}, {u"ExclusiveOr", 8}, {u"Negation", 9}, {u"OnesComplement", 10}, {u"LessThan", 11},
            {u"GreaterThan", 12}, {u"PreIncrement", 13}, {u"PreDecrement", 14}, {u"PostIncrement", 15},
            {u"PostDecrement", 16}, {u"LeftShift", 17}, {u"RightShift", 18}, {u"ValueEquality", 19},
            {u"ValueInequality", 20}, {u"LessThanOrEqual", 21}, {u"GreaterThanOrEqual", 22}, {u"IsTrue", 23},
            {u"IsFalse", 24}, {u"ImplicitCast", 25}, {u"ExplicitCast", 26}, {u"ConditionalOr", 27}, {u"ConditionalAnd", 28},
            {u"PointerIndirection", 29}, {u"AddressOf", 30}, {u"NullCoalescing", 31}, {u"ReferenceEquality", 32},
            {u"ReferenceInequality", 33}, {u"WildcardPatternMatch", 34}, {u"StringConcatenation", 35},
            {u"IntegerDivision", 36}, {u"Exponentiation", 37}, {u"Range", 38})
ENUMERATION(veltramond::languages::dotnet::OrderingDirection, u"OrderingDirection", {u"Ascending", 0}, {u"Descending", 1})
