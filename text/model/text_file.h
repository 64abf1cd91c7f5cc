#pragma once

#include "base/encoding.h"
#include "base/files.h"
#include "text/model/line_terminator.h"
#include "text/model/stored_text.h"
#include "text/model/string_tree.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace veltramond::text {

/// What a text file holds, and how, so that it can be written again in the same way.
struct TextFileContent {
    StringTree text;
    /// The kind of the first line end; CarriageReturnNewline when there is none.
    LineTerminator lineTerminator;
    const base::Encoding* encoding;
    /// The file was to be UTF-8 and is not: U+FFFD stands for some of its bytes.
    bool hasLoss = false;
};

/// Makes a text out of the bytes of a file, which may come in pieces. A byte-order mark wins over the encoding.
class TextFileDecoder {
public:
    explicit TextFileDecoder(const base::Encoding& encoding = base::Encoding::Utf8()) : encoding(&encoding) {}

    /// The first piece holds the whole byte-order mark, if the file has one.
    void Append(std::string_view bytes);
    /// The text of all pieces. The decoder is used up.
    TextFileContent Finish();

private:
    const base::Encoding* encoding;
    std::unique_ptr<base::Encoding::Decoder> decoder;
    StoredTextBuilder builder;
    std::u16string decoded;
};

/// Writes the text as the bytes of a file, the encoding's mark included.
void EncodeText(const StringTree& text, LineTerminator lineTerminator, const base::Encoding& encoding,
                const base::TakeBytes& write);

/// Whether the encoding has all characters of the text.
bool CanEncode(const StringTree& text, const base::Encoding& encoding);

/// A file that cannot be read or written is an InputOutputException. Writing leaves the old content or the new one, never a
/// part.
TextFileContent ReadTextFile(const std::filesystem::path& path, const base::Encoding& encoding = base::Encoding::Utf8());
void WriteTextFile(const std::filesystem::path& path, const StringTree& text, LineTerminator lineTerminator,
                   const base::Encoding& encoding);

}  // namespace veltramond::text
