// AssetBundleRecompression makes copies of bundles that load faster than the small ones which were downloaded. A copy
// lies in the temporary folder and counts only while it is whole and the bundle is still the one it was made of.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/content/content.h"

namespace game {

enum class EnumAssetBundleCompression : std::int32_t;

// Bundles are named by their paths among the external files.
class AssetBundleRecompression {
 public:
  struct Summary {
    bool IsValid() const { return src_crc != 0 && dst_crc != 0; }

    std::uint32_t src_crc = 0;  // of the bundle, as the manifest had it
    std::uint32_t dst_crc = 0;  // of the copy
  };

  // GetRecompressedPath gives none where there is no copy of the bundle as it is now.
  static std::optional<std::string> GetRecompressedPath(const std::string& from_rel_path);
  static Task<bool> RecompressBundle(std::string from_rel_path, EnumAssetBundleCompression target);

  static Summary LoadSummary(const std::string& from_rel_path);
  static std::string GetDstPath(const std::string& from_rel_path);

 private:
  static Task<void> ExtractTmpBundle(std::string from_rel_path, std::string tmp_path);
  static bool PutInPlace(const std::string& out_path, const std::string& dst_path);
  static void SaveSummary(const std::string& from_rel_path, const Summary& summary);
  static std::string GetPrefKey(const std::string& from_rel_path);
  static Package::Compression ToBuildCompression(EnumAssetBundleCompression target);
};

}  // namespace game
