target_sources(test_pages PRIVATE ${CMAKE_SOURCE_DIR}/tests/nav/gps_bench.cpp)
