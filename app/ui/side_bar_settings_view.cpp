/*
 * Shows the options in three panes and writes each choice from a combo box straight into the
 * editor options. Applying the template hands every pane its data, then Connect fills one box for
 * each option with named values. The tabs decide by their index which pane is visible.
 */
#include "app/ui/side_bar_settings_view.h"

#include "app/core/application_view_model.h"
#include "app/ui/side_bar_settings_file_types_pane_view.h"
#include "base/composite_format.h"
#include "base/culture.h"
#include "platform/controls/combo_box.h"
#include "platform/controls/list_box.h"

#include <algorithm>

namespace veltramond::app {

using Choices = std::vector<OptionChoices::Choice>;

namespace {

// The family itself is kept as the value beside its name, since Connect compares values with what
// the option holds.
Choices FontFamilies() {
    Choices choices;
    for (const auto& family : EditorOptions::FontFamilies()) choices.push_back({family.source, family});
    return choices;
}

Choices CharacterEncodings() {
    Choices choices;
    for (const auto& encoding : CharacterEncoding::All()) {
        choices.push_back({std::u16string(encoding.DisplayName()), encoding});
    }
    return choices;
}

Choices LineEnds() {
    Choices choices;
    for (const auto& lineEnd : LineEnd::All) {
        // The value is the terminator and not the whole entry, because that is what is compared
        // with the option and written to it.
        choices.push_back({std::u16string(lineEnd.description), lineEnd.lineTerminator});
    }
    return choices;
}

}  // namespace

void SideBarSettingsView::OnApplyTemplate() {
    Control::OnApplyTemplate();
    subscriptions.clear();
    if (!application) return;
    if (auto pane = GetTemplateChild<platform::FrameworkElement>(u"PART_EditorPane")) {
        pane->SetDataContext(application->EditorOptions());
    }
    if (auto pane = GetTemplateChild<platform::FrameworkElement>(u"PART_GeneralPane")) {
        pane->SetDataContext(application->GeneralOptions());
    }
    if (auto pane = GetTemplateChild<SideBarSettingsFileTypesPaneView>(u"PART_FileTypesPane")) {
        pane->Show(application->KnownFileTypes(), application->Dialog());
    }
    Connect({u"PART_Theme",
             EditorOptions::ThemeProperty(),
             {{u"Dark", ThemeName::Dark}, {u"Light", ThemeName::Light}, {u"Obsidian", ThemeName::Obsidian}}});
    Connect({u"PART_FontFamily", EditorOptions::FontFamilyProperty(), FontFamilies()});
    Connect({u"PART_CharacterEncoding", EditorOptions::CharacterEncodingProperty(), CharacterEncodings()});
    Connect({u"PART_LineEnd", EditorOptions::LineEndProperty(), LineEnds()});

    auto tabs = GetTemplateChild<platform::ListBox>(u"PART_Tabs");
    if (!tabs) return;
    subscriptions.push_back(
        tabs->SelectionChanged().Subscribe([this](auto& sender, auto&) { ShowPane(sender.SelectedIndex()); }));
    tabs->SetSelectedIndex(0);
    // Selecting a tab that is selected already raises no event, so the first pane is also shown
    // directly.
    ShowPane(0);
}

// Takes the option by value because it may add a choice to the list. A template without the named
// box leaves the option alone.
void SideBarSettingsView::Connect(OptionChoices option) {
    auto box = GetTemplateChild<platform::ComboBox>(option.part);
    if (!box) return;
    auto& options = *application->EditorOptions();
    auto chosen = [&options, &property = option.property] { return options.GetValue(property); };
    auto isChosen = [&](const OptionChoices::Choice& choice) { return choice.value == chosen(); };
    // What stands in the file need not stand in the list.
    if (std::ranges::none_of(option.choices, isChosen)) {
        const auto* family = chosen().TryGet<platform::FontFamily>();
        // A family that is not installed is replaced.
        std::u16string name = family ? u"Default" : base::FormatValue(chosen(), u"", base::Culture::Current());
        option.choices.insert(option.choices.begin(), OptionChoices::Choice{std::move(name), chosen()});
    }
    auto names = base::Make<base::ObservableCollection<std::u16string>>();
    for (const auto& choice : option.choices) names->Add(choice.name);
    box->SetItemsSource(names);
    // Set before the handler is subscribed, so filling the box does not write to the options.
    box->SetSelectedIndex(static_cast<int>(std::ranges::find_if(option.choices, isChosen) - option.choices.begin()));
    subscriptions.push_back(box->SelectionChanged().Subscribe(
        [&options, &property = option.property, choices = option.choices](auto& sender, auto&) {
            int index = sender.SelectedIndex();
            // An index of -1 means that nothing is selected, and the option then keeps its value.
            if (index >= 0) options.SetValue(property, choices[static_cast<size_t>(index)].value);
        }));
}

void SideBarSettingsView::ShowPane(int index) {
    // Counts on even when a pane is missing from the template, so the other panes keep their tab
    // numbers. For index 1 the file types pane is visible and the other two are collapsed; for -1
    // all three are.
    int number = 0;
    for (std::u16string_view name : {u"PART_EditorPane", u"PART_FileTypesPane", u"PART_GeneralPane"}) {
        auto pane = GetTemplateChild<platform::FrameworkElement>(name);
        if (pane) pane->SetVisibility(number == index ? platform::Visibility::Visible : platform::Visibility::Collapsed);
        ++number;
    }
}

}  // namespace veltramond::app
