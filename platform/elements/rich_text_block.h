#pragma once

#include "platform/elements/text_block.h"

namespace veltramond::platform {

/// Some inlines that stand on lines of their own.
class Paragraph : public DependencyObject {
    CLASS(Paragraph, DependencyObject)
public:
    InlineCollection& Inlines() { return inlines; }
    const InlineCollection& Inlines() const { return inlines; }

private:
    friend class RichTextBlock;

    std::function<void()> changed;
    InlineCollection inlines{[this] {
        if (changed) changed();
    }};
};

/// Shows paragraphs, whose inlines may also be elements and links.
class RichTextBlock : public TextBlock {
    CLASS(RichTextBlock, TextBlock)
public:
    RichTextBlock();
    ~RichTextBlock() override;

    OwnedCollection<Paragraph>& Blocks() { return blocks; }
    InlineText Content() const override;

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnTapped(TappedRoutedEventArgs& arguments) override;

private:
    void OnBlocksChanged();
    void ShowElements(const std::vector<InlineText::Element>& elements);

    OwnedCollection<Paragraph> blocks;
};

}  // namespace veltramond::platform
