#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/model/line_terminator.h"
#include "veltramond/text/model/text_range.h"

#include <span>
#include <string>

namespace veltramond::text {

class TextSnapshot;

/// Turns parts of a text into another format, such as coloured HTML.
class ITextExporter {
public:
    virtual ~ITextExporter() = default;
    /// The name of the format, as the clipboard knows it.
    virtual std::u16string DataFormat() const = 0;
    /// What stands between the lines of the result.
    virtual text::LineTerminator LineTerminator() const = 0;
    virtual void SetLineTerminator(text::LineTerminator value) = 0;
    virtual std::u16string Export(const base::Ref<TextSnapshot>& snapshot, std::span<const TextRange> textRanges) = 0;
};

}  // namespace veltramond::text
