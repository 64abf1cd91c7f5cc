#pragma once

#include "veltramond/editor/view/automation/part_automation_peer.h"
#include "veltramond/editor/view/lines/view_line.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/automation/text_content_provider.h"

#include <string>
#include <vector>

namespace veltramond::editor {

class Corvanta;
class EditorOutliningMargin;
class EditorView;
struct EditorSnapshotChangedEventArgs;

// What assistive programs see of an editor: the control lists its views, each view has its text, and the outlining margin a
// button for each region that starts in view. Margins and the text area have names.

/// The control shows its document in one or two views, which have the numbers of their placements.
class CorvantaAutomationPeer final : public platform::FrameworkElementAutomationPeer,
                                     public platform::IMultipleViewProvider {
    CLASS(CorvantaAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    explicit CorvantaAutomationPeer(Corvanta& owner);

    int CurrentView() const override;
    std::vector<int> GetSupportedViews() const override;
    std::u16string GetViewName(int viewId) const override;
    /// A number that no view can have is an ArgumentException.
    void SetCurrentView(int viewId) override;

protected:
    void OnConstructed() override;
    std::u16string GetLocalizedControlTypeCore() const override { return u"corvanta"; }

private:
    Ref<Corvanta> Editor() const;

    std::vector<Subscription> events;
};

class EditorViewAutomationPeer final : public PartAutomationPeer,
                                       public platform::IScrollProvider,
                                       public platform::ITextProvider2,
                                       public platform::ITextContentProvider,
                                       public platform::IValueProvider {
    CLASS(EditorViewAutomationPeer, PartAutomationPeer)
public:
    explicit EditorViewAutomationPeer(EditorView& owner);

    // The text
    std::u16string Value() const override;
    /// Also where no keyboard may come up on the screen.
    bool IsReadOnly() const override;
    /// An InvalidOperationException when the document cannot be edited.
    void SetValue(std::u16string value) override;
    std::vector<Ref<platform::ITextRangeProvider>> GetVisibleRanges() const override;
    Caret GetCaretRange() const override;
    platform::SupportedTextSelection SupportedTextSelection() const override {
        return platform::SupportedTextSelection::Single;
    }
    Ref<platform::ITextRangeProvider> DocumentRange() const override { return nullptr; }
    std::vector<Ref<platform::ITextRangeProvider>> GetSelection() const override { return {}; }
    Ref<platform::ITextRangeProvider> RangeFromChild(const Ref<AutomationPeer>&) const override { return nullptr; }
    Ref<platform::ITextRangeProvider> RangeFromPoint(Point) const override { return nullptr; }
    Ref<platform::ITextRangeProvider> RangeFromAnnotation(const Ref<AutomationPeer>&) const override { return nullptr; }

    // The text by its offsets. Folded text is there, too, but in no line together with what is to be seen.
    int TextLength() const override;
    std::u16string TextIn(platform::TextSpan span) const override;
    bool IsMultiLine() const override;
    platform::TextSpan LineAt(int offset) const override;
    platform::TextSpan ParagraphAt(int offset) const override;
    int CaretOffset() const override;
    std::vector<platform::TextSpan> SelectedSpans() const override;
    void SelectSpan(platform::TextSpan span) override;
    Rect CharacterArea(int offset) const override;
    int OffsetAt(Point windowPosition) const override;
    void ShowSpan(platform::TextSpan span) override;
    void ReplaceSpan(platform::TextSpan span, const std::u16string& replacement) override;

    // Scrolling, by characters of the text and not by pixels
    bool HorizontallyScrollable() const override { return true; }
    bool VerticallyScrollable() const override { return true; }
    double HorizontalScrollPercent() const override { return 0; }
    double HorizontalViewSize() const override { return 0; }
    double VerticalScrollPercent() const override;
    double VerticalViewSize() const override;
    void Scroll(platform::ScrollAmount horizontal, platform::ScrollAmount vertical) override;
    void SetScrollPercent(double horizontal, double vertical) override;

protected:
    void OnConstructed() override;
    /// That of the control, else of the document's file.
    std::u16string GetNameCore() const override;
    std::u16string GetAutomationIdCore() const override;

private:
    Ref<EditorView> View() const;
    /// The line of the view that shows an offset; null for one that is not in view.
    const ITextViewLine* FindLine(int32_t offset) const;
    void TellIsReadOnly();
    void TellOfSelection();
    void TellOfText(const EditorSnapshotChangedEventArgs& arguments);

    bool wasReadOnly = false;
    std::weak_ptr<text::TextSnapshot> toldSnapshot;
    std::vector<Subscription> events;
};

class EditorOutliningMarginToggleButtonAutomationPeer;

class EditorOutliningMarginAutomationPeer final : public PartAutomationPeer {
    CLASS(EditorOutliningMarginAutomationPeer, PartAutomationPeer)
public:
    explicit EditorOutliningMarginAutomationPeer(EditorOutliningMargin& owner);

protected:
    std::vector<Ref<AutomationPeer>> GetChildrenCore() const override;

private:
    /// Those of the lines in view. Nothing else keeps them, and assistive programs come back to what they were shown.
    mutable std::vector<Ref<EditorOutliningMarginToggleButtonAutomationPeer>> buttons;
};

/// The button beside a line in which regions start.
class EditorOutliningMarginToggleButtonAutomationPeer final : public platform::AutomationPeer,
                                                              public platform::IExpandCollapseProvider {
    CLASS(EditorOutliningMarginToggleButtonAutomationPeer, platform::AutomationPeer)
public:
    EditorOutliningMarginToggleButtonAutomationPeer(EditorOutliningMargin& margin, const ITextViewLine& viewLine);

    /// Whether it belongs to this line, which may have moved since.
    bool IsOf(const ITextViewLine& viewLine) const;
    void Follow(const ITextViewLine& viewLine);

    void Expand() override { SetIsCollapsed(false); }
    void Collapse() override { SetIsCollapsed(true); }
    platform::ExpandCollapseState ExpandCollapseState() const override;

protected:
    std::u16string GetNameCore() const override { return u"Toggle Button"; }
    std::u16string GetClassNameCore() const override { return u"Button"; }
    platform::AutomationControlType GetAutomationControlTypeCore() const override {
        return platform::AutomationControlType::Button;
    }
    std::u16string GetLocalizedControlTypeCore() const override { return u"toggle button"; }
    std::u16string GetAutomationIdCore() const override;
    /// "3,1-9,2;…": where each region starts and ends.
    std::u16string GetItemStatusCore() const override;
    Rect GetBoundingRectangleCore() const override;
    Point GetClickablePointCore() const override { return {}; }

private:
    void SetIsCollapsed(bool value);

    WeakRef<EditorOutliningMargin> margin;
    Rect viewLineBounds;
    text::TextSnapshotRange viewLineSnapshotRange;
};

}  // namespace veltramond::editor
