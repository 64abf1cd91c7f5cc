#pragma once

#include "veltramond/text/model/text_range.h"
#include "veltramond/text/parsing/ast_arena.h"
#include "veltramond/text/parsing/ast_list.h"
#include "veltramond/text/parsing/ast_node.h"

#include <string_view>

/// The nodes of XML's syntax trees. Text between tags has none.
namespace veltramond::languages::xml {

using text::parsing::AstList;
using text::parsing::AstNodeBase;
using text::parsing::IAstNode;

enum class XmlAstNodeId {
    CompilationUnit = 15000,
    CDataSection = 15001,
    Comment = 15002,
    Declaration = 15003,
    Element = 15004,
    ElementAttribute = 15005,
    ElementContent = 15006,
    EndTag = 15007,
    ProcessingInstruction = 15008,
};

struct CDataSection final : AstNodeBase {
    AST_NODE(CDataSection, AstNodeBase, XmlAstNodeId::CDataSection)
};

struct Comment final : AstNodeBase {
    AST_NODE(Comment, AstNodeBase, XmlAstNodeId::Comment)
};

struct ProcessingInstruction final : AstNodeBase {
    AST_NODE(ProcessingInstruction, AstNodeBase, XmlAstNodeId::ProcessingInstruction)
};

/// Of an element, an attribute and the like, or of the document's type with all those in it.
struct Declaration final : AstNodeBase {
    AST_NODE(Declaration, AstNodeBase, XmlAstNodeId::Declaration, nodes)
    AstList<IAstNode*> nodes;
};

struct ElementAttribute final : AstNodeBase {
    AST_NODE(ElementAttribute, AstNodeBase, XmlAstNodeId::ElementAttribute, name, textValue)
    /// With its prefix.
    std::u16string_view name;
    /// What stands between the quotes; none for an empty one.
    text::parsing::AstText textValue;
};

/// All between a start tag and its end tag.
struct ElementContent final : AstNodeBase {
    AST_NODE(ElementContent, AstNodeBase, XmlAstNodeId::ElementContent, nodes)
    AstList<IAstNode*> nodes;
};

struct EndTag final : AstNodeBase {
    AST_NODE(EndTag, AstNodeBase, XmlAstNodeId::EndTag)
};

struct Element final : AstNodeBase {
    AST_NODE(Element, AstNodeBase, XmlAstNodeId::Element, name, attributes, content, endTag)
    /// With its prefix.
    std::u16string_view name;
    AstList<ElementAttribute*> attributes;
    /// Null for an empty tag, and for one without its ">".
    ElementContent* content = nullptr;
    /// Null where it is missing.
    EndTag* endTag = nullptr;

    /// Where the name stands in the start tag.
    text::TextRange NameRange() const {
        int32_t start = StartOffset().value_or(0) + 1;
        return {start, start + static_cast<int32_t>(name.size())};
    }
};

struct CompilationUnit final : AstNodeBase {
    AST_NODE(CompilationUnit, AstNodeBase, XmlAstNodeId::CompilationUnit, nodes)
    AstList<IAstNode*> nodes;
};

}  // namespace veltramond::languages::xml
