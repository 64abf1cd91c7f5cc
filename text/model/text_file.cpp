/*
 * Turns the bytes of a file into a text and back. Reading feeds the pieces to a TextFileDecoder,
 * which settles the encoding at the first piece and reports the first line end and any loss when
 * it finishes. Writing goes through the text leaf by leaf, puts the wanted line end in place of
 * each line feed and hands on the encoded bytes. CanEncode takes the same path through the leaves,
 * but only looks for loss.
 */
#include "text/model/text_file.h"

#include "base/unicode.h"

#include <algorithm>

namespace veltramond::text {

void TextFileDecoder::Append(std::string_view bytes) {
    // Only the first piece is searched for a mark, which is taken off so that it doesn't become
    // part of the text.
    if (!decoder) {
        if (const base::Encoding* marked = base::Encoding::FromMark(bytes)) {
            encoding = marked;
            bytes.remove_prefix(marked->Mark().size());
        }
        decoder = encoding->MakeDecoder();
    }
    decoded.clear();
    decoder->Decode(bytes, false, decoded);
    builder.Append(decoded);
}

TextFileContent TextFileDecoder::Finish() {
    decoded.clear();
    // The empty last piece lets the decoder deal with a character that the end of the file cuts
    // off.
    if (decoder) decoder->Decode({}, true, decoded);
    builder.Append(decoded);
    StringTree text = builder.Build();
    return {std::move(text), builder.FirstLineTerminator().value_or(LineTerminator::CarriageReturnNewline), encoding,
            decoder && decoder->HasLoss()};
}

namespace {

/// How much of a piece that ends with a leaf can be encoded by itself. The other half of a character beyond U+FFFF may stand
/// in the next leaf.
size_t LengthOfWholeCharacters(std::u16string_view piece, bool isLast) {
    // The piece may be empty only if it is the last, because back() needs a character.
    return piece.size() - (!isLast && base::IsHighSurrogate(piece.back()) ? 1 : 0);
}

}  // namespace

void EncodeText(const StringTree& text, LineTerminator lineTerminator, const base::Encoding& encoding,
                const base::TakeBytes& write) {
    write(encoding.Mark());
    std::u16string piece;
    for (int32_t offset = 0; offset < text.Length();) {
        TextRun run = text.RunAt(offset);
        offset = run.End();
        for (std::u16string_view rest = run.characters; !rest.empty();) {
            size_t lineEnd = std::min(rest.find(u'\n'), rest.size());
            piece += rest.substr(0, lineEnd);
            if (lineEnd < rest.size()) piece += CharactersOf(lineTerminator);
            // Skips the line feed too, if there is one: "ab\ncd" leaves "cd", and then nothing.
            rest.remove_prefix(std::min(lineEnd + 1, rest.size()));
        }
        size_t whole = LengthOfWholeCharacters(piece, offset == text.Length());
        write(encoding.Encode(std::u16string_view(piece).substr(0, whole)));
        // Half a character stays in front of the next leaf.
        piece.erase(0, whole);
    }
}

bool CanEncode(const StringTree& text, const base::Encoding& encoding) {
    // Encodings are compared by address, not by content.
    bool isUnicode = &encoding == &base::Encoding::Utf8() || !encoding.Mark().empty();
    if (isUnicode) return true;
    bool hasLoss = false;
    std::u16string piece;
    for (int32_t offset = 0; offset < text.Length() && !hasLoss;) {
        TextRun run = text.RunAt(offset);
        offset = run.End();
        piece += run.characters;
        size_t whole = LengthOfWholeCharacters(piece, offset == text.Length());
        // The bytes are dropped; only the loss matters.
        encoding.Encode(std::u16string_view(piece).substr(0, whole), &hasLoss);
        piece.erase(0, whole);
    }
    return !hasLoss;
}

TextFileContent ReadTextFile(const std::filesystem::path& path, const base::Encoding& encoding) {
    TextFileDecoder decoder(encoding);
    base::ReadFileInPieces(path, [&](std::string_view bytes) { decoder.Append(bytes); });
    return decoder.Finish();
}

void WriteTextFile(const std::filesystem::path& path, const StringTree& text, LineTerminator lineTerminator,
                   const base::Encoding& encoding) {
    base::WriteFileSafely(path, [&](const base::TakeBytes& write) { EncodeText(text, lineTerminator, encoding, write); });
}

}  // namespace veltramond::text
