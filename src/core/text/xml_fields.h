#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "core/text/xml_reader.h"

/** Builds a document in memory, an element or a tag on each line. */
class tXmlWriter {
 public:
  /** Goes on behind what `document` holds. */
  explicit tXmlWriter(std::string& document) : document(document) {}

  void Open(std::string_view name);
  void Close(std::string_view name);
  /** Any bytes: those that mean something in XML are written so that tXmlReader gives them back. */
  void Text(std::string_view name, std::string_view text);
  /** With commas between them, as ParseNumbers reads them. */
  void Numbers(std::string_view name, std::initializer_list<int> numbers);
  void Number(std::string_view name, auto number) { Numbers(name, {static_cast<int>(number)}); }

 private:
  std::string& document;
};

/** The digits that a text begins with; 0 when there are none, or too many. */
int LeadingNumber(std::string_view text);

/** An element that reads a number into a field. */
inline tXmlElement XmlNumber(const char* name, int& field) {
  return {name, [&field](std::string_view text) { field = LeadingNumber(text); }};
}

/** The same for numbers from 0 to `highest`; others leave the field as it is. */
template <class T>
tXmlElement XmlNumber(const char* name, T& field, auto highest) {
  return {name, [&field, highest](std::string_view text) {
            const int number = LeadingNumber(text);
            if (number >= 0 && number <= static_cast<int>(highest)) field = static_cast<T>(number);
          }};
}
