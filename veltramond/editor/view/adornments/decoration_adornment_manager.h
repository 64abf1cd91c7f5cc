#pragma once

#include "veltramond/editor/view/adornments/adornment_manager.h"

namespace veltramond::editor {

/// The part of decoration managers that does not depend on the type of their tags.
class DecorationAdornmentManager : public AdornmentManagerBase {
    CLASS(DecorationAdornmentManager, AdornmentManagerBase)
protected:
    using AdornmentManagerBase::AdornmentManagerBase;
    void OnConstructed() override;
    void OnClosed() override { layout = {}; }

    /// Adorns a line anew, which has no adornments now.
    virtual void AddAdornmentsToViewLine(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine) = 0;
    /// The visible boxes on a line of a range that is tagged.
    std::vector<TextBounds> GetDecorationBounds(const TextViewLine& viewLine, const text::TextSnapshotRange& tagRange) const;
    void OnTagsChanged(const text::TagsChangedEventArgs& arguments);

private:
    void AdornAnew(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine);
    void OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments);

    Subscription layout;
    /// Since the last layout, and not shown yet.
    bool haveTagsChanged = false;
};

/// Decorates the text below each tag of type T: marks, boxes, wavy lines.
template <class T>
class DecorationAdornmentManagerBase : public DecorationAdornmentManager {
    CLASS(DecorationAdornmentManagerBase, DecorationAdornmentManager)
protected:
    using DecorationAdornmentManager::DecorationAdornmentManager;

    void OnConstructed() override {
        DecorationAdornmentManager::OnConstructed();
        tags = View().template CreateTagAggregator<T>();
        tagsChanged = tags->TagsChanged().Subscribe([this](auto&, const auto& arguments) { OnTagsChanged(arguments); });
    }
    void OnClosed() override {
        DecorationAdornmentManager::OnClosed();
        tagsChanged = {};
        tags.reset();
    }

    /// One call for each box of text that the tag covers.
    virtual void AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                              const text::TagSnapshotRange<T>& tagRange, const TextBounds& bounds) = 0;

private:
    void AddAdornmentsToViewLine(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine) override {
        text::NormalizedTextSnapshotRangeCollection ranges(viewLine->SnapshotRangeIncludingLineTerminator());
        tags->GetTags({ranges, true}, [&](const text::TagSnapshotRange<T>& tagRange) {
            for (const TextBounds& bounds : GetDecorationBounds(*viewLine, tagRange.snapshotRange))
                AddAdornment(reason, viewLine, tagRange, bounds);
            return true;
        });
    }

    Ref<TextViewTagAggregator<T>> tags;
    Subscription tagsChanged;
};

}  // namespace veltramond::editor
