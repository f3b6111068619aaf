// The windows of a mini-event with lives of its own. The kinds differ by names and texts.
#pragma once

#include <string>

#include "minievents/mesa_ui.h"
#include "ui/place.h"

namespace game {

class MesaBaseM3Sequence;

class MesaUIM3Sequence : public MesaUIBase, public IMesaUIM3 {
 public:
  struct Row {
    std::string add_lives, lives_restored, finish;  // windows
    std::string last_life_text, life_text;          // to a player who gives up a level
    std::string bubble_name, bubble_layout;
    std::string icons, last_icon, icon;  // in the bubble
    std::string own_icons;               // in that of its own
  };

  MesaUIM3Sequence(MesaBaseM3Sequence& mesa, const Row& row);

  void ShowAddLives();
  void ShowLivesRestored() override;
  SceneObject* TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                   const OnPullablePrefabUsed& on_prefab_used) override;
  void ShowFinishConfirmation(bool success, Action done) override;

 private:
  SceneObject* MakeOwnFailedBubble(SceneObject& root) override;
  bool IsLastLife() const;
  std::string LivesText() const;
  void ShowIcons(Place container) const;

  MesaBaseM3Sequence& mesa;
  const Row& row;
};

}  // namespace game
