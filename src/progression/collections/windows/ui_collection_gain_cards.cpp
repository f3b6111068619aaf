/*
 * Turns a reward into cards and deals them out in a window. Open settles which cards there are,
 * splits a long list over several windows and chains them through and_then. In each window Start
 * lays the cards face down and hidden on a table made for their number, then Reveal flies the
 * reward's icon to the counter and runs one RevealCard per card beside EndDealing. The icon
 * belongs to this code once handed to Open, and is destroyed on each path.
 */
#include "progression/collections/windows/ui_collection_gain_cards.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "ui/place.h"
#include "ui/rewards/flight_destination.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/widgets/continue_button.h"
#include "ui/windows/input_lock.h"
#include "ui/windows/layer.h"

namespace game {
namespace {

constexpr float DEALING_PACE = 0.2f;  // from card to card

// MoveIcon starts sideways slowly and upwards fast. The icon is destroyed at the end, or wherever the flight is cut
// off.
Task<void> MoveIcon(Ref<SceneObject> slot, Vec3 dst_pos, float target_scale, float duration) {
  // The Ref turns empty when its object is destroyed, so it is tested before the flight and again
  // after each frame. Without an icon the flight ends at once.
  if (!slot) co_return;
  const Subscription destroy([slot] {
    if (slot) slot->Destroy();
  });
  const Vec3 src_pos = slot->transform.Position(), src_scale = slot->transform.LocalScale();
  for (float t = 0; slot && t < 1;) {
    // Capping t at 1 makes the last step land exactly on the target, whatever the frame's length.
    t = std::min(t + Scenes::Get().clock.delta / duration, 1.0f);
    // Halfway, at t = 0.5, the icon has covered 0.25 of the way in x but 0.75 in y, which bends
    // its path.
    slot->transform.SetPosition(
        {Lerp(src_pos.x, dst_pos.x, t * t), Lerp(src_pos.y, dst_pos.y, t * (2 - t)), FlightDestination::DEPTH});
    slot->transform.SetLocalScale(Lerp(src_scale, src_scale * target_scale, t));
    if (t < 1) co_await NextFrame{};
  }
}

}  // namespace

void UICollectionGainCards::Open(const ItemAmount& reward, SceneObject* icon, Action and_then) {
  CollectionsManager& collections = *G::self->collections;
  // Cards stay unopened until the player has albums and their content is here.
  CollectionsManager::GeneratedCards cards;
  // While collections are disabled the list stays empty, and the overload below just finishes the
  // sequence.
  if (collections.IsEnabled()) cards = collections.ReplaceFakeCardsToRealCards(reward);
  Open(reward, std::move(cards), icon, std::move(and_then));
}

void UICollectionGainCards::Open(const ItemAmount& reward, CollectionsManager::GeneratedCards cards, SceneObject* icon,
                                 Action and_then) {
  // No more cards are shown than the reward holds: five cards for an amount of 3 become three. A
  // negative amount counts as 0.
  if (reward.amount < std::ssize(cards)) cards.resize(std::size_t(std::max<std::int64_t>(reward.amount, 0)));
  if (cards.empty()) {
    if (icon) icon->Destroy();
    if (and_then) and_then();
    return;
  }
  if (cards.size() > max_children) {
    const CollectionsManager::GeneratedCards rest(cards.begin() + max_children, cards.end());
    cards.resize(max_children);
    // The rest opens once this window is done, and the caller's and_then moves along to the last
    // window. With max_children + 2 cards, the second window shows two and then calls it. The icon
    // is passed on as null because it flies only in the first.
    and_then = [reward, rest, and_then] { Open(reward, rest, nullptr, and_then); };
  }
  // The window opens asynchronously, so the icon is held by a Ref in case it is destroyed in the
  // meantime.
  const auto init = [reward, cards, icon = Ref(icon)](UICollectionGainCards& window) {
    window.reward = reward;
    window.rewards = cards;
    window.icon = icon;
  };
  UI::OpenAsync<UICollectionGainCards>({.init = init, .and_then = and_then}).Forget();
}

void UICollectionGainCards::Start() {
  Part("title/title_text").Write(L::T("Ваши карты"));
  SetActiveAllChildren(Part("card_conteiner"), false);
  // The table is the parent of its first place. It must be active itself, but its places stay
  // hidden until RevealCard shows them one by one.
  SceneObject& table = *OnTable(0).Parent();
  table.SetActive(true);
  SetActiveAllChildren(table, false);
  for (std::size_t i = 0; i < rewards.size(); ++i) LayOutCard(i);

  ShowCardsLeft(rewards.size());
  Part("bottom_card_counter").Hide();
  Part("bottom_card_counter/image").Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::PreserveHeight);
  MakeContinueButton(Part(UICollectionHelper::CONTINUE_BUTTON), [this] { CloseSelf(); });
  StartRoutine(Reveal());
}

void UICollectionGainCards::OnClose() {
  // Covers a window closed before the icon's flight has finished; after the flight the Ref is
  // already empty.
  if (icon) icon->Destroy();
  UIWindowBase::OnClose();
}

// There is a separate table for each number of cards. With three cards, index 0 leads to
// card_conteiner/x3/card_place_container_01.
SceneObject& UICollectionGainCards::OnTable(std::size_t index) {
  return Part(Format("card_conteiner/x{0}/card_place_container_0{1}", {rewards.size(), index + 1}));
}

void UICollectionGainCards::LayOutCard(std::size_t index) {
  const Place place = OnTable(index);
  place["mark"].Hide();
  place["mark/image/text_counter"].Write(Format("x{0}", {rewards[index].points}));
  // RevealCard looks this card up as card_place/card, so its name and parent must stay as they
  // are.
  SceneObject& card = UICollectionHelper::MakeCard(place["card_place"], "card");
  UICollectionHelper::InitCard(card, *rewards[index].card, CollectionCardState::Back);
}

void UICollectionGainCards::ShowCardsLeft(std::size_t count) {
  Part("bottom_card_counter/image/text_counter").Write(Format("x{0}", {count}));
}

Task<void> UICollectionGainCards::Reveal() {
  // Input stays locked until this coroutine ends, and the continue button is hidden as well, so
  // the dealing can't be skipped.
  const InputLock lock;
  const Place button = Part(UICollectionHelper::CONTINUE_BUTTON);
  button.Hide();
  Sound::PlayOnceAt("sound/ui/heart_collection/cards_fly");
  co_await NextFrame{};  // for the layout to settle
  co_await MoveIcon(icon, Part("bottom_card_counter")->transform.Position(), 0.3f, 0.4f);
  Part("bottom_card_counter").Show();
  co_await Seconds{0.4f};

  std::vector<Task<void>> branches;
  for (std::size_t i = 0; i < rewards.size(); ++i) branches.push_back(RevealCard(i));
  branches.push_back(EndDealing());
  // All the branches run side by side; their own delays put them in order, and the button returns
  // when the slowest is done.
  auto dealing = All(std::move(branches));
  co_await std::move(dealing);
  button.Show();
}

Task<void> UICollectionGainCards::RevealCard(std::size_t index) {
  const Place place = OnTable(index);
  const Place card = place["card_place/card"];
  auto& animator = card.As<Animator>();
  co_await Seconds{float(index) * DEALING_PACE};
  // The counter drops as the card leaves it: for three cards it shows 2, 1 and 0, at 0, 0.2 and
  // 0.4 seconds.
  ShowCardsLeft(rewards.size() - 1 - index);
  co_await FlyToPlace(index, card);
  // The real card appears only now, in the spot its flying copy has just left.
  place.Show();
  animator.Play("closed");
  co_await Seconds{0.2f};
  animator.Play("open");
  UICollectionHelper::InitCard(card, *rewards[index].card, CollectionCardState::Active);
  co_await Seconds{0.3f};
  Sound::PlayOnceAt("sound/ui/heart_collection/card_flip");

  // A duplicate stays open for two seconds, then collapses into the mark, whose points were
  // written by LayOutCard. A new card keeps its face and gets a label.
  if (rewards[index].is_duplicate) {
    co_await Seconds{2};
    Sound::PlayOnceAt("sound/ui/heart_collection/card_convert_to_stamp");
    animator.Play("collapse");
    place["mark"].Show();
  } else {
    co_await Seconds{0.5f};
    card["bonus_plate"].Show();
    card["bonus_plate/image/text"].Write(L::T("Новое"));
  }
}

// Flies a face-down copy from the counter to the card's place, while the real card waits hidden
// there. MoveIcon destroys the copy, together with the card inside it.
Task<void> UICollectionGainCards::FlyToPlace(std::size_t index, SceneObject& on_table) {
  SceneObject& copy = SceneObject::Create(Format("fake_card_{0}", {index}), UI::flight_reward.Get());
  SceneObject& card = UICollectionHelper::MakeCard(copy, "card");
  // The layer is set after the card is made, so that the card gets it too.
  SetLayerRecursive(copy, Layer::ui);
  copy.transform.SetPosition(Part("bottom_card_counter")->transform.Position());
  copy.transform.SetLocalScale(Vec3::One() * 0.2f);
  UICollectionHelper::InitCard(card, *rewards[index].card, CollectionCardState::Back);
  AsComponent<Animator>(card).Play("closed");
  Sound::PlayOnceAt("sound/ui/heart_collection/cards_fly");
  // The factor multiplies the starting scale, so the copy grows from 0.2 to 0.9.
  return MoveIcon(&copy, on_table.transform.Position(), 4.5f, 0.5f);
}

Task<void> UICollectionGainCards::EndDealing() {
  // The counter disappears just as the last card leaves it, after 0.4 seconds for three cards. The
  // subtraction is unsigned and relies on Open never making a window for an empty list.
  co_await Seconds{float(rewards.size() - 1) * DEALING_PACE};
  Part("bottom_card_counter").Hide();
  // The shine starts 0.4 seconds later, shortly before the last card's half-second flight ends.
  co_await Seconds{2 * DEALING_PACE};
  Part("vfx_anchor/vfx_anim/blue_shining_vfx").Show();
}

}  // namespace game
