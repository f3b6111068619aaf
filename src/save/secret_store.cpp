#include "save/secret_store.h"

#include "engine/base/engine_ns.h"
#include "engine/device/files.h"

namespace game {
namespace {

std::filesystem::path Folder() {
  return GameFolders().data / "secrets";
}

}  // namespace

std::string SecretStore::Get(std::string_view name) {
  const auto file = Below(Folder(), name);
  return file ? ReadFile(*file, 1 << 16).value_or("") : "";
}

bool SecretStore::IsOutOfReach(std::string_view name) {
  const auto file = Below(Folder(), name);
  return file && engine::IsOutOfReach(*file);
}

bool SecretStore::Set(std::string_view name, std::string_view value) {
  std::error_code error;
  std::filesystem::create_directories(Folder(), error);
  // Nobody else may enter the folder, so the files in it need no rights of their own.
  if (!error) std::filesystem::permissions(Folder(), std::filesystem::perms::owner_all, error);
  const auto file = Below(Folder(), name);
  return !error && file && !WriteFile(*file, value);
}

}  // namespace game
