/*
 * Turns data objects into the sorted rows of one level of a property grid. GetDataModels drives
 * it: it has GetPropertyModels read each object, merges the results where there are several
 * objects, and then sorts them, either flat or within categories. Categories are made only at the
 * top level; rows below a parent are sorted by that parent's comparer if it has one.
 * TypeReflectionFactory supplies the properties, at the top from what the class has described and
 * further down from the converter of the parent.
 */
#include "veltramond/grids/properties/data_factory.h"

#include "veltramond/base/log.h"
#include "veltramond/grids/properties/property_editor.h"
#include "veltramond/grids/properties/property_model.h"

#include <algorithm>
#include <map>
#include <set>
#include <unordered_map>

namespace veltramond::grids {

std::vector<Ref<DataModelBase>> DataFactoryBase::GetDataModels(const DataFactoryRequest& request) {
    auto models = MergeProperties(request);
    // Added after the merge, so these need not be common to the objects. From here on they are
    // categorized and sorted like the rest.
    if (!request.parent) models.insert(models.end(), request.properties.begin(), request.properties.end());
    for (const auto& model : models) {
        // The cast relies on both sources, the merge and the request, yielding nothing but
        // PropertyModelBase, although the vector has the wider type.
        static_cast<PropertyModelBase&>(*model).SetIsHostReadOnly(request.isHostReadOnly);
        if (request.arePropertiesAutoExpanded) model->ChangeValue(DataModelBase::IsExpandedProperty(), true);
    }
    bool hasCategories = !request.parent && request.isCategorized;
    if (hasCategories) return CategorizeDataModels(models, request);
    return SortDataModels(std::move(models), request, request.parent ? request.parent->SortComparer() : nullptr);
}

std::vector<Ref<DataModelBase>> DataFactoryBase::MergeProperties(const DataFactoryRequest& request) {
    std::vector<std::vector<Ref<PropertyModelBase>>> ofObjects;
    for (const auto& object : request.dataObjects) {
        // Beside others, one that is not there has nothing in common with them.
        ofObjects.push_back(object.IsNull() ? std::vector<Ref<PropertyModelBase>>() : GetPropertyModels(object, request));
    }
    if (ofObjects.empty()) return {};
    // A single object needs no merging: its models are used as they are, also those that are not
    // mergeable.
    if (ofObjects.size() == 1) return {ofObjects[0].begin(), ofObjects[0].end()};

    // What all of them have under one name, with one type.
    std::vector<Ref<DataModelBase>> merged;
    std::unordered_map<std::u16string, std::vector<Ref<PropertyModelBase>>> groups;
    for (const auto& properties : ofObjects) {
        for (const auto& property : properties) groups[property->Name()].push_back(property);
    }
    // The first object sets the order of the merged rows, as the hash map has none to offer.
    for (const auto& property : ofObjects[0]) {
        const auto& group = groups[property->Name()];
        // Counts on names being unique within one object. With three objects, a name that only two
        // of them have makes a group of 2 and is left out; so is one whose type differs in a
        // single object.
        bool fits = group.size() == ofObjects.size() && std::ranges::all_of(group, [&](const auto& other) {
                        return other->IsMergeable() && other->ValueType() == property->ValueType();
                    });
        if (fits) merged.push_back(CreateMergedPropertyModel(group, request));
    }
    return merged;
}

std::vector<Ref<DataModelBase>> DataFactoryBase::SortDataModels(std::vector<Ref<DataModelBase>> models,
                                                                const DataFactoryRequest& request,
                                                                const Ref<const DataModelSortComparer>& sortComparer) {
    // The comparer passed in wins over that of the request. With neither, the models keep the
    // order they came in.
    const auto& order = sortComparer ? sortComparer : request.sortComparer;
    return order ? order->Sort(std::move(models)) : models;
}

Ref<CategoryModel> DataFactoryBase::CreateCategoryModel(const std::u16string& name, const DataFactoryRequest&) {
    return Make<CategoryModel>(name);
}

Ref<CategoryEditorModel> DataFactoryBase::CreateCategoryEditorModel(const Ref<const CategoryEditor>& categoryEditor,
                                                                    const DataFactoryRequest&) {
    return Make<CategoryEditorModel>(categoryEditor);
}

Ref<PropertyModelBase> DataFactoryBase::CreateMergedPropertyModel(const std::vector<Ref<PropertyModelBase>>& propertyModels,
                                                                  const DataFactoryRequest&) {
    return Make<MergedPropertyModel>(propertyModels);
}

std::vector<Ref<DataModelBase>> DataFactoryBase::CategorizeDataModels(const std::vector<Ref<DataModelBase>>& models,
                                                                      const DataFactoryRequest& request) {
    struct Group {
        Ref<CategoryModel> category;
        std::vector<Ref<DataModelBase>> models;
    };
    // A map leaves its elements in place when others are added, so the pointer and the references
    // that find works with stay valid while it creates more groups.
    std::map<std::u16string, Group> groups;  // by the whole path
    std::vector<Ref<DataModelBase>> top;
    // Both an empty name and "Misc" stand for the category that the request names, so properties
    // and editors meet there whatever it is called.
    auto resolve = [&](std::u16string_view name) {
        return std::u16string(name.empty() || name == u"Misc" ? std::u16string_view(request.miscCategoryName) : name);
    };
    // Walks down the path and creates the categories it lacks. With nesting, "A\B" first gives the
    // group "A", placed at the top, then the group "A\B", whose category is called "B" and is
    // placed among the models of "A". Without nesting the whole text is one name.
    auto find = [&](const std::u16string& path) -> Group& {
        Group* above = nullptr;
        for (size_t start = 0;;) {
            size_t end = request.areNestedCategoriesSupported ? path.find(u'\\', start) : path.npos;
            auto& group = groups[path.substr(0, end)];
            if (!group.category) {
                group.category = CreateCategoryModel(path.substr(start, end == path.npos ? end : end - start), request);
                if (request.areCategoriesAutoExpanded) group.category->SetIsExpanded(true);
                (above ? above->models : top).push_back(group.category);
            }
            if (end == path.npos) return group;
            above = &group;
            start = end + 1;
        }
    };
    for (const auto& model : models) {
        auto property = base::As<PropertyModelBase>(model);
        (property ? find(resolve(property->Category())).models : top).push_back(model);
    }

    // Editors take their properties before any children are assigned. They go in the order of the
    // request, and each sees only what earlier ones have left in the group.
    for (auto& [path, group] : groups) {
        for (const auto& editor : request.categoryEditors) {
            auto taken =
                resolve(editor->Category()) == group.category->Name() ? editor->FindProperties(group.models) : std::nullopt;
            if (!taken) continue;
            auto row = CreateCategoryEditorModel(editor, request);
            // Taken out of the group, since a model has one parent. Left in, it would show up
            // twice, and the later assignment to the category would take it away from the editor
            // row.
            for (const auto& property : *taken) std::erase(group.models, property);
            row->Children()->Assign({taken->begin(), taken->end()});
            group.models.insert(group.models.begin(), row);
        }
    }
    for (auto& [path, group] : groups) {
        const auto& category = group.category;
        // This empties the models of the group, so it has to be their last use. The order of the
        // loop does not matter: a nested category already sits among the models of the one above
        // and gets its own children in its own turn.
        category->Children()->Assign(SortDataModels(std::move(group.models), request, category->SortComparer()));
        group.category->SetIsInitialized(true);
    }
    return SortDataModels(std::move(top), request, nullptr);
}

// --- Described properties

static void LogUndescribed(const Type& type) {
    // Remembers types by address, so each is logged once, however often its objects are shown.
    static std::set<const Type*> told;
    if (!told.insert(&type).second) return;
    base::Log(std::u16string(type.Name()) + u" has no properties for a property grid, or nobody has described it.");
}

std::vector<Ref<PropertyModelBase>> TypeReflectionFactory::GetPropertyModels(const Value& dataObject,
                                                                             const DataFactoryRequest& request) {
    auto object = dataObject.Object();
    if (!object) return {};
    std::vector<Ref<ui::PropertyDescriptor>> descriptors;
    if (!request.parent) {
        const auto& properties = base::PropertiesOf(object->GetType());
        if (properties.empty()) LogUndescribed(object->GetType());
        for (const auto* property : properties) {
            // An inherited property names the base class as its component type, so this comparison
            // tells the two kinds apart.
            bool isOwn = property->componentType == &object->GetType();
            if (isOwn || request.areInheritedPropertiesBrowsable) {
                descriptors.push_back(Make<ui::PropertyInfoPropertyDescriptor>(*property));
            }
        }
    } else {
        static const auto openAny = Make<ExpandableObjectConverter>();
        const auto& parent = *request.parent;
        auto converter = parent.Converter();
        bool isPlain = converter == TypeConverter::Default();
        auto how = request.propertyExpandability;
        // ForceSimple replaces only the default converter. ForceAlways replaces any converter that
        // offers no properties here, but keeps one that does, so its own choice of properties
        // still counts. Default leaves the converter alone.
        bool opensAny = (how == PropertyExpandability::ForceSimple && isPlain) ||
                        (how == PropertyExpandability::ForceAlways && !converter->GetPropertiesSupported(parent));
        if (how == PropertyExpandability::None) return {};
        if (opensAny) converter = openAny;
        // Asked of the converter chosen above, which may no longer be that of the parent. If it
        // supports no properties, the level stays empty.
        if (converter->GetPropertiesSupported(parent)) descriptors = converter->GetProperties(parent, object);
    }

    std::vector<Ref<PropertyModelBase>> models;
    using Mode = CollectionPropertyDisplayMode;
    for (const auto& descriptor : descriptors) {
        if (descriptor->IsReadOnly() && !request.areReadOnlyPropertiesBrowsable) continue;
        // Items of a list come with it.
        bool isItem = base::As<CollectionItemPropertyDescriptor>(descriptor) != nullptr;
        // All wanted attributes must be present, not just one. With none wanted, this lets
        // everything through.
        bool isBrowsable = isItem || std::ranges::all_of(request.browsableAttributes, [&](const Value& wanted) {
                               return std::ranges::find(descriptor->Attributes(), wanted) != descriptor->Attributes().end();
                           });
        if (!isBrowsable) continue;
        // Also one that is not there yet.
        bool isCollection = request.collectionPropertyDisplayMode != Mode::Default &&
                            (CollectionHelper::IsCollection(descriptor->PropertyType()) ||
                             CollectionHelper::IsCollection(descriptor->GetValue(*object)));
        // In the Default mode even a list goes the ordinary way, as isCollection is then false.
        auto model = isCollection ? CreateCollectionPropertyModel(object, descriptor, request)
                                  : CreatePropertyModel(object, descriptor, request);
        if (model) models.push_back(model);
    }
    return models;
}

Ref<PropertyModelBase> TypeReflectionFactory::CreatePropertyModel(
    const Ref<Object>& target, const Ref<const ui::PropertyDescriptor>& propertyDescriptor, const DataFactoryRequest&) {
    return Make<PropertyDescriptorPropertyModel>(target, propertyDescriptor);
}

Ref<PropertyModelBase> TypeReflectionFactory::CreateCollectionPropertyModel(
    const Ref<Object>& target, const Ref<const ui::PropertyDescriptor>& propertyDescriptor,
    const DataFactoryRequest& request) {
    // GetPropertyModels does not come here in the Default mode, so from there it is Expandable
    // that makes the list read-only.
    bool isReadOnly = request.collectionPropertyDisplayMode != CollectionPropertyDisplayMode::EditableInline;
    return Make<CollectionPropertyDescriptorPropertyModel>(target, propertyDescriptor, isReadOnly, false);
}

}  // namespace veltramond::grids
