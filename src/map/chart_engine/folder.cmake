# Pixel loops gain from being unrolled and vectorised.
target_compile_options(${lib} PRIVATE ${VECTORISED})

# The catalogue's tables become part of the program as they stand.
embed_tables(map/chart_engine/catalogue/catalogue.cpp CATALOGUE ${CMAKE_SOURCE_DIR}/assets/catalogue)

# The names of the chart symbols, from those of their drawings.
set(drawings ${CMAKE_SOURCE_DIR}/assets/chart)
set(names ${CMAKE_BINARY_DIR}/made/map/chart_engine/symbols/drawings.h)
file(GLOB_RECURSE found CONFIGURE_DEPENDS ${drawings}/*.svg)
add_custom_command(OUTPUT ${names} COMMAND make_symbol_fonts ${drawings} ${names}
  DEPENDS make_symbol_fonts ${found} VERBATIM)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/made/map/chart_engine/symbols)
target_sources(${lib} PRIVATE ${names})
target_include_directories(${lib} PRIVATE ${CMAKE_BINARY_DIR}/made)
