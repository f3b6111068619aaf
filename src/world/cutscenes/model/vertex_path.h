// VertexPath is a CutscenePath cut into straight segments, so that it can be followed at an even pace. Its times are
// shares of its length, 0 to 1.
#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "world/cutscenes/model/cutscene_path.h"

namespace engine {
class Transform;
}

namespace game {

class VertexPath {
 public:
  VertexPath() = default;
  explicit VertexPath(const CutscenePath& path);

  // An empty path, and a time beyond the end, give the origin, no rotation, and leave the transform alone.
  Vec3 EvaluatePosition(float time);
  Quat EvaluateRotation(float time, bool move_back) const;
  // EvaluateTransform keeps the object level on a slope when `force_y` is set.
  void EvaluateTransform(float time, Transform& transform, bool move_back, bool force_y, bool apply_look);

  std::vector<Vec3> points, tangents;  // two for each segment: at its start and at its end
  std::vector<float> part_length;      // of each segment
  std::vector<float> line_length;      // from the path's start to the end of each segment
  float length = 0;

 private:
  // Cache keeps where the last search ended: while time goes on, the next one starts there.
  struct Cache {
    float time = 0;
    std::size_t segment = 0;
  };
  struct Spot {
    Vec3 On(const std::vector<Vec3>& pairs) const { return Lerp(pairs[2 * segment], pairs[2 * segment + 1], share); }

    std::size_t segment;
    float share;
  };

  std::optional<Spot> Search(float time, Cache& cache) const;

  Cache position_cache, transform_cache;
};

}  // namespace game
