/*
 * Gives an icon neutral defaults and builds its animated body on request. The asset, name,
 * reminder path and reminder list must be stored first, because CreteIconAnim reads them all when
 * it runs.
 */
#include "world/hud/icons/activity_icon_button.h"

#include "common/object_tree.h"
#include "engine/base/error.h"
#include "ui/place.h"
#include "world/hud/hud_elements.h"

namespace game {

bool ActivityIconButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  // Inactive with time 0 makes CompareTime return 0, the lowest rank in the column.
  is_active = false;
  start_time = 0;
  return false;
}

void ActivityIconButton::SetIconAnimParams(std::string asset, std::string name, std::string reminder_path) {
  icon_anim_asset = std::move(asset);
  icon_anim_name = std::move(name);
  icon_reminder = std::move(reminder_path);
}

void ActivityIconButton::SetIconReminders(IconReminders& list, IconReminder::Priority its_priority) {
  icon_reminders = &list;
  priority = its_priority;
}

SceneObject* ActivityIconButton::CreteIconAnim() {
  if (icon_anim_asset.empty() && icon_anim_name.empty()) return nullptr;
  if (icon_anim_asset.empty())
    icon_anim = FindRecursive(Owner(), icon_anim_name);
  else
    icon_anim = UIHudElements::CreateActivityIcon(icon_anim_asset, Owner(), icon_anim_name)[icon_anim_name + "_anim"];
  // Looked up after the body exists, so a path that leads into the new body can be found.
  if (icon_reminders) IconReminder::Setup(Place(Owner())[icon_reminder], priority, *icon_reminders);
  return icon_anim.Get();
}

}  // namespace game
