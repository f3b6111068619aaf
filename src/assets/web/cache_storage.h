// Places where a cache keeps its items: in memory, in files that expire, or in both.
#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "assets/web/cache_folder.h"

namespace game {

// Keeps shared items by string key behind one interface, with a choice of memory, expiring files
// or both. An item that goes to files must turn itself into bytes and load itself from them, which
// this concept demands. The hybrid writes each item to both places and asks memory first, so files
// serve what memory has lost. Memory hands out the very object it was given, while files yield a
// new object at each Get.
template <class T>
concept IFileCacheable = std::default_initializable<T> && requires(T item, std::string bytes) {
  { item.GetBytes() } -> std::convertible_to<std::string>;
  { item.Load(bytes) } -> std::same_as<bool>;  // false for bytes that are no such item
};

// The interface lets a cache work without knowing where items lie. Contains is not const because
// asking may delete an expired file.
template <class T>
class CacheStorage {
 public:
  virtual ~CacheStorage() = default;

  virtual void Set(const std::string& key, std::shared_ptr<T> resource) = 0;
  virtual std::shared_ptr<T> Get(const std::string& key) = 0;  // none if it has none
  virtual bool Contains(const std::string& key) = 0;
  virtual void Remove(const std::string& key) = 0;
  virtual void Clear() = 0;
};

// Items here have no age and stay until they are replaced, removed or cleared. Whoever still holds
// one keeps it alive after that.
template <class T>
class CacheStorageRAM final : public CacheStorage<T> {
 public:
  void Set(const std::string& key, std::shared_ptr<T> resource) override { impl[key] = std::move(resource); }
  std::shared_ptr<T> Get(const std::string& key) override { return Contains(key) ? impl.at(key) : nullptr; }
  bool Contains(const std::string& key) override { return impl.contains(key); }
  void Remove(const std::string& key) override { impl.erase(key); }
  void Clear() override { impl.clear(); }

 private:
  std::map<std::string, std::shared_ptr<T>> impl;
};

// Holds no items itself, only the folder, so items written by an earlier run are found until they
// expire.
template <IFileCacheable T>
class CacheStorageTempDirectory final : public CacheStorage<T> {
 public:
  CacheStorageTempDirectory(const std::string& directory_rel_path, std::int64_t ttl_sec)
      : folder(directory_rel_path, ttl_sec) {}

  // The item is turned into bytes at once, so later changes to it don't reach the file. It must
  // not be null.
  void Set(const std::string& key, std::shared_ptr<T> resource) override { folder.Write(key, resource->GetBytes()); }

  // A damaged file is removed, so that its item is fetched anew.
  std::shared_ptr<T> Get(const std::string& key) override {
    const auto bytes = folder.Read(key);
    if (!bytes) return nullptr;
    // Load fills an existing item, which is why the concept asks for a default constructor.
    auto item = std::make_shared<T>();
    if (item->Load(*bytes)) return item;
    folder.Remove(key);
    return nullptr;
  }

  bool Contains(const std::string& key) override { return folder.Contains(key); }
  void Remove(const std::string& key) override { folder.Remove(key); }
  void Clear() override { folder.Clear(); }

 private:
  CacheFolder folder;
};

// Memory takes no notice of the files' time: an item held there is still given after its file has
// expired.
template <IFileCacheable T>
class CacheStorageHybrid final : public CacheStorage<T> {
 public:
  CacheStorageHybrid(const std::string& temp_directory_rel_path, std::int64_t file_ttl_sec)
      : persistent_storage(temp_directory_rel_path, file_ttl_sec) {}

  void Set(const std::string& key, std::shared_ptr<T> resource) override {
    // The pointer is copied and not moved, because the files need it next.
    ram_storage.Set(key, resource);
    persistent_storage.Set(key, resource);
  }

  // Get does not bring back to memory what it reads from a file.
  std::shared_ptr<T> Get(const std::string& key) override {
    // Asking memory first also spares a look at the disk, and an item found there isn't rebuilt
    // from bytes.
    return ram_storage.Contains(key) ? ram_storage.Get(key) : persistent_storage.Get(key);
  }

  bool Contains(const std::string& key) override {
    return ram_storage.Contains(key) || persistent_storage.Contains(key);
  }

  // Both places must drop the key, or Get would find the item again in the file.
  void Remove(const std::string& key) override {
    ram_storage.Remove(key);
    persistent_storage.Remove(key);
  }

  void Clear() override {
    ram_storage.Clear();
    persistent_storage.Clear();
  }

  // Frees memory but keeps the files, so later calls to Get read from disk until the item is set
  // again.
  void TrimRAM() { ram_storage.Clear(); }

 private:
  CacheStorageTempDirectory<T> persistent_storage;
  CacheStorageRAM<T> ram_storage;
};

}  // namespace game
