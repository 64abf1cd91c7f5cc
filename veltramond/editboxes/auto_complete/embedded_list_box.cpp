/*
 * Prepares the rows of a suggestion list and reports taps on them. Each container that is prepared
 * looks up the auto-complete box through Tag, takes the found ranges for its item from it, and may
 * make that item the selection. Without such a box the list still works, but adds no marks and
 * selects nothing by itself.
 */
#include "veltramond/editboxes/auto_complete/embedded_list_box.h"

#include "veltramond/editboxes/auto_complete/auto_complete_box.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/properties/weak_reference.h"
#include "veltramond/ui/controls/advanced_text_block.h"

#include <algorithm>

namespace veltramond::editboxes {

using ui::StringFilterCapture;

void EmbeddedListBoxItem::OnTapped(platform::TappedRoutedEventArgs& arguments) {
    ListBoxItem::OnTapped(arguments);
    // The base class goes first, so a tap that is already handled by then raises no event.
    auto* owner = dynamic_cast<EmbeddedListBox*>(Owner());
    if (owner && !arguments.Handled()) owner->selectedItemTapped.Raise(*owner, nullptr);
}

void EmbeddedListBox::OnConstructed() {
    ListBox::OnConstructed();
    // A selection made before loading is brought into view here; index -1 means there is none.
    loaded = Loaded().Subscribe([this](auto&, auto) {
        if (SelectedIndex() >= 0) ScrollIntoView(SelectedIndex());
    });
}

Ref<AutoCompleteBox> EmbeddedListBox::Box() const {
    auto owner = Tag().Object();
    if (auto reference = base::As<platform::WeakReference>(owner)) owner = reference->Target();
    return base::As<AutoCompleteBox>(owner);
}

// Scrolling by row counts offsets in items, so a row is 1 high. Otherwise the average height
// serves: an extent of 1000 over 50 items gives 20, so a viewport of 110 holds 5 whole rows and an
// offset of 50 rounds to first = 3, last = 7.
EmbeddedListBox::Page EmbeddedListBox::VisiblePage() const {
    auto* viewer = Viewer();
    int count = Items().Count();
    if (!viewer || count == 0) return {};
    double rowHeight = ScrollsByRow() ? 1 : std::max(1.0, viewer->ExtentHeight() / count);
    Page page{.size = std::max(1, static_cast<int>(viewer->ViewportHeight() / rowHeight))};
    page.first = std::clamp(static_cast<int>(viewer->VerticalOffset() / rowHeight + 0.5), 0, count - 1);
    page.last = std::clamp(page.first + page.size - 1, page.first, count - 1);
    return page;
}

/// The item's text, with what was found in it.
static Ref<platform::DataTemplate> MakeMatchTemplate(const std::u16string& path) {
    using platform::Binding;
    auto text = Make<Binding>(Binding::Settings{.path = std::u16string_view(path)});
    auto captures = Make<Binding>(Binding::Settings{.path = StringFilterCapture::CapturesProperty(), .startsAtOwner = true});
    return Make<platform::DataTemplate>([text, captures]() -> Ref<platform::UIElement> {
        auto block = Make<ui::AdvancedTextBlock>();
        block->SetBinding(ui::AdvancedTextBlock::TextProperty(), text);
        block->SetBinding(ui::AdvancedTextBlock::CapturesProperty(), captures);
        return block;
    });
}

void EmbeddedListBox::PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) {
    ListBox::PrepareContainerForItemOverride(container, item);
    auto box = Box();
    auto* element = dynamic_cast<EmbeddedListBoxItem*>(&container);
    if (!box || !element) return;
    StringFilterCapture::SetCaptures(*element, box->GetCapturesForItem(item));
    bool isElement = base::As<platform::UIElement>(item.Object()) != nullptr;
    // An item that is itself an element, or a template set from outside, keeps its own look.
    if (!ItemTemplate() && !ItemTemplateSelector() && !isElement) {
        element->SetContentTemplate(MakeMatchTemplate(DisplayMemberPath()));
    }
    bool selects = box->InputMode() == AutoCompleteBoxInputMode::Search || !box->FilterText().empty();
    // Later containers find a selection and leave it alone, so the first enabled item prepared
    // wins.
    if (selects && SelectedIndex() < 0 && element->IsEnabled()) ChangeValue(SelectedItemProperty(), item);
}

}  // namespace veltramond::editboxes
