#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/editboxes/names.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/markup/data_template.h"

namespace veltramond::editboxes {

/// Something beside the text of an edit box, such as a unit or a button. The template's data are a weak reference to the
/// box: `{Binding Target.Value}`.
class PartEditBoxInline : public Object {
    CLASS(PartEditBoxInline, Object)
public:
    const Ref<platform::DataTemplate>& ContentTemplate() const { return contentTemplate; }
    void SetContentTemplate(Ref<platform::DataTemplate> value) { contentTemplate = std::move(value); }
    /// Otherwise it stands behind the text.
    bool IsBeforeText() const { return isBeforeText; }
    void SetIsBeforeText(bool value) { isBeforeText = value; }

private:
    Ref<platform::DataTemplate> contentTemplate;
    bool isBeforeText = false;
};

class PartEditBoxInlineCollection : public base::ObservableCollection<Ref<PartEditBoxInline>> {
    CLASS(PartEditBoxInlineCollection, base::ObservableCollection<Ref<PartEditBoxInline>>)
};

/// Holds the text of an edit box and everything beside it, from left to right. The text gets the room that the others leave.
class PartEditBoxInlinePanel : public platform::StackPanel {
    CLASS(PartEditBoxInlinePanel, platform::StackPanel)
public:
    PartEditBoxInlinePanel();

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    /// Null when there is none to be seen.
    platform::UIElement* FindText() const;
};

}  // namespace veltramond::editboxes
