/*
 * Shows how full a golden box is and offers its pack for sale once enough points have gathered.
 * Fill runs first and sets the box pointer that every other method reads. The message and the
 * button are chosen from the total points, while the bar starts from the points the player was
 * last shown. CountUp then moves the bar and the numbers to the real total and stores it as shown.
 */
#include "shop/offers/windows/packs/ui_golden_box.h"

#include <algorithm>

#include "common/l.h"
#include "engine/base/numbers.h"
#include "shop/offers/kinds/golden_box.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

namespace {

constexpr float COUNT_TIME = 0.5f;
const std::string BOX_PANEL = "pivot_anchor/pivot_anim/",
                  BOX_COUNTER = BOX_PANEL + "coin_counter_anchor/coin_counter_anim",
                  BOX_BAR = BOX_PANEL + "progressbar_anchor/progressbar_anim/progressbar/";

}  // namespace

void UIGoldenBox::Fill() {
  box = &OfferAs<IGoldenBox>();
  MakeCloseButton(BOX_PANEL + "close_btn");
  Part(BOX_PANEL + "title/text").Write(L::T("Золотой резерв!"));
  const std::int64_t coins = packs.front()->GetCoins();
  Part(BOX_COUNTER).Show(coins > 0);
  Part(BOX_COUNTER + "/plate/text_counter").Write(UIExtensions::FmtCoins(coins));
  Part(BOX_PANEL + "text").Write(GetMessage());
  SetupButton();
  SetupTimer(Part(BOX_PANEL + "time_counter/text"));
  // The row must be set before Fill, since it is read here without a check. The bar comes last
  // because ShowPoints overwrites the pack's coins in the counter with the points last shown.
  if (!row->is_full) SetupBar();
}

std::string UIGoldenBox::GetMessage() const {
  // A full box has also passed the unlock mark, so this case is tested first. With an unlock at
  // 600 and a maximum of 1000, 599 points say to keep saving, 600 to 999 offer both choices, and
  // 1000 only the purchase.
  if (box->total_points() >= box->points_max()) return L::T("Прекрасная работа! Вы можете купить копилку!");
  return box->total_points() < box->unlock_points()
             ? L::T("Прекрасная работа! Продолжайте копить монеты!")
             : L::T("Прекрасная работа! Вы можете купить копилку или продолжить копить монеты!");
}

void UIGoldenBox::SetupButton() {
  const Place button = Part(BOX_PANEL + "green_btn_anchor/green_btn");
  const OfferPtr& pack = packs.front();
  // Below the unlock mark the same button merely closes the window. The lambda captures its own
  // copy of the OfferPtr, not a reference into packs.
  if (box->total_points() >= box->unlock_points())
    return SetupBuyButton(button, *pack, [this, pack] { BuyIfStoreAnswers(pack); });
  button.WriteInside(L::T("Ok"));
  button.OnQuietPress([this] { CloseSelf(); });
}

// The bar

void UIGoldenBox::SetupBar() {
  bar = &LinearSmoothProgressBar::Setup(Part(BOX_BAR + "progressbar"));
  // Both sides are cast before dividing, as whole numbers would give 0 until the box is full.
  bar->SetProgress(float(box->shown_points()) / float(box->points_max()), false);

  const Place mark = Part(BOX_BAR + "mark");
  const Rect area = Part(BOX_BAR + "progressbar/sliding_area").As<RectTransform>().LocalRect();
  // The unlock share is mapped onto the sliding area: from x = -200 with a width of 400, 600 of
  // 1000 points land at -200 + 240 = 40.
  const float at = area.x + area.width * float(box->unlock_points()) / float(box->points_max());
  UIExtensions::SetX(mark, at);
  // Near the end its number steps aside for that of the full box.
  const float room = Part(BOX_BAR + "icon3")->transform.LocalPosition().x - at;
  // With 50 units of room and a plate 80 wide the icon moves 30 to the left; with 120 of room the
  // minimum holds it at 0.
  UIExtensions::SetX(mark["icon2"], std::min(room - mark["icon2/plate"].As<RectTransform>().Size().x, 0.0f));
  mark.Show(box->unlock_points() < box->points_max());
  ShowPoints(box->shown_points());
  StartRoutine(CountUp());
}

// Number and tick exclude each other, and points equal to the goal already count as reached.
void UIGoldenBox::ShowMark(Place icon, std::int64_t goal, std::int64_t points) {
  icon["text"].Write(UIExtensions::FmtCoins(goal));
  icon["text"].Show(points < goal);
  icon["mark"].Show(points >= goal);
}

void UIGoldenBox::ShowPoints(std::int64_t points) {
  Part(BOX_COUNTER + "/plate/text_counter").Write(UIExtensions::FmtCoins(points));
  ShowMark(Part(BOX_BAR + "mark/icon2"), box->unlock_points(), points);
  ShowMark(Part(BOX_BAR + "icon3"), box->points_max(), points);
}

Task<void> UIGoldenBox::CountUp() {
  while (anims->helper->IsPlayingAnything()) co_await NextFrame{};
  co_await Seconds{0.5f};
  const std::int64_t shown = box->shown_points(), now = box->total_points();
  bar->SetProgress(float(now) / float(box->points_max()), true, COUNT_TIME);
  // Each step goes through ShowPoints, so a mark turns into a tick just as the count passes its
  // goal.
  UIExtensions::AnimateNumber(*this, COUNT_TIME, float(shown), float(now),
                              [this](float points) { ShowPoints(ToInt64(points)); });
  box->SetShownPoints(now);  // the next time it counts from here
}

}  // namespace game
