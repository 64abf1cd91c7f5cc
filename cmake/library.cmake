# Every library is one folder in veltramond/: its sources, the files that are compiled into it, tests/ and benchmarks/.
# The program, app/, is built like them.

set(EMBEDDED_FILES *.xaml *.xml *.langdef *.html *.png *.cs *.py)

# Writes a source file that holds the folder's data files, for base::Resource, which knows them by the library's own path.
function(veltramond_embed_files target folder)
  string(REGEX REPLACE "^veltramond/" "" library ${folder})
  list(TRANSFORM EMBEDDED_FILES PREPEND ${folder}/ OUTPUT_VARIABLE patterns)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR}/${folder} ${patterns})
  list(FILTER files EXCLUDE REGEX "(^|/)(tests|benchmarks)/")
  if(NOT files)
    return()
  endif()

  set(declarations "")
  set(table "")
  set(number 0)
  foreach(file ${files})
    set(label "${target}_file${number}")
    string(APPEND declarations
      "asm(\".section .rodata\\n.balign 16\\n.global ${label}\\n${label}:\\n"
      ".incbin \\\"${PROJECT_SOURCE_DIR}/${folder}/${file}\\\"\\n"
      ".global ${label}_end\\n${label}_end:\\n.byte 0\\n.previous\\n\");\n"
      "extern \"C\" const char ${label}[], ${label}_end[];\n")
    string(APPEND table "    {\"${file}\", ${label}, ${label}_end},\n")
    math(EXPR number "${number} + 1")
  endforeach()

  set(source ${PROJECT_BINARY_DIR}/embedded/${target}.cpp)
  file(CONFIGURE OUTPUT ${source} CONTENT
    "#include \"veltramond/base/resource.h\"\n\n${declarations}\nstatic const veltramond::base::EmbeddedFile files[] = {\n${table}};\nstatic const veltramond::base::EmbeddedFiles embedded(\"${library}\", files, ${number});\n"
    @ONLY)
  list(TRANSFORM files PREPEND ${PROJECT_SOURCE_DIR}/${folder}/)
  set_source_files_properties(${source} PROPERTIES OBJECT_DEPENDS "${files}")
  target_sources(${target} PRIVATE ${source})
endfunction()

function(veltramond_find_sources result folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/(tests|benchmarks)/|/app/main.cpp$")
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

if(PROJECT_IS_TOP_LEVEL)
  add_custom_target(benchmarks)
  add_custom_target(libraries)
endif()

# The tests and benchmarks of a folder, one program each. They may use more libraries than the folder does.
function(veltramond_add_tests name folder)
  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${folder}/*.cpp)
  list(FILTER tests INCLUDE REGEX "/tests/")
  if(tests AND TARGET GTest::gtest_main)
    add_executable(${name}_tests ${tests})
    target_link_libraries(${name}_tests PRIVATE Veltramond::${name} ${ARGN} GTest::gmock GTest::gtest_main)
    gtest_discover_tests(${name}_tests DISCOVERY_MODE PRE_TEST TEST_PREFIX ${name}. WORKING_DIRECTORY ${PROJECT_SOURCE_DIR}
      DISCOVERY_TIMEOUT 120 PROPERTIES TIMEOUT 900)
  endif()

  file(GLOB_RECURSE benchmarks CONFIGURE_DEPENDS ${folder}/*.cpp)
  list(FILTER benchmarks INCLUDE REGEX "/benchmarks/")
  if(benchmarks AND TARGET benchmark::benchmark_main)
    # They are built on demand: cmake --build … --target benchmarks
    add_executable(${name}_benchmarks EXCLUDE_FROM_ALL ${benchmarks})
    target_link_libraries(${name}_benchmarks PRIVATE Veltramond::${name} ${ARGN} benchmark::benchmark_main)
    add_dependencies(benchmarks ${name}_benchmarks)
  endif()
endfunction()

# The folder veltramond/languages/web is Veltramond::languages_web. Who links that takes the library whole: markup names classes,
# properties and files that nobody else does, and the linker would leave them out.
# USES: our libraries that it stands on. NEEDS: those of others, which only its sources know.
function(veltramond_build_library name folder)
  cmake_parse_arguments(LIBRARY "" "" "USES;NEEDS;TESTS_USE" ${ARGN})
  list(TRANSFORM LIBRARY_USES PREPEND Veltramond::)
  list(TRANSFORM LIBRARY_TESTS_USE PREPEND Veltramond::)
  veltramond_find_sources(sources ${folder})
  add_library(veltramond_${name} STATIC ${sources})
  target_compile_features(veltramond_${name} PUBLIC cxx_std_20)
  target_include_directories(veltramond_${name} PUBLIC
    $<BUILD_INTERFACE:${PROJECT_SOURCE_DIR}> $<INSTALL_INTERFACE:include>)
  target_link_libraries(veltramond_${name} PUBLIC ${LIBRARY_USES} PRIVATE ${LIBRARY_NEEDS})
  veltramond_embed_files(veltramond_${name} ${folder})

  add_library(veltramond_whole_${name} INTERFACE)
  target_link_libraries(veltramond_whole_${name} INTERFACE $<LINK_LIBRARY:WHOLE_ARCHIVE,$<TARGET_NAME:veltramond_${name}>>)
  add_library(Veltramond::${name} ALIAS veltramond_whole_${name})
  if(PROJECT_IS_TOP_LEVEL)
    veltramond_add_tests(${name} ${folder} ${LIBRARY_TESTS_USE} ${LIBRARY_NEEDS})
  endif()
endfunction()

# A library that other programs can use, too:
# cmake --build build/release --target libraries && cmake --install build/release --component libraries
function(veltramond_library folder)
  string(REPLACE "/" "_" name ${folder})
  veltramond_build_library(${name} veltramond/${folder} ${ARGN})
  set_target_properties(veltramond_${name} PROPERTIES EXPORT_NAME archives::${name})
  set_target_properties(veltramond_whole_${name} PROPERTIES EXPORT_NAME ${name})
  if(PROJECT_IS_TOP_LEVEL)
    add_dependencies(libraries veltramond_${name})
  endif()
  install(TARGETS veltramond_${name} veltramond_whole_${name} EXPORT VeltramondTargets COMPONENT libraries EXCLUDE_FROM_ALL)
  install(DIRECTORY veltramond/${folder}/ DESTINATION include/veltramond/${folder} COMPONENT libraries EXCLUDE_FROM_ALL
    FILES_MATCHING PATTERN *.h PATTERN tests EXCLUDE PATTERN benchmarks EXCLUDE)
endfunction()

# What find_package(Veltramond) reads.
function(veltramond_install_package)
  include(CMakePackageConfigHelpers)
  set(version ${PROJECT_BINARY_DIR}/VeltramondConfigVersion.cmake)
  write_basic_package_version_file(${version} COMPATIBILITY SameMinorVersion)
  set(folder lib/cmake/Veltramond)
  install(EXPORT VeltramondTargets NAMESPACE Veltramond:: DESTINATION ${folder} COMPONENT libraries EXCLUDE_FROM_ALL)
  install(FILES cmake/VeltramondConfig.cmake ${version} DESTINATION ${folder} COMPONENT libraries EXCLUDE_FROM_ALL)
endfunction()

# The program: its main.cpp apart, so that its tests can use the rest.
function(veltramond_program folder)
  veltramond_build_library(${folder} ${folder} ${ARGN})
  add_executable(veltramond ${folder}/main.cpp)
  target_link_libraries(veltramond PRIVATE Veltramond::${folder})

  install(TARGETS veltramond)
  install(DIRECTORY ${folder}/desktop/ DESTINATION share/applications FILES_MATCHING PATTERN *.desktop)
  install(FILES ${folder}/desktop/veltramond.svg DESTINATION share/icons/hicolor/scalable/apps)
endfunction()
