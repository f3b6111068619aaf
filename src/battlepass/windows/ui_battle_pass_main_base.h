// UIBattlePassMainBase is the main window of the seasons: the track of rewards with what stands around it. It shows
// what a claimed reward is, and leads to the scenes, guides and offers that belong to the season; from most of them the
// player comes back to the place that the track was scrolled to.
//
// The pass has granted a reward before the window shows it, so nothing is lost or given twice if the game ends then.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "battlepass/season_window.h"
#include "common/settled_items.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "script/runtime/task_manager.h"
#include "ui/windows/ui_window_base.h"

namespace engine {
class ScrollView;
}

namespace game {

class GameModeIdle;
class UIBattlePassBehaviour;
class UIBattlePassRewardsBehaviour;
struct BattlePassReward;
struct ProtoBattlePassCutsceneItem;
struct ProtoBoosterBox;
struct ProtoSpecialOfferItem;

class UIBattlePassMainBase : public UIWindowBase, public UIBattlePassBase {
 public:
  static constexpr NameHash StateOpenWithoutPodium{"open_without_podium"};
  static constexpr NameHash StateOpenedWithoutPodium{"opened_without_podium"};
  static constexpr const char* StateOpenPodium = "open_podium";
  static constexpr float SCROLL_TIME = 0.5f;
  inline static bool tutorial_mode = false;  // the next one that opens waits with its podium

  // Scripts lead the player along the track.
  void ScrollToDecor(std::uint32_t index, float time);   // the column of the track's decor of this number
  void ScrollToReward(std::uint32_t index, float time);  // or the last one
  void ScrollToBegin();
  void ScrollToEnd();
  void ScrollToEndUnlock();  // where the rewards begin that are still locked
  void ScrollActivate(bool state);
  virtual void SwitchTab() {}
  void ShowPodium();

  void Claim(BattlePassReward& reward, SceneObject* source);  // what flies from the source needs no window

  void Start() final;
  void Update() override;
  void OnClose() override;
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  std::optional<float> init_scroll_position;  // 0 to 1; none: where there is something to do

 protected:
  // On the track, to players without it.
  virtual bool ShowsWhatTicketBrings() const { return false; }
  virtual bool ShowsTasks() const { return false; }       // and pays for them
  virtual void FillMore() {}                              // what else the season's kind of window has
  virtual void OnTicket();                                // it was paid while the window is open
  void OpenSkipTimeWithReward(const ItemAmount& reward);  // or without one
  ScriptTaskManager script{true};                         // one thing after the other, once the window has opened
  Ref<UIBattlePassBehaviour> header;
  Ref<UIBattlePassRewardsBehaviour> rewards;

 private:
  using Action = std::function<void()>;
  using Scene = void (*)(std::function<bool()> wait_until, std::uint32_t cutscene_id, Action on_complete);
  class SceneHold;

  // Rewards that have been claimed
  void ShowDecor(const ProtoBattlePassCutsceneItem& decor, const ItemAmount& item);
  Task<void> PlayDecorScene(const ProtoBattlePassCutsceneItem& decor, std::shared_ptr<SceneHold> hold);
  Task<void> ShowOffer(const ProtoSpecialOfferItem& item);
  void ShowBoosterBox(const ProtoBoosterBox& box, const SettledItems& contents);
  void ShowDress(const ItemAmount& dress);
  void Fly(SceneObject& source);
  Action GoOn();  // looks for what else there is to claim, if the window is still there
  Task<void> WaitOpen();

  // Ways out of the window
  void OnPreview(const BattlePassReward& reward);
  void OnReplay(const BattlePassReward& reward);
  void OpenInfoGoldenTicket();

  Action Leave();  // closes the window, and answers what brings it back
  void LeaveForScene(Scene scene, std::uint32_t cutscene_id, std::optional<float> scroll_position, Action after,
                     std::shared_ptr<SceneHold> hold);

  ScriptTaskManager anim_script;  // what flies meanwhile
};

}  // namespace game
