#pragma once

#include "veltramond/base/object.h"

#include <span>
#include <string_view>

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::app {

/// A language that a .langdef file of this folder describes, or that a library of its own makes.
struct BuiltInLanguage {
    std::u16string_view key;
    /// Without the ending ".langdef".
    std::string_view definition;
    /// What makes a line a comment; without an end, up to the end of the line.
    std::u16string_view commentStart = {};
    std::u16string_view commentEnd = {};
    /// Makes the language where there is no file.
    base::Ref<text::SyntaxLanguage> (*make)() = nullptr;

    static std::span<const BuiltInLanguage> All();
    /// Makes the language.
    base::Ref<text::SyntaxLanguage> Load() const;
};

}  // namespace veltramond::app
