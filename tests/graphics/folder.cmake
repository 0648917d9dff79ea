# Pictures lie on a card, and moving ones follow the clock.
target_link_libraries(test_graphics PRIVATE test_bench)
