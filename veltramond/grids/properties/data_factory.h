#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/ui/data/property_descriptor.h"

#include <string>
#include <vector>

namespace veltramond::grids {

class CategoryEditor;
class CategoryEditorModel;
class CategoryModel;
class DataModelBase;
class DataModelSortComparer;
class PropertyModelBase;

/// Whether lists can be opened: not at all, or with what their items allow.
enum class CollectionPropertyDisplayMode { Default = 0, Expandable = 1, EditableInline = 2 };
/// Which values open up: those whose converter says so, none, also those with the plain converter, or all.
enum class PropertyExpandability { Default = 0, None = 1, ForceSimple = 2, ForceAlways = 3 };

/// What a grid wants to know about some objects.
struct DataFactoryRequest {
    std::vector<Value> dataObjects;
    /// The property whose value they are; null at the top.
    Ref<PropertyModelBase> parent;

    bool isCategorized = true;
    bool areNestedCategoriesSupported = false;
    bool areCategoriesAutoExpanded = true;
    bool arePropertiesAutoExpanded = false;
    bool areInheritedPropertiesBrowsable = true;
    bool areReadOnlyPropertiesBrowsable = true;
    bool isHostReadOnly = false;
    std::u16string miscCategoryName = u"Misc";
    /// Properties that lack one of these are left out.
    std::vector<Value> browsableAttributes;
    std::vector<Ref<const CategoryEditor>> categoryEditors;
    /// More for the top level.
    std::vector<Ref<PropertyModelBase>> properties;
    CollectionPropertyDisplayMode collectionPropertyDisplayMode = CollectionPropertyDisplayMode::Default;
    PropertyExpandability propertyExpandability = PropertyExpandability::Default;
    Ref<const DataModelSortComparer> sortComparer;
    /// The grid that asks.
    Value source;
    /// For the factory itself.
    mutable Value tag;
};

/// Makes the rows of one level: the properties of the objects, merged where there are several, in categories and in order.
class DataFactoryBase : public Object {
    CLASS(DataFactoryBase, Object)
public:
    virtual std::vector<Ref<DataModelBase>> GetDataModels(const DataFactoryRequest& request);

protected:
    /// Of one object.
    virtual std::vector<Ref<PropertyModelBase>> GetPropertyModels(const Value& dataObject,
                                                                  const DataFactoryRequest& request) = 0;
    virtual std::vector<Ref<DataModelBase>> CategorizeDataModels(const std::vector<Ref<DataModelBase>>& models,
                                                                 const DataFactoryRequest& request);
    /// By the comparer of the request where there is no other one.
    virtual std::vector<Ref<DataModelBase>> SortDataModels(std::vector<Ref<DataModelBase>> models,
                                                           const DataFactoryRequest& request,
                                                           const Ref<const DataModelSortComparer>& sortComparer);
    virtual Ref<CategoryModel> CreateCategoryModel(const std::u16string& name, const DataFactoryRequest& request);
    virtual Ref<CategoryEditorModel> CreateCategoryEditorModel(const Ref<const CategoryEditor>& categoryEditor,
                                                               const DataFactoryRequest& request);
    virtual Ref<PropertyModelBase> CreateMergedPropertyModel(const std::vector<Ref<PropertyModelBase>>& propertyModels,
                                                             const DataFactoryRequest& request);

private:
    std::vector<Ref<DataModelBase>> MergeProperties(const DataFactoryRequest& request);
};

/// Takes the properties that classes have described (base/description.h).
class TypeReflectionFactory : public DataFactoryBase {
    CLASS(TypeReflectionFactory, DataFactoryBase)
protected:
    std::vector<Ref<PropertyModelBase>> GetPropertyModels(const Value& dataObject,
                                                          const DataFactoryRequest& request) override;
    // Null leaves the property out.
    virtual Ref<PropertyModelBase> CreatePropertyModel(const Ref<Object>& target,
                                                       const Ref<const ui::PropertyDescriptor>& propertyDescriptor,
                                                       const DataFactoryRequest& request);
    virtual Ref<PropertyModelBase> CreateCollectionPropertyModel(const Ref<Object>& target,
                                                                 const Ref<const ui::PropertyDescriptor>& propertyDescriptor,
                                                                 const DataFactoryRequest& request);
};

}  // namespace veltramond::grids

ENUMERATION(veltramond::grids::CollectionPropertyDisplayMode, u"CollectionPropertyDisplayMode", {u"Default", 0},
            {u"Expandable", 1}, {u"EditableInline", 2})
ENUMERATION(veltramond::grids::PropertyExpandability, u"PropertyExpandability", {u"Default", 0}, {u"None", 1},
            {u"ForceSimple", 2}, {u"ForceAlways", 3})
