/*
 * Shows one tile with a chip lent by Assets, and gives it back when the view ends. The constructor
 * empties the chip, draws the suit and listens to the tile; after that the owner places it and
 * says through Update whether it is free. A tap only raises OnClick: the selected and hinted looks
 * change when the tile itself tells of it.
 */
#include "events/mahjong/windows/mahjong_tile_view.h"

#include "assets/assets.h"
#include "engine/motion/tween.h"
#include "records/events/mahjong_field.h"
#include "ui/place.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

constexpr float SPAWN_HEIGHT = 750, SPAWN_SECONDS = 0.8f;
constexpr const char* PARTS[] = {"tile_plate/chip", "tile_plate/plate", "tile_plate/plate_reward",
                                 "tile_plate/reward_vfx", "move_chips_vfx"};

// The chip may have served another tile before, so the constructor has to reset it before it is
// drawn. The destructor gives it back.
SceneObject& BorrowChip(const MahjongTile& tile, SceneObject& layer_root) {
  SceneObject& chip = *Assets::Request(std::string("ui/event/mahjong/mahjong_chips/") +
                                       (tile.slot.box ? "mahjong_chip_big" : "mahjong_chip"));
  chip.SetName("mahjong_chip_" + tile.GetIndex());
  chip.SetParent(&layer_root, Keep::Local);
  chip.SetActive(true);
  return chip;
}

// A part that the chip doesn't have is passed over.
void Show(Place chip, const char* part, bool is_shown) {
  if (const Place found = chip.Find(part)) found.Show(is_shown);
}

}  // namespace

MahjongTileView::MahjongTileView(MahjongTile& tile, SceneObject& layer_root)
    : tile(tile), view(BorrowChip(tile, layer_root)), layer_root(layer_root), animator(AsComponent<Animator>(view)) {
  Reset();
  UpdateSuit();
  Place(view).OnPress([this] { OnClickTile(); });
  handlers.push_back(tile.OnSelect.Subscribe([this](bool is_on) {
    // A tile that is let go while still hinted at goes back to the hint look, not to the plain
    // one.
    is_selected = is_on;
    Mark(is_on ? "select" : is_hinted ? "hint" : "unselect");
  }));
  handlers.push_back(tile.OnHint.Subscribe([this](bool is_on) {
    is_hinted = is_on;
    if (!is_selected) Mark(is_on ? "hint" : "unhint");
  }));
  handlers.push_back(tile.OnMistake.Subscribe([this] {
    if (!is_hinted) SetTrigger("mistake");
    Sound::PlayOnceAt("sound/ui/mahjong/mahjong_wrongmove_sfx");
  }));
}

// Mark resets the triggers that were set before in the same frame: they must not come into force in the next one.
void MahjongTileView::Mark(NameHash trigger) {
  // If a tile is let go and selected again within one frame, "unselect" is cleared here and only
  // "select" is left.
  for (const char* overtaken : {"select", "unselect", "hint", "unhint"}) animator.ResetTrigger(overtaken);
  SetTrigger(trigger);
}

MahjongTileView::~MahjongTileView() {
  // The tweens end first, or they would go on moving a chip that is no longer this view's.
  Tweens::Get().StopAllOn(view);
  Assets::Release(&view);
}

void MahjongTileView::Reset() {
  is_selected = is_hinted = false;
  animator.Play("StateReset");
  view.transform.SetLocalScale(Vec3::One());
  Show(view, "locked", false);
  for (const char* part : PARTS) Show(view, part, false);
}

void MahjongTileView::UpdateSuit() {
  view.SetActive(tile.IsActive());
  if (!tile.IsActive()) return;
  const bool is_special = tile.is_bonus || tile.is_box;
  if (const Place chip = Place(view).Find("tile_plate/chip"))
    chip.Draw(tile.conf_suit->prefab, SpriteFit::PreserveHeight);
  Show(view, "tile_plate/chip", !is_special);
  Show(view, "tile_plate/plate", !is_special);
  Show(view, "tile_plate/plate_reward", is_special);
}

void MahjongTileView::UpdateRepartition(SceneObject& transit_parent) {
  view.SetActive(true);
  Reset();
  UpdateSuit();
  view.SetParent(&transit_parent, Keep::Local);
  view.SetParent(&layer_root, Keep::Local);
  tile.mark_repair = false;
}

// A bonus and a box both shine when free, but only the bonus has the reward effect.
void MahjongTileView::Update(bool is_free) {
  can_be_tapped = is_free && tile.IsActive();
  Show(view, "locked", !is_free);
  const bool shines = is_free && (tile.is_bonus || tile.is_box);
  Show(view, "tile_plate/shining_vfx", shines);
  Show(view, "tile_plate/reward_vfx", is_free && tile.is_bonus);
}

void MahjongTileView::UpdatePosition() {
  // x and y count half tiles, and layer 1 has no lift. For x 4, y 2, layer 3 the lift is 8, which
  // gives 4 * 38.5 - 8 = 146 and 8 - 77 = -69.
  const float lift = TILE_LAYER * float(tile.layer() - 1);
  view.transform.SetLocalPosition({float(tile.x()) * TILE_SIZE / 2 - lift, lift - float(tile.y()) * TILE_SIZE / 2});
  start_position = view.transform.Position();
}

Task<void> MahjongTileView::Spawn(float delay) {
  // This also sets start_position, the world position that the fall ends at, so it must come
  // before the chip is raised.
  UpdatePosition();
  Vec3 above = view.transform.LocalPosition();
  above.y = SPAWN_HEIGHT;
  view.transform.SetLocalPosition(above);
  view.SetActive(!tile.IsMerged());
  Tweens::Get().MoveTo(view, start_position, SPAWN_SECONDS, {.delay = delay, .easing = Easing::QuadraticEaseOut});
  co_await Seconds{delay + SPAWN_SECONDS};
}

void MahjongTileView::OnClickTile() {
  // Taps are dropped while the last change of selection still plays.
  if (!can_be_tapped || IsIn("select") || IsIn("unselect")) return;
  OnClick(tile);
  Sound::PlayOnceAt("sound/swap/swap_2");
}

void MahjongTileView::BrakeUp() {
  // Taps end at once, while the chip is still seen to break.
  can_be_tapped = false;
  SetTrigger(tile.is_bonus ? "destroy_reward" : "destroy");
}

}  // namespace game
