#pragma once

#include <string>
#include <string_view>

namespace veltramond::base {

/// Makes a document that comes from outside the program fit for XmlReader, which relies on well-formed UTF-8: answers it as
/// that, whether it is UTF-8 or UTF-16. What is no XML is a MarkupException.
std::string CheckXml(std::string_view document, const std::u16string& file = {});

}  // namespace veltramond::base
