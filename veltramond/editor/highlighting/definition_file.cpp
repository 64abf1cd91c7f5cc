/*
 * Reads an XML definition into a tree of elements and turns their attributes into typed values.
 * The constructor builds the tree once; the getters then look up an attribute, parse it, and hand
 * a wrong number, truth value or enumeration member to Fail, which finds the attribute's place and
 * lets the reader report it.
 */
#include "veltramond/editor/highlighting/definition_file.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/resource.h"
#include "veltramond/base/xml_check.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>

namespace veltramond::editor {

// Blanks around the word are ignored: " TRUE " is true, while "1" and an empty text are neither.
std::optional<bool> ParseBoolean(std::u16string_view text) {
    if (base::EqualsIgnoreCase(base::Trim(text), u"True")) return true;
    if (base::EqualsIgnoreCase(base::Trim(text), u"False")) return false;
    return std::nullopt;
}

std::optional<platform::Color> ParseColor(std::u16string_view text) {
    if (text.starts_with(u'#')) return ui::UIColor::FromWebColor(text).ToColor();
    auto color = ui::UIColor::TryFromWebColor(text);
    return color ? std::optional(color->ToColor()) : std::nullopt;
}

// A text that is no resource is checked and copied, and the reader gets a view of that copy.
// Members are initialized in the order of their declaration, so checkedText must stay declared
// before reader; this also lets CheckXml use the name before it is moved away.
DefinitionFile::DefinitionFile(std::string_view text, std::u16string name)
    : checkedText(base::IsResource(text) ? std::string() : base::CheckXml(text, name)),
      reader(base::IsResource(text) ? text : std::string_view(checkedText), std::move(name)) {
    // A copy of the reader goes through the elements. The member stays at the beginning, which
    // Pieces() needs to hand out the whole file.
    base::XmlReader elements = reader;
    elements.Read();
    root = base::XmlElement::Read(elements);
}

std::optional<std::u16string> DefinitionFile::Text(const base::XmlElement& element, std::u16string_view attribute) const {
    auto text = element.Attribute(attribute);
    return text && !text->empty() ? text : std::nullopt;
}

std::optional<int32_t> DefinitionFile::Integer(const base::XmlElement& element, std::u16string_view attribute) const {
    auto text = element.Attribute(attribute);
    if (!text) return std::nullopt;
    // The invariant culture makes a number mean the same whatever the user's language settings
    // are.
    auto number = base::ParseInteger<int32_t>(*text, base::NumberStyles::Integer, base::Culture::Invariant());
    if (number) return number;
    Fail(element, attribute, u"A whole number was expected.");
}

std::optional<bool> DefinitionFile::Boolean(const base::XmlElement& element, std::u16string_view attribute) const {
    auto text = element.Attribute(attribute);
    if (!text) return std::nullopt;
    if (auto value = ParseBoolean(*text)) return value;
    Fail(element, attribute, u"True or False was expected.");
}

std::optional<platform::Color> DefinitionFile::Color(const base::XmlElement& element, std::u16string_view attribute) const {
    auto text = element.Attribute(attribute);
    if (!text) return std::nullopt;
    // ParseColor knows neither file nor attribute, so its exception is turned into a failure at
    // the right place.
    try {
        return ParseColor(*text);
    } catch (const base::ArgumentException& failure) {
        Fail(element, attribute, failure.Message());
    }
}

std::optional<int64_t> DefinitionFile::Member(const base::XmlElement& element, std::u16string_view attribute,
                                              const Type& type) const {
    auto text = element.Attribute(attribute);
    if (!text) return std::nullopt;
    if (auto number = type.ParseMember(*text, true)) return number;
    std::u16string names;
    for (const auto& member : type.Members()) names += (names.empty() ? u"" : u", ") + std::u16string(member.name);
    Fail(element, attribute, u"One of these was expected: " + names + u".");
}

void DefinitionFile::Fail(const base::XmlElement& element, std::u16string_view attribute,
                          std::u16string_view message) const {
    auto place = std::ranges::find(element.attributes, attribute, [](const base::XmlAttribute& each) -> std::u16string_view {
        return each.name.localName;
    });
    // An attribute that the element lacks has no place of its own, and is reported with offset 0.
    size_t offset = place == element.attributes.end() ? 0 : place->offset;
    reader.Fail(message, offset);
}

}  // namespace veltramond::editor
