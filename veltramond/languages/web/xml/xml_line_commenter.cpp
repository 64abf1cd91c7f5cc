/*
 * Chooses what is to be commented and finds the comment around a place. The base class does the
 * rest with the two delimiters, and its own search goes first. Tokens are read only if that finds
 * nothing.
 */
#include "veltramond/languages/web/xml/xml_line_commenter.h"

#include "veltramond/languages/web/xml/token_ids.h"
#include "veltramond/text/model/text_position_range_collection.h"
#include "veltramond/text/model/text_snapshot_reader.h"

namespace veltramond::languages::xml {

void XmlLineCommenter::Comment(const base::Ref<text::TextSnapshot>& snapshot,
                               const text::ITextPositionRangeCollection& selection,
                               const text::TextChangeOptions& options) const {
    bool isCaret = selection.Count() == 1 && selection[0].IsZeroLength();
    // A caret may stand below the text.
    if (!isCaret || selection[0].startPosition.line >= snapshot->Lines().Count())
        return RangeLineCommenter::Comment(snapshot, selection, options);
    auto line = snapshot->Lines()[selection[0].startPosition.line];
    // For "  <a/>" the range begins at column 2, so the indentation stays outside the comment. A
    // blank line has no text to enclose and goes on unchanged.
    int32_t textStart = line.FirstNonWhitespaceCharacterOffset();
    if (textStart >= line.EndOffset()) return RangeLineCommenter::Comment(snapshot, selection, options);
    auto text = snapshot->TextRangeToPositionRange({textStart, line.EndOffset()});
    RangeLineCommenter::Comment(snapshot, *text::TextPositionRange::CreateCollection(text, false), options);
}

std::optional<text::TextRange> XmlLineCommenter::FindCommentTextRange(const text::TextSnapshotRange& snapshotRange) const {
    if (auto found = RangeLineCommenter::FindCommentTextRange(snapshotRange)) return found;
    text::TextSnapshotReader reader(snapshotRange.Snapshot(), snapshotRange.StartOffset());
    auto token = reader.Token();
    auto isPart = [&] {
        // Relies on the order of the token ids: those of a comment, its start delimiter included,
        // must lie between these two without others.
        return token && token->Id() >= XmlTokenId::CommentText && token->Id() <= XmlTokenId::CommentEndDelimiter;
    };
    if (!isPart()) return std::nullopt;
    if (token->Id() != XmlTokenId::CommentStartDelimiter) reader.GoToPreviousTokenWithId(XmlTokenId::CommentStartDelimiter);
    reader.GoToCurrentTokenStart();
    text::TextRange comment(reader.Offset());
    // Stopping at the end delimiter keeps the next comment out: in "<!--a--><!--b-->" a place in
    // the first gives 0 to 8. A comment without an end reaches to its last token.
    for (token = reader.ReadToken(); isPart(); token = reader.ReadToken()) {
        comment.endOffset = token->EndOffset();
        if (token->Id() == XmlTokenId::CommentEndDelimiter) break;
    }
    return comment;
}

}  // namespace veltramond::languages::xml
