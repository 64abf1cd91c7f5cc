#pragma once

#include "veltramond/text/model/line_terminator.h"
#include "veltramond/text/model/string_tree.h"

#include <optional>
#include <string_view>

namespace veltramond::text {

/// The letter case that text is put into.
enum class CharacterCasing { Normal = 0, Upper = 1, Lower = 2 };

/// Makes texts as documents store them, with line feeds only, out of pieces that may be cut anywhere.
class StoredTextBuilder {
public:
    void Append(std::u16string_view text);
    /// The text of all pieces. The builder is used up.
    StringTree Build();
    /// The kind of the first line end; nothing when there is none. Known after Build.
    std::optional<LineTerminator> FirstLineTerminator() const { return firstLineTerminator; }
    /// Whether lines end in several ways. Known after Build.
    bool HasMixedLineTerminators() const { return hasMixedLineTerminators; }

private:
    void AppendWholeLineEnds(std::u16string_view text);

    StringTreeBuilder builder;
    std::optional<LineTerminator> firstLineTerminator;
    int32_t pairCount = 0;
    int32_t carriageReturnCount = 0;
    bool hasMixedLineTerminators = false;
    /// The last piece ended with a carriage return: a line feed may belong to it.
    bool holdsCarriageReturn = false;
};

/// A text as documents store it: with line feeds only, and in the given letter case.
StringTree ToStoredText(std::u16string_view text, CharacterCasing characterCasing = CharacterCasing::Normal);

}  // namespace veltramond::text
