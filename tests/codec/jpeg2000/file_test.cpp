#include <gtest/gtest.h>

#include "codec/jpeg2000/jpeg2000_metadata.h"
#include "codec/jpeg2000/pictures.h"

namespace {

tBytes Number(uint64_t value, int bytes) {
  tBytes out;
  while (bytes--) out.push_back(static_cast<uint8_t>(value >> 8 * bytes));
  return out;
}
tBytes Text(const std::string& text) { return {text.begin(), text.end()}; }
tBytes operator+(tBytes a, const tBytes& b) {
  a.insert(a.end(), b.begin(), b.end());
  return a;
}
tBytes Box(const char* type, const tBytes& contents) {
  return Number(contents.size() + 8, 4) + Text(type) + contents;
}

const tBytes kSignature = Box("jP  ", {13, 10, 0x87, 10});
const tBytes kType = Box("ftyp", Text("jp2 ") + Number(0, 4) + Text("jp2 "));

/** A file around a picture, with these boxes in its header and these behind it. */
tBytes File(const tBytes& header, const tBytes& codestream, const tBytes& behind = {}) {
  return kSignature + kType + Box("jp2h", header) + Box("jp2c", codestream) + behind;
}

tBytes Enumerated(uint8_t precedence, uint32_t space) {
  return Box("colr", tBytes{1, precedence, 0} + Number(space, 4));
}

tBytes Profile(const char* deviceClass, const char* space) {
  tBytes profile(128);
  const auto put = [&](std::size_t at, const tBytes& bytes) {
    std::copy(bytes.begin(), bytes.end(), profile.begin() + static_cast<std::ptrdiff_t>(at));
  };
  put(0, Number(128, 4));
  put(12, Text(deviceClass));
  put(16, Text(space));
  put(20, Text("XYZ "));
  put(36, Text("acsp"));
  return profile;
}

const tBytes& Picture() {
  static const tBytes picture = Encode(30, 20, "3,8,u", "-n 2 -C note");
  return picture;
}

TEST(Jpeg2000File, ChoosesTheColoursThatComeFirst) {
  const struct {
    tBytes header;
    int32_t space;
  } cases[] = {
      {Enumerated(0, 16), kJ2kSrgb},
      {Enumerated(0, 17) + Enumerated(1, 18), kJ2kSycc},
      {Enumerated(0, 17) + Enumerated(0, 18), kJ2kGrey},
      {Enumerated(100, 19) + Enumerated(0, 16), kJ2kSrgb},  // 19 means nothing here
      {Enumerated(0, 14), kJ2kLab},
      {Box("colr", tBytes{2, 0, 0} + Profile("mntr", "RGB ")), kJ2kIcc},
      {{}, kJ2kSrgb},
  };
  for (const auto& c : cases) {
    tOpened file(File(c.header, Picture()));
    ASSERT_EQ(file.result, kJ2kOk);
    EXPECT_EQ(file.Get(kJ2kIsJp2), 1);
    EXPECT_EQ(file.Get(kJ2kColourSpace), c.space);
    EXPECT_EQ(J2kSetParameter(file, kJ2kColourSpace, c.space), kJ2kOk);
    EXPECT_EQ(J2kSetParameter(file, kJ2kColourSpace, kJ2kCmyk), kJ2kWrongColourSpace);
    EXPECT_EQ(J2kSetParameter(file, kJ2kColourSpace, 15), kJ2kBadValue);
  }
}

TEST(Jpeg2000File, KnowsWhatProfilesAreFor) {
  tOpened file(File(Box("colr", tBytes{2, 0, 0} + Profile("mntr", "RGB ")), Picture()));
  bool isUsable = false;
  EXPECT_EQ(J2kCheckIccProfile(file, &isUsable), kJ2kOk);
  EXPECT_TRUE(isUsable);
  tJ2kBytes profile;
  EXPECT_EQ(J2kGetIccProfile(file, &profile), kJ2kOk);
  EXPECT_EQ(profile.size(), 128u);
  std::span<const int32_t> lab;
  EXPECT_EQ(J2kGetLabParameters(file, &lab), kJ2kWrongColourSpace);

  tOpened labFile(File(Enumerated(0, 14), Picture()));
  EXPECT_EQ(J2kGetLabParameters(labFile, &lab), kJ2kOk);
  EXPECT_EQ(std::vector<int32_t>(lab.begin(), lab.end()),
            (std::vector<int32_t>{100, 0, 170, 128, 200, 128, 0x00443530}));
}

TEST(Jpeg2000File, OrdersChannelsByTheirColours) {
  // Blue, green and red are stored in this order.
  const tBytes definitions =
      Box("cdef", Number(3, 2) + Number(0, 2) + Number(0, 2) + Number(3, 2) + Number(1, 2) +
                      Number(0, 2) + Number(2, 2) + Number(2, 2) + Number(0, 2) + Number(1, 2));
  const tDecoded plain = Decode(File(Enumerated(0, 16), Picture()));
  const tDecoded ordered = Decode(File(Enumerated(0, 16) + definitions, Picture()));
  for (std::size_t c = 0; c < 3; ++c) {
    EXPECT_EQ(ordered.channels[c].values, plain.channels[2 - c].values);
  }
}

TEST(Jpeg2000File, HandsOutThePalette) {
  const tBytes picture = Encode(30, 20, "1,8,u", "-n 2");
  const tBytes palette = Box(
      "pclr", Number(2, 2) + tBytes{3, 7, 7, 11} + tBytes{1, 2, 0x0F, 3} + tBytes{4, 5, 0x0E, 6});
  // Red comes from the second column, green from the third, blue from the first.
  const tBytes mapping = Box("cmap", tBytes{0, 0, 1, 1, 0, 0, 1, 2, 0, 0, 1, 0});
  tOpened file(File(Enumerated(0, 16) + palette + mapping, picture));
  ASSERT_EQ(file.result, kJ2kOk);
  EXPECT_EQ(file.Get(kJ2kColourSpace), kJ2kSrgb + 1);
  tJ2kPaletteView view;
  EXPECT_EQ(J2kGetPalette(file, &view), kJ2kOk);
  EXPECT_EQ(std::vector<int32_t>(view.values.begin(), view.values.end()),
            (std::vector<int32_t>{2, 0xF03, 1, 5, 0xE06, 4}));
  std::span<const tJ2kChannel> channels;
  EXPECT_EQ(J2kGetChannelMap(file, &channels), kJ2kOk);
  EXPECT_EQ(channels.size(), 3u);
}

TEST(Jpeg2000File, FindsNotesBeforeAndBehindThePicture) {
  const tBytes id = {0x33, 0xC7, 0xA4, 0xD2, 0xB8, 0x1D, 0x47, 0x23,
                     0xA0, 0xBA, 0xF1, 0xA3, 0xE0, 0x97, 0xAD, 0x38};
  const tBytes info =
      Box("uinf", Box("ulst", Number(1, 2) + id) + Box("url ", Number(0, 4) + Text("here")));
  const tBytes behind = Box("xml ", Text("<a/>")) + Box("jp2i", {}) +
                        Box("uuid", id + Text("place")) + info + Number(100, 4) + Text("xml ") +
                        Text("cut");
  tOpened file(File(Enumerated(0, 16), Picture(), behind));
  uint32_t count = 0;
  EXPECT_EQ(J2kGetXmlBoxCount(file, &count), kJ2kOk);
  EXPECT_EQ(count, 2u);
  tJ2kBytes bytes, ids;
  const auto text = [](tJ2kBytes b) { return std::string(b.begin(), b.end()); };
  EXPECT_EQ(J2kGetXmlBox(file, 0, &bytes), kJ2kOk);
  EXPECT_EQ(text(bytes), "<a/>");
  EXPECT_EQ(J2kGetIprBox(file, 0, &bytes), kJ2kOk);
  EXPECT_EQ(text(bytes), "");
  EXPECT_EQ(J2kGetXmlBox(file, 1, &bytes), kJ2kShortMetadata);
  EXPECT_EQ(text(bytes), "cut");
  EXPECT_EQ(J2kGetXmlBox(file, 2, &bytes), kJ2kBadMetadataIndex);
  EXPECT_EQ(J2kGetKnownUuidBox(file, 0, &bytes), kJ2kOk);
  EXPECT_EQ(text(bytes), "place");
  EXPECT_EQ(J2kGetUuidInfo(file, 0, &ids, &bytes), kJ2kOk);
  EXPECT_EQ(tBytes(ids.begin(), ids.end()), id);
  EXPECT_EQ(text(bytes), "here");
  uint16_t registration = 0;
  EXPECT_EQ(J2kGetComment(file, 0, &registration, &bytes), kJ2kOk);
  EXPECT_EQ(registration, 1);
  EXPECT_EQ(text(bytes), "note");
}

TEST(Jpeg2000File, TellsTheResolution) {
  const tBytes capture =
      Box("resc", Number(300, 2) + Number(1, 2) + Number(150, 2) + Number(1, 2) + tBytes{2, 2});
  tOpened file(File(Enumerated(0, 16) + Box("res ", capture), Picture()));
  tJ2kResolutionInfo resolution;
  EXPECT_EQ(J2kGetResolution(file, 0, kJ2kPerInch, &resolution), kJ2kOk);
  EXPECT_EQ(resolution.verticalRounded, 762);
  EXPECT_EQ(resolution.horizontalRounded, 381);
  EXPECT_EQ(J2kGetResolution(file, 1, kJ2kPerMetre, &resolution), kJ2kOk);
  EXPECT_EQ(resolution.verticalRounded, 0);
}

TEST(Jpeg2000File, RefusesDamagedBoxes) {
  const struct {
    tBytes header;
    int32_t result;
  } cases[] = {
      {Box("pclr", Number(1, 2) + tBytes{1, 32} + Number(0, 5)), kJ2kUnsupported},
      {Box("res ", Box("resc", tBytes(12))), kJ2kBadResolutionBox},
      {Box("cmap", {0, 0, 0, 0}), kJ2kMappingWithoutPalette},
      {Number(0, 4) + Text("cdef"), kJ2kInconsistent},  // would never end
      {Box("colr", tBytes{2, 0, 0} + tBytes(50)), kJ2kBadIccProfile},
      {Number(5, 4) + Text("colr"), kJ2kInconsistent},
  };
  for (const auto& c : cases) EXPECT_EQ(tOpened(File(c.header, Picture())).result, c.result);
}

}  // namespace
