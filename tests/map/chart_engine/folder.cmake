target_link_libraries(test_${lib} PRIVATE chart_maker)
