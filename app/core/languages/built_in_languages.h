#pragma once

#include "base/object.h"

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
    /// In lower case, each with its dot: ".c .h".
    std::u16string_view extensions;
    /// What makes a line a comment; without an end, up to the end of the line.
    std::u16string_view commentStart = {};
    std::u16string_view commentEnd = {};
    /// Makes the language where there is no file.
    base::Ref<text::SyntaxLanguage> (*make)() = nullptr;

    static std::span<const BuiltInLanguage> All();
    /// The one whose files have names like this, or null.
    static const BuiltInLanguage* Find(std::u16string_view fileName);

    /// Makes the language.
    base::Ref<text::SyntaxLanguage> Load() const;
};

/// The language for a file: plain text when none is known. Files of one language share it, so it belongs to the
/// user-interface thread.
base::Ref<text::SyntaxLanguage> LanguageOfFile(std::u16string_view fileName);

}  // namespace veltramond::app
