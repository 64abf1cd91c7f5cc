/*
 * Starts snippet sessions in three ways: for a snippet already known, through a choice from the
 * folder tree, or from a shortcut followed by Tab. The first and the last lead straight to a
 * template session, the choice goes through a selection session. The provider also hands out the
 * tagger that marks fields, and removes it when its view is detached.
 */
#include "veltramond/editor/popups/code_snippet_provider.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/code_snippet_field_tagger.h"
#include "veltramond/editor/popups/code_snippet_selection_session.h"
#include "veltramond/editor/popups/code_snippet_template_session.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>

namespace veltramond::editor {

bool CodeSnippetProvider::RequestTemplateSession(EditorView& view, const Ref<CodeSnippet>& codeSnippet) {
    view.Scroller().ScrollToCaret();
    Make<CodeSnippetTemplateSession>(codeSnippet)->Open(view);
    return true;
}

bool CodeSnippetProvider::RequestSelectionSession(EditorView& view, CodeSnippetTypes snippetType) {
    // Select answers null when no snippet has the type, so a list with nothing in it is not
    // opened.
    auto folder = rootFolder ? rootFolder->Select(snippetType) : nullptr;
    auto session = folder ? CreateSelectionSession(folder, snippetType) : nullptr;
    if (!session) return false;
    view.Scroller().ScrollToCaret();
    session->Open(view);
    return true;
}

Ref<CodeSnippetSelectionSession> CodeSnippetProvider::CreateSelectionSession(const Ref<CodeSnippetFolder>& folder,
                                                                             CodeSnippetTypes snippetType) {
    // Compared as a whole: Expansion | SurroundsWith gets the label for inserting.
    bool surrounds = snippetType == CodeSnippetTypes::SurroundsWith;
    return Make<CodeSnippetSelectionSession>(
        folder, SR::GetString(surrounds ? SRName::UIVessimarCodeSnippetSelectorSurroundWithText
                                        : SRName::UIVessimarCodeSnippetSelectorInsertSnippetText));
}

// Shortcuts

text::TextSnapshotRange CodeSnippetProvider::GetPossibleShortcutSnapshotRange(
    const text::TextSnapshotOffset& snapshotOffset) const {
    const auto& snapshot = snapshotOffset.Snapshot();
    // Looks up the word at the character before the offset, so the offset must be at least 1. With
    // "for" at 0 to 3, offset 3 finds the word ending at 3; offset 2 finds the same word, which
    // does not end there, and the answer is a deleted range.
    auto word = snapshot->GetWordTextRange(snapshotOffset.Offset() - 1);
    if (word.IsZeroLength() || word.endOffset != snapshotOffset.Offset()) return {};
    return {snapshot, word};
}

bool CodeSnippetProvider::CheckForShortcut(EditorView& view) {
    auto caret = view.Selection().EndSnapshotOffset();
    if (!rootFolder || caret.Offset() < 1 || !view.Selection().IsLoneCaret()) return false;
    auto range = GetPossibleShortcutSnapshotRange(caret);
    // Checked again because an override may return some other range, and the snippet replaces
    // exactly this one.
    if (range.IsDeleted() || range.IsZeroLength() || range.EndOffset() != caret.Offset()) return false;
    std::u16string text = range.GetText(text::LineTerminator::Newline);
    auto shortcut = base::Trim(text);
    auto found = shortcut.empty() ? nullptr : rootFolder->FindItemByShortcut(shortcut, isCaseSensitive);
    auto snippet = found ? found->GetCodeSnippet() : nullptr;
    // Metadata can be found and its snippet still be unreadable; that counts as no shortcut.
    if (!snippet) return false;
    auto session = Make<CodeSnippetTemplateSession>(snippet);
    session->SetIsInvokedFromShortcut(true);
    // Opened over the shortcut's own range, so that the typed word gives way to the snippet.
    static_cast<VessimarSessionBase&>(*session).Open(view, range.TextRange());
    return true;
}

void CodeSnippetProvider::NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) {
    bool isPlain = ui::Keyboard::ModifierKeys() == platform::VirtualKeyModifiers::None;
    // Without a matching shortcut Tab stays unhandled and keeps its usual effect.
    if (isPlain && arguments.Key() == platform::VirtualKey::Tab) arguments.SetHandled(CheckForShortcut(view));
}

// The marks on fields

void CodeSnippetProvider::NotifyViewDetached(EditorView& view) {
    CodeSnippetFieldTagger::Remove(view);
}

std::vector<const Type*> CodeSnippetProvider::TagTypes() const {
    return CodeSnippetFieldTagger::TagTypes::Types();
}

// Both tag types are served by the view's one tagger, made here if need be. Types are compared by
// address, and a view that is no EditorView gets null.
Ref<text::Tagger> CodeSnippetProvider::GetTagger(const Type& tagType, TextView& view) const {
    auto* editorView = base::As<EditorView>(&view);
    auto types = TagTypes();
    bool isKnown = std::ranges::find(types, &tagType) != types.end();
    return isKnown && editorView ? CodeSnippetFieldTagger::Of(*editorView) : nullptr;
}

}  // namespace veltramond::editor
