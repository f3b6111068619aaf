// The three widgets for the corner of the board, and which of them a level gets.
#include "common/object_tree.h"
#include "core/log.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/boosters.h"
#include "match3/view/panels/surprise_box_widget_base.h"
#include "records/progression/tutorials.h"
#include "shop/ads/rewards/ads_surprise_box_reward.h"
#include "shop/offer_surprise_box_reward.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "ui/widgets/ui_tooltip.h"

namespace game {
namespace {

// RewardBoxWidget is a box that fills with the bombs that the player makes. It stays hidden when there is no reward.
template <class Reward>
class RewardBoxWidget final : public SurpriseBoxWidgetBase {
 public:
  // Update() runs here and not in the base constructor, because it needs the overrides and the
  // reward of this class, and neither is in place while the base is being built.
  RewardBoxWidget(SceneObject& root, UIM3& ui_m3, Reward* reward)
      : SurpriseBoxWidgetBase(root, ui_m3, ui_m3.tutorial), reward(reward) {
    Update();
  }

 private:
  const ProtoTutorial* GetTutorial() const override { return reward ? reward->tutorial_conf : nullptr; }
  // Unlike its neighbours this reads reward without a check. A caller has to ask IsAvailable() or
  // IsUnlocked() first, as IsCounting() does before it comes to ProgressIsReached().
  float GetProgress() const override { return reward->GetProgress(); }
  bool IsAvailable() const override { return reward && reward->IsAvailable(); }
  bool IsUnlocked() const override { return reward && reward->IsUnlocked(); }
  bool ProgressIsReached() const override { return reward->ProgressIsReached(); }
  bool TryConsiderNewChip(M3Chip& chip, M3SourceSpawn source) override {
    return reward->TryConsiderNewChip(chip, source);
  }

  Reward* const reward;
};
using AdsSurpriseBoxWidget = RewardBoxWidget<AdsSurpriseBoxReward>;
using OfferSurpriseBoxWidget = RewardBoxWidget<OfferSurpriseBoxReward>;

// Charges with every bomb that goes off, and puts a super rainbow on the board when it is full.
class SuperRainbowWidget final : public SurpriseBoxWidgetBase {
 public:
  SuperRainbowWidget(SceneObject& root, SceneObject& tooltip_object, UIM3& ui_m3, M3BoosterSuperRainbow& super_rainbow)
      : SurpriseBoxWidgetBase(root, ui_m3, ui_m3.tutorial),
        super_rainbow(super_rainbow),
        can_show_tutorial(ui_m3.conf->tutorial.empty()) {
    InitTooltip(tooltip_object);
    Update();
  }

  void Show() override {
    SurpriseBoxWidgetBase::Show();
    // The exchange clears the static flag as it reads it, so only the first Show() that finds it
    // set brings up the tooltip.
    if (std::exchange(can_show_tooltip, false)) ui_m3.ShowSuperRainbowWidgetTooltip(tooltip);
  }

  // A level that has a lesson of its own gets no second one.
  void CheckTutorial() override {
    if (!need_show_tutorial || tutorial_is_running) return;
    // The level has its own tutorial, so this one is marked complete without being taught. The
    // flag is cleared before the widget is shown, so later calls return at the first check.
    if (!can_show_tutorial) {
      tutorial->SetNewTutorialState(*tutorial_proto, EnumTutorialState::Complete);
      need_show_tutorial = false;
      return Show();
    }
    // need_show_tutorial stays set here, so a later call can try again once the other lesson is
    // over.
    if (tutorial->IsBusy()) return;
    // The lesson explains the widget itself, so the tooltip is given up for the rest of the run.
    can_show_tooltip = false;
    script.Add(MakeShowingAnimation());
    StartTutorial(nullptr);
  }

 private:
  void InitTooltip(SceneObject& object) {
    tooltip = &UITooltip::Setup(object, super_rainbow.conf.description());
    // The lambda captures a copy of the tooltip reference and not the widget, so a press doesn't
    // depend on this object.
    root.OnPress([shown = tooltip] { shown->Show(nullptr); });
  }

  const ProtoTutorial* GetTutorial() const override {
    const std::uint32_t id = super_rainbow.conf.tutorial;
    // A config id of 0 stands for no tutorial.
    return id != 0 ? ui_m3.configs->FindConfig<ProtoTutorial>(id) : nullptr;
  }
  float GetProgress() const override { return super_rainbow.GetProgress(); }
  bool IsAvailable() const override { return true; }
  bool IsUnlocked() const override { return true; }
  bool ProgressIsReached() const override { return super_rainbow.ProgressIsReached(); }
  bool CanShowInfoFText() const override { return false; }
  std::function<void()> MakeTutorialArguments(const M3Chip&) const override { return nullptr; }

  bool TryDamageChip(M3Chip& chip, M3DamageType damage_type, std::uint32_t source_type) override {
    constexpr std::uint32_t UNCOUNTED_SOURCE = 1;
    const bool by_rainbow = M3Chips(source_type) == M3Chips::rainbow || M3Chips(source_type) == M3Chips::super_rainbow;
    // A chip that a rainbow removes with MATCH damage doesn't count, while other damage from a
    // rainbow does. A chip that is already activated is turned away, too, so that it can't charge
    // the bar again.
    if ((damage_type == M3DamageType::MATCH && by_rainbow) || source_type == UNCOUNTED_SOURCE || chip.is_activated)
      return false;
    return super_rainbow.TryDamageChips(&chip, nullptr);
  }
  // Both chips go into one call, so the booster sees the combination as a whole and not as two
  // separate hits.
  bool TryComboChips(M3Chip& chip1, M3Chip& chip2) override { return super_rainbow.TryDamageChips(&chip1, &chip2); }

  // Use goes through the recorder as an input, or no replay could repeat the level.
  bool Use() override {
    // A refusal leaves the bar as it is, and the false tells the caller that the booster can't be
    // used yet. After success Update() brings the bar in line with the spent charge.
    if (!ui_m3.m3_recorder->TryApplyBooster(super_rainbow.conf.id, M3Pos::None, M3Pos::None)) return false;
    Update();
    return true;
  }

  static inline bool can_show_tooltip = true;  // once while the game runs

  M3BoosterSuperRainbow& super_rainbow;
  const bool can_show_tutorial;
  Ref<UITooltip> tooltip;
};

}  // namespace

// Chooses one widget in a fixed order: the super rainbow if the level has that booster, then the
// first offer box that is unlocked, available and has a place on the board, and last the box for
// ads. An offer without a place is logged and passed over, so the next one still gets its chance.
void UIM3::InitWidget() {
  if (m3->boosters && m3->boosters->super_rainbow && conf) {
    surprise_box_widget = std::make_unique<SuperRainbowWidget>(
        Part("progressbar_double_rainbow"), Part("tooltip_double_rainbow"), *this, *m3->boosters->super_rainbow);
    return;
  }
  for (OfferSurpriseBoxReward* box : offer_surprise_box_reward) {
    if (!box->IsUnlocked() || !box->IsAvailable()) continue;
    if (const Place place = FindPart(box->GetWidgetPath())) {
      surprise_box_widget = std::make_unique<OfferSurpriseBoxWidget>(place, *this, box);
      return;
    }
    Log::Error("The board has no place for the box of an offer: " + box->GetWidgetPath());
  }
  // This last choice is made without asking whether the reward exists, since the widget's own
  // checks take a null reward as not available and not unlocked.
  surprise_box_widget =
      std::make_unique<AdsSurpriseBoxWidget>(Part("progressbar_circle"), *this, ads_surprise_box_reward);
}

}  // namespace game
