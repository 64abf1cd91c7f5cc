#pragma once

#include "veltramond/editboxes/names.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::base {
class Culture;
}

namespace veltramond::editboxes {

class PartBase;
/// The pieces of one text, from its start to its end.
using PartList = std::vector<std::unique_ptr<PartBase>>;

/// A piece of the text in an edit box: the hour of a time, the blue of a colour, or what stands between two of them. The
/// edit box keeps the place of each part as the text changes; the part itself knows how far it reaches.
class PartBase {
public:
    virtual ~PartBase() = default;

    virtual bool IsEditable() const { return true; }
    /// Always the same text: a separator.
    virtual bool IsLiteral() const { return false; }
    /// The text is complete without it.
    virtual bool IsOptional() const { return false; }
    /// Where the part's text ends that begins at an offset; none when it is not there.
    virtual std::optional<int> TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                            const base::Culture& culture) const = 0;

    int startOffset = 0;
    int length = 0;
    std::u16string stringValue;

    int EndOffset() const { return startOffset + length; }
};

/// A part that is written in a format.
class FormattedPartBase : public PartBase {
public:
    const std::u16string& Format() const { return format; }
    /// The part takes the nearest format that it knows.
    void SetFormat(std::u16string_view value) { format = CoerceFormat(value); }

protected:
    virtual std::u16string CoerceFormat(std::u16string_view value) const { return std::u16string(value); }

private:
    std::u16string format;
};

/// Text between the parts that can be edited. Also recognised in other letter case, and without the spaces around it.
class LiteralPart : public PartBase {
public:
    explicit LiteralPart(std::u16string text) : text(std::move(text)) {}

    const std::u16string& Text() const { return text; }
    void SetText(std::u16string value) { text = std::move(value); }

    bool IsLiteral() const override { return true; }
    bool IsEditable() const override { return false; }
    /// Whether the parts around it end where it begins.
    virtual bool IsDelimiter() const { return false; }
    std::optional<int> TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                    const base::Culture& culture) const override;

private:
    std::u16string text;
};

class DelimiterLiteralPart : public LiteralPart {
public:
    using LiteralPart::LiteralPart;
    bool IsDelimiter() const override { return true; }
};

/// Finds the parts in their text.
class PartHelper {
public:
    /// Null for an index without a part.
    static PartBase* GetPart(const PartList& parts, int index);
    /// The part that a caret belongs to, or -1 without parts. Between two that touch it is the second; before a literal, the
    /// one that ends there.
    static int FindPartByOffset(const PartList& parts, int offset);
    /// Lays the parts end to end over the text. Those that are not there are empty.
    static void UpdateParts(const PartList& parts, std::u16string_view text);
};

}  // namespace veltramond::editboxes
