/*
 * Builds the default editing menu and opens a control's menu at the pointer or at the caret.
 * RequestMenu puts the default menu into the event arguments if it applies, lets the handlers
 * change or replace it, and then shows whatever they have left there.
 */
#include "veltramond/editor/view/context_menu.h"

#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/hit_test_result.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/controls/menu_flyout.h"

namespace veltramond::editor {

static Ref<platform::MenuFlyoutItem> CreateMenuItem(const Ref<EditorView>& view, SRName name,
                                                    const Ref<EditActionBase>& command) {
    std::u16string text = SR::GetString(name);
    // The underscores in the texts are not for display: Cu_t would show as Cut.
    std::erase(text, u'_');
    auto item = Make<platform::MenuFlyoutItem>();
    // The parameter is set before the command, so that it is already there should the item ask at
    // once whether the command can run.
    item->SetCommandParameter(Value(view));
    item->SetCommand(command);
    item->SetText(std::move(text));
    return item;
}

Ref<platform::MenuFlyout> CreateDefaultContextMenu(const Ref<EditorView>& view) {
    auto menu = Make<platform::MenuFlyout>();
    auto add = [&](SRName name, const Ref<EditActionBase>& command) {
        menu->Items().Add(CreateMenuItem(view, name, command));
    };
    add(SRName::UIMenuItemUndoText, EditorCommands::Undo());
    add(SRName::UIMenuItemRedoText, EditorCommands::Redo());
    menu->Items().Add(Make<platform::MenuFlyoutSeparator>());
    add(SRName::UIMenuItemCutText, EditorCommands::CutToClipboard());
    add(SRName::UIMenuItemCopyText, EditorCommands::CopyToClipboard());
    add(SRName::UIMenuItemPasteText, EditorCommands::PasteFromClipboard());
    add(SRName::UIMenuItemDeleteText, EditorCommands::Delete());
    menu->Items().Add(Make<platform::MenuFlyoutSeparator>());
    add(SRName::UIMenuItemSelectAllText, EditorCommands::SelectAll());
    return menu;
}

static bool IsInTextArea(const HitTestResult& hit) {
    // This relies on the order of the enumeration: a value inserted between these two would count
    // as text area.
    return hit.Type() >= HitTestResultType::ViewTextAreaOverCharacter && hit.Type() <= HitTestResultType::ViewTextArea;
}

/// Below the caret, or in the corner of the text when the caret is out of view.
static void ShowAtCaret(platform::MenuFlyout& menu, EditorView& view) {
    auto caret = view.GetCharacterBounds(view.Selection().CaretPosition());
    Point place = caret.IsYValid() ? view.TransformFromTextArea({caret.rect.x, caret.rect.Bottom()})
                                   : view.TextAreaViewportBounds().Position();
    menu.ShowAt(view, place);
}

bool RequestMenu(Corvanta& corvanta, const HitTestResult* hitTestResult, CorvantaMenuKind kind) {
    CorvantaMenuEventArgs arguments{.hitTestResult = hitTestResult, .kind = kind};
    // The handles hang below the text, perhaps over something else.
    bool isForText = !hitTestResult || kind == CorvantaMenuKind::SelectionGripperMenu || IsInTextArea(*hitTestResult);
    // Elsewhere, as over a margin, the menu stays null, but the handlers are still asked and may
    // supply one.
    if (corvanta.IsDefaultContextMenuEnabled() && isForText) {
        auto view = hitTestResult ? hitTestResult->View() : nullptr;
        // A request by key has no hit, and a hit may have no view; the active view then stands in.
        arguments.menu = CreateDefaultContextMenu(view ? view : corvanta.ActiveView());
    }
    corvanta.OnMenuRequested(arguments);
    // This is tested only after the handlers have run, since they may have removed the menu or its
    // items. For a key, the false answer leaves the key press unhandled.
    if (!arguments.menu || arguments.menu->Items().Count() == 0) return false;
    if (hitTestResult) {
        arguments.menu->ShowAt(corvanta, hitTestResult->Location());
    } else {
        ShowAtCaret(*arguments.menu, *corvanta.ActiveView());
    }
    return true;
}

}  // namespace veltramond::editor
