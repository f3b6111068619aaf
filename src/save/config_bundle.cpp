/*
 * Collects serialized records and joins them into one bundle. Adding a record appends its bytes to
 * a common payload string and notes where they begin; Write then puts the header and the index
 * before that string. Offsets count from the first payload byte, so they don't depend on the
 * length of the index.
 */
#include "save/config_bundle.h"

#include "core/coding/crc32.h"
#include "core/coding/lz4_block.h"
#include "engine/base/error.h"
#include "records/meta_data.h"
#include "records/msgpack.h"

namespace game {
namespace {

// The lowest byte comes first: 0x0102 becomes 02 01 00 00.
std::string LittleEndian(std::uint32_t value) {
  std::string bytes;
  for (int i = 0; i < 4; ++i, value >>= 8) bytes += char(value);
  return bytes;
}

}  // namespace

void ConfigBundle::Add(std::string_view name, ConfBase& record) {
  // The caller's record is changed here, before saving, so that its bytes carry the name.
  if (record.id == 0) record.id = Configs::ID(name);
  record.strid = name;
  std::string bytes;
  MetaData::Save(record, bytes, MetaSyncContextOpts::NONE, false);
  const std::string packed = LittleEndian(std::uint32_t(bytes.size())) + ToLz4(bytes);
  // The four bytes of the length count too: packing must save more than they cost.
  const bool smaller = packed.size() < bytes.size();
  AddPayload(record.id, Crc32::Compute(name), record.CLASS_ID(), smaller ? ConfEntry::FMT_LZ4 : ConfEntry::FMT_BIN,
             smaller ? packed : bytes);
}

void ConfigBundle::AddPayload(std::uint32_t id, std::uint32_t strid, std::uint32_t class_id, ConfEntry::Format format,
                              std::string_view payload) {
  if (payloads.size() + payload.size() > INT32_MAX) throw Error("a configuration bundle holds less than 2 GiB");
  entries.push_back({format, id, strid, class_id, std::uint32_t(payloads.size()), std::int32_t(payload.size())});
  payloads += payload;
}

std::string ConfigBundle::Write(std::uint32_t version) const {
  MsgPackDataWriter index;
  index.BeginContainer(std::int32_t(entries.size()));
  for (const Entry& entry : entries) {
    index.BeginContainer(6);
    for (std::uint32_t value : {entry.format, entry.id, entry.strid, entry.class_id, entry.offset})
      index.WriteU32(value);
    index.WriteI32(entry.size);
    index.EndContainer();
  }
  std::string bundle(1, char(Configs::BIN_REGULAR));
  bundle += LittleEndian(version);
  bundle += LittleEndian(std::uint32_t(index.bytes().size()));
  bundle += index.bytes();
  return bundle + payloads;
}

}  // namespace game
