#include "veltramond/editor/popups/code_snippet_selector.h"

#include "veltramond/editor/popups/code_snippet_selection_session.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/theme.h"

namespace veltramond::editor {

void VessimarCodeSnippetSelector::OnConstructed() {
    ItemsControl::OnConstructed();
    Update();
}

void VessimarCodeSnippetSelector::AddText(std::u16string text, const platform::Thickness& margin) {
    auto block = Make<platform::TextBlock>(std::move(text));
    block->SetMargin(margin);
    Items().Add(Value(block));
}

void VessimarCodeSnippetSelector::AddFolder(size_t level) {
    auto block = Make<platform::TextBlock>(session.lock()->FolderStack()[level]->name);
    block->SetMargin({0, 3, 0, 3});
    block->SetTextDecorations(platform::TextDecorations::Underline);
    auto color = platform::Theme::Find(Value(u"AccentTextBrush"), ActualTheme());
    if (color) block->SetForeground(color->As<Ref<platform::Brush>>());
    presses.push_back(block->PointerPressed().Subscribe([this, level](auto&, platform::PointerRoutedEventArgs& arguments) {
        arguments.SetHandled(true);
        auto keep = RefTo(this);
        auto shown = session.lock();
        while (shown && shown->FolderStack().size() > level) shown->PopFolder();
    }));
    Items().Add(Value(block));
}

void VessimarCodeSnippetSelector::Update() {
    auto shown = session.lock();
    if (!shown) return;
    presses.clear();
    Items().Clear();
    if (!shown->Label().empty()) AddText(shown->Label(), {0, 3, 7, 3});
    // The first folder has no name that one knows.
    for (size_t level = 1; level < shown->FolderStack().size(); ++level) {
        AddFolder(level);
        AddText(u">", {7, 3, 7, 3});
    }
    auto block = Make<platform::TextBlock>(shown->InputText());
    block->SetMargin({0, 3, 0, 3});
    input = block;
    Items().Add(Value(input));

    auto line = Make<platform::Rectangle>();
    line->SetWidth(1);
    line->SetMargin({0, 3, 0, 3});
    line->SetFill(Foreground());
    caret = line;
    Items().Add(Value(caret));
    blinkTimer.Start(BlinkTime);
}

double VessimarCodeSnippetSelector::CurrentInputTextHorizontalOffset() const {
    if (!input || !input->View()) return 0;
    return input->TransformToVisual(this).Transform({}).x;
}

}  // namespace veltramond::editor
