#pragma once

#include "veltramond/editor/view/lines/spacer_tags.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/text/lexing/tagging/tagger.h"

#include <optional>
#include <string>

namespace veltramond::editor {

class OutliningManager;
class OutliningNode;
class TextView;

/// Hides a folded region, and makes room for the box that stands in its place.
class CollapsedRegionTag final : public Object, public ICollapsedRegionTag, public IIntraTextSpacerTag {
    CLASS(CollapsedRegionTag, Object)
public:
    CollapsedRegionTag(Value key, std::u16string text, platform::Size size, double baseline)
        : key(std::move(key)), text(std::move(text)), size(size), baseline(baseline) {}

    /// Stands for the region as long as that exists.
    Value Key() const override { return key; }
    /// What the box shows.
    const std::u16string& Text() const { return text; }
    platform::Size Size() const override { return size; }
    double Baseline() const override { return baseline; }

private:
    Value key;
    std::u16string text;
    platform::Size size;
    double baseline;
};

/// Tells one view which text of its document is folded. The boxes are as large as the view's font asks.
class CollapsedRegionTagger final : public text::Tagger,
                                    public text::ITagger<ICollapsedRegionTag>,
                                    public text::ITagger<IIntraTextSpacerTag> {
    CLASS(CollapsedRegionTagger, text::Tagger)
public:
    using TagTypes = text::TagTypeList<ICollapsedRegionTag, IIntraTextSpacerTag>;

    CollapsedRegionTagger(TextView& view, Ref<OutliningManager> manager);

    bool GetTags(const text::TagRequest& request, const text::TagSink<ICollapsedRegionTag>& sink) override;
    bool GetTags(const text::TagRequest& request, const text::TagSink<IIntraTextSpacerTag>& sink) override;

protected:
    void OnConstructed() override;

private:
    template <class T>
    bool VisitTags(const text::TagRequest& request, const text::TagSink<T>& sink);
    Ref<CollapsedRegionTag> MakeTag(Value key, const OutliningNode& node);

    WeakRef<TextView> view;
    Ref<OutliningManager> manager;
    Subscription tagsChanged;

    /// The box that was measured last. Most are alike.
    struct Box {
        std::u16string text;
        platform::Font font;
        platform::Size size;
        double baseline;
    };
    std::optional<Box> lastBox;
};

}  // namespace veltramond::editor
