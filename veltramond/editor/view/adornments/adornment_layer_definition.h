#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/ordering.h"

#include <string>
#include <vector>

namespace veltramond::editor {

/// Names a layer of the text area, and says between which others it lies: an ordering after another one means below it.
class AdornmentLayerDefinition {
public:
    /// An empty key is an ArgumentNullException.
    explicit AdornmentLayerDefinition(std::u16string key, std::vector<text::Ordering> orderings = {});

    const std::u16string& Key() const { return key; }
    const std::vector<text::Ordering>& Orderings() const { return orderings; }

private:
    std::u16string key;
    std::vector<text::Ordering> orderings;
};

/// The editor's own layers, from the bottom to the top.
class AdornmentLayerDefinitions {
public:
    static const AdornmentLayerDefinition& TextBackground();
    static const AdornmentLayerDefinition& Highlight();
    static const AdornmentLayerDefinition& Guides();
    static const AdornmentLayerDefinition& Selection();
    static const AdornmentLayerDefinition& CollapsedRegion();
    static const AdornmentLayerDefinition& Squiggle();
    static const AdornmentLayerDefinition& TextForeground();
    static const AdornmentLayerDefinition& Caret();
    static const AdornmentLayerDefinition& OverlayPanes();
};

}  // namespace veltramond::editor
