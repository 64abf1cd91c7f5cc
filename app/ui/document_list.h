#pragma once

#include "platform/controls/list_box.h"

namespace veltramond::app {

class DocumentCommands;

/// A row of the list: its button closes the document, and so does the middle mouse button. The right one opens a menu.
class DocumentListItem : public platform::ListBoxItem {
    CLASS(DocumentListItem, platform::ListBoxItem)
protected:
    void OnApplyTemplate() override;
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;
    void OnRightTapped(platform::TappedRoutedEventArgs& arguments) override;

private:
    /// Null for a row without its list.
    const DocumentCommands* Commands();
    void CloseDocument();

    base::Subscription closeClicked;
};

/// The open documents, of which one is shown.
class DocumentList : public platform::ListBox {
    CLASS(DocumentList, platform::ListBox)
public:
    /// What the rows can do with their documents. They outlive the list.
    const DocumentCommands* Commands() const { return commands; }
    void SetCommands(const DocumentCommands* value) { commands = value; }
    /// Whether a selection that changes now does so under the user's keys, which will go on in the list.
    bool IsSelectingByKeys() const { return isSelectingByKeys; }

protected:
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    base::Ref<platform::UIElement> GetContainerForItemOverride() const override { return base::Make<DocumentListItem>(); }

private:
    const DocumentCommands* commands = nullptr;
    bool isSelectingByKeys = false;
};

}  // namespace veltramond::app
