"""Brellwick: its rooms, the low walls between them, and the country around."""
import math

import backyard
import festival
import garden
import hall
import kitchen
import shell
import sorting_room
from iso import dark, light, spans
from plan import ROAD, Place, Thing
from props import PINE, STONE, blotch

# Along x at a z, or turned, along z at an x: from, to. The gaps are the doorways.
KNEE_WALLS = [(False, 0, -6, -2.4), (False, 0, -1.2, 0), (False, 0, 0, 1.5), (False, 0, 2.7, 6), (False, -6, 0, 6),
              (True, 0, -6, -2.4), (True, 0, -1.2, 0), (True, 0, 0, 1.5), (True, 0, 2.7, 6), (True, -6, 0, 6)]
POND = (-10.6, -0.4)
hall.ROOM.things += festival.HALL
backyard.ROOM.things += festival.BACKYARD


def knee_walls():
    """In short pieces, each sorted by its own place."""
    things, posts = [], set()
    for turned, across, first, last in KNEE_WALLS:
        def place(along):
            return (across, round(along, 2)) if turned else (round(along, 2), across)
        for start, end in reversed(spans(first, last, math.ceil(last - first))):
            art = f"knee_wall_{'z' if turned else 'x'}_{round((end - start) * 100)}"
            things.append(Thing(f"wall_{len(things)}", "fixed", place((start + end) / 2 - 0.005), shell.knee_wall(end - start),
                                turned=turned, art=art))
        posts |= {place(end) for end in (first, last) if end != 6}
    return things + [Thing(f"post_{i}", "fixed", at, shell.door_post, art="door_post") for i, at in enumerate(sorted(posts))]


def lane(p):
    """A stretch of the way from the garden gate."""
    p.flat().rect(-1.52, 1.52, -0.6, 0.6, light(PINE, 0.3), edge=False)
    for _ in range(9):
        blotch(p, p.flat(), p.random.uniform(-1.3, 1.3), p.random.uniform(-0.45, 0.45), 0.09, 0.07, dark(STONE, 0.05), round=0.05, edge=False)


def is_free(x, z):
    is_built_on = -6.6 < x < 6.5 and -6.6 < z < 6.5 or -8.2 < x < 0.6 and -8.2 < z < 0.6
    is_behind_walls = (x > 6 or z > 6) and x + z < 17 - abs(x - z) and abs(x - z) < 11 and max(x, z) < 7.2
    return not (is_built_on or is_behind_walls or x < -7 and abs(z + 5.5) < 1.2 or math.dist((x, z), POND) < 2.2 or not festival.is_free(x, z))


PLACE = Place(
    "mansion", "Дом", view=(0.5, 0.5, 22, 13.5),
    rooms=[hall.ROOM, kitchen.ROOM, sorting_room.ROOM, backyard.ROOM, festival.ROOM],
    scenery=knee_walls() + [Thing("pond", "fixed", POND, garden.pond, ROAD)]
    + [Thing(f"lane_{i}", "fixed", (-9 - 3 * i, -5.5), lane, ROAD, art="lane") for i in range(4)]
    + garden.countryside(7, 25, 16.5, 6, is_free),
    record={"class": "ProtoLocation", "festival_zones": festival.ZONES},
    points={"BATTLE_PASS": (-5.4, -6.2), "BATTLE_PASS_BACK": (-4.2, -6.4), "GVNT_ASSEMBLY": (2.6, 2.6),
            "GVNT_FESTIVAL_SQUARE": (-2.2, -2.2), "GVNT_STAIRS": (1.6, 4.8)})
