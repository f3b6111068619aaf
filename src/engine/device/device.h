// Device draws lists of triangles and shows the result: into memory, or through the graphics card of a
// window.
#pragma once

#include <memory>

#include "engine/base/math.h"
#include "engine/drawing/draw_list.h"
#include "engine/drawing/picture.h"

struct SDL_Window;

namespace engine {

class Texture;

struct DrawTarget {
  Texture* texture = nullptr;               // none: the screen
  int x = 0, y = 0, width = 0, height = 0;  // the part that may be drawn, from the top left
  bool clears = false;
  Color background;
};

class Device {
 public:
  virtual ~Device() = default;
  virtual void Draw(const DrawTarget& target, const DrawList& list) = 0;
  virtual Picture Read(const Texture* target) = 0;  // none: the screen
  virtual void Present() = 0;
  virtual void Resize(int width, int height) = 0;

  static Device& Get();  // draws into memory unless a window has set another
  static void Set(std::unique_ptr<Device> device);
  static std::unique_ptr<Device> InMemory(int width, int height, SDL_Window* shown_in = nullptr);
  // None if the machine has no graphics card that helps.
  static std::unique_ptr<Device> OnGraphicsCard(SDL_Window* window);
};

}  // namespace engine
