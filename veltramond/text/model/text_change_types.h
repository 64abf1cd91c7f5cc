#pragma once

#include <string>
#include <string_view>

/// Every kind of text change that the system makes.
#define TEXT_CHANGE_TYPES(TYPE)     \
    TYPE(AutoComplete)              \
    TYPE(AutoCorrect)               \
    TYPE(AutoFormat)                \
    TYPE(AutoIndent)                \
    TYPE(AutoReplace)               \
    TYPE(Backspace)                 \
    TYPE(ChangeCase)                \
    TYPE(CommentLines)              \
    TYPE(ConvertSpacesToTabs)       \
    TYPE(ConvertTabsToSpaces)       \
    TYPE(Custom)                    \
    TYPE(Cut)                       \
    TYPE(Delete)                    \
    TYPE(DragAndDrop)               \
    TYPE(Duplicate)                 \
    TYPE(Enter)                     \
    TYPE(HeaderAndFooterChange)     \
    TYPE(Indent)                    \
    TYPE(InsertCodeSnippetTemplate) \
    TYPE(InsertFile)                \
    TYPE(MoveSelectedLinesDown)     \
    TYPE(MoveSelectedLinesUp)       \
    TYPE(OpenLine)                  \
    TYPE(Outdent)                   \
    TYPE(Paste)                     \
    TYPE(ReloadFile)                \
    TYPE(Replace)                   \
    TYPE(ReplaceAll)                \
    TYPE(SpellingChange)            \
    TYPE(TextReplacement)           \
    TYPE(ToggleCase)                \
    TYPE(TransposeCharacters)       \
    TYPE(TransposeLines)            \
    TYPE(TransposeWords)            \
    TYPE(TrimTrailingWhitespace)    \
    TYPE(Typing)                    \
    TYPE(UncommentLines)            \
    TYPE(UpdateCodeSnippetTemplateFields)

namespace veltramond::text {

/// What kind of edit a change is. There is one object per kind, alive as long as the process, and kinds are compared by it.
class TextChangeType {
public:
    /// The texts must live as long as the type. Without a description, the framework's text for the key is taken.
    constexpr explicit TextChangeType(std::u16string_view key, std::u16string_view description = {})
        : key(key), description(description) {}
    TextChangeType(const TextChangeType&) = delete;

    std::u16string_view Key() const { return key; }
    std::u16string Description() const;

    friend bool operator==(const TextChangeType& left, const TextChangeType& right) { return &left == &right; }

private:
    std::u16string_view key;
    std::u16string_view description;
};

/// The kinds that the system uses: `TextChangeTypes::Typing`.
class TextChangeTypes {
public:
#define TYPE(name) static constexpr TextChangeType name{u"" #name};
    TEXT_CHANGE_TYPES(TYPE)
#undef TYPE
};

}  // namespace veltramond::text
