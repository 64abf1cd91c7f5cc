#pragma once

#include "veltramond/text/model/text_document.h"

#include <cstdlib>

namespace veltramond::text {

inline base::Ref<TextDocument> DocumentOf(std::u16string_view text) {
    auto document = base::Make<TextDocument>();
    document->SetText(text);
    return document;
}

inline std::u16string TextOf(const TextDocument& document) {
    return document.CurrentSnapshot()->GetText(LineTerminator::Newline);
}

/// How many edits a long test makes. VELTRAMOND_TEST_EDITS=1000000 runs as long as a release needs.
inline int32_t EditCount(int32_t otherwise) {
    const char* value = std::getenv("VELTRAMOND_TEST_EDITS");
    return value ? std::atoi(value) : otherwise;
}

}  // namespace veltramond::text
