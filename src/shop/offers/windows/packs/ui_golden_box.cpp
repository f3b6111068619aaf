#include "shop/offers/windows/packs/ui_golden_box.h"

#include "common/l.h"
#include "core/text/format.h"
#include "engine/base/numbers.h"
#include "shop/offers/kinds/golden_box.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

namespace {

constexpr float kCountTime = 0.5f;
const std::string kBoxPanel = "pivot_anchor/pivot_anim/",
                  kBoxCounter = kBoxPanel + "coin_counter_anchor/coin_counter_anim",
                  kBoxBar = kBoxPanel + "progressbar_anchor/progressbar_anim/progressbar/";

}  // namespace

void UIGoldenBox::Fill() {
  box = &OfferAs<IGoldenBox>();
  MakeCloseButton(kBoxPanel + "close_btn");
  ChildText(kBoxPanel + "title/text", L::T("Золотой резерв!"));
  const std::int64_t coins = packs.front()->GetHardCurrencyAmount();
  GetChild(kBoxCounter).SetActive(coins > 0);
  ChildText(kBoxCounter + "/plate/text_counter", UIExtensions::FmtCoins(coins));
  ChildText(kBoxPanel + "text", GetMessage());
  SetupButton();
  SetupTimer(GetChild(kBoxPanel + "time_counter/text"));
  if (!row->is_full) SetupBar();
}

std::string UIGoldenBox::GetMessage() const {
  if (box->total_points() >= box->points_max()) return L::T("Прекрасная работа! Вы можете купить копилку!");
  return box->total_points() < box->unlock_points()
             ? L::T("Прекрасная работа! Продолжайте копить монеты!")
             : L::T("Прекрасная работа! Вы можете купить копилку или продолжить копить монеты!");
}

void UIGoldenBox::SetupButton() {
  SceneObject& button = GetChild(kBoxPanel + "green_btn_anchor/green_btn");
  const OfferPtr& pack = packs.front();
  if (box->total_points() >= box->unlock_points())
    return SetupBuyButton(button, *pack, [this, pack] { BuyIfStoreAnswers(pack); });
  UIExtensions::ChildText(&button, L::T("Ok"));
  MakeButton(
      button, [this] { CloseSelf(); }, false);
}

// The bar

void UIGoldenBox::SetupBar() {
  bar = &LinearSmoothProgressBar::Setup(GetChild(kBoxBar + "progressbar"));
  bar->SetProgress(float(box->shown_points()) / float(box->points_max()), false);

  SceneObject& mark = GetChild(kBoxBar + "mark");
  const Rect area = GetChild<RectTransform>(kBoxBar + "progressbar/sliding_area").LocalRect();
  UIExtensions::SetX(mark, area.x + area.width * float(box->unlock_points()) / float(box->points_max()));
  ShowPoints(box->shown_points());
  StartRoutine(CountUp());
}

void UIGoldenBox::ShowMark(SceneObject& icon, std::int64_t goal, std::int64_t points) {
  UIExtensions::ChildText(icon, "text", UIExtensions::FmtCoins(goal));
  game::GetChild(icon, "text").SetActive(points < goal);
  game::GetChild(icon, "mark").SetActive(points >= goal);
}

void UIGoldenBox::ShowPoints(std::int64_t points) {
  ChildText(kBoxCounter + "/plate/text_counter", UIExtensions::FmtCoins(points));
  ShowMark(GetChild(kBoxBar + "mark/icon2"), box->unlock_points(), points);
  ShowMark(GetChild(kBoxBar + "icon3"), box->points_max(), points);
}

Task<void> UIGoldenBox::CountUp() {
  while (anims->helper->IsPlayingAnything()) co_await NextFrame{};
  co_await Seconds{0.5f};
  const std::int64_t shown = box->shown_points(), now = box->total_points();
  bar->SetProgress(float(now) / float(box->points_max()), true, kCountTime);
  UIExtensions::AnimateNumber(*this, kCountTime, float(shown), float(now),
                              [this](float points) { ShowPoints(ToInt64(points)); });
  box->SetShownPoints(now);  // the next time it counts from here
}

}  // namespace game
