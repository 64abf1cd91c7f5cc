#include "veltramond/editor/popups/completion_list.h"

#include "veltramond/editor/popups/completion_filter_element.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/view/automation/part_automation_peer.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/platform/automation/selection_announcement.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

using platform::Affects;
using State = CompletionSelectionState;

// The list

DEFINE_PROPERTY(VessimarCompletionList, HorizontalOffset, -21.0)
DEFINE_PROPERTY(VessimarCompletionList, FilterElement, nullptr)
DEFINE_PROPERTY(VessimarCompletionList, FilterSeparatorStyle, nullptr)
DEFINE_PROPERTY(VessimarCompletionList, FilterTabPanelStyle, nullptr)
DEFINE_PROPERTY(VessimarCompletionList, FilterToggleButtonStyle, nullptr)
DEFINE_PROPERTY(VessimarCompletionList, ItemListItemContainerStyle, nullptr)
DEFINE_PROPERTY(VessimarCompletionList, ItemListItemContainerStyleSelector, nullptr)
DEFINE_PROPERTY(VessimarCompletionList, ItemListItemTemplate, nullptr)
DEFINE_PROPERTY(VessimarCompletionList, ItemListItemTemplateSelector, nullptr)
DEFINE_PROPERTY(VessimarCompletionList, NoItemsTemplate, nullptr)

void VessimarCompletionList::OnConstructed() {
    Control::OnConstructed();
    auto shown = Session();
    if (!shown) return;
    SetFilterElement(VessimarCompletionFilterElement::Create(*shown, *this));
    itemsChanged = shown->FilteredItems()->CollectionChanged().Subscribe([this](auto&, auto&) { UpdateVisualState(); });
}

Ref<platform::AutomationPeer> VessimarCompletionList::OnCreateAutomationPeer() {
    return Make<PartAutomationPeer>(*this, platform::AutomationControlType::Custom, u"vessimar completion list");
}

void VessimarCompletionList::OnApplyTemplate() {
    Control::OnApplyTemplate();
    listScrolled = {};
    itemListBox = GetTemplateChild<VessimarCompletionListBox>(u"PART_ItemListBox");
    auto shown = Session();
    if (itemListBox && shown) {
        // The items find the session here.
        itemListBox->SetDataContext(Value(shown));
        itemListBox->SetItemsSource(Value(shown->FilteredItems()));
        itemListBox->ApplyTemplate();
        SelectItem(shown->Selection(), true);
        if (auto* viewer = itemListBox->ScrollViewer()) {
            listScrolled = viewer->ViewChanged().Subscribe([this](auto&, auto) {
                if (auto scrolled = Session()) scrolled->RestartDescriptionTipTimer();
            });
        }
        widestSoFar = MeasureWidestText();
    }
    UpdateVisualState();
}

void VessimarCompletionList::UpdateVisualState() {
    auto shown = Session();
    bool hasItems = shown && !shown->FilteredItems()->IsEmpty();
    bool hasOthers = shown && !hasItems && shown->HasSomethingToOffer();
    platform::VisualStateManager::GoToState(*this, hasItems ? u"HasItems" : hasOthers ? u"NoItems" : u"NothingFits", true);
}

void VessimarCompletionList::SelectItem(const std::optional<CompletionSelection>& selection, bool scrollToMiddle) {
    if (!itemListBox) return;
    itemListBox->SetIsPartialSelection(selection && selection->state == State::Partial);
    itemListBox->SetSelectedItem(selection ? Value(selection->item) : Value());
    if (!selection) return;
    itemListBox->ScrollIntoView(Value(selection->item), scrollToMiddle);
    platform::AnnounceSelectedItem(*itemListBox);
}

void VessimarCompletionList::UpdateHighlights() {
    if (itemListBox) itemListBox->UpdateHighlights();
}

Ref<CompletionItem> VessimarCompletionList::GetSelectionPageUpDownItem(bool down) const {
    auto* viewer = itemListBox ? itemListBox->ScrollViewer() : nullptr;
    int selected = itemListBox ? itemListBox->SelectedIndex() : -1;
    if (!viewer || selected < 0) return nullptr;
    int last = itemListBox->Items().Count() - 1;
    int rows = std::max(1, static_cast<int>(viewer->ViewportHeight()));
    int first = static_cast<int>(viewer->VerticalOffset());
    int edge = down ? std::min(last, first + rows - 1) : first;
    bool isAtEdge = down ? selected >= edge : selected <= edge;
    int target = !isAtEdge ? edge : down ? std::min(last, selected + rows) : std::max(0, selected - rows);
    return itemListBox->Items()[target].As<Ref<CompletionItem>>();
}

std::optional<Rect> VessimarCompletionList::FindDescriptionTipPlacement() const {
    constexpr double Margin = 3;
    int selected = itemListBox ? itemListBox->SelectedIndex() : -1;
    auto row = selected < 0 ? nullptr : itemListBox->ContainerFromIndex(selected);
    if (!row || !row->View()) return std::nullopt;
    Rect box = itemListBox->TransformToVisual(this).TransformBounds({{}, itemListBox->RenderSize()});
    Rect place = row->TransformToVisual(this).TransformBounds({{}, row->RenderSize()});
    if (place.Bottom() <= box.Top() || place.Top() >= box.Bottom()) return std::nullopt;
    return Rect(-Margin, place.y, ActualWidth() + 2 * Margin, place.height);
}

// Its width

double VessimarCompletionList::MeasureWidestText() const {
    constexpr int MeasuredTexts = 32;
    auto shown = Session();
    size_t longest = 0;
    for (const auto& item : shown->FilteredItems()->Items()) longest = std::max(longest, item->Text().size());
    // Nearly as many letters can take more room. There may be thousands of such texts, but not of very different widths.
    double widest = 0;
    int measured = 0;
    auto block = Make<platform::TextBlock>();
    block->SetFontFamily(itemListBox->FontFamily());
    block->SetFontSize(itemListBox->FontSize());
    for (const auto& item : shown->FilteredItems()->Items()) {
        if (item->Text().size() + 2 < longest) continue;
        block->SetText(item->Text());
        block->Measure({platform::Infinity, platform::Infinity});
        widest = std::max(widest, block->DesiredSize().width);
        if (++measured == MeasuredTexts) break;
    }
    constexpr double AroundText = 18 + 4 + 4 + 17 + 1 + 1;
    return widest + AroundText + BorderThickness().Horizontal();
}

Size VessimarCompletionList::MeasureOverride(Size available) {
    Size size = Control::MeasureOverride(available);
    widestSoFar = std::min(std::max(widestSoFar, size.width), available.width);
    return {widestSoFar, size.height};
}

// The list box

DEFINE_PROPERTY(VessimarCompletionListBox, IsPartialSelection, false, Affects::Nothing,
                &VessimarCompletionListBox::UpdatePartialSelection)

bool VessimarCompletionListBox::IsItemItsOwnContainerOverride(const Value& item) const {
    return base::As<VessimarCompletionListBoxItem>(item.Object()) != nullptr;
}

Ref<platform::UIElement> VessimarCompletionListBox::GetContainerForItemOverride() const {
    return Make<VessimarCompletionListBoxItem>();
}

void VessimarCompletionListBox::PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) {
    ListBox::PrepareContainerForItemOverride(container, item);
    if (auto* row = base::As<VessimarCompletionListBoxItem>(&container)) {
        row->SetIsPartialSelection(IsPartialSelection() && row->IsSelected());
        row->UpdateHighlights();
    }
}

void VessimarCompletionListBox::UpdatePartialSelection() {
    for (const auto& entry : Containers().Entries()) {
        if (auto* row = base::As<VessimarCompletionListBoxItem>(entry.container.get()))
            row->SetIsPartialSelection(IsPartialSelection() && row->IsSelected());
    }
}

void VessimarCompletionListBox::UpdateHighlights() {
    for (const auto& entry : Containers().Entries()) {
        if (auto* row = base::As<VessimarCompletionListBoxItem>(entry.container.get())) row->UpdateHighlights();
    }
}

void VessimarCompletionListBox::ScrollIntoView(const Value& item, bool scrollToMiddle) {
    auto* viewer = Viewer();
    int index = Items().IndexOf(item);
    if (!viewer || index < 0) return;
    if (!scrollToMiddle) return ScrollIntoView(index);
    double rowsAbove = std::floor((std::max(viewer->ViewportHeight(), 1.0) - 1) / 2);
    viewer->ChangeView(0, std::max(0.0, index - rowsAbove));
}

Size VessimarCompletionListBox::MeasureOverride(Size available) {
    double row = std::max({MinHeight(), 16.0, std::ceil(FontSize() * 1.5 + 2)});
    // No row is cut where there is little room.
    double rows = std::clamp(std::floor(available.height / row), 1.0, double{MaxVisibleItemCount});
    return ListBox::MeasureOverride({available.width, std::min(available.height, row * rows)});
}

// A row

DEFINE_PROPERTY(VessimarCompletionListBoxItem, IsPartialSelection, false, Affects::Nothing,
                &VessimarCompletionListBoxItem::UpdateVisualState)
DEFINE_READ_ONLY_PROPERTY(VessimarCompletionListBoxItem, HighlightedCaptures, {})
DEFINE_READ_ONLY_PROPERTY(VessimarCompletionListBoxItem, ImageSource, nullptr)

Ref<CompletionSession> VessimarCompletionListBoxItem::Session() const {
    auto* list = Owner();
    return list ? base::As<CompletionSession>(list->DataContext().Object()) : nullptr;
}

void VessimarCompletionListBoxItem::UpdateHighlights() {
    auto session = Session();
    auto item = base::As<CompletionItem>(Content().Object());
    if (session && item) SetValue(HighlightedCapturesProperty(), session->GetHighlightedCapturesForItem(*item));
}

void VessimarCompletionListBoxItem::OnApplyTemplate() {
    ListBoxItem::OnApplyTemplate();
    UpdateVisualState();
}

void VessimarCompletionListBoxItem::UpdateVisualState() {
    platform::VisualStateManager::GoToState(*this, IsPartialSelection() ? u"PartialSelected" : u"PartialUnselected", false);
    bool hasTemplate = ContentTemplate() || ContentTemplateSelector();
    platform::VisualStateManager::GoToState(*this, hasTemplate ? u"OwnTemplate" : u"UsualTemplate", false);
}

void VessimarCompletionListBoxItem::OnPropertyChanged(const platform::PropertyChange& change) {
    ListBoxItem::OnPropertyChanged(change);
    if (change.property == ContentProperty() || change.property == ActualThemeProperty()) UpdateImage();
    if (change.property == ContentTemplateProperty() || change.property == ContentTemplateSelectorProperty())
        UpdateVisualState();
}

void VessimarCompletionListBoxItem::UpdateImage() {
    auto item = base::As<CompletionItem>(Content().Object());
    auto provider = item ? item->ImageSourceProvider() : nullptr;
    Color background = ActualTheme() == platform::ElementTheme::Dark ? platform::Colors::Black : platform::Colors::White;
    SetValue(ImageSourceProperty(), provider ? provider->GetImageSource(background) : nullptr);
}

void VessimarCompletionListBoxItem::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    auto session = Session();
    auto kind = arguments.GetCurrentPoint(this).properties.pointerUpdateKind;
    if (!session || arguments.Handled() || kind != platform::PointerUpdateKind::LeftButtonPressed) return;
    arguments.SetHandled(true);
    if (auto item = base::As<CompletionItem>(Content().Object())) session->SetSelection(CompletionSelection{item});
    if (presses.Add(arguments, this) > 1) session->Commit();
}

}  // namespace veltramond::editor
