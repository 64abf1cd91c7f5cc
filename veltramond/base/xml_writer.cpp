/*
 * Appends XML to the target as the calls come, with a stack of open elements and a list of
 * namespace bindings beside it. A start tag stays open after StartElement, so that declarations
 * and attributes can follow; the next element or text closes it, and EndElement turns it into an
 * empty element. Elements go on lines of their own, indented by depth, until their parent holds
 * text. Calls out of order and characters that XML cannot hold are exceptions.
 */
#include "veltramond/base/xml_writer.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <utility>

namespace veltramond::base {
namespace {

void Check(std::u16string_view text) {
    for (size_t i = 0; i < text.size(); ++i) {
        char16_t unit = text[i];
        // A high surrogate counts only together with the low one behind it; the pair is then
        // passed over as a whole. A single half falls through to the exception.
        bool isPair = IsHighSurrogate(unit) && i + 1 < text.size() && IsLowSurrogate(text[i + 1]);
        bool isControl = unit < u' ' && unit != u'\t' && unit != u'\n' && unit != u'\r';
        if (isPair) {
            ++i;
        } else if (isControl || (unit >= 0xD800 && unit <= 0xDFFF) || unit >= 0xFFFE) {
            throw ArgumentException(u"text", u"The text has a character that XML cannot hold.");
        }
    }
}

/// Line breaks and tabs would be read back as blanks from an attribute, and a carriage return nowhere as itself.
std::string Escape(std::u16string_view text, bool isAttribute) {
    Check(text);
    std::string escaped;
    // Going byte by byte is enough: the characters to escape are ASCII, and no byte of a longer
    // UTF-8 sequence looks like one.
    for (char unit : ToUtf8(text)) {
        switch (unit) {
            case '&':
                escaped += "&amp;";
                break;
            case '<':
                escaped += "&lt;";
                break;
            case '>':
                escaped += "&gt;";
                break;
            case '\r':
                escaped += "&#13;";
                break;
            case '"':
                escaped += isAttribute ? "&quot;" : "\"";
                break;
            case '\n':
                escaped += isAttribute ? "&#10;" : "\n";
                break;
            case '\t':
                escaped += isAttribute ? "&#9;" : "\t";
                break;
            default:
                escaped += unit;
        }
    }
    return escaped;
}

// Goes on behind what was put in. The replacement for "]]>" contains "]]>" itself, and searching
// it again would never end.
void ReplaceAll(std::string& text, std::string_view part, std::string_view other) {
    for (size_t place = 0; (place = text.find(part, place)) != text.npos; place += other.size()) {
        text.replace(place, part.size(), other);
    }
}

std::string QualifiedName(std::u16string_view prefix, std::u16string_view localName) {
    std::string name = ToUtf8(localName);
    return prefix.empty() ? name : ToUtf8(prefix) + ":" + name;
}

}  // namespace

void XmlWriter::WriteDeclaration() {
    target += "<?xml version=\"1.0\" encoding=\"utf-8\"?>";
}

// --- Elements

const std::u16string* XmlWriter::FindPrefix(std::u16string_view namespaceName, bool isElement) const {
    // Looks from the innermost binding outwards. The default namespace is passed over for
    // attributes, as they have no namespace without a prefix.
    for (auto binding = bindings.rbegin(); binding != bindings.rend(); ++binding) {
        if (binding->namespaceName != namespaceName || (binding->prefix.empty() && !isElement)) continue;
        // An element further in may have given the prefix to another namespace.
        auto latest =
            std::find_if(bindings.rbegin(), binding, [&](const Binding& later) { return later.prefix == binding->prefix; });
        // If p stood for A outside and stands for B further in, p is no answer for A: it would be
        // read back as B.
        if (latest == binding) return &binding->prefix;
    }
    static const std::u16string none;
    bool hasDefault = std::ranges::any_of(bindings, [](const Binding& binding) { return binding.prefix.empty(); });
    // No namespace needs no prefix, unless a default would take the element in. Null then makes
    // StartElement declare an empty default.
    return namespaceName.empty() && (!isElement || !hasDefault) ? &none : nullptr;
}

void XmlWriter::StartElement(const XmlName& name) {
    CloseStartTag();
    if (!open.empty()) open.back().hasElements = true;
    // Comes before the element is pushed, so the indentation counts only those around it.
    BeginLine();
    const auto* prefix = FindPrefix(name.namespaceName, true);
    // The prefix points into the bindings, so it is copied into the name before DeclareNamespace
    // below can add one and move them.
    open.push_back({QualifiedName(prefix ? *prefix : u"", name.localName), bindings.size()});
    target += "<" + open.back().qualifiedName;
    isStartTagOpen = true;
    if (!prefix) DeclareNamespace(u"", name.namespaceName);
}

void XmlWriter::EndElement() {
    if (open.empty()) throw InvalidOperationException(u"No element is open.");
    // Taken off the stack before BeginLine, so that the end tag is indented like the start tag.
    OpenElement ending = std::move(open.back());
    open.pop_back();
    if (std::exchange(isStartTagOpen, false)) {
        target += "/>";
    } else {
        // An end tag gets its own line only where there are elements and no text; line breaks
        // beside text would become part of it.
        if (ending.hasElements && !ending.hasText) BeginLine();
        target += "</" + ending.qualifiedName + ">";
    }
    bindings.resize(ending.bindingCount);
}

void XmlWriter::WriteElement(const XmlName& name, std::u16string_view text) {
    // Checked ahead of the start tag, so that a refused text leaves no element half written. An
    // empty text writes nothing and leaves an empty element.
    Check(text);
    StartElement(name);
    if (!text.empty()) WriteText(text);
    EndElement();
}

void XmlWriter::CheckStartTagIsOpen() const {
    if (!isStartTagOpen) throw InvalidOperationException(u"Attributes stand before anything else in their element.");
}

void XmlWriter::CloseStartTag() {
    if (std::exchange(isStartTagOpen, false)) target += ">";
}

void XmlWriter::BeginLine() {
    // Blanks beside a text would change it.
    if (!open.empty() && open.back().hasText) return;
    // The first line of a document gets no break before it.
    if (!target.empty()) target += "\n";
    target.append(open.size(), '\t');
}

// --- Attributes

void XmlWriter::DeclareNamespace(std::u16string_view prefix, std::u16string_view namespaceName) {
    CheckStartTagIsOpen();
    target += " " + QualifiedName(prefix.empty() ? u"" : u"xmlns", prefix.empty() ? u"xmlns" : prefix) + "=\"" +
              Escape(namespaceName, true) + "\"";
    // Belongs to the innermost open element and goes with it. That element's own prefix is already
    // chosen, so the binding serves its later attributes and the elements inside.
    bindings.push_back({std::u16string(prefix), std::u16string(namespaceName)});
}

void XmlWriter::WriteAttribute(std::u16string_view localName, std::u16string_view value) {
    WriteAttribute(XmlName{u"", std::u16string(localName)}, value);
}

void XmlWriter::WriteAttribute(const XmlName& name, std::u16string_view value) {
    CheckStartTagIsOpen();
    // Unlike StartElement, this declares nothing by itself: the prefix has to be declared before
    // the attribute is written.
    const auto* prefix = FindPrefix(name.namespaceName, false);
    if (!prefix) throw InvalidOperationException(u"The namespace \"" + name.namespaceName + u"\" has no prefix here.");
    target += " " + QualifiedName(*prefix, name.localName) + "=\"" + Escape(value, true) + "\"";
}

// --- Text

void XmlWriter::BeginText() {
    if (open.empty()) throw InvalidOperationException(u"Text stands inside an element.");
    CloseStartTag();
    open.back().hasText = true;
}

void XmlWriter::WriteText(std::u16string_view text) {
    // Escaped before BeginText, because a refused text must not close the start tag or mark the
    // element as holding text.
    auto escaped = Escape(text, false);
    BeginText();
    target += escaped;
}

void XmlWriter::WriteCData(std::u16string_view text) {
    Check(text);
    BeginText();
    std::string content = ToUtf8(text);
    // The end of a section cannot stand inside one: it is split over two. A carriage return would be read as a line feed.
    ReplaceAll(content, "]]>", "]]]]><![CDATA[>");
    // Has to come second: it puts in "]]>" as real ends of sections, which the replacement above
    // would split again. The reference stands between two sections, and XmlReader joins all three
    // into one text.
    ReplaceAll(content, "\r", "]]>&#13;<![CDATA[");
    target += "<![CDATA[" + content + "]]>";
}

}  // namespace veltramond::base
