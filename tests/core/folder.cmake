target_compile_definitions(test_core PRIVATE LANGUAGE_TABLES="${CMAKE_SOURCE_DIR}/assets/lang")
