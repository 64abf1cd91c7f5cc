#include "veltramond/editor/popups/content_provider.h"

#include "veltramond/platform/elements/rich_text_block.h"
#include "veltramond/text/model/text_snapshot.h"

#include <algorithm>

namespace veltramond::editor {

DEFINE_PROPERTY(ContentProviderPresenter, ContentProvider, nullptr)

// Pieces of documents

TextPreview::TextPreview(const text::TextSnapshotRange& snapshotRange, int32_t maxLines, int32_t maxLength)
    : tabSize(std::max(1, snapshotRange.Snapshot()->TabSize())) {
    const text::TextSnapshot& snapshot = *snapshotRange.Snapshot();
    int32_t end = std::min(snapshotRange.EndOffset(), snapshotRange.StartOffset() + maxLength);
    isCut = end < snapshotRange.EndOffset();
    int32_t indent = snapshotRange.StartLine().IndentAmount();

    int32_t start = snapshotRange.StartOffset();
    int32_t indentLeft = 0;  // the first line begins where the range does
    int32_t column = 0;
    auto reader = snapshot.GetBufferReader(start);
    for (int32_t offset = start; offset < end; ++offset) {
        char16_t character = reader.Read();
        if (character == u'\n') {
            lines.emplace_back(start, offset);
            if (std::ssize(lines) >= maxLines) {
                isCut = true;
                return;
            }
            start = offset + 1;
            indentLeft = indent;
            column = 0;
            continue;
        }
        int32_t width = character == u'\t' ? tabSize - column % tabSize : 1;
        bool isIndent = (character == u' ' || character == u'\t') && width <= indentLeft;
        if (isIndent) {
            indentLeft -= width;
            column += width;
            start = offset + 1;
        } else {
            indentLeft = 0;
        }
    }
    lines.emplace_back(start, std::max(start, end));
}

// Plain text

Ref<PlainTextContentProvider> PlainTextContentProvider::FromSnapshotRange(const text::TextSnapshotRange& snapshotRange,
                                                                          int32_t maxLines, int32_t maxLength) {
    TextPreview preview(snapshotRange, maxLines, maxLength);
    std::u16string text;
    for (const auto& line : preview.lines) {
        if (&line != &preview.lines.front()) text += u'\n';
        size_t lineStart = text.size();
        for (char16_t character : snapshotRange.Snapshot()->GetSubstring(line)) {
            if (character == u'\t') {
                text.append(static_cast<size_t>(preview.tabSize) - (text.size() - lineStart) % preview.tabSize, u' ');
            } else {
                text += character;
            }
        }
    }
    if (preview.isCut) text += u"...";
    return Make<PlainTextContentProvider>(std::move(text));
}

Ref<platform::FrameworkElement> PlainTextContentProvider::GetContent() {
    auto block = Make<platform::TextBlock>(text);
    block->SetTextWrapping(platform::TextWrapping::Wrap);
    return block;
}

// The presenter

ContentProviderPresenter::ContentProviderPresenter() {
    SetDefaultStyleKey(ContentControl::StaticType());
}

void ContentProviderPresenter::OnPropertyChanged(const platform::PropertyChange& change) {
    ContentControl::OnPropertyChanged(change);
    if (change.property == ContentProviderProperty()) UpdateContent();
}

void ContentProviderPresenter::UpdateContent() {
    auto content = ContentProvider() ? ContentProvider()->GetContent() : nullptr;
    if (auto block = base::As<platform::TextBlock>(content)) block->SetTextWrapping(platform::TextWrapping::NoWrap);
    SetContent(Value(content));
}

}  // namespace veltramond::editor
