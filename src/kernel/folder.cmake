# The kernel hears when a function-local static is initialised: static_guard.h.
target_link_options(kernel INTERFACE
  LINKER:--wrap=__cxa_guard_acquire,--wrap=__cxa_guard_release,--wrap=__cxa_guard_abort
  LINKER:--undefined=__wrap___cxa_guard_acquire)
