# Pixel loops gain from being unrolled and vectorised.
target_compile_options(${lib} PRIVATE ${VECTORISED})

# The catalogue's tables become part of the program as they stand.
embed_tables(map/chart_engine/catalogue/catalogue.cpp CATALOGUE ${CMAKE_SOURCE_DIR}/assets/catalogue)
