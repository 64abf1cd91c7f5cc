/*
 * Keeps the sources of a project assembly in step with files on disk and documents in the editor.
 * While a document is open, its tree counts and the file on disk is ignored; when it closes, the
 * file is read again or the source removed. Reading and parsing run on the thread pool. The lock
 * guards `files` and `openDocuments`, and Update and Close expect their caller to hold it.
 */
#include "languages/dotnet/types/project_files.h"

#include "base/files.h"
#include "text/model/code_document.h"
#include "text/model/text_file.h"

#include <algorithm>

namespace veltramond::languages::dotnet {

using base::Ref;

// Both objects become services of the language, and the files hold the same assembly that others
// get from it.
Ref<ProjectFiles> ProjectFiles::Register(text::SyntaxLanguage& language, Ref<DotNetParserBase> parser,
                                         bool isCaseSensitive) {
    auto project = base::Make<ProjectAssembly>(isCaseSensitive);
    auto files = base::Make<ProjectFiles>(project, std::move(parser));
    language.RegisterService<ProjectAssembly>(project);
    language.RegisterService<ProjectFiles>(files);
    return files;
}

base::Task<> ProjectFiles::AddFile(std::filesystem::path path) {
    {
        std::lock_guard guard(lock);
        // Entered before the work starts, because LoadFile drops the result for a path that is not
        // in the set.
        files.insert(base::FromPath(path));
    }
    return base::RunOnThreadPool([self = RefTo(this), path = std::move(path)] { self->LoadFile(path); });
}

base::Task<> ProjectFiles::AddCode(std::u16string key, std::u16string code) {
    // The task holds a reference to this object, so that it lives until the code is parsed. The
    // code goes to the project under its key without an entry in `files`.
    return base::RunOnThreadPool([self = RefTo(this), key = std::move(key), code = std::move(code)] {
        auto data = ParseText(self->parser, code);
        self->project->AddSourceFile(key, static_cast<const CompilationUnit&>(*data->Ast()));
    });
}

void ProjectFiles::LoadFile(const std::filesystem::path& path) {
    // Reading and parsing are slow and happen before the lock is taken. What changed in that time
    // is therefore tested under the lock, right before the tree is added.
    auto data = ParseText(parser, text::ReadTextFile(path).text.ToString());
    std::u16string key = base::FromPath(path);
    std::lock_guard guard(lock);
    bool isOpen = std::ranges::any_of(openDocuments, [&](const auto& document) { return document.second == key; });
    // It may have left the project meanwhile.
    if (!isOpen && files.contains(key)) project->AddSourceFile(key, static_cast<const CompilationUnit&>(*data->Ast()));
}

void ProjectFiles::RemoveFile(const std::filesystem::path& path) {
    std::u16string key = base::FromPath(path);
    std::lock_guard guard(lock);
    files.erase(key);
    // An open document keeps its source even when its file leaves the project. Close then no
    // longer finds the key in `files` and removes the source.
    bool isOpen = std::ranges::any_of(openDocuments, [&](const auto& document) { return document.second == key; });
    if (!isOpen) project->RemoveSourceFile(key);
}

void ProjectFiles::NotifyParseDataChanged(text::CodeDocument& document,
                                          const text::parsing::ParseDataPropertyChangedEventArgs& arguments) {
    std::lock_guard guard(lock);
    // A newer parse, or the document's end, may have overtaken this one.
    if (document.ParseData() == arguments.newValue) Update(document);
}

void ProjectFiles::NotifyFileNameChanged(text::CodeDocument& document, const text::StringPropertyChangedEventArgs&) {
    std::lock_guard guard(lock);
    if (!openDocuments.contains(&document)) return;
    // When `a.cs` becomes `b.cs`, Close first gives up the source under the old key, which only
    // the entry still knows; Update then adds the tree under the new one.
    Close(document);
    Update(document);
}

void ProjectFiles::NotifyDocumentDetached(text::CodeDocument& document) {
    std::lock_guard guard(lock);
    Close(document);
}

void ProjectFiles::Update(text::CodeDocument& document) {
    auto data = base::As<DotNetParseData>(document.ParseData());
    const auto* unit = data ? dynamic_cast<const CompilationUnit*>(data->Ast()) : nullptr;
    // Without a C# or VB tree the document no longer counts as open, and the file on disk takes
    // its place.
    if (!unit) return Close(document);
    std::u16string& key = openDocuments[&document];
    key = document.ParseSourceKey();
    project->AddSourceFile(key, *unit);
}

void ProjectFiles::Close(const text::CodeDocument& document) {
    auto open = openDocuments.find(&document);
    if (open == openDocuments.end()) return;
    // Taken out before the entry that owns it is erased.
    std::u16string key = std::move(open->second);
    openDocuments.erase(open);
    if (files.contains(key)) {
        // What is on disk counts again, and stands in for the document until it is read.
        base::RunOnThreadPool([self = RefTo(this), path = base::ToPath(key)] { self->LoadFile(path); }).Forget();
    } else {
        project->RemoveSourceFile(key);
    }
}

}  // namespace veltramond::languages::dotnet
