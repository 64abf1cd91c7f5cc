#pragma once

#include "base/object.h"
#include "languages/dotnet/completion/completion_table.h"

namespace veltramond::editor {
class EditorView;
}
namespace veltramond::text {
class CodeDocument;
}

namespace veltramond::languages::dotnet {

/// In `$"{name.`, all is text until the closing brace is there. This is the same place in a document that has it: the
/// offsets are those of the view, and the tree is. Null when no such code ends at the caret.
base::Ref<text::CodeDocument> CloseCodeInText(editor::EditorView& view, const CompletionTable& table);

}  // namespace veltramond::languages::dotnet
