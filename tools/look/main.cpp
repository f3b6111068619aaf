// Draws layouts into a picture: house_look picture.png ui/m3_start [name=text ...]
//
// Windows fill the picture. Several layouts stand side by side, those of the board one unit apart on its
// cells. After a layout, "path=text" writes into a label, "path#ui/panel" changes a picture, "path!" hides or
// shows an object and "path?state" plays an animator's state. "@m3/levels/007" shows a level in the board's
// window, "@locations/mansion" a location (location.h).
#include <cstdio>
#include <string>
#include <vector>

#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/content/layout.h"
#include "engine/device/program.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/input/event_system.h"
#include "engine/motion/animator.h"
#include "level.h"
#include "location.h"
#include "match3/view/register_m3_view.h"
#include "ui/register_ui.h"

using namespace engine;

namespace {

template <class T>
T& Part(SceneObject& object) {
  if (T* part = object.GetInChildren<T>(Search::AlsoInactive)) return *part;
  throw Error(object.Path() + " has no " + T::NAME);
}

void Change(SceneObject& layout, const std::string& change, std::size_t sign) {
  SceneObject* object = sign == 0 ? &layout : layout.Find(change.substr(0, sign));
  if (!object) throw Error("no " + change.substr(0, sign));
  const std::string value = change.substr(sign + 1);
  if (change[sign] == '!')
    object->SetActive(!object->IsActiveSelf());
  else if (change[sign] == '?')
    Part<Animator>(*object).Play(value);
  else if (change[sign] == '=')
    Part<Label>(*object).text = value;
  else if (auto* renderer = object->Get<SpriteRenderer>())
    renderer->sprite = &Sprite::Load(value);
  else
    Part<Image>(*object).sprite = &Sprite::Load(value);
}

void Build(const std::vector<std::string>& arguments) {
  game::RegisterUI();
  game::RegisterM3View();
  if (arguments.front().starts_with("@locations/")) return game::ShowLocation(arguments);
  if (arguments.front().starts_with('@')) return game::ShowLevel(arguments.front());
  SceneObject::Create("events").Add<EventSystem>();
  auto& eye = SceneObject::Create("camera").Add<Camera>();
  eye.SetSize(750 / PIXELS_PER_UNIT / 2);
  eye.background = {0.55f, 0.72f, 0.6f, 1};
  SceneObject* layout = nullptr;
  int place = 0;
  for (const std::string& argument : arguments) {
    const std::size_t sign = argument.find_first_of("=!?#");
    if (sign != argument.npos) {
      Change(*layout, argument, sign);
      continue;
    }
    layout = &MakeLayout(argument);
    if (layout->Get<Canvas>()) continue;
    const Vec3 position{static_cast<float>(place % 12) * 1.25f - 6.9f, 3.7f - static_cast<float>(place / 12) * 1.25f,
                        0};
    auto& cell = SceneObject::Create("cell").Add<SpriteRenderer>();
    cell.sprite = &Sprite::Load("m3/cell");
    cell.order = -100000;
    cell.Owner().transform.SetLocalPosition(position);
    layout->transform.SetLocalPosition(position);
    ++place;
  }
}

}  // namespace

int main(int argc, char** argv) {
  ProgramOptions options;
  options.headless = true;
  options.seconds = 1.5;
  if (!options.Read(argc, argv)) return 2;
  if (argc < 3) return std::fprintf(stderr, "usage: %s picture.png layout... [--seconds 2]\n", argv[0]), 2;
  options.shot = argv[1];
  const std::vector<std::string> arguments(argv + 2, argv + argc);
  return RunProgram(options, [&] { Build(arguments); });
}
