#include "content/scripts/modules.h"
#include "records/progression/stock_enums.h"

namespace game::content {

using namespace vexa;

// The celebration of a won level: every move that is left pays coins and becomes a bomb, and then they all go off.
Module VictoryScripts() {
  const Var spec("spec"), reward("reward"), i("i"), coin("coin"), found("found"), pos("pos"), kind("kind"),
      bombs("bombs"), bomb("bomb"), chan("chan"), base("base"), moves("moves"), counted("counted"), late("late");
  Module victory("m3/victory");
  const Expr least = Member(spec, "M3RewardSimSpec.amount_per_turn_min"),
             most = Member(spec, "M3RewardSimSpec.amount_per_turn_max");

  victory.Function("base_reward", {m3},
                   {Set(spec, Call("M3GetRewardSimSpec", m3)),
                    Return(Member(spec, "M3RewardSimSpec.base_amount") + Call("M3GetMoneyForGoals", m3))});
  victory.Function("draw_reward", {m3},
                   {Set(spec, Call("M3GetRewardSimSpec", m3)), Set(reward, Call("base_reward", m3)),
                    For(i, 0, Call("M3GetTurnsLeft", m3),
                        {Set(reward, reward + Call("Floor", least + Call("Rand") * (most - least + 0.99)))}),
                    Return(reward)});

  // The coins climb the scale of the matches, and then its upper half again and again.
  victory.Function("ring_coin", {ui, coin},
                   {If(coin > 8, {Set(coin, 5 + (coin + 3) % 4)}),
                    Call("m3/effects:play", ui, Expr("sound/match/match_") + ToText(coin))});

  victory.Function("spend_moves", {m3, ui},
                   {Set(coin, 0),
                    While(Call("M3GetTurnsLeft", m3) > 0,
                          {Call("M3DecTurnsLeft", m3), SetAll({found, pos}, Call("M3FindRandomChipReplacePos", m3)),
                           If(found, {Set(kind, Id(M3Chips::hbomb)),
                                      If(Call("M3RandRange", m3, 0, 2) == 0, {Set(kind, Id(M3Chips::vbomb))}),
                                      Call("M3ReplaceAt", m3, pos, Call("M3NewChip", m3, kind)),
                                      Call("m3/effects:pay_coin", ui, pos), Set(coin, coin + 1),
                                      Call("ring_coin", ui, coin), Call("M3WaitFixed", m3, 0, 150)})}),
                    Call("M3WaitIdleState", m3)});

  // The counter goes up at the pace at which the moves' coins arrive. The result shows what it says last, also after a
  // skip.
  victory.Function("count_up", {ui, base, reward, moves},
                   {Defer({Call("M3UISaveReward", ui, reward)}), Call("M3UIWait", 0.35),
                    For(i, 0, moves,
                        {Call("M3UIWait", 0.15),
                         Call("M3UISaveReward", ui, base + Call("Floor", (reward - base) * (i + 1) / moves))})});

  // Chips that fall into place may make new bombs; a few rounds are enough.
  victory.Function(
      "set_off_bombs", {m3},
      {For(i, 0, 4,
           {Set(bombs, Call("M3FindBombs", m3)), If(vexa::Count(bombs) == 0, {Return()}),
            ForEach(bomb, bombs,
                    {If(!Member(bomb, "M3Chip.is_dead"),
                        {Call("M3DamageAt", m3, Member(bomb, "M3ICellObject.pos"), M3DamageType::BOMB_DIRECT),
                         Call("M3WaitFixed", m3, 0, 100)})}),
            Call("M3WaitIdleState", m3)})});

  // Coins that the last bombs burst are the player's as well.
  const Expr late_coins = Call("M3GetMoneyForGoals", m3) - counted;
  const Stmt show_reward = Call("M3UISaveReward", ui, reward + late_coins);
  victory.Function(
      "pay_late_coins", {m3, counted},
      {Set(late, late_coins), If(late > 0, {Call("AnalyticsCorrectRewardBegin"),
                                            Call("InventoryAdd", EnumStock::MONEY, late), Call("AnalyticsCommit")})});
  victory.Function("clear_board", {m3, ui, chan, reward, counted},
                   {BoardTask({Call("spend_moves", m3, ui), Call("set_off_bombs", m3),
                               Call("pay_late_coins", m3, counted), show_reward,
                               CallOn(chan, "M3DamageChannel.AddEvent", M3EventType::DestroyChannel, 0,
                                      Call("M3NewPos", 0, 0), Call("M3NewPos", 0, 0))})});

  // The player has the other coins at once, whatever is skipped.
  victory.Function(
      "celebrate", {m3, ui},
      {Set(reward, Call("draw_reward", m3)), Set(base, Call("base_reward", m3)), Set(moves, Call("M3GetTurnsLeft", m3)),
       Set(counted, Call("M3GetMoneyForGoals", m3)), Call("AnalyticsCorrectRewardBegin"),
       Call("InventoryAdd", EnumStock::MONEY, reward), Call("AnalyticsCommit"),
       Call("M3UIAddTask", ui,
            Lambda({}, {Call("M3UIWait", 1), Call("SoundPlayOnce", "sound/ui/level_win"),
                        Call("M3UIAchievedGoalsWin", ui), Call("M3UIWait", 0.4), Call("UIAwaitGone", "UIM3Win"),
                        Call("M3UIWait", 0.2), Call("M3UIUpdateStateGoalsPanel", ui), Call("M3UISaveReward", ui, base),
                        Call("M3UIOnPlayAnimVictory", ui), Set(chan, New("M3DamageChannel")),
                        Call("clear_board", m3, ui, chan, reward, counted),
                        Paral({Call("M3UIShowAnimTabToContinue", ui),
                               Seq({ParalAll({Call("count_up", ui, base, reward, moves),
                                              Call("M3UIWaitChanEvent", M3EventType::DestroyChannel, chan)}),
                                    show_reward, Call("M3UIWait", 0.5)})}),
                        Call("M3UIFinishWin", ui)}))});
  return victory;
}

}  // namespace game::content
