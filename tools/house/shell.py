"""Floors, walls and windows. A back wall is the plane z = 0 of its picture."""
from iso import INK, dark, light, mix, spans, steps
from props import (BRASS, BRICK, CREAM, IRON, LEAF, OAK, PAPER, SKY, STONE, WALNUT, blossom, blotch, crack, plank, plant)

HEIGHT, THICK, KNEE = 2.3, 0.16, 0.34


def neglect_floor(p):
    floor = p.flat()
    def anywhere():
        return p.random.uniform(-2.5, 2.5), p.random.uniform(-2.5, 2.5)
    for _ in range(9):
        blotch(p, floor, *anywhere(), 0.5, 0.45, INK, round=0.3, opacity=0.1)
    for _ in range(7):
        crack(p, floor, *anywhere(), 0.5)
    for _ in range(22):
        x, z = anywhere()
        floor.poly([(x, z), (x + 0.1, z - 0.03), (x + 0.17, z + 0.08), (x + 0.03, z + 0.1)],
                   p.random.choice(["#e0922f", "#c4622a", CREAM]), round=0.04)


def shade_floor(p):
    """Along its back edges."""
    for width in (0.14, 0.34):
        p.flat().poly([(-3, 3), (3, 3), (3, -3), (3 - width, -3), (3 - width, 3 - width), (-3, 3 - width)], INK, opacity=0.08)


def boards_floor(p, colour):
    floor = p.flat()
    floor.rect(-3, 3, -3, 3, dark(colour, 0.8), edge=False)
    for row, (z0, z1) in enumerate(spans(-3, 3, 16)):
        cuts = [-3] + [x for x in steps(-3 + row * 0.7 % 1.8, 4.2 + row * 0.7 % 1.8, 5) if -2.8 < x < 2.8] + [3]
        for x0, x1 in zip(cuts, cuts[1:]):
            if p.worn and p.random.random() < 0.13 and x1 - x0 > 1:
                floor.poly([(x0, z0), (x0 + 0.6, z0), (x0 + 0.4, z0 + 0.12), (x0 + 0.75, z0 + 0.22), (x0 + 0.5, z1), (x0, z1)], colour)
                continue
            floor.rect(x0, x1, z0, z1, mix(dark(colour, 0.07), light(colour, 0.2), p.random.random()), edge=dark(colour, 0.3))
            grain = p.random.uniform(z0 + 0.1, z1 - 0.1)
            floor.line([(x0 + (x1 - x0) * 0.2, grain), (x0 + (x1 - x0) * 0.65, grain)], dark(colour, 0.14))
    shade_floor(p)
    if p.worn:
        neglect_floor(p)


def tiled_floor(p, first, second, count=10):
    floor = p.flat()
    for row, (z0, z1) in enumerate(spans(-3, 3, count)):
        for column, (x0, x1) in enumerate(spans(-3, 3, count)):
            colour = light(first if (row + column) % 2 else second, p.random.uniform(0, 0.1))
            is_lost = p.worn and p.random.random() < 0.1
            floor.rect(x0, x1, z0, z1, dark(STONE, 0.6) if is_lost else colour, edge=dark(second, 0.15))
            if is_lost:
                floor.poly([(x0, z0), (x1 - 0.15, z0), (x0 + 0.2, z0 + 0.2), (x0, z1 - 0.1)], colour)
    shade_floor(p)
    if p.worn:
        neglect_floor(p)


def parquet_floor(p, colour):
    floor = p.flat()
    for row, (z0, z1) in enumerate(spans(-3, 3, 8)):
        for column, (x0, x1) in enumerate(spans(-3, 3, 8)):
            is_along = (row + column) % 2
            for a, b in spans(z0, z1, 3) if is_along else spans(x0, x1, 3):
                tone = light(colour if is_along else dark(colour, 0.08), p.random.uniform(0, 0.16))
                if p.worn and p.random.random() < 0.07:
                    tone = dark(colour, 0.8)
                floor.rect(*((x0, x1, a, b) if is_along else (a, b, z0, z1)), tone, edge=dark(colour, 0.28))
    shade_floor(p)
    if p.worn:
        neglect_floor(p)


def stripes(plane, u0, u1, colour):
    for i, (a, b) in enumerate(spans(u0, u1, 24)):
        if i % 2:
            plane.rect(a, b, 0.8, HEIGHT, light(colour, 0.22), edge=False)
        else:
            for v in steps(1.05, 2.0, 4):
                plane.poly([((a + b) / 2 + du, v + dv) for du, dv in ((0, 0.05), (0.035, 0), (0, -0.05), (-0.035, 0))], CREAM, edge=False)


def sprigs(plane, u0, u1, colour):
    for i, u in enumerate(steps(u0 + 0.2, u1 - 0.2, 17)):
        for v in (1.15, 1.55, 1.95) if i % 2 else (1.35, 1.75):
            blossom(plane, u, v, 0.04, PAPER)


def wall(p, plane, u0, u1, paper, pattern, dado, is_tiled=False):
    plane.rect(u0, u1, 0, HEIGHT, paper)
    pattern(plane, u0, u1, paper)
    plane.rect(u0, u1, 0, 0.8, dado)
    if is_tiled:
        for v0, v1 in spans(0.12, 0.8, 3):
            for i, (a, b) in enumerate(spans(u0, u1, 24)):
                plane.rect(a, b, v0, v1, light(dado, p.random.uniform(0.05, 0.3)), edge=light(dado, 0.7))
    else:
        for a, b in spans(u0 + 0.04, u1 - 0.04, 10, 0.12):
            plane.rect(a, b, 0.22, 0.68, dark(dado, 0.1), edge=dark(dado, 0.3))
            plane.rect(a + 0.04, b - 0.04, 0.26, 0.64, light(dado, 0.1), edge=False)
    for v0, v1 in ((0, 0.12), (0.77, 0.85), (HEIGHT - 0.12, HEIGHT)):
        plane.rect(u0, u1, v0, v1, CREAM if v0 else dark(dado, 0.15))
    if not p.worn:
        return
    for u in steps(u0 + 0.5, u1 - 0.6, 5):
        v = p.random.uniform(1.25, 1.85)
        blotch(p, plane, u, v, 0.42, 0.32, "#e4d8c2")
        for row in range(2):
            for i in range(2):
                plane.rect(u - 0.22 + i * 0.19 + row * 0.07, u - 0.05 + i * 0.19 + row * 0.07, v - 0.1 + row * 0.1, v - 0.02 + row * 0.1, BRICK, edge=False)
        crack(p, plane, u + 0.5, HEIGHT - 0.12, 0.6)
        blotch(p, plane, u, 0.42, 0.45, 0.3, INK, round=0.2, opacity=0.14)


def wall_body(p, x0, x1, has_end=True):
    """Its top, and where it is cut off."""
    if has_end:
        p.side(x0).rect(0, THICK, 0, HEIGHT, dark(CREAM, 0.2))
    p.flat(HEIGHT).rect(x0, x1, 0, THICK, dark(WALNUT, 0.05))


def framed(plane, u, v, width, height, sky=SKY):
    """A landscape."""
    plane.rect(u - width, u + width, v - height, v + height, BRASS, round=0.02)
    u0, u1, v0 = u - width + 0.04, u + width - 0.04, v - height + 0.04
    plane.rect(u0, u1, v0, v + height - 0.04, sky)
    plane.disc(u + width * 0.35, v + height * 0.35, 0.04, "#fff1a0", edge=False)
    plane.poly([(u0, v0), (u0, v - 0.03), (u - width * 0.3, v + 0.04), (u + width * 0.2, v - 0.06), (u1, v), (u1, v0)], LEAF, edge=False)


def sconce(p, x, y):
    plane = p.upright(x, y, -0.1)
    for radius in (0.34, 0.22):
        plane.disc(0, 0.08, radius, "#fff3b0", opacity=0.2)
    p.rod([(x, y - 0.08, 0), (x, y - 0.16, -0.1), (x, y, -0.1)], BRASS, 0.02, True)
    p.lathe(x, -0.1, [(0.04, y), (0.08, y + 0.08), (0.06, y + 0.2)], "#fff0b8")


def window(p, curtain, width=1.3):
    half, plane = width / 2, p.front(0)
    plane.arch(-half, half, 0.95, 2.08, CREAM, rise=0.3)
    plane.arch(-half + 0.08, half - 0.08, 1.02, 2.0, dark(IRON, 0.3) if p.worn else ("down", "#7fcdf2", "#dcf5fb"), rise=0.25)
    if not p.worn:
        plane.poly([(-half + 0.08, 1.02), (-half + 0.08, 1.25), (-0.25, 1.38), (0.1, 1.2), (half - 0.08, 1.34), (half - 0.08, 1.02)],
                   light(LEAF), edge=False)
        for u, v, r in ((0.14, 1.74, 0.07), (0.24, 1.76, 0.09), (0.34, 1.73, 0.06)):
            plane.disc(u, v, r, "#ffffff", edge=False)
    plane.rect(-0.022, 0.022, 1.02, 2.0, CREAM)
    plane.rect(-half + 0.08, half - 0.08, 1.55, 1.59, CREAM)
    p.box(-half - 0.06, half + 0.06, 0.9, 0.96, -0.14, 0, CREAM)
    if p.worn:
        for v0, v1 in ((1.1, 1.25), (1.62, 1.42), (1.72, 1.9)):
            plank(p.front(-0.03), -half - 0.1, v0, half + 0.1, v1, 0.2)
        return
    cloth = p.front(-0.07)
    for side in (-1, 1):
        folds = [(half + 0.17, 2.14), (half - 0.36, 2.14), (half - 0.28, 1.7), (half + 0.02, 1.36), (half - 0.06, 0.92), (half + 0.19, 0.92)]
        cloth.poly([(side * u, v) for u, v in folds], curtain, round=0.05)
        for u in (-0.18, 0.0):
            cloth.line([(side * (half + u), 2.1), (side * (half + u), 1.65), (side * (half + 0.09), 1.38)], dark(curtain, 0.25), 0.016, smooth=True)
        cloth.line([(side * (half + 0.02), 1.37), (side * (half + 0.18), 1.34)], BRASS, 0.04)
    p.rod([(-half - 0.24, 2.14, -0.08), (half + 0.24, 2.14, -0.08)], BRASS, 0.025)
    plant(p, 0.12, 0.96, -0.07, 0.75, bloom=curtain)


def knee_wall(length):
    def draw(p):
        half = length / 2
        p.box(-half, half, 0, KNEE, -THICK / 2, THICK / 2, "#f0d9ae")
        face = p.front(-THICK / 2)
        for i, (a, b) in enumerate(spans(-half, half, max(1, round(length * 3)), 0.03)):
            face.rect(a, b, 0.02, 0.15 + 0.03 * (i % 2), mix(STONE, BRICK, p.random.uniform(0, 0.35)), round=0.03, edge=dark(STONE, 0.3))
        p.box(-half, half, KNEE, KNEE + 0.04, -THICK / 2 - 0.02, THICK / 2 + 0.02, WALNUT)
    return draw


def door_post(p):
    p.box(-0.11, 0.11, 0, 0.52, -0.11, 0.11, WALNUT)
    p.ball(0, 0.6, 0, 0.085, OAK)


def boards(p):
    """Across a doorway, with a padlock."""
    plane = p.front(-0.13)
    for x in (0.5, -0.5):
        plank(plane, x, 0, x * 1.06, 1.05, 0.14, dark(OAK))
    for v0, v1 in ((0.2, 0.28), (0.92, 0.84), (0.3, 0.85), (0.8, 0.36)):
        plank(plane, -0.72, v0, 0.72, v1, 0.17)
    lock = p.upright(0, 0.55, -0.16)
    lock.line([(-0.07, 0.05), (-0.08, 0.2), (0.08, 0.2), (0.07, 0.05)], IRON, 0.04, smooth=True)
    lock.rect(-0.12, 0.12, -0.13, 0.07, BRASS, round=0.04)
    lock.disc(0, -0.01, 0.025, INK)
    lock.line([(0, -0.01), (0, -0.07)], INK, 0.02)
