/*
 * Tries member completion on real source code. FindMemberNames collects the places where a name
 * stands behind a dot; ExpectNamesInLists adds all files and the referenced assemblies to the
 * project of a language, then deletes one name at a time and checks that the list at that place
 * offers it. Files must be in the project before the first list is asked for, since they use each
 * other's types. The two tests run this on C# projects and on VB samples.
 */
#include "veltramond/languages/dotnet/completion/completion_table.h"
#include "veltramond/languages/dotnet/csharp/csharp_parser.h"
#include "veltramond/languages/dotnet/dotnet_languages.h"
#include "veltramond/languages/dotnet/resolution/tests/sample_files.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/types/binary/binary_assembly.h"
#include "veltramond/languages/dotnet/types/project_assembly.h"
#include "veltramond/languages/dotnet/types/tests/real_assemblies.h"
#include "veltramond/languages/dotnet/vb/vb_parser.h"
#include "veltramond/text/model/code_document.h"

#include <gtest/gtest.h>
#include <iostream>

namespace veltramond::languages::dotnet {
namespace {

/// The names behind dots in a tree.
std::vector<text::TextRange> FindMemberNames(const text::parsing::IAstNode& root) {
    std::vector<text::TextRange> names;
    // An explicit stack instead of recursion, so that deeply nested code does not use up the call
    // stack. The names therefore do not come out in the order of the text.
    std::vector<const text::parsing::IAstNode*> open = {&root};
    while (!open.empty()) {
        const auto* node = open.back();
        open.pop_back();
        const auto* access = dynamic_cast<const MemberAccess*>(node);
        // A keyword such as Integer stands for names that are not in the text. What an XML text holds is declared nowhere.
        bool isDeclared = access && access->name && access->name->StartOffset() &&
                          access->kind <= MemberAccessKind::Dictionary && !access->name->text.starts_with(u'<');
        if (isDeclared && access->targetExpression && access->name->typeArguments.empty())
            names.emplace_back(*access->name->StartOffset(), *access->name->EndOffset());
        node->ForEachChild([&open](const auto& child) {
            open.push_back(&child);
            return true;
        });
    }
    return names;
}

/// What real code names behind a dot is in the list that opens there. Each name is deleted first, as if somebody was about
/// to type it. Of every file, some are tried.
void ExpectNamesInLists(const std::string& project, std::span<const SampleFile> files, const ContextTable& table,
                        const base::Ref<text::SyntaxLanguage>& language, const base::Ref<DotNetParserBase>& parser) {
    constexpr size_t NamesInFile = 4;
    auto assembly = language->GetService<ProjectAssembly>();
    // As the projects of VB do.
    if (!table.rules.isCaseSensitive)
        assembly->SetImplicitImports({u"System", u"System.Collections", u"System.Collections.Generic", u"System.Linq",
                                      u"System.Threading.Tasks", u"System.Xml.Linq", u"System.IO"});
    for (const auto& path : FindRealAssemblies())
        if (path.extension() == ".dll") assembly->AddReference(base::Ref<const Assembly>(BinaryAssembly::Load(path)));
    // Runs parallel to `files`: names[i] belongs to files[i], also for the files that are skipped
    // below because of their length.
    std::vector<std::vector<text::TextRange>> names;
    for (const SampleFile& file : files) {
        auto data = ParseText(parser, file.text);
        assembly->AddSourceFile(file.path, static_cast<const CompilationUnit&>(*data->Ast()));
        names.push_back(FindMemberNames(*data->Ast()));
    }
    // A document that ends takes its file out of the project.
    std::vector<base::Ref<text::CodeDocument>> documents;
    int count = 0, knownCount = 0;
    for (size_t i = 0; i < files.size(); ++i) {
        if (files[i].text.size() > 200'000) continue;
        auto document = documents.emplace_back(base::Make<text::CodeDocument>());
        document->SetFileName(files[i].path);
        document->SetLanguage(language);
        // For C# this gives at most four names per file: with 10 names the step is 10 / 4 + 1 = 3,
        // and the file with index 1 tries names 1, 4 and 7. Starting at `i % step` varies the
        // places between files. Where case is ignored, as in VB, the step is 1 and all names are
        // tried.
        size_t step = table.rules.isCaseSensitive ? names[i].size() / NamesInFile + 1 : 1;
        for (size_t j = i % step; j < names[i].size(); j += step) {
            text::TextRange name = names[i][j];
            std::u16string text = files[i].text;
            std::u16string deleted = text.substr(size_t(name.startOffset), size_t(name.Length()));
            // Puts the full text back, as the round before has deleted a name from it.
            document->SetText(text);
            // Takes the snapshot at the time of the call, so the same lambda serves before and
            // after the deletion. The offset holds for both texts, because nothing in front of it
            // changes.
            auto resolve = [&](DotNetContextKind kind) {
                return DotNetContext::Find({document->CurrentSnapshot(), name.startOffset}, kind, table)->Resolve();
            };
            ++count;
            // Some belong to libraries that are not there.
            if (resolve(DotNetContextKind::Self)->Results().empty()) continue;
            ++knownCount;
            // Erases from the local copy; files[i].text stays whole for the next name.
            document->SetText(text.erase(size_t(name.startOffset), size_t(name.Length())));
            // Self asked for the one name at the place; now that it is gone, its siblings are
            // asked for too, which is the list a user would see.
            auto list = resolve(DotNetContextKind::SelfAndSiblings);
            auto isDeleted = [&](const ResolverResult& result) {
                return table.rules.isCaseSensitive ? result.name == deleted : base::EqualsIgnoreCase(result.name, deleted);
            };
            EXPECT_TRUE(std::ranges::any_of(list->Results(), isDeleted))
                << base::ToUtf8(deleted) << " at " << name.startOffset << " in " << base::ToUtf8(files[i].path);
        }
    }
    std::cout << project << ": " << knownCount << " known names of " << count << "\n";
}

TEST(RealFiles, ListsHoldWhatStoodBehindTheDot) {
    // The skip leaves the whole test, so the first folder without files also ends the run for
    // those after it.
    for (const char* folder : {"keepass2", "nunit", "protobuf"}) {
        auto files = ReadSampleProject(folder);
        if (files.empty()) GTEST_SKIP() << "scripts/fetch-csharp-samples.sh fetches them.";
        ExpectNamesInLists(folder, files, CSharpContexts, MakeCSharpLanguage(), base::Make<csharp::CSharpParser>());
    }
}

TEST(RealFiles, ListsHoldWhatStoodBehindTheDotInVB) {
    ExpectNamesInLists("VB", ReadVBSamples(), VBContexts, MakeVBLanguage(), base::Make<vb::VBParser>());
}

}  // namespace
}  // namespace veltramond::languages::dotnet
