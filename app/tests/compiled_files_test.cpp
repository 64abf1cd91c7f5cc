#include "veltramond/base/resource.h"
#include "veltramond/base/xml_check.h"

#include <gtest/gtest.h>

namespace veltramond::app {

/// The program relies on it, and does not look again when it starts.
TEST(CompiledFiles, AreWellFormed) {
    for (std::string_view library : {"platform", "ui", "editor", "app"}) {
        int count = 0;
        for (std::string_view name : base::ResourceNames(library)) {
            if (name.ends_with(".png")) continue;
            EXPECT_NO_THROW(base::CheckXml(*base::Resource(library, name))) << library << "/" << name;
            ++count;
        }
        EXPECT_GT(count, 0) << library;
    }
}

}  // namespace veltramond::app
