#include "n2k/data/ident_xml.h"

#include <cstdlib>

#include "n2k/data/data_names.h"
#include "services/sensors/data_type.h"

namespace {

std::string Leaf(const std::string& name, int value) {
  return "<" + name + ">" + std::to_string(value) + "</" + name + ">\n";
}

std::string Branch(const std::string& name, const std::string& children) {
  return "<" + name + ">\n" + children + "</" + name + ">\n";
}

std::string NameXml(const tN2kName& name) {
  return Branch("devicename",
                Leaf("uniqueid", name.UniqueNumber()) + Leaf("mancode", name.Manufacturer()) +
                    Leaf("instance", name.deviceInstance) + Leaf("function", name.deviceFunction) +
                    Leaf("classcode", name.deviceClass) +
                    Leaf("systeminstance", name.SystemInstance()) +
                    Leaf("industrygroup", name.IndustryGroup()) + Leaf("reserved", 1));
}

long long Number(std::string_view text) {
  return std::strtoll(std::string(text).c_str(), nullptr, 10);
}

/** An element whose number, from 0 to `most`, is the field. */
template <class T>
tXmlElement Field(const char* name, T& field, int most = 255) {
  return {name, [&field, most](std::string_view text) {
            const auto number = Number(text);
            if (number >= 0 && number <= most) field = static_cast<T>(number);
          }};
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
    const tString name =
        Lower(GetDataDisplayName(DataIdent(type), tLanguage::English, false, true));
    if (name.IsEmpty() || text.FindString(name) < 0) continue;
    data.datatype = type;
    data.datamodifier = static_cast<std::uint8_t>(ModifierNamed(type, text));
    return;
  }
}

}  // namespace

std::string DeviceDataIdentXml(const tDeviceDataIdent& item) {
  const auto& [device, data] = item;
  const std::string source =
      NameXml(device.name) + Leaf("deviceclass", static_cast<int>(device.deviceclass)) +
      Leaf("devicetype", device.devicetype) + Leaf("deviceflags", device.deviceflags);
  const std::string what = Leaf("datatype", data.datatype) +
                           Leaf("datainstance", data.datainstance) +
                           Leaf("datamodifier", data.datamodifier) +
                           Leaf("dataflags", data.dataflags & ~tDataIdent::kValid);
  return Branch("devicedataident", Branch("deviceident", source) + Branch("dataident", what));
}

tXmlElement DeviceDataIdentElement(tDeviceDataIdent& item) {
  tDeviceIdent& device = item.device;
  tDataIdent& data = item.data;
  tN2kName& name = device.name;
  const tXmlElement nameElement = {
      "devicename",
      {},
      {Bits("uniqueid", name.serialWord, 0, 21), Bits("mancode", name.serialWord, 21, 11, 2047),
       Field("instance", name.deviceInstance), Field("function", name.deviceFunction),
       Field("classcode", name.deviceClass), Bits("systeminstance", name.groupByte, 0, 4, 255),
       Bits("industrygroup", name.groupByte, 4, 3, 255)}};
  const tXmlElement source = {
      "deviceident",
      {},
      {nameElement, Field("deviceclass", device.deviceclass, static_cast<int>(tDeviceClass::Any)),
       Field("devicetype", device.devicetype, tDeviceIdent::kUnknownType),
       Field("deviceflags", device.deviceflags, 15), Bits("serialnum", name.serialWord, 0, 32)}};
  // A layout may come from another boat, whose devices this one does not have.
  const auto readFlags = [&data](std::string_view text) {
    const auto flags = Number(text);
    if (flags < 0 || flags > 255) return;
    data.dataflags = static_cast<std::uint8_t>(flags | tDataIdent::kFindSource);
  };
  const tXmlElement what = {"dataident",
                            {},
                            {{"datatype", [&data](auto text) { ReadType(text, data); }},
                             Field("datainstance", data.datainstance),
                             Field("datamodifier", data.datamodifier),
                             {"dataflags", readFlags}}};
  return {"devicedataident", {}, {source, what}};
}
