#include "services/audio/variant_list.h"

#include "core/settings_record.h"

namespace {

constexpr int kEnd = std::variant_size_v<tVariantItem>;

const tVariantItem kKinds[kEnd] = {tToneItem{}, tLoopItem{}, tRepeatItem{}, tEnvelopeItem{},
                                   tSweepItem{}};

}  // namespace

void WriteVariantList(tStream& stream, const tVariantList& list) {
  tRecordFields<true> fields(stream);
  for (tVariantItem item : list) {
    stream.WriteInt16(item.index());
    std::visit([&](auto& kind) { kind.Fields(fields); }, item);
  }
  stream.WriteInt16(kEnd);
}

std::optional<tVariantList> ReadVariantList(tStream& stream) {
  tRecordFields<false> fields(stream);
  tVariantList list;
  while (true) {
    int code = -1;
    stream.ReadInt16(code);
    if (code == kEnd) return list;
    if (code < 0 || code > kEnd) return std::nullopt;
    list.push_back(kKinds[code]);
    std::visit([&](auto& kind) { kind.Fields(fields); }, list.back());
  }
}
