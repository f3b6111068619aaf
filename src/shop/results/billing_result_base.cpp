/*
 * Holds what the result windows share: closing the bank behind them, telling whoever asked for the
 * purchase, and filling in title, avatar and close button. The outcome is read from request, which
 * must be set before these methods are used.
 */
#include "shop/results/billing_result_base.h"

#include "common/g.h"
#include "common/game_loop.h"
#include "shop/bank/ui_bank.h"
#include "shop/bank/ui_extended_bank.h"
#include "shop/bank/ui_sale_info.h"
#include "shop/billing/billing.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

namespace {

// The callback is dropped when the game begins anew in between, for whoever asked for the purchase is gone.
Task<void> AwaitAdditionalUIClose(Ref<SceneObject> windows, PurchaseFlowCallback callback, SettledItems rewards) {
  const GameMode mode = G::self->game_loop->current_mode();
  // At least one frame passes before the first test, so the callback never runs inside OnClose.
  do co_await NextFrame{};
  while (windows && UI::Exists<UIAdditionalBillingResult>());
  if (windows && G::self->game_loop->current_mode() == mode) callback(rewards);
}

}  // namespace

void UIBillingResultBase::OnClose() {
  if (UI::Exists<UIExtendedBank>())
    UI::Close<UIExtendedBank>({.immediately = true});
  else
    UI::Close<UIBank>({.immediately = true, .state_mask = UI::Open});
  UI::Close<UISaleInfo>({.state_mask = UI::Open});
  // The indicator stays while billing still awaits the store.
  if (!G::self->billing->AwaitsStore()) UILongLoadingIndicator::Close();
  // Passes on the rewards of the request, not the rewards field, which may lack a dress shown in a
  // window of its own.
  if (auto callback = BillingGameExtensions::GetPurchaseFlowCompletionCallback(request))
    AwaitAdditionalUIClose(UI::windows_container, std::move(callback), request.GetRewards()).Forget();
  UIWindowBase::OnClose();
}

bool UIBillingResultBase::OnAndroidBack() {
  CloseSelf();
  return true;
}

std::string UIBillingResultBase::ResultTitle() const {
  return BillingConfiguration::GetResultTitle(request.result);
}

void UIBillingResultBase::SetupAvatar(std::string_view character_icon_path, std::string_view texture_render_path) {
  const Place icon = FindPart(character_icon_path);
  // Layouts without the icon are left as they are.
  if (!icon) return;
  icon.Show(request.IsSuccess());
  Part(texture_render_path).Show(request.IsSuccess());
  if (request.IsSuccess()) UIExtensions::SetAvatar(Part(texture_render_path)["pivot"], GetAvatarSpec());
}

void UIBillingResultBase::MakeCloseButton(std::string_view path) {
  Part(path).OnPress([this] { CloseSelf(); });
}

}  // namespace game
