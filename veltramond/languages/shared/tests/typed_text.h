#pragma once

#include "veltramond/editor/tests/typing_fixture.h"

namespace veltramond::languages {

/// What becomes of a text when somebody types into it. A caret is |, "\n" is Enter, "\t" is Tab, "\b" is Backspace, ↶ undoes
/// and ↷ does it again.
inline std::u16string TypeInto(const base::Ref<text::SyntaxLanguage>& language, std::u16string text,
                               std::u16string_view typed) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetAutoConvertTabsToSpaces(true);
    editor.Document().SetLanguage(language);
    size_t caret = text.find(u'|');
    editor.Document().SetText(text.erase(caret, 1));
    editor.Selection().SetCaretOffset(static_cast<int32_t>(caret));
    for (char16_t character : typed) {
        if (character == u'\n' || character == u'\t' || character == u'\b') {
            editor.host.PressKey(character == u'\n'   ? platform::VirtualKey::Enter
                                 : character == u'\t' ? platform::VirtualKey::Tab
                                                      : platform::VirtualKey::Back);
        } else if (character == u'↶' || character == u'↷') {
            editor.host.PressKey(character == u'↶' ? platform::VirtualKey::Z : platform::VirtualKey::Y,
                                 platform::VirtualKeyModifiers::Control);
        } else {
            editor.host.Type({&character, 1});
        }
    }
    return editor.Text();
}

}  // namespace veltramond::languages
