#include "radar/logs/radar_player.h"

bool tRadarPlayer::Open(std::int32_t fileId) {
  Close();
  return file.Open(fileId, false) && ReadHeader();
}

bool tRadarPlayer::Open(const tRefArray<std::uint8_t>& bytes) {
  Close();
  file.OpenMemory(bytes, bytes.Size());
  return ReadHeader();
}

bool tRadarPlayer::ReadHeader() {
  const auto header = tRadarLogHeader::Read(file);
  dataStart = file.Position();
  if (!header || file.Size() - dataStart < header->blockSize) Close();
  if (file.IsClosed()) return false;
  block.resize(header->blockSize);
  return true;
}

std::optional<tRadarLogRecord> tRadarPlayer::Read() {
  if (file.IsClosed() || file.Size() - file.Position() < std::ssize(block)) return std::nullopt;
  file.ReadBytes(block);
  return file.IsClosed() ? std::nullopt : DecodeRadarBlock(block);
}

std::optional<tRadarLogRecord> tRadarPlayer::Next() {
  if (auto record = Read()) return record;
  if (!file.IsClosed()) file.Seek(dataStart);
  auto first = Read();
  if (!first) Close();
  return first;
}
