/*
 * Reads a bundle made of a 9-byte header, a MessagePack index and the payloads.
 * ConfigsExtensions::Load empties the store and passes it a stream, from which LoadIndex makes the
 * entries and fills both id indexes. A typed lookup goes through RecordAt and At to ResolveEntry,
 * where ReadConf creates an object by its class id and fills it from the payload. The stream must
 * therefore outlast loading. Whether damaged bytes throw or merely give false or null depends on
 * strict_loading_verification.
 */
#include "save/configs.h"

#include "assets/files/ext_files.h"
#include "common/settings.h"
#include "core/coding/crc32.h"
#include "core/coding/lz4_block.h"
#include "core/coding/referenced_file.h"
#include "engine/base/error.h"
#include "engine/base/utf8.h"
#include "records/autogen_bundle.h"
#include "records/meta.h"
#include "save/asked_records.h"

namespace game {
namespace {

constexpr std::size_t HEADER_SIZE = 9;  // format, version, size of the index

// Needs at least four bytes. It starts from the last, so 02 01 00 00 gives 0x0102.
std::uint32_t LittleEndian(std::string_view bytes) {
  std::uint32_t value = 0;
  for (int i = 3; i >= 0; --i) value = value << 8 | std::uint8_t(bytes[std::size_t(i)]);
  return value;
}

std::string ReadAt(Stream& stream, std::int64_t position, std::int64_t size) {
  // Checked before the string is allocated, so a damaged size can't ask for more memory than the
  // stream has bytes.
  if (position + size > stream.Length()) throw Error("the data ends too early");
  std::string bytes(std::size_t(size), '\0');
  stream.SetPosition(position);
  // A stream may deliver less than was asked for, so reading goes on until it gives 0, which also
  // happens once the string is full.
  std::size_t read = 0;
  while (const std::size_t count = stream.Read(bytes.data() + read, bytes.size() - read)) read += count;
  if (read < bytes.size()) throw Error("the data ends too early");
  return bytes;
}

// The first four bytes are the unpacked length, the rest is the block.
std::string FromLz4Payload(std::string_view payload) {
  if (payload.size() < 4) throw Error("no LZ4 data");
  std::optional<std::string> bytes = FromLz4(payload.substr(4), LittleEndian(payload));
  if (!bytes) throw Error("broken LZ4 data");
  return std::move(*bytes);
}

}  // namespace

const RecordTable* ConfEntry::class_type() const {
  return AutogenBundle::id2type(class_id);
}

// Lets callers write one path for both modes: a failed condition throws when strict and otherwise
// comes back as false.
bool Configs::Check(bool condition, const std::string& message) const {
  if (!condition && strict_loading_verification) throw Error(message);
  return condition;
}

// Entries are added to those already present, so Clear has to come first when one bundle replaces
// another.
bool Configs::Load(std::unique_ptr<Stream> stream) {
  source = std::move(stream);
  std::string header, index;
  try {
    if (!source) throw Error("no bundle");
    header = ReadAt(*source, 0, HEADER_SIZE);
    // The index size follows one byte of format and four of version, hence position 5.
    index = ReadAt(*source, HEADER_SIZE, LittleEndian(std::string_view(header).substr(5)));
  } catch (const Error& error) {
    return Check(false, std::string("Header read error: ") + error.what());
  }
  const std::uint8_t format = std::uint8_t(header[0]);
  Meta::LogDebug("Configs format: " + std::to_string(format) +
                 ", version: " + std::to_string(LittleEndian(std::string_view(header).substr(1))) +
                 ", header size:" + std::to_string(index.size()));
  if (!Check(format == BIN_REGULAR, "Unknown format")) return false;
  try {
    if (!LoadIndex(index)) return false;
  } catch (const MsgPackFormatError&) {
    return Check(false, "");
  }
  Meta::LogDebug("Loading configs done");
  return true;
}

bool Configs::LoadIndex(std::string_view index) {
  using enum MetaIoError;
  const auto bad = [&](const std::string& message) { return Check(false, message); };
  MsgPackDataReader reader(index);
  std::int32_t count = 0;
  if (reader.BeginContainer() != NONE || reader.GetContainerSize(count) != NONE) return bad("");
  Meta::LogDebug("Loading configs: " + std::to_string(count));
  // The count comes from the data and may be far too high. An entry takes at least one byte for
  // its array and six for its values, so the index's own length limits what is reserved.
  const std::size_t expected = std::min<std::size_t>(std::size_t(count), index.size() / 7);  // no entry is shorter
  data.reserve(expected);
  ids.reserve(expected);
  strids.reserve(expected);
  for (std::int32_t i = 0; i < count; ++i) {
    ConfEntry entry;
    std::uint32_t strid = 0, offset = 0;
    if (reader.BeginContainer() != NONE) return bad("bad array");
    if (reader.ReadU32(entry.format) != NONE) return bad("bad format");
    if (entry.format > ConfEntry::FMT_LZ4_REF) return bad("Unknown format: " + std::to_string(entry.format));
    if (reader.ReadU32(entry.id) != NONE) return bad("bad id");
    if (entry.id == 0) return bad("0 id");
    if (reader.ReadU32(strid) != NONE) return bad("bad strid");
    if (reader.ReadU32(entry.class_id) != NONE) return bad("bad classid");
    if (reader.ReadU32(offset) != NONE) return bad("bad offset");
    if (reader.ReadI32(entry.stream_size) != NONE || entry.stream_size < 0) return bad("bad size");
    if (entry.stream_size == 0) return bad("0 size for " + std::to_string(entry.id));
    // Offsets count from the end of the index: with an index of 50 bytes, offset 10 lies at 9 + 50
    // + 10 = 69.
    entry.stream_pos = std::int64_t(HEADER_SIZE + index.size()) + offset;
    // Copied because the entry is moved away before the message needs its id.
    const std::uint32_t id = entry.id;
    if (const int taken = Add(std::move(entry), strid))
      return bad("Duplicate id: " + std::to_string(id) + "(" + std::to_string(strid) + ") " + std::to_string(taken));
    // Closing the entry passes over values beyond the six, so an index with longer entries still
    // loads.
    if (reader.EndContainer() != NONE) return bad("");
  }
  return true;
}

// Both ids are checked before either is added, so a refused entry leaves the indexes as they were.
// A strid of 0 means that there is no name, and several entries may have it.
int Configs::Add(ConfEntry entry, std::uint32_t strid) {
  if (ids.find(entry.id) != IdIndex::NONE) return 1;
  if (strid != 0 && strids.find(strid) != IdIndex::NONE) return 2;
  ids.add(entry.id, Count());
  if (strid != 0) strids.add(strid, Count());
  data.push_back(std::move(entry));
  return 0;
}

void Configs::Clear() {
  source.reset();
  ids.clear();
  strids.clear();
  // Callers hold plain references to decoded records. Moving the owners to another list keeps the
  // objects alive at their addresses for as long as this Configs lives.
  for (ConfEntry& entry : data)
    if (entry.conf) replaced.push_back(std::move(entry.conf));
  data.clear();
}

bool Configs::Exists(const std::string& path) {
  return ExtFiles::Exists(path);
}

// For "@m3/chips/red" the checksum covers "m3/chips/red.conf.js", and clearing its top four bits
// gives 20043541. Results thus stay below 268435456, and so below MIN_GEN_ID.
std::uint32_t Configs::ID(std::string_view name) {
  // Characters are counted and replaced as UTF-16 has them.
  std::uint32_t crc = Crc32::BeginHash();
  std::size_t length = 0;
  const auto add = [&](std::uint8_t character) {
    if (length++ > 0) crc = Crc32::AddHash(crc, character);  // the first one doesn't count, whatever it is
  };
  while (!name.empty() && length <= MAX_NAME_LENGTH) {
    const char32_t character = NextCharacter(name);
    add(character < 0x80 ? std::uint8_t(character) : '?');
    // Such a character takes two UTF-16 units, so it counts twice towards the length and is hashed
    // as two question marks.
    if (character >= 0x10000) add('?');
  }
  if (length == 0 || length > MAX_NAME_LENGTH) throw Error("a config name has 1 to 249 characters");
  for (const char character : std::string_view(".conf.js")) add(std::uint8_t(character));
  return Crc32::FinalizeHash(crc) & 0x0FFFFFFF;
}

// This looks up the checksum of the whole name, "@" included, unlike ID, and returns the id that
// the entry has in the bundle.
std::uint32_t Configs::ValidID(std::string_view strid) const {
  const std::int32_t index = strids.find(Crc32::Compute(strid));
  if (index == IdIndex::NONE) throw Error("Invalid config: " + std::string(strid));
  return Item(index).id;
}

// A configuration that is newer than the program has records of classes that this program doesn't know.
ConfBase* Configs::RecordAt(std::int32_t index, const RecordTable& type) {
  if (index != IdIndex::NONE && on_record_asked) on_record_asked(index);
  // The class is checked before decoding, because ReadConf throws for an unknown class even when
  // loading isn't strict.
  const bool is_readable = index != IdIndex::NONE && (Item(index).conf || Item(index).class_type());
  ConfBase* const record = is_readable ? At(index) : nullptr;
  // Find and Get cast the result without a check of their own, so a record of another class has to
  // become null here.
  return record && record->getTable().DerivesFrom(type) ? record : nullptr;
}

ConfBase& Configs::get(std::uint32_t id, const RecordTable& type) {
  if (ConfBase* record = find(id, type)) return *record;
  throw Error("Invalid config: " + std::to_string(id));
}

ConfBase& Configs::get(std::string_view strid, const RecordTable& type) {
  if (ConfBase* record = find(strid, type)) return *record;
  throw Error("Invalid config: " + std::string(strid));
}

// When reading isn't strict, a failed record is marked as resolved too: later requests get null
// without another attempt or log line. When ReadConf throws, the status stays as it was and the
// next request tries again.
ConfBase* Configs::ResolveEntry(ConfEntry& entry) {
  if (!entry.conf && entry.status != ConfEntry::ST_RESOLVED) {
    ReadConf(entry);
    entry.status = ConfEntry::ST_RESOLVED;
  }
  return entry.conf.get();
}

std::string Configs::ResolveToBin(const ConfEntry& entry) {
  if (!source) throw Error("the bundle is closed");
  std::string payload = ReadAt(*source, entry.stream_pos, entry.stream_size);
  // For these two formats the payload is a path; what the file holds then takes the payload's
  // place.
  if (entry.format == ConfEntry::FMT_FILE_REF || entry.format == ConfEntry::FMT_LZ4_REF)
    payload = ReadReferencedFile(payload);
  return entry.format == ConfEntry::FMT_LZ4 || entry.format == ConfEntry::FMT_LZ4_REF ? FromLz4Payload(payload)
                                                                                      : payload;
}

void Configs::ReadConf(ConfEntry& entry) {
  const std::string name = "Config(" + std::to_string(entry.id) + ")";
  Poly<IMetaStruct> record = AutogenBundle::createById(entry.class_id);
  if (!record) throw Error("failed to create IMetaStruct by class_id " + std::to_string(entry.class_id));
  // Leniency covers reading the bytes alone. An unknown class above or a record that isn't a
  // ConfBase below throws in both modes.
  try {
    const std::string bytes = ResolveToBin(entry);
    reader_.reset(bytes);
    Meta::SyncRecord(MetaSyncContext::NewForRead(AutogenBundle::createById, reader_), *record);
  } catch (const std::exception& error) {
    if (strict_loading_verification) throw Error(name + " read error: " + error.what());
    return Meta::LogError(error.what());
  }
  if (!record->getTable().DerivesFrom(ConfBase::TABLE)) throw Error(name + " invalid cast");
  // Ownership passes on after the class check, which is what makes the cast valid.
  entry.conf = Poly<ConfBase>(static_cast<ConfBase*>(record.release()));
  // The id in the index wins over one in the record's bytes, so lookups and the record agree.
  entry.conf->id = entry.id;
}

const std::string ConfigsExtensions::BUNDLE_FILE = std::string("ext_config/configs/") + Settings::CONFIGS_BUNDLE_NAME;

void ConfigsExtensions::Load(Configs& configs, const std::string& path) {
  ExtFiles::Read(path, [&](std::unique_ptr<Stream> stream) {
    // Without this, ids that both bundles have would be refused as duplicates.
    configs.Clear();
    configs.strict_loading_verification = true;
    configs.Load(std::move(stream));
  });
  // Newer content may hold records that this version can't read. They are left out, and the maker hears of each once.
  configs.strict_loading_verification = false;
}

}  // namespace game
