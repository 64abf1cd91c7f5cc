/*
 * Checks that an arena ends its objects in reverse order of their making, and that they stay
 * aligned and in place while it grows.
 */
#include "veltramond/base/arena.h"

#include <gtest/gtest.h>
#include <string>
#include <vector>

using veltramond::base::Arena;

namespace {

struct Logged {
    Logged(std::string& log, char name) : log(log), name(name) {}
    ~Logged() { log += name; }
    std::string& log;
    char name;
};

struct Refusing {
    Refusing() { throw 1; }
    ~Refusing() { ADD_FAILURE() << "ended without having started"; }
};

}  // namespace

TEST(Arena, EndsItsObjectsInReverseOrder) {
    std::string log;
    {
        Arena arena;
        arena.Make<Logged>(log, 'a');
        // The constructor throws, so there is no object to end, and "ba" must come out as if it
        // had not been tried.
        EXPECT_THROW(arena.Make<Refusing>(), int);
        arena.Make<int>(5);
        arena.Make<Logged>(log, 'b');
    }
    EXPECT_EQ(log, "ba");
}

TEST(Arena, ObjectsOfAnySizeKeepTheirPlace) {
    struct alignas(16) Wide {
        long values[2];
    };
    Arena arena;
    std::vector<std::string*> texts;
    for (int i = 0; i < 20000; ++i) {
        arena.Make<char>('x');
        EXPECT_EQ(reinterpret_cast<uintptr_t>(&arena.Make<Wide>()) % 16, 0u);
        texts.push_back(&arena.Make<std::string>(i % 40, 'y'));
    }
    // One request far larger than those before must not move or overwrite the strings, which the
    // sizes below would show.
    arena.Allocate(10'000'000, 8);
    for (int i = 0; i < 20000; ++i) ASSERT_EQ(texts[i]->size(), size_t(i % 40));
}
