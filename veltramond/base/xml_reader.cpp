/*
 * Walks once through UTF-8 text and turns it into pieces, keeping the place, the stack of open
 * elements and the list of namespace bindings in step. Read tells the kind of a piece by its first
 * characters; ReadChild, SkipTo and ReadText are loops over it. Raw names and values are views
 * into the source, so OffsetOf can turn them back into a position for a message. Texts, names and
 * attributes are decoded for wanted pieces only, namespace declarations in every start tag. Faults
 * end in Fail, which throws.
 */
#include "veltramond/base/xml_reader.h"

#include "veltramond/base/number_text.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace veltramond::base {
namespace {

constexpr std::u16string_view XmlNamespace = u"http://www.w3.org/XML/1998/namespace";

bool IsBlank(char unit) {
    return unit == ' ' || unit == '\t' || unit == '\n' || unit == '\r';
}

// Works on bytes: those from 0x80 up belong to longer UTF-8 sequences and all pass. The cast
// matters, as std::isalnum must not be given a negative char.
bool IsNameUnit(char unit) {
    return std::isalnum(static_cast<unsigned char>(unit)) || unit == '_' || unit == '-' || unit == '.' || unit == ':' ||
           static_cast<unsigned char>(unit) >= 0x80;
}

bool IsNameStart(char unit) {
    return IsNameUnit(unit) && !std::isdigit(static_cast<unsigned char>(unit)) && unit != '-' && unit != '.';
}

// Asked for numeric references only; characters that stand in the text directly do not come by
// here.
bool IsXmlCharacter(char32_t character) {
    return character == 0x9 || character == 0xA || character == 0xD || (character >= 0x20 && character < 0xD800) ||
           (character >= 0xE000 && character <= 0x10FFFF && character != 0xFFFE && character != 0xFFFF);
}

/// Characters that stand for themselves. Every kind of line break is one line feed, and in an attribute all white space is
/// blanks.
std::u16string DecodePlain(std::string_view raw, bool isAttribute) {
    std::u16string decoded;
    while (!raw.empty()) {
        size_t next = raw.find_first_of(isAttribute ? "\t\n\r" : "\r");
        decoded += FromUtf8(raw.substr(0, next));
        if (next == raw.npos) break;
        raw.remove_prefix(next);
        // A carriage return with its line feed is one break, so it yields one character: a line
        // feed in text, one blank in an attribute.
        raw.remove_prefix(raw.starts_with("\r\n") ? 2 : 1);
        decoded += isAttribute ? u' ' : u'\n';
    }
    return decoded;
}

}  // namespace

MarkupException::MarkupException(std::u16string_view file, TextPlace place, std::u16string_view message,
                                 std::exception_ptr innerException)
    : FormatException((file.empty() ? std::u16string(u"Line ") : std::u16string(file) + u", line ") + ToText(place.line) +
                          u", column " + ToText(place.column) + u": " + std::u16string(message),
                      std::move(innerException)),
      place(place) {}

// A byte order mark is stepped over, not cut off, so offsets still count from the start of the
// source.
XmlReader::XmlReader(std::string_view text, std::u16string file) : source(text), file(std::move(file)) {
    Skip("\xEF\xBB\xBF");
}

// --- Pieces

XmlReader::Piece XmlReader::Read(bool isWanted) {
    // An empty element has only one tag. Its end is made up here on the next call, without moving
    // the place.
    if (std::exchange(isEmptyElement, false)) {
        CloseElement();
        return piece = Piece::EndElement;
    }
    for (;;) {
        pieceStart = place;
        if (place == source.size()) {
            if (!open.empty()) Fail(u"</" + FromUtf8(open.back().qualifiedName) + u"> is missing.");
            // The piece is still Start if nothing but blanks, comments and processing instructions
            // came by.
            if (piece == Piece::Start) Fail(u"An element was expected.");
            return piece = Piece::End;
        }
        if (Skip("<!--")) {
            TakeUntil("-->", u"comment");
        } else if (Skip("<?")) {
            // The XML declaration goes this way too, so the encoding it names has no effect.
            TakeUntil("?>", u"processing instruction");
        } else if (source.substr(place).starts_with("<!DOCTYPE")) {
            Fail(u"Document types are not supported.");
        } else if (Skip("</")) {
            ReadEndTag();
            return piece = Piece::EndElement;
        } else if (source[place] != '<' || source.substr(place).starts_with("<![CDATA[")) {
            // Blanks outside the top element and empty CDATA sections give no piece; the loop then
            // looks for the next one.
            if (ReadCharacters(isWanted)) return piece = Piece::Text;
        } else {
            if (open.empty() && piece != Piece::Start) Fail(u"Only one element may stand at the top.");
            ++place;
            ReadStartTag(isWanted);
            return piece = Piece::Element;
        }
    }
}

void XmlReader::ReadStartTag(bool isWanted) {
    if (Depth() == DepthLimit) Fail(u"The elements are nested too deeply.");
    auto qualifiedName = TakeName();
    std::vector<RawAttribute> given;
    for (;;) {
        // An attribute needs white space before it. Without it, a second attribute right behind a
        // closing quotation mark is refused.
        bool hasBlank = place < source.size() && IsBlank(source[place]);
        SkipBlanks();
        isEmptyElement = Skip("/>");
        if (isEmptyElement || Skip(">")) break;
        if (!hasBlank) Fail(u"\">\" was expected.", place);
        given.push_back(ReadRawAttribute());
    }
    // The count is taken before Bind adds the element's own declarations, so that CloseElement can
    // cut the list back to it.
    open.push_back({qualifiedName, bindings.size()});
    // All declarations of the tag are bound before any name is resolved, since a prefix may be
    // used ahead of its declaration. Skipped elements bind theirs too, because ResolveTag is left
    // out for them but elements inside rely on the same list.
    Bind(given);
    if (isWanted) ResolveTag(qualifiedName, given);
}

XmlReader::RawAttribute XmlReader::ReadRawAttribute() {
    auto attributeName = TakeName();
    SkipBlanks();
    if (!Skip("=")) Fail(u"\"=\" was expected.", place);
    SkipBlanks();
    bool isDouble = Skip("\"");
    if (!isDouble && !Skip("'")) Fail(u"A quotation mark was expected.", place);
    auto value = TakeUntil(isDouble ? "\"" : "'", u"value");
    if (value.find('<') != value.npos) Fail(u"\"<\" must be written as \"&lt;\" here.", OffsetOf(value) + value.find('<'));
    return {attributeName, value};
}

void XmlReader::ReadEndTag() {
    auto qualifiedName = TakeName();
    SkipBlanks();
    if (!Skip(">")) Fail(u"\">\" was expected.", place);
    // Names are compared as written, prefix included: another prefix for the same namespace does
    // not close the element.
    if (open.empty() || open.back().qualifiedName != qualifiedName) {
        Fail(open.empty() ? u"No element is open." : u"</" + FromUtf8(open.back().qualifiedName) + u"> was expected.");
    }
    CloseElement();
}

void XmlReader::CloseElement() {
    bindings.resize(open.back().bindingCount);
    open.pop_back();
}

// Joins plain text and CDATA sections up to the next other markup and tells whether there was
// anything. A comment in between ends the piece, so "a", a comment and "b" come as two texts.
bool XmlReader::ReadCharacters(bool isWanted) {
    text.clear();
    bool isEmpty = true;
    while (place < source.size()) {
        if (Skip("<![CDATA[")) {
            auto raw = TakeUntil("]]>", u"CDATA section");
            if (open.empty()) Fail(u"Text must stand inside an element.");
            if (isWanted) text += DecodePlain(raw, false);
            isEmpty &= raw.empty();
        } else if (source[place] == '<') {
            break;
        } else {
            size_t end = std::min(source.find('<', place), source.size());
            auto raw = source.substr(place, end - place);
            place = end;
            if (open.empty()) {
                if (!std::ranges::all_of(raw, IsBlank)) Fail(u"Text must stand inside an element.");
                // The text stays empty in this case, so blanks beside the top element are never
                // handed out.
                continue;
            }
            if (isWanted) text += Decode(raw, false);
            isEmpty = false;
        }
    }
    return !isEmpty;
}

// --- Larger steps

bool XmlReader::ReadChild(int depth) {
    // Closes whatever is still open below the given depth. With depth 1 and the reader inside a
    // child at depth 2, it reads until one element is open; if the child is already closed,
    // nothing is read.
    SkipTo(depth + 1);
    for (;;) {
        Piece next = Read();
        if (next == Piece::Element) return true;
        // This is the end of the element at that depth, as everything further in has been closed
        // before.
        if (next != Piece::Text) return false;
        if (!std::ranges::all_of(text, IsWhiteSpace)) Fail(u"An element was expected in place of this text.");
    }
}

// Depth falls when an end is read, so the reader stops right behind it. The depth must be at least
// 1, because the number of open elements never gets below 0.
void XmlReader::SkipTo(int depth) {
    while (Depth() >= depth) Read(false);
}

std::u16string XmlReader::ReadText() {
    std::u16string all;
    for (;;) {
        Piece next = Read();
        if (next == Piece::EndElement) return all;
        if (next != Piece::Text) Fail(u"Text was expected in place of this element.");
        // Comments split a text into several pieces, which are put together again here.
        all += text;
    }
}

// Call it while the start of the element is the current piece. The start must be noted first,
// since each Read inside SkipTo moves pieceStart. An element of 8 bytes at offset 3 leaves the
// place at 11 and gives 11 - 3 = 8 bytes.
std::string_view XmlReader::ReadRaw() {
    size_t start = pieceStart;
    SkipTo(Depth());
    return source.substr(start, place - start);
}

// --- Names

std::optional<std::u16string> XmlReader::Attribute(std::u16string_view localName, std::u16string_view namespaceName) const {
    for (const auto& attribute : attributes) {
        if (attribute.name.localName == localName && attribute.name.namespaceName == namespaceName) return attribute.value;
    }
    return std::nullopt;
}

// The default namespace is kept under an empty prefix; "xmlns:x" loses its first 6 characters and
// is kept under "x". An empty default is stored too and so hides one from further out.
void XmlReader::Bind(const std::vector<RawAttribute>& given) {
    for (const auto& [attributeName, value] : given) {
        if (attributeName == "xmlns") {
            bindings.push_back({{}, Decode(value, true)});
        } else if (attributeName.starts_with("xmlns:")) {
            bindings.push_back({attributeName.substr(6), Decode(value, true)});
        }
    }
}

void XmlReader::ResolveTag(std::string_view qualifiedName, const std::vector<RawAttribute>& given) {
    name = Resolve(qualifiedName, false);
    attributes.clear();
    for (const auto& [attributeName, value] : given) {
        if (attributeName == "xmlns" || attributeName.starts_with("xmlns:")) continue;
        auto resolved = Resolve(attributeName, true);
        // Compared after resolving: two different prefixes for one namespace clash if the local
        // names are the same.
        if (Attribute(resolved.localName, resolved.namespaceName)) {
            Fail(u"The attribute stands here twice.", OffsetOf(attributeName));
        }
        attributes.push_back({std::move(resolved), Decode(value, true), OffsetOf(attributeName)});
    }
}

// "x:Key" is split into "x" and "Key"; without a colon the prefix is empty and the whole is the
// local name.
XmlName XmlReader::Resolve(std::string_view qualifiedName, bool isAttribute) const {
    size_t colon = qualifiedName.find(':');
    auto prefix = qualifiedName.substr(0, colon == qualifiedName.npos ? 0 : colon);
    auto localName = FromUtf8(qualifiedName.substr(colon == qualifiedName.npos ? 0 : colon + 1));
    // The default namespace holds for elements only.
    if (prefix.empty() && isAttribute) return {{}, std::move(localName)};
    if (prefix == "xml") return {std::u16string(XmlNamespace), std::move(localName)};
    // The search runs from the back, so the innermost declaration of a prefix wins.
    auto binding =
        std::find_if(bindings.rbegin(), bindings.rend(), [&](const Binding& each) { return each.prefix == prefix; });
    if (binding != bindings.rend()) return {binding->namespaceName, std::move(localName)};
    if (!prefix.empty()) Fail(u"No namespace is declared for \"" + FromUtf8(prefix) + u"\".");
    return {{}, std::move(localName)};
}

// Resolved like the name of an element, so a name without a prefix takes the default namespace. It
// uses the bindings of this moment: once the end of an element is read, its declarations are gone.
XmlName XmlReader::ResolveName(std::u16string_view qualifiedName) const {
    return Resolve(ToUtf8(qualifiedName), false);
}

// --- Characters

std::u16string XmlReader::Decode(std::string_view raw, bool isAttribute) const {
    std::u16string decoded;
    while (!raw.empty()) {
        size_t reference = raw.find('&');
        // Only characters written out go through DecodePlain. A line feed given as a reference
        // therefore stays one in an attribute, while one written directly becomes a blank.
        decoded += DecodePlain(raw.substr(0, reference), isAttribute);
        if (reference == raw.npos) break;
        raw.remove_prefix(reference);
        size_t end = raw.find(';');
        if (end == raw.npos) Fail(u"\"&\" must be written as \"&amp;\" here.", OffsetOf(raw));
        AppendCodePoint(decoded, DecodeReference(raw.substr(0, end)));
        raw.remove_prefix(end + 1);
    }
    return decoded;
}

// Gets the reference with its "&" but without the ";". From "&#x41" the digits "41" are read as
// hexadecimal, which is 65, the letter A.
char32_t XmlReader::DecodeReference(std::string_view reference) const {
    auto entity = reference.substr(1);
    if (entity == "lt") return U'<';
    if (entity == "gt") return U'>';
    if (entity == "amp") return U'&';
    if (entity == "quot") return U'"';
    if (entity == "apos") return U'\'';
    if (entity.starts_with('#')) {
        bool isHexadecimal = entity.starts_with("#x");
        auto digits = entity.substr(isHexadecimal ? 2 : 1);
        uint32_t character = 0;
        auto [end, error] =
            std::from_chars(digits.data(), digits.data() + digits.size(), character, isHexadecimal ? 16 : 10);
        // All digits must be used up, and the result must be allowed in XML. No digits, a number
        // too large for 32 bits and 0x110000 are refused alike.
        if (error == std::errc() && end == digits.data() + digits.size() && IsXmlCharacter(character)) return character;
    }
    Fail(u"\"" + FromUtf8(reference) + u";\" stands for no character.", OffsetOf(reference));
}

bool XmlReader::Skip(std::string_view expected) {
    if (!source.substr(place).starts_with(expected)) return false;
    place += expected.size();
    return true;
}

// Gives what stands before the end mark and moves behind the mark. If there is none, the message
// points to the start of the current piece, not to the end of the source.
std::string_view XmlReader::TakeUntil(std::string_view end, std::u16string_view what) {
    size_t found = source.find(end, place);
    if (found == source.npos) Fail(u"The " + std::u16string(what) + u" does not end.");
    auto taken = source.substr(place, found - place);
    place = found + end.size();
    return taken;
}

std::string_view XmlReader::TakeName() {
    size_t start = place;
    if (place < source.size() && IsNameStart(source[place])) {
        while (place < source.size() && IsNameUnit(source[place])) ++place;
    }
    if (place == start) Fail(u"A name was expected.", place);
    return source.substr(start, place - start);
}

void XmlReader::SkipBlanks() {
    while (place < source.size() && IsBlank(source[place])) ++place;
}

// --- Errors

TextPlace XmlReader::PlaceOf(size_t offset) const {
    auto before = source.substr(0, offset);
    auto line = before.substr(before.rfind('\n') + 1);
    return {static_cast<int>(std::ranges::count(before, '\n')) + 1, static_cast<int>(FromUtf8(line).size()) + 1};
}

void XmlReader::Fail(std::u16string_view message, size_t offset, std::exception_ptr innerException) const {
    throw MarkupException(file, PlaceOf(offset), message, std::move(innerException));
}

}  // namespace veltramond::base
