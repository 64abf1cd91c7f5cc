/*
 * Plays the typing of real files in random order and asks for contexts after every change. Each
 * step adds some pieces of 20 characters to one file, sets the text of its document, hands the new
 * tree to the project that all files share, and resolves three kinds of context at random places.
 * So the code is mostly broken, and the files change while others refer to them. A context has to
 * be found each time, and the times are printed but not limited.
 */
#include "veltramond/languages/dotnet/csharp/csharp_language.h"
#include "veltramond/languages/dotnet/resolution/context_table.h"
#include "veltramond/languages/dotnet/resolution/tests/sample_files.h"
#include "veltramond/text/model/code_document.h"

#include <chrono>
#include <gtest/gtest.h>
#include <iostream>
#include <random>

namespace veltramond::languages::dotnet {
namespace {

using text::CodeDocument;

/// A file of which more and more is there.
struct TypedFile {
    // A view into the sample, which must outlive this.
    std::u16string_view text;
    base::Ref<CodeDocument> document;
    // One flag for each piece. Flags are never cleared, so the text only grows.
    std::vector<bool> isTyped;

    static constexpr size_t PieceLength = 20;

    std::u16string Text() const {
        std::u16string typed;
        // Pieces keep their order in the file, whenever they were typed. The last may be short or
        // empty: 40 characters have three flags, and the third takes an empty piece at offset 40,
        // where substr is still allowed.
        for (size_t i = 0; i < isTyped.size(); ++i)
            if (isTyped[i]) typed += text.substr(i * PieceLength, PieceLength);
        return typed;
    }
};

TEST(RealFiles, AreAnsweredWhileTheyAreTyped) {
    auto samples = ReadSampleProject("keepass2");
    if (samples.empty()) GTEST_SKIP() << "scripts/fetch-csharp-samples.sh fetches them.";
    auto project = base::Make<ProjectAssembly>(true);
    auto language = base::Make<csharp::CSharpSyntaxLanguage>();
    language->RegisterService<ProjectAssembly>(project);
    std::vector<TypedFile> files;
    for (const SampleFile& sample : samples) {
        if (sample.text.size() > 30'000) continue;
        auto document = base::Make<CodeDocument>();
        document->SetFileName(sample.path);
        document->SetLanguage(language);
        files.push_back({sample.text, document, std::vector<bool>(sample.text.size() / TypedFile::PieceLength + 1)});
    }
    // A fixed seed, so a failure comes back at the same step with the same samples.
    std::minstd_rand random(1);
    std::chrono::duration<double, std::milli> slowest{}, total{};
    size_t resultCount = 0;
    constexpr int StepCount = 3'000;
    // The number of pieces grows with the step: a file of 100 pieces gets one at step 0, and 1 to
    // 51 at step 1500. A piece may be drawn again, which changes nothing.
    for (int step = 0; step < StepCount; ++step) {
        TypedFile& file = files[random() % files.size()];
        // First a letter or two, and later the most of it.
        for (size_t count = 1 + random() % (1 + file.isTyped.size() * size_t(step) / size_t(StepCount)); count > 0; --count)
            file.isTyped[random() % file.isTyped.size()] = true;
        file.document->SetText(file.Text());
        auto data = base::As<DotNetParseData>(file.document->ParseData());
        // The key belongs to the document, so each step hands in its newest tree under the same
        // one.
        project->AddSourceFile(file.document->ParseSourceKey(), static_cast<const CompilationUnit&>(*data->Ast()));
        auto snapshot = file.document->CurrentSnapshot();
        for (auto kind :
             {DotNetContextKind::Self, DotNetContextKind::SelfAndSiblings, DotNetContextKind::ContainingInvocation}) {
            // One more than the length, so the end of the text is asked about too, and an empty
            // text has a valid offset.
            int32_t offset = int32_t(random() % size_t(snapshot->Length() + 1));
            auto start = std::chrono::steady_clock::now();
            auto context = DotNetContext::Find({snapshot, offset}, kind, CSharpContexts);
            ASSERT_TRUE(context);
            resultCount += context->Resolve()->Results().size();
            std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
            slowest = std::max(slowest, time);
            total += time;
        }
    }
    // There are 9000 requests, so this asks for more than 11 results each on average. Quick but
    // empty answers would not pass.
    EXPECT_GT(resultCount, 100'000u);
    std::cout << "The slowest answer took " << slowest.count() << " ms, all of them " << total.count() / StepCount / 3
              << " ms each.\n";
}

}  // namespace
}  // namespace veltramond::languages::dotnet
