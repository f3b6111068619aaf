#include "ui/windows/window_class.h"

#include <gtest/gtest.h>

#include <set>
#include <string>

#include "engine/base/error.h"
#include "engine/base/utf8.h"
#include "engine/scene/scene.h"
#include "ui/dialogs/ui_cutscene_letter_base.h"
#include "ui/windows/ui_components_window.h"
#include "ui/windows/ui_metadata_bundle.h"
#include "ui/windows/window_table.h"

namespace game {
namespace {

TEST(WindowTable, HasEveryWindowOfTheGame) {
  const auto& all = UIMetadataBundle::Type2Meta();
  EXPECT_EQ(&all, &UIMetadataBundle::Type2Meta());
  EXPECT_EQ(WindowTable().size(), 774u);
  int dialogs = 0, in_front = 0, tinted = 0, without_layout = 0;
  std::set<std::string> layouts;
  for (const WindowRow& row : WindowTable()) {  // the tests' own windows join the others
    const UIMeta& meta = all.at(row.window);
    EXPECT_TRUE(IsValidUtf8(row.window));
    dialogs += meta.type == UIType::DIALOG;
    in_front += row.sorting_layer == "System";
    tinted += meta.has_background_tint_;
    without_layout += meta.prefab.empty();
    if (!meta.prefab.empty()) layouts.insert(meta.prefab);
  }
  EXPECT_EQ(dialogs, 195);
  EXPECT_EQ(in_front, 44);
  EXPECT_EQ(tinted, 675);
  EXPECT_EQ(without_layout, 9);
  EXPECT_EQ(layouts.size(), 637u);
  EXPECT_EQ(all.at("UIShop").prefab, "ui/shop");
  EXPECT_EQ(all.at("UILoadingFan").main_animator_path, "pattern/fan");
  EXPECT_TRUE(all.contains("UI\u0421ollectionReward"));
}

TEST(WindowTable, DimsTheScreenBehindLettersOnlyWhileSomethingIsLookedAt) {
  UIMeta letter = UIMetadataBundle::Type2Meta().at("UICutsceneLetterFather");
  EXPECT_FALSE(letter.has_background_tint());
  UICutsceneLetterBase::use_background_tint = true;
  EXPECT_TRUE(letter.has_background_tint());
  letter.has_background_tint(false);  // drops the condition for good
  EXPECT_FALSE(letter.has_background_tint());
  UICutsceneLetterBase::use_background_tint = false;
}

class Safe final : public UISafeWindowBase {
 public:
  static constexpr const char* kName = "Safe";
  void SafeUpdate() override {
    ++updates;
    if (fails) throw Error("broken");
  }
  int updates = 0;
  bool fails = false;
};
class Namesake final : public UIWindowBase {
 public:
  static constexpr const char* kName = "Safe";
};

TEST(WindowClass, IsFoundByItsName) {
  WindowClass::Register<Safe>();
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
  EXPECT_EQ(window.updates, 1);

  window.is_running(false);
  EXPECT_FALSE(window.is_running());
  for (const bool value : {true, true, true, false}) window.is_running(value);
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
  EXPECT_EQ(house.hall.guests, 2);
  EXPECT_EQ(house.filled, 1);
  EXPECT_EQ(house.injector().Get<Guest>(), nullptr);
}

}  // namespace
}  // namespace game
