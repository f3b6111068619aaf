// The base of the battle pass's windows.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class IBattlePass;
struct ProtoBattlePass;

class UIBattlePassBase : public UIWindowBase {  // stub: what they share
 public:
  const ProtoBattlePass* conf = nullptr;
  IBattlePass* battle_pass = nullptr;
};

}  // namespace game
