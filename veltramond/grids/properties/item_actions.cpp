/*
 * Supplies the handlers through which a property grid row starts, commits or cancels an edit in
 * whatever control shows the value. Three factory functions fill tables keyed by control class,
 * and GetForType searches such a table for the class of a given control. A handler gets that
 * control in the request and answers whether it did its work.
 */
#include "veltramond/grids/properties/item_actions.h"

#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::grids {

using platform::TextBox;
using platform::ToggleButton;
using Request = PropertyGridItemActionRequest;

// Walks from the class itself up through its bases, so the nearest entry wins: a class derived
// from TextBox gets the TextBox handler even where UIElement has one too. The pointer leads into
// the table and lasts as long as the entry does.
const PropertyGridItemActionHandler* PropertyGridItemActionHandlerDictionary::GetForType(const Type& type) const {
    for (const Type* each = &type; each; each = each->BaseType()) {
        auto found = handlers.find(each);
        if (found != handlers.end()) return &found->second;
    }
    return nullptr;
}

namespace {

bool Focus(const Request& request) {
    return request.element.Focus(platform::FocusState::Keyboard);
}

bool StartForTextBox(const Request& request) {
    auto* box = base::As<TextBox>(&request.element);
    if (!box || !Focus(request)) return false;
    box->SelectAll();
    return true;
}

bool StartForToggleButton(const Request& request) {
    auto* button = base::As<ToggleButton>(&request.element);
    if (!button || !Focus(request)) return false;
    // Other typed text only moves the focus here; a space also switches the button.
    if (request.text != u" ") return true;
    auto isChecked = button->IsChecked();
    // False becomes true and the third state becomes false. True becomes the third state if the
    // button has one, otherwise false.
    auto next = isChecked == true && button->IsThreeState() ? std::nullopt : std::optional(isChecked == false);
    button->ChangeValue(ToggleButton::IsCheckedProperty(), next);
    return true;
}

Ref<platform::BindingExpression> TextOf(const Request& request) {
    auto* box = base::As<TextBox>(&request.element);
    return box ? box->GetBindingExpression(TextBox::TextProperty()) : nullptr;
}

bool CommitForTextBox(const Request& request) {
    auto* box = base::As<TextBox>(&request.element);
    auto text = TextOf(request);
    // A binding expression comes back only for a TextBox, so box is not null once text is there.
    if (!text || !box->IsEnabled() || box->IsReadOnly()) return false;
    text->UpdateSource();
    return true;
}

/// Before the focus goes, or leaving would store the text.
bool CancelForTextBox(const Request& request) {
    auto text = TextOf(request);
    if (text) text->UpdateTarget();
    return text != nullptr;
}

// Ends the search in GetForType at the class it is entered for, before a base class is tried.
bool LeaveAlone(const Request&) {
    return false;
}

}  // namespace

PropertyGridItemActionHandlerDictionary PropertyGridItemActionHandlerDictionary::CreateForStartPropertyValueEdit() {
    PropertyGridItemActionHandlerDictionary table;
    table[TextBox::StaticType()] = StartForTextBox;
    table[ToggleButton::StaticType()] = StartForToggleButton;
    // Catches the controls without a nearer entry; they get the focus, and typed text is ignored.
    table[platform::UIElement::StaticType()] = Focus;
    return table;
}

PropertyGridItemActionHandlerDictionary PropertyGridItemActionHandlerDictionary::CreateForCommitPropertyValueEdit() {
    PropertyGridItemActionHandlerDictionary table;
    table[platform::ComboBox::StaticType()] = LeaveAlone;
    table[TextBox::StaticType()] = CommitForTextBox;
    return table;
}

PropertyGridItemActionHandlerDictionary PropertyGridItemActionHandlerDictionary::CreateForCancelPropertyValueEdit() {
    PropertyGridItemActionHandlerDictionary table;
    table[platform::ComboBox::StaticType()] = LeaveAlone;
    table[TextBox::StaticType()] = CancelForTextBox;
    return table;
}

}  // namespace veltramond::grids
