#pragma once

#include "base/encoding.h"
#include "text/model/line_terminator.h"
#include "text/model/string_tree.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace veltramond::text {

/// What a text file holds, and how, so that it can be written again in the same way.
struct TextFileContent {
    StringTree text;
    /// The kind of the first line end; CarriageReturnNewline when there is none.
    LineTerminator lineTerminator;
    const base::Encoding* encoding;
};

/// Decodes the bytes of a file. A byte-order mark wins over the encoding.
TextFileContent DecodeText(std::string_view bytes, const base::Encoding& encoding = base::Encoding::Utf8());
/// The bytes of a file with the text, the encoding's mark included.
std::string EncodeText(const StringTree& text, LineTerminator lineTerminator, const base::Encoding& encoding);

/// A file that cannot be read or written is an InputOutputException. Writing leaves the old content or the new one, never a
/// part.
TextFileContent ReadTextFile(const std::filesystem::path& path, const base::Encoding& encoding = base::Encoding::Utf8());
void WriteTextFile(const std::filesystem::path& path, const StringTree& text, LineTerminator lineTerminator,
                   const base::Encoding& encoding);

}  // namespace veltramond::text
