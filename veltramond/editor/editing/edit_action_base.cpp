/*
 * Turns a command parameter into the view that an action runs on, and builds the key and menu text
 * of an action from its class name, so that subclasses supply little more than a body.
 */
#include "veltramond/editor/editing/edit_action_base.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/corvanta.h"

namespace veltramond::editor {

void EditActionBase::OnConstructed() {
    Object::OnConstructed();
    constexpr std::u16string_view Ending = u"Action";
    std::u16string_view name = GetType().Name();
    bool hasEnding =
        name.size() >= Ending.size() && base::EqualsIgnoreCase(name.substr(name.size() - Ending.size()), Ending);
    // `MoveToNextWordAction` gives the key `MoveToNextWord` and looks up
    // `UICommandMoveToNextWordText`; without the ending, the whole name is the key.
    key = hasEnding ? name.substr(0, name.size() - Ending.size()) : name;
    text = SR::Table().Find(u"UICommand" + key + u"Text").value_or(u"");
}

Ref<EditorView> EditActionBase::GetView(const Value& parameter) {
    // A closed view ends the search here with null, which `CanExecute` answers with false and
    // `Execute` with an exception.
    if (auto view = base::As<EditorView>(parameter.Object())) return view->IsClosed() ? nullptr : view;
    auto corvanta = base::As<Corvanta>(parameter.Object());
    return corvanta ? corvanta->ActiveView() : nullptr;
}

bool EditActionBase::CanExecute(const Value& parameter) const {
    auto view = GetView(parameter);
    return view && CanExecute(*view);
}

void EditActionBase::Execute(const Value& parameter) {
    auto view = GetView(parameter);
    if (!view) throw base::ArgumentNullException(u"view");
    Execute(*view);
}

bool TextChangeActionBase::CanExecute(EditorView& view) const {
    return !view.Corvanta().Document()->IsReadOnly();
}

}  // namespace veltramond::editor
