// The player's race: five tracks, on which the horses go on from where the player last saw them. Closing the window
// settles a race that is over, and pays the winner.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "competitions/derby/race_avatar_retriever.h"
#include "competitions/derby/windows/race_main_screen_controller.h"
#include "competitions/derby/windows/race_row.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIRaceMainScreenWinter22 final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIRaceMainScreenWinter22";
  static constexpr std::size_t TOP_ENTRIES_COUNT = 5;

  void Start() override;
  void OnClose() override;
  void OnRelease() override;
  bool OnAndroidBack() override;

 private:
  // TopEntry is the row of the participant with this id.
  struct TopEntry {
    std::uint32_t id = 0;
    UIRaceParticipantCredentialsView* credentials = nullptr;
    UIRaceParticipantProgressView* progress = nullptr;
    UIRaceParticipantResultView* result = nullptr;
  };
  using Participant = RaceDisplayingInfoParticipant;

  void InitRows();
  TopEntry* FindTopEntry(std::uint32_t participant_id);
  void ShowRace();  // as it is now
  void SetupView();
  void SetupTimer();
  void SetupParticipant(TopEntry& entry, const Participant& participant);
  static void SetFinished(TopEntry& entry, bool is_finished);
  std::string GetDescriptionText() const;

  static Task<void> AfterOpening(Ref<UIRaceMainScreenWinter22> window);
  static Task<void> AwaitTheEnd(Ref<UIRaceMainScreenWinter22> window);
  void ShowGuide(std::function<void()> on_close);
  void OnFinallyOpened();
  void ShowProgress();

  void OnPlay();
  void OnRewardPreview(std::uint32_t participant_id);
  void OnParticipantProgressShown(std::uint32_t participant_id, std::uint32_t score);
  void OnAvatarRetrieved(const RaceAvatarRetriever::AvatarInfo& info);

  void SummarizeRace();
  void ShowReward();

  std::optional<RaceMainScreenController> controller;
  RaceAvatarRetriever avatar_retriever;
  std::vector<const ProtoGvntPlayerAvatar*> additional_avatars;
  std::array<TopEntry, TOP_ENTRIES_COUNT> rows;
  Routine opening;
};

}  // namespace game
