#pragma once

#include "veltramond/languages/web/javascript/script_tokens.h"

#include <string>
#include <vector>

namespace veltramond::languages::javascript {

/// A name that a text uses, and how often.
struct JavaScriptSymbol {
    std::u16string name;
    int32_t usageCount = 1;
};

/// All names of a text in the order in which they come first, whatever they stand for.
std::vector<JavaScriptSymbol> CountSymbols(text::ITextBufferReader& reader, const ScriptTokenList& tokens);

}  // namespace veltramond::languages::javascript
