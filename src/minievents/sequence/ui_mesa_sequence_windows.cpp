/*
 * Fills the small windows of a sequence mini-event from the row that each holds, and handles their
 * buttons. The row, and the mini-event where there is one, must be set before Start, which reads
 * them at once. Most of the logic is in UIMesaAddLives: it buys lives directly when the price is
 * covered, or goes through the bank and returns with what was bought there. Its Update closes the
 * window when lives come back by another way.
 */
#include "minievents/sequence/ui_mesa_sequence_windows.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "shop/shop_windows.h"
#include "ui/rewards/ui_flight_reward.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char *LIVES_PANEL = "pivot_anchor/pivot_anim", *FINISH_PANEL = "plate_anchor/plate_anim",
                     *CONTINUE = "continue_btn_anchor/continue_btn_anim/continue_btn";
constexpr int COMPLETE_PICTURE = 7;  // of those that show the way, the last

// The avatar's maker has no default, so a row has to set it before its window starts.
void ShowAvatar(UIWindowBase& window, const MesaSequenceAvatar& avatar) {
  UIExtensions::SetAvatar(window.Part(avatar.pivot), avatar.make(avatar.clip));
}

}  // namespace

UIAvatarSpec VerazAvatar(const std::string& clip) {
  return UIAvatarSpec::Veraz(clip);
}

void UIMesaAddLives::Start() {
  const MesaGameplayM3Sequence& gameplay = *mesa->m3_gameplay;
  // The price is read once, so the label, the inventory check and the check after the bank all use
  // the same amount.
  skip_cost = gameplay.GetCooldownSkipCost();
  const Place panel = Part(LIVES_PANEL);
  panel["title/text"].Write(L::T("Попробуйте еще раз!"));
  panel["bottom_text"].Write(L::T(row->message));
  panel["btn_green"].Hide();
  panel["close_btn"].OnPress([this] { CloseSelf(); });
  auto& timer = panel["top_text"]->GetOrAdd<TimerView>();
  // The row's text stands on the first line, and the pattern puts the remaining time on the
  // second.
  timer.fmt_pattern = L::T(row->timer) + "\n{0}";
  timer.Init([&gameplay] { return gameplay.GetCooldownLeft(); });
  panel["top_text"].Show(gameplay.LivesComeBackInTime());
  panel["btn_buy_green"].OnPress([this] { PurchaseLives(); });
  panel["btn_buy_green/image/txt_counter"].Write(Format("{0:N0}", {skip_cost.amount}));
  ShowAvatar(*this, row->avatar);
}

void UIMesaAddLives::Update() {
  // The window stays while the mini-event is active and has no lives. Clearing the flag keeps
  // later frames from closing it again.
  if (!monitor_lives || (mesa->IsActive() && mesa->m3_gameplay->GetLivesCurrent() <= 0)) return;
  monitor_lives = false;
  CloseSelf();
}

bool UIMesaAddLives::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMesaAddLives::PurchaseLives() {
  if (!mesa->hub.inventory.Has(skip_cost)) return OpenBank();
  // Cleared before the purchase, so that Update does not also react to the new lives and close the
  // window a second time.
  monitor_lives = false;
  mesa->gameplay->PurchaseLives();
  CloseSelf();
}

void UIMesaAddLives::OpenBank() {
  // The bank can outlast this window, so the callback holds a checked reference instead of a bare
  // pointer. For a row without buys_after_bank the player has to press the button again.
  const auto on_success = [window = Ref(this)](const SettledItems& items) {
    if (window && window->row->buys_after_bank) window->CompleteLivesPurchase(items);
  };
  OpenBankOver(*this, on_success);
}

void UIMesaAddLives::CompleteLivesPurchase(const SettledItems& items) {
  // Items add up over several purchases. If the price is 900 and the first purchase brings the
  // balance to 500, the window waits; when a second brings it to 1000, the items of both are shown
  // and the lives are bought.
  purchases.insert(purchases.end(), items.begin(), items.end());
  if (!mesa->hub.inventory.Has(skip_cost)) return;
  if (!purchases.empty()) UIFlightReward::Show(purchases);
  PurchaseLives();
}

void UIMesaLivesRestored::Start() {
  const Place panel = Part(LIVES_PANEL);
  panel["title/text"].Write(L::T(row->title));
  for (const char* part : {"top_text", "btn_buy_green"}) panel[part].Hide();
  panel["close_btn"].OnPress([this] { CloseSelf(); });
  panel["bottom_text"].Write(L::T(row->message));
  const Place button = panel["btn_green"];
  button.Show();
  button["image/txt"].Write(L::T("Хорошо"));
  button.OnPress([this] {
    CloseSelf();
    mesa->ui->ShowMainUI();
  });
  ShowAvatar(*this, row->avatar);
}

void UIMesaLivesRestored::Update() {
  if (!mesa->IsActive()) CloseSelf();
}

bool UIMesaLivesRestored::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMesaSequenceFinish::Start() {
  const Place panel = Part(FINISH_PANEL);
  panel["title/text"].Write(L::T(row->title));
  panel["illustration_happy"].Show(success);
  panel["illustration_sad"].Show(!success);
  // Without a caption in the row, the text already in the layout stays.
  if (!row->sad_caption.empty()) panel["illustration_sad/text"].Write(L::T(row->sad_caption));
  panel["bottom_message_container/text_enter"].Write(L::T(success ? row->won : row->lost));
  panel["green_btn/image/text"].Write(L::T("Хорошо"));
  for (const char* button : {"close_btn", "green_btn"}) panel[button].OnPress([this] { CloseSelf(); });
}

bool UIMesaSequenceFinish::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMesaSequenceComplete::Start() {
  Part("title").Write(L::T("Поздравляем!"));
  Part("bottom_text").Write(L::T(row->message));
  ShowAvatar(*this, row->avatar);
  Part(CONTINUE).OnPress([this] { CloseSelf(); });
  Part(CONTINUE + std::string("/image/text")).Write(L::T("Нажмите для продолжения"));
  const Place pictures = Part("reward_icons");
  // All pictures are hidden first, so that just one remains. It is taken by index 7, so the layout
  // needs at least eight children in this order.
  SetActiveAllChildren(pictures, false);
  const Place last = pictures->Child(COMPLETE_PICTURE);
  last.Show();
  last["face"].Draw(row->picture);
}

bool UIMesaSequenceComplete::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMesaSequenceGuide::Start() {
  // Set before the base Start, so the path to the button inside the panel is in place when that
  // runs.
  continue_path = std::string(LIVES_PANEL) + "/" + CONTINUE;
  UIGuide::Start();
}

}  // namespace game
