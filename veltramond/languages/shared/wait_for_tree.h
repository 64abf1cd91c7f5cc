#pragma once

namespace veltramond::editor {
class EditorView;
}

namespace veltramond::languages {

/// While somebody types, the parser holds back. A list or a tip that opens meanwhile needs what was typed last: this waits
/// for the tree, but never longer than anybody notices. The tree of a large text may still be an old one.
void WaitForTree(editor::EditorView& view);

}  // namespace veltramond::languages
