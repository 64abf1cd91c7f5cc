#pragma once

#include <span>
#include <string_view>

namespace veltramond::languages::dotnet {

/// The words of a language that stand for types of the core library: `int` is System.Int32.
class NativeTypes {
public:
    struct Entry {
        std::u16string_view keyword;
        std::u16string_view fullName;
        /// Whether the type is shown by this word.
        bool isShown = true;
    };

    constexpr NativeTypes(std::span<const Entry> entries, bool isCaseSensitive)
        : entries(entries), isCaseSensitive(isCaseSensitive) {}

    /// The full name of the type that a word stands for. Empty when it stands for none.
    std::u16string_view GetResolvedNativeType(std::u16string_view keyword) const;
    /// The word that shows the type with this full name. Empty when there is none.
    std::u16string_view GetNativeTypeKeyword(std::u16string_view fullName) const;

private:
    std::span<const Entry> entries;
    bool isCaseSensitive;
};

extern const NativeTypes CSharpNativeTypes;
extern const NativeTypes VBNativeTypes;

}  // namespace veltramond::languages::dotnet
