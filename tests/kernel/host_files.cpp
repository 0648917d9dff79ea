#include <gtest/gtest.h>

#include "kernel/start.h"

TEST(HostFiles, CarryTheProgramsNameWithoutItsExtension) {
  struct {
    const char *program, *folder, *settings;
  } const cases[] = {{"/home/a.b/emu", "/home/a.b", "/home/a.b/emu.ini"},
                     {"/opt/emu.trial", "/opt", "/opt/emu.trial.ini"},
                     {"/opt/emu-1.2", "/opt", "/opt/emu-1.2.ini"},
                     {"/opt/emu.exe", "/opt", "/opt/emu.ini"}};
  for (const auto& c : cases) {
    SetProgramPath(c.program);
    EXPECT_EQ(HostFiles().folder, c.folder);
    EXPECT_EQ(HostFiles().settings, c.settings);
  }
}
