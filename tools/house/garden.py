"""What grows around every location."""
import random

from iso import around, dark, light, mix, steps
from plan import LAWN, Thing
from props import *


def trunk(p, height, width=0.13):
    plane = p.upright()
    plane.poly([(-width * 1.9, -0.04), (-width, 0.2), (-width * 0.8, height * 0.7), (-width * 3, height * 1.1), (0, height * 0.9),
                (width * 3, height * 1.15), (width * 0.8, height * 0.65), (width, 0.2), (width * 1.9, -0.04), (0, -0.1)],
               ("across", dark(WALNUT), WALNUT, light(WALNUT, 0.15)), round=0.06)


def leafy_tree(colour):
    def draw(p):
        p.round_shadow(0, 0, 0.75)
        trunk(p, 1.0)
        p.foliage(0, 1.85, 0, 1.05, 0.9, colour, 13)
    return draw


def fir(p):
    p.round_shadow(0, 0, 0.55)
    trunk(p, 0.4, 0.08)
    for i, width in enumerate((0.85, 0.68, 0.48)):
        base = 0.35 + i * 0.55
        hem = [(u, base - 0.13 * (k % 2)) for k, u in enumerate(steps(-width, width, 7))]
        p.upright().poly(hem + [(0, base + 1.05)], ("across", "#2f7350", "#4b9a5c", "#66b266"), round=0.09)


def bush(bloom):
    def draw(p):
        p.round_shadow(0, 0, 0.42)
        p.foliage(0, 0.3, 0, 0.55, 0.38, LEAF, 8)
        for u, v in around(6, 0.3, 0.4) + [(0, 0)] if bloom else []:
            blossom(p.upright(0, 0.33, 0), u * 1.2, v * 0.65, 0.055, bloom)
    return draw


def meadow_flowers(p):
    for x, z in ((0.25, 0.2), (-0.2, 0.2), (0.2, -0.2), (-0.15, -0.15)):
        tuft(p, x + 0.08, z, 0.14, LEAF, 3)
        flower(p, x, 0, z, p.random.uniform(0.14, 0.24), p.random.choice(BLOSSOMS), 0.05)


def grass(p):
    blotch(p, p.flat(), 0, 0, 0.9, 0.7, mix(GRASS, LEAF, 0.3), round=0.5, edge=False)
    for x, z in ((0.3, 0.2), (-0.3, 0.1), (0, -0.3)):
        tuft(p, x, z, 0.16, LEAF, 3)


def stones(p):
    p.round_shadow(0, 0, 0.28)
    p.cushion(-0.2, 0.22, 0, 0.22, -0.15, 0.2, STONE, 0.14)
    p.cushion(-0.42, -0.2, 0, 0.11, -0.3, -0.1, dark(STONE, 0.1), 0.08)
    tuft(p, 0.15, -0.25, 0.18, LEAF, 3)


def pond(p):
    ground = p.flat()
    shore = [(a * 1.5 * k, b * 1.15 * k) for (a, b), k in zip(around(8, 1), (1, 1.1, 0.9, 1.05, 1, 0.85, 1.1, 1))]
    for size, colour in ((1.14, PINE), (1, dark(WATER, 0.1)), (0.86, WATER)):
        ground.poly([(x * size, z * size) for x, z in shore], colour, round=0.8, edge=size == 1)
    for x, z in ((0.6, 0.2), (-0.7, 0.3), (0.2, -0.55)):
        ground.disc(x, z, 0.16, LEAF)
    blossom(p.upright(0.6, 0.05, 0.2), 0, 0, 0.07, ROSE)
    for x, z in ((1.2, 0.7), (0.9, 0.95), (-1.3, 0.6)):
        tuft(p, x, z, 0.55, LEAF)
    duck = p.upright(-0.15, 0, 0)
    duck.poly([(-0.2, 0.16), (-0.12, -0.04), (0.17, -0.04), (0.17, 0.12), (-0.05, 0.1)], PAPER, round=0.08)
    duck.poly([(0.16, 0.22), (0.27, 0.18), (0.16, 0.15)], HONEY)
    duck.disc(0.11, 0.19, 0.07, PAPER)
    duck.disc(0.13, 0.21, 0.011, IRON)


PLANTS = {"oak": leafy_tree(LEAF), "lime": leafy_tree("#93c247"), "maple": leafy_tree("#eba340"), "fir": fir,
          "bush": bush(None), "rose_bush": bush(ROSE), "jasmine": bush(PAPER), "flowers": meadow_flowers, "grass": grass,
          "stones": stones}
TREES = ["oak", "oak", "lime", "lime", "fir", "fir", "maple"]
UNDERGROWTH = ["bush", "rose_bush", "jasmine", "flowers", "flowers", "flowers", "grass", "grass", "grass", "stones"]


def countryside(seed, width, height, back, is_free):
    """Plants all over a rectangle of the screen, but where is_free(x, z) says no; no tree hides such a place.

    Those whose x or z is greater than back lie behind all that is built.
    """
    dice, things = random.Random(seed), []
    for row, up in enumerate(steps(-height / 2 - 1.5, height / 2, round(height / 0.95))):
        for right in steps(-width / 2, width / 2, round(width / 1.7)):
            u, v = right + 0.85 * (row % 2) + dice.uniform(-0.45, 0.45), up + dice.uniform(-0.3, 0.3)
            x, z = v * 1.414 + u * 0.707, v * 1.414 - u * 0.707
            if not is_free(x, z):
                continue
            is_behind = max(x, z) > back
            has_room = is_behind and x + z > 2 or all(is_free(x + d + s, z + d - s) for d in (1, 2, 3, 4) for s in (-0.7, 0.7))
            kind = dice.choice(TREES if has_room and dice.random() < 0.42 else UNDERGROWTH)
            order = LAWN if kind == "grass" else LAWN + 1000 - round(x + z) if is_behind else None
            things.append(Thing(f"{kind}_{len(things)}", "fixed", (round(x, 2), round(z, 2)), PLANTS[kind], order, art=kind))
    return things
