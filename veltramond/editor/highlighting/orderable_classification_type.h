#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/classification_type.h"

#include <vector>

namespace veltramond::editor {

/// A classification type with a fixed place among others.
class OrderableClassificationType final : public text::ClassificationType, public text::IOrderable {
    CLASS(OrderableClassificationType, text::ClassificationType)
public:
    OrderableClassificationType(std::u16string key, std::u16string description, std::vector<text::Ordering> orderings)
        : ClassificationType(std::move(key), std::move(description)), orderings(std::move(orderings)) {}

    const std::vector<text::Ordering>& Orderings() const override { return orderings; }

private:
    std::vector<text::Ordering> orderings;
};

}  // namespace veltramond::editor
