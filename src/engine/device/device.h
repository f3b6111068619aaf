// Device draws lists of triangles and shows the result: into memory, or through the graphics card of a
// window.
#pragma once

#include <memory>
#include <span>

#include "engine/drawing/draw_list.h"
#include "engine/drawing/picture.h"

struct SDL_Window;

namespace engine {

class Texture;

class Device {
 public:
  virtual ~Device() = default;
  // A picture is always drawn whole, into a texture or, without one, for the screen: what no pass covers is black there
  // and clear in a texture.
  virtual void Draw(Texture* into, std::span<const DrawPass> passes) = 0;
  virtual Picture Read(const Texture* target) = 0;  // none: the screen
  virtual void Present() = 0;
  virtual void PresentAgain() = 0;  // the window has lost what it showed
  virtual void Resize(int width, int height) = 0;

  static Device& Get();  // draws into memory unless a window has set another
  static void Set(std::unique_ptr<Device> device);
  static std::unique_ptr<Device> InMemory(int width, int height, SDL_Window* shown_in = nullptr);
  // OnGraphicsCard gives none if the machine has no graphics card that helps.
  static std::unique_ptr<Device> OnGraphicsCard(SDL_Window* window);
};

}  // namespace engine
