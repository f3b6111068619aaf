// UIClubAboutGeneric is the page of any club: what it is like, who is in it, and the way into it.
#pragma once

#include <functional>
#include <string>

#include "clubs/windows/ui_clubs_helper.h"
#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubAboutGeneric final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIClubAboutGeneric";

  // The action follows when it closes, and hears whether the player has joined.
  static void Open(ClubInfo club, UIClubsHelper::InfoRequest request,
                   std::function<void(bool joined)> on_close = nullptr);

  void Start() override;
  bool OnAndroidBack() override;

  bool joined = false;

 private:
  void ShowFacts();
  void UpdateJoinButtonAndRequestStatus();
  void ShowStatus(std::string text);
  Task<void> GetMembers();
  void AddMember(std::size_t place, const ClubMember& member);

  Task<void> OnJoin();
  bool IsFull() const;
  Task<bool> OnLeave();
  Task<bool> Join();
  Task<bool> RequestJoinPrivate();
  void ShowFloater(std::string text);
  void TellRefusal(const char* error);
  void SendFunnelEvent(EnumJoinClubFunnelEvent step) const;

  ClubInfo club;
  UIClubsHelper::InfoRequest request;
};

}  // namespace game
