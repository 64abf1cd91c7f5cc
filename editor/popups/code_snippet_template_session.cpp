/*
 * Inserts a code snippet template into a view, marks its fields with tags and lets the user move
 * between them until the session closes. InsertTemplate sets the ranges, tags and recorded texts
 * that the rest reads, so it has to succeed before anything else runs. Text changes go through
 * FollowChange, which moves the remembered ranges along, while key and selection events choose the
 * active field. When a field is left, its text is copied to the other fields with the same
 * declaration id. That copy is itself a text change and comes back to FollowChange, which tells it
 * from typing by its change type.
 */
#include "editor/popups/code_snippet_template_session.h"

#include "editor/editing/document_edit.h"
#include "editor/popups/code_snippet_template.h"
#include "editor/view/corvanta.h"
#include "editor/view/selection/editor_view_selection.h"
#include "editor/view/service_manager.h"
#include "platform/input/key_events.h"
#include "text/model/string_helper.h"
#include "ui/elements/compatibility_helper.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;
using Modes = text::TextRangeTrackingModes;

// Text typed at either edge counts as part of the field: one at 10 to 13 becomes 10 to 14 when a
// character is typed at 13. A deletion that surrounds the field removes it.
static constexpr Modes FieldTracking = Modes::ExpandBothEdges | Modes::DeleteWhenSurrounded;

void CodeSnippetTemplateSession::OnConstructed() {
    VessimarSessionBase::OnConstructed();
    auto self = RefTo(this);
    RegisterService<IEditorDocumentTextChangeEventSink>(self);
    RegisterService<IEditorViewKeyInputEventSink>(self);
    RegisterService<IEditorViewSelectionChangeEventSink>(self);
    // One provider object is registered in both roles, so the pointer input it receives and the
    // quick info it gives can share state.
    auto quickInfo = Make<CodeSnippetFieldQuickInfoProvider>();
    RegisterService<IQuickInfoProvider>(quickInfo);
    RegisterService<IEditorViewPointerInputEventSink>(quickInfo);
}

// Null while no field is active, which includes a template without editable fields and the time
// after OnClosed.
const CodeSnippetDeclaration* CodeSnippetTemplateSession::ActiveDeclaration() const {
    return activeField ? &activeField->Declaration() : nullptr;
}

// Calls the given member function on each registered sink, in the view's service order. Without a
// view there is nobody to tell, and nothing happens.
void CodeSnippetTemplateSession::Notify(Notification notification) {
    auto view = View();
    if (!view) return;
    for (const auto& sink : view->Corvanta().ServiceManager().GetServices<ICodeSnippetTemplateSessionEventSink>()) {
        (sink.get()->*notification)(*this);
    }
}

// Opening

void CodeSnippetTemplateSession::Open(EditorView& newView) {
    auto range = newView.Selection().TextRange().NormalizedTextRange();
    text::TextSnapshotRange selected(newView.CurrentSnapshot(), range);
    auto line = selected.StartLine();
    int32_t textStart = line.FirstNonWhitespaceCharacterOffset();
    // Indentation at the start of the selection is kept out of the replaced range. With a line at
    // 20 and its text at 24, a selection of 20 to 30 becomes 24 to 30. One of 20 to 22 stays as it
    // is, since its start would otherwise pass its end.
    if (range.startOffset == line.StartOffset() && textStart <= range.endOffset) range.startOffset = textStart;
    Open(newView, range);
}

void CodeSnippetTemplateSession::OnOpened() {
    // The order of the tests matters: the snippet is checked for null before its text is read, and
    // the insertion runs only when there is text to insert.
    if (!codeSnippet || codeSnippet->codeText.empty() || !InsertTemplate()) return Close(true);
    auto fields = GetFields();
    if (fields.empty()) return Close(false);
    // If no field is editable, the session still opens, with no active field and the caret where
    // InsertTemplate put it.
    auto editable = std::ranges::find_if(fields, [](const Field& field) { return field.tag->Declaration().isEditable; });
    if (editable != fields.end()) SetActiveDeclaration(editable->tag->Declaration().id, true);
    // Comes after the first field is chosen, so that sinks told of the opening can already ask for
    // the active declaration.
    VessimarSessionBase::OnOpened();
    Notify(&ICodeSnippetTemplateSessionEventSink::NotifySessionOpened);
}

// Answers false when the edit is not applied. The session's ranges, tags and recorded texts are
// untouched in that case.
bool CodeSnippetTemplateSession::InsertTemplate() {
    auto view = View();
    const auto& document = *view->Corvanta().Document();
    // A session that this one has ended may have written its last field.
    auto range = SnapshotRange().TranslateTo(view->CurrentSnapshot(), Modes::Default);
    CodeSnippetTemplate::Settings settings;
    settings.isAutoIndentEnabled = isAutoIndentEnabled;
    if (isAutoIndentEnabled) {
        settings.indentText = text::StringHelper::GetIndentText(document.AutoConvertTabsToSpaces(), document.TabSize(),
                                                                range.StartLine().IndentAmount());
    }
    // After a shortcut the text of the range is still replaced, but the template does not receive
    // it as selected text.
    if (!isInvokedFromShortcut) settings.selectedText = range.GetText(text::LineTerminator::Newline);
    if (document.AutoConvertTabsToSpaces()) settings.blanksForTab = document.TabSize();
    CodeSnippetTemplate content(*codeSnippet, settings);

    // Locals are destroyed in reverse order, so the tagger's batch below ends before this one. The
    // fields are in place by the time the selection batch ends.
    auto batch = view->Selection().CreateBatch();
    auto edit = CreateEdit(*view, text::TextChangeTypes::InsertCodeSnippetTemplate);
    edit->ReplaceText(range.TextRange(), content.text);
    if (!ApplyEdit(*view, *edit)) return false;

    const auto& snapshot = view->CurrentSnapshot();
    // The old start is still valid in the new snapshot because the replacement begins there.
    // Offsets in the content count from the template's own start: with start 100, 40 characters
    // and an end offset of 12, the template covers 100 to 140 and the caret goes to 112. A
    // negative end offset puts it at 140.
    int32_t start = range.StartOffset();
    int32_t end = start + static_cast<int32_t>(content.text.size());
    int32_t caret = content.endOffset < 0 ? end : start + content.endOffset;
    templateSnapshotRange = {snapshot, start, end};
    if (content.endOffset >= 0) commitSnapshotOffset = {snapshot, caret};
    view->Selection().SetCaretOffset(caret);

    auto tagger = CodeSnippetFieldTagger::Of(*view);
    auto tags = tagger->CreateBatch();
    // The tagger belongs to the view and not to the session, so tags left from an earlier template
    // have to go first.
    tagger->Clear();
    for (const auto& field : content.fields) {
        tagger->Add({snapshot, start + field.range.startOffset, start + field.range.endOffset},
                    Make<CodeSnippetFieldTag>(field.declaration, field.isDependent), FieldTracking);
    }
    fieldsBeforeChange = GetFields();
    copiedTexts.clear();
    // Records the inserted text for each id. UpdateDependentFieldText compares with it to see
    // whether a field was changed at all.
    for (const Field& field : fieldsBeforeChange) {
        copiedTexts[field.tag->Declaration().id] = snapshot->GetSubstring(field.range, text::LineTerminator::Newline);
    }
    return true;
}

void CodeSnippetTemplateSession::OnClosed(const ui::CancelableEventArgs& arguments) {
    if (auto view = View()) {
        // Has to come before the tags are cleared, because the active field and its copies are
        // found through them.
        UpdateDependentFieldText();
        CodeSnippetFieldTagger::Of(*view)->Clear();
    }
    activeField.reset();
    fieldsBeforeChange.clear();
    templateSnapshotRange = {};
    commitSnapshotOffset = {};
    wasInActiveField = false;
    // Sent after the reset, so sinks no longer find an active declaration.
    Notify(&ICodeSnippetTemplateSessionEventSink::NotifySessionClosed);
    VessimarSessionBase::OnClosed(arguments);
}

// Fields

std::vector<CodeSnippetTemplateSession::Field> CodeSnippetTemplateSession::GetFields() const {
    // The ranges fit the view's current snapshot only. After an edit, call this again instead of
    // keeping the result.
    std::vector<Field> fields;
    auto view = View();
    if (!view) return fields;
    for (auto& [versionRange, tag] : CodeSnippetFieldTagger::Of(*view)->TagRanges()) {
        // A tag's range belongs to the version it was recorded in, so it is carried forward here.
        // Fields whose text is gone are left out.
        auto range = text::TextVersionRange(versionRange).Translate(view->CurrentSnapshot());
        if (!range.IsDeleted()) fields.push_back({range.TextRange(), tag});
    }
    return fields;
}

std::optional<CodeSnippetTemplateSession::Field> CodeSnippetTemplateSession::FindField(int32_t offset) const {
    std::optional<Field> found;
    for (const auto& field : GetFields()) {
        if (!field.range.IntersectsWith(offset)) continue;
        // Where two touch, one stays in the one that is being filled in.
        if (field.tag == activeField) return field;
        // After the active field, the first field that is not dependent wins. A dependent one is
        // only a stopgap that any later match replaces.
        if (found && !found->tag->IsDependent()) continue;
        found = field;
    }
    return found;
}

// Empty when no field is active, and also when the active field's text has been deleted and its
// tag no longer has a range.
std::optional<CodeSnippetTemplateSession::Field> CodeSnippetTemplateSession::FindActiveField() const {
    auto fields = GetFields();
    auto found = std::ranges::find(fields, activeField, &Field::tag);
    return found == fields.end() ? std::nullopt : std::optional(*found);
}

// Uses the view without a check, so callers first make sure that there is one. A dependent field
// at the caret counts as no field.
std::optional<CodeSnippetTemplateSession::Field> CodeSnippetTemplateSession::FindPrimaryFieldAtCaret() const {
    auto field = FindField(View()->Selection().EndOffset());
    return field && !field->tag->IsDependent() ? field : std::nullopt;
}

void CodeSnippetTemplateSession::ActivateNextField(const Field& from, bool forward) {
    auto fields = GetFields();
    std::erase_if(fields, [](const Field& field) { return field.tag->IsDependent(); });
    std::ranges::stable_sort(fields, {}, [](const Field& field) { return field.range.startOffset; });
    auto current = std::ranges::find(fields, from.tag, &Field::tag);
    if (current == fields.end()) return;
    // Going back adds the size less one, as an unsigned index must not drop below zero. With three
    // fields, back from 0 gives 2, and forward from 2 gives 3, which wraps to 0. The size is at
    // least one here, because the current field was found.
    auto index = static_cast<size_t>(current - fields.begin()) + (forward ? 1 : fields.size() - 1);
    SetActiveDeclaration(fields[index % fields.size()].tag->Declaration().id, true);
}

void CodeSnippetTemplateSession::SetActiveDeclaration(const std::u16string& id, bool moveSelection) {
    // Must run while activeField is still the field being left, since its text is the one to copy.
    UpdateDependentFieldText();
    bool isChanged = !activeField || activeField->Declaration().id != id;
    if (isChanged && activeField) Notify(&ICodeSnippetTemplateSessionEventSink::NotifyActiveDeclarationChanging);

    auto view = View();
    text::TextRange all = text::TextRange::Deleted;
    std::optional<Field> active;
    for (const auto& field : GetFields()) {
        field.tag->SetIsActive(field.tag->Declaration().id == id);
        // Every field with the id is shown as active, copies included, but only the first one that
        // is not dependent becomes activeField.
        if (field.tag->IsActive() && !field.tag->IsDependent() && !active) active = field;
        all = text::TextRange::Union(all, field.range);
    }
    activeField = active ? active->tag : nullptr;
    // No text has changed, so the tagger must be told that its tags look different. The range
    // spans all fields because both the old and the new active ones are affected.
    if (isChanged && !all.IsDeleted()) {
        CodeSnippetFieldTagger::Of(*view)->RaiseTagsChanged({view->CurrentSnapshot(), all});
    }
    // With a single primary field, Tab leads back to the same field. The caret then stays where it
    // is instead of selecting the whole field.
    bool isThereAlready = active && !isChanged && active->range.IntersectsWith(view->Selection().EndOffset());
    // activeField is already set, so a selection event raised here finds the same field in
    // NotifySelectionChanged and starts no second change.
    if (moveSelection && active && !isThereAlready) view->Selection().SelectRange(active->range);
    if (isChanged) Notify(&ICodeSnippetTemplateSessionEventSink::NotifyActiveDeclarationChanged);
}

void CodeSnippetTemplateSession::UpdateDependentFieldText() {
    auto view = View();
    // An edit in the middle of undoing would cost what can be redone.
    bool isUndoing = view && snapshotBeforeUndo && snapshotBeforeUndo != view->CurrentSnapshot();
    auto active = view && activeField && !isUndoing ? FindActiveField() : std::nullopt;
    if (!active) return;
    const auto& snapshot = view->CurrentSnapshot();
    std::u16string text = snapshot->GetSubstring(active->range, text::LineTerminator::Newline);
    // The new text is recorded before the edit is applied, so a nested call finds it unchanged and
    // stops. If "a" became "b", the first call gets "a" back and goes on, and the next gets "b"
    // and returns.
    if (std::exchange(copiedTexts[activeField->Declaration().id], text) == text) return;

    auto edit = snapshot->CreateTextChange(text::TextChangeTypes::UpdateCodeSnippetTemplateFields,
                                           {.checkReadOnly = true,
                                            .offsetDelta = text::TextChangeOffsetDelta::SequentialOnly,
                                            .retainSelection = true,
                                            .source = Value(view)});
    auto fields = GetFields();
    // The change is set up for sequential operations, so the replacements are added in ascending
    // order of offset.
    std::ranges::stable_sort(fields, {}, [](const Field& field) { return field.range.startOffset; });
    for (const auto& field : fields) {
        bool isCopy = field.tag != activeField && field.tag->Declaration().id == activeField->Declaration().id;
        if (isCopy && snapshot->GetSubstring(field.range, text::LineTerminator::Newline) != text) {
            edit->ReplaceText(field.range, text);
        }
    }
    if (edit->Operations().empty()) return;
    edit->Apply();
    Notify(&ICodeSnippetTemplateSessionEventSink::NotifyDependentFieldsUpdated);
}

// Moves the fields through the change with one owner for each operation, then corrects the tags if
// they came out differently. This is needed because fields expand at both edges, so two that touch
// would both claim text typed between them. With fields at 5 to 8 and 8 to 11 and the second
// active, a character typed at 8 gives 5 to 8 and 8 to 12.
void CodeSnippetTemplateSession::KeepFieldsApart(const text::TextChange& change) {
    auto& fields = fieldsBeforeChange;
    bool isCopied = change.Type() == text::TextChangeTypes::UpdateCodeSnippetTemplateFields;
    for (const auto& operation : change.Operations()) {
        text::TextRange replaced(operation.StartOffset(), operation.DeletionEndOffset());
        // Typing belongs to the active field if that contains it. A copy belongs to the field
        // whose range it replaces exactly, which is never the active one.
        auto owner = std::ranges::find_if(fields, [&](const Field& field) {
            bool isActive = field.tag == activeField;
            return isCopied ? !isActive && field.range == replaced : isActive && field.range.Contains(replaced);
        });
        if (owner == fields.end())
            owner = std::ranges::find_if(fields, [&](const Field& field) { return field.range.Contains(replaced); });
        for (auto field = fields.begin(); field != fields.end(); ++field) {
            // Only the owner grows at its edges. An empty field listed before the owner stays in
            // front of the inserted text, while those listed after it move behind.
            auto modes = field == owner  ? FieldTracking
                         : field < owner ? Modes::DeleteWhenSurrounded | Modes::NegativeWhenZeroLength
                                         : Modes::DeleteWhenSurrounded;
            text::TextRange::AdjustForTextChangeOperation(field->range, operation, modes);
        }
    }
    std::erase_if(fields, [](const Field& field) { return field.range.IsDeleted(); });

    auto view = View();
    auto isSame = [](const Field& one, const Field& other) { return one.tag == other.tag && one.range == other.range; };
    // Tags are rebuilt only where the tagger's own tracking disagrees, which spares the view
    // needless tag changes.
    if (std::ranges::equal(fields, GetFields(), isSame)) return;
    auto tagger = CodeSnippetFieldTagger::Of(*view);
    auto tags = tagger->CreateBatch();
    tagger->Clear();
    for (const Field& field : fields) tagger->Add({view->CurrentSnapshot(), field.range}, field.tag, FieldTracking);
}

// What the user does

void CodeSnippetTemplateSession::GoToCommitOffset() {
    auto view = View();
    const auto& snapshot = view->CurrentSnapshot();
    // Without a commit offset the caret goes to the end of the template, including text typed at
    // its edge. Otherwise positive tracking keeps the target behind text inserted right at it.
    auto target = commitSnapshotOffset.IsDeleted()
                      ? templateSnapshotRange.TranslateTo(snapshot, Modes::ExpandBothEdges).EndOffset()
                      : commitSnapshotOffset.TranslateTo(snapshot, text::TextOffsetTrackingMode::Positive).Offset();
    view->Selection().SetCaretOffset(target);
}

void CodeSnippetTemplateSession::NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) {
    if (!IsOpen() || View().get() != &view) return;
    // Closing may drop the last other reference, so the session holds itself until the method
    // returns.
    auto self = RefTo(this);
    auto modifiers = ui::CompatibilityHelper::ModifierKeys();
    VirtualKey key = arguments.Key();
    if (key == VirtualKey::Escape) {
        if (modifiers != VirtualKeyModifiers::None) return;
        arguments.SetHandled(true);
        return Close(false);
    }
    if (key != VirtualKey::Tab && key != VirtualKey::Enter) return;
    auto field = FindPrimaryFieldAtCaret();
    // The key is not marked as handled, so Tab or Enter outside the fields ends the session and
    // still does its usual work.
    if (!field) return Close(false);
    if (key == VirtualKey::Enter) {
        // Copies come first, so that the commit offset is translated to a snapshot that already
        // contains them.
        UpdateDependentFieldText();
        GoToCommitOffset();
        arguments.SetHandled(true);
        return Close(false);
    }
    if (modifiers != VirtualKeyModifiers::None && modifiers != VirtualKeyModifiers::Shift) return;
    arguments.SetHandled(true);
    ActivateNextField(*field, modifiers == VirtualKeyModifiers::None);
}

void CodeSnippetTemplateSession::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs&) {
    if (!IsOpen() || View().get() != &view) return;
    if (auto field = FindPrimaryFieldAtCaret()) {
        wasInActiveField = true;
        // The user placed the caret, so the field becomes active without being selected.
        if (field->tag != activeField) SetActiveDeclaration(field->tag->Declaration().id, false);
    } else if (std::exchange(wasInActiveField, false)) {
        UpdateDependentFieldText();
    }
}

void CodeSnippetTemplateSession::NotifyDocumentTextChanging(Corvanta&, EditorSnapshotChangingEventArgs& arguments) {
    bool isUndone = arguments.textChange && (arguments.textChange->IsUndo() || arguments.textChange->IsRedo());
    // Set only while an undo or redo is under way. Once the view's snapshot differs from this one,
    // UpdateDependentFieldText makes no edit.
    snapshotBeforeUndo = isUndone ? arguments.oldSnapshot : nullptr;
}

void CodeSnippetTemplateSession::NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) {
    auto self = RefTo(this);
    // The undo marker is cleared only afterwards, because a close in here runs
    // UpdateDependentFieldText, which must still see it.
    FollowChange(corvanta, arguments);
    snapshotBeforeUndo = nullptr;
}

void CodeSnippetTemplateSession::FollowChange(Corvanta& corvanta, const EditorSnapshotChangedEventArgs& arguments) {
    if (!IsOpen() || templateSnapshotRange.IsDeleted() || !arguments.textChange) return;
    const auto& change = *arguments.textChange;
    // InsertTemplate sets the ranges itself after its edit, so that edit is skipped. Undoing it is
    // not skipped, so the loss of the fields is noticed below.
    bool isOwn = change.Type() == text::TextChangeTypes::InsertCodeSnippetTemplate && !change.IsUndo() && !change.IsRedo();
    if (isOwn) return;
    KeepFieldsApart(change);
    bool isCopied = change.Type() == text::TextChangeTypes::UpdateCodeSnippetTemplateFields;
    // Recording the restored text makes the next comparison fail on purpose. If "b" was copied
    // over "a" and that is undone, "a" is recorded, and leaving the field with "b" copies it
    // again.
    if (isCopied && (change.IsUndo() || change.IsRedo())) {
        // The repetitions are as they were. They follow again when the field is left.
        for (const Field& field : fieldsBeforeChange) {
            if (!field.tag->IsDependent()) continue;
            copiedTexts[field.tag->Declaration().id] =
                arguments.newSnapshot->GetSubstring(field.range, text::LineTerminator::Newline);
        }
    }
    // An automatic correction moves the fields but never ends the session, even when it falls
    // outside the template.
    if (change.Type() == text::TextChangeTypes::AutoCorrect) return;
    auto view = View();
    if (GetFields().empty()) return Close(false);
    // Only a single operation in the focused, active view is taken as the user working elsewhere.
    // Changes from another view or with several operations leave the session open.
    if (corvanta.ActiveView() == view && view->HasFocus() && change.Operations().size() == 1) {
        int32_t end = change.Operations()[0].DeletionEndOffset();
        // Compares with the template range before this change, which is why that range is moved
        // last. For 100 to 140, an operation ending at 99 closes the session, while one ending at
        // 100 or 140 does not.
        bool isElsewhere = end < templateSnapshotRange.StartOffset() || end > templateSnapshotRange.EndOffset();
        if (isElsewhere) return Close(false);
    }
    templateSnapshotRange = templateSnapshotRange.TranslateTo(arguments.newSnapshot, Modes::ExpandBothEdges);
}

}  // namespace veltramond::editor
