// ChipSprings are the springs by which chips wobble when something happens to them.
#pragma once

#include "match3/view/motion/spring_list.h"

namespace game {

struct ChipSprings {
  //                                                                 ttl, zeta, omega, velocity, value, target
  static constexpr SpringParams spring_on_landed_chip_down__y{1, 0.4f, 11.932f, -5, 0, 0};
  static constexpr SpringParams spring_on_landed_chip_up__y{1, 0.4f, 11.932f, 5, 0, 0};
  static constexpr SpringParams spring_show_vfx_select_chip__scale{1, 0.9f, 10.048f, -7, 1.3f, 1};
  static constexpr SpringParams spring_on_destroy_chip__scale{0.3f, 0.2f, 12.56f, 7, 1, 0.5f};
  static constexpr SpringParams spring_forbidden_move_chip__back{0.5f, 0.4f, 10.048f, -3, 0, 0};
  static constexpr SpringParams spring_forbidden_move_chip__next{0.5f, 0.4f, 10.048f, 3, 0, 0};
  static constexpr SpringParams spring_gravity_move_chip__back{2, 0.7f, 4.396f, -0.7f, 0, 0};
  static constexpr SpringParams spring_gravity_move_chip__next{2, 0.7f, 4.396f, 0.7f, 0, 0};
  static constexpr SpringParams spring_explosion_next__left{0.5f, 0.9f, 10.048f, -3, 0, 0};
  static constexpr SpringParams spring_explosion_next__right{0.5f, 0.9f, 10.048f, 3, 0, 0};
  static constexpr SpringParams spring_explosion__left{0.5f, 0.9f, 10.048f, -0.3f, 0, 0};
  static constexpr SpringParams spring_explosion__right{0.5f, 0.9f, 10.048f, 0.3f, 0, 0};
};

}  // namespace game
