#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/grids/names.h"
#include "veltramond/platform/properties/property.h"

#include <string>
#include <vector>

namespace veltramond::grids {

class CategoryEditor;
class DataModelBase;
class PropertyModelHost;
class RootModel;

/// What comes first where several models stand side by side.
enum class DataModelSortImportance {
    BeforeCategory = 0,
    Category = 1,
    AfterCategory = 2,
    BeforeCategoryEditor = 3,
    CategoryEditor = 4,
    AfterCategoryEditor = 5,
    BeforeProperty = 6,
    Property = 7,
    AfterProperty = 8,
};

/// Orders the models of one level: by importance, by their own order, "[9]" before "[10]", then by name.
class DataModelSortComparer : public Object {
    CLASS(DataModelSortComparer, Object)
public:
    bool canSortByImportance = true;
    bool canSortByOrder = true;
    bool canSortByIndex = true;
    bool canSortByDisplayName = true;

    /// Negative, zero or positive.
    virtual int Compare(const DataModelBase& left, const DataModelBase& right) const;
    std::vector<Ref<DataModelBase>> Sort(std::vector<Ref<DataModelBase>> models) const;

protected:
    virtual int CompareDisplayName(const std::u16string& left, const std::u16string& right) const;
};

/// The models below another one, which they know as their parent.
class DataModelCollection : public base::ObservableCollection<Ref<DataModelBase>> {
    CLASS(DataModelCollection, base::ObservableCollection<Ref<DataModelBase>>)
public:
    explicit DataModelCollection(DataModelBase& owner) : owner(owner) {}
    /// Null when there is none of that name.
    Ref<DataModelBase> Find(std::u16string_view name) const;
    /// All at once, as one change.
    void Assign(std::vector<Ref<DataModelBase>> models);

protected:
    void InsertItem(int index, Ref<DataModelBase> item) override;
    void SetItem(int index, Ref<DataModelBase> item) override;
    void RemoveItem(int index) override;
    void ClearItems() override;

private:
    void Join(DataModelBase& model);
    void Leave(DataModelBase& model);
    DataModelBase& owner;
};

/// One row of a property grid, apart from how it looks. Owns what stands below it.
class DataModelBase : public platform::DependencyObject, public base::INotifyPropertyChanged {
    CLASS(DataModelBase, platform::DependencyObject)
public:
    base::INotifyPropertyChanged::Event& PropertyChanged() override { return propertyChanged; }
    virtual std::u16string Name() const = 0;
    virtual std::u16string DisplayName() const { return Name(); }
    virtual std::u16string Description() const { return {}; }
    virtual DataModelSortImportance SortImportance() const { return DataModelSortImportance::Property; }
    virtual int SortOrder() const { return 0; }
    virtual bool IsModified() const { return false; }
    /// Whatever somebody wants to keep with it.
    virtual Value Tag() const { return tag; }
    virtual void SetTag(Value value) { SetProperty(tag, std::move(value), u"Tag"); }

    PROPERTY(bool, IsExpanded)
    PROPERTY(bool, IsSelected)
    /// Whether the children are those that belong here now.
    bool IsInitialized() const { return isInitialized; }
    void SetIsInitialized(bool value) { isInitialized = value; }

    const Ref<DataModelCollection>& Children();
    /// The order of the children; null for that of the grid.
    PROPERTY(Ref<const DataModelSortComparer>, SortComparer)
    Ref<DataModelBase> Parent() const { return parent.lock(); }
    /// The model of the top level above this one, or the model itself.
    Ref<DataModelBase> TopLevelAncestor();
    /// The grid that shows it; null outside.
    Ref<PropertyModelHost> Host() const;
    /// Whether others stand in its place now. Its row may still be there for a moment, with an edited text.
    bool HasLeft() const { return hasLeft; }

protected:
    ~DataModelBase() override;
    virtual void NotifyPropertyChanged(std::u16string_view name) {
        propertyChanged.RaiseToAll(*this, base::PropertyChangedEventArgs{std::u16string(name)});
    }
    /// Stores a new value and tells of it; answers whether it was another one.
    template <class T>
    bool SetProperty(T& field, std::type_identity_t<T> value, std::u16string_view name) {
        if (field == value) return false;
        field = std::move(value);
        NotifyPropertyChanged(name);
        return true;
    }
    void TellOfChange(const platform::PropertyChange& change) { NotifyPropertyChanged(change.property.Name()); }
    /// The root knows it.
    virtual Ref<PropertyModelHost> OwnHost() const { return nullptr; }

private:
    friend class DataModelCollection;

    void OnSortComparerChanged();

    base::INotifyPropertyChanged::Event propertyChanged;
    Ref<DataModelCollection> children;
    WeakRef<DataModelBase> parent;
    Value tag;
    bool hasLeft = false;
    bool isInitialized = false;
};

class CategoryModel : public DataModelBase {
    CLASS(CategoryModel, DataModelBase)
public:
    explicit CategoryModel(std::u16string name) : name(name), displayName(std::move(name)) {}
    std::u16string Name() const override { return name; }
    std::u16string DisplayName() const override { return displayName; }
    void SetDisplayName(std::u16string value) { SetProperty(displayName, std::move(value), u"DisplayName"); }
    std::u16string Description() const override { return description; }
    void SetDescription(std::u16string value) { SetProperty(description, std::move(value), u"Description"); }
    DataModelSortImportance SortImportance() const override { return DataModelSortImportance::Category; }
    int SortOrder() const override { return sortOrder; }
    void SetSortOrder(int value) { sortOrder = value; }

private:
    std::u16string name, displayName, description;
    int sortOrder = 0;
};

/// Stands for several properties that are edited together.
class CategoryEditorModel : public DataModelBase {
    CLASS(CategoryEditorModel, DataModelBase)
public:
    explicit CategoryEditorModel(Ref<const grids::CategoryEditor> categoryEditor);
    const Ref<const grids::CategoryEditor>& CategoryEditor() const { return categoryEditor; }
    std::u16string Name() const override { return DisplayName(); }
    std::u16string DisplayName() const override;
    std::u16string Description() const override;
    DataModelSortImportance SortImportance() const override { return DataModelSortImportance::CategoryEditor; }

private:
    Ref<const grids::CategoryEditor> categoryEditor;
};

}  // namespace veltramond::grids

ENUMERATION(veltramond::grids::DataModelSortImportance, u"DataModelSortImportance", {u"BeforeCategory", 0}, {u"Category", 1},
            {u"AfterCategory", 2}, {u"BeforeCategoryEditor", 3}, {u"CategoryEditor", 4}, {u"AfterCategoryEditor", 5},
            {u"BeforeProperty", 6}, {u"Property", 7}, {u"AfterProperty", 8})
