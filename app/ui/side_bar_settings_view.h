#pragma once

#include "app/core/models/options.h"
#include "platform/elements/control.h"

namespace veltramond::platform {
class ComboBox;
}

namespace veltramond::app {

class ApplicationViewModel;

/// A combo box for one option, whose values have names.
struct OptionChoices {
    std::u16string_view part;
    const platform::DependencyProperty& property;
    struct Choice {
        std::u16string name;
        base::Value value;
    };
    std::vector<Choice> choices;
};

/// The options, in panes of which one is shown. Each change holds at once. Template parts: "PART_Tabs" and the panes in the
/// order of its items: "PART_EditorPane", "PART_FileTypesPane", "PART_GeneralPane"; a combo box for each option that is
/// neither on nor off.
class SideBarSettingsView : public platform::Control {
    CLASS(SideBarSettingsView, platform::Control)
public:
    /// The application outlives its view.
    explicit SideBarSettingsView(ApplicationViewModel* application = nullptr) : application(application) {}

protected:
    void OnApplyTemplate() override;

private:
    void Connect(OptionChoices choices);
    void ShowPane(int index);

    ApplicationViewModel* application;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
