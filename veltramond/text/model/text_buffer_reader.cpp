/*
 * Moves a cursor over a text that lies in runs, and keeps the run last loaded so that steps inside
 * it need no virtual call for a run. Reads and scans ask EnsureRunAt first, which on a miss has
 * LoadRunAt fetch the run or answer that no character is there. Line and character are worked out
 * when Position is called, starting from the last known position. TextReader turns this into a
 * stream by moving the cursor of the reader it owns.
 */
#include "veltramond/text/model/text_buffer_reader.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <cstdlib>

namespace veltramond::text {

// Places go from -OffsetDelta() to Length() - 1: with a header of 3 characters and a Length() of
// 10, from -3 to 9. On false the former run stays cached, so a caller must not index it.
bool ITextBufferReader::LoadRunAt(int32_t place) const {
    if (place < -OffsetDelta() || place >= Length()) return false;
    run = FindRun(place);
    return true;
}

void ITextBufferReader::SetOffset(int32_t value) {
    if (value < -OffsetDelta() || value > Length()) throw base::ArgumentOutOfRangeException(u"value");
    offset = value;
}

char16_t ITextBufferReader::Peek(int32_t count) const {
    if (count < 1) throw base::ArgumentOutOfRangeException(u"count");
    // The distance is limited before it is added, so a huge count cannot overflow: offset 8,
    // Length() 10 and count 100 give place 10, which holds no character.
    int32_t place = offset + std::min(count - 1, Length() - offset);
    return EnsureRunAt(place) ? run[place] : u'\0';
}

bool ITextBufferReader::ReadThrough(char16_t character, int32_t endOffset) {
    endOffset = std::min(endOffset, Length());
    while (offset < endOffset && EnsureRunAt(offset)) {
        int32_t runEnd = std::min(run.End(), endOffset);
        // The search stops at endOffset even inside a run. From offset 4 with endOffset 7 it sees
        // places 4 to 6; a match at index 1 leaves the cursor at 6, behind the character.
        size_t found = PeekRun().substr(0, runEnd - offset).find(character);
        if (found != std::u16string_view::npos) {
            offset += static_cast<int32_t>(found) + 1;
            return true;
        }
        offset = runEnd;
    }
    return false;
}

std::u16string_view ITextBufferReader::PeekRun() const {
    return EnsureRunAt(offset) ? run.characters.substr(offset - run.start) : std::u16string_view();
}

std::u16string ITextBufferReader::GetSubstring(int32_t startOffset, int32_t length) const {
    if (startOffset < -OffsetDelta()) throw base::ArgumentOutOfRangeException(u"startOffset");
    // Subtracting avoids the overflow that startOffset + length could have. A start beyond
    // Length() makes the right side negative, so even length 0 is refused.
    if (length < 0 || length > Length() - startOffset) throw base::ArgumentOutOfRangeException(u"length");
    std::u16string text;
    text.reserve(length);
    for (int32_t place = startOffset, end = startOffset + length; place < end; place = startOffset + int32_t(text.size())) {
        // A run fetched here is not cached, so the run around the cursor stays at hand for the
        // next read.
        TextRun part = run.Holds(place) ? run : FindRun(place);
        text.append(part.characters.substr(place - part.start, end - place));
    }
    return text;
}

bool ITextBufferReader::IsWhitespaceOnlyBeforeOnLine() const {
    int32_t place = offset - 1;
    while (EnsureRunAt(place) && run[place] != u'\n' && base::IsWhiteSpace(run[place])) --place;
    // The loop stops where there is no character or at one that decides. The start of the text
    // counts as the start of a line.
    return !EnsureRunAt(place) || run[place] == u'\n';
}

bool ITextBufferReader::IsWhitespaceOnlyAfterOnLine() const {
    int32_t place = offset;
    while (EnsureRunAt(place) && run[place] != u'\n' && base::IsWhiteSpace(run[place])) ++place;
    return !EnsureRunAt(place) || run[place] == u'\n';
}

bool ITextBufferReader::Pop() {
    if (savedOffsets.empty()) return false;
    offset = savedOffsets.back();
    savedOffsets.pop_back();
    return true;
}

std::optional<TextPosition> ITextBufferReader::FindPosition(int32_t) const {
    return std::nullopt;
}

TextPosition ITextBufferReader::Position() const {
    // Lexers ask after each token: counting a few characters is faster than any look-up.
    constexpr int32_t ShortDistance = 500;
    int32_t distance = offset - knownOffset;
    if (distance != 0) {
        std::optional<TextPosition> found;
        // Going back or far ahead is worth a look-up. Without an answer from FindPosition the
        // characters are counted after all.
        if (distance < 0 || distance > ShortDistance) found = FindPosition(offset);
        knownPosition = found ? *found : distance > 0 ? CountForward() : CountBackward();
        // Set last, because both counting methods still need the old known offset.
        knownOffset = offset;
    }
    return knownPosition;
}

TextPosition ITextBufferReader::CountForward() const {
    // From {2, 5} at offset 10 to offset 16 this begins as {2, 11}. A line feed at 12 makes it {3,
    // 3}, since 16 - 12 - 1 is 3.
    TextPosition position{knownPosition.line, knownPosition.character + (offset - knownOffset)};
    for (int32_t place = knownOffset; place < offset; ++place) {
        if (EnsureRunAt(place) && run[place] == u'\n') position = {position.line + 1, offset - place - 1};
    }
    return position;
}

TextPosition ITextBufferReader::CountBackward() const {
    int32_t lines = 0;
    for (int32_t place = offset; place < knownOffset; ++place) {
        if (EnsureRunAt(place) && run[place] == u'\n') ++lines;
    }
    // On the same line a subtraction does, which also respects a starting character that the
    // caller gave. Past a line feed, the start of the earlier line has to be searched for.
    if (lines == 0) return {knownPosition.line, knownPosition.character - (knownOffset - offset)};
    return {knownPosition.line - lines, offset - FindLineStart(offset)};
}

int32_t ITextBufferReader::FindLineStart(int32_t place) const {
    while (EnsureRunAt(place - 1) && run[place - 1] != u'\n') --place;
    return place;
}

std::unique_ptr<TextReader> ITextBufferReader::AsTextReader() const {
    return std::make_unique<TextReader>(Clone());
}

int32_t TextReader::Read() {
    // The end is tested first because the reader's own answer there, the null character, may also
    // occur in the text.
    return reader->IsAtEnd() ? -1 : reader->Read();
}

int32_t TextReader::Peek() const {
    return reader->IsAtEnd() ? -1 : reader->Peek();
}

int32_t TextReader::Read(std::span<char16_t> buffer) {
    size_t count = 0;
    while (count < buffer.size() && !reader->IsAtEnd()) {
        std::u16string_view part = reader->PeekRun().substr(0, buffer.size() - count);
        std::copy(part.begin(), part.end(), buffer.begin() + count);
        count += part.size();
        // PeekRun leaves the cursor alone, so it is moved here; otherwise the same characters
        // would be copied again.
        reader->SetOffset(reader->Offset() + static_cast<int32_t>(part.size()));
    }
    return static_cast<int32_t>(count);
}

std::optional<std::u16string> TextReader::ReadLine() {
    if (reader->IsAtEnd()) return std::nullopt;
    int32_t start = reader->Offset();
    bool hasLineFeed = reader->ReadThrough(u'\n', reader->Length());
    // For "ab\ncd" the first call gives 3 - 0 - 1 = 2 characters, the second 5 - 3 = 2. A line
    // feed at the very end is not followed by another, empty line.
    return reader->GetSubstring(start, reader->Offset() - start - (hasLineFeed ? 1 : 0));
}

std::u16string TextReader::ReadToEnd() {
    int32_t start = reader->Offset();
    reader->SetOffset(reader->Length());
    return reader->GetSubstring(start, reader->Length() - start);
}

}  // namespace veltramond::text
