#include "veltramond/languages/dotnet/vb/xml_literals.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/languages/dotnet/vb/neighbors.h"
#include "veltramond/languages/dotnet/vb/open_texts.h"
#include "veltramond/languages/dotnet/vb/scanner.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::languages::vb {
namespace {

using text::ITextBufferReader;
using TokenId = VBTokenId;

// What begins with "<"

/// Whether "<" begins an attribute with arguments. The reader stands before it.
bool HasArguments(const ITextBufferReader& reader) {
    int32_t count = 2;
    while (dotnet::IsIdentifierPartCharacter(reader.Peek(count)) || reader.Peek(count) == u'.') ++count;
    return reader.Peek(count) == u'(';
}

/// Whether "<" begins an attribute of a parameter. The reader stands before it.
bool IsAttributeOfParameter(ITextBufferReader& reader) {
    constexpr int32_t LongestAttribute = 500;
    int32_t start = reader.Offset();
    while (!reader.IsAtEnd() && reader.Offset() - start < LongestAttribute && reader.Peek() != u'>') {
        char16_t character = reader.Read();
        if (character == u'/' && reader.Peek() == u'>') return false;
    }
    reader.Read();
    // The parameter may stand on the next line, with or without a sign for that.
    while (base::IsWhiteSpace(reader.Peek()) || (reader.Peek() == u'_' && base::IsWhiteSpace(reader.Peek(2)))) reader.Read();
    int32_t id = Next(reader).id;
    if (id == TokenId::Identifier) {
        while (dotnet::IsIdentifierPartCharacter(reader.Peek())) reader.Read();
        return Next(reader).id == TokenId::KeywordAs;
    }
    return id == TokenId::KeywordByVal || id == TokenId::KeywordByRef || id == TokenId::KeywordOptional ||
           id == TokenId::KeywordParamArray;
}

bool CanBeginXml(ITextBufferReader& reader) {
    constexpr int32_t LongestGap = 5000;
    const int32_t start = reader.Offset();
    char16_t next = reader.Peek(2);
    bool isTag = dotnet::IsIdentifierStartCharacter(next) || next == u':' || next == u'?' || next == u'!' || next == u'%' ||
                 (next == u'<' && reader.Peek(3) == u'%');
    if (!isTag || HasArguments(reader)) return false;
    Neighbor previous = Previous(reader);
    while (!previous.sign) {
        if (!GoToLineBefore(reader) || start - reader.Offset() > LongestGap) return false;
        bool isContinued = reader.PeekReverse() == u'_';
        if (isContinued) reader.ReadReverse();
        previous = Previous(reader);
        // Where nothing goes on, a declaration has its attributes.
        bool goesOn = isContinued || previous.IsOneOf(u"=(,{&+") || previous.id == TokenId::KeywordSelect ||
                      previous.id == TokenId::KeywordIn;
        if (!goesOn) return false;
    }
    if (previous.id == TokenId::KeywordAs || IsEnded(previous)) return previous.IsOneOf(u"&");
    if (previous.id == TokenId::ContextualKeywordOut || previous.id == TokenId::KeywordOf) return false;
    reader.SetOffset(start);
    return !previous.IsOneOf(u"(,") || !IsAttributeOfParameter(reader);
}

// Where it ends

constexpr int32_t LongestXml = 1'000'000;
constexpr size_t DeepestXml = 200;

bool IsNext(ITextBufferReader& reader, std::u16string_view text) {
    for (size_t i = 0; i < text.size(); ++i)
        if ((reader.Peek(int32_t(i) + 1) | 0x20) != (text[i] | 0x20)) return false;
    return true;
}

/// Answers whether what begins at the reader has such an end. Comments and their like hold no others of their kind: what
/// ends behind the start of the next one belongs to that.
bool ReadThrough(ITextBufferReader& reader, std::u16string_view start, std::u16string_view end) {
    reader.SetOffset(reader.Offset() + int32_t(start.size()));
    while (!reader.IsAtEnd() && !IsNext(reader, start)) {
        if (IsNext(reader, end)) {
            reader.SetOffset(reader.Offset() + int32_t(end.size()));
            return true;
        }
        reader.Read();
    }
    return false;
}

/// `<%= code %>`, which may hold XML with code again.
bool ReadCode(ITextBufferReader& reader) {
    for (int32_t depth = 0; !reader.IsAtEnd();) {
        bool isStart = IsNext(reader, u"<%"), isEnd = IsNext(reader, u"%>");
        reader.SetOffset(reader.Offset() + (isStart || isEnd ? 2 : 1));
        if (isStart) ++depth;
        if (isEnd && --depth == 0) return true;
    }
    return false;
}

/// The name of an element, from the start of its tag on.
std::u16string PeekElementName(const ITextBufferReader& reader) {
    int32_t count = reader.Peek(2) == u'/' ? 3 : 2;
    std::u16string name;
    for (char16_t next = reader.Peek(count); next && !base::IsWhiteSpace(next); next = reader.Peek(++count)) {
        if (next == u'>' || next == u'<' || next == u'/') break;
        name += next;
    }
    return name;
}

/// `</name>`. Where something else follows the name, nobody has closed the tag, and the reader stands behind the name.
bool ReadEndTag(ITextBufferReader& reader) {
    while (!reader.IsAtEnd() && !base::IsWhiteSpace(reader.Peek()) && reader.Peek() != u'>' && reader.Peek() != u'<')
        reader.Read();
    int32_t nameEnd = reader.Offset();
    while (base::IsWhiteSpace(reader.Peek())) reader.Read();
    if (reader.Read() == u'>') return true;
    reader.SetOffset(nameEnd);
    return false;
}

enum class Tag { Unclosed, Start, End, Complete };

/// Reads whatever begins with "<".
Tag ReadPart(ITextBufferReader& reader) {
    auto complete = [](bool isClosed) { return isClosed ? Tag::Complete : Tag::Unclosed; };
    if (IsNext(reader, u"<%")) return complete(ReadCode(reader));
    if (IsNext(reader, u"<!--")) return complete(ReadThrough(reader, u"<!--", u"-->"));
    if (IsNext(reader, u"<![CDATA[")) return complete(ReadThrough(reader, u"<![CDATA[", u"]]>"));
    if (IsNext(reader, u"<?")) return complete(ReadThrough(reader, u"<?", u"?>"));
    if (IsNext(reader, u"<!")) return complete(ReadThrough(reader, u"<!", u">"));
    bool isEnd = IsNext(reader, u"</");
    reader.Read();
    if (isEnd) return ReadEndTag(reader) ? Tag::End : Tag::Unclosed;
    char16_t last = u'\0';
    while (!reader.IsAtEnd()) {
        if (IsNext(reader, u"<%")) {
            if (!ReadCode(reader)) return Tag::Unclosed;
            last = u'\0';
            continue;
        }
        if (reader.Peek() == u'<') return Tag::Unclosed;
        char16_t next = reader.Read();
        if (next == u'>') return last == u'/' ? Tag::Complete : Tag::Start;
        if (IsLineTerminator(next) && IsEndOfBlock(reader)) return Tag::Unclosed;
        bool isQuote = next == u'"' || next == u'\'';
        while (isQuote && !reader.IsAtEnd() && reader.Peek() != u'<' && reader.Read() != next) {
        }
        last = next;
    }
    return Tag::Unclosed;
}

}  // namespace

bool BeginsXml(ITextBufferReader& reader) {
    int32_t start = reader.Offset();
    bool isXml = CanBeginXml(reader);
    reader.SetOffset(start);
    return isXml;
}

void ReadXmlTag(ITextBufferReader& reader) {
    while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek()))
        if (reader.Read() == u'>') return;
}

bool ReadXml(ITextBufferReader& reader) {
    const int32_t start = reader.Offset();
    int32_t end = start;
    bool isDocument = IsNext(reader, u"<?xml"), hasRoot = false;
    // Of the elements that are open, the outermost first. A tag that somebody has not finished may begin one.
    std::vector<std::u16string> names;
    while (!reader.IsAtEnd() && reader.Offset() - start < LongestXml && names.size() < DeepestXml) {
        if (reader.Peek() != u'<') {
            bool isBehindXml = names.empty() && !base::IsWhiteSpace(reader.Peek());
            if (isBehindXml) break;
            bool isLineEnd = IsLineTerminator(reader.Read());
            if (isLineEnd && IsEndOfBlock(reader)) break;
            continue;
        }
        bool isElement = !IsNext(reader, u"<!") && !IsNext(reader, u"<?") && !IsNext(reader, u"<%");
        if (isElement && names.empty() && hasRoot) break;
        const bool isEndTag = IsNext(reader, u"</");
        std::u16string name = isElement ? PeekElementName(reader) : u"";
        Tag tag = ReadPart(reader);
        if (tag == Tag::Unclosed) {
            bool goesOn = isElement && (isEndTag ? names.size() > 1 : reader.Peek() == u'<');
            if (!goesOn) break;
            tag = isEndTag ? Tag::End : Tag::Start;
        }
        if (tag == Tag::Start) names.push_back(std::move(name));
        if (tag == Tag::End && !names.empty()) {
            auto ended = std::ranges::find(names.rbegin(), names.rend(), name);
            names.erase(ended == names.rend() ? names.end() - 1 : ended.base() - 1, names.end());
        }
        hasRoot |= isElement;
        if (!names.empty()) continue;
        end = reader.Offset();
        if (!isDocument) break;
    }
    reader.SetOffset(end);
    if (end > start) return true;
    // Nobody has closed it yet: it holds all that stands before the end of the block.
    while (!reader.IsAtEnd()) {
        bool isBlank = base::IsWhiteSpace(reader.Peek());
        bool isLineEnd = IsLineTerminator(reader.Read());
        if (!isBlank) end = reader.Offset();
        if (isLineEnd && IsEndOfBlock(reader)) break;
    }
    reader.SetOffset(end);
    return false;
}

}  // namespace veltramond::languages::vb
