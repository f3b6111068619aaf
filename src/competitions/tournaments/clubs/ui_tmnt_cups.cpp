#include "competitions/tournaments/clubs/ui_tmnt_cups.h"

#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "engine/motion/animator.h"
#include "progression/inventory/limits.h"
#include "records/competitions/tournaments_enums.h"
#include "records/match3/levels.h"
#include "services/haptics.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

constexpr const char* CONTINUE =
    "club_cache_congratulations_present_anchor/club_cache_congratulations_present_anim/continue_btn_anchor/"
    "continue_btn";

}  // namespace

// The tea party

void UITmntChestCongrats::Open(std::string message, SettledItems rewards, std::function<void()> on_close) {
  UI::OpenAsync<UITmntChestCongrats>({.init = [=](UITmntChestCongrats& window) {
    window.message = message;
    window.rewards = rewards;
    window.on_close = on_close;
  }}).Forget();
}

// UITmntChestCongrats makes a reminder of the tournament needless.
void UITmntChestCongrats::Start() {
  Part("ui_safe_area/title_txt").Write(L::T("Поздравляем!"));
  Part("message_text").Write(message);
  MakeContinueButton(Part(CONTINUE), [this] { OnBackgroundClick(); });
  G::self->limits->IncIfNotMax({EnumLimit::tmnt_remind, std::uint32_t(EnumTmntType::Chest)}, G::time_stamp());
}

void UITmntChestCongrats::OnBackgroundClick() {
  if (anims->helper->IsPlaying(AnimPourTea) || EnsureComponent<Animator>().IsIn(AnimTeaOpened)) return;
  Part(CONTINUE).Hide();
  anims->helper->Play(AnimPourTea);
}

void UITmntChestCongrats::Update() {
  if (is_poured || !EnsureComponent<Animator>().IsIn(AnimTeaOpened)) return;
  is_poured = true;
  CloseSelf();
  UITmntRewardsOnlyCongrats::Open(L::T("Поздравляем!"), rewards, on_close);
}

// The cup

const WindowClass* UITmntClubsWinCup::SelectType(const M3ConfLevel& level) {
  switch (level.difficulty) {
    case M3LevelOfDifficulty::VeryHard: return &WindowClass::Named("UITmntClubsWinCupVeryHard");
    case M3LevelOfDifficulty::Hard: return &WindowClass::Named("UITmntClubsWinCupHard");
    default: return &WindowClass::Named("UITmntClubsWinCupNormal");
  }
}

void UITmntClubsWinCup::Start() {
  Haptics::Vibrate(EnumVibration::UITmntClubsWinCup);
  Part("gradient_backplate/gradient_backplate/text_container/text").Write(L::T("Кубок первенства клубов"));
  StartRoutine(WaitShown());
}

Task<void> UITmntClubsWinCup::WaitShown() {
  do co_await NextFrame{};
  while (anims->helper->IsBusy());
  co_await Seconds{0.5f};
  CloseSelf();
}

}  // namespace game
