/*
 * Turns file bytes into text and text into bytes. ReadTextFile feeds pieces to a TextFileDecoder,
 * which settles the encoding at the first piece and gathers text until Finish; what suits UTF-8
 * badly is read once more as code page 1252. WriteTextFile first looks for a character that the
 * encoding lacks, and only then has EncodeText pass the bytes on, run by run.
 */
#include "veltramond/text/model/text_file.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/thread_pool.h"
#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::text {

namespace {

/// Whether the unit stands in no text: the controls apart from blanks, line ends, backspaces and escapes.
bool IsForeignToText(char16_t unit) {
    return unit < 0x20 && (unit < 8 || unit > 13) && unit != 0x1B;
}

/// UTF-16 without a mark shows by the null byte that belongs to each Latin letter, blank and line end. Null otherwise for
/// none.
const base::Encoding* FindUnmarkedUtf16(std::string_view bytes) {
    auto nullCount = static_cast<size_t>(std::ranges::count(bytes, '\0'));
    if (nullCount == 0) return nullptr;
    // Other letters show by the bytes in front of them. A text with null characters here and there has neither.
    bool isMostlyLatin = nullCount > bytes.size() / 4;
    // IsForeignToText counts the null too, so it is left out here. Cyrillic in UTF-16 shows by
    // this test: U+0416 holds the byte 04, a control.
    auto isForeign = [](char byte) { return byte != '\0' && IsForeignToText(static_cast<unsigned char>(byte)); };
    if (!isMostlyLatin && std::ranges::none_of(bytes, isForeign)) return nullptr;

    const base::Encoding* found = nullptr;
    ptrdiff_t mostLatin = 0;
    for (const auto* encoding : {&base::Encoding::Utf16WithoutMark(), &base::Encoding::Utf16BigEndianWithoutMark()}) {
        std::u16string text;
        auto decoder = encoding->MakeDecoder();
        decoder->Decode(bytes, false, text);
        if (decoder->InvalidCount() > 0 || std::ranges::any_of(text, IsForeignToText)) continue;
        auto latin = std::ranges::count_if(text, [](char16_t unit) { return unit < 0x80; });
        // An encoding that yields no Latin is never found, since 0 does not beat 0. The bytes 41
        // 00 0A 00 are "A" and a line end in the first encoding but U+4100 and U+0A00 in the
        // second: 2 against 0.
        if (latin <= mostLatin) continue;
        found = encoding;
        mostLatin = latin;
    }
    return found;
}

}  // namespace

// Once the decoder exists, the encoding is settled: later pieces are decoded the same way,
// whatever they hold.
void TextFileDecoder::Append(std::string_view bytes) {
    if (!decoder) {
        if (const base::Encoding* marked = base::Encoding::FromMark(bytes)) {
            encoding = marked;
            bytes.remove_prefix(marked->Mark().size());
        }
        if (!encoding) encoding = FindUnmarkedUtf16(bytes);
        if (!encoding) encoding = &base::Encoding::Utf8();
        decoder = encoding->MakeDecoder();
    }
    decoded.clear();
    decoder->Decode(bytes, false, decoded);
    // Bytes are searched many times faster than text.
    hasNullCharacters = hasNullCharacters || (bytes.find('\0') != bytes.npos && decoded.find(u'\0') != decoded.npos);
    builder.Append(decoded);
}

bool TextFileDecoder::IsRatherNoUtf8() const {
    // A tie stays UTF-8: counts of 3 and 2 give true, but 2 and 2 or 0 and 0 give false.
    return encoding == &base::Encoding::Utf8() && decoder && decoder->InvalidCount() > decoder->WideCount();
}

TextFileContent TextFileDecoder::Finish() {
    // Without any piece so far, this still settles an encoding and makes the decoder used below.
    if (!decoder) Append({});
    decoded.clear();
    // Ends the input, which has to happen before InvalidCount is read for the format.
    decoder->Decode({}, true, decoded);
    builder.Append(decoded);
    StringTree text = builder.Build();
    return {std::move(text),
            {.encoding = encoding,
             .lineTerminator = builder.FirstLineTerminator().value_or(LineTerminator::CarriageReturnNewline),
             .hasMixedLineTerminators = builder.HasMixedLineTerminators(),
             .hasInvalidBytes = decoder->InvalidCount() > 0,
             .hasNullCharacters = hasNullCharacters}};
}

void EncodeText(const StringTree& text, LineTerminator lineTerminator, const base::Encoding& encoding,
                const base::TakeBytes& write) {
    write(encoding.Mark());
    // One encoder serves all runs, because the halves of a surrogate pair may lie in different
    // ones.
    auto encoder = encoding.MakeEncoder();
    std::u16string piece;
    for (int32_t offset = 0; offset < text.Length();) {
        TextRun run = text.RunAt(offset);
        offset = run.End();
        for (std::u16string_view rest = run.characters; !rest.empty();) {
            // Without a line end, find gives npos and the minimum is the whole rest. "ab\ncd"
            // gives 2, so "ab" and the terminator are added and 3 units removed; then "cd" is
            // added without a terminator.
            size_t lineEnd = std::min(rest.find(u'\n'), rest.size());
            piece += rest.substr(0, lineEnd);
            if (lineEnd < rest.size()) piece += CharactersOf(lineTerminator);
            rest.remove_prefix(std::min(lineEnd + 1, rest.size()));
        }
        write(encoder->Encode(piece, offset == text.Length()));
        piece.clear();
    }
}

std::optional<int32_t> FindMissingCharacter(const StringTree& text, const base::Encoding& encoding) {
    if (encoding.IsUnicode()) return std::nullopt;
    std::u16string piece;
    for (int32_t offset = 0; offset < text.Length();) {
        TextRun run = text.RunAt(offset);
        offset = run.End();
        piece += run.characters;
        // The other half of a character beyond U+FFFF may stand in the next leaf.
        bool isCut = offset < text.Length() && base::IsHighSurrogate(piece.back());
        auto whole = std::u16string_view(piece).substr(0, piece.size() - isCut);
        bool hasLoss = false;
        auto bytes = encoding.Encode(whole, &hasLoss);
        if (hasLoss) {
            auto place = std::ranges::mismatch(whole, encoding.Decode(bytes)).in1;
            // The piece ends at offset, even when it starts with a half kept from the run before.
            // With offset 10, a piece of 4 units and the loss at its index 1, the result is 10 -
            // (4 - 1) = 7.
            return offset - static_cast<int32_t>(piece.size() - (place - whole.begin()));
        }
        piece.erase(0, whole.size());
    }
    return std::nullopt;
}

TextFileContent ReadTextFile(const std::filesystem::path& path, const base::Encoding* encoding) {
    TextFileDecoder decoder(encoding);
    base::ReadFileInPieces(path, [&](std::string_view bytes) {
        if (base::IsThreadPoolEnding()) throw base::OperationCanceledException(u"The program ends.");
        decoder.Append(bytes);
    });
    constexpr int WesternEuropean = 1252;
    TextFileContent content = decoder.Finish();
    // Finish has to come first, as it completes the counts. The second reading names its encoding,
    // so it cannot lead to a third.
    const auto* other = !encoding && decoder.IsRatherNoUtf8() ? base::Encoding::ForCodePage(WesternEuropean) : nullptr;
    return other ? ReadTextFile(path, other) : std::move(content);
}

bool WriteTextFile(const std::filesystem::path& path, const StringTree& text, LineTerminator lineTerminator,
                   const base::Encoding& encoding, const std::function<bool()>& mayReplace) {
    // Checked before the file is touched, because EncodeText would write "?" instead of failing.
    if (auto missing = FindMissingCharacter(text, encoding)) {
        auto place = text.ToString(*missing, std::min(*missing + 2, text.Length()));
        auto character = place.substr(0, base::IsHighSurrogate(place[0]) ? 2 : 1);
        throw MissingCharacterException(u"The encoding " + encoding.Name() + u" has no \"" + character + u"\".");
    }
    auto writeContent = [&](const base::TakeBytes& write) { EncodeText(text, lineTerminator, encoding, write); };
    return base::WriteFileSafely(path, writeContent, mayReplace);
}

}  // namespace veltramond::text
