#pragma once

#include "veltramond/base/encoding.h"
#include "veltramond/text/model/line_terminator.h"

namespace veltramond::text {

/// How a file holds its text. The last three a document does not keep: when it is written, they are gone.
struct TextFileFormat {
    const base::Encoding* encoding = &base::Encoding::Utf8();
    /// The kind of the first line end; CarriageReturnNewline when there is none.
    LineTerminator lineTerminator = LineTerminator::CarriageReturnNewline;

    /// Lines end in several ways.
    bool hasMixedLineTerminators = false;
    /// U+FFFD stands for bytes that the encoding does not know.
    bool hasInvalidBytes = false;
    /// So it is no text, whatever else it may be.
    bool hasNullCharacters = false;
};

}  // namespace veltramond::text
