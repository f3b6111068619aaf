/*
 * Shows a mahjong field as chips and plays what the field reports. SetLevel builds the chips and
 * subscribes to the field, and AfterStart then begins the play. Taps go to the field, whose events
 * come back as coroutines in sequences: merges, rewards, shuffles. They share merge_lock_stack,
 * which makes the banner wait for running merges, and is_locked, which holds back taps and field
 * updates. Callbacks for rewards wait in owed until their animation is over or Dispose cuts it
 * short.
 */
#include "events/mahjong/windows/mahjong_field_view.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "common/l.h"
#include "core/text/format.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"
#include "events/gvnt_base.h"
#include "events/ui/gvnt_helper.h"
#include "progression/record_names.h"
#include "records/events/mahjong_field.h"
#include "ui/place.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

constexpr float SHUFFLE_SECONDS = 0.5f, SHUFFLE_PAUSE = 0.2f, LARGEST_SCALE = 1.25f;

}  // namespace

// The pivot has to carry the Animator of the banner. The view keeps the address of gvnt, which
// must therefore live as long as the view does.
MahjongFieldView& MahjongFieldView::Create(SceneObject& root, SceneObject& pivot, const GvntBase& gvnt) {
  MahjongFieldView& view = root.Add<MahjongFieldView>();
  view.sequences = std::make_unique<Sequences>(view);
  view.base_gvnt = &gvnt;
  view.pivot = &pivot;
  view.banner = &AsComponent<Animator>(pivot);
  return view;
}

void MahjongFieldView::SetLevel(std::shared_ptr<MahjongField> field) {
  // Subscriptions and chips go before the field is replaced: the chips refer to tiles inside the
  // old field, which may die with the last pointer to it.
  handlers.clear();
  tile_views.clear();
  mahjong_field = std::move(field);
  mahjong_field->SetSelected(nullptr);  // the field outlives the window, whose chips showed it
  merge_lock_stack = 0;
  LeaveIdle({});
  FillTable();
  CreateTiles();
  Listen();
  pivot.Hide();
  const struct {
    const char *path, *text;
  } texts[] = {{"no_moves_txt", "Нет ходов"},
               {"mask/reshuffle_txt", "Перемешиваем"},
               {"congratulation_txt", "Превосходно!\nУровень пройден!"},
               {"hint_txt", "Уберите все фишки, чтобы перейти к следующем уровню"}};
  for (const auto& one : texts) pivot[one.path].Write(L::T(one.text));
  for (const char* title : {"level_txt", "bonus_level_txt"}) pivot[title].Write(mahjong_field->level_title);
}

// FillTable shows a level of few tiles larger, so that each takes up the table. Layers begin at the upper left corner.
void MahjongFieldView::FillTable() {
  // minmax must not be called on an empty range.
  const std::vector<MahjongTile>& tiles = mahjong_field->GetTiles();
  if (tiles.empty()) return;
  const auto [left, right] = std::ranges::minmax(tiles | std::views::transform(&MahjongTile::x));
  const auto [top, bottom] = std::ranges::minmax(tiles | std::views::transform(&MahjongTile::y));
  constexpr float HALF = MahjongTileView::TILE_SIZE / 2;
  // Coordinates are the near edges of tiles, and an ordinary tile is two halves wide. With x from
  // 0 to 10 the field is thus 12 halves, or 6 tiles, across.
  const float width = HALF * float(right - left + 2), height = HALF * float(bottom - top + 2);
  const Place layers = Place(Owner())["levels"];
  const Vec3 corner = layers["01"]->transform.LocalPosition();
  // The corner is measured from the centre of the table, so twice its distance is the size of the
  // table. With a corner at (-6, 4) the table is 12 by 8; a field of 10 by 5 could grow by 1.2 or
  // 1.6, and the smaller one wins. A field too large for the table stays at 1.
  const float scale = std::clamp(std::min(-2 * corner.x / width, 2 * corner.y / height), 1.0f, LARGEST_SCALE);
  // The y part is subtracted because the rows of a layout count downwards while the scene counts
  // upwards.
  const Vec3 middle{corner.x + HALF * float(left) + width / 2, corner.y - HALF * float(top) - height / 2, 0};
  layers->transform.SetLocalScale(Vec3::One() * scale);
  // A point p ends up at p * scale plus this position, so the middle of the field lands on the
  // origin.
  layers->transform.SetLocalPosition(middle * -scale);
}

// CreateTiles sorts the tiles: those that lie higher, or nearer, are drawn later.
void MahjongFieldView::CreateTiles() {
  std::vector<MahjongTile*> tiles;
  for (MahjongTile& tile : mahjong_field->GetTiles()) tiles.push_back(&tile);
  std::ranges::sort(tiles, {}, [](const MahjongTile* tile) { return std::tuple(tile->layer(), tile->y(), tile->x()); });
  for (MahjongTile* tile : tiles) {
    // Each chip has its own allocation, so references held by handlers and coroutines survive the
    // growth of the vector.
    MahjongTileView& view = *tile_views.emplace_back(std::make_unique<MahjongTileView>(*tile, LayerOf(*tile)));
    view.OnClick.Add([this](MahjongTile& tapped) {
      if (!is_locked) mahjong_field->OnSelect(tapped);
    });
    // A level seen for the first time stays hidden until ShowLevel drops its chips; one that was
    // already begun appears in place.
    if (mahjong_field->is_first_start_level)
      view.view.SetActive(false);
    else
      view.UpdatePosition();
  }
  UpdateTiles();
}

// LayerOf puts tiles that lie higher than the layout has layers on the last of them.
SceneObject& MahjongFieldView::LayerOf(const MahjongTile& tile) const {
  const auto path = [](std::int32_t layer) { return Format("levels/{0:00}", {layer}); };
  // Layer 0 goes to "levels/01", and layer 7 goes to "levels/05" if that is the last one. The
  // search stops at 1 without a look, so the first layer has to exist.
  std::int32_t layer = std::max(tile.layer(), 1);
  while (layer > 1 && !Place(Owner()).Find(path(layer))) --layer;
  return Place(Owner())[path(layer)];
}

void MahjongFieldView::Listen() {
  MahjongField& field = *mahjong_field;
  handlers.push_back(field.OnMerged.Subscribe([this](auto& tile_1, auto& tile_2) { OnMerged(tile_1, tile_2); }));
  // The event hands over a callback that the field expects to be called when the animation is
  // done.
  handlers.push_back(field.OnBonus.Subscribe([this](auto& tile_1, auto& tile_2, const auto& done) {
    OnReward({&tile_1, &tile_2}, done);
  }));
  handlers.push_back(field.OnBox.Subscribe([this](auto& tile, const auto& done) { OnReward({&tile}, done); }));
  handlers.push_back(field.OnShuffle.Subscribe([this](const auto& done) { OnShuffle(done, false); }));
  handlers.push_back(field.OnShuffleRepartition.Subscribe([this](const auto& done) { OnShuffle(done, true); }));
}

void MahjongFieldView::Dispose() {
  if (!sequences) return;
  // Coroutines stop first, so none of them goes on while the owed callbacks run. A reward whose
  // animation was cut short is still paid.
  sequences->Stop();
  PayAll();
  idle_left = 0;
  handlers.clear();
}

void MahjongFieldView::GiveBackTiles() {
  tile_views.clear();
}

// Compares addresses, so the tile must be the one inside the field, not a copy.
MahjongTileView& MahjongFieldView::FindTileView(const MahjongTile& tile) const {
  const auto found = std::ranges::find_if(tile_views, [&](const auto& view) { return &view->tile == &tile; });
  if (found == tile_views.end()) throw Error("The mahjong field has no layer for a tile that was touched");
  return **found;
}

MahjongTile* MahjongFieldView::GetMahjongTileByView(const SceneObject& object) const {
  const auto found = std::ranges::find_if(tile_views, [&](const auto& view) { return &view->view == &object; });
  return found == tile_views.end() ? nullptr : &(*found)->tile;
}

void MahjongFieldView::UpdateField() {
  // While the field is locked this does nothing; whoever unlocks it has to ask for the update
  // again.
  if (!is_locked) mahjong_field->Update();
}

void MahjongFieldView::UpdateTiles() {
  for (const auto& view : tile_views) view->Update(mahjong_field->IsFree(view->tile, MahjongState::Active));
}

void MahjongFieldView::LockInput(bool value) {
  is_locked = value;
}

// A level begins

void MahjongFieldView::AfterStart() {
  // The flag is taken down as it is read, so opening the window again in the same level skips the
  // opening show.
  if (std::exchange(mahjong_field->is_first_start_level, false)) {
    sequences->Play(ShowLevel());
    return;
  }
  mahjong_field->Update();
  mahjong_field->UpdateHint();
  idle_left = idle_time;
}

// ShowLevel lets the tiles fall in a wave from the lower left, the upper layers later.
Task<void> MahjongFieldView::ShowLevel() {
  const std::int32_t min_x = mahjong_field->GetFieldMinX(), max_y = mahjong_field->GetFieldMaxY();
  std::vector<Routine> falls;
  for (const auto& view : tile_views) {
    const MahjongTile& tile = view->tile;
    // Each half tile to the right or upwards adds 0.1 and each layer 0.18: a tile 4 to the right
    // and 2 up on layer 1 gets 0.4 + 0.2 + 0.18 = 0.78.
    falls.push_back(sequences->Play(
        view->Spawn(0.1f * float(tile.x() - min_x) + 0.1f * float(max_y - tile.y()) + 0.18f * float(tile.layer()))));
  }
  pivot.Show();
  banner->SetTrigger(mahjong_field->is_bonus_level ? "bonus_level" : "level");
  Sound::PlayOnceAt("sound/ui/mahjong/mahjong_level_start");
  // All falls are already running, so waiting for them in turn takes only as long as the longest.
  for (const Routine& fall : falls) co_await fall;
  banner->SetTrigger("close_level");
  // Gives the animator a frame to act on the trigger before WaitForBanner asks for its state.
  co_await NextFrame{};
  co_await WaitForBanner();
  pivot.Hide();
  idle_left = idle_time;
}

Task<void> MahjongFieldView::WaitForBanner() {
  // A hidden banner counts as closed, because its animator may never get to that state.
  const auto is_idle = [this] { return merge_lock_stack == 0 && (!pivot->IsActiveSelf() || banner->IsIn("closed")); };
  co_await Until(is_idle);
}

Task<void> MahjongFieldView::Congratulate() {
  LeaveIdle({});
  co_await WaitForBanner();
  Sound::PlayOnceAt("sound/ui/mahjong/mahjong_level_win");
  pivot.Show();
  banner->SetTrigger("congratulation");
  // Without this pause the banner could still be in "closed" from before, and the next wait would
  // end at once.
  co_await Seconds{0.5f};
  co_await WaitForBanner();
  pivot.Hide();
}

// Pairs and boxes

void MahjongFieldView::OnMerged(MahjongTile& tile_1, MahjongTile& tile_2) {
  LeaveIdle({.start_awaiting = true, .increase_time = true});
  sequences->Play(PlayPair(FindTileView(tile_1), FindTileView(tile_2)));
}

Task<void> MahjongFieldView::PlayPair(MahjongTileView& one, MahjongTileView& other) {
  // A counter and not a flag, since a second pair can be matched while the first still flies: the
  // banner waits until both are done.
  ++merge_lock_stack;
  co_await PlayMerge(one, other);
  --merge_lock_stack;
  UpdateField();
}

void MahjongFieldView::OnReward(std::vector<MahjongTile*> tiles, const Continuation& on_complete) {
  LeaveIdle({.start_awaiting = true, .increase_time = true});
  LockInput(true);
  // Noted before the animation starts, so that Dispose can pay at any moment of it.
  owed.push_back(on_complete);
  sequences->Play(PlayReward(std::move(tiles)));
}

// A window that shows the reward locks the field, and looks at the level again when that has been seen.
Task<void> MahjongFieldView::PlayReward(std::vector<MahjongTile*> tiles) {
  ++merge_lock_stack;
  if (tiles.size() == 2)
    co_await PlayMerge(FindTileView(*tiles[0]), FindTileView(*tiles[1]));
  else
    co_await PlayBox(FindTileView(*tiles[0]));
  --merge_lock_stack;
  // Unlocks before paying, because a callback may open a window that locks the field again. The
  // other way round, that lock would be lost and UpdateField would run behind the window.
  LockInput(false);
  PayAll();
  UpdateField();
}

void MahjongFieldView::PayAll() {
  // The list is emptied before the first call, so a callback that leads back here pays nothing
  // twice. The first reward to finish pays for all that are owed.
  for (const Continuation& pay : std::exchange(owed, {})) pay();
  OnPaid();
}

// The neighbours may be free at once.
Task<void> MahjongFieldView::PlayMerge(MahjongTileView& one, MahjongTileView& other) {
  for (MahjongTileView* chip : {&one, &other}) {
    chip->SetCanBeTapped(false);
    chip->view.SetParent(&EffectsLayer(), Keep::Local);
  }
  // Read after the change of parent, which keeps the local place and so may alter the one in the
  // world. Both are taken before the flights start, as these move the chips.
  const Vec3 at = one.view.transform.Position(), other_at = other.view.transform.Position(),
             middle = (at + other_at) / 2;
  UpdateTiles();
  const auto both_in = [&one, &other](NameHash state) {
    return [&one, &other, state] { return one.IsIn(state) && other.IsIn(state); };
  };
  const auto are_selected = both_in("selected"), are_destroyed = both_in("destroyed");
  // The chip tapped last may still be on its way into "selected", and both should leave that state
  // together.
  co_await Until(are_selected);
  // With the first chip at x 2 and the other at 5, they step out to 1 and 6 and meet at 3.2 and
  // 3.8. In one column the first goes right.
  const float side = at.x < other_at.x ? -1.0f : 1.0f;  // of the first one
  one.SetTrigger("unselect");
  other.SetTrigger("unselect");
  // Both flights start before either is awaited, so they run side by side.
  const Routine flight = sequences->Play(FlyToPartner(one, middle, side)),
                other_flight = sequences->Play(FlyToPartner(other, middle, -side));
  co_await flight;
  co_await other_flight;
  Sound::PlayOnceAt("sound/cutscene/item_taking");
  one.BrakeUp();
  other.BrakeUp();
  co_await Until(are_destroyed);
  one.view.SetActive(false);
  other.view.SetActive(false);
}

// First a step outwards, then together.
Task<void> MahjongFieldView::FlyToPartner(MahjongTileView& chip, Vec3 middle, float side) {
  constexpr float STEP_SECONDS = 0.2f, SECONDS_PER_UNIT = 0.125f, GAP = 0.3f;
  const Place view = chip.view;
  // The step outwards also brings the chip to the height of the middle, so the second part of the
  // flight is level.
  const Vec3 outside{view->transform.Position().x + side, middle.y, middle.z},
      inside{middle.x + side * GAP, middle.y, middle.z};
  Tweens::Get().ScaleTo(view, Vec3::One() * 1.15f, STEP_SECONDS, {.easing = Easing::BackEaseIn});
  Tweens::Get().MoveTo(view, outside, STEP_SECONDS, {.easing = Easing::QuadraticEaseInOut});
  co_await Seconds{STEP_SECONDS};
  Sound::PlayOnceAt("sound/ui/winstreak_bee_ribbon");
  if (const Place trail = view.Find("move_chips_vfx")) trail.Show();
  // The time grows with the distance: from 1 to 3.2 it is 2.2 * 0.125 = 0.275 seconds. The
  // partner's way is equally long, so both arrive together.
  const float duration = SECONDS_PER_UNIT * (outside - inside).Length();
  Tweens::Get().MoveTo(view, inside, duration, {.easing = Easing::BackEaseIn});
  co_await Seconds{duration};
}

// The course of PlayMerge for a single chip: it breaks up where it lies, without a flight.
Task<void> MahjongFieldView::PlayBox(MahjongTileView& box) {
  box.SetCanBeTapped(false);
  box.view.SetParent(&EffectsLayer(), Keep::Local);
  UpdateTiles();
  const auto is_selected = [&box] { return box.IsIn("selected"); };
  const auto is_destroyed = [&box] { return box.IsIn("destroyed"); };
  co_await Until(is_selected);
  box.SetTrigger("unselect");
  Sound::PlayOnceAt("sound/bombs/rainbow_boom");
  box.BrakeUp();
  co_await Until(is_destroyed);
  box.view.SetActive(false);
}

// A dead end

void MahjongFieldView::OnShuffle(const Continuation& on_complete, bool with_repartition) {
  LeaveIdle({.start_awaiting = true});
  sequences->Play(PlayShuffle(on_complete, with_repartition));
  LogField("mahjong_field_shuffle");
  if (with_repartition) LogField("mahjong_field_reparation");
}

// Only starts the movement; the caller has to wait SHUFFLE_SECONDS itself.
void MahjongFieldView::MoveAll(const std::function<Vec3(const MahjongTileView&)>& destination) {
  for (const auto& view : tile_views)
    Tweens::Get().MoveTo(view->view, destination(*view), SHUFFLE_SECONDS, {.easing = Easing::QuadraticEaseOut});
}

// PlayShuffle gathers all chips in one place, from which they come back with other suits.
Task<void> MahjongFieldView::PlayShuffle(Continuation on_complete, bool with_repartition) {
  for (const auto& view : tile_views) view->SetCanBeTapped(false);  // they have other suits already
  // Also waits for running merges, so that chips still in flight are not pulled away from their
  // partners.
  co_await WaitForBanner();
  pivot.Show();
  banner->SetTrigger("shuffle");
  Sound::PlayOnceAt("sound/swap/shuffle_1");
  co_await Seconds{0.5f};
  const Vec3 middle = Place(Owner())["shuffle_conteiner"]->transform.Position();
  const SceneObject* const for_boxes = Place(Owner()).Find("shuffle_conteiner_box");
  MoveAll([=](const MahjongTileView& chip) {
    // Boxes gather in a place of their own if the scene has one, otherwise with the rest.
    return chip.tile.is_box && for_boxes ? for_boxes->transform.Position() : middle;
  });
  co_await Seconds{SHUFFLE_SECONDS + SHUFFLE_PAUSE};
  // Suits change while the chips lie together, which hides the swap. Tiles marked by SetFixed were
  // merged before, and PlayMerge has switched their chips off, so they take the way of a
  // repartition even in a plain shuffle.
  for (const auto& view : tile_views)
    if (with_repartition || view->tile.mark_repair)
      view->UpdateRepartition(EffectsLayer());
    else
      view->UpdateSuit();
  UpdateTiles();
  if (with_repartition) mahjong_field->UpdateHint();  // one may have been asked for meanwhile
  // "closed" counts as well, in case "shuffle_out" passes between two checks.
  const auto is_over = [this] { return banner->IsIn("shuffle_out") || banner->IsIn("closed"); };
  co_await Until(is_over);
  MoveAll([](const MahjongTileView& chip) { return chip.start_position; });
  co_await Seconds{SHUFFLE_SECONDS + SHUFFLE_PAUSE};
  co_await WaitForBanner();
  pivot.Hide();
  // The field hears of the end only when the chips are back in their places and the banner is
  // gone.
  on_complete();
}

void MahjongFieldView::LogField(const std::string& action) const {
  UIGvntHelper::AnalyticsLogAction(*base_gvnt, action + "/" + ShortAlias(&mahjong_field->conf));
}

// Attention

void MahjongFieldView::Update() {
  // Zero or less means that the timer is off, so OnEnterIdle comes once per countdown: with 0.01
  // left, a frame of 0.016 raises it and the next frame returns here.
  if (idle_left <= 0) return;
  idle_left -= Scenes::Get().clock.delta;
  if (idle_left <= 0 && helps_is_available) OnEnterIdle();
}

void MahjongFieldView::LeaveIdle(AfterIdle then) {
  OnLeaveIdle();
  // The longer time is set before the countdown below uses it, and it stays for later countdowns.
  // With the default AfterIdle the timer is simply switched off.
  if (then.increase_time) idle_time = LONGER_IDLE_AWAITING_TIME;
  idle_left = then.start_awaiting && helps_is_available ? idle_time : 0;
}

void MahjongFieldView::EnableHelps(bool value) {
  // The flag is set first because LeaveIdle reads it: switching helps off stops the timer,
  // switching them on starts it afresh.
  helps_is_available = value;
  LeaveIdle({.start_awaiting = true});
}

}  // namespace game
