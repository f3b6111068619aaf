/*
 * Opens external files from the packed folder; the test for existence opens the file and drops the
 * stream.
 */
#include "assets/ext_files.h"

#include "engine/files.h"

namespace game {

// stub: the downloaded copies
std::unique_ptr<Stream> ExtFiles::GetStream(const std::string& path) {
  return FileStream::Open(engine::GameFolders().packed / "ext_files" / path);
}

bool ExtFiles::Exists(const std::string& path) { return GetStream(path) != nullptr; }

}  // namespace game
