/*
 * Offers the selected text to the desktop and reads the current one, whoever owns it. Where Qt
 * supports no such selection, a function kept in this process takes its place, so Offer and Text
 * have to choose by the same test.
 */
#include "veltramond/platform/native/primary_selection.h"

#include "veltramond/platform/drawing/qt_values.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/native/foreign_selection.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <utility>

namespace veltramond::platform {

namespace {

// Holds the function rather than the text, so each request gets what is selected at that moment.
class SelectedText : public QMimeData {
public:
    explicit SelectedText(PrimarySelection::Read read) : read(std::move(read)) {}

    QStringList formats() const override {
        return {QStringLiteral("text/plain"), QStringLiteral("text/plain;charset=utf-8")};
    }

protected:
    QVariant retrieveData(const QString& type, QMetaType) const override {
        // Other types get an invalid value, without running the function.
        if (!hasFormat(type)) return {};
        return ToQt(read()).replace(QLatin1String("\r\n"), QLatin1String("\n"));
    }

private:
    PrimarySelection::Read read;
};

PrimarySelection::Read ownText;  // where the desktop takes none

}  // namespace

void PrimarySelection::Offer(Read read) {
    Desktop::Start();
    if (QGuiApplication::clipboard()->supportsSelection()) {
        // The clipboard takes ownership of the object and deletes it when it is replaced.
        QGuiApplication::clipboard()->setMimeData(new SelectedText(std::move(read)), QClipboard::Selection);
    } else {
        ownText = std::move(read);
    }
}

std::u16string PrimarySelection::Text() {
    Desktop::Start();
    if (!QGuiApplication::clipboard()->supportsSelection()) return ownText ? ownText() : u"";
    // Null leads on to Qt, which also covers the text this program offers itself.
    if (auto foreign = ReadForeignSelection(DesktopSelection::Primary)) return FromQt(foreign->text());
    const QMimeData* data = QGuiApplication::clipboard()->mimeData(QClipboard::Selection);
    return data ? FromQt(data->text()) : u"";
}

}  // namespace veltramond::platform
