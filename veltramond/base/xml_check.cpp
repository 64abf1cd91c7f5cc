/*
 * Turns a document into UTF-8, lets Expat judge it, and hands the text back only if Expat accepts
 * it. On a fault an XmlReader goes over the same text first, and Expat's own message is thrown
 * only if that reader gets to the end.
 */
#include "veltramond/base/xml_check.h"

#include "veltramond/base/encoding.h"
#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_reader.h"

#include <algorithm>
#include <expat.h>
#include <memory>

namespace veltramond::base {
namespace {

using namespace std::string_view_literals;

/// Without a mark, the first character tells: it is "<".
const Encoding* FindUtf16(std::string_view document) {
    // The sv suffix keeps the zero byte in the pattern. A plain literal would end at "<" and match
    // UTF-8 documents too.
    if (document.starts_with("<\0"sv)) return &Encoding::Utf16WithoutMark();
    if (document.starts_with("\0<"sv)) return &Encoding::Utf16BigEndianWithoutMark();
    const Encoding* marked = Encoding::FromMark(document);
    return marked == &Encoding::Utf8WithMark() ? nullptr : marked;
}

std::string InUtf8(std::string_view document, const std::u16string& file) {
    const Encoding* encoding = FindUtf16(document);
    if (!encoding) return std::string(document);
    std::u16string text;
    auto decoder = encoding->MakeDecoder();
    decoder->Decode(document.substr(encoding->Mark().size()), true, text);
    if (decoder->InvalidCount() > 0) throw MarkupException(file, {}, u"The text is no " + encoding->Name() + u".");
    return ToUtf8(text);
}

void Refuse(void* parser, const XML_Char*, const XML_Char*, const XML_Char*, int) {
    XML_StopParser(static_cast<XML_Parser>(parser), false);
}

}  // namespace

std::string CheckXml(std::string_view document, const std::u16string& file) {
    std::string text = InUtf8(document, file);
    // The text is UTF-8 by now, whatever its declaration says.
    std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser(XML_ParserCreateNS("UTF-8", '\n'), XML_ParserFree);
    // Nobody here reads document types, and what they define can be huge.
    XML_UseParserAsHandlerArg(parser.get());
    // Stopping makes XML_Parse report an error; the XmlReader below then meets the document type
    // and refuses it with its own message.
    XML_SetStartDoctypeDeclHandler(parser.get(), Refuse);
    constexpr size_t PieceSize = 1 << 20;
    size_t place = 0;
    XML_Status status;
    // Runs once even for an empty text, so that Expat can report the missing element. 2,500,000
    // bytes go in as 1,048,576, 1,048,576 and 402,848: XML_Parse takes its length as an int.
    do {
        size_t length = std::min(PieceSize, text.size() - place);
        bool isLast = place + length == text.size();
        status = XML_Parse(parser.get(), text.data() + place, static_cast<int>(length), isLast);
        place += length;
    } while (status == XML_STATUS_OK && place < text.size());
    if (status == XML_STATUS_OK) return text;

    // Most faults the reader finds too, and says more about them.
    XmlReader reader(text, file);
    while (reader.Read() != XmlReader::Piece::End) {
    }
    // Expat answers -1 when it knows no position, hence the lower bound. Fail throws, so this path
    // needs no result.
    auto offset = std::clamp<XML_Index>(XML_GetCurrentByteIndex(parser.get()), 0, static_cast<XML_Index>(text.size()));
    reader.Fail(u"This is no XML: " + FromUtf8(XML_ErrorString(XML_GetErrorCode(parser.get()))) + u".",
                static_cast<size_t>(offset));
}

}  // namespace veltramond::base
