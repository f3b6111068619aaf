// UIClubsHub is the clubs' full-screen window. Members of a club see its chat and its people in the first two tabs, all
// others found or join one there; ratings and friends are for everybody.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "clubs/windows/ui_clubs_hub_base.h"
#include "engine/base/error.h"
#include "engine/canvas/button.h"
#include "engine/scene/object.h"
#include "ui/place.h"
#include "ui/windows/show_options.h"

namespace game {

class ClubsHub;
class Limits;
struct ConfClubs;

class UIClubsHub final : public UIClubsHubBase {
 public:
  static constexpr const char* NAME = "UIClubsHub";

  class Tab;
  class ChatTab;
  class CreateTab;
  class FriendsTab;
  class JoinTab;
  class MembersTab;
  class RatingsTab;

  // Open begins with the page of a club, unless its id is 0.
  static void Open(ShowOptions options = {}, std::uint32_t show_club_id = 0);
  static bool HudNotExists();

  UIClubsHub();
  UIClubsHub(const UIClubsHub&) = delete;
  ~UIClubsHub() override;

  void Start() override;
  void OnRelease() override;
  void OnJoinComplete() override { RefreshMembershipStatus().Forget(); }
  void UpdateAfterLeaveClub() override { RefreshMembershipStatus().Forget(); }
  void OnRefused() override { FollowMembership().Forget(); }
  EnumJoinClubFunnelOpenUI GetOpenUIAnalyticsEvent() const override;

  // The player's club, as the servers have it now. The tabs follow it.
  Task<bool> RefreshMembershipStatus();
  Task<bool> CheckMyClub();
  Task<bool> ChangeCurrentClubInfo(ClubInfo info);

  void ShowFloater(std::string text);
  void OpenInfo(std::uint32_t club_id);
  void ShowUIClubsSearch();
  void ShowUIGifts();
  void UpdateUIFlag();
  // ShowTabHeader gives the header another picture and title, for a tab that is not about the player's club.
  void ShowTabHeader(const std::string& icon, const std::string& title, bool show);

  // These popups stand beside a row and offer what a tap on it can lead to.
  void ShowHideContextPopup(SceneObject& anchor, std::string title, std::string button_title,
                            std::function<void()> on_button);
  void ShowInviteContextPopup(SceneObject& anchor, std::string invite_title, std::function<void()> on_invite,
                              std::string look_title, std::function<void()> on_look);
  Task<void> ActivateGiftMessage(Ref<SceneObject> bubble, std::uint32_t lives_received);
  void HideGiftMessage();

  template <class T>
  T& FindTab() const {
    for (const auto& tab : tabs)
      if (auto* found = dynamic_cast<T*>(tab.get())) return *found;
    throw Error("The clubs' window has no such tab");
  }
  Place PanelPart(std::string_view path);  // of the screen
  SceneObject* connection_indicator() { return indicator.Get(); }
  const ConfClubs& conf() const;
  ClubsHub& clubs_hub() const;
  Limits& limits() const;
  bool is_owner() const { return owner_id() != 0 && owner_id() == me.player_id; }
  std::uint32_t owner_id() const { return my_club ? my_club->owner_id : 0; }

  std::optional<ClubInfo> my_club;
  ClubMember me;
  std::uint32_t show_club_id = 0;

 private:
  static Task<void> DoOpen(ShowOptions options, std::uint32_t show_club_id);
  Task<void> DoStart();
  Task<void> FollowMembership();
  void BeginAgain(std::uint32_t its_show_club_id, std::function<void()> on_close);
  void TakePrivateJoin();
  Task<void> ShowMyClub();
  void ShowNameEnteringIfNeccessary();
  void OpenPopup(Place popup, SceneObject& anchor);

  void BindTab(Tab& tab, const std::string& path, const std::string& icon);
  void ActivateTab(Tab& tab, bool on);
  void OnClickTab(Tab& tab, bool on);
  void DeactivateActiveTab();

  std::vector<std::unique_ptr<Tab>> tabs;
  Tab* active = nullptr;
  bool header_is_club = true;
  Ref<SceneObject> indicator;
};

// Tab is one page of the window. It begins and ends its work with Activate. Its tasks ask after a wait whether the
// window lives.
class UIClubsHub::Tab {
 public:
  explicit Tab(UIClubsHub& ui) : ui(ui) {}
  Tab(const Tab&) = delete;
  virtual ~Tab() = default;

  virtual std::string GetName() const = 0;
  virtual void Activate(bool on) = 0;

  Ref<Toggle> mark_button;

 protected:
  Place Part(std::string_view path) { return ui.PanelPart(path); }
  void ShowParts(std::initializer_list<const char*> paths, bool show);
  void Caption(const char* button, std::string text) const;

  UIClubsHub& ui;
};

}  // namespace game
