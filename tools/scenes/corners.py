"""Corners of the house and its garden, seen as the player sees the house: where rewards lie, and the garden as it was."""
import backyard
import festival
import garden
import hall
import kitchen
import mansion
import seasons
import shell
import sorting_room
import theatre
from iso import PIXELS, around, dark, hull, light, mix, spans, steps
from props import *
from stage import Stage

DUSK, LAMP = "#2a1c48", "#ffe2a8"
ZOOM = 3
MIDDLE = (-3, -3)  # here stands what the reward lies on,
HEIGHT = 0.6  # and so high is it


def ground(name, corner, table):
    """The middle of 1750 x 1000, since a screen of any shape sees only that."""
    s = Stage(name, 1750, 1000)
    far, near = (s.view((MIDDLE[0], HEIGHT, MIDDLE[1]), (875, 675), ZOOM) for _ in range(2))
    corner(far)
    near.put(table, *MIDDLE)
    for top, height in ((0, 570), (930, 70)):
        s.rect(0, top, 1750, height, mix(LEAF, GRASS, 0.5))
    s.show(far)
    s.disc(875, 620, 1100, ("light", (0, LAMP, 0.4), (0.2, mix(LAMP, DUSK, 0.3), 0.3), (0.42, DUSK, 0.58), (0.8, DUSK, 0.88)))
    s.show(near)
    # Calm ground for the lines above and below.
    s.rect(0, 0, 1750, 420, ("shade", (0, DUSK, 0.8), (0.7, DUSK, 0.55), (1, DUSK, 0)))
    s.rect(0, 640, 1750, 360, ("shade", (0, DUSK, 0), (0.3, DUSK, 0.6), (1, DUSK, 0.85)))
    return s


def room(v, floor, paper, pattern, dado, **more):
    """Its far corner is (0, 0)."""
    v.put(floor, -3, -3)
    for turned in (False, True):
        v.put(lambda p: shell.wall(p, p.front(0), -6, 0, dark(paper, 0.12) if turned else paper, pattern, dado, **more), 0, 0, turned=turned)


def kitchen_corner(v):
    room(v, lambda p: shell.tiled_floor(p, CREAM, "#e39a72"), "#f6cf72", shell.sprigs, "#6fb4d6", is_tiled=True)
    v.put(lambda p: shell.window(p, RED), -1.5, 0)
    v.put(kitchen.dresser, -3.4, -0.4, 1)
    v.put(kitchen.stove, -0.5, -1.4, 2, turned=True)
    v.put(kitchen.honey, -0.25, -3.3, turned=True)


def wooden_table(p, wood):
    p.shadow(-1.1, 1.1, -1.1, 1.1)
    legs(p, -1.0, 1.0, -1.0, 1.0, 0.5, wood, 0.14)
    p.box(-1.1, 1.1, 0.48, HEIGHT, -1.1, 1.1, wood)
    for x in steps(-1.1, 1.1, 6)[1:-1]:
        p.flat(HEIGHT).line([(x, -1.1), (x, 1.1)], dark(wood, 0.3))


def cloth(p, colour):
    for radius, tone in ((0.82, dark(colour, 0.1)), (0.7, colour), (0.56, dark(colour, 0.12))):
        p.flat(HEIGHT).disc(0, 0, radius, tone, edge=radius > 0.6)


def drum(p, radius, low, high, colour):
    """A round step."""
    rims = [[p.pixels(a, y, b) for a, b in around(60, radius)] for y in (low, high)]
    side = hull(rims[0] + rims[1])
    p.fill("M" + " ".join(f"{x:.1f} {y:.1f}" for x, y in side) + "Z", side, ("across", dark(colour, 0.25), colour, light(colour, 0.1)), edge=dark(colour, 0.55))
    p.flat(high).disc(0, 0, radius, light(colour, 0.25), edge=dark(colour, 0.5))


def honey_table(p):
    wooden_table(p, OAK)
    cloth(p, RED)
    for x, z, size in ((-0.65, 0.98, 1.7), (-0.95, 0.98, 1.5), (-0.92, 0.7, 1.5)):
        jar(p, x, HEIGHT, z, size=size)
    teapot(p, 0.95, HEIGHT, -0.6, RED)
    cup(p, 0.95, HEIGHT, -0.95)


def hall_corner(v):
    room(v, lambda p: shell.boards_floor(p, "#e2a862"), hall.PAPER_COLOUR, shell.stripes, OAK)
    v.put(lambda p: shell.window(p, MUSTARD), -1.7, 0)
    v.put(hall.clock, -0.4, -0.4)
    v.put(hall.fireplace, -0.3, -1.9, turned=True)
    v.put(hall.sofa, -3.2, -0.6, 1)
    v.put(seasons.parcels, -0.7, -3.7, turned=True)


def post_counter(p):
    p.shadow(-1.1, 1.1, -1.1, 1.1)
    p.box(-1.05, 1.05, 0, 0.5, -1.05, 1.05, WALNUT)
    panels(p.front(-1.05), -0.95, 0.95, 0.06, 0.44, 3, WALNUT, None)
    panels(p.side(-1.05), -0.95, 0.95, 0.06, 0.44, 3, dark(WALNUT, 0.15), None)
    p.box(-1.15, 1.15, 0.5, HEIGHT, -1.15, 1.15, dark(TEAL, 0.1))
    cloth(p, dark(TEAL, 0.25))
    parcel(p, -0.75, HEIGHT, 0.9, 0.4, 0.26)
    parcel(p, -0.75, HEIGHT + 0.26, 0.9, 0.28, 0.18, CREAM)
    p.lathe(0.92, -0.62, [(0.13, HEIGHT), (0.12, HEIGHT + 0.06), (0.06, HEIGHT + 0.14), (0.02, HEIGHT + 0.15), (0.02, HEIGHT + 0.2)], BRASS)
    envelope(p.flat(HEIGHT), 0.85, -0.95, 0.14, turn=0.5)


def sorting_corner(v):
    room(v, lambda p: shell.parquet_floor(p, "#d19258"), "#e79c88", shell.stripes, "#5f8f7c")
    v.put(sorting_room.wall_map, -1.2, 0, 1)
    v.put(lambda p: shell.window(p, TEAL, 1.15), -3.1, 0)
    v.put(sorting_room.pigeonholes, -0.3, -1.7, turned=True)
    v.put(festival.globe, -0.5, -3.4)
    v.put(sorting_room.sacks, -3.0, -0.8)


def desk(p):
    wooden_table(p, WALNUT)
    p.flat(HEIGHT).rect(-0.86, 0.86, -0.86, 0.86, dark(LEAF, 0.5), round=0.05)
    p.flat(HEIGHT).rect(-0.78, 0.78, -0.78, 0.78, dark(LEAF, 0.35), round=0.05)
    books(p, -0.8, HEIGHT, 0.95, 4)
    lamp(p, 0.92, HEIGHT, -0.8, LEAF)


def yard(v):
    v.put(lawn, 0, 0)
    for x, z, kind in ((1.6, 0.8, "lime"), (0.4, 2.2, "fir"), (2.4, -1.0, "oak"), (1.4, -2.9, "maple"), (-1.0, 2.6, "oak")):
        v.put(garden.PLANTS[kind], x, z)
    v.put(lambda p: backyard.pickets(p, p.front(0), -6, 0.4), 0, 0.4)
    v.put(lambda p: backyard.pickets(p, p.side(0), -6, 0.4), 0.4, 0)
    v.put(backyard.hives, -2.6, -0.2)
    v.put(backyard.postbox, -0.6, -2.0)
    v.put(seasons.dovecote, -0.3, -0.4)
    v.put(seasons.lanterns, -0.4, -3.4, turned=True)
    for x, z, kind in ((-4.6, -0.5, "rose_bush"), (-0.6, -4.9, "jasmine"), (-1.4, -1.2, "flowers"), (-4.7, -2.2, "flowers"), (-2.1, -4.8, "flowers")):
        v.put(garden.PLANTS[kind], x, z)


def lawn(p):
    for i, (x0, x1) in enumerate(spans(-9, 3, 14)):
        p.flat().rect(x0, x1, -9, 3, light(GRASS, 0.16 if i % 2 else 0.07), edge=False)


def cart(p):
    p.shadow(-1.3, 1.3, -0.9, 0.9)
    p.rod([(-1.2, 0.5, 0.4), (-2.2, 0.75, 0.4)], WALNUT, 0.08)
    p.box(-1.2, 1.2, 0.36, HEIGHT, -0.95, 0.95, BLUE, top=PINE)
    for x in steps(-1.2, 1.2, 8)[1:-1]:
        p.flat(HEIGHT).line([(x, -0.95), (x, 0.95)], dark(PINE, 0.35))
    cloth(p, BLUE)
    face = p.front(-0.95)
    for x in (0.72, -0.72):
        face.disc(x, 0.36, 0.36, WALNUT)
        face.disc(x, 0.36, 0.27, light(OAK, 0.2))
        for a, b in around(6, 0.26, 0.3):
            face.line([(x, 0.36), (x + a, 0.36 + b)], WALNUT, 0.045)
        face.disc(x, 0.36, 0.08, BRASS)
    envelope(face, 0, 0.48, 0.11)
    p.rod([(-1.2, 0.5, -0.5), (-2.2, 0.75, -0.5), (-2.2, 0.75, 0.4)], WALNUT, 0.08)
    parcel(p, -0.92, HEIGHT, 0.7, 0.36, 0.3, ROSE)
    parcel(p, 0.95, HEIGHT, -0.66, 0.34, 0.24, CREAM)


def dressing_corner(v):
    room(v, lambda p: shell.boards_floor(p, "#d99a62"), "#e9a3a8", shell.stripes, "#8a5c88")
    v.put(lambda p: shell.window(p, PLUM), -3.6, 0)
    v.put(mirror, -1.3, -0.35)
    v.put(wardrobe, -0.45, -1.9, turned=True)
    v.put(dress_rail, -4.4, -1.1)
    v.put(hat_boxes, -0.6, -3.7, turned=True)


def mirror(p):
    p.shadow(-0.6, 0.6, -0.25, 0.25)
    for x in (0.56, -0.56):
        p.rod([(x, 0, -0.25), (x, 0.3, 0), (x, 1.3, 0)], BRASS, 0.06)
    glass = p.front(0)
    glass.oval(0, 1.12, 0.56, 1.0, BRASS)
    glass.oval(0, 1.12, 0.47, 0.9, ("down", "#dff4fb", "#a9cfe8"))
    for u in (-0.2, 0.0):
        glass.line([(u - 0.1, 0.8), (u + 0.22, 1.6)], PAPER, 0.06, 0.7)
    p.ball(0, 2.14, 0, 0.08, BRASS)


def gown(plane, u, v, colour, length=0.95):
    plane.line([(u - 0.14, v - 0.07), (u, v), (u + 0.14, v - 0.07)], BRASS, 0.025)
    plane.poly([(u - 0.15, v - 0.06), (u + 0.15, v - 0.06), (u + 0.1, v - 0.38), (u + 0.26, v - length), (u - 0.26, v - length), (u - 0.1, v - 0.38)], colour, round=0.05)
    plane.line([(u - 0.1, v - 0.38), (u + 0.1, v - 0.38)], light(colour, 0.5), 0.04)
    plane.line([(u, v - 0.5), (u, v - length + 0.08)], dark(colour, 0.2), 0.02)


def wardrobe(p):
    p.shadow(-0.75, 0.75, -0.35, 0.4)
    p.box(-0.75, 0.75, 0, 2.0, -0.32, 0.4, WALNUT)
    face = p.front(-0.32)
    face.rect(-0.66, 0.66, 0.12, 1.86, dark(WALNUT, 0.6))
    for u, colour in zip((0.44, 0.16, -0.14, -0.42), (BLUE, MUSTARD, TEAL, ROSE)):
        gown(face, u, 1.75, colour, 1.2)
    for side in (1, -1):
        p.face([(side * 0.72, y, z) for y, z in ((0.1, -0.34), (1.88, -0.34), (1.88, -0.9), (0.1, -0.9))], light(WALNUT, 0.08 if side > 0 else 0.2))
    p.box(-0.82, 0.82, 2.0, 2.1, -0.38, 0.4, light(WALNUT, 0.1))


def dress_rail(p):
    p.shadow(-0.8, 0.8, -0.2, 0.2)
    for x in (0.8, -0.8):
        p.rod([(x, 0, 0), (x, 1.5, 0)], BRASS, 0.05)
    p.rod([(0.8, 1.5, 0), (-0.8, 1.5, 0)], BRASS, 0.05)
    for x, colour in zip(steps(0.6, -0.6, 4), (RED, CREAM, PLUM, LEAF)):
        gown(p.front(-0.02), x, 1.5, colour, 1.1)


def hat_boxes(p):
    p.round_shadow(0, 0, 0.45)
    for x, z, y, radius, colour in ((0, 0, 0, 0.4, ROSE), (0.05, 0, 0.3, 0.3, TEAL)):
        p.lathe(x, z, [(radius, y), (radius, y + 0.26)], colour)
        p.lathe(x, z, [(radius + 0.03, y + 0.22), (radius + 0.03, y + 0.3)], CREAM)
    p.lathe(0.05, 0, [(0.3, 0.62), (0.3, 0.64)], MUSTARD)
    p.lathe(0.05, 0, [(0.15, 0.64), (0.14, 0.8)], MUSTARD)


def dais(p):
    """For who tries something on."""
    p.round_shadow(0, 0, 1.25)
    for radius, low, high, colour in ((1.3, HEIGHT - 0.4, HEIGHT - 0.2, WALNUT), (1.1, HEIGHT - 0.2, HEIGHT, dark(PLUM, 0.2))):
        drum(p, radius, low, high, colour)
    for radius, colour in ((0.95, MUSTARD), (0.88, dark(RED, 0.1)), (0.6, RED)):
        p.flat(HEIGHT).disc(0, 0, radius, colour, edge=False)


def square(v):
    v.put(paving, 0, 0)
    for x, z, kind in ((1.2, 1.2, "oak"), (-1.4, 2.4, "lime"), (2.6, -1.4, "maple"), (2.6, -3.4, "oak"), (-3.6, 2.6, "fir")):
        v.put(garden.PLANTS[kind], x, z)
    v.put(festival.carousel, -0.3, -0.3)
    v.put(festival.stall, -2.9, -0.1)
    v.put(seasons.honey_stall, -0.1, -2.9, turned=True)
    v.put(theatre.lanterns, -3.2, 0.6)
    v.put(theatre.lanterns, 0.6, -3.2, turned=True)
    v.put(festival.cake, -4.9, -1.4)
    v.put(festival.balloons_from_a_box, -1.2, -4.9)


def paving(p):
    p.flat().rect(-9, 1.2, -9, 1.2, light(PINE, 0.3), edge=False)
    for radius in steps(1.7, 6.2, 7):
        for a, b in around(round(radius * 8), radius, radius):
            if -8 < a - 3 < 1 and -8 < b - 3 < 1:
                blotch(p, p.flat(), a - 3, b - 3, 0.3, 0.3, mix(STONE, ROSE, p.random.uniform(0, 0.4)), round=0.1, edge=dark(STONE, 0.3))


def podium(p):
    p.round_shadow(0, 0, 1.25)
    for radius, low, high, colour in ((1.35, 0, 0.3, dark(TEAL, 0.35)), (1.1, 0.3, HEIGHT, dark(TEAL, 0.15))):
        drum(p, radius, low, high, colour)
    cloth(p, RED)


def dressing_room():
    """By day, for who chooses a dress."""
    s = Stage("dressing room", 1344, 756)
    view = s.view((-3, 0, -3), (672, 540), 2.5)
    view.put(long_boards, 0, 0)
    dressing_corner(view)
    s.rect(0, 0, 1344, 160, "#c58a9c")
    s.show(view)
    s.disc(672, 470, 800, ("light", (0, LAMP, 0.35), (0.5, LAMP, 0.08), (0.9, PLUM, 0.4)))
    s.rect(0, 0, 1344, 170, ("shade", (0, DUSK, 0.5), (1, DUSK, 0)))
    return s


def long_boards(p):
    """They go on where a room's floor ends."""
    for z0, z1 in spans(-9, 0, 24):
        p.flat().rect(-9, 0, z0, z1, light("#d99a62", p.random.uniform(0, 0.15)), edge=dark("#d99a62", 0.3))


def garden_then():
    """The yard before the house was closed, as the story's camera sees what has become of it."""
    s = Stage("garden then", 1750, 1000)
    view = s.view((-2.8, 0, -2.6), (875, 500), 500 / 2.8 / PIXELS)
    styles = {"fountain": 1, "bench": 2, "flowerbed": 2, "table": 1, "stove": 2, "counter": 1}
    things = [thing for room in (hall, kitchen, sorting_room, backyard) for thing in room.ROOM.things if thing.kind in ("fixed", "repair", "decor")]
    for thing in sorted(things + mansion.PLACE.scenery, key=lambda thing: (thing.order or 20000, -sum(thing.at))):
        view.put(thing.draw, *thing.at, *([styles.get(thing.name, 1)] if thing.kind == "decor" else []), turned=thing.turned)
    s.rect(0, 0, 1750, 1000, light(GRASS, 0.1))
    s.show(view)
    s.disc(875, 500, 1200, ("light", (0, PAPER, 0.12), (0.4, PAPER, 0.22), (0.8, PAPER, 0.85)))
    return s


PICTURES = {f"grounds/{name}": lambda parts=(name, *parts): ground(*parts) for name, *parts in (
    ("honey", kitchen_corner, honey_table), ("post", hall_corner, post_counter), ("desk", sorting_corner, desk),
    ("cart", yard, cart), ("mirror", dressing_corner, dais), ("podium", square, podium))}
PICTURES |= {"backgrounds/dressing_room": dressing_room, "backgrounds/garden_then": garden_then}
