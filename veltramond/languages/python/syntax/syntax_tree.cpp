/*
 * Answers questions about nodes of the tree from their own fields and their parents: how a name is
 * described, which decorators a declaration has, and which class a function belongs to.
 */
#include "veltramond/languages/python/syntax/syntax_tree.h"

#include <algorithm>

namespace veltramond::languages::python {
namespace {

std::u16string Describe(std::u16string_view className, std::u16string_view text) {
    return std::u16string(className).append(u": \"").append(text).append(u"\"");
}

}  // namespace

std::optional<std::u16string> SimpleName::Value() const {
    return Describe(NodeName, text);
}

std::optional<std::u16string> BoundName::Value() const {
    std::u16string name(original);
    if (!binding.empty()) name.append(u" as ").append(binding);
    return Describe(NodeName, name);
}

bool DeclarationBase::HasDecoratorLike(std::u16string_view ending) const {
    // Unfinished code can leave a decorator or its name null, so both are tested before the text.
    return std::ranges::any_of(
        decorators, [&](const Decorator* each) { return each && each->name && each->name->text.ends_with(ending); });
}

ClassDeclaration* FunctionDeclaration::DeclaringClass() const {
    const auto* block = Parent();
    if (!block || block->Id() != PythonAstNodeId::BlockStatement) return nullptr;
    auto* owner = block->Parent();
    bool isClass = owner && owner->Id() == PythonAstNodeId::ClassDeclaration;
    // The cast relies on the id that was just compared. Behind an `if`, the owner of the block is
    // an IfStatementCondition, and the answer is null.
    return isClass ? static_cast<ClassDeclaration*>(owner) : nullptr;
}

bool FunctionDeclaration::HasDecorator(std::u16string_view decoratorName) const {
    return std::ranges::any_of(
        decorators, [&](const Decorator* each) { return each && each->name && each->name->text == decoratorName; });
}

}  // namespace veltramond::languages::python
