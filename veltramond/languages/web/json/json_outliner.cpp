/*
 * Turns the arrays and objects of a syntax tree into regions that the editor can fold. AddRegion
 * looks at one node and leaves its children to the caller; other nodes, and those without a start,
 * add nothing.
 */
#include "veltramond/languages/web/json/json_outliner.h"

#include "veltramond/languages/web/javascript/syntax_tree.h"

namespace veltramond::languages::json {
namespace {

using editor::OutliningNodeDefinition;
using javascript::JavaScriptAstNodeId;

base::Ref<const OutliningNodeDefinition> MakeDefinition(std::u16string key, std::u16string folded, bool isImplementation) {
    auto definition = base::Make<OutliningNodeDefinition>(std::move(key));
    definition->SetDefaultCollapsedContent(std::move(folded));
    definition->SetIsImplementation(isImplementation);
    return definition;
}

}  // namespace

void AddRegion(editor::RangeOutliningSourceBase& regions, const text::parsing::IAstNode& node) {
    // Both definitions are made at the first call and shared by all regions after it. They differ
    // in the folded text and in the flag, which is set for arrays only.
    static const auto array = MakeDefinition(u"ArrayInitializerExpression", u"[\u2026]", true);
    static const auto object = MakeDefinition(u"ObjectInitializerExpression", u"{\u2026}", false);
    bool isArray = node.Id() == JavaScriptAstNodeId::ArrayInitializerExpression;
    bool isObject = node.Id() == JavaScriptAstNodeId::ObjectInitializerExpression;
    if (!node.StartOffset() || !(isArray || isObject)) return;
    const auto& definition = isArray ? array : object;
    // A node whose end is unknown still gets a region, opened at its start and left open.
    if (node.EndOffset()) {
        regions.AddNode({*node.StartOffset(), *node.EndOffset()}, definition);
    } else {
        regions.AddOpenNode(*node.StartOffset(), definition);
    }
}

}  // namespace veltramond::languages::json
