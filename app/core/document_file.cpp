#include "app/core/document_file.h"

#include "base/encoding.h"
#include "base/errors.h"
#include "base/files.h"
#include "base/temporarily.h"
#include "text/model/string_helper.h"
#include "text/model/text_document.h"
#include "text/model/text_file.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace veltramond::app {

/// Whether the first save is to make the file.
static bool IsNewFile(const std::filesystem::path& path) {
    std::error_code error;
    return !std::filesystem::exists(path, error) &&
           std::filesystem::is_directory(absolute(path, error).parent_path(), error);
}

/// When the file was written last; the earliest time of all when there is none.
static std::filesystem::file_time_type WriteTimeOf(const std::filesystem::path& path) {
    std::error_code error;
    return std::filesystem::last_write_time(path, error);
}

/// Whether lines near the top of the text are indented with blanks. Empty when none is indented.
static std::optional<bool> IsIndentedWithBlanks(const text::TextSnapshot& snapshot) {
    constexpr int32_t TopLength = 100'000;
    auto top = snapshot.GetSubstring({0, std::min(snapshot.Length(), TopLength)});
    int tabs = 0;
    int blanks = 0;
    for (const auto& line : text::StringHelper::ConvertTextToLines(top)) {
        tabs += line.starts_with(u'\t');
        blanks += line.starts_with(u"  ");  // a single one may only align a comment
    }
    if (tabs == 0 && blanks == 0) return std::nullopt;
    return blanks > tabs;
}

static std::u16string_view NameOf(text::LineTerminator lineTerminator) {
    if (lineTerminator == text::LineTerminator::Newline) return u"LF";
    return lineTerminator == text::LineTerminator::CarriageReturn ? u"CR" : u"CRLF";
}

DocumentFile::DocumentFile(base::Ref<text::TextDocument> document, std::filesystem::path path, Confirm confirm)
    : document(std::move(document)), path(std::move(path)), confirm(std::move(confirm)) {}

DocumentFile::~DocumentFile() = default;

std::u16string DocumentFile::Name() const {
    return base::FromPath(path.filename());
}

void DocumentFile::SetPath(std::filesystem::path value) {
    auto fileTime = WriteTimeOf(value);
    SetPath(std::move(value), fileTime);
}

void DocumentFile::SetPath(std::filesystem::path value, std::filesystem::file_time_type fileTime) {
    path = std::move(value);
    writeTime = fileTime;
    document->SetFileName(base::FromPath(path));
}

const base::Encoding& DocumentFile::Encoding() const {
    return chosenEncoding ? *chosenEncoding : *Format().encoding;
}

void DocumentFile::SetUsualEncoding(const base::Encoding* value) {
    usualEncoding = value && !value->IsUnicode() ? value : nullptr;
}

const text::TextFileFormat& DocumentFile::Format() const {
    return formatOfCopy ? *formatOfCopy : document->FileFormat();
}

base::Task<> DocumentFile::LoadCopyAsync(std::filesystem::path copy, std::filesystem::file_time_type fileTime) {
    auto keep = RefTo(this);
    document->SetIsReadOnly(true);
    auto reading = base::RunOnThreadPool([copy] { return text::ReadTextFile(copy, &base::Encoding::Utf8()); });
    text::TextFileContent content;
    try {
        content = co_await reading;
    } catch (...) {
        document->SetIsReadOnly(false);
        throw;
    }
    document->SetIsReadOnly(false);
    document->SetText(std::move(content.text));
    if (!path.empty()) document->SetFileName(base::FromPath(path));
    writeTime = fileTime;
    hasText = true;
}

base::Task<const base::Encoding*> DocumentFile::FindEncodingAsync(const base::Encoding* otherwise) const {
    auto finding = base::RunOnThreadPool([path = path] { return text::ReadTextFile(path).format.encoding; });
    try {
        const auto* found = co_await finding;
        co_return found->IsUnicode() || !otherwise ? found : otherwise;
    } catch (const base::Exception&) {
        co_return nullptr;
    }
}

base::Task<std::u16string> DocumentFile::LoadAsync(const base::Encoding* encoding) {
    auto keep = RefTo(this);
    if (IsNewFile(path)) {
        if (hasText) co_return u"There is no such file.";
        document->SetFileName(base::FromPath(path));
        hasText = true;
        co_return u"";
    }
    bool wasReadOnly = document->IsReadOnly();
    document->SetIsReadOnly(true);
    auto fileTime = WriteTimeOf(path);
    std::u16string formerObstacle = std::exchange(obstacle, u"");
    try {
        // What was no Unicode stays what it was.
        const auto* former = Format().encoding->IsUnicode() ? usualEncoding : Format().encoding;
        if (!encoding && former) {
            encoding = former;
            if (fileTime != writeTime || former != Format().encoding) {
                auto finding = FindEncodingAsync(former);
                encoding = co_await finding;
            }
            if (encoding && encoding->IsUnicode()) encoding = nullptr;
        }
        auto loading = encoding ? document->LoadFileAsync(path, *encoding) : document->LoadFileAsync(path);
        auto readTerminator = co_await loading;
        chosenEncoding = encoding;
        formatOfCopy.reset();
        writeTime = fileTime;
        hasText = true;
        // What is typed looks like what is there.
        if (document->CurrentSnapshot()->Lines().Count() > 1) lineTerminator = readTerminator;
        if (document->FileFormat().hasNullCharacters) {
            obstacle = Name() + u" holds null characters, so it is no text. You can look at it, but not change it.";
        }
    } catch (const base::Exception& exception) {
        if (hasText) {
            obstacle = formerObstacle;
            document->SetIsReadOnly(wasReadOnly);
            co_return exception.Message();
        }
        obstacle = exception.Message();
    }
    if (!obstacle.empty()) co_return obstacle;
    document->SetIsReadOnly(false);
    if (auto usesBlanks = IsIndentedWithBlanks(*document->CurrentSnapshot())) {
        document->SetAutoConvertTabsToSpaces(*usesBlanks);
    }
    auto copy = base::FindCopyOfCutFile(path);
    if (!copy) co_return u"";
    co_return u"The last save of " + Name() + u" was cut off. What the file held before is in " + base::FromPath(*copy) +
        u".";
}

bool DocumentFile::HasOthersText() const {
    auto presentTime = WriteTimeOf(path);
    return presentTime != writeTime && presentTime != std::filesystem::file_time_type::min();
}

base::Task<bool> DocumentFile::SaveAsync() {
    struct Turn {
        base::TaskSource<> source;
        ~Turn() { source.SetResult(); }
    };
    auto keep = RefTo(this);
    if (!obstacle.empty()) throw base::InvalidOperationException(obstacle);
    Turn turn;
    auto former = std::exchange(lastSave, turn.source.Result());
    co_await former;
    co_return co_await Write();
}

base::Task<bool> DocumentFile::Write() {
    auto keep = RefTo(this);
    if (HasOthersText()) {
        auto agreed =
            confirm({u"Overwrite " + Name() + u"?",
                     u"The file has changed since you opened it. Those changes would be lost.", u"Overwrite", true});
        if (!co_await agreed) co_return false;
    }
    if (Format().hasMixedLineTerminators) {
        auto agreed =
            confirm({u"Make all line ends alike?",
                     u"The lines of " + Name() + u" end in different ways. Saving ends all of them as the first one, with " +
                         std::u16string(NameOf(lineTerminator)) + u".",
                     u"Make alike"});
        if (!co_await agreed) co_return false;
    }
    if (!co_await WriteText()) co_return false;
    writeTime = WriteTimeOf(path);
    co_return true;
}

base::Task<bool> DocumentFile::WriteText() {
    auto keep = RefTo(this);
    const auto* encoding = &Encoding();
    std::u16string loss;
    if (Format().hasInvalidBytes) {
        loss = u"Some bytes of the file are no " + encoding->Name() + u". They show as \uFFFD, and would be saved as that.";
        if (!encoding->IsUnicode()) encoding = &base::Encoding::Utf8();
    }
    for (;;) {
        if (!loss.empty()) {
            auto agreed =
                confirm({u"Save " + Name() + u" as " + encoding->Name() + u"?", loss, u"Save as " + encoding->Name()});
            if (!co_await agreed) co_return false;
        }
        try {
            base::Temporarily writing(isWriting, true);
            co_await document->SaveFileAsync(path, lineTerminator, *encoding);
            formatOfCopy.reset();
            hasText = true;
            co_return true;
        } catch (const text::MissingCharacterException& exception) {
            loss = exception.Message() + u" UTF-8 has all characters, but other programs may expect the old encoding.";
        }
        encoding = &base::Encoding::Utf8();
    }
}

}  // namespace veltramond::app
