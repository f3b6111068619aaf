#include "minievents/nestling/ui_mesa_nestling_side_windows.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/scene/component_class.h"
#include "minievents/mesa_manager.h"
#include "minievents/nestling/mesa_nestling_behaviour.h"
#include "minievents/nestling/ui_mesa_nestling.h"
#include "minievents/register_minievents.h"
#include "minievents/sequence/ui_mesa_sequence_windows.h"
#include "progression/inventory/item_lists.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "ui/windows/window_class.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char *PANEL = "plate_anchor/plate_anim/", *BIRD_PIVOT = "character_texture_render/texture_render/pivot";
constexpr int SLOTS = 14, MIDDLE_ROW = 5;

// Two rows of five, and one of four between them and the foot.
std::string SlotPath(int number) {
  const int row = number <= 5 ? 1 : number <= 10 ? 2 : 3;
  return Format("reward_layouts/layout_0{0}/reward_{1:00}", {row, number});
}

MesaSequenceAvatar Bird(const char* clip, const char* pivot = BIRD_PIVOT) {
  return {UIAvatarSpec::RireWithBird, clip, pivot};
}

std::int64_t CountFeathers() {
  const auto* const nestling = G::self->mesa_manager->Get<MesaNestling>();
  return nestling ? nestling->m3_gameplay->GetLivesMax() : 0;
}

}  // namespace

void UIMesaNestlingMilestone::Open(const SettledItems& rewards, std::function<void()> on_collect) {
  UI::OpenAsync<UIMesaNestlingMilestone>(
      {.init = [rewards = Collapse(rewards)](auto& window) { window.rewards = rewards; },
       .and_then = std::move(on_collect)})
      .Forget();
}

void UIMesaNestlingMilestone::Start() {
  Part(PANEL + std::string("ui_safe_area/title_txt")).Write(L::T("Ваша награда!"));
  SetupSlots();
  MakeContinueButton(Part(PANEL + std::string("continue_btn_anchor/continue_btn")), [this] { Collect(); });
  UIExtensions::SetAvatar(Part(BIRD_PIVOT), GetAvatarSpec());
}

// A few rewards lie in the middle row.
void UIMesaNestlingMilestone::SetupSlots() {
  const bool is_few = rewards.size() <= MIDDLE_ROW;
  for (int number = 1; number <= SLOTS; ++number) {
    const Place holder = Part(PANEL + SlotPath(number));
    const int index = is_few ? number - MIDDLE_ROW - 1 : number - 1;
    const bool is_used = index >= 0 && index < std::ssize(rewards);
    holder.Show(is_used);
    if (!is_used) continue;
    slots.push_back(holder["reward_01"]);
    RewardSlots::Fill(*slots.back(), rewards[std::size_t(index)]);
  }
}

bool UIMesaNestlingMilestone::OnAndroidBack() {
  Collect();
  return true;
}

void UIMesaNestlingMilestone::Collect() {
  if (anims && anims->helper->IsPlayingAnything()) return;
  if (std::exchange(is_collected, true)) return;
  Part(PANEL + std::string("continue_btn_anchor/continue_btn")).Hide();
  if (anims) {
    anims->AnimationClose =
        UIAnimHelper::Playback(RunnableNode(UIRewardUtils::BuildRewardsFlightScript(slots, rewards, {})));
    anims->BlockOtherUIs(false);
  }
  CloseSelf();
}

void UIMesaNestlingWelcome::Start() {
  paths.message = "bottom_message_container/text_enter";
  const auto* const nestling = G::self->mesa_manager->Get<MesaNestling>();
  if (nestling) seconds_left = [nestling] { return nestling->GetTimeLeft(); };
  UINotice::Start();
  constexpr const char* TASK =
      "Помогите птенцу вернуться к маме! Помните, что если проиграть {0} раз, придется начинать сначала!";
  SetTexts(L::T("Спасение птенца"), L::P(TASK, TASK, CountFeathers()), L::T("Играть"));
}

void RegisterNestling() {
  ComponentClass::Register<MesaNestlingBehaviour>();
  ComponentClass::Register<MesaNestlingPath>();
  WindowClass::Register<UIMesaNestling>(
      {.prefab = "ui/event/nestling21/nestling21_main_screen", .type = UIType::HUD, .has_tint = false, .is_top = true});
  WindowClass::Register<UIMesaNestlingMilestone>(
      {.prefab = "ui/event/nestling21/nestling21_lockbox_screen", .type = UIType::DIALOG});
  WindowClass::Register<UIMesaNestlingWelcome>({.prefab = "ui/event/nestling21/nestling21_welcome"});
  WindowClass::Register<UIMesaAddLives>("UIMesaNestlingAddLives",
                                        {.timer = "Птенец снова будет летать через:",
                                         .message = "Потратьте немного монет, чтобы восстановить перышки прямо сейчас!",
                                         .avatar = Bird("bird_lose"),
                                         .buys_after_bank = false},
                                        {.prefab = "ui/event/nestling21/nestling21_try_again"});
  WindowClass::Register<UIMesaLivesRestored>("UIMesaNestlingLivesRestored",
                                             {.title = "Поздравляем!",
                                              .message = "Помогите птенцу добраться до гнезда, побеждая на уровнях",
                                              .avatar = Bird("bird_happyend")},
                                             {.prefab = "ui/event/nestling21/nestling21_try_again"});
  WindowClass::Register<UIMesaSequenceFinish>(
      "UIMesaNestlingFinishConfirmation",
      {.title = "Спасение птенца",
       .won = "Вы отлично справились! Птенец вернулся к маме. Следите за новостями о новых приключениях.",
       .lost = "К сожалению, в этот раз вы не успели. Но не отчаивайтесь! Птенец в надежных руках. У вас еще будет "
               "шанс помочь ему.",
       .sad_caption = "Событие завершилось"},
      {.prefab = "ui/event/nestling21/nestling21_end"});
  WindowClass::Register<UIMesaSequenceComplete>("UIMesaNestlingComplete",
                                                {.message = "Вы отлично справились! Птенец встретился с мамой!",
                                                 .avatar = Bird("bird_win", "texture_render/pivot"),
                                                 .picture = "minievents/nestling/mother"},
                                                {.prefab = "ui/event/baby/baby_reward_screen"});
  const std::string panel = "pivot_anchor/pivot_anim/";
  WindowClass::Register<UIMesaSequenceGuide>(
      "UIMesaNestlingGuide",
      {{{panel + "title/text", "Спасение птенца"},
        {panel + "step01_anchor/step01_text", "Спасите птенца, пройдя все уровни за отведенное время"},
        {panel + "step02_anchor/step02_text", "Помогите птенцу добраться до гнезда, побеждая на уровнях"},
        {panel + "step03_anchor/step03_text", "Птенец теряет перышко каждый раз, когда вы проигрываете"},
        {panel + "step04_anchor/step04_text_01", "Не дайте ему потерять {0} перышко!", CountFeathers},
        {panel + "step04_anchor/step04_text_02", "Или вам придется <b>начинать заново</b>!"}}},
      {.prefab = "ui/event/nestling21/nestling21_info", .type = UIType::DIALOG});
}

}  // namespace game
