# These screens are tried by the keys of the whole unit.
target_link_libraries(test_dialogs_service PRIVATE unit test_boat)
add_dependencies(test_dialogs_service built_in_files)

add_test(NAME dialogs/service/factory COMMAND ${tests}/factory/run $<TARGET_FILE:helm>)
set_tests_properties(dialogs/service/factory PROPERTIES TIMEOUT 120)
