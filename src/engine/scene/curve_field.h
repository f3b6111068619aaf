// A curve as a field of a component. Layouts write "linear" or "ease_in_out", both from 0 to 1, or its keys:
// [time, value] or [time, value, slope before, slope behind].
#pragma once

#include "engine/base/curve.h"
#include "engine/scene/field_values.h"

namespace engine {

bool ReadValue(const Data& data, const FieldScope&, Curve& value);
Data WriteValue(const FieldScope&, const Curve& value);

}  // namespace engine
