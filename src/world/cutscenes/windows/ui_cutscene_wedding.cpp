/*
 * Runs the wedding windows: a text that appears and goes under a pink flash, an animation that
 * closes once it has opened, and a wardrobe whose dress parts open by number. The wardrobe reads
 * its lists from its text in Start, shows the opened parts at once and plays the others on the
 * "open" animation event.
 */
#include "world/cutscenes/windows/ui_cutscene_wedding.h"

#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "ui/place.h"
#include "world/cutscenes/model/cutscene_nodes.h"

namespace game {
namespace {

// A part's number in the data is its index here, so a new order would open other parts.
constexpr const char* DRESS_PARTS[] = {"veil",  "shoes",  "earings",  "diadem",  "necklace",
                                       "dress", "gloves", "pelerine", "ottoman", "bouquet"};

// Rises for half of its time and falls for the other; one too short for that is a flash.
float PinkFlash(float time, float half) {
  // This also keeps a zero half out of the divisions below.
  if (half < 0.01f) return 1;
  return time < half ? Clamp01(time / half) : 1 - Clamp01((time - half) / half);
}

std::vector<WeddingDressPart> DressParts(const Data& list) {
  std::vector<WeddingDressPart> parts;
  // Anything but a number from 0 up to, not including, 10 is dropped, which keeps the index into
  // DRESS_PARTS in range.
  for (const Data& number : list.Items())
    if (number.IsNumber() && number.Number() >= 0 && number.Number() < std::size(DRESS_PARTS))
      parts.push_back(WeddingDressPart(int(number.Number())));
  return parts;
}

}  // namespace

void UICutsceneWeddingText::Start() {
  ShowCardBackground(Part("root/background"), true);
  Part("root/text").Write(text);
  Part("root/text").Show();
}

void UICutsceneWeddingText::SmartUpdate(const CutsceneDialog& dialog, double current_time) {
  const auto t = float((current_time - dialog.start * CutsceneDialog::FRAME) / dialog.duration_in_seconds());
  const float fade_in = dialog.fade_in_percent, fade_out = dialog.fade_out_percent;
  // The text switches at the peak of each flash. With both fades at 0.2, pink is full at t = 0.1
  // as the text appears, gone by 0.2, rises again from 0.8 and is full at 0.9 as the text goes.
  Part("root").As<CanvasGroup>().alpha = fade_in / 2 < t && t < 1 - fade_out / 2 ? 1 : 0;
  float& pink_alpha = Part("pink").As<CanvasGroup>().alpha;
  if (t < fade_in / 2 || (t <= fade_in && t < 1 - fade_out))
    pink_alpha = PinkFlash(t, fade_in / 2);
  else
    pink_alpha = t > 1 - fade_out ? PinkFlash(t - (1 - fade_out), fade_out / 2) : 0;
}

void UICutsceneWeddingAnimation::OnStart() {
  Part("root/text").Write(text);
  StartRoutine(CloseWhenOpened());
}

Task<void> UICutsceneWeddingAnimation::CloseWhenOpened() {
  co_await WaitUntilOpened();
  CloseSelf();
}

WeddingDressState WeddingDressState::Parse(const std::string& text) {
  try {
    const Data data = Data::Parse(text);
    return {DressParts(data["open"]), DressParts(data["opened"])};
  } catch (const Error&) {
    // A text that can't be parsed gives two empty lists: no part plays, and the window still steps
    // and closes.
    return {};
  }
}

void UICutsceneWeddingDress::Start() {
  UICutscenePagedNote::Start();
  SetupContinueButtons(Part("object_anchor/object_anim"));
  AddCloseCb(OnProceed);
  state = WeddingDressState::Parse(text);
  Play(state.opened, "opened");
}

void UICutsceneWeddingDress::OnAnimationEvent(const std::string& name) {
  if (name == "open") Play(state.open, "open");
}

void UICutsceneWeddingDress::Play(const std::vector<WeddingDressPart>& parts, NameHash animation) {
  const Place dress = Part("object_anchor/object_anim/wardrobe/dress");
  for (const WeddingDressPart part : parts) dress[DRESS_PARTS[int(part)]].As<Animator>().Play(animation);
}

}  // namespace game
