/*
 * Gives lists and tips their small pictures through one interface with two sources.
 * DirectImageSourceProvider hands back the picture it was built with and ignores the background,
 * while CommonImageSourceProvider keeps the kind of a code symbol and is asked for its picture by
 * background hint or by a named colour set. The default set is one static value that all common
 * providers share. Both enumerations are listed again by name and number at the end, and the lists
 * have to agree.
 */
#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/drawing/image_source.h"

#include <optional>

namespace veltramond::editor {

/// Has a small picture for something in a list or a tip. It suits the background, if that is known.
class IImageSourceProvider {
    INTERFACE(IImageSourceProvider)
public:
    virtual ~IImageSourceProvider() = default;
    // A default argument comes from the type the call is made through, not from the override that
    // runs. Through this interface, an omitted hint arrives as an empty optional, which means that
    // the background is not known.
    virtual Ref<platform::ImageSource> GetImageSource(std::optional<Color> backgroundColorHint = {}) = 0;
};

class DirectImageSourceProvider final : public Object, public IImageSourceProvider {
    CLASS(DirectImageSourceProvider, Object)
public:
    explicit DirectImageSourceProvider(Ref<platform::ImageSource> imageSource) : imageSource(std::move(imageSource)) {}

    // The override repeats no default, so a caller that holds this class itself has to pass a
    // hint, even an empty one.
    Ref<platform::ImageSource> GetImageSource(std::optional<Color>) override { return imageSource; }

private:
    Ref<platform::ImageSource> imageSource;
};

/// Colours for symbols. Classic ones are always for light backgrounds.
enum class CommonImageSet { Classic = 0, MetroLight = 1, MetroDark = 2 };

/// The symbols of code. Tips name them in their markup.
enum class CommonImageKind {
    // Where a symbol has all four kinds of access, they stand in a row as Private, Internal,
    // Protected, Public: ClassPrivate is 1 and ClassPublic 4, MethodPrivate 38 and MethodPublic
    // 41. StandardModule has only Internal and Public, 49 and 50, so there the distance from the
    // first one differs.
    Assembly = 0,
    ClassPrivate = 1,
    ClassInternal = 2,
    ClassProtected = 3,
    ClassPublic = 4,
    CodeSnippet = 5,
    ConstantPrivate = 6,
    ConstantInternal = 7,
    ConstantProtected = 8,
    ConstantPublic = 9,
    DelegatePrivate = 10,
    DelegateInternal = 11,
    DelegateProtected = 12,
    DelegatePublic = 13,
    EnumerationItem = 14,
    EnumerationPrivate = 15,
    EnumerationInternal = 16,
    EnumerationProtected = 17,
    EnumerationPublic = 18,
    EventPrivate = 19,
    EventInternal = 20,
    EventProtected = 21,
    EventPublic = 22,
    ExtensionMethodPrivate = 23,
    ExtensionMethodInternal = 24,
    ExtensionMethodProtected = 25,
    ExtensionMethodPublic = 26,
    FieldPrivate = 27,
    FieldInternal = 28,
    FieldProtected = 29,
    FieldPublic = 30,
    FolderClosed = 31,
    GenericArgument = 32,
    InterfacePrivate = 33,
    InterfaceInternal = 34,
    InterfaceProtected = 35,
    InterfacePublic = 36,
    Keyword = 37,
    MethodPrivate = 38,
    MethodInternal = 39,
    MethodProtected = 40,
    MethodPublic = 41,
    Namespace = 42,
    Operator = 43,
    Parameter = 44,
    PropertyPrivate = 45,
    PropertyInternal = 46,
    PropertyProtected = 47,
    PropertyPublic = 48,
    StandardModuleInternal = 49,
    StandardModulePublic = 50,
    StructurePrivate = 51,
    StructureInternal = 52,
    StructureProtected = 53,
    StructurePublic = 54,
    XmlAttribute = 55,
    XmlCDataSection = 56,
    XmlComment = 57,
    XmlDeclaration = 58,
    XmlProcessingInstruction = 59,
    XmlTag = 60,
    Warning = 61,
    Error = 62,
};

/// Draws the symbols of code.
class CommonImageSourceProvider final : public Object, public IImageSourceProvider {
    CLASS(CommonImageSourceProvider, Object)
public:
    explicit CommonImageSourceProvider(CommonImageKind imageKind) : imageKind(imageKind) {}
    /// One for all who show that symbol.
    static const Ref<IImageSourceProvider>& Of(CommonImageKind imageKind);

    /// For whoever does not know the background.
    static CommonImageSet DefaultImageSet() { return defaultImageSet; }
    // Sets it for the whole program. Nothing is raised here, so whoever already holds a picture is
    // not told of the change.
    static void SetDefaultImageSet(CommonImageSet value) { defaultImageSet = value; }

    CommonImageKind ImageKind() const { return imageKind; }
    // Of gives out its providers as IImageSourceProvider, which has no such setter, so those who
    // share one cannot turn it into another symbol through that reference.
    void SetImageKind(CommonImageKind value) { imageKind = value; }
    // With a Color or with nothing, a call comes here; with a CommonImageSet it goes to the const
    // overload below, which is also the only one that can be called on a const provider.
    Ref<platform::ImageSource> GetImageSource(std::optional<Color> backgroundColorHint = {}) override;
    /// The same picture each time.
    Ref<platform::ImageSource> GetImageSource(CommonImageSet imageSet) const;

private:
    static inline CommonImageSet defaultImageSet = CommonImageSet::MetroLight;

    CommonImageKind imageKind;
};

}  // namespace veltramond::editor

// A new kind or set needs its entry here with the number it has in the enumeration, as Error is 62
// in both.
ENUMERATION(veltramond::editor::CommonImageSet, u"CommonImageSet", {u"Classic", 0}, {u"MetroLight", 1}, {u"MetroDark", 2})
ENUMERATION(veltramond::editor::CommonImageKind, u"CommonImageKind", {u"Assembly", 0}, {u"ClassPrivate", 1},
            {u"ClassInternal", 2}, {u"ClassProtected", 3}, {u"ClassPublic", 4}, {u"CodeSnippet", 5}, {u"ConstantPrivate", 6},
            {u"ConstantInternal", 7}, {u"ConstantProtected", 8}, {u"ConstantPublic", 9}, {u"DelegatePrivate", 10},
            {u"DelegateInternal", 11}, {u"DelegateProtected", 12}, {u"DelegatePublic", 13}, {u"EnumerationItem", 14},
            {u"EnumerationPrivate", 15}, {u"EnumerationInternal", 16}, {u"EnumerationProtected", 17},
            {u"EnumerationPublic", 18}, {u"EventPrivate", 19}, {u"EventInternal", 20}, {u"EventProtected", 21},
            {u"EventPublic", 22}, {u"ExtensionMethodPrivate", 23}, {u"ExtensionMethodInternal", 24},
            {u"ExtensionMethodProtected", 25}, {u"ExtensionMethodPublic", 26}, {u"FieldPrivate", 27}, {u"FieldInternal", 28},
            {u"FieldProtected", 29}, {u"FieldPublic", 30}, {u"FolderClosed", 31}, {u"GenericArgument", 32},
            {u"InterfacePrivate", 33}, {u"InterfaceInternal", 34}, {u"InterfaceProtected", 35}, {u"InterfacePublic", 36},
            {u"Keyword", 37}, {u"MethodPrivate", 38}, {u"MethodInternal", 39}, {u"MethodProtected", 40},
            {u"MethodPublic", 41}, {u"Namespace", 42}, {u"Operator", 43}, {u"Parameter", 44}, {u"PropertyPrivate", 45},
            {u"PropertyInternal", 46}, {u"PropertyProtected", 47}, {u"PropertyPublic", 48}, {u"StandardModuleInternal", 49},
            {u"StandardModulePublic", 50}, {u"StructurePrivate", 51}, {u"StructureInternal", 52},
            {u"StructureProtected", 53}, {u"StructurePublic", 54}, {u"XmlAttribute", 55}, {u"XmlCDataSection", 56},
            {u"XmlComment", 57}, {u"XmlDeclaration", 58}, {u"XmlProcessingInstruction", 59}, {u"XmlTag", 60},
            {u"Warning", 61}, {u"Error", 62})
