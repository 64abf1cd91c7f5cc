/*
 * Keeps adornments in step with the gaps between characters or lines that they fill. A layout
 * event of the view is worked through in one order: adornments of removed lines go, those of
 * translated lines move along, and added or updated lines get new ones. A gap's key finds the
 * adornments, and their anchor line tells which of several lines with the same key owns them.
 */
#include "veltramond/editor/view/adornments/spacer_adornment_managers.h"

#include <algorithm>

namespace veltramond::editor {

void SpacerAdornmentManagerBase::OnConstructed() {
    AdornmentManagerBase::OnConstructed();
    layout = View().TextAreaLayout().Subscribe(
        [this](TextView&, const TextViewTextAreaLayoutEventArgs& arguments) { OnTextAreaLayout(arguments); });
}

std::vector<Ref<Adornment>> SpacerAdornmentManagerBase::FindAdornments(const TextViewLine& viewLine,
                                                                       const ITextViewLine* owner) const {
    std::vector<Ref<Adornment>> found;
    for (const Value& key : GetSpacerKeys(viewLine)) {
        std::ranges::copy_if(AdornmentLayer()->FindAdornments(key), std::back_inserter(found),
                             [&](const auto& adornment) { return adornment->Anchor().viewLine.get() == owner; });
    }
    return found;
}

void SpacerAdornmentManagerBase::OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments) {
    for (const auto& line : arguments.removedViewLines) {
        AdornmentLayer()->RemoveAdornments(AdornmentChangeReason::ViewLineRemoved, FindAdornments(*line, line.get()));
    }
    for (const auto& line : arguments.translatedViewLines) {
        for (const auto& adornment : FindAdornments(*line, line.get())) adornment->Translate(0, line->TranslationY());
    }
    // A tag that spans several lines opens a gap above the first and one below the last.
    for (const auto& line : arguments.addedOrUpdatedViewLines) {
        AddAdornments(line);
        // New adornments may have no line yet. Once they are claimed here, the two loops above can
        // find them at a later layout.
        for (const auto& adornment : FindAdornments(*line, nullptr)) adornment->AnchorTo(line);
    }
}

}  // namespace veltramond::editor
