# One folder is one library. A folder needs no build file of its own: its sources are found, and a
# folder without sources yet is skipped. One that needs more (a package, made files) has a
# "folder.cmake", which is read with `lib` naming the library. A folder inside it that has a
# CMakeLists.txt is no part of it.
function(folder_sources result folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  file(GLOB_RECURSE apart CONFIGURE_DEPENDS ${folder}/*/CMakeLists.txt)
  foreach(build_file ${apart})
    get_filename_component(other ${build_file} DIRECTORY)
    list(FILTER sources EXCLUDE REGEX "^${other}/")
  endforeach()
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

function(folder_library folder)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  string(REPLACE "/" "_" lib ${folder})
  folder_sources(sources ${CMAKE_SOURCE_DIR}/src/${folder})
  if(sources)
    add_library(${lib} STATIC ${sources})
    use_standard_headers(${lib})
    set(scope PUBLIC)
  else()
    add_library(${lib} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${lib} ${scope} ${CMAKE_SOURCE_DIR}/src)
  set(below ${folder})
  foreach(used ${ARG_USES})
    string(REPLACE "/" "_" used_lib ${used})
    target_link_libraries(${lib} ${scope} ${used_lib})
    get_property(further GLOBAL PROPERTY below_${used_lib})
    list(APPEND below ${further})
  endforeach()
  list(REMOVE_DUPLICATES below)
  set_property(GLOBAL PROPERTY below_${lib} ${below})
  # For tests/house/arrows: the folder, then all that it may include.
  list(JOIN below " " below)
  set_property(GLOBAL APPEND_STRING PROPERTY house "${below}\n")
  include(${CMAKE_SOURCE_DIR}/src/${folder}/folder.cmake OPTIONAL)
  if(WITH_TESTS)
    folder_tests(${folder})
  endif()
endfunction()

# Gives a source the path of what it embeds (core/embed.h). A compiler cache does not see what the assembler
# reads, and would go on handing out the old bytes: so the sum of the files they come from is part of the
# command.
function(embed source name path depends)
  set(sum "")
  foreach(file ${ARGN})
    if(NOT IS_DIRECTORY ${file})
      file(SHA1 ${file} of_file)
      string(SHA1 sum "${sum}${of_file}")
    endif()
  endforeach()
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${ARGN})
  set_source_files_properties(${CMAKE_SOURCE_DIR}/src/${source} PROPERTIES OBJECT_DEPENDS "${depends}"
    COMPILE_DEFINITIONS "${name}=\"${path}\";EMBEDDED_SUM=${sum}")
endfunction()

# The tables of a folder, as they stand.
function(embed_tables source name folder)
  file(GLOB tables CONFIGURE_DEPENDS ${folder}/*.tsv)
  embed(${source} ${name} ${folder} "${tables}" ${tables})
endfunction()

# The folders right inside this one that have a build file of their own.
function(add_subdirectories folder)
  file(GLOB build_files CONFIGURE_DEPENDS ${folder}/*/CMakeLists.txt)
  foreach(build_file ${build_files})
    get_filename_component(inner ${build_file} DIRECTORY)
    add_subdirectory(${inner})
  endforeach()
endfunction()

# A program of tests from the sources that follow its name.
function(test_program name)
  add_executable(${name} ${ARGN})
  use_test_headers(${name})
  target_link_libraries(${name} PRIVATE test_bench GTest::gmock GTest::gtest_main)
endfunction()

# tests/<folder>/*.cpp become the program test_<folder>, which CTest runs as one test. A folder inside
# that has a CMakeLists.txt builds its own.
function(folder_tests folder)
  string(REPLACE "/" "_" lib ${folder})
  set(tests ${CMAKE_SOURCE_DIR}/tests/${folder})
  add_subdirectories(${tests})
  folder_sources(sources ${tests})
  if(NOT sources)
    return()
  endif()
  test_program(test_${lib} ${sources})
  target_link_libraries(test_${lib} PRIVATE ${lib})
  add_test(NAME ${folder} COMMAND test_${lib})
  set_tests_properties(${folder} PROPERTIES TIMEOUT 300)
  include(${tests}/folder.cmake OPTIONAL)
endfunction()

# bench/<area>.cpp becomes build/bin/bench_<area>; it links what the call names.
function(area_benchmark area)
  add_executable(bench_${area} ${CMAKE_SOURCE_DIR}/bench/${area}.cpp)
  target_include_directories(bench_${area} PRIVATE ${CMAKE_SOURCE_DIR}/bench)
  target_compile_definitions(bench_${area} PRIVATE SHARED_DATA="${SHARED_DATA}")
  target_link_libraries(bench_${area} PRIVATE ${ARGN} benchmark::benchmark)
endfunction()
