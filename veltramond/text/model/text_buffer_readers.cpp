/*
 * Supplies the runs for three kinds of text: a string tree, one string, and a text between a
 * header and a footer. The shared cursor calls FindRun when it leaves a run, and the wrapper
 * passes such calls on to the reader it owns. The tree also looks up positions by line, while the
 * other two leave them to counting.
 */
#include "veltramond/text/model/text_buffer_readers.h"

#include "veltramond/base/errors.h"

#include <algorithm>

namespace veltramond::text {

StringTreeWalker::StringTreeWalker(StringTree text, const TextPosition& initialPosition, int32_t initialOffset)
    : ITextBufferReader(initialOffset, initialPosition), tree(std::move(text)) {
    if (initialOffset < 0 || initialOffset > tree.Length()) throw base::ArgumentOutOfRangeException(u"initialOffset");
}

std::optional<TextPosition> StringTreeWalker::FindPosition(int32_t place) const {
    int32_t line = tree.GetLineIndex(place);
    // The character is the distance from the line's start: place 47 in a line that starts at 40
    // gives 7.
    return TextPosition{line, place - tree.GetLineTextRange(line).startOffset};
}

std::unique_ptr<ITextBufferReader> StringTreeWalker::Clone() const {
    return std::make_unique<StringTreeWalker>(tree);
}

StringTextBufferReader::StringTextBufferReader(std::u16string content, const TextPosition& position, int32_t offset)
    : ITextBufferReader(offset, position), text(std::make_shared<const std::u16string>(std::move(content))) {
    if (offset < 0 || offset > Length()) throw base::ArgumentOutOfRangeException(u"offset");
}

std::unique_ptr<ITextBufferReader> StringTextBufferReader::Clone() const {
    // The copy shares the string, so a cached run that comes along still points to live memory.
    // Saved offsets and the known position are copied too.
    auto clone = std::make_unique<StringTextBufferReader>(*this);
    clone->SetOffset(0);
    return clone;
}

namespace {

int32_t CountLineFeeds(std::u16string_view text) {
    return static_cast<int32_t>(std::count(text.begin(), text.end(), u'\n'));
}

}  // namespace

WrappedTextBufferReader::WrappedTextBufferReader(std::unique_ptr<ITextBufferReader> reader, std::u16string header,
                                                 std::u16string footer)
    : ITextBufferReader(-static_cast<int32_t>(header.size()), {-CountLineFeeds(header), 0}),
      wrappedReader(std::move(reader)),
      headerText(std::move(header)),
      footerText(std::move(footer)) {
    if (!wrappedReader) throw base::ArgumentNullException(u"wrappedReader");
    // Negative places are looked up in this header, so one inside the wrapped reader could not be
    // reached.
    if (wrappedReader->OffsetDelta() != 0) {
        throw base::ArgumentException(u"wrappedReader", u"The wrapped ITextBufferReader cannot have an OffsetDelta.");
    }
}

TextRun WrappedTextBufferReader::FindRun(int32_t place) const {
    if (place < 0) return {headerText, -OffsetDelta()};
    int32_t wrappedLength = wrappedReader->Length();
    // Footer places follow the wrapped text: with 10 characters there, place 12 is index 2 of the
    // footer.
    return place < wrappedLength ? wrappedReader->RunAt(place) : TextRun{footerText, wrappedLength};
}

TextPosition WrappedTextBufferReader::PositionDelta() const {
    size_t lastLineFeed = headerText.rfind(u'\n');
    size_t lineStart = lastLineFeed == std::u16string::npos ? 0 : lastLineFeed + 1;
    // Header "x\nab" gives {1, 2}: one line feed, and two characters after it.
    return {CountLineFeeds(headerText), static_cast<int32_t>(headerText.size() - lineStart)};
}

std::unique_ptr<ITextBufferReader> WrappedTextBufferReader::Clone() const {
    return std::make_unique<WrappedTextBufferReader>(wrappedReader->Clone(), headerText, footerText);
}

}  // namespace veltramond::text
