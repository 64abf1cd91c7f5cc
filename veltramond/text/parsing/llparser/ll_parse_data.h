#pragma once

#include "veltramond/text/parsing/ast_arena.h"
#include "veltramond/text/parsing/parse_data.h"
#include "veltramond/text/parsing/parse_error.h"

#include <memory>
#include <vector>

namespace veltramond::text::parsing {

class Grammar;
class IAstNode;

/// Parse data with a syntax tree.
class ILLParseData {
    INTERFACE(ILLParseData)
public:
    virtual ~ILLParseData() = default;
    /// The root. It lives as long as the parse data. Null where there is none, and where a document has let go of it because
    /// its large text is being parsed again.
    virtual IAstNode* Ast() const = 0;
};

/// What an LL parser makes of a text. Languages derive from it when they have more to say.
class LLParseData : public base::Object, public IParseData, public IParseErrorProvider, public ILLParseData {
    CLASS(LLParseData, base::Object)
public:
    IAstNode* Ast() const override { return ast; }
    const std::vector<ParseError>& Errors() const override { return errors; }
    base::Ref<TextSnapshot> Snapshot() const override { return snapshot; }
    std::shared_ptr<const void> TakeTree() override;

private:
    friend class LLParserBase;

    /// Nodes point to texts of the grammar.
    base::Ref<const Grammar> grammar;
    std::vector<std::unique_ptr<AstArena>> nodes;
    IAstNode* ast = nullptr;
    std::vector<ParseError> errors;
    base::Ref<TextSnapshot> snapshot;
};

}  // namespace veltramond::text::parsing
