#pragma once

#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/platform/drawing/brush.h"

namespace veltramond::editboxes {

/// An edit box that shows a sample of its value beside the text.
class SwatchEditBoxBase : public PartEditBoxBase {
    CLASS(SwatchEditBoxBase, PartEditBoxBase)
public:
    PROPERTY(bool, HasText)
    PROPERTY(bool, HasSwatch)
    PROPERTY(platform::Thickness, SwatchMargin)
    /// Having no value only means that several differ.
    PROPERTY(bool, IsMixed)
    /// What the text stands for; a red stroke when that is nothing, and a dash when it is mixed.
    READ_ONLY_PROPERTY(Ref<platform::Brush>, SwatchBrush)

protected:
    /// Null for no value.
    virtual Ref<platform::Brush> CurrentSwatch() const = 0;

    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnIntermediateValueChanged(const Value&, const Value&) override { UpdateSwatchBrush(); }

private:
    void UpdateSwatchBrush();
    void UpdateText();
};

}  // namespace veltramond::editboxes
