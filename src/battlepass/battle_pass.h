// BattlePass is one season as the player has it: the servers' schedule for it joined to its record. Won levels earn its
// medals, those unlock the rewards of its track (BattlePassProgress), and it grants them and opens its windows.
//
// battle_pass_levels.cpp has what levels bring, battle_pass_windows.cpp its windows.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "battlepass/battle_pass_part_rewards.h"
#include "engine/base/event.h"
#include "match3/session/level_pay.h"
#include "match3/sim/board/attachment.h"
#include "records/net/battle_pass_info.h"
#include "records/shared/shared.h"
#include "ui/windows/show_options.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class BattlePassHub;
class BattlePassProgress;
class LevelSequence;
class UIBattlePassMainBase;
struct ConfGlobalQuestTaskTracker;
struct ProtoBattlePass;
struct ProtoBattlePassPartMedalsForLevels;
struct ProtoBattlePassPartQuests;
struct ProtoBattlePassPartTexts;
struct ProtoDress;
struct ProtoSpecialOfferItem;

constexpr const char* MOVE_TO_BACKYARD = "@tutorial/idle/battle_pass/move_to_backyard";  // a lesson of all seasons

class BattlePass final : public ICompetitiveActivity, public IM3Attachment, public IM3MetaAttachment, public ILevelPay {
 public:
  using Action = std::function<void()>;

  BattlePass(BattlePassHub& hub, const BattlePassInfo& info, const ProtoBattlePass& proto);
  BattlePass(const BattlePass&) = delete;

  const ProtoBattlePass* GetProto() const { return &proto; }
  const ProtoBattlePassPartTexts* GetTexts() const;    // or none
  const ProtoBattlePassPartQuests* GetQuests() const;  // or none
  BattlePassHub& GetHub() const { return hub; }
  BattlePassProgress& GetProgress() const;
  std::string GetDecorName() const;  // of the season's last decor

  // State of the season
  void SyncWithRemote(const BattlePassInfo& info) { Info = info; }
  std::uint32_t SecondsLeft() const;
  bool IsIndividual() const;
  bool IsAllowed() const;  // its record is known
  bool IsActive() const { return Info.status == EnumBattlePassStatus::Active; }
  bool IsFinishedOrTimedOut() const;  // false while it waits for another season to end
  bool CanBeStarted() const;
  void OnStart();  // the player is welcomed: what earlier seasons have left is cleared away

  // Competing for the screen
  EnumActivityType GetActivityType() const override { return EnumActivityType::BattlePass; }
  std::uint32_t GetActivityId() const override { return Info.id; }
  std::uint64_t GetPriority() const override;

  // Levels
  void AttachToM3(M3Sim* board) override { m3 = board; }
  void DetachFromM3(M3Sim*) override { m3 = nullptr; }
  void AttachToM3Meta(GameModeM3& m3_meta) override;
  void DetachFromM3Meta(GameModeM3& m3_meta) override;
  std::uint32_t GetCurrencyAmount(const LevelSequence* levels) const override;  // medals
  const std::string& GetCurrencyIcon() const override;
  bool IsCurrencyDoubled() const override;
  std::optional<FirstTryBonus> GetFirstTryBonus(const M3GameSession& session) const override;
  bool IsM3FirstAttemptIncreaser(bool before_attach_m3) const;  // the first attempt counts for more than the next
  float PickQuestProgressMultiplier(std::int32_t attempt_offset = 0) const;
  std::string GetQuestProgressMultiplierText() const;
  std::uint32_t GetQuestCurrency() const;  // what its quests pay, or 0

  void SpendMedals(std::int64_t amount);  // in the same step that unlocks what they are for

  // Rewards. A claimed reward is granted and marked in one step, with all that belongs to it: a decor with its dress
  // and what its scene leaves in the world, a box with all that is in it, an offer that begins. Windows only show it.
  // They answer what the player got: an owned thing may make the reward name another one.
  ClaimedReward Claim(BattlePassReward& reward);
  std::vector<ClaimedReward> ApplyRewards();  // all that is due
  void ClaimAdditions();                      // what a campaign adds to steps that give this player nothing themselves
  bool IsClaimedAllRewards() const;
  bool IsPaidToItsEnd() const;     // the ticket was bought, which lends lives and a frame until the season ends
  void ApplyGoldenTicket() const;  // the ticket was bought: reports what it opens

  // Lessons
  bool IsTutorialActive() const;
  bool IsTutorialComplete() const;
  void RunTutorial(bool force);
  bool NeedTutorialLite() const;
  bool IsTutorialLiteComplete() const;
  void RunTutorialLite(bool force);

  // Windows. A season without one for the purpose opens nothing.
  void OpenWelcomeUI();
  void OpenMainUI(std::function<void(UIBattlePassMainBase&)> init = {});
  void CloseMainUI();
  bool IsMainUIOpened() const;
  void OpenGuideGeneralUI();
  void OpenGuideEarnMedalsUI();
  void OpenGuideGoldenTicketUI();
  void OpenGoldenTicketInfoUI(ShowOptions options = {});
  void OpenGoldenTicketSkipTimeUI(Action and_then, const ItemAmount& reward = {});
  void OpenRewardUI(const ItemAmount& reward, const std::string& title, const std::string& bottom_text,
                    Action and_then);
  void OpenDressRewardUI(const ProtoDress& dress, Action and_then);
  void OpenEndingUI();
  void OpenEndingWithRewardsUI(std::vector<ClaimedReward> rewards);
  bool IsEndingUIOpen() const;
  bool GoToEnding();  // in place of a sale of the ticket; false while there is something to sell
  void ShowConditionalRewardIfNecessary(Action on_collect);  // what a campaign has added, if it has

  BattlePassInfo Info;
  bool is_story_lock = false;
  std::uint32_t pending_displayed_score = 0;  // the medals of the last level, until a window has shown them

 private:
  void CollectCurrency();
  const ConfGlobalQuestTaskTracker* GetQuestTracker() const;
  ClaimedReward Grant(BattlePassReward& reward, const char* action);
  void GrantDress(std::uint32_t dress_id);
  void StartOffer(const ProtoSpecialOfferItem& item);
  void MarkOutroRewardsCollected();

  BattlePassHub& hub;
  const ProtoBattlePass& proto;
  const ProtoBattlePassPartMedalsForLevels* const medals_conf;  // may be absent
  std::uint32_t potential_currency_amount = 0;                  // of the level that is played
  M3Sim* m3 = nullptr;
  GameModeM3* m3_meta = nullptr;
  Subscription level_events;
};

BattlePass* FindLastAttachedBattlePass(const M3GameSession& session);  // none for a level that doesn't count for it

}  // namespace game
