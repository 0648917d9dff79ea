#include <gtest/gtest.h>

#include <cstring>
#include <set>

#include "codec/jpeg2000/pictures.h"

namespace {

TEST(Jpeg2000Interface, TellsWhatThePictureIs) {
  const tBytes file = Encode(203, 151, "3,8,u",
                             "-t 64,50 -d 7,3 -T 2,1 -n 4 -b 32,16 -M 9 -p RPCL -SOP -EPH -r 9,1");
  tOpened decoder(file);
  const struct {
    int32_t code;
    int64_t value;
  } facts[] = {
      {kJ2kWidth, 203},        {kJ2kHeight, 151},
      {kJ2kComponentCount, 3}, {kJ2kDepth, 8},
      {kJ2kSigned, 0},         {kJ2kTileWidth, 64},
      {kJ2kTileHeight, 50},    {kJ2kTileCount, 16},
      {kJ2kIsJp2, 0},          {kJ2kXsiz, 210},
      {kJ2kYsiz, 154},         {kJ2kXOsiz, 7},
      {kJ2kYOsiz, 3},          {kJ2kXTOsiz, 2},
      {kJ2kYTOsiz, 1},         {kJ2kColourSpace, kJ2kSrgb},
      {kJ2kPacketMarkers, 3},  {kJ2kProgression, 2},
      {kJ2kLayers, 2},         {kJ2kGuardBits, 2},
      {kJ2kReversible, 1},     {kJ2kLevels, 3},
      {kJ2kBlockWidth, 32},    {kJ2kBlockHeight, 16},
      {kJ2kBlockStyle, 9},
  };
  for (const auto& fact : facts) EXPECT_EQ(decoder.Get(fact.code, 5, 1), fact.value) << fact.code;
}

TEST(Jpeg2000Interface, RefusesWhatCannotBeSet) {
  tOpened decoder(Encode(30, 20, "1,8,u", "-n 2"));
  const struct {
    int32_t code;
    int64_t value;
    int32_t result;
  } cases[] = {
      {kJ2kWidth, 1, kJ2kReadOnlyParameter},    {kJ2kPacketMarkers, 1, kJ2kReadOnlyParameter},
      {kJ2kTileCount, 1, kJ2kUnknownParameter}, {99, 1, kJ2kUnknownParameter},
      {40, 1, kJ2kUnavailableParameter},        {kJ2kReduction, 3, kJ2kBadValue},
      {kJ2kReduction, 0, kJ2kBadValue},         {kJ2kReduction, 32, kJ2kOk},
      {kJ2kEnlargement, 64, kJ2kScaledAway},    {kJ2kEnlargement, 3, kJ2kBadValue},
      {kJ2kByteOrder, 2, kJ2kBadValue},
  };
  for (const auto& c : cases)
    EXPECT_EQ(J2kSetParameter(decoder, c.code, c.value), c.result) << c.code;
  tJ2kValue value;
  EXPECT_EQ(J2kGetParameter(decoder, 40, &value), kJ2kUnavailableParameter);
  EXPECT_EQ(J2kGetParameter(decoder, kJ2kReduction, &value), kJ2kUnknownParameter);
  EXPECT_EQ(J2kGetParameter(decoder, kJ2kDepth, &value, 0, 1), kJ2kBadComponent);
  EXPECT_EQ(J2kGetParameter(decoder, kJ2kLayers, &value, 1, 0), kJ2kBadTile);
  EXPECT_EQ(J2kGetParameter(decoder, kJ2kDepth, nullptr), kJ2kNullArgument);
}

TEST(Jpeg2000Interface, StopsWhenTheCallerWants) {
  tOpened decoder(Encode(30, 20, "1,8,u", "-n 2"));
  J2kSetParameter(
      decoder, kJ2kRowFunction, +[](const void*, int32_t, int32_t row, int32_t, int32_t, void*) {
        return row == 7 ? 123 : 0;
      });
  EXPECT_EQ(J2kDecode(decoder), 123);
  J2kSetParameter(
      decoder, kJ2kAbortFunction, +[](void*) { return 1; });
  EXPECT_EQ(J2kDecode(decoder), kJ2kAborted);
}

/** Memory that gives out after some requests, and remembers what it lent. */
struct tScarceMemory {
  int left;
  std::set<void*> lent;

  static void* Allocate(std::size_t size, void* self) {
    auto& memory = *static_cast<tScarceMemory*>(self);
    if (memory.left-- <= 0) return nullptr;
    return *memory.lent.insert(std::malloc(size)).first;
  }
  static int32_t Free(void* block, void* self) {
    EXPECT_EQ(static_cast<tScarceMemory*>(self)->lent.erase(block), 1u);
    std::free(block);
    return 0;
  }
};

TEST(Jpeg2000Interface, SurvivesEveryLackOfMemory) {
  const tBytes file = Encode(90, 70, "3,8,u", "-r 9,1 -t 60,70 -M 4");
  for (int requests = 0;; ++requests) {
    tScarceMemory memory{requests, {}};
    int32_t result;
    {
      tOpened decoder(file, tScarceMemory::Allocate, tScarceMemory::Free, &memory);
      result = decoder.result ? decoder.result : J2kDecode(decoder);
    }
    EXPECT_TRUE(memory.lent.empty());
    if (result == kJ2kOk) break;
    ASSERT_EQ(result, kJ2kNoMemory) << requests;
  }
}

TEST(Jpeg2000Interface, KnowsAClosedHandle) {
  // The memory outlives the handle here, as in an arena.
  static uint8_t arena[1 << 22];
  static std::size_t used = 0;
  const tBytes file = Encode(30, 20, "1,8,u", "-n 2");
  tJ2kDecoder* decoder = nullptr;
  const tJ2kCallbacks callbacks = {
      [](std::size_t size, void*) {
        return static_cast<void*>(arena + (used += (size + 15) / 16 * 16) - (size + 15) / 16 * 16);
      },
      nullptr,
      [](void*, void*) { return int32_t{0}; },
      nullptr,
      [](void* to, uint32_t offset, uint32_t length, void* from) {
        const auto& bytes = *static_cast<const tBytes*>(from);
        length = offset < bytes.size()
                     ? std::min(length, static_cast<uint32_t>(bytes.size()) - offset)
                     : 0;
        std::memcpy(to, bytes.data() + std::min<std::size_t>(offset, bytes.size()), length);
        return length;
      },
      const_cast<tBytes*>(&file)};
  ASSERT_EQ(J2kCreate(&decoder, callbacks), kJ2kOk);
  EXPECT_EQ(J2kClose(decoder), kJ2kOk);
  EXPECT_EQ(J2kClose(decoder), kJ2kBadHandle);
  EXPECT_EQ(J2kDecode(decoder), kJ2kBadHandle);
  EXPECT_EQ(J2kClose(nullptr), kJ2kBadHandle);
  EXPECT_EQ(J2kCreate(nullptr, callbacks), kJ2kNullArgument);
  EXPECT_EQ(J2kCreate(&decoder, {}), kJ2kNoReadFunction);
}

}  // namespace
