/*
 * Reads VB files from a directory of samples and checks how the parser bears damage to them. One
 * test parses the files as they are, the other cuts a stretch out of each in many places and
 * parses the rest anew. The lexer says where to cut, and the names declared behind the cut are
 * compared with those of the untouched file. The directory is given relative to the working
 * directory, which has to be the root of the sources.
 */
#include "veltramond/languages/dotnet/vb/tests/parsed_code.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/vb_lexer.h"
#include "veltramond/languages/dotnet/vb/vb_token_reader.h"
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/model/text_buffer_readers.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <set>
#include <vector>

namespace veltramond::languages::vb {
namespace {

using text::parsing::IAstNode;
using Id = VBTokenId;

struct Sample {
    std::string name;
    std::u16string text;
};

/// Files as people write them: long, old, untidy.
std::vector<Sample> ReadSamples() {
    std::vector<Sample> samples;
    for (const auto& entry : std::filesystem::directory_iterator("veltramond/languages/dotnet/vb/tests/samples")) {
        // Binary mode leaves the line ends as they are in the file.
        std::ifstream file(entry.path(), std::ios::binary);
        std::string bytes(std::istreambuf_iterator<char>(file), {});
        samples.push_back({entry.path().filename(), base::FromUtf8(bytes)});
    }
    return samples;
}

/// What is declared at an offset or behind it. Constants are left out: without their `Enum` they are nothing.
std::set<std::u16string> FindNamesFrom(const IAstNode& root, int32_t offset) {
    std::set<std::u16string> names;
    // A stack of its own instead of recursion, so that the depth of a tree does not matter.
    std::vector<const IAstNode*> open = {&root};
    while (!open.empty()) {
        const IAstNode* node = open.back();
        open.pop_back();
        const auto* name = NameOfDeclaration(*node);
        bool isConstant = dynamic_cast<const dotnet::EnumerationMemberDeclaration*>(node);
        // A name without an offset counts as -1 and so lies before any offset from 0 on.
        if (name && !isConstant && name->StartOffset().value_or(-1) >= offset) names.emplace(name->text);
        node->ForEachChild([&open](const IAstNode& child) {
            open.push_back(&child);
            return true;
        });
    }
    return names;
}

TEST(Samples, AreValid) {
    auto samples = ReadSamples();
    // Without this, an empty directory would let the loop pass with nothing checked.
    EXPECT_GE(samples.size(), 3u);
    for (const auto& sample : samples) {
        auto data = Parse(sample.text);
        EXPECT_EQ(DescribeErrors(*data), "") << sample.name;
        EXPECT_GT(FindNamesFrom(*data->Ast(), 0).size(), 10u) << sample.name;
    }
}

/// Without the end of any one line, from any token on or from the middle of a keyword, and without any one closing
/// bracket.
TEST(Samples, KeepTheirMembersWhenALineIsUnfinished) {
    for (const auto& sample : ReadSamples()) {
        auto data = Parse(sample.text);
        // Cuts out the text from start up to end. What stood at end then stands at start, so the
        // names from end on in the whole file are looked for from start on in the rest.
        auto expectMembers = [&](int32_t start, int32_t end) {
            // A text over several lines has lost its start.
            auto lost = std::u16string_view(sample.text).substr(size_t(start), size_t(end - start));
            if (std::ranges::count(lost, u'"') % 2 != 0) return;
            std::u16string rest = sample.text;
            rest.erase(size_t(start), size_t(end - start));
            auto kept = FindNamesFrom(*Parse(rest)->Ast(), start);
            for (const auto& name : FindNamesFrom(*data->Ast(), end))
                EXPECT_TRUE(kept.contains(name)) << base::ToUtf8(name) << " in " << sample.name << " without \""
                                                 << base::ToUtf8(sample.text.substr(size_t(start), size_t(end - start)))
                                                 << "\" in line " << std::ranges::count(rest.substr(0, start), u'\n') + 1;
        };
        text::StringTextBufferReader reader{std::u16string(sample.text)};
        text::MergableLexerCoordinator coordinator(reader, base::Make<VBLexer>());
        bool isInText = false;
        for (auto token = coordinator.GetNextToken(); token.Id() != Id::DocumentEnd; token = coordinator.GetNextToken()) {
            int32_t id = token.Id(), start = token.StartOffset(), end = token.EndOffset();
            // Texts that have lost their end take what comes behind them.
            bool isOpenText = isInText;
            // The token that opens a text is still cut, as isOpenText holds the state before it,
            // while the one that closes it is passed over.
            if (id == Id::InterpolatedStringStart || id == Id::InterpolatedStringEnd) isInText = !isInText;
            bool isOnLine = token.StartPosition().line == token.EndPosition().line;
            if (isOpenText || !isOnLine || VBTokenKinds().IsBlank(id)) continue;
            int32_t lineEnd = int32_t(sample.text.find(u'\n', size_t(end)));
            // The line break stays, so the next line keeps its own start.
            expectMembers(start, lineEnd);
            // Leaves the first half of the keyword: of `Class`, with 5 / 2 = 2, that is `Cl`.
            if (Id::IsKeywordClassificationType(id)) expectMembers(start + token.Length() / 2, lineEnd);
            if (VBTokenKinds().IsClosing(id)) expectMembers(start, end);
        }
    }
}

}  // namespace
}  // namespace veltramond::languages::vb
