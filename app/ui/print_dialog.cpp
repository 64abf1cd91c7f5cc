/*
 * Previews the pages of a print document and turns the user's decision into the result of a task.
 * Events of the template's controls change the page number or an option, or end the dialog. A
 * changed option goes out as an event; the document's own event has the page painted again once
 * the number of pages is final. Accepting and cancelling meet in End. The buttons, the keys and
 * the drawing share one page number, which counts from 1.
 */
#include "app/ui/print_dialog.h"

#include "veltramond/base/number_text.h"
#include "veltramond/platform/automation/automation_properties.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/elements/canvas_control.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>

namespace veltramond::app {

using base::Make;

PrintDialog::PrintDialog() : PrintDialog(Settings()) {}

// The base is constructed first and reads the title from the parameter, which is moved into the
// member only after that.
PrintDialog::PrintDialog(Settings settings) : ModalDialog({}, settings.title), settings(std::move(settings)) {}

PrintDialog::~PrintDialog() = default;

void PrintDialog::OnApplyTemplate() {
    ModalDialog::OnApplyTemplate();
    // A template can be applied more than once; handlers for the former parts must not stay beside
    // the new ones.
    subscriptions.clear();
    preview = GetTemplateChild<platform::CanvasControl>(u"PART_Preview");
    pageText = GetTemplateChild<platform::TextBlock>(u"PART_PageText");
    previousButton = GetTemplateChild<platform::Button>(u"PART_PreviousButton");
    nextButton = GetTemplateChild<platform::Button>(u"PART_NextButton");
    printerBox = GetTemplateChild<platform::ComboBox>(u"PART_Printer");
    auto listen = [this](const base::Ref<platform::Button>& button, auto action) {
        if (button) subscriptions.push_back(button->Click().Subscribe([action](auto&, auto) { action(); }));
    };
    listen(previousButton, [this] { ShowPage(page - 1); });
    listen(nextButton, [this] { ShowPage(page + 1); });
    listen(GetTemplateChild<platform::Button>(u"AcceptButton"), [this] { Accept(); });
    listen(GetTemplateChild<platform::Button>(u"CancelButton"), [this] { End({}); });
    // The places in the box match those in settings.printers, with the file after them; Accept
    // depends on this order.
    if (printerBox) {
        for (const auto& name : settings.printers) {
            printerBox->Items().Add(name.empty() ? std::u16string(u"Usual printer") : name);
        }
        printerBox->Items().Add(std::u16string(u"PDF file"));
        printerBox->SetSelectedIndex(0);
    }
    AddOptions();
    if (!preview || !settings.pages) return;

    const auto& paper = settings.paper.GetPageDescription(1).pageSize;
    auto* window = platform::Window::Current();
    constexpr double RoomAround = 200;
    // Without a window the height is 160. A window 600 high gives 400, and one 1000 high gives
    // 800, which is cut to 480. At a height of 400, paper of 800 by 1000 becomes 320 wide.
    double height = std::clamp(window ? window->Bounds().height - RoomAround : 0, 160.0, 480.0);
    preview->SetHeight(height);
    preview->SetWidth(std::round(height * paper.width / std::max(1.0, paper.height)));
    settings.pages->ChangeOptions(settings.paper);
    subscriptions.push_back(
        preview->Draw().Subscribe([this](auto&, platform::DrawingSession& session) { DrawPage(session); }));
    subscriptions.push_back(settings.pages->PreviewInvalidated().Subscribe([this](auto&, auto) {
        // More pages further on change nothing here, until their number is known.
        settings.pages->IsPageCountFinal() ? preview->Invalidate() : UpdatePageText();
    }));
}

void PrintDialog::AddOptions() {
    auto panel = GetTemplateChild<platform::Panel>(u"PART_Options");
    if (!panel) return;
    panel->Children().Clear();
    for (size_t i = 0; i < settings.options.size(); ++i) {
        const auto& option = settings.options[i];
        // Beside each other: the dialog must have room in the smallest window.
        auto row = Make<platform::Grid>();
        auto title = Make<platform::TextBlock>(option.title);
        title->SetVerticalAlignment(platform::VerticalAlignment::Center);
        row->Children().Add(title);
        auto box = Make<platform::ComboBox>();
        platform::AutomationProperties::SetName(*box, option.title);
        for (const auto& item : option.items) box->Items().Add(item.text);
        auto selected = std::ranges::find(option.items, option.value, &PrintOption::Item::value);
        box->SetSelectedIndex(static_cast<int>(selected - option.items.begin()));
        constexpr double BoxWidth = 72;
        box->SetWidth(BoxWidth);
        box->SetHorizontalAlignment(platform::HorizontalAlignment::Right);
        // Subscribed after the first selection, so that filling the box reports no change. The
        // handler holds a plain pointer, since a Ref to the box in its own handler would keep the
        // box alive.
        subscriptions.push_back(box->SelectionChanged().Subscribe([this, i, raw = box.get()](auto&, auto&) {
            auto& changed = settings.options[i];
            if (raw->SelectedIndex() < 0) return;
            changed.value = changed.items[raw->SelectedIndex()].value;
            optionChanged.Raise(*this, changed);
        }));
        row->Children().Add(box);
        panel->Children().Add(row);
    }
}

// --- Pages

void PrintDialog::DrawPage(platform::DrawingSession& session) {
    const auto& paper = settings.paper.GetPageDescription(page).pageSize;
    // Letters as small as these are legible only when each of their pixels is the mean of several.
    constexpr double Fineness = 2;
    // Pixels of the picture for each unit of the paper. A preview 320 wide, paper 800 wide and a
    // session scale of 1.5 give 320 / 800 * 1.5 * 2 = 1.2: 960 pixels across for 480 on the
    // screen, so four for each one shown.
    double scale = preview->ActualWidth() / std::max(1.0, paper.width) * session.Scale() * Fineness;
    auto picture = Make<platform::CanvasRenderTarget>(paper, 96 * scale);
    {
        auto drawing = picture->CreateDrawingSession();
        drawing.Clear(platform::Color::FromArgb(0xFFFFFFFF));
        settings.pages->DrawPreview(page, drawing);
        // With other options there may be fewer pages, and this one was not drawn.
        int last = std::max(1, settings.pages->PageCount());
        if (page > last) settings.pages->DrawPreview(page = last, drawing);
    }
    session.DrawImage(*picture, {0, 0, preview->ActualWidth(), preview->ActualHeight()});
    UpdatePageText();
}

// Callers pass page - 1 or page + 1 without a check: with five pages, 0 becomes 1 and 6 becomes 5.
// Without a document the only page is 1.
void PrintDialog::ShowPage(int number) {
    int last = std::max(1, settings.pages ? settings.pages->PageCount() : 1);
    if (std::exchange(page, std::clamp(number, 1, last)) != page && preview) preview->Invalidate();
    UpdatePageText();
}

void PrintDialog::UpdatePageText() {
    // While pages are still being counted the text reads, for example, "Page 3 of 5+". On page 5
    // the next button is off until PreviewInvalidated leads here with a higher count.
    int last = std::max(1, settings.pages ? settings.pages->PageCount() : 1);
    bool isKnown = !settings.pages || settings.pages->IsPageCountFinal();
    if (pageText) pageText->SetText(u"Page " + base::ToText(page) + u" of " + base::ToText(last) + (isKnown ? u"" : u"+"));
    if (previousButton) previousButton->SetIsEnabled(page > 1);
    if (nextButton) nextButton->SetIsEnabled(page < last);
}

// --- Answers

base::Task<PrintDialog::Answer> PrintDialog::ShowAsync() {
    Open();
    if (auto button = GetTemplateChild<platform::Button>(u"AcceptButton")) button->Focus(platform::FocusState::Keyboard);
    // Each showing needs a task that has not ended yet.
    answered = {};
    return answered.Result();
}

void PrintDialog::OnAnswerKey(platform::VirtualKey key) {
    if (key == platform::VirtualKey::Enter) Accept();
    if (key == platform::VirtualKey::Escape) End({});
    if (key == platform::VirtualKey::PageUp) ShowPage(page - 1);
    if (key == platform::VirtualKey::PageDown) ShowPage(page + 1);
}

// With two printers, places 0 and 1 name a printer, while 2 means the file, as does -1 for no
// selection. A template without the box takes the first printer, or the file if there is none.
void PrintDialog::Accept() {
    int index = printerBox ? printerBox->SelectedIndex() : 0;
    bool isPrinter = index >= 0 && index < static_cast<int>(settings.printers.size());
    End(isPrinter ? Answer{Answer::Printer, settings.printers[index]} : Answer{Answer::File, {}});
}

// Dismissing may drop the last reference to the dialog, yet answered is needed after it, so keep
// holds the dialog until the end. If Dismiss returns false, no result is set.
void PrintDialog::End(Answer answer) {
    auto keep = RefTo(this);
    if (Dismiss()) answered.SetResult(std::move(answer));
}

}  // namespace veltramond::app
