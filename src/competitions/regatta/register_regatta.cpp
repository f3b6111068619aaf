#include "competitions/regatta/register_regatta.h"

#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_guide.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "competitions/regatta/windows/ui_regatta_sync_spinner.h"
#include "engine/scene/component_class.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterRegatta() {
  ComponentClass::Register<UIRegattaBehaviour>();
  ComponentClass::Register<UIRegattaBoatBehaviour>();
  ComponentClass::Register<UIRegattaPlayerWidget>();
  ComponentClass::Register<UIRegattaRewardBubble>();
  ComponentClass::Register<UIRegattaStageVariants>();
  WindowClass::Register<UIRegatta>();
  WindowClass::Register<UIRegattaGuide>();
  WindowClass::Register<UIRegattaStartRound>();
  WindowClass::Register<UIRegattaSyncSpinner>();
}

}  // namespace game
