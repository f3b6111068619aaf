// ClubEntry is a row of a list of clubs to join. While a private club thinks about the player's request, a countdown
// stands in the place of the row's button.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/net/clubs.h"

namespace game {

class ClubEntry final : public Component {
 public:
  // Add copies the template. The callback opens the club's page.
  static ClubEntry& Add(const SceneObject& tpl, const ClubInfo& club, std::function<void()> on_open);

  // Update notices a request, whichever page of the club has sent it.
  void Update() override;

 private:
  bool HasRequest() const;
  void UpdateClubStatusView();
  void OnRejected();

  ClubInfo club;
  bool is_waiting = false;  // for the club's answer
};

}  // namespace game
