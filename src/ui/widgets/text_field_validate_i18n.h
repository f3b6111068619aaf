// TextFieldValidateI18N shows testers which texts of a window are not translated.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class TextFieldValidateI18N final : public Component {};  // stub: the check of the label's text

}  // namespace game
