/*
 * Supplies the texts and names of a syntax tree, reading pieces of the parsed text only on request
 * and keeping copied characters in the arena.
 */
#include "veltramond/text/parsing/ast_arena.h"

#include "veltramond/text/model/text_buffer_reader.h"
#include "veltramond/text/parsing/default_ast_node.h"

#include <algorithm>

namespace veltramond::text::parsing {

std::u16string AstText::ToString() const {
    // A missing text and an empty one look the same here; only operator bool tells them apart.
    if (length <= 0) return {};
    return startOffset < 0 ? std::u16string(characters, size_t(length)) : tree->GetSourceText(startOffset, length);
}

AstArena::AstArena() = default;

AstArena::AstArena(const ITextBufferReader& reader) : source(reader.Clone()) {}

AstArena::~AstArena() = default;

static std::u16string_view CopyInto(base::Arena& arena, std::u16string_view text) {
    auto* characters = static_cast<char16_t*>(arena.Allocate(text.size() * sizeof(char16_t), alignof(char16_t)));
    std::copy(text.begin(), text.end(), characters);
    return {characters, text.size()};
}

AstText AstArena::MakeText(std::u16string_view text) {
    return AstText(CopyInto(*this, text));
}

std::u16string_view AstArena::MakeName(std::u16string_view name) {
    auto known = names.find(name);
    // The set holds views, so it must be given the arena's copy and not the caller's characters. A
    // known name takes no further memory.
    return known != names.end() ? *known : *names.insert(CopyInto(*this, name)).first;
}

AstText AstArena::TextOf(const IAstNode& node) {
    const auto* plain = dynamic_cast<const DefaultAstNode*>(&node);
    if (plain && plain->Text().IsSource()) return plain->Text();
    auto value = node.Value();
    return value ? MakeText(*value) : AstText();
}

std::u16string AstArena::GetSourceText(int32_t startOffset, int32_t length) const {
    // Reading goes through a fresh clone, which leaves the shared reader untouched.
    return source->Clone()->GetSubstring(startOffset, length);
}

}  // namespace veltramond::text::parsing
