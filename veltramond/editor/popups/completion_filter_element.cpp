#include "veltramond/editor/popups/completion_filter_element.h"

#include "veltramond/editor/popups/completion_list.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/image.h"
#include "veltramond/platform/properties/binding.h"

#include <algorithm>

namespace veltramond::editor {

using Mode = CompletionFilterDisplayMode;

Ref<VessimarCompletionFilterElement> VessimarCompletionFilterElement::Create(CompletionSession& session,
                                                                             VessimarCompletionList& list) {
    Filters buttons, tabs;
    for (const auto& filter : session.Filters()) {
        if (filter->DisplayMode() == Mode::ToggleButton) buttons.push_back(filter);
        if (filter->DisplayMode() == Mode::Tab || filter->DisplayMode() == Mode::AllTab) tabs.push_back(filter);
    }
    auto allTabs = std::ranges::count(tabs, Mode::AllTab, &CompletionFilter::DisplayMode);
    if (allTabs > 1) throw base::InvalidOperationException(SR::GetString(SRName::ExOneAllTabFilter));
    if (allTabs == 0 && !tabs.empty()) throw base::InvalidOperationException(SR::GetString(SRName::ExNoAllTabFilter));
    if (buttons.empty() && tabs.empty()) return nullptr;
    auto element = Make<VessimarCompletionFilterElement>();
    if (!buttons.empty()) element->AddButtons(session, list, buttons);
    if (!tabs.empty()) element->AddTabs(session, list, tabs);
    return element;
}

static void BindToList(platform::FrameworkElement& element, const platform::DependencyProperty& property,
                       VessimarCompletionList& list, const platform::DependencyProperty& ofList) {
    element.SetBinding(
        property, Make<platform::Binding>(platform::Binding::Settings{.path = ofList, .source = list.shared_from_this()}));
}

/// Pictures are no elements by themselves.
static Value ToContent(const Value& content) {
    auto source = base::As<platform::ImageSource>(content.Object());
    if (!source) return content;
    auto image = Make<platform::Image>();
    image->SetSource(source);
    return Value(image);
}

void VessimarCompletionFilterElement::AddRow(VessimarCompletionList& list, const Ref<platform::UIElement>& row,
                                             const platform::Thickness& padding) {
    auto border = Make<platform::Border>();
    border->SetBorderThickness({0, 1, 0, 0});
    border->SetPadding(padding);
    BindToList(*border, platform::Border::BorderBrushProperty(), list, platform::Control::BorderBrushProperty());
    border->SetChild(row);
    Children().Add(border);
}

void VessimarCompletionFilterElement::AddButtons(CompletionSession& session, VessimarCompletionList& list,
                                                 const Filters& filters) {
    auto row = Make<platform::StackPanel>();
    row->SetOrientation(platform::Orientation::Horizontal);
    const CompletionFilter* previous = nullptr;
    for (const auto& filter : filters) {
        if (previous && previous->GroupName() != filter->GroupName()) {
            auto separator = Make<Separator>();
            BindToList(*separator, StyleProperty(), list, VessimarCompletionList::FilterSeparatorStyleProperty());
            row->Children().Add(separator);
        }
        previous = filter.get();
        auto button = Make<platform::ToggleButton>();
        BindToList(*button, StyleProperty(), list, VessimarCompletionList::FilterToggleButtonStyleProperty());
        button->SetContent(ToContent(filter->Content()));
        button->SetDataContext(Value(filter));
        button->SetIsChecked(filter->IsActive());
        button->SetIsTabStop(false);
        button->SetMargin({1, 1, 0, 1});
        platform::ToolTipService::SetToolTip(*button, filter->ToolTip());
        // The session owns the list and with it this element.
        subscriptions.push_back(button->Click().Subscribe([&session, filter](auto&, auto) {
            filter->SetIsActive(!filter->IsActive());
            session.ApplyFilters();
        }));
        row->Children().Add(button);
    }
    AddRow(list, row, {1, 1, 2, 1});
}

void VessimarCompletionFilterElement::AddTabs(CompletionSession& session, VessimarCompletionList& list,
                                              const Filters& filters) {
    auto tabs = Make<TabPanelListBox>();
    BindToList(*tabs, StyleProperty(), list, VessimarCompletionList::FilterTabPanelStyleProperty());
    tabs->SetIsTabStop(false);
    for (const auto& filter : filters) tabs->Items().Add(Value(filter));
    auto active = std::ranges::find_if(filters, &CompletionFilter::IsActive);
    auto choose = [&session, filters](const Value& chosen) {
        for (const auto& filter : filters) {
            if (filter->DisplayMode() == Mode::Tab) filter->SetIsActive(filter == chosen.Object());
        }
        session.ApplyFilters();
    };
    tabs->SetSelectedItem(Value(active == filters.end() ? filters.front() : *active));
    choose(tabs->SelectedItem());
    subscriptions.push_back(tabs->SelectionChanged().Subscribe(
        [choose](platform::Selector& selector, auto&) { choose(selector.SelectedItem()); }));
    AddRow(list, tabs, {});
}

void VessimarCompletionFilterElement::TabPanelListBox::PrepareContainerForItemOverride(platform::UIElement& container,
                                                                                       const Value& item) {
    ListBox::PrepareContainerForItemOverride(container, item);
    auto filter = base::As<CompletionFilter>(item.Object());
    if (auto* tab = base::As<platform::ContentControl>(&container); tab && filter) {
        tab->SetContent(ToContent(filter->Content()));
        platform::ToolTipService::SetToolTip(*tab, filter->ToolTip());
    }
}

}  // namespace veltramond::editor
