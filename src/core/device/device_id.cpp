#include "core/device/device_id.h"

#include <openssl/evp.h>
#include <unistd.h>

#include <random>

#include "engine/base/engine_ns.h"
#include "engine/device/files.h"

namespace game {
namespace {

std::string ToHex(const unsigned char* bytes, std::size_t count) {
  constexpr char DIGITS[] = "0123456789abcdef";
  std::string text;
  for (std::size_t i = 0; i < count; ++i) (text += DIGITS[bytes[i] >> 4]) += DIGITS[bytes[i] & 15];
  return text;
}

// The system's own identifier is not for the outside, so only a digest of it leaves this function.
std::string FromSystem() {
  std::string machine = ReadFile("/etc/machine-id", 64).value_or("");
  while (!machine.empty() && machine.back() == '\n') machine.pop_back();
  if (machine.size() < 32) return "";
  machine += ":house:" + std::to_string(getuid());
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (EVP_Digest(machine.data(), machine.size(), digest, &size, EVP_sha256(), nullptr) != 1) return "";
  return ToHex(digest, 16);
}

// FromFile is for systems without an id: it is drawn once, and kept with the game's data.
std::string FromFile() {
  const auto file = GameFolders().data / "device_id";
  if (auto kept = ReadFile(file, 64); kept && kept->size() == 32) return *kept;
  std::random_device chance;
  unsigned char bytes[16];
  for (unsigned char& byte : bytes) byte = static_cast<unsigned char>(chance());
  const std::string drawn = ToHex(bytes, sizeof bytes);
  if (!IsOutOfReach(file)) WriteFile(file, drawn);
  return drawn;
}

}  // namespace

const std::string& DeviceId() {
  static const std::string id = [] {
    std::string found = FromSystem();
    return found.empty() ? FromFile() : found;
  }();
  return id;
}

}  // namespace game
