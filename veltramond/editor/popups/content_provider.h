#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::editor {

/// Describes what a tip, a row or a list of symbols shows, and builds it when it is about to be shown. So whoever offers
/// thousands of things makes the words for those alone that the user looks at.
class IContentProvider {
    INTERFACE(IContentProvider)
public:
    virtual ~IContentProvider() = default;
    /// A new element each time; null for nothing.
    virtual Ref<platform::FrameworkElement> GetContent() = 0;
};

/// Shows a signature with one of its parameters marked: that at the caret. None is marked without an index.
class IParameterizedContentProvider {
    INTERFACE(IParameterizedContentProvider)
public:
    virtual ~IParameterizedContentProvider() = default;
    virtual std::optional<int> ParameterIndex() const = 0;
    virtual void SetParameterIndex(std::optional<int> value) = 0;
};

class PlainTextContentProvider final : public Object, public IContentProvider {
    CLASS(PlainTextContentProvider, Object)
public:
    explicit PlainTextContentProvider(std::u16string text) : text(std::move(text)) {}
    /// The text of a range, without the indent that its first line has.
    static Ref<PlainTextContentProvider> FromSnapshotRange(const text::TextSnapshotRange& snapshotRange, int32_t maxLines,
                                                           int32_t maxLength);

    const std::u16string& Text() const { return text; }
    void SetText(std::u16string value) { text = std::move(value); }
    Ref<platform::FrameworkElement> GetContent() override;

private:
    std::u16string text;
};

/// A piece of a document as a tip shows it: at most so many lines and characters, moved to the left by the indent of the
/// first line.
struct TextPreview {
    TextPreview(const text::TextSnapshotRange& snapshotRange, int32_t maxLines, int32_t maxLength);

    /// One for each line, without line breaks.
    std::vector<text::TextRange> lines;
    int32_t tabSize;
    /// Whether there is more.
    bool isCut = false;
};

/// Shows whatever a provider has, in one line.
class ContentProviderPresenter final : public platform::ContentControl {
    CLASS(ContentProviderPresenter, platform::ContentControl)
public:
    ContentProviderPresenter();

    PROPERTY(Ref<IContentProvider>, ContentProvider)

protected:
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    void UpdateContent();
};

}  // namespace veltramond::editor
