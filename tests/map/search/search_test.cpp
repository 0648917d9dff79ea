#include "map/search/search_test.h"

#include "core/text/translator.h"
#include "kernel/event_flags.h"
#include "kernel/task.h"
#include "map/database/database_proxy.h"
#include "map/database/start.h"
#include "map/search/start.h"
#include "storage/flash_task.h"
#include "userdata/data_storage_proxy.h"

namespace fs = std::filesystem;
using namespace map_bench;

namespace {

const bench::tServices kServices = {{"Flash", 145, tTaskRow::Task, FlashMain},
                                    {"Database", 55, tTaskRow::Task, DatabaseMain},
                                    {"DataSearch", 30, tTaskRow::Task, DataSearchMain}};

}  // namespace

void RunOnEmptyUnit(void (*body)()) {
  static std::once_flag started;
  std::call_once(started, [] { Folder(), StartMapSearch(); });
  bench::Run([body] {
    tDataStorageProxy::SetStore(nullptr);
    for (const auto& file : fs::directory_iterator(Folder())) {
      if (!file.is_directory()) fs::remove(file);
    }
    UseCityNames("");
    LoadMaps({});
    body();
  });
}

void AwaitDrives() {
  TaskSleep(2500);
  tDatabaseProxy().RequestRescan();
  TaskSleep(100);
}

void LoadMaps(const std::vector<std::string>& files) {
  static int made = 1000;
  for (const auto& file : fs::directory_iterator(Folder() / "Maps0")) fs::remove_all(file);
  for (const std::string& bytes : files) {
    const bool isIndex = bytes.find("V1.2.0") == 5;
    PutFile(std::to_string(++made) + (isIndex ? ".bin" : ".at5"), bytes);
  }
  AwaitDrives();
}

void InsertCard(const std::vector<std::pair<std::string, std::string>>& files) {
  std::string script = "cd " + Folder().string() +
                       " && PATH=$PATH:/sbin:/usr/sbin && mkfs.fat -C card.img 2000 >/dev/null"
                       " && mmd -i card.img ::MapData '::MapData/ov2 bmp files'";
  for (const auto& [name, bytes] : files) {
    PutFile("../" + name, bytes);
    script += " && mcopy -i card.img " + name + " '::MapData/ov2 bmp files'";
  }
  ASSERT_EQ(std::system(script.c_str()), 0);
  AwaitDrives();
}

void UseCityNames(const std::string& csv) {
  Translator().SetFiles({[csv](const std::string& name, std::size_t) {
                           return name.ends_with("Cities.CSV") ? std::optional(csv) : std::nullopt;
                         },
                         {}});
  Translator().SetLanguage(tLanguage::NotSet);
  Translator().SetLanguage(csv.empty() ? tLanguage::English : tLanguage::German);
}

void AwaitSearches() {
  static tEventFlags& done = *new tEventFlags(1);
  ASSERT_TRUE(PostSearchWork([] { done.Set(1); }));
  done.Wait();
}
