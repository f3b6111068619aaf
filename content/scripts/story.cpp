#include "content/scripts/modules.h"
#include "records/progression/stock_enums.h"
#include "records/progression/tutorials_enums.h"
#include "records/save/tracking_enums.h"

namespace game::content {

using namespace vexa;

namespace {

const Var speech("speech"), target("target"), arg("arg"), words("words");

Expr ChildOf(const Expr& parent, const char* path) {
  return CallOn(parent, "UIWindow.GetChild", path);
}

// The cat speaks for as long as the block lasts.
Body Speak(const Expr& says, const Body& meanwhile, bool narrow = false, bool below = false) {
  constexpr auto AVATAR = EnumTutorialBubbleAvatar::Rire;
  Body body = {Set(speech, Call("TutorialShowBubble", Call("LT", says), below, AVATAR, narrow)),
               Defer({Call("TutorialCloseBubble", speech)})};
  body.insert(body.end(), meanwhile.begin(), meanwhile.end());
  return body;
}

Stmt UntilTapped() {
  return Call("TutorialWaitBubbleClick", Nil, speech);
}

Stmt WhileOpen(const std::vector<const char*>& windows) {
  constexpr int SECONDS = 6;
  Body until_gone;
  for (const char* window : windows) until_gone.push_back(Call("UIAwaitGone", window));
  return Paral({UntilTapped(), Call("Wait", SECONDS), Seq(until_gone)});
}

// Leaves the right side of the screen free.
Body ShortRemark(const char* says, const char* about) {
  return Speak(says, {Call("TutorialHideMask", speech), WhileOpen({about})}, true);
}

Stmt PointAt(const char* window_name, const char* path, const char* says) {
  return Call("point_at", ChildOf(Call("UIAwait", window_name), path), says);
}

Stmt OnceRun(const char* tutorial) {
  return If(!Call("TutorialIsComplete", RecordId(tutorial)), {Call("TutorialRun", RecordId(tutorial))});
}

// The hand belongs to the guide, which lies over every bubble.
Body TapOnTheCode() {
  const Var guide("guide"), hand("hand");
  return {Set(guide, Call("UIAwait", "UIAccountTransferGuide")),
          Set(hand, Call("VFXCreate", "ui/tutorial/tapping_hand", guide)),
          Defer({Call("VFXRemove", hand)}),
          SetMember(hand, "VFX.manual", true),
          SetMember(hand, "Component.position", Member(ChildOf(guide, "plate_04_anchor"), "Component.position")),
          Call("Wait", 4)};
}

// AddTaskActions adds what sets a task up; each function gets the argument of the task's action.
void AddTaskActions(Module& story) {
  story.Function("decorate", {arg},
                 {Call("UIOpen", "UIDecorSelection", arg), Call("UIAwait", "UIDecorSelection"),
                  OnceRun("@tutorials/story/decor")});
  story.Function("wardrobe", {arg}, {Call("UIOpen", "UIShop", arg)});
  story.Function("pet_name", {arg}, {Call("UIOpen", "UIPet")});
  story.Function("tutorial", {arg}, {Call("TutorialRun", arg)});
  story.Function("to_be_continued", {arg}, {Call("UIOpen", "UIQuestToBeContinued", arg)});
}

void AddFirstLessons(Module& story) {
  story.Function("point_at", {target, words}, PointAtTarget());
  story.Function("stars", {},
                 {Call("AnalyticsSetAppScreen", EnumScreenFunnel::IdleTutorialQuest),
                  PointAt("UIIdleHud", "ui_safe_area/play_btn_anchor/play_btn_anim/play_btn",
                          "За дела платят звёздами, а звёзды дают за уровни.\nСыграем?"),
                  Call("AnalyticsSetAppScreen", EnumScreenFunnel::Idle)});
  story.Function("has_first_star", {},
                 {Return(Call("IsQuestActive", RecordId("@quest/01/intro/0010_crates")) &&
                         Call("TutorialGetStockCount", EnumStock::M3_STAR) > 0 && Call("UIIsOpen", "UIQuestMarker"))});
  story.Function("task", {},
                 {PointAt("UIQuestMarker", "quest_mark_anim/quest_mark_btn",
                          "Есть звезда! Коснитесь метки,\nчтобы взяться за дело.")});
  story.Function("decor", {}, ShortRemark("Примерьте все три и оставьте тот, что по душе.", "UIDecorSelection"));
  story.Function("redecorate", {},
                 Remark("Передумаете — нажмите на диван и подержите.\nТак можно поменять любую мебель.", "UIIdleHud"));
  story.Function("transfer_hint", {}, TapOnTheCode());

  // The lesson about the book is a task as well. Whoever starts it from the book, behind which the house's buttons come
  // back now, knows the way already.
  const Body about_the_book =  // a tap anywhere goes on to the postmaster's, also one on the task's own button
      Speak("Каждое дело приближает сундук. А закладки справа\nведут к находкам и знакомым.",
            {Call("TutorialHideMask", speech), Call("TutorialM3SetTapToContinueState", speech, true),
             WhileOpen({"UIQuestList"})},
            false, true);
  story.Function("book", {},
                 {If(Call("AnimIsTag", Call("UIAwait", "UIIdleHud"), "opening"), {Return()}),
                  PointAt("UIIdleHud", "ui_safe_area/book_btn_anchor/book_btn_anim/book_btn_img",
                          "Все дела записаны в книге. Откройте её!"),
                  Paral({Call("UIAwait", "UIQuestList"), Seq({Call("TutorialBlockInputTemp"), Call("Wait", 0.4),
                                                              Call("UIOpen", "UIQuestList"), Call("suspend")})}),
                  Seq(about_the_book), Call("UIClose", "UIQuestList")});
}

}  // namespace

// PointAtTarget dims all but the target, and a hand points at it. A tap on the bubble ends the lesson as well. An icon
// for which the house has no room isn't pointed at.
Body PointAtTarget() {
  const Var hand("hand");
  const Body follow = {SetMember(hand, "Component.position", Member(target, "Component.position")), Call("Wait", 0.02)};
  const Body point =
      Speak(words,
            {Call("TutorialUIMakeFocusTemp", speech, target),
             Set(hand, Call("VFXCreate", "ui/tutorial/tapping_hand", speech)), Defer({Call("VFXRemove", hand)}),
             SetMember(hand, "VFX.manual", true),
             Paral({Call("UIWaitButtonsClick", List({target})), UntilTapped(), Call("UIAwait", "UIQuestList"),
                    Call("UIAwaitGone", "UIIdleHud"), While(target != Nil, follow)})},
            false, true);
  return {If(target != Nil, point)};
}

Stmt LookAt(const char* thing) {
  const Var found("found");
  return Seq({Set(found, Call("TutorialFindChild", thing)), If(found != Nil, {Call("TutorialFocusOn", found)})});
}

Body Remark(const char* says, const std::vector<const char*>& about, bool below, int shorter_by) {
  // Nothing is dimmed but what lies right behind the bubble.
  const Expr middle = Member(ChildOf(speech, "background"), "Component.position");
  Body meanwhile{Call("TutorialShowFocus", speech, "shade", middle), WhileOpen(about)};
  if (shorter_by) meanwhile.insert(meanwhile.begin(), Call("TutorialBubbleExpand", speech, -shorter_by));
  const bool in_house = std::string_view(about.front()) == "UIIdleHud";  // whose counters are at the top
  return Speak(says, meanwhile, false, below || in_house);
}
Body Remark(const char* says, const char* about, bool below) {
  return Remark(says, std::vector{about}, below);
}

Module StoryScripts() {
  Module story("story");
  AddTaskActions(story);
  AddFirstLessons(story);
  return story;
}

}  // namespace game::content
