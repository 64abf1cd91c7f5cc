#include "app/core/services/workspace.h"

#include "base/errors.h"
#include "base/files.h"
#include "base/guid.h"
#include "base/temporarily.h"
#include "base/unicode.h"
#include "text/model/text_file.h"
#include "text/model/text_snapshot.h"

#include <algorithm>
#include <set>

namespace veltramond::app {

using base::CompositeValue;
using base::Value;

Workspace::Workspace(Documents& documents, std::filesystem::path givenFolder, MakeDocument makeDocument)
    : documents(documents),
      folder(std::move(givenFolder)),
      makeDocument(std::move(makeDocument)),
      store(folder / "workspace.xml") {
    documentsChanged = documents.CollectionChanged().Subscribe([this](auto&, const auto&) { Follow(); });
    ticked = timer.Tick().Subscribe([this](auto&, auto) {
        timer.Stop();
        SaveAsync().Forget();
    });
}

Workspace::~Workspace() = default;

void Workspace::SaveSoon() {
    if (!isLoading && !timer.IsEnabled()) timer.Start();
}

void Workspace::Follow() {
    std::set<const Document*> open;
    for (const auto& document : documents) {
        open.insert(document.get());
        if (edits.contains(document.get())) continue;
        edits[document.get()] =
            document->EditorDocument()->TextChanged().Subscribe([this](auto&, const auto&) { SaveSoon(); });
    }
    std::erase_if(edits, [&](const auto& entry) { return !open.contains(entry.first); });
    std::erase_if(copies, [&](const auto& entry) { return !open.contains(entry.first); });
    SaveSoon();
}

// --- Reading

template <class T>
static T Get(const CompositeValue& values, std::u16string_view name, T otherwise) {
    auto place = std::ranges::find(values, name, &base::NamedValue::name);
    return place != values.end() && place->value.TryGet<T>() ? place->value.As<T>() : otherwise;
}

std::u16string Workspace::Load(bool withSavedDocuments) {
    base::Temporarily loading(isLoading, true);
    const auto* list = store.Root().FindContainer(u"Documents");
    for (int i = 0; list && i < static_cast<int>(list->Values().size()); ++i) {
        const auto* values = list->Values()[static_cast<size_t>(i)].value.TryGet<CompositeValue>();
        if (values) Restore(*values, withSavedDocuments);
    }
    return store.Problem();
}

void Workspace::Restore(const CompositeValue& values, bool withSavedDocuments) {
    std::string copyName = base::ToUtf8(Get(values, u"CurrentTextFileName", std::u16string()));
    std::error_code error;
    bool hasCopy =
        !copyName.empty() && copyName.find('/') == copyName.npos && std::filesystem::exists(CopyPath(copyName), error);
    auto path = base::ToPath(Get(values, u"Path", std::u16string()));
    if (!hasCopy && (!withSavedDocuments || path.empty())) return;

    auto document =
        makeDocument(Get(values, u"FileType", std::u16string()), Get(values, u"Name", std::u16string(u"Document")), path);
    if (hasCopy) {
        auto fileTime =
            std::filesystem::file_time_type(std::filesystem::file_time_type::duration(Get(values, u"FileTime", int64_t{0})));
        document->SetUnsavedCopy({CopyPath(copyName), fileTime});
    }
    if (const auto* encoding =
            CharacterEncoding::FromName(Get(values, u"CharacterEncoding", std::u16string())).GetEncoding();
        encoding && hasCopy) {
        document->File().SetEncoding(*encoding);
    }
    int lineEnd = Get(values, u"LineEnd", static_cast<int>(document->LineEnd()));
    document->SetLineEnd(LineEnd::Of(static_cast<text::LineTerminator>(lineEnd)).lineTerminator);
    auto position = [&](std::u16string name) {
        return text::TextPosition(std::max(0, Get(values, name + u".Line", 0)),
                                  std::max(0, Get(values, name + u".Character", 0)));
    };
    document->scrollState.verticalAnchorTextPosition = position(u"ViewFirstVisiblePosition");
    document->scrollState.horizontalAmount = std::max(0.0, Get(values, u"ViewFirstVisibleX", 0.0));
    document->selection = {position(u"ViewSelectionRange.StartPosition"), position(u"ViewSelectionRange.EndPosition")};
    documents.Add(document);
}

// --- Writing

CompositeValue Workspace::Describe(const base::Ref<Document>& document) const {
    CompositeValue values;
    auto addPosition = [&](std::u16string name, text::TextPosition position) {
        values.push_back({name + u".Line", position.line});
        values.push_back({name + u".Character", position.character});
    };
    values.push_back({u"Name", document->Name()});
    if (document->HasFile()) values.push_back({u"Path", document->Path()});
    values.push_back({u"FileType", document->FileType()->Name()});
    values.push_back({u"CharacterEncoding", std::u16string(document->CharacterEncoding().Name())});
    values.push_back({u"LineEnd", static_cast<int>(document->LineEnd())});
    values.push_back({u"FileTime", static_cast<int64_t>(document->File().FileTime().time_since_epoch().count())});
    addPosition(u"ViewFirstVisiblePosition", document->scrollState.verticalAnchorTextPosition);
    values.push_back({u"ViewFirstVisibleX", document->scrollState.horizontalAmount});
    addPosition(u"ViewSelectionRange.StartPosition", document->selection.startPosition);
    addPosition(u"ViewSelectionRange.EndPosition", document->selection.endPosition);
    std::string copyName;
    if (document->WaitingCopy()) {
        copyName = document->WaitingCopy()->path.filename().string();
    } else if (auto copy = copies.find(document.get()); copy != copies.end()) {
        copyName = copy->second.fileName;
    }
    if (!copyName.empty()) values.push_back({u"CurrentTextFileName", base::FromUtf8(copyName)});
    return values;
}

base::Task<std::u16string> Workspace::SaveAsync() {
    struct Turn {
        base::TaskSource<> source;
        ~Turn() { source.SetResult(); }
    };
    Turn turn;
    auto former = std::exchange(lastSave, turn.source.Result());
    co_await former;
    co_return co_await Write();
}

base::Task<Workspace::Copy> Workspace::WriteCopy(base::Ref<Document> document) {
    auto snapshot = document->EditorDocument()->CurrentSnapshot();
    auto known = copies.find(document.get());
    if (known != copies.end() && known->second.snapshot == snapshot) co_return known->second;
    std::string fileName = base::ToUtf8(base::Guid::NewGuid().ToString('N')) + ".txt";
    auto path = CopyPath(fileName);
    auto writing = base::RunOnThreadPool([path, snapshot] {
        std::filesystem::create_directories(path.parent_path());
        base::WriteFileSafely(path, [&](const base::TakeBytes& write) {
            text::EncodeText(snapshot->TextData(), text::LineTerminator::Newline, base::Encoding::Utf8(), write);
        });
        return true;
    });
    co_await writing;
    co_return Copy{fileName, snapshot};
}

base::Task<std::u16string> Workspace::Write() {
    std::u16string problem;
    std::vector<base::Ref<Document>> open(documents.begin(), documents.end());
    for (const auto& document : open) {
        bool needsCopy = document->IsLoaded() && (document->IsModified() || !document->HasFile());
        if (!needsCopy) {
            copies.erase(document.get());
            continue;
        }
        try {
            auto copy = co_await WriteCopy(document);
            if (std::ranges::count(documents, document)) copies[document.get()] = std::move(copy);
        } catch (const std::exception& exception) {
            problem = base::DescribeException(std::current_exception());
        }
    }
    try {
        auto& list = store.Root().Container(u"Documents");
        list.Clear();
        int number = 0;
        for (const auto& document : documents) list.Set(base::FromUtf8(std::to_string(number++)), Describe(document));
        store.Save();
        if (problem.empty()) RemoveOldCopies();
    } catch (const std::exception& exception) {
        problem = base::DescribeException(std::current_exception());
    }
    co_return problem;
}

void Workspace::RemoveOldCopies() const {
    std::set<std::string> used;
    for (const auto& [document, copy] : copies) used.insert(copy.fileName);
    for (const auto& document : documents) {
        if (document->WaitingCopy()) used.insert(document->WaitingCopy()->path.filename().string());
    }
    std::error_code error;
    for (std::filesystem::directory_iterator next(folder / "copies", error), end; !error && next != end;
         next.increment(error)) {
        std::error_code ignored;
        if (!used.contains(next->path().filename().string())) std::filesystem::remove(next->path(), ignored);
    }
}

}  // namespace veltramond::app
