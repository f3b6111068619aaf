"""The village's open-air stage."""
import math

import garden
from iso import INK, around, dark, light, steps
from plan import FLOOR, RUG, Place, Room, Thing
from props import *


def clearing(p):
    for grown, colour in ((0.15, dark(PINE, 0.1)), (0, light(PINE, 0.35))):
        p.flat().rect(-4 - grown, 4 + grown, -3.6 - grown, 3.6 + grown, colour, round=1.6, edge=False)
    for _ in range(50):
        blotch(p, p.flat(), p.random.uniform(-3.2, 3.2), p.random.uniform(-2.9, 2.9), 0.1, 0.08, STONE, round=0.05, edge=False)


def stage(p):
    p.shadow(-2, 2, -1, 1.1)
    p.box(-2, 2, 0, 0.4, -1, 1.1, WALNUT, top=PINE)
    for x in steps(-2, 2, 13)[1:-1]:
        p.flat(0.4).line([(x, -1), (x, 1.1)], dark(PINE, 0.3))
    p.box(-0.5, 0.5, 0, 0.2, -1.3, -1, OAK)
    back = p.front(1.0)
    back.rect(-1.9, 1.9, 0.4, 2.4, ("down", "#2f4478", "#8a7fc4"))
    back.poly([(-1.9, 0.4), (-1.9, 0.9), (-0.9, 1.3), (0.1, 0.8), (1.1, 1.2), (1.9, 0.85), (1.9, 0.4)], dark(TEAL, 0.2), edge=False)
    back.disc(0.3, 1.75, 0.24, "#fff1a0", edge=False)
    for _ in range(14):
        back.disc(p.random.uniform(-1.7, 1.7), p.random.uniform(1.4, 2.3), 0.022, PAPER, edge=False)
    cloth = p.front(0.55)
    for side in (1, -1):
        folds = [(1.95, 2.5), (0.7, 2.5), (0.9, 1.7), (1.65, 1.15), (1.5, 0.4), (1.95, 0.4)]
        if p.worn:
            folds = [(1.95, 2.5), (0.9, 2.5), (1.1, 1.9), (1.3, 2.1), (1.5, 1.3), (1.7, 1.6), (1.95, 1.1)]
        cloth.poly([(side * u, v) for u, v in folds], RED, round=0.08)
        for u in () if p.worn else (1.05, 1.35, 1.65):
            cloth.line([(side * u, 2.4), (side * u, 1.6), (side * 1.8, 1.17)], dark(RED, 0.3), 0.02, smooth=True)
        p.box(side * 1.95 - 0.08, side * 1.95 + 0.08, 0.4, 2.6, 0.42, 0.58, CREAM)
    top = p.front(0.4)
    if p.worn:
        plank(top, -2.05, 2.55, 1.6, 2.1, 0.3, CREAM)
        for x, z in ((-0.8, -0.3), (0.9, -0.1)):
            blotch(p, p.flat(0.4), x, z, 0.4, 0.3, INK)
        return
    for x in steps(-1.75, 1.75, 8):
        top.oval(x, 2.45, 0.27, 0.2, dark(RED, 0.1))
    top.arch(-2.1, 2.1, 2.45, 3.0, CREAM, rise=0.35)
    top.poly([(r * math.sin(i * math.pi / 5), 2.73 + r * math.cos(i * math.pi / 5)) for i, r in enumerate([0.2, 0.09] * 5)], BRASS)
    for x in (1.6, 0.9, -0.9, -1.6):
        p.ball(x, 0.46, -0.9, 0.07, "#fff0b8")


def benches(p):
    for z in (0.5, -0.7):
        for x in (1.2, -1.2):
            p.shadow(x - 0.8, x + 0.8, z - 0.16, z + 0.16)
            if p.worn and (x > 0) == (z > 0):
                plank(p.flat(0.03), x - 0.8, z - 0.2, x + 0.7, z + 0.2, 0.3)
                continue
            legs(p, x - 0.7, x + 0.7, z - 0.14, z + 0.14, 0.28, WALNUT)
            p.box(x - 0.8, x + 0.8, 0.28, 0.35, z - 0.18, z + 0.18, OAK)
            for middle in () if p.worn else (x + 0.4, x - 0.4):
                p.cushion(middle - 0.2, middle + 0.2, 0.35, 0.43, z - 0.16, z + 0.16, p.random.choice([RED, TEAL, MUSTARD]), 0.06)


def lanterns(p):
    for x in (2, -2):
        p.rod([(x, 0, 0), (x, 2, 0)], WALNUT, 0.06)
    p.front(0).line([(-2, 1.95), (0, 1.3), (2, 1.95)], INK, 0.014, smooth=True)
    for i, x in enumerate(steps(1.5, -1.5, 6)):
        y = 1.48 + 0.081 * x * x
        p.upright(x, y, 0).disc(0, 0, 0.27, "#fff3b0", opacity=0.3)
        p.ball(x, y, 0, 0.13, [RED, MUSTARD, TEAL][i % 3])


def leaves(p):
    for _ in range(150):
        x, z = p.random.gauss(0, 0.7), p.random.gauss(0, 0.45)
        y = max(0, 0.3 - 0.45 * math.hypot(x, z))
        a, b = around(1, 0.13, p.random.uniform(0, 3))[0]
        p.flat(y).poly([(x + a, z + b), (x - b * 0.6, z + a * 0.6), (x - a, z - b), (x + b * 0.6, z - a * 0.6)],
                       p.random.choice([HONEY, COPPER, RED, MUSTARD]), round=0.04)


GREEN = Room("green", middle=(0, 0), things=[
    Thing("clearing", "fixed", (0, 0), clearing, FLOOR),
    Thing("stage", "repair", (2.6, 0), stage, turned=True, offset=-1, height=1),
    Thing("benches", "repair", (-2.2, 0), benches, turned=True, height=0.3),
    Thing("lanterns", "new", (0, 3), lanterns, height=1.5),
    Thing("leaves", "mess", (0, -2), leaves, RUG),
])
PLACE = Place("theatre", "Летний театр", view=(0.8, 0.8, 20.5, 11.5), rooms=[GREEN],
              scenery=garden.countryside(3, 23, 14, 4.2, lambda x, z: abs(x) > 4.6 or abs(z) > 4.2),
              record={"class": "ProtoLocationExtra", "default_scene": "@cutscenes/theatre/rehearsal"})
