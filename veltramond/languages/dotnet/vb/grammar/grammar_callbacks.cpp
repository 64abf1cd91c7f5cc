/*
 * Tells the VB grammar rules when a list, block, type or file goes on, and gets the parser past
 * text that fits no rule. The questions only look at the tokens ahead, while the `Skip` functions
 * and `EndLine` move the reader that all rules share. Most skips stop before the line terminator,
 * so the calling rule has to take it.
 */
#include "veltramond/languages/dotnet/vb/grammar/grammar_callbacks.h"

#include "veltramond/languages/dotnet/vb/string_resources.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

namespace veltramond::languages::vb {

using namespace text::parsing;
using Id = VBTokenId;
using Name = vb::SRName;

namespace {

bool IsAtBlockEnd(ParserState& state) {
    return NextId(state) == Id::DocumentEnd || IsBlockEnd(ReaderOf(state), ReaderOf(state).Place());
}

ParserErrorResult SkipLine(ParserState& state, Name expected) {
    // What closes nothing has no id.
    std::u16string text = NextId(state) == Id::Invalid
                              ? vb::SR::GetString(Name::VBParseErrorClosesNothing)
                              : text::parsing::SR::GetString(text::parsing::SRName::ParseErrorNonTerminalExpected,
                                                             {vb::SR::GetString(expected)});
    // The text is chosen before the reader moves, because it depends on the token that did not
    // fit.
    state.ReportError(ParseErrorLevel::Error, std::move(text));
    ReaderOf(state).SkipLine();
    return ParserErrorResult::Ignore;
}

}  // namespace

bool IsInList(ParserState& state) {
    switch (NextId(state)) {
        case Id::CloseParenthesis:
        case Id::CloseCurlyBrace:
        case Id::InterpolatedCodeEnd:
        case Id::LineTerminator:
        case Id::DocumentEnd:
            return false;
        // `>` is also a comparison, so the token behind it has to tell whether the list ends here.
        case Id::OperatorGreaterThan:
            // Attributes end there.
            return !Id::BeginsLine(ReaderOf(state).IdAt(ReaderOf(state).Place() + 1));
        default:
            return true;
    }
}

bool IsAtComma(ParserState& state) {
    return NextId(state) == Id::Comma;
}

bool IsInBlock(ParserState& state) {
    // Words such as `Else` and `Next` divide or close a block without an `End` before them, so
    // they are listed apart from the block ends.
    switch (NextId(state)) {
        case Id::KeywordElse:
        case Id::KeywordElseIf:
        case Id::KeywordEndIf:
        case Id::KeywordCase:
        case Id::KeywordCatch:
        case Id::KeywordFinally:
        case Id::KeywordNext:
        case Id::KeywordLoop:
        case Id::KeywordWend:
            return false;
        default:
            return !IsAtBlockEnd(state);
    }
}

bool IsInType(ParserState& state) {
    if (!IsAtBlockEnd(state)) return true;
    // A stray `End Sub` does not end the type: its second word is not listed, so the answer is
    // true and the line can be reported as a bad member. `End Class` gives false.
    return NextId(state) != Id::DocumentEnd && !IsBefore<Id::KeywordNamespace, Id::KeywordClass, Id::KeywordStructure,
                                                         Id::KeywordModule, Id::KeywordInterface, Id::KeywordEnum>(state);
}

bool IsInMember(ParserState& state) {
    return !IsAtBlockEnd(state);
}

bool IsInFile(ParserState& state) {
    return NextId(state) != Id::DocumentEnd;
}

bool IsArrayCreation(ParserState& state) {
    const auto& reader = ReaderOf(state);
    int32_t place = reader.Place();
    if (reader.IdAt(place) != Id::OpenParenthesis) return false;
    while (reader.IdAt(place) == Id::OpenParenthesis) place = reader.Behind(place);
    // With `(5)() {` the loop passes both pairs of brackets and `place` ends on the brace.
    return reader.IdAt(place) == Id::OpenCurlyBrace;
}

ParserErrorResult SkipItem(ParserState& state) {
    // The comma stays for the list rule. A false `SkipPart` ends the loop where nothing more can
    // be passed.
    while (IsInList(state) && !IsAtComma(state) && ReaderOf(state).SkipPart()) {
    }
    return ParserErrorResult::Continue;
}

ParserErrorResult SkipStatement(ParserState& state) {
    return SkipLine(state, Name::VBStatementErrorAlias);
}

ParserErrorResult SkipMember(ParserState& state) {
    return SkipLine(state, Name::VBClassMemberDeclarationErrorAlias);
}

ParserErrorResult SkipAccessor(ParserState& state) {
    return SkipLine(state, Name::VBAccessorErrorAlias);
}

ParserErrorResult SkipInFile(ParserState& state) {
    auto result = SkipLine(state, Name::VBCompilationUnitContentErrorAlias);
    ReaderOf(state).Advance();
    return result;
}

ParserErrorResult SkipAttributes(ParserState& state) {
    auto& reader = ReaderOf(state);
    int32_t end = reader.Place();
    // Looks for `>` before moving, so the reader stays where it was if the line ends first.
    while (reader.IdAt(end) != Id::OperatorGreaterThan) {
        if (reader.IdAt(end) == Id::LineTerminator || reader.IdAt(end) == Id::DocumentEnd)
            return ParserErrorResult::Continue;
        ++end;
    }
    while (reader.Place() <= end) reader.Advance();
    return ParserErrorResult::Continue;
}

ParserErrorResult EndLine(ParserState& state) {
    auto& reader = ReaderOf(state);
    if (NextId(state) == Id::DocumentEnd) return ParserErrorResult::Ignore;
    // On the line of an `If`, colons stay.
    bool isColon = NextId(state) == Id::Colon;
    // At a colon only the colon is taken, which keeps the next statement on the line.
    if (!isColon) reader.SkipLine();
    reader.Advance();
    return isColon ? ParserErrorResult::Ignore : ParserErrorResult::Continue;
}

}  // namespace veltramond::languages::vb
