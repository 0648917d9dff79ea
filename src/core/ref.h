#pragma once

#include <atomic>
#include <cassert>
#include <memory>
#include <type_traits>
#include <utility>

#include "core/block_header.h"
#include "core/heap.h"

/** Root of what is shared or streamed through a base pointer. */
class tObject : public tOnDeviceHeap {
 public:
  virtual ~tObject() = default;
};

namespace ref {

/** Address of the block that holds *p: for a polymorphic object the start of the whole object. */
template <class T>
const void* BlockOf(const T* p) {
  if constexpr (std::is_polymorphic_v<T>) {
    return dynamic_cast<const void*>(p);
  } else {
    return p;
  }
}

inline std::atomic_ref<std::int32_t> CountOf(const void* block) {
  return std::atomic_ref<std::int32_t>(HeaderOf(block)->count);
}

inline void Add(const void* block) {
  if (IsOnDeviceHeap(block)) CountOf(block).fetch_sub(1, std::memory_order_relaxed);
}

/** True when this was the last reference: the caller ends the object. */
inline bool Drop(const void* block) {
  return IsOnDeviceHeap(block) && CountOf(block).fetch_add(1, std::memory_order_acq_rel) == -2;
}

/** False when the object has no holder any more, so that its end has begun. */
inline bool AddIfHeld(const void* block) {
  if (!IsOnDeviceHeap(block)) return true;
  auto count = CountOf(block);
  std::int32_t seen = count.load(std::memory_order_relaxed);
  while (seen < -1) {
    if (count.compare_exchange_weak(seen, seen - 1, std::memory_order_acq_rel)) return true;
  }
  return false;
}

}  // namespace ref

/** Shares an object of the device heap: the last holder ends it. A static object, or null, can be
 *  held too and is never counted. Copies may live on different tasks; one tRef itself is not shared
 *  between threads without a lock. */
template <class T>
class tRef {
 public:
  tRef() = default;
  tRef(std::nullptr_t) {}
  explicit tRef(T* p) : object(p) {
    if (object) ref::Add(ref::BlockOf(object));
  }
  tRef(const tRef& other) : tRef(other.object) {}
  tRef(tRef&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> tRef(const tRef<U>& other)
      : tRef(static_cast<T*>(other.Get())) {}
  ~tRef() { Release(); }

  tRef& operator=(tRef other) noexcept {
    std::swap(object, other.object);
    return *this;
  }

  /** For a table of plain pointers whose objects may be ending on another task: null then. The
   *  caller's lock keeps the memory itself in place. */
  static tRef IfHeld(T* p) {
    tRef held;
    if (p && ref::AddIfHeld(ref::BlockOf(p))) held.object = p;
    return held;
  }

  T* Get() const { return object; }
  T* operator->() const { return object; }
  T& operator*() const { return *object; }
  explicit operator bool() const { return object != nullptr; }
  bool operator==(const tRef& other) const { return object == other.object; }
  bool operator==(const T* other) const { return object == other; }

 private:
  void Release() {
    if (!object) return;
    const void* block = ref::BlockOf(object);
    if (!ref::Drop(block)) return;
    std::destroy_at(object);
    DeviceFree(const_cast<void*>(block));
  }

  T* object = nullptr;
};

/** Makes an object on the device heap; null when the heap is full. */
template <class T, class... Args>
tRef<T> MakeRef(Args&&... args) {
  void* memory = DeviceMalloc(sizeof(T));
  if (!memory) return nullptr;
  return tRef<T>(new (memory) T(std::forward<Args>(args)...));
}

/** Shares an array of the device heap. Plain elements start undefined, others constructed. Copies
 *  share the elements. */
template <class T>
class tRefArray {
 public:
  tRefArray() = default;
  explicit tRefArray(int n) { Allocate(n); }
  tRefArray(const tRefArray& other) : items(other.items) {
    if (items) ref::Add(items);
  }
  tRefArray(tRefArray&& other) noexcept : items(std::exchange(other.items, nullptr)) {}
  ~tRefArray() { Release(); }

  tRefArray& operator=(tRefArray other) noexcept {
    std::swap(items, other.items);
    return *this;
  }

  /** Takes a fresh block of n elements (at least one) instead of the held one. Nothing is copied.
   *  False, with nothing held, when the heap is full. */
  bool Allocate(int n) {
    Release();
    items = nullptr;
    const std::size_t elements = n < 1 ? 1 : static_cast<std::size_t>(n);
    void* memory = DeviceMalloc(elements * sizeof(T));
    if (!memory) return false;
    items = static_cast<T*>(memory);
    if constexpr (!std::is_trivially_default_constructible_v<T>) {
      std::uninitialized_default_construct_n(items, elements);
    }
    HeaderOf(items)->elements = static_cast<std::int32_t>(elements);
    ref::Add(items);
    return true;
  }

  /** Elements of the block; 0 when nothing is held. */
  int Size() const { return items ? HeaderOf(items)->elements : 0; }
  T* Get() const { return items; }
  T& At(int i) const {
    assert(i >= 0 && i < Size());
    return items[i];
  }
  T& operator[](int i) const { return At(i); }
  explicit operator bool() const { return items != nullptr; }
  bool operator==(const tRefArray& other) const { return items == other.items; }

 private:
  void Release() {
    if (!items || !ref::Drop(items)) return;
    std::destroy_n(items, Size());
    DeviceFree(items);
  }

  T* items = nullptr;
};

/** Root of objects that are handed around through tSharedHandle. */
class tSharedObject : public tOnDeviceHeap {
 public:
  virtual ~tSharedObject() = default;
  /** The last handle is gone; plain references may still hold the object. */
  virtual void OnLastHandle() {}
};

/** A use count of its own beside the references: when the last handle of a binding goes, the object
 *  hears of it although others may still hold it. */
class tSharedHandle {
 public:
  tSharedHandle() = default;
  /** Binds an object with a fresh use count. */
  explicit tSharedHandle(tRef<tSharedObject> toBind)
      : object(std::move(toBind)), useCount(MakeRef<std::atomic<int>>(1)) {}
  tSharedHandle(const tSharedHandle& other) : object(other.object), useCount(other.useCount) {
    if (useCount) ++*useCount;
  }
  tSharedHandle(tSharedHandle&&) noexcept = default;
  ~tSharedHandle() {
    if (useCount && --*useCount == 0 && object) object->OnLastHandle();
  }
  tSharedHandle& operator=(tSharedHandle other) noexcept {
    std::swap(object, other.object);
    std::swap(useCount, other.useCount);
    return *this;
  }

  const tRef<tSharedObject>& Object() const { return object; }
  explicit operator bool() const { return static_cast<bool>(object); }
  bool operator==(const tSharedHandle& other) const { return object && object == other.object; }

 private:
  tRef<tSharedObject> object;
  tRef<std::atomic<int>> useCount;
};
