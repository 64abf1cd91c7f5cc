#include "app/ui/document_printing.h"

#include "app/core/themes/theme_definition.h"
#include "base/files.h"
#include "base/log.h"
#include "base/number_text.h"
#include "editor/highlighting/highlighting_style_registry.h"
#include "editor/printing/print_settings.h"
#include "editor/view/corvanta.h"
#include "platform/controls/file_dialog.h"
#include "platform/printing/pdf_printer.h"
#include "platform/printing/print_spooler.h"
#include "text/model/text_snapshot_reader.h"

#include <cstdint>
#include <langinfo.h>

namespace veltramond::app {
namespace {

/// Paper is white, whatever the theme of the program.
const base::Ref<editor::HighlightingStyleRegistry>& PrintedStyles() {
    static const auto registry = [] {
        auto made = base::Make<editor::HighlightingStyleRegistry>();
        ThemeHelper::LoadThemeDefinition(ThemeName::Light).ApplyTo(*made);
        return made;
    }();
    return registry;
}

/// What the user's country prints on.
platform::PrintTaskOptions UsualPaper() {
    constexpr double PixelsPerMillimetre = 96 / 25.4;
    // The C library answers with a number in place of a text.
    auto length = [](nl_item item) { return static_cast<int>(reinterpret_cast<intptr_t>(nl_langinfo(item))); };
    platform::Size paper(length(_NL_PAPER_WIDTH) * PixelsPerMillimetre, length(_NL_PAPER_HEIGHT) * PixelsPerMillimetre);
    return platform::PrintTaskOptions({paper, {0, 0, paper.width, paper.height}});
}

void FollowOptions(editor::PrintSettings& settings, const EditorOptions& options, const Document& document) {
    settings.documentTitle = document.Name();
    settings.highlightingStyleRegistry = PrintedStyles();
    settings.isLineNumberMarginVisible = options.IsPrintLineNumberMarginVisible();
    settings.isSyntaxHighlightingEnabled = options.IsPrintSyntaxHighlightingEnabled();
    settings.isWhitespaceVisible = options.IsPrintWhitespaceVisible();
}

}  // namespace

base::Task<> PrintAsync(ApplicationViewModel& application, editor::Corvanta& editor, base::Ref<Document> document) {
    using Answer = DialogService::PrintAnswer;
    auto answer = Answer::File;
    if (platform::PrintSpooler::IsAvailable()) {
        auto asked = application.Dialog().OpenPrintAsync(document->Name());
        answer = co_await asked;
    }
    if (answer == Answer::Cancel) co_return;
    std::optional<std::filesystem::path> path;
    if (answer == Answer::File) {
        platform::FileDialog::Settings dialog{.folder = base::ToPath(document->FolderPath()), .extensions = {".pdf"}};
        auto named = platform::FileDialog::SaveFileAsync(dialog, document->Name() + u".pdf");
        path = co_await named;
        if (!path) co_return;
    }
    // Text that was never in view has no colours yet.
    auto snapshot = document->EditorDocument()->CurrentSnapshot();
    auto lexed = text::WhenLexed({snapshot, snapshot->Length()});
    co_await lexed;
    // Meanwhile the user may have gone on to another document.
    if (editor.Document() != document->EditorDocument()) co_return;

    bool isPrinted = false;
    int pageCount = 0;
    try {
        auto settings = editor.PrintSettings();
        FollowOptions(*settings, *application.EditorOptions(), *document);
        auto pages = settings->CreatePrintDocument(editor);
        std::string pdf = platform::PrintToPdf(*pages, UsualPaper());
        pageCount = pages->PageCount();
        if (path) {
            auto writing = base::RunOnThreadPool([path = *path, pdf = std::move(pdf)] { base::WriteFileSafely(path, pdf); });
            co_await writing;
            isPrinted = true;
        } else {
            auto printing = platform::PrintSpooler::PrintAsync(std::move(pdf), document->Name());
            isPrinted = co_await printing;
        }
    } catch (const std::exception&) {
        base::Log(u"Printing", std::current_exception());
    }
    if (!isPrinted) {
        auto told = application.Dialog().OpenMessageAsync(u"Print Operation", u"The print operation failed to complete.");
        co_await told;
        co_return;
    }
    std::u16string count = base::ToText(pageCount) + (pageCount == 1 ? u" page" : u" pages");
    application.Status().ReportStatus(path ? count + u" written to " + base::FromPath(path->filename())
                                           : count + u" sent to the printer");
}

}  // namespace veltramond::app
