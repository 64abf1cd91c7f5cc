#pragma once

#include "veltramond/charts/names.h"

#include <vector>

namespace veltramond::charts {

/// Elements that serve from one layout to the next: making and styling thousands anew takes longer than moving them.
template <class T>
class ElementPool {
public:
    /// Another layout begins.
    void Restart() { used = 0; }
    /// One that was not given out since then. It still has whatever it had.
    const Ref<T>& Next() {
        if (used == elements.size()) elements.push_back(Make<T>());
        return elements[used++];
    }
    /// Lets go of those that nobody needs any more.
    void Trim() { elements.resize(used); }

private:
    std::vector<Ref<T>> elements;
    size_t used = 0;
};

}  // namespace veltramond::charts
