// The title screen: an illustrated book over the world, with the button that starts the game, the offers to keep
// progress in an account, and the player's switches. While a new chapter loads, the same book turns its page.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/coding/crc32.h"
#include "engine/drawing/render_texture.h"
#include "engine/input/pointer_events.h"
#include "engine/motion/animator.h"
#include "ui/loading/ui_loading_hud.h"
#include "ui/place.h"
#include "ui/windows/ui_meta.h"

namespace game {

class ProtoStoryChapter;
class ProtoStorySection;
class Story;

class UITitleScreen final : public UILoadingHud, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UITitleScreen";
  static const UIMeta Meta;
  static constexpr std::uint32_t ASSET_MARK = Crc32::Compute("UITitleScreen");
  static constexpr const char* BOOK_PAGE_PREFAB = "ui/entrance_screen_texture";
  static constexpr std::int32_t AB_AS_GUEST_ENTRANCE_SCREEN_CONFIRMATION_ENABLED = 1;

  enum class Mode : std::int32_t { StartGame = 0, SwitchChapter = 1 };

  UITitleScreen() = default;
  UITitleScreen(const UITitleScreen&) = delete;

  // `Show` ends when the screen is open. OnComplete is called when the screen is gone, if the player went on.
  static Task<void> Show(Mode mode, std::function<void()> OnOpen, std::function<void()> OnComplete);
  static void RefreshSignInButtons();

  void Start() override;
  void OnClose() override;
  void OnRelease() override;
  bool OnAndroidBack() override { return false; }
  void OnPointerClick(PointerEvent&) override { ProceedWithChapterPageFlip(); }
  void ProceedWithChapterPageFlip();

  Mode mode = Mode::StartGame;
  std::function<void()> OnStartGame;
  bool start_game_pressed = false;

 private:
  class ChapterFlipAwaitUserInput;
  struct Facts;  // about the player's accounts; they decide which buttons show

  // Buttons
  Facts GetFacts() const;
  bool UsesLoginLayout() const;  // there are offers to sign in
  void SetupButtons();
  void SetupSettingsTray();
  void SetupSaveProgressButtons();
  void SetupSocialButton(const std::string& path);
  void SetupLabel(const std::string& path, const char* text);
  void UpdateButtonsVisibility();
  void SwitchUIToConnectedState();

  // Answers to the buttons
  struct StartOptions {
    bool as_guest_screen = false;
    bool with_confirmation = false;
  };
  static Task<void> HandleStartButton(Ref<UITitleScreen> self, StartOptions options);
  void HandleStartAsGuestButton();
  bool ShouldTryRecoveryViaCode() const;
  void FacebookLogin(SceneObject* button, bool with_confirmation);
  void AppleLogin(SceneObject& button);
  static void ConfirmStartFromScratch();

  // Animations
  void SetupStartGameAnimations();
  void SetupChapterAnimations();

  // The book
  static Task<void> EnsureBookContents(Ref<UITitleScreen> self);
  static Task<void> FillCurrentChapterContents(Ref<UITitleScreen> self);
  static Task<void> FillPrevChapterContents(Ref<UITitleScreen> self);
  void FillChapterText(const ProtoStorySection* section, const ProtoStoryChapter* chapter, const std::string& prefix);
  void RenderIllustration(const std::string& image_path);
  void ShowOnPage(bool last_chapter);
  static Task<void> TurnPage(Ref<UITitleScreen> self);
  static void RenderWorldTo(RenderTexture& texture);

  Place Buttons() { return Part("ui_safe_area/entrance_screen_anchor/entrance_screen_anim"); }

  Story* story = nullptr;
  std::int32_t ab_group = -1;
  Place book_root;
  Place book_page_content;
  bool book_contents_requested = false;
  std::vector<std::unique_ptr<RenderTexture>> imprints;  // the illustrations
  bool tried_recovery_via_code = false;
  bool is_recovering_via_code = false;
  bool chapter_page_flip_awaits_user_input = false;
  bool chapter_page_flip_proceed = false;
  NameHash ButtonsAnimationOpen, ButtonsAnimationClose;
};

}  // namespace game
