#include "veltramond/base/log.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/editor_view_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/control_thread.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <exception>
#include <list>
#include <utility>
#include <vector>

namespace veltramond::editor {

// The text as a property

std::u16string Corvanta::Text() const {
    return IsTextDataBindingEnabled() ? Get<std::u16string>(TextProperty()) : Document()->Text();
}

void Corvanta::SetText(std::u16string value) {
    if (IsTextDataBindingEnabled()) {
        SetValue(TextProperty(), std::move(value));
    } else {
        Document()->SetText(value);
    }
}

void Corvanta::OnTextChanged() {
    auto text = Get<std::u16string>(TextProperty());
    if (!IsMultiLine()) text.resize(std::min(text.size(), text.find_first_of(u"\r\n")));
    if (!Document()) return;
    if (Document()->Text() == text) return CorrectText();
    // A text that was taken back says nothing about the document. One from a style is there until somebody writes another.
    bool isOwnText = ReadLocalValue(TextProperty()) != platform::DependencyProperty::UnsetValue();
    bool isUntouched = Document()->CurrentSnapshot()->Length() == 0 && !Document()->UndoHistory().CanUndo();
    if (!isOwnText && !isUntouched) return;
    auto& selection = ActiveView()->Selection();
    auto batch = selection.CreateBatch();
    int32_t caretOffset = selection.CaretOffset();
    TakeText([&] { Document()->SetText(text); });
    selection.SetCaretOffset(caretOffset);
}

void Corvanta::OnIsTextDataBindingEnabledChanged() {
    IsTextDataBindingEnabled() ? CorrectText() : ClearValue(TextProperty());
}

void Corvanta::SyncTextFromDocument() {
    if (isTakingText) return;
    if (IsTextDataBindingEnabled()) return ChangeValue(TextProperty(), Document()->Text());
    auto binding = GetBindingExpression(TextProperty());
    if (hasToldOfBinding || !binding || binding->ParentBinding().Mode() != platform::BindingMode::TwoWay) return;
    hasToldOfBinding = true;
    base::Log(u"What is typed does not reach the binding \"" + binding->ParentBinding().Path().Path() +
              u"\" of Corvanta.Text: IsTextDataBindingEnabled is off.");
}

void Corvanta::TakeText(const std::function<void()>& setText) {
    {
        base::Temporarily taking(isTakingText, true);
        setText();
    }
    CorrectText();
}

void Corvanta::CorrectText() {
    if (!IsTextDataBindingEnabled()) return;
    std::u16string text = Document()->Text();
    if (Get<std::u16string>(TextProperty()) == text) return;
    auto binding = GetBindingExpression(TextProperty());
    binding ? binding->Correct(std::move(text)) : ChangeValue(TextProperty(), std::move(text));
}

// One document after another

void Corvanta::SetDocument(Ref<EditorDocument> value) {
    SetValue(DocumentProperty(), value ? std::move(value) : Make<EditorDocument>());
}

void Corvanta::OnDocumentChanged() {
    auto newDocument = Get<Ref<EditorDocument>>(DocumentProperty());
    if (!newDocument) newDocument = Make<EditorDocument>();
    vessimar->CloseAllSessions();
    auto oldDocument = std::exchange(document, newDocument);
    // It may be telling of something at this moment.
    base::ReleaseLater(oldDocument);
    documentEvents.clear();
    // Whoever hears of the new selection has heard of its document.
    std::list<EditorViewSelection::Batch> selections;
    for (const auto& view : Views()) selections.emplace_back(view->Selection(), EditorViewSelectionBatchOptions::None);
    if (oldDocument) {
        serviceManager->DetachLanguage();
        serviceManager->NotifyLanguageDetached(*oldDocument->Language());
    }
    viewManager->NotifyDocumentTextChanged({.newSnapshot = newDocument->CurrentSnapshot()});
    UpdateDocumentIsReadOnly();
    serviceManager->AttachLanguage(newDocument->Language());
    documentChanged.Raise(*this, {oldDocument, newDocument});
    bool isAlreadyReplaced = document != newDocument;
    if (isAlreadyReplaced) return;
    serviceManager->NotifyLanguageAttached();
    AttachToDocumentEvents();

    SyncTextFromDocument();
    TrimDocumentToSingleLine();
    InvalidateAllLines();
    RequestUserInterfaceUpdate();
}

void Corvanta::AttachToDocumentEvents() {
    // Whoever hears of it in turn may let go of the control.
    auto keep = [this](auto function) {
        return [this, function](auto&, auto& arguments) {
            auto self = RefTo(this);
            function(arguments);
        };
    };
    auto follow = [&](auto& event, auto function) { documentEvents.push_back(event.Subscribe(keep(function))); };
    follow(document->IsModifiedChanged(), [this](auto&) {
        documentIsModifiedChanged.Raise(*this, {});
        InvalidateRenders();
    });
    follow(document->IsReadOnlyChanged(), [this](auto&) { UpdateDocumentIsReadOnly(); });
    follow(document->TabSizeChanged(), [this](auto&) { InvalidateAllLines(); });
    follow(document->UndoHistory().Cleared(), [this](auto&) { InvalidateRenders(); });
    follow(document->PropertyChanged(), [this](const auto& arguments) {
        if (arguments.propertyName == u"LineNumberOrigin")
            InvalidateLineLayouts(EditorViewInvalidationKinds::KeepCachedViewLines);
    });
    follow(document->LanguageChanged(), [this](const auto& arguments) {
        OnDocumentLanguageChanged({arguments.oldLanguage, arguments.newLanguage});
    });
    // The parser tells of its data on its own thread.
    documentEvents.push_back(document->ParseDataChanged().Subscribe(
        [this](auto&, auto&) { thread->Invoke(weak_from_this(), [this] { OnDocumentParseDataChanged(); }); }));
    // Views show a change after everybody who may still have a say in it.
    documentEvents.push_back(document->AddTextChangingEventHandler(
        keep([this](auto& arguments) { OnDocumentTextChanging(arguments); }), text::EventHandlerPriority::Low));
    documentEvents.push_back(document->AddTextChangedEventHandler(
        keep([this](const auto& arguments) { OnDocumentTextChanged(arguments); }), text::EventHandlerPriority::Low));
}

void Corvanta::TrimDocumentToSingleLine() {
    auto lines = Document()->CurrentSnapshot()->Lines();
    if (IsMultiLine() || lines.Count() < 2) return;
    TakeText([&] { Document()->SetText(text::TextChangeTypes::Custom, lines[0].Text()); });
    Document()->UndoHistory().Clear();
}

void Corvanta::UpdateDocumentIsReadOnly() {
    auto self = RefTo(this);
    bool isReadOnly = Document()->IsReadOnly();
    if (isReadOnly == IsDocumentReadOnly()) return;
    SetValue(IsDocumentReadOnlyProperty(), isReadOnly);
    EditorCommands::RaiseCanExecuteChangedForAllTextChangeCommands();
    documentIsReadOnlyChanged.Raise(*this, {});
}

void Corvanta::OnDocumentLanguageChanged(const EditorDocumentLanguageChangedEventArgs& arguments) {
    serviceManager->DetachLanguage();
    serviceManager->NotifyLanguageDetached(*arguments.oldValue);
    serviceManager->AttachLanguage(arguments.newValue);
    documentLanguageChanged.Raise(*this, arguments);
    serviceManager->NotifyLanguageAttached();
    InvalidateAllLines();
}

void Corvanta::OnDocumentParseDataChanged() {
    documentParseDataChanged.Raise(*this, {});
    RequestUserInterfaceUpdate();
}

// Changes of the text

void Corvanta::OnDocumentTextChanging(text::TextSnapshotChangingEventArgs& arguments) {
    if (!IsMultiLine() && arguments.newSnapshot && arguments.newSnapshot->Lines().Count() > 1) {
        arguments.cancel = true;
        return;
    }
    EditorSnapshotChangingEventArgs changing;
    changing.oldSnapshot = arguments.oldSnapshot;
    changing.newSnapshot = arguments.newSnapshot;
    changing.textChange = arguments.textChange;
    for (const auto& sink : serviceManager->GetServices<IEditorDocumentTextChangeEventSink>()) {
        if (changing.handled) break;
        sink->NotifyDocumentTextChanging(*this, changing);
    }
    documentTextChanging.Raise(*this, changing);
    arguments.cancel |= changing.cancel;
    if (!arguments.cancel) RecordSelection(*arguments.textChange);
}

void Corvanta::RecordSelection(text::TextChange& textChange) {
    if (textChange.PreSelectionPositionRanges() || textChange.IsUndo() || textChange.IsRedo()) return;
    auto view = base::As<EditorView>(textChange.Source().Object());
    if (!view) view = ActiveView();
    if (!view || &view->Corvanta() != this) return;
    const auto& ranges = view->Selection().Ranges();
    textChange.SetPreSelectionPositionRanges(
        ranges.IsBlock() ? text::TextPositionRange::CreateCollection(ranges.Primary(), true)
                         : text::TextPositionRange::CreateCollection(
                               std::vector<text::TextPositionRange>(ranges.begin(), ranges.end()), ranges.PrimaryIndex()));
}

void Corvanta::OnDocumentTextChanged(const text::TextSnapshotChangedEventArgs& arguments) {
    auto self = RefTo(this);
    EditorSnapshotChangedEventArgs changed{arguments.oldSnapshot, arguments.newSnapshot, arguments.textChange};
    viewManager->NotifyDocumentTextChanged(changed);
    // Whoever hears of it may give the control another document: nobody wants news of the former one then.
    auto isCurrent = [self, changedDocument = arguments.newSnapshot->Document()] {
        return self->Document() == changedDocument;
    };
    std::exception_ptr failure;
    try {
        for (const auto& sink : serviceManager->GetServices<IEditorDocumentTextChangeEventSink>()) {
            if (changed.handled || !isCurrent()) break;
            sink->NotifyDocumentTextChanged(*this, changed);
        }
        if (isCurrent()) documentTextChanged.RaiseToAll(*this, changed);
    } catch (...) {
        // Whoever has made the change hears of it, once the control has followed.
        failure = std::current_exception();
    }
    SyncTextFromDocument();
    RequestUserInterfaceUpdate();
    // Buttons may ask whether there is something to undo, which is only true once the change is through.
    for (const auto& command : {EditorCommands::Redo(), EditorCommands::Undo()}) {
        thread->Post(weak_from_this(), [command] { command->RaiseCanExecuteChanged(); });
    }
    if (failure) std::rethrow_exception(failure);
}

}  // namespace veltramond::editor
