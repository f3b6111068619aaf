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
#include "ui/place.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/ui.h"
#include "world/next_level.h"

namespace game {

class BtnPlayNextLevel::RewardsFlightTargetPlayButton final : public Component, public IRewardsFlightTarget {
 public:
  SceneObject* GetRewardTransform() override { return &Owner(); }
  void OnRewardFlightStart(const ItemAmount&) override {}
  void OnRewardFlightComplete(const ItemAmount&, SceneObject*, std::function<void()> on_done) override {
    if (!IsGone()) Place(Owner())["image/image_container"].As<Animator>().SetTrigger("reaction");
    if (on_done) on_done();
  }
};

BtnPlayNextLevel::BtnPlayNextLevel(Place root, LevelSequenceManager& levels_manager, Click OnClick, bool can_show)
    : OnClick(std::move(OnClick)),
      play_button(root["play_btn"]),
      playtest_button(root.Find("play_btn_test")),
      levels_manager(&levels_manager),
      main_sequence(levels_manager.GetMainSequence()),
      test_sequence(levels_manager.GetMostRelevantPlaytestSequence()),
      bonus_levels(levels_manager.GetBonusLevels()) {
  play_button.Show(can_show);
  if (playtest_button) playtest_button.Show(can_show);
  if (!can_show) return;
  play_button.OnPress([this] { OnPlay(); });
  if (playtest_button) playtest_button.OnPress([this] { OnPlayTest(); });
  RefreshPlayButtons();
}

BtnPlayNextLevel::BtnPlayNextLevel(Place root, const TmntChamps& champs_tmnt, Click OnClick)
    : OnClick(std::move(OnClick)), play_button(root["play_btn"]), main_sequence(&champs_tmnt.GetLevelSequence()) {
  if (const Place playtest = root.Find("play_btn_test")) playtest.Hide();
  play_button.Show(champs_tmnt.SecondsLeft(G::GetTimeStamp()) != 0);
  if (!play_button->IsActiveSelf()) return;
  play_button.OnPress([this] { OnPlay(); });
  SetPlayButtonText(*play_button, main_sequence, true);
}

void BtnPlayNextLevel::RefreshPlayButtons() {
  SetPlayButtonText(*play_button, main_sequence, true);
  if (playtest_button) SetPlayButtonText(*playtest_button, test_sequence, false);
}

void BtnPlayNextLevel::UpdatePlayTestButton() {
  if (!playtest_button || !levels_manager) return;
  test_sequence = levels_manager->GetMostRelevantPlaytestSequence();
  playtest_button.Show(test_sequence && Settings::GAME_PLAYTEST_LEVELS_ENABLED);
}

bool BtnPlayNextLevel::IsBonusLevel(std::uint32_t number) const {
  return main_sequence->is_main && bonus_levels && bonus_levels->HasBonusOnLevel(number);
}

// Another sequence may have become the main one since the button was shown, and the tournament may have ended.
void BtnPlayNextLevel::OnPlay() {
  if (!levels_manager && !UIM3Helper::IsActiveTmntChamps()) {
    levels_manager = G::self->m3_levels.Get();
    bonus_levels = levels_manager->GetBonusLevels();
  }
  if (levels_manager) main_sequence = levels_manager->GetMainSequence();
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

void BtnPlayNextLevel::SetPlayButtonText(Place button, LevelSequence* sequence, bool is_main) {
  if (!sequence) return;
  const std::uint32_t number = sequence->GetLevelNumber();
  const bool is_bonus = is_main && IsBonusLevel(number);
  const Place image = button["image/image_container/image"];
  if (!is_bonus && sequence->IsComplete()) {
    image["text"].As<Label>().text.clear();
    return;
  }
  const M3ConfLevel* level = sequence->GetCurrentLevel();
  const auto difficulty = level ? level->difficulty : M3LevelOfDifficulty::Normal;
  image.Draw(is_bonus ? "icons/play_btn_bonus" : GetIconPlayBtn(difficulty), SpriteFit::PreserveHeight);
  for (const auto& [label, of] : {std::pair{"text", M3LevelOfDifficulty::Normal},
                                  {"text_hard", M3LevelOfDifficulty::Hard},
                                  {"text_veryhard", M3LevelOfDifficulty::VeryHard}}) {
    const Place text = image[label];
    text.Show(!is_bonus && difficulty == of);
    text.As<Label>().text = std::to_string(number);
  }
  if (const Place bonus = image.Find("text_bonus_level")) {
    bonus.Show(is_bonus);
    bonus.As<Label>().text = L::T("Бонус");
  }
}

}  // namespace game
