#include "userdata/data_storage_proxy.h"

#include <memory>

namespace {

/** What answers before the unit's store is there. */
struct tStoreInMemory {
  tDSStore flash;
  tDataStorage store{flash};
};

std::unique_ptr<tStoreInMemory>& InMemory() {
  static auto inMemory = std::make_unique<tStoreInMemory>();
  return inMemory;
}

tDataStorage* unitStore = nullptr;

}  // namespace

tDataStorage* tDataStorageProxy::operator->() const {
  return unitStore ? unitStore : &InMemory()->store;
}

void tDataStorageProxy::SetStore(tDataStorage* store) {
  unitStore = store;
  if (!store) InMemory() = std::make_unique<tStoreInMemory>();
  SetSettingsStore(store ? store : &InMemory()->store);
}
