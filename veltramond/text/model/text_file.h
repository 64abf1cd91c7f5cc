#pragma once

#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/text/model/stored_text.h"
#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/text_file_format.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::text {

struct TextFileContent {
    StringTree text;
    TextFileFormat format;
};

/// Makes a text out of the bytes of a file, which may come in pieces. A byte-order mark wins over the encoding; without
/// either, the text is UTF-16 if it looks like that, or UTF-8.
class TextFileDecoder {
public:
    explicit TextFileDecoder(const base::Encoding* encoding = nullptr) : encoding(encoding) {}

    /// The first piece holds the whole byte-order mark, if the file has one.
    void Append(std::string_view bytes);
    /// The text of all pieces. The decoder is used up.
    TextFileContent Finish();
    /// Whether an 8-bit encoding would suit the bytes better than UTF-8. Known after Finish.
    bool IsRatherNoUtf8() const;

private:
    const base::Encoding* encoding;
    std::unique_ptr<base::Encoding::Decoder> decoder;
    StoredTextBuilder builder;
    std::u16string decoded;
    bool hasNullCharacters = false;
};

/// Writes the text as the bytes of a file, the encoding's mark included. Characters that it lacks become "?".
void EncodeText(const StringTree& text, LineTerminator lineTerminator, const base::Encoding& encoding,
                const base::TakeBytes& write);

/// Where the first character stands that the encoding lacks; none when it has them all.
std::optional<int32_t> FindMissingCharacter(const StringTree& text, const base::Encoding& encoding);

/// The encoding lacks a character of the text.
class MissingCharacterException : public base::Exception {
public:
    using Exception::Exception;
};

/// A file that cannot be read is an InputOutputException. Without an encoding, a file that has no mark and is no UTF-8 is
/// Western European.
TextFileContent ReadTextFile(const std::filesystem::path& path, const base::Encoding* encoding = nullptr);

/// The file holds the old content or the new one, never a part. What cannot be written is an InputOutputException, or a
/// MissingCharacterException. The rest is as in base::WriteFileSafely.
bool WriteTextFile(
    const std::filesystem::path& path, const StringTree& text, LineTerminator lineTerminator, const base::Encoding& encoding,
    const std::function<bool()>& mayReplace = [] { return true; });

}  // namespace veltramond::text
