/*
 * Runs a pop-up list that follows what the user types. Open writes the prefix of a mode into the
 * text box; after that, changes of the text go through Update, which builds a PaletteContent,
 * takes over its mode and hands its items to the list, whose rows draw them with the matching
 * letters in bold. Keys and taps end in Choose, which either puts new text into the box or closes
 * the palette and runs the item. The page pointer doubles as the open state, and Update and the
 * key handling do nothing while it is null.
 */
#include "app/ui/command_palette.h"

#include "base/composite_format.h"
#include "base/culture.h"
#include "base/observable_collection.h"
#include "platform/controls/text_box.h"
#include "platform/drawing/brush.h"
#include "platform/input/focus_manager.h"
#include "platform/input/key_events.h"
#include "platform/input/pointer_events.h"
#include "text/model/text_statistics.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace veltramond::app {

using base::As;
using base::Make;
using platform::VirtualKey;

// --- Rows

DEFINE_PROPERTY(PaletteRow, MatchBrush, nullptr, platform::Affects::Nothing, &PaletteRow::ShowItem)

void PaletteRow::OnContentChanged(const base::Value& oldContent, const base::Value& newContent) {
    ListBoxItem::OnContentChanged(oldContent, newContent);
    ShowItem();
}

// Content and template can arrive in either order. ShowItem gives up while one of them is missing,
// so both handlers call it and the later one fills the row.
void PaletteRow::OnApplyTemplate() {
    ListBoxItem::OnApplyTemplate();
    ShowItem();
}

std::u16string PaletteRow::CommonState() const {
    auto item = As<PaletteItem>(Content().Object());
    if (!item || item->kind == PaletteItem::Kind::Choice) return ListBoxItem::CommonState();
    return item->kind == PaletteItem::Kind::Hint ? u"Hint" : u"Heading";
}

void PaletteRow::ShowItem() {
    auto item = As<PaletteItem>(Content().Object());
    auto name = GetTemplateChild<platform::TextBlock>(u"PART_Name");
    auto description = GetTemplateChild<platform::TextBlock>(u"PART_Description");
    if (!item || !name || !description) return;
    // Comes before the runs are made, because they ask IsEnabled for their colour. The states are
    // refreshed explicitly since CommonState depends on the kind of the item, which can change
    // while the row stays enabled or disabled as it was.
    SetIsEnabled(item->CanBeChosen());
    UpdateStates(false);
    description->SetText(item->description);
    description->SetTextAlignment(item->isDescriptionNear ? platform::TextAlignment::Left : platform::TextAlignment::Right);

    name->SetText(item->name);
    if (item->matches.empty()) return;
    auto add = [&](int start, int end) {
        auto run = Make<platform::Run>(item->name.substr(start, end - start));
        name->Inlines().Add(run);
        return run;
    };
    name->Inlines().Clear();
    int end = 0;
    // Expects the matches in order and without overlap, as Words::MatchesIn delivers them; an
    // overlap would print letters twice. "Edit: Cut Line" with a match at 6 of length 3 becomes
    // "Edit: ", a bold "Cut" and " Line".
    for (const auto& match : item->matches) {
        if (end < match.index) add(end, match.index);
        end = match.index + match.length;
        auto run = add(match.index, end);
        run->SetFontWeight(platform::FontWeight::Bold);
        if (IsEnabled()) run->SetForeground(MatchBrush());
    }
    int length = static_cast<int>(item->name.size());
    if (end < length) add(end, length);
}

// --- Opening and closing

void CommandPalette::OnConstructed() {
    Control::OnConstructed();
    SetVisibility(platform::Visibility::Collapsed);
}

void CommandPalette::OnApplyTemplate() {
    Control::OnApplyTemplate();
    textBox = GetTemplateChild<platform::TextBox>(u"PART_TextBox");
    list = GetTemplateChild<PaletteList>(u"PART_Items");
    // Lets go of the previous text box first, so that the old subscription is gone even when the
    // new template has no text box.
    textChanged = {};
    if (textBox) textChanged = textBox->TextChanged().Subscribe([this](auto&, auto) { Update(); });
}

void CommandPalette::Open(EditorPageViewModel& newPage, PaletteMode newMode) {
    page = nullptr;  // the text box changes before everything is ready
    SetVisibility(platform::Visibility::Visible);
    ApplyTemplate();
    // The page is still null here, so this Close hides the control without sending the focus to an
    // editor.
    if (!textBox || !list) return Close();
    mode = newMode;
    SetText(PaletteContent::Prefix(mode));
    page = &newPage;
    // Called directly, because the change of the text above was ignored while page was null.
    Update();
    textBox->Focus(platform::FocusState::Programmatic);
}

void CommandPalette::Close() {
    // Cleared before hiding: if that takes the focus away, OnLostFocus finds the palette closed
    // already and does not call Close again. The focus is looked up before hiding too, as
    // afterwards it may have moved.
    auto* closed = std::exchange(page, nullptr);
    bool hadFocus = HasFocusInside();
    SetVisibility(platform::Visibility::Collapsed);
    if (list) list->SetItemsSource({});
    // A word count still under way no longer finds its snapshot here and drops its result. The
    // next opening counts afresh.
    countedSnapshot = nullptr;
    if (closed && hadFocus) closed->FocusEditor();
}

// Climbs from the focused element through its visual parents and ends at null when the palette is
// not among them.
bool CommandPalette::HasFocusInside() const {
    auto focused = platform::FocusManager::GetFocusedElement();
    const platform::UIElement* element = focused.get();
    while (element && element != this) element = element->VisualParent();
    return element != nullptr;
}

void CommandPalette::OnLostFocus(platform::RoutedEventArgs& arguments) {
    Control::OnLostFocus(arguments);
    // A window in the background has no focus at all, and gives it back later.
    if (IsOpen() && platform::FocusManager::GetFocusedElement() && !HasFocusInside()) Close();
}

// --- What is shown

void CommandPalette::SetText(std::u16string_view text) {
    textBox->SetText(std::u16string(text));
    textBox->Select(static_cast<int>(text.size()), 0);
}

// A text such as "?:" is corrected to ":", and setting it leads to a second pass, which finds
// nothing more to correct and fills the list.
void CommandPalette::Update() {
    if (!IsOpen()) return;
    PaletteContent content(*page, mode, textBox->Text());
    // The change of the text comes back here.
    if (content.text != textBox->Text()) return SetText(content.text);
    mode = content.mode;
    textBox->SetPlaceholderText(std::u16string(PaletteContent::Placeholder(mode)));
    list->SetItemsSource(Make<base::ObservableCollection<base::Ref<PaletteItem>>>(std::move(content.items)));
    list->SetSelectedIndex(content.selectedIndex);
    list->ScrollIntoView(std::max(content.selectedIndex, 0));
    ShowStatistics();
}

void CommandPalette::ShowStatistics() {
    auto panel = GetTemplateChild<platform::FrameworkElement>(u"PART_Statistics");
    bool isShown = mode == PaletteMode::GoToLine && page->HasDocument();
    if (panel) panel->SetVisibility(isShown ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    if (!isShown) return;
    auto snapshot = page->Editor().Document()->CurrentSnapshot();
    // Typing more digits leaves the snapshot the same, so the numbers on display still hold. The
    // stored snapshot also tells CountWords whose result is wanted.
    if (std::exchange(countedSnapshot, snapshot) == snapshot) return;
    int64_t lineCount = snapshot->Lines().Count();
    bool hasLongLineEnds = page->ShownDocument()->LineEnd() == text::LineTerminator::CarriageReturnNewline;
    SetCount(u"PART_LineCount", lineCount);
    // The last line has no line end, hence the minus one: a length of 10 in 3 lines is shown as 12
    // when line ends take two characters.
    SetCount(u"PART_CharacterCount", snapshot->Length() + (hasLongLineEnds ? lineCount - 1 : 0));
    // Stands until CountWords delivers, and stays for a text of a million characters or more,
    // which is not counted.
    if (auto words = GetTemplateChild<platform::TextBlock>(u"PART_WordCount")) words->SetText(u"--");
    constexpr int32_t MaximumLength = 1'000'000;
    if (snapshot->Length() < MaximumLength) CountWords(snapshot).Forget();
}

base::Task<> CommandPalette::CountWords(base::Ref<text::TextSnapshot> snapshot) {
    // Keeps the palette alive across the wait, since members are used after it.
    auto keep = RefTo(this);
    auto counting = base::RunOnThreadPool([snapshot] { return snapshot->GetTextStatistics().words; });
    int32_t count = co_await counting;
    // The text may have changed or the palette closed in the meantime, and an outdated number must
    // not replace a newer one.
    if (snapshot == countedSnapshot) SetCount(u"PART_WordCount", count);
}

void CommandPalette::SetCount(std::u16string_view part, int64_t count) {
    if (auto block = GetTemplateChild<platform::TextBlock>(part)) {
        block->SetText(base::FormatValue(count, u"N0", base::Culture::Current()));
    }
}

// --- Choosing

void CommandPalette::OnPreviewKeyDown(platform::KeyRoutedEventArgs& arguments) {
    Control::OnPreviewKeyDown(arguments);
    if (arguments.Handled() || !IsOpen()) return;
    constexpr int RowsPerPage = 12;
    // The preview comes before the text box handles the key, so these keys work on the list while
    // the focus stays in the box. Other keys return unhandled and go on as typing.
    switch (arguments.Key()) {
        case VirtualKey::Up:
            MoveSelection(-1);
            break;
        case VirtualKey::Down:
            MoveSelection(1);
            break;
        case VirtualKey::PageUp:
            MoveSelection(-RowsPerPage);
            break;
        case VirtualKey::PageDown:
            MoveSelection(RowsPerPage);
            break;
        case VirtualKey::Enter:
            Choose();
            break;
        case VirtualKey::Escape:
            Close();
            break;
        default:
            return;
    }
    arguments.SetHandled(true);
}

// Walks row by row and remembers the last one that can be chosen, stopping once it is far enough
// away. From row 1, a distance of 12 lands on row 13, or on 14 if 13 cannot be chosen; in a
// shorter list it lands on the last row that can. There is no wrapping around, and with nothing to
// move to the selection stays.
void CommandPalette::MoveSelection(int distance) {
    int step = distance < 0 ? -1 : 1;
    int target = list->SelectedIndex();
    for (int i = target + step; i >= 0 && i < list->Items().Count(); i += step) {
        if (!As<PaletteItem>(list->Items().ItemAt(i).Object())->CanBeChosen()) continue;
        target = i;
        if (std::abs(i - list->SelectedIndex()) >= std::abs(distance)) break;
    }
    list->SetSelectedIndex(target);
    // The heading above the first item comes back with it.
    if (target >= 0) list->ScrollIntoView(target == 1 ? 0 : target);
}

void CommandPalette::Choose() {
    // This reference keeps the item alive, because Close empties the list before run is called.
    auto item = As<PaletteItem>(list->SelectedItem().Object());
    if (!item || !item->CanBeChosen()) return;
    if (item->nextText) return SetText(*item->nextText);
    // First, so that the command may send the keys elsewhere.
    Close();
    item->run();
}

void CommandPalette::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerPressed(arguments);
    // Nothing below the palette is meant.
    arguments.SetHandled(true);
}

void CommandPalette::OnTapped(platform::TappedRoutedEventArgs& arguments) {
    Control::OnTapped(arguments);
    auto source = As<platform::UIElement>(arguments.OriginalSource());
    // Climbs from the tapped element to its row. A tap beside the rows, or on one that is not
    // selected, chooses nothing.
    for (auto* element = source.get(); element && element != this; element = element->VisualParent()) {
        auto* row = dynamic_cast<PaletteRow*>(element);
        if (!row || !row->IsSelected()) continue;
        arguments.SetHandled(true);
        return Choose();
    }
}

}  // namespace veltramond::app
