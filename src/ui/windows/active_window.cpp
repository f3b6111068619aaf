#include "ui/windows/active_window.h"

#include <algorithm>
#include <utility>

#include "assets/asset_loading.h"
#include "common/fence.h"
#include "common/l.h"
#include "core/coding/crc32.h"
#include "core/log.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/motion/animator.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/texts/text_field_validate_i18n.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/camera_orthographic_size_monitor.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/input_lock.h"
#include "ui/windows/layer.h"
#include "ui/windows/sells_for_money.h"

namespace game {
namespace {

// HideDuringSetup lets the window's animators keep what the opener has told them.
void HideDuringSetup(SceneObject& window) {
  const auto animators = GetComponentsRecursive<Animator>(window);
  for (Animator* animator : animators) animator->keeps_state = true;
  window.SetActive(false);
  for (Animator* animator : animators) animator->keeps_state = false;
}

// UndrawnUntilStarted hides a window until its Start, which comes a frame after it was opened: the bare layout would
// flash up.
class UndrawnUntilStarted final : public engine::CanvasPart {
 public:
  void Start() override { Owner().Remove(*this); }
  void Enter(engine::CanvasPass& pass) override { pass.tint.a = 0; }
  bool ReachesNestedCanvases() const override { return true; }
};

// A window that waits for its turn would take a mere lock for a sign to open now.
struct StillOpening {
  StillOpening() { UI::InAnimation(true); }
  StillOpening(const StillOpening&) = delete;
  StillOpening& operator=(const StillOpening&) = delete;
  ~StillOpening() { UI::InAnimation(false); }
};

Task<void> TakeNoTapsFor(float seconds) {
  const StillOpening opening;
  const InputLock lock;
  co_await Seconds{seconds};
}

}  // namespace

UIWindowBase& UI::ActiveWindow::InstantiateSync() {
  try {
    go = Assets::Request(prefab);
    CreateWndInstance();
    PreloadAtlasesSync();
    Setup();
  } catch (...) {
    if (!type.IsBesideTheStory()) {
      GiveUp();
      throw;
    }
    Fail(std::current_exception(), "opening");
    throw CostItself(std::string(type.Name()) + " can't be opened");
  }
  return *wnd;
}

Task<void> UI::ActiveWindow::InstantiateAsync(BaseUIWindowInitializer pre_init, BaseUIWindowInitializer init,
                                              Action and_then) {
  const auto self = shared_from_this();  // until the load ends, closed or not
  const std::int32_t began = sweeps;
  auto opening = LoadAndInit(pre_init, init);
  try {
    if (!co_await opening.ToItsEnd()) {  // it was closed meanwhile
      if (sweeps != began) co_return;
      if (type.IsBesideTheStory()) EndUnopened(pre_init, init);
      if (and_then) and_then();
      co_return;
    }
  } catch (const Cancelled&) {
    throw;
  } catch (...) {
    if (!type.IsBesideTheStory()) throw;
    Fail(std::current_exception(), "opening");
    EndUnopened(pre_init, init);
    if (and_then) and_then();
    co_return;
  }
  const bool is_closed = !wnd || is_told_of_closing;  // by the initializer
  if (!is_closed)
    wnd->AddCloseCb(std::move(and_then));
  else if (and_then && sweeps == began)
    and_then();
}

// LoadAndInit empties `init` when it calls it: what is left in there was never called.
Task<bool> UI::ActiveWindow::LoadAndInit(BaseUIWindowInitializer pre_init, BaseUIWindowInitializer& init) {
  auto load = Load(std::move(pre_init));
  const bool marks = meta.unload_assets_immediately;
  try {
    const bool is_wanted = co_await load.ToItsEnd();
    if (is_wanted) Setup();
    if (marks) Assets::PopMark();
    if (!is_wanted) co_return false;
  } catch (...) {
    if (marks) Assets::PopMark();
    const bool is_wanted = state != ForcedCleanup || has_failed;
    if (!is_wanted || !type.IsBesideTheStory()) GiveUp();
    if (!is_wanted) co_return false;  // a restart has closed it: its failure is no longer the game's
    throw;
  }
  const engine::AtWork author(wnd.Get());  // what the initializer begins belongs to the window
  try {
    if (const auto tell = std::exchange(init, nullptr)) tell(*wnd);
  } catch (...) {
    if (!type.IsBesideTheStory()) GiveUp();  // it would start without what it is to show
    throw;
  }
  co_return true;
}

// `Load` answers false if the window was closed meanwhile: then what came is given back.
Task<bool> UI::ActiveWindow::Load(BaseUIWindowInitializer pre_init) {
  TweakUIInput(false);
  if (meta.unload_assets_immediately) {
    asset_mark = Crc32::Compute(prefab);
    Assets::PushMark(asset_mark);
  }
  const std::int32_t began = sweeps;
  go = co_await Assets::RequestAsync(prefab).ToItsEnd();
  CreateWndInstance();
  if (pre_init && sweeps == began) {  // after a restart, what it is for is gone
    has_met_owner = true;
    pre_init(*wnd);
  }
  co_await PreloadExtraAssets().ToItsEnd();
  TweakUIInput(true);
  if (state != ForcedCleanup && wnd && go) co_return true;
  if (wnd) Entity::Destruct(wnd.Get());  // the next window of this layout brings its own
  Assets::Release(go.Get());
  co_return false;
}

// A load that fails leaves nothing behind.
void UI::ActiveWindow::GiveUp() {
  TweakUIInput(true);
  lifecycle_guard_on_closed_called = true;
  state = ForcedCleanup;
  Destruct();
}

void UI::ActiveWindow::CreateWndInstance() {
  Layer::TakeOutOfTheWorld(*go);
  wnd = &type.AttachTo(*go);
  if (!has_failed) return;
  Destruct();  // it was not there yet when its creation failed
  throw CostItself(std::string(type.Name()) + " can't be created");
}

std::vector<Assets::PreloadRequest> UI::ActiveWindow::BuildExtraAssetsList() const {
  std::vector<Assets::PreloadRequest> assets;
  if (const auto* with_avatar = dynamic_cast<const UIWindowWithAvatar*>(wnd.Get()))
    with_avatar->GetAvatarSpec().AddAssetsToPreload(assets);
  for (IUIExtraAssetDeps* deps : extra_asset_deps) deps->AddAssetsToPreload(type, assets);
  return assets;
}

void UI::ActiveWindow::PreloadAtlasesSync() {
  for (const auto& asset : BuildExtraAssetsList())
    if (asset.type == AssetType::SpriteAtlas) Assets::loader().PreloadAtlasSync(asset.prefab);
}

Task<void> UI::ActiveWindow::PreloadExtraAssets() {
  auto assets = BuildExtraAssetsList();
  if (assets.empty() || !go) co_return;  // pre_init may have closed it
  HideDuringSetup(*go);
  co_await Assets::PreloadAsync(std::move(assets)).ToItsEnd();
}

// A window waits unseen for its turn while another that closes holds the others back. Its parts are created before, so
// that none of them undoes what the initialiser sets.
void UI::ActiveWindow::Setup() {
  go.Show();
  SetupImmediate();
  is_set_up = true;
  if (!conveyor || !conveyor->IsBusy()) return Show();
  HideDuringSetup(*go);
  ConveyorSchedule(MakeNode<SysScript::DelegateExecOnce>([self = shared_from_this()] { self->Show(); }));
}

void UI::ActiveWindow::SetupImmediate() {
  go->SetParent(windows_container.Get(), Keep::Local);
  Canvas& canvas = go.As<Canvas>();
  canvas.SetCamera(camera.Get());
  canvas.sorting_layer = SortingLayer(meta.sorting_layer);
  SetupSorting(canvas, GetNewSortingOrder());
  SetupScaling();
  if (Animator* animator = GetMainAnimator()) wnd->anims = &UIAppearAnimations::Setup(animator->Owner());
  go->Add<UndrawnUntilStarted>();
  if (L::IN_GAME && L::DEBUG()) SetupI18NDebugTools();
}

void UI::ActiveWindow::SetupScaling() {
  auto* scaler = go->Get<CanvasScaler>();
  if (!scaler || !camera_scaler) return;
  scaler->reference_resolution = {static_cast<float>(camera_scaler->TARGET_WIDTH),
                                  static_cast<float>(camera_scaler->TARGET_HEIGHT)};
  HideDuringSetup(*go);  // the new resolution holds from the next activation on
  go.Show();
}

void UI::ActiveWindow::SetupI18NDebugTools() {
  for (Label* label : GetComponentsRecursive<Label>(*go)) AddComponentOnce<TextFieldValidateI18N>(label->Owner());
}

Animator* UI::ActiveWindow::GetMainAnimator() const {
  return meta.main_animator_path.empty() ? go->Get<Animator>() : go[meta.main_animator_path]->Get<Animator>();
}

void UI::ActiveWindow::Show() {
  if (!wnd) return;
  UIExtensions::EnableUIInput(*wnd, input_enabled());
  go.Show();
  SetupBackgroundTint(*wnd, meta);
  state = Open;
  if (dynamic_cast<const SellsForMoney*>(wnd.Get())) wnd->StartRoutine(TakeNoTapsFor(SellsForMoney::FIRST_MOMENT));
}

void UI::ActiveWindow::TweakUIInput(bool enable) {
  if (!meta.exclusive || enable == enables_ui_input) return;
  enables_ui_input = enable;
  EnableInput(enable);
}

void UI::ActiveWindow::ForceCleanup() {
  lifecycle_guard_on_closed_called = true;
  if (!go) {
    state = ForcedCleanup;  // the load gives back what comes
    return;
  }
  TweakUIInput(true);
  Assets::Destroy(go.Get());
}

void UI::ActiveWindow::DestructAnimated() {
  wnd->SetEnabled(false);
  UIExtensions::EnableUIInput(*wnd, false);
  state = Closing;
  const auto self = shared_from_this();
  const Ref<UIAnimHelper> playing = wnd->anims->helper;
  wnd->anims->HideUI([self] { self->CallOnClose(); }, [self] { self->Destruct(); });
  if (playing) playing->plays_no_more = true;
}

// CallOnClose calls once: who closes all windows also meets those that are closing. A callback that fails must not keep
// the window on the screen.
void UI::ActiveWindow::CallOnClose() {
  if (std::exchange(is_told_of_closing, true)) return OnClosedGuard();  // the first call may still be at it
  try {
    if (wnd) is_set_up ? wnd->OnClose() : wnd->UIWindowBase::OnClose();
    if (!wnd || wnd->DelegateOnClose.empty()) OnClosedGuard();  // the base calls them all and forgets them
  } catch (...) {
    lifecycle_guard_on_closed_called = true;
    const std::string where = "Closing " + std::string(type.Name());
    if (!type.IsBesideTheStory()) return ReportException(std::current_exception(), where);
    Fence::Report(std::string(type.Name()), where, std::current_exception());
    TellWhoWaits();
  }
}

// TellWhoWaits calls the callbacks when the window itself can't: each of them once, and none fails for another's
// failure.
void UI::ActiveWindow::TellWhoWaits() {
  for (const Action& callback : std::exchange(wnd->DelegateOnClose, {})) {
    try {
      callback();
    } catch (...) {
      Fence::Report(std::string(type.Name()), "what follows it", std::current_exception());
    }
  }
}

void UI::ActiveWindow::Destruct() {
  const auto self = shared_from_this();
  if (wnd) {
    if (!lifecycle_guard_on_closed_called)
      Log::Error("base.OnClose() not called in " + std::string(type.Name()) +
                 ".OnClose(). Delegates subscribed to OnClosed weren't invoked.");
    go->SetParent(nullptr);
    Entity::Destruct(wnd.Get());
    Assets::Destroy(go.Get());
  }
  std::erase(windows, self);
  if (meta.unload_assets_immediately) Assets::UnloadUnused(asset_mark, AssetUnloadMode::Pool);
}

bool UI::ActiveWindow::HandleAndroidBackButton() {
  return IsInTransition() || wnd->OnAndroidBack();
}

bool UI::ActiveWindow::IsInTransition() const {
  if (state != Open || !input_enabled()) return true;
  return is_animated() && wnd->anims->helper->IsBusy();
}

}  // namespace game
