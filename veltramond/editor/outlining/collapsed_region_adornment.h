/*
 * Declares the box that stands for folded text and the manager that places it. The box keeps the
 * tag and range it was made from and listens for presses through its own input adapter. The
 * manager is handed a tag with its bounds and gives the layer a box of that size.
 */
#pragma once

#include "veltramond/editor/outlining/collapsed_region_tagger.h"
#include "veltramond/editor/view/adornments/spacer_adornment_managers.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/ui/input/input_adapter.h"

#include <memory>

namespace veltramond::editor {

/// The box in place of folded text. A press selects what it hides, a double press unfolds it.
class CollapsedRegionAdornment final : public platform::ContentControl {
    CLASS(CollapsedRegionAdornment, platform::ContentControl)
public:
    using TagRange = text::TagSnapshotRange<CollapsedRegionTag>;

    explicit CollapsedRegionAdornment(TagRange tagRange);

    // Needs a tag in tagRange, as the string belongs to the tag.
    const std::u16string& Text() const { return tagRange.tag->Text(); }
    const text::TextSnapshotRange& SnapshotRange() const { return tagRange.snapshotRange; }

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void OnPressed(const ui::InputPointerButtonEventArgs& arguments);

    TagRange tagRange;
    std::unique_ptr<ui::InputAdapter> input;
    // Declared after input, so it is destroyed before the adapter it listens to.
    Subscription pressed;
    // Each box has its own counter, so one press on each of two boxes is not a double press.
    platform::TapCounter presses;
};

/// Puts such a box where a view's text is folded.
class CollapsedRegionAdornmentManager final : public IntraTextAdornmentManagerBase<CollapsedRegionTag> {
    CLASS(CollapsedRegionAdornmentManager, IntraTextAdornmentManagerBase<CollapsedRegionTag>)
public:
    explicit CollapsedRegionAdornmentManager(TextView& view)
        : IntraTextAdornmentManagerBase(view, AdornmentLayerDefinitions::CollapsedRegion(), false) {}

protected:
    void AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                      const text::TagSnapshotRange<CollapsedRegionTag>& tagRange, const TextBounds& bounds) override;
    void OnClosed() override;
};

}  // namespace veltramond::editor
