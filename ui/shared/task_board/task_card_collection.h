#pragma once

#include "base/observable_collection.h"

namespace veltramond::ui {

/// A list that takes the cards of other columns. What it refuses is an exception.
class ITaskCardReceiver {
public:
    virtual ~ITaskCardReceiver() = default;
    virtual void InsertCard(int index, const base::Value& item) = 0;
};

/// The cards of a column as data. The user may drag them into the lists of other columns.
template <class T>
class TaskCardCollection : public base::ObservableCollection<T>, public ITaskCardReceiver {
    CLASS(TaskCardCollection, base::ObservableCollection<T>)
public:
    using base::ObservableCollection<T>::ObservableCollection;

    void InsertCard(int index, const base::Value& item) override { this->Insert(index, item.As<T>()); }
};

}  // namespace veltramond::ui
