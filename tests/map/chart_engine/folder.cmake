target_link_libraries(test_${lib} PRIVATE chart_maker)
target_include_directories(test_${lib} PRIVATE ${CMAKE_BINARY_DIR}/made)
