/*
 * Gives each listed editor action one shared command object, reached through a static method with
 * the action's name. Two macro lists hold the names, and whoever expands a list passes a macro
 * that says what to make of each name: a declaration here, a definition or a loop element in the
 * implementation. Declarations and definitions therefore cannot drift apart. The list in which a
 * name stands decides whether its command is notified when the document becomes editable or stops
 * being so. The class keeps no fields; each command object lives in a static variable inside its
 * accessor.
 */
#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

/// The commands that change text, in alphabetical order. They depend on whether the document can be edited.
#define TEXT_CHANGE_COMMANDS(COMMAND)            \
    COMMAND(Backspace)                           \
    COMMAND(BackspaceToPreviousWord)             \
    COMMAND(Capitalize)                          \
    COMMAND(CommentLines)                        \
    COMMAND(ConvertSpacesToTabs)                 \
    COMMAND(ConvertTabsToSpaces)                 \
    COMMAND(CutAndAppendToClipboard)             \
    COMMAND(CutLineToClipboard)                  \
    COMMAND(CutToClipboard)                      \
    COMMAND(Delete)                              \
    COMMAND(DeleteBlankLines)                    \
    COMMAND(DeleteHorizontalWhitespace)          \
    COMMAND(DeleteLine)                          \
    COMMAND(DeleteToLineEnd)                     \
    COMMAND(DeleteToLineStart)                   \
    COMMAND(DeleteToNextWord)                    \
    COMMAND(Duplicate)                           \
    COMMAND(FormatDocument)                      \
    COMMAND(FormatSelection)                     \
    COMMAND(Indent)                              \
    COMMAND(MakeLowercase)                       \
    COMMAND(MakeUppercase)                       \
    COMMAND(MoveSelectedLinesDown)               \
    COMMAND(MoveSelectedLinesUp)                 \
    COMMAND(OpenLineAbove)                       \
    COMMAND(OpenLineBelow)                       \
    COMMAND(Outdent)                             \
    COMMAND(PasteFromClipboard)                  \
    COMMAND(Redo)                                \
    COMMAND(RequestVessimarAutoComplete)         \
    COMMAND(RequestVessimarCompletionSession)    \
    COMMAND(RequestVessimarInsertSnippetSession) \
    COMMAND(RequestVessimarSurroundWithSession)  \
    COMMAND(TabifySelectedLines)                 \
    COMMAND(ToggleCharacterCasing)               \
    COMMAND(TransposeCharacters)                 \
    COMMAND(TransposeLines)                      \
    COMMAND(TransposeWords)                      \
    COMMAND(TrimAllTrailingWhitespace)           \
    COMMAND(TrimTrailingWhitespace)              \
    COMMAND(UncommentLines)                      \
    COMMAND(Undo)                                \
    COMMAND(UntabifySelectedLines)

// The commands that `RaiseCanExecuteChangedForAllTextChangeCommands` leaves alone, also in
// alphabetical order. A name belongs in exactly one of the two lists: in both, the class would
// declare the same method twice and not compile. Moving a name between the lists changes nothing
// about its accessor, only whether it takes part in that notification. Each entry but the last
// ends in a backslash, because the whole list is a single macro line. A line comment between the
// entries would swallow all that follow it, since lines are joined before comments are removed.
#define OTHER_COMMANDS(COMMAND)                      \
    COMMAND(ApplyDefaultOutliningExpansion)          \
    COMMAND(CancelMacroRecording)                    \
    COMMAND(CodeBlockSelectionContract)              \
    COMMAND(CodeBlockSelectionExpand)                \
    COMMAND(CollapseSelection)                       \
    COMMAND(CollapseSelectionLeft)                   \
    COMMAND(CollapseSelectionRight)                  \
    COMMAND(CollapseToDefinitions)                   \
    COMMAND(CopyAndAppendToClipboard)                \
    COMMAND(CopyToClipboard)                         \
    COMMAND(ExpandAllOutlining)                      \
    COMMAND(Find)                                    \
    COMMAND(FindNext)                                \
    COMMAND(FindNextSelected)                        \
    COMMAND(FindPrevious)                            \
    COMMAND(FindPreviousSelected)                    \
    COMMAND(HideSelection)                           \
    COMMAND(IncrementalSearch)                       \
    COMMAND(InsertLineBreak)                         \
    COMMAND(InsertTabStopOrIndent)                   \
    COMMAND(MoveDown)                                \
    COMMAND(MoveLeft)                                \
    COMMAND(MovePageDown)                            \
    COMMAND(MovePageUp)                              \
    COMMAND(MoveRight)                               \
    COMMAND(MoveToDocumentEnd)                       \
    COMMAND(MoveToDocumentStart)                     \
    COMMAND(MoveToLineEnd)                           \
    COMMAND(MoveToLineStart)                         \
    COMMAND(MoveToLineStartAfterIndentation)         \
    COMMAND(MoveToMatchingBracket)                   \
    COMMAND(MoveToNextLineStartAfterIndentation)     \
    COMMAND(MoveToNextWord)                          \
    COMMAND(MoveToPreviousLineStartAfterIndentation) \
    COMMAND(MoveToPreviousWord)                      \
    COMMAND(MoveToVisibleBottom)                     \
    COMMAND(MoveToVisibleTop)                        \
    COMMAND(MoveUp)                                  \
    COMMAND(PauseResumeMacroRecording)               \
    COMMAND(RemoveTabStopOrOutdent)                  \
    COMMAND(Replace)                                 \
    COMMAND(RequestVessimarParameterInfoSession)     \
    COMMAND(RequestVessimarQuickInfoSession)         \
    COMMAND(ResetZoomLevel)                          \
    COMMAND(ReverseIncrementalSearch)                \
    COMMAND(RunMacro)                                \
    COMMAND(ScrollDown)                              \
    COMMAND(ScrollLeft)                              \
    COMMAND(ScrollLineToVisibleBottom)               \
    COMMAND(ScrollLineToVisibleMiddle)               \
    COMMAND(ScrollLineToVisibleTop)                  \
    COMMAND(ScrollPageDown)                          \
    COMMAND(ScrollPageUp)                            \
    COMMAND(ScrollRight)                             \
    COMMAND(ScrollToDocumentEnd)                     \
    COMMAND(ScrollToDocumentStart)                   \
    COMMAND(ScrollUp)                                \
    COMMAND(SelectAll)                               \
    COMMAND(SelectBlockDown)                         \
    COMMAND(SelectBlockLeft)                         \
    COMMAND(SelectBlockRight)                        \
    COMMAND(SelectBlockToNextWord)                   \
    COMMAND(SelectBlockToPreviousWord)               \
    COMMAND(SelectBlockUp)                           \
    COMMAND(SelectDown)                              \
    COMMAND(SelectLeft)                              \
    COMMAND(SelectPageDown)                          \
    COMMAND(SelectPageUp)                            \
    COMMAND(SelectRight)                             \
    COMMAND(SelectToDocumentEnd)                     \
    COMMAND(SelectToDocumentStart)                   \
    COMMAND(SelectToLineEnd)                         \
    COMMAND(SelectToLineStart)                       \
    COMMAND(SelectToLineStartAfterIndentation)       \
    COMMAND(SelectToMatchingBracket)                 \
    COMMAND(SelectToNextWord)                        \
    COMMAND(SelectToPreviousWord)                    \
    COMMAND(SelectToVisibleBottom)                   \
    COMMAND(SelectToVisibleTop)                      \
    COMMAND(SelectUp)                                \
    COMMAND(SelectWord)                              \
    COMMAND(StartAutomaticOutlining)                 \
    COMMAND(StopHidingCurrent)                       \
    COMMAND(StopOutlining)                           \
    COMMAND(ToggleAllOutliningExpansion)             \
    COMMAND(ToggleMacroRecording)                    \
    COMMAND(ToggleOutliningExpansion)                \
    COMMAND(ToggleOverwriteMode)                     \
    COMMAND(ZoomIn)                                  \
    COMMAND(ZoomOut)

namespace veltramond::editor {

/// The shared object of each action, for key bindings and menus: `EditorCommands::Undo()`.
class EditorCommands {
public:
// Turns `COMMAND(Undo)` into `static const Ref<EditActionBase>& Undo();`. The semicolon is part of
// the macro because the lists put nothing between their entries. The return type is the base class
// for every command, so users of this header need none of the concrete action classes, and the
// headers that declare them are included only by the implementation. The macro is undefined right
// after the lists, which keeps the short name from leaking into files that include this one and
// lets the implementation give it another meaning.
#define COMMAND(Name) static const Ref<EditActionBase>& Name();
    // To add a command, say `SortLines`, put `COMMAND(SortLines)` in one of the lists and write a
    // class `SortLinesAction` that derives from `EditActionBase` and can be made without
    // arguments; the accessor then appears by itself. The suffix is pasted on by the
    // implementation, so the list must hold the name without it. Removing or renaming an entry
    // removes or renames a public method here, and with it every call such as
    // `EditorCommands::SortLines()`. The order of the entries sets the order of declarations and,
    // for the first list, the order of notification.
    TEXT_CHANGE_COMMANDS(COMMAND)
    OTHER_COMMANDS(COMMAND)
#undef COMMAND

    /// The document can be edited now, or no longer.
    static void RaiseCanExecuteChangedForAllTextChangeCommands();
};

}  // namespace veltramond::editor
