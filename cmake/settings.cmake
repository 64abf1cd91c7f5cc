set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -fdiagnostics-color=always)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
  # These see faults in the standard library itself as soon as it is inlined.
  add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow -Wno-maybe-uninitialized)
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
  # The standard library itself uses what it calls deprecated, wherever something is sorted.
  add_compile_options(-Wno-deprecated-declarations)
endif()

# One cache for all build folders and all clones: paths count from the checkout.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

set(VELTRAMOND_SANITIZE "" CACHE STRING "Sanitizers to build with, such as address,undefined or thread")
if(VELTRAMOND_SANITIZE)
  add_compile_options(-fsanitize=${VELTRAMOND_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=${VELTRAMOND_SANITIZE})
endif()

enable_testing()
find_package(GTest QUIET)
find_package(benchmark QUIET)
include(GoogleTest)
