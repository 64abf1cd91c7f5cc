/*
 * Checks member completion against the code of real projects. The files of a project are parsed
 * and added to it first, and the places of names behind dots are noted. Then every fourth file is
 * opened as a document, one such name is deleted, and the list at that place has to hold it. Names
 * that do not resolve before the deletion are counted but not checked. The test is skipped when
 * samples are absent.
 */
#include "languages/dotnet/completion/completion_table.h"
#include "languages/dotnet/completion/dotnet_languages.h"
#include "languages/dotnet/csharp/csharp_parser.h"
#include "languages/dotnet/resolution/tests/sample_files.h"
#include "languages/dotnet/syntax/expressions.h"
#include "languages/dotnet/types/project_assembly.h"
#include "text/model/code_document.h"

#include <gtest/gtest.h>
#include <iostream>

namespace veltramond::languages::dotnet {
namespace {

/// The names behind dots in a tree.
std::vector<text::TextRange> FindMemberNames(const text::parsing::IAstNode& root) {
    std::vector<text::TextRange> names;
    // An explicit stack instead of recursion, so that deeply nested code cannot exhaust the call
    // stack. The last child is visited first, so the names are not in the order of the text.
    std::vector<const text::parsing::IAstNode*> open = {&root};
    while (!open.empty()) {
        const auto* node = open.back();
        open.pop_back();
        const auto* access = dynamic_cast<const MemberAccess*>(node);
        // The text of a name is later compared with the plain names of results, so names with type
        // arguments are left out.
        if (access && access->targetExpression && access->name && access->name->typeArguments.empty())
            names.emplace_back(*access->name->StartOffset(), *access->name->EndOffset());
        node->ForEachChild([&open](const auto& child) {
            open.push_back(&child);
            return true;
        });
    }
    return names;
}

/// What real code names behind a dot is in the list that opens there. What is deleted first is a name that somebody is about
/// to type.
TEST(RealFiles, ListsHoldWhatStoodBehindTheDot) {
    auto parser = base::Make<csharp::CSharpParser>();
    for (const char* folder : {"keepass2", "nunit", "protobuf"}) {
        auto files = ReadSampleProject(folder);
        if (files.empty()) GTEST_SKIP() << "scripts/fetch-csharp-samples.sh fetches them.";
        auto language = MakeCSharpLanguage();
        auto project = language->GetService<ProjectAssembly>();
        std::vector<std::vector<text::TextRange>> names;
        // The whole project has to be filled before the first list is asked for, as a member can
        // be declared in another file than the one that uses it.
        for (const SampleFile& file : files) {
            auto data = ParseText(parser, file.text);
            project->AddSourceFile(file.path, static_cast<const CompilationUnit&>(*data->Ast()));
            names.push_back(FindMemberNames(*data->Ast()));
        }
        // A document that ends takes its file out of the project.
        std::vector<base::Ref<text::CodeDocument>> documents;
        int count = 0, knownCount = 0;
        for (size_t i = 0; i < files.size(); i += 4) {
            if (names[i].empty()) continue;
            // Varies the place from file to file. With 70 names and i = 4 the index is 70 * 4 / 7
            // = 40. As i % 7 is at most 6, the index stays below the size.
            text::TextRange name = names[i][names[i].size() * (i % 7) / 7];
            std::u16string text = files[i].text;
            std::u16string deleted = text.substr(size_t(name.startOffset), size_t(name.Length()));
            auto document = base::Make<text::CodeDocument>();
            documents.push_back(document);
            document->SetFileName(files[i].path);
            document->SetText(text);
            document->SetLanguage(language);
            // Takes the current snapshot at each call, so the same lambda serves before and after
            // the deletion.
            auto resolve = [&](DotNetContextKind kind) {
                return DotNetContext::Find({document->CurrentSnapshot(), name.startOffset}, kind, CSharpContexts)->Resolve();
            };
            ++count;
            // Some belong to libraries that are not there.
            if (resolve(DotNetContextKind::Self)->Results().empty()) continue;
            ++knownCount;
            // Erasing moves only what stands behind the name, so its start offset is still the
            // right place to ask at.
            document->SetText(text.erase(size_t(name.startOffset), size_t(name.Length())));
            auto list = resolve(DotNetContextKind::SelfAndSiblings);
            EXPECT_TRUE(std::ranges::any_of(list->Results(), [&](const auto& result) { return result.name == deleted; }))
                << base::ToUtf8(deleted) << " at " << name.startOffset << " in " << base::ToUtf8(files[i].path);
        }
        std::cout << folder << ": " << knownCount << " known names of " << count << "\n";
    }
}

}  // namespace
}  // namespace veltramond::languages::dotnet
