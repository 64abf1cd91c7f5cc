#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/properties/command.h"
#include "veltramond/text/model/ordering.h"
#include "veltramond/ui/data/event_args.h"

#include <string>

namespace veltramond::editor {

class EditorView;

/// Something that the user can do in an editor: keys, menus and programs run it on a view. One object serves all views, and
/// keeps nothing about any of them. A subclass is called after its key: `MoveToNextWordAction`.
///
/// As a command, it takes a view or a control as its parameter.
class EditActionBase : public Object, public text::IKeyedObject, public platform::ICommand {
    CLASS(EditActionBase, Object)
public:
    /// The name of the class without "Action".
    const std::u16string& Key() const override { return key; }
    /// What menus call it: the library's text "UICommand…Text" with the key inside, or nothing.
    const std::u16string& Text() const { return text; }

    virtual bool CanExecute(EditorView& /*view*/) const { return true; }
    virtual void Execute(EditorView& view) = 0;
    /// Whether it makes sense to do it again later on another text.
    virtual bool CanRecordInMacro() const { return true; }

    bool CanExecute(const Value& parameter) const final;
    /// A parameter that leads to no view is an ArgumentNullException.
    void Execute(const Value& parameter) final;
    ChangedEvent& CanExecuteChanged() final { return canExecuteChanged; }
    void RaiseCanExecuteChanged() { canExecuteChanged.RaiseToAll(*this, nullptr); }

protected:
    void OnConstructed() override;

private:
    static Ref<EditorView> GetView(const Value& parameter);

    std::u16string key;
    std::u16string text;
    ChangedEvent canExecuteChanged;
};

/// Something that edits the document, and cannot be done while that is read-only.
class TextChangeActionBase : public EditActionBase {
    CLASS(TextChangeActionBase, EditActionBase)
public:
    using EditActionBase::CanExecute;
    bool CanExecute(EditorView& view) const override;
};

/// Declares an action that has nothing but a body: `EDIT_ACTION(Undo, TextChangeActionBase)`.
#define EDIT_ACTION(Name, BaseName)              \
    class Name##Action final : public BaseName { \
        CLASS(Name##Action, BaseName)            \
    public:                                      \
        using BaseName::Execute;                 \
        void Execute(EditorView& view) override; \
    };
/// The same for one that also decides whether it can run.
#define CONDITIONAL_EDIT_ACTION(Name, BaseName)           \
    class Name##Action final : public BaseName {          \
        CLASS(Name##Action, BaseName)                     \
    public:                                               \
        using BaseName::CanExecute;                       \
        using BaseName::Execute;                          \
        bool CanExecute(EditorView& view) const override; \
        void Execute(EditorView& view) override;          \
    };

/// A view is about to run an action. Whoever sets `cancel` prevents it.
struct EditActionEventArgs : ui::CancelableEventArgs {
    EditorView& view;
    EditActionBase& action;
};

}  // namespace veltramond::editor
