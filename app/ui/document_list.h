#pragma once

#include "platform/controls/list_box.h"
#include "platform/properties/command.h"

namespace veltramond::app {

/// A row of the list: its button closes the document.
class DocumentListItem : public platform::ListBoxItem {
    CLASS(DocumentListItem, platform::ListBoxItem)
protected:
    void OnApplyTemplate() override;
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;

private:
    void CloseDocument();

    base::Subscription closeClicked;
};

/// The open documents, of which one is shown.
class DocumentList : public platform::ListBox {
    CLASS(DocumentList, platform::ListBox)
public:
    /// With the document of a row.
    PROPERTY(base::Ref<platform::ICommand>, CloseCommand)

protected:
    base::Ref<platform::UIElement> GetContainerForItemOverride() const override { return base::Make<DocumentListItem>(); }
};

}  // namespace veltramond::app
