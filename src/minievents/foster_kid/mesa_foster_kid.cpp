#include "minievents/foster_kid/mesa_foster_kid.h"

#include <ranges>

#include "minievents/foster_kid/ui_mesa_foster_kid.h"
#include "minievents/foster_kid/ui_mesa_foster_kid_side_windows.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

const MesaUIM3Sequence::Row SMILES{
    .add_lives = "UIMesaFosterKidAddLives",
    .lives_restored = "UIMesaFosterKidLivesRestored",
    .finish = "UIMesaFosterKidFinishConfirmation",
    .last_life_text = "Ой, если сдашься сейчас, <b>потеряешь последнюю улыбку</b>. Придется начинать все с начала!",
    .life_text = "Если сдашься сейчас, потеряешь одну улыбку!",
    .bubble_name = "failed_bubble_baby_event",
    .bubble_layout = "ui/m3_failed_bubble/failed_bubble_baby_event",
    .icons = "baby_event_container",
    .last_icon = "smile_last_icon",
    .icon = "smile_icon",
    .own_icons = "bubble/baby_event_container"};

}  // namespace

MesaFosterKid::MesaFosterKid(const ConfMesaFosterKid& conf, MesaHub& hub)
    : MesaBaseM3Sequence(conf, hub), conf_foster_kid(conf) {
  ui = std::make_unique<MesaUIFosterKid>(*this);
}

const ConfFosterKidAvatarByProgress& MesaFosterKid::GetAvatarConf(std::int32_t progress) const {
  for (const ConfFosterKidAvatarByProgress& look : conf_foster_kid.avatars_by_progress | std::views::reverse)
    if (look.progress <= progress) return look;
  return conf_foster_kid.avatars_by_progress.front();
}

MesaUIFosterKid::MesaUIFosterKid(MesaFosterKid& foster_kid)
    : MesaUIM3Sequence(foster_kid, SMILES), foster_kid(foster_kid) {}

bool MesaUIFosterKid::ShowMainUI() {
  if (!HasEssentials()) return false;
  has_shown_reminder_this_session = true;
  UIMesaFosterKid::Show(foster_kid);
  return true;
}

void MesaUIFosterKid::ShowMilestoneUI(std::int32_t milestone_index, std::optional<Vec3> src, Action and_then) {
  using Box = UIMesaFosterKidMilestone::Box;
  const bool is_last = milestone_index + 1 == std::ssize(foster_kid.conf.milestones);
  const Box box = is_last ? Box::LAST : milestone_index == 0 ? Box::FIRST : Box::FURTHER;
  const auto init = [=, rewards = foster_kid.RewardOfMilestone(milestone_index)](UIMesaFosterKidMilestone& window) {
    window.box = box;
    window.rewards = rewards;
    window.start_position = src;
  };
  UI::OpenAsync<UIMesaFosterKidMilestone>({.init = init, .and_then = std::move(and_then)}).Forget();
}

const WindowClass* MesaUIFosterKid::GetMainUIType() const {
  return &WindowClass::Of<UIMesaFosterKid>();
}

void MesaUIFosterKid::Remind() {
  UI::Find<UIHudElements>()->ShowMesaTooltipFosterKid();
}

}  // namespace game
