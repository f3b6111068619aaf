/*
 * Keeps the list of windows and takes them through opening, waiting, closing and sorting, along
 * with the shared tint, the input locks and the back key. All this state is static and shared. New
 * windows join the end of the list, so searches for the topmost run backwards. An asynchronous
 * opening first waits for duplicates and for its turn, and only then is its window listed and
 * loaded. Locks are counted, so each needs its own release. CloseAllImmediately raises sweeps, by
 * which openings that still wait learn that they are cancelled.
 */
#include "ui/ui.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "assets/asset_loading.h"
#include "common/fence.h"
#include "core/log.h"
#include "core/time/profiling_timer.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/device/audio.h"
#include "engine/drawing/camera.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "script/nodes/flow_nodes.h"
#include "ui/register_ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/camera_orthographic_size_monitor.h"
#include "ui/windows/active_window.h"
#include "ui/windows/failures.h"
#include "ui/windows/ui_background_tint.h"
#include "ui/windows/ui_metadata_bundle.h"

namespace game {
namespace {

constexpr float DRAG_THRESHOLD = 5;  // pixels

// StepHost hosts the routines of queued steps.
class StepHost final : public Component {};

void Require(bool is_there, const char* what) {
  if (!is_there) throw Error(std::string("The layout of the interface has no ") + what);
}

bool Matches(const UI::ActiveWindow& window, std::int32_t state_mask) {
  // States are bits, so one mask can ask for several of them.
  return (window.state & state_mask) != 0;
}

// A window that has no instance yet counts for exactly its own class and row.
bool IsInstanceOf(const WindowClass& type, const UI::ActiveWindow& window) {
  return window.wnd ? type.IsOf(*window.wnd) : &type == &window.type || &type == &window.type.Class();
}

// Callbacks of one window that closes may have closed others.
bool IsListed(const UI::ActiveWindow& window) {
  return std::any_of(UI::windows.begin(), UI::windows.end(), [&](const auto& each) { return each.get() == &window; });
}

}  // namespace

// Start and end

void UI::Init() {
  // The other Init registers as well, since it can be called by itself; the registration must bear
  // being repeated.
  RegisterUI();
  ProfilingTimer timer("[UI Init] Create root");
  Init(Assets::Request("ui/ui_root"));
}

void UI::Init(SceneObject* new_root) {
  RegisterUI();
  root = new_root;
  Require(new_root != nullptr, "root");
  windows_container = &GetChild(*new_root, "windows");
  flight_reward = &GetChild(*new_root, "flight_reward");
  SceneObject& eye = GetChild(*new_root, "camera");
  camera = eye.Get<Camera>();
  Require(static_cast<bool>(camera), "camera");
  if (auto* listener = eye.Get<AudioListener>()) listener->SetEnabled(false);
  camera_scaler = eye.Get<CameraOrthographicSizeMonitor>();
  event_system = new_root->Get<EventSystem>();
  Require(static_cast<bool>(event_system), "event system");
  event_system->drag_threshold = DRAG_THRESHOLD;
  engine::SetFailureJudge(DealWithFailure);
  {
    ProfilingTimer timer("[UI Init] RegisterAll");
    RegisterAll();
  }
  // Needs windows_container, so it comes after the parts of the root are bound.
  CreateBackgroundTint();
  StepHost& host = AddComponentOnce<StepHost>(*new_root);
  mono = &host;
  conveyor = std::make_unique<GameScriptTaskManager>(host, true);
  extra_asset_deps.clear();
  ForgetFailures();
  // Holders of these locks went with the root before this one.
  _input_disabled_stack = _in_animation_stack = _decor_input_disabled_stack = user_interaction_required_flag_stack = 0;
  // Being static, this subscribes once however often Init runs; a second subscription would go
  // through all windows twice.
  static const Subscription recovering = Assets::loader().OnAtlasBound.Subscribe(RecoverSpritesWithMissingTextures);
  // Set last: until then OpenWhenFree lets windows open without waiting for others of their type.
  initialized = true;
}

void UI::Tick() {
  if (conveyor) conveyor->Tick();
}

void UI::RegisterAll() {
  type2meta = &UIMetadataBundle::Type2Meta();
}

const UIMeta& UI::ResolveClassMeta(const WindowClass& type) {
  if (!type.Meta()) throw Error("Field 'Meta' not found in class " + std::string(type.Name()));
  return *type.Meta();
}

UIMeta& UI::GetClassMeta(const WindowClass& type) {
  // Lets the metadata be asked for before Init has run.
  if (!type2meta) RegisterAll();
  if (const auto found = type2meta->find(type.Name()); found != type2meta->end()) return found->second;
  Log::Error("UIMeta not found in UIMetadataBundle cache for " + std::string(type.Name()) + ", 'urun' should fix this");
  // The entry is stored, so the error is logged once for a class and later calls find it in the
  // table.
  return type2meta->emplace(type.Name(), ResolveClassMeta(type)).first->second;
}

float UI::CameraSizeScaleFactor() {
  return camera_scaler ? camera_scaler->GetScaleFactor() : 1;
}

void UI::ConveyorSchedule(std::unique_ptr<BehaviorTreeNode> step) {
  // Before the first Init there is no conveyor, and the step is dropped.
  if (conveyor) conveyor->Add(std::move(step));
}

// Opening

std::shared_ptr<UI::ActiveWindow> UI::Create(const WindowClass& type, const std::string& prefab) {
  return Create(type, prefab, GetClassMeta(type));
}

std::shared_ptr<UI::ActiveWindow> UI::Create(const WindowClass& type, const std::string& prefab, UIMeta& meta) {
  auto window = std::make_shared<ActiveWindow>(type, prefab.empty() ? meta.prefab : prefab, meta);
  windows.push_back(window);
  ForgetFailure(type);
  // The new window is already listed but has no instance, so CloseExisting cannot pick it. Being
  // on the list, it also counts as the top one if it wants the tint, and RollbackBackgroundTint
  // leaves the tint alone until it is set up.
  if (meta.unique) CloseExisting(type);
  return window;
}

UIWindowBase& UI::OpenSync(const WindowClass& type, const std::string& prefab) {
  const auto window = Create(type, prefab);
  window->is_asked_for = EventSystem::IsAnswering();
  if (send_stats) SendStats(type, prefab);
  return window->InstantiateSync();
}

UIWindowBase* UI::OpenSync(const ConfUI& conf) {
  return &Create(WindowClass::Named(conf.ui_class), conf.prefab)->InstantiateSync();
}

Task<void> UI::OpenAsync(const WindowClass& type, OpenOptions<> options) {
  // Who asked for the window may end before it is there.
  co_await OpenWhenFree(type, std::move(options)).ToItsEnd();
}

// Newer content may name a window that is yet to come. Whoever would have waited for it goes on.
Task<void> UI::OpenAsync(std::string class_name, OpenOptions<> options) {
  const WindowClass* const type = WindowClass::Find(class_name);
  if (!type) {
    Fence::Report(class_name, "opening", std::make_exception_ptr(Error("There is no window class " + class_name)));
    on_window_failed();
    if (options.and_then) options.and_then();
    co_return;
  }
  co_await OpenWhenFree(*type, std::move(options)).ToItsEnd();
}

Task<void> UI::OpenAsync(const ConfUI& conf, OpenOptions<> options) {
  options.prefab = conf.prefab;
  return OpenAsync(conf.ui_class, std::move(options));
}

Task<void> UI::OpenWhenFree(const WindowClass& type, OpenOptions<> options) {
  UIMeta& meta = GetClassMeta(type);
  // Read before the first wait, because the answer to the player's input is over by the time the
  // window is created.
  const bool is_asked_for = EventSystem::IsAnswering();
  if (send_stats) SendStats(type, options.prefab.empty() ? meta.prefab : options.prefab);
  // Compares sweeps with its value at the start and throws Cancelled if all windows were closed
  // meanwhile. It must follow each wait, or a window asked for before the sweep would appear after
  // it.
  const auto go_on = [began = sweeps] {
    if (sweeps != began) throw Cancelled();
  };
  co_await AvoidSimultaneousDuplicates(meta, type).ToItsEnd();
  go_on();
  if (options.wait_other_ui && initialized) {
    co_await WaitType(meta).ToItsEnd();
    go_on();
  }
  // Created only after the waits: a listed window counts as present, and one that merely waits
  // must not hold up others.
  const auto window = Create(type, options.prefab, meta);
  window->is_asked_for = is_asked_for;
  auto load =
      window->InstantiateAsync(std::move(options.pre_init), std::move(options.init), std::move(options.and_then));
  co_await load.ToItsEnd();
  go_on();
}

Task<void> UI::AvoidSimultaneousDuplicates(const UIMeta& meta, const WindowClass& type) {
  if (!meta.unique) co_return;
  // Waits only for a duplicate that still loads; an open one is closed by Create. A sweep also
  // ends the wait, and the caller then throws.
  co_await Until{[type = &type, began = sweeps] { return sweeps != began || !FindActiveWindow(*type, Loading); }};
}

// The newest request goes first, and only when no window of its kind is there. The screen stays dim for one that dims
// it.
Task<void> UI::WaitType(const UIMeta& meta) {
  if (!FEATURE_WAIT_TYPE || meta.type == UIType::NONE) co_return;
  const auto ticket = static_cast<std::int32_t>(window_wait_stack.size());
  window_wait_stack.push_back(ticket);
  struct Turn {
    std::int32_t ticket;
    ~Turn() {  // also when the opening is cancelled
      const auto mine = std::find(window_wait_stack.begin(), window_wait_stack.end(), ticket);
      if (mine != window_wait_stack.end()) window_wait_stack.erase(mine);
    }
  } turn{ticket};
  co_await Until{[ticket, type = meta.type, is_dim = meta.has_background_tint(), began = sweeps] {
    if (sweeps != began) return true;
    // Asks the tint again at each check to stay, as it would otherwise go while no window of this
    // type is open.
    if (is_dim && background_tint && !FindActiveWindowByType(type, Open)) background_tint->StayForNext();
    const bool is_next = window_wait_stack.empty() || window_wait_stack.back() == ticket;
    if (is_next && !FindActiveWindowByType(type, Any)) return true;
    if (FindActiveWindowByType(type, Loading)) return false;  // it has locked the input itself
    // Ends the wait although another window may be there: the input is locked, and not by an
    // animation, so the player could not close that window by hand.
    return !input_enabled() && !in_animation();
  }};
}

void UI::SendStats(const WindowClass& type, const std::string& prefab) {
  // The flag is cleared below with or without a reporter, so one opening is reported each time
  // send_stats is set.
  if (report_opening) report_opening(type.Name(), prefab);
  send_stats = false;
}

// Closing

void UI::Close(UIWindowBase& window, bool immediately) {
  // GetActiveWindow passes over closing windows, so a second call for the same window does
  // nothing.
  if (ActiveWindow* active = GetActiveWindow(window)) Close(*active, immediately);
}

void UI::Close(ActiveWindow& window, bool immediately) {
  // Holds the window until the end of this function, as taking it off the list could destroy it.
  const auto kept = window.shared_from_this();
  const bool is_seen = window.state != Loading && window.go && window.go->IsActive();  // else its closing would not end
  // Without an instance there is nothing to animate and no one to tell, so the entry is cleaned up
  // and taken off the list here.
  if (!window.wnd) {
    window.ForceCleanup();
    std::erase(windows, kept);
  } else if (!immediately && window.is_animated() && is_seen) {
    window.DestructAnimated();
  } else {
    // The callback runs first, while the instance is still there. The tint is settled last and
    // goes to the topmost window that wants it, if that one is set up.
    window.CallOnClose();
    window.Destruct();
    RollbackBackgroundTint();
  }
}

void UI::Close(const WindowClass& type, CloseOptions options) {
  const std::int32_t mask = options.immediately ? options.state_mask : options.state_mask & ~Closing;
  // Closing changes the list, so the loop runs over a copy. The copy keeps each window alive, and
  // IsListed skips those that an earlier callback has already closed.
  const auto all = windows;
  for (const auto& window : all)
    if (Matches(*window, mask) && IsInstanceOf(type, *window) && IsListed(*window) && window->state != Closing)
      Close(*window, options.immediately);
}

void UI::CloseExisting(const WindowClass& type) {
  // Closes the first open match alone; windows that load stay.
  if (UIWindowBase* window = Find(type, WindowState::Open)) Close(*window, false);
}

void UI::CloseExisting(const ConfUI& conf) {
  // A name that no class has closes nothing.
  if (const WindowClass* const type = WindowClass::Find(conf.ui_class)) CloseExisting(*type);
}

// Runs until the list is empty, from the newest window down, so windows opened by closing
// callbacks are swept too. Each Close must therefore take its window off the list, or the loop
// would not end.
void UI::CloseAllImmediately() {
  while (!windows.empty()) Close(*windows.back(), true);
  if (conveyor) conveyor->Stop();
  ++sweeps;  // last: what closed may have asked for the next window
}

void UI::CloseAllExcept(const std::vector<const WindowClass*>& types) {
  // Goes from the top down over a copy. The state is not asked, so windows that still load are
  // closed as well.
  const auto all = windows;
  for (auto window = all.rbegin(); window != all.rend(); ++window)
    if (!IsAssignableFrom((*window)->type, types) && IsListed(**window)) Close(**window, true);
}

bool UI::IsAssignableFrom(const WindowClass& type, const std::vector<const WindowClass*>& types) {
  // Classes derived from a listed one are spared too.
  return std::any_of(types.begin(), types.end(), [&](const WindowClass* each) { return each->IsAssignableFrom(type); });
}

// Questions

UIWindowBase* UI::Find(const WindowClass& type, std::int32_t state_mask) {
  // Only windows with an instance can be found, even if the mask includes Loading.
  for (const auto& window : windows)
    if (Matches(*window, state_mask) && window->wnd && type.IsOf(*window->wnd)) return window->wnd.Get();
  return nullptr;
}

UIWindowBase* UI::Find(const ConfUI& conf, std::int32_t state_mask) {
  const WindowClass* const type = WindowClass::Find(conf.ui_class);
  return type ? Find(*type, state_mask) : nullptr;
}

void UI::ForEachWindow(std::int32_t state_mask, const std::function<void(UIWindowBase&)>& visit) {
  // Walks the list itself, not a copy, so visit must not open or close windows.
  for (const auto& window : windows)
    if (Matches(*window, state_mask) && window->wnd) visit(*window->wnd);
}

UI::ActiveWindow* UI::TryFind(const WindowClass& type, std::int32_t state_mask) {
  for (const auto& window : windows)
    if (Matches(*window, state_mask) && IsInstanceOf(type, *window)) return window.get();
  return nullptr;
}

// Unlike TryFind, this also counts a window without an instance when its class derives from the
// type. The wait for duplicates relies on that, since it looks for windows that still load.
UI::ActiveWindow* UI::FindActiveWindow(const WindowClass& type, std::int32_t state_mask) {
  for (const auto& window : windows)
    if (Matches(*window, state_mask) && (window->wnd ? type.IsOf(*window->wnd) : type.IsAssignableFrom(window->type)))
      return window.get();
  return nullptr;
}

UI::ActiveWindow* UI::FindActiveWindowByType(UIType type, std::int32_t state_mask) {
  for (const auto& window : windows)
    if (window->meta.type == type && Matches(*window, state_mask)) return window.get();
  return nullptr;
}

UI::ActiveWindow* UI::GetActiveWindow(const UIWindowBase& window) {
  for (const auto& active : windows)
    if (active->wnd == &window && active->state != Closing) return active.get();
  return nullptr;
}

UIWindowBase* UI::WindowOf(const ActiveWindow& active) {
  return active.wnd.Get();
}

bool UI::HaveOpenWindowOrDialog() {
  return FindActiveWindowByType(UIType::WINDOW, Any) || FindActiveWindowByType(UIType::DIALOG, Any);
}

bool UI::IsTop(const UIWindowBase& window) {
  // While the topmost window loads, TopWindow is null and no window counts as top.
  return TopWindow() == &window;
}

// TopWindow returns null while the topmost window loads.
UIWindowBase* UI::TopWindow() {
  for (auto window = windows.rbegin(); window != windows.rend(); ++window)
    if (!(*window)->wnd || (*window)->wnd->CanBeTop()) return (*window)->wnd.Get();
  return nullptr;
}

// Input

void UI::EnableInput(bool enable) {
  // Two locks make 2; the first release leaves 1 and the input stays off, the second makes 0. A
  // release too many stays at 0, so it cannot cancel a later lock in advance.
  _input_disabled_stack = std::max(_input_disabled_stack + (enable ? -1 : 1), 0);
  for (const auto& window : windows)
    if (window->state == WindowState::Open && window->wnd) UIExtensions::EnableUIInput(*window->wnd, input_enabled());
  if (background_tint) UIExtensions::EnableUIInput(*background_tint, input_enabled());
}

void UI::InAnimation(bool state) {
  // Each animation holds one input lock. An end without a running animation is ignored, or it
  // would release a lock that belongs to someone else.
  if (!in_animation() && !state) return;
  _in_animation_stack += state ? 1 : -1;
  EnableInput(!state);
}

void UI::ForceUnlockAllInput() {
  if (_input_disabled_stack > 1)
    Log::Error("Calling ForceUnlockAllInput() when input disabled (stack: " + std::to_string(_input_disabled_stack) +
               ")");
  // Drops all locks but one, so that the call below reaches 0 and switches the windows and the
  // tint on as usual.
  _input_disabled_stack = 1;
  EnableInput(true);
}

void UI::SetUserInteractionRequiredFlag(bool value) {
  user_interaction_required_flag_stack = std::max(user_interaction_required_flag_stack + (value ? 1 : -1), 0);
}

bool UI::RequiresUserInteraction() {
  // An opening that waits for its turn counts as well, although its window is not listed yet.
  return HasWindowsWithTint() || FindTopTransparentModalWindow() || user_interaction_required_flag() ||
         !window_wait_stack.empty();
}

Vec3 UI::GetTouchPosition() {
  const Input& input = Input::Get();
  // The first touch counts; without touches the pointer stands in. IsTouchBegan and IsTouchEnded
  // choose in the same way, so that the three agree.
  return input.Touches().empty() ? input.PointerPosition() : input.Touches().front().position;
}

bool UI::IsTouchBegan() {
  const Input& input = Input::Get();
  return input.Touches().empty() ? input.ButtonWentDown() : input.Touches().front().phase == TouchPhase::Began;
}

bool UI::IsTouchEnded() {
  const Input& input = Input::Get();
  return input.Touches().empty() ? input.ButtonWentUp() : input.Touches().front().phase == TouchPhase::Ended;
}

// Sorting

std::int32_t UI::GetMaxSortingOrder() {
  if (windows.empty()) return 0;
  // Stays at the minimum when no listed window counts, as when all are loading or closing;
  // GetNewSortingOrder turns that into 0.
  std::int32_t highest = std::numeric_limits<std::int32_t>::min();
  for (const auto& window : windows)
    if (window->wnd && window->state != Closing)
      highest = std::max(highest, static_cast<std::int32_t>(AsComponent<Canvas>(window->wnd->Owner()).order));
  return highest;
}

std::int32_t UI::GetNewSortingOrder() {
  // Above a highest order of 2000 the next is 3000, which leaves room between windows. An empty
  // list gives 1000. The minimum plus 1000 is still negative and becomes 0.
  return std::max(GetMaxSortingOrder() + 1000, 0);
}

void UI::SetupSorting(Canvas& canvas, std::int32_t order) {
  canvas.order = order;
}

void UI::SetLayer(SceneObject& object, int layer) {
  // Keeps its own stack of objects instead of calling itself, so a deep tree does not deepen the
  // call stack.
  std::vector<SceneObject*> left{&object};
  while (!left.empty()) {
    SceneObject& next = *left.back();
    left.pop_back();
    next.SetLayer(layer);
    for (int i = 0; i < next.ChildCount(); ++i) left.push_back(&next.Child(i));
  }
}

// The tint

void UI::CreateBackgroundTint() {
  background_tint = &UIBackgroundTint::Create(*windows_container);
  background_tint_go = &background_tint->Owner();
  // Hidden until a window wants it.
  background_tint_go->SetActive(false);
}

void UI::SetupBackgroundTint(UIWindowBase& window, const UIMeta& meta) {
  if (meta.has_background_tint() && background_tint) background_tint->AttachTo(window);
}

void UI::HideBackgroundTint() {
  if (background_tint) background_tint->Hide();
}

// Where no window wants the tint, it goes by itself, a moment later: the next window may be on its way.
void UI::RollbackBackgroundTint() {
  const ActiveWindow* top = FindTopActiveWindowWithTint();
  // A window that is not set up yet may have no instance to attach to, so the tint stays as it is
  // for now.
  if (top && top->is_set_up) SetupBackgroundTint(*top->wnd, top->meta);
}

void UI::OnBackgroundClicked() {
  const ActiveWindow* top = FindTopActiveWindowWithTint();
  // While the topmost window loads, the click is dropped and not passed to the window below.
  if (top && top->state == WindowState::Open && top->wnd) top->wnd->OnBackgroundClick();
}

UI::ActiveWindow* UI::FindTopActiveWindowWithTint() {
  // A window marked is_top counts even without a tint of its own. It then takes the clicks, and
  // the tint is not moved to a window beneath it.
  for (auto window = windows.rbegin(); window != windows.rend(); ++window)
    if (((*window)->meta.is_top || (*window)->meta.has_background_tint()) && (*window)->state != Closing)
      return window->get();
  return nullptr;
}

UIWindowBase* UI::FindTopWindowWithTint() {
  const ActiveWindow* top = FindTopActiveWindowWithTint();
  return top ? top->wnd.Get() : nullptr;
}

UI::ActiveWindow* UI::FindTopTransparentModalWindow() {
  for (auto window = windows.rbegin(); window != windows.rend(); ++window)
    if ((*window)->meta.transparent_yet_modal && (*window)->state != Closing) return window->get();
  return nullptr;
}

// The back key, languages and late pictures

bool UI::HandleAndroidBackButton() {
  // A field that is being edited comes first, then the override, then the windows from the top
  // down until one takes the key. False means that nobody did.
  if (InputField::TakesBackKey()) return true;
  // Called through a copy, since the override may replace or clear itself while it runs.
  if (const Action override_ = AndroidBackButtonOverride) {
    override_();
    return true;
  }
  const auto all = windows;
  return std::any_of(all.rbegin(), all.rend(),
                     [](const auto& window) { return IsListed(*window) && window->HandleAndroidBackButton(); });
}

void UI::HandleLanguageChange() {
  // A copy, because a window may open or close others as it changes its texts. General listeners
  // are told after the windows.
  const auto all = windows;
  for (const auto& window : all)
    if (window->wnd) window->wnd->HandleLanguageChange();
  onLanguageChange();
}

void UI::RecoverSpritesWithMissingTextures(const std::string&, const SpriteAtlas& atlas) {
  for (const auto& window : windows) {
    if (!window->wnd) continue;
    // The buffer is shared between calls to spare allocations. It is emptied for each window and
    // again at the end, so it keeps no pointers to images that may be destroyed later.
    sprite_recovery_images_buf.clear();
    window->wnd->Owner().CollectInChildren(sprite_recovery_images_buf);
    for (Image* image : sprite_recovery_images_buf)
      if (image->sprite && !image->sprite->HasTexture() && atlas.CanBindTo(*image->sprite))
        image->sprite = atlas.GetSprite(image->sprite->Name());
  }
  sprite_recovery_images_buf.clear();
}

}  // namespace game
