#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/elements/stack_panel.h"

#include <vector>

namespace veltramond::editor {

class CompletionFilter;
class CompletionSession;
class VessimarCompletionList;

/// The filters below a completion list: a row of buttons, and a row of tabs of which one is selected.
class VessimarCompletionFilterElement final : public platform::StackPanel {
    CLASS(VessimarCompletionFilterElement, platform::StackPanel)
public:
    /// Between two groups of buttons.
    class Separator;
    class TabPanelListBox;
    class NonFocusingListBoxItem;

    /// Null when no filter is to be seen. Tabs of which not exactly one shows everything are an InvalidOperationException.
    static Ref<VessimarCompletionFilterElement> Create(CompletionSession& session, VessimarCompletionList& list);

private:
    using Filters = std::vector<Ref<CompletionFilter>>;

    void AddButtons(CompletionSession& session, VessimarCompletionList& list, const Filters& filters);
    void AddTabs(CompletionSession& session, VessimarCompletionList& list, const Filters& filters);
    void AddRow(VessimarCompletionList& list, const Ref<platform::UIElement>& row, const platform::Thickness& padding);

    std::vector<Subscription> subscriptions;
};

class VessimarCompletionFilterElement::Separator final : public platform::Control {
    CLASS(Separator, platform::Control)
};

class VessimarCompletionFilterElement::NonFocusingListBoxItem final : public platform::ListBoxItem {
    CLASS(NonFocusingListBoxItem, platform::ListBoxItem)
};

class VessimarCompletionFilterElement::TabPanelListBox final : public platform::ListBox {
    CLASS(TabPanelListBox, platform::ListBox)
protected:
    Ref<platform::UIElement> GetContainerForItemOverride() const override { return Make<NonFocusingListBoxItem>(); }
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
};

}  // namespace veltramond::editor
