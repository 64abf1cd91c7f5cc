#pragma once

#include "veltramond/editor/view/adornments/adornment_manager.h"

namespace veltramond::editor {

/// The base of managers whose adornments stand in the gaps that spacer tags open. The gap's key ties the two together: an
/// adornment has it as its tag.
class SpacerAdornmentManagerBase : public AdornmentManagerBase {
    CLASS(SpacerAdornmentManagerBase, AdornmentManagerBase)
protected:
    using AdornmentManagerBase::AdornmentManagerBase;
    void OnConstructed() override;
    void OnClosed() override { layout = {}; }

    /// The keys of the gaps on a line that this manager fills.
    virtual std::vector<Value> GetSpacerKeys(const TextViewLine& viewLine) const = 0;
    virtual void AddAdornments(const Ref<TextViewLine>& viewLine) = 0;

private:
    void OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments);
    /// Those of one line, which may share its keys with others. Null for those that belong to none yet.
    std::vector<Ref<Adornment>> FindAdornments(const TextViewLine& viewLine, const ITextViewLine* owner) const;

    Subscription layout;
};

/// Fills the gaps between characters whose tags are of class T.
template <class T>
class IntraTextAdornmentManagerBase : public SpacerAdornmentManagerBase {
    CLASS(IntraTextAdornmentManagerBase, SpacerAdornmentManagerBase)
protected:
    using SpacerAdornmentManagerBase::SpacerAdornmentManagerBase;

    virtual void AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                              const text::TagSnapshotRange<T>& tagRange, const TextBounds& bounds) = 0;

private:
    std::vector<Value> GetSpacerKeys(const TextViewLine& viewLine) const override {
        std::vector<Value> keys;
        for (const auto& spacer : viewLine.IntraTextSpacers())
            if (base::As<T>(spacer.tag) && !spacer.tag->Key().IsNull()) keys.push_back(spacer.tag->Key());
        return keys;
    }
    void AddAdornments(const Ref<TextViewLine>& viewLine) override {
        for (const auto& spacer : viewLine->IntraTextSpacers()) {
            auto tag = base::As<T>(spacer.tag);
            if (!tag || spacer.tag->Key().IsNull()) continue;
            TextBounds bounds = viewLine->GetIntraTextSpacerBounds(spacer.tag->Key());
            if (bounds.IsEmpty()) continue;
            AddAdornment(AdornmentChangeReason::ViewLineAddedOrUpdated, viewLine, {spacer.snapshotRange, tag}, bounds);
        }
    }
};

/// Fills the gaps between lines whose tags are of class T.
template <class T>
class IntraLineAdornmentManagerBase : public SpacerAdornmentManagerBase {
    CLASS(IntraLineAdornmentManagerBase, SpacerAdornmentManagerBase)
protected:
    using SpacerAdornmentManagerBase::SpacerAdornmentManagerBase;

    virtual void AddAdornment(const Ref<TextViewLine>& viewLine, const text::TagSnapshotRange<T>& tagRange) = 0;

private:
    std::vector<Value> GetSpacerKeys(const TextViewLine& viewLine) const override {
        std::vector<Value> keys;
        for (const auto& spacer : viewLine.IntraLineSpacers())
            if (base::As<T>(spacer.tag) && !spacer.tag->Key().IsNull()) keys.push_back(spacer.tag->Key());
        return keys;
    }
    void AddAdornments(const Ref<TextViewLine>& viewLine) override {
        for (const auto& spacer : viewLine->IntraLineSpacers()) {
            auto tag = base::As<T>(spacer.tag);
            if (tag && !spacer.tag->Key().IsNull()) AddAdornment(viewLine, {spacer.snapshotRange, tag});
        }
    }
};

}  // namespace veltramond::editor
