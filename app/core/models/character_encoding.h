#pragma once

#include "veltramond/base/type.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::base {
class Encoding;
}

namespace veltramond::app {

/// How a file stores text, as the user chooses it. The first of all is "Auto", which finds out by itself. A small value that
/// stands for a row of a fixed table.
class CharacterEncoding {
public:
    /// "Auto".
    CharacterEncoding();
    /// "Auto" first, then all others as the user's language sorts them.
    static const std::vector<CharacterEncoding>& All();
    /// "Auto" when there is none.
    static CharacterEncoding FromName(std::u16string_view name);
    /// The one under which the user knows the encoding of a file.
    static CharacterEncoding Of(const base::Encoding& encoding);

    /// How settings store it. Empty for "Auto".
    std::u16string_view Name() const;
    std::u16string_view DisplayName() const;
    std::u16string_view Description() const;
    /// Such as "Codepage 1252".
    std::u16string CodePageDescription() const;
    int CodePage() const;
    bool IsAutoDetectOrUnicode() const;
    /// Null for "Auto", and for an encoding that this machine cannot convert.
    const base::Encoding* GetEncoding() const;

    bool operator==(const CharacterEncoding&) const = default;

private:
    struct Row;
    static const Row Rows[];

    explicit CharacterEncoding(const Row& row) : row(&row) {}
    const Row* row;
};

}  // namespace veltramond::app

VALUE_TYPE(veltramond::app::CharacterEncoding, u"CharacterEncoding")
