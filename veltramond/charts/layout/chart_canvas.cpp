/*
 * Brings a layer's children in line with a list, touching nothing in their common beginning.
 */
#include "veltramond/charts/layout/chart_canvas.h"

#include <algorithm>

namespace veltramond::charts {

void ChartCanvas::Show(const std::vector<Ref<platform::UIElement>>& elements) {
    auto shown = Children();
    // From a, b, c to a, c only a stays; c is added again.
    int same = static_cast<int>(std::ranges::mismatch(shown, elements).in1 - shown.begin());
    while (shown.Count() > same) shown.RemoveAt(shown.Count() - 1);
    for (size_t i = same; i < elements.size(); ++i) shown.Add(elements[i]);
}

}  // namespace veltramond::charts
