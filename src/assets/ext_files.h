// The external files: the built-in copies below content/ and what downloads put in their place.
#pragma once

#include <memory>
#include <string>

#include "core/stream.h"

namespace game {

class ExtFiles {
 public:
  // None when no copy of the file exists.
  static std::unique_ptr<Stream> GetStream(const std::string& path);
  static bool Exists(const std::string& path);
};

}  // namespace game
