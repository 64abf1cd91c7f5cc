#include "text/model/text_file.h"

#include "base/files.h"
#include "base/unicode.h"
#include "text/model/stored_text.h"

#include <algorithm>

namespace veltramond::text {

TextFileContent DecodeText(std::string_view bytes, const base::Encoding& givenEncoding) {
    const base::Encoding* marked = base::Encoding::FromMark(bytes);
    const base::Encoding& encoding = marked ? *marked : givenEncoding;
    if (marked) bytes.remove_prefix(marked->Mark().size());
    // Small pieces stay in the processor's cache on their way into the leaves.
    constexpr size_t PieceSize = 1 << 16;
    auto decoder = encoding.MakeDecoder();
    StoredTextBuilder builder;
    std::u16string piece;
    bool isLast = false;
    while (!isLast) {
        size_t size = std::min(PieceSize, bytes.size());
        isLast = size == bytes.size();
        piece.clear();
        decoder->Decode(bytes.substr(0, size), isLast, piece);
        bytes.remove_prefix(size);
        builder.Append(piece);
    }
    StringTree text = builder.Build();
    return {std::move(text), builder.FirstLineTerminator().value_or(LineTerminator::CarriageReturnNewline), &encoding};
}

std::string EncodeText(const StringTree& text, LineTerminator lineTerminator, const base::Encoding& encoding) {
    std::string bytes(encoding.Mark());
    std::u16string piece;
    for (int32_t offset = 0; offset < text.Length();) {
        TextRun run = text.RunAt(offset);
        offset = run.End();
        for (std::u16string_view rest = run.characters; !rest.empty();) {
            size_t lineEnd = std::min(rest.find(u'\n'), rest.size());
            piece += rest.substr(0, lineEnd);
            if (lineEnd < rest.size()) piece += CharactersOf(lineTerminator);
            rest.remove_prefix(std::min(lineEnd + 1, rest.size()));
        }
        // The other half of a character beyond U+FFFF may stand in the next leaf.
        bool isCut = offset < text.Length() && base::IsHighSurrogate(piece.back());
        size_t whole = piece.size() - (isCut ? 1 : 0);
        bytes += encoding.Encode(std::u16string_view(piece).substr(0, whole));
        piece.erase(0, whole);
    }
    return bytes;
}

TextFileContent ReadTextFile(const std::filesystem::path& path, const base::Encoding& encoding) {
    return DecodeText(base::ReadFile(path), encoding);
}

void WriteTextFile(const std::filesystem::path& path, const StringTree& text, LineTerminator lineTerminator,
                   const base::Encoding& encoding) {
    base::WriteFileSafely(path, EncodeText(text, lineTerminator, encoding));
}

}  // namespace veltramond::text
