/*
 * Presents an undo stack as an observable list: reads go straight to the wrapped stack, and its
 * events are raised again with the wrapper as sender.
 */
#include "veltramond/editor/editing/observable_undoable_text_change_stack.h"

#include "veltramond/base/errors.h"

#include <utility>

namespace veltramond::editor {

ObservableUndoableTextChangeStack::ObservableUndoableTextChangeStack(Ref<text::UndoableTextChangeStack> givenStack)
    : stack(std::move(givenStack)) {
    if (!stack) throw base::ArgumentNullException(u"stack");
}

void ObservableUndoableTextChangeStack::OnConstructed() {
    Object::OnConstructed();
    ofCapacity = stack->CapacityChanged().Subscribe(
        [this](auto&, const base::EventArgs& arguments) { capacityChanged.Raise(*this, arguments); });
    ofStack = stack->StackChanged().Subscribe([this](auto&, const base::EventArgs& arguments) {
        stackChanged.Raise(*this, arguments);
        // The list event gets default arguments, so it does not say which entry changed.
        collectionChanged.Raise(*this, {});
    });
}

}  // namespace veltramond::editor
