# Pictures lie on a card, and moving ones follow the clock.
target_link_libraries(test_graphics PRIVATE test_bench)

# The pictures that the fuzz entries start from.
target_compile_definitions(test_graphics PRIVATE SEEDS="${CMAKE_SOURCE_DIR}/tests/fuzz/seeds")
