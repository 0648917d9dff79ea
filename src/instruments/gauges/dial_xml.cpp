#include "instruments/gauges/dial_xml.h"

#include <strings.h>

#include "core/text/translate.h"
#include "core/text/xml_fields.h"

namespace {

/** One field of all six zones: an element with the lower and the upper three in it. */
template <class T>
void WriteZones(tXmlWriter& xml, const std::string& name, const tDialInfo& info,
                T tGaugeZone::*field) {
  const auto& z = info.zones;
  xml.Open(name);
  xml.Numbers(name + "lower", {z[0].*field, z[1].*field, z[2].*field});
  xml.Numbers(name + "upper", {z[3].*field, z[4].*field, z[5].*field});
  xml.Close(name);
}

template <class T>
tXmlElement ThreeZones(const char* name, tGaugeZone* first, T tGaugeZone::*field) {
  return {name, [=](std::string_view text) {
            const auto numbers = ParseNumbers<3>(text);
            for (int i = 0; i < 3; ++i) first[i].*field = static_cast<T>(numbers[i]);
          }};
}

tXmlElement Pair(const char* name, int& first, int& second) {
  return {name, [&](std::string_view text) {
            const auto numbers = ParseNumbers<2>(text);
            first = numbers[0];
            second = numbers[1];
          }};
}

tXmlElement Switch(const char* name, bool& on) {
  return {name,
          [&](std::string_view text) { on = strcasecmp(std::string(text).c_str(), "false") != 0; }};
}

tXmlElement TranslatedText(const char* name, tString& to) {
  return {name, [&](std::string_view text) { to = Tr(tString::FromMarkupText(text).ToUtf8()); }};
}

std::vector<tXmlElement> MeasureElements(tDialMeasures& m) {
  return {Pair("dialsize", m.dialsize[0], m.dialsize[1]),
          XmlNumber("bezelthickness", m.bezelthickness),
          XmlNumber("minortickradius", m.minortickradius),
          XmlNumber("majortickradius", m.majortickradius),
          XmlNumber("needlelength", m.needlelength),
          Pair("needlecenter", m.needlecenter[0], m.needlecenter[1])};
}

}  // namespace

void WriteDialInfoXml(const tDialInfo& info, tXmlWriter& xml) {
  const auto word = [](bool on) { return on ? "true" : "false"; };
  xml.Open("dialinfo");
  xml.Text("imagename", info.imagename.ToMarkupText());
  xml.Text("dialtext", info.dialtext.ToMarkupText());
  xml.Text("unitstext", info.unitstext.ToMarkupText());
  xml.Numbers("anglerange", {info.startAngle, info.endAngle});
  xml.Numbers("valuerange", {info.minValue, info.maxValue});
  xml.Numbers("tickmarks", {info.minorStep, info.majorStep});
  xml.Text("showbezel", word(info.showbezel));
  xml.Text("showticks", word(info.showticks));
  xml.Text("showunits", word(info.showunits));
  xml.Number("tickstyle", info.tickstyle);
  xml.Number("needledir", info.needledir);
  xml.Number("needletype", info.needletype);
  xml.Number("dialstyle", info.dialstyle);
  xml.Number("transparency", info.transparency);
  xml.Number("colorscheme", info.colorscheme);
  xml.Number("textplacement", info.textplacement);
  WriteZones(xml, "showthresh", info, &tGaugeZone::shown);
  WriteZones(xml, "threshmin", info, &tGaugeZone::start);
  WriteZones(xml, "threshmax", info, &tGaugeZone::end);
  xml.Close("dialinfo");
}

tXmlElement DialInfoElement(tDialInfo& info, tDialMeasures* measures) {
  tGaugeZone* const lower = &info.zones[kLowerNormalZone];
  tGaugeZone* const upper = &info.zones[kUpperNormalZone];
  std::vector<tXmlElement> children = {
      {"imagename", [&](std::string_view text) { info.imagename = tString::FromMarkupText(text); }},
      TranslatedText("dialtext", info.dialtext),
      TranslatedText("unitstext", info.unitstext),
      Pair("anglerange", info.startAngle, info.endAngle),
      Pair("valuerange", info.minValue, info.maxValue),
      Pair("tickmarks", info.minorStep, info.majorStep),
      Switch("showbezel", info.showbezel),
      Switch("showticks", info.showticks),
      Switch("showunits", info.showunits),
      XmlNumber("tickstyle", info.tickstyle, tTickStyle::CompassPoints),
      XmlNumber("needledir", info.needledir, tFillDirection::RightToLeft),
      XmlNumber("needletype", info.needletype, tNeedle::Big),
      XmlNumber("dialstyle", info.dialstyle, tDialStyle::Counter),
      XmlNumber("transparency", info.transparency, 100),
      XmlNumber("colorscheme", info.colorscheme, tGaugeColours::White),
      XmlNumber("textplacement", info.textplacement, tTextPlacement::Left),
      {"showthresh",
       {},
       {ThreeZones("showthreshlower", lower, &tGaugeZone::shown),
        ThreeZones("showthreshupper", upper, &tGaugeZone::shown)}},
      {"threshmin",
       {},
       {ThreeZones("threshminlower", lower, &tGaugeZone::start),
        ThreeZones("threshminupper", upper, &tGaugeZone::start)}},
      {"threshmax",
       {},
       {ThreeZones("threshmaxlower", lower, &tGaugeZone::end),
        ThreeZones("threshmaxupper", upper, &tGaugeZone::end)}},
  };
  if (measures) {
    for (tXmlElement& element : MeasureElements(*measures)) children.push_back(std::move(element));
  }
  return {"dialinfo", {}, std::move(children)};
}

void ReadDialDefinition(std::span<const std::uint8_t> file, tDialInfo& info,
                        tDialMeasures& measures) {
  tDialInfo readInfo = info;
  tDialMeasures readMeasures = measures;
  tXmlReader reader;
  if (!reader.OpenMemory(file)) return;
  reader.Parse({DialInfoElement(readInfo, &readMeasures)});
  if (!reader.IsWhole()) return;
  info = readInfo;
  measures = readMeasures;
}
