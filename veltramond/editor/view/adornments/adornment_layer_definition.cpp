/*
 * Defines the editor's own layers as one fixed stack, from which each accessor picks its entry.
 * DefineLayers turns the list of keys into definitions with orderings, and DefinitionOf keeps them
 * for the whole run and looks them up by the position of the enum value. The public accessors are
 * thin names over that lookup.
 */
#include "veltramond/editor/view/adornments/adornment_layer_definition.h"

#include "veltramond/base/errors.h"

namespace veltramond::editor {

AdornmentLayerDefinition::AdornmentLayerDefinition(std::u16string key, std::vector<text::Ordering> orderings)
    : key(std::move(key)), orderings(std::move(orderings)) {
    // The parameter of the same name has been moved from by now, so the member is the one to
    // check.
    if (this->key.empty()) throw base::ArgumentNullException(u"key");
}

namespace {

// The values are indexes into the definitions, so their order must be that of `keysFromBottom`. A
// new layer needs its place in both.
enum class BuiltInLayer : size_t {
    TextBackground,
    Highlight,
    Guides,
    Selection,
    CollapsedRegion,
    Squiggle,
    TextForeground,
    Caret,
    OverlayPanes,
};

/// Each layer is ordered against all that lie above it, so that layers of others can name any of them.
std::vector<AdornmentLayerDefinition> DefineLayers() {
    const std::u16string keysFromBottom[] = {u"Text Background",  u"Highlight", u"Guides",          u"Selection",
                                             u"Collapsed Region", u"Squiggle",  u"Text Foreground", u"Caret",
                                             u"OverlayPanes"};
    std::vector<AdornmentLayerDefinition> definitions;
    // With nine keys, the lowest gets eight orderings, Caret gets one, after OverlayPanes, and
    // OverlayPanes gets none.
    for (auto key = std::begin(keysFromBottom); key != std::end(keysFromBottom); ++key) {
        std::vector<text::Ordering> orderings;
        for (auto above = key + 1; above != std::end(keysFromBottom); ++above)
            orderings.emplace_back(*above, text::OrderPlacement::After);
        definitions.emplace_back(*key, std::move(orderings));
    }
    return definitions;
}

const AdornmentLayerDefinition& DefinitionOf(BuiltInLayer layer) {
    // Made on the first call and never changed afterwards, so the references that the accessors
    // hand out stay valid.
    static const std::vector<AdornmentLayerDefinition> definitions = DefineLayers();
    return definitions[static_cast<size_t>(layer)];
}

}  // namespace

const AdornmentLayerDefinition& AdornmentLayerDefinitions::TextBackground() {
    return DefinitionOf(BuiltInLayer::TextBackground);
}
const AdornmentLayerDefinition& AdornmentLayerDefinitions::Highlight() {
    return DefinitionOf(BuiltInLayer::Highlight);
}
const AdornmentLayerDefinition& AdornmentLayerDefinitions::Guides() {
    return DefinitionOf(BuiltInLayer::Guides);
}
const AdornmentLayerDefinition& AdornmentLayerDefinitions::Selection() {
    return DefinitionOf(BuiltInLayer::Selection);
}
const AdornmentLayerDefinition& AdornmentLayerDefinitions::CollapsedRegion() {
    return DefinitionOf(BuiltInLayer::CollapsedRegion);
}
const AdornmentLayerDefinition& AdornmentLayerDefinitions::Squiggle() {
    return DefinitionOf(BuiltInLayer::Squiggle);
}
const AdornmentLayerDefinition& AdornmentLayerDefinitions::TextForeground() {
    return DefinitionOf(BuiltInLayer::TextForeground);
}
const AdornmentLayerDefinition& AdornmentLayerDefinitions::Caret() {
    return DefinitionOf(BuiltInLayer::Caret);
}
const AdornmentLayerDefinition& AdornmentLayerDefinitions::OverlayPanes() {
    return DefinitionOf(BuiltInLayer::OverlayPanes);
}

}  // namespace veltramond::editor
