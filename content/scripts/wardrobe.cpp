#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

constexpr int WARDROBE_LEVEL = 9;
constexpr int DRESSES_LEVEL = 22;  // from here on, dresses can be won

// The cat says it, until the player taps.
Body Remark(const char* says) {
  const Var remark("remark");
  return {Set(remark, Call("TutorialShowBubble", Call("LT", says))), Defer({Call("TutorialCloseBubble", remark)}),
          Call("Check", remark != Nil), Call("TutorialM3SetTapToContinueState", remark, true),
          Call("TutorialWaitBubbleClick", Nil, remark)};
}

}  // namespace

// WardrobeScripts says when the wardrobe opens, and what the player is told of it. The tip waits until Marta has opened
// her suitcase in the kitchen: before that, the story has her in the dress that she came in. Whoever leaves the story
// alone gets the tip when dresses can be won.
Module WardrobeScripts() {
  Module wardrobe("world/wardrobe");
  wardrobe.Function("is_open", {}, {Return(Call("PlayerInfoGetCurrentM3Level") >= WARDROBE_LEVEL)});
  wardrobe.Function("may_be_introduced", {},
                    {Return(Call("IsQuestComplete", RecordId("@quest/02/kitchen/0030_dress")) ||
                            Call("PlayerInfoGetCurrentM3Level") >= DRESSES_LEVEL)});
  wardrobe.Function(
      "introduce", {},
      {LookAt("characters_rire"),
       Seq(Remark("У Марты есть и другие наряды!\nНажмите на неё и подержите, чтобы переодеть.", "UIIdleHud")),
       If(Call("UIIsOpen", "UIQuestMarker"),  // else the next task's mark may lie below a button
          {Call("TutorialFocusOnMarker", Call("UIAwait", "UIQuestMarker"))})});
  wardrobe.Function("pick_first", {}, Remark("Сначала выберите наряд."));
  return wardrobe;
}

}  // namespace game::content
