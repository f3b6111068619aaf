/*
 * Turns levels drawn as text into the cells, walls, portals and special settings of their records.
 * DrawLevel takes out the legend and hands each field that has a board to a FieldDrawing. The
 * board is drawn first, since belts, rugs, threads and ribbons look up cells that must be there by
 * then. Drawing keys are removed as they are read. The settings of special pieces gather in one
 * list for the whole level. GoRound stands apart from this and lengthens a sequence of levels by
 * repeating its entries.
 */
#include "level_drawing.h"

#include <cctype>
#include <map>
#include <sstream>
#include <vector>

#include "engine/base/error.h"
#include "records/match3/board.h"
#include "records/match3/levels.h"

namespace game {
namespace {

// The legend is asked before this table, so a level can give one of these letters another meaning.
const std::map<char, const char*> CHIPS{
    {'r', "red"},      {'g', "green"},    {'b', "blue"},     {'y', "yellow"},   {'c', "cyan"},    {'p', "pink"},
    {'H', "hbomb"},    {'V', "vbomb"},    {'B', "bbomb"},    {'R', "rocket"},   {'O', "rainbow"}, {'X', "box"},
    {'K', "key"},      {'P', "plate"},    {'F', "flower"},   {'S', "foam"},     {'.', "clear"},   {'-', "empty"},
    {'1', "random_1"}, {'2', "random_2"}, {'3', "random_3"}, {'4', "random_4"},
};

// A sign behind a cell's letter, and the field that a number behind the sign goes to.
struct CellSign {
  const char* field;
  Json value;
  // Null for a sign that takes no number; a digit right behind such a sign is an error.
  const char* number = nullptr;
};
// For '+' both fields are the same, so "r+" sets spawner to 1 and "r+3" replaces that with 3. Of
// two signs for one field the later wins: "r'|" ends up with the chain.
const std::map<char, CellSign> SIGNS{
    {'+', {"spawner", 1, "spawner"}},
    {'^', {"gravity", "UP"}},
    {'<', {"gravity", "LEFT"}},
    {'>', {"gravity", "RIGHT"}},
    {'\'', {"chip_layer0", "ice", "chip_layer0_health"}},
    {'|', {"chip_layer0", "chain", "chip_layer0_health"}},
    {'m', {"chip_layer0", "chain_mirror", "chip_layer0_health"}},
    {'j', {"chip_layer0", "jelly", "chip_layer0_health"}},
    {'x', {"chip_layer0", "box", "chip_layer0_health"}},
    {'o', {"chip_layer0", "mouse_hole", "chip_layer0_health"}},
    {'*', {"chip_marker", "@m3/chips/stamp"}},
    {'w', {"chip_cover", "web", "chip_cover_health"}},
    {'z', {"chip_cover", "smoke", "chip_cover_health"}},
    {'s', {"chip_blocker", "stone_tiles", "chip_blocker_health"}},
    {'g', {"chip_blocker", "glass", "chip_blocker_health"}},
    {'h', {"chip_blocker", "honey", "chip_blocker_health"}},
    {'~', {"chip_mat", "carpet"}},
};

// A place on the board, with x to the right and y downwards from the top left, or the step between
// two places.
struct Spot {
  bool operator==(const Spot&) const = default;
  Spot operator+(Spot other) const { return {x + other.x, y + other.y}; }
  Spot operator-(Spot other) const { return {x - other.x, y - other.y}; }
  Json ToJson() const { return {{"x", x}, {"y", y}}; }

  int x, y;
};

Spot SpotOf(const Json& pair) {
  return {pair.at(0), pair.at(1)};
}

// Every cell from the first corner to the last.
std::vector<Spot> WayThrough(const Json& corners) {
  // The first corner is also the first one that the loop visits; its rest is 0, 0 and adds
  // nothing. The corners [0, 0], [2, 0], [2, 1] give 0,0 then 1,0 then 2,0 then 2,1.
  std::vector<Spot> way{SpotOf(corners.at(0))};
  for (const Json& corner : corners) {
    const Spot rest = SpotOf(corner) - way.back();
    // A slanted way could step past its corner, and the loop below would not end: a rest of 1, 2
    // would go to 1, 1 and then 2, 2.
    if (rest.x != 0 && rest.y != 0) throw Error("a way goes straight from corner to corner");
    // The sign of each difference: a rest of -3, 0 makes the step -1, 0.
    const Spot step{(rest.x > 0) - (rest.x < 0), (rest.y > 0) - (rest.y < 0)};
    while (way.back() != SpotOf(corner)) way.push_back(way.back() + step);
  }
  return way;
}

// Takes a drawing out of the record that it stands in.
Json Take(Json& record, const char* name) {
  // This has to be a copy, as erase destroys the original. A missing name gives null, over which a
  // loop runs zero times, so callers need not ask whether a drawing is there.
  const Json value = record.value(name, Json());
  record.erase(name);
  return value;
}

// The unnamed argument only picks the enumeration, as in ValueOf(M3Dir{}, name). The name is
// looked up in that enumeration's table.
template <class Enum>
int ValueOf(Enum, const Json& name) {
  for (const EnumItem& item : TableOf(Enum{}))
    if (item.name == name.get<std::string>()) return static_cast<int>(item.value);
  throw Error("nothing is called " + name.dump() + " here");
}

// Turns what is drawn of one field into its record, and into the level's settings of special pieces.
class FieldDrawing {
 public:
  FieldDrawing(Json& field, int index, const Json& legend, Json& specifics)
      : field_(field), index(index), legend(legend), specifics(specifics) {}

  void Draw() {
    DrawBoard(Take(field_, "board"));
    for (const Json& corners : Take(field_, "belts")) DrawBelt(corners);
    for (const Json& corners : Take(field_, "rugs")) DrawRug(WayThrough(corners));
    for (const Json& corners : Take(field_, "threads")) DrawThread(WayThrough(corners));
    DrawRibbons(Take(field_, "ribbons"));
    for (const Json& line : Take(field_, "wall_lines")) DrawWalls(line);
    for (const Json& pipe : Take(field_, "pipes")) DrawPipe(pipe);
    // Comparing with true lets a missing key, which comes as null, count like false.
    if (Take(field_, "key_holes") == true) DrawKeyHoles();
  }

 private:
  // Null means that the board has a gap there or that the place lies outside it, since "#" adds no
  // cell.
  Json* FindCell(Spot spot) {
    for (Json& cell : field_["cells"])
      if (cell["pos"] == spot.ToJson()) return &cell;
    return nullptr;
  }

  // The reference leads into the array of cells and holds only until a cell is added. Nothing adds
  // cells once DrawBoard is done.
  Json& CellAt(Spot spot) {
    if (Json* cell = FindCell(spot)) return *cell;
    throw Error("a way leaves the cells at " + std::to_string(spot.x) + ", " + std::to_string(spot.y));
  }

  // Puts the field's index and the place before the settings: {5} for the cell at 3, 2 of field 0
  // is stored as 0, 3, 2, 5.
  void Describe(const char* type, Spot spot, std::vector<int> settings) {
    settings.insert(settings.begin(), {index, spot.x, spot.y});
    specifics.push_back({{"type", type}, {"sparams", settings}});
  }

  void DrawBoard(const Json& rows) {
    field_["cells"] = Json::array();
    int width = 0, y = 0;
    for (const Json& row : rows) {
      // Words are split at any run of spaces, so the columns of a drawing can be lined up freely.
      // A "#" makes no cell but still counts as a column.
      std::istringstream texts(row.get<std::string>());
      int x = 0;
      for (std::string text; texts >> text; ++x)
        if (text != "#") field_["cells"].push_back(DrawCell(text, {x, y}));
      // The longest row sets the width; shorter ones just lack cells at their end.
      width = std::max(width, x);
      ++y;
    }
    field_["width"] = width;
    field_["height"] = y;
    if (!field_.contains("zones")) field_["zones"] = {{{"width", width}, {"height", y}}};
  }

  Json CellOfLetter(const std::string& text) const {
    // The legend's cell is returned as a copy. DrawCell takes settings such as "paints" out of it,
    // and the next cell with the same letter needs them again.
    if (const std::string letter = text.substr(0, 1); legend.contains(letter)) return legend[letter];
    const auto chip = CHIPS.find(text[0]);
    if (chip == CHIPS.end()) throw Error("no cell is drawn as " + text);
    return {{"chip", chip->second}};
  }

  Json DrawCell(const std::string& text, Spot spot) {
    Json cell = CellOfLetter(text);
    cell["pos"] = spot.ToJson();
    // These come before the signs are read, so a digit in the text replaces the chip_health that
    // birds or cookies give.
    DescribeColours(cell, spot);
    DescribeCounts(cell, spot);
    DescribeDirections(cell, spot);
    // Digits go to the chip's health until a sign names another field. "X2'3" makes a box with
    // chip_health 2, then ice on chip_layer0 with chip_layer0_health 3.
    const char* number = "chip_health";
    for (char letter : text.substr(1)) {
      if (std::isdigit(static_cast<unsigned char>(letter)) && number) {
        cell[number] = letter - '0';
      } else if (const auto sign = SIGNS.find(letter); sign != SIGNS.end()) {
        cell[sign->second.field] = sign->second.value;
        number = sign->second.number;
        // A sign without a number behind it stands for 1.
        if (number) cell[number] = 1;
      } else {
        throw Error("no cell is drawn as " + text);
      }
    }
    return cell;
  }

  void DescribeColours(Json& cell, Spot spot) {
    std::vector<int> paints, birds;  // a nest's last bird is the first to come out
    for (const Json& colour : Take(cell, "paints")) paints.push_back(ValueOf(M3ChipsPaint{}, colour));
    for (const Json& colour : Take(cell, "birds")) birds.insert(birds.begin(), ValueOf(M3ChipsBirds{}, colour));
    if (!paints.empty()) Describe("SetSettingsPaintTray", spot, paints);
    if (birds.empty()) return;
    // A nest has one life for each bird. ["red", "blue"] gives 2, and the settings hold blue
    // before red.
    cell["chip_health"] = birds.size();
    Describe("SetSettingsBirds", spot, birds);
  }

  void DescribeCounts(Json& cell, Spot spot) {
    if (const Json candies = Take(cell, "candies"); !candies.is_null())
      Describe("SetSettingsCandyJar", spot, {candies.get<int>()});
    if (const Json cookies = Take(cell, "cookies"); !cookies.is_null()) {
      // Each cookie takes two lives: "cookies": 2 makes a chip_health of 4, while the settings get
      // the 2 itself.
      cell["chip_health"] = 2 * cookies.get<int>();
      Describe("SetSettingsCookiesJar", spot, {cookies.get<int>(), 0});
    }
    // Each release adds three numbers to one flat list, with 1 for an amount or a chance that is
    // left out. {"spawner": 2, "amount": 3} adds 2, 3, 1.
    std::vector<int> releases;
    for (const Json& one : Take(cell, "releases"))
      releases.insert(releases.end(), {one.at("spawner").get<int>(), one.value("amount", 1), one.value("chance", 1)});
    if (!releases.empty()) Describe("SetSpawnerForGift", spot, releases);
  }

  void DescribeDirections(Json& cell, Spot spot) {
    if (const Json needle = Take(cell, "needle"); !needle.is_null()) {
      // The value of M3Dir is the index here, so this must follow the order of that enumeration,
      // and a new direction needs an entry: value 0 gives 3, value 4 gives 5.
      constexpr int CLOCKWISE_FROM_UP[] = {3, 1, 4, 2, 5};  // by M3Dir
      Describe("SetDirCompass", spot, {CLOCKWISE_FROM_UP[ValueOf(M3Dir{}, needle)]});
    }
    // The charge and the points must be given, or at() throws; the turn is 0 if left out.
    if (const Json umbrella = Take(cell, "umbrella"); !umbrella.is_null())
      Describe("SetSettingsUmbrella", spot,
               {umbrella.at("charge").get<int>(), ValueOf(M3Dir{}, umbrella.at("points")), umbrella.value("turn", 0)});
  }

  // Each cell but the last gets a belt that leads to the next one. The last place is only a target
  // and is not looked up, so callers add one more place behind the cells they want covered.
  void LayBelt(const std::vector<Spot>& way, const char* kind) {
    for (std::size_t i = 0; i + 1 < way.size(); ++i) {
      CellAt(way[i])["chip_belt"] = kind;
      CellAt(way[i])["chip_belt_next"] = way[i + 1].ToJson();
    }
  }

  void DrawBelt(Json corners) {
    // Repeating the first corner closes the loop, so the last piece leads back to the first. The
    // corner is copied before push_back, which may move the array's storage.
    corners.push_back(Json(corners.at(0)));
    LayBelt(WayThrough(corners), "generic");
  }

  void DrawRug(std::vector<Spot> way) {
    // The chips are set before the place behind the way is added; after that way.back() would be
    // no cell.
    CellAt(way.front())["chip"] = "cat";
    CellAt(way.back())["chip"] = "cat_end";
    way.push_back({-1, -1});  // it leads nowhere from there
    LayBelt(way, "cat_belt");
  }

  // Each piece points to the next one; the last points straight on.
  void DrawThread(std::vector<Spot> way) {
    // The next line reads the last place but one, and a single cell has no direction to go on in.
    if (way.size() < 2) throw Error("a bobbin needs some thread");
    // One more place in the last direction gives the last piece something to point to: behind 0,0
    // and 1,0 comes 2,0.
    way.push_back(way.back() + (way.back() - way[way.size() - 2]));
    for (std::size_t i = 0; i + 1 < way.size(); ++i) {
      // The bobbin has no piece before it, so its way in is taken to be its way out, and it never
      // counts as a turn.
      const Spot out = way[i + 1] - way[i], in = i == 0 ? out : way[i] - way[i - 1];
      // The cross product of both steps. As y grows downwards, a positive one is a right turn: in
      // 1, 0 and out 0, 1 give 1, which is right and then down.
      const int turn = in.x * out.y - in.y * out.x;
      Json& cell = CellAt(way[i]);
      cell["chip"] = i == 0 ? "bobbin" : turn == 0 ? "bobbin_line" : turn > 0 ? "bobbin_turn_r" : "bobbin_turn_l";
      if (i == 0) cell["chip_health"] = 2;
      // The third setting is 1 for the last piece only. With two cells the way holds three places,
      // so that is the piece at i = 1.
      Describe("BobbinLink", way[i], {way[i + 1].x, way[i + 1].y, i + 2 == way.size()});
    }
  }

  void DrawRibbons(const Json& ribbons) {
    // The sides of each cell, joined as bits. A bowknot in the middle of a ribbon, or where
    // ribbons meet, thus gets a single setting with all its sides.
    std::map<std::pair<int, int>, int> ties;
    const auto tie = [&](Spot from, Spot to) {
      using enum M3LinkDirection;
      const Spot step = to - from;
      // Neighbours on a way differ by one along one axis, so what is left at the end can only be
      // DOWN.
      ties[{from.x, from.y}] |= static_cast<int>(step.x < 0 ? LEFT : step.x > 0 ? RIGHT : step.y < 0 ? UP : DOWN);
    };
    for (const Json& corners : ribbons) {
      const std::vector<Spot> way = WayThrough(corners);
      for (std::size_t i = 1; i < way.size(); ++i) {
        // A link is noted at both its ends: between 0,0 and 1,0 the first gets RIGHT and the
        // second LEFT.
        tie(way[i - 1], way[i]);
        tie(way[i], way[i - 1]);
      }
    }
    for (const auto& [place, sides] : ties) {
      const Spot spot{place.first, place.second};
      if (!CellAt(spot).value("chip", "").starts_with("bowknot")) throw Error("a ribbon ties what is no bowknot");
      Describe("BowknotRibbonLink", spot, {sides});
    }
  }

  // Puts a wall on the same side of each place from "from" to "to", both included. The places are
  // not looked up among the cells.
  void DrawWalls(const Json& line) {
    for (const Spot spot : WayThrough(Json::array({line.at("from"), line.at("to")})))
      field_["walls"].push_back(
          {{"pos", spot.ToJson()}, {"side", line.at("side")}, {"type", line.value("type", "generic")}});
  }

  // One pipe makes two portals: the entrance below "from", which links to the upper side of "to",
  // and the exit there, which has no link.
  void DrawPipe(const Json& pipe) {
    const Json from = SpotOf(pipe.at("from")).ToJson(), to = SpotOf(pipe.at("to")).ToJson();
    field_["portals"].push_back(
        {{"pos", from}, {"side", "DOWN"}, {"type", "entrance"}, {"link", {{{"pos", to}, {"side", "UP"}}}}});
    field_["portals"].push_back({{"pos", to}, {"side", "UP"}, {"type", "exit"}});
  }

  // Below the last cell of every column.
  void DrawKeyHoles() {
    for (int x = 0; x < field_["width"].get<int>(); ++x) {
      // The search climbs from the bottom row past gaps to the column's lowest cell. In a column
      // without cells y ends at -1, and no portal is made.
      Spot foot{x, field_["height"].get<int>() - 1};
      while (foot.y >= 0 && !FindCell(foot)) --foot.y;
      if (foot.y >= 0) field_["portals"].push_back({{"pos", foot.ToJson()}, {"side", "DOWN"}, {"type", "for_keys"}});
    }
  }

  Json& field_;
  // The field's place in the level, with which each of its special settings begins.
  const int index;
  const Json& legend;
  Json& specifics;
};

}  // namespace

void DrawLevel(Json& level) {
  const Json legend = Take(level, "legend");
  if (!level.contains("fields")) return;
  // Settings that the level already has are kept, and the drawn ones come behind them.
  Json specifics = level.value("specifics", Json::array());
  int index = 0;
  for (Json& field : level["fields"]) {
    // Fields without a board are left as they are but still counted, because the settings name a
    // field by its place in the list.
    if (field.contains("board")) FieldDrawing(field, index, legend, specifics).Draw();
    ++index;
  }
  level["specifics"] = specifics;
}

void GoRound(Json& sequence, const std::function<bool(const std::string& level)>& exists) {
  if (!sequence.contains("go_round")) return;
  const Json round = Take(sequence, "go_round");
  Json& levels = sequence["levels"];
  const auto from = round.at("from").get<std::size_t>(), until = round.at("until").get<std::size_t>();
  // The loop below indexes the levels without a check of its own. "from" counts from 1, so 0 is
  // refused too.
  if (from < 1 || from > levels.size()) throw Error("go_round begins at a level that the sequence lacks");
  // The loop may run on into entries that it added itself, which repeats the round. With three
  // levels, from 2 until 7, numbers 4 to 7 are levels 2, 3, 2, 3.
  for (std::size_t repeated = from - 1; levels.size() < until; ++repeated) {
    Json entry = levels[repeated];
    entry["id"] = levels.size() + 1;
    // From the second round on the copied entry may already end in "/again". The longer name is
    // then asked for, and where there is no such level the entry keeps the name it has.
    const std::string again = entry["level"].get<std::string>() + "/again";
    if (exists(again)) entry["level"] = again;
    levels.push_back(std::move(entry));
  }
}

}  // namespace game
