/*
 * Lists the framework's texts once, as pairs of a key and a UTF-16 literal, and hands the list to
 * a macro that turns it into declarations. TEXT_STRINGS takes the name of another macro and
 * applies it to one pair after the other, so code for all texts can be produced from this single
 * list. An entry is added here and nowhere else in the list's users. Some texts hold numbered
 * places such as {0} and {1}; whoever uses such a text has to supply values in that order. Each
 * line of the list but the last ends in a backslash, which keeps it one macro definition.
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// Every text of the framework that a person may read, by key. `Ex` texts are messages of exceptions, `UI` texts are shown.
#define TEXT_STRINGS(STRING)                                                                                         \
    STRING(ExAutoCorrectNotPermittedWithRegex, u"Patterns that are regular expressions cannot correct letter case.") \
    STRING(ExEnumerationEnded, u"The enumeration has ended.")                                                        \
    STRING(ExEnumerationNotStarted, u"The enumeration has not started.")                                             \
    STRING(ExIntervalsDoNotIntersect, u"The intervals do not intersect.")                                            \
    STRING(ExInvalidDynamicLexicalMacroRegex, u"The pattern of the macro \"{0}\" is not valid: {1}")                 \
    STRING(ExInvalidDynamicLexerLexicalStateType, u"The lexical state is not one of a dynamic lexer.")               \
    STRING(ExInvalidDynamicLexicalPatternGroupLookAheadRegex,                                                        \
           u"The look-ahead pattern of the group \"{0}\" is not valid: {1}")                                         \
    STRING(ExInvalidDynamicLexicalPatternGroupLookBehindRegex,                                                       \
           u"The look-behind pattern of the group \"{0}\" is not valid: {1}")                                        \
    STRING(ExInvalidDynamicLexicalPatternGroupRegex, u"The group \"{0}\" has a pattern that is not valid: {1}")      \
    STRING(ExInvalidEncodedCharacter, u"The encoded character is not valid.")                                        \
    STRING(ExInvalidMacroKey, u"There is no macro with the key \"{0}\".")                                            \
    STRING(ExInvalidOffsetLength, u"The offset and length do not lie inside the text.")                              \
    STRING(ExInvalidParameterType, u"The argument is not of a type that can be used here.")                          \
    STRING(ExInvalidRegexNodeType, u"The pattern holds an unknown kind of node.")                                    \
    STRING(ExInvalidRegexOpCode, u"The pattern program holds an unknown instruction.")                               \
    STRING(ExInvalidUnicodeCategoryName, u"\"{0}\" is not a Unicode category.")                                      \
    STRING(ExInvalidWalkerTreeStateMovingToNextLeaf, u"The text cannot be read further forward.")                    \
    STRING(ExInvalidWalkerTreeStateMovingToPreviousLeaf, u"The text cannot be read further back.")                   \
    STRING(ExNoDefaultLexicalState, u"The lexer has no default lexical state.")                                      \
    STRING(ExNoFindText, u"There is no text to find.")                                                               \
    STRING(ExNoMergableLexer, u"The document's language has no mergable lexer.")                                     \
    STRING(ExNoMergableToken, u"The lexer {0} did not create a token.")                                              \
    STRING(ExParseRequestNoParser, u"The parse request has no parser.")                                              \
    STRING(ExReaderClosed, u"The reader is closed.")                                                                 \
    STRING(ExReadOnlyCollection, u"The collection is read-only.")                                                    \
    STRING(ExRegexParserBackwardRange, u"A range begins behind its end.")                                            \
    STRING(ExRegexParserEmptyQuotedString, u"A quoted text is empty.")                                               \
    STRING(ExRegexParserInvalidRangeCharacter, u"A repetition count holds something other than digits.")             \
    STRING(ExRegexParserInvalidSubstitutionGroupNumber, u"The group number of a substitution is not valid.")         \
    STRING(ExRegexParserNoLeftExpressionForBarOperand, u"There is nothing to the left of a bar.")                    \
    STRING(ExRegexParserNoRangeMinimum, u"A repetition count has no minimum.")                                       \
    STRING(ExRegexParserNoRegularExpression, u"The pattern is empty.")                                               \
    STRING(ExRegexParserOpenCurlyBraceExpected, u"An opening curly brace is missing.")                               \
    STRING(ExRegexParserUnexpectedCharClassEnd, u"A character class is not closed.")                                 \
    STRING(ExRegexParserUnexpectedGroupingConstructEnd, u"A group is not closed.")                                   \
    STRING(ExRegexParserUnexpectedLookBehindConstructEnd, u"A look-behind is not closed.")                           \
    STRING(ExRegexParserUnexpectedMacroReferenceEnd, u"A macro reference is not closed.")                            \
    STRING(ExRegexParserUnexpectedQuotedStringEnd, u"A quoted text is not closed.")                                  \
    STRING(ExRegexParserUnexpectedRangeEnd, u"A repetition count is not closed.")                                    \
    STRING(ExRegexParserUnknownGroupingConstruct, u"The kind of a group is not known.")                              \
    STRING(ExRegexPatternTooLarge, u"The pattern is too large.")                                                     \
    STRING(ExRegexSearchLacks, u"Regular expressions have no \"{0}\" here.")                                         \
    STRING(ExRegexTooManySteps, u"The pattern fits this text in too many ways. Make it more precise.")               \
    STRING(ExStartOffsetNotInSearchRange, u"The search starts outside the range to be searched.")                    \
    STRING(ExTabSizeMinimum, u"The tab size must be at least 1.")                                                    \
    STRING(ExTaggerConstructorNotFound, u"The tagger {0} cannot be made from a document.")                           \
    STRING(ExTaggerConstructorUnableToLoad, u"The constructors of the tagger {0} cannot be examined.")               \
    STRING(ExTextChangeOffsetDeltaSequentialOnlyInvalidOperation,                                                    \
           u"A change with sequential offsets takes its operations in ascending order.")                             \
    STRING(ExTextChangeOperationRequired, u"The change holds an operation of an unknown kind.")                      \
    STRING(ExTextChangeRequiresOneOperation, u"The change must hold at least one operation.")                        \
    STRING(ExTextSnapshotRangeDeleted, u"The range belongs to no snapshot or was deleted.")                          \
    STRING(ExTextSnapshotRangeSnapshotMismatch, u"The ranges do not all belong to the same snapshot.")               \
    STRING(ExTextSnapshotRequiresCodeDocument, u"The snapshot does not belong to a code document.")                  \
    STRING(ExTextSnapshotRequiresTextDocumentBase, u"The snapshot does not belong to a text document.")              \
    STRING(ExTextVersionDocumentMismatch, u"The two text versions belong to different documents.")                   \
    STRING(UIClassificationTypeComment, u"Comment")                                                                  \
    STRING(UIClassificationTypeCompilerError, u"Compiler Error")                                                     \
    STRING(UIClassificationTypeIdentifier, u"Identifier")                                                            \
    STRING(UIClassificationTypeNumber, u"Number")                                                                    \
    STRING(UIClassificationTypeKeyword, u"Keyword")                                                                  \
    STRING(UIClassificationTypeOtherError, u"Other Error")                                                           \
    STRING(UIClassificationTypePreprocessorKeyword, u"Preprocessor Keyword")                                         \
    STRING(UIClassificationTypeReadOnlyRegion, u"Read-Only Region")                                                  \
    STRING(UIClassificationTypeString, u"String")                                                                    \
    STRING(UIClassificationTypeSyntaxError, u"Syntax Error")                                                         \
    STRING(UIClassificationTypeWarning, u"Warning")                                                                  \
    STRING(UILanguageKeyPlainText, u"Plain Text")                                                                    \
    STRING(UISearchOperationTypeFindAll, u"Find All")                                                                \
    STRING(UISearchOperationTypeFindNext, u"Find Next")                                                              \
    STRING(UISearchOperationTypeReplaceAll, u"Replace All")                                                          \
    STRING(UISearchOperationTypeReplaceNext, u"Replace Next")                                                        \
    STRING(UISearchPatternProviderAcronym, u"Acronym")                                                               \
    STRING(UISearchPatternProviderNormal, u"Normal")                                                                 \
    STRING(UISearchPatternProviderRegularExpression, u"Regular Expression")                                          \
    STRING(UISearchPatternProviderShorthand, u"Shorthand")                                                           \
    STRING(UISearchPatternProviderWildcard, u"Wildcard")                                                             \
    STRING(UISearchResultWrapped, u"Wrapped")                                                                        \
    STRING(UITextChangeTypeAutoComplete, u"Auto-Complete")                                                           \
    STRING(UITextChangeTypeAutoCorrect, u"Auto-Correct")                                                             \
    STRING(UITextChangeTypeAutoFormat, u"Auto-Format")                                                               \
    STRING(UITextChangeTypeAutoIndent, u"Auto-Indent")                                                               \
    STRING(UITextChangeTypeAutoReplace, u"Auto-Replace")                                                             \
    STRING(UITextChangeTypeBackspace, u"Backspace")                                                                  \
    STRING(UITextChangeTypeChangeCase, u"Change Case")                                                               \
    STRING(UITextChangeTypeCommentLines, u"Comment Lines")                                                           \
    STRING(UITextChangeTypeConvertSpacesToTabs, u"Convert Spaces to Tabs")                                           \
    STRING(UITextChangeTypeConvertTabsToSpaces, u"Convert Tabs to Spaces")                                           \
    STRING(UITextChangeTypeCustom, u"Change Text")                                                                   \
    STRING(UITextChangeTypeCut, u"Cut")                                                                              \
    STRING(UITextChangeTypeDelete, u"Delete")                                                                        \
    STRING(UITextChangeTypeDragAndDrop, u"Drag and Drop")                                                            \
    STRING(UITextChangeTypeDuplicate, u"Duplicate")                                                                  \
    STRING(UITextChangeTypeEnter, u"Enter")                                                                          \
    STRING(UITextChangeTypeHeaderAndFooterChange, u"Change Header and Footer")                                       \
    STRING(UITextChangeTypeIndent, u"Indent")                                                                        \
    STRING(UITextChangeTypeInsertCodeSnippetTemplate, u"Insert Code Snippet")                                        \
    STRING(UITextChangeTypeInsertFile, u"Insert File")                                                               \
    STRING(UITextChangeTypeMoveSelectedLinesDown, u"Move Lines Down")                                                \
    STRING(UITextChangeTypeMoveSelectedLinesUp, u"Move Lines Up")                                                    \
    STRING(UITextChangeTypeOpenLine, u"Open Line")                                                                   \
    STRING(UITextChangeTypeOutdent, u"Outdent")                                                                      \
    STRING(UITextChangeTypePaste, u"Paste")                                                                          \
    STRING(UITextChangeTypeReloadFile, u"Reload File")                                                               \
    STRING(UITextChangeTypeReplace, u"Replace")                                                                      \
    STRING(UITextChangeTypeReplaceAll, u"Replace All")                                                               \
    STRING(UITextChangeTypeSpellingChange, u"Correct Spelling")                                                      \
    STRING(UITextChangeTypeTextReplacement, u"Replace Text")                                                         \
    STRING(UITextChangeTypeToggleCase, u"Toggle Case")                                                               \
    STRING(UITextChangeTypeTransposeCharacters, u"Transpose Characters")                                             \
    STRING(UITextChangeTypeTransposeLines, u"Transpose Lines")                                                       \
    STRING(UITextChangeTypeTransposeWords, u"Transpose Words")                                                       \
    STRING(UITextChangeTypeTrimTrailingWhitespace, u"Trim Trailing White Space")                                     \
    STRING(UITextChangeTypeTyping, u"Typing")                                                                        \
    STRING(UITextChangeTypeUncommentLines, u"Uncomment Lines")                                                       \
    STRING(UITextChangeTypeUpdateCodeSnippetTemplateFields, u"Update Code Snippet Fields")                           \
    STRING(UITextStatisticAverageLettersPerWord, u"Average letters per word")                                        \
    STRING(UITextStatisticAverageSyllablesPerWord, u"Average syllables per word")                                    \
    STRING(UITextStatisticAverageWordsPerSentence, u"Average words per sentence")                                    \
    STRING(UITextStatisticCharacters, u"Characters")                                                                 \
    STRING(UITextStatisticConsonants, u"Consonants")                                                                 \
    STRING(UITextStatisticFleschKincaidGradeLevel, u"Flesch-Kincaid grade level")                                    \
    STRING(UITextStatisticFleschReadingEaseScore, u"Flesch reading ease score")                                      \
    STRING(UITextStatisticLetters, u"Letters")                                                                       \
    STRING(UITextStatisticLines, u"Lines")                                                                           \
    STRING(UITextStatisticNonWhitespaceCharacters, u"Characters without white space")                                \
    STRING(UITextStatisticNonWhitespaceLines, u"Lines with text")                                                    \
    STRING(UITextStatisticSentences, u"Sentences")                                                                   \
    STRING(UITextStatisticSyllables, u"Syllables")                                                                   \
    STRING(UITextStatisticVowels, u"Vowels")                                                                         \
    STRING(UITextStatisticWords, u"Words")

namespace veltramond::text {

// The list is passed by its bare name. A function-like macro without parentheses behind it is not
// expanded, so DECLARE_STRINGS receives TEXT_STRINGS itself and can apply it to a macro of its
// own. The line stands inside the namespace so that the keys are declared in veltramond::text. A
// line comment put between the entries above would swallow all entries after it, because the
// backslashes join the lines before comments are removed.
DECLARE_STRINGS(TEXT_STRINGS)

}  // namespace veltramond::text
