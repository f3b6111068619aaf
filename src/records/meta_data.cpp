/*
 * Saves whole records as MessagePack bytes or Base64 text, loads them back, and folds a record's
 * values into a CRC. Each byte-level entry point builds a MsgPack reader or writer, wraps it in a
 * sync context and passes it to Sync, which picks the throwing or the code-returning pass. The
 * text forms are a layer over the byte forms.
 */
#include "records/meta_data.h"

#include <bit>

#include "core/coding/base64.h"
#include "core/coding/crc32.h"
#include "core/coding/lz4_block.h"
#include "engine/base/utf8.h"
#include "records/msgpack.h"

namespace game {
namespace {

// SyncRecord reports failure by throwing, so getting past it means success.
MetaIoError Sync(const MetaSyncContext& ctx, RecordRef data, bool safe) {
  if (safe) return Meta::SyncSafe(ctx, data);
  Meta::SyncRecord(ctx, data);
  return MetaIoError::NONE;
}

}  // namespace

MetaIoError MetaCRCHasher::WriteU8(std::uint8_t v) {
  hash = Crc32::AddHash(hash, v);
  return MetaIoError::NONE;
}

MetaIoError MetaCRCHasher::WriteU32(std::uint32_t v) {
  hash = Crc32::AddHash(hash, v);
  return MetaIoError::NONE;
}

// The low word goes first, so the hash equals that of two WriteU32 calls in this order.
MetaIoError MetaCRCHasher::WriteU64(std::uint64_t v) {
  WriteU32(std::uint32_t(v));
  return WriteU32(std::uint32_t(v >> 32));
}

MetaIoError MetaCRCHasher::WriteFloat(float v) {
  return WriteU32(std::bit_cast<std::uint32_t>(v));
}
MetaIoError MetaCRCHasher::WriteDouble(double v) {
  return WriteU64(std::bit_cast<std::uint64_t>(v));
}

// Characters above 0xFFFF become a surrogate pair: 0x1F3E0 gives 0xD83C and 0xDFE0. The loop ends
// because NextCharacter takes what it decodes off the front of v.
MetaIoError MetaCRCHasher::WriteString(std::string_view v) {
  while (!v.empty()) {
    const char32_t character = NextCharacter(v);
    if (character < 0x10000) {
      WriteU32(character);
    } else {
      WriteU32(0xD800 + ((character - 0x10000) >> 10));
      WriteU32(0xDC00 + (character & 0x3FF));
    }
  }
  return MetaIoError::NONE;
}

MetaCRCHasher MetaData::meta_hasher;

MetaIoError MetaData::Save(RecordView data, std::string& bytes, MetaSyncContextOpts opts, bool safe) {
  MsgPackDataWriter writer;
  const RecordRef source(*data.table, const_cast<void*>(data.at));  // writing changes nothing
  const MetaIoError code = Sync(MetaSyncContext::NewForWrite(writer, opts), source, safe);
  // After a failure the caller's string is emptied, so a half-written record never gets out.
  bytes.assign(code == MetaIoError::NONE ? writer.bytes() : std::string_view());
  return code;
}

MetaIoError MetaData::SaveText(RecordView data, std::string& str, MetaSyncContextOpts opts, bool safe) {
  std::string bytes;
  const MetaIoError code = Save(data, bytes, opts, safe);
  str = ToBase64(bytes);
  return code;
}

MetaIoError MetaData::Load(RecordRef data, MetaFactory factory, Stream& s, MetaSyncContextOpts opts) {
  MemoryStream rest;
  const std::int64_t start = s.CanSeek() ? s.Position() : 0;
  CopyToEx(s, rest);
  MsgPackDataReader reader(rest.Bytes());
  const MetaIoError code = Meta::SyncSafe(MetaSyncContext::NewForRead(factory, reader, opts), data);
  // CopyToEx has read past the record, so the position is set back to the start plus the bytes the
  // reader used.
  if (s.CanSeek()) s.SetPosition(start + std::int64_t(reader.pos()));
  return code;
}

MetaIoError MetaData::Load(RecordRef data, MetaFactory factory, std::string_view bytes, MetaSyncContextOpts opts,
                           bool safe) {
  MsgPackDataReader reader(bytes);
  return Sync(MetaSyncContext::NewForRead(factory, reader, opts), data, safe);
}

MetaIoError MetaData::LoadText(RecordRef data, MetaFactory factory, std::string_view str, MetaSyncContextOpts opts,
                               bool safe) {
  const bool compressed = str.starts_with("4:");
  std::optional<std::string> bytes = FromBase64(compressed ? str.substr(2) : str);
  // The length check comes first because substr(4) throws on a shorter string.
  if (compressed && bytes) bytes = bytes->size() < 4 ? std::nullopt : FromLz4(std::string_view(*bytes).substr(4));
  return bytes ? Load(data, factory, *bytes, opts, safe) : MetaIoError::FAIL_READ;
}

}  // namespace game
