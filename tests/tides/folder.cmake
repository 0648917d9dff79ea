target_compile_definitions(test_tides PRIVATE ALMANAC="${CMAKE_SOURCE_DIR}/tests/tides/almanac.py")
