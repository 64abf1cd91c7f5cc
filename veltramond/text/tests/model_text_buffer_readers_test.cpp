/*
 * Runs the same expectations over three readers of characters: one over a tree, one over a string,
 * and one that puts a header and a footer around another reader. A reader has a current offset
 * that reading moves and peeking leaves alone. With a header the offsets start below zero, so the
 * tests work from the reader's own start or delta instead of 0. The last test reads through the
 * stream view of a reader.
 */
#include "veltramond/base/errors.h"
#include "veltramond/text/model/text_buffer_readers.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

/// Three leaves whose borders fall into the text.
StringTree TreeOfSmallLeaves(std::u16string_view text) {
    // The text needs at least 8 characters, or substr throws. Fillers of 600 are too long to be
    // joined, which gives the tree its leaves before the short pieces go in.
    std::u16string filler(600, u'.');
    StringTree tree = StringTree(filler) + StringTree(filler) + StringTree(filler);
    // Works from the back to the front, so that the offsets of the fillers still to be replaced
    // stay valid.
    tree = tree.Replace(1200, 1800, StringTree(text.substr(8)));
    tree = tree.Replace(600, 1200, StringTree(text.substr(3, 5)));
    return tree.Replace(0, 600, StringTree(text.substr(0, 3)));
}

struct NamedReader {
    const char* name;
    std::unique_ptr<ITextBufferReader> reader;
};

// The readers deliver the same characters, though the wrapped one splits them into a header of 4,
// a middle of 5 and the rest as footer. Its offsets therefore start at -4, and the text needs at
// least 9 characters.
std::vector<NamedReader> AllReaders(const std::u16string& text) {
    std::vector<NamedReader> readers;
    readers.push_back({"tree", std::make_unique<StringTreeWalker>(TreeOfSmallLeaves(text))});
    readers.push_back({"string", std::make_unique<StringTextBufferReader>(text)});
    readers.push_back(
        {"wrapped", std::make_unique<WrappedTextBufferReader>(std::make_unique<StringTextBufferReader>(text.substr(4, 5)),
                                                              text.substr(0, 4), text.substr(9))});
    return readers;
}

TEST(TextBufferReaders, ReadForwardsAndBackwards) {
    const std::u16string text = u"ab\n\tcd  \n \nxyz";
    for (auto& [name, reader] : AllReaders(text)) {
        SCOPED_TRACE(name);
        // The delta is the length of what lies before offset 0, so index 0 of the text has the
        // offset -delta.
        int32_t delta = reader->OffsetDelta();
        // Positions are relative to offset 0 of the reader.
        int32_t firstLine = -reader->PositionDelta().line;
        TextPosition position{firstLine, 0};
        EXPECT_TRUE(reader->IsAtStart());
        EXPECT_EQ(reader->ReadReverse(), u'\0');
        std::vector<TextPosition> positions;
        for (size_t index = 0; index < text.size(); ++index) {
            ASSERT_EQ(reader->Offset(), static_cast<int32_t>(index) - delta);
            ASSERT_EQ(reader->Position(), position);
            positions.push_back(position);
            ASSERT_EQ(reader->Peek(), text[index]);
            // Peek counts from 1, so 3 means two characters behind the next one. Beyond either end
            // a null character comes back.
            ASSERT_EQ(reader->Peek(3), index + 2 < text.size() ? text[index + 2] : u'\0');
            ASSERT_EQ(reader->PeekReverse(), index > 0 ? text[index - 1] : u'\0');
            ASSERT_EQ(reader->Read(), text[index]);
            // A line feed still belongs to the line it ends; the character after it starts the
            // next line.
            position = text[index] == u'\n' ? TextPosition{position.line + 1, 0}
                                            : TextPosition{position.line, position.character + 1};
        }
        EXPECT_TRUE(reader->IsAtEnd());
        EXPECT_EQ(reader->Read(), u'\0');
        // Going back must pass the same positions as going forward. The index is unsigned, so it
        // is tested before it is lowered.
        for (size_t index = text.size(); index-- > 0;) {
            ASSERT_EQ(reader->ReadReverse(), text[index]);
            ASSERT_EQ(reader->Position(), positions[index]);
        }
        EXPECT_EQ(reader->GetSubstring(-delta, static_cast<int32_t>(text.size())), text);
        EXPECT_EQ(reader->AsTextReader()->ReadToEnd(), text);
    }
}

TEST(TextBufferReaders, SaveTheirPlaceAndSearch) {
    for (auto& [name, reader] : AllReaders(u"ab\n\tcd  \n \nxyz")) {
        SCOPED_TRACE(name);
        int32_t start = reader->Offset();
        reader->Push();
        // The second argument is the offset at which the search gives up. The d has index 5, and
        // the reader stops behind it, at 6.
        EXPECT_TRUE(reader->ReadThrough(u'd', reader->Length()));
        EXPECT_EQ(reader->Offset(), start + 6);
        EXPECT_TRUE(reader->IsWhitespaceOnlyAfterOnLine());
        EXPECT_FALSE(reader->IsWhitespaceOnlyBeforeOnLine());
        // The z lies beyond the limit, so the search fails and leaves the reader at the limit, not
        // where it began.
        EXPECT_FALSE(reader->ReadThrough(u'z', start + 8));
        EXPECT_EQ(reader->Offset(), start + 8);
        // Pop returns to the pushed offset and uses it up, so a second one finds nothing and
        // returns false.
        EXPECT_TRUE(reader->Pop());
        EXPECT_EQ(reader->Offset(), start);
        EXPECT_FALSE(reader->Pop());
        reader->SetOffset(start + 4);
        EXPECT_TRUE(reader->IsWhitespaceOnlyBeforeOnLine());
        // Length is the greatest offset allowed, even where offsets start below zero. The smallest
        // is the start, and Peek refuses 0 because it counts from 1.
        EXPECT_THROW(reader->SetOffset(reader->Length() + 1), base::ArgumentOutOfRangeException);
        EXPECT_THROW(reader->SetOffset(start - 1), base::ArgumentOutOfRangeException);
        EXPECT_THROW(reader->Peek(0), base::ArgumentOutOfRangeException);
    }
}

TEST(TextBufferReaders, WrapATextWithHeaderAndFooter) {
    auto middle = [] { return std::make_unique<StringTextBufferReader>(u"123"); };
    WrappedTextBufferReader reader(middle(), u"ab\n", u"z");
    // Length covers the middle and the footer, 3 + 1, while the header takes the offsets -3 to -1.
    // Its line feed puts the start on line -1.
    EXPECT_EQ(reader.Length(), 4);
    EXPECT_EQ(reader.Offset(), -3);
    EXPECT_EQ(reader.Position(), (TextPosition{-1, 0}));
    reader.SetOffset(0);
    EXPECT_EQ(reader.Position(), TextPosition::Zero);
    // The arguments are a start and a length, so 5 characters from -1 cross both borders.
    EXPECT_EQ(reader.GetSubstring(-1, 5), u"\n123z");
    EXPECT_EQ(WrappedTextBufferReader(middle(), u"abc", u"").PositionDelta(), (TextPosition{0, 3}));
    // A reader that is wrapped already cannot be wrapped again.
    EXPECT_THROW(WrappedTextBufferReader(reader.Clone(), u"", u""), base::ArgumentException);
}

TEST(TextBufferReaders, ReadAsAStream) {
    // The walker is a temporary that is gone after this statement, so the text reader must not
    // depend on it.
    auto reader = StringTreeWalker(StringTree(u"one\n\ntwo")).AsTextReader();
    EXPECT_EQ(reader->Peek(), u'o');
    char16_t buffer[2];
    EXPECT_EQ(reader->Read(buffer), 2);
    EXPECT_EQ(std::u16string(buffer, 2), u"on");
    std::vector<std::u16string> lines;
    while (auto line = reader->ReadLine()) lines.push_back(*line);
    // Peek consumed nothing and the buffer took "on", so the first line is only the remaining "e".
    // The empty line between must not be taken for the end.
    EXPECT_EQ(lines, (std::vector<std::u16string>{u"e", u"", u"two"}));
    EXPECT_EQ(reader->Read(), -1);
    EXPECT_EQ(reader->Read(buffer), 0);
}

}  // namespace
}  // namespace veltramond::text
