#include "progression/collections/windows/ui_collection_you_win.h"

#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "progression/collections/collections_manager.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "records/progression/stock.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"

namespace game {

void UICollectionYouWin::Open(const ItemAmount& reward, std::function<void()> and_then) {
  if (!G::self->collections->IsEnabled()) {  // the cards wait for their albums
    if (and_then) and_then();
    return;
  }
  const auto init = [reward, and_then](UICollectionYouWin& window) {
    window.reward = reward;
    window.and_then = and_then;
  };
  UI::OpenAsync<UICollectionYouWin>({.init = init}).Forget();
}

void UICollectionYouWin::Start() {
  Part("title/title_blue").Write(L::T("Поздравляем!"));
  Part("bottom_text").Write(L::T("За прохождение этапа"));
  Part("counter_text").Write(Format("x{0}", {reward.amount}));
  const bool is_joker = EnumStock(reward.proto_id) == EnumStock::JOKER;
  Part("card/cards").Show(!is_joker);
  Part("card/jocker").Show(is_joker);
  StartRoutine(HandOverOnceOpened());
}

// OnClose goes on without the cards' window when this one has failed: they are opened at the next start.
void UICollectionYouWin::OnClose() {
  UIWindowBase::OnClose();
  if (const auto next = std::exchange(and_then, nullptr)) next();
}

// HandOverOnceOpened opens the next window instead of OnClose: a restart closes every window, and must not open
// another.
Task<void> UICollectionYouWin::HandOverOnceOpened() {
  do co_await NextFrame{};
  while (anims->helper->IsBusy() || !anims->helper->IsPlaying(UIAppearAnimations::StateOpened));
  SceneObject& icon = CloneTpl(Part("card"));
  icon.SetParent(UI::flight_reward.Get());
  const auto next = std::exchange(and_then, nullptr);
  CloseSelf();
  UICollectionGainCards::Open(reward, &icon, next);
}

}  // namespace game
