#pragma once

#include "veltramond/text/model/text_formatter.h"

namespace veltramond::languages::xml {

/// What becomes of the white space between the parts of a start tag.
enum class XmlAttributeSpacingMode {
    Preserve = 0,
    NormalizeWhitespace = 1,
    /// Each attribute but the first has a line of its own.
    SeparateLines = 2,
};

/// What becomes of empty lines between tags.
enum class XmlElementSpacingMode {
    Preserve = 0,
    /// One of several remains.
    NormalizeEmptyLines = 1,
    RemoveEmptyLines = 2,
};

/// Gives each element a line, indented by how deep it is nested. It changes white space between tags, and inside them: an
/// element that holds text, or wants its white space preserved, stays as it is with everything in it.
class XmlTextFormatter final : public base::Object, public text::ITextFormatter {
    CLASS(XmlTextFormatter, base::Object)
public:
    XmlAttributeSpacingMode AttributeSpacingMode() const { return attributeSpacingMode; }
    void SetAttributeSpacingMode(XmlAttributeSpacingMode value) { attributeSpacingMode = value; }
    XmlElementSpacingMode ElementSpacingMode() const { return elementSpacingMode; }
    void SetElementSpacingMode(XmlElementSpacingMode value) { elementSpacingMode = value; }
    /// The length from which on a start tag goes on in the next line; 0 for none.
    int32_t TagWrapLength() const { return tagWrapLength; }
    void SetTagWrapLength(int32_t value) { tagWrapLength = value; }

    void Format(const base::Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                text::TextFormatMode mode) const override;

private:
    XmlAttributeSpacingMode attributeSpacingMode = XmlAttributeSpacingMode::Preserve;
    XmlElementSpacingMode elementSpacingMode = XmlElementSpacingMode::Preserve;
    int32_t tagWrapLength = 0;
};

}  // namespace veltramond::languages::xml
