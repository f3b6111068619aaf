// Whole records as bytes and as text, for preferences, small files and reports.
#pragma once

#include <string>

#include "core/coding/stream.h"
#include "records/meta.h"

namespace game {

// A writer that folds every value into a running CRC-32 register, which whoever uses it starts and reads.
class MetaCRCHasher final : public IDataWriter {
 public:
  MetaIoError WriteU8(std::uint8_t v) override;
  MetaIoError WriteU16(std::uint16_t v) override { return WriteU32(v); }
  MetaIoError WriteI32(std::int32_t v) override { return WriteU32(std::uint32_t(v)); }
  MetaIoError WriteU32(std::uint32_t v) override;
  MetaIoError WriteI64(std::int64_t v) override { return WriteU64(std::uint64_t(v)); }
  MetaIoError WriteU64(std::uint64_t v) override;
  MetaIoError WriteFloat(float v) override;
  MetaIoError WriteBool(bool v) override { return WriteU8(v ? 1 : 0); }
  MetaIoError WriteDouble(double v) override;
  MetaIoError WriteString(std::string_view v) override;  // its UTF-16 units, each as a word
  MetaIoError BeginContainer(std::int32_t) override { return MetaIoError::NONE; }
  MetaIoError EndContainer() override { return MetaIoError::NONE; }
  MetaIoError WriteNil() override { return WriteU8(0); }

  std::uint32_t hash = 0;
};

// MetaData answers a failure as a code when `safe` is set, and throws it otherwise.
class MetaData {
 public:
  static MetaIoError Save(RecordView data, std::string& bytes, MetaSyncContextOpts opts = MetaSyncContextOpts::NONE,
                          bool safe = true);
  static MetaIoError SaveText(RecordView data, std::string& str, MetaSyncContextOpts opts = MetaSyncContextOpts::NONE,
                              bool safe = true);

  // Load reads from the stream's position, which then stands behind the record.
  static MetaIoError Load(RecordRef data, MetaFactory factory, Stream& s,
                          MetaSyncContextOpts opts = MetaSyncContextOpts::NONE);
  static MetaIoError Load(RecordRef data, MetaFactory factory, std::string_view bytes,
                          MetaSyncContextOpts opts = MetaSyncContextOpts::NONE, bool safe = true);
  // The text is Base64 of the record's bytes, or "4:" and Base64 of four bytes and an LZ4 block.
  static MetaIoError LoadText(RecordRef data, MetaFactory factory, std::string_view str,
                              MetaSyncContextOpts opts = MetaSyncContextOpts::NONE, bool safe = true);

  static MetaCRCHasher meta_hasher;
};

}  // namespace game
