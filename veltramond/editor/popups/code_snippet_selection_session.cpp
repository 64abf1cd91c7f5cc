/*
 * Lets the user pick a snippet by typing and by walking through folders. The session keeps the
 * typed text, the stack of open folders and a popup with the selector; a completion list shows the
 * folder on top of the stack. The list passes keys and characters to the session, which changes
 * its state and then updates selector and list. Choosing a folder replaces the list with a new
 * one; choosing a snippet closes the session and opens a template session in the same view.
 */
#include "veltramond/editor/popups/code_snippet_selection_session.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/code_snippet_selector.h"
#include "veltramond/editor/popups/code_snippet_template_session.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/session_popup.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <utility>

namespace veltramond::editor {

using platform::VirtualKey;

/// The snippets and folders of one folder. It takes what is typed away from the text.
class CodeSnippetSelectionSession::List final : public CompletionSession {
    CLASS(List, CompletionSession)
public:
    explicit List(CodeSnippetSelectionSession& owner) : owner(owner) {}

    // Typed characters never reach the document, so the text to match comes from the owner.
    std::u16string TypedText() const override { return owner.inputText; }
    void OnInputTextChanged() { UpdateSelectionForTypedText(true); }

protected:
    // The ordinary commit is cancelled, and the item's tag decides what happens instead. The tag
    // is held in a local because both branches close this list.
    void OnCommitting(ui::CancelableEventArgs& arguments) override {
        arguments.cancel = true;
        Value tag = Selection()->item->Tag();
        if (auto metadata = base::As<CodeSnippetMetadata>(tag.Object())) {
            owner.ActivateCodeSnippet(metadata);
        } else if (auto folder = base::As<CodeSnippetFolder>(tag.Object())) {
            owner.PushFolder(folder);
        }
    }

    void OnViewKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) override {
        switch (arguments.Key()) {
            case VirtualKey::Back:
                owner.BackspaceInputText();
                break;
            case VirtualKey::Enter:
                Commit();
                break;
            case VirtualKey::Escape:
                owner.Close(true);
                break;
            // Swallowed, so that these keys do not move the caret away from the place where the
            // list was opened.
            case VirtualKey::Left:
            case VirtualKey::Right:
                break;
            default:
                return CompletionSession::OnViewKeyDown(view, arguments);
        }
        arguments.SetHandled(true);
    }

    void OnViewTextInput(EditorView&, TextCompositionEventArgs& arguments) override {
        // Empty input and control characters are left unhandled and do not become part of the
        // typed text.
        if (arguments.text.empty() || base::IsControl(arguments.text[0])) return;
        arguments.handled = true;
        owner.SetInputText(owner.inputText + arguments.text);
    }

    void OnViewSelectionChanged(EditorView& view) override {
        if (!SnapshotRange().TextRange().IntersectsWith(view.Selection().EndOffset())) owner.Close(true);
    }

    std::optional<Rect> PlacementRectangle() const override { return owner.FindInputTextPlace().value_or(Rect::Empty); }

    // The owner empties its list member before it closes a list itself. A list still found there
    // was closed from outside and takes the whole session with it.
    void OnClosed(const ui::CancelableEventArgs& arguments) override {
        CompletionSession::OnClosed(arguments);
        // Somebody else has closed it: another list, or a press elsewhere.
        if (owner.list.get() == this) owner.Close(true);
    }

private:
    // A plain reference, since the owner holds the list and a Ref back would make a cycle.
    CodeSnippetSelectionSession& owner;
};

CodeSnippetSelectionSession::CodeSnippetSelectionSession(Ref<CodeSnippetFolder> rootFolder, std::u16string label)
    : rootFolder(std::move(rootFolder)), label(std::move(label)) {}

// Defined here, where List is a complete type.
CodeSnippetSelectionSession::~CodeSnippetSelectionSession() = default;

void CodeSnippetSelectionSession::Open(EditorView& newView) {
    Open(newView, newView.Selection().TextRange().NormalizedTextRange());
}

// Several of these steps can close the session, which clears its members, so its state is checked
// again after them. The selector's popup comes before the list, because the list takes its place
// from the popup's bounds.
void CodeSnippetSelectionSession::OnOpened() {
    if (!rootFolder || rootFolder->IsEmpty()) return Close(true);
    // It stands where this one does.
    auto view = View();
    view->Corvanta().Vessimar().CloseSessions(VessimarSessionTypes::ParameterInfo);
    if (!IsOpen()) return;
    folderStack = {rootFolder};
    selector = Make<VessimarCodeSnippetSelector>(RefTo(this));
    // The local pointer keeps the popup alive while its own methods run, even if closing resets
    // the member meanwhile.
    auto opening = std::make_shared<SessionPopup>(*this, *view, selector);
    popup = opening;
    Reposition();
    if (!popup) return;
    opening->Open(1);
    Reposition();
    if (!IsOpen()) return;
    ShowFolder();
    if (IsOpen()) VessimarSessionBase::OnOpened();
}

void CodeSnippetSelectionSession::OnClosed(const ui::CancelableEventArgs& arguments) {
    if (auto closing = std::exchange(list, nullptr)) closing->Close(arguments.cancel);
    popup.reset();
    selector.reset();
    inputText.clear();
    folderStack.clear();
    VessimarSessionBase::OnClosed(arguments);
}

// Its place

std::optional<Rect> CodeSnippetSelectionSession::Bounds() const {
    return popup ? popup->Bounds() : std::nullopt;
}

void CodeSnippetSelectionSession::Reposition() {
    if (!popup) return;
    Rect place = GetTextRangeBasedPlacementRectangle(false);
    // With no rectangle for the text range there is nothing to stand beside, so the session ends.
    if (place.IsEmpty()) return Close(true);
    if (popup) popup->MoveTo(place);
}

// The list's anchor has no width and follows the typed text: a popup at x 100 with a selector
// offset of 40 gives x 140. There is none before the popup has a height.
std::optional<Rect> CodeSnippetSelectionSession::FindInputTextPlace() const {
    auto bounds = Bounds();
    if (!bounds || bounds->height == 0) return std::nullopt;
    return Rect(bounds->x + selector->CurrentInputTextHorizontalOffset(), bounds->y, 0, bounds->height);
}

// The way through the folders

Ref<IContentProvider> CodeSnippetSelectionSession::CreateDescriptionProvider(const CodeSnippetMetadata& metadata) const {
    if (metadata.description.empty() && metadata.shortcut.empty()) return nullptr;
    TipMarkup markup(View()->ReadableStyles());
    std::u16string tip;
    if (!metadata.description.empty()) tip += markup.Comment(metadata.description);
    if (!metadata.shortcut.empty()) {
        if (!tip.empty()) tip += u"<br/>";
        // The tip is markup, so a shortcut such as "<a" must be escaped or it would be read as a
        // tag.
        tip += markup.Neutral(SR::GetString(SRName::UIVessimarPopupContentCodeSnippetShortcutPrefix)) + u" " +
               HtmlContentProvider::Escape(metadata.shortcut);
    }
    return Make<HtmlContentProvider>(std::move(tip));
}

// Called when the items are in and before the list opens. Sorting covers folders and snippets
// together, whatever order they were added in.
void CodeSnippetSelectionSession::OnCompletionSessionInitializing(CompletionSession& session) {
    session.SortItems();
}

void CodeSnippetSelectionSession::ShowFolder() {
    auto view = View();
    // Only one list is open at a time; the old one is closed even when there is no view left for a
    // new one.
    if (auto closing = std::exchange(list, nullptr)) closing->Close(true);
    if (!view) return;
    list = Make<List>(*this);
    std::vector<Ref<CompletionItem>> items;
    for (const auto& folder : folderStack.back()->folders) {
        auto item = Make<CompletionItem>(folder->name, CommonImageSourceProvider::Of(CommonImageKind::FolderClosed));
        // OnCommitting reads this tag to tell a folder from a snippet.
        item->SetTag(Value(folder));
        items.push_back(item);
    }
    for (const auto& metadata : folderStack.back()->items) {
        auto item = Make<CompletionItem>(metadata->title, CommonImageSourceProvider::Of(CommonImageKind::CodeSnippet),
                                         CreateDescriptionProvider(*metadata));
        item->SetTag(Value(metadata));
        items.push_back(item);
    }
    list->Items().AddRange(std::move(items));
    list->SetCanCommitWithoutPopup(false);
    OnCompletionSessionInitializing(*list);
    // The range is empty and lies at the end of the selection: 10 to 25 selected gives 25 to 25.
    // The list closes the session once the caret leaves it.
    static_cast<VessimarSessionBase&>(*list).Open(*view, text::TextRange(view->Selection().EndOffset()));
}

void CodeSnippetSelectionSession::PushFolder(const Ref<CodeSnippetFolder>& folder) {
    // What was typed chose this folder and would wrongly filter its contents, so it goes before
    // the selector and the new list read it.
    inputText.clear();
    folderStack.push_back(folder);
    selector->Update();
    ShowFolder();
}

// The root stays on the stack, so back() is valid while the session is open. The name of the
// folder just left becomes the typed text: leaving "Loops" shows its parent with "Loops" typed,
// which leads back to it. This must follow ShowFolder, as the new list has to receive it.
void CodeSnippetSelectionSession::PopFolder() {
    if (folderStack.size() < 2) return;
    std::u16string name = folderStack.back()->name;
    folderStack.pop_back();
    inputText.clear();
    ShowFolder();
    SetInputText(std::move(name));
}

void CodeSnippetSelectionSession::SetInputText(std::u16string value) {
    // Stored first, because selector and list both read it when they update.
    inputText = std::move(value);
    if (selector) selector->Update();
    if (list) list->OnInputTextChanged();
}

void CodeSnippetSelectionSession::BackspaceInputText() {
    if (inputText.empty()) return PopFolder();
    // A character outside the basic plane takes two units and must go as a whole: "a" and such a
    // pair are 3 units, and 1 remains. With no text left, Backspace goes up a folder instead.
    bool isPair = inputText.size() > 1 && base::IsLowSurrogate(inputText.back());
    SetInputText(inputText.substr(0, inputText.size() - (isPair ? 2 : 1)));
}

void CodeSnippetSelectionSession::ActivateCodeSnippet(const Ref<CodeSnippetMetadata>& metadata) {
    // Taken before closing, as the view is still needed afterwards to open the template session
    // and to get the focus back. An unreadable snippet opens nothing, but the focus returns all
    // the same.
    auto view = View();
    Close(false);
    if (auto snippet = metadata->GetCodeSnippet()) Make<CodeSnippetTemplateSession>(snippet)->Open(*view);
    if (!ui::VisualTreeHelperExtended::IsFocusWithin(*view)) view->Focus(platform::FocusState::Programmatic);
}

}  // namespace veltramond::editor
