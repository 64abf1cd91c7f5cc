/*
 * Reads headers as plain text and tries out the names it finds there in markup. The constructor
 * scans the folders of all libraries and collects each class with its base, and the attached
 * properties of the one library under test. BuildEveryClass then makes the classes by name, and
 * SetEveryAttachedProperty sets the properties on a Canvas. The types must be registered before
 * either of them is called, which the macro at the end sees to.
 */
#pragma once

#include "veltramond/base/description.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/properties/dependency_object.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <regex>
#include <string>
#include <vector>

namespace veltramond::platform {

/// Compares what a library's headers declare with what markup can say: a class that nobody registers, or that the linker
/// leaves out, shows here.
class MarkupNames {
public:
    // The path is relative, so the test has to run in the directory that holds this folder;
    // otherwise the iterator throws. Each folder's name serves as the name of its library and is
    // compared with the member library, which is already set here.
    explicit MarkupNames(std::string library) : library(std::move(library)) {
        // Bases may stand in other libraries.
        for (const auto& folder : std::filesystem::directory_iterator("veltramond")) {
            ReadHeaders(folder.path(), folder.path().filename().string());
        }
    }

    /// Every class that derives from one of these has a name in markup, and those that can be made there are.
    void BuildEveryClass(const std::vector<std::string>& roots) const {
        int built = 0;
        for (const auto& [name, declared] : classes) {
            if (!declared.contains(library) || !DerivesFrom(name, roots)) continue;
            SCOPED_TRACE(name);
            const Type* type = base::FindType(base::FromUtf8(library), base::FromUtf8(name));
            EXPECT_TRUE(type) << "RegisterTypes of " << library << " does not name it";
            // For a type of which no object can be made, having a name is enough.
            if (!type || !base::CanMakeObject(*type)) continue;
            EXPECT_TRUE(Build("<" + name + " xmlns='" + library + "'/>"));
            ++built;
        }
        // Without this the test would pass if the scan had found no classes, for example after a
        // change to the macros it looks for.
        EXPECT_GT(built, 0);
    }

    void SetEveryAttachedProperty() const {
        for (const auto& name : attached) {
            SCOPED_TRACE(name);
            // Splits a name such as Grid.Column into the owner Grid and the property Column.
            size_t point = name.find('.');
            const auto* property =
                DependencyProperty::Find(base::FromUtf8(name.substr(0, point)), base::FromUtf8(name.substr(point + 1)));
            ASSERT_TRUE(property) << "it is not linked";
            auto object = As<DependencyObject>(Build("<Canvas xmlns='platform' xmlns:x='markup' " + name + "='" +
                                                     TextFor(property->PropertyType()) + "'/>"));
            ASSERT_TRUE(object);
            // That the markup could be read does not prove that the value arrived, so the object
            // is asked for it.
            EXPECT_NE(object->ReadLocalValue(*property), DependencyProperty::UnsetValue());
        }
    }

private:
    void ReadHeaders(const std::filesystem::path& folder, const std::string& in) {
        // The whole line must match and may hold no semicolon, which leaves out forward
        // declarations. The second pattern takes the base without its namespaces, and the third
        // the last argument of the macro.
        static const std::regex body(R"(\s*(?:class|struct) (\w+)\b[^;]*)");
        static const std::regex base(R"(\s*CLASS\(\w+, (?:\w+::)*(\w+).*\))");
        static const std::regex property(R"(\s*ATTACHED_PROPERTY\(.+, (\w+)\))");
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            auto path = file.path().generic_string();
            if (file.path().extension() != ".h" || path.find("/tests/") != path.npos) continue;
            std::ifstream lines(path);
            std::string current;
            std::smatch parts;
            for (std::string line; std::getline(lines, line);) {
                // The latest class head gives its name to the macros below it, so it has to be
                // looked for first, and a CLASS line must follow the head of its own class.
                if (std::regex_match(line, parts, body)) current = parts[1];
                if (std::regex_match(line, parts, base)) classes[current][in] = parts[1];
                if (in == library && std::regex_match(line, parts, property)) {
                    attached.push_back(current + "." + parts[1].str());
                }
            }
        }
    }

    // Climbs from base to base until it meets a root; a root counts as derived from itself. A name
    // that no header declares ends the climb.
    bool DerivesFrom(std::string name, const std::vector<std::string>& roots) const {
        while (true) {
            if (std::ranges::find(roots, name) != roots.end()) return true;
            auto declared = classes.find(name);
            if (declared == classes.end()) return false;
            // Two libraries may have one name for a class and its base.
            const auto& bases = declared->second;
            // An entry whose base has the same name as the class is passed over, as the loop would
            // otherwise stay at that name for ever.
            auto base = std::ranges::find_if(bases, [&](const auto& each) { return each.second != name; });
            if (base == bases.end()) return false;
            name = base->second;
        }
    }

    // Turns an exception into a recorded failure and null, so that one bad name does not keep the
    // remaining ones from being tried.
    static Ref<Object> Build(const std::string& markup) {
        try {
            return Markup::Build(markup);
        } catch (const std::exception& exception) {
            ADD_FAILURE() << exception.what();
            return nullptr;
        }
    }

    /// Something that the type can hold. What nobody writes as text can be bound.
    static std::string TextFor(const Type& type) {
        if (type.IsEnumeration()) return base::ToUtf8(type.Members().back().name);
        if (type == base::TypeOf<bool>()) return "True";
        bool isNumber = type == base::TypeOf<int32_t>() || type == base::TypeOf<double>();
        return isNumber || type == base::TypeOf<std::u16string>() ? "7" : "{Binding}";
    }

    std::string library;
    std::map<std::string, std::map<std::string, std::string>> classes;  // name, library, base
    std::vector<std::string> attached;
};

}  // namespace veltramond::platform

/// The test of one library. The roots are those besides DependencyObject from which named classes derive.
#define TEST_MARKUP_NAMES(library, ...)                                         \
    TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {                     \
        veltramond::library::RegisterTypes();                                   \
        veltramond::platform::MarkupNames names(#library);                      \
        names.BuildEveryClass({"DependencyObject" __VA_OPT__(, ) __VA_ARGS__}); \
        names.SetEveryAttachedProperty();                                       \
    }
