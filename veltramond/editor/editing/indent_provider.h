#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/text_snapshot_line.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <string>

namespace veltramond::editor {

class EditorDocument;

enum class IndentMode {
    None = 0,
    /// A new line is indented like the one before.
    Block = 1,
    /// The provider says how far, and blanks that were there before go.
    Smart = 2,
};

/// A service of a language that knows how far new lines are indented.
class IIndentProvider {
    INTERFACE(IIndentProvider)
public:
    virtual ~IIndentProvider() = default;
    virtual IndentMode Mode() const = 0;
    /// In columns, for a new line that begins at the offset. The default is the indentation of the line before.
    virtual int32_t GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) = 0;
};

/// How the document's language wants new lines indented. Without a provider, like those before.
IndentMode GetIndentMode(const EditorDocument& document);
/// An indentation like that of a line: as far as that has one, it is the same. More comes in tabs or blanks, whichever are
/// there already; where the line has none, the document says which.
std::u16string GetIndentTextLike(const text::TextSnapshotLine& line, int32_t amount);
/// The tabs and blanks of a new line that begins at the offset, below the line that holds it.
std::u16string GetNewLineIndentText(const EditorDocument& document, const text::TextSnapshotOffset& snapshotOffset,
                                    int32_t defaultAmount);

}  // namespace veltramond::editor
