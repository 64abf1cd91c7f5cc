#pragma once

#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/platform/input/input_event.h"

namespace veltramond::platform {

/// Sends keys along the way from the focused element to the window's content, then types what they stand for.
class KeyboardRouter {
public:
    explicit KeyboardRouter(ViewContext& view) : view(view) {}

    void Process(const KeyInput& input);
    void Process(const TextInput& input);

private:
    /// Answers whether somebody handled the key, or it moved the focus.
    bool Route(const KeyInput& input);
    bool MoveFocus();

    ViewContext& view;
};

}  // namespace veltramond::platform
