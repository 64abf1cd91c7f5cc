/*
 * Prints a document and shares its text. For a print, a dialog with a preview settles the options,
 * the pages are drawn into a PDF in memory, and that goes into a file or to the print spooler. The
 * user can switch documents during the waits, so the flow checks that the editor still shows the
 * one it began with. Sharing takes the selection or the whole text, plain and as HTML, and puts it
 * on the clipboard or into a mail address. Both use the same light styles.
 */
#include "app/ui/document_printing.h"

#include "app/core/themes/theme_definition.h"
#include "app/ui/print_dialog.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/files.h"
#include "veltramond/base/log.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/text_exporter_factory.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/controls/content_dialog.h"
#include "veltramond/platform/controls/file_dialog.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/platform/native/launcher.h"
#include "veltramond/platform/printing/pdf_printer.h"
#include "veltramond/platform/printing/print_spooler.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <langinfo.h>

namespace veltramond::app {
namespace {

/// Paper is white, whatever the theme of the program.
const base::Ref<editor::HighlightingStyleRegistry>& PrintedStyles() {
    // Made at the first use and kept, so that later prints and shares don't load the theme again.
    static const auto registry = [] {
        auto made = base::Make<editor::HighlightingStyleRegistry>();
        ThemeHelper::LoadThemeDefinition(ThemeName::Light).ApplyTo(*made);
        return made;
    }();
    return registry;
}

/// What the user's country prints on.
platform::PrintTaskOptions UsualPaper() {
    // Sizes count 96 units to the inch of 25.4 mm, so A4 with its 210 by 297 mm becomes about
    // 793.7 by 1122.5.
    constexpr double PixelsPerMillimetre = 96 / 25.4;
    // The C library answers with a number in place of a text.
    auto length = [](nl_item item) { return static_cast<int>(reinterpret_cast<intptr_t>(nl_langinfo(item))); };
    platform::Size paper(length(_NL_PAPER_WIDTH) * PixelsPerMillimetre, length(_NL_PAPER_HEIGHT) * PixelsPerMillimetre);
    // The rectangle beside the size covers the whole sheet, from edge to edge.
    return platform::PrintTaskOptions({paper, {0, 0, paper.width, paper.height}});
}

// Brings the kept options into the settings of the print at hand. It has to run before the dialog
// is made, whose choices start from these settings.
void FollowOptions(editor::PrintSettings& settings, const EditorOptions& options, const Document& document) {
    settings.documentTitle = document.Name();
    settings.highlightingStyleRegistry = PrintedStyles();
    settings.isLineNumberMarginVisible = options.IsPrintLineNumberMarginVisible();
    settings.isSyntaxHighlightingEnabled = options.IsPrintSyntaxHighlightingEnabled();
    settings.isWhitespaceVisible = options.IsPrintWhitespaceVisible();
    settings.isWordWrapGlyphMarginVisible = document.FileType()->Lines() != FileType::LineKind::Prose;
}

// The dialog holds its values as text. These two must match the items in DescribeChoices and the
// comparison in AskHowToPrint, or a chosen option would be read as off.
std::u16string TextOf(bool value) {
    return value ? u"True" : u"False";
}

/// What the dialog offers besides the printer. The user's choice stays for the next print.
struct Choice {
    std::u16string_view id;
    std::u16string_view title;
    // This member takes effect on the print at hand. The setter below it carries the same value
    // into the editor options, from which FollowOptions fills the next print's settings, so a new
    // row in the table needs both.
    bool editor::PrintSettings::*setting;
    void (EditorOptions::*setOption)(bool);
};
constexpr Choice Choices[] = {
    {u"IsSyntaxHighlightingEnabled", u"Syntax highlighting", &editor::PrintSettings::isSyntaxHighlightingEnabled,
     &EditorOptions::SetIsPrintSyntaxHighlightingEnabled},
    {u"IsLineNumberMarginVisible", u"Line numbers visible", &editor::PrintSettings::isLineNumberMarginVisible,
     &EditorOptions::SetIsPrintLineNumberMarginVisible},
    {u"IsWhitespaceVisible", u"Whitespace visible", &editor::PrintSettings::isWhitespaceVisible,
     &EditorOptions::SetIsPrintWhitespaceVisible},
};

std::vector<PrintOption> DescribeChoices(const editor::PrintSettings& settings) {
    std::vector<PrintOption> options;
    for (const auto& choice : Choices) {
        options.push_back({.id = std::u16string(choice.id),
                           .title = std::u16string(choice.title),
                           .items = {{u"True", u"Yes"}, {u"False", u"No"}},
                           .value = TextOf(settings.*choice.setting)});
    }
    return options;
}

/// Text that was never in view has no colours yet.
base::Task<> ShowColors(base::Ref<text::TextSnapshot> snapshot, base::Ref<platform::CanvasPrintDocument> pages) {
    auto lexed = text::WhenLexed({snapshot, snapshot->Length()});
    // Text that is already lexed shows its colours from the start, and the preview can stay.
    // Otherwise the pages are drawn anew once the lexer is through.
    if (lexed.IsCompleted()) co_return;
    co_await lexed;
    pages->InvalidatePreview();
}

// Shows the dialog and returns its answer. Choices are applied while it is open and not when it
// closes, so after a cancel the settings and the kept options stay as last set. Settings and pages
// come by reference: the caller has to hold them until this task is done.
base::Task<PrintDialog::Answer> AskHowToPrint(ApplicationViewModel& application,
                                              const base::Ref<editor::PrintSettings>& settings,
                                              const base::Ref<platform::CanvasPrintDocument>& pages) {
    std::vector<std::u16string> printers;
    if (platform::PrintSpooler::IsAvailable()) {
        auto found = platform::PrintSpooler::PrintersAsync();
        printers = co_await found;
        // With a spooler but no named printer the list gets one empty name, so it stays empty only
        // where there is no spooler.
        if (printers.empty()) printers.emplace_back();
    }
    auto waiting = application.Dialog().TakeTurnAsync();
    // Nothing reads the turn again, but it has to live until the dialog has closed, to keep this
    // dialog's place among the others.
    auto turn = co_await waiting;
    auto dialog = base::Make<PrintDialog>(PrintDialog::Settings{.title = u"PRINT " + settings->documentTitle,
                                                                .pages = pages,
                                                                .paper = UsualPaper(),
                                                                .options = DescribeChoices(*settings),
                                                                .printers = printers});
    // The handler refers to locals and parameters of this coroutine. That holds because the frame
    // lives until the dialog has closed, and the subscription ends with it.
    auto changed = dialog->OptionChanged().Subscribe([&](auto&, const PrintOption& option) {
        const auto* choice = std::ranges::find(Choices, option.id, &Choice::id);
        (*settings).*choice->setting = option.value == u"True";
        ((*application.EditorOptions()).*choice->setOption)(option.value == u"True");
        pages->ChangeOptions(UsualPaper());  // a margin more or less moves the text
        pages->InvalidatePreview();
    });
    auto shown = dialog->ShowAsync();
    co_return co_await shown;
}

/// Tells how far a long print is, and lets the user end it.
class PrintingDialog {
public:
    PrintingDialog(ApplicationViewModel& application, const std::u16string& name)
        : application(application), dialog(base::Make<platform::ContentDialog>(u"", u"PRINTING " + name)) {
        dialog->SetCloseButtonText(u"Cancel");
    }

    /// Answers whether the user wants the print to go on.
    static bool Update(const std::shared_ptr<PrintingDialog>& self, int page, int pageCount) {
        // A few pages are there before anybody can read of them.
        constexpr int FewPages = 20;
        constexpr auto Pause = std::chrono::milliseconds(200);
        auto now = std::chrono::steady_clock::now();
        // The answer still tells of a cancel when no update is due. Prints of up to 20 pages never
        // open the dialog; from the 21st page on, updates come 200 ms apart or more.
        if (pageCount <= FewPages || now < self->nextUpdate) return !self->isCancelled;
        self->nextUpdate = now + Pause;
        std::u16string count = base::ToText(pageCount);
        // While the page is 0 the pages are still being counted, so 45 reads as "45 pages so far";
        // later, page 3 reads as "Page 3 of 45".
        self->dialog->SetContent(page == 0 ? count + u" pages so far" : u"Page " + base::ToText(page) + u" of " + count);
        // Only the first update opens the dialog. Nobody waits for that task, so the shared
        // pointer it takes keeps this object alive.
        if (!std::exchange(self->isShown, true)) Show(self).Forget();
        return !self->isCancelled;
    }
    void End() {
        // Set before the dialog is hidden, because Show goes on after that and reads the flag to
        // tell this end from the user's.
        isOver = true;
        dialog->Hide();
    }

private:
    static base::Task<> Show(std::shared_ptr<PrintingDialog> self) {
        auto waiting = self->application.Dialog().TakeTurnAsync();
        auto turn = co_await waiting;
        // The print may have finished while another dialog had the turn; then there is nothing
        // left to show.
        if (self->isOver) co_return;
        auto shown = self->dialog->ShowAsync();
        co_await shown;
        // A dialog that closes while the print goes on was closed by the user, and the next Update
        // answers false.
        self->isCancelled = !self->isOver;
    }

    // Has to outlive Show as well, which may still wait for its turn when the print is over.
    ApplicationViewModel& application;
    base::Ref<platform::ContentDialog> dialog;
    // A print that is done within 300 ms shows no dialog.
    std::chrono::steady_clock::time_point nextUpdate = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
    bool isShown = false;
    bool isOver = false;
    bool isCancelled = false;
};

/// Nothing when the user has ended the print, or gone on to another document.
base::Task<std::optional<std::string>> DrawPages(ApplicationViewModel& application, editor::Corvanta& editor,
                                                 base::Ref<Document> document,
                                                 base::Ref<platform::CanvasPrintDocument> pages) {
    auto dialog = std::make_shared<PrintingDialog>(application, document->Name());
    auto goesOn = [dialog, &editor, document](int page, int pageCount) {
        // A false answer ends the drawing. The document is compared first, so that no dialog opens
        // for a print that is ending anyway.
        return editor.Document() == document->EditorDocument() && PrintingDialog::Update(dialog, page, pageCount);
    };
    auto drawing = platform::PrintToPdfAsync(pages, UsualPaper(), goesOn);
    std::optional<std::string> pdf;
    // The failure is kept until the dialog is closed, so that success and failure both pass End.
    std::exception_ptr failure;
    try {
        pdf = co_await drawing;
    } catch (...) {
        failure = std::current_exception();
    }
    dialog->End();
    if (failure) std::rethrow_exception(failure);
    co_return pdf;
}

}  // namespace

// A cancelled dialog, a missing path or a change of document ends the task quietly, and an
// interrupted drawing leaves a line in the status. Only a failure brings up a message.
base::Task<> PrintAsync(ApplicationViewModel& application, editor::Corvanta& editor, base::Ref<Document> document) {
    auto settings = editor.PrintSettings();
    FollowOptions(*settings, *application.EditorOptions(), *document);
    auto pages = settings->CreatePrintDocument(editor);
    auto snapshot = document->EditorDocument()->CurrentSnapshot();
    // Created before the question and awaited before the drawing, so the printed pages have their
    // colours even if the user answers before the lexer is through.
    auto colored = ShowColors(snapshot, pages);
    auto asking = AskHowToPrint(application, settings, pages);
    auto answer = co_await asking;
    if (answer.kind == PrintDialog::Answer::Cancel) co_return;
    std::optional<std::filesystem::path> path;
    if (answer.kind == PrintDialog::Answer::File) {
        platform::FileDialog::Settings dialog{.folder = document->File().Path().parent_path(), .extensions = {".pdf"}};
        // The new extension takes the place of the last one: "notes.txt" is offered as
        // "notes.pdf", "a.tar.gz" as "a.tar.pdf".
        auto name = base::FromPath(base::ToPath(document->Name()).stem()) + u".pdf";
        auto named = platform::FileDialog::SaveFileAsync(dialog, name);
        path = co_await named;
        if (!path) co_return;
    }
    co_await colored;
    // Meanwhile the user may have gone on to another document.
    if (editor.Document() != document->EditorDocument()) co_return;

    // Becomes true only after the file is written or the spooler has answered, so an exception on
    // the way leads to the message below.
    bool isPrinted = false;
    int pageCount = 0;
    try {
        auto drawing = DrawPages(application, editor, document, pages);
        auto pdf = co_await drawing;
        // No PDF is not a failure, so this leaves before the message about one.
        if (!pdf) co_return application.Status().ReportStatus(u"Nothing was printed");
        pageCount = pages->PageCount();
        if (path) {
            // The lambda owns a copy of the path and the moved PDF, so the pool's thread reads
            // nothing of this frame. The path is copied and not moved because the status line
            // below still needs it.
            auto writing =
                base::RunOnThreadPool([path = *path, pdf = std::move(*pdf)] { base::WriteFileSafely(path, pdf); });
            co_await writing;
            isPrinted = true;
        } else {
            auto printing = platform::PrintSpooler::PrintAsync(std::move(*pdf), document->Name(), answer.printer);
            isPrinted = co_await printing;
        }
    } catch (const std::exception&) {
        // C++ allows no co_await inside a handler, so the message to the user comes after it.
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

// --- Sharing

/// The address that opens a new mail; empty when the text is too long for one.
static std::u16string MailAddress(std::u16string_view title, std::u16string_view text) {
    constexpr size_t LongestAddress = 32000;
    auto escape = [](std::u16string_view part) {
        std::u16string escaped;
        for (char byte : base::ToUtf8(part)) {
            constexpr std::u16string_view Digits = u"0123456789ABCDEF";
            auto value = static_cast<unsigned char>(byte);
            // Bytes from 128 up are pieces of longer UTF-8 characters and not letters in
            // themselves, so they are escaped: "é" becomes %C3%A9.
            bool isPlain = value < 128 && base::IsLetterOrDigit(value);
            if (byte == '\r') continue;  // it stands in front of a line feed
            // With carriage returns dropped above, "\r\n" and a lone "\n" both come out as one
            // encoded line break.
            if (byte == '\n') {
                escaped += u"%0D%0A";
            } else if (isPlain) {
                escaped += static_cast<char16_t>(value);
            } else {
                // The high four bits come first, then the low four: "/" is 47, 47 >> 4 is 2 and 47
                // & 15 is 15, which gives %2F.
                escaped += {u'%', Digits[value >> 4], Digits[value & 15]};
            }
        }
        return escaped;
    };
    // Spares the escaping of a text that is far too long. The test below counts the finished
    // address: 12000 blanks pass here and fail there, at three characters each.
    if (text.size() > LongestAddress) return {};
    auto address = u"mailto:?subject=" + escape(title) + u"&body=" + escape(text);
    return address.size() <= LongestAddress ? address : u"";
}

base::Task<> ShareAsync(ApplicationViewModel& application, editor::Corvanta& editor, base::Ref<Document> document) {
    // Text, HTML and address are all made before the question, so what happens in the editor while
    // the dialog is open changes nothing in them.
    auto view = editor.ActiveView();
    auto snapshot = editor.Document()->CurrentSnapshot();
    if (snapshot->Length() == 0) co_return;
    // An empty selection means the whole document. The text, the HTML and the description all have
    // to follow this one choice.
    bool isWhole = view->Selection().IsZeroLength();
    auto exporter = editor::TextExporterFactory(PrintedStyles()).CreateHtmlClipboard();
    auto text = isWhole ? snapshot->GetText(text::LineTerminator::Newline) : view->SelectedText();
    // Needs a name, since the exporter gets a pointer to it as a list of one range.
    const text::TextRange all(0, snapshot->Length());
    auto html = isWhole ? exporter->Export(snapshot, {&all, 1}) : view->ExportSelectedText(*exporter);
    auto length = base::FormatNumber(static_cast<int64_t>(text.size()), u"N0", base::Culture::Current());
    auto description = (isWhole ? u"Complete document text (" : u"Currently-selected text (") + length + u" chars).";

    auto mail = MailAddress(document->Name(), text);
    auto asked = application.Dialog().OpenShareAsync(document->Name(), description, !mail.empty());
    auto answer = co_await asked;
    if (answer == DialogService::ShareAnswer::Copy) {
        // Both forms travel in one package, so a program that can't read HTML still finds the
        // plain text.
        auto package = base::Make<platform::DataPackage>();
        package->SetText(text);
        package->SetData(platform::StandardDataFormats::Html, html);
        bool isTaken = platform::Clipboard::SetContent(package);
        application.Status().ReportStatus(isTaken ? document->Name() + u" is in the clipboard"
                                                  : std::u16string(u"The desktop's clipboard has not taken the text"));
    } else if (answer == DialogService::ShareAnswer::Mail && !platform::Launcher::LaunchUri(mail)) {
        application.Status().ReportStatus(u"There is no program for mail");
    }
}

}  // namespace veltramond::app
