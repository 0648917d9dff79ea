# Pixel loops gain from being unrolled and vectorised.
target_compile_options(${lib} PRIVATE ${VECTORISED})

# The catalogue's tables become part of the program as they stand.
set(catalogue ${CMAKE_SOURCE_DIR}/assets/catalogue)
file(GLOB tables CONFIGURE_DEPENDS ${catalogue}/*.tsv)
set_source_files_properties(${CMAKE_SOURCE_DIR}/src/map/chart_engine/catalogue/catalogue.cpp
  PROPERTIES OBJECT_DEPENDS "${tables}" COMPILE_DEFINITIONS CATALOGUE="${catalogue}")
