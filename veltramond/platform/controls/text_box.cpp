/*
 * Holds the text, selection and undo history of a one-line editor and shows them through a view.
 * Changes run inside MakeChange, which counts how deep they are nested; the outermost one updates
 * the view and then raises the events. Edit records the old state and goes on to Enter, which Undo
 * and Redo share, while a text set outside an edit clears the history. A composition is only mixed
 * into what UpdateView shows, and Text stays as it is.
 */
#include "veltramond/platform/controls/text_box.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/controls/text_box_view.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/platform/native/primary_selection.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_READABLE_PROPERTY(Ordinary, TextBox, Text, {}, Affects::Nothing, &TextBox::OnTextPropertyChanged)
DEFINE_PROPERTY(TextBox, IsReadOnly, false, Affects::Nothing, &TextBox::UpdateListening)
DEFINE_PROPERTY(TextBox, PlaceholderText, {})
DEFINE_PROPERTY(TextBox, TextAlignment, TextAlignment::Left)
DEFINE_PROPERTY(TextBox, InputScope, InputScopeNameValue::Default, Affects::Nothing, &TextBox::UpdateListening)

TextBox::TextBox() = default;
TextBox::~TextBox() = default;

void TextBox::OnConstructed() {
    Interactive::OnConstructed();
    // Each tick turns the caret over; ShowCaret starts and stops the timer.
    blink = blinking.Tick().Subscribe([this](auto&, auto) {
        isCaretVisible = !isCaretVisible;
        if (view) view->SetCaretVisible(isCaretVisible);
    });
}

// --- Changes

void TextBox::MakeChange(const std::function<void()>& change) {
    // A handler may drop the last other reference to the box; this one keeps it alive until the
    // flags have been read.
    auto keep = RefTo(this);
    {
        base::Temporarily deeper(changeDepth, changeDepth + 1);
        change();
    }
    // An Edit passes through here at depth 1 from Enter and at depth 2 from OnTextPropertyChanged.
    // Only when the depth is back at 0 do the handlers of the two closing events hear of it.
    if (changeDepth == 0) TellOfChanges();
}

void TextBox::TellOfChanges() {
    UpdateView();
    // A handler that changes the text again has told of that before it returns.
    if (std::exchange(hasSelectionChanged, false)) selectionChanged.Raise(*this, nullptr);
    if (std::exchange(hasTextChanged, false)) textChanged.Raise(*this, nullptr);
}

void TextBox::SetText(std::u16string value) {
    MakeChange([&] { SetValue(TextProperty(), std::move(value)); });
}

void TextBox::OnTextPropertyChanged() {
    MakeChange([&] {
        auto text = Text();
        SetSelection({CharacterStart(text, selection.anchor), CharacterStart(text, selection.caret)});
        // The recorded states belong to a text that is gone. During an edit they stay, even if a
        // TextChanging handler sets yet another text.
        if (!isEditing) history.Clear();
        hasTextChanged = true;
        textChanging.Raise(*this, nullptr);
    });
}

void TextBox::SetSelection(TextSelection value) {
    // The flag stays set if a later step of the same change moves the selection back.
    if (std::exchange(selection, value) != value) hasSelectionChanged = true;
}

// The range must lie within the text. Replacing 1 to 3 of "abcd" by "x" gives "axd" with the caret
// at 2.
void TextBox::Edit(TextSpan range, std::u16string_view replacement, TextHistory::Edit kind) {
    auto text = Text();
    auto changed = text;
    changed.replace(range.start, range.end - range.start, replacement);
    // Typing "a" over a selected "a" adds no step, but still moves the caret.
    if (changed != text) history.Add({text, selection}, kind, replacement == u" ");
    int caret = range.start + static_cast<int>(replacement.size());
    Enter(TextHistory::State{std::move(changed), {caret, caret}});
}

void TextBox::Enter(const std::optional<TextHistory::State>& state) {
    if (!state) return;
    MakeChange([&] {
        base::Temporarily editing(isEditing, true);
        // Must come before the text: OnTextPropertyChanged then fits this selection to the new
        // text, and TextChanging handlers see both new. Set afterwards, it would undo what a
        // handler has selected.
        SetSelection(state->selection);
        ChangeValue(TextProperty(), state->text);
    });
    // In the dark half of a blink only the running timer tells that the caret is in use. A box
    // without either gets no caret when a program edits it.
    if (isCaretVisible || blinking.IsEnabled()) ShowCaret(true);
}

void TextBox::Undo() {
    if (IsReadOnly()) return;
    Enter(history.Undo({Text(), selection}));
}

void TextBox::Redo() {
    if (IsReadOnly()) return;
    Enter(history.Redo({Text(), selection}));
}

// --- Selection

void TextBox::Select(int start, int length) {
    if (start < 0) throw base::ArgumentOutOfRangeException(u"start");
    if (length < 0) throw base::ArgumentOutOfRangeException(u"length");
    auto text = Text();
    // Select(2, 2147483647) would overflow an int; in 64 bits the sum is right and is then cut to
    // the text's length.
    int64_t end = int64_t{start} + length;
    MakeChange([&] {
        SetSelection({CharacterStart(text, start),
                      CharacterStart(text, static_cast<int>(std::min<int64_t>(end, static_cast<int64_t>(text.size()))))});
    });
    history.EndStep();
}

void TextBox::MoveSelection(TextSelection value) {
    // A drag may go on after the text has become shorter.
    auto text = Text();
    MakeChange([&] { SetSelection({CharacterStart(text, value.anchor), CharacterStart(text, value.caret)}); });
    history.EndStep();
    ShowCaret(true);
    if (selection.Length() == 0) return;
    // The function reads the selection when it is called, not now. The weak reference keeps the
    // offer from holding the box alive; a box that is gone gives an empty text.
    PrimarySelection::Offer([offering = WeakRefTo(this)] {
        auto box = offering.lock();
        return box ? box->SelectedText() : std::u16string();
    });
}

void TextBox::SelectAll() {
    Select(0, static_cast<int>(Text().size()));
}

std::u16string TextBox::SelectedText() const {
    return Text().substr(selection.Start(), selection.Length());
}

// Does not look at IsReadOnly, which is left to the callers, so a program can write into a
// read-only box.
void TextBox::SetSelectedText(std::u16string value) {
    Edit({selection.Start(), selection.End()}, value, TextHistory::Edit::Other);
}

// --- Clipboard

void TextBox::CopySelectionToClipboard() const {
    Clipboard::SetText(SelectedText());
}

void TextBox::CutSelectionToClipboard() {
    if (IsReadOnly() || selection.Length() == 0) return;
    CopySelectionToClipboard();
    SetSelectedText(u"");
}

// Makes one line of many: breaks at the end are dropped, each of the others becomes a blank.
// "a\r\nb\n" gives "a b".
std::u16string JoinLines(std::u16string_view text) {
    size_t last = text.find_last_not_of(u"\r\n");
    text = text.substr(0, last == text.npos ? 0 : last + 1);
    std::u16string line;
    line.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        // Skips to the second unit of the pair, so that the two give one blank.
        if (text.substr(i).starts_with(u"\r\n")) ++i;
        line += text[i] == u'\n' || text[i] == u'\r' ? u' ' : text[i];
    }
    return line;
}

void TextBox::PasteFromClipboard() {
    if (IsReadOnly()) return;
    // Captures nothing, because the lambda is gone when this method returns while the coroutine
    // may still wait. The box comes as a parameter, which the coroutine keeps, and stays alive
    // with it.
    auto paste = [](Ref<TextBox> box) -> base::Task<> {
        auto text = co_await Clipboard::GetTextAsync();
        auto line = JoinLines(text.value_or(u""));
        // Replaces what is selected once the text has arrived. With nothing to paste, the
        // selection stays.
        if (!line.empty()) box->SetSelectedText(std::move(line));
    };
    paste(RefTo(this)).Forget();
}

// --- Looks

void TextBox::OnApplyTemplate() {
    // A template may lack this part, so the other methods test the view before they use it.
    view = GetTemplateChild<TextBoxView>(u"View");
    UpdateView();
    Interactive::OnApplyTemplate();
}

void TextBox::UpdateStates(bool useTransitions) {
    Interactive::UpdateStates(useTransitions);
    bool isEmpty = Text().empty() && composition.text.empty();
    VisualStateManager::GoToState(*this, isEmpty ? u"Empty" : u"Filled", useTransitions);
}

// With 1 to 3 of "abcd" selected, a composition "xyz" whose active clause is its second unit shows
// "axyzd", selects 2 to 3 and underlines 1 to 4. Without a composition the underlined range is
// empty.
void TextBox::UpdateView() {
    if (!view) return;
    auto shown = Text();
    auto shownSelection = selection;
    if (!composition.text.empty()) {
        // In place of what it will replace
        int start = selection.Start();
        shown.replace(start, selection.Length(), composition.text);
        int active = start + composition.activeStart;
        int caret = start + composition.caret;
        bool hasClause = composition.activeLength > 0;
        shownSelection = hasClause ? TextSelection{active, active + composition.activeLength} : TextSelection{caret, caret};
    }
    view->SetText(shown);
    view->SetSelection(shownSelection);
    view->SetUnderlined({selection.Start(), selection.Start() + static_cast<int>(composition.text.size())});
    VisualStateManager::GoToState(*this, shown.empty() ? u"Empty" : u"Filled", false);
}

void TextBox::ShowCaret(bool isShown) {
    isCaretVisible = isShown;
    if (view) view->SetCaretVisible(isShown);
    if (!isShown) return blinking.Stop();
    blinking.Start();  // anew: while somebody types, the caret does not blink
    if (view && View()) {
        View()->CoreWindow().SetCaretArea(view->TransformToVisual(nullptr).TransformBounds(view->CaretArea()));
    }
}

Ref<AutomationPeer> TextBox::OnCreateAutomationPeer() {
    return Make<TextBoxAutomationPeer>(*this);
}

}  // namespace veltramond::platform
