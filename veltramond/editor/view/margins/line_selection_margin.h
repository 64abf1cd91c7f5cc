#pragma once

#include "veltramond/editor/view/margins/editor_view_margin.h"
#include "veltramond/ui/input/input_adapter.h"

#include <memory>

namespace veltramond::editor {

/// A margin where a press selects whole lines.
class LineSelectionMargin : public EditorViewMargin {
    CLASS(LineSelectionMargin, EditorViewMargin)
protected:
    using EditorViewMargin::EditorViewMargin;
    void OnConstructed() override;

private:
    std::unique_ptr<ui::InputAdapter> input;
    Subscription pressed;
};

}  // namespace veltramond::editor
