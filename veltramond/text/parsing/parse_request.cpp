/*
 * Sets up parse requests and the hash key that tells which of them are the same job: source key,
 * colon, target id.
 */
#include "veltramond/text/parsing/parse_request.h"

#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::text::parsing {

namespace {

// Without a target the key ends at the colon, as in "a.cpp:", so all requests for one source
// without a target share a key.
std::u16string HashKeyOf(std::u16string_view sourceKey, const base::Guid* targetId) {
    return std::u16string(sourceKey) + u":" + (targetId ? targetId->ToString() : std::u16string());
}

}  // namespace

// The hash key reads the field through this->sourceKey because the parameter has been moved from
// by then. This needs sourceKey to be declared before parseHashKey.
ParseRequest::ParseRequest(std::u16string sourceKey, base::Ref<ITextBufferReader> textBufferReader,
                           base::Ref<IParser> parser, const base::Ref<IParseTarget>& parseTarget)
    : sourceKey(std::move(sourceKey)),
      parseHashKey(HashKeyOf(this->sourceKey, parseTarget ? &parseTarget->UniqueId() : nullptr)),
      textBufferReader(std::move(textBufferReader)),
      parser(std::move(parser)),
      target(parseTarget),
      hasTarget(parseTarget != nullptr) {
    if (!this->textBufferReader) throw base::ArgumentNullException(u"textBufferReader");
    if (!this->parser) throw base::ArgumentNullException(u"parser");
}

ParseRequest::ParseRequest(std::u16string sourceKey, base::Ref<ITextBufferReader> textBufferReader,
                           base::Ref<SyntaxLanguage> language, const base::Ref<IParseTarget>& parseTarget)
    : ParseRequest(std::move(sourceKey), std::move(textBufferReader), language ? language->GetService<IParser>() : nullptr,
                   parseTarget) {
    // Moved only now, since the delegated constructor call still needed the language to find its
    // parser.
    this->language = std::move(language);
}

std::u16string ParseRequest::GetParseHashKey(const CodeDocument& document) {
    return HashKeyOf(document.ParseSourceKey(), &document.UniqueId());
}

}  // namespace veltramond::text::parsing
