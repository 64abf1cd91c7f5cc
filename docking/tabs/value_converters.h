#pragma once

#include "docking/docking_types.h"
#include "platform/drawing/thickness.h"
#include "ui/shared/data/value_converters.h"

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

/// Turns what was written for tabs at the top to those at another side.
platform::Thickness Rotate(const platform::Thickness& thickness, Side tabStripPlacement);

}  // namespace veltramond::docking
