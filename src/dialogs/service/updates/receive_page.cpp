#include "dialogs/service/updates/receive_page.h"

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/service/percent.h"
#include "dialogs/service/updates/borrowed_port.h"
#include "dialogs/service/updates/update_screen.h"
#include "kernel/host/device_model.h"
#include "kernel/host/serial_ports.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/software_updates.h"
#include "services/eventgen/event_generator.h"
#include "services/pclink/pc_link.h"
#include "services/pclink/transfer_page.h"
#include "storage/flash_proxy.h"
#include "storage/internal_flash_volume.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/sonar_chart.h"

namespace {

using tLink = tPcLink::tProgress;

constexpr int kLookMs = 100;

void UnlockInternalFlash() {
  const tFlashProxy flash;
  for (int drive = 0; drive < flash.GetVolumeCount(); ++drive) {
    if (flash.GetVolumeInfo(drive).type != VolumeTypeInternalFlash) continue;
    flash.UnlockWrites(drive, tInternalFlashVolume::kUnlockNumber);
    return;
  }
}

tString Heading(const tLink& link) {
  switch (link.receiving) {
    case tLink::Blocks:
      return "Receiving Packets\n" + IntText(link.blocksReceived) + " / " +
             IntText(link.blocksExpected) + "\n\nBuffer status:\n" + IntText(link.bytesBuffered) +
             " / " + IntText(tBlockStream::kRoom);
    case tLink::Image:
      return "Receiving Update Data.";
    case tLink::UserData:
      return "Receiving User Data.";
    default:
      return {};
  }
}

class tReceivePage : public tUpdateScreen {
 public:
  explicit tReceivePage(const tWindowOrder& order) : tUpdateScreen(order) {
    events = {kUserDataLoadingEvent, kUserDataSavingEvent};
  }

  void Open() override;
  void OnHide() override { EventGenerator().holdsHeartbeat = false; }
  void HandleKey(int code) override;
  void OnTimer(int event) override;
  void Draw() override;

 private:
  void FollowBus();
  void TellHowItEnded(bool isSound);
  bool HasEnded(const tLink& link) const;
  void AskForUserData();
  tString Status(const tLink& link) const;
  int Percent(const tLink& link) const;

  bool isOnBus = false;
  bool isBusReceiving = false;
  bool hasAskedForUserData = false;
  bool hasStarted = false;
  bool isStoring = false;
  bool isLoading = false;
};

void tReceivePage::Open() {
  Shell().CloseAllMenus();
  tGroupManagerProxy().FinishAllPopups();
  System().RefreshAlarms();
  EventGenerator().holdsHeartbeat = true;
  UnlockInternalFlash();
  OnTimer(kTimerEvent);
}

void tReceivePage::OnTimer(int event) {
  if (event == kUserDataLoadingEvent) isStoring = true;
  if (event == kUserDataSavingEvent) isLoading = true;
  if (event != kTimerEvent) return;
  if (PcLink().Progress().receiving != tLink::Nothing) {
    hasStarted = true;
    isOnBus = false;
  }
  FollowBus();
  StartTimer(kLookMs);
}

void tReceivePage::FollowBus() {
  tSoftwareUpdates& updates = N2kSoftwareUpdates();
  const tImageReceiver::tState state = updates.Received().state;
  const bool isReceiving = state == tImageReceiver::tState::Receiving;
  if (std::exchange(isBusReceiving, isReceiving) == isReceiving) return;
  if (isReceiving) {
    isOnBus = true;
    SaveOfPreset(kSonarRange, LoadOfPreset(kSonarRange));
    if (!kDemoModeSetting.Load().on) return;
    updates.KeepDemoMode(true);
    kDemoModeSetting.Save({false});
  } else {
    TellHowItEnded(state == tImageReceiver::tState::Verified);
  }
}

/** The unit does not start anew, so its user gets back what he was looking at, even when nobody is there to
 *  press a key. */
void tReceivePage::TellHowItEnded(bool isSound) {
  constexpr int kPatienceMs = 10000;
  TellFirst(*this,
            {.text = isSound ? Tr("The new software has arrived, but this unit can't install it.")
                             : Tr("Checksum error in data transfer. Please try again."),
             .title = isSound ? Tr("Notice") : Tr("Error"),
             .closeAfterMs = kPatienceMs},
            ShowPagesBeforeTransfer);
}

bool tReceivePage::HasEnded(const tLink& link) const {
  if (isOnBus) return !isBusReceiving;
  const bool isWorking = link.receiving != tLink::Nothing || isStoring || isLoading;
  return link.isWrongProduct || (hasStarted && (link.succeeded || !isWorking));
}

void tReceivePage::HandleKey(int code) {
  if (code == KeyUp(kEntKey) && !hasAskedForUserData) return AskForUserData();
  const bool isReceiving = isBusReceiving || PcLink().Progress().receiving != tLink::Nothing;
  if (code != kExitKey || isReceiving) return tUpdateScreen::HandleKey(code);
  hasAskedForUserData = false;
  ShowPagesBeforeTransfer();
}

/** Of the unit at the other end of the cable. */
void tReceivePage::AskForUserData() {
  Rearm();
  if (!tSerialPorts::Write(tBorrowedPort::kLinkPort, tPcHeader{kPcUserDataGet}.Bytes())) {
    return ShowError(*this, Tr("The data could not be sent."));
  }
  hasAskedForUserData = true;
  ShowNote(*this, Tr("User Data Request Sent"), kGlanceMs, Tr("Information"));
}

tString tReceivePage::Status(const tLink& link) const {
  if (link.receiving == tLink::Nothing && link.isWrongProduct) {
    return "Wrong product (" + IntText(link.kind) + "," + IntText(link.product) +
           " != " + IntText(kPcUnitKind) + "," + IntText(kPcUnitProduct) + ")";
  }
  if (link.bytesReceived == 0 && !hasStarted) return "Waiting for serial data";
  if (isStoring) return "Writing data to memory";
  if (isLoading) return "Loading data from memory";
  if (link.receiving == tLink::Nothing) return link.succeeded ? "Success!" : "CRC Failed";
  const int expected =
      link.receiving == tLink::Blocks ? link.blocksExpected * kPcBlockBytes : link.bytesExpected;
  return IntText(link.bytesReceived) + "/" + IntText(expected);
}

int tReceivePage::Percent(const tLink& link) const {
  if (isOnBus) {
    const tImageReceiver::tProgress bus = N2kSoftwareUpdates().Received();
    return PercentOf(bus.bytesDone, bus.size);
  }
  if (link.receiving == tLink::Blocks) return PercentOf(link.blocksReceived, link.blocksExpected);
  if (link.receiving != tLink::Nothing) return PercentOf(link.bytesReceived, link.bytesExpected);
  if (isStoring) return link.storingPercent;
  if (isLoading) return link.loadingPercent;
  return link.succeeded ? 100 : 0;
}

void tReceivePage::Draw() {
  const tLink link = PcLink().Progress();
  ShowNoticeLine(!HasEnded(link));
  SetPercent(Percent(link));
  tUpdateScreen::Draw();
  if (isOnBus) return;

  const bool isReceiving = link.receiving != tLink::Nothing;
  tCanvas& canvas = Canvas();
  canvas.SelectFont(isReceiving ? 19 : 10);
  canvas.DrawText(Place().left + 30, Place().top + 30, Status(link));
  if (!isReceiving) return;
  canvas.SelectFont(10);
  canvas.DrawText(Place().left + 30, Place().top + 50, Heading(link));
  canvas.DrawText(400, Place().top + 60, GetProgramBaseName(), kTextCentred);
}

}  // namespace

void AddReceivePage() { AddWindow<tReceivePage>(kSoftwareUpdatePage); }
