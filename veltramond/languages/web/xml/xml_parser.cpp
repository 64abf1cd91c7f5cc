/*
 * Defines an LL grammar for XML and turns a parse into a tree, errors and fold regions. While the
 * grammar runs, its callbacks share a stack of open elements in the parser context: BeginElement
 * pushes, BeginContent marks the element as waiting for its end tag, FindOwnEndTag clears the mark
 * and EndElement pops. The can-match callbacks ask that stack where an end tag belongs. After the
 * parse, CreateParseData checks the document as a whole, merges the errors set aside during
 * parsing and runs the validator if nothing was wrong.
 */
#include "veltramond/languages/web/xml/xml_parser.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/web/string_resources.h"
#include "veltramond/languages/web/xml/syntax_tree.h"
#include "veltramond/languages/web/xml/token_ids.h"
#include "veltramond/languages/web/xml/xml_outliner.h"
#include "veltramond/languages/web/xml/xml_token_reader.h"
#include "veltramond/languages/web/xml/xml_validator.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/text_buffer_reader.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/string_resources.h"
#include "veltramond/text/parsing/parse_request.h"

#include <algorithm>

namespace veltramond::languages::xml {
namespace {

using namespace text::parsing;
using TokenId = XmlTokenId;
using Texts = web::SR;
using Name = web::SRName;

// The cast is unchecked and holds because CreateTokenReader makes no other kind of reader.
XmlTokenReader& ReaderOf(ParserState& state) {
    return static_cast<XmlTokenReader&>(state.TokenReader());
}
XmlParserContext& ContextOf(ParserState& state) {
    return ReaderOf(state).Context();
}

text::TextPositionRange OneLineRange(const text::TextPosition& start, size_t length) {
    return {start, {start.line, start.character + static_cast<int32_t>(length)}};
}

void Report(ParserState& state, const text::TextPositionRange& range, Name name,
            std::initializer_list<std::u16string_view> arguments = {}) {
    state.ReportError(ParseError(ParseErrorLevel::Error, Texts::GetString(name, arguments), range));
}

void ReportExpected(ParserState& state, const text::TextPositionRange& range, Name name) {
    auto text = text::parsing::SR::GetString(text::parsing::SRName::ParseErrorTerminalExpected, {Texts::GetString(name)});
    state.ReportError(ParseError(ParseErrorLevel::Error, std::move(text), range));
}

// Elements and their end tags.

bool IsAtEndTag(ParserState& state) {
    return state.TokenReader().LookAheadToken().Id() == TokenId::EndTagStartDelimiter;
}
// The mark matters for <a/></a>: the first tag does not wait for an end, so the </a> behind it is
// not taken as its own and comes out as stray.
bool IsAtOwnEndTag(ParserState& state) {
    if (!IsAtEndTag(state)) return false;
    const auto& element = ContextOf(state).Innermost();
    return element.isWaitingForEndTag && element.name == ReaderOf(state).EndTagName();
}
// An end tag that names an open element is not stray, even if inner ones are still open. In
// <a><b></a> the tag matches neither callback while b is innermost, so b ends without one and the
// tag is left for a.
bool IsAtStrayEndTag(ParserState& state) {
    return IsAtEndTag(state) && !ContextOf(state).Contains(ReaderOf(state).EndTagName());
}
/// Behind ">", and not behind "/>".
bool IsAtContent(ParserState& state) {
    // Token is the one consumed last, and the length tells ">" from "/>", which share an id.
    const auto* last = state.TokenReader().Token();
    return last && last->Id() == TokenId::StartTagEndDelimiter && last->Length() == 1;
}

// Runs once the name has been read. The entry must be on the stack before the callbacks for
// content and end tag ask for the innermost element.
void BeginElement(ParserState& state) {
    const auto& token = *state.TokenReader().Token();
    ContextOf(state).Push({state.TokenReader().GetTokenText(token), token.PositionRange()});
}

void BeginContent(ParserState& state) {
    if (!IsAtContent(state)) return;
    auto& element = ContextOf(state).Innermost();
    element.contentOffset = state.TokenReader().Token()->EndOffset();
    element.isWaitingForEndTag = true;
}

// Runs before the ">" is parsed, when the attributes are matched but there is no element node yet,
// so it reads them from the pending matches.
void CheckAttributes(ParserState& state) {
    auto* match = state.AstNodeBuilder().Matches().Find(u"attributes");
    std::vector<const ElementAttribute*> attributes;
    if (match) {
        match->ForEachChild([&](IAstNode& node) {
            attributes.push_back(static_cast<const ElementAttribute*>(&node));
            return true;
        });
    }
    if (attributes.size() < 2) return;
    // Sorting puts equal names side by side, and a stable sort keeps their order in the text, so
    // the later one gets the error. With a="1" b="2" a="3" the order becomes a, a, b and the
    // second a is reported.
    std::ranges::stable_sort(attributes, {}, &ElementAttribute::name);
    for (size_t i = 1; i < attributes.size(); ++i) {
        if (attributes[i]->name != attributes[i - 1]->name) continue;
        auto start = state.TokenReader().OffsetToPosition(*attributes[i]->StartOffset());
        Report(state, OneLineRange(start, attributes[i]->name.size()), Name::XmlParseErrorAttributeTwice);
    }
}

/// The text around the first and the last node belongs to the content, too.
void EndContent(ParserState& state) {
    auto matches = state.AstNodeBuilder().Matches();
    // The content that has just succeeded is the last match. For <a> <b/> </a> its range grows
    // from 4 to 8, which is b alone, to 3 to 9.
    IAstNode& content = matches[matches.size() - 1].Node();
    content.SetStartOffset(ContextOf(state).Innermost().contentOffset);
    content.SetEndOffset(state.TokenReader().LookAheadToken().StartOffset());
}

void FindOwnEndTag(ParserState& state) {
    ContextOf(state).Innermost().isWaitingForEndTag = false;
}

void ReportStrayEndTag(ParserState& state) {
    auto& context = ContextOf(state);
    const auto& token = *state.TokenReader().Token();
    auto name = state.TokenReader().GetTokenText(token);
    context.strayEndTagNames.insert(name);
    if (context.IsEmpty()) {
        Report(state, token.PositionRange(), Name::XmlParseErrorNotExpectingEndTag, {name});
    } else {
        Report(state, token.PositionRange(), Name::XmlParseErrorExpectingEndTag, {context.Innermost().name});
    }
}

/// Whether a comment or a value that has no end takes the rest of the text, and the end tags in it.
bool IsTextTaken(ParserState& state) {
    const auto& next = state.TokenReader().LookAheadToken();
    return next.Id() == TokenId::DocumentEnd && next.LexicalStateId() > XmlLexicalStateId::StartTag &&
           next.LexicalStateId() != XmlLexicalStateId::EndTag;
}

// Pops the entry of BeginElement, so the two must stay paired. In <a><b><c></a> it runs for c and
// then for b with </a> still ahead: both name ranges are set aside for ReportCollectedErrors, and
// both lead to an error at that end tag. At the end of the text just the name range is kept.
void EndElement(ParserState& state) {
    auto& context = ContextOf(state);
    auto element = context.Pop();
    if (!element.isWaitingForEndTag || IsTextTaken(state)) return;
    context.unclosedNameRanges.push_back(element.nameRange);
    if (!IsAtEndTag(state)) return;
    // The look-ahead token is "</" alone, so the name begins where it ends.
    auto name = OneLineRange(state.TokenReader().LookAheadToken().EndPosition(), ReaderOf(state).EndTagName().size());
    Report(state, name, Name::XmlParseErrorExpectingEndTag, {element.name});
}

// Everything else.

void ReportMissingName(ParserState& state) {
    auto place = OneLineRange(state.TokenReader().Token()->EndPosition(), 1);
    ReportExpected(state, place, Name::XmlTerminalStartTagNameErrorAlias);
}

void CheckDocTypePlace(ParserState& state) {
    if (!ContextOf(state).IsEmpty())
        Report(state, state.TokenReader().Token()->PositionRange(), Name::XmlParseErrorMisplacedDocType);
}

/// What stands in a start tag and is no attribute. Whatever follows it belongs to it.
void SkipRestOfTag(ParserState& state) {
    auto& reader = state.TokenReader();
    ReportExpected(state, reader.Token()->PositionRange(), Name::XmlTerminalStartTagAttributeNameErrorAlias);
    // Compares ids by their order, so the start tag tokens have to stay one run from StartTagText
    // to StartTagAttributeValueEndDelimiter. The two tag delimiters are left for the grammar: a
    // ">" still ends this tag, and a "<" can start the next element.
    auto isInTag = [&] {
        int32_t next = reader.LookAheadToken().Id();
        return next >= TokenId::StartTagText && next <= TokenId::StartTagAttributeValueEndDelimiter &&
               next != TokenId::StartTagStartDelimiter && next != TokenId::StartTagEndDelimiter;
    };
    while (isInTag()) reader.Advance();
}

class XmlGrammar final : public Grammar {
public:
    XmlGrammar();

private:
    // Makes one terminal per id at first use and returns the same one afterwards. An alias counts
    // in that first call alone; a later call for the same id cannot change it.
    Terminal& Token(int32_t id, std::u16string errorAlias = {}) {
        auto& terminal = terminals[id - TokenId::Default];
        if (!terminal) terminal = &Make<Terminal>(id, TokenId(), std::move(errorAlias));
        return *terminal;
    }
    Terminal& Sign(int32_t id, std::u16string_view text) {
        return Token(id, Texts::GetString(Name::JavaScriptPunctuationErrorAlias, {text}));
    }
    /// Something that reaches from one sign to another, whatever stands between them.
    EbnfTerm& Section(int32_t start, int32_t text, int32_t end, std::u16string_view endText) {
        // A missing end sign is an error but does not fail the section, so an unfinished comment
        // still gets its node.
        return Token(start) + Token(text).ZeroOrMore() + Sign(end, endText).OnErrorContinue();
    }

    // Indexed by token id minus TokenId::Default, so an id passed to Token must lie between there
    // and AfterLast, the latter excluded.
    Terminal* terminals[TokenId::AfterLast - TokenId::Default] = {};
};

XmlGrammar::XmlGrammar() : Grammar(u"XML") {
    // These are made before any production is set, because the rules refer to one another in a
    // circle: markup holds element, element holds content, and content holds markup again.
    auto& document = Make<NonTerminal>(u"CompilationUnit");
    auto& markup = Make<NonTerminal>(u"Markup");
    auto& element = Make<NonTerminal>(u"Element");
    auto& attribute = Make<NonTerminal>(u"ElementAttribute");
    auto& value = Make<NonTerminal>(u"ElementAttributeValue");
    auto& content = Make<NonTerminal>(u"ElementContent");
    auto& endTag = Make<NonTerminal>(u"EndTag");
    auto& skippedName = Make<NonTerminal>(u"EndTagName");
    auto& strayEndTag = Make<NonTerminal>(u"UnexpectedEndTag");
    auto& cData = Make<NonTerminal>(u"CData");
    auto& comment = Make<NonTerminal>(u"Comment");
    auto& docType = Make<NonTerminal>(u"DocTypeDeclaration");
    auto& subset = Make<NonTerminal>(u"DocTypeDeclarationInternalSubset");
    auto& subsetPart = Make<NonTerminal>(u"DocTypeDeclarationInternalSubsetPart");
    auto& declaration = Make<NonTerminal>(u"Declaration");
    auto& instruction = Make<NonTerminal>(u"ProcessingInstruction");
    SetRoot(document);
    document.SetCanMatchCallback(CanAlwaysMatch);
    content.SetCanMatchCallback(IsAtContent);
    // The next token alone cannot decide here: endTag and strayEndTag begin with the same one and
    // differ by the name behind it and by the elements that are open.
    endTag.SetCanMatchCallback(IsAtOwnEndTag);
    strayEndTag.SetCanMatchCallback(IsAtStrayEndTag);

    document = markup.ZeroOrMore()[u"nodes"] >
               Ast<CompilationUnit>().AddToCollectionProperty(&CompilationUnit::nodes, AstChildrenFrom(u"nodes"));
    // The alternatives that map to nullptr leave no node; their callbacks report the error
    // instead. EndElement is attached to the use of element here, so it runs after the last part
    // of the element rule.
    markup = element.OnComplete(EndElement)[u"element"] > AstFrom(u"element") | comment[u"comment"] > AstFrom(u"comment") |
             cData[u"cData"] > AstFrom(u"cData") | instruction[u"instruction"] > AstFrom(u"instruction") |
             docType[u"docType"] > AstFrom(u"docType") | declaration[u"declaration"] > AstFrom(u"declaration") |
             strayEndTag > nullptr | Token(TokenId::InvalidStartTagStartDelimiter).OnSuccess(ReportMissingName) > nullptr |
             Token(TokenId::InvalidEndTagStartDelimiter).OnSuccess(ReportMissingName) > nullptr;

    auto& attributeName = Token(TokenId::StartTagAttributeName);
    auto& valueStart = Token(TokenId::StartTagAttributeValueStartDelimiter,
                             Texts::GetString(Name::XmlTerminalStartTagAttributeValueStartDelimiterErrorAlias));
    auto& tagPart = Make<NonTerminal>(u"StartTagPart");
    // The order of the callbacks carries the stack: BeginElement has to push before BeginContent
    // sets the offset and the mark, and both must be done before content and endTag are asked
    // whether they can match. Errors in the name or the ">" do not stop the rule, so an unfinished
    // tag can still become an Element.
    element = Token(TokenId::StartTagStartDelimiter) +
                  Token(TokenId::StartTagName).OnErrorContinue().OnComplete(BeginElement)[u"name"] +
                  tagPart.ZeroOrMore()[u"attributes"] +
                  Sign(TokenId::StartTagEndDelimiter, u">")
                      .OnInitialize(CheckAttributes)
                      .OnSuccess(BeginContent)
                      .OnErrorContinue() +
                  content.OnSuccess(EndContent).Optional()[u"content"] +
                  endTag.OnSuccess(FindOwnEndTag).Optional()[u"endTag"] >
              Ast<Element>()
                  .SetProperty(&Element::name, AstFrom(u"name"))
                  .AddToCollectionProperty(&Element::attributes, AstChildrenFrom(u"attributes"))
                  .SetProperty(&Element::content, AstFrom(u"content"))
                  .SetProperty(&Element::endTag, AstFrom(u"endTag"));
    // Loose text, or the start of a value without a name before it, is skipped up to the next tag
    // delimiter and gives no attribute.
    tagPart = attribute[u"attribute"] > AstFrom(u"attribute") |
              Token(TokenId::StartTagText).OnSuccess(SkipRestOfTag) > nullptr |
              valueStart.OnSuccess(SkipRestOfTag) > nullptr;
    attribute = attributeName[u"name"] + value.OnErrorContinue()[u"value"] >
                Ast<ElementAttribute>()
                    .SetProperty(&ElementAttribute::name, AstFrom(u"name"))
                    .SetProperty(&ElementAttribute::textValue, AstFrom(u"value"));
    // The text is optional, so b="" is a complete value without a text node. Just the text goes on
    // to the attribute, not the quotes.
    value = valueStart + Token(TokenId::StartTagAttributeValueText).Optional()[u"text"] +
                Token(TokenId::StartTagAttributeValueEndDelimiter,
                      Texts::GetString(Name::XmlTerminalStartTagAttributeValueEndDelimiterErrorAlias))
                    .OnErrorContinue() >
            AstFrom(u"text");

    content = markup.ZeroOrMore()[u"nodes"] >
              Ast<ElementContent>().AddToCollectionProperty(&ElementContent::nodes, AstChildrenFrom(u"nodes"));
    auto& endTagStart = Token(TokenId::EndTagStartDelimiter);
    auto& endTagName = Token(TokenId::EndTagText);
    auto& endTagEnd = Sign(TokenId::EndTagEndDelimiter, u">");
    // There are as many as elements, so they cost no nodes.
    skippedName = endTagName > nullptr;
    endTag = endTagStart + skippedName.ZeroOrMore() + endTagEnd.OnErrorContinue() > Ast<EndTag>();
    strayEndTag = endTagStart + endTagName.OnSuccess(ReportStrayEndTag).ZeroOrMore() + endTagEnd.OnErrorContinue() > nullptr;

    cData = Section(TokenId::CDataSectionStartDelimiter, TokenId::CDataSectionText, TokenId::CDataSectionEndDelimiter,
                    u"]]>") > Ast<CDataSection>();
    comment =
        Section(TokenId::CommentStartDelimiter, TokenId::CommentText, TokenId::CommentEndDelimiter, u"-->") > Ast<Comment>();
    instruction = Section(TokenId::ProcessingInstructionStartDelimiter, TokenId::ProcessingInstructionText,
                          TokenId::ProcessingInstructionEndDelimiter, u"?>") > Ast<ProcessingInstruction>();
    auto& declarationText = Token(TokenId::DeclarationText);
    declaration = Section(TokenId::DeclarationStartDelimiter, TokenId::DeclarationText, TokenId::DeclarationEndDelimiter,
                          u">") > Ast<Declaration>();
    // Text may stand before and behind the subset. The node is a Declaration like that of the
    // plain rule, and the children of the subset become its nodes directly.
    docType = Token(TokenId::DocTypeDeclarationStartDelimiter).OnSuccess(CheckDocTypePlace) + declarationText.ZeroOrMore() +
                  subset.Optional()[u"subset"] + declarationText.ZeroOrMore() +
                  Sign(TokenId::DocTypeDeclarationEndDelimiter, u">").OnErrorContinue() >
              Ast<Declaration>().AddToCollectionProperty(&Declaration::nodes, AstChildrenFrom(u"subset"));
    subset = Token(TokenId::DocTypeDeclarationInternalSubsetStartDelimiter) + subsetPart.ZeroOrMore()[u"parts"] +
                 Sign(TokenId::DocTypeDeclarationInternalSubsetEndDelimiter, u"]").OnErrorContinue() >
             Ast(u"DocTypeDeclarationInternalSubset", AstChildrenFrom(u"parts"));
    subsetPart = comment[u"comment"] > AstFrom(u"comment") | declaration[u"declaration"] > AstFrom(u"declaration") |
                 instruction[u"instruction"] > AstFrom(u"instruction") |
                 Token(TokenId::DocTypeDeclarationInternalSubsetText) > nullptr;
}

/// A text without anything is no mistake, but a beginning.
void CheckRootElement(ParserState& state) {
    const auto* document = dynamic_cast<CompilationUnit*>(state.AstNodeBuilder().RootNode());
    if (!document || state.TokenReader().Reader().Length() == 0) return;
    int count = 0;
    for (const auto* node : document->nodes) {
        const auto* element = dynamic_cast<const Element*>(node);
        // Nodes that are no elements are passed over without counting. The second element gets the
        // error and ends the check, so <a/><b/><c/> has one such error, at b.
        if (!element || ++count < 2) continue;
        auto start = state.TokenReader().OffsetToPosition(element->NameRange().startOffset);
        return Report(state, OneLineRange(start, element->name.size()), Name::XmlParseErrorMultipleRootElements);
    }
    if (count == 0) Report(state, state.GetErrorRange(), Name::XmlParseErrorNoRootElement);
}

void CheckTextAroundRoot(ParserState& state) {
    const auto* document = dynamic_cast<CompilationUnit*>(state.AstNodeBuilder().RootNode());
    // Without nodes, CheckRootElement has already reported the missing root, so the text is not
    // reported a second time.
    if (!document || document->nodes.empty()) return;
    auto& reader = state.TokenReader().Reader();
    // Looks at one gap between top-level nodes and reports at most its first character that is not
    // blank. In <a/> x <b/> the gap is 4 to 7 and the error lies at 5.
    auto check = [&](int32_t start, int32_t end) {
        auto isBlank = [](char16_t character) { return base::IsWhiteSpace(character) || character == u'\uFEFF'; };
        reader.SetOffset(start);
        while (reader.Offset() < end && isBlank(reader.Peek())) reader.Read();
        // What else stands there has its own errors.
        if (reader.Offset() >= end || reader.Peek() == u'<') return;
        auto place = state.TokenReader().OffsetToPosition(reader.Offset());
        Report(state, OneLineRange(place, 1), Name::XmlParseErrorTextOutsideRoot);
    };
    int32_t end = 0;
    bool isOpen = false;
    for (const auto* node : document->nodes) {
        if (!isOpen) check(end, *node->StartOffset());
        end = *node->EndOffset();
        // An element is open if it has no end tag and does not close itself: behind <a/> the next
        // gap is checked, behind an <a> without </a> it is not.
        const auto* element = dynamic_cast<const Element*>(node);
        // The text behind one without its end tag is its own.
        isOpen = element && !element->endTag && (element->content || !element->SourceText().ends_with(u"/>"));
    }
    if (!isOpen) check(end, reader.Length());
}

/// There can be thousands, and each costs little only where it comes last.
void ReportCollectedErrors(ParserState& state) {
    // The errors are taken out, completed and put back in the order of the text. The stable sort
    // leaves those found earlier ahead of the collected ones at the same position.
    auto errors = state.TakeParseErrors();
    auto add = [&](const std::vector<text::TextPositionRange>& places, Name name) {
        for (const auto& place : places) errors.emplace_back(ParseErrorLevel::Error, Texts::GetString(name), place);
    };
    add(ContextOf(state).unclosedNameRanges, Name::XmlParseErrorTagNotClosed);
    add(ContextOf(state).openEntityRanges, Name::XmlParseErrorOpenEntity);
    std::ranges::stable_sort(errors, {}, [](const ParseError& error) { return error.positionRange.startPosition; });
    for (const auto& error : errors) state.ReportError(error);
}

}  // namespace

XmlParser::XmlParser(base::Ref<text::IMergableLexer> lexer)
    : LLParserBase(base::Make<XmlGrammar>()), lexer(std::move(lexer)) {}

std::unique_ptr<TokenReaderBase> XmlParser::CreateTokenReader(text::ITextBufferReader& reader) {
    return std::make_unique<XmlTokenReader>(reader, lexer);
}

void XmlParser::InitializeParserState(ParserState& state, ParseRequest&) {
    state.SetUntargetableParseErrorTokenIds({TokenId::DocumentEnd});
}

base::Ref<IParseData> XmlParser::CreateParseData(ParseRequest& request, ParserState& state) {
    // These three come first because isWellFormed depends on whether an error has been reported by
    // then.
    CheckRootElement(state);
    CheckTextAroundRoot(state);
    ReportCollectedErrors(state);
    auto data = base::Make<XmlParseData>();
    data->isWellFormed = state.ParseErrors().empty();
    // The validator sees well-formed trees alone. Its errors come after the flag is set, so a text
    // that is not valid still counts as well-formed.
    auto validator = request.Language() ? request.Language()->GetService<XmlValidator>() : nullptr;
    if (data->isWellFormed && validator && state.AstNodeBuilder().RootNode())
        for (const auto& error : validator->Validate(request, *state.AstNodeBuilder().RootNode())) state.ReportError(error);
    // Comes behind the validator, so that the state holds its errors by then.
    InitializeParseData(*data, state);
    data->strayEndTagNames = std::move(ContextOf(state).strayEndTagNames);
    data->FindRegions(AddRegion);
    return data;
}

}  // namespace veltramond::languages::xml
