#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

constexpr int BOT_PATIENCE = 120;  // seconds of game time
constexpr int BOT_LOOKS = 600;     // at the screen, until something has been achieved

const Var bot_args("args"), bot_window("window"), bot_name("name"), bot_button("button"), bot_level("level"),
    bot_levels("levels"), bot_stars("stars"), bot_patience("patience"), bot_memory("memory"),
    bot_free_memory("free_memory");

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

// Habit is a button that the bot presses where the usual ones would lead away from what it wants.
struct Habit {
  const char *window, *button;
};
constexpr Habit HABITS[] = {
    {"UITitleScreen", "green_btn"},     {"UIMessage", "green_btn"},  {"UIM3LevelDescription", "green_btn"},
    {"UIDecorSelection", "select_btn"}, {"UIShop", "buy_btn"},       {"UIPet", "green_btn"},
    {"UIQuestNotEnoughStars", "btn"},   {"UIAddLives", "btn_green"},
};
// USUAL_BUTTONS are those that the bot looks for in any other window, in this order.
constexpr const char* USUAL_BUTTONS[] = {"take_btn", "continue_btn", "close_btn", "green_btn",
                                         "btn",      "btn_details",  "buy_btn"};
// A dialog belongs to no window, and between two chapters the book waits in one that is closing.
constexpr const char* LOOSE_BUTTONS[] = {"skip_btn", "continue_btn"};

Stmt TapIfThere(const Expr& button) {
  return Seq({Set(bot_button, button), If(bot_button != Nil, {Call("TestTryTap", bot_button), Return()})});
}

// LookAndTap takes one look at the screen, and makes one tap or plays one level.
Body LookAndTap() {
  const Expr lesson = Call("UIFind", "UITutorialBubble");
  Body look = {
      Call("TestSetCutsceneAutoSkip", true), Set(ui, Call("UIFind", "UIM3")),
      If(ui != Nil && !Call("M3UIIsGameOver", ui), {Call("follow_hints"), Return()}),
      If(lesson != Nil, {TapIfThere(CallOn(lesson, "UIWindow.GetChild", "tutorial_anchor/tutorial_anim/plate_02"))})};
  for (const auto& [window, button] : HABITS)
    look.push_back(TapIfThere(Call("TestTryFindUIButton", button, Call("UIFind", window))));
  look.push_back(Set(bot_window, Call("TestFindTopUIWithTint")));
  for (const char* usual : USUAL_BUTTONS) look.push_back(TapIfThere(Call("TestTryFindUIButton", usual, bot_window)));
  for (const char* loose : LOOSE_BUTTONS) look.push_back(TapIfThere(Call("SceneObjectFind", loose)));
  look.push_back(If(Call("can_do_task"), {Set(bot_name, "book_btn_img")}, {Set(bot_name, "play_btn")}));
  look.push_back(TapIfThere(Call("TestTryFindUIButton", bot_name, Call("UIFind", "UIIdleHud"))));
  return look;
}

// PlayLevels goes on from wherever the game is: levels for stars, and stars for tasks. Whoever lets the bot begin a new
// game sees the whole story.
Body PlayLevels() {
  const Expr level = Call("TestGetCurrentLevel"), stars = Call("TestGetStarsCount");
  const Body report = {Set(bot_level, level),
                       Set(bot_stars, stars),
                       Set(bot_patience, BOT_LOOKS),
                       SetAll({bot_memory, bot_free_memory}, Call("TestGetMemoryUsage")),
                       Call("ExtBotLog", "Level " + ToText(bot_level) + ", stars: " + ToText(bot_stars) +
                                             ", memory: " + ToText(bot_memory) + " KB"),
                       If(!Call("TestIsStoryAtEnd"), {Call("ExtBotLog", Call("TestGetCurrentCutsceneAlias"))})};
  return {Call("TestWaitUI", "UITitleScreen"), Set(bot_level, 0), Set(bot_stars, 0),
          While(level <= bot_levels || Call("can_do_task") || !Call("UIIsOpen", "UIIdleHud"),
                {Pause(0.5), Call("look_and_tap"), If(level != bot_level || stars != bot_stars, report),
                 Set(bot_patience, bot_patience - 1), If(bot_patience == 0, {Call("Throw", "It does not get on")})})};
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

// BotScripts holds what the test bot plays. The argument of play is the last level that it is to win; that of
// win_level, if there is one, says how many times faster than a person.
Module BotScripts() {
  Module bot("bot");
  bot.Function("leave", {bot_name, bot_button}, LeaveByButton());
  bot.Function("go_to_level", {}, GoToLevel());
  bot.Function("follow_hints", {}, FollowHints());
  bot.Function(
      "win_level", {bot_args},
      {If(Count(bot_args) > 0 && At(bot_args, 0) != "", {Call("TestSetTimescale", Call("Atoi", At(bot_args, 0)))}),
       Call("ExtBotAddTask", Lambda({}, WinOneLevel()))});
  bot.Function("can_do_task", {}, {Return(Call("TestGetStarsCount") > 0 && !Call("TestIsStoryAtEnd"))});
  bot.Function("look_and_tap", {}, LookAndTap());
  bot.Function("play", {bot_args},
               {Set(bot_levels, Call("Atoi", At(bot_args, 0))), Call("ExtBotAddTask", Lambda({}, PlayLevels()))});
  bot.Function("complete_season", {}, CompleteSeason());
  bot.Function(
      "start", {bot_args},
      {Call("ExtBotAddTask", Lambda({}, {Call("TestWaitUI", "UITitleScreen"), Call("ExtBotLog", "It starts")}))});
  return bot;
}

}  // namespace game::content
