#include "host/ethernet_line.h"

#include <pcap/pcap.h>

#include <algorithm>
#include <array>

namespace host {
namespace {

constexpr int kSnapshotBytes = 1536;
constexpr int kReadTimeoutMs = 1;

class tPcapLine : public EthernetLine {
 public:
  explicit tPcapLine(pcap_t* capture) : capture(capture) {}
  ~tPcapLine() override { pcap_close(capture); }

  int Receive(std::span<std::uint8_t> frame) override {
    pcap_pkthdr* header = nullptr;
    const std::uint8_t* bytes = nullptr;
    if (pcap_next_ex(capture, &header, &bytes) != 1) return 0;
    const auto count = std::min<std::size_t>(header->caplen, frame.size());
    std::copy_n(bytes, count, frame.begin());
    return static_cast<int>(count);
  }

  bool Send(std::span<const std::uint8_t> frame) override {
    return pcap_sendpacket(capture, frame.data(), static_cast<int>(frame.size())) == 0;
  }

 private:
  pcap_t* capture;
};

}  // namespace

std::string FirstEthernetInterface() {
  std::array<char, PCAP_ERRBUF_SIZE> error{};
  pcap_if_t* list = nullptr;
  if (pcap_findalldevs(&list, error.data()) != 0) return {};
  std::string name;
  for (const pcap_if_t* one = list; one && name.empty(); one = one->next) {
    if (!(one->flags & PCAP_IF_LOOPBACK)) name = one->name;
  }
  pcap_freealldevs(list);
  return name;
}

std::unique_ptr<EthernetLine> OpenEthernetLine(const std::string& interface, std::string& error) {
  std::array<char, PCAP_ERRBUF_SIZE> why{};
  pcap_t* capture =
      pcap_open_live(interface.c_str(), kSnapshotBytes, 1, kReadTimeoutMs, why.data());
  if (!capture || pcap_setnonblock(capture, 1, why.data()) != 0) {
    error = why.data();
    if (error.starts_with(interface + ": ")) error.erase(0, interface.size() + 2);
    if (capture) pcap_close(capture);
    return nullptr;
  }
  return std::make_unique<tPcapLine>(capture);
}

}  // namespace host
