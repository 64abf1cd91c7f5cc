#pragma once

#include "veltramond/editor/popups/completion_item.h"
#include "veltramond/languages/dotnet/completion/completion_table.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::languages::dotnet {

/// A tag in a documentation comment.
struct DocumentationTag {
    enum class Kind : uint8_t { Start, End, Empty };

    /// Comments and the like are empty tags.
    explicit DocumentationTag(std::u16string_view text);

    Kind kind;
    std::u16string name;
};

/// The tags of a documentation comment around a place, in their order.
struct DocumentationTags {
    DocumentationTags(const text::TextSnapshotOffset& offset, const CompletionTable& table);

    std::vector<std::u16string> before;
    std::vector<std::u16string> after;
    /// The innermost element that is open at the place; empty outside of all.
    std::u16string ParentName() const;

    /// All of the comment, without its delimiters.
    std::u16string text;
    /// Where the comment ends.
    text::TextSnapshotOffset end;
};

/// The tags that can stand at a place in a documentation comment, with what the member below it needs.
std::vector<base::Ref<editor::CompletionItem>> ListDocumentationTags(const text::TextSnapshotOffset& caret,
                                                                     const CompletionTable& table);

}  // namespace veltramond::languages::dotnet
