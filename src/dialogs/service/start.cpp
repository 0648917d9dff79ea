#include "dialogs/service/start.h"

#include "dialogs/service/factory/test_screens.h"
#include "dialogs/service/files/browse_files.h"
#include "dialogs/service/files/free_storage.h"
#include "dialogs/service/system_information.h"
#include "dialogs/service/updates/file_sender.h"
#include "dialogs/service/updates/receive_page.h"

void StartServiceDialogs() {
  AddBrowseFiles();
  AddFreeStorage();
  AddReceivePage();
  StartFileSender();
  AddSystemInformation();

  AddTestLauncher();
  AddLcdTest();
  AddKeyTest();
  AddAudioTest();
  AddSonarTest();
  AddSerialPortTest();
  AddCanTest();
  AddEthernetTest();
  AddCardTest();
  AddHardwareTestPage();
  AddLcdPatternPage();
  AddEthernetDiagnostics();
}
