#pragma once

#include "veltramond/base/type.h"
#include "veltramond/base/xml_element.h"
#include "veltramond/editor/names.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::editor {

/// An XML file in which people describe a language or a theme. What is wrong in it becomes a MarkupException that names the
/// file, the line and what was expected.
class DefinitionFile {
public:
    DefinitionFile(std::string_view text, std::u16string name);
    DefinitionFile(const DefinitionFile&) = delete;

    const base::XmlElement& Root() const { return root; }
    const std::u16string& Name() const { return reader.File(); }
    /// The whole file once more, piece by piece.
    base::XmlReader Pieces() const { return reader; }

    /// The value of an attribute; none when it is missing or empty.
    std::optional<std::u16string> Text(const base::XmlElement& element, std::u16string_view attribute) const;
    // The same for values of other types. Only a missing attribute is none.
    std::optional<int32_t> Integer(const base::XmlElement& element, std::u16string_view attribute) const;
    std::optional<bool> Boolean(const base::XmlElement& element, std::u16string_view attribute) const;
    std::optional<platform::Color> Color(const base::XmlElement& element, std::u16string_view attribute) const;
    template <class Enumeration>
    std::optional<Enumeration> Member(const base::XmlElement& element, std::u16string_view attribute) const {
        auto number = Member(element, attribute, base::TypeOf<Enumeration>());
        return number ? std::optional(static_cast<Enumeration>(*number)) : std::nullopt;
    }

    [[noreturn]] void Fail(const base::XmlElement& element, std::u16string_view attribute,
                           std::u16string_view message) const;

private:
    std::optional<int64_t> Member(const base::XmlElement& element, std::u16string_view attribute, const Type& type) const;

    /// A copy of a file from outside. Those that are compiled in have been checked before.
    std::string checkedText;
    base::XmlReader reader;
    base::XmlElement root;
};

/// "True" or "False" in any letter case, or none.
std::optional<bool> ParseBoolean(std::u16string_view text);

/// A colour as web pages write it, such as "#FF8000" or "Red"; none for a text that is no colour. One that begins with "#"
/// and goes on with something else is an ArgumentException.
std::optional<platform::Color> ParseColor(std::u16string_view text);

}  // namespace veltramond::editor
