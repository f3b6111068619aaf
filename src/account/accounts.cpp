#include "account/accounts.h"

#include "engine/canvas/input_field.h"

namespace game {

void PlayerProfile::SanitizeNameInput(InputField& field) const {
  const std::string& name = field.Text();
  const std::size_t first = name.find_first_not_of(' ');
  field.SetText(first == name.npos ? "" : name.substr(first, name.find_last_not_of(' ') + 1 - first));
}

}  // namespace game
