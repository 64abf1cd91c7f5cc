/*
 * Keeps the tree of rows of a property grid and the order within it. The comparer weighs
 * importance, order, index and display name in turn, as far as its switches allow. A child
 * collection sets and clears the parent link of its models as they come and go, and models follow
 * those links upwards to find their host or top level ancestor. A new comparer sorts the existing
 * children again; inserting a model does not sort.
 */
#include "veltramond/grids/properties/data_model.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/grids/properties/property_editor.h"

#include <algorithm>

namespace veltramond::grids {

using platform::Affects;

DEFINE_PROPERTY(DataModelBase, IsExpanded, false, Affects::Nothing, &DataModelBase::TellOfChange)
DEFINE_PROPERTY(DataModelBase, IsSelected, false, Affects::Nothing, &DataModelBase::TellOfChange)
DEFINE_PROPERTY(DataModelBase, SortComparer, nullptr, Affects::Nothing, &DataModelBase::OnSortComparerChanged)

// --- Order

static std::optional<int> IndexIn(const std::u16string& name) {
    // "[12]" gives 12. "[]" is too short to hold a digit, and a name without both brackets is no
    // index.
    if (name.size() < 3 || name.front() != u'[' || name.back() != u']') return std::nullopt;
    auto digits = std::u16string_view(name).substr(1, name.size() - 2);
    return base::ParseInteger<int32_t>(digits, base::NumberStyles::None, base::Culture::Invariant());
}

int DataModelSortComparer::Compare(const DataModelBase& left, const DataModelBase& right) const {
    auto compare = [](auto a, auto b) { return a < b ? -1 : b < a ? 1 : 0; };
    int result = canSortByImportance ? compare(left.SortImportance(), right.SortImportance()) : 0;
    if (result == 0 && canSortByOrder) result = compare(left.SortOrder(), right.SortOrder());
    if (result != 0) return result;
    auto leftName = left.DisplayName();
    auto rightName = right.DisplayName();
    if (canSortByIndex) {
        // All indexes come first, or names between them would make a circle.
        auto leftIndex = IndexIn(leftName);
        auto rightIndex = IndexIn(rightName);
        // Compared as numbers, "[2]" comes before "[10]"; as text it would come after it.
        if (leftIndex && rightIndex) return compare(*leftIndex, *rightIndex);
        if (leftIndex || rightIndex) return leftIndex ? -1 : 1;
    }
    return canSortByDisplayName ? CompareDisplayName(leftName, rightName) : 0;
}

int DataModelSortComparer::CompareDisplayName(const std::u16string& left, const std::u16string& right) const {
    return base::CompareText(left, right, base::StringComparison::CurrentCulture);
}

std::vector<Ref<DataModelBase>> DataModelSortComparer::Sort(std::vector<Ref<DataModelBase>> models) const {
    // Stable, so models that compare as equal keep their order, as all do when every switch is
    // off.
    std::ranges::stable_sort(models, [this](const auto& left, const auto& right) { return Compare(*left, *right) < 0; });
    return models;
}

// --- Children

Ref<DataModelBase> DataModelCollection::Find(std::u16string_view name) const {
    auto found = std::ranges::find_if(*this, [&](const auto& model) { return model->Name() == name; });
    return found == end() ? nullptr : *found;
}

void DataModelCollection::Leave(DataModelBase& model) {
    // A model that another collection has taken over in the meantime keeps its new parent.
    if (model.Parent().get() != &owner) return;
    model.parent.reset();
    model.hasLeft = true;
}

void DataModelCollection::Join(DataModelBase& model) {
    // Needs an owner that is already held by a shared pointer, so no child can join while the
    // owner is still being constructed.
    model.parent = std::static_pointer_cast<DataModelBase>(owner.shared_from_this());
    model.hasLeft = false;
}

void DataModelCollection::Assign(std::vector<Ref<DataModelBase>> models) {
    if (models.empty() && Count() == 0) return;
    // All leave before any join. A model in both the old and the new list thus ends up with its
    // parent set.
    for (const auto& model : *this) Leave(*model);
    for (const auto& model : models) Join(*model);
    // Holds the former models until the end of the method, so they outlive the notification even
    // if nobody else refers to them.
    auto former = std::exchange(Items(), std::move(models));
    Notify(true, {});
}

void DataModelCollection::InsertItem(int index, Ref<DataModelBase> item) {
    Join(*item);
    ObservableCollection::InsertItem(index, std::move(item));
}

void DataModelCollection::SetItem(int index, Ref<DataModelBase> item) {
    // In this order, putting a model in the place it already has leaves it joined.
    Leave(*(*this)[index]);
    Join(*item);
    ObservableCollection::SetItem(index, std::move(item));
}

void DataModelCollection::RemoveItem(int index) {
    Leave(*(*this)[index]);
    ObservableCollection::RemoveItem(index);
}

void DataModelCollection::ClearItems() {
    for (const auto& model : *this) Leave(*model);
    ObservableCollection::ClearItems();
}

// --- Models

DataModelBase::~DataModelBase() = default;

const Ref<DataModelCollection>& DataModelBase::Children() {
    if (!children) children = Make<DataModelCollection>(*this);
    return children;
}

void DataModelBase::OnSortComparerChanged() {
    NotifyPropertyChanged(u"SortComparer");
    // Without a comparer the children stay in their present order. Those never asked for are not
    // created just to be sorted.
    if (SortComparer() && children) children->Assign(SortComparer()->Sort({children->begin(), children->end()}));
}

Ref<DataModelBase> DataModelBase::TopLevelAncestor() {
    auto model = RefTo(this);
    // Stops below the nearest ancestor with a host of its own. Without such an ancestor, it ends
    // at the root, which is the model itself if it has no parent.
    for (auto above = Parent(); above && !above->OwnHost(); above = above->Parent()) model = above;
    return model;
}

Ref<PropertyModelHost> DataModelBase::Host() const {
    if (auto host = OwnHost()) return host;
    for (auto above = Parent(); above; above = above->Parent()) {
        if (auto host = above->OwnHost()) return host;
    }
    return nullptr;
}

CategoryEditorModel::CategoryEditorModel(Ref<const grids::CategoryEditor> categoryEditor)
    : categoryEditor(std::move(categoryEditor)) {
    // The parameter of the same name has been moved from, so the check must look at the member.
    if (!this->categoryEditor) throw base::ArgumentNullException(u"categoryEditor");
}

std::u16string CategoryEditorModel::DisplayName() const {
    return categoryEditor->DisplayName();
}

std::u16string CategoryEditorModel::Description() const {
    return categoryEditor->Description();
}

}  // namespace veltramond::grids
