#pragma once

#include "veltramond/platform/elements/text_block.h"

namespace veltramond::platform {

/// Some inlines that stand on lines of their own.
class Paragraph : public OwnedPart {
    CLASS(Paragraph, OwnedPart)
public:
    InlineCollection& Inlines() { return inlines; }
    const InlineCollection& Inlines() const { return inlines; }

private:
    InlineCollection inlines{[this] { TellOwner(); }};
};

/// Shows paragraphs, whose inlines may also be elements and links.
class RichTextBlock : public TextBlock {
    CLASS(RichTextBlock, TextBlock)
public:
    OwnedCollection<Paragraph>& Blocks() { return blocks; }
    InlineText Content() const override;

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnTapped(TappedRoutedEventArgs& arguments) override;

private:
    void ShowElements(const std::vector<InlineText::Element>& elements);

    OwnedCollection<Paragraph> blocks{[this] { OnContentChanged(); }};
};

}  // namespace veltramond::platform
