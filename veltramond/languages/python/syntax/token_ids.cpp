/*
 * Gives Python's keywords back as text and names the words that tell a parser that a line starts a
 * statement. The words are found by subtracting the first id of a range, so the tables follow the
 * order of the ids in the header. Ids that are no keywords get their key instead.
 */
#include "veltramond/languages/python/syntax/token_ids.h"

namespace veltramond::languages::python {

std::u16string_view PythonTokenId::GetDescription(int32_t id) const {
    // In the order of the ids. `False` and `True` have none: they are names.
    static constexpr std::u16string_view Words[] = {
        u"and",    u"as",     u"assert", u"break",  u"class",    u"continue", u"def",  u"del",    u"elif",
        u"else",   u"except", u"exec",   u"",       u"finally",  u"for",      u"from", u"global", u"if",
        u"import", u"in",     u"is",     u"lambda", u"nonlocal", u"None",     u"not",  u"or",     u"pass",
        u"print",  u"raise",  u"return", u"",       u"try",      u"while",    u"with", u"yield"};
    static constexpr std::u16string_view LaterWords[] = {u"async", u"await", u"case", u"lazy", u"match", u"type"};
    // These checks catch a word too few or too many, not two that are swapped. `False` and `True`
    // hold empty places so that `finally` stays at KeywordFinally - KeywordAnd, which is 13.
    static_assert(std::size(Words) == KeywordYield - KeywordAnd + 1);
    static_assert(std::size(LaterWords) == KeywordType - KeywordAsync + 1);
    if (!IsKeywordClassificationType(id) || id == KeywordFalse || id == KeywordTrue) return GetKey(id);
    return id >= KeywordAsync ? LaterWords[id - KeywordAsync] : Words[id - KeywordAnd];
}

// Words that also occur inside expressions, such as `if`, `for`, `else` and `lambda`, have to stay
// out, as a line within open brackets may well begin with them.
bool PythonTokenId::BeginsStatement(int32_t id) {
    switch (id) {
        case KeywordAssert:
        case KeywordBreak:
        case KeywordClass:
        case KeywordContinue:
        case KeywordDef:
        case KeywordDel:
        case KeywordElIf:
        case KeywordExcept:
        case KeywordFinally:
        case KeywordGlobal:
        case KeywordImport:
        case KeywordNonLocal:
        case KeywordPass:
        case KeywordRaise:
        case KeywordReturn:
        case KeywordTry:
        case KeywordWhile:
        case KeywordWith:
            return true;
        default:
            return false;
    }
}

}  // namespace veltramond::languages::python
