// The nestling's window: a tall tree with a mark for each level and three gifts, up which the bird flies home.
#pragma once

#include "minievents/nestling/mesa_nestling.h"
#include "minievents/sequence/ui_mesa_sequence_screen.h"

namespace game {

class MesaNestlingBehaviour;

class UIMesaNestling final : public UIMesaSequenceScreen {
 public:
  static constexpr const char* NAME = "UIMesaNestling";
  enum class DisplayProgressMode { ONLY_MARK, REOPEN, RESET };

  static void Show(MesaNestling& nestling);

  void Start() override;

  MesaNestling* nestling = nullptr;

 private:
  MesaBaseM3Sequence& Sequence() const override { return *nestling; }
  const Parts& GetParts() const override;
  void OnLivesShown() override;

  void DisplayProgress(std::int32_t progress, DisplayProgressMode mode);
  void SetupMilestoneIcons();
  Place Gift(std::int32_t milestone);
  void ShowGift(std::int32_t milestone);
  Task<void> ShowTooltip(std::int32_t milestone);
  int GetNestlingProgress(std::int32_t progress) const;  // how many flights the bird has behind it
  bool HasTakenGiftAt(std::int32_t progress) const;

  Task<void> AnimateUIEvent(EventPtr uie) override;
  Task<void> AnimateProgressChange(std::shared_ptr<MesaUIEventProgressChanged> uie);
  Task<void> DisplayProgressLater(std::int32_t progress);
  Task<void> AnimateLivesChange(std::shared_ptr<MesaUIEventM3LivesChanged> uie);
  Task<void> AnimateMilestoneReward(std::shared_ptr<MesaUIEventMilestoneReached> uie);
  Task<void> AnimateRewardIntro();
  Task<void> ShineGift(std::int32_t milestone);

  Ref<MesaNestlingBehaviour> mnb;
};

}  // namespace game
