"""The greenhouse of an event, and what comes into it piece by piece."""
import math

import backyard
import garden
import shell
from corners import lawn
from iso import INK, Picture, around, dark, light, spans, steps
from props import *
from stage import Stage

SIDE = 5  # its length; its far corner is (0, 0)
POINT, PLACE, ZOOM = (-2.5, 0, -2.5), (875, 605), 1.85


def greenhouse():
    s = Stage("glass house", 1750, 1000)
    s.rect(0, 0, 1750, 1000, light(GRASS, 0.1))
    view = s.view(POINT, PLACE, ZOOM)
    view.put(lawn, 0, 0)
    for x, z, kind in ((2.6, 2.2, "oak"), (0.2, 3.6, "lime"), (3.8, 0.2, "lime"), (-2.4, 3.0, "fir"), (3.2, -2.4, "fir"), (-4.6, 2.6, "oak"), (2.6, -4.8, "oak"),
                       (-5.6, 1.0, "rose_bush"), (1.0, -5.8, "jasmine"), (-6.6, 0.2, "flowers"), (0.4, -6.6, "flowers"), (-6.6, -1.6, "grass"), (-1.6, -6.8, "grass"),
                       (-7.0, -3.4, "bush"), (-3.6, -7.0, "rose_bush"), (-6.2, -5.4, "flowers"), (-5.4, -6.4, "grass")):
        view.put(garden.PLANTS[kind], x, z)
    view.put(tiles, 0, 0)
    for turned in (False, True):
        view.put(glass_wall, 0, 0, turned=turned)
    for x, z, size, bloom in ((-0.4, -0.35, 2.6, ROSE), (-1.1, -0.3, 1.7, None), (-0.3, -1.1, 1.7, MUSTARD), (-4.6, -0.35, 2.0, PAPER), (-0.35, -4.6, 2.0, ROSE)):
        view.put(potted, x, z, size, bloom)
    for turned in (False, True):
        for along in (-4, -1):
            view.put(shell.knee_wall(2), *((-SIDE, along) if turned else (along, -SIDE)), turned=turned)
    for at in ((-SIDE, -SIDE), (-3, -SIDE), (-2, -SIDE), (0, -SIDE), (-SIDE, -3), (-SIDE, -2), (-SIDE, 0)):
        view.put(shell.door_post, *at)
    s.show(view)
    return s


def potted(p, size, bloom):
    p.round_shadow(0, 0, 0.13 * size)
    plant(p, 0, 0, 0, size, bloom=bloom)


def tiles(p):
    floor = p.flat()
    floor.rect(-SIDE, 0, -SIDE, 0, "#e9cfa0", edge=False)
    for row, (x0, x1) in enumerate(spans(-SIDE, 0, 10)):
        for column, (z0, z1) in enumerate(spans(-SIDE, 0, 10)):
            if (row + column) % 2:
                floor.rect(x0, x1, z0, z1, light("#d9ad78", p.random.uniform(0, 0.12)), edge="#cda06c")
    for radius, colour in ((1.45, "#c9966a"), (1.3, "#f3dfb8")):
        floor.disc(-SIDE / 2, -SIDE / 2, radius, colour, edge=dark(colour, 0.2))
    for width in (0.14, 0.34):
        floor.poly([(-SIDE, 0), (0, 0), (0, -SIDE), (-width, -SIDE), (-width, -width), (-SIDE, -width)], INK, opacity=0.08)


def glass_wall(p):
    plane = p.front(0)
    plane.rect(-SIDE, 0, 0, 0.5, BRICK)
    for row, (v0, v1) in enumerate(spans(0.02, 0.48, 4)):
        for u0, u1 in spans(-SIDE + 0.12 * (row % 2), -0.01, 17):
            plane.rect(u0, u1, v0, v1, light(BRICK, p.random.uniform(0, 0.22)), edge=light(BRICK, 0.45))
    for u0, u1 in spans(-SIDE, 0, 5):
        plane.arch(u0 + 0.05, u1 - 0.05, 0.55, 2.0, "#e6f7fb", rise=0.45, opacity=0.45)
        for shift in (0.2, 0.36):
            plane.line([(u0 + shift, 0.8), (u0 + shift + 0.34, 1.7)], "#ffffff", 0.05, 0.55)
        frame = [(u0 + 0.5 + 0.46 * math.cos(a), 1.55 + 0.45 * math.sin(a)) for a in steps(0, math.pi, 13)]
        for colour, width in ((dark(PAPER, 0.3), 0.1), (PAPER, 0.07)):
            plane.line([(u1 - 0.04, 0.55), *frame, (u0 + 0.04, 0.55)], colour, width)
            plane.line([(u0 + 0.5, 0.55), (u0 + 0.5, 2.0)], colour, width * 0.6)
            plane.line([(u0 + 0.04, 1.5), (u1 - 0.04, 1.5)], colour, width * 0.6)
    p.box(-SIDE, 0, 0.5, 0.57, -0.1, 0.05, PAPER)
    p.box(-SIDE, 0, 2.02, 2.1, -0.04, 0.04, PAPER)
    for u in steps(-SIDE + 0.3, -0.3, 9):
        p.foliage(u, 2.06 + 0.06 * math.sin(u * 5), -0.06, 0.26, 0.16, LEAF, 6)
        blossom(p.upright(u, 2.02, -0.1), 0.05, 0, 0.05, ROSE if round(u * 4) % 2 else PAPER)


def orange_tree(p):
    p.round_shadow(0, 0, 0.42)
    p.lathe(0, 0, [(0.24, 0), (0.34, 0.42)], BRICK, top=SOIL)
    p.rod([(0, 0.42, 0), (0.02, 1.0, 0)], WALNUT, 0.1)
    p.foliage(0, 1.5, 0, 0.72, 0.62, LEAF, 12)
    for u, v in around(7, 0.45, 0.3) + [(0.05, 0)]:
        p.ball(u, 1.5 + v * 0.85, -u, 0.075, "#f7962c")


def tea_table(p):
    p.round_shadow(0, 0, 0.62)
    chair(p, 0.1, 0.62, PAPER, ROSE, "z")
    p.lathe(0, 0, [(0.3, 0), (0.08, 0.08), (0.08, 0.5)], PAPER)
    p.lathe(0, 0, [(0.52, 0.44), (0.5, 0.6)], light(BLUE, 0.4), top=PAPER)
    teapot(p, 0.12, 0.6, 0.1, BLUE)
    cup(p, 0.2, 0.6, -0.26, ROSE)
    cup(p, -0.3, 0.6, 0.1, ROSE)


def lantern_string(p):
    rope = p.upright()
    line = [(u, 0.06 - 0.42 * (1 - (u / 3.2) ** 2)) for u in steps(-3.2, 3.2, 15)]
    rope.line(line, WALNUT, 0.025, smooth=True)
    for (u, v), colour in zip(line[1:-1:2], (RED, MUSTARD, TEAL, ROSE, BLUE, HONEY, PLUM)):
        for radius, opacity in ((0.3, 0.2), (0.2, 0.25)):
            rope.disc(u, v - 0.18, radius, "#fff3b0", opacity=opacity)
        rope.oval(u, v - 0.18, 0.12, 0.15, colour)
        rope.oval(u, v - 0.18, 0.05, 0.13, light(colour, 0.5), edge=False)


# What comes into it, the farthest first: where it stands, and how it is drawn.
PIECES = {"tree": ((-1.5, -1.5), orange_tree), "bench": ((-3.2, -0.75), backyard.bench, 2), "flowerbed": ((-0.75, -3.2), backyard.flowerbed, 3),
          "fountain": ((-2.5, -2.5), backyard.fountain, 2), "tea_table": ((-4.1, -1.75), tea_table), "lanterns": ((0, 0), lantern_string)}


def drawn(name):
    _, draw, *style = PIECES[name]
    picture = Picture(name, turned=name == "flowerbed")
    draw(picture, *style)
    return picture


def piece(name):
    picture = drawn(name)
    left, top, width, height = picture.bounds()
    s = Stage(name, round(width * ZOOM), round(height * ZOOM))
    s.house_picture(picture, -left * ZOOM, -top * ZOOM, ZOOM)
    return s


def layout():
    """Each piece where it stands in the picture of the house."""
    def row(name):
        (x, z), *_ = PIECES[name]
        left, top, width, height = drawn(name).bounds()
        foot, middle = Picture("").pixels(x, 0, z), Picture("").pixels(*POINT)
        right, down = (PLACE[i] + (foot[i] - middle[i] + (left + width / 2, top + height / 2)[i]) * ZOOM for i in (0, 1))
        rect = f'{{"position": [{round(right - 875)}, {round(500 - down)}], "size": [{round(width * ZOOM)}, {round(height * ZOOM)}]}}'
        return f'      "{name}": {{"layout": "event/location_piece", "values": {{"picture": "event/glass/{name}"}}, "rect": {rect}}}'
    rows = ",\n".join(map(row, PIECES))
    return f'''// The place of an event: a glasshouse that fills piece by piece. Made by tools/scenes/draw.py.
{{
  "children": {{
    "glass": {{"rect": {{"size": [1750, 1000]}}, "image": "event/glass/house"}},
    "pieces": {{"rect": {{"size": [0, 0]}}, "children": {{
{rows}
    }}}}
  }}
}}
'''


PICTURES = {"event/glass/house": greenhouse} | {f"event/glass/{name}": lambda name=name: piece(name) for name in PIECES}
