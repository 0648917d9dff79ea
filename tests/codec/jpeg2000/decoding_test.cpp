#include <gtest/gtest.h>

#include "codec/jpeg2000/pictures.h"

namespace {

struct tCase {
  uint32_t width, height;
  const char* format;   // components, depth, sign and subsampling
  const char* options;  // of the encoder
};

/** The largest difference to what the other decoder makes of it, or -1 when the sizes differ. */
int32_t Difference(const std::vector<int32_t>& a, const std::vector<int32_t>& b) {
  if (a.size() != b.size()) return -1;
  int32_t largest = 0;
  for (std::size_t i = 0; i < a.size(); ++i) largest = std::max(largest, std::abs(a[i] - b[i]));
  return largest;
}

void Compare(const tCase& c, int32_t tolerance) {
  SCOPED_TRACE(testing::Message() << c.width << " x " << c.height << " " << c.format << " "
                                  << c.options);
  const tBytes file = Encode(c.width, c.height, c.format, c.options);
  const tDecoded decoded = Decode(file);
  EXPECT_EQ(decoded.result, kJ2kOk);
  EXPECT_TRUE(decoded.IsWhole());
  const int32_t difference = Difference(decoded.Values(), Expected(file));
  EXPECT_GE(difference, 0) << "the sizes differ";
  EXPECT_LE(difference, tolerance);
}

TEST(Jpeg2000, DecodesReversiblePicturesToTheVeryPixels) {
  const tCase cases[] = {
      {1, 1, "1,8,u", "-n 1"},
      {1, 1, "3,8,u", "-n 1 -d 5,3"},
      {1, 37, "1,8,u", "-n 3 -d 3,0"},
      {37, 1, "1,8,u", "-n 3 -d 0,5"},
      {5, 3, "3,8,u", "-n 2"},
      {100, 75, "1,8,u", ""},
      {100, 75, "2,8,u", "-n 1"},
      {100, 75, "3,8,u", "-n 4"},
      {100, 75, "3,8,u", "-mct 0"},
      {100, 75, "4,8,u", "-mct 0"},
      {131, 97, "3,8,u", "-d 17,9"},
      {131, 97, "1,8,s", ""},
      {131, 97, "1,1,u", ""},
      {131, 97, "1,5,u", ""},
      {131, 97, "1,12,u", ""},
      {131, 97, "1,16,u", ""},
      {131, 97, "3,16,u", ""},
      {131, 97, "1,16,s", "-n 7"},
      {120, 90, "2,8,u@1x1:2x2", "-mct 0"},
      {121, 91, "4,8,u@1x1:2x2:2x1:1x2", "-mct 0 -d 3,5"},
      {200, 150, "3,8,u", "-t 64,48"},
      {200, 150, "3,8,u", "-t 61,47 -d 33,12 -T 20,7"},
      {200, 150, "3,8,u", "-t 64,64 -p RPCL -TP R -TLM -PLT"},
      {200, 150, "3,8,u", "-r 20,5,1 -p LRCP"},
      {200, 150, "3,8,u", "-r 20,5,1 -p RLCP -TP L"},
      {200, 150, "3,8,u", "-r 20,5,1 -p RPCL -c [64,64],[32,32] -SOP -EPH"},
      {200, 150, "3,8,u", "-r 20,5,1 -p PCRL -c [64,32],[64,64] -SOP"},
      {200, 150, "3,8,u", "-r 20,5,1 -p CPRL -c [128,128] -EPH -TP C"},
      {203, 151, "4,8,u@1x1:2x2:1x2:2x1", "-mct 0 -r 9,1 -p PCRL -c [64,64] -t 90,70 -d 11,3"},
      {203, 151, "4,8,u@2x2:1x1:1x2:2x1", "-mct 0 -r 9,1 -p RPCL -c [32,64] -t 90,70 -d 11,3"},
      {203, 151, "4,8,u@1x1:2x2:1x2:2x1", "-mct 0 -p CPRL -c [64,32] -t 90,70 -d 11,3"},
      {200, 150, "3,8,u", "-r 20,5,1 -POC T0=0,0,1,3,3,RLCP/T0=0,0,3,6,3,LRCP"},
      {200, 150, "3,8,u", "-b 4,4"},
      {200, 150, "3,8,u", "-b 16,64"},
      {300, 40, "1,8,u", "-b 64,8"},
      {200, 150, "1,8,u", "-M 1"},
      {200, 150, "3,12,u", "-M 1 -r 10,4,1"},
      {200, 150, "1,8,u", "-M 2"},
      {200, 150, "1,16,u", "-M 4 -r 10,1"},
      {200, 150, "1,16,u", "-M 5 -r 10,1"},
      {200, 150, "1,8,u", "-M 8"},
      {200, 150, "1,8,u", "-M 16"},
      {200, 150, "1,8,u", "-M 32"},
      {200, 150, "3,8,u", "-M 63 -r 10,1"},
      {200, 150, "3,8,u", "-r 30"},
      {200, 150, "3,8,u", "-ROI c=0,U=12"},
  };
  for (const tCase& c : cases) Compare(c, 0);
}

TEST(Jpeg2000, DecodesIrreversiblePicturesWithinOneLevel) {
  const tCase cases[] = {
      {1, 1, "1,8,u", "-I -n 1"},
      {1, 37, "1,8,u", "-I -n 1"},
      {5, 3, "3,8,u", "-I -n 2"},
      {100, 75, "1,8,u", "-I"},
      {131, 97, "3,8,u", "-I -r 20,10 -d 17,9"},
      {131, 97, "3,8,u", "-I -r 100"},
      {131, 97, "1,8,s", "-I -r 8"},
      {200, 150, "3,8,u", "-I -t 64,48 -r 12 -M 1"},
      {200, 150, "1,12,u", "-I -r 8 -GuardBits 1"},
      {200, 150, "4,8,u@1x1:2x2:2x1:1x2", "-I -mct 0 -r 8 -p PCRL -c [64,64]"},
  };
  for (const tCase& c : cases) Compare(c, 1);
}

}  // namespace
