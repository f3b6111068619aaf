// UIGvntLocation is the place of a live event, full-screen. Each piece of decor that the player wins comes to life in
// it; the HUD above it counts them. When the place is complete it can be visited again.
#pragma once

#include <string>
#include <vector>

#include "common/settled_items.h"
#include "events/gvnt_ui_actions.h"
#include "events/windows/ui_gvnt_base.h"
#include "records/events/rewards.h"
#include "ui/place.h"

namespace game {

class IGvntWithLocation;

class UIGvntLocation final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntLocation";
  using Mode = GvntLocationMode;
  using Items = SettledItems;

  static void TryShowNewDecor(const Items& rewards);  // in the open one
  void ShowNewDecor(const Items& rewards) { StartRoutine(AnimNewDecor(this, rewards)); }
  void UpdateDecors() { InitDecors(); }
  Place GetRootSceneObject();  // below it are the decor's objects

  void SafeStart() override;

  Mode mode = Mode::Idle;  // set by whoever opens it

 private:
  using Location = Ref<UIGvntLocation>;

  void InitDecors();
  void ShowCompletedState();
  void ShowUICongratulations();
  void OnCloseUICongratulations();
  void CheckTutorial() const;
  std::vector<const ProtoGvntLocationDecor*> DecorOf(const Items& rewards) const;
  SceneObject* GetProjectileSource(const Items& decors);

  // Routines of the window. They end with it.
  static Task<void> CheckState(Location window);
  static Task<void> CheckWindowCutscene(Location window);
  static Task<void> AnimNewDecor(Location window, Items rewards);
  static Task<void> ShowDecorObjects(Location window, Items decors);
  static Task<void> ShowProgressOnHud(Location window, Items others);
  static Task<void> ShowProjectile(Location window, Items decors);
  static Task<void> ShowDecorAnimation(Location window, std::string path, float delay, std::string trigger);

  IGvntWithLocation* gvnt_ln = nullptr;
};

}  // namespace game
