# The second glyph page is one table for fonts and texts; here its code points become an initialiser.
set(page1 ${CMAKE_SOURCE_DIR}/assets/lang/page1.tsv)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${page1})
file(STRINGS ${page1} rows REGEX "^[0-9A-F][0-9A-F]\t")
list(TRANSFORM rows REPLACE "^(..)\t([0-9A-F]+).*" "{0x\\1, 0x\\2},\n")
string(CONCAT rows ${rows})
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/made/core/text/page1.inc CONTENT "${rows}" @ONLY)
target_include_directories(core PRIVATE ${CMAKE_BINARY_DIR}/made)

# The language tables become part of the program as they stand.
embed_tables(core/text/built_in_texts.cpp LANGUAGE_TABLES ${CMAKE_SOURCE_DIR}/assets/lang)
