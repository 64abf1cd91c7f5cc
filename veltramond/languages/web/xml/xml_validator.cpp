/*
 * Runs a document through Xerces, against cached schemas or a DTD, and turns what it reports into
 * errors placed in the snapshot. Xerces reads a copy of the text in which the root also declares
 * the host's default namespaces; the collector takes that insertion out of the positions again. It
 * then searches the syntax tree for the name that a message is about. Limits on size, nesting and
 * errors end the reading early, and the errors found until then are still returned.
 */
#include "veltramond/languages/web/xml/xml_validator.h"

#include "veltramond/languages/web/string_resources.h"
#include "veltramond/languages/web/xml/syntax_tree.h"
#include "veltramond/languages/web/xml/xml_folder_resolver.h"
#include "veltramond/languages/web/xml/xml_schema_resolver.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/text_snapshot.h"
#include "veltramond/text/parsing/parse_request.h"

#include <algorithm>
#include <xercesc/framework/MemBufInputSource.hpp>
#include <xercesc/parsers/SAX2XMLReaderImpl.hpp>
#include <xercesc/sax/SAXParseException.hpp>
#include <xercesc/sax2/DefaultHandler.hpp>
#include <xercesc/util/SecurityManager.hpp>
#include <xercesc/util/XMLUni.hpp>

namespace veltramond::languages::xml {
namespace {

using text::parsing::ParseError;
using text::parsing::ParseErrorLevel;

/// What entities may add to a document.
constexpr XMLSize_t MostEntityExpansions = 10'000;
// Comes on top of the document's own length, as its plain text is counted too.
constexpr uint64_t MostCharactersFromEntities = 50'000'000;
constexpr size_t MostErrors = 1'000;
/// The reader looks for each prefix in all elements around it.
constexpr int MostNestedElements = 5'000;
/// For each declaration, the reader makes a table that grows with the square of its parts.
constexpr uint64_t MostTableCells = 20'000'000;

/// Whether the declarations in front of the root take the reader too long, or nest too deeply in its memory.
bool IsDocTypeTooLarge(std::u16string_view prolog) {
    // Separators between two angle brackets stand for the parts of a declaration. "<!ELEMENT a
    // (b,c,d)>" has 2 and adds 4 cells; a single declaration passes the limit at 4,473 separators,
    // as 4,473² is 20,007,729. The count is coarse: commas in comments and quoted values are
    // included.
    uint64_t partCount = 0, cellCount = 0;
    for (char16_t character : prolog) {
        if (character == u',' || character == u'|') ++partCount;
        if (character != u'<' && character != u'>') continue;
        cellCount += partCount * partCount;
        partCount = 0;
    }
    return cellCount > MostTableCells;
}

const Element* FindRoot(const CompilationUnit& document) {
    for (const auto* node : document.nodes)
        if (const auto* element = dynamic_cast<const Element*>(node)) return element;
    return nullptr;
}

// For "p:root" it looks for "xmlns:p", for "root" for "xmlns". The root's own declaration wins
// over the host's mapping, and a prefix known to neither gives an empty namespace.
std::u16string FindNamespace(const Element& root, const XmlSchemaResolver& resolver) {
    size_t colon = root.name.find(u':');
    std::u16string prefix(colon == root.name.npos ? u"" : root.name.substr(0, colon));
    std::u16string declaration = prefix.empty() ? u"xmlns" : u"xmlns:" + prefix;
    for (const auto* attribute : root.attributes)
        if (attribute->name == declaration) return attribute->textValue.ToString();
    const auto& mappings = resolver.DefaultNamespacePrefixMappings();
    auto known = mappings.find(prefix);
    return known == mappings.end() ? std::u16string() : known->second;
}

/// The declarations that the root leaves to the host.
std::u16string MakeMissingDeclarations(const Element& root, const XmlSchemaResolver& resolver) {
    std::u16string text;
    for (const auto& [prefix, uri] : resolver.DefaultNamespacePrefixMappings()) {
        std::u16string name = prefix.empty() ? u"xmlns" : u"xmlns:" + prefix;
        bool isDeclared = std::ranges::any_of(root.attributes, [&](const auto* each) { return each->name == name; });
        // Declaring a name twice in one tag would make the document ill-formed, and "xml" is bound
        // by the standard itself.
        if (isDeclared || prefix == u"xml") continue;
        // Each declaration begins with a blank, because the text goes directly behind the root's
        // name.
        text += u" " + name + u"=\"" + EscapeValue(uri) + u"\"";
    }
    return text;
}

/// Collects the errors, and marks the names that they are about: the reader tells only where it stood.
class ErrorCollector final : public xercesc::DefaultHandler {
public:
    // Thrown out of the callbacks to stop the reader. Validate catches it and keeps the errors
    // collected so far.
    struct Abort {};

    // Snapshot and document are kept by reference and must outlive the collector. The inserted
    // range counts in the text that Xerces reads; its start is the same in the snapshot, as
    // nothing is inserted before it.
    ErrorCollector(const text::TextSnapshot& snapshot, const IAstNode& document, text::TextRange inserted)
        : snapshot(snapshot), document(document), inserted(inserted) {}

    std::vector<ParseError> errors;

    void warning(const xercesc::SAXParseException& exception) override { Add(exception); }
    void error(const xercesc::SAXParseException& exception) override { Add(exception); }
    void fatalError(const xercesc::SAXParseException& exception) override {
        Add(exception);
        // Behind a fatal error the document is no longer well-formed, so this error is the last.
        throw Abort();
    }
    void startElement(const XMLCh*, const XMLCh*, const XMLCh*, const xercesc::Attributes&) override {
        // Too deep a nesting ends the reading without an error of its own: level 5,000 is still
        // read, 5,001 is not.
        if (++depth > MostNestedElements) throw Abort();
    }
    void endElement(const XMLCh*, const XMLCh*, const XMLCh*) override { --depth; }
    void characters(const XMLCh*, XMLSize_t length) override {
        characterCount += length;
        if (characterCount > MostCharactersFromEntities + static_cast<uint64_t>(snapshot.Length())) throw Abort();
    }

private:
    void Add(const xercesc::SAXParseException& exception) {
        std::u16string message = exception.getMessage() ? exception.getMessage() : u"";
        // Messages become a single line. Warnings come through here as well and are recorded as
        // errors.
        std::ranges::replace_if(
            message, [](char16_t character) { return character == u'\r' || character == u'\n'; }, u' ');
        if (message.empty()) return;
        // Xerces counts lines and columns from 1, the snapshot from 0.
        int32_t offset = FindOffset(static_cast<int32_t>(exception.getLineNumber()) - 1,
                                    static_cast<int32_t>(exception.getColumnNumber()) - 1);
        errors.emplace_back(ParseErrorLevel::Error, message, snapshot.TextRangeToPositionRange(FindName(offset, message)));
        if (errors.size() == MostErrors) throw Abort();
    }

    // Only the line with the insertion is shifted. If 14 characters were inserted at offset 2, a
    // reported offset 20 becomes 6, and 10, inside the insertion, becomes 2 instead of -4. Lines
    // out of range are clamped, and the result never goes past the line's end.
    int32_t FindOffset(int32_t lineIndex, int32_t character) const {
        auto lines = snapshot.Lines();
        auto line = lines[std::clamp(lineIndex, 0, lines.Count() - 1)];
        int32_t offset = line.StartOffset() + std::max(0, character);
        bool isBehindInserted =
            inserted.Length() > 0 && lines.IndexOf(inserted.startOffset) == lineIndex && offset > inserted.startOffset;
        if (isBehindInserted) offset = std::max(inserted.startOffset, offset - inserted.Length());
        return std::min(offset, line.EndOffset());
    }

    text::TextRange FindName(int32_t offset, const std::u16string& message) const {
        const Element* element = nullptr;
        // Goes down to the innermost element at the place. The reader stands behind what it has
        // just read, hence the character before the offset.
        for (const auto* node = &document; node; node = node->FindChildNode(std::max(0, offset - 1)))
            if (const auto* inner = dynamic_cast<const Element*>(node)) element = inner;
        if (!element) return {offset, std::min(offset + 1, snapshot.Length())};
        // The message names the attribute, or its value.
        auto isNamed = [&](const std::u16string& text) { return message.find(u"'" + text + u"'") != message.npos; };
        // All names are tried before any value. For id="x" x="1" and a message with 'x', this
        // marks the attribute x, not id. The quotes in isNamed keep "id" from matching within
        // 'idref'.
        for (bool isByValue : {false, true}) {
            for (const auto* attribute : element->attributes) {
                std::u16string text = isByValue ? attribute->textValue.ToString() : std::u16string(attribute->name);
                int32_t start = attribute->StartOffset().value_or(0);
                if (!text.empty() && isNamed(text)) return {start, start + static_cast<int32_t>(attribute->name.size())};
            }
        }
        // Of a child that does not belong there, it tells where the parent ends.
        for (const auto* node : element->content ? element->content->Children() : std::vector<IAstNode*>()) {
            const auto* child = dynamic_cast<const Element*>(node);
            if (child && isNamed(std::u16string(child->name))) return child->NameRange();
        }
        return element->NameRange();
    }

    const text::TextSnapshot& snapshot;
    const IAstNode& document;
    text::TextRange inserted;
    uint64_t characterCount = 0;
    int depth = 0;
};

}  // namespace

// No errors can also mean that nothing was checked: with validation off, without a snapshot or
// root, or, outside DTD mode, with a root whose namespace the schemas don't know.
std::vector<ParseError> XmlValidator::Validate(const text::parsing::ParseRequest& request, const IAstNode& document) const {
    const auto& snapshot = request.Snapshot();
    const auto* unit = dynamic_cast<const CompilationUnit*>(&document);
    const Element* root = unit ? FindRoot(*unit) : nullptr;
    if (mode == XmlValidationMode::None || !snapshot || !root) return {};
    auto resolver = request.Language() ? request.Language()->GetService<XmlSchemaResolver>() : nullptr;
    auto schemas = resolver && mode != XmlValidationMode::Dtd ? resolver->SchemaSet() : nullptr;
    // Validation is not dynamic below, so a root without a grammar would be reported as an error.
    // A schema set implies a resolver, which makes it valid to dereference here.
    if (mode != XmlValidationMode::Dtd && (!schemas || !schemas->HasNamespace(FindNamespace(*root, *resolver)))) return {};

    // Has to come before the reader is made: Xerces sets its memory manager only when it is
    // initialized.
    StartXerces();
    bool isReadingDtd = mode != XmlValidationMode::Schema;
    xercesc::SAX2XMLReaderImpl reader(xercesc::XMLPlatformUtils::fgMemoryManager, schemas ? &schemas->Grammars() : nullptr);
    reader.setFeature(xercesc::XMLUni::fgSAX2CoreValidation, true);
    reader.setFeature(xercesc::XMLUni::fgXercesDynamic, false);
    reader.setFeature(xercesc::XMLUni::fgXercesSchema, schemas != nullptr);
    reader.setFeature(xercesc::XMLUni::fgXercesUseCachedGrammarInParse, schemas != nullptr);
    // Grammars come from the cache alone; schema locations named in the document are not followed.
    reader.setFeature(xercesc::XMLUni::fgXercesLoadSchema, false);
    // With schemas, a DOCTYPE may still define entities, but the content is not checked against
    // it.
    reader.setFeature(xercesc::XMLUni::fgXercesSkipDTDValidation, schemas != nullptr);
    reader.setFeature(xercesc::XMLUni::fgXercesLoadExternalDTD, isReadingDtd && !dtdPath.empty());
    // What the folder resolver doesn't supply, Xerces must not fetch by itself.
    reader.setFeature(xercesc::XMLUni::fgXercesDisableDefaultEntityResolution, true);
    // The reader keeps only a pointer to this, as to the folder and the collector, so they have to
    // live until parsing is over.
    xercesc::SecurityManager limits;
    limits.setEntityExpansionLimit(MostEntityExpansions);
    reader.setProperty(xercesc::XMLUni::fgXercesSecurityManager, &limits);
    FolderResolver folder(isReadingDtd ? dtdPath : std::filesystem::path());
    reader.setXMLEntityResolver(&folder);

    std::u16string text = snapshot->GetText(text::LineTerminator::Newline);
    std::u16string declarations = resolver ? MakeMissingDeclarations(*root, *resolver) : std::u16string();
    int32_t place = root->NameRange().endOffset;
    // Must come before parsing, since the tables are built while declarations are read, before any
    // callback of the collector could stop it.
    if (IsDocTypeTooLarge(std::u16string_view(text).substr(0, static_cast<size_t>(root->NameRange().startOffset)))) {
        return {ParseError(ParseErrorLevel::Error, web::SR::GetString(web::SRName::XmlParseErrorDocTypeTooLarge),
                           snapshot->TextRangeToPositionRange(root->NameRange()))};
    }
    text.insert(static_cast<size_t>(place), declarations);
    ErrorCollector collector(*snapshot, document, {place, place + static_cast<int32_t>(declarations.size())});
    reader.setErrorHandler(&collector);
    reader.setContentHandler(&collector);
    // The source does not copy the buffer, so the text must stay unchanged until parsing ends. The
    // size is in bytes, two for each character.
    xercesc::MemBufInputSource source(reinterpret_cast<const XMLByte*>(text.data()), text.size() * sizeof(char16_t), u"");
    // Set from outside, this overrides the encoding in the XML declaration: the buffer is UTF-16
    // even where the document says "utf-8".
    source.setEncoding(u"UTF-16LE");
    try {
        reader.parse(source);
    } catch (const ErrorCollector::Abort&) {
        // What was found is enough.
    } catch (const xercesc::XMLException& exception) {
        // Such an exception has no place in the document, so it is put at the root's name, behind
        // the errors already found.
        collector.errors.emplace_back(ParseErrorLevel::Error, exception.getMessage(),
                                      snapshot->TextRangeToPositionRange(root->NameRange()));
    }
    return std::move(collector.errors);
}

}  // namespace veltramond::languages::xml
