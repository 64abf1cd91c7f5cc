/*
 * Turns content into at most one visual child and lays it out within the padding. A change of
 * content, template, selector or wrapping discards that child and makes another, while padding and
 * alignment only lead to new layout. It also watches its own data context, so that an element
 * shown as content does not end up as its own data.
 */
#include "veltramond/platform/elements/content_presenter.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/properties/binding.h"

#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(ContentPresenter, Content, nullptr, Affects::Nothing, &ContentPresenter::Show)
DEFINE_PROPERTY(ContentPresenter, ContentTemplate, nullptr, Affects::Nothing, &ContentPresenter::Show)
DEFINE_PROPERTY(ContentPresenter, ContentTemplateSelector, nullptr, Affects::Nothing, &ContentPresenter::Show)
DEFINE_PROPERTY(ContentPresenter, TextWrapping, TextWrapping::NoWrap, Affects::Nothing, &ContentPresenter::Show)
DEFINE_PROPERTY(ContentPresenter, Padding, {}, Affects::Measure)
DEFINE_PROPERTY(ContentPresenter, HorizontalContentAlignment, HorizontalAlignment::Stretch, Affects::Arrange)
DEFINE_PROPERTY(ContentPresenter, VerticalContentAlignment, VerticalAlignment::Stretch, Affects::Arrange)

void ContentPresenter::Show() {
    // The old child goes first, because MakeContent may return the very same element, for instance
    // when only the wrapping has changed.
    if (!VisualChildren().empty()) RemoveVisualChild(0);
    // Drops the binding that was made for the former child, so that the check at the end sees the
    // ordinary data context again.
    if (std::exchange(readsDataAround, false)) ClearValue(DataContextProperty());
    if (auto shown = MakeContent()) InsertVisualChild(0, std::move(shown));
    ReadDataAround();
}

void ContentPresenter::OnPropertyChanged(const PropertyChange& change) {
    FrameworkElement::OnPropertyChanged(change);
    if (change.property == DataContextProperty()) ReadDataAround();
}

void ContentPresenter::ReadDataAround() {
    // This also ends the recursion: the binding set below changes the data context and leads back
    // here, where it no longer equals the child.
    if (VisualChildren().empty() || DataContext().Object() != VisualChildren().front()) return;
    auto isItself = [&](const UIElement& place) {
        return place.GetValue(DataContextProperty()).Object() == VisualChildren().front();
    };
    // Climbs past each ancestor whose data is the child too. If a container has the element as its
    // data and the list around it has a model, the presenter is bound to the list and reads the
    // model. With no such ancestor, the data context stays as it is.
    auto* around = VisualParent();
    while (around && isItself(*around)) around = around->VisualParent();
    if (!around) return;
    readsDataAround = true;
    SetBinding(DataContextProperty(),
               Make<Binding>(Binding::Settings{.path = PropertyPath(u"DataContext"), .source = RefOf(*around)}));
}

Ref<UIElement> ContentPresenter::MakeContent() {
    Value content = Content();
    auto chosen = ContentTemplate();
    // A template that was set directly wins; the selector is not even asked then.
    if (auto selector = ContentTemplateSelector(); !chosen && selector) chosen = selector->SelectTemplate(content, *this);
    // Templates come before the check for elements, so with a template even an element serves only
    // as data. If the template builds nothing, nothing is shown.
    if (chosen) {
        auto built = chosen->Build();
        auto* element = dynamic_cast<FrameworkElement*>(built.get());
        // Null content is not set as data, which leaves the built element whatever data context it
        // has otherwise.
        if (element && !content.IsNull()) element->SetDataContext(content);
        return built;
    }
    if (content.IsNull()) return nullptr;
    if (auto element = As<UIElement>(content.Object())) return element;

    auto block = Make<TextBlock>(base::FormatValue(content, u"", base::Culture::Current()));
    block->SetTextWrapping(TextWrapping());
    return block;
}

Size ContentPresenter::MeasureOverride(Size available) {
    Thickness padding = Padding();
    if (VisualChildren().empty()) return padding.Around({});
    const auto& child = VisualChildren().front();
    child->Measure(padding.Inside(available));
    return padding.Around(child->DesiredSize());
}

Size ContentPresenter::ArrangeOverride(Size finalSize) {
    if (VisualChildren().empty()) return finalSize;
    const auto& child = VisualChildren().front();
    Thickness padding = Padding();
    auto horizontal = HorizontalContentAlignment();
    auto vertical = VerticalContentAlignment();
    Size room = padding.Inside(finalSize);
    // Each axis is chosen by itself: in a room of 100 by 50, a child that wants 40 by 20 gets 100
    // by 20 if only the horizontal alignment is Stretch. A desired size is not cut down to the
    // room.
    Size size(horizontal == HorizontalAlignment::Stretch ? room.width : child->DesiredSize().width,
              vertical == VerticalAlignment::Stretch ? room.height : child->DesiredSize().height);
    child->Arrange({padding.left + OffsetOf(horizontal, room.width, size.width),
                    padding.top + OffsetOf(vertical, room.height, size.height), size.width, size.height});
    return finalSize;
}

}  // namespace veltramond::platform
