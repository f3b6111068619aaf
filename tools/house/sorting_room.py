"""The sorting room, where the undelivered letters lie."""
import shell
from iso import INK, around, dark, light, spans, steps
from plan import FLOOR, ON_WALL, WALL, Room, Thing
from props import *


def walls(p):
    plane = p.front(0)
    shell.wall(p, plane, -2, 4, "#e79c88", shell.stripes, "#5f8f7c")
    plane.rect(-2, 4, 0, shell.HEIGHT, INK, opacity=0.08)
    shell.wall_body(p, -2, 4)
    p.front(-0.02).rect(3.92, 4.04, 0, shell.HEIGHT, WALNUT)


def sacks(p):
    p.round_shadow(0, 0, 0.65)
    scatter_letters(p, -0.45, -0.45, 0.6, 11)
    sack(p, 0.3, 0, 0.3, 1.25)
    sack(p, -0.35, 0, 0.3, 1.0, light(BLUE, 0.3))
    sack(p, 0.3, 0, -0.35, 0.95, dark(SACKING, 0.1))
    sack(p, -0.25, 0, -0.25, 0.7)


def pigeonholes(p):
    p.shadow(-1, 1, -0.25, 0.3)
    p.box(-1, 1, 0, 0.55, -0.25, 0.3, WALNUT)
    panels(p.front(-0.25), -0.96, 0.96, 0.08, 0.48, 4, WALNUT)
    p.box(-0.97, 0.97, 0.55, 1.85, -0.05, 0.3, OAK)
    face = p.front(-0.05)
    for y0, y1 in spans(0.6, 1.8, 4, 0.04):
        for x0, x1 in spans(-0.93, 0.93, 6, 0.04):
            face.rect(x0, x1, y0, y1, dark(OAK, 0.62), edge=False)
            face.poly([(x0, y0), (x1, y0), (x1, y0 + 0.07), (x0 + 0.08, y0 + 0.07)], dark(OAK, 0.25), edge=False)
            if p.random.random() < (0.12 if p.worn else 0.75):
                envelope(face, (x0 + x1) / 2, y0 + 0.11, 0.105, p.random.choice([PAPER, CREAM, ROSE, SKY]), p.random.uniform(-0.3, 0.3))
    p.box(-1.03, 1.03, 1.85, 1.92, -0.1, 0.3, WALNUT)
    if p.worn:
        blotch(p, face, 0.3, 1.2, 0.42, 0.3, INK)
        plank(face, -0.1, 1.35, 0.7, 0.85, 0.06)
        web(face, -0.95, 1.83, 0.6, 270, 360)
    else:
        parcel(p, 0.6, 1.92, 0.1, 0.3, 0.2)
        plant(p, -0.55, 1.92, 0.1, 1.0, TEAL)


def scales(p):
    p.shadow(-0.4, 0.4, -0.3, 0.3)
    legs(p, -0.38, 0.38, -0.28, 0.28, 0.4, WALNUT)
    p.box(-0.44, 0.44, 0.38, 0.45, -0.33, 0.33, OAK)
    p.cushion(-0.22, 0.22, 0.45, 0.88, -0.16, 0.16, RED)
    dial = p.front(-0.17)
    dial.disc(0, 0.67, 0.17, BRASS)
    dial.disc(0, 0.67, 0.135, PAPER)
    for a, b in around(8, 0.11):
        dial.disc(a, 0.67 + b, 0.009, INK, edge=False)
    dial.line([(0, 0.67), (0.07, 0.74)], RED, 0.018)
    p.lathe(0, 0, [(0.04, 0.88), (0.04, 0.94), (0.3, 0.98)], BRASS)
    parcel(p, 0, 0.98, 0, 0.3, 0.2)
    parcel(p, -0.62, 0, -0.2, 0.34, 0.28, CREAM)


def desk(p, style):
    wood = [OAK, WALNUT, PINE, light(TEAL, 0.2)][style]
    p.shadow(-0.85, 0.85, -0.42, 0.42)
    chair(p, 0, 0.62, wood, [None, RED, BLUE, MUSTARD][style], "z")
    if style == 0:
        dust_sheet(p, -0.8, 0.8, -0.4, 0.4, 0.66)
        books(p, 0.35, 0.66, 0, 4)
        scatter_letters(p, -0.6, -0.85, 0.25, 3)
        return
    if style == 1:
        for x in (0.35, -0.8):
            p.box(x, x + 0.45, 0, 0.6, -0.38, 0.38, wood)
            for y0, y1 in spans(0.05, 0.58, 3, 0.02):
                panels(p.front(-0.38), x + 0.02, x + 0.43, y0, y1, 1, wood)
    else:
        legs(p, -0.8, 0.8, -0.38, 0.38, 0.5, wood, 0.08)
        p.box(-0.8, 0.8, 0.44, 0.6, -0.38, 0.38, wood)
        panels(p.front(-0.38), -0.76, 0.76, 0.46, 0.59, 3, wood)
    p.box(-0.86, 0.86, 0.6, 0.66, -0.43, 0.43, wood, top=CREAM if style == 3 else None)
    top = p.flat(0.66)
    if style == 1:
        top.rect(-0.5, 0.5, -0.3, 0.3, dark(LEAF, 0.25), round=0.03)
        lamp(p, 0.65, 0.66, 0.2, LEAF)
        envelope(top, 0, 0, 0.16, turn=0.2)
        p.lathe(-0.6, 0.15, [(0.06, 0.66), (0.04, 0.75)], IRON)
        p.upright(-0.6, 0.75, 0.15).poly([(0, 0), (0.02, 0.2), (0.15, 0.32), (0.11, 0.13)], PAPER, round=0.06)
    elif style == 2:
        top.rect(-0.7, 0.25, -0.32, 0.3, CREAM)
        blotch(p, top, -0.25, 0, 0.33, 0.22, light(LEAF, 0.3), round=0.1)
        top.line([(-0.45, -0.08), (-0.25, 0.1), (-0.05, -0.02)], RED, 0.015, smooth=True)
        p.lathe(0.58, 0.1, [(0.12, 0.66), (0.02, 0.71), (0.02, 0.8)], BRASS)
        p.ball(0.58, 0.98, 0.1, 0.19, WATER)
        for u, v in ((-0.06, 0.05), (0.07, -0.06)):
            blotch(p, p.upright(0.58, 0.98, 0.1), u, v, 0.08, 0.08, LEAF, round=0.03, edge=False)
    else:
        plant(p, 0.64, 0.66, 0.15, 1.0, PAPER, RED)
        p.front(0.16).rect(-0.13, 0.13, 0.8, 1.06, PAPER)
        p.cushion(-0.24, 0.24, 0.66, 0.86, -0.02, 0.18, RED, 0.05)
        p.box(-0.24, 0.24, 0.66, 0.72, -0.24, -0.02, RED)
        for x in steps(-0.18, 0.18, 6):
            for z in (-0.19, -0.09):
                p.flat(0.73).disc(x, z, 0.025, PAPER, edge=False)
        books(p, -0.6, 0.66, 0, 2)


def armchair(p, style):
    seat(p, 1.0, *[(OAK, "straight", []), (dark(LEAF, 0.15), "wings", [MUSTARD]), (ROSE, "round", [TEAL], CREAM),
                   (WALNUT, "straight", [CREAM])][style])


def wall_map(p, style):
    plane = p.front(-0.01)
    if style == 0:
        plane.poly([(-0.55, 2.0), (0.55, 1.9), (0.5, 1.45), (0.25, 1.55), (0.1, 1.25), (-0.15, 1.4), (-0.6, 1.2)], CREAM)
        blotch(p, plane, -0.1, 1.7, 0.3, 0.17, OAK, round=0.1, opacity=0.5)
        return
    frame, ground = [(WALNUT, CREAM), (BRASS, WATER), (CREAM, "#2f4478")][style - 1]
    plane.rect(-0.68, 0.68, 1.15, 2.08, frame, round=0.03)
    plane.rect(-0.61, 0.61, 1.22, 2.01, ground)
    if style == 1:
        for u, v in ((-0.33, 1.8), (0.35, 1.42), (0.3, 1.82)):
            blotch(p, plane, u, v, 0.24, 0.16, light(LEAF, 0.3), round=0.1, edge=False)
        plane.line([(-0.6, 1.4), (-0.2, 1.35), (0, 1.7), (0.05, 2.0)], WATER, 0.045, smooth=True)
        stops = [(-0.42, 1.6), (-0.2, 1.82), (0.22, 1.66), (0.42, 1.4)]
        plane.line(stops, RED, 0.014)
        for u, v in stops:
            plane.disc(u, v, 0.03, RED)
    elif style == 2:
        for u, v, size in ((-0.36, 1.78, 0.19), (-0.28, 1.44, 0.14), (0.2, 1.76, 0.24), (0.1, 1.48, 0.13), (0.43, 1.36, 0.1)):
            blotch(p, plane, u, v, size, size * 0.85, p.random.choice([light(LEAF), PINE]), round=0.05)
    else:
        stars = [(-0.48, 1.8), (-0.3, 1.86), (-0.14, 1.76), (0, 1.64), (0.03, 1.44), (0.28, 1.42), (0.32, 1.62), (0, 1.64)]
        plane.line(stars, SKY, 0.01)
        for u, v in stars + [(-0.42, 1.4), (-0.25, 1.52), (0.5, 1.34)]:
            plane.disc(u, v, 0.024, "#fff1a0", edge=False)
        plane.disc(0.42, 1.85, 0.1, "#fff1a0", edge=False)
        plane.disc(0.38, 1.88, 0.085, ground, edge=False)


def spyglass(p):
    p.round_shadow(0, 0, 0.3)
    for x, z in ((0.24, 0.1), (-0.02, 0.26), (-0.16, -0.2)):
        p.rod([(x, 0, z), (0, 0.9, 0)], WALNUT, 0.045)
    p.rod([(-0.44, 0.8, 0), (-0.05, 0.92, 0)], BRASS, 0.1)
    p.rod([(-0.08, 0.91, 0), (0.42, 1.06, 0)], COPPER, 0.15)
    p.rod([(0.36, 1.04, 0), (0.44, 1.065, 0)], BRASS, 0.18)


ROOM = Room("sorting_room", middle=(3, -3), laziness="Hidden", hidden_until="@story/03/letters", is_locked=True, things=[
    Thing("floor", "repair", (3, -3), lambda p: shell.parquet_floor(p, "#d19258"), FLOOR),
    Thing("walls", "repair", (6, -4), walls, WALL, turned=True, height=1.3),
    Thing("window", "repair", (6, -3.3), lambda p: shell.window(p, TEAL, 1.15), ON_WALL, turned=True, height=1.5),
    Thing("boards", "mess", (2.1, 0), shell.boards, offset=1, height=0.5),
    Thing("sacks", "mess", (4.0, -1.2), sacks, height=0.4),
    Thing("pigeonholes", "repair", (5.7, -1.3), pigeonholes, turned=True, height=1.1),
    Thing("scales", "new", (0.9, -5.2), scales, height=0.6),
    Thing("spyglass", "new", (5.2, -2.6), spyglass, height=0.8),
    Thing("desk", "decor", (3.0, -3.6), desk, turned=True, height=0.5),
    Thing("armchair", "decor", (5.0, -5.1), armchair, turned=True, height=0.4),
    Thing("map", "decor", (6, -5.0), wall_map, ON_WALL, turned=True, height=1.6),
])
