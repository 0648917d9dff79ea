include(${CMAKE_SOURCE_DIR}/tools/assets/embed.cmake)

set(fonts ${CMAKE_SOURCE_DIR}/assets/fonts/fonts.tsv ${CMAKE_SOURCE_DIR}/assets/lang/page1.tsv)
embed_asset(${CMAKE_SOURCE_DIR}/src/graphics/assets/font_face.cpp FONT_DATA fonts.bin make_fonts
  ARGS ${fonts} DEPENDS ${fonts})

set(faces ${CMAKE_SOURCE_DIR}/assets/fonts/chart_faces.tsv)
embed_asset(${CMAKE_SOURCE_DIR}/src/graphics/assets/chart_face.cpp CHART_FACE_DATA chart_faces.bin
  make_chart_faces ARGS ${faces} DEPENDS ${faces})

file(GLOB_RECURSE icons CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/icons/*.svg)
embed_asset(${CMAKE_SOURCE_DIR}/src/graphics/assets/icon_picture.cpp ICON_DATA icons.bin make_icons
  ARGS ${CMAKE_SOURCE_DIR}/assets/icons DEPENDS ${icons})

file(GLOB_RECURSE symbols CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/chart/*)
embed_asset(${CMAKE_SOURCE_DIR}/src/graphics/assets/symbol_font.cpp SYMBOL_DATA symbols.bin
  make_symbol_fonts ARGS ${CMAKE_SOURCE_DIR}/assets/chart DEPENDS ${symbols})

file(GLOB_RECURSE fills CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/fills/*.svg)
embed_asset(${CMAKE_SOURCE_DIR}/src/graphics/assets/fill_pattern.cpp FILL_DATA fills.bin
  make_fill_patterns ARGS ${CMAKE_SOURCE_DIR}/assets/fills DEPENDS ${fills})
