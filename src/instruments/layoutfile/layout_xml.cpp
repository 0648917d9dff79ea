#include "instruments/layoutfile/layout_xml.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "core/text/xml_fields.h"
#include "instruments/gauges/dial_defaults.h"
#include "instruments/gauges/dial_xml.h"
#include "instruments/overlays/overlay_slots.h"
#include "instruments/overlays/scale_units.h"
#include "kernel/host/frame_buffer.h"
#include "n2k/data/ident_xml.h"

namespace {

void WriteOverlayElement(const tOverlay& box, const tUnitSettings& units,
                         const tScreenLayout& layout, std::string& document) {
  tXmlWriter xml(document);
  // A size from a file is final, so it is the gauge's own and not the part of it that is used.
  const tSize size = box.IsGauge() ? box.GaugeSize() : tSize{box.width, box.height};
  xml.Open("overlay");
  document += DeviceDataIdentXml(box.source);
  xml.Number("overlaysize", box.size);
  xml.Number("overlaystyle", box.style);
  xml.Number("overlayflags", box.flags);
  xml.Numbers("position", {box.x, box.y});
  xml.Numbers("size", {size.width, size.height});
  const auto caption =
      std::ranges::find(layout.captions, box.source, &tScreenLayout::tCaption::item);
  if (caption != layout.captions.end()) xml.Text("caption", caption->text.ToMarkupText());
  if (!box.IsDigital()) {
    tDialInfo dial = box.dial;
    dial.unitstext = ScaleUnitName(box, units);
    WriteDialInfoXml(dial, xml);
  }
  xml.Close("overlay");
}

class tLayoutReader {
 public:
  std::optional<tScreenLayout> Read(tXmlReader& reader, const std::function<void(int)>& progress) {
    const tXmlElement overlay = {
        "overlay",
        [this](auto) { BeginOverlay(); },
        {DeviceDataIdentElement(box.source),
         XmlNumber("overlaysize", box.size, tOverlaySize::Custom),
         XmlNumber("overlaystyle", box.style, tOverlayStyle::Slider),
         XmlNumber("overlayflags", box.flags, 0xFFFE),
         {"position", [this](auto text) { Scale(text, box.x, box.y); }},
         {"size", [this](auto text) { TakeSize(text); }},
         {"caption", [this](auto text) { caption = tString::FromMarkupText(text); }},
         DialInfoElement(box.dial)},
        [this] { EndOverlay(); }};
    reader.Parse({{"screensize", [this](auto text) { TakeScreenSize(text); }},
                  {"numoverlaydata", [this](auto text) { announced = LeadingNumber(text); }},
                  {"overlayarray",
                   [this](auto) { BeginArray(); },
                   {XmlNumber("instance", set.slot, kOverlaySlots - 1), overlay},
                   [this] { EndArray(); }}},
                 progress);
    // Without a root element, only the count tells of a file that ends between two pages.
    if (!reader.IsWhole() || !isLayout || found < announced) return std::nullopt;
    return std::move(layout);
  }

 private:
  static constexpr int kNoSlot = -1;

  void TakeScreenSize(std::string_view text) {
    const auto [width, height] = ParseNumbers<2>(text);
    screen = width > 0 && height > 0 ? tSize{width, height} : tSize{kScreenWidth, kScreenHeight};
    isLayout = true;
  }

  void Scale(std::string_view text, int& across, int& down) const {
    const auto scaled = [](std::int64_t length, int ours, int theirs) {
      constexpr std::int64_t kFurthest = 4000;
      return static_cast<int>(std::clamp(length * ours / theirs, -kFurthest, kFurthest));
    };
    const auto [x, y] = ParseNumbers<2>(text);
    across = scaled(x, kScreenWidth, screen.width);
    down = scaled(y, kScreenHeight, screen.height);
  }

  void TakeSize(std::string_view text) {
    Scale(text, box.width, box.height);
    hasSize = true;
  }

  void BeginArray() {
    set = {kNoSlot, {}, {}};
    captions.clear();
    isLayout = true;
  }

  void BeginOverlay() {
    box = {};
    caption.Clear();
    hasSize = false;
  }

  /** Fixing its size would move a dial that does not fill its square, and the boxes below it. */
  bool IsGaugeOfUsualSize() const {
    return box.IsGauge() && box.size != tOverlaySize::Custom &&
           box.GaugeSize() == tSize{box.width, box.height};
  }

  void EndOverlay() {
    ++found;
    if (std::ssize(set.overlays) == tOverlaySet::kMostOverlays) return;
    if (hasSize && !IsGaugeOfUsualSize()) box.Set(tOverlay::kFixedSize, true);
    if (!caption.IsEmpty()) {
      box.Set(tOverlay::kUserCaption, true);
      captions.push_back({box.source, caption});
    }
    if (box.IsGauge()) {
      box.dial.dialKind = DialKindOf(box.source.data.datatype, box.style == tOverlayStyle::Slider);
      if (const auto units = UnitsOfScale(box)) ConvertScale(box, *units, set.units);
    }
    set.overlays.push_back(box);
  }

  void EndArray() {
    if (set.slot == kNoSlot) return;
    std::erase_if(layout.sets, [&](const tOverlaySet& other) { return other.slot == set.slot; });
    layout.sets.push_back(set);
    layout.captions.insert(layout.captions.end(), captions.begin(), captions.end());
  }

  tScreenLayout layout;
  tSize screen{kScreenWidth, kScreenHeight};
  bool isLayout = false;
  int announced = 0, found = 0;

  tOverlaySet set;
  std::vector<tScreenLayout::tCaption> captions;

  tOverlay box;
  tString caption;  // older versions wrote an empty one for a silent device
  bool hasSize = false;
};

}  // namespace

std::string WriteScreenLayout(const tScreenLayout& layout,
                              const std::function<void(int)>& progress) {
  int count = 0;
  for (const tOverlaySet& set : layout.sets) count += static_cast<int>(set.overlays.size());

  std::string document = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n\n";
  tXmlWriter xml(document);
  xml.Numbers("screensize", {kScreenWidth, kScreenHeight});
  xml.Number("numoverlaydata", count);
  int written = 0;
  for (const tOverlaySet& set : layout.sets) {
    xml.Open("overlayarray");
    xml.Number("instance", set.slot);
    for (const tOverlay& box : set.overlays) WriteOverlayElement(box, set.units, layout, document);
    xml.Close("overlayarray");
    written += static_cast<int>(set.overlays.size());
    if (progress && count > 0) progress(written * 100 / count);
    KernelSafePoint();
  }
  return document;
}

std::optional<tScreenLayout> ReadScreenLayout(tXmlReader& reader,
                                              const std::function<void(int)>& progress) {
  return tLayoutReader().Read(reader, progress);
}
