# What a unit has in it when it leaves the factory lies next to the program: the container with the
# world map and the demo logs, and the maps in Maps0. The target built_in_files makes all of it.
add_custom_target(built_in_files)

# built_in_file(KIND FILE) packs a file into the container. Kinds: 5 the world map, 2000 the demo
# sonar chart, 4000 the demo radar log. Call it in the folder whose add_custom_command makes FILE.
function(built_in_file kind file)
  add_custom_target(built_in_file_${kind} DEPENDS ${file})
  set_property(GLOBAL APPEND PROPERTY BUILT_IN_KINDS ${kind})
  set_property(GLOBAL PROPERTY BUILT_IN_FILE_${kind} ${file})
endfunction()

add_executable(pack_container ${CMAKE_SOURCE_DIR}/tools/container/pack_container.cpp)
target_compile_options(pack_container PRIVATE ${PLAIN})
target_link_options(pack_container PRIVATE ${PLAIN})

function(pack_built_in_files)
  get_property(kinds GLOBAL PROPERTY BUILT_IN_KINDS)
  list(SORT kinds COMPARE NATURAL)
  foreach(kind ${kinds})
    get_property(file GLOBAL PROPERTY BUILT_IN_FILE_${kind})
    list(APPEND words ${kind} ${file})
    list(APPEND needed ${file} built_in_file_${kind})
  endforeach()
  set(container ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/BackGroundMap220.sp0)
  add_custom_command(OUTPUT ${container} DEPENDS pack_container ${needed}
    COMMAND pack_container ${container} ${words} VERBATIM)
  add_custom_target(container DEPENDS ${container})
  add_dependencies(built_in_files container)
endfunction()
# When every folder has had its say.
cmake_language(DEFER CALL pack_built_in_files)
