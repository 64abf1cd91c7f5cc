/*
 * Resolves names in real C# projects and compares the results with what a simple search of the
 * tree finds. The test parses a whole project, takes one model of it, and hands the members of its
 * types to MemberCheck one after the other. The search knows nothing of scopes, so names for which
 * it has no clear answer are left out. The samples have to be fetched beforehand; without them the
 * test is skipped.
 */
#include "languages/dotnet/resolution/node_family.h"
#include "languages/dotnet/resolution/resolution.h"
#include "languages/dotnet/resolution/tests/sample_files.h"
#include "languages/dotnet/types/tests/loaded_code.h"

#include <gtest/gtest.h>
#include <iostream>
#include <map>
#include <set>

namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

/// Calls the function with the node and all below it, but for those below a node for which it answers false.
template <class Function>
void VisitAll(const IAstNode& root, Function visit) {
    // A list instead of recursion, so that deeply nested code cannot exhaust the call stack. The
    // last child is visited first, so callers must not rely on source order.
    std::vector<const IAstNode*> open = {&root};
    while (!open.empty()) {
        const IAstNode* node = open.back();
        open.pop_back();
        if (!visit(*node)) continue;
        node->ForEachChild([&open](const IAstNode& child) {
            open.push_back(&child);
            return true;
        });
    }
}

// Null for nodes that declare no variable; the name itself can be null as well, which callers have
// to test.
const SimpleName* NameOfVariable(const IAstNode& node) {
    if (node.Id() == Id::VariableDeclarator) return static_cast<const VariableDeclarator&>(node).name;
    if (node.Id() == Id::ParameterDeclaration) return static_cast<const ParameterDeclaration&>(node).name;
    return nullptr;
}

/// Whether the name is a value by itself, and not a part of something that gives it another meaning.
bool IsPlainName(const IAstNode& node) {
    const IAstNode* parent = node.Parent();
    if (node.Id() != Id::SimpleName || !parent) return false;
    // In `a.b` only `a` is looked up by itself; what `b` means depends on `a`.
    if (const auto* access = dynamic_cast<const MemberAccess*>(parent)) return access->targetExpression == &node;
    // In `new C { X = x }` the left `X` belongs to the object that is created, while the right `x`
    // is an ordinary name.
    if (const auto* assignment = dynamic_cast<const AssignmentExpression*>(parent))
        if (assignment->leftExpression == &node && assignment->Parent()->Id() == Id::InitializerExpression) return false;
    // Names in other places, such as those of types, are not values and stay out.
    return FamilyOf(*parent) == NodeFamily::Expression || parent->Id() == Id::Argument;
}

/// Checks the names in a member, which are clear where only one variable of a name is declared in it.
class MemberCheck {
public:
    // Two walks are needed: whether a name is declared once is known only after the whole member
    // has been seen, and a use may come before a second declaration. The set of members is kept by
    // reference and must outlive the check.
    MemberCheck(CodeResolver& code, const IAstNode& member, const std::set<std::u16string_view>& ownMembers)
        : code(code), ownMembers(ownMembers) {
        VisitAll(member, [&](const IAstNode& node) {
            if (const SimpleName* name = NameOfVariable(node)) variables[name->text].push_back(&node);
            // Its value has no declaration.
            if (node.Id() == Id::AccessorDeclaration) variables[u"value"].push_back(&node);
            return true;
        });
        VisitAll(member, [&](const IAstNode& node) {
            if (IsPlainName(node)) Check(static_cast<const SimpleName&>(node));
            return true;
        });
    }

    size_t variableCount = 0, memberCount = 0;
    std::vector<const SimpleName*> wrong;

private:
    // With a field `b`, `int M(int a) { return a + b; }` gives one of each: `a` must lead to
    // exactly that parameter, while `b` only needs some meaning. Names that are neither are
    // ignored, as are those declared twice in the member or shared between a variable and a
    // member, because the right declaration would depend on scopes.
    void Check(const SimpleName& name) {
        auto known = variables.find(name.text);
        bool isMember = ownMembers.contains(name.text);
        if (known == variables.end()) {
            if (!isMember) return;
            ++memberCount;
            if (!code.MeaningOf(&name)) wrong.push_back(&name);
        } else if (!isMember && known->second.size() == 1) {
            ++variableCount;
            if (code.MeaningOf(&name).declaration != known->second[0]) wrong.push_back(&name);
        }
    }

    CodeResolver& code;
    const std::set<std::u16string_view>& ownMembers;
    std::map<std::u16string_view, std::vector<const IAstNode*>> variables;
};

TEST(RealFiles, NamesMeanTheirOwnDeclarations) {
    for (const char* folder : {"keepass2", "nunit", "protobuf"}) {
        auto files = ReadSampleProject(folder);
        // Ends the whole test, so the folders behind a missing one are not tried either.
        if (files.empty()) GTEST_SKIP() << "scripts/fetch-csharp-samples.sh fetches them.";
        ProjectAssembly project(true);
        auto parser = base::Make<csharp::CSharpParser>();
        // Keeps the trees alive while their nodes are visited and the wrong names, which point
        // into them, are reported.
        std::vector<base::Ref<DotNetParseData>> trees;
        for (const SampleFile& file : files) {
            trees.push_back(ParseText(parser, file.text));
            project.AddSourceFile(file.path, static_cast<const CompilationUnit&>(*trees.back()->Ast()));
        }
        // Taken after the last file is added, so that a name in one file can lead to another.
        auto model = project.Model();
        size_t variableCount = 0, memberCount = 0;
        for (size_t i = 0; i < files.size(); ++i) {
            VisitAll(*trees[i]->Ast(), [&](const IAstNode& type) {
                if (FamilyOf(type) != NodeFamily::Type) return true;
                std::set<std::u16string_view> ownMembers;
                VisitAll(type, [&](const IAstNode& node) {
                    if (const auto* named = dynamic_cast<const NamedTypeMember*>(&node); named && named->name)
                        ownMembers.insert(named->name->text);
                    if (node.Id() == Id::FieldDeclaration)
                        for (const auto* field : static_cast<const FieldDeclaration&>(node).declarators)
                            if (field->name) ownMembers.insert(field->name->text);
                    // The type itself has to pass, or the walk would end at its root. Nested types
                    // are not entered, since their members are not members of this one.
                    return &node == &type || FamilyOf(node) != NodeFamily::Type;
                });
                VisitAll(type, [&](const IAstNode& member) {
                    // Nested types get their own turn, because the outermost walk goes on below
                    // each type.
                    if (&member != &type && FamilyOf(member) == NodeFamily::Type) return false;
                    // Fields are not checked as members. Other members are handed over whole, and
                    // the walk does not go below them.
                    if (FamilyOf(member) != NodeFamily::Member || member.Id() == Id::FieldDeclaration) return true;
                    // Arena and resolvers are new for each member, so that no answer found for one
                    // is carried over to the next.
                    AstArena arena;
                    TypeResolver types(*model, CSharpResolverRules, arena);
                    CodeResolver code(types, files[i].path);
                    MemberCheck check(code, member, ownMembers);
                    variableCount += check.variableCount;
                    memberCount += check.memberCount;
                    for (const SimpleName* name : check.wrong)
                        ADD_FAILURE() << base::ToUtf8(name->text) << " at " << *name->StartOffset() << " in "
                                      << base::ToUtf8(files[i].path);
                    return false;
                });
                return true;
            });
        }
        // Shows how many names were compared, which a passing test would not tell.
        std::cout << folder << ": " << variableCount << " names of variables, " << memberCount << " of members\n";
    }
}

}  // namespace
}  // namespace veltramond::languages::dotnet
