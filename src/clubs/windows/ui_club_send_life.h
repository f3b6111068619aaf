// UIClubSendLife sends a life to each of the friends that are ticked.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "clubs/clubs_helper.h"
#include "engine/base/task.h"
#include "engine/canvas/button.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubsHub;

class UIClubSendLife final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIClubSendLife";
  using Friends = std::vector<ClubsHelper::Friend>;

  static void Open(UIClubsHub& hub, Friends friends);

  void Start() override;
  void Update() override;

 private:
  struct Entry {
    ClubsHelper::Friend one;
    Ref<Toggle> toggle;
  };

  Task<void> RefreshEntries();
  std::pair<Friends, int> FilterFriends() const;  // and how many have had their gift for now
  void AddEntry(const ClubsHelper::Friend& one, const SocialPlayer& player);
  void SelectAll(bool on);
  void OnRowToggleChange();
  Task<void> Send();

  Ref<UIClubsHub> hub;
  std::string sender_name;
  Friends friends;
  std::vector<Entry> entries;
  Ref<Toggle> toggle_all;
};

}  // namespace game
