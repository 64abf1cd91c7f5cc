/*
 * Moves data packages to and from the desktop's clipboard through Qt. Reading prefers the
 * program's own data, then a foreign selection read directly, then whatever Qt offers; the text
 * methods build on GetContent and SetContent.
 */
#include "veltramond/platform/native/clipboard.h"

#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/native/foreign_selection.h"
#include "veltramond/platform/native/mime_data.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QPointer>

namespace veltramond::platform {

base::Ref<DataPackageView> Clipboard::GetContent() {
    Desktop::Start();
    if (auto own = OwnDataIn(QGuiApplication::clipboard()->mimeData())) return own;
    if (auto foreign = ReadForeignSelection(DesktopSelection::Clipboard)) {
        return FromMimeData([foreign] { return foreign.get(); }, DataPackageOperation::None);
    }
    // Asks for the data anew at each call: Qt owns them and may replace them whenever the
    // clipboard changes.
    return FromMimeData([] { return QGuiApplication::clipboard()->mimeData(); }, DataPackageOperation::None);
}

bool Clipboard::SetContent(const base::Ref<DataPackage>& package) {
    Desktop::Start();
    if (!package) {
        QGuiApplication::clipboard()->clear();
        return true;
    }
    package->Check();  // before anybody takes it for copied
    // Qt takes ownership and may delete the data at once. The QPointer then turns null, which the
    // answer below must tell apart from success.
    QPointer<QMimeData> data = ToMimeData(package->GetView()).release();
    QGuiApplication::clipboard()->setMimeData(data);
    return data && QGuiApplication::clipboard()->mimeData() == data;
}

base::Task<std::optional<std::u16string>> Clipboard::GetTextAsync() {
    auto content = GetContent();
    if (!content || !content->Contains(StandardDataFormats::Text)) co_return std::nullopt;
    // The local reference keeps the view alive while its coroutine runs.
    co_return co_await content->GetTextAsync();
}

bool Clipboard::SetText(std::u16string text) {
    if (text.empty()) return false;
    auto package = base::Make<DataPackage>();
    package->SetText(std::move(text));
    return SetContent(package);
}

}  // namespace veltramond::platform
