/*
 * Builds the table that ties keys to editor commands when nobody has set up others. It consists of
 * a fixed list and a short second one for searching, which the caller can leave out. The table
 * holds only commands and keys; what a command does is up to its action. Each combination of key
 * and modifiers occurs once across both lists, while a command may have several keys.
 */
#include "editor/editing/default_key_bindings.h"

#include "editor/editing/editor_commands.h"

namespace veltramond::editor {

std::vector<ui::KeyBinding> CreateDefaultKeyBindings(bool hasSearchKeys) {
    using platform::VirtualKey;
    using platform::VirtualKeyModifiers;
    // Short names keep each binding on one line. Modifiers are flags, so Ctrl | Shift means both
    // keys together, and a binding with None is for the key alone.
    constexpr auto None = VirtualKeyModifiers::None;
    constexpr auto Ctrl = VirtualKeyModifiers::Control;
    // The platform calls the Alt key Menu.
    constexpr auto Alt = VirtualKeyModifiers::Menu;
    constexpr auto Shift = VirtualKeyModifiers::Shift;
    // Keep a new combination unique: the same key does different things with other modifiers.
    // Insert alone toggles overwriting, with Ctrl it copies and with Shift it pastes. With the
    // keys that move the caret, Shift mostly selects along the way, so Ctrl+Right goes to the next
    // word and Ctrl+Shift+Right selects up to it. Ctrl+Up and Ctrl+Down are the exception: they
    // scroll and have no partner with Shift. Alt+Shift with an arrow selects a block. Zoom and
    // code block selection are bound twice, for the main keys and for the number pad; Equal is the
    // key that has the plus sign on many keyboards.
    std::vector<ui::KeyBinding> bindings = {
        {EditorCommands::CopyToClipboard(), VirtualKey::C, Ctrl},
        {EditorCommands::CopyToClipboard(), VirtualKey::Insert, Ctrl},
        {EditorCommands::CutToClipboard(), VirtualKey::X, Ctrl},
        {EditorCommands::CutToClipboard(), VirtualKey::Delete, Shift},
        {EditorCommands::CutLineToClipboard(), VirtualKey::L, Ctrl},
        {EditorCommands::PasteFromClipboard(), VirtualKey::V, Ctrl},
        {EditorCommands::PasteFromClipboard(), VirtualKey::Insert, Shift},
        {EditorCommands::Redo(), VirtualKey::Y, Ctrl},
        {EditorCommands::Redo(), VirtualKey::Z, Ctrl | Shift},
        {EditorCommands::Undo(), VirtualKey::Z, Ctrl},
        {EditorCommands::Backspace(), VirtualKey::Back, None},
        {EditorCommands::Backspace(), VirtualKey::Back, Shift},
        {EditorCommands::BackspaceToPreviousWord(), VirtualKey::Back, Ctrl},
        {EditorCommands::Delete(), VirtualKey::Delete, None},
        {EditorCommands::DeleteLine(), VirtualKey::L, Ctrl | Shift},
        {EditorCommands::DeleteToNextWord(), VirtualKey::Delete, Ctrl},
        {EditorCommands::InsertLineBreak(), VirtualKey::Enter, None},
        {EditorCommands::InsertLineBreak(), VirtualKey::Enter, Shift},
        {EditorCommands::OpenLineAbove(), VirtualKey::Enter, Ctrl},
        {EditorCommands::OpenLineBelow(), VirtualKey::Enter, Ctrl | Shift},
        {EditorCommands::InsertTabStopOrIndent(), VirtualKey::Tab, None},
        {EditorCommands::MakeLowercase(), VirtualKey::U, Ctrl},
        {EditorCommands::MakeUppercase(), VirtualKey::U, Ctrl | Shift},
        {EditorCommands::MoveSelectedLinesDown(), VirtualKey::Down, Alt},
        {EditorCommands::MoveSelectedLinesUp(), VirtualKey::Up, Alt},
        {EditorCommands::RemoveTabStopOrOutdent(), VirtualKey::Tab, Shift},
        {EditorCommands::ResetZoomLevel(), VirtualKey::Number0, Ctrl},
        {EditorCommands::ResetZoomLevel(), VirtualKey::NumberPad0, Ctrl},
        {EditorCommands::ToggleOverwriteMode(), VirtualKey::Insert, None},
        {EditorCommands::TransposeCharacters(), VirtualKey::T, Ctrl},
        {EditorCommands::TransposeLines(), VirtualKey::T, Alt | Shift},
        {EditorCommands::TransposeWords(), VirtualKey::T, Ctrl | Shift},
        {EditorCommands::ZoomOut(), VirtualKey::Minus, Ctrl},
        {EditorCommands::ZoomIn(), VirtualKey::Equal, Ctrl},
        {EditorCommands::ZoomOut(), VirtualKey::Subtract, Ctrl},
        {EditorCommands::ZoomIn(), VirtualKey::Add, Ctrl},
        {EditorCommands::MoveDown(), VirtualKey::Down, None},
        {EditorCommands::MoveLeft(), VirtualKey::Left, None},
        {EditorCommands::MovePageDown(), VirtualKey::PageDown, None},
        {EditorCommands::MovePageUp(), VirtualKey::PageUp, None},
        {EditorCommands::MoveRight(), VirtualKey::Right, None},
        {EditorCommands::MoveToDocumentEnd(), VirtualKey::End, Ctrl},
        {EditorCommands::MoveToDocumentStart(), VirtualKey::Home, Ctrl},
        {EditorCommands::MoveToLineEnd(), VirtualKey::End, None},
        {EditorCommands::MoveToLineStart(), VirtualKey::Home, None},
        {EditorCommands::MoveToMatchingBracket(), VirtualKey::RightBracket, Ctrl},
        {EditorCommands::MoveToNextWord(), VirtualKey::Right, Ctrl},
        {EditorCommands::MoveToPreviousWord(), VirtualKey::Left, Ctrl},
        {EditorCommands::MoveToVisibleBottom(), VirtualKey::PageDown, Ctrl},
        {EditorCommands::MoveToVisibleTop(), VirtualKey::PageUp, Ctrl},
        {EditorCommands::MoveUp(), VirtualKey::Up, None},
        {EditorCommands::ScrollDown(), VirtualKey::Down, Ctrl},
        {EditorCommands::ScrollUp(), VirtualKey::Up, Ctrl},
        {EditorCommands::IncrementalSearch(), VirtualKey::I, Ctrl},
        {EditorCommands::ReverseIncrementalSearch(), VirtualKey::I, Ctrl | Shift},
        {EditorCommands::CodeBlockSelectionContract(), VirtualKey::Minus, Ctrl | Shift},
        {EditorCommands::CodeBlockSelectionExpand(), VirtualKey::Equal, Ctrl | Shift},
        {EditorCommands::CodeBlockSelectionContract(), VirtualKey::Subtract, Ctrl | Shift},
        {EditorCommands::CodeBlockSelectionExpand(), VirtualKey::Add, Ctrl | Shift},
        {EditorCommands::CollapseSelection(), VirtualKey::Escape, None},
        {EditorCommands::SelectAll(), VirtualKey::A, Ctrl},
        {EditorCommands::SelectBlockDown(), VirtualKey::Down, Alt | Shift},
        {EditorCommands::SelectBlockLeft(), VirtualKey::Left, Alt | Shift},
        {EditorCommands::SelectBlockRight(), VirtualKey::Right, Alt | Shift},
        {EditorCommands::SelectBlockToNextWord(), VirtualKey::Right, Ctrl | Alt | Shift},
        {EditorCommands::SelectBlockToPreviousWord(), VirtualKey::Left, Ctrl | Alt | Shift},
        {EditorCommands::SelectBlockUp(), VirtualKey::Up, Alt | Shift},
        {EditorCommands::SelectDown(), VirtualKey::Down, Shift},
        {EditorCommands::SelectLeft(), VirtualKey::Left, Shift},
        {EditorCommands::SelectPageDown(), VirtualKey::PageDown, Shift},
        {EditorCommands::SelectPageUp(), VirtualKey::PageUp, Shift},
        {EditorCommands::SelectRight(), VirtualKey::Right, Shift},
        {EditorCommands::SelectToDocumentEnd(), VirtualKey::End, Ctrl | Shift},
        {EditorCommands::SelectToDocumentStart(), VirtualKey::Home, Ctrl | Shift},
        {EditorCommands::SelectToLineEnd(), VirtualKey::End, Shift},
        {EditorCommands::SelectToLineStart(), VirtualKey::Home, Shift},
        {EditorCommands::SelectToMatchingBracket(), VirtualKey::RightBracket, Ctrl | Shift},
        {EditorCommands::SelectToNextWord(), VirtualKey::Right, Ctrl | Shift},
        {EditorCommands::SelectToPreviousWord(), VirtualKey::Left, Ctrl | Shift},
        {EditorCommands::SelectToVisibleBottom(), VirtualKey::PageDown, Ctrl | Shift},
        {EditorCommands::SelectToVisibleTop(), VirtualKey::PageUp, Ctrl | Shift},
        {EditorCommands::SelectUp(), VirtualKey::Up, Shift},
        {EditorCommands::SelectWord(), VirtualKey::W, Ctrl | Shift},
    };
    // Without the search keys, Ctrl+F, Ctrl+H and the F3 combinations stay unbound here.
    if (!hasSearchKeys) return bindings;
    // With F3 the modifiers add up: Shift turns the direction round and Ctrl takes the selected
    // text as what to search for. So Ctrl+Shift+F3 searches backwards for the selection.
    bindings.insert(bindings.end(), {{EditorCommands::Find(), VirtualKey::F, Ctrl},
                                     {EditorCommands::FindNext(), VirtualKey::F3, None},
                                     {EditorCommands::FindNextSelected(), VirtualKey::F3, Ctrl},
                                     {EditorCommands::FindPrevious(), VirtualKey::F3, Shift},
                                     {EditorCommands::FindPreviousSelected(), VirtualKey::F3, Ctrl | Shift},
                                     {EditorCommands::Replace(), VirtualKey::H, Ctrl}});
    return bindings;
}

}  // namespace veltramond::editor
