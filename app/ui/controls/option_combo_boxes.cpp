/*
 * Fills each combo box with the values of one option and keeps its selection and the Option
 * property in step. The derived class supplies the values through Choices(), and one template
 * shows them all by name. A change on either side is passed to the other, and isShowing keeps a
 * change of Option from coming back as a choice of the user.
 */
#include "app/ui/controls/option_combo_boxes.h"

#include "app/core/models/options.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::app {

using base::Value;

DEFINE_PROPERTY(OptionComboBox, Option, nullptr, platform::Affects::Nothing, &OptionComboBox::OnOptionChanged)

namespace {

/// The family of the first day, which most machines do not have: whatever stands in for it.
const Value& DefaultFamily() {
    return EditorOptions::FontFamilyProperty().DefaultValue();
}

class NameConverter : public base::Object, public platform::IValueConverter {
    CLASS(NameConverter, base::Object)
public:
    Value Convert(const Value& value, const base::Type&, const Value&, std::u16string_view) override {
        if (const auto* encoding = value.TryGet<CharacterEncoding>()) return std::u16string(encoding->DisplayName());
        if (const auto* family = value.TryGet<platform::FontFamily>()) {
            // The default is recognized by its value and not shown by its source, since another
            // font may stand in for it.
            return value == DefaultFamily() ? u"Default" : family->source;
        }
        if (const auto* end = value.TryGet<text::LineTerminator>()) return std::u16string(LineEnd::Of(*end).description);
        // Values of other types, such as the themes, go on unchanged.
        return value;
    }
    Value ConvertBack(const Value& value, const base::Type&, const Value&, std::u16string_view) override { return value; }
};

base::Ref<platform::DataTemplate> NameTemplate() {
    // Binding and template are made on first use and shared by all the boxes. The binding names no
    // path, so the converter gets the item itself.
    static const auto text =
        base::Make<platform::Binding>(platform::Binding::Settings{.converter = base::Make<NameConverter>()});
    static const auto shown = base::Make<platform::DataTemplate>([]() -> base::Ref<platform::UIElement> {
        auto block = base::Make<platform::TextBlock>();
        block->SetTextTrimming(platform::TextTrimming::CharacterEllipsis);
        block->SetBinding(platform::TextBlock::TextProperty(), text);
        return block;
    });
    return shown;
}

}  // namespace

void OptionComboBox::OnConstructed() {
    ComboBox::OnConstructed();
    SetItemTemplate(NameTemplate());
    // Choices() is virtual and would give the empty list of this class if a constructor called it.
    SetItemsSource(base::Make<base::ObservableCollection<Value>>(Choices()));
}

void OptionComboBox::OnOptionChanged() {
    base::Temporarily showing(isShowing, true);
    // An option that is not among the items gives a negative index, so nothing is selected and the
    // placeholder shows.
    ChangeValue(SelectedIndexProperty(), Items().IndexOf(Option()));
    // A family that is not installed is replaced by another one.
    if (SelectedIndex() < 0) SetPlaceholderText(Option().Is<platform::FontFamily>() ? u"Default" : u"");
}

void OptionComboBox::OnSelectionChanged(const platform::SelectionChangedEventArgs& change) {
    ComboBox::OnSelectionChanged(change);
    // A selection that becomes empty does not touch the option, which keeps its value.
    if (!isShowing && SelectedIndex() >= 0) ChangeValue(OptionProperty(), SelectedItem());
}

template <class Values>
static std::vector<Value> Boxed(const Values& values) {
    std::vector<Value> boxed;
    for (const auto& value : values) boxed.emplace_back(value);
    return boxed;
}

std::vector<Value> CharacterEncodingComboBox::Choices() const {
    return Boxed(CharacterEncoding::All());
}

std::vector<Value> FontFamilyComboBox::Choices() const {
    auto choices = Boxed(EditorOptions::FontFamilies());
    // Removing the default first keeps it from appearing twice: A, default, B becomes default, A,
    // B. A default that is not in the list is still put in front.
    std::erase(choices, DefaultFamily());
    choices.insert(choices.begin(), DefaultFamily());
    return choices;
}

std::vector<Value> LineEndComboBox::Choices() const {
    std::vector<Value> choices;
    // Only the terminator is kept as the value, and NameConverter looks up its description again.
    for (const auto& lineEnd : LineEnd::All) choices.emplace_back(lineEnd.lineTerminator);
    return choices;
}

std::vector<Value> ThemeComboBox::Choices() const {
    return {ThemeName::Dark, ThemeName::Light, ThemeName::Obsidian};
}

}  // namespace veltramond::app
