/*
 * Lists states for windows and indicators that are opened straight from code. AddShownWindow wraps
 * a function that opens one: the player comes home, the function runs, and a short step lets the
 * window appear. OpenShape serves shared windows that have no class name of their own to open them
 * by, and registers one first. Whatever has to be seen must still be there after that short step,
 * which is why the waits below last longer than it.
 */
#include "net/content/dlc_dependencies.h"
#include "progression/lives/ui_lives_reward.h"
#include "progression/rewards/ui_samsung_install_reward.h"
#include "progression/ui_pet.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "shop/ui_money_reward.h"
#include "testing/game/played_game.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_hint_core_loop.h"
#include "ui/loading/loading_tasks.h"
#include "ui/loading/ui_loading_blackout.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/rewards/ui_gift_box.h"
#include "ui/windows/ui_metadata_bundle.h"
#include "world/wardrobe/clothes_reward.h"

namespace game {
namespace {

// AddShownWindow is for windows that no tap in the house leads to.
void AddShownWindow(Visits& visits, std::string name, std::string about, std::function<void()> open) {
  // The function is moved into the lead and runs when the visit is played, so it may use G::self,
  // which the listing itself must not count on.
  const auto lead = [open = std::move(open)](PlayedGame& game) {
    game.ComeHome();
    open();
    game.Step(0.6f);
  };
  visits.push_back({.name = std::move(name),
                    .about = std::move(about),
                    .level = 6,
                    .stock = {{EnumStock::MONEY, 1250}},
                    .knows_everything = true,
                    .lead = lead});
}

// A shape that features derive their windows from, by itself.
template <class T>
void OpenShape(const char* name, const char* layout, UI::UIWindowInitializer<T> init) {
  // The layout and the class are registered under the name before Named asks for it. The emplace
  // leaves an entry that is already there as it is, so each shape needs a name of its own.
  UIMetadataBundle::Type2Meta().emplace(name, UIMeta{.prefab = layout, .has_background_tint_ = true});
  WindowClass::Register<T>(name);
  UI::OpenAsync<T>(WindowClass::Named(name), {.init = std::move(init)}).Forget();
}

// The indicator stays for 20 seconds while the lead steps for 0.6, so the visit ends with it on
// the screen. A coroutine is needed because the lead must go on meanwhile.
Task<void> WaitLong() {
  co_await UILongLoadingIndicator::Show(true);
  co_await Seconds(20);
  UILongLoadingIndicator::Close();
}

}  // namespace

void AddWidgetVisits(Visits& visits) {
  AddShownWindow(visits, "gift_box", "a box that opens on a tap", [] {
    OpenShape<UIGiftBox>("GiftBox", "kit/gift_box", [](UIGiftBox& box) {
      box.rewards = {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 1000),
                     IInventory::MakeItem(std::uint32_t(EnumStock::M3_STAR), 2)};
    });
  });
  AddShownWindow(visits, "dress_reward", "a dress was won", [] {
    // The window is given a pointer to the dress, not a copy, so the record must outlive it.
    const auto& dress = G::self->conf->Get<ProtoDress>("@item/dress/rire/festive");
    OpenShape<UIClothesReward>("DressReward", "ui/event/_shared/reward_screen",
                               [&dress](UIClothesReward& window) { window.dress_proto = &dress; });
  });
  AddShownWindow(visits, "core_loop", "the help on levels, stars and tasks",
                 [] { UI::OpenAsync<UIHintCoreLoop>().Forget(); });
  AddShownWindow(visits, "pet_name", "the pet is given a name", [] { UI::OpenAsync<UIPet>().Forget(); });
  AddShownWindow(visits, "long_wait", "the indicator of a long wait", [] { WaitLong().Forget(); });
  AddShownWindow(visits, "download_prompt", "a chapter is not downloaded",
                 [] { G::self->dlc_dependencies->PromptDownload(nullptr); });
  AddShownWindow(visits, "blackout", "the screen goes black while the scene changes", [] {
    // The end is worked out once, when the closure is made: at an engine time of 10 the task works
    // until 13. The lead's 0.6 falls well within that, so the blackout is still there.
    const auto is_working = [end = G::GetEngineTime() + 3] { return G::GetEngineTime() < end; };
    // The task has nothing to do, hence the empty function; is_working alone decides how long the
    // blackout stays.
    G::self->loader->Submit(std::make_shared<LoadingTaskWithUIAsync>(
        WindowClass::Of<UILoadingBlackout>(), [] {}, is_working));
  });
  AddShownWindow(visits, "coins_reward", "coins count into their counter", [] {
    UI::OpenAsync<UIMoneyReward>({.init = [](UIMoneyReward& window) { window.Init(250); }}).Forget();
  });
  AddShownWindow(visits, "lives_reward", "three lives were given", [] {
    // The init sets the number before the window is shown; the player's own lives are not touched
    // here.
    UI::OpenAsync<UILivesReward>({.init = [](UILivesReward& window) { window.granted_lives = 3; }}).Forget();
  });
  AddShownWindow(visits, "install_reward", "a store's gift for installing the game", [] {
    UISamsungInstallReward::Show({IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 1000),
                                  IInventory::MakeItem(std::uint32_t(EnumStock::M3_LIFE), 2)},
                                 nullptr);
  });
}

}  // namespace game
