// Configs is the store of the game's configuration records. Loading a bundle reads its index; a record is decoded when
// somebody asks for it first, and kept.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/coding/crc32.h"
#include "core/coding/stream.h"
#include "records/msgpack.h"
#include "records/shared/shared.h"
#include "save/id_index.h"

namespace game {

// ConfEntry is one record of a bundle and where its bytes lie.
struct ConfEntry {
  enum Format : std::uint32_t {
    FMT_BIN = 0,       // the record's bytes
    FMT_LZ4 = 1,       // their length, then an LZ4 block
    FMT_FILE_REF = 2,  // the path of a file that holds them
    FMT_LZ4_REF = 3,   // the path of a file that holds what FMT_LZ4 has here
  };
  enum Status : std::uint8_t { ST_UNRESOLVED = 0, ST_RESOLVED = 1, ST_MARK_RELEASED = 2 };

  const RecordTable* class_type() const;  // null for a class that no factory makes

  std::uint32_t format = FMT_BIN;
  std::uint32_t id = 0;
  std::uint32_t class_id = 0;
  std::int64_t stream_pos = 0;
  std::int32_t stream_size = 0;
  Poly<ConfBase> conf;
  Status status = ST_UNRESOLVED;
};

class Configs {
 public:
  static constexpr std::uint8_t BIN_REGULAR = 1;
  static constexpr std::uint32_t MIN_GEN_ID = 536870912;
  static constexpr std::size_t MAX_NAME_LENGTH = 249;

  // `Load` reads the header and the index. With strict verification a damaged bundle throws, without it the answer is
  // false and what was read stays.
  bool Load(std::unique_ptr<Stream> stream);
  void Clear();  // who has borrowed a record keeps it

  static bool Exists(const std::string& path);

  // ID makes the id of an entry from its "@" name, loaded or not.
  static std::uint32_t ID(std::string_view name);
  std::uint32_t ValidID(std::string_view strid) const;  // throws when the bundle has no such entry
  const std::string& StrID(std::uint32_t id) { return Get<ConfBase>(id).strid; }

  std::int32_t Count() const { return std::int32_t(data.size()); }
  const ConfEntry& Item(std::int32_t index) const { return data.at(std::size_t(index)); }
  ConfBase* At(std::int32_t index) { return ResolveEntry(data.at(std::size_t(index))); }

  // `Find` and Get take an id or an "@" name. Find gives null where there is no such record or it is of another class,
  // `Get` throws.
  template <class T, class Key>
  T* Find(Key key) {
    return static_cast<T*>(find(key, T::TABLE));
  }
  template <class T>
  T* FindByID(std::uint32_t id) {
    return Find<T>(id);
  }
  template <class T>
  T* FindByStrID(std::string_view strid) {
    return Find<T>(strid);
  }
  template <class T, class Key>
  T& Get(Key key) {
    return static_cast<T&>(get(key, T::TABLE));
  }

  // Foreach calls back with every record of the class and of those derived from it, in the bundle's order. A callback
  // that answers bool ends the walk with false.
  template <class T, class Callback>
  void Foreach(Callback callback) {
    for (std::int32_t i = 0; i < Count(); ++i) {
      const RecordTable* type = Item(i).class_type();
      ConfBase* record = type && type->DerivesFrom(T::TABLE) ? At(i) : nullptr;
      if (!record) continue;
      if constexpr (requires { bool(callback(static_cast<T&>(*record))); }) {
        if (!callback(static_cast<T&>(*record))) return;
      } else {
        callback(static_cast<T&>(*record));
      }
    }
  }

  bool strict_loading_verification = true;

 private:
  bool Check(bool condition, const std::string& message) const;
  bool LoadIndex(std::string_view index);
  int Add(ConfEntry entry, std::uint32_t strid);  // 0, or which of the two ids is taken

  ConfBase* ResolveEntry(ConfEntry& entry);
  std::string ResolveToBin(const ConfEntry& entry);
  void ReadConf(ConfEntry& entry);

  ConfBase* RecordAt(std::int32_t index, const RecordTable& type);
  ConfBase* find(std::uint32_t id, const RecordTable& type) { return RecordAt(ids.find(id), type); }
  ConfBase* find(std::string_view strid, const RecordTable& type) {
    return RecordAt(strids.find(Crc32::Compute(strid)), type);
  }
  ConfBase& get(std::uint32_t id, const RecordTable& type);
  ConfBase& get(std::string_view strid, const RecordTable& type);

  std::unique_ptr<Stream> source;  // stays open: records are read from it when they are asked for
  IdIndex ids;
  IdIndex strids;
  std::vector<ConfEntry> data;
  std::vector<Poly<ConfBase>> replaced;  // records of bundles before this one
  MsgPackDataReader reader_;
};

namespace ConfigsExtensions {

extern const std::string BUNDLE_FILE;

void Load(Configs& configs, const std::string& path = BUNDLE_FILE);

}  // namespace ConfigsExtensions

}  // namespace game
