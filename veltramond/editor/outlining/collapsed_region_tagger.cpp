/*
 * Reports the collapsed nodes of an outlining manager as tags for one view. Both GetTags overloads
 * go through VisitTags, which asks the manager for the nodes in the wanted ranges and has MakeTag
 * build a tag for each. The size in the tag is the room that the box gets in the line.
 */
#include "veltramond/editor/outlining/collapsed_region_tagger.h"

#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/editor/printing/printer_view.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/ui/drawing/text_layout.h"

#include <cmath>

namespace veltramond::editor {

/// Between the border of a box and its text.
static constexpr double Padding = 4;

// The view must already be owned by a shared pointer, or shared_from_this throws. The manager is
// moved only after the base class has been given its document.
CollapsedRegionTagger::CollapsedRegionTagger(TextView& view, Ref<OutliningManager> manager)
    : Tagger(u"CollapsedRegion", {}, manager->Document(), false),
      view(std::static_pointer_cast<TextView>(view.shared_from_this())),
      manager(std::move(manager)) {}

void CollapsedRegionTagger::OnConstructed() {
    Tagger::OnConstructed();
    tagsChanged = manager->TagsChanged().Subscribe([this](auto&, const auto& arguments) { OnTagsChanged(arguments); });
}

Ref<CollapsedRegionTag> CollapsedRegionTagger::MakeTag(Value key, const OutliningNode& node) {
    std::u16string text = OutliningManager::GetCollapsedNodeContent(node);
    auto target = view.lock();
    if (target && target->Canvas()) {
        const platform::Font& font = target->DefaultFont();
        if (!lastBox || lastBox->text != text || lastBox->font != font) {
            auto layout = target->Canvas()->CreateTextLayout(text, 0, font, platform::Colors::Black);
            // Padding counts on both sides: a text 17.3 wide gives 18 plus 8, so 26.
            double width = std::ceil(layout->Lines().front().Width()) + 2 * Padding;
            // A sign from another font must not make the line higher.
            auto metrics = platform::MeasureFont(font);
            lastBox = {text, font, {width, metrics.height}, metrics.baseline};
        }
        return Make<CollapsedRegionTag>(std::move(key), std::move(text), lastBox->size, lastBox->baseline);
    }
    // Without a view or canvas nothing can be measured. This size is not put in lastBox, so a
    // later request still measures.
    return Make<CollapsedRegionTag>(std::move(key), std::move(text), platform::Size(21, 0), 0);
}

template <class T>
bool CollapsedRegionTagger::VisitTags(const text::TagRequest& request, const text::TagSink<T>& sink) {
    auto page = base::As<PrinterView>(view.lock());
    auto printSettings = page ? page->Corvanta().PrintSettings() : nullptr;
    // A page without print settings, or whose settings do not allow folded nodes, gets no tags.
    // The result is true because the sink has not asked to stop.
    if (page && !(printSettings && printSettings->areCollapsedOutliningNodesAllowed)) return true;
    bool wantsMore = true;
    manager->VisitCollapsedNodes(request.snapshotRanges, [&](const OutliningManager::CollapsedNode& collapsed) {
        // A false from the sink ends the visit and is passed on to the caller.
        wantsMore = sink({collapsed.snapshotRange, MakeTag(collapsed.key, collapsed.node)});
        return wantsMore;
    });
    return wantsMore;
}

bool CollapsedRegionTagger::GetTags(const text::TagRequest& request, const text::TagSink<ICollapsedRegionTag>& sink) {
    return VisitTags(request, sink);
}

bool CollapsedRegionTagger::GetTags(const text::TagRequest& request, const text::TagSink<IIntraTextSpacerTag>& sink) {
    return VisitTags(request, sink);
}

}  // namespace veltramond::editor
