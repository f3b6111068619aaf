// The program: a window, or a run without one, with the first scene in it.
#include <string>

#include "engine/button.h"
#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/event_system.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/program.h"
#include "engine/scene_object.h"

using namespace engine;

namespace {

RectTransform& Place(SceneObject& object, Vec2 position, Vec2 size) {
  auto& rect = object.GetOrAdd<RectTransform>();
  rect.SetSize(size);
  rect.SetAnchoredPosition(position);
  return rect;
}

Image& AddImage(SceneObject& parent, const char* sprite, Vec2 position, Vec2 size) {
  auto& object = SceneObject::Create(sprite, &parent);
  Place(object, position, size);
  auto& image = object.Add<Image>();
  image.sprite = &Sprite::Load(sprite);
  return image;
}

Label& AddLabel(SceneObject& parent, std::string text, Vec2 position, Vec2 size, float font_size) {
  auto& object = SceneObject::Create("txt", &parent);
  Place(object, position, size);
  auto& label = object.Add<Label>();
  label.text = std::move(text);
  label.font_size = font_size;
  label.color = {0.36f, 0.2f, 0.1f, 1};
  return label;
}

Button& AddButton(SceneObject& parent, const char* sprite, std::string text, Vec2 position, Vec2 size) {
  auto& image = AddImage(parent, sprite, position, size);
  auto& label = AddLabel(image.Owner(), std::move(text), {0, 5}, {size.x - 40, size.y - 20}, 40);
  label.color = {};
  label.outline = 2.5f;
  label.min_size = 18;
  return image.Owner().Add<Button>();
}

void BuildDemo() {
  auto& root = SceneObject::Create("ui_root");
  root.Add<EventSystem>();
  auto& eye = SceneObject::Create("camera", &root).Add<Camera>();
  eye.SetSize(750 / kPixelsPerUnit / 2);
  eye.background = {0.62f, 0.84f, 0.86f, 1};

  auto& window = SceneObject::Create("window", &root);
  window.Add<CanvasScaler>();
  window.Add<Canvas>();
  window.Add<Raycaster>();
  AddImage(window, "ui/panel", {0, -10}, {760, 520});
  auto& title = AddLabel(AddImage(window, "ui/ribbon", {0, 235}, {520, 100}).Owner(), "Level 25", {0, 6},
                         {360, 70}, 48);
  title.color = {};
  title.outline = 3;
  AddLabel(window,
           "Collect <color=#a8090c>12 cherries</color> and <b>3 keys</b>!\nПривет, сад! 안녕하세요 "
           "こんにちは、庭！\nGrüße, été, niño",
           {0, 95}, {640, 170}, 32);
  AddImage(window, "ui/bar_back", {0, -30}, {460, 44});
  auto& bar = AddImage(window, "ui/bar_fill", {0, -29}, {448, 34});
  bar.kind = ImageKind::Filled;
  bar.fill_amount = 0.62f;
  auto& count = AddLabel(window, "0", {0, -95}, {400, 50}, 30);
  auto& play = AddButton(window, "ui/button_green", "Play", {-170, -185}, {280, 110});
  auto& more = AddButton(window, "ui/button_blue", "+5 moves", {170, -185}, {280, 110});
  play.on_click.Add([taps = 0, &count]() mutable { count.text = std::to_string(++taps); });
  more.on_click.Add([&bar] { bar.fill_amount = bar.fill_amount >= 1 ? 0 : bar.fill_amount + 0.1f; });
  AddImage(window, "ui/close", {365, 225}, {84, 84}).Owner().Add<Button>().on_click.Add(RequestQuit);
}

}  // namespace

int main(int argc, char** argv) {
  ProgramOptions options;
  options.title = "House";
  if (!options.Read(argc, argv)) return 2;
  return RunProgram(options, BuildDemo);
}
