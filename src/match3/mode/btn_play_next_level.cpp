#include "match3/mode/btn_play_next_level.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/settings.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/canvas/label.h"
#include "engine/motion/animator.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/match3/levels.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

class BtnPlayNextLevel::RewardsFlightTargetPlayButton final : public Component, public IRewardsFlightTarget {
 public:
  SceneObject* GetRewardTransform() override { return &Owner(); }
  void OnRewardFlightStart(const ItemAmount&) override {}
  void OnRewardFlightComplete(const ItemAmount&, SceneObject*, std::function<void()> on_done) override {
    if (!IsGone()) GetChild<Animator>(Owner(), "image/image_container").SetTrigger("reaction");
    if (on_done) on_done();
  }
};

BtnPlayNextLevel::BtnPlayNextLevel(SceneObject& root, LevelSequenceManager& levels_manager, Click OnClick,
                                   bool can_show)
    : OnClick(std::move(OnClick)),
      play_button(&GetChild(root, "play_btn")),
      playtest_button(FindChild(root, "play_btn_test")),
      levels_manager(&levels_manager),
      main_sequence(levels_manager.GetMainSequence()),
      test_sequence(levels_manager.GetMostRelevantPlaytestSequence()),
      bonus_levels(levels_manager.GetBonusLevels()) {
  play_button->SetActive(can_show);
  if (playtest_button) playtest_button->SetActive(can_show);
  if (!can_show) return;
  UI::MakeButton(*play_button, [this] { OnPlay(); });
  if (playtest_button) UI::MakeButton(*playtest_button, [this] { OnPlayTest(); });
  RefreshPlayButtons();
}

BtnPlayNextLevel::BtnPlayNextLevel(SceneObject& root, const TmntChamps& champs_tmnt, Click OnClick)
    : OnClick(std::move(OnClick)),
      play_button(&GetChild(root, "play_btn")),
      main_sequence(&champs_tmnt.GetLevelSequence()) {
  if (SceneObject* playtest = FindChild(root, "play_btn_test")) playtest->SetActive(false);
  play_button->SetActive(champs_tmnt.SecondsLeft(G::GetTimeStamp()) != 0);
  if (!play_button->IsActiveSelf()) return;
  UI::MakeButton(*play_button, [this] { OnPlay(); });
  SetPlayButtonText(*play_button, main_sequence, true);
}

void BtnPlayNextLevel::RefreshPlayButtons() {
  SetPlayButtonText(*play_button, main_sequence, true);
  if (playtest_button) SetPlayButtonText(*playtest_button, test_sequence, false);
}

void BtnPlayNextLevel::UpdatePlayTestButton() {
  if (!playtest_button || !levels_manager) return;
  test_sequence = levels_manager->GetMostRelevantPlaytestSequence();
  playtest_button->SetActive(test_sequence && Settings::GAME_PLAYTEST_LEVELS_ENABLED);
}

bool BtnPlayNextLevel::IsBonusLevel(std::uint32_t number) const {
  return main_sequence->is_main && bonus_levels && bonus_levels->HasBonusOnLevel(number);
}

void BtnPlayNextLevel::OnPlay() {
  if (!main_sequence || !OnClick) return;
  const std::uint32_t number = main_sequence->GetLevelNumber();
  if (!IsBonusLevel(number)) return OnClick(main_sequence, nullptr);
  bonus_levels->ActivateBonusLevel(bonus_levels->GetBonusOnLevel(number), number);
  OnClick(nullptr, bonus_levels);
}

void BtnPlayNextLevel::OnPlayTest() {
  if (test_sequence && OnClick) OnClick(test_sequence, nullptr);
}

IRewardsFlightTarget* BtnPlayNextLevel::GetFlightTargetForM3Boosters() const {
  return &AddComponentOnce<RewardsFlightTargetPlayButton>(*play_button);
}

std::string BtnPlayNextLevel::GetIconPlayBtn(M3LevelOfDifficulty difficulty) {
  if (difficulty == M3LevelOfDifficulty::Hard) return "icons/play_btn_hard";
  if (difficulty == M3LevelOfDifficulty::VeryHard) return "icons/play_btn_veryhard";
  return "icons/play_btn";
}

void BtnPlayNextLevel::SetPlayButtonText(SceneObject& button, LevelSequence* sequence, bool is_main) {
  if (!sequence) return;
  const std::uint32_t number = sequence->GetLevelNumber();
  const bool is_bonus = is_main && IsBonusLevel(number);
  SceneObject& image = GetChild(button, "image/image_container/image");
  if (!is_bonus && sequence->IsComplete()) {
    GetChild<Label>(image, "text").text.clear();
    return;
  }
  const M3ConfLevel* level = sequence->GetCurrentLevel();
  const auto difficulty = level ? level->difficulty : M3LevelOfDifficulty::Normal;
  UIExtensions::SetImage(image, is_bonus ? "icons/play_btn_bonus" : GetIconPlayBtn(difficulty),
                         UIExtensions::SpriteFit::PreserveHeight);
  for (const auto& [label, of] : {std::pair{"text", M3LevelOfDifficulty::Normal},
                                  {"text_hard", M3LevelOfDifficulty::Hard},
                                  {"text_veryhard", M3LevelOfDifficulty::VeryHard}}) {
    SceneObject& text = GetChild(image, label);
    text.SetActive(!is_bonus && difficulty == of);
    AsComponent<Label>(text).text = std::to_string(number);
  }
  if (SceneObject* bonus = FindChild(image, "text_bonus_level")) {
    bonus->SetActive(is_bonus);
    AsComponent<Label>(*bonus).text = L::T("Бонус");
  }
}

}  // namespace game
