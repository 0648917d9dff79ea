#include "kernel/host/device_model.h"

#include <gtest/gtest.h>

TEST(DeviceModel, FollowsFromTheStartOfTheProgramName) {
  struct {
    const char* program;
    const char* model;
  } const cases[] = {{"mareva-8s Stretch", "Mareva-8S"},
                     {"Mareva-8 (2)", "Mareva-8"},
                     {"Mareva-8X", "Mareva-8"},
                     {"Mareva", ""},
                     {"My Mareva-8", ""},
                     {"", ""}};
  for (auto& c : cases) EXPECT_STREQ(FindDeviceModel(c.program).name, c.model) << c.program;
}

TEST(DeviceModel, EveryModelCanBeReached) {
  for (auto& model : DeviceModels()) EXPECT_EQ(&FindDeviceModel(model.name), &model) << model.name;
}
