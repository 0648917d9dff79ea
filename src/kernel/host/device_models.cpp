#include <algorithm>
#include <cctype>

#include "kernel/host/device_model.h"

namespace {

using enum tBrand;
using enum tSonarOption;
using enum tGpsOption;

// A name that begins another one stands after it.
constexpr tDeviceModel kModels[] = {
    // name, brand, sonar, its option, calibration, GPS, its option, inputs, voltage, map choice
    {"Mareva-10D", Velmarix, true, DualFrequency, true, true, BuiltIn, 3, true, true},
    {"Mareva-8S", Velmarix, true, SingleFrequency, false, true, BuiltIn, 2, true, false},
    {"Mareva-8", Velmarix, false, Basic, false, true, BuiltIn, 1, true, false},
    {"Mareva-6F", Velmarix, true, SingleFrequency, false, false, Network, 1, true, false},
    {"Kestrin-10D", Osprane, true, DualFrequency, true, true, Network, 3, true, false},
    {"Kestrin-8", Osprane, true, SingleFrequency, false, true, BuiltIn, 2, true, false},
    {"Brisling-8", Nordhavet, true, SingleFrequency, false, true, BuiltIn, 2, true, false},
    {"Fellgard-8", Fellgard, false, Basic, false, true, BuiltIn, 0, false, true},
    {"Altavane-8", Altavane, false, Basic, false, true, BuiltIn, 1, false, true},
};

constexpr tDeviceModel kNoModel;

bool BeginsWith(std::string_view text, std::string_view start) {
  auto sameLetter = [](unsigned char a, unsigned char b) {
    return std::tolower(a) == std::tolower(b);
  };
  return text.size() >= start.size() &&
         std::equal(start.begin(), start.end(), text.begin(), sameLetter);
}

}  // namespace

std::span<const tDeviceModel> DeviceModels() { return kModels; }

const char* BrandName(tBrand brand) {
  constexpr const char* kNames[] = {"VELMARIX", "OSPRANE", "NORDHAVET", "FELLGARD", "ALTAVANE"};
  return kNames[static_cast<int>(brand)];
}

const tDeviceModel& FindDeviceModel(std::string_view productName) {
  for (auto& model : kModels) {
    if (BeginsWith(productName, model.name)) return model;
  }
  return kNoModel;
}
