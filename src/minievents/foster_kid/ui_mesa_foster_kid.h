// The foster kid's window: a track of level cards with gift boxes on it, and the kid, who changes with every step and
// likes to be tapped.
#pragma once

#include "minievents/foster_kid/mesa_foster_kid.h"
#include "minievents/sequence/ui_mesa_sequence_screen.h"
#include "ui/place.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class Character;

class UIMesaFosterKid final : public UIMesaSequenceScreen, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIMesaFosterKid";

  static void Show(MesaFosterKid& foster_kid);

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::FromPreset(preferred_avatar); }

  MesaFosterKid* foster_kid = nullptr;
  inline static std::uint32_t preferred_avatar = 4655593;  // the one shown last

 private:
  MesaBaseM3Sequence& Sequence() const override { return *foster_kid; }
  const Parts& GetParts() const override;

  void DisplayProgress(std::int32_t progress);
  void FillRewardsContent();
  void RefreshRewardsScroll();
  Place Card(std::int32_t level);  // levels count from 1
  void SetupCards();
  float ScrollTargetPositionForProgress(std::int32_t progress) const;
  static void SetHighlightActive(SceneObject& highlight, bool active);

  void SetupMilestoneIcons();
  void RefreshMilestoneIcons();

  void RefreshAvatar();
  void ReplaceAvatarAnimation(const std::string& name);
  void ReplaceAvatarAnimationFullname(const std::string& clip);
  Task<void> PlayReactionAnimation();
  void ShowKidVFX(const std::string& effect);

  Task<void> AnimateUIEvent(EventPtr uie) override;
  Task<void> HandleMesaFinished(EventPtr uie) override;
  Task<void> AnimateProgressChange(std::shared_ptr<MesaUIEventProgressChanged> uie);
  Task<void> ScrollFocusOnProgress(std::int32_t progress);
  Task<void> RefreshRewardsHighlightWhenPossible();
  Task<void> AnimateMilestoneReward(std::shared_ptr<MesaUIEventMilestoneReached> uie);
  Task<void> AnimateLivesChange(std::shared_ptr<MesaUIEventM3LivesChanged> uie);
  Task<void> AnimateRewardIntro();

  Ref<Character> current_avatar;
  std::vector<Ref<SceneObject>> milestone_icons;
};

}  // namespace game
