// The bench draws a busy board: 81 cells, 80 chips of three pictures, effects, and a head-up display with texts.
#include <SDL.h>

#include <cstdio>
#include <cstdlib>
#include <map>
#include <memory>
#include <new>
#include <string>

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/device/device.h"
#include "engine/device/stage.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/texture.h"
#include "engine/drawing/tile_map.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "tools/bench/bench.h"

namespace {
int allocations = 0;
}

void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
  std::free(memory);
}

namespace engine {
namespace {

// SdlDevice draws the same triangles through SDL's own software renderer.
class SdlDevice final : public Device {
 public:
  SdlDevice()
      : surface_(SDL_CreateRGBSurfaceWithFormat(0, 1334, 750, 32, SDL_PIXELFORMAT_ARGB8888)),
        renderer_(SDL_CreateSoftwareRenderer(surface_)) {}

  void Draw(Texture*, std::span<const DrawPass> passes) override {
    SDL_RenderClear(renderer_);
    const DrawList& list = passes[0].list;
    for (const DrawList::Batch& batch : list.batches) {
      const DrawVertex* first = list.vertices.data() + batch.first_vertex;
      SDL_RenderGeometryRaw(renderer_, TextureOf(*batch.texture), &first->x, sizeof *first,
                            reinterpret_cast<const SDL_Color*>(&first->color), sizeof *first, &first->u, sizeof *first,
                            batch.vertex_count, list.indices.data() + batch.first_index, batch.index_count, 4);
    }
    SDL_RenderFlush(renderer_);
  }
  Picture Read(const Texture*) override { return {}; }
  void Present() override {}
  void PresentAgain() override {}
  void Resize(int, int) override {}

 private:
  SDL_Texture* TextureOf(const Texture& texture) {
    SDL_Texture*& made = textures_[&texture];
    if (!made) {
      made = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, texture.Width(),
                               texture.Height());
      SDL_UpdateTexture(made, nullptr, texture.Pixels().pixels.data(), texture.Width() * 4);
      SDL_SetTextureBlendMode(made, SDL_BLENDMODE_BLEND);
      SDL_SetTextureScaleMode(made, SDL_ScaleModeLinear);
    }
    return made;
  }

  SDL_Surface* surface_;
  SDL_Renderer* renderer_;
  std::map<const Texture*, SDL_Texture*> textures_;
};

// NoDevice draws nothing: what is left is the work before the triangles.
class NoDevice final : public Device {
 public:
  void Draw(Texture*, std::span<const DrawPass>) override {}
  Picture Read(const Texture*) override { return {}; }
  void Present() override {}
  void PresentAgain() override {}
  void Resize(int, int) override {}
};

class SwitchedDevice final : public Device {
 public:
  void Draw(Texture* into, std::span<const DrawPass> passes) override { now->Draw(into, passes); }
  Picture Read(const Texture* target) override { return now->Read(target); }
  void Present() override {}
  void PresentAgain() override {}
  void Resize(int, int) override {}
  Device* now = nullptr;
};

SpriteRenderer& AddSprite(SceneObject& parent, const char* path, Vec2 position, int order, float size) {
  auto& object = SceneObject::Create("sprite", &parent);
  object.transform.SetLocalPosition(position);
  auto& renderer = object.Add<SpriteRenderer>();
  renderer.sprite = &Sprite::Load(path);
  renderer.size = {size, size};
  renderer.order = order;
  return renderer;
}

void BuildBoard() {
  auto& eye = SceneObject::Create("camera").Add<Camera>();
  eye.SetSize(750 / PIXELS_PER_UNIT / 2);
  auto& board = SceneObject::Create("board");
  board.transform.SetPosition({-4.5f, -4.5f, 0});
  auto& background = AddSprite(board, "ui/panel_inner", {4.5f, 4.5f}, -100, 1);
  background.size = {17.6f, 9.9f};
  background.fit = SpriteFit::Sliced;
  auto& tiles = SceneObject::Create("tiles", &board).Add<TileLayer>();
  const auto set = TileSet::Load("ui/panel_inner");
  for (int x = 0; x < 9; ++x)
    for (int y = 0; y < 9; ++y) tiles.SetTile(x, y, set);
  for (int i = 0; i < 80; ++i) {
    const Vec2 cell{float(i % 9) + 0.5f, float(i / 9) + 0.5f};
    AddSprite(board, "ui/button_round", cell, 100 + i, 0.96f);
    AddSprite(board, "ui/check", cell, 101 + i, 0.6f);
    AddSprite(board, "ui/cross", cell, 102 + i, 0.3f).color.a = 0.7f;
  }
  for (int i = 0; i < 24; ++i)
    AddSprite(board, "ui/close", {float(i % 6) * 1.5f, float(i / 6) * 2.1f}, 1000 + i, 1.4f)
        .Placement()
        .SetLocalEuler({0, 0, float(i) * 17});

  auto& hud = SceneObject::Create("hud");
  hud.Add<CanvasScaler>();
  hud.Add<Canvas>();
  for (int i = 0; i < 12; ++i) {
    auto& panel = SceneObject::Create("panel", &hud);
    auto& rect = panel.Add<RectTransform>();
    rect.SetSize({150, 100});
    rect.SetAnchoredPosition({i % 2 ? 570.f : -570.f, float(i / 2) * 110 - 280});
    panel.Add<Image>().sprite = &Sprite::Load("ui/panel");
    auto& label = SceneObject::Create("txt", &panel).Add<Label>();
    label.text = "Goal " + std::to_string(i);
    label.outline = 2;
  }
}

struct BusyBoard {
  Scenes scenes;
  std::unique_ptr<Device> ours = Device::InMemory(1334, 750);
  SdlDevice theirs;
  NoDevice none;
  SwitchedDevice* device;
  bool is_moved = false;

  BusyBoard() {
    auto switched = std::make_unique<SwitchedDevice>();
    device = switched.get();
    Device::Set(std::move(switched));
    BuildBoard();
    for (int i = 0; i < 5; ++i) scenes.Step(1 / 60.f), Draw(*ours);
  }
  ~BusyBoard() { Device::Set(nullptr); }

  // The view moves each time, for nothing else would be drawn anew.
  void Draw(Device& on) {
    device->now = &on;
    is_moved = !is_moved;
    Camera::OfInterface()->Placement().SetPosition({is_moved ? 1 / PIXELS_PER_UNIT : 0, 0, 0});
    Stage::Get().Draw();
  }
};

const Bench board("draw a busy board", [](Bench& bench) {
  const auto busy = std::make_shared<BusyBoard>();
  const int before = allocations;
  for (int i = 0; i < 100; ++i) busy->Draw(*busy->ours);
  std::printf("allocations in 100 frames of a busy board: %d\n", allocations - before);

  bench.ours([busy] { busy->Draw(*busy->ours); });
  bench.against("without its pixels", [busy] { busy->Draw(busy->none); });
  bench.against("SDL's software renderer", [busy] { busy->Draw(busy->theirs); });
});

}  // namespace
}  // namespace engine
