/*
 * Makes elements foldable and supplies the text that stands in for them. AddRegion looks at one
 * syntax node at a time and adds a region for an element that has child nodes and an end tag. The
 * definition attached to the region later reads the folded text out of the snapshot.
 */
#include "veltramond/languages/web/xml/xml_outliner.h"

#include "veltramond/editor/outlining/outlining_node.h"
#include "veltramond/languages/web/xml/syntax_tree.h"

#include <algorithm>

namespace veltramond::languages::xml {
namespace {

/// Shows the attributes on the first line of the start tag.
class ElementDefinition final : public editor::OutliningNodeDefinition {
    CLASS(ElementDefinition, editor::OutliningNodeDefinition)
public:
    explicit ElementDefinition(bool isRoot) : OutliningNodeDefinition(u"Element") { SetIsImplementation(!isRoot); }

    std::u16string GetCollapsedContent(const editor::OutliningNode& node) const override {
        auto range = node.SnapshotRange();
        if (range.IsDeleted()) return DefaultCollapsedContent();
        auto lines = range.Snapshot()->Lines();
        int32_t lineEnd = lines.GetLineTextRange(lines.IndexOf(range.StartOffset())).endOffset;
        std::u16string text = range.Snapshot()->GetSubstring({range.StartOffset(), std::min(range.EndOffset(), lineEnd)},
                                                             text::LineTerminator::Newline);
        // Without a ">" on that line, find returns npos and the whole piece is kept.
        return text.substr(0, text.find(u'>')) + u"...";
    }
};

}  // namespace

void AddRegion(editor::RangeOutliningSourceBase& regions, const text::parsing::IAstNode& node) {
    static const auto root = base::Make<ElementDefinition>(true);
    static const auto inner = base::Make<ElementDefinition>(false);
    if (node.Id() != int32_t(XmlAstNodeId::Element)) return;
    const auto& element = static_cast<const Element&>(node);
    if (!element.content || element.content->nodes.empty() || !element.endTag || !element.endTag->EndOffset()) return;
    bool isRoot = node.Parent() && node.Parent()->Id() == int32_t(XmlAstNodeId::CompilationUnit);
    // The region begins behind the name and stops before the last ">". For <a><b/></a> that is 2
    // to 10, so "<a" and ">" stay visible around the folded text.
    regions.AddNode({element.NameRange().endOffset, *element.endTag->EndOffset() - 1}, isRoot ? root : inner);
}

}  // namespace veltramond::languages::xml
