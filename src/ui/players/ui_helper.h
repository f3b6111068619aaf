// UIHelper has what many windows show of players: their names and pictures, timers, input panels and short messages.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "records/shared/player_avatars.h"
#include "ui/place.h"
#include "ui/players/player_pictures.h"

namespace game {

class TimerView;

class UIHelper {
 public:
  using PrefabUsed = std::function<void(SceneObject&)>;  // gets the layout of an avatar that is one

  static TimerView& AddTimerViewWithLeadingMinutes(SceneObject& label);
  static std::string TimerFormatter(std::uint32_t seconds);  // "0m 45s"

  // SetupInputPanel fills a field such as kit/input. Submit hears of every change.
  static void SetupInputPanel(Place root, std::string_view panel_path, std::string label, std::string prompt,
                              std::function<void(const std::string&)> Submit, std::string initial_value,
                              bool validate_name);
  // ShowFloatingMessage shows the message for a moment; while it shows, only the text changes.
  static void ShowFloatingMessage(Place container, std::string_view text_path, std::string message);

  // Pictures come when they are loaded. An avatar item goes before the number.
  static void DrawAvatar(EnumPlayerAvatar avatar, std::uint32_t player_id, Place picture,
                         const ProtoGvntPlayerAvatar* item = nullptr, PrefabUsed pullable_prefab_used_cb = {});
  static void DrawAvatar(EnumPlayerAvatar avatar, SceneObject& picture, const ProtoGvntPlayerAvatar* item,
                         PrefabUsed pullable_prefab_used_cb, const std::string& socnet_id);
  // This DrawAvatar draws on one of the plates of a container such as kit/avatar.
  static void DrawAvatar(EnumPlayerAvatar avatar, EnumPlayerAvatarFrame frame, Place container,
                         const ProtoGvntPlayerAvatar* item, PrefabUsed pullable_prefab_used_cb,
                         const std::string& socnet_id);
  static void RequestAvatar(std::uint32_t player_id, EnumPlayerAvatar avatar, std::function<void(Sprite*)> on_sprite);

  static std::string PlayerName(const std::string& name);  // "Player" for who has none
  static std::vector<const ProtoGvntPlayerAvatar*> GetAdditionalAvatars();

  inline static PlayerPictures* pictures = nullptr;  // given by the account
};

}  // namespace game
