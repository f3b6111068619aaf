// UIClubGifts is the inbox of lives that friends and members of the club have sent.
#pragma once

#include <cstdint>
#include <vector>

#include "clubs/club_mail.h"
#include "clubs/windows/ui_club_gifts_base.h"
#include "engine/base/task.h"
#include "records/shop/ads_enums.h"
#include "ui/place.h"

namespace game {

struct AdShowResult;

class UIClubGifts final : public UIClubGiftsBase {
 public:
  static constexpr const char* NAME = "UIClubGifts";
  static constexpr std::int64_t ADS_LIVES_REWARD = 1;
  static constexpr float ADS_HINT_LAYOUT_HEIGHT = 100;
  static constexpr EnumAdPlacement ADS_PLACEMENT = EnumAdPlacement::ClubsLivesInbox;

  static void Open();

 private:
  using GiftSet = ClubGifts::Rows;

  void AfterStart() override;
  void SetupNoGiftsPanel();
  void SetupJoinPanel();

  Task<void> CheckIncomingGifts();
  Task<bool> FetchMail();  // false: it has given up
  void GiveUp();           // the servers don't answer
  void ShowGifts();
  std::vector<GiftSet> CollectSets(bool from_friends) const;
  void AddGiftSet(const GiftSet& set, bool from_friends);
  std::string FriendsMessage(const GiftSet& set) const;
  Task<void> DrawSenders(GiftSet set, Place container);
  void AddAdEntry();
  SceneObject& AddEntry(std::string message, std::size_t amount);
  void RefreshAdButtons();

  void TakeGiftSet(const GiftSet& set, SceneObject& button);
  void GrantLives(std::int64_t lives, std::int64_t spent_gifts);  // within an event that has begun
  void OnShowAd(SceneObject& button);
  void OnAdComplete(const AdShowResult& result);

  float ads_dialog_background_reference_height = 0;
  std::size_t gift_sets_count = 0;
};

}  // namespace game
