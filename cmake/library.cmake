# Every library is one folder: its sources, the files that are compiled into it, tests/ and benchmarks/.

set(EMBEDDED_FILES *.xaml *.xml *.langdef *.html *.png *.cs *.py)

# Writes a source file that holds the folder's data files, for base::Resource.
function(embed_files target folder)
  list(TRANSFORM EMBEDDED_FILES PREPEND ${folder}/ OUTPUT_VARIABLE patterns)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/${folder} ${patterns})
  list(FILTER files EXCLUDE REGEX "^(tests|benchmarks)/")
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
      ".incbin \\\"${CMAKE_SOURCE_DIR}/${folder}/${file}\\\"\\n"
      ".global ${label}_end\\n${label}_end:\\n.byte 0\\n.previous\\n\");\n"
      "extern \"C\" const char ${label}[], ${label}_end[];\n")
    string(APPEND table "    {\"${file}\", ${label}, ${label}_end},\n")
    math(EXPR number "${number} + 1")
  endforeach()

  set(source ${CMAKE_BINARY_DIR}/embedded/${target}.cpp)
  file(CONFIGURE OUTPUT ${source} CONTENT
    "#include \"base/resource.h\"\n\n${declarations}\nstatic const veltramond::base::EmbeddedFile files[] = {\n${table}};\nstatic const veltramond::base::EmbeddedFiles embedded(\"${folder}\", files, ${number});\n"
    @ONLY)
  list(TRANSFORM files PREPEND ${CMAKE_SOURCE_DIR}/${folder}/)
  set_source_files_properties(${source} PROPERTIES OBJECT_DEPENDS "${files}")
  target_sources(${target} PRIVATE ${source})
endfunction()

function(find_sources result folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/(tests|benchmarks)/")
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

add_custom_target(benchmarks)

# Markup names classes, properties and files that nobody else does. The linker would leave them out: programs take our
# libraries whole.
function(link_whole_libraries program)
  get_property(libraries GLOBAL PROPERTY WHOLE_LIBRARIES)
  list(JOIN libraries "," names)
  set_property(TARGET ${program} PROPERTY LINK_LIBRARY_OVERRIDE "WHOLE_ARCHIVE,${names}")
endfunction()

# The tests and benchmarks of a folder, one program each. They may use more libraries than the folder does.
function(add_tests target folder)
  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${folder}/tests/*.cpp)
  if(tests AND TARGET GTest::gtest_main)
    add_executable(${target}_tests ${tests})
    target_link_libraries(${target}_tests PRIVATE ${target} ${ARGN} GTest::gmock GTest::gtest_main)
    link_whole_libraries(${target}_tests)
    gtest_discover_tests(${target}_tests DISCOVERY_MODE PRE_TEST TEST_PREFIX ${target}. WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
      DISCOVERY_TIMEOUT 120 PROPERTIES TIMEOUT 900)
  endif()

  file(GLOB_RECURSE benchmarks CONFIGURE_DEPENDS ${folder}/benchmarks/*.cpp)
  if(benchmarks AND TARGET benchmark::benchmark_main)
    # They are built on demand: cmake --build … --target benchmarks
    add_executable(${target}_benchmarks EXCLUDE_FROM_ALL ${benchmarks})
    target_link_libraries(${target}_benchmarks PRIVATE ${target} ${ARGN} benchmark::benchmark_main)
    link_whole_libraries(${target}_benchmarks)
    add_dependencies(benchmarks ${target}_benchmarks)
  endif()
endfunction()

# The target of the folder languages/web is languages_web.
function(veltramond_library folder)
  cmake_parse_arguments(LIBRARY "" "" "USES;TESTS_USE" ${ARGN})
  string(REPLACE "/" "_" name ${folder})
  find_sources(sources ${folder})
  add_library(${name} STATIC ${sources})
  set_property(GLOBAL APPEND PROPERTY WHOLE_LIBRARIES ${name})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${LIBRARY_USES})
  embed_files(${name} ${folder})
  add_tests(${name} ${folder} ${LIBRARY_TESTS_USE})
endfunction()

# The program: its main.cpp apart, so that its tests can use the rest.
function(veltramond_program folder)
  cmake_parse_arguments(PROGRAM "" "" "USES" ${ARGN})
  find_sources(sources ${folder})
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  add_library(${folder} STATIC ${sources})
  set_property(GLOBAL APPEND PROPERTY WHOLE_LIBRARIES ${folder})
  target_include_directories(${folder} PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(${folder} PUBLIC ${PROGRAM_USES})
  embed_files(${folder} ${folder})
  add_tests(${folder} ${folder})

  add_executable(veltramond ${folder}/main.cpp)
  target_link_libraries(veltramond PRIVATE ${folder})
  link_whole_libraries(veltramond)

  install(TARGETS veltramond)
  install(DIRECTORY ${folder}/desktop/ DESTINATION share/applications FILES_MATCHING PATTERN *.desktop)
  install(FILES ${folder}/desktop/veltramond.svg DESTINATION share/icons/hicolor/scalable/apps)
endfunction()

# A small program as an outsider would write it, with the libraries that it shows: examples/python.cpp is example_python.
function(veltramond_example name)
  add_executable(example_${name} examples/${name}.cpp)
  target_link_libraries(example_${name} PRIVATE ${ARGN})
  link_whole_libraries(example_${name})
endfunction()
