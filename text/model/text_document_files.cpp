#include "base/errors.h"
#include "base/files.h"
#include "text/model/text_document.h"
#include "text/model/text_file.h"
#include "text/model/undo_history.h"

namespace veltramond::text {

base::Task<LineTerminator> TextDocument::LoadFileAsync(std::filesystem::path path) {
    return LoadFileAsync(std::move(path), base::Encoding::Utf8());
}

base::Task<LineTerminator> TextDocument::LoadFileAsync(std::filesystem::path path, const base::Encoding& encoding) {
    auto self = RefTo(this);
    auto reading = base::RunOnThreadPool([path, &encoding] { return ReadTextFile(path, encoding); });
    TextFileContent content = co_await reading;
    if (!SetText(content.text)) throw base::OperationCanceledException(u"The document has refused the text of the file.");
    SetFileName(base::FromPath(path));
    co_return content.lineTerminator;
}

base::Task<> TextDocument::SaveFileAsync(std::filesystem::path path, LineTerminator lineTerminator) {
    return SaveFileAsync(std::move(path), lineTerminator, base::Encoding::Utf8());
}

base::Task<> TextDocument::SaveFileAsync(std::filesystem::path path, LineTerminator lineTerminator,
                                         const base::Encoding& encoding) {
    auto self = RefTo(this);
    auto snapshot = CurrentSnapshot();
    auto writing = base::RunOnThreadPool([path, lineTerminator, &encoding, text = snapshot->TextData()] {
        WriteTextFile(path, text, lineTerminator, encoding);
    });
    co_await writing;
    bool isOwnFile = fileName && base::FromPath(path) == *fileName;
    if (!isOwnFile) co_return;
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
