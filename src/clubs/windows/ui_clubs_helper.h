// UIClubsHelper has what all windows of the clubs do: say that there is no connection, name and draw players, open a
// club's page, and tell what became of requests to private clubs.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "records/analytics/event_bases_enums.h"
#include "records/net/clubs.h"
#include "ui/place.h"

namespace game {

class ClubsAPI;
class ClubsHub;
class Limits;
class UIClubsHubBase;
class UIWindowBase;
struct ConfClubs;

struct UIClubsHelper {
  using Action = std::function<void()>;

  // A window holds the channel while it is open: its calls show a spinner, and background checks keep off.
  static void SubscribeUI(ClubsAPI& api);
  static void UnsubscribeUI(ClubsAPI& api);

  static void ShowFloatingMessage(Place root, std::string_view path, std::string message);
  // ShowUIError and ShowInfoError say that the player's wish could not be met. They say nothing when the asker is gone,
  // for a restart ends all calls.
  static void ShowUIError(const RefBase& asker);
  static void ShowInfoError(const RefBase& asker);
  static void ShowMessage(std::string text);
  // A list could not be had. The indicator stands in its place.
  static void ShowMsgError(Place indicator);
  static void ShowIndicator(Place indicator, std::string text);
  static void CloseMsgError(SceneObject* indicator);

  // OpenGiftMessage opens a bubble above an element in the lower part of the screen, and below one in the upper part.
  // The other bubble goes.
  static Place OpenGiftMessage(Place root, SceneObject& element);
  static void CloseGiftMessages(Place root);

  // Names come from other players: these are rich texts that show them as they are.
  static std::string MemberName(const ClubMember* member);
  static std::string MemberName(const std::string& name);
  static std::string NameProblem(const std::string& club_name);  // empty: it is long enough
  static std::string Coloured(const std::string& club_name);

  static ClubMember MakeMe();
  static void FillMemberOnline(const ClubMember& member, Place row, std::uint32_t my_id);
  // Marks for the first three, and a number for the others. The place is counted from 0.
  static void FillPlace(Place row, const std::string& part, std::size_t place);
  // Name, rank, last visit and level in a row of a club's members.
  static void FillMember(Place row, const ClubMember& member, bool is_leader, std::uint32_t my_id);
  // FactPaths name the three facts that the layouts of a club's page name differently.
  struct FactPaths {
    std::string level, total, help;
  };
  static void FillFacts(Place page, const ConfClubs& conf, const ClubInfo& club, const FactPaths& paths);
  // FillPlayersClub fills the line below the player's name, which stands in the middle if there is no club. It takes
  // any record with a club's id, name and flag.
  static void FillPlayersClub(Place row, const ConfClubs& conf, const auto& player) {
    FillPlayersClub(row, conf, player.club_id != 0, player.club_name, player.club_flag);
  }
  static void FillPlayersClub(Place row, const ConfClubs& conf, bool has_club, const std::string& name, ClubFlag flag);
  static void FillFlag(Place image, const ConfClubs& conf, ClubFlag flag);
  static void FillMembers(Place counter, const ConfClubs& conf, std::uint32_t members);

  struct InfoRequest {
    Ref<UIWindowBase> opener;  // without it the page does not open
    std::uint32_t club_id = 0;
    ClubMember me;
    Ref<UIClubsHubBase> ui_hub;  // may be none
    EnumJoinClubFunnelOpenUI open_ui_analytics_event{};
    bool force_exit = false;  // whoever joins leaves the own club first
  };
  static void OpenInfo(ClubsHub& hub, InfoRequest request);

  // GiveFirstTimeJoinReward gives the coins for the first club of one's life, once, and returns how many these are.
  static std::int64_t GiveFirstTimeJoinReward(Limits& limits, const ConfClubs& conf);
  // GrantFirstTimeJoinRewardIfPossible also shows them. The action follows in any case.
  static void GrantFirstTimeJoinRewardIfPossible(Limits& limits, const ConfClubs& conf, Action OnCloseAction);
  static bool PrivateClubsHaveADeadline();  // for their answer to a request
  static void CheckRequestsToPrivateClubs(ClubsHub& hub, Limits& limits);

 private:
  static void InternalUnsubscribeUI();
  static Task<void> FetchInfo(ClubsHub& hub, InfoRequest request);
  static Task<void> TellOfRejected(ClubsHub& hub, std::vector<std::uint32_t> club_ids);
  static Task<void> TellOfActive(ClubsHub& hub, std::uint32_t newest, bool is_only_one);
};

}  // namespace game
