#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// What the battle pass asks and teaches.
Module BattlePassScripts() {
  Module pass("battle_pass");
  pass.Function("is_skipped", {}, {Return(false)});
  pass.Function("has_tasks", {}, {Return(Call("SeasonIsActive", RecordId("@season/post_roads")))});
  pass.Function("season", {},
                Remark("Победы на уровнях приносят очки сезона.\nЗаглядывайте сюда за наградами!", "UIIdleHud"));
  pass.Function("ticket", {}, Remark("С Королевской картой вы получите и верхний ряд наград.", ""));

  const Var decor("decor");
  Body move = Remark("Украшения сезона переезжают на задний двор.\nКоснитесь их, чтобы выбрать другие!", "UIIdleHud");
  move.insert(move.begin(), {Set(decor, Call("BattlePassConvertCutsceneDecorToBackyardDecor")),
                             Call("BattlePassChangeBackyardDecor", decor, true)});
  pass.Function("move_to_backyard", {}, move);
  return pass;
}

}  // namespace game::content
