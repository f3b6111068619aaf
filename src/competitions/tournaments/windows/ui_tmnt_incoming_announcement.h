// Tells a player without a club of a clubs' tournament that begins soon.
#pragma once

#include "records/net/tournaments.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UITmntIncomingAnnouncement final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UITmntIncomingAnnouncement";

  static void Open(const TmntInfo& tmnt_info);

  void Start() override;
  void OnJoin();
  bool OnAndroidBack() override;

  TmntInfo tmnt_info;
};

}  // namespace game
