/*
 * Feeds a project from two sources, open documents and files on disk, and decides which of them
 * counts for a key. Document events arrive through the Notify methods and lead to Update or
 * Withdraw; files are read in the background by LoadFile. Both sides share the open documents and
 * the file set under one lock, which IsRead, Update and Withdraw expect to be held already. The
 * project's own lock is taken inside this one, never the other way round.
 */
#include "veltramond/languages/dotnet/types/project_files.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/text_file.h"

#include <algorithm>
#include <utility>

namespace veltramond::languages::dotnet {

using base::Ref;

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
        // Must come before the read starts, because LoadFile drops a file that is not in the set.
        files.insert(base::FromPath(path));
    }
    return base::RunInLine(path, [self = RefTo(this), path] { self->LoadFile(path); });
}

base::Task<> ProjectFiles::AddCode(std::u16string key, std::u16string code) {
    return base::RunOnThreadPool([self = RefTo(this), key = std::move(key), code = std::move(code)] {
        // The code has neither a document nor an entry in the file set, so no lock is needed here.
        auto data = ParseText(self->parser, code);
        self->project->AddSourceFile(key, static_cast<const CompilationUnit&>(*data->Ast()));
    });
}

void ProjectFiles::LoadFile(const std::filesystem::path& path) {
    std::u16string key = base::FromPath(path);
    Ref<DotNetParseData> data;
    try {
        // Reading and parsing run without the lock, so documents can open, close or change
        // meanwhile. What counts is therefore checked afterwards.
        data = ParseText(parser, text::ReadTextFile(path).text.ToString());
    } catch (const base::InputOutputException&) {
        // What a closed document has left behind goes with its file.
        std::lock_guard guard(lock);
        if (!IsRead(key)) project->RemoveSourceFile(key);
        throw;
    }
    std::lock_guard guard(lock);
    // It may have left the project meanwhile.
    if (!IsRead(key) && files.contains(key)) project->AddSourceFile(key, static_cast<const CompilationUnit&>(*data->Ast()));
}

void ProjectFiles::RemoveFile(const std::filesystem::path& path) {
    std::u16string key = base::FromPath(path);
    std::lock_guard guard(lock);
    files.erase(key);
    // If a document has given its types, they stay. Once it is detached, Withdraw no longer finds
    // the file in the set and removes them.
    if (!IsRead(key)) project->RemoveSourceFile(key);
}

void ProjectFiles::NotifyDocumentAttached(text::CodeDocument& document) {
    std::lock_guard guard(lock);
    // Just notes the key. Until parse data arrives, what the file on disk declares remains in the
    // project.
    openDocuments[&document].key = document.ParseSourceKey();
}

void ProjectFiles::NotifyDocumentDetached(text::CodeDocument& document) {
    std::lock_guard guard(lock);
    auto open = openDocuments.find(&document);
    if (open == openDocuments.end()) return;
    // Comes before the erasure, as it needs the entry's key and state.
    Withdraw(open->second);
    openDocuments.erase(open);
}

void ProjectFiles::NotifyFileNameChanged(text::CodeDocument& document, const text::StringPropertyChangedEventArgs&) {
    std::lock_guard guard(lock);
    OpenDocument& open = openDocuments[&document];
    // Withdraw works on the old key, so the new one is set afterwards. Update then enters the
    // present parse data under the new name without waiting for another parse.
    Withdraw(open);
    open.key = document.ParseSourceKey();
    Update(document);
}

void ProjectFiles::NotifyParseDataChanged(text::CodeDocument& document,
                                          const text::parsing::ParseDataPropertyChangedEventArgs& arguments) {
    std::lock_guard guard(lock);
    // A newer parse, or the document's end, may have overtaken this one.
    if (document.ParseData() == arguments.newValue) Update(document);
}

bool ProjectFiles::IsRead(std::u16string_view key) const {
    return std::ranges::any_of(openDocuments,
                               [&](const auto& item) { return item.second.isRead && item.second.key == key; });
}

void ProjectFiles::Update(const text::CodeDocument& document) {
    auto open = openDocuments.find(&document);
    // A parse may end after its document was detached; its result is ignored.
    if (open == openDocuments.end()) return;
    auto data = base::As<DotNetParseData>(document.ParseData());
    const auto* unit = data ? dynamic_cast<const CompilationUnit*>(data->Ast()) : nullptr;
    // Without a usable tree the document no longer counts, and the file on disk, if there is one,
    // takes over.
    if (!unit) return Withdraw(open->second);
    open->second.isRead = true;
    project->AddSourceFile(open->second.key, *unit);
}

void ProjectFiles::Withdraw(OpenDocument& open) {
    // A document that never gave types has nothing to take out. The flag is cleared before the
    // file is read, since LoadFile would otherwise find the document still in charge and drop the
    // text.
    if (!std::exchange(open.isRead, false)) return;
    if (files.contains(open.key)) {
        // What is on disk counts again, and stands in for the document until it is read.
        auto path = base::ToPath(open.key);
        base::RunInLine(path, [self = RefTo(this), path] { self->LoadFile(path); }).Forget();
    } else {
        project->RemoveSourceFile(open.key);
    }
}

}  // namespace veltramond::languages::dotnet
