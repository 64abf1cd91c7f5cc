#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/turn.h"
#include "veltramond/text/model/text_difference.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/text_file.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>

namespace veltramond::text {

base::Task<LineTerminator> TextDocument::LoadFileAsync(std::filesystem::path path) {
    return Load(std::move(path), nullptr, false);
}

base::Task<LineTerminator> TextDocument::LoadFileAsync(std::filesystem::path path, const base::Encoding& encoding) {
    return Load(std::move(path), &encoding, false);
}

base::Task<LineTerminator> TextDocument::ReloadFileAsync(std::filesystem::path path) {
    return Load(std::move(path), nullptr, true);
}

base::Task<LineTerminator> TextDocument::ReloadFileAsync(std::filesystem::path path, const base::Encoding& encoding) {
    return Load(std::move(path), &encoding, true);
}

namespace {

struct ReadText {
    TextFileContent content;
    std::vector<TextDifference> differences;
};

/// What differs from the open text is only looked for if there is one.
ReadText Read(const std::filesystem::path& path, const base::Encoding* encoding, const base::Ref<TextSnapshot>& openText) {
    ReadText read{ReadTextFile(path, encoding), {}};
    if (openText) read.differences = FindDifferences(openText->TextData(), read.content.text);
    return read;
}

}  // namespace

base::Task<LineTerminator> TextDocument::Load(std::filesystem::path path, const base::Encoding* encoding, bool isReloading) {
    auto self = RefTo(this);
    auto former = CurrentSnapshot();
    auto formerName = FileName();
    base::TaskSource<> end;
    std::shared_ptr<const void> loading(nullptr, [end](const void*) { end.SetResult(); });
    // Reading the open file again is nobody's wish for another one.
    int32_t number = isReloading ? 0 : ++lastLoading;
    if (!isReloading) lastLoadingEnd = end.Result();
    ReadText read;
    int32_t formerWritingCount;
    // A file that is written before this one is loaded may be the same.
    do {
        formerWritingCount = writingCount;
        auto writing = lastWriting;
        co_await writing;
        auto reading = base::RunOnThreadPool(
            [path, encoding, openText = isReloading ? former : nullptr] { return Read(path, encoding, openText); });
        read = co_await reading;
        if (!isReloading && number != lastLoading) {
            // It takes this one's place if it can be read.
            auto lastEnd = lastLoadingEnd;
            co_await lastEnd;
            if (number < lastLoaded) throw base::OperationCanceledException(u"Another file is loaded.");
        }
        if (isReloading && CurrentSnapshot() != former) {
            throw base::OperationCanceledException(u"The text was edited while its file was read.");
        }
        if (isReloading && FileName() != formerName) {
            throw base::OperationCanceledException(u"The text belongs to another file by now.");
        }
    } while (formerWritingCount != writingCount);
    const auto& [content, differences] = read;
    former = CurrentSnapshot();
    std::exception_ptr failure;
    bool isLoaded = false;
    try {
        isLoaded = isReloading ? Reload(content.text, differences) : SetText(content.text);
    } catch (...) {
        failure = std::current_exception();
    }
    // A listener may have failed before the text changed, or after it: then the new text must not stay under the old name.
    if (isLoaded || CurrentSnapshot() != former) {
        fileFormat = content.format;
        lastLoaded = std::max(lastLoaded, number);
        SetFileName(base::FromPath(path));
        isLoaded = true;
    }
    if (failure) std::rethrow_exception(failure);
    if (!isLoaded) throw base::OperationCanceledException(u"The document has refused the text of the file.");
    co_return content.format.lineTerminator;
}

base::Task<> TextDocument::SaveFileAsync(std::filesystem::path path, LineTerminator lineTerminator) {
    return SaveFileAsync(std::move(path), lineTerminator, *fileFormat.encoding);
}

base::Task<> TextDocument::SaveFileAsync(std::filesystem::path path, LineTerminator lineTerminator,
                                         const base::Encoding& encoding) {
    auto self = RefTo(this);
    auto snapshot = CurrentSnapshot();
    ++writingCount;
    auto turn = co_await base::TakeTurn(lastWriting);
    auto writing = base::RunOnThreadPool([path, text = snapshot->TextData(), lineTerminator, &encoding] {
        WriteTextFile(path, text, lineTerminator, encoding);
    });
    co_await writing;
    bool isCopy = FileName() != base::FromPath(path);
    if (isCopy) co_return;
    fileFormat = {.encoding = &encoding, .lineTerminator = lineTerminator};
    if (CurrentSnapshot() == snapshot) {
        SetIsModified(false);
    } else {
        // The text has gone on meanwhile. What was the saved one before is no longer in the file either: undoing all the way
        // back to it must not make the document unmodified.
        undoHistory->ForgetSavePoint();
        // It may have been modified before, but views show which lines are.
        if (IsModified()) isModifiedChanged.Raise(*this, {});
        UpdateIsModified(true);
    }
}

}  // namespace veltramond::text
