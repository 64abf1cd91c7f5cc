#pragma once

#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/languages/dotnet/editing/navigable_symbols.h"
#include "veltramond/languages/dotnet/types/definitions.h"

#include <optional>
#include <string>

namespace veltramond::languages::dotnet {

/// Whether a method gives nothing back.
bool IsVoid(const TypeReference* type);

/// Writes types and members for tips: as their language does, and in the colours of code.
class SignatureMarkup {
public:
    SignatureMarkup(const editor::TipMarkup& markup, const SymbolNotation& notation) : markup(markup), notation(notation) {}

    /// The words that the language has for some types stand for them. Question marks for an unknown type.
    std::u16string Type(const TypeReference* type, bool isFull = false) const;
    /// Where the type lies, too: `struct System.Int32`.
    std::u16string Declaration(const TypeDefinition& type) const;
    /// The parameter at an index is marked.
    std::u16string Member(const TypeMemberDefinition& member, std::optional<int> parameterIndex = {}) const;
    /// `int count` or `count As Integer`
    std::u16string Variable(std::u16string_view name, const TypeReference* type, bool isDynamic) const;

private:
    std::u16string Keyword(std::u16string_view text, bool isColored = true) const;
    /// A declared type is called `System.Int32`, and not `int`.
    std::u16string Name(const QualifiedName& name, bool isFull, bool isColored, bool isDeclared = false) const;
    std::u16string Elements(const SimpleName& tuple, bool isFull, bool isColored) const;
    std::u16string TypeArguments(const AstList<QualifiedName*>& arguments, bool isFull, bool isColored) const;
    std::u16string ArgumentsOf(const TypeMemberDefinition& member) const;
    std::u16string Parameters(const TypeMemberDefinition& member, std::optional<int> current) const;
    std::u16string Parameter(const ParameterDefinition& parameter, bool isReceiver, bool isColored) const;
    std::u16string TypeOf(const ParameterDefinition& parameter, bool isColored) const;
    std::u16string CSharpMember(const TypeMemberDefinition& member, std::optional<int> parameterIndex) const;
    std::u16string VBMember(const TypeMemberDefinition& member, std::optional<int> parameterIndex) const;

    const editor::TipMarkup& markup;
    const SymbolNotation& notation;
};

}  // namespace veltramond::languages::dotnet
