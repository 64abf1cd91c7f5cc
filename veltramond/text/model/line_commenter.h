#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_snapshot.h"

#include <optional>
#include <string>

namespace veltramond::text {

class TextSnapshotReader;

/// A service that comments the selected lines, or takes their comments away, in one change that also moves the selection.
class ILineCommenter {
    INTERFACE(ILineCommenter)
public:
    virtual ~ILineCommenter() = default;
    virtual void Comment(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                         const TextChangeOptions& options) const = 0;
    virtual void Uncomment(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                           const TextChangeOptions& options) const = 0;
};

/// Puts a delimiter such as "//" at the start of every selected line. Without a delimiter it does nothing.
class LineBasedLineCommenter : public base::Object, public ILineCommenter {
    CLASS(LineBasedLineCommenter, base::Object)
public:
    explicit LineBasedLineCommenter(std::u16string startDelimiter = {}) : startDelimiter(std::move(startDelimiter)) {}

    const std::u16string& StartDelimiter() const { return startDelimiter; }
    void SetStartDelimiter(std::u16string value) { startDelimiter = std::move(value); }
    /// Whether lines without text get the delimiter, too.
    bool CanCommentEmptyLines() const { return canCommentEmptyLines; }
    void SetCanCommentEmptyLines(bool value) { canCommentEmptyLines = value; }

    void Comment(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                 const TextChangeOptions& options) const override;
    void Uncomment(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                   const TextChangeOptions& options) const override;

private:
    void ChangeLines(TextChange& change, const ITextPositionRangeCollection& selection, bool isCommenting) const;
    /// Where the delimiter is to be put, or stands; none for a line that stays as it is.
    std::optional<int32_t> FindPlace(const TextSnapshotLine& line, bool isCommenting) const;

    std::u16string startDelimiter;
    bool canCommentEmptyLines = false;
};

/// Puts each selected range between two delimiters such as "/*" and "*/", and finds the comment around a range again.
/// Without delimiters it does nothing.
class RangeLineCommenter : public base::Object, public ILineCommenter {
    CLASS(RangeLineCommenter, base::Object)
public:
    explicit RangeLineCommenter(std::u16string startDelimiter = {}, std::u16string endDelimiter = {})
        : startDelimiter(std::move(startDelimiter)), endDelimiter(std::move(endDelimiter)) {}

    const std::u16string& StartDelimiter() const { return startDelimiter; }
    void SetStartDelimiter(std::u16string value) { startDelimiter = std::move(value); }
    const std::u16string& EndDelimiter() const { return endDelimiter; }
    void SetEndDelimiter(std::u16string value) { endDelimiter = std::move(value); }
    /// The id that the lexer gives to comments. With it, a comment is found from anywhere inside.
    std::optional<int32_t> CommentTokenId() const { return commentTokenId; }
    void SetCommentTokenId(std::optional<int32_t> value) { commentTokenId = value; }

    void Comment(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                 const TextChangeOptions& options) const override;
    void Uncomment(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                   const TextChangeOptions& options) const override;

protected:
    /// The comment that a range lies in or covers, delimiters included.
    virtual std::optional<TextRange> FindCommentTextRange(const TextSnapshotRange& snapshotRange) const;

private:
    std::optional<int32_t> FindCommentStart(TextSnapshotReader& reader, int32_t offset) const;
    int32_t FindCommentEnd(TextSnapshotReader& reader, int32_t offset, int32_t minEndOffset) const;

    std::u16string startDelimiter;
    std::u16string endDelimiter;
    std::optional<int32_t> commentTokenId;
};

}  // namespace veltramond::text
