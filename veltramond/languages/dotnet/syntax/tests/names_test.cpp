/*
 * Checks how QualifiedName is written, compared, copied and turned into an Expression, and how the
 * words for built-in types map to full names in C# and VB. The fixture builds names in one arena,
 * and the tests then set single fields to see what each adds.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/native_types.h"
#include "veltramond/text/parsing/ast_arena.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

class DotNetNames : public testing::Test {
protected:
    // Type arguments go to the last identifier, so `System.Dictionary` with K gives
    // `System.Dictionary<K>`. A name with arguments therefore needs at least one identifier;
    // without arguments the loop does not run and an empty text is fine.
    QualifiedName& Name(std::u16string_view fullName, std::initializer_list<QualifiedName*> typeArguments = {}) {
        auto& name = QualifiedName::Make(arena, fullName);
        for (auto* argument : typeArguments) name.identifiers.back()->typeArguments.Add(arena, argument);
        return name;
    }

    AstArena arena;
};

TEST_F(DotNetNames, AreWrittenAsInCode) {
    auto& name = Name(u"System.Dictionary", {&Name(u"K"), &Name(u"List", {&Name(u"V")})});
    EXPECT_EQ(name.ToText(), u"System.Dictionary<K,List<V>>");
    EXPECT_EQ(name.Value(), u"QualifiedName: \"System.Dictionary<K,List<V>>\"");
    name.isGlobal = true;
    name.pointerLevel = 2;
    // A rank of n is written with n - 1 commas: 1 gives `[]` and 3 gives `[,,]`.
    for (int32_t rank : {1, 3}) name.arrayRankSpecifiers.Add(arena, rank);
    EXPECT_EQ(name.ToText(), u"global::System.Dictionary<K,List<V>>**[][,,]");
    // isGlobal is still true here, so this also shows that an alias takes the place of `global`.
    name.alias = u"old";
    name.elementName = u"count";
    EXPECT_EQ(name.ToText(), u"count: old::System.Dictionary<K,List<V>>**[][,,]");

    EXPECT_EQ(Name(u"A..B").identifiers.size(), 3);
    EXPECT_TRUE(Name(u"").identifiers.empty());
}

TEST_F(DotNetNames, AreEqualWhenAllPartsAre) {
    auto& name = Name(u"A.B", {&Name(u"C", {&Name(u"D")})});
    name.arrayRankSpecifiers.Add(arena, 2);
    name.SetStartOffset(5);

    AstArena other;
    auto& clone = name.Clone(other);
    EXPECT_TRUE(clone == name);
    EXPECT_EQ(clone.Hash(), name.Hash());
    EXPECT_EQ(clone.StartOffset(), 5);

    using Change = void (*)(QualifiedName&, AstArena&);
    // Each function changes one part, the last one inside a type argument, so equality has to look
    // into those too.
    const Change changes[] = {
        [](QualifiedName& name, AstArena&) { name.alias = u"x"; },
        [](QualifiedName& name, AstArena&) { name.elementName = u"x"; },
        [](QualifiedName& name, AstArena&) { name.isGlobal = true; },
        [](QualifiedName& name, AstArena&) { name.pointerLevel = 1; },
        [](QualifiedName& name, AstArena& arena) { name.arrayRankSpecifiers.Add(arena, 1); },
        [](QualifiedName& name, AstArena&) { name.identifiers[0]->text = u"a"; },
        [](QualifiedName& name, AstArena&) { name.identifiers[1]->typeArguments[0]->identifiers[0]->text = u"c"; },
    };
    // A fresh clone for each change, or earlier changes would hide a part that the comparison
    // overlooks.
    for (Change change : changes) {
        auto& changed = name.Clone(other);
        change(changed, other);
        EXPECT_FALSE(changed == name) << base::ToUtf8(changed.ToText());
    }
}

// Somebody may type, or generate, any number of angle brackets.
TEST_F(DotNetNames, MayNestDeeply) {
    auto* name = &Name(u"T");
    // Each round adds `T<` and `>`, so the length is 3 * 300000 + 1 = 900001. Methods that called
    // themselves for each level could run out of stack here.
    for (int i = 0; i < 300'000; ++i) name = &Name(u"T", {name});
    EXPECT_EQ(name->ToText().size(), 900'001);
    EXPECT_TRUE(name->Clone(arena) == *name);
}

TEST_F(DotNetNames, BecomeExpressions) {
    EXPECT_EQ(Expression::FromQualifiedName(arena, Name(u"")), nullptr);
    auto& name = Name(u"A.B");
    auto* access = dynamic_cast<MemberAccess*>(Expression::FromQualifiedName(arena, name));
    ASSERT_TRUE(access);
    // Compares addresses: the expression uses the identifiers of the name itself, not copies.
    EXPECT_EQ(access->Children(), (std::vector<IAstNode*>{name.identifiers[0], name.identifiers[1]}));

    // With an alias, the first identifier gets a MemberAccess of its own to carry it.
    name.alias = u"old";
    access = dynamic_cast<MemberAccess*>(Expression::FromQualifiedName(arena, name));
    auto* first = dynamic_cast<MemberAccess*>(access->targetExpression);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->name, name.identifiers[0]);
    EXPECT_EQ(first->alias, u"old");

    auto& object = QualifiedName::MakeDynamic(arena);
    access = dynamic_cast<MemberAccess*>(Expression::FromQualifiedName(arena, object));
    first = dynamic_cast<MemberAccess*>(access->targetExpression);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->kind, MemberAccessKind::Global);
    EXPECT_EQ(access->kind, MemberAccessKind::Default);
}

// The way back need not end at the same word: `dynamic` leads to System.Object and that to
// `object`, and `nint` has no way back. Case counts in C# but not in VB, where `integer` comes
// back as `Integer`.
TEST(DotNetNativeTypes, HaveAWordInEachLanguage) {
    struct Case {
        const NativeTypes& language;
        std::u16string_view keyword, fullName, shownKeyword;
    };
    for (auto [language, keyword, fullName, shown] : {Case{CSharpNativeTypes, u"int", u"System.Int32", u"int"},
                                                      {CSharpNativeTypes, u"dynamic", u"System.Object", u"object"},
                                                      {CSharpNativeTypes, u"nint", u"System.IntPtr", u""},
                                                      {CSharpNativeTypes, u"Int", u"", u""},
                                                      {VBNativeTypes, u"integer", u"System.Int32", u"Integer"},
                                                      {VBNativeTypes, u"Variant", u"", u""}}) {
        EXPECT_EQ(language.GetResolvedNativeType(keyword), fullName);
        EXPECT_EQ(language.GetNativeTypeKeyword(fullName), shown);
    }
}

}  // namespace
}  // namespace veltramond::languages::dotnet
