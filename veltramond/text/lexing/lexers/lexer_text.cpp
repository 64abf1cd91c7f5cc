/*
 * Lets a lexer compare, match and read text from the current offset, and collects in an extent how
 * far it looked. A text made from a string tree is read through PieceReader, which counts each
 * piece it gives out; one made from a caller's reader works with that reader, and its matches and
 * reads add nothing to the extent. TakeExtent hands over what was collected and starts anew.
 */
#include "veltramond/text/lexing/lexers/lexer_text.h"

#include "veltramond/text/model/text_buffer_readers.h"

#include <algorithm>

namespace veltramond::text {

/// Gives a text in small pieces. What was asked for shows how far a lexer or a matcher has looked.
class LexerText::PieceReader final : public ITextBufferReader {
public:
    /// Starts where the text stands.
    explicit PieceReader(LexerText& text) : ITextBufferReader(text.offset, text.position), text(&text), start(text.offset) {}

    int32_t Length() const override { return text->length; }
    std::unique_ptr<ITextBufferReader> Clone() const override { return text->source->Clone(); }

    int32_t Start() const { return start; }
    const Extent& Looked() const { return looked; }

private:
    static constexpr int32_t PieceLength = 32;

    /// A piece begins where it is asked for and ends with the line.
    TextRun FindRun(int32_t place) const override {
        text->EnsureRunAt(place);
        // Short pieces keep the extent near to what was needed. If ab and a line feed stand at
        // offset 10, the piece notes 10 to 13, or 10 to 14 when the text ends there.
        std::u16string_view piece = text->run.characters.substr(place - text->run.start, PieceLength);
        if (size_t lineEnd = piece.find(u'\n'); lineEnd != std::u16string_view::npos) piece = piece.substr(0, lineEnd + 1);
        TextRun result{piece, place};
        // The end of the text counts as a character that can be looked at.
        looked.Add({place, result.End() + (result.End() == text->length)});
        return result;
    }

    LexerText* text;
    int32_t start;
    mutable Extent looked;
};

LexerText::LexerText(ITextBufferReader& reader) : source(reader.Clone()), length(source->Length()), givenReader(&reader) {}

LexerText::LexerText(StringTree text)
    : source(std::make_unique<StringTreeWalker>(std::move(text))), length(source->Length()) {}

LexerText::~LexerText() = default;

bool LexerText::IsAtLineStart() {
    static const CharClass terminators = CharClass::LineTerminator();
    if (offset == 0) return true;
    // The answer depends on the character before the offset, so that one counts as looked at.
    extent.Add({offset - 1, offset});
    return terminators.Contains(At(offset - 1));
}

bool LexerText::IsNext(std::u16string_view expected) {
    int32_t place = offset;
    auto isAsExpected = [&](char16_t unit) {
        if (place >= length) return false;
        EnsureRunAt(place);
        return run[place] == unit;
    };
    size_t count = 0;
    while (count < expected.size() && isAsExpected(expected[count])) ++count, ++place;
    // Includes the character that differed: if end is expected at 5 and the third character is
    // another, the extent is 5 to 8.
    extent.Add({offset, place + 1});
    return count == expected.size();
}

TextPosition LexerText::PositionAt(int32_t end) {
    TextPosition result = position;
    for (int32_t start = offset; start < end;) {
        EnsureRunAt(start);
        int32_t last = std::min(end, run.End());
        size_t lineFeed = run.characters.substr(start - run.start, last - start).find(u'\n');
        if (lineFeed == std::u16string_view::npos) {
            result.character += last - start;
            start = last;
        } else {
            ++result.line;
            result.character = 0;
            start += static_cast<int32_t>(lineFeed) + 1;
        }
    }
    return result;
}

ITextBufferReader& LexerText::Reader() {
    if (givenReader) {
        if (givenReader->Offset() != offset) givenReader->SetOffset(offset);
        return *givenReader;
    }
    // A new one for each token: an old one may remember text that it was given before, and not ask for it again.
    if (!reader) {
        reader = std::make_unique<PieceReader>(*this);
    } else if (reader->Start() != offset) {
        *reader = PieceReader(*this);
    } else {
        // Still the same token, so what the reader has noted so far is kept.
        reader->SetOffset(offset);
    }
    return *reader;
}

RegexMatch LexerText::Match(const RegexCode& code) {
    EnsureRunAt(offset);
    if (!code.FirstCharacters().Contains(run[offset])) return {};
    if (givenReader) {
        if (!matcher) matcher = std::make_unique<RegexMatcher>(*source);
        return matcher->Match(code, offset);
    }
    // A fresh reader per match, so that it has to ask for whatever the matcher looks at.
    PieceReader pieces(*this);
    RegexMatch match = RegexMatcher(pieces).Match(code, offset);
    extent.Add(pieces.Looked());
    return match;
}

std::u16string LexerText::FindText(const RegexCode& code, int32_t end) {
    constexpr int32_t most = 1000;
    RegexMatch match = RegexMatcher(*source).FindNext(code, offset, end, end);
    std::u16string result;
    // Without a match the result is empty; a match longer than the limit is cut off.
    for (int32_t place = match.start; match && place < std::min(match.end, match.start + most); ++place) result += At(place);
    return result;
}

LexerText::Extent LexerText::TakeExtent() {
    Extent result = extent;
    extent = {};
    // A reader that began elsewhere belongs to an earlier token. So this must be called before the
    // offset moves on.
    if (reader && reader->Start() == offset) result.Add(reader->Looked());
    return result;
}

}  // namespace veltramond::text
