/*
 * Reads, writes, bounds and steps values made of one or several numbers. Components<T> takes a
 * value apart into an array and puts it together again, so the same code serves sizes, thicknesses
 * and plain numbers. Single numbers are read and written directly by NumericHelper, while
 * composite ones are split at the separator and handled piece by piece. A spin request enters
 * through ComponentPart, which works out the signed step and leaves the arithmetic to
 * ComponentHelper::Increment.
 */
#include "veltramond/editboxes/values/component_helper.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/rounding.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <type_traits>

namespace veltramond::editboxes {

namespace {

/// Without separators between digits: those between the numbers look like them.
std::u16string WriteComponent(double number, std::u16string_view format) {
    // Hides noise from floats widened to double: 0.3f arrives as 0.3000000119 and is written as
    // 0.3. Other formats set their own number of digits.
    if (format == u"G" || format == u"g") number = base::RoundHalfToEven(number * 1e4) / 1e4;
    auto text = DoubleHelper::ConvertToString(number, format);
    const auto& group = base::Culture::Current().Numbers().groupSeparator;
    // The check for an empty separator is vital: an empty string is found at once each time, and
    // the loop would not end.
    for (size_t place; !group.empty() && (place = text.find(group)) != text.npos;) text.erase(place, group.size());
    return text;
}

std::vector<std::u16string_view> SplitComponents(std::u16string_view text) {
    // Only the first character splits, so with ", " as the separator both "1,2" and "1, 2" work;
    // trimming removes the space. The pieces are views into the caller's text and must not outlive
    // it.
    auto separator = NumberHelper::PartSeparator().substr(0, 1);
    std::vector<std::u16string_view> pieces;
    // With <= a separator at the very end yields one more, empty piece, and empty text yields one
    // as well. The result thus has at least one piece, which TryConvertFromString needs for its
    // call to back().
    for (size_t start = 0; start <= text.size();) {
        size_t end = std::min(text.find(separator, start), text.size());
        pieces.push_back(base::Trim(text.substr(start, end - start)));
        start = end + 1;
    }
    return pieces;
}

/// Which piece of the text stands for which component. Empty when there are too many or too few.
template <class T>
std::vector<int> PlacesOf(int pieceCount) {
    constexpr int Count = Components<T>::Count;
    if (pieceCount == Count) return Count == 2 ? std::vector{0, 1} : std::vector{0, 1, 2, 3};
    // Width and height; the place is 0
    if (std::is_same_v<T, Rect>) return pieceCount == 2 ? std::vector{-1, -1, 0, 1} : std::vector<int>();
    // One number stands for all components: "4" as a thickness is 4, 4, 4, 4. A rectangle has
    // already returned above, so it does not accept this.
    if (pieceCount == 1) return std::vector(Count, 0);
    // Two numbers alternate: "1, 2" becomes 1, 2, 1, 2.
    if (std::is_same_v<T, platform::Thickness> && pieceCount == 2) return {0, 1, 0, 1};
    return {};
}

}  // namespace

template <class T>
std::optional<T> ComponentHelper<T>::TryConvertFromString(std::u16string_view text, std::u16string_view format,
                                                          const std::optional<T>& known) {
    if constexpr (!IsComposite) {
        return NumericHelper<T>::TryConvertFromString(text, format);
    } else {
        auto pieces = SplitComponents(text);
        // A separator at the end of "4," or "1, 2," ends nothing.
        if (pieces.back().empty() && static_cast<int>(pieces.size()) != Numbers::Count) pieces.pop_back();
        // Catches "," for a type of four numbers: one of its two empty pieces is dropped and the
        // other would be read as zero everywhere. Empty text has no pieces left at this point and
        // fails through the empty places instead.
        bool isBlank = pieces.size() == 1 && pieces[0].empty();
        auto places = PlacesOf<T>(static_cast<int>(pieces.size()));
        if (places.empty() || isBlank) return std::nullopt;
        std::array<double, Numbers::Count> numbers{};
        for (int i = 0; i < Numbers::Count; ++i) {
            // Skipped components keep the 0 they started with: "1,,3,4" has 0 in second place, and
            // a rectangle given as "3, 4" lies at 0, 0.
            if (places[i] < 0 || pieces[places[i]].empty()) continue;
            auto piece = pieces[places[i]];
            auto number = DoubleHelper::TryConvertFromString(piece, format);
            if (!number) return std::nullopt;
            // If the known number 1.23456 is shown as "1.2346" and that piece is unchanged,
            // 1.23456 is kept. The comparison goes by component, so a single "4" is checked
            // against each known number in turn.
            numbers[i] = known && piece == WriteComponent(Numbers::Of(*known)[i], format) ? Numbers::Of(*known)[i] : *number;
        }
        try {
            return Numbers::Make(numbers);
        } catch (const base::ArgumentException&) {
            return std::nullopt;  // there is no such size or radius
        }
    }
}

template <class T>
std::u16string ComponentHelper<T>::ConvertToString(const T& value, std::u16string_view format) {
    if constexpr (!IsComposite) {
        return NumericHelper<T>::ConvertToString(value, format);
    } else {
        std::u16string text;
        for (double number : Numbers::Of(value)) {
            if (!text.empty()) text += NumberHelper::PartSeparator();
            text += WriteComponent(number, format);
        }
        return text;
    }
}

template <class T>
PartList ComponentHelper<T>::GenerateParts(std::u16string_view format) {
    PartList parts;
    for (int i = 0; i < Numbers::Count; ++i) {
        // The literal is the same separator that ConvertToString writes, so the parts line up with
        // the text.
        if (i > 0) parts.push_back(std::make_unique<LiteralPart>(NumberHelper::PartSeparator()));
        auto part = std::make_unique<ComponentPart<T>>(i);
        part->SetFormat(NumberHelper::GetResolvedFormat(format, NumericHelper<Number>::DefaultFormat));
        parts.push_back(std::move(part));
    }
    return parts;
}

template <class T>
T ComponentHelper<T>::Range(const T& value, const T& minimum, const T& maximum, const NumberRules& rules) {
    auto numbers = Numbers::Of(value);
    for (int i = 0; i < Numbers::Count; ++i) {
        // Each number is held to the matching number of the bounds, so one that is out of range
        // does not disturb the others.
        numbers[i] = NumericHelper<Number>::Range(numbers[i], Numbers::Of(minimum)[i], Numbers::Of(maximum)[i], rules);
    }
    return Numbers::Make(numbers);
}

template <class T>
bool ComponentHelper<T>::AreEqual(const T& left, const T& right) {
    return std::ranges::equal(Numbers::Of(left), Numbers::Of(right),
                              [](Number a, Number b) { return a == b || (a != a && b != b); });
}

template <class T>
T ComponentHelper<T>::Increment(const T& value, int component, Number delta,
                                const IncrementalChangeRequest<std::optional<T>>& request) {
    auto numbers = Numbers::Of(value);
    // Lengths never become negative, whatever the bounds say.
    constexpr bool IsPlace = std::is_same_v<T, Point> || std::is_same_v<T, Rect>;
    // Both numbers of a point and the first two of a rectangle are positions and may be negative,
    // as may single numbers. The rest are lengths.
    bool isLength = IsComposite && !(IsPlace && component < 2);
    auto bound = [&](const std::optional<T>& limit, Number fallback) {
        return limit ? Numbers::Of(*limit)[component] : fallback;
    };
    Number minimum = bound(request.minimum, isLength ? 0 : NumericHelper<Number>::DefaultMinimum);
    Number maximum = bound(request.maximum, NumericHelper<Number>::DefaultMaximum);
    Number& number = numbers[component];
    number = NumericHelper<Number>::Increment(number, delta, minimum, maximum, request.spinWrapping,
                                              request.roundingDecimalPlace);
    // A minimum given in the request replaces the fallback of 0 and may itself be negative: with
    // -10, stepping 1 down by 5 gives -4, which becomes 0 here. NaN fails the comparison and
    // passes through.
    if (isLength && number < 0) number = 0;
    return Numbers::Make(numbers);
}

template <class T>
std::optional<int> ComponentPart<T>::TryParseText(const PartList&, std::u16string_view text, int startOffset,
                                                  const base::Culture&) const {
    size_t end = text.size();
    // Without a further separator, find returns npos and the minimum is the end of the text. In
    // "1.5, 2" the first part ends at 3; the second starts at 5, after the literal, and ends at 6.
    // A part without characters is no match.
    if (ComponentHelper<T>::IsComposite) end = std::min(end, text.find(NumberHelper::PartSeparator()[0], startOffset));
    return static_cast<int>(end) > startOffset ? std::optional(static_cast<int>(end)) : std::nullopt;
}

template <class T>
bool ComponentPart<T>::ApplyIncrementalChange(IncrementalChangeRequest<std::optional<T>>& request) const {
    if (!request.value || request.kind == IncrementalChangeRequestKind::None) return false;
    using Number = typename Components<T>::Number;
    const auto& change = IsMultiple(request.kind) ? request.largeChange : request.smallChange;
    // A change given in the request has its own step for each component; otherwise a large step is
    // 5 and a small one 1.
    Number step = change ? Components<T>::Of(*change)[component] : static_cast<Number>(IsMultiple(request.kind) ? 5 : 1);
    if (!IsIncrease(request.kind)) {
        // The lowest whole number has no counterpart.
        bool hasNone = !NumericHelper<Number>::IsFloating && step == NumericHelper<Number>::DefaultMinimum;
        // For int16_t, negating -32768 would need 32768, so the step becomes 32767, one less than
        // asked.
        step = hasNone ? NumericHelper<Number>::DefaultMaximum : static_cast<Number>(-step);
    }
    if (step == 0) return false;
    T former = *request.value;
    request.value = ComponentHelper<T>::Increment(former, component, step, request);
    return !(*request.value == former);
}

template <class... Types>
static Value ZeroOf(const Type& type) {
    // Stays null if the type is not among those listed. The fold compares the type with each entry
    // and fills in the zero of the one that matches.
    Value zero;
    ((type == base::TypeOf<Types>() ? void(zero = Uniform<Types>(0)) : void()), ...);
    return zero;
}

Value EmptyAsZeroConverter::Convert(const Value& value, const Type& targetType, const Value&, std::u16string_view) {
    // Only null is replaced, and the target type decides which zero it becomes.
    if (!value.IsNull()) return value;
    return ZeroOf<double, float, int16_t, int32_t, int64_t, Point, Size, Rect, platform::Thickness, platform::CornerRadius>(
        targetType);
}

// The method bodies are in this file and the header declares these instances extern, so a new type
// must be added to both lists or its users will not link. ComponentPart needs no lines of its own,
// because GenerateParts creates the parts here.
template class ComponentHelper<double>;
template class ComponentHelper<float>;
template class ComponentHelper<int16_t>;
template class ComponentHelper<int32_t>;
template class ComponentHelper<int64_t>;
template class ComponentHelper<Point>;
template class ComponentHelper<Size>;
template class ComponentHelper<Rect>;
template class ComponentHelper<platform::Thickness>;
template class ComponentHelper<platform::CornerRadius>;

}  // namespace veltramond::editboxes
