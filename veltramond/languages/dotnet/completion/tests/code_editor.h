#pragma once

#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/languages/dotnet/dotnet_languages.h"

#include <algorithm>

namespace veltramond::languages::dotnet {

/// An editor for C# or VB, with one caret where the text has a |.
struct CodeEditor : editor::TypingFixture {
    explicit CodeEditor(std::u16string_view markedText, base::Ref<text::SyntaxLanguage> language = MakeCSharpLanguage())
        : TypingFixture(u"|") {
        Document().SetLanguage(language);
        SetCode(markedText);
    }
    void SetCode(std::u16string_view markedText) {
        // Brackets are code here.
        size_t caret = markedText.find(u'|');
        std::u16string text(markedText);
        Document().SetText(text.erase(caret, 1));
        Selection().SetCaretOffset(int32_t(caret));
    }
    /// The text with a | at the caret.
    std::string Code() {
        std::u16string text = Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline);
        return base::ToUtf8(text.insert(size_t(Selection().EndOffset()), u"|"));
    }
    void Type(std::u16string_view keys) {
        for (char16_t key : keys) {
            if (key == u'\n' || key == u'\t') {
                host.PressKey(key == u'\n' ? platform::VirtualKey::Enter : platform::VirtualKey::Tab);
            } else {
                host.Type({&key, 1});
            }
        }
    }

    void Ask() { View().ExecuteEditAction(*editor::EditorCommands::RequestVessimarCompletionSession()); }
    base::Ref<editor::CompletionSession> Completion() {
        return base::As<editor::CompletionSession>(
            corvanta->Vessimar().Sessions().Find(editor::VessimarSessionTypes::Completion));
    }
    const editor::CompletionItem* FindItem(std::u16string_view text) {
        auto session = Completion();
        if (!session) return nullptr;
        for (const auto& item : session->Items())
            if (item->Text() == text) return item.get();
        return nullptr;
    }
};

}  // namespace veltramond::languages::dotnet
