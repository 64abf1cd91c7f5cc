#pragma once

#include "veltramond/text/model/text_formatter.h"
#include "veltramond/text/model/text_snapshot.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace veltramond::languages {

/// What a formatter changes: it walks over the tokens of a text and says what is to stand between them. All of it becomes
/// one change, in which edits that lie close together are joined when there are many.
class WhiteSpaceEdits {
public:
    WhiteSpaceEdits(base::Ref<text::TextSnapshot> snapshot, const text::ITextPositionRangeCollection& selection,
                    text::TextFormatMode mode);

    /// Whether the white space before a token at the offset may be changed. Ask in ascending order.
    bool CanEditBefore(int32_t offset);
    /// Whether nothing behind the last offset that was asked about can be edited.
    bool IsDone() const { return nextRange == ranges.size(); }

    /// A line break and the indentation behind it, if need be with empty lines between the two.
    std::u16string_view NewLine(int32_t indentLevel, int32_t emptyLineCount = 0) {
        return NewLineAt(indentLevel * tabSize, emptyLineCount);
    }
    /// The same for an indentation of so many columns.
    std::u16string_view NewLineAt(int32_t indentAmount, int32_t emptyLineCount = 0);

    /// The text must live as long as this object; so do those of NewLine.
    void Replace(const text::TextRange& whiteSpace, std::u16string_view text);
    /// Moves the lines that begin in a range by so many columns, as those of a comment go along with its first one.
    void MoveLines(const text::TextRange& range, int32_t distance);
    /// Moves them as far as the edits so far move the line on which the range begins.
    void MoveWithLine(const text::TextRange& range);
    size_t Count() const { return edits.size(); }
    /// Forgets all but the first edits.
    void Truncate(size_t count) { edits.resize(count); }
    void Apply();

private:
    struct Edit {
        text::TextRange range;
        std::u16string_view text;
    };

    void QueueJoined(text::TextChange& change) const;

    base::Ref<text::TextSnapshot> snapshot;
    text::StringTreeWalker characters;
    int32_t tabSize;
    bool convertsTabs;
    std::vector<text::TextRange> ranges;
    size_t nextRange = 0;
    /// By indentation and empty lines. Most come again and again.
    std::map<std::pair<int32_t, int32_t>, std::u16string> newLines;
    std::vector<Edit> edits;
};

}  // namespace veltramond::languages
