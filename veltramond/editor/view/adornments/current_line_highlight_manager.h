#pragma once

#include "veltramond/editor/view/adornments/adornment_manager.h"

namespace veltramond::editor {

class EditorView;

/// Marks the row with the caret, across the whole width of the active view.
class CurrentLineHighlightManager final : public AdornmentManagerBase {
    CLASS(CurrentLineHighlightManager, AdornmentManagerBase)
public:
    explicit CurrentLineHighlightManager(EditorView& view);

protected:
    void OnConstructed() override;
    void OnIsActiveChanged() override { View().InvalidateRender(); }
    void OnClosed() override;

private:
    void UpdateIsActive();
    void Draw(TextViewDrawContext& context) const;

    EditorView& view;
    Ref<Adornment> highlight;
    std::vector<Subscription> events;
};

}  // namespace veltramond::editor
