#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/platform/properties/command.h"

#include <functional>

namespace veltramond::app {

class FileType;

/// Items as buttons that all run one command, each with its item. The arrow keys go from one to the next, also between rows.
/// Letters go to the file type that they name, or that its files end with.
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
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;

private:
    void Find(platform::CharacterReceivedEventArgs& typed);
    bool FocusFrom(int first, const std::function<bool(const FileType&)>& isWanted);
    /// How many buttons stand in the first row.
    int ColumnCount() const;

    base::Subscription characterReceived;
    /// A pause of more than a second starts anew.
    std::u16string typedName;
    base::Clock::Steady lastTyping = base::Clock::Steady::min();
};

}  // namespace veltramond::app
