// The device that draws through the graphics card of a window.
#include <SDL.h>

#include <filesystem>
#include <memory>
#include <string_view>
#include <system_error>

#include "engine/device/device.h"
#include "engine/drawing/texture.h"

namespace engine {
namespace {

struct CardTexture final : Texture::DeviceCopy {
  ~CardTexture() override {
    if (!renderer.expired()) SDL_DestroyTexture(texture);  // or it went with the renderer
  }
  // Weak, so that textures don't keep the renderer of a replaced device alive. Once it is gone,
  // SDL has freed its textures too and the pointer below is stale.
  std::weak_ptr<SDL_Renderer> renderer;
  SDL_Texture* texture = nullptr;
  std::uint64_t version = 0;
  int width = 0, height = 0;
};

// For colours already multiplied by their alpha: result = source + destination * (1 - source
// alpha), and the same for alpha. Half clear red (0.5, 0, 0, 0.5) over white gives (1, 0.5, 0.5,
// 1).
SDL_BlendMode OverByMultipliedAlpha() {
  return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                    SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

class CardDevice final : public Device {
 public:
  explicit CardDevice(std::shared_ptr<SDL_Renderer> renderer) : renderer_(std::move(renderer)) {}

  void Draw(Texture* into, std::span<const DrawPass> passes) override {
    SDL_Renderer* renderer = renderer_.get();
    SDL_SetRenderTarget(renderer, into ? OnCard(*into) : nullptr);
    SDL_RenderSetClipRect(renderer, nullptr);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, into ? 0 : 255);
    SDL_RenderClear(renderer);
    for (const DrawPass& pass : passes) Draw(pass);
  }

  Picture Read(const Texture* target) override {
    int width = 0, height = 0;
    SDL_SetRenderTarget(renderer_.get(), target ? OnCard(*target) : nullptr);
    SDL_GetRendererOutputSize(renderer_.get(), &width, &height);
    if (target) width = target->Width(), height = target->Height();
    Picture picture(width, height);
    SDL_RenderReadPixels(renderer_.get(), nullptr, SDL_PIXELFORMAT_ARGB8888, picture.pixels.data(), width * 4);
    return picture;
  }

  // The last Draw or Read may have left a texture as the target. SDL doesn't promise to keep the
  // back buffer after this, so read the screen before.
  void Present() override {
    SDL_SetRenderTarget(renderer_.get(), nullptr);
    SDL_RenderPresent(renderer_.get());
  }

  void PresentAgain() override {}    // every frame is presented whole
  void Resize(int, int) override {}  // the renderer follows its window

 private:
  void Draw(const DrawPass& pass) {
    SDL_Renderer* renderer = renderer_.get();
    const SDL_Rect part{pass.x, pass.y, pass.width, pass.height};
    // Only the clip is set, no viewport, so vertices count from the corner of the whole target and
    // not of the pass.
    SDL_RenderSetClipRect(renderer, &part);
    if (pass.clears) {
      const auto byte = [](float v) { return std::uint8_t(Clamp01(v) * 255 + 0.5f); };
      const Color& c = pass.background;
      // Without blending the fill replaces what is there; a clear background would otherwise let
      // earlier passes show through. The colour is multiplied to suit the blend mode: 0.5 at alpha
      // 0.5 gives 0.25 * 255 + 0.5, cut to 64.
      SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
      SDL_SetRenderDrawColor(renderer, byte(c.r * c.a), byte(c.g * c.a), byte(c.b * c.a), byte(c.a));
      SDL_RenderFillRect(renderer, &part);
    }
    for (const DrawList::Batch& batch : pass.list.batches) {
      // The pointers start at the batch's first vertex, so its indices count from there. Position,
      // colour and texture coordinates lie together in a DrawVertex, hence the same stride for all
      // three. The 4 at the end is the size of an index in bytes.
      const DrawVertex* first = pass.list.vertices.data() + batch.first_vertex;
      SDL_RenderGeometryRaw(renderer, OnCard(*batch.texture), &first->x, sizeof *first,
                            reinterpret_cast<const SDL_Color*>(&first->color), sizeof *first, &first->u, sizeof *first,
                            batch.vertex_count, pass.list.indices.data() + batch.first_index, batch.index_count, 4);
    }
  }

  SDL_Texture* OnCard(const Texture& texture) {
    auto* copy = dynamic_cast<CardTexture*>(texture.device_copy.get());
    // The cast gives null for a missing copy and also for one left by the device in memory, which
    // keeps another type there. A copy of the wrong size is replaced as well.
    if (!copy || copy->width != texture.Width() || copy->height != texture.Height()) {
      auto made = std::make_unique<CardTexture>();
      made->renderer = renderer_;
      made->width = texture.Width();
      made->height = texture.Height();
      made->texture = SDL_CreateTexture(renderer_.get(), SDL_PIXELFORMAT_ARGB8888,
                                        texture.IsTarget() ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC,
                                        texture.Width(), texture.Height());
      SDL_SetTextureBlendMode(made->texture, OverByMultipliedAlpha());
      SDL_SetTextureScaleMode(made->texture, SDL_ScaleModeLinear);
      copy = made.get();
      texture.device_copy = std::move(made);
    }
    // A target's pixels are made on the card, and an upload would overwrite them. Other textures
    // go up whole, and only when their version has moved.
    if (!texture.IsTarget() && copy->version != texture.Version()) {
      SDL_UpdateTexture(copy->texture, nullptr, texture.Pixels().pixels.data(), texture.Width() * 4);
      copy->version = texture.Version();
    }
    return copy->texture;
  }

  std::shared_ptr<SDL_Renderer> renderer_;
};

// HasCard tells whether the system knows of a card at all. Asking its drivers takes a quarter of the time to the first
// picture.
bool HasCard() {
  for (const char* device : {"/dev/nvidiactl", "/dev/dxg"})
    if (std::filesystem::exists(device)) return true;
  // With the error argument a missing /dev/dri gives an empty range instead of an exception, so
  // the answer is no.
  std::error_code error;
  for (const auto& device : std::filesystem::directory_iterator("/dev/dri", error))
    if (device.path().filename().string().starts_with("renderD")) return true;
  return false;
}

// Drivers that only imitate a card are slower than drawing into memory.
bool IsImitated() {
  using GetString = const unsigned char* (*)(unsigned);
  const auto get_string = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  constexpr unsigned RENDERER_NAME = 0x1F01;
  const unsigned char* name = get_string ? get_string(RENDERER_NAME) : nullptr;
  if (!name) return false;
  const std::string_view text(reinterpret_cast<const char*>(name));
  return text.find("llvmpipe") != text.npos || text.find("softpipe") != text.npos ||
         text.find("SwiftShader") != text.npos;
}

}  // namespace

// The cheap look for a card comes first. IsImitated needs the context that creating the renderer
// has made current, so it can't move up. Giving none after that destroys the renderer again.
std::unique_ptr<Device> Device::OnGraphicsCard(SDL_Window* window) {
  if (!HasCard()) return nullptr;
  std::shared_ptr<SDL_Renderer> renderer(
      SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC | SDL_RENDERER_TARGETTEXTURE),
      [](SDL_Renderer* made) {
        if (made) SDL_DestroyRenderer(made);
      });
  if (!renderer || IsImitated()) return nullptr;
  SDL_Texture* probe = SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, 1, 1);
  // Not every SDL renderer takes a composed blend mode, so a texture of one pixel tries it out.
  const bool can_blend = probe && SDL_SetTextureBlendMode(probe, OverByMultipliedAlpha()) == 0;
  if (probe) SDL_DestroyTexture(probe);
  return can_blend ? std::make_unique<CardDevice>(std::move(renderer)) : nullptr;
}

}  // namespace engine
