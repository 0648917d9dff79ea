#pragma once

#include <cstddef>
#include <cstdint>

/** The device heap: one arena for the firmware's shared objects, with the instrument's limit of 52
 *  MiB on what is counted in use. Every call is a safe point and may come from any thread. */
constexpr std::int32_t kDeviceHeapSize = 0x3400000;

/** Memory for n bytes, aligned for doubles and pointers, with a reference count before it that says
 *  "nobody yet". When the heap is full the block cache is asked to give back; null when it has
 *  nothing left. */
void* DeviceMalloc(std::size_t n);
/** Takes blocks of DeviceMalloc only, never null. */
void DeviceFree(void* payload);

std::int32_t DeviceHeapBytesInUse();
std::int32_t DeviceHeapPeakBytes();
/** What a request of n bytes would leave over of the free memory that serves it: a few bytes when a
 *  block of that size has been given back, negative when the request would pass the limit. The
 *  block cache gives memory back by it. */
std::int32_t DeviceHeapSpareFor(std::size_t n);

/** Blocks for the picture codecs: not counted in use, no reference count, null at once when
 *  full. */
void* DeviceRawMalloc(std::size_t n);
void* DeviceRawCalloc(std::size_t count, std::size_t size);
void DeviceRawFree(void* memory);

/** Asked when an allocation fails: frees something and says true, or false when nothing is left.
 *  Called with the kernel lock held. */
void SetDeviceHeapReserve(bool (*freeSomeMemory)());

/** Where counted blocks lie. Objects elsewhere (static ones) are shared without counting. */
bool IsOnDeviceHeap(const void* p);

/** Base for classes whose objects live on the device heap when made with `new`. */
struct tOnDeviceHeap {
  static void* operator new(std::size_t n);
  static void* operator new(std::size_t, void* where) { return where; }
  static void operator delete(void* p);
  static void operator delete(void*, void*) {}
};
