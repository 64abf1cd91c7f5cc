#pragma once

#include "veltramond/text/model/text_position.h"
#include "veltramond/text/model/text_run_source.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {

class TextReader;

/// A cursor over a text, from which lexers, parsers and searches read. It reads straight from the memory that the text lies
/// in and asks the implementation only when it leaves a run, so that a step costs a few instructions. A reader belongs to
/// one thread. The null character stands for no character.
class ITextBufferReader : public TextRunSource {
public:
    // The cursor: the next Read gives the character at Offset.
    int32_t Offset() const { return offset; }
    /// A value outside the text is an ArgumentOutOfRangeException.
    void SetOffset(int32_t value);
    TextPosition Position() const;
    bool IsAtStart() const { return offset <= -OffsetDelta(); }
    bool IsAtEnd() const { return offset >= Length(); }

    // Reading.
    char16_t Read() { return EnsureRunAt(offset) ? run[offset++] : u'\0'; }
    char16_t ReadReverse() { return EnsureRunAt(offset - 1) ? run[--offset] : u'\0'; }
    char16_t Peek() const { return EnsureRunAt(offset) ? run[offset] : u'\0'; }
    /// The character that is the count-th to be read next; 1 is Peek().
    char16_t Peek(int32_t count) const;
    char16_t PeekReverse() const { return EnsureRunAt(offset - 1) ? run[offset - 1] : u'\0'; }
    /// Reads until the character has been read, or the end offset is reached. Answers whether it was found.
    bool ReadThrough(char16_t character, int32_t endOffset);
    /// The stretch of memory from the cursor on; empty at the end.
    std::u16string_view PeekRun() const;
    std::u16string GetSubstring(int32_t startOffset, int32_t length) const;

    /// Whether only white space lies between the cursor and the start, or the end, of its line.
    bool IsWhitespaceOnlyBeforeOnLine() const;
    bool IsWhitespaceOnlyAfterOnLine() const;

    // Saving the cursor and going back to it.
    void Push() { savedOffsets.push_back(offset); }
    /// Answers whether there was a saved place.
    bool Pop();
    bool HasStackEntries() const { return !savedOffsets.empty(); }

    /// How many characters precede offset 0, and at which position, counted from the first of them, offset 0 lies.
    virtual int32_t OffsetDelta() const { return 0; }
    virtual TextPosition PositionDelta() const { return TextPosition::Zero; }

    /// Reads the whole text from its start, independent of this cursor.
    std::unique_ptr<TextReader> AsTextReader() const;
    /// Another reader of the same text, at its start.
    virtual std::unique_ptr<ITextBufferReader> Clone() const = 0;
    TextRun RunAt(int32_t place) final { return FindRun(place); }

protected:
    /// The position is taken as it is: positions are counted from there.
    ITextBufferReader(int32_t offset, const TextPosition& position)
        : offset(offset), knownOffset(offset), knownPosition(position) {}
    ITextBufferReader(const ITextBufferReader&) = default;
    ITextBufferReader& operator=(const ITextBufferReader&) = default;

    /// The run that holds the character at an offset of the text. It stays valid as long as the reader.
    virtual TextRun FindRun(int32_t place) const = 0;
    /// The position of an offset, where there is a faster way than counting from the last known one.
    virtual std::optional<TextPosition> FindPosition(int32_t place) const;

private:
    bool EnsureRunAt(int32_t place) const { return run.Holds(place) || LoadRunAt(place); }
    bool LoadRunAt(int32_t place) const;
    TextPosition CountForward() const;
    TextPosition CountBackward() const;
    int32_t FindLineStart(int32_t place) const;

    int32_t offset;
    mutable TextRun run;
    mutable int32_t knownOffset;
    mutable TextPosition knownPosition;
    std::vector<int32_t> savedOffsets;
};

/// Reads a text as a stream of characters and lines, for parsers that know nothing of documents.
class TextReader {
public:
    explicit TextReader(std::unique_ptr<ITextBufferReader> reader) : reader(std::move(reader)) {}

    /// The next character, or -1 at the end.
    int32_t Read();
    int32_t Peek() const;
    /// Answers how many characters it read; 0 at the end.
    int32_t Read(std::span<char16_t> buffer);
    /// The next line without its line feed; nothing at the end.
    std::optional<std::u16string> ReadLine();
    std::u16string ReadToEnd();

private:
    std::unique_ptr<ITextBufferReader> reader;
};

}  // namespace veltramond::text
