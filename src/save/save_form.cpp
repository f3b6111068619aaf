#include "save/save_form.h"

#include "core/coding/aes.h"
#include "records/autogen_bundle.h"
#include "records/meta_data.h"
#include "records/msgpack.h"
#include "records/net/remote_error.h"
#include "records/save/state.h"

namespace game {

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
  const MetaIoError error = Meta::SyncSafe(MetaSyncContext::NewForRead(AutogenBundle::createById, reader), data);
  if (error != MetaIoError::NONE) return {PersistCode::DATA_ERR, "MsgPackDataReader read error: " + NameOf(error)};
  return {PersistCode::OK, "", std::int64_t(reader.pos())};
}

bool IsWhole(const DataSave& data, const PersistError& read, std::uintmax_t file_size) {
  std::string again;
  return read.IsOk() && MetaData::Save(data, again) == MetaIoError::NONE && std::int64_t(again.size()) == read.bytes &&
         file_size == std::uintmax_t(read.bytes + 15) / 16 * 16;
}

}  // namespace game
