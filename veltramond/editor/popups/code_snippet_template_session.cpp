#include "veltramond/editor/popups/code_snippet_template_session.h"

#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/popups/code_snippet_template.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;
using Modes = text::TextRangeTrackingModes;

static constexpr Modes FieldTracking = Modes::ExpandBothEdges | Modes::DeleteWhenSurrounded;

void CodeSnippetTemplateSession::OnConstructed() {
    VessimarSessionBase::OnConstructed();
    auto self = RefTo(this);
    RegisterService<IEditorDocumentTextChangeEventSink>(self);
    RegisterService<IEditorViewKeyInputEventSink>(self);
    RegisterService<IEditorViewSelectionChangeEventSink>(self);
    auto quickInfo = Make<CodeSnippetFieldQuickInfoProvider>();
    RegisterService<IQuickInfoProvider>(quickInfo);
    RegisterService<IEditorViewPointerInputEventSink>(quickInfo);
}

const CodeSnippetDeclaration* CodeSnippetTemplateSession::ActiveDeclaration() const {
    return activeField ? &activeField->Declaration() : nullptr;
}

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
    if (range.startOffset == line.StartOffset() && textStart <= range.endOffset) range.startOffset = textStart;
    // Of whole lines, the last line break stays where it is.
    bool endsWithLineBreak = !range.IsZeroLength() && (*newView.CurrentSnapshot())[range.endOffset - 1] == u'\n';
    if (endsWithLineBreak) --range.endOffset;
    Open(newView, range);
}

void CodeSnippetTemplateSession::OnOpened() {
    if (!codeSnippet || codeSnippet->codeText.empty() || !InsertTemplate()) return Close(true);
    if (!IsOpen() || fields.empty()) return Close(false);
    auto editable = std::ranges::find_if(fields, [](const Field& field) { return field.tag->Declaration().isEditable; });
    if (editable != fields.end()) SetActiveDeclaration(editable->tag->Declaration().id, true);
    if (!IsOpen()) return;
    VessimarSessionBase::OnOpened();
    Notify(&ICodeSnippetTemplateSessionEventSink::NotifySessionOpened);
}

bool CodeSnippetTemplateSession::InsertTemplate() {
    auto view = View();
    const auto& document = *view->Corvanta().Document();
    // A session that this one has ended may have written its last field.
    auto range = SnapshotRange().TranslateTo(view->CurrentSnapshot(), Modes::Default);
    CodeSnippetTemplate::Settings settings;
    settings.isAutoIndentEnabled = isAutoIndentEnabled;
    auto line = range.StartLine();
    if (isAutoIndentEnabled) settings.indentText = GetIndentTextLike(line, line.IndentAmount());
    if (!isInvokedFromShortcut) settings.selectedText = range.GetText(text::LineTerminator::Newline);
    bool hasBlanks = GetIndentTextLike(line, line.IndentAmount() + document.TabSize()).ends_with(u' ');
    if (hasBlanks) settings.blanksForTab = document.TabSize();
    CodeSnippetTemplate content(*codeSnippet, settings);

    auto batch = view->Selection().CreateBatch();
    auto edit = CreateEdit(*view, text::TextChangeTypes::InsertCodeSnippetTemplate);
    edit->ReplaceText(range.TextRange(), content.text);
    Ref<text::TextSnapshot> inserted;
    auto changed = view->Corvanta().Document()->AddTextChangedEventHandler(
        [&](auto&, const text::TextSnapshotChangedEventArgs& arguments) {
            if (arguments.textChange == edit) inserted = arguments.newSnapshot;
        },
        text::EventHandlerPriority::High);
    if (!ApplyEdit(*view, *edit) || !IsOpen() || !inserted) return false;

    // Whoever has heard of it may have changed the text again.
    const auto& snapshot = view->CurrentSnapshot();
    int32_t start = edit->Operations().front().StartOffset();
    auto find = [&](const text::TextRange& place) {
        text::TextSnapshotRange former(inserted, start + place.startOffset, start + place.endOffset);
        return former.TranslateTo(snapshot, FieldTracking);
    };
    templateSnapshotRange = find({0, static_cast<int32_t>(content.text.size())});
    if (templateSnapshotRange.IsDeleted()) return false;
    int32_t caret = templateSnapshotRange.EndOffset();
    if (content.endOffset >= 0) {
        commitSnapshotOffset = text::TextSnapshotOffset(inserted, start + content.endOffset)
                                   .TranslateTo(snapshot, text::TextOffsetTrackingMode::Positive);
        caret = commitSnapshotOffset.Offset();
    }
    view->Selection().SetCaretOffset(caret);

    fields.clear();
    repeatedTexts.clear();
    for (const auto& field : content.fields) {
        auto place = find(field.range);
        if (place.IsDeleted()) continue;
        fields.push_back({place.TextRange(), Make<CodeSnippetFieldTag>(field.declaration, field.isDependent)});
        repeatedTexts[field.declaration.id] = place.GetText(text::LineTerminator::Newline);
    }
    TagFields();
    return true;
}

void CodeSnippetTemplateSession::OnClosed(const ui::CancelableEventArgs& arguments) {
    if (auto view = View()) {
        UpdateRepetitions();
        CodeSnippetFieldTagger::Of(*view)->Clear();
    }
    activeField.reset();
    fields.clear();
    templateSnapshotRange = {};
    commitSnapshotOffset = {};
    wasInActiveField = false;
    Notify(&ICodeSnippetTemplateSessionEventSink::NotifySessionClosed);
    VessimarSessionBase::OnClosed(arguments);
}

// Fields

std::vector<CodeSnippetTemplateSession::Field> CodeSnippetTemplateSession::GetFields() const {
    std::vector<Field> found;
    auto view = View();
    if (!view) return found;
    for (auto& [versionRange, tag] : CodeSnippetFieldTagger::Of(*view)->TagRanges()) {
        auto range = text::TextVersionRange(versionRange).Translate(view->CurrentSnapshot());
        if (!range.IsDeleted()) found.push_back({range.TextRange(), tag});
    }
    return found;
}

std::optional<CodeSnippetTemplateSession::Field> CodeSnippetTemplateSession::FindField(int32_t offset) const {
    std::optional<Field> found;
    for (const auto& field : GetFields()) {
        if (!field.range.IntersectsWith(offset)) continue;
        // Where two touch, one stays in the one that is being filled in.
        if (field.tag == activeField) return field;
        if (found && !found->tag->IsDependent()) continue;
        found = field;
    }
    return found;
}

std::optional<CodeSnippetTemplateSession::Field> CodeSnippetTemplateSession::FindActiveField() const {
    for (const auto& field : GetFields())
        if (field.tag == activeField) return field;
    return std::nullopt;
}

std::optional<CodeSnippetTemplateSession::Field> CodeSnippetTemplateSession::FindPrimaryFieldAtCaret() const {
    auto field = FindField(View()->Selection().EndOffset());
    return field && !field->tag->IsDependent() ? field : std::nullopt;
}

void CodeSnippetTemplateSession::ActivateNextField(const Field& from, bool forward) {
    auto stops = GetFields();
    std::erase_if(stops, [](const Field& field) { return field.tag->IsDependent(); });
    std::ranges::stable_sort(stops, {}, [](const Field& field) { return field.range.startOffset; });
    auto current = std::ranges::find(stops, from.tag, &Field::tag);
    if (current == stops.end()) return;
    auto index = static_cast<size_t>(current - stops.begin()) + (forward ? 1 : stops.size() - 1);
    SetActiveDeclaration(stops[index % stops.size()].tag->Declaration().id, true);
}

void CodeSnippetTemplateSession::SetActiveDeclaration(const std::u16string& id, bool moveSelection) {
    UpdateRepetitions();
    bool isChanged = !activeField || activeField->Declaration().id != id;
    if (isChanged && activeField) Notify(&ICodeSnippetTemplateSessionEventSink::NotifyActiveDeclarationChanging);

    auto view = View();
    if (!view) return;
    text::TextRange all = text::TextRange::Deleted;
    std::optional<Field> active;
    for (const auto& field : GetFields()) {
        field.tag->SetIsActive(field.tag->Declaration().id == id);
        if (field.tag->IsActive() && !field.tag->IsDependent() && !active) active = field;
        all = text::TextRange::Union(all, field.range);
    }
    activeField = active ? active->tag : nullptr;
    if (isChanged && !all.IsDeleted()) {
        CodeSnippetFieldTagger::Of(*view)->RaiseTagsChanged({view->CurrentSnapshot(), all});
    }
    bool isThereAlready = active && !isChanged && active->range.IntersectsWith(view->Selection().EndOffset());
    if (moveSelection && active && !isThereAlready) view->Selection().SelectRange(active->range);
    if (isChanged) Notify(&ICodeSnippetTemplateSessionEventSink::NotifyActiveDeclarationChanged);
}

void CodeSnippetTemplateSession::UpdateRepetitions() {
    auto view = View();
    if (!view || !activeField) return;
    const auto& snapshot = view->CurrentSnapshot();
    // An edit in the middle of undoing would cost what can be redone.
    bool isUndoing = snapshotBeforeUndo && snapshotBeforeUndo != snapshot;
    auto active = isUndoing ? std::nullopt : FindActiveField();
    if (!active) return;
    const std::u16string& id = activeField->Declaration().id;
    std::u16string text = snapshot->GetSubstring(active->range, text::LineTerminator::Newline);
    if (std::exchange(repeatedTexts[id], text) == text) return;

    auto repetitions = GetFields();
    std::erase_if(repetitions, [&](const Field& field) {
        return field.tag == activeField || field.tag->Declaration().id != id ||
               snapshot->GetSubstring(field.range, text::LineTerminator::Newline) == text;
    });
    if (repetitions.empty()) return;
    std::ranges::stable_sort(repetitions, {}, [](const Field& field) { return field.range.startOffset; });
    auto edit = snapshot->CreateTextChange(text::TextChangeTypes::UpdateCodeSnippetTemplateFields,
                                           {.checkReadOnly = true,
                                            .offsetDelta = text::TextChangeOffsetDelta::SequentialOnly,
                                            .retainSelection = true,
                                            .source = Value(view)});
    for (const auto& field : repetitions) edit->ReplaceText(field.range, text);
    edit->Apply();
    Notify(&ICodeSnippetTemplateSessionEventSink::NotifyDependentFieldsUpdated);
}

size_t CodeSnippetTemplateSession::FindOwner(const text::TextRange& replaced, bool isRepeated) const {
    auto find = [&](auto condition) { return size_t(std::ranges::find_if(fields, condition) - fields.begin()); };
    size_t owner = find([&](const Field& field) {
        bool isActive = field.tag == activeField;
        return isRepeated ? !isActive && field.range == replaced : isActive && field.range.Contains(replaced);
    });
    return owner < fields.size() ? owner : find([&](const Field& field) { return field.range.Contains(replaced); });
}

void CodeSnippetTemplateSession::KeepFieldsApart(const text::TextChange& change) {
    bool isRepeated = change.Type() == text::TextChangeTypes::UpdateCodeSnippetTemplateFields;
    for (const auto& operation : change.Operations()) {
        size_t owner = FindOwner({operation.StartOffset(), operation.DeletionEndOffset()}, isRepeated);
        for (size_t index = 0; index < fields.size(); ++index) {
            auto modes = FieldTracking;
            // An empty one stays on its side of what is written.
            if (index < owner) modes = Modes::DeleteWhenSurrounded | Modes::NegativeWhenZeroLength;
            if (index > owner) modes = Modes::DeleteWhenSurrounded;
            text::TextRange::AdjustForTextChangeOperation(fields[index].range, operation, modes);
        }
    }
    std::erase_if(fields, [](const Field& field) { return field.range.IsDeleted(); });

    auto isSame = [](const Field& one, const Field& other) { return one.tag == other.tag && one.range == other.range; };
    if (!std::ranges::equal(fields, GetFields(), isSame)) TagFields();
}

void CodeSnippetTemplateSession::TagFields() {
    auto view = View();
    auto tagger = CodeSnippetFieldTagger::Of(*view);
    auto tags = tagger->CreateBatch();
    tagger->Clear();
    for (const Field& field : fields) tagger->Add({view->CurrentSnapshot(), field.range}, field.tag, FieldTracking);
}

// What the user does

void CodeSnippetTemplateSession::GoToCommitOffset() {
    auto view = View();
    const auto& snapshot = view->CurrentSnapshot();
    auto target = commitSnapshotOffset.IsDeleted()
                      ? templateSnapshotRange.TranslateTo(snapshot, Modes::ExpandBothEdges).EndOffset()
                      : commitSnapshotOffset.TranslateTo(snapshot, text::TextOffsetTrackingMode::Positive).Offset();
    view->Selection().SetCaretOffset(target);
}

void CodeSnippetTemplateSession::NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) {
    if (!IsOpen() || View().get() != &view) return;
    auto self = RefTo(this);
    auto modifiers = ui::Keyboard::ModifierKeys();
    VirtualKey key = arguments.Key();
    if (key == VirtualKey::Escape) {
        if (modifiers != VirtualKeyModifiers::None) return;
        arguments.SetHandled(true);
        return Close(false);
    }
    if (key != VirtualKey::Tab && key != VirtualKey::Enter) return;
    auto field = FindPrimaryFieldAtCaret();
    if (!field) return Close(false);
    if (key == VirtualKey::Enter) {
        arguments.SetHandled(true);
        UpdateRepetitions();
        if (!IsOpen()) return;
        GoToCommitOffset();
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
        if (field->tag != activeField) SetActiveDeclaration(field->tag->Declaration().id, false);
    } else if (std::exchange(wasInActiveField, false)) {
        UpdateRepetitions();
    }
}

void CodeSnippetTemplateSession::NotifyDocumentTextChanging(Corvanta&, EditorSnapshotChangingEventArgs& arguments) {
    bool isUndone = arguments.textChange && (arguments.textChange->IsUndo() || arguments.textChange->IsRedo());
    snapshotBeforeUndo = isUndone ? arguments.oldSnapshot : nullptr;
}

void CodeSnippetTemplateSession::NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) {
    auto self = RefTo(this);
    FollowChange(corvanta, arguments);
    snapshotBeforeUndo = nullptr;
}

void CodeSnippetTemplateSession::FollowChange(Corvanta& corvanta, const EditorSnapshotChangedEventArgs& arguments) {
    if (!IsOpen() || templateSnapshotRange.IsDeleted() || !arguments.textChange) return;
    const auto& change = *arguments.textChange;
    bool isUndoOrRedo = change.IsUndo() || change.IsRedo();
    if (change.Type() == text::TextChangeTypes::InsertCodeSnippetTemplate && !isUndoOrRedo) return;
    KeepFieldsApart(change);
    if (change.Type() == text::TextChangeTypes::UpdateCodeSnippetTemplateFields && isUndoOrRedo) {
        // The repetitions are as they were. They follow again when the field is left.
        for (const Field& field : fields) {
            if (!field.tag->IsDependent()) continue;
            repeatedTexts[field.tag->Declaration().id] =
                arguments.newSnapshot->GetSubstring(field.range, text::LineTerminator::Newline);
        }
    }
    if (change.Type() == text::TextChangeTypes::AutoCorrect) return;
    if (GetFields().empty() || IsMadeElsewhere(change, corvanta)) return Close(false);
    templateSnapshotRange = templateSnapshotRange.TranslateTo(arguments.newSnapshot, Modes::ExpandBothEdges);
}

bool CodeSnippetTemplateSession::IsMadeElsewhere(const text::TextChange& change, const Corvanta& corvanta) const {
    auto view = View();
    bool isByUser = corvanta.ActiveView() == view && view->HasFocus() && change.Operations().size() == 1;
    if (!isByUser) return false;
    int32_t end = change.Operations()[0].DeletionEndOffset();
    return end < templateSnapshotRange.StartOffset() || end > templateSnapshotRange.EndOffset();
}

}  // namespace veltramond::editor
