/*
 * Carries a popup session through opening and closing, and finds where its popup belongs. Open
 * joins the control's session list before it announces the session, and Close leaves the list
 * before it announces the end. Handlers that run on the way may close the session or open it
 * again, so both ask for isOpen anew after such calls. The placement carries the range from the
 * time of opening over to the snapshot that the view shows now.
 */
#include "veltramond/editor/popups/vessimar_session.h"

#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/text_view_line.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <algorithm>
#include <exception>
#include <utility>

namespace veltramond::editor {

void VessimarSessionBase::Open(EditorView& newView, const text::TextRange& textRange) {
    if (isOpen) throw base::InvalidOperationException(SR::GetString(SRName::ExSessionAlreadyOpen));
    if (!CanOpenForReadOnlyTextRanges() && newView.Corvanta().Document()->IsTextRangeReadOnly(textRange)) return;
    // Holds the session while handlers run that may let go of it.
    auto self = RefTo(this);
    view = std::static_pointer_cast<EditorView>(newView.shared_from_this());
    snapshotRange = {newView.CurrentSnapshot(), textRange};
    // Set before the session joins the list: Close does nothing to a session that is not open, so
    // a handler could not close it otherwise.
    isOpen = true;
    try {
        newView.Corvanta().Vessimar().Sessions().Add(self);
        // Joining may have closed it already, and then it is not announced as open.
        if (isOpen) OnOpened();
    } catch (...) {
        Close(true);
        throw;
    }
}

void VessimarSessionBase::Close(bool cancelled) {
    if (!isOpen) return;
    auto self = RefTo(this);
    auto openIn = View();
    std::exception_ptr failure;
    try {
        // Whoever hears that it leaves the list may close it as well.
        if (openIn && !openIn->Corvanta().Vessimar().Sessions().Remove(self)) return;
    } catch (...) {
        // It closes, whatever they make of it.
        failure = std::current_exception();
    }
    // False before the handlers are told, so that one of them can call Open without the exception
    // for open sessions.
    isOpen = false;
    OnClosed({.cancel = cancelled});
    bool isOpenAgain = isOpen;  // by whoever was told
    // A session that was opened again has a new view and range, which must stay.
    if (!isOpenAgain) {
        snapshotRange = {};
        view.reset();
    }
    if (failure) std::rethrow_exception(failure);
}

void VessimarSessionBase::OnOpened() {
    opened.Raise(*this, {});
}

void VessimarSessionBase::OnClosed(const ui::CancelableEventArgs& arguments) {
    closed.Raise(*this, arguments);
}

void VessimarSessionBase::OnPropertyChanged(std::u16string_view name) {
    propertyChanged.Raise(*this, {std::u16string(name)});
}

/// Empty when the character is out of view.
static Rect PlaceOf(EditorView& view, int32_t offset) {
    auto line = view.GetViewLine(offset);
    if (!line || line->Visibility() == TextViewLineVisibility::Hidden) return Rect::Empty;
    auto bounds = line->GetCharacterBounds(offset);
    return bounds.IsEmpty() || !bounds.IsYValid() ? Rect::Empty : view.TransformFromTextArea(bounds.rect);
}

Rect VessimarSessionBase::GetTextRangeBasedPlacementRectangle(bool adjustAroundCaretLine) const {
    auto shownIn = View();
    if (!isOpen || !shownIn) return Rect::Empty;
    // The view may show another text by now.
    if (!snapshotRange.Snapshot()->Version()->IsOfSameDocument(*shownIn->CurrentSnapshot()->Version())) return Rect::Empty;
    auto range = snapshotRange.TranslateTo(shownIn->CurrentSnapshot(), text::TextRangeTrackingModes::ExpandLastEdge);
    if (range.IsDeleted()) return Rect::Empty;
    Rect first = PlaceOf(*shownIn, range.StartOffset());
    // The end is exclusive, so the last character is one before it. An empty range at 5 takes
    // max(5, 4) and stays at 5.
    Rect last = PlaceOf(*shownIn, std::max(range.StartOffset(), range.EndOffset() - 1));
    Rect place = first.IsEmpty() ? last : first;
    // Spans from the first character to the last: x 10 and a right edge of 60 make a width of 50.
    // Where the last one ends further left, on a lower line, the width is 0.
    if (!first.IsEmpty() && !last.IsEmpty()) {
        place.width = std::max(0.0, last.Right() - first.x);
        place.height = std::max(0.0, last.Bottom() - first.y);
    }
    if (!adjustAroundCaretLine || place.IsEmpty()) return place;
    Rect caret = PlaceOf(*shownIn, shownIn->Selection().EndOffset());
    if (!caret.IsEmpty()) {
        place.y = caret.y;
        place.height = caret.height;
    }
    return place;
}

}  // namespace veltramond::editor
