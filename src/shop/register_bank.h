// Names the bank, the windows of purchases and their parts, for layouts and records.
#pragma once

namespace game {

void RegisterBank();

}  // namespace game
