# Makes the data file `name` with a tool and its arguments (the file's path comes last), and gives its
# path to `source` as the macro `macro`. What follows DEPENDS is what the data is made from.
function(embed_asset source macro name tool)
  cmake_parse_arguments(ARG "" "" "ARGS;DEPENDS" ${ARGN})
  set(data ${CMAKE_BINARY_DIR}/assets/${name})
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/assets)
  add_custom_command(OUTPUT ${data} COMMAND ${tool} ${ARG_ARGS} ${data}
    DEPENDS ${tool} ${ARG_DEPENDS} COMMENT "Drawing ${name}" VERBATIM)
  set_source_files_properties(${source} PROPERTIES
    OBJECT_DEPENDS ${data} COMPILE_DEFINITIONS ${macro}="${data}")
endfunction()
