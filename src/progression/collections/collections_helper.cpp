/*
 * The collections ask for the screen just to run their introductory tutorial, and they do so until
 * it is complete.
 */
#include "progression/collections/collections_helper.h"

#include "common/g.h"
#include "progression/collections/collections_manager.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "world/idle/activities/script_game_activity.h"

namespace game {

bool UICollectionsHelper::CheckFullscreenDialog() {
  // The order counts: IsEnabled may start a download, so it is not asked while a dialog may not
  // come.
  return FullscreenDialogMayCome() && G::self->collections->IsEnabled() && CheckIntroTutorial(*G::self->collections);
}

bool UICollectionsHelper::CheckIntroTutorial(const CollectionsManager& manager) {
  const auto* const lesson = G::self->conf->Find<ProtoTutorial>(manager.conf.tutorial);
  Tutorial& tutorial = *G::self->tutorial;
  // Without a tutorial in the configuration there is nothing to show, and other dialogs may come.
  if (!lesson || tutorial.GetTutorialState(lesson->id) == EnumTutorialState::Complete) return false;
  CollectionsManager::ReportStep(CollectionsManager::Step::TutorialStarted);
  tutorial.RunTutorial(
      *lesson, {.on_complete = [] { CollectionsManager::ReportStep(CollectionsManager::Step::TutorialCompleted); }});
  return true;
}

}  // namespace game
