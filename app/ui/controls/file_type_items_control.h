#pragma once

#include "platform/controls/items_control.h"
#include "platform/properties/command.h"

namespace veltramond::app {

/// Items as buttons that all run one command, each with its item. The arrow keys go from one to the next, also between rows.
class FileTypeItemsControl : public platform::ItemsControl {
    CLASS(FileTypeItemsControl, platform::ItemsControl)
public:
    /// Counts for buttons that are made later.
    PROPERTY(base::Ref<platform::ICommand>, ItemCommand)

protected:
    bool IsItemItsOwnContainerOverride(const base::Value& item) const override;
    base::Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const base::Value& item) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

private:
    /// How many buttons stand in the first row.
    int ColumnCount() const;
};

}  // namespace veltramond::app
