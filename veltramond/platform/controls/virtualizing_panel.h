#pragma once

#include "veltramond/platform/elements/panel.h"

namespace veltramond::platform {

class ItemsControl;

/// A panel of an items control that has containers only for the items that it shows. It makes and removes them in its
/// measure.
class VirtualizingPanel : public Panel {
    CLASS(VirtualizingPanel, Panel)
protected:
    /// Null when the panel serves no items control.
    ItemsControl* Owner() const { return owner; }
    int ItemCount() const;
    /// The item's container, a new one if need be.
    Ref<UIElement> MakeContainer(int index);
    /// Removes the containers of all other items. The one that holds the focus stays, out of sight.
    void KeepContainers(int first, int last);
    virtual void OnItemsChanged() { InvalidateMeasure(); }

private:
    friend class ItemsControl;

    ItemsControl* owner = nullptr;
};

}  // namespace veltramond::platform
