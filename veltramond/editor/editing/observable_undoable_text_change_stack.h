#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/editor/names.h"
#include "veltramond/text/model/undoable_text_change_stack.h"

namespace veltramond::editor {

/// One of a document's two undo stacks as a list that controls show and follow:
///
///     auto& stack = document->UndoHistory().UndoStack();
///     list->SetItemsSource(Make<ObservableUndoableTextChangeStack>(Ref<text::UndoableTextChangeStack>(document, &stack)));
///
/// The reference above keeps the document, whose part the stack is.
class ObservableUndoableTextChangeStack final : public Object,
                                                public base::INotifyCollectionChanged,
                                                public base::IReadOnlyList {
    CLASS(ObservableUndoableTextChangeStack, Object)
public:
    using PlainEvent = base::Event<ObservableUndoableTextChangeStack&, const base::EventArgs&>;

    /// None is an ArgumentNullException.
    explicit ObservableUndoableTextChangeStack(Ref<text::UndoableTextChangeStack> stack);

    /// The most recent one first.
    const Ref<text::UndoableTextChange>& GetTextChange(int32_t index) const { return stack->GetTextChange(index); }
    auto begin() const { return stack->begin(); }
    auto end() const { return stack->end(); }
    bool IsAtSavePoint() const { return stack->IsAtSavePoint(); }
    PlainEvent& StackChanged() { return stackChanged; }

    int32_t Capacity() const { return stack->Capacity(); }
    void SetCapacity(int32_t value) { stack->SetCapacity(value); }
    PlainEvent& CapacityChanged() { return capacityChanged; }

    int Count() const override { return stack->Count(); }
    Value ItemAt(int index) const override { return Value(GetTextChange(index)); }
    INotifyCollectionChanged::Event& CollectionChanged() override { return collectionChanged; }

protected:
    void OnConstructed() override;

private:
    Ref<text::UndoableTextChangeStack> stack;
    PlainEvent stackChanged;
    PlainEvent capacityChanged;
    INotifyCollectionChanged::Event collectionChanged;
    Subscription ofCapacity;
    Subscription ofStack;
};

}  // namespace veltramond::editor
