// LRUCache keeps items in a storage up to a size, and drops those that were not asked for longest. It counts only what
// it has stored itself: files of an earlier run are found, but only expire.
#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <list>
#include <memory>
#include <string>

#include "assets/web/cache_storage.h"

namespace game {

template <class T>
concept ICacheable = requires(const T item) {
  { item.SizeInBytes() } -> std::convertible_to<std::int64_t>;
};

template <ICacheable T>
class LRUCache {
 public:
  static constexpr std::int64_t DEFAULT_MEMORY_SIZE_LIMIT = 20971520;

  // The storage outlives the cache.
  LRUCache(std::int64_t memory_size_limit, CacheStorage<T>& storage)
      : MemorySizeLimit(memory_size_limit), _storage(storage) {}

  std::shared_ptr<T> ResourceForKey(const std::string& key) {
    if (!_storage.Contains(key)) return nullptr;
    PromoteKey(key);
    return _storage.Get(key);
  }

  // A resource that is larger than the limit is kept alone, until the next.
  void SetResourceForKey(const std::string& key, std::shared_ptr<T> resource) {
    RemoveKeyFromCache(key);
    const std::int64_t size = resource->SizeInBytes();
    while (estimated_size + size > MemorySizeLimit && !_recentlyUsed.empty())
      RemoveKeyFromCache(std::string(_recentlyUsed.back().key));
    _recentlyUsed.push_front({key, size});
    estimated_size += size;
    _storage.Set(key, std::move(resource));
  }

  std::int64_t EstimatedMemorySize() const { return estimated_size; }

  const std::int64_t MemorySizeLimit;

 private:
  struct Use {
    std::string key;
    std::int64_t size;  // as it was counted: its file may have expired since
  };

  void PromoteKey(const std::string& key) {
    const auto use = std::ranges::find(_recentlyUsed, key, &Use::key);
    if (use != _recentlyUsed.end()) _recentlyUsed.splice(_recentlyUsed.begin(), _recentlyUsed, use);
  }

  void RemoveKeyFromCache(const std::string& key) {
    const auto use = std::ranges::find(_recentlyUsed, key, &Use::key);
    if (use == _recentlyUsed.end()) return;
    estimated_size -= use->size;
    _recentlyUsed.erase(use);
    _storage.Remove(key);
  }

  CacheStorage<T>& _storage;
  std::list<Use> _recentlyUsed;  // the latest first
  std::int64_t estimated_size = 0;
};

}  // namespace game
