#include "save/save_form.h"

#include "core/coding/aes.h"
#include "records/autogen_bundle.h"
#include "records/meta_data.h"
#include "records/msgpack.h"
#include "records/net/remote_error.h"
#include "records/save/state.h"

namespace game {
namespace {

MetaIoError Read(RecordRef record, MsgPackDataReader& reader) {
  return Meta::SyncSafe(MetaSyncContext::NewForRead(AutogenBundle::createById, reader), record);
}

bool ReadWholeState(DataGame& state, std::string_view bytes) {
  MsgPackDataReader reader(bytes);
  std::string again;
  return Read(state, reader) == MetaIoError::NONE && MetaData::Save(state, again) == MetaIoError::NONE &&
         again.size() == reader.pos();
}

// A damaged save may still hold one whole state: the device's own, or at least the one that the servers acknowledged.
// The latter stands somewhere behind the device's own, and is known by the array that it begins with; it is empty while
// nobody knows what the servers have. If neither is of use, the device's own lacks the tables behind the damage.
PersistError ReadWhatIsLeft(DataSave& data, std::string_view plain) {
  const PersistError nothing{PersistCode::DATA_ERR};
  data.remote.reset();
  if (plain.empty()) return nothing;
  if (ReadWholeState(data.local, plain.substr(1))) return {};
  const auto fields = DataGame::TABLE.fields_count;
  const std::string beginning = {char(0xDC), char(fields >> 8), char(fields)};
  for (std::size_t at = plain.rfind(beginning); at != plain.npos && at > 1; at = plain.rfind(beginning, at - 1)) {
    if (!ReadWholeState(data.remote, plain.substr(at)) || data.remote.items.empty()) continue;
    data.local = data.remote;
    return {};
  }
  data.remote.reset();
  if (!plain.substr(1).starts_with(beginning) || data.local.items.empty()) return nothing;
  return {.lacks_tables = true};
}

}  // namespace

std::string PersistError::ToString() const {
  constexpr const char* names[] = {"OK", "DATA_ERR", "IO_ERR", "IO_ERR_DISK_FULL", "NO_FILE", "NOT_READY", "NO_SECRET"};
  const std::string name = names[std::int32_t(code)];
  return IsOk() ? name + ", " + std::to_string(bytes) + " bytes" : name + "(" + descr + ")";
}

PersistError WriteSave(const DataSave& data, Stream& file, const std::string& secret) {
  std::string bytes;
  const MetaIoError error = MetaData::Save(data, bytes);
  if (error != MetaIoError::NONE) return {PersistCode::DATA_ERR, "Data write error: " + NameOf(error)};
  MemoryStream plain(std::move(bytes));
  const std::int32_t size = AES::Encrypt(plain, file, secret);
  if (size == 0) return {PersistCode::DATA_ERR, "Data error: empty data"};
  return {PersistCode::OK, "", size};
}

PersistError ReadSave(DataSave& data, Stream& file, const std::string& secret) {
  MemoryStream plain;
  AES::Decrypt(file, plain, secret);
  return ReadPlainSave(data, plain.Bytes());
}

PersistError ReadPlainSave(DataSave& data, std::string_view plain) {
  MsgPackDataReader reader(plain);
  const MetaIoError error = Read(data, reader);
  if (error == MetaIoError::NONE) return {PersistCode::OK, "", std::int64_t(reader.pos())};
  if (PersistError left = ReadWhatIsLeft(data, plain); left.IsOk()) return left;
  return {PersistCode::DATA_ERR, "MsgPackDataReader read error: " + NameOf(error)};
}

bool IsWhole(const DataSave& data, const PersistError& read, std::uintmax_t file_size) {
  std::string again;
  return read.IsOk() && MetaData::Save(data, again) == MetaIoError::NONE && std::int64_t(again.size()) == read.bytes &&
         file_size == std::uintmax_t(read.bytes + 15) / 16 * 16;
}

}  // namespace game
