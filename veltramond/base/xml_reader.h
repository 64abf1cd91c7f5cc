#pragma once

#include "veltramond/base/errors.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::base {

/// A place in a text, counted from 1. Columns count UTF-16 units.
struct TextPlace {
    int line = 1;
    int column = 1;

    bool operator==(const TextPlace&) const = default;
};

/// What is wrong in a file that somebody wrote, and where: "button.xaml, line 12, column 5: ...".
class MarkupException : public FormatException {
public:
    MarkupException(std::u16string_view file, TextPlace place, std::u16string_view message,
                    std::exception_ptr innerException = nullptr);

    const TextPlace& Place() const { return place; }

private:
    TextPlace place;
};

struct XmlName {
    std::u16string namespaceName;
    std::u16string localName;

    bool operator==(const XmlName&) const = default;
};

struct XmlAttribute {
    XmlName name;
    std::u16string value;
    size_t offset;
};

/// Reads an XML document piece by piece. Comments and processing instructions are skipped. Document types are refused, so
/// that nothing outside the text is ever read. Mistakes that people make are MarkupExceptions; a document from outside the
/// program is to be checked before, by CheckXml.
///
///     reader.Read();
///     for (int depth = reader.Depth(); reader.ReadChild(depth);) {
///         if (reader.Name().localName == u"Item") add(reader.Attribute(u"Key"), reader.ReadText());
///     }
///
/// A copy reads on from the same place: so a part of a file can be kept for later.
class XmlReader {
public:
    enum class Piece { Start, Element, Text, EndElement, End };
    static constexpr int DepthLimit = 200;

    /// The text is UTF-8, whatever its declaration says, and outlives the reader. The name of the file is for messages.
    explicit XmlReader(std::string_view text, std::u16string file = {});

    /// The next piece. An empty element is followed by its end as any other one. Texts and CDATA sections that touch are
    /// one.
    Piece Read() { return Read(true); }
    /// The next element directly inside the one at that depth; false at its end. Skips what was left unread of the one
    /// before. Text in between is refused, blanks apart.
    bool ReadChild(int depth);
    /// Reads to the end of the element at that depth.
    void SkipTo(int depth);
    /// The text of the current element, up to its end. An element inside is refused.
    std::u16string ReadText();
    /// The current element as it stands in the file, up to its end.
    std::string_view ReadRaw();

    Piece Current() const { return piece; }
    /// How many elements are open. The current one counts; one whose end was just read does not.
    int Depth() const { return static_cast<int>(open.size()); }

    // Of the current element
    const XmlName& Name() const { return name; }
    const std::vector<XmlAttribute>& Attributes() const { return attributes; }
    /// None when it is missing, which is not the same as an empty one.
    std::optional<std::u16string> Attribute(std::u16string_view localName, std::u16string_view namespaceName = {}) const;
    /// What "prefix:name" means here when it stands in a value.
    XmlName ResolveName(std::u16string_view qualifiedName) const;
    // Of the current text
    const std::u16string& Text() const { return text; }

    const std::u16string& File() const { return file; }
    /// Where the current piece begins.
    size_t Offset() const { return pieceStart; }
    TextPlace PlaceOf(size_t offset) const;
    [[noreturn]] void Fail(std::u16string_view message) const { Fail(message, pieceStart); }
    [[noreturn]] void Fail(std::u16string_view message, size_t offset, std::exception_ptr innerException = nullptr) const;

private:
    struct OpenElement {
        std::string_view qualifiedName;
        size_t bindingCount;  // before its own
    };
    struct Binding {
        std::string_view prefix;
        std::u16string namespaceName;
    };
    struct RawAttribute {
        std::string_view name;
        std::string_view value;
    };

    /// Names, attributes and texts cost time, and nobody asks for those of skipped pieces.
    Piece Read(bool isWanted);
    void ReadStartTag(bool isWanted);
    RawAttribute ReadRawAttribute();
    void ReadEndTag();
    bool ReadCharacters(bool isWanted);
    void CloseElement();

    void Bind(const std::vector<RawAttribute>& given);
    void ResolveTag(std::string_view qualifiedName, const std::vector<RawAttribute>& given);
    XmlName Resolve(std::string_view qualifiedName, bool isAttribute) const;
    std::u16string Decode(std::string_view raw, bool isAttribute) const;
    char32_t DecodeReference(std::string_view reference) const;

    bool Skip(std::string_view expected);
    std::string_view TakeUntil(std::string_view end, std::u16string_view what);
    std::string_view TakeName();
    void SkipBlanks();
    size_t OffsetOf(std::string_view part) const { return static_cast<size_t>(part.data() - source.data()); }

    std::string_view source;
    std::u16string file;
    size_t place = 0;

    Piece piece = Piece::Start;
    size_t pieceStart = 0;
    XmlName name;
    std::vector<XmlAttribute> attributes;
    std::u16string text;
    bool isEmptyElement = false;

    std::vector<OpenElement> open;
    std::vector<Binding> bindings;
};

}  // namespace veltramond::base
