#pragma once

#include "app/core/services/known_file_types.h"
#include "veltramond/text/model/syntax_language.h"

namespace veltramond::app {

/// The language that the program gives to a file of this name.
inline base::Ref<text::SyntaxLanguage> LanguageOfFile(std::u16string_view fileName) {
    static const auto types = base::Make<KnownFileTypeService>();
    return types->GetFileTypeFromExtension(fileName)->GetSyntaxLanguageForDocument();
}

}  // namespace veltramond::app
