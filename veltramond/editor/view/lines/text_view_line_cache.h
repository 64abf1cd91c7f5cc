#pragma once

#include "veltramond/editor/view/lines/text_view_line_collection.h"

#include <vector>

namespace veltramond::text {
struct TextChangeRangedOperation;
}

namespace veltramond::editor {

/// The lines of a view that were laid out lately, in the order of the text. Rows of one layout come and go together.
class TextViewLineCache {
public:
    using Lines = std::vector<Ref<TextViewLine>>;

    /// The line that holds an offset; the last line of the document also holds its end. Null when it is not here.
    Ref<TextViewLine> Find(int32_t offset) const;
    /// Puts the rows of one layout in the place of those that show the same text.
    void Add(const Lines& rows);
    /// Removes all rows of the document lines that hold the characters from the first to the last, or those with styles.
    void Remove(int32_t firstOffset, int32_t lastOffset, bool onlyWithStyles = false);
    void Clear() { lines.clear(); }
    /// Lets go of what is far from the lines in view. Lines without styles may stay, unless there are very many.
    void Trim(const TextViewLineCollection& visibleLines, bool keepsMeasuredLines);

    /// Follows the text through one operation: lines that it edited go, those behind it move.
    void Follow(const text::TextChangeRangedOperation& operation);
    /// All operations up to a snapshot were followed.
    void MoveTo(const Ref<text::TextSnapshot>& snapshot);

private:
    /// How many lines above and below those in view are kept.
    static constexpr size_t SpareLines = 100;
    static constexpr size_t MostLines = 50'000;

    /// The first line that ends behind an offset.
    size_t IndexOf(int32_t offset) const;
    bool IsSameLayout(size_t index, size_t nextIndex) const;
    void Erase(size_t first, size_t end, bool onlyWithStyles = false);

    Lines lines;
};

}  // namespace veltramond::editor
