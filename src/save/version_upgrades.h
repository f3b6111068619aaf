// These classes run a feature's own migration: after an upgrade of the client, or always.
#pragma once

#include "common/settings.h"
#include "core/text/version_utils.h"
#include "records/save/state.h"

namespace game {

class RunOnClientVersionUpgrade : public RunOnVersionUpgrade {
 public:
  explicit RunOnClientVersionUpgrade(const DataGame& loaded)
      : last_saved_version(VersionUtils::GetCode(loaded.player.client_version)) {}

  std::int32_t GetCurrentVersion() const override { return std::int32_t(Settings::VERSION_CODE()); }
  std::int32_t GetLastSavedVersion() const override { return last_saved_version; }

 private:
  const std::int32_t last_saved_version;
};

class RunUpgrade : public RunOnVersionUpgrade {
 public:
  std::int32_t GetCurrentVersion() const override { return 1; }
  std::int32_t GetLastSavedVersion() const override { return 0; }
};

}  // namespace game
