#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/platform/drawing/thickness.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/ui/data/value_converters.h"

namespace veltramond::docking {

/// Takes the middle out of long titles.
class TitleConverter : public ui::ValueConverter {
    CLASS(TitleConverter, ui::ValueConverter)
public:
    /// What stands in place of the middle.
    const std::u16string& Patch() const { return patch; }
    void SetPatch(std::u16string value) { patch = std::move(value); }
    // How much of both ends is kept.
    int Prefix() const { return prefix; }
    void SetPrefix(int value) { prefix = value; }
    int Suffix() const { return suffix; }
    void SetSuffix(int value) { suffix = value; }

protected:
    Value ToTarget(const Value& value, const Context& context) const override;

private:
    std::u16string patch = u"...";
    int prefix = 20;
    int suffix = 15;
};

/// Lets data through, and no elements: an element can stand in one place only.
class NonUIElementConverter : public ui::ValueConverter {
    CLASS(NonUIElementConverter, ui::ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context& context) const override;
};

/// Data are shown by one template, as titles are. Elements show themselves.
class NonUIElementTemplateSelector : public platform::DataTemplateSelector {
    CLASS(NonUIElementTemplateSelector, platform::DataTemplateSelector)
public:
    const Ref<platform::DataTemplate>& Template() const { return dataTemplate; }
    void SetTemplate(Ref<platform::DataTemplate> value) { dataTemplate = std::move(value); }
    Ref<platform::DataTemplate> SelectTemplate(const Value& item, platform::DependencyObject& container) override;

private:
    Ref<platform::DataTemplate> dataTemplate;
};

/// Turns what was written for tabs at the top to those at another side.
platform::Thickness Rotate(const platform::Thickness& thickness, Side tabStripPlacement);

}  // namespace veltramond::docking
