#pragma once

#include "veltramond/base/task.h"
#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"
#include "veltramond/languages/dotnet/types/project_assembly.h"
#include "veltramond/text/model/code_document_event_sinks.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <set>
#include <string>

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::languages::dotnet {

/// Keeps a project in step with the open documents of its language, and with files on disk that belong to it. Where a file
/// is open, its document counts.
class ProjectFiles final : public base::Object,
                           public text::ICodeDocumentLifecycleEventSink,
                           public text::ICodeDocumentPropertyChangeEventSink {
    CLASS(ProjectFiles, base::Object)
public:
    ProjectFiles(base::Ref<ProjectAssembly> project, base::Ref<DotNetParserBase> parser)
        : project(std::move(project)), parser(std::move(parser)) {}

    /// Gives the language a project of its own, which is then its service as this object is.
    static base::Ref<ProjectFiles> Register(text::SyntaxLanguage& language, base::Ref<DotNetParserBase> parser,
                                            bool isCaseSensitive);

    const base::Ref<ProjectAssembly>& Project() const { return project; }
    const base::Ref<DotNetParserBase>& Parser() const { return parser; }

    /// Reads a file in the background. One that cannot be read is an InputOutputException.
    base::Task<> AddFile(std::filesystem::path path);
    void RemoveFile(const std::filesystem::path& path);
    /// Reads code that lies in no file, in the background. The project's RemoveSourceFile takes it away.
    base::Task<> AddCode(std::u16string key, std::u16string code);

    void NotifyDocumentAttached(text::CodeDocument& document) override;
    void NotifyDocumentDetached(text::CodeDocument& document) override;
    void NotifyFileNameChanged(text::CodeDocument& document, const text::StringPropertyChangedEventArgs& arguments) override;
    void NotifyParseDataChanged(text::CodeDocument& document,
                                const text::parsing::ParseDataPropertyChangedEventArgs& arguments) override;

private:
    void LoadFile(const std::filesystem::path& path);
    /// An open document. Its name may change while another thread parses it, so the key is that of the last news.
    struct OpenDocument {
        std::u16string key;
        /// Whether the project has its types.
        bool isRead = false;
    };
    bool IsRead(std::u16string_view key) const;
    void Update(const text::CodeDocument& document);
    /// Takes the document's types out of the project.
    void Withdraw(OpenDocument& open);

    base::Ref<ProjectAssembly> project;
    base::Ref<DotNetParserBase> parser;
    /// Parses end on another thread than documents do.
    std::mutex lock;
    std::map<const text::CodeDocument*, OpenDocument> openDocuments;
    std::set<std::u16string> files;
};

}  // namespace veltramond::languages::dotnet
