find_package(JPEG REQUIRED)
target_link_libraries(${lib} PRIVATE JPEG::JPEG)
# Pixel loops gain from being unrolled and vectorised.
target_compile_options(${lib} PRIVATE ${VECTORISED})

# Gives assets/<name>.cpp the path of data that a tool makes from files and folders of /assets. A folder's
# time changes with its list of files, so that a drawing that is taken away goes from the data, too.
function(embed_asset name tool)
  list(TRANSFORM ARGN PREPEND ${CMAKE_SOURCE_DIR}/assets/ OUTPUT_VARIABLE parts)
  set(sources ${parts})
  foreach(part ${parts})
    file(GLOB_RECURSE found LIST_DIRECTORIES true CONFIGURE_DEPENDS ${part}/*)
    list(APPEND sources ${found})
  endforeach()
  set(data ${CMAKE_BINARY_DIR}/assets/${name}.bin)
  add_custom_command(OUTPUT ${data} COMMAND ${tool} ${parts} ${data} DEPENDS ${tool} ${sources}
    COMMENT "Drawing ${name}" VERBATIM)
  file(GLOB tools CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/assets/*)
  embed(graphics/assets/${name}.cpp ASSET_DATA ${data} ${data} ${sources} ${tools})
endfunction()

file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/assets)
embed_asset(font_face make_fonts fonts/fonts.tsv lang/page1.tsv)
embed_asset(chart_face make_chart_faces fonts/chart_faces.tsv)
embed_asset(icon_picture make_icons icons)
embed_asset(symbol_font make_symbol_fonts chart)
embed_asset(fill_pattern make_fill_patterns fills)
