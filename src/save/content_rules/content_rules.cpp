#include "save/content_rules/content_rules.h"

#include <utility>

#include "save/content_rules/rules.h"
#include "save/needed_records.h"

namespace game {

std::vector<ContentMistake> FindMistakes(Configs& content) {
  std::vector<ContentMistake> mistakes;
  for (const std::string_view name : NEEDED_RECORDS)
    if (!content.Find<ConfBase>(name))
      mistakes.push_back({std::string(name), "is missing, and the game can't live without it"});
  const Refuse refuse = [&](const ConfBase& record, std::string what) {
    mistakes.push_back({record.strid, std::move(what)});
  };
  for (const auto check : {CheckFieldLimits, CheckBoard, CheckCompetitions, CheckEventFields, CheckLevelGoals,
                           CheckLevels, CheckLiveEvents, CheckMiniEvents, CheckProgression, CheckOffers, CheckSeasons,
                           CheckSettings, CheckShop, CheckStory, CheckUse, CheckWorld})
    check(content, refuse);
  return mistakes;
}

}  // namespace game
