# Pixel loops gain from being unrolled and vectorised.
target_compile_options(${lib} PRIVATE ${VECTORISED})
