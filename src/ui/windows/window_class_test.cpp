/*
 * Checks the registry's rules for names and derivation, a window that fails in its update and is
 * then destructed, and the way a components window hands its injector to its components.
 */
#include "ui/windows/window_class.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/base/error.h"
#include "engine/scene/scene.h"
#include "ui/windows/ui_components_window.h"

namespace game {
namespace {

class Safe final : public UISafeWindowBase {
 public:
  static constexpr const char* NAME = "Safe";
  void SafeUpdate() override {
    ++updates;
    if (fails) throw Error("broken");
  }
  int updates = 0;
  bool fails = false;
};
class Namesake final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Safe";
};

TEST(WindowClass, IsFoundByItsName) {
  WindowClass::Register<Safe>();
  // A second call passes because Of gives the same object each time; Namesake below brings another
  // object under the same name and is refused.
  WindowClass::Register<Safe>();
  EXPECT_EQ(WindowClass::Find("Safe"), &WindowClass::Of<Safe>());
  EXPECT_EQ(WindowClass::Find("UITornGlove"), nullptr);
  EXPECT_THROW(WindowClass::Register<Namesake>(), Error);
  EXPECT_TRUE(WindowClass::Of<UISafeWindowBase>().IsAssignableFrom(WindowClass::Of<Safe>()));
  EXPECT_FALSE(WindowClass::Of<Safe>().IsAssignableFrom(WindowClass::Of<UISafeWindowBase>()));
}

TEST(SafeWindow, IsNotCalledOnceItsEndHasBegun) {
  Scenes scenes;
  auto& window = Entity::New<Safe>(SceneObject::Create("window"));
  window.fails = true;
  EXPECT_THROW(window.Update(), Error);
  EXPECT_EQ(window.methods_running_stack, 0);
  Entity::Destruct(&window);
  window.Update();
  window.FixedUpdate();
  // The count goes up before the throw, so the failed update makes 1, and the calls after Destruct
  // add nothing.
  EXPECT_EQ(window.updates, 1);

  window.is_running(false);
  EXPECT_FALSE(window.is_running());
  for (const bool value : {true, true, true, false}) window.is_running(value);
  // Three times true less one false is 2. Had the lone false above taken the count to -1, this
  // would be 1.
  EXPECT_EQ(window.methods_running_stack, 2);
}

TEST(ComponentsWindow, GivesItsComponentsWhatTheyNeed) {
  struct Hall {
    int guests = 0;
  };
  struct Guest : UIComponent {
    void Resolve(UIInjector& injector) override { ++injector.Get<Hall>()->guests; }
  };
  struct House : UIComponentsWindow {
    void FillInjector(UIInjector& injector) override {
      ++filled;
      injector.Set(hall);
    }
    int filled = 0;
    Hall hall;
  };
  Scenes scenes;
  auto& house = SceneObject::Create("house").Add<House>();
  SceneObject::Create("sleeper", &house.Owner()).Add<Guest>().Owner().SetActive(false);
  house.Owner().Add<Guest>();
  house.Resolve();
  // One guest sits on an inactive child and one on the house itself, and both are resolved from an
  // injector that was filled once.
  EXPECT_EQ(house.hall.guests, 2);
  EXPECT_EQ(house.filled, 1);
  EXPECT_EQ(house.injector().Get<Guest>(), nullptr);
}

}  // namespace
}  // namespace game
