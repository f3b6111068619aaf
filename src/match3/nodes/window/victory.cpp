// The steps of a level's celebration, the banners around a level, and what scripts ask of its window beside the pieces.
#include "match3/mode/result/ui_m3_banners.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/rules/tutorial.h"
#include "match3/view/motion/ui_shake.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "ui/ui.h"

namespace game {

template <>
struct ScriptName<ConfM3UIShake> {
  static std::string Get() { return "ConfShake"; }
};

namespace {

// Scripts start from zeros; the shaker puts its own values in the place of a missing frequency and strength.
ConfM3UIShake StillShake() {
  ConfM3UIShake shake;
  shake.frequency = shake.amp = 0;
  return shake;
}

// NewShake takes how far the shake moves the board, and how many degrees it turns it.
ConfM3UIShake Script_NewShake(float x, float y, float z) {
  ConfM3UIShake shake = StillShake();
  shake.displace_x = x;
  shake.displace_y = y;
  shake.rotate = z;
  return shake;
}

bool Script_M3UIIsGoalsComplete(UIM3& ui) {
  return ui.goals->IsCompleteView();
}
void Script_M3UIUpdateStateGoalsPanel(UIM3& ui) {
  ui.UpdateStateGoalsPanel();
}
void Script_M3UISaveReward(UIM3& ui, std::int32_t reward) {
  ui.SaveReward(reward);
}
void Script_M3UIOnPlayAnimVictory(UIM3& ui) {
  ui.OnPlayAnimVictory();
}
void Script_M3UIAchievedGoalsWin(UIM3& ui) {
  UIM3Win::Open(ui.m3_session, *ui.conf);
}
void Script_M3UIFinishWin(UIM3& ui) {
  ui.EndGame({.is_win = true, .can_buy_moves = true});
}

void Script_M3UIShowGoalsWindow(UIM3& ui, M3Sim& m3) {
  if (ui.editor_resets_num == 0) UIM3Start::Open(m3.conf_level, ui.m3_session, m3.goals.summed_goals);
}

// The sign that a tap goes on; it hides again also when the script ends before.
class ContinueSign {
 public:
  explicit ContinueSign(UIM3& ui) : animator(ui.Part("continue_btn_anchor")->Get<Animator>()) {}
  ContinueSign(const ContinueSign&) = delete;
  ~ContinueSign() { Set("close"); }
  void Show() const { Set("open"); }

 private:
  void Set(NameHash trigger) const {
    if (animator) animator->SetTrigger(trigger);
  }
  const Ref<Animator> animator;
};

Wait<> Script_M3UIShowAnimTabToContinue(UIM3& window) {
  const Ref<UIM3> ui(&window);
  const ContinueSign sign(window);
  if (ui->can_skip_anim_victory) sign.Show();
  while (ui && ui->can_skip_anim_victory) co_await NextTick{};
}

void Script_M3UIShake(UIM3& ui, ConfM3UIShake shake) {
  ui.shaker->RequestShake(shake);
}
void Script_M3UIShakeAddTime(UIM3& ui, float seconds, ConfM3UIShake shake) {
  ui.shaker->RequestContinuousShake(shake, seconds);
}
void Script_M3UIShakeStop(UIM3& ui) {
  ui.shaker->StopContinuousShake();
}
void Script_M3UIShowHint(UIM3& ui, bool enable) {
  if (enable)
    ui.ui_hint->Pause(false);
  else
    ui.ui_hint->Clear(true);
}

void Script_M3TutorialStart(M3Sim& m3) {
  m3.tutorial->Start(m3);
}
void Script_M3TutorialComplete(UIM3& ui) {
  ui.m3->tutorial->Complete();
}

SceneObject* Script_M3UIGetChild(UIM3& ui, std::string child) {
  return ui.Part(child);
}
SceneObject* Script_M3UIGetItemsHolder(UIM3& ui) {
  return ui.items_holder.Get();
}
SceneObject* Script_GetUIFlightReward() {
  return UI::flight_reward.Get();
}
M3Sim* Script_M3GetFromUIM3(UIM3& m3_ui) {
  return m3_ui.m3.get();
}

}  // namespace

const NativeList& VictoryNatives() {
  static const NativeList natives{
      Fn("M3UIIsGoalsComplete", Script_M3UIIsGoalsComplete, {"ui"}),
      Fn("M3UIUpdateStateGoalsPanel", Script_M3UIUpdateStateGoalsPanel, {"ui"}),
      Fn("M3UISaveReward", Script_M3UISaveReward, {"ui", "reward"}),
      Fn("M3UIOnPlayAnimVictory", Script_M3UIOnPlayAnimVictory, {"ui"}),
      Fn("M3UIShowAnimTabToContinue", Script_M3UIShowAnimTabToContinue, {"ui"}),
      Fn("M3UIAchievedGoalsWin", Script_M3UIAchievedGoalsWin, {"ui"}),
      Fn("M3UIFinishWin", Script_M3UIFinishWin, {"ui"}),
      Fn("M3UIShowGoalsWindow", Script_M3UIShowGoalsWindow, {"ui", "m3"}),
      Rec<ConfM3UIShake>("ConfShake", StillShake())
          .Field<&ConfM3UIShake::duration>("duration")
          .Field<&ConfM3UIShake::frequency>("frequency")
          .Field<&ConfM3UIShake::amp>("amp")
          .Field<&ConfM3UIShake::displace_x>("displace_x")
          .Field<&ConfM3UIShake::displace_x_ps>("displace_x_ps")
          .Field<&ConfM3UIShake::displace_x_delay>("displace_x_delay")
          .Field<&ConfM3UIShake::displace_y>("displace_y")
          .Field<&ConfM3UIShake::displace_y_ps>("displace_y_ps")
          .Field<&ConfM3UIShake::displace_y_delay>("displace_y_delay")
          .Field<&ConfM3UIShake::rotate>("rotate")
          .Field<&ConfM3UIShake::rotate_ps>("rotate_ps")
          .Field<&ConfM3UIShake::rotate_delay>("rotate_delay")
          .Field<&ConfM3UIShake::scale>("scale")
          .Field<&ConfM3UIShake::scale_ps>("scale_ps")
          .Field<&ConfM3UIShake::scale_delay>("scale_delay"),
      Fn("NewShake", Script_NewShake, {"x", "y", "z"}),
      Fn("M3UIShake", Script_M3UIShake, {"ui", "shake"}),
      Fn("M3UIShakeAddTime", Script_M3UIShakeAddTime, {"ui", "seconds", "shake"}),
      Fn("M3UIShakeStop", Script_M3UIShakeStop, {"ui"}),
      Fn("M3UIShowHint", Script_M3UIShowHint, {"ui", "enable"}),
      Fn("M3TutorialStart", Script_M3TutorialStart, {"m3"}),
      Fn("M3TutorialComplete", Script_M3TutorialComplete, {"ui"}),
      Fn("M3UIGetChild", Script_M3UIGetChild, {"ui", "child"}).Returns("Transform"),
      Fn("M3UIGetItemsHolder", Script_M3UIGetItemsHolder, {"ui"}).Returns("Transform"),
      Fn("GetUIFlightReward", Script_GetUIFlightReward).Returns("Transform"),
      Fn("M3GetFromUIM3", Script_M3GetFromUIM3, {"m3_ui"}),
  };
  return natives;
}

}  // namespace game
