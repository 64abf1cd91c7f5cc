#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/grids/names.h"

#include <string>
#include <string_view>

namespace veltramond::grids {

/// Finds rows by the first letters of their texts, as somebody types them. A pause of more than a second starts anew; the
/// same letter again goes to the next row.
class TextSearching {
public:
    explicit TextSearching(TreeListBox& owner);

    bool IsActive() const;
    void PerformTyping(std::u16string_view text);
    void PerformBackspace();

private:
    TreeListBox& owner;
    std::u16string prefix;
    base::Clock::Steady lastTyping;
};

}  // namespace veltramond::grids
