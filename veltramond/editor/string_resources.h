/*
 * Holds the texts that the editor shows to its users, as lists that hand each name and its text to
 * a macro given as STRING. EDITOR_STRINGS passes that macro on to COMMAND_STRINGS, so menu texts,
 * messages and tool tips form one set, which is declared at the end. Numbers in braces mark where
 * arguments go, as in "Page {0} of {1}", and callers must supply them in that order. Each entry
 * but the last of a list needs its backslash, and a line comment inside a list would swallow the
 * entries after it. Tool tips that name keys must agree with the code that handles them, such as
 * SearchViewBase::ProcessAltKey.
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// What menus call the editor's commands.
#define COMMAND_STRINGS(STRING)                                                                                    \
    STRING(UICommandApplyDefaultOutliningExpansionText, u"Apply Default Outlining Expansion")                      \
    STRING(UICommandBackspaceText, u"Backspace")                                                                   \
    STRING(UICommandBackspaceToPreviousWordText, u"Backspace to Previous Word")                                    \
    STRING(UICommandCancelMacroRecordingText, u"Cancel Macro Recording")                                           \
    STRING(UICommandCapitalizeText, u"Capitalize")                                                                 \
    STRING(UICommandCodeBlockSelectionContractText, u"Contract Selection to Code Block")                           \
    STRING(UICommandCodeBlockSelectionExpandText, u"Expand Selection to Code Block")                               \
    STRING(UICommandCollapseSelectionText, u"Collapse Selection")                                                  \
    STRING(UICommandCollapseSelectionLeftText, u"Collapse Selection Left")                                         \
    STRING(UICommandCollapseSelectionRightText, u"Collapse Selection Right")                                       \
    STRING(UICommandCollapseToDefinitionsText, u"Collapse to Definitions")                                         \
    STRING(UICommandCommentLinesText, u"Comment Lines")                                                            \
    STRING(UICommandConvertSpacesToTabsText, u"Convert Spaces to Tabs")                                            \
    STRING(UICommandConvertTabsToSpacesText, u"Convert Tabs to Spaces")                                            \
    STRING(UICommandCopyAndAppendToClipboardText, u"Copy and Append")                                              \
    STRING(UICommandCopyToClipboardText, u"Copy")                                                                  \
    STRING(UICommandCutAndAppendToClipboardText, u"Cut and Append")                                                \
    STRING(UICommandCutLineToClipboardText, u"Cut Line")                                                           \
    STRING(UICommandCutToClipboardText, u"Cut")                                                                    \
    STRING(UICommandDeleteText, u"Delete")                                                                         \
    STRING(UICommandDeleteBlankLinesText, u"Delete Blank Lines")                                                   \
    STRING(UICommandDeleteHorizontalWhitespaceText, u"Delete Horizontal Whitespace")                               \
    STRING(UICommandDeleteLineText, u"Delete Line")                                                                \
    STRING(UICommandDeleteToLineEndText, u"Delete to Line End")                                                    \
    STRING(UICommandDeleteToLineStartText, u"Delete to Line Start")                                                \
    STRING(UICommandDeleteToNextWordText, u"Delete to Next Word")                                                  \
    STRING(UICommandDuplicateText, u"Duplicate")                                                                   \
    STRING(UICommandExpandAllOutliningText, u"Expand All Outlining")                                               \
    STRING(UICommandFindText, u"Find")                                                                             \
    STRING(UICommandFindNextText, u"Find Next")                                                                    \
    STRING(UICommandFindNextSelectedText, u"Find Next Selected")                                                   \
    STRING(UICommandFindPreviousText, u"Find Previous")                                                            \
    STRING(UICommandFindPreviousSelectedText, u"Find Previous Selected")                                           \
    STRING(UICommandFormatDocumentText, u"Format Document")                                                        \
    STRING(UICommandFormatSelectionText, u"Format Selection")                                                      \
    STRING(UICommandHideSelectionText, u"Hide Selection")                                                          \
    STRING(UICommandIncrementalSearchText, u"Incremental Search")                                                  \
    STRING(UICommandIndentText, u"Indent")                                                                         \
    STRING(UICommandInsertLineBreakText, u"Insert Line Break")                                                     \
    STRING(UICommandInsertTabStopOrIndentText, u"Insert Tab Stop")                                                 \
    STRING(UICommandMacroText, u"Macro")                                                                           \
    STRING(UICommandMakeLowercaseText, u"Make Lowercase")                                                          \
    STRING(UICommandMakeUppercaseText, u"Make Uppercase")                                                          \
    STRING(UICommandMoveDownText, u"Move Down")                                                                    \
    STRING(UICommandMoveLeftText, u"Move Left")                                                                    \
    STRING(UICommandMovePageDownText, u"Move Page Down")                                                           \
    STRING(UICommandMovePageUpText, u"Move Page Up")                                                               \
    STRING(UICommandMoveRightText, u"Move Right")                                                                  \
    STRING(UICommandMoveSelectedLinesDownText, u"Move Selected Lines Down")                                        \
    STRING(UICommandMoveSelectedLinesUpText, u"Move Selected Lines Up")                                            \
    STRING(UICommandMoveToDocumentEndText, u"Move to Document End")                                                \
    STRING(UICommandMoveToDocumentStartText, u"Move to Document Start")                                            \
    STRING(UICommandMoveToLineEndText, u"Move to Line End")                                                        \
    STRING(UICommandMoveToLineStartText, u"Move to Line Start")                                                    \
    STRING(UICommandMoveToLineStartAfterIndentationText, u"Move to Line Start After Indentation")                  \
    STRING(UICommandMoveToMatchingBracketText, u"Move to Matching Bracket")                                        \
    STRING(UICommandMoveToNextLineStartAfterIndentationText, u"Move to Next Line Start After Indentation")         \
    STRING(UICommandMoveToNextWordText, u"Move to Next Word")                                                      \
    STRING(UICommandMoveToPreviousLineStartAfterIndentationText, u"Move to Previous Line Start After Indentation") \
    STRING(UICommandMoveToPreviousWordText, u"Move to Previous Word")                                              \
    STRING(UICommandMoveToVisibleBottomText, u"Move to Visible Bottom")                                            \
    STRING(UICommandMoveToVisibleTopText, u"Move to Visible Top")                                                  \
    STRING(UICommandMoveUpText, u"Move Up")                                                                        \
    STRING(UICommandOpenLineAboveText, u"Open Line Above")                                                         \
    STRING(UICommandOpenLineBelowText, u"Open Line Below")                                                         \
    STRING(UICommandOutdentText, u"Outdent")                                                                       \
    STRING(UICommandPasteFromClipboardText, u"Paste")                                                              \
    STRING(UICommandPauseResumeMacroRecordingText, u"Pause or Resume Macro Recording")                             \
    STRING(UICommandRedoText, u"Redo")                                                                             \
    STRING(UICommandRemoveTabStopOrOutdentText, u"Remove Tab Stop")                                                \
    STRING(UICommandReplaceText, u"Replace")                                                                       \
    STRING(UICommandRequestVessimarAutoCompleteText, u"Complete Word")                                             \
    STRING(UICommandRequestVessimarCompletionSessionText, u"List Members")                                         \
    STRING(UICommandRequestVessimarInsertSnippetSessionText, u"Insert Snippet")                                    \
    STRING(UICommandRequestVessimarParameterInfoSessionText, u"Parameter Info")                                    \
    STRING(UICommandRequestVessimarQuickInfoSessionText, u"Quick Info")                                            \
    STRING(UICommandRequestVessimarSurroundWithSessionText, u"Surround With")                                      \
    STRING(UICommandResetZoomLevelText, u"Reset Zoom Level")                                                       \
    STRING(UICommandReverseIncrementalSearchText, u"Reverse Incremental Search")                                   \
    STRING(UICommandRunMacroText, u"Run Macro")                                                                    \
    STRING(UICommandScrollDownText, u"Scroll Down")                                                                \
    STRING(UICommandScrollLeftText, u"Scroll Left")                                                                \
    STRING(UICommandScrollLineToVisibleBottomText, u"Scroll Line to Visible Bottom")                               \
    STRING(UICommandScrollLineToVisibleMiddleText, u"Scroll Line to Visible Middle")                               \
    STRING(UICommandScrollLineToVisibleTopText, u"Scroll Line to Visible Top")                                     \
    STRING(UICommandScrollPageDownText, u"Scroll Page Down")                                                       \
    STRING(UICommandScrollPageUpText, u"Scroll Page Up")                                                           \
    STRING(UICommandScrollRightText, u"Scroll Right")                                                              \
    STRING(UICommandScrollToDocumentEndText, u"Scroll to Document End")                                            \
    STRING(UICommandScrollToDocumentStartText, u"Scroll to Document Start")                                        \
    STRING(UICommandScrollUpText, u"Scroll Up")                                                                    \
    STRING(UICommandSelectAllText, u"Select All")                                                                  \
    STRING(UICommandSelectBlockDownText, u"Select Block Down")                                                     \
    STRING(UICommandSelectBlockLeftText, u"Select Block Left")                                                     \
    STRING(UICommandSelectBlockRightText, u"Select Block Right")                                                   \
    STRING(UICommandSelectBlockToNextWordText, u"Select Block to Next Word")                                       \
    STRING(UICommandSelectBlockToPreviousWordText, u"Select Block to Previous Word")                               \
    STRING(UICommandSelectBlockUpText, u"Select Block Up")                                                         \
    STRING(UICommandSelectDownText, u"Select Down")                                                                \
    STRING(UICommandSelectLeftText, u"Select Left")                                                                \
    STRING(UICommandSelectPageDownText, u"Select Page Down")                                                       \
    STRING(UICommandSelectPageUpText, u"Select Page Up")                                                           \
    STRING(UICommandSelectRightText, u"Select Right")                                                              \
    STRING(UICommandSelectToDocumentEndText, u"Select to Document End")                                            \
    STRING(UICommandSelectToDocumentStartText, u"Select to Document Start")                                        \
    STRING(UICommandSelectToLineEndText, u"Select to Line End")                                                    \
    STRING(UICommandSelectToLineStartText, u"Select to Line Start")                                                \
    STRING(UICommandSelectToLineStartAfterIndentationText, u"Select to Line Start After Indentation")              \
    STRING(UICommandSelectToMatchingBracketText, u"Select to Matching Bracket")                                    \
    STRING(UICommandSelectToNextWordText, u"Select to Next Word")                                                  \
    STRING(UICommandSelectToPreviousWordText, u"Select to Previous Word")                                          \
    STRING(UICommandSelectToVisibleBottomText, u"Select to Visible Bottom")                                        \
    STRING(UICommandSelectToVisibleTopText, u"Select to Visible Top")                                              \
    STRING(UICommandSelectUpText, u"Select Up")                                                                    \
    STRING(UICommandSelectWordText, u"Select Word")                                                                \
    STRING(UICommandStartAutomaticOutliningText, u"Start Automatic Outlining")                                     \
    STRING(UICommandStopHidingCurrentText, u"Stop Hiding Current")                                                 \
    STRING(UICommandStopOutliningText, u"Stop Outlining")                                                          \
    STRING(UICommandTabifySelectedLinesText, u"Tabify Selected Lines")                                             \
    STRING(UICommandToggleAllOutliningExpansionText, u"Toggle All Outlining Expansion")                            \
    STRING(UICommandToggleCharacterCasingText, u"Toggle Letter Case")                                              \
    STRING(UICommandToggleMacroRecordingText, u"Start or Stop Macro Recording")                                    \
    STRING(UICommandToggleOutliningExpansionText, u"Toggle Outlining Expansion")                                   \
    STRING(UICommandToggleOverwriteModeText, u"Toggle Overwrite Mode")                                             \
    STRING(UICommandTransposeCharactersText, u"Transpose Characters")                                              \
    STRING(UICommandTransposeLinesText, u"Transpose Lines")                                                        \
    STRING(UICommandTransposeWordsText, u"Transpose Words")                                                        \
    STRING(UICommandTrimAllTrailingWhitespaceText, u"Trim All Trailing Whitespace")                                \
    STRING(UICommandTrimTrailingWhitespaceText, u"Trim Trailing Whitespace")                                       \
    STRING(UICommandUncommentLinesText, u"Uncomment Lines")                                                        \
    STRING(UICommandUndoText, u"Undo")                                                                             \
    STRING(UICommandUntabifySelectedLinesText, u"Untabify Selected Lines")                                         \
    STRING(UICommandZoomInText, u"Zoom In")                                                                        \
    STRING(UICommandZoomOutText, u"Zoom Out")

/// The texts of the editor.
#define EDITOR_STRINGS(STRING)                                                                        \
    COMMAND_STRINGS(STRING)                                                                           \
    STRING(ExEditActionCannotRecord, u"The action cannot be recorded.")                               \
    STRING(ExInvalidLanguageDefinitionStream, u"The language definition cannot be read. {0}")         \
    STRING(ExInvalidSelectionMode, u"A selection is either a continuous stream or a block.")          \
    STRING(ExNoAllTabFilter, u"Tabs need one filter that shows everything.")                          \
    STRING(ExNoOutliningSourceDefinitionReturned, u"The outlining source told no node definition.")   \
    STRING(ExOneAllTabFilter, u"Only one tab can show everything.")                                   \
    STRING(ExSessionAlreadyOpen, u"The session is open already.")                                     \
    STRING(ExTextChangedWhileSearching, u"The text has changed meanwhile. Nothing was replaced.")     \
    STRING(ExValueGreaterThanZero, u"The value must be greater than zero.")                           \
    STRING(UIAmbientHighlightingStyleRegistryDescription, u"Text Editor")                             \
    STRING(UIClassificationTypeBreakpointDisabled, u"Breakpoint (Disabled)")                          \
    STRING(UIClassificationTypeBreakpointEnabled, u"Breakpoint (Enabled)")                            \
    STRING(UIClassificationTypeCodeSnippetDependentField, u"Code Snippet Dependent Field")            \
    STRING(UIClassificationTypeCodeSnippetField, u"Code Snippet Field")                               \
    STRING(UIClassificationTypeCollapsedText, u"Collapsed Text")                                      \
    STRING(UIClassificationTypeCollapsibleRegion, u"Collapsible Region")                              \
    STRING(UIClassificationTypeCurrentLine, u"Current Line")                                          \
    STRING(UIClassificationTypeCurrentStatement, u"Current Statement")                                \
    STRING(UIClassificationTypeDelimiterMatching, u"Delimiter Matching")                              \
    STRING(UIClassificationTypeFindMatchHighlight, u"Find Match Highlight")                           \
    STRING(UIClassificationTypeFindScopeHighlight, u"Find Scope Highlight")                           \
    STRING(UIClassificationTypeInactiveSelectedText, u"Inactive Selected Text")                       \
    STRING(UIClassificationTypeIndentationGuides, u"Indentation Guides")                              \
    STRING(UIClassificationTypeIndicatorMargin, u"Indicator Margin")                                  \
    STRING(UIClassificationTypeLineNumbers, u"Line Numbers")                                          \
    STRING(UIClassificationTypeOutliningMarginSquare, u"Outlining Margin Square")                     \
    STRING(UIClassificationTypeOutliningMarginVerticalRule, u"Outlining Margin Vertical Rule")        \
    STRING(UIClassificationTypePlainText, u"Plain Text")                                              \
    STRING(UIClassificationTypeRevertedChangesMark, u"Reverted Changes Mark")                         \
    STRING(UIClassificationTypeSavedChangesMark, u"Saved Changes Mark")                               \
    STRING(UIClassificationTypeSelectedText, u"Selected Text")                                        \
    STRING(UIClassificationTypeUnsavedChangesMark, u"Unsaved Changes Mark")                           \
    STRING(UIClassificationTypeVisibleWhitespace, u"Visible Whitespace")                              \
    STRING(UIMenuItemCopyText, u"_Copy")                                                              \
    STRING(UIMenuItemCutText, u"Cu_t")                                                                \
    STRING(UIMenuItemDeleteText, u"_Delete")                                                          \
    STRING(UIMenuItemPasteText, u"_Paste")                                                            \
    STRING(UIMenuItemRedoText, u"_Redo")                                                              \
    STRING(UIMenuItemSelectAllText, u"Select _All")                                                   \
    STRING(UIMenuItemUndoText, u"_Undo")                                                              \
    STRING(UIPrinterPageNumberAndCountText, u"Page {0} of {1}")                                       \
    STRING(UISearchOverlayPaneCloseButtonToolTip, u"Close (Esc)")                                     \
    STRING(UISearchOverlayPaneFindAllButtonToolTip, u"Find all")                                      \
    STRING(UISearchOverlayPaneFindNextButtonToolTip, u"Find next ({0})")                              \
    STRING(UISearchOverlayPaneFindDownButtonToolTip, u"Find next (Enter)")                            \
    STRING(UISearchOverlayPaneFindUpButtonToolTip, u"Find previous (Shift+Enter)")                    \
    STRING(UISearchOverlayPaneFindWhatTextBoxPlaceholderText, u"Find")                                \
    STRING(UISearchOverlayPaneMatchCaseButtonToolTip, u"Match case (Alt+C)")                          \
    STRING(UISearchOverlayPaneMatchWholeWordButtonToolTip, u"Match whole word (Alt+W)")               \
    STRING(UISearchOverlayPaneNoResultsText, u"No results")                                           \
    STRING(UISearchOverlayPaneReplaceAllButtonText, u"Replace all")                                   \
    STRING(UISearchOverlayPaneReplaceAllButtonToolTip, u"Replace all (Alt+A)")                        \
    STRING(UISearchOverlayPaneReplaceNextButtonText, u"Replace next")                                 \
    STRING(UISearchOverlayPaneReplaceNextButtonToolTip, u"Replace next (Alt+R)")                      \
    STRING(UISearchOverlayPaneReplaceWithTextBoxPlaceholderText, u"Replace with")                     \
    STRING(UISearchOverlayPaneSearchScopeButtonToolTip, u"Find in selection")                         \
    STRING(UISearchOverlayPaneToggleReplaceButtonText, u"Replace")                                    \
    STRING(UISearchOverlayPaneToggleReplaceButtonToolTip, u"Show or hide replacing")                  \
    STRING(UISearchOverlayPaneUseRegularExpressionsButtonToolTip, u"Use regular expressions (Alt+E)") \
    STRING(UIVessimarCodeSnippetSelectorInsertSnippetText, u"Insert Snippet:")                        \
    STRING(UIVessimarCodeSnippetSelectorSurroundWithText, u"Surround With:")                          \
    STRING(UIVessimarCompletionListNoItemsText, u"No suggestions")                                    \
    STRING(UIVessimarParameterInfoSelectionText, u"{0} of {1}")                                       \
    STRING(UIVessimarPopupContentCodeSnippetShortcutPrefix, u"Shortcut:")

namespace veltramond::editor {

// The list is passed by its name alone, without parentheses, so the preprocessor leaves it
// unexpanded until DECLARE_STRINGS applies it to a macro of its own. A new text therefore needs
// just an entry in one of the lists above. It stands inside the namespace because the editor's
// code uses the names from there: SearchViewBase asks SR::GetString for
// SRName::UISearchOverlayPaneFindNextButtonToolTip with the argument "F3", and the entry "Find
// next ({0})" becomes "Find next (F3)". Renaming an entry means changing such uses too, while
// changing its text does not, as long as the numbered places stay the same.
DECLARE_STRINGS(EDITOR_STRINGS)

}  // namespace veltramond::editor
