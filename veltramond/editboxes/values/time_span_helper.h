#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/editboxes/parts/incremental_change.h"
#include "veltramond/editboxes/parts/part.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::editboxes {

enum class TimeSpanField { Days, Hours, Minutes, Seconds, Milliseconds };

/// A time span by its parts. The sign belongs to all of them.
struct TimeSpanFields {
    explicit TimeSpanFields(base::TimeSpan value);

    int64_t Get(TimeSpanField field) const;
    /// Milliseconds keep what is smaller than they.
    void Set(TimeSpanField field, int64_t number);
    /// None when it would be longer than any.
    std::optional<base::TimeSpan> ToTimeSpan() const;
    static int64_t HighestOf(TimeSpanField field);

    bool isNegative;
    /// Days, hours, minutes, seconds, and the rest in steps of 100 nanoseconds.
    std::array<int64_t, 5> numbers;
};

/// Formats, reads and steps time spans. Formats are letters for the usual forms, or patterns:
///
///     d h hh m mm s ss   numbers, with at least so many digits
///     f ff fff           the first digits of the fraction; F FF FFF without zeros at the end
///     + -                the sign of a negative span
///     [d.] [.F]          days or a fraction, with their separator, unless they are zero
class TimeSpanHelper {
public:
    static constexpr std::u16string_view DefaultFormat = u"g";
    static const base::TimeSpan DefaultSmallChange;
    static const base::TimeSpan DefaultLargeChange;

    /// A single letter without a meaning is a FormatException.
    static std::u16string GetResolvedFormat(std::u16string_view format);
    static bool IsFormat(const Value& format);
    static PartList GenerateParts(std::u16string_view resolvedFormat);
    static std::u16string ConvertToString(base::TimeSpan value, std::u16string_view resolvedFormat);
    /// Fewer numbers than the format has begin with its hours, or the largest unit below. What the format does not show
    /// stays as it is known.
    static std::optional<base::TimeSpan> TryConvertFromString(std::u16string_view text, std::u16string_view resolvedFormat,
                                                              const std::optional<base::TimeSpan>& known);

    static base::TimeSpan Range(base::TimeSpan value, base::TimeSpan minimum, base::TimeSpan maximum);
    /// A negative span grows away from zero in the same way as a positive one.
    static base::TimeSpan Increment(base::TimeSpan value, TimeSpanField field, int64_t amount, base::TimeSpan minimum,
                                    base::TimeSpan maximum, SpinWrapping wrapping);
};

class TimeSpanSignPart : public PartBase {
public:
    bool IsOptional() const override { return true; }
    std::optional<int> TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                    const base::Culture& culture) const override;
};

class TimeSpanPart : public PartBase, public ISpinnablePart<std::optional<base::TimeSpan>> {
public:
    TimeSpanPart(TimeSpanField field, std::u16string_view token, bool isOptional);

    TimeSpanField Field() const { return field; }
    bool IsOptional() const override { return isOptional; }
    /// Empty for a fraction of which nothing is left.
    std::u16string Format(const TimeSpanFields& value) const;
    std::optional<int> TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                    const base::Culture& culture) const override;
    bool ApplyIncrementalChange(IncrementalChangeRequest<std::optional<base::TimeSpan>>& request) const override;

private:
    TimeSpanField field;
    size_t digitCount;
    bool isTrimmed;
    bool isOptional;
};

}  // namespace veltramond::editboxes
