/*
 * Stores persons by id as JSON text, in memory over files. Set wraps a person in a
 * CacheableSocnetPerson, which prints the text once; Load goes the other way, from bytes to a
 * person. Get hands out a copy, or an empty person when there is none under that id.
 */
#include "account/social/socnet_person_info_cache.h"

#include <cstdint>
#include <memory>

#include "assets/web/lru_cache.h"
#include "engine/base/data.h"
#include "engine/base/error.h"

namespace game {
namespace {

class CacheableSocnetPerson {
 public:
  CacheableSocnetPerson() = default;
  explicit CacheableSocnetPerson(const SocNetPerson& person)
      : person(person),
        serialized(Data::Record({{"id", person.id},
                                 {"full_name", person.full_name},
                                 {"first_name", person.first_name},
                                 {"avatar_url", person.avatar_url}})
                       .Print()) {}

  std::string GetBytes() const { return serialized; }
  // Counts the text alone, not the person held beside it.
  std::int64_t SizeInBytes() const { return std::ssize(serialized); }

  // False means that the bytes could not be read. The new person is built in full before it is
  // assigned, so an Error on the way leaves both fields as they were.
  bool Load(const std::string& bytes) {
    try {
      const Data json = Data::Parse(bytes);
      person = {json["id"].Text(), json["full_name"].Text(), json["first_name"].Text(), json["avatar_url"].Text()};
    } catch (const Error&) {
      return false;
    }
    serialized = bytes;
    return true;
  }

  SocNetPerson person;

 private:
  std::string serialized;
};

}  // namespace

struct SocnetPersonInfoCache::Store {
  static constexpr std::int64_t MEMORY_LIMIT = 512 << 10;
  static constexpr std::int64_t WEEK = 604'800;

  // It must come before persons, which is constructed with a reference to it or from it.
  CacheStorageHybrid<CacheableSocnetPerson> storage{"socnet", WEEK};
  LRUCache<CacheableSocnetPerson> persons{MEMORY_LIMIT, storage};
};

SocnetPersonInfoCache::Store& SocnetPersonInfoCache::store() {
  if (!cache_) cache_ = std::make_unique<Store>();
  return *cache_;
}

void SocnetPersonInfoCache::Set(const SocNetPerson& person) {
  store().persons.SetResourceForKey(person.id, std::make_shared<CacheableSocnetPerson>(person));
}

// Files are named by a checksum, which two ids may share.
SocNetPerson SocnetPersonInfoCache::Get(const std::string& id) {
  const auto kept = store().persons.ResourceForKey(id);
  // Comparing the ids makes a shared checksum look like an unknown person instead of showing
  // somebody else.
  return kept && kept->person.id == id ? kept->person : SocNetPerson{};
}

}  // namespace game
