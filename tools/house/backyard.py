"""The backyard, in the crook of the house."""
import garden
from iso import INK, around, dark, light, mix, spans, steps
from plan import FLOOR, ON_FLOOR, RUG, Room, Thing
from props import *

BIRDS = {"birds": {"position": [-4.5, 0, -4.5], "rotation": [90, 0, 0], "box_collider": {"size": [7, 7]},
                   "ambient_area": {"sound": "sound/ambient/birds", "max_length": 4}}}


def lawn(p):
    for i, (x0, x1) in enumerate(spans(-3.75, 3.75, 10)):
        p.flat().rect(x0, x1, -3.75, 3.75, light(GRASS, 0.16 if i % 2 else 0.07), edge=False)


def weeds(p):
    places = [(p.random.uniform(-4.1, 2.6), p.random.uniform(-4.6, 2.0)) for _ in range(70)]
    for x, z in places[:16]:
        blotch(p, p.flat(), x * 0.85, z * 0.85, 0.9, 0.8, "#7a6a30", round=0.5, opacity=0.25)
    for x, z in sorted(places, key=sum, reverse=True):
        weed(p, x, z)


def weed(p, x=0.0, z=0.0):
    tuft(p, x, z, p.random.uniform(0.3, 0.55), p.random.choice(["#6d8a38", "#9a9440", "#55793a"]))
    if p.random.random() < 0.3:
        p.upright(x, 0, z).line([(0, 0), (0.04, 0.55)], "#55793a", 0.02)
        p.upright(x, 0, z).disc(0.04, 0.57, 0.05, PLUM)


def weeds_icon(p):
    blotch(p, p.flat(), 0, 0, 0.55, 0.55, SOIL, round=0.3)
    for x, z in ((0.2, 0.2), (-0.2, 0.2), (0.2, -0.2), (-0.15, -0.15)):
        weed(p, x, z)


def path(p):
    """From both doors around the fountain to the gate."""
    ground = p.flat()
    ways = [[(0.4, 2.2), (0.4, 0.4), (-0.8, -0.8)], [(2.2, 0.4), (0.4, 0.4)], [(-2.6, -2.6), (-3.4, -3.3), (-5.3, -3.3)]]
    slabs = [(-1.7 + a, -1.7 + b) for a, b in around(15, 1.36)]
    for way in ways:
        for (x0, z0), (x1, z1) in zip(way, way[1:]):
            count = round(((x1 - x0) ** 2 + (z1 - z0) ** 2) ** 0.5 / 0.58)
            slabs += [(x0 + (x1 - x0) * (i + 0.5) / count, z0 + (z1 - z0) * (i + 0.5) / count) for i in range(count)]
    if not p.worn:
        for grown, colour in ((0.44, dark(PINE, 0.12)), (0.39, light(PINE, 0.35))):
            ground.disc(-1.7, -1.7, 1.36 + grown, colour, edge=False)
            for x, z in slabs[15:]:
                ground.disc(x, z, grown + 0.12, colour, edge=False)
    for x, z in slabs:
        if p.worn:
            blotch(p, ground, x, z, 0.45, 0.45, SOIL, round=0.3, opacity=0.35)
        if not p.worn or p.random.random() < 0.5:
            size = 0.22 if p.worn else 0.3
            blotch(p, ground, x, z, size, size, mix(STONE, ROSE, p.random.uniform(0, 0.35)), round=0.08, edge=dark(STONE, 0.35))


def pickets(p, plane, u0, u1):
    colour = dark(PINE, 0.15) if p.worn else PAPER
    for v in (0.16, 0.42):
        plane.rect(u0, u1, v, v + 0.06, dark(colour, 0.15))
    for u in steps(u0 + 0.12, u1 - 0.12, round((u1 - u0) / 0.26)):
        if p.worn and p.random.random() < 0.3:
            continue
        lean, height = (p.random.uniform(-0.14, 0.14), p.random.uniform(0.35, 0.62)) if p.worn else (0, 0.6)
        plane.poly([(u - 0.07, 0), (u + 0.07, 0), (u + 0.07 + lean, height), (u + lean, height + 0.09), (u - 0.07 + lean, height)], colour)


def fence(p):
    """Seen from (-7.5, -3.5)."""
    pickets(p, p.front(3.5), 0, 1.4)
    pickets(p, p.side(7.5), -4, -2.6)
    pickets(p, p.side(0), -1.4, 3.5)
    pickets(p, p.side(0), -4, -2.6)
    pickets(p, p.front(-4), 0, 7.5)
    colour = dark(PINE, 0.25) if p.worn else PAPER
    for x, z in ((0, 3.5), (7.5, -4), (0, -1.4), (0, -2.6), (0, -4)):
        p.box(x - 0.08, x + 0.08, 0, 0.78, z - 0.08, z + 0.08, colour)
        p.ball(x, 0.85, z, 0.08, colour)


def fence_icon(p):
    pickets(p, p.front(0), -0.6, 0.6)


def tree(p):
    p.round_shadow(0, 0, 0.8)
    garden.trunk(p, 1.15, 0.15)
    crown = p.upright()
    if p.worn:
        for side in (-1, 1):
            for bough in ([(0.4, 1.25), (0.55, 1.7), (0.95, 1.9)], [(0.4, 1.25), (0.2, 1.7), (0.35, 2.2)], [(0.5, 1.55), (0.9, 1.45), (1.05, 1.55)]):
                crown.line([(side * u, v + side * 0.04) for u, v in bough], dark(WALNUT), 0.06, smooth=True)
        for u, v in ((0.95, 1.85), (-0.35, 2.1), (-1.0, 1.45), (0.35, 2.2)):
            crown.oval(u, v, 0.08, 0.05, HONEY)
        crown.oval(0, 0.55, 0.06, 0.1, INK)
        return
    p.foliage(0, 2.05, 0, 1.05, 0.85, "#6cb84a", 13)
    for u, v in around(7, 0.7, 0.3) + around(3, 0.3):
        p.ball(u * 0.85, 2.05 + v * 0.85, -u * 0.85, 0.075, RED)
    p.lathe(0.25, -0.55, [(0.16, 0), (0.22, 0.2)], PINE, top=dark(PINE, 0.4))
    for x, z in around(3, 0.09):
        p.ball(0.25 + x, 0.24, -0.55 + z, 0.07, RED)


def postbox(p):
    p.round_shadow(0, 0, 0.28)
    p.lathe(0, 0, [(0.28, 0), (0.27, 0.12)], IRON)
    p.lathe(0, 0, [(0.23, 0.12), (0.23, 0.92)], RED)
    p.lathe(0, 0, [(0.29, 0.92), (0.29, 0.97), (0.2, 1.08), (0.02, 1.14)], RED)
    face = p.upright(0, 0, 0)
    face.rect(-0.13, 0.13, 0.58, 0.64, INK, round=0.02)
    if p.worn:
        for u, v in ((-0.1, 0.25), (0.1, 0.45), (0.05, 0.9)):
            blotch(p, face, u, v, 0.1, 0.08, WALNUT, round=0.04, edge=False)
        plank(face, -0.28, 0.54, 0.28, 0.68, 0.1)
        tuft(p, -0.2, -0.2, 0.4, "#6d8a38")
    else:
        envelope(face, 0, 0.34, 0.11)
        p.ball(0, 1.17, 0, 0.045, BRASS)


def hives(p):
    for x, colour in ((0.85, ROSE), (0, MUSTARD), (-0.85, light(BLUE))):
        p.shadow(x - 0.25, x + 0.25, -0.25, 0.25)
        legs(p, x - 0.22, x + 0.22, -0.22, 0.22, 0.16, WALNUT)
        for y0, y1 in spans(0.15, 0.66, 3):
            p.box(x - 0.25, x + 0.25, y0, y1, -0.25, 0.25, colour)
        p.front(-0.25).poly([(x - 0.25, 0.66), (x + 0.25, 0.66), (x, 0.86)], colour)
        p.face([(x, 0.9, -0.32), (x + 0.33, 0.63, -0.32), (x + 0.33, 0.63, 0.3), (x, 0.9, 0.3)], dark(CREAM, 0.15))
        p.face([(x - 0.33, 0.63, -0.32), (x, 0.9, -0.32), (x, 0.9, 0.3), (x - 0.33, 0.63, 0.3)], CREAM)
        p.front(-0.25).arch(x - 0.07, x + 0.07, 0.2, 0.31, INK)
        bee = p.upright(x + 0.3, 1.0 - abs(x) * 0.4, -0.45)
        bee.oval(0, 0.045, 0.03, 0.035, "#eaf8ff")
        bee.oval(0, 0, 0.055, 0.038, MUSTARD)
        bee.line([(0, -0.03), (0, 0.03)], INK, 0.02)


def bench(p, style):
    p.shadow(-0.75, 0.75, -0.25, 0.25)
    if style == 3:
        for x in (0.85, -0.85):
            p.rod([(x, 0, 0.35), (x, 1.4, 0), (x, 0, -0.35)], WALNUT, 0.06)
    else:
        legs(p, -0.7, 0.7, -0.22, 0.25, 0.32, IRON if style == 1 else PAPER if style == 2 else OAK)
    colour = [OAK, dark(LEAF, 0.1), PAPER, PINE][style]
    back = p.front(0.25)
    if style == 2:
        back.arch(-0.75, 0.75, 0.36, 0.98, colour, rise=0.35)
        for x in steps(-0.52, 0.52, 7):
            back.rect(x - 0.04, x + 0.04, 0.46, 0.88 - x * x * 0.6, dark(GRASS, 0.15), round=0.04)
    else:
        for x in (0.62, -0.62):
            back.rect(x - 0.03, x + 0.03, 0.3, 0.82, IRON if style == 1 else dark(colour))
        for y in (0.52, 0.72):
            plank(back, -0.75, y, 0.75, y - 0.35 * (style == 0 and y > 0.6), 0.14, colour)
    for i, (z0, z1) in enumerate(reversed(spans(-0.26, 0.24, 3, 0.03))):
        p.box(-0.75, 0.1 if style == 0 and i else 0.75, 0.32, 0.37, z0, z1, colour)
    if style > 1:
        p.cushion(0.25, 0.6, 0.37, 0.66, 0.06, 0.2, ROSE if style == 2 else TEAL)
    for x in (0.72, -0.72):
        if style == 1:
            p.rod([(x, 0.6, 0.25), (x, 0.62, -0.3), (x, 0.34, -0.22)], IRON, 0.035, True)
        if style == 3:
            p.rod([(x, 0.37, 0.2), (x, 1.4, 0), (x, 0.37, -0.22)], CREAM, 0.012)
    if style == 3:
        p.rod([(0.95, 1.4, 0), (-0.95, 1.4, 0)], WALNUT, 0.07)
        for x in (0.7, -0.1, -0.8):
            p.foliage(x, 1.45, 0, 0.22, 0.13, LEAF, 6)
            blossom(p.upright(x, 1.45, 0), 0, 0, 0.06, ROSE)


def flowerbed(p, style):
    p.box(-1.0, 1.0, 0, 0.14, -0.42, 0.42, [OAK, BRICK, STONE, PINE][style])
    p.flat(0.14).rect(-0.92, 0.92, -0.34, 0.34, SOIL, round=0.04)
    for z in (0.18, -0.16):
        for i, x in enumerate(steps(0.75, -0.75, 4 if style in (0, 2) else 7)):
            if style == 0:
                p.upright(x, 0.14, z).line([(0, 0), (0, 0.35), (0.14, 0.34), (0.15, 0.18)], OAK, 0.022, smooth=True)
            elif style == 1:
                tuft(p, x, z, 0.24, LEAF, 3, 0.14)
                cup_shape = [(-0.06, 0.42), (-0.07, 0.26), (0.07, 0.26), (0.06, 0.42), (0.025, 0.36), (0, 0.43), (-0.025, 0.36)]
                p.upright(x, 0.14, z).line([(0, 0), (0, 0.28)], dark(LEAF), 0.018)
                p.upright(x, 0.14, z).poly(cup_shape, [RED, MUSTARD, ROSE][i % 3], round=0.04)
            elif style == 2:
                p.foliage(x, 0.34, z, 0.25, 0.21, dark(LEAF, 0.08), 6)
                for u, v in around(4, 0.12, i):
                    blossom(p.upright(x, 0.36, z), u, v, 0.055, [PAPER, ROSE, "#b488e0"][(i + (z > 0)) % 3])
            elif z > 0:
                flower(p, x, 0.14, z, 0.7 + 0.12 * (i % 2), MUSTARD, 0.13)
            elif i % 2:
                p.ball(x, 0.25, z, 0.14, "#f08a2c")
                p.upright(x, 0.25, z).line([(0, 0.12), (0.03, 0.19)], dark(LEAF), 0.03)


def fountain(p, style):
    stone = [STONE, light(STONE, 0.4), light(BLUE, 0.45), STONE][style]
    p.round_shadow(0, 0, 0.85)
    p.lathe(0, 0, [(0.86, 0), (0.86, 0.22), (0.9, 0.28)], stone)
    pool = p.flat(0.28)
    pool.disc(0, 0, 0.74, "#5d6a3a" if style == 0 else ("down", dark(WATER, 0.12), light(WATER, 0.3)))
    def jet(x, y, z, to_x, to_z, end=0.28):
        points = [p.pixels(x, y, z), p.pixels((x + to_x) / 2 + (to_x - x) * 0.3, y + 0.4, (z + to_z) / 2 + (to_z - z) * 0.3), p.pixels(to_x, end, to_z)]
        p.stroke(points, "#d5f3ff", 0.035, 0.85, True)
        p.flat(end).disc(to_x, to_z, 0.08, "#ffffff", opacity=0.6)
    if style == 0:
        p.lathe(0, 0, [(0.2, 0.28), (0.12, 0.4), (0.12, 0.68)], stone)
        crack(p, p.upright(), 0.2, -0.16, 0.22)
        p.cushion(-0.5, -0.15, 0.28, 0.42, -0.2, 0.1, stone)
        p.cushion(0.6, 0.9, 0, 0.14, -1.05, -0.8, stone)
    elif style == 1:
        p.lathe(0, 0, [(0.2, 0.28), (0.09, 0.42), (0.09, 0.66), (0.42, 0.82)], stone, top=WATER)
        p.lathe(0, 0, [(0.06, 0.82), (0.06, 1.04), (0.22, 1.14)], stone, top=WATER)
        p.ball(0, 1.24, 0, 0.07, BRASS)
        for x, z in ((0.42, -0.42), (-0.42, 0.42)):
            jet(0, 1.28, 0, x, z)
    elif style == 2:
        for a, b in around(16, 0.82):
            pool.disc(a, b, 0.04, BLUE, edge=False)
        p.lathe(0, 0, [(0.26, 0.28), (0.18, 0.42)], stone)
        fish = p.upright(0, 0.42, 0)
        fish.poly([(0, 0.14), (-0.24, -0.02), (0, 0.03), (0.22, -0.03)], HONEY, round=0.04)
        fish.poly([(-0.04, 0.06), (-0.27, 0.36), (-0.08, 0.72), (0.14, 0.76), (0.16, 0.36), (0.05, 0.06)], ("across", COPPER, BRASS), round=0.2)
        fish.disc(-0.02, 0.56, 0.045, PAPER)
        fish.disc(-0.01, 0.565, 0.02, INK)
        jet(0.04, 1.25, -0.04, 0.42, -0.42)
    else:
        for x, z in ((0.42, -0.25), (-0.4, 0.25), (-0.25, -0.42)):
            pool.disc(x, z, 0.13, LEAF)
        blossom(p.upright(-0.25, 0.32, -0.42), 0, 0, 0.07, ROSE)
        p.lathe(0, 0, [(0.22, 0.28), (0.18, 0.55)], stone)
        cat = p.upright(0, 0.55, 0)
        bronze_cat(cat)
        envelope(cat, 0, 0.24, 0.1)


def lion(p):
    """A jigsaw restores it."""
    stone, mane = light(STONE, 0.35), STONE
    p.box(-0.36, 0.36, 0, 0.1, -0.3, 0.3, mane)
    p.box(-0.3, 0.3, 0.1, 0.42, -0.24, 0.24, stone)
    front = p.upright(0, 0.42, 0)
    front.line([(0.2, 0.05), (0.42, 0.08), (0.38, 0.36), (0.46, 0.46)], dark(mane, 0.2), 0.07, smooth=True)
    for side in (-1, 1):
        front.oval(side * 0.2, 0.1, 0.15, 0.15, mane)
    front.poly([(-0.2, -0.02), (-0.13, 0.42), (0.13, 0.42), (0.2, -0.02)], stone, round=0.08)
    for side in (-1, 1):
        front.poly([(side * 0.02, -0.06), (side * 0.02, 0.2), (side * 0.13, 0.2), (side * 0.15, -0.06)], mane, round=0.04)
    for u, v in around(12, 0.2):
        front.disc(u, 0.52 + v, 0.09, mane)
    front.disc(0, 0.52, 0.2, mane, edge=False)
    front.oval(0, 0.5, 0.16, 0.15, stone)
    for side in (-1, 1):
        front.disc(side * 0.065, 0.54, 0.02, INK, edge=False)
    front.poly([(-0.035, 0.49), (0.035, 0.49), (0, 0.45)], dark(mane, 0.4), round=0.01)


def tea_table(p):
    p.round_shadow(0, 0, 0.42)
    p.lathe(0, 0, [(0.22, 0), (0.05, 0.08), (0.05, 0.5)], WALNUT)
    p.lathe(0, 0, [(0.44, 0.5), (0.46, 0.56)], PINE, top=PAPER)
    teapot(p, 0.08, 0.56, 0.14, TEAL)
    cup(p, 0.24, 0.56, -0.14)
    cup(p, -0.22, 0.56, -0.06)


def chair(p):
    p.shadow(-0.26, 0.26, -0.26, 0.26)
    legs(p, -0.26, 0.26, -0.26, 0.26, 0.42, WALNUT, 0.06)
    p.box(-0.26, 0.26, 0.42, 0.48, -0.26, 0.26, PINE)
    p.box(-0.26, 0.26, 0.48, 1.05, 0.19, 0.26, PINE)
    p.cushion(-0.22, 0.22, 0.48, 0.55, -0.22, 0.17, ROSE, 0.04)


def street_lamp(p):
    p.round_shadow(0, 0, 0.22)
    p.lathe(0, 0, [(0.13, 0), (0.05, 0.12), (0.04, 1.5)], IRON)
    p.upright(0, 1.68, 0).disc(0, 0, 0.4, "#fff3b0", opacity=0.25)
    p.lathe(0, 0, [(0.09, 1.5), (0.15, 1.82)], "#ffe58a")
    p.lathe(0, 0, [(0.19, 1.82), (0.03, 2.0)], IRON)


def sunflowers(p):
    p.shadow(-0.5, 0.5, -0.2, 0.2)
    for x, z, height in ((0.4, 0.1, 1.25), (-0.02, 0.12, 1.5), (-0.42, 0.05, 1.1), (0.2, -0.12, 0.95), (-0.2, -0.14, 0.8)):
        plane = p.upright(x, 0, z)
        plane.line([(0, 0), (0.02, height * 0.6), (0, height)], dark(LEAF), 0.035, smooth=True)
        for side, foot in ((1, 0.3), (-1, 0.45)):
            plane.poly([(0, height * foot), (side * 0.1, height * foot + 0.12), (side * 0.24, height * foot + 0.1), (side * 0.12, height * foot)], LEAF, round=0.03)
        for u, v in around(11, 0.13):
            plane.disc(u, height + v, 0.055, MUSTARD)
        plane.disc(0, height, 0.1, WALNUT)


ROOM = Room("backyard", middle=(-3.2, -3.2), laziness="Lazy", extra=BIRDS, things=[
    Thing("lawn", "fixed", (-3.75, -3.75), lawn, FLOOR - 1),
    Thing("path", "repair", (-2.2, -2.2), path, ON_FLOOR),
    Thing("weeds", "mess", (-3, -2.4), weeds, RUG, height=0.2, icon=weeds_icon),
    Thing("fence", "repair", (-7.5, -3.5), fence, offset=4, height=0.4, icon=fence_icon),
    Thing("tree", "repair", (-6.6, -1.3), tree, height=1.5),
    Thing("postbox", "repair", (-6.7, -4.2), postbox, height=0.6),
    Thing("hives", "new", (-2.0, -6.5), hives, height=0.5, life=("bees", 0.1, 0.6)),
    Thing("tea_table", "new", (-4.9, -2.1), tea_table, height=0.5),
    Thing("chair", "new", (-5.6, -1.9), chair, height=0.5),
    Thing("street_lamp", "new", (-6.8, -6.5), street_lamp, height=1),
    Thing("sunflowers", "new", (-5.9, -6.9), sunflowers, height=0.7),
    Thing("lion", "new", (-1.6, -1.0), lion, height=0.6),
    Thing("bench", "decor", (-4.2, -0.8), bench, offset=1, height=0.4),
    Thing("flowerbed", "decor", (-0.9, -4.3), flowerbed, turned=True, offset=1, height=0.3, life=("bees", 0, 0.5)),
    Thing("fountain", "decor", (-3.9, -3.9), fountain, height=0.6, life=("glitter", 0, 0.16)),
])
