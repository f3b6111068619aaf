#include "assets/ext_files.h"

namespace game {

// stub: the downloaded copies
std::unique_ptr<Stream> ExtFiles::GetStream(const std::string& path) { return FileStream::Open("content/" + path); }

bool ExtFiles::Exists(const std::string& path) { return GetStream(path) != nullptr; }

}  // namespace game
