#include <algorithm>

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/setup/map/chart_title.h"
#include "dialogs/setup/map/map_settings_dialogs.h"
#include "kernel/host/device_model.h"
#include "map/chart/open_chart.h"
#include "map/database/database_proxy.h"
#include "map/database/map_draw_job.h"
#include "map/plotter/shown_map.h"
#include "storage/file_reader.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/map_view.h"

namespace {

using enum tControlKind;

// clang-format off
enum {
  kDetail, kPopup, kLength, kTicks, kTimes, kGrid, kRings,
  kDataset, kWhiteWater, kOutlines, kChart, kSymbols, kContour,
  kTitle, kOverlaysBox, kChartBox, kLineBox
};
constexpr tControlTemplate kControls[] = {
    {DropDownList, kDetail, {16, 28, 237, 57}, "Earth Map Detail",
     "Adjusts amount of data shown on map."},
    {CheckBox, kPopup, {16, 96, 240, 21}, "Popup Map Information",
     "Show information about the selected map feature in a box overlaid on the map."},
    {GroupBox, kLineBox, {16, 132, 237, 157}, "Trackline Extension"},
    {DropDownList, kLength, {28, 156, 217, 57}, "Length",
     "Selects length of trackline extension or turns it off."},
    {CheckBox, kTicks, {28, 224, 217, 25}, "Show Distance",
     "Shows the distance to point markings along the trackline extension when the extension is on."},
    {CheckBox, kTimes, {28, 256, 217, 25}, "Show Time",
     "Shows the time to point markings along the trackline extension when the extension is on."},
    {GroupBox, kOverlaysBox, {16, 296, 237, 95}, "Map Overlays"},
    {CheckBox, kGrid, {28, 324, 217, 25}, "Lat/Lon Grid Lines",
     "Show latitude and longitude grid lines on the map."},
    {CheckBox, kRings, {28, 356, 217, 25}, "Range Rings",
     "Show rings of equal distance from your position."},
    {DropDownList, kDataset, {276, 28, 237, 57}, "Map Dataset Choice",
     "Selects which dataset to display."},
    {CheckBox, kWhiteWater, {276, 96, 237, 21}, "Fill Water With White",
     "Leave the water white."},
    {CheckBox, kOutlines, {276, 128, 237, 21}, "Draw Map Boundaries",
     "Draw lines around all available maps to find them easily."},
    {GroupBox, kChartBox, {276, 164, 237, 229}, "Thalassor Options"},
    {DropDownList, kChart, {288, 188, 216, 57}, "Thalassor Map Choice",
     "Choose the Thalassor map to be displayed, or select None to draw At5 maps only."},
    {DropDownList, kSymbols, {288, 256, 216, 57}, "Presentation Mode",
     "Choose the Presentation mode between US and International chart symbols."},
    {DropDownList, kContour, {288, 324, 216, 57}, "Safety Contour",
     "Change the Safety Contour Depths to show more or less depth in color."},
    {Title, kTitle, {}, "Map Data"},
};
// clang-format on

constexpr const char* kDatasets[] = {"Inland Lakes/Land", "Seaquill", "Velmarix (MMC/SD)",
                                     "Thalassor (MMC/SD)"};

/** Of the line ahead of the boat, in the user's unit. */
constexpr int kLengths[] = {0, 1, 2, 5, 10, 20, 50, 100};

/** What the list of charts calls the unit's own maps. */
const char* OwnMapsName() {
  const tBrand brand = GetProductBrand();
  return brand == tBrand::Velmarix ? "Velmarix" : brand == tBrand::Osprane ? "Osprane" : "None";
}

/** Models with a drive for map data choose a dataset first; on the others, picking a chart is what
 *  switches over to charts. */
class tMapDataScreen : public tWindow {
 public:
  explicit tMapDataScreen(const tWindowOrder& order) : tWindow(order, tSize{529, 409}) {
    events = {kVolumesEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    ShareMaps(kMapData.Load(), mapWindow);
    Offer(kDetail, {"Off", "Low", "Medium", "High"});
    Offer(kSymbols, {"International Mode", "US Mode"});
    Offer(kContour, {"5 Meters", "10 Meters", "Zero Depth"});
    if (hasDatasets) {
      for (const char* name : kDatasets) List(kDataset).AddItem(Tr(name));
    }
    List(kDataset).SetEnabled(hasDatasets);
    if (hasDatasets || OwnMapsName() != tString("None"))
      SetHelp(kChart, Tr("Choose the Thalassor map to be displayed."));
    SetNeighbours(kDetail, {.right = hasDatasets ? kDataset : kWhiteWater});
    const tString unit = Tr(kUnitSettings.Load().Distance().name);
    for (const int length : kLengths) {
      List(kLength).AddItem(length == 0 ? tString("Off") : IntText(length) + " " + unit);
    }
    ShowOptions();
    ShowData();
    ListCharts();
  }

  void OnTimer(int) override { ListCharts(); }

  void OnControlChanged(int id) override {
    if (Control(id).IsEditing()) return;  // the maps are not read anew at each step through a list
    const tMapData before = kMapData.Load(mapWindow);
    const tMapData data = ChosenData(before, id);
    if (id == kChart && !data.chart.IsEmpty() &&
        ChartNameOf(FindChartFile(data.chart)) != data.chart) {
      ListCharts();
      return ShowError(*this, Tr("Error loading file."));
    }
    for (int window = 0; window < kMapWindows; ++window) {
      if (window == mapWindow || kChangeBothMaps.Load().on) {
        kMapData.Save(data, window);
        SaveOptions(window);
      } else {
        ShareMaps(data, window);
      }
    }
    const bool hasNewSource = data.source != before.source;
    if (hasDatasets && hasNewSource) {
      tFlashProxy().RefreshVolumes();
    } else if (hasNewSource || data.chart != before.chart) {
      tDatabaseProxy().RequestRescan();
    }
    ShowData();
  }

  void TakeEntries() override { Shell().NotifyDisplaySettingsChanged(); }

 private:
  tDropDownList& List(int id) const { return Control<tDropDownList>(id); }
  tCheckBox& Box(int id) const { return Control<tCheckBox>(id); }
  /** The first row stands for a stored value that has none. */
  int Row(int list) const { return std::max(List(list).GetSelection(), 0); }

  /** The same in all languages. */
  void Offer(int list, std::initializer_list<const char*> names) {
    for (const char* name : names) List(list).AddItem(name);
  }

  void ShowOptions() {
    const tMapOptions options = LoadMapOptions(mapWindow);
    const auto* length = std::ranges::find(kLengths, options.headingLineLength);
    List(kLength).SetSelection(length == std::end(kLengths) ? 0 : length - kLengths);
    Box(kTicks).SetChecked(options.headingLineTicks);
    Box(kTimes).SetChecked(options.headingLineTimes);
    Box(kPopup).SetChecked(options.popupInformation);
    Box(kRings).SetChecked(options.rangeRings);
    Box(kGrid).SetChecked(kMapLayers.Load(mapWindow).grid);
  }

  void SaveOptions(int window) const {
    tMapOptions options = LoadMapOptions(window);
    options.headingLineLength = static_cast<float>(kLengths[Row(kLength)]);
    options.headingLineTicks = Box(kTicks).IsChecked();
    options.headingLineTimes = Box(kTimes).IsChecked();
    options.popupInformation = Box(kPopup).IsChecked();
    options.rangeRings = Box(kRings).IsChecked();
    SaveMapOptions(window, options);
    tMapLayers layers = kMapLayers.Load(window);
    layers.grid = Box(kGrid).IsChecked();
    kMapLayers.Save(layers, window);
  }

  void ShowData() {
    const tMapData data = kMapData.Load(mapWindow);
    List(kDetail).SetSelection(data.detail);
    List(kDataset).SetSelection(data.source);
    List(kSymbols).SetSelection(data.usSymbols);
    List(kContour).SetSelection(data.safetyContour);
    Box(kOutlines).SetChecked(data.outlines);
    Box(kWhiteWater).SetChecked(data.whiteWater);
    for (const int id : {kChart, kSymbols, kContour}) {
      Control(id).SetEnabled(!hasDatasets || data.source == kVectorCharts);
    }
  }

  /** What the list shows in place of a chart that is gone counts only when the user picks it. What it
   *  shows while none was picked yet is his choice of charts. */
  tMapData ChosenData(tMapData data, int changed) const {
    data.detail = Row(kDetail);
    data.outlines = Box(kOutlines).IsChecked();
    data.whiteWater = Box(kWhiteWater).IsChecked();
    data.usSymbols = Row(kSymbols) != 0;
    data.safetyContour = Row(kContour);
    if (hasDatasets) data.source = Row(kDataset);
    if (changed == kChart && !chartNames.empty()) {
      data.chart = chartNames[Row(kChart)];
      if (!hasDatasets) data.source = data.chart.IsEmpty() ? kUsualMaps : kVectorCharts;
    } else if (data.source == kVectorCharts && data.chart.IsEmpty()) {
      data.chart = ChartNameOf(FindChartFile({}));
    }
    return data;
  }

  /** The unit has one source of maps, one open chart and one kind of symbols. */
  static void ShareMaps(const tMapData& chosen, int window) {
    tMapData data = kMapData.Load(window);
    data.source = chosen.source;
    data.chart = chosen.chart;
    data.usSymbols = chosen.usSymbols;
    kMapData.Save(data, window);
  }

  void ListCharts() {
    tDropDownList& list = List(kChart);
    list.EndEdit();
    list.Clear();
    chartNames.clear();
    if (!hasDatasets) {
      list.AddItem(OwnMapsName());
      chartNames.emplace_back();
    }
    const int firstChart = list.GetCount();
    std::vector<tString> titles;
    for (const tFileInfo& file : ChartFiles()) {
      tFileReader reader;
      titles.push_back(reader.Open(file.fileId, false) ? ChartTitle(reader, file.name) : file.name);
      chartNames.push_back(ChartNameOf(file));
    }
    for (size_t i = 0; i < titles.size(); ++i) {
      const bool isAlone = std::ranges::count(titles, titles[i]) == 1;
      list.AddItem(isAlone ? titles[i] : chartNames[firstChart + i] + " " + titles[i]);
    }

    const tMapData data = kMapData.Load(mapWindow);
    // In place of a chart that is gone, the unit shows another.
    const auto row = std::ranges::find(chartNames, ChartNameOf(FindChartFile(data.chart)));
    const bool isChart = hasDatasets || data.source == kVectorCharts;
    list.SetSelection(isChart && row != chartNames.end() ? row - chartNames.begin() : 0);
  }

  const bool hasDatasets = GetModelMapOption();
  const int mapWindow = ShownMap().window;
  /** Files, by the rows of their list; empty for the unit's own maps. */
  std::vector<tString> chartNames;
};

}  // namespace

void AddMapDataScreen() { AddWindow<tMapDataScreen>(kMapDataDialog); }
