/*
 * Filters and renames the lexer's tokens before the grammar gets them, and notes broken entities
 * in the context on the way. The decisions rest on characters next to the token's end, so the
 * shared text reader has to stand there, and a helper that moves it puts it back. When an end tag
 * begins, its name is read ahead, so that the parser can decide what the tag closes before
 * consuming it.
 */
#include "veltramond/languages/web/xml/xml_token_reader.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/web/xml/token_ids.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <string_view>
#include <utility>

namespace veltramond::languages::xml {
namespace {

constexpr int32_t None = 0;

bool IsNameStart(char16_t character) {
    return base::IsLetter(character) || character == u'_';
}

text::Token WithId(const text::Token& token, int32_t id) {
    return {token.StartOffset(),
            token.Length(),
            token.StartPosition(),
            token.EndPosition(),
            text::MergableLexerFlags::None,
            token.LexicalState(),
            {*token.LexicalState(), id}};
}

}  // namespace

// The counts follow the stack, so that Contains needs no walk through it. After pushing "a", "b",
// "a", the count of "a" is 2; one Pop leaves 1, and "a" is still contained.
void XmlParserContext::Push(OpenElement element) {
    ++counts[element.name];
    elements.push_back(std::move(element));
}

// The stack must not be empty. A count that falls to 0 keeps its entry, which is why Contains
// looks at the number too.
XmlParserContext::OpenElement XmlParserContext::Pop() {
    OpenElement element = std::move(elements.back());
    elements.pop_back();
    --counts[element.name];
    return element;
}

bool XmlParserContext::Contains(const std::u16string& name) const {
    auto found = counts.find(name);
    return found != counts.end() && found->second > 0;
}

text::Token XmlTokenReader::GetNextToken() {
    while (true) {
        text::Token token = MergableTokenReader::GetNextToken();
        // Returned before any filtering, or the loop would have no sure end.
        if (token.Id() == XmlTokenId::DocumentEnd) return token;
        int32_t id = FindId(token);
        // Holds for a misread end tag as well, since FindId has already given it this id.
        if (id == XmlTokenId::EndTagStartDelimiter) endTagName = ReadName();
        if (id != None) return id == token.Id() ? token : WithId(token, id);
    }
}

// The text reader stands at the token's end.
int32_t XmlTokenReader::FindId(const text::Token& token) {
    if (XmlTokenId::IsContent(token.Id())) {
        CheckEntity(token);
        return None;
    }
    // Tested before the state of a misread end tag, because a new "<" ends that state.
    if (token.Id() == XmlTokenId::StartTagNextTagStartDelimiter) return FindIdOfNextTag(token);
    if (isInMisreadEndTag) return FindIdInEndTag(token.Id());
    switch (token.Id()) {
        case XmlTokenId::StartTagText:
            return base::IsWhiteSpace(Reader().PeekReverse()) ? None : XmlTokenId::StartTagText;
        case XmlTokenId::EndTagEndDelimiter:
            // One that is a mere blank is missed by the grammar.
            return Reader().PeekReverse() == u'>' ? XmlTokenId::EndTagEndDelimiter : None;
        case XmlTokenId::StartTagAttributeValueText:
            CheckEntitiesInValue(token);
            return XmlTokenId::StartTagAttributeValueText;
        default:
            return token.Id();
    }
}

// An entity token is open if it lacks its final ";", as "&amp" does. A default token counts only
// if it ends with a lone "&".
void XmlTokenReader::CheckEntity(const text::Token& token) {
    bool isOpen = token.Id() == XmlTokenId::Entity    ? Reader().PeekReverse() != u';'
                  : token.Id() == XmlTokenId::Default ? Reader().PeekReverse() == u'&'
                                                      : false;
    if (isOpen) context.openEntityRanges.push_back(token.PositionRange());
}

void XmlTokenReader::CheckEntitiesInValue(const text::Token& token) {
    auto& reader = Reader();
    reader.SetOffset(token.StartOffset());
    while (reader.Offset() < token.EndOffset()) {
        if (reader.Read() != u'&') continue;
        int32_t start = reader.Offset() - 1;
        auto isPart = [](char16_t next) {
            return base::IsLetterOrDigit(next) || std::u16string_view(u"#_-.:").find(next) != std::u16string_view::npos;
        };
        while (isPart(reader.Peek())) reader.Read();
        // The length includes the "&". In "&b; &d", the first has length 2 and a ";" behind it,
        // and passes; the second is noted with length 2. "&;" has length 1 and is noted as a bare
        // "&". No name part is a line break, so the range stays in one line.
        int32_t length = reader.Offset() - start;
        if (length > 1 && reader.Peek() == u';') continue;
        auto place = OffsetToPosition(start);
        context.openEntityRanges.push_back({place, {place.line, place.character + length}});
    }
    reader.SetOffset(token.EndOffset());
}

int32_t XmlTokenReader::FindIdInEndTag(int32_t id) {
    if (id == XmlTokenId::StartTagEndDelimiter) {
        isInMisreadEndTag = false;
        return XmlTokenId::EndTagEndDelimiter;
    }
    // Only the first token becomes the name. In "<a </b x>", "b" is passed on, "x" is dropped, and
    // ">" ends the end tag.
    return std::exchange(hasMisreadName, true) ? None : XmlTokenId::EndTagText;
}

int32_t XmlTokenReader::FindIdOfNextTag(const text::Token& token) {
    isInMisreadEndTag = false;
    // Without a name behind it, "<" or "</" is plain text in the tag. This also ensures that the
    // first token of a misread end tag is its name.
    if (!IsNameStart(Reader().Peek())) return XmlTokenId::StartTagText;
    if (token.Length() == 1) return XmlTokenId::StartTagStartDelimiter;
    isInMisreadEndTag = true;
    hasMisreadName = false;
    return XmlTokenId::EndTagStartDelimiter;
}

std::u16string XmlTokenReader::ReadName() {
    std::u16string name;
    int32_t start = Reader().Offset();
    for (char16_t next = Reader().Peek(); !Reader().IsAtEnd() && next != u'>' && next != u'<' && !base::IsWhiteSpace(next);
         next = Reader().Peek()) {
        name += Reader().Read();
    }
    // The name is only looked at: the lexer still has to make a token of it.
    Reader().SetOffset(start);
    return name;
}

}  // namespace veltramond::languages::xml
