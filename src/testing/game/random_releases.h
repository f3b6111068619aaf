// RandomReleases are made up by chance, one after the other: what runs beside the story goes, comes back, is exchanged
// for another, or changes in a detail. The packer accepts each of them.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/base/random.h"

namespace game {

class RandomReleases {
 public:
  explicit RandomReleases(int seed) : random(seed) {}

  // Next gives the player another release for the next start, and tells how it differs from the packed content.
  std::string Next(const std::filesystem::path& players_folder);

 private:
  using Changes = std::vector<std::string>;  // as testing/visits/content_changes.h names them

  Changes SomeChanges();
  template <class T>
  const T& OneOf(const std::vector<T>& list) {
    return list[std::size_t(random.Range(0, int(list.size())))];
  }
  bool OneIn(int times) { return random.Range(0, times) == 0; }

  engine::Random random;
  std::vector<Changes> made;  // and not taken back
};

}  // namespace game
