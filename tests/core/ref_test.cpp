#include "core/ref.h"

#include <gtest/gtest.h>

namespace {

struct tCounted : tObject {
  explicit tCounted(int& alive) : alive(alive) { ++alive; }
  ~tCounted() override { --alive; }
  int& alive;
};

TEST(Ref, LastHolderEndsTheObject) {
  int alive = 0;
  const int before = DeviceHeapBytesInUse();
  {
    tRef<tCounted> first = MakeRef<tCounted>(alive);
    tRef<tObject> second = first;
    first = nullptr;
    EXPECT_EQ(alive, 1);
  }
  EXPECT_EQ(alive, 0);
  EXPECT_EQ(DeviceHeapBytesInUse(), before);
}

TEST(Ref, StaticObjectsAreHeldWithoutCounting) {
  int alive = 0;
  tCounted outside(alive);
  { tRef<tCounted> held(&outside); }
  EXPECT_EQ(alive, 1);
}

TEST(Ref, NobodyRevivesAnObjectThatIsEnding) {
  struct tEnding : tObject {
    ~tEnding() override { revived = static_cast<bool>(tRef<tEnding>::IfHeld(this)); }
    explicit tEnding(bool& revived) : revived(revived) {}
    bool& revived;
  };
  bool revived = true;
  MakeRef<tEnding>(revived);
  EXPECT_FALSE(revived);
}

TEST(SharedHandle, LastHandleIsToldOnceWhileReferencesLiveOn) {
  struct tCard : tSharedObject {
    int lastHandles = 0;
    void OnLastHandle() override { ++lastHandles; }
  };
  auto card = MakeRef<tCard>();
  {
    tSharedHandle first(card);
    tSharedHandle second = first;
    first = tSharedHandle();
    EXPECT_EQ(card->lastHandles, 0);
  }
  EXPECT_EQ(card->lastHandles, 1);
}

TEST(SharedHandle, OnlyThoseOfOneObjectAreEqual) {
  const auto object = MakeRef<tSharedObject>();
  const tSharedHandle handle(object), again(object), other(MakeRef<tSharedObject>()), empty;
  EXPECT_TRUE(handle == again);
  EXPECT_TRUE(handle != other);
  EXPECT_TRUE(empty != empty);
  EXPECT_FALSE(empty.Object());
}

TEST(RefArray, ElementsAreConstructedSharedAndDestroyedTogether) {
  int alive = 0;
  auto object = MakeRef<tCounted>(alive);
  tRefArray<tRef<tCounted>> array(3);
  array[2] = std::move(object);
  auto copy = array;
  array = {};
  EXPECT_EQ(alive, 1);
  EXPECT_EQ(copy.Size(), 3);
  copy = {};
  EXPECT_EQ(alive, 0);
}

}  // namespace
