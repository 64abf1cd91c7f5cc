#pragma once

#include "veltramond/editor/popups/navigable_symbol.h"
#include "veltramond/languages/dotnet/syntax/native_types.h"

namespace veltramond::languages::dotnet {

/// How a language writes names and signatures.
struct SymbolNotation {
    const NativeTypes& nativeTypes;
    std::u16string_view typeArgumentsStart, typeArgumentsEnd;
    std::u16string_view arrayStart, arrayEnd;
    std::u16string_view aliasEnd, globalPrefix;
    /// Empty where constructors are called like their type.
    std::u16string_view constructorName;
    /// `int count`; otherwise `count As Integer`.
    bool isTypeFirst;
    /// Whether operators are listed, and members that stand for one of an interface have its name.
    bool hasOperators, showsImplemented;
};
extern const SymbolNotation CSharpNotation;
extern const SymbolNotation VBNotation;

/// Lists the types of a document, and the members of each.
class DotNetNavigableSymbolProvider final : public base::Object, public editor::INavigableSymbolProvider {
    CLASS(DotNetNavigableSymbolProvider, base::Object)
public:
    explicit DotNetNavigableSymbolProvider(const SymbolNotation& notation) : notation(notation) {}

    editor::NavigableSymbolSet GetSymbols(const editor::NavigableRequestContext& context,
                                          const text::TextSnapshotOffset& snapshotOffset,
                                          const base::Ref<editor::NavigableSymbol>& parentSymbol) override;

private:
    const SymbolNotation& notation;
};

}  // namespace veltramond::languages::dotnet
