#include "app/ui/document_list.h"

#include "platform/controls/button.h"
#include "platform/input/pointer_events.h"

namespace veltramond::app {

DEFINE_PROPERTY(DocumentList, CloseCommand, nullptr)

void DocumentListItem::OnApplyTemplate() {
    ListBoxItem::OnApplyTemplate();
    closeClicked = {};
    if (auto button = GetTemplateChild<platform::Button>(u"PART_CloseButton")) {
        closeClicked = button->Click().Subscribe([this](auto&, auto) { CloseDocument(); });
    }
}

void DocumentListItem::OnPointerReleased(platform::PointerRoutedEventArgs& arguments) {
    bool isMiddle =
        arguments.GetCurrentPoint(this).properties.pointerUpdateKind == platform::PointerUpdateKind::MiddleButtonReleased;
    ListBoxItem::OnPointerReleased(arguments);
    if (!isMiddle) return;
    arguments.SetHandled(true);
    CloseDocument();
}

void DocumentListItem::CloseDocument() {
    auto* list = dynamic_cast<DocumentList*>(platform::ItemsControl::ItemsControlFromItemContainer(*this));
    if (list && list->CloseCommand()) list->CloseCommand()->Execute(Content());
}

}  // namespace veltramond::app
