/*
 * Keeps two lists of symbols in step with the caret, and moves the caret when the user selects
 * one. Parse and selection events only record what is out of date; the next UserInterfaceUpdate
 * then asks the language's provider again through UpdateBindings, or just looks for the caret in
 * the present lists through FollowCaret. A newly selected root reloads the members by way of its
 * property callback. isFollowing has to be set around selections made from here, or the callbacks
 * would take them for the user's and move the caret. The panel at the end lays out the two
 * drop-downs.
 */
#include "veltramond/editor/popups/navigable_symbol_selector.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/text/parsing/llparser/ll_parse_data.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::editor {

using platform::Affects;

DEFINE_PROPERTY(NavigableSymbolSelector, Corvanta, nullptr, Affects::Nothing, &NavigableSymbolSelector::OnCorvantaChanged)
DEFINE_PROPERTY(NavigableSymbolSelector, AreRootSymbolsSupported, true, Affects::Measure,
                &NavigableSymbolSelector::UpdateVisualState)
DEFINE_PROPERTY(NavigableSymbolSelector, AreMemberSymbolsSupported, true, Affects::Measure,
                &NavigableSymbolSelector::UpdateVisualState)
DEFINE_READ_ONLY_PROPERTY(NavigableSymbolSelector, RootSymbols, nullptr)
DEFINE_READ_ONLY_PROPERTY(NavigableSymbolSelector, MemberSymbols, nullptr)
DEFINE_PROPERTY(NavigableSymbolSelector, SelectedRootSymbol, nullptr, Affects::Nothing,
                &NavigableSymbolSelector::OnSelectedRootSymbolChanged)
DEFINE_PROPERTY(NavigableSymbolSelector, SelectedMemberSymbol, nullptr, Affects::Nothing,
                &NavigableSymbolSelector::OnSelectedMemberSymbolChanged)
DEFINE_READ_ONLY_PROPERTY(NavigableSymbolSelector, IsInSelectedRootSymbol, false, Affects::Nothing,
                          &NavigableSymbolSelector::UpdateVisualState)
DEFINE_READ_ONLY_PROPERTY(NavigableSymbolSelector, IsInSelectedMemberSymbol, false, Affects::Nothing,
                          &NavigableSymbolSelector::UpdateVisualState)

void NavigableSymbolSelector::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // The caret may be far inside the symbol that is selected, or anywhere beside it.
    picks.clear();
    if (auto roots = GetTemplateChild<platform::ComboBox>(u"Roots")) {
        picks.push_back(roots->SelectedItemPicked().Subscribe([this](auto&, auto) { GoTo(SelectedRootSymbol()); }));
    }
    if (auto members = GetTemplateChild<platform::ComboBox>(u"Members")) {
        picks.push_back(members->SelectedItemPicked().Subscribe([this](auto&, auto) { GoTo(SelectedMemberSymbol()); }));
    }
    UpdateVisualState();
}

void NavigableSymbolSelector::UpdateVisualState() {
    auto goTo = [this](std::u16string_view state) {
        platform::VisualStateManager::GoToState(*this, std::u16string(state), true);
    };
    goTo(IsInSelectedRootSymbol() ? u"SelectedRootSymbolActive" : u"SelectedRootSymbolInactive");
    goTo(IsInSelectedMemberSymbol() ? u"SelectedMemberSymbolActive" : u"SelectedMemberSymbolInactive");
    // Members are looked at first: without them the state is RootDropDown, even if roots are
    // switched off too.
    goTo(!AreMemberSymbolsSupported() ? u"RootDropDown" : AreRootSymbolsSupported() ? u"DualDropDown" : u"MemberDropDown");
}

// The editor

void NavigableSymbolSelector::OnCorvantaChanged() {
    // The old editor's subscriptions go first, so that it can no longer update lists that belong
    // to the new one.
    editorEvents.clear();
    if (auto corvanta = Corvanta()) {
        auto update = [this](auto&, auto&) { UpdateBindings(); };
        editorEvents.push_back(corvanta->DocumentChanged().Subscribe(update));
        editorEvents.push_back(corvanta->DocumentLanguageChanged().Subscribe(update));
        editorEvents.push_back(
            corvanta->DocumentParseDataChanged().Subscribe([this](auto&, auto&) { invalidation = Invalidation::Full; }));
        // Symbols follow the caret when it has come to rest.
        editorEvents.push_back(corvanta->UserInterfaceUpdate().Subscribe([this](auto&, auto&) { OnUserInterfaceUpdate(); }));
        editorEvents.push_back(corvanta->ViewSelectionChanged().Subscribe([this](auto&, const auto&) {
            // Only None is raised to Selection. A pending Full has to stay, or the new parse data
            // would not lead to new symbols.
            if (invalidation == Invalidation::None) invalidation = Invalidation::Selection;
        }));
    }
    UpdateBindings();
}

void NavigableSymbolSelector::OnUserInterfaceUpdate() {
    auto pending = std::exchange(invalidation, Invalidation::None);
    if (pending == Invalidation::None) return;
    // Around another place there may be others. While a large text is parsed again, it has no tree to ask for them.
    auto parsed = base::As<text::parsing::ILLParseData>(Corvanta()->Document()->ParseData());
    bool canAsk = areRootSymbolsPartial && (!parsed || parsed->Ast());
    if (pending == Invalidation::Full || canAsk) return UpdateBindings();
    base::Temporarily following(isFollowing, true);
    // When the root changes, its callback has already brought new members and followed the caret
    // in them; only an unchanged root leaves that to do here.
    if (!FollowCaret(true)) FollowCaret(false);
}

Ref<INavigableSymbolProvider> NavigableSymbolSelector::FindProvider() const {
    auto corvanta = Corvanta();
    return corvanta ? corvanta->Document()->Language()->GetService<INavigableSymbolProvider>() : nullptr;
}

text::TextSnapshotOffset NavigableSymbolSelector::CaretOffset() const {
    return Corvanta()->ActiveView()->Selection().EndSnapshotOffset();
}

// Symbols

Ref<NavigableSymbolList> NavigableSymbolSelector::GetSymbols(const Ref<NavigableSymbol>& parent) {
    auto provider = FindProvider();
    if (!provider) return nullptr;
    auto set = provider->GetSymbols(NavigableRequestContexts::NavigableSymbolSelector, CaretOffset(), parent);
    // Only the answer for the roots decides this; a partial list of members does not make the
    // roots be asked for again.
    if (!parent) areRootSymbolsPartial = set.isPartial;
    return Make<NavigableSymbolList>(std::move(set.symbols));
}

void NavigableSymbolSelector::Clear() {
    areRootSymbolsPartial = false;
    for (const auto* property : {&SelectedRootSymbolProperty(), &SelectedMemberSymbolProperty(), &RootSymbolsProperty(),
                                 &MemberSymbolsProperty()}) {
        ChangeValue(*property, Value());
    }
    ChangeValue(IsInSelectedRootSymbolProperty(), false);
    ChangeValue(IsInSelectedMemberSymbolProperty(), false);
}

void NavigableSymbolSelector::UpdateBindings() {
    invalidation = Invalidation::None;
    base::Temporarily following(isFollowing, true);
    if (!FindProvider()) return Clear();
    ChangeValue(RootSymbolsProperty(), GetSymbols(nullptr));
    // A root that is selected anew brings its members.
    if (!FollowCaret(true)) UpdateMembers();
}

void NavigableSymbolSelector::UpdateMembers() {
    auto root = SelectedRootSymbol();
    // The new list comes first, since FollowCaret searches whatever MemberSymbols holds. Without a
    // root it is null, and the selected member becomes null too.
    ChangeValue(MemberSymbolsProperty(), root ? GetSymbols(root) : nullptr);
    FollowCaret(false);
}

std::pair<Ref<NavigableSymbol>, bool> NavigableSymbolSelector::FindSymbol(const NavigableSymbolList& symbols,
                                                                          const text::TextSnapshotOffset& caret) {
    Ref<NavigableSymbol> innermost, next, last;
    int32_t offset = caret.Offset();
    for (const auto& symbol : symbols) {
        const auto& range = symbol->SnapshotRange();
        if (range.IsDeleted()) continue;
        // The caret is translated once, to the snapshot of the first symbol that is not deleted,
        // since after that one last is set. The symbols of one list are therefore taken to share a
        // snapshot. If the documents differ, the offset is used as it is.
        if (!innermost && !next && !last && range.Snapshot()->Document() == caret.Snapshot()->Document()) {
            offset = caret.TranslateTo(range.Snapshot(), text::TextOffsetTrackingMode::Negative).Offset();
        }
        bool isInside = range.StartOffset() <= offset && offset < range.EndOffset();
        // Of the symbols around the caret, the one that starts latest is the innermost. With 10 to
        // 50 and 20 to 30, offset 25 gives the second, but 30 gives the first, as the end lies
        // outside.
        if (isInside && (!innermost || range.StartOffset() > innermost->SnapshotRange().StartOffset())) innermost = symbol;
        // A symbol that ends right at the caret counts as next and, starting earlier, wins over
        // those that follow: with 10 to 50 and 60 to 80, offset 50 gives the first and 55 the
        // second.
        bool isNext = range.EndOffset() == offset || range.StartOffset() > offset;
        if (isNext && (!next || range.StartOffset() < next->SnapshotRange().StartOffset())) next = symbol;
        if (!last || range.EndOffset() > last->SnapshotRange().EndOffset()) last = symbol;
    }
    // last is for a caret behind everything: at 90, symbols of 10 to 50 and 60 to 80 give the
    // second. With an empty list, or only deleted symbols, the result is null and false.
    auto found = innermost ? innermost : next ? next : last;
    return {found, found && found->SnapshotRange().TextRange().IntersectsWith(offset)};
}

bool NavigableSymbolSelector::FollowCaret(bool isRoot) {
    auto symbols = isRoot ? RootSymbols() : MemberSymbols();
    auto [symbol, isInside] =
        symbols ? FindSymbol(*symbols, CaretOffset()) : std::pair<Ref<NavigableSymbol>, bool>(nullptr, false);
    // Set even if the selection stays: the caret may have left a symbol that is still the nearest.
    ChangeValue(isRoot ? IsInSelectedRootSymbolProperty() : IsInSelectedMemberSymbolProperty(), isInside);
    if (symbol == (isRoot ? SelectedRootSymbol() : SelectedMemberSymbol())) return false;
    // Changing the root runs OnSelectedRootSymbolChanged, which reloads the members. Callers have
    // to set isFollowing first.
    isRoot ? ChangeValue(SelectedRootSymbolProperty(), symbol) : ChangeValue(SelectedMemberSymbolProperty(), symbol);
    return true;
}

// What the user selects

void NavigableSymbolSelector::OnSelectedRootSymbolChanged() {
    bool isFromUser = !isFollowing && SelectedRootSymbol();
    // The caret moves first, because the members fetched below are asked for, and selected, by
    // where it is.
    if (isFromUser) GoTo(SelectedRootSymbol());
    if (isFromUser && areRootSymbolsPartial) {
        // Around the new place there are others. The list that has just been used stays until then.
        return RunLater([this] { UpdateBindings(); });
    }
    base::Temporarily following(isFollowing, true);
    if (Corvanta()) UpdateMembers();
}

void NavigableSymbolSelector::OnSelectedMemberSymbolChanged() {
    if (!isFollowing) GoTo(SelectedMemberSymbol());
}

void NavigableSymbolSelector::GoTo(const Ref<NavigableSymbol>& symbol) {
    auto corvanta = Corvanta();
    if (!corvanta || !symbol || symbol->SnapshotRange().IsDeleted()) return;
    const auto& range = symbol->SnapshotRange();
    auto target =
        symbol->NavigationSnapshotOffset().value_or(text::TextSnapshotOffset(range.Snapshot(), range.StartOffset()));
    auto view = corvanta->ActiveView();
    const auto& snapshot = view->CurrentSnapshot();
    // The symbol may come from an older snapshot, so its offset is carried over to the view's
    // present text. That needs one and the same document.
    if (target.Snapshot()->Document() == snapshot->Document()) {
        target = target.TranslateTo(snapshot, text::TextOffsetTrackingMode::Negative);
    }
    // The caret has to be placed first, as the scroller is given the position read from the
    // selection.
    view->Selection().SetCaretOffset(target.Offset());
    view->Scroller().EnsureVisible(view->Selection().CaretPosition(), true);
    view->Focus(platform::FocusState::Programmatic);
}

// The panel

DEFINE_PROPERTY(NavigableSymbolSelectorPanel, SplitSize, 0.0, Affects::Measure)

std::vector<Ref<platform::UIElement>> NavigableSymbolSelectorPanel::VisibleParts() const {
    std::vector<Ref<platform::UIElement>> parts;
    std::ranges::copy_if(VisualChildren(), std::back_inserter(parts),
                         [](const auto& child) { return child->Visibility() == platform::Visibility::Visible; });
    return parts;
}

/// The widths of both parts together.
static double FirstWidth(double width, double splitSize) {
    // Half of what the gap leaves, rounded down to a whole number: a width of 205 with a gap of 4
    // gives 100. A width smaller than the gap gives 0.
    return std::floor(std::max(0.0, width - splitSize) / 2);
}

Size NavigableSymbolSelectorPanel::MeasureOverride(Size available) {
    auto parts = VisibleParts();
    // Infinity cannot be halved, so both parts may then measure themselves without a limit.
    bool isSplit = parts.size() == 2 && available.width != platform::Infinity;
    double first = isSplit ? FirstWidth(available.width, SplitSize()) : available.width;
    double used = 0;
    Size desired;
    for (const auto& part : parts) {
        // The second part takes what is left, so that rounding loses nothing: 205 - 100 - 4 = 101.
        double width = isSplit && part == parts[1] ? std::max(0.0, available.width - first - SplitSize()) : first;
        part->Measure({width, available.height});
        used += part->DesiredSize().width;
        desired.height = std::max(desired.height, part->DesiredSize().height);
    }
    // A given width is filled completely; only without a limit do the parts' own widths count.
    desired.width = available.width != platform::Infinity ? available.width : used + SplitSize();
    return desired;
}

Size NavigableSymbolSelectorPanel::ArrangeOverride(Size finalSize) {
    auto parts = VisibleParts();
    double first = parts.size() == 2 ? FirstWidth(finalSize.width, SplitSize()) : finalSize.width;
    double place = 0;
    for (const auto& part : parts) {
        // A place of 0 marks the first part. With 205 and a gap of 4 it gets 100; the second then
        // starts at 104 and gets 101, the same as in MeasureOverride.
        double width = place == 0 ? first : std::max(0.0, finalSize.width - place);
        part->Arrange({place, 0, width, finalSize.height});
        place += width + SplitSize();
    }
    return finalSize;
}

}  // namespace veltramond::editor
