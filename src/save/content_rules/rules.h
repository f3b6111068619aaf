// The rules by feature. Each goes through the records of its feature and refuses those that break one.
#pragma once

#include <functional>
#include <string>

#include "save/configs.h"

namespace game {

using Refuse = std::function<void(const ConfBase& record, std::string what)>;

void CheckFieldLimits(Configs& content, const Refuse& refuse);  // those of the schemas
void CheckLevels(Configs& content, const Refuse& refuse);
void CheckSettings(Configs& content, const Refuse& refuse);
void CheckStory(Configs& content, const Refuse& refuse);

}  // namespace game
