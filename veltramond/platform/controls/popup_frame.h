#pragma once

#include "veltramond/platform/elements/border.h"

namespace veltramond::platform {

/// The border of everything that floats above the window's content: it throws a soft shadow.
class PopupFrame : public Border {
    CLASS(PopupFrame, Border)
protected:
    void OnRender(DrawingSession& session) override;
    /// What lies in the shadow can be clicked.
    bool HitsOwnContent(Point point) const override;
    Rect RenderBounds() const override;
};

}  // namespace veltramond::platform
