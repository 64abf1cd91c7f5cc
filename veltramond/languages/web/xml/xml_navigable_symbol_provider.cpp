/*
 * Fills the symbol selector from the syntax tree. Without a parent symbol it lists the elements
 * around a place, and with one that element and its attributes. GetSymbols first brings each
 * offset into the snapshot of the tree, as SymbolList looks nodes up by it and builds the ranges
 * of its symbols on the same snapshot.
 */
#include "veltramond/languages/web/xml/xml_navigable_symbol_provider.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/languages/web/xml/syntax_tree.h"
#include "veltramond/languages/web/xml/xml_parser.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>

namespace veltramond::languages::xml {
namespace {

using editor::HtmlContentProvider;
using editor::NavigableSymbol;

// Collects symbols in the order in which they are listed, each with its level. The reference to
// the tree keeps the nodes alive while plain pointers to them are in use.
class SymbolList {
public:
    explicit SymbolList(base::Ref<XmlParseData> tree) : tree(std::move(tree)) {}

    /// The elements from the outermost to the innermost one around a place. Next to each stand its siblings, and below the
    /// last one its children.
    void AddElements(int32_t offset) {
        auto* root = static_cast<CompilationUnit*>(tree->Ast());
        std::vector<const Element*> path;
        // Goes from the innermost node up to the root and keeps only elements, so the path has to
        // be turned round afterwards.
        for (const IAstNode* node = root->FindDescendantNode(offset); node; node = node->Parent())
            if (const auto* element = dynamic_cast<const Element*>(node)) path.push_back(element);
        std::ranges::reverse(path);
        // Outside of all elements, as in a comment before the first one, the outermost elements
        // are listed with their children.
        if (path.empty()) {
            for (const auto* element : ElementsIn(root->nodes)) {
                Add(*element, 0);
                for (const auto* child : ChildrenOf(*element)) Add(*child, 1);
            }
            return;
        }
        // Those that follow the path are added on the way back.
        struct Rest {
            std::vector<const Element*> elements;
            size_t next;
        };
        // A stack in place of recursion. Take a with the children b and c, and d in b: for a place
        // in b the path is a, b, and the list becomes a at level 0, b at 1, d at 2 and then c at
        // 1. The first level holds the outermost element alone, without its siblings.
        std::vector<Rest> levels = {{{path[0]}, 0}};
        while (!levels.empty()) {
            Rest& rest = levels.back();
            if (rest.next == rest.elements.size()) {
                levels.pop_back();
                continue;
            }
            // The element is copied out and the position moved on before a level is added below,
            // since that may move the levels in memory and leave the reference invalid.
            const Element* element = rest.elements[rest.next++];
            size_t level = levels.size() - 1;
            Add(*element, static_cast<int>(level));
            // Only elements on the path are opened. Below its last one the level is past the end
            // of the path, so grandchildren are not listed.
            if (level < path.size() && element == path[level]) levels.push_back({ChildrenOf(*element), 0});
        }
    }

    void AddElementWithAttributes(int32_t offset) {
        // This does not go up to the parents: if the node at the place is not an element itself,
        // the list stays empty.
        const auto* element = dynamic_cast<const Element*>(tree->Ast()->FindDescendantNode(offset));
        if (!element) return;
        Add(*element, 0);
        for (const auto* attribute : element->attributes)
            Add(*attribute, attribute->name, u"XmlAttribute", 1, attribute->StartOffset());
    }

    std::vector<base::Ref<NavigableSymbol>> symbols;

private:
    static std::vector<const Element*> ElementsIn(const AstList<IAstNode*>& nodes) {
        std::vector<const Element*> elements;
        for (const auto* node : nodes)
            if (const auto* element = dynamic_cast<const Element*>(node)) elements.push_back(element);
        return elements;
    }
    static std::vector<const Element*> ChildrenOf(const Element& element) {
        // An empty element may have no content node, and then it has no children.
        return element.content ? ElementsIn(element.content->nodes) : std::vector<const Element*>();
    }

    void Add(const Element& element, int level) {
        Add(element, element.name, u"XmlTag", level, element.NameRange().startOffset);
    }
    void Add(const IAstNode& node, std::u16string_view name, std::u16string_view image, int level,
             std::optional<int32_t> navigationOffset) {
        text::TextSnapshotRange range;
        // Both offsets are optional. If one is missing, the symbol keeps a default range.
        if (node.StartOffset() && node.EndOffset()) range = {tree->Snapshot(), *node.StartOffset(), *node.EndOffset()};
        // The name comes from the document and must be escaped, or its characters could be read as
        // markup. An element that has no name yet is shown as "?".
        std::u16string markup = editor::TipMarkup::Picture(image) + HtmlContentProvider::Escape(name.empty() ? u"?" : name);
        symbols.push_back(base::Make<NavigableSymbol>(range, base::Make<HtmlContentProvider>(markup), level));
        if (navigationOffset) symbols.back()->SetNavigationSnapshotOffset({tree->Snapshot(), *navigationOffset});
    }

    base::Ref<XmlParseData> tree;
};

}  // namespace

editor::NavigableSymbolSet XmlNavigableSymbolProvider::GetSymbols(const editor::NavigableRequestContext& context,
                                                                  const text::TextSnapshotOffset& snapshotOffset,
                                                                  const base::Ref<NavigableSymbol>& parentSymbol) {
    if (!snapshotOffset.Snapshot()) throw base::ArgumentNullException(u"snapshotOffset");
    auto document = base::As<text::CodeDocument>(snapshotOffset.Snapshot()->Document());
    auto tree = document ? base::As<XmlParseData>(document->ParseData()) : nullptr;
    bool isForSelector = context.Key() == editor::NavigableRequestContexts::NavigableSymbolSelector.Key();
    // Other requests, and documents that have no tree yet, get an empty set.
    if (!isForSelector || !tree || !tree->Ast() || !tree->Snapshot()) return {};

    // The tree may be that of another text.
    auto translate = [&](const text::TextSnapshotOffset& offset) {
        return offset.TranslateTo(tree->Snapshot(), text::TextOffsetTrackingMode::Negative).Offset();
    };
    SymbolList list(tree);
    if (!parentSymbol) {
        list.AddElements(translate(snapshotOffset));
    } else if (const auto& place = parentSymbol->NavigationSnapshotOffset()) {
        // The place to navigate to, which is the start of the name for an element, goes before the
        // range. The start of the range serves only if there is no such place.
        list.AddElementWithAttributes(translate(*place));
    } else if (const auto& range = parentSymbol->SnapshotRange(); !range.IsDeleted()) {
        list.AddElementWithAttributes(translate({range.Snapshot(), range.StartOffset()}));
    }
    return {std::move(list.symbols), !parentSymbol};
}

}  // namespace veltramond::languages::xml
