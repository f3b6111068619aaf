// UIClubGiftsBase is what the inbox of lives and the announcement of the clubs share: a panel that invites the player
// to join a club.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "ui/windows/ui_window_base.h"

namespace game {

class ClubsAPI;
class ClubsHub;
struct ConfClubs;

class UIClubGiftsBase : public UIWindowBase {
 public:
  void Start() final;
  void OnRelease() override;
  bool OnAndroidBack() override;

  void JoinClub(std::function<void()> on_close = nullptr);

 protected:
  virtual void AfterStart() = 0;

  Place PanelPart(std::string_view path);
  void Text(std::string_view path, std::string text);
  void ShowRestriction(bool show, std::string text);
  std::string TellMinLevel() const;
  void ActivateGiftMessage(SceneObject& element);  // the player has all the lives there can be
  void HideGiftMessage();
  ClubsHub& clubs_hub() const;
  const ConfClubs& conf() const;

  ClubsAPI* clubs_api = nullptr;
};

}  // namespace game
