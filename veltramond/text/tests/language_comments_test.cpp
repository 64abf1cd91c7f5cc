#include "veltramond/text/model/line_commenter.h"
#include "veltramond/text/tests/cpp_document.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

/// A text with its selections written into it: "<" is where one began and "|" where its caret is, in either order; "^" is a
/// caret alone. "@" stands before the primary one.
struct MarkedText {
    std::u16string text;
    std::vector<TextRange> ranges;
    int32_t primaryIndex = 0;
};

MarkedText Parse(std::u16string_view marked) {
    MarkedText result;
    int32_t anchor = -1, caret = -1;
    for (char16_t character : marked) {
        auto offset = static_cast<int32_t>(result.text.size());
        switch (character) {
            case u'@':
                result.primaryIndex = static_cast<int32_t>(result.ranges.size());
                break;
            case u'^':
                anchor = caret = offset;
                break;
            case u'<':
                anchor = offset;
                break;
            case u'|':
                caret = offset;
                break;
            default:
                result.text += character;
        }
        if (anchor < 0 || caret < 0) continue;
        result.ranges.emplace_back(anchor, caret);
        anchor = caret = -1;
    }
    return result;
}

std::u16string Format(std::u16string text, const std::vector<TextRange>& ranges, int32_t primaryIndex) {
    for (auto index = static_cast<int32_t>(ranges.size()); index-- > 0;) {
        const TextRange& range = ranges[index];
        text.insert(range.LastOffset(), range.IsZeroLength() ? u"^" : range.IsNormalized() ? u"|" : u"<");
        if (!range.IsZeroLength()) text.insert(range.FirstOffset(), range.IsNormalized() ? u"<" : u"|");
        if (index == primaryIndex && primaryIndex > 0) text.insert(range.FirstOffset(), u"@");
    }
    return text;
}

/// The text and selections after commenting or uncommenting; nothing when no change was made.
std::u16string Change(const ILineCommenter& commenter, std::u16string_view marked, bool isCommenting) {
    auto [text, ranges, primaryIndex] = Parse(marked);
    auto document = MakeCppDocument(text);
    auto snapshot = document->CurrentSnapshot();
    std::vector<TextPositionRange> positions;
    for (const auto& range : ranges) positions.push_back(snapshot->TextRangeToPositionRange(range));
    auto selection = TextPositionRange::CreateCollection(positions, primaryIndex);

    std::u16string result;
    auto changed = document->TextChanged().Subscribe([&](auto&, const TextSnapshotChangedEventArgs& e) {
        const auto& after = *e.textChange->PostSelectionPositionRanges();
        std::vector<TextRange> newRanges;
        for (int32_t index = 0; index < after.Count(); ++index)
            newRanges.push_back(e.newSnapshot->PositionRangeToTextRange(after[index]));
        result = Format(e.newSnapshot->GetText(LineTerminator::Newline), newRanges, after.PrimaryIndex());
    });
    if (isCommenting)
        commenter.Comment(snapshot, *selection, {});
    else
        commenter.Uncomment(snapshot, *selection, {});
    return result;
}

struct Case {
    std::u16string_view before;
    bool isCommenting;
    std::u16string_view after;
};

TEST(LanguageComments, LineComments) {
    const Case cases[] = {
        {u"<foo|", true, u"<//foo|"},
        {u"  |foo<", true, u"//  |foo<"},
        {u"f^oo", true, u"//f^oo"},
        {u"a\n^foo", true, u"a\n//^foo"},
        {u"foo <bar| ^x", true, u"//foo <bar| ^x"},
        {u"<a\n\nb\n|c", true, u"<//a\n\n//b\n|c"},
        {u"<//a\n  //b\nc|", false, u"<a\n  b\nc|"},
        {u"a\n^//b", false, u"a\n^b"},
        {u"a\n/^/b", false, u"a\n^b"},
        {u"//a^", false, u"a^"},
        {u"//a\n<//b|\n@//c^", false, u"//a\n<b|\nc@^"},
        {u"<a\nb|", false, u""},
        {u"^", true, u""},
    };
    LineBasedLineCommenter commenter(u"//");
    for (const auto& [before, isCommenting, after] : cases)
        EXPECT_EQ(Change(commenter, before, isCommenting), after) << base::ToUtf8(before);

    commenter.SetCanCommentEmptyLines(true);
    EXPECT_EQ(Change(commenter, u"<a\n\nb|", true), u"<//a\n//\n//b|");
    EXPECT_EQ(Change(LineBasedLineCommenter(), u"<a|", true), u"");
}

TEST(LanguageComments, ASelectionMayReachBelowTheText) {
    auto document = MakeCppDocument(u"a\nb");
    LineBasedLineCommenter(u"//").Comment(document->CurrentSnapshot(),
                                          *TextPositionRange::CreateCollection({1, 0, 5, 2}, false), {});
    EXPECT_EQ(document->CurrentSnapshot()->GetText(LineTerminator::Newline), u"a\n//b");
}

TEST(LanguageComments, RangeComments) {
    const Case cases[] = {
        {u"a <x| b", true, u"a </*x*/| b"},
        {u"|x<y^", true, u"|/*x*/<y</**/|"},
        {u"a </*x*/| b", false, u"a <x| b"},
        {u"/*|x<*/", false, u"|x<"},
        {u"/* ^x */", false, u"< x |"},
        {u"< /*x*/ |", false, u" <x| "},
        {u"/*^x a*/ /* b */", false, u"<x a| /* b */"},
        {u"/*^x", false, u"^x"},
        {u"/*x*/^", false, u""},
        {u"^a @</*b*/|", false, u"a <b|"},
        {u"</*a*/| @</*b*/| ^c", false, u"<a| @<b| c"},
        {u"a^b", false, u""},
    };
    RangeLineCommenter commenter(u"/*", u"*/");
    for (const auto& [before, isCommenting, after] : cases)
        EXPECT_EQ(Change(commenter, before, isCommenting), after) << base::ToUtf8(before);
}

TEST(LanguageComments, TheLexerFindsACommentFromItsMiddle) {
    // The C++ lexer makes several tokens of a comment; a text in quotes is one.
    RangeLineCommenter commenter(u"0x", u"f");
    EXPECT_EQ(Change(commenter, u"0x12^34f", false), u"");
    commenter.SetCommentTokenId(CppLexer::Number);
    EXPECT_EQ(Change(commenter, u"0x12^34f", false), u"<1234|");
}

}  // namespace
}  // namespace veltramond::text
