#pragma once

#include "veltramond/editor/view/adornments/adornment_manager.h"
#include "veltramond/text/model/text_position_range_collection.h"

namespace veltramond::editor {

class CaretManager;
class EditorView;

/// Shows the carets of a view: one for each selected range, and one in each row of a block without width. The primary one is
/// brighter. Moving and blinking change rectangles that are there already, and never the text below.
class CaretAdornmentManager final : public AdornmentManagerBase {
    CLASS(CaretAdornmentManager, AdornmentManagerBase)
public:
    explicit CaretAdornmentManager(EditorView& view);

    void UpdateCaretLocations();
    void UpdateCaretBrush();
    void UpdateCaretVisibility();

protected:
    void OnConstructed() override;
    void OnClosed() override;

private:
    struct Caret {
        Ref<TextViewLine> line;
        text::TextPosition position;
        bool isPrimary;
    };
    // The carets in view
    std::vector<Caret> FindCarets(const text::ITextPositionRangeCollection& ranges) const;
    std::vector<Caret> FindBlockCarets(const text::ITextPositionRangeCollection& ranges) const;

    void PlaceCarets(const std::vector<Caret>& carets);
    Adornment& GetCaretAdornment(size_t index);
    void TrimCaretAdornments(size_t count);
    void UpdateOpacities();

    EditorView& view;
    std::vector<Ref<Adornment>> caretAdornments;
    int primaryCaretIndex = -1;
    bool isVisible = false;
    Subscription layout;
};

}  // namespace veltramond::editor
