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
  pass.Function(
      "move_to_backyard", {},
      Remark("Украшения сезона переезжают на задний двор.\nКоснитесь их, чтобы выбрать другие!", "UIIdleHud"));
  return pass;
}

}  // namespace game::content
