// Files on this device: whole reads and writes that never leave half a file, and the folders the game may use.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace engine {

// Folders says where the game's content lies, and what the build packed from it: beside the program's folder; where the
// game may write, and where it may write what can be lost.
struct Folders {
  std::filesystem::path content = "content";
  std::filesystem::path packed;
  std::filesystem::path data;
  std::filesystem::path temporary;
};
Folders& GameFolders();

std::optional<std::string> ReadFile(const std::filesystem::path& file, std::size_t largest = std::size_t{1} << 30);
// IsOutOfReach tells whether there is a file that can't be read now: what it holds isn't known, and must not be written
// over.
bool IsOutOfReach(const std::filesystem::path& file);
// WriteFile goes through a temporary file beside the real one, which is brought to the disk and then renamed. The error
// is empty when all is written.
std::error_code WriteFile(const std::filesystem::path& file, std::string_view bytes);

// `Below` gives the path below the folder, or none when it would leave it: absolute, "..", or through a link that leads
// out.
std::optional<std::filesystem::path> Below(const std::filesystem::path& folder, std::string_view relative);

}  // namespace engine
