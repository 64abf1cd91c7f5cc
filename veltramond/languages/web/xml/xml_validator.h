#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/parsing/parse_error.h"

#include <filesystem>
#include <vector>

namespace veltramond::text::parsing {
class IAstNode;
class ParseRequest;
}  // namespace veltramond::text::parsing

namespace veltramond::languages::xml {

/// Against what a document is checked.
enum class XmlValidationMode { None = 0, Schema = 1, Dtd = 2, SchemaWithDtd = 3 };

/// Checks documents against the schemas of the language, or against their own document type. The parser asks it about texts
/// that are well-formed.
class XmlValidator final : public base::Object {
    CLASS(XmlValidator, base::Object)
public:
    XmlValidationMode Mode() const { return mode; }
    void SetMode(XmlValidationMode value) { mode = value; }
    /// Document types are read from this folder, and from nowhere else. Without it, there is only what the document holds.
    const std::filesystem::path& DtdPath() const { return dtdPath; }
    void SetDtdPath(std::filesystem::path value) { dtdPath = std::move(value); }

    /// Nothing for a language without schemas. An error is marked at the name that it is about.
    std::vector<text::parsing::ParseError> Validate(const text::parsing::ParseRequest& request,
                                                    const text::parsing::IAstNode& document) const;

private:
    XmlValidationMode mode = XmlValidationMode::Schema;
    std::filesystem::path dtdPath;
};

}  // namespace veltramond::languages::xml
