#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

constexpr int BOT_PATIENCE = 120;  // seconds of game time

const Var bot_args("args"), bot_window("window"), bot_name("name"), bot_button("button"), bot_level("level");

Expr Pause(double seconds) {
  return Call("Wait", seconds);
}

// Taps the button until its window has gone: one that is still opening takes no tap.
Body LeaveByButton() {
  return {Set(bot_window, Call("TestWaitUI", bot_name, BOT_PATIENCE)),
          Paral({Call("TestWaitUIGone", bot_name, BOT_PATIENCE),
                 Forever({Pause(0.5), Call("TestTryTap", Call("TestTryFindUIButton", bot_button, bot_window))})})};
}

// Lets the opening pass by itself, and plays when the house lets it.
Body GoToLevel() {
  return {Paral({Call("TestWaitUI", "UIM3LevelDescription", 3 * BOT_PATIENCE),
                 Forever({Pause(0.5), Call("TestSetCutsceneAutoSkip", true),
                          Call("TestTryTap", Call("TestTryFindUIButton", "play_btn", Call("UIFind", "UIIdleHud")))})}),
          Call("leave", "UIM3LevelDescription", "green_btn")};
}

Body FollowHints() {
  return {Set(ui, Call("TestWaitUI", "UIM3", BOT_PATIENCE)),
          Paral({While(!Call("M3UIIsGameOver", ui), {Pause(0.1)}),
                 Forever({Call("TestWaitM3UIHint", ui, BOT_PATIENCE),
                          Call("TestTryMakeTurnByM3UIHint", ui, BOT_PATIENCE)})})};
}

// Earns the rewards of the season one after the other, and sees each unlocked in its window.
Body CompleteSeason() {
  const Expr unlocked = Call("TestBattlePassGetUnlockedRewardsCount");
  const char* const track = "UIBattlePassEaster22";
  return {While(unlocked < Call("TestBattlePassGetRegularRewardsCount"),
                {Set(bot_level, unlocked), Call("TestBattlePassOpenNextReward"),
                 Paral({Call("TestWaitUI", track, BOT_PATIENCE),
                        Forever({Pause(0.5), Call("TestTryTap", Call("TestTryFindUIButton", "battle_pass_anchor/image",
                                                                     Call("UIFind", "UIIdleHud")))})}),
                 Paral({While(unlocked == bot_level, {Pause(0.1)}), Call("Wait", BOT_PATIENCE)}),
                 Call("leave", track, "close_btn")})};
}

Body WinOneLevel() {
  return {Call("leave", "UITitleScreen", "green_btn_anchor/green_btn"),
          Set(bot_level, Call("TestGetCurrentLevel")),
          Call("TestForceM3Seed", 1),
          Call("go_to_level"),
          Call("follow_hints"),
          Call("leave", "UIM3VictorySummary", "continue_btn"),
          Call("TestWaitUIGone", "UIM3", BOT_PATIENCE),
          If(Call("TestGetCurrentLevel") != bot_level + 1, {Call("Throw", "The level does not count as won")}),
          Call("ExtBotLog", "Won level " + ToText(bot_level))};
}

}  // namespace

// What the test bot plays. The argument of win_level, if there is one, says how many times faster than a person.
Module BotScripts() {
  Module bot("bot");
  bot.Function("leave", {bot_name, bot_button}, LeaveByButton());
  bot.Function("go_to_level", {}, GoToLevel());
  bot.Function("follow_hints", {}, FollowHints());
  bot.Function(
      "win_level", {bot_args},
      {If(Count(bot_args) > 0 && At(bot_args, 0) != "", {Call("TestSetTimescale", Call("Atoi", At(bot_args, 0)))}),
       Call("ExtBotAddTask", Lambda({}, WinOneLevel()))});
  bot.Function("complete_season", {}, CompleteSeason());
  bot.Function(
      "start", {bot_args},
      {Call("ExtBotAddTask", Lambda({}, {Call("TestWaitUI", "UITitleScreen"), Call("ExtBotLog", "It starts")}))});
  return bot;
}

}  // namespace game::content
