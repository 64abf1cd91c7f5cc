#pragma once

#include "veltramond/languages/python/syntax/syntax_tree.h"

#include <string>
#include <string_view>
#include <unordered_map>

/// An expression cut down to what decides about the type of its value. `[Order(id, "new") for id in ids if id]` is
/// `[Order()]`. Definitions keep such texts, and a NameResolver finds what they stand for.
///
///     '' b'' 0 0. 0j True     a value of a built-in type
///     a.b                     a member
///     f(a)                    what a call gives, with the first arguments if they are known
///     a[0]                    an item; of a type, the type with that argument
///     [a] {a} {a:b} (a,b,)    a list, set, dictionary or tuple with such items
///     <a>                     a generator of such items
///     (*a)                    one of the items of something
///     (a|b)                   one or the other
///     (a+b) (a-b)             the result of arithmetic
///     self                    the object that a method is called on
///     $a                      an argument of the call
///
/// An empty text stands for a value of which nothing is known.
namespace veltramond::languages::python {

/// Of a name that gets None first: the next value tells more.
inline constexpr std::u16string_view NoneText = u"None";

/// `first` or `second`; the known one where the other is unknown.
std::u16string EitherType(const std::u16string& first, const std::u16string& second);

/// Writes type texts.
class TypeWriter {
public:
    /// Names that are known here only, with their type texts. They are replaced by those.
    std::unordered_map<std::u16string_view, std::u16string> locals;

    std::u16string Write(const Expression* value);
    /// For a value that is annotated with the type.
    std::u16string WriteAnnotated(const Expression* annotation);
    /// For the type itself.
    std::u16string WriteType(const Expression* annotation);
    /// For what an `except` with such a condition catches.
    std::u16string WriteCaught(const Expression* condition);

private:
    std::u16string WriteAny(const Expression& value);
    /// One of several, which may be `*items`.
    std::u16string WriteItem(const Expression* value);
    std::u16string WriteName(std::u16string_view name);
    std::u16string WriteLiteral(const LiteralExpression& literal);
    std::u16string WriteOperation(const BinaryOperatorExpression& operation);
    std::u16string WriteCall(const InvocationExpression& call);
    std::u16string WriteItems(const text::parsing::AstList<Expression*>& items);
    std::u16string WriteComprehension(const ComprehensionExpression& comprehension);

    int depth = 0;
    bool hasStar = false;
    bool isAnnotation = false;
};

}  // namespace veltramond::languages::python
