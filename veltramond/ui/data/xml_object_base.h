#pragma once

#include "veltramond/ui/names.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::ui {

/// The base of the nodes that stand for living objects in a stored file. Brings the texts of their values: whole numbers
/// between commas, the same in every culture. Text that does not fit gives no value.
class XmlObjectBase : public Object {
    CLASS(XmlObjectBase, Object)
public:
    /// Whatever the application likes.
    const Value& Tag() const { return tag; }
    void SetTag(Value value) { tag = std::move(value); }

protected:
    using Text = std::optional<std::u16string>;

    static Text SizeToString(const std::optional<Size>& size);
    static Text PointToString(const std::optional<Point>& point);
    static Text RectToString(const std::optional<Rect>& rectangle);
    static std::optional<Size> StringToSize(std::u16string_view text);
    static std::optional<Point> StringToPoint(std::u16string_view text);
    static std::optional<Rect> StringToRect(std::u16string_view text);

    /// "ToolWindow, docking". None for a class that no library has registered.
    static Text TypeToString(const Type* type);
    /// Finds registered classes only, so that a file cannot name anything else. Without a library, one of the docking
    /// windows.
    static const Type* StringToType(std::u16string_view text);

private:
    Value tag;
};

}  // namespace veltramond::ui
