#include "ui/toolkit/shell.h"

namespace {
tShell gQuietShell;
tShell* gShell = &gQuietShell;
}  // namespace

tShell& Shell() { return *gShell; }
void SetShell(tShell* shell) { gShell = shell ? shell : &gQuietShell; }
