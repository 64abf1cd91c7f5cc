/*
 * Finds the indentation of a line from the tokens and elements around a place, and opens a line
 * between two tags after Enter. GetIndentAmount tries its cases in a fixed order: inside a tag,
 * before an end tag, in running text, and last behind the nearest tag. The default amount remains
 * for running text and where no tag is near enough. NotifyDocumentTextChanged works on its own and
 * changes the document.
 */
#include "veltramond/languages/web/xml/xml_indent_provider.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/languages/web/xml/token_ids.h"
#include "veltramond/languages/web/xml/xml_context.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::languages::xml {
namespace {

/// An attribute on a line of its own stands below the last one, or deeper than the tag.
int32_t GetIndentAmountInTag(const XmlElementContext& tag, const text::TextSnapshotOffset& offset) {
    // Only attributes that begin before the place count, and the last of them decides. If it is on
    // the line of the tag name, with an indentation of 4 and a tab size of 4, the result is 8. If
    // it is on a later line indented by 10, the result is 10.
    auto lines = offset.Snapshot()->Lines();
    int32_t tagLine = lines.IndexOf(tag.name.range.startOffset), lastLine = tagLine;
    for (const auto& attribute : tag.attributes)
        if (attribute.name.range.startOffset < offset.Offset()) lastLine = lines.IndexOf(attribute.name.range.startOffset);
    return lines[lastLine].IndentAmount() + (lastLine == tagLine ? offset.Snapshot()->TabSize() : 0);
}

/// An end tag behind text belongs to the line of its start tag.
int32_t GetIndentAmountOfTag(const text::TextSnapshotOffset& tag) {
    // The offset must be that of a "<", as the character behind it tells an end tag from a start
    // tag. For "  <a>text" with "more</a>" on the next line, the end tag gives 2, from the line of
    // its start tag, and not 0 from its own.
    auto lines = tag.Snapshot()->Lines();
    auto line = lines[lines.IndexOf(tag.Offset())];
    if (line.FirstNonWhitespaceCharacterOffset() == tag.Offset() || (*tag.Snapshot())[tag.Offset() + 1] != u'/')
        return line.IndentAmount();
    auto context = XmlContextFactory::CreateContext(tag);
    if (!context || context->elementHierarchy.empty()) return line.IndentAmount();
    return lines[lines.IndexOf(context->elementHierarchy.back().name.range.startOffset)].IndentAmount();
}

/// Whether the line before the offset begins and ends in a text or a comment.
bool IsLineOfText(const text::TextSnapshotOffset& offset) {
    auto isTextAt = [&](int32_t place) {
        // Where there is no token, as at the end of the text, the place counts as whitespace and
        // so not as text.
        auto token = text::TextSnapshotReader(offset.Snapshot(), place).Token();
        int32_t id = token ? token->Id() : int32_t(XmlTokenId::Whitespace);
        return (XmlTokenId::IsContent(id) && id != XmlTokenId::Whitespace) || id == XmlTokenId::CommentText ||
               id == XmlTokenId::CDataSectionText;
    };
    auto lines = offset.Snapshot()->Lines();
    int32_t start = lines[lines.IndexOf(offset.Offset())].FirstNonWhitespaceCharacterOffset();
    // If only blanks stand before the offset, the first character of the line lies behind it, so
    // the second test is held back to the offset. Zero is ruled out first because there is no
    // character before it.
    return offset.Offset() > 0 && isTextAt(offset.Offset() - 1) && isTextAt(std::min(start, offset.Offset()));
}

}  // namespace

int32_t XmlIndentProvider::GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    if (!snapshot) return defaultAmount;
    auto context = XmlContextFactory::CreateContext(snapshotOffset);
    if (context && context->targetElement && context->type != XmlContextType::StartTagAttributeValue)
        return GetIndentAmountInTag(*context->targetElement, snapshotOffset);
    // An end tag that begins its line stays below its start tag.
    auto lines = snapshot->Lines();
    // The first character is at or behind the offset only if nothing but blanks stands before the
    // offset on this line. The test of the length comes before both characters are read.
    int32_t first = lines[lines.IndexOf(snapshotOffset.Offset())].FirstNonWhitespaceCharacterOffset();
    bool isEndTagNext = first >= snapshotOffset.Offset() && first + 1 < snapshot->Length() && (*snapshot)[first] == u'<' &&
                        (*snapshot)[first + 1] == u'/';
    if (isEndTagNext && context && !context->elementHierarchy.empty())
        return lines[lines.IndexOf(context->elementHierarchy.back().name.range.startOffset)].IndentAmount();
    if (IsLineOfText(snapshotOffset)) return defaultAmount;

    text::TextSnapshotReader reader(snapshot, snapshotOffset.Offset());
    int32_t more = 0;
    while (auto token = reader.ReadTokenReverse()) {
        // Bounds the way back, so that a long text without tags is not read to its beginning for
        // each new line.
        if (token->StartOffset() < snapshotOffset.Offset() - FarthestIndentSource) return defaultAmount;
        // Going backwards, the end of a start tag comes before its beginning, so the extra level
        // is known when the loop returns. Behind "<a>" on a line indented by 4 the result is 8
        // with a tab size of 4, and behind "<a/>" it is 4, as that delimiter is longer than one
        // character.
        if (token->Id() == XmlTokenId::StartTagEndDelimiter) more = token->Length() == 1 ? snapshot->TabSize() : 0;
        if (token->Id() != XmlTokenId::StartTagStartDelimiter && token->Id() != XmlTokenId::EndTagStartDelimiter) continue;
        return GetIndentAmountOfTag({snapshot, token->StartOffset()}) + more;
    }
    return defaultAmount;
}

void XmlIndentProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                  editor::EditorSnapshotChangedEventArgs& arguments) {
    const text::TextChange* change = arguments.textChange.get();
    bool isEnter =
        arguments.IsTypedIn(corvanta) && change->Type() == text::TextChangeTypes::Enter && change->Operations().size() == 1;
    if (!isEnter) return;

    int32_t caret = change->Operations()[0].InsertionEndOffset();
    text::TextSnapshotReader behind(arguments.newSnapshot, caret);
    auto next = behind.Token();
    if (!next || next->Id() != XmlTokenId::EndTagStartDelimiter || next->StartOffset() != caret) return;
    // Only blanks may lie between the two tags. Text, a child or an empty element before the caret
    // ends the attempt.
    auto before = behind.ReadTokenReverse();
    if (before && before->Id() == XmlTokenId::Whitespace) before = behind.ReadTokenReverse();
    if (!before || before->Id() != XmlTokenId::StartTagEndDelimiter || before->Length() != 1) return;
    std::u16string blanks = arguments.newSnapshot->GetSubstring({before->EndOffset(), caret}, text::LineTerminator::Newline);
    // Enter in "<a></a>" leaves one line break between the tags. Two or more mean that there is a
    // line between them already.
    if (std::ranges::count(blanks, u'\n') != 1) return;

    auto& document = *corvanta.Document();
    auto lines = arguments.newSnapshot->Lines();
    // A start tag may run over several lines. The one where it begins gives the indentation.
    behind.GoToPreviousTokenWithId(XmlTokenId::StartTagStartDelimiter);
    auto startLine = lines[lines.IndexOf(behind.Offset())];
    // The line break goes in front of the end tag, which moves down to a line indented like the
    // start tag. What is left between them is the open line.
    std::u16string line = u'\n' + editor::GetIndentTextLike(startLine, startLine.IndentAmount());
    document.InsertText(text::TextChangeTypes::AutoIndent, caret, line,
                        {.canMergeIntoPreviousChange = true, .checkReadOnly = true, .retainSelection = true});
}

}  // namespace veltramond::languages::xml
