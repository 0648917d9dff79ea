#include "n2k/data/ident_xml.h"

#include <cstdlib>

#include "core/text/xml_fields.h"
#include "n2k/data/data_names.h"
#include "userdata/data_type.h"

namespace {

void WriteName(tXmlWriter& xml, const tN2kName& name) {
  xml.Open("devicename");
  xml.Number("uniqueid", name.UniqueNumber());
  xml.Number("mancode", name.Manufacturer());
  xml.Number("instance", name.deviceInstance);
  xml.Number("function", name.deviceFunction);
  xml.Number("classcode", name.deviceClass);
  xml.Number("systeminstance", name.SystemInstance());
  xml.Number("industrygroup", name.IndustryGroup());
  xml.Number("reserved", 1);
  xml.Close("devicename");
}

/** Serial numbers take all of 32 bits. */
long long Number(std::string_view text) {
  return std::strtoll(std::string(text).c_str(), nullptr, 10);
}

/** An element whose number gives `count` bits of the field. Without a `most` any number will do. */
template <class T>
tXmlElement Bits(const char* name, T& field, int first, int count, int most = 0) {
  return {name, [=, &field](std::string_view text) {
            const auto number = Number(text);
            if (most > 0 && (number < 0 || number > most)) return;
            const std::uint64_t mask = ((1ULL << count) - 1) << first;
            field = static_cast<T>((field & ~mask) |
                                   (static_cast<std::uint64_t>(number) << first & mask));
          }};
}

tString Lower(tString text) {
  text.ToLower();
  return text;
}

int ModifierNamed(int type, const tString& text) {
  int best = 0;
  std::ptrdiff_t mostInCommon = 0;
  for (int modifier = 0; modifier <= LastNamedModifier(type); ++modifier) {
    const tString word = Lower(GetModifierText(DataIdent(type, modifier)));
    const auto inCommon = std::ranges::mismatch(word, text).in1 - word.begin();
    if (inCommon <= mostInCommon) continue;
    mostInCommon = inCommon;
    best = modifier;
  }
  return best;
}

void ReadType(std::string_view said, tDataIdent& data) {
  const auto number = Number(said);
  data.datatype = number >= 0 && number < kDataTypes ? static_cast<int>(number) : kNoData;
  const tString text = Lower(said);
  for (int type = 0; type < kDataTypes; ++type) {
    const tString name = Lower(GetDataKindName(DataIdent(type), tLanguage::English));
    if (name.IsEmpty() || text.FindString(name) < 0) continue;
    data.datatype = type;
    data.datamodifier = static_cast<std::uint8_t>(ModifierNamed(type, text));
    return;
  }
}

}  // namespace

std::string DeviceDataIdentXml(const tDeviceDataIdent& item) {
  const auto& [device, data] = item;
  std::string text;
  tXmlWriter xml(text);
  xml.Open("devicedataident");
  xml.Open("deviceident");
  WriteName(xml, device.name);
  xml.Number("deviceclass", device.deviceclass);
  xml.Number("devicetype", device.devicetype);
  xml.Number("deviceflags", device.deviceflags);
  xml.Close("deviceident");
  xml.Open("dataident");
  xml.Number("datatype", data.datatype);
  xml.Number("datainstance", data.datainstance);
  xml.Number("datamodifier", data.datamodifier);
  xml.Number("dataflags", data.dataflags & ~tDataIdent::kValid);
  xml.Close("dataident");
  xml.Close("devicedataident");
  return text;
}

tXmlElement DeviceDataIdentElement(tDeviceDataIdent& item) {
  tDeviceIdent& device = item.device;
  tDataIdent& data = item.data;
  tN2kName& name = device.name;
  const tXmlElement nameElement = {
      "devicename",
      {},
      {Bits("uniqueid", name.serialWord, 0, 21), Bits("mancode", name.serialWord, 21, 11, 2047),
       XmlNumber("instance", name.deviceInstance, 255),
       XmlNumber("function", name.deviceFunction, 255),
       XmlNumber("classcode", name.deviceClass, 255),
       Bits("systeminstance", name.groupByte, 0, 4, 255),
       Bits("industrygroup", name.groupByte, 4, 3, 255)}};
  const tXmlElement source = {
      "deviceident",
      {},
      {nameElement, XmlNumber("deviceclass", device.deviceclass, tDeviceClass::Any),
       XmlNumber("devicetype", device.devicetype, tDeviceIdent::kUnknownType),
       XmlNumber("deviceflags", device.deviceflags, 15),
       Bits("serialnum", name.serialWord, 0, 32)}};
  // A layout may come from another boat, whose devices this one does not have.
  const auto readFlags = [&data](std::string_view text) {
    const auto flags = Number(text);
    if (flags < 0 || flags > 255) return;
    data.dataflags = static_cast<std::uint8_t>(flags | tDataIdent::kFindSource);
  };
  const tXmlElement what = {"dataident",
                            {},
                            {{"datatype", [&data](auto text) { ReadType(text, data); }},
                             XmlNumber("datainstance", data.datainstance, 255),
                             XmlNumber("datamodifier", data.datamodifier, 255),
                             {"dataflags", readFlags}}};
  return {"devicedataident", {}, {source, what}};
}
