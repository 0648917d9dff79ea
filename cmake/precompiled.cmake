# Most of the time for a small file goes into reading the standard library, so that is read once.
set(standard_headers <algorithm> <array> <atomic> <cmath> <cstdint> <cstring> <deque> <functional>
  <map> <memory> <mutex> <numbers> <optional> <set> <span> <string> <string_view> <unordered_map>
  <utility> <variant> <vector>)
option(PRECOMPILE_TEMPLATES "Saves a tenth of the time for each file; the presets have it on" OFF)
if(PRECOMPILE_TEMPLATES AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  list(APPEND standard_headers <common_templates.h>)
endif()
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/made/nothing.cpp CONTENT "")

function(precompile name)
  add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/made/nothing.cpp)
  target_precompile_headers(${name} PRIVATE ${ARGN})
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake ${CMAKE_SOURCE_DIR}/tests)
  target_compile_options(${name} PRIVATE -fpch-preprocess)
endfunction()

# Not for a target that links Qt, which compiles with other options.
function(use_standard_headers target)
  target_precompile_headers(${target} REUSE_FROM standard_headers)
  target_compile_options(${target} PRIVATE -fpch-preprocess)
endfunction()

# For what only runs during the build, and is compiled without the sanitizers.
function(use_standard_headers_in_tool target)
  if(NOT SANITIZE)
    use_standard_headers(${target})
  endif()
endfunction()

# Tests take longer to optimise than to run.
function(use_test_headers target)
  target_precompile_headers(${target} REUSE_FROM test_headers)
  target_compile_options(${target} PRIVATE -fpch-preprocess -O0)
endfunction()

precompile(standard_headers ${standard_headers})
if(WITH_TESTS)
  precompile(test_headers ${standard_headers} <filesystem> <fstream> <gmock/gmock.h> <gtest/gtest.h>
    <bench/printed_texts.h>)
  target_compile_options(test_headers PRIVATE -O0)
  target_link_libraries(test_headers PRIVATE GTest::gmock)
endif()
