// A way through the windows that is the same in every language, and their proofreading.

#include <strings.h>

#include <filesystem>
#include <iomanip>
#include <mutex>
#include <sstream>

#include "bench/helm/helm.h"
#include "bench/helm/proofreader.h"
#include "bench/helm/screen_shot.h"
#include "bench/task_bench.h"
#include "core/text/translate.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "kernel/component_server.h"
#include "kernel/host/device_model.h"
#include "n2k/data/data_names.h"
#include "services/alarms/alarm_manager.h"
#include "services/alarms/alarm_table.h"
#include "ui/shell/groupmanager/group_manager.h"
#include "ui/shell/groupmanager/group_manager_call.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/blank_page.h"
#include "ui/toolkit/page_container.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/data_type.h"

namespace {

constexpr int kMostControls = 100;
constexpr int kMenuItemIds = 4000;
constexpr int kWindowIds = 5000;

std::filesystem::path album;
int pictures = 0;
tWords excuses;
std::vector<tWindowKey> shown;

/** On the GroupManager's task, with the window on top. */
void WithFront(const std::function<void(tWindow&)>& work) {
  bench::Run([&] {
    Post<tGroupManagerCall>(
        tComponentServer::Lookup(tComponent::GroupManager).address, [&](tGroupManager& shell) {
          const tWindowRecord* top = shell.popups.Top();
          const tRef<tWindow> front = top ? top->window.Window() : shell.ReceiverOf(kEntKey);
          if (!front) return;
          std::lock_guard guard(front->Mutex());
          work(*front);
          shell.RequestRedraw(tRedraw::Now);
        });
  });
  bench::Wait(5);
}

/** Of the window in front with a little of what lies around it. */
void TakePicture() {
  constexpr int kAround = 10;
  tRect place;
  WithFront([&](tWindow& front) { place = front.Place(); });
  const tWindowKey key = ShownGroup().front;
  const std::string name = std::to_string(1000 + ++pictures).substr(1) + "_" +
                           std::to_string(key.kind) + "_" + std::to_string(key.id) + ".png";
  SaveScreen(album / name, place.Shrunk(-kAround));
}

/** One for each page that the window holds. */
void TakePictures() {
  const auto turnPage = [](bool& isBack) {
    WithFront([&](tWindow& front) {
      auto* container = dynamic_cast<tPageContainer*>(&front);
      isBack = !container || container->SelectedPage() + 1 >= std::ssize(container->Pages());
      if (container) container->SelectPage(isBack ? 0 : container->SelectedPage() + 1);
    });
  };
  for (bool isBack = false; !isBack; turnPage(isBack)) TakePicture();
}

void Proofread() {
  shown.push_back(ShownGroup().front);
  // What pages write depends on what lies under the boat.
  if (ShownGroup().front.kind == kPageWindow) return;
  if (!album.empty()) TakePictures();
  WithFront(proofreader::Read);
}

void CloseAll() {
  bench::Run([] { tGroupManagerProxy().CloseAllPopups(); });
  bench::Wait(5);
}

/** The page that a container shows; any other window itself. */
tWindow& PageOf(tWindow& window) {
  const auto* container = dynamic_cast<tPageContainer*>(&window);
  return container ? *container->Pages()[container->SelectedPage()] : window;
}

void Shows(const tWords& words) {
  RunCommand({"front", words[0], words[1]});
  const std::string english = Joined({words.begin() + 2, words.end()});
  std::string fault;
  WithFront([&](tWindow& front) {
    if (dynamic_cast<tBlankPage*>(&front)) fault = "it is blank";
    const tString& title = front.GetTitle().IsEmpty() ? PageOf(front).GetTitle() : front.GetTitle();
    if (!english.empty() && title.FindString(Tr(english), 0) != 0)
      fault = "its title is " + title.ToUtf8();
  });
  if (!fault.empty()) throw tScriptError(fault);
  Proofread();
}

void Visit(const tWords& words) {
  RunCommand({"open", words[0], words[1]});
  // Some test their hardware first.
  for (int i = 0; i == 0 || (i < 50 && ShownGroup().popups == 0); ++i) bench::Wait(100);
  Shows(words);
  CloseAll();
}

bool FocusOn(tWindow& window, const tString& label) {
  for (int id = 0; id < kMostControls; ++id) {
    const tControl* control = window.FindControl(id);
    if (!control || !control->IsVisible() || !control->TakesFocus()) continue;
    if (control->GetLabel() != label) continue;
    window.SetFocus(id);
    return true;
  }
  return false;
}

void Choose(const tWords& words) {
  bool found = false;
  WithFront([&](tWindow& front) {
    const tString label = Tr(Joined(words));
    found = FocusOn(front, label) || FocusOn(PageOf(front), label);
  });
  if (!found) throw tScriptError("no such control");
  RunCommand({"press", "ENT"});
}

/** A key without a row in the factory opens the blank page. */
void ExpectWindows(const std::vector<const tMenuItem*>& items) {
  std::string missing;
  const auto check = [&](const tWindowKey& key, const std::string& user) {
    if (key.IsEmpty() || HasWindow(key)) return;
    missing += "\n" + user + " opens " + std::to_string(key.kind) + " " + std::to_string(key.id);
  };
  bench::Run([&] {
    for (const tMenuItem* item : items) check(item->opens, item->title);
    const tDataStorageProxy store;
    for (int i = 0; i < store->GetModeCount(); ++i) {
      const int mode = store->GetModeAt(i);
      for (int k = 0; k < store->GetGroupCount(mode); ++k) {
        const int group = store->GetGroupAt(mode, k);
        for (int page = 0; page < store->GetGroupWindowCount(mode, group); ++page) {
          const tWindowKey key = store->GetGroupWindow(mode, group, page)->key;
          const std::string name = store->GetGroup(mode, group)->name.ToUtf8();
          if (key.kind != kMenuItemWindow) check(key, name);
        }
      }
    }
  });
  if (!missing.empty()) throw tScriptError("no AddWindow for these:" + missing);
}

/** As rows of the page's menu, a screenful at a time: most menus list only some. */
void ReadMenuItems(const tWords&) {
  constexpr std::size_t kAtOnce = 20;
  std::vector<const tMenuItem*> items;
  bench::Run([&] {
    for (int id = 0; id < kMenuItemIds; ++id) {
      if (const tMenuItem* item = FindMenuItem(id)) items.push_back(item);
    }
  });
  ExpectWindows(items);
  for (std::size_t first = 0; first < items.size(); first += kAtOnce) {
    const auto rows = std::span(items).subspan(first, std::min(kAtOnce, items.size() - first));
    bench::Run([&] {
      MenuServer().ClearPageMenu();
      for (const tMenuItem* row : rows) {
        MenuServer().AddPageMenuItem({kMenuItemWindow, row->id}, row->id);
      }
      MenuServer().PushMenu(kPageMenu);
    });
    bench::Wait(5);
    Shows({"1", "0"});
    WithFront([&](tWindow& menu) {
      for (const tMenuItem* row : rows) {
        if (row->question) Tr(row->question);
        proofreader::ReadHelp(menu, Tr(row->help));
        menu.OnDown(true);
      }
    });
    CloseAll();
  }
  bench::Run([] { tGroupManagerProxy().Refresh(); });
}

void ReadAlarms(const tWords&) {
  for (int id = 0; const tAlarmRow* row = FindAlarmRow(id); ++id) {
    if (!*row->text) continue;
    RunCommand({"alarm", std::to_string(id)});
    bench::Wait(5);
    if (ShownGroup().front == kAlarmPopup) Proofread();  // some are not for this model
    bench::Run([id] { AlarmManager().Clear(id); });
  }
  bench::Run([] {
    AlarmManager().SetEnabled(false);
    while (AlarmManager().Top()) AlarmManager().AcknowledgeTop();
  });
  bench::Wait(5);
}

/** No boat has them all. */
void NameReadings(const tWords&) {
  bench::Run([] {
    for (int type = 0; type < kDataTypes; ++type) {
      for (int kind = 0; kind <= LastNamedModifier(type); ++kind) {
        const tDataIdent item = DataIdent(type, kind);
        GetDataDisplayName(item);
        GetDataDisplayName(item, true);
        GetDataHelpText(item);
      }
    }
  });
}

/** One that the tour leaves out would keep its English texts in every language. */
void ExpectAllShown(const tWords& words) {
  const int kind = Number(words[0]);
  for (auto id = words.begin() + 1; id != words.end(); ++id) shown.push_back({kind, Number(*id)});
  std::string missing;
  for (tWindowKey key{kind, 0}; key.id < kWindowIds; ++key.id) {
    if (HasWindow(key) && !std::ranges::count(shown, key)) missing += ' ' + std::to_string(key.id);
  }
  if (!missing.empty()) throw tScriptError("no line shows the windows" + missing);
}

void SetLanguage(const tWords& words) {
  for (int index = 0; index < kLanguages; ++index) {
    const auto language = static_cast<tLanguage>(index);
    if (strcasecmp(LanguageKeyword(language), words[0].c_str()) != 0) continue;
    bench::Run([=] { tGroupManagerProxy().SetLanguage(language); });
    return bench::Wait(300);
  }
  throw tScriptError("no such language: " + words[0]);
}

void KeepAlbum(const tWords& words) {
  if (words.empty()) return;
  album = words[0];
  std::filesystem::create_directories(album);
  if (words.back() != "night") return;
  bench::Run([] {
    tScreenOptions options = tGraphics::GetScreenOptions();
    options.displayMode = kNightMode;
    tGraphics::SetScreenOptions(options);
    Shell().NotifyDisplaySettingsChanged();
  });
}

void InsertSampleCard(const tWords&) {
  const std::string card = UnitFolder() + "/card.img";
  const std::string command = "cp --sparse=always '" SAMPLE_CARD "' '" + card + "' && mcopy -i '" +
                              card + "' ::Skins/Gauges/Gauge_Backdrop.jpg ::";
  if (std::system(command.c_str()) != 0) throw tScriptError("failed: " + command);
}

void TurnTo(const tWords& words) {
  const int mode = Number(words[0]), group = Number(words[1]);
  bench::Run([=] { tGroupManagerProxy().SelectModeGroup(mode, group); });
  bench::Wait(250);
}

void RunIfModelHas(const tWords& words) {
  if (words[0] != "sonar" && words[0] != "gps") throw tScriptError("sonar or gps?");
  if (words[0] == "gps" ? ModelHasGps() : ModelHasSonar()) {
    RunCommand({words.begin() + 1, words.end()});
  }
}

void Excuse(const tWords& words) {
  std::istringstream line(Joined(words));
  for (std::string text; line >> std::quoted(text);) excuses.push_back('"' + text);
}

void ExpectNoFaults(const tWords&) {
  std::set<std::string> faults = proofreader::Faults();
  for (const std::string& excuse : excuses) {
    std::erase_if(faults, [&](const auto& fault) { return fault.find(excuse) != fault.npos; });
  }
  if (!faults.empty()) throw tScriptError("\n" + Joined({faults.begin(), faults.end()}, "\n"));
}

const tCommands kCommands{
    {"language", "NAME", "english, french, german...", SetLanguage},
    {"with", "sonar|gps COMMAND...", "only on a model that has it", RunIfModelHas},
    {"choose", "LABEL...", "ENT on the control that has this label in English", Choose},
    {"shows", "KIND ID [TITLE]", "`front`, whose title begins so in English, and `proofread`",
     Shows},
    {"visit", "KIND ID [TITLE]", "`open`, `shows` and `close`", Visit},
    {"close", "", "takes all popups away", [](const tWords&) { CloseAll(); }},
    {"proofread", "", "notes the texts of the window in front that do not fit",
     [](const tWords&) { Proofread(); }},
    {"menus", "", "proofreads every menu row and its help; what rows and pages show must exist",
     ReadMenuItems},
    {"alarms", "", "proofreads every alarm; none comes afterwards", ReadAlarms},
    {"readings", "", "looks for the names of all readings in the user's language", NameReadings},
    {"complete", "KIND [ID]...",
     "fails for a window of this kind that was not shown, but for these", ExpectAllShown},
    {"faultless", "", "fails when a text did not fit, or had no translation", ExpectNoFaults},
    {"excuse", "\"TEXT\"...", "but not for the texts that begin so", Excuse},
    {"samplecard", "", "a copy of the unit's first card, with a picture to browse",
     InsertSampleCard, true},
    {"turn", "MODE GROUP", "shows these pages", TurnTo},
    {"album", "[FOLDER] [night]", "gets a picture of all that is proofread", KeepAlbum},
};

}  // namespace
