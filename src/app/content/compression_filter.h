// ExtFilesSkipMismatchingCompression keeps bundles out of the downloads whose textures are compressed for other
// devices.
#pragma once

#include <string>
#include <vector>

#include "assets/files/ext_files.h"

namespace game {

class ExtFilesSkipMismatchingCompression final : public ExtFiles::ISyncFilter {
 public:
  ExtFilesSkipMismatchingCompression();  // for the compression that the device uses now

  bool ShouldSyncItem(const ConfExtFilesManifestItem& item) const override;
  std::string GetTargetTrackId() const override { return ExtFiles::PlatformSpecificTrackId; }

 private:
  std::vector<std::string> mismatching_patterns;
};

}  // namespace game
