/*
 * Finds the foldable regions of a document each time it is parsed. RegisterOutlining puts an
 * OutliningParser in the place of the language's parser; it lets the former one parse and then has
 * Regions walk the resulting tree and the preprocessor directives. Regions takes the definition
 * for each node from DefinitionOf, whose table all documents share, and hands ranges to the
 * outlining source. FoldedPart decides whether only the body of a declaration is folded or all
 * that follows the line where its header ends.
 */
#include "veltramond/languages/dotnet/editing/outlining.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/outlining/outlining_node.h"
#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/text/parsing/parser.h"

#include <algorithm>
#include <map>

namespace veltramond::languages::dotnet {
namespace {

using editor::OutliningNode;
using editor::OutliningNodeDefinition;
using Id = DotNetAstNodeId;
using Definition = base::Ref<const OutliningNodeDefinition>;

/// The first line of a region's text.
std::u16string FirstLineOf(const OutliningNode& node) {
    // Line ends are requested as a single newline, so one search is enough. Without any, find
    // returns npos and substr keeps the whole text.
    auto range = node.SnapshotRange();
    if (range.IsDeleted()) return {};
    std::u16string text = range.GetText(text::LineTerminator::Newline);
    return text.substr(0, text.find(u'\n'));
}

// Starts out collapsed and shows what follows the word `#region` on its first line.
class RegionDefinition final : public OutliningNodeDefinition {
    CLASS(RegionDefinition, OutliningNodeDefinition)
public:
    RegionDefinition() : OutliningNodeDefinition(u"RegionPreprocessorDirective") { SetIsDefaultCollapsed(true); }

    /// Its name.
    std::u16string GetCollapsedContent(const OutliningNode& node) const override {
        constexpr std::u16string_view Word = u"#region";
        std::u16string line = FirstLineOf(node);
        // Case is ignored, so `#Region "Fields"` passes too and shows `"Fields"` with its quotes.
        // A line shorter than the word fails here, which keeps the substr below within the text.
        if (!base::EqualsIgnoreCase(std::u16string_view(line).substr(0, Word.size()), Word))
            return DefaultCollapsedContent();
        std::u16string name(base::Trim(std::u16string_view(line).substr(Word.size())));
        return name.empty() ? DefaultCollapsedContent() : name;
    }
};

// Shows the first line of the comment, so `/// <summary>` becomes `/// <summary> ...`.
class DocumentationDefinition final : public OutliningNodeDefinition {
    CLASS(DocumentationDefinition, OutliningNodeDefinition)
public:
    DocumentationDefinition() : OutliningNodeDefinition(u"DocumentationComment") { SetIsImplementation(true); }

    std::u16string GetCollapsedContent(const OutliningNode& node) const override {
        std::u16string line(base::Trim(FirstLineOf(node)));
        return line.empty() ? DefaultCollapsedContent() : line + u" ...";
    }
};

/// Null for nodes that are not folded.
const Definition& DefinitionOf(int32_t nodeId) {
    // Built once, on first use, and only read afterwards. The references returned stay valid,
    // because the map never changes.
    static const std::map<int32_t, Definition> definitions = [] {
        std::map<int32_t, Definition> all = {{Id::DocumentationComment, base::Make<DocumentationDefinition>()},
                                             {Id::RegionPreprocessorDirective, base::Make<RegionDefinition>()}};
        auto add = [&all](std::initializer_list<int32_t> ids, bool isImplementation) {
            for (int32_t id : ids) {
                // The definition is named by the key that the id has in DotNetAstNodeId.
                auto definition = base::Make<OutliningNodeDefinition>(std::u16string(Id().GetKey(id)));
                definition->SetIsImplementation(isImplementation);
                all.emplace(id, definition);
            }
        };
        add({Id::ClassDeclaration, Id::EnumerationDeclaration, Id::InterfaceDeclaration, Id::NamespaceDeclaration,
             Id::StructureDeclaration},
            false);
        add({Id::AccessorDeclaration, Id::ConstructorDeclaration, Id::EventDeclaration, Id::ExternalAliasDirectiveSection,
             Id::MethodDeclaration, Id::OperatorDeclaration, Id::PropertyDeclaration, Id::UsingDirectiveSection},
            true);
        return all;
    }();
    // Lets the function return a reference even where nothing is found.
    static const Definition none;
    auto found = definitions.find(nodeId);
    return found == definitions.end() ? none : found->second;
}

/// What of a declaration stays where the rest is folded.
bool IsHeader(int32_t id) {
    // The fold begins behind the last of these. With parameters spread over three lines, all three
    // stay visible.
    return id == Id::SimpleName || id == Id::TypeParameter || id == Id::ParameterDeclaration ||
           id == Id::ReturnTypeDeclaration;
}

/// Adds the regions of one text.
class Regions {
public:
    Regions(editor::RangeOutliningSourceBase& source, const text::TextSnapshot& snapshot, FoldedPart foldedPart)
        : source(source), snapshot(snapshot), foldedPart(foldedPart) {}

    // The walk uses a stack, and the private Add decides for each node whether its children are
    // worth a visit.
    void Add(const DotNetParseData& data) {
        std::vector<const IAstNode*> waiting;
        if (data.Ast()) waiting.push_back(data.Ast());
        while (!waiting.empty()) {
            const IAstNode& node = *waiting.back();
            waiting.pop_back();
            // Done before the test for one line, because a member on a single line can still have
            // documentation of several lines.
            const auto* member = dynamic_cast<const DecoratedMember*>(&node);
            if (member && member->documentationComment) AddLines(*member->documentationComment);
            // What stands on one line has nothing to fold, nor has anything in it.
            if (IsOnOneLine(node) || !Add(node)) continue;
            node.ForEachChild([&](const IAstNode& child) {
                waiting.push_back(&child);
                return true;
            });
        }
        // Directives are listed apart from the tree, so the walk above does not fold them.
        for (const auto* directive : data.PreprocessorDirectives())
            AddRange(directive->StartOffset(), directive->EndOffset(), DefinitionOf(Id::RegionPreprocessorDirective));
    }

private:
    // A node without an end is still open and does not count as being on one line. In a line from
    // 20 to 45, a node that ends at 45 does, and one that ends at 46 does not.
    bool IsOnOneLine(const IAstNode& node) const {
        if (!node.StartOffset() || !node.EndOffset()) return false;
        auto lines = snapshot.Lines();
        return *node.EndOffset() <= lines.GetLineTextRange(lines.IndexOf(*node.StartOffset())).endOffset;
    }

    /// Answers whether there may be more in the node: not in the code of a member.
    bool Add(const IAstNode& node) {
        int32_t id = node.Id();
        const Definition& definition = DefinitionOf(id);
        // A single directive is not worth a fold, and nothing inside a section has one either.
        if (id == Id::UsingDirectiveSection || id == Id::ExternalAliasDirectiveSection) {
            if (node.Children().size() > 1) AddRange(BehindFirstWord(node), node.EndOffset(), definition);
            return false;
        }
        // Already folded from the member it belongs to; a definition exists for it, so without
        // this line it would go on as a declaration.
        if (id == Id::DocumentationComment) return false;
        // Nodes without a definition are only passed through, and only if they can hold
        // declarations.
        if (!definition) return id == Id::CompilationUnit || HoldsDeclarations(id);
        const IAstNode* body = nullptr;
        std::optional<int32_t> headerEnd;
        node.ForEachChild([&](const IAstNode& child) {
            if (Id::IsBody(child.Id())) {
                body = &child;
            } else if (IsHeader(child.Id()) || id == Id::NamespaceDeclaration) {
                // In a namespace every child besides the body belongs to the header. An empty
                // optional compares less than any value, so a child without an end does not undo
                // what was found before.
                headerEnd = std::max(headerEnd, child.EndOffset());
            }
            return true;
        });
        // Nothing to fold here, but children may have a body of their own.
        if (!body) return true;
        if (foldedPart == FoldedPart::BehindHeader) {
            // Starts at the end of the header's last line, so whatever else stands on that line
            // stays visible.
            AddRange(EndOfLine(headerEnd ? *headerEnd : FindFirstWord(node)), node.EndOffset(), definition);
        } else {
            AddRange(body->StartOffset(), body->EndOffset(), definition);
        }
        return true;
    }

    void AddLines(const DocumentationComment& comment) {
        // Documentation on one line gets no fold.
        if (!IsOnOneLine(comment)) AddRange(comment.StartOffset(), comment.EndOffset(), DefinitionOf(comment.Id()));
    }

    /// That of `Sub New()` or `Get`, behind its attributes.
    int32_t FindFirstWord(const IAstNode& node) const {
        // With attributes from 10 to 16, a line feed and four blanks, the result is 21. Taking the
        // start of the node instead would leave the attribute's line visible and hide the
        // declaration.
        int32_t offset = node.StartOffset().value_or(0);
        node.ForEachChild([&offset](const IAstNode& child) {
            if (child.Id() == Id::AttributeSection) offset = std::max(offset, child.EndOffset().value_or(0));
            return true;
        });
        while (offset < snapshot.Length() && base::IsWhiteSpace(snapshot[offset])) ++offset;
        return offset;
    }

    // The four bodies left out hold code, so the walk stops there. A new kind of body with
    // statements has to be excluded here as well.
    static bool HoldsDeclarations(int32_t id) {
        return Id::IsBody(id) && id != Id::AccessorBody && id != Id::ConstructorBody && id != Id::MethodBody &&
               id != Id::OperatorBody;
    }

    int32_t EndOfLine(int32_t offset) const {
        auto lines = snapshot.Lines();
        return lines.GetLineTextRange(lines.IndexOf(offset)).endOffset;
    }

    /// `using` stays where its line is folded.
    std::optional<int32_t> BehindFirstWord(const IAstNode& node) const {
        int32_t offset = node.StartOffset().value_or(0), end = EndOfLine(offset);
        while (offset < end && base::IsLetter(snapshot[offset])) ++offset;
        // For `using System;` at 0 the loop stops at 5 and the fold starts at 6, so the blank
        // stays visible as well. The minimum keeps the start on the line if the word ends it.
        return std::min(offset + 1, end);
    }

    // Without an end the region is left open, and without a start there is none. A range that is
    // empty or reversed is dropped, as when the header's line ends at 80 and the node at 75.
    void AddRange(std::optional<int32_t> start, std::optional<int32_t> end, const Definition& definition) {
        if (!start) return;
        if (!end) {
            source.AddOpenNode(*start, definition);
        } else if (*start < *end) {
            source.AddNode({*start, *end}, definition);
        }
    }

    // Source and snapshot are borrowed. A Regions object lives only for one call of Add within the
    // callback of SetRegions.
    editor::RangeOutliningSourceBase& source;
    const text::TextSnapshot& snapshot;
    const FoldedPart foldedPart;
};

/// Parses like the language's own parser, and finds the regions at once.
class OutliningParser final : public base::Object, public text::parsing::IParser {
    CLASS(OutliningParser, base::Object)
public:
    OutliningParser(base::Ref<text::parsing::IParser> parser, FoldedPart foldedPart)
        : parser(std::move(parser)), foldedPart(foldedPart) {}

    base::Ref<text::parsing::IParseData> Parse(text::parsing::ParseRequest& request) override {
        auto data = parser->Parse(request);
        // Data of another type, or without a snapshot, is returned as it came, with no regions
        // set.
        auto parsed = base::As<DotNetParseData>(data);
        if (parsed && parsed->Snapshot())
            parsed->SetRegions(parsed->Snapshot(),
                               [&](auto& source) { Regions(source, *parsed->Snapshot(), foldedPart).Add(*parsed); });
        return data;
    }

private:
    const base::Ref<text::parsing::IParser> parser;
    const FoldedPart foldedPart;
};

}  // namespace

void RegisterOutlining(text::SyntaxLanguage& language, FoldedPart foldedPart) {
    // The language must have its parser by now, since the wrapper calls it on each parse. It is
    // fetched before the new one is registered; a second call of this function would wrap the
    // wrapper and find the regions twice.
    auto parser = language.GetService<text::parsing::IParser>();
    language.RegisterService<text::parsing::IParser>(base::Make<OutliningParser>(parser, foldedPart));
}

}  // namespace veltramond::languages::dotnet
