/*
 * Keeps spacer adornments in step with the lines of a text view, whose layout events report lines
 * as removed, translated, or added and updated. The keys of a line's spacers lead to its
 * adornments in the layer.
 */
#include "editor/view/adornments/spacer_adornment_managers.h"

namespace veltramond::editor {

void SpacerAdornmentManagerBase::OnConstructed() {
    AdornmentManagerBase::OnConstructed();
    layout = View().TextAreaLayout().Subscribe(
        [this](TextView&, const TextViewTextAreaLayoutEventArgs& arguments) { OnTextAreaLayout(arguments); });
}

void SpacerAdornmentManagerBase::OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments) {
    for (const auto& line : arguments.removedViewLines) {
        for (const Value& key : GetSpacerKeys(*line)) {
            AdornmentLayer()->RemoveAdornments(AdornmentChangeReason::ViewLineRemoved,
                                               AdornmentLayer()->FindAdornments(key));
        }
    }
    for (const auto& line : arguments.translatedViewLines) {
        for (const Value& key : GetSpacerKeys(*line)) {
            // Adornments of a line that only moved are shifted by the same distance, not built
            // again.
            for (const auto& adornment : AdornmentLayer()->FindAdornments(key))
                adornment->Translate(0, line->TranslationY());
        }
    }
    for (const auto& line : arguments.addedOrUpdatedViewLines) AddAdornments(line);
}

}  // namespace veltramond::editor
