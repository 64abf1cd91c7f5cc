#pragma once

#include "editor/tests/typing_fixture.h"

namespace veltramond::languages {

/// What becomes of a text when somebody types into it. A caret is |, and "\n" is Enter.
inline std::u16string TypeInto(const base::Ref<text::SyntaxLanguage>& language, std::u16string text,
                               std::u16string_view typed) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetAutoConvertTabsToSpaces(true);
    editor.Document().SetLanguage(language);
    size_t caret = text.find(u'|');
    editor.Document().SetText(text.erase(caret, 1));
    editor.Selection().SetCaretOffset(static_cast<int32_t>(caret));
    for (char16_t character : typed) {
        if (character == u'\n') {
            editor.host.PressKey(platform::VirtualKey::Enter);
        } else {
            editor.host.Type({&character, 1});
        }
    }
    return editor.Text();
}

}  // namespace veltramond::languages
