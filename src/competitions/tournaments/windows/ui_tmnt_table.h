// UITmntTable is what the windows with a tournament's table have in common: they load it, fill its rows, and show the
// presents for its places. A window derives from UITmntTableOf.
#pragma once

#include <cstdint>
#include <functional>

#include "common/settled_items.h"
#include "competitions/tournaments/tmnt_ref.h"
#include "engine/canvas/scroll_view.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UITmntTable : public UIWindowBase {
 public:
  bool OnAndroidBack() override;

  TmntRef<> tournament;                 // both are set by who opens it
  Poly<TmntRatings> preloaded_ratings;  // none: the window loads them

 protected:
  void LoadRatings();  // shows them then, or says that the net has failed and closes
  virtual bool SetupRating(const TmntRatings& ratings) = 0;  // false: of another kind

  // Copies of a template that lies beside them. Places count from 0.
  static SceneObject& AddRow(SceneObject& tpl);
  void FillPlayerRow(Place row, std::int32_t place, const TmntRatingsCommonItem& item);
  void FillGift(Place icon, std::int32_t place, const SettledItems& reward);
  static void SetFlag(Place image, ClubFlag flag);
  void TellWhyEmpty(Place title, Place message);  // in place of a table: it is yet to come, or is being counted
  static bool IsMe(std::uint32_t player_id);
  static void ShowHud() { UIIdleHudBase::Show(); }  // when a window that stood in place of it closes

  Ref<SceneObject> gifts;  // the bubble with presents; none: the window's "gift_message_bonus"

 private:
  static Task<void> LoadRatings(Ref<UITmntTable> window);
  Task<void> TellOfCounting(Place title, Place message);
};

template <class Window, class T, class TR, class Base = UITmntTable>
class UITmntTableOf : public Base {
 public:
  using Tmnt = T;
  using Ratings = TR;
  static constexpr bool MARKS_WELCOMED = true;  // who has seen the table needs no welcome

  static void Open(T& tmnt, const Poly<TmntRatings>& ratings = {}, const std::function<void()>& on_close = {},
                   bool wait_other_ui = true) {
    if (Window::MARKS_WELCOMED) TmntExtensions::MarkWelcomed(tmnt, tmnt.Hub());
    TmntExtensions::MarkRemind(tmnt, tmnt.Hub(), false);
    const auto init = [=, tournament = TmntRef<>(tmnt)](Window& window) {
      window.tournament = tournament;
      window.preloaded_ratings = ratings;
      if (on_close) window.AddCloseCb(on_close);
    };
    UI::OpenAsync<Window>({.init = init, .wait_other_ui = wait_other_ui}).Forget();
  }
  // OpenFromIdleMode opens the window in place of the HUD.
  static void OpenFromIdleMode(T& tmnt) { OpenWithPreloadedRating(tmnt, {}); }
  static void OpenWithPreloadedRating(T& tmnt, const Poly<TmntRatings>& ratings) {
    UIIdleHudBase::Hide();
    Window::Open(tmnt, ratings, [] { Window::ShowHud(); });
  }

 protected:
  T& tmnt() const { return dynamic_cast<T&>(*this->tournament); }
  virtual void ShowRatings(const TR& ratings) = 0;

 private:
  bool SetupRating(const TmntRatings& ratings) final {
    const auto* const mine = dynamic_cast<const TR*>(&ratings);
    if (mine) ShowRatings(*mine);
    return mine != nullptr;
  }
};

}  // namespace game
