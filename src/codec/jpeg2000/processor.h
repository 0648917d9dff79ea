#pragma once

/** Work that a newer processor does better is compiled twice, and the running one chooses:
 *
 *      J2kOnThisProcessor([&]() J2K_INLINE { ... });
 *
 *  Only what is inlined into the function gains by it. */
#define J2K_INLINE __attribute__((always_inline))

#if defined(__x86_64__)
template <class tWork>
__attribute__((target("avx2,bmi,bmi2,lzcnt"), noinline)) void J2kOnNewerProcessor(tWork& work) {
  work();
}

template <class tWork>
void J2kOnThisProcessor(tWork&& work) {
  static const bool isNewer = __builtin_cpu_supports("avx2") && __builtin_cpu_supports("bmi") &&
                              __builtin_cpu_supports("bmi2") && __builtin_cpu_supports("lzcnt");
  isNewer ? J2kOnNewerProcessor(work) : work();
}
#else
template <class tWork>
void J2kOnThisProcessor(tWork&& work) {
  work();
}
#endif
