#pragma once

#include "veltramond/platform/controls/combo_box.h"

namespace veltramond::app {

/// A combo box whose items are all values of an option, shown by their names. A value that is none of them stays until the
/// user chooses another one.
class OptionComboBox : public platform::ComboBox {
    CLASS(OptionComboBox, platform::ComboBox)
public:
    /// For bindings to the option.
    PROPERTY(base::Value, Option)

protected:
    void OnConstructed() override;
    void OnSelectionChanged(const platform::SelectionChangedEventArgs& change) override;
    virtual std::vector<base::Value> Choices() const { return {}; }

private:
    void OnOptionChanged();

    bool isShowing = false;
};

class CharacterEncodingComboBox : public OptionComboBox {
    CLASS(CharacterEncodingComboBox, OptionComboBox)
protected:
    std::vector<base::Value> Choices() const override;
};

class FontFamilyComboBox : public OptionComboBox {
    CLASS(FontFamilyComboBox, OptionComboBox)
protected:
    std::vector<base::Value> Choices() const override;
};

class LineEndComboBox : public OptionComboBox {
    CLASS(LineEndComboBox, OptionComboBox)
protected:
    std::vector<base::Value> Choices() const override;
};

class ThemeComboBox : public OptionComboBox {
    CLASS(ThemeComboBox, OptionComboBox)
protected:
    std::vector<base::Value> Choices() const override;
};

}  // namespace veltramond::app
