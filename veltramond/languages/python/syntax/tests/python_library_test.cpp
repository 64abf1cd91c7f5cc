/*
 * Holds the parser and the indent provider against real Python source. ReadLibrary lets an
 * installed Python list files and their declarations, and ReadText loads each file. One test asks
 * for the indent of lines that start with a clause keyword; the other compares the declarations
 * with Python's own and then parses again with the end of a random line cut off. Where no Python
 * is found the list is empty: the second test is skipped, and the first records 0 clauses.
 */
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/python/syntax/python_indent_provider.h"
#include "veltramond/languages/python/syntax/python_language.h"
#include "veltramond/languages/python/syntax/tests/declarations.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <cstdio>
#include <fstream>
#include <gtest/gtest.h>
#include <memory>
#include <random>
#include <sstream>
#include <string>
#include <vector>

namespace veltramond::languages::python {
namespace {

/// Tells which files Python itself can read, and what they declare: "=file", then ".Class.method" for each.
constexpr std::string_view Script = R"(
import ast, glob, os, sys, warnings
warnings.simplefilter('ignore')
def show(node, path):
    for child in ast.iter_child_nodes(node):
        inner = path
        if isinstance(child, (ast.ClassDef, ast.FunctionDef, ast.AsyncFunctionDef)):
            inner = path + '.' + child.name
            print(inner)
        show(child, inner)
folder, step = os.path.dirname(os.__file__), 5
if 'PYTHON_SOURCES' in os.environ:
    folder, step = os.environ['PYTHON_SOURCES'], 1
for path in sorted(glob.glob(folder + '/**/*.py', recursive=True))[::step]:
    try:
        tree = ast.parse(open(path, encoding='utf-8').read())
    except Exception:
        continue
    print('=' + path)
    show(tree, '')
)";

struct LibraryFile {
    std::string path;
    std::vector<std::string> declarations;
};

/// A part of the standard library of today's Python, or all files of the folder that PYTHON_SOURCES names; nothing where
/// there is no Python.
std::vector<LibraryFile> ReadLibrary() {
    constexpr std::string_view Find = "ls -d ~/.pyenv/versions/3.13*/bin/python3 /usr/bin/python3.13 2>/dev/null | head -1";
    // PYTHONUTF8 makes Python print paths and names as UTF-8 whatever the locale. If no
    // interpreter is found the command fails quietly and prints nothing.
    std::string command = "PYTHONUTF8=1 $(" + std::string(Find) + ") -c \"$PYTHON_SCRIPT\" 2>/dev/null";
    // Handing the script over in the environment spares quoting it for the shell. It must be set
    // before popen, since the child inherits the environment as it is then.
    setenv("PYTHON_SCRIPT", std::string(Script).c_str(), 1);
    // Closes the pipe on every way out; if popen fails the pointer is null and the loop does not
    // run.
    std::unique_ptr<FILE, int (*)(FILE*)> output(popen(command.c_str(), "r"), pclose);
    std::vector<LibraryFile> files;
    char buffer[4096];
    while (output && fgets(buffer, sizeof buffer, output.get())) {
        std::string line(buffer);
        // fgets leaves the newline at the end of the line.
        line.pop_back();
        if (line.starts_with('=')) {
            files.push_back({line.substr(1), {}});
        } else if (!files.empty()) {
            files.back().declarations.push_back(line);
        }
    }
    return files;
}

std::u16string ReadText(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::stringstream bytes;
    bytes << file.rdbuf();
    std::u16string text = base::FromUtf8(bytes.str());
    // Turns "\r\n" into "\n", so that the cut below finds line ends by "\n" alone.
    std::erase(text, u'\r');
    return text;
}

base::Ref<PythonParseData> Parse(std::u16string_view text) {
    return PythonParser::Parse(PythonVersion::Version3, text);
}

/// Their own names, from an offset on.
std::vector<std::string> NamesBehind(const std::vector<Declaration>& declarations, int32_t offset) {
    // Keeps only the last part of a path: a cut may remove an enclosing class, and then `.A.f`
    // becomes `.f`, but both give `.f` here.
    std::vector<std::string> names;
    for (const auto& each : declarations)
        if (each.offset > offset) names.push_back(each.path.substr(each.path.rfind('.')));
    return names;
}

TEST(PythonLibrary, ClausesStayInTheirColumns) {
    PythonIndentProvider provider;
    int count = 0;
    for (const auto& file : ReadLibrary()) {
        auto document = base::Make<editor::EditorDocument>();
        document->SetLanguage(base::Make<PythonSyntaxLanguage>());
        document->SetText(ReadText(file.path));
        auto snapshot = document->CurrentSnapshot();
        for (int32_t i = 0; i < snapshot->Lines().Count(); ++i) {
            auto line = snapshot->Lines()[i];
            int32_t start = line.FirstNonWhitespaceCharacterOffset();
            auto token = text::TextSnapshotReader(snapshot, start).Token();
            // Stays 0 where the line starts inside a longer token, so an `else` within a multiline
            // string is not taken for a clause.
            int32_t id = token && token->StartOffset() == start ? token->Id() : 0;
            bool isClause = id == PythonTokenId::KeywordElse || id == PythonTokenId::KeywordElIf ||
                            id == PythonTokenId::KeywordExcept || id == PythonTokenId::KeywordFinally ||
                            id == PythonTokenId::KeywordCase;
            // The `else` of a value has no colon.
            bool isValue = id == PythonTokenId::KeywordElse && (*snapshot)[token->EndOffset()] != u':';
            if (!isClause || isValue) continue;
            ++count;
            // The indent the line already has goes in and must come out unchanged, as the clause
            // is in its right column.
            EXPECT_EQ(provider.GetIndentAmount({snapshot, start}, line.IndentAmount()), line.IndentAmount())
                << file.path << ":" << i + 1;
        }
    }
    RecordProperty("clauses", count);
}

TEST(PythonLibrary, IsReadAsPythonReadsIt) {
    auto files = ReadLibrary();
    if (files.empty()) GTEST_SKIP() << "There is no Python 3.13.";
    // The fixed seed gives the same cuts on each run over the same files.
    std::minstd_rand random(1);
    for (const auto& file : files) {
        SCOPED_TRACE(file.path);
        std::u16string text = ReadText(file.path);
        auto data = Parse(text);
        // Only the level Error fails the test. Lines are counted from 0, hence the + 1.
        for (const auto& error : data->Errors()) {
            EXPECT_NE(error.level, text::parsing::ParseErrorLevel::Error)
                << error.positionRange.startPosition.line + 1 << " " << base::ToUtf8(*error.description);
        }
        auto declarations = FindDeclarations(*data);
        std::vector<std::string> paths;
        for (const auto& each : declarations) paths.push_back(each.path);
        std::vector<std::string> expected = file.declarations;
        // It names declarations in the order of its own tree.
        std::ranges::sort(paths);
        // Sorting keeps duplicates, so a name declared twice must also be found twice.
        std::ranges::sort(expected);
        EXPECT_EQ(paths, expected);

        // With the rest of a line missing, all that was declared behind it is still there.
        if (text.empty()) continue;
        // The newline itself stays: in "ab\ncd" a start of 1 gives an end of 2, and only "b" goes.
        // On a last line without newline the end is the size of the text.
        size_t start = random() % text.size(), end = std::min(text.find(u'\n', start), text.size());
        // Removing a quote could open or close a string and change the meaning of all that
        // follows.
        if (text.substr(start, end - start).find_first_of(u"\"'") != text.npos) continue;
        std::u16string rest = text;
        rest.erase(start, end - start);
        // What stood behind `end` now stands behind `start`, so each list is filtered by its own
        // offset.
        EXPECT_EQ(NamesBehind(FindDeclarations(*Parse(rest)), int32_t(start)), NamesBehind(declarations, int32_t(end)))
            << "without the end of line " << std::ranges::count(text.substr(0, start), u'\n') + 1;
    }
}

}  // namespace
}  // namespace veltramond::languages::python
