#include "kernel/host/device_model.h"

#include <filesystem>

#include "kernel/start.h"

const std::string& GetProgramBaseName() {
  static const std::string name = std::filesystem::path(HostFiles().settings).stem().string();
  return name;
}

const tDeviceModel& TheDeviceModel() {
  static const tDeviceModel& model = FindDeviceModel(GetProgramBaseName());
  return model;
}
