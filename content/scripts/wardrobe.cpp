#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

namespace {

constexpr int WARDROBE_LEVEL = 9;

// The cat says it, until the player taps.
Body Remark(const char* says) {
  const Var remark("remark");
  return {Set(remark, Call("TutorialShowBubble", Call("LT", says))), Defer({Call("TutorialCloseBubble", remark)}),
          Call("Check", remark != Nil), Call("TutorialM3SetTapToContinueState", remark, true),
          Call("TutorialWaitBubbleClick", Nil, remark)};
}

}  // namespace

// WardrobeScripts says when the wardrobe opens, and what the player is told of it.
Module WardrobeScripts() {
  Module wardrobe("world/wardrobe");
  wardrobe.Function("is_open", {}, {Return(Call("PlayerInfoGetCurrentM3Level") >= WARDROBE_LEVEL)});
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
