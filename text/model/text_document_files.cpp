#include "base/encoding.h"
#include "base/errors.h"
#include "base/files.h"
#include "text/model/text_document.h"
#include "text/model/text_file.h"
#include "text/model/undo_history.h"

namespace veltramond::text {

/// A file that doesn't tell its encoding.
static TextFileContent ReadUnmarkedFile(const std::filesystem::path& path) {
    constexpr int WesternEuropean = 1252;
    TextFileContent content = ReadTextFile(path);
    const auto* encoding = content.hasLoss ? base::Encoding::ForCodePage(WesternEuropean) : nullptr;
    return encoding ? ReadTextFile(path, *encoding) : content;
}

base::Task<LineTerminator> TextDocument::LoadFileAsync(std::filesystem::path path) {
    return Load(path, [path] { return ReadUnmarkedFile(path); });
}

base::Task<LineTerminator> TextDocument::LoadFileAsync(std::filesystem::path path, const base::Encoding& encoding) {
    return Load(path, [path, &encoding] { return ReadTextFile(path, encoding); });
}

base::Task<LineTerminator> TextDocument::Load(std::filesystem::path path, std::function<TextFileContent()> read) {
    auto self = RefTo(this);
    auto reading = base::RunOnThreadPool(std::move(read));
    TextFileContent content = co_await reading;
    if (!SetText(content.text)) throw base::OperationCanceledException(u"The document has refused the text of the file.");
    SetFileName(base::FromPath(path));
    fileEncoding = content.encoding;
    co_return content.lineTerminator;
}

/// Whether the path is that of the document's own file, and not of a copy.
static bool IsFileOf(const TextDocument& document, const std::filesystem::path& path) {
    return document.FileName() == base::FromPath(path);
}

base::Task<> TextDocument::SaveFileAsync(std::filesystem::path path, LineTerminator lineTerminator) {
    return Save(path, [path, lineTerminator, encoding = fileEncoding](const StringTree& text) {
        WriteTextFile(path, text, lineTerminator, CanEncode(text, *encoding) ? *encoding : base::Encoding::Utf8());
    });
}

base::Task<> TextDocument::SaveFileAsync(std::filesystem::path path, LineTerminator lineTerminator,
                                         const base::Encoding& encoding) {
    auto self = RefTo(this);
    auto saving = Save(path, [path, lineTerminator, &encoding](const StringTree& text) {
        WriteTextFile(path, text, lineTerminator, encoding);
    });
    co_await saving;
    if (IsFileOf(*this, path)) fileEncoding = &encoding;
}

base::Task<> TextDocument::Save(std::filesystem::path path, std::function<void(const StringTree&)> write) {
    auto self = RefTo(this);
    auto snapshot = CurrentSnapshot();
    auto writing = base::RunOnThreadPool([write = std::move(write), text = snapshot->TextData()] { write(text); });
    co_await writing;
    if (!IsFileOf(*this, path)) co_return;
    if (CurrentSnapshot() == snapshot) {
        SetIsModified(false);
    } else {
        // The text has gone on meanwhile. What was the saved one before is no longer in the file either: undoing all the way
        // back to it must not make the document unmodified.
        undoHistory->ForgetSavePoint();
        UpdateIsModified(true);
    }
}

}  // namespace veltramond::text
