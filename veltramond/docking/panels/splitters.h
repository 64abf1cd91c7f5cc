#pragma once

#include "veltramond/docking/logic/split_drag_processor.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/ui/input/input_adapter.h"

namespace veltramond::docking {

/// A bar that is dragged to give room from one side to the other. Follows the pointer, and leaves the rest to a processor.
/// Visual states: "Normal", "Highlighted"; "Horizontal", "Vertical".
class SplitterBase : public platform::Control, public ISplitter {
    CLASS(SplitterBase, platform::Control)
public:
    static const platform::DependencyProperty& IsHighlightedProperty();
    bool IsHighlighted() const;
    void SetIsHighlighted(bool value) override;
    /// How thick the splitters of a dock site are, in whole pixels.
    static double ExtentIn(const DockSite* dockSite);
    /// Of the line of parts that it divides: a horizontal one stands upright.
    static const platform::DependencyProperty& OrientationProperty();
    platform::Orientation Orientation() const override;
    void SetOrientation(platform::Orientation value);

    /// Where it begins, along the line of parts.
    double Offset() const { return offset; }
    void SetOffset(double value) { offset = value; }
    Rect GetBounds() const override;
    double TranslationOffset() const;
    void SetTranslationOffset(double value) override;

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    /// Null when there is nothing to drag.
    virtual std::unique_ptr<ISplitDragProcessor> CreateSplitDragProcessor() = 0;

private:
    void OnOrientationChanged();
    void UpdateVisualState();
    void OnPointerOver(bool value);
    void OnPressed(const ui::InputPointerButtonEventArgs& arguments);
    void OnMoved(const ui::InputPointerEventArgs& arguments);
    /// Answers whether there was a drag.
    bool EndDrag(const ui::InputPointerEventArgs& arguments);

    std::unique_ptr<ui::InputAdapter> adapter;
    std::vector<Subscription> subscriptions;
    // While it is dragged
    std::unique_ptr<ISplitDragProcessor> processor;
    Subscription keys;
    double offset = 0;
    bool isPointerOver = false;
};

/// Between two slots of a split container. Its panel places it.
class SplitContainerSplitter : public SplitterBase {
    CLASS(SplitContainerSplitter, SplitterBase)
public:
    void Place(double newOffset, const Ref<platform::UIElement>& before, const Ref<platform::UIElement>& after);
    Ref<platform::UIElement> ElementBefore() const override { return elementBefore.lock(); }
    Ref<platform::UIElement> ElementAfter() const override { return elementAfter.lock(); }

protected:
    std::unique_ptr<ISplitDragProcessor> CreateSplitDragProcessor() override;

private:
    WeakRef<platform::UIElement> elementBefore;
    WeakRef<platform::UIElement> elementAfter;
};

/// At the inner edge of an auto-hidden container that has slid in.
class AutoHideContainerSplitter : public SplitterBase {
    CLASS(AutoHideContainerSplitter, SplitterBase)
public:
    Ref<platform::UIElement> ElementBefore() const override;
    Ref<platform::UIElement> ElementAfter() const override { return ElementBefore(); }

protected:
    std::unique_ptr<ISplitDragProcessor> CreateSplitDragProcessor() override;
};

}  // namespace veltramond::docking
