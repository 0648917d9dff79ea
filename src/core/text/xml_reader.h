#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/** What to do with one element, or with an attribute of the element above it:
 *
 *      const std::vector<tXmlElement> gpx = {{"gpx", {}, {
 *          {"wpt", [&](auto) { point = {}; }, {
 *              {"lat", [&](auto text) { point.latitude = text; }},
 *              {"name", [&](auto text) { point.name = text; }}},
 *           [&] { points.push_back(point); }}}}}; */
struct tXmlElement {
  const char* name;  // in any letter case, and in any namespace
  /** Gets the text; an element with children gets its own name before them. */
  std::function<void(std::string_view text)> onText;
  std::vector<tXmlElement> children = {};
  std::function<void()> onEnd = {};
};

/** Walks an XML document once from front to back and holds no more than a few kilobytes of it.
 *  Elements that the table does not name are skipped whole; damage makes it skip or end early.
 *  Texts are at most 4096 bytes long, as the file has them, line ends in them turned into blanks.
 *  */
class tXmlReader {
 public:
  /** Fills the bytes as far as it can and says how many it gave; 0 or less at the end. */
  using tRead = std::function<int(std::span<std::uint8_t> bytes)>;

  /** False when the text is no XML: it must begin with "<?xml". */
  bool Open(tRead read, std::int64_t size);
  /** For documents that are known by their first element, with that line or without. */
  void OpenAnyText(tRead read, std::int64_t size);
  /** The bytes must outlive the reader. */
  bool OpenMemory(std::span<const std::uint8_t> bytes);

  /** `progress` is told the percentage now and then. */
  void Parse(const std::vector<tXmlElement>& table,
             const std::function<void(int percent)>& progress = {});
  /** Whether each element that was opened has been closed in its turn: false for a document that
   *  breaks off or has a hole. */
  bool IsWhole() const { return whole; }

 private:
  static constexpr int kEnd = -1;
  int Peek();
  int Take();
  void SkipSpaces();
  /** Drops everything up to and with the mark, or appends it to `skipped`. */
  void SkipPast(std::string_view mark, std::string* skipped = nullptr);
  std::string TakeName();
  std::string TakeValue();
  std::string TakeContent(const std::string& name);

  void Walk(const std::vector<tXmlElement>& table, const std::string& owner);
  void ReadElement(const std::vector<tXmlElement>& table);
  /** Reads to the end of a start tag; false when the element ends with it. */
  bool ReadAttributes(const tXmlElement* element);
  void SkipElement(const std::string& name);
  void SkipDeclaration();

  tRead read;
  std::int64_t size = 0;
  std::int64_t position = 0;
  std::vector<std::uint8_t> chunk;
  std::span<const std::uint8_t> rest;
  std::function<void(int)> onProgress;
  int elements = 0;
  int depth = 0;  // of open elements
  bool whole = true;
};

/** Numbers as in "12,-3": all of them, or zeros when there are fewer. */
template <std::size_t n>
std::array<int, n> ParseNumbers(std::string_view text);
