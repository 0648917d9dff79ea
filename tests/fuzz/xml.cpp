// links: core
#include "core/text/xml_reader.h"
#include "fuzz/fuzz.h"

/** Any text comes to an end, and no handler gets more than the longest text. */
bool FuzzXml(std::span<const std::uint8_t> bytes) {
  bool sound = true;
  const auto check = [&](std::string_view text) { sound = sound && text.size() <= 4096; };
  tXmlReader reader;
  if (!reader.OpenMemory(bytes)) return true;
  reader.Parse({{"gpx", check, {{"wpt", check, {{"lat", check}, {"name", check}}}}}},
               [&](int percent) { sound = sound && percent >= 0 && percent <= 100; });
  return sound;
}
FUZZ(FuzzXml,
     {"<?xml version='1.0'?>\n<!-- c --><gpx v='1'>\n<wpt lat='1' lon=\"2\"><name a='b'>A &amp; "
      "<![CDATA[B]]>&#233;</name><x><y/></x></wpt>\n<wpt/><trk>t</trk></gpx>"})
