# The row kernels are written for the compiler to turn into vector instructions.
set_source_files_properties(${CMAKE_SOURCE_DIR}/src/codec/jpeg2000/row_kernels.cpp
  PROPERTIES COMPILE_OPTIONS ${VECTORISED})
