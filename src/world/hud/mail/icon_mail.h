// The mailboxes in the HUD. Each is there while letters of its kind wait, counts them, and shows the newest on a tap.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class ILetter;
class LettersManager;
class Pendings;

class IconMail : public Component {
 public:
  void Init(LettersManager& letters, Pendings& pendings, const std::string& name);
  void CheckNew() { UpdateAmount(CountLetters()); }
  void OnShow();

 protected:
  virtual std::uint32_t CountLetters() const;
  virtual std::shared_ptr<ILetter> FindLetter() const;

  LettersManager* letters_manager = nullptr;

 private:
  void UpdateAmount(std::uint32_t amount);
  void ShowNext(bool was_last);

  Place icon;
  Subscription pendings_changed;
};

class IconMailForVip final : public IconMail {
 protected:
  std::uint32_t CountLetters() const override;
  std::shared_ptr<ILetter> FindLetter() const override;
};

}  // namespace game
