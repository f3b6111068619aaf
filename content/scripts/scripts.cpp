#include "content/scripts/scripts.h"

#include <set>

#include "content/scripts/modules.h"
#include "content/scripts/pieces/pieces.h"
#include "engine/base/error.h"

namespace game::content {

namespace {

std::vector<vexa::Module> BoardScriptsWith(vexa::Module effects) {
  std::vector<vexa::Module> modules = ObstacleScripts();
  for (vexa::Module module : {BombScripts(), ComboScripts(), BoosterScripts()}) modules.push_back(std::move(module));
  modules.push_back(std::move(effects));
  return modules;
}

}  // namespace

std::vector<vexa::Module> BoardScripts() {
  return BoardScriptsWith(EffectScripts(false));
}

std::vector<vexa::Module> Scripts() {
  std::vector<vexa::Module> modules = BoardScriptsWith(EffectScripts(true));
  for (vexa::Module module : {
           BotScripts(),     RuleScripts(),        FieldScripts(),     pieces::Looks(),    pieces::Lessons(),
           VictoryScripts(), WindowScripts(),      TutorialScripts(),  StoryScripts(),     WardrobeScripts(),
           AdsScripts(),     CompetitionScripts(), QuestScripts(),     LiveEventScripts(), EventFieldScripts(),
           SurveyScripts(),  BattlePassScripts(),  MiniEventScripts(), OfferScripts(),
       })
    modules.push_back(std::move(module));
  for (const auto& family : {pieces::Givers(), pieces::Choosers(), pieces::Movers(), pieces::Linked()})
    modules.insert(modules.end(), family.begin(), family.end());
  return modules;
}

std::string PackScripts(const BaseScope& symbols) {
  return vexa::Pack(Scripts(), symbols);
}

ConfVEXA ScriptReference(std::string_view name) {
  static const auto names = [] {
    std::set<std::string, std::less<>> all;
    for (const vexa::Module& module : Scripts())
      for (const vexa::Module::Func& function : module.functions) all.insert(module.name + ":" + function.name);
    return all;
  }();
  if (!names.contains(name)) throw Error("No script function " + std::string(name));
  const std::size_t colon = name.find(':');
  return vexa::Reference(name.substr(0, colon), name.substr(colon + 1));
}

}  // namespace game::content
