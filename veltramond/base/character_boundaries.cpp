#include "veltramond/base/character_boundaries.h"

#include <algorithm>
#include <memory>
#include <unicode/ubrk.h>

namespace veltramond::base {
namespace {

struct CloseIterator {
    void operator()(UBreakIterator* iterator) const { ubrk_close(iterator); }
};

/// Set to the text, which must live until the next call on this thread. Null when ICU lacks its data.
UBreakIterator* Characters(std::u16string_view text) {
    thread_local const std::unique_ptr<UBreakIterator, CloseIterator> iterator([] {
        UErrorCode status = U_ZERO_ERROR;
        return ubrk_open(UBRK_CHARACTER, "", nullptr, 0, &status);
    }());
    UErrorCode status = U_ZERO_ERROR;
    if (iterator) ubrk_setText(iterator.get(), text.data(), static_cast<int32_t>(text.size()), &status);
    return U_SUCCESS(status) ? iterator.get() : nullptr;
}

}  // namespace

int32_t NextCharacter(std::u16string_view text, int32_t place) {
    auto length = static_cast<int32_t>(text.size());
    if (place >= length) return length;
    auto* characters = Characters(text);
    int32_t next = characters ? ubrk_following(characters, place) : place + 1;
    return next == UBRK_DONE ? length : next;
}

int32_t PreviousCharacter(std::u16string_view text, int32_t place) {
    if (place <= 0) return 0;
    auto* characters = Characters(text);
    return characters ? std::max(0, ubrk_preceding(characters, place)) : place - 1;
}

int32_t CharacterStart(std::u16string_view text, int32_t place) {
    place = std::clamp(place, 0, static_cast<int32_t>(text.size()));
    auto* characters = Characters(text);
    // After a no the iterator stands at the next boundary.
    return !characters || ubrk_isBoundary(characters, place) ? place : std::max(0, ubrk_previous(characters));
}

}  // namespace veltramond::base
