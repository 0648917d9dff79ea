#include <gmock/gmock.h>

#include "core/little_endian.h"
#include "nav/serial/receiver_framer.h"
#include "nav/serial/sentence_framer.h"

namespace {

using testing::ElementsAre;

std::span<const std::uint8_t> BytesOf(const std::string& text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

TEST(SentenceFramer, LosesNothingInLargeChunks) {
  std::string log;
  for (int i = 0; i < 200; ++i) log += "$GPGLL," + std::to_string(i) + "*00\r\n";
  for (const std::size_t chunk : {std::size_t{1}, std::size_t{100}, log.size()}) {
    tSentenceFramer framer;
    std::vector<std::string> sentences;
    for (std::size_t at = 0; at < log.size(); at += chunk) {
      framer.Feed(BytesOf(log.substr(at, chunk)), [&](auto s) { sentences.push_back(s); });
    }
    ASSERT_EQ(sentences.size(), 200u);
    EXPECT_EQ(sentences[199], "$GPGLL,199*00");
  }
}

TEST(SentenceFramer, GoesOnAfterALineWithoutEnd) {
  tSentenceFramer framer;
  std::vector<std::string> sentences;
  const std::string endless = "$" + std::string(1000, 'x');
  framer.Feed(BytesOf(endless + "\r\n$GPGLL,1*00\r\n"), [&](auto s) { sentences.push_back(s); });
  EXPECT_THAT(sentences, ElementsAre("$GPGLL,1*00"));
}

std::vector<int> IdsIn(std::span<const std::uint8_t> bytes, std::size_t chunk) {
  tReceiverFramer framer;
  std::vector<int> ids;
  for (; !bytes.empty(); bytes = bytes.subspan(std::min(chunk, bytes.size()))) {
    framer.Feed(bytes.first(std::min(chunk, bytes.size())),
                [&](tReceiverMessage message) { ids.push_back(message.id); });
  }
  return ids;
}

/** A header that says how many words follow, with the checksum that it needs. */
std::vector<std::uint8_t> Header(std::uint16_t words) {
  std::vector<std::uint8_t> bytes = ReceiverFrame({.id = 66, .words = {}, .flags = 0});
  bytes.resize(10);
  StoreLittle(&bytes[4], words);
  const auto check = static_cast<std::uint16_t>(LoadLittle<std::uint16_t>(&bytes[8]) - words);
  StoreLittle(&bytes[8], check);
  return bytes;
}

TEST(ReceiverFramer, FindsGoodMessagesAmongDamage) {
  std::vector<std::uint8_t> bytes;
  const auto add = [&](const std::vector<std::uint8_t>& more) {
    bytes.insert(bytes.end(), more.begin(), more.end());
  };
  const auto message = [](std::int16_t id, std::size_t words) {
    return ReceiverFrame(
        {.id = id, .words = std::vector<std::uint16_t>(words, 0xBEEF), .flags = 7});
  };
  add({0xFF, 0x81, 0x00});
  add(message(1, 249));
  add(Header(0x8000));  // twice this is 0 in 16 bits
  add(Header(0x8001));
  add(Header(250));
  add(message(2, 0));
  auto cut = message(3, 20);
  cut.resize(30);
  add(cut);
  add(message(4, 3));
  auto wrong = message(5, 3);
  wrong[12] ^= 1;
  add(wrong);
  add(message(6, 49));
  for (const std::size_t chunk : {std::size_t{1}, std::size_t{7}, bytes.size()}) {
    EXPECT_THAT(IdsIn(bytes, chunk), ElementsAre(1, 2, 4, 6));
  }
}

}  // namespace
