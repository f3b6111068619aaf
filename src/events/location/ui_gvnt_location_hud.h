// UIGvntLocationHud lies over the place of a live event in the idle HUD's stead. A marker points at the next piece to
// win.
#pragma once

#include <memory>

#include "events/panels/ui_gvnt_progress.h"
#include "world/hud/hud_elements.h"

namespace game {

class GvntBase;
class IGvntWithLocation;
struct ConfUI;
struct ProtoGvntLocationDecor;

class UIGvntLocationHud final : public UIHudElements {
 public:
  static constexpr const char* NAME = "UIGvntLocationHud";

  // Open does nothing when a HUD is open.
  static void Open(const ConfUI& conf, GvntBase& gvnt, bool with_anim);
  static void Show(const GvntBase& gvnt, bool with_anim);  // as the event has it now

  void ShowTask();
  void HideTask();
  void ShowAnimProgress() { gvnt_progress->UpdateProgress(); }
  void ShowAnimProgressNextBox(bool show_next_reward) {
    gvnt_progress->UpdateBoxes({.show_next_reward = show_next_reward});
  }
  Vec3 GetProgressbarPosition() const { return gvnt_progress->GetPosition(); }
  void UpdateDecors();

  void Start() override;
  void Update() override;
  void OnClose() override;
  bool OnAndroidBack() override;
  void HandleLanguageChange() override;

  // Whoever opens the window sets what follows.
  GvntBase* base_gvnt = nullptr;
  bool with_anim = false;  // new decor is shown next, and then the marker

  std::unique_ptr<UIGvntProgress> gvnt_progress;
  Ref<SceneObject> fly_vfx, start_finish_vfx;  // of what flies from new decor to the bar

 private:
  void InitState();
  void InitTopPanel();
  void InitProgress();
  void InitTask();
  void OnClickTask();
  void BackToMainLocation();
  void LeavePlace();
  void PlaceTask();
  static Task<void> PlaceTaskLater(Ref<UIGvntLocationHud> hud, float delay);
  static Task<void> StartAnimation(Ref<UIGvntLocationHud> hud);
  static Task<void> ShakeTask(Ref<Animator> task);

  IGvntWithLocation* gvnt_ln = nullptr;
  const ProtoGvntLocationDecor* next_decor = nullptr;  // none when the player has them all
  Vec2 default_size_delta;
  bool started = false;
};

}  // namespace game
