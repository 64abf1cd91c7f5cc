#include "veltramond/platform/native/clipboard.h"

#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/native/foreign_selection.h"
#include "veltramond/platform/native/mime_data.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QPointer>

namespace veltramond::platform {

namespace {

/// What we put there ourselves comes back as it was, without a way through the formats of other programs.
struct OwnContent {
    base::Ref<DataPackageView> package;
    QPointer<QMimeData> data;  // null once somebody else has taken the clipboard over
};
OwnContent own;

}  // namespace

base::Ref<DataPackageView> Clipboard::GetContent() {
    Desktop::Start();
    const QMimeData* data = QGuiApplication::clipboard()->mimeData();
    if (own.data && own.data == data) return own.package;
    own = {};
    if (auto foreign = ReadForeignSelection(DesktopSelection::Clipboard)) {
        return FromMimeData([foreign] { return foreign.get(); }, DataPackageOperation::None);
    }
    return FromMimeData([] { return QGuiApplication::clipboard()->mimeData(); }, DataPackageOperation::None);
}

bool Clipboard::SetContent(const base::Ref<DataPackage>& package) {
    Desktop::Start();
    own = {};
    if (!package) {
        QGuiApplication::clipboard()->clear();
        return true;
    }
    own.package = package->GetView();
    own.data = ToMimeData(*own.package).release();
    QGuiApplication::clipboard()->setMimeData(own.data);
    return own.data && QGuiApplication::clipboard()->mimeData() == own.data;
}

base::Task<std::optional<std::u16string>> Clipboard::GetTextAsync() {
    auto content = GetContent();
    if (!content || !content->Contains(StandardDataFormats::Text)) co_return std::nullopt;
    co_return co_await content->GetTextAsync();
}

bool Clipboard::SetText(std::u16string text) {
    if (text.empty()) return false;
    auto package = base::Make<DataPackage>();
    package->SetText(std::move(text));
    return SetContent(package);
}

}  // namespace veltramond::platform
