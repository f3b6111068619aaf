// Copies of the running game, each in a process of its own: what one does or breaks is nothing to the others.
#pragma once

#include <sys/mman.h>

#include <filesystem>
#include <functional>
#include <new>
#include <string>

#include "engine/base/error.h"
#include "testing/scratch_folder.h"

namespace game {

using Telling = std::function<void(const std::string& fault)>;

// Acts in a copy and waits for it. Exceptions and sudden deaths are told.
void InACopy(const std::function<void()>& act, const Telling& tell);

// Acts for each number below the count, in so many copies at once.
void InCopies(std::size_t count, int at_once, const std::function<void(std::size_t)>& act);

// SharedByCopies holds a value that all copies see and change together.
template <class T>
class SharedByCopies {
 public:
  SharedByCopies() {
    void* const memory = mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw engine::Error("There is no memory to share");
    shared = new (memory) T;
  }
  ~SharedByCopies() { munmap(shared, sizeof(T)); }
  SharedByCopies(const SharedByCopies&) = delete;
  T* operator->() const { return shared; }
  T& operator*() const { return *shared; }

 private:
  T* shared;
};

// KeptFolder puts a player's folder back to what it was, after a copy has saved there.
class KeptFolder {
 public:
  explicit KeptFolder(const std::filesystem::path& folder) : folder_(folder) { Copy(folder_, copy.path); }
  void Restore() const {
    std::filesystem::remove_all(folder_);
    Copy(copy.path, folder_);
  }

 private:
  static void Copy(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
  }

  const std::filesystem::path folder_;
  const engine::ScratchFolder copy;
};

}  // namespace game
