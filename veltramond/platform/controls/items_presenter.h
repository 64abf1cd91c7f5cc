#pragma once

#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::platform {

/// Stands in the template of an items control where its panel goes.
class ItemsPresenter : public FrameworkElement {
    CLASS(ItemsPresenter, FrameworkElement)
public:
    /// Makes the panel now, if it is not there yet; otherwise the first measure does.
    void ShowPanel();

protected:
    void PrepareContent() override { ShowPanel(); }
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    friend class ItemsControl;
    void Show(const Ref<UIElement>& panel);
};

}  // namespace veltramond::platform
