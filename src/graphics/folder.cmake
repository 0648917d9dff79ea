include(${CMAKE_SOURCE_DIR}/tools/assets/embed.cmake)

set(fonts ${CMAKE_SOURCE_DIR}/assets/fonts/fonts.tsv ${CMAKE_SOURCE_DIR}/assets/lang/page1.tsv)
embed_asset(${CMAKE_SOURCE_DIR}/src/graphics/assets/font_face.cpp FONT_DATA fonts.bin make_fonts
  ARGS ${fonts} DEPENDS ${fonts})

file(GLOB_RECURSE icons CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/icons/*.svg)
embed_asset(${CMAKE_SOURCE_DIR}/src/graphics/assets/icon_picture.cpp ICON_DATA icons.bin make_icons
  ARGS ${CMAKE_SOURCE_DIR}/assets/icons DEPENDS ${icons})
