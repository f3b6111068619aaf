#include "level_drawing.h"

#include <cctype>
#include <map>
#include <sstream>

#include "engine/base/error.h"

namespace game {
namespace {

const std::map<char, const char*> CHIPS{
    {'r', "red"},   {'g', "green"}, {'b', "blue"},   {'y', "yellow"},          {'c', "cyan"},    {'p', "pink"},
    {'H', "hbomb"}, {'V', "vbomb"}, {'B', "bbomb"},  {'R', "rocket"},          {'O', "rainbow"}, {'X', "box"},
    {'K', "key"},   {'P', "plate"}, {'F', "flower"}, {'T', "stack_of_plates"}, {'S', "foam"},    {'.', "clear"},
    {'-', "empty"},
};

struct Layer {
  const char* field;
  const char* kind;
  const char* life;  // none: it has no life
};
const std::map<char, Layer> LAYERS{
    {'\'', {"chip_layer0", "ice", "chip_layer0_health"}},
    {'|', {"chip_layer0", "chain", "chip_layer0_health"}},
    {'j', {"chip_layer0", "jelly", "chip_layer0_health"}},
    {'w', {"chip_cover", "web", "chip_cover_health"}},
    {'s', {"chip_blocker", "stone_tiles", "chip_blocker_health"}},
    {'h', {"chip_blocker", "honey", "chip_blocker_health"}},
    {'~', {"chip_mat", "carpet", nullptr}},
};

Json Position(int x, int y) {
  return {{"x", x}, {"y", y}};
}

Json DrawCell(const std::string& text, int x, int y) {
  const auto chip = CHIPS.find(text[0]);
  if (chip == CHIPS.end()) throw Error("no cell is drawn as " + text);
  Json cell{{"pos", Position(x, y)}, {"chip", chip->second}};
  const char* life = "chip_health";
  for (char sign : text.substr(1)) {
    if (sign == '+') {
      cell["spawner"] = 1;
    } else if (std::isdigit(static_cast<unsigned char>(sign)) && life) {
      cell[life] = sign - '0';
    } else if (const auto layer = LAYERS.find(sign); layer != LAYERS.end()) {
      cell[layer->second.field] = layer->second.kind;
      life = layer->second.life;
      if (life) cell[life] = 1;
    } else {
      throw Error("no cell is drawn as " + text);
    }
  }
  return cell;
}

Json* CellAt(Json& field, int x, int y) {
  for (Json& cell : field["cells"])
    if (cell["pos"] == Position(x, y)) return &cell;
  return nullptr;
}

void DrawBoard(Json& field, const Json& rows) {
  field["cells"] = Json::array();
  int width = 0, y = 0;
  for (const Json& row : rows) {
    std::istringstream texts(row.get<std::string>());
    int x = 0;
    for (std::string text; texts >> text; ++x)
      if (text != "#") field["cells"].push_back(DrawCell(text, x, y));
    width = std::max(width, x);
    ++y;
  }
  field["width"] = width;
  field["height"] = y;
  if (!field.contains("zones")) field["zones"] = {{{"width", width}, {"height", y}}};
}

void DrawBelt(Json& field, const Json& corners) {
  for (std::size_t i = 0; i < corners.size(); ++i) {
    int x = corners[i].at(0), y = corners[i].at(1);
    const int end_x = corners[(i + 1) % corners.size()].at(0), end_y = corners[(i + 1) % corners.size()].at(1);
    if ((x == end_x) == (y == end_y)) throw Error("a belt goes straight from corner to corner");
    while (x != end_x || y != end_y) {
      Json* cell = CellAt(field, x, y);
      if (!cell) throw Error("a belt leaves the cells at " + std::to_string(x) + ", " + std::to_string(y));
      x += (end_x > x) - (end_x < x);
      y += (end_y > y) - (end_y < y);
      (*cell)["chip_belt"] = "generic";
      (*cell)["chip_belt_next"] = Position(x, y);
    }
  }
}

void DrawPipe(Json& field, const Json& pipe) {
  const Json from = Position(pipe.at("from").at(0), pipe.at("from").at(1));
  const Json to = Position(pipe.at("to").at(0), pipe.at("to").at(1));
  field["portals"].push_back(
      {{"pos", from}, {"side", "DOWN"}, {"type", "entrance"}, {"link", {{{"pos", to}, {"side", "UP"}}}}});
  field["portals"].push_back({{"pos", to}, {"side", "UP"}, {"type", "exit"}});
}

// Below the last cell of every column.
void DrawKeyHoles(Json& field) {
  for (int x = 0; x < field["width"].get<int>(); ++x)
    for (int y = field["height"].get<int>() - 1; y >= 0; --y)
      if (CellAt(field, x, y)) {
        field["portals"].push_back({{"pos", Position(x, y)}, {"side", "DOWN"}, {"type", "for_keys"}});
        break;
      }
}

// Takes a drawing out of the field.
Json Take(Json& field, const char* name) {
  const Json value = field.value(name, Json::array());
  field.erase(name);
  return value;
}

}  // namespace

void DrawLevel(Json& level) {
  if (!level.contains("fields")) return;
  for (Json& field : level["fields"]) {
    if (!field.contains("board")) continue;
    DrawBoard(field, Take(field, "board"));
    for (const Json& corners : Take(field, "belts")) DrawBelt(field, corners);
    for (const Json& pipe : Take(field, "pipes")) DrawPipe(field, pipe);
    if (Take(field, "key_holes") == true) DrawKeyHoles(field);
  }
}

}  // namespace game
