/*
 * Runs the resolver over whole projects and checks the names whose meaning can be told without it.
 * ExpectOwnMeanings parses all files of a project into one model, then walks through the types of
 * each file and gives every member that is not a field to a MemberCheck. That one collects the
 * declarations in the member first and compares the resolver's answers with them afterwards. Names
 * that could mean several things are passed over, so a reported name contradicts a plain reading
 * of the code. The parse trees have to outlive the model and the checks, which hold pointers into
 * them.
 */
#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/resolution/tests/sample_files.h"
#include "veltramond/languages/dotnet/types/tests/loaded_code.h"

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
    // A stack of its own instead of recursion, so deeply nested code does not use up the call
    // stack. A parent is visited before its children, but the last child comes before the first:
    // the order is not that of the text, and callers must not count on it.
    std::vector<const IAstNode*> open = {&root};
    while (!open.empty()) {
        const IAstNode* node = open.back();
        open.pop_back();
        // The node itself has been visited by now; false leaves out just what is below it.
        if (!visit(*node)) continue;
        // The answer true asks for the next child.
        node->ForEachChild([&open](const IAstNode& child) {
            open.push_back(&child);
            return true;
        });
    }
}

// Null for other nodes, and also for a declaration whose name is missing, so callers test the
// result before they read its text.
const SimpleName* NameOfVariable(const IAstNode& node) {
    if (node.Id() == Id::VariableDeclarator) return static_cast<const VariableDeclarator&>(node).name;
    if (node.Id() == Id::ParameterDeclaration) return static_cast<const ParameterDeclaration&>(node).name;
    if (node.Id() == Id::RangeVariableDeclarator) return static_cast<const RangeVariableDeclarator&>(node).name;
    return nullptr;
}

/// Whether the name is a value by itself, and not a part of something that gives it another meaning.
bool IsPlainName(const IAstNode& node) {
    // The parent decides, so a name without one is not judged.
    const IAstNode* parent = node.Parent();
    if (node.Id() != Id::SimpleName || !parent) return false;
    // In `a.b`, a stands by itself, while b means something only as a part of a.
    if (const auto* access = dynamic_cast<const MemberAccess*>(parent)) return access->targetExpression == &node;
    // In `new C { Name = x }`, Name is looked up in the new object and not in the code around, but
    // x is plain.
    if (const auto* assignment = dynamic_cast<const AssignmentExpression*>(parent))
        if (assignment->leftExpression == &node && assignment->Parent()->Id() == Id::InitializerExpression) return false;
    // Names in types, declarations and other places that are neither expressions nor arguments are
    // left out.
    return FamilyOf(*parent) == NodeFamily::Expression || parent->Id() == Id::Argument;
}

using Names = std::set<std::u16string_view>;

/// Checks the names in a member, which are clear where only one variable of a name is declared in it.
class MemberCheck {
public:
    // Does the whole check while it is constructed; the results are read from the public fields
    // afterwards. It takes two walks, because a name may be visited before its declaration, and
    // whether it is clear depends on the number of declarations in the whole member.
    MemberCheck(CodeResolver& code, const IAstNode& member, const Names& ownMembers, const Names& ownTypes)
        : code(code), ownMembers(ownMembers), ownTypes(ownTypes) {
        VisitAll(member, [&](const IAstNode& node) {
            // Variables of lambdas and local functions count too. Two loops that each declare i
            // give two entries, and i is then not checked.
            if (const SimpleName* name = NameOfVariable(node)) variables[name->text].push_back(&node);
            // Its value has no declaration.
            if (node.Id() == Id::AccessorDeclaration) variables[u"value"].push_back(&node);
            return true;
        });
        // From here on the declarations are complete.
        VisitAll(member, [&](const IAstNode& node) {
            if (IsPlainName(node)) Check(static_cast<const SimpleName&>(node));
            // Declared types are checked apart from the names in expressions, and also where the
            // variable is never used.
            if (const auto* variable = dynamic_cast<const VariableDeclarator*>(&node)) CheckType(variable->type, node);
            if (const auto* parameter = dynamic_cast<const ParameterDeclaration*>(&node)) CheckType(parameter->type, node);
            return true;
        });
    }

    size_t variableCount = 0, memberCount = 0, typeCount = 0;
    // Points into the parse tree, which must still be there when the failures are reported.
    std::vector<const SimpleName*> wrong;

private:
    // Three cases. A name that is only a member must have some meaning; a name that is only one
    // variable must lead to exactly that declaration; a name that is both, or is declared more
    // than once, is skipped, as telling them apart would take the rules of scope that are being
    // tested.
    void Check(const SimpleName& name) {
        auto known = variables.find(name.text);
        bool isMember = ownMembers.contains(name.text);
        if (known == variables.end()) {
            // Neither declared here nor in the type: it may be inherited, a type or a namespace.
            if (!isMember) return;
            ++memberCount;
            if (!code.MeaningOf(&name)) wrong.push_back(&name);
        } else if (!isMember && known->second.size() == 1) {
            ++variableCount;
            // Compares the nodes and not their names, so another variable of the same name would
            // be noticed. For `value`, the node is the accessor.
            if (code.MeaningOf(&name).declaration != known->second[0]) wrong.push_back(&name);
        }
    }
    // Takes single names without type arguments or array ranks that this file declares: `Entry e`
    // is checked, but `Entry[] e`, `List<Entry> e` and `A.Entry e` are not.
    void CheckType(const QualifiedName* type, const IAstNode& variable) {
        bool isPlain = type && type->identifiers.size() == 1 && type->arrayRankSpecifiers.empty();
        const SimpleName* name = isPlain ? type->identifiers.front() : nullptr;
        if (!name || !name->typeArguments.empty() || !ownTypes.contains(name->text)) return;
        ++typeCount;
        // Asks by the declaration alone, as if a name had already been resolved to it.
        const TypeDefinition* found = code.TypeOf({.kind = ResolverResultKind::Variable, .declaration = &variable});
        if (!found || found->name != name->text) wrong.push_back(name);
    }

    // References to what the caller owns, so a check must not outlive the resolver and the two
    // sets.
    CodeResolver& code;
    const Names &ownMembers, &ownTypes;
    std::map<std::u16string_view, std::vector<const IAstNode*>> variables;
};

// Names that the type declares itself. Inherited ones and those in other parts of a partial type
// are not among them.
Names FindMembers(const IAstNode& type) {
    Names names;
    VisitAll(type, [&](const IAstNode& node) {
        if (const auto* named = dynamic_cast<const NamedTypeMember*>(&node); named && named->name)
            names.insert(named->name->text);
        // One field declaration can have several names, as in `int a, b;`.
        if (node.Id() == Id::FieldDeclaration)
            for (const auto* field : static_cast<const FieldDeclaration&>(node).declarators)
                if (field->name) names.insert(field->name->text);
        // Goes into the type it was called with, but not into nested ones, whose members are not
        // its own.
        return &node == &type || FamilyOf(node) != NodeFamily::Type;
    });
    return names;
}

// The rules and the parser must be of the same language as the files.
void ExpectOwnMeanings(const std::string& name, std::span<const SampleFile> files, const ResolverRules& rules,
                       const base::Ref<DotNetParserBase>& parser) {
    ProjectAssembly project(rules.isCaseSensitive);
    // Keeps the trees alive, in the order of the files, so that the same index finds both.
    std::vector<base::Ref<DotNetParseData>> trees;
    for (const SampleFile& file : files) {
        trees.push_back(ParseText(parser, file.text));
        project.AddSourceFile(file.path, static_cast<const CompilationUnit&>(*trees.back()->Ast()));
    }
    // Taken after the last file has been added, because code in one file may use types of another.
    auto model = project.Model();
    size_t variableCount = 0, memberCount = 0, typeCount = 0;
    for (size_t i = 0; i < files.size(); ++i) {
        // Types of other files may lie in namespaces that this one does not see.
        Names ownTypes;
        VisitAll(*trees[i]->Ast(), [&](const IAstNode& node) {
            // Passes through what encloses types, such as namespaces, and stops at a type, so
            // nested types are not collected.
            if (FamilyOf(node) != NodeFamily::Type) return FamilyOf(node) == NodeFamily::Other;
            if (const auto* typeName = static_cast<const TypeDeclaration&>(node).name) ownTypes.insert(typeName->text);
            return false;
        });
        // Nested types are reached by this walk too, each with a set of members of its own.
        VisitAll(*trees[i]->Ast(), [&](const IAstNode& type) {
            if (FamilyOf(type) != NodeFamily::Type) return true;
            Names ownMembers = FindMembers(type);
            VisitAll(type, [&](const IAstNode& member) {
                // The outer walk comes to the nested type by itself; here its members would be
                // checked against the wrong names.
                if (&member != &type && FamilyOf(member) == NodeFamily::Type) return false;
                if (FamilyOf(member) != NodeFamily::Member || member.Id() == Id::FieldDeclaration) return true;
                // New for each member, so no answer found for one can help or spoil the next. The
                // arena comes first, as the resolvers refer to it and must be gone before it is.
                AstArena arena;
                TypeResolver types(*model, rules, arena);
                CodeResolver code(types, files[i].path);
                MemberCheck check(code, member, ownMembers, ownTypes);
                variableCount += check.variableCount;
                memberCount += check.memberCount;
                typeCount += check.typeCount;
                for (const SimpleName* wrong : check.wrong)
                    ADD_FAILURE() << base::ToUtf8(wrong->text) << " at " << *wrong->StartOffset() << " in "
                                  << base::ToUtf8(files[i].path);
                // The check has already walked through everything below the member.
                return false;
            });
            return true;
        });
    }
    // Nothing is expected of the counts. They show whether the check still reaches many names, as
    // a run that skips them all would pass.
    std::cout << name << ": " << variableCount << " names of variables, " << memberCount << " of members, " << typeCount
              << " of types\n";
}

TEST(RealFiles, NamesMeanTheirOwnDeclarations) {
    ExpectOwnMeanings("VB", ReadVBSamples(), VBResolverRules, base::Make<vb::VBParser>());
    for (const char* folder : {"keepass2", "nunit", "protobuf"}) {
        auto files = ReadSampleProject(folder);
        // Skipping leaves the test at once, so the folders after a missing one are not checked
        // either. The VB samples have been by then.
        if (files.empty()) GTEST_SKIP() << "scripts/fetch-csharp-samples.sh fetches them.";
        ExpectOwnMeanings(folder, files, CSharpResolverRules, base::Make<csharp::CSharpParser>());
    }
}

}  // namespace
}  // namespace veltramond::languages::dotnet
