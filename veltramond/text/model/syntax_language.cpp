#include "veltramond/text/model/syntax_language.h"

#include "veltramond/text/model/default_word_break_finder.h"

namespace veltramond::text {

SyntaxLanguage::SyntaxLanguage(std::u16string key) : key(std::move(key)) {
    RegisterService<IWordBreakFinder>(base::Make<DefaultWordBreakFinder>());
}

base::Ref<SyntaxLanguage> SyntaxLanguage::PlainText() {
    return base::Make<PlainTextSyntaxLanguage>();
}

// Not from the string table: a key must not change with the language of the user interface.
PlainTextSyntaxLanguage::PlainTextSyntaxLanguage() : SyntaxLanguage(u"Plain Text") {}

}  // namespace veltramond::text
