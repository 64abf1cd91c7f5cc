#pragma once

#include "veltramond/editor/view/editor_view.h"

#include <vector>

namespace veltramond::editor {

/// The one or two views of a control, and how much of it the upper one takes. Part of its control, which tells it when the
/// settings change.
class EditorViewManager {
public:
    explicit EditorViewManager(Corvanta& corvanta) : corvanta(corvanta) {}
    ~EditorViewManager();
    EditorViewManager(const EditorViewManager&) = delete;

    /// The upper view first, if there is one.
    std::vector<Ref<EditorView>> Views() const;
    const Ref<EditorView>& UpperView() const { return upperView; }
    const Ref<EditorView>& LowerView() const { return lowerView; }
    bool HasHorizontalSplit() const { return upperView != nullptr; }
    /// The upper view's part of the height, from 0 to 1. 0 is no split.
    double HorizontalSplitPercentage() const { return horizontalSplitPercentage; }

    /// Makes the first view, or leaves only one.
    void ResetViews();
    /// Commands go to this view from now on. The keyboard focus comes along if it was in the former one.
    void ActivateView(EditorView& view, bool movesFocus);
    /// The view that stays becomes the lower one.
    void RemoveHorizontalSplit(bool keepsLowerView);

    void ProcessHorizontalSplitPercentageChange();
    void UpdateViewCanSplitProperties();
    void NotifyDocumentTextChanged(const EditorSnapshotChangedEventArgs& arguments);

private:
    Ref<EditorView> CreateView(EditorViewPlacement placement);
    void RemoveUpperView();
    void UpdateHost();

    Corvanta& corvanta;
    Ref<EditorView> upperView;
    Ref<EditorView> lowerView;
    double horizontalSplitPercentage = 0;
};

}  // namespace veltramond::editor
