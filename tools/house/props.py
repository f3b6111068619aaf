"""The palette, and small things that several rooms have."""
import math

from iso import INK, around, dark, light, mix, spans, steps

OAK, WALNUT, PINE, BRASS, IRON, STONE = "#cf8f4e", "#96562f", "#e8bd7c", "#f2bd45", "#565866", "#cfc3ae"
CREAM, PAPER, RED, ROSE, TEAL, BLUE = "#fbeccb", "#fffaf0", "#d9503f", "#ee9a9a", "#3fa39b", "#5b8fcf"
MUSTARD, PLUM, LEAF, GRASS, BRICK, COPPER = "#eab23e", "#9a5c96", "#5fae4a", "#8fc95c", "#c9694a", "#dd8248"
SKY, WATER, SOIL, SACKING, HONEY = "#a9e0f5", "#6cc8ea", "#7a4b30", "#d8b583", "#f7a825"
BLOSSOMS = [RED, ROSE, MUSTARD, PAPER, "#b488e0"]


def legs(p, x0, x1, z0, z1, height, colour, width=0.07):
    for x, z in ((x1 - width, z1 - width), (x0, z1 - width), (x1 - width, z0), (x0, z0)):
        p.box(x, x + width, 0, height, z, z + width, colour)


def panels(plane, u0, u1, v0, v1, count, colour, knob=BRASS):
    for a, b in spans(u0, u1, count, 0.05):
        plane.rect(a, b, v0, v1, dark(colour, 0.12), round=0.02)
        plane.rect(a + 0.045, b - 0.045, v0 + 0.045, v1 - 0.045, light(colour, 0.12), round=0.02, edge=False)
        if knob:
            plane.disc((a + b) / 2, max((v0 + v1) / 2, v1 - 0.12), 0.025, knob)


def envelope(plane, u, v, size=0.12, colour=PAPER, turn=0.0):
    def at(a, b):
        return (u + size * (a * math.cos(turn) - b * math.sin(turn)), v + size * (a * math.sin(turn) + b * math.cos(turn)))
    plane.poly([at(-1, -0.66), at(1, -0.66), at(1, 0.66), at(-1, 0.66)], colour)
    plane.line([at(-1, 0.66), at(0, -0.1), at(1, 0.66)], dark(colour, 0.45))
    plane.disc(*at(0, -0.1), size * 0.2, RED, edge=False)


def scatter_letters(p, x, z, reach, count):
    for _ in range(count):
        envelope(p.flat(), x + p.random.uniform(-reach, reach), z + p.random.uniform(-reach, reach), 0.13,
                 p.random.choice([PAPER, CREAM, "#dcebf5"]), p.random.uniform(0, 3))


def blossom(plane, u, v, size, colour):
    for a, b in around(5, size * 0.62, 0.3):
        plane.disc(u + a, v + b, size * 0.5, colour, edge=False)
    plane.disc(u, v, size * 0.36, MUSTARD if colour != MUSTARD else WALNUT, edge=False)


def flower(p, x, y, z, height, colour, size=0.06):
    plane, lean = p.upright(x, y, z), p.random.uniform(-0.05, 0.05)
    plane.line([(0, 0), (0, height * 0.6), (lean, height)], dark(LEAF), 0.018, smooth=True)
    plane.poly([(0, height * 0.2), (0.04, height * 0.55), (0.11, height * 0.55), (0.06, height * 0.25)], LEAF, round=0.04)
    blossom(plane, lean, height, size, colour)


def tuft(p, x, z, height, colour, blades=5, y=0.0):
    plane = p.upright(x, y, z)
    for lean in steps(-0.55, 0.55, blades):
        tall = height * p.random.uniform(0.7, 1.1) * (1 - abs(lean) * 0.4)
        root = lean * height * 0.3
        plane.poly([(root - height * 0.08, 0), (root + lean * height * 0.15, tall * 0.6), (root + lean * height * 0.6, tall),
                    (root + height * 0.09, 0)], mix(colour, "#d8e070", p.random.uniform(0, 0.3)), edge=dark(colour, 0.3))


def plant(p, x, y, z, size=1.0, pot=BRICK, bloom=None):
    p.lathe(x, z, [(0.07 * size, y), (0.1 * size, y + 0.15 * size)], pot, top=SOIL)
    p.foliage(x, y + 0.3 * size, z, 0.17 * size, 0.16 * size, LEAF, 6)
    for u, v in around(4, 0.09 * size, 0.5) if bloom else []:
        blossom(p.upright(x, y + 0.32 * size, z), u, v, 0.04 * size, bloom)


def jar(p, x, y, z, colour=HONEY, lid=RED, size=1.0):
    p.lathe(x, z, [(0.06 * size, y), (0.075 * size, y + 0.03), (0.075 * size, y + 0.14 * size)], colour)
    p.lathe(x, z, [(0.07 * size, y + 0.14 * size), (0.06 * size, y + 0.18 * size)], lid)
    p.upright(x, y + 0.04 * size, z).rect(-0.035 * size, 0.035 * size, -0.025, 0.035 * size, PAPER, round=0.015, edge=False)


def teapot(p, x, y, z, colour):
    plane = p.upright(x, y, z)
    plane.line([(-0.08, 0.14), (-0.2, 0.16), (-0.18, 0.04), (-0.08, 0.05)], dark(colour, 0.4), 0.025, smooth=True)
    plane.poly([(0.07, 0.03), (0.15, 0.07), (0.2, 0.17), (0.16, 0.17), (0.08, 0.11)], colour, round=0.02)
    p.ball(x, y + 0.1, z, 0.11, colour)
    plane.oval(0, 0.18, 0.06, 0.022, light(colour))
    plane.disc(0, 0.21, 0.02, BRASS)


def cup(p, x, y, z, colour=PAPER):
    p.flat(y).disc(x, z, 0.085, colour)
    p.lathe(x, z, [(0.03, y), (0.052, y + 0.07)], colour, top=WALNUT)


def lamp(p, x, y, z, shade):
    p.lathe(x, z, [(0.08, y), (0.02, y + 0.04), (0.02, y + 0.26)], BRASS)
    p.upright(x, y + 0.3, z).disc(0, 0, 0.26, "#fff3b0", opacity=0.22)
    p.lathe(x, z, [(0.16, y + 0.25), (0.08, y + 0.42)], shade)


def books(p, x, y, z, count=3):
    for i, colour in enumerate([TEAL, RED, MUSTARD, BLUE][:count]):
        shift = 0.015 * (-1) ** i
        p.box(x - 0.12 + shift, x + 0.12 + shift, y + i * 0.05, y + i * 0.05 + 0.045, z - 0.09, z + 0.09, colour)


def parcel(p, x, y, z, width, height, colour=SACKING):
    half = width / 2
    p.box(x - half, x + half, y, y + height, z - half, z + half, colour)
    p.front(z - half).line([(x, y), (x, y + height)], RED, 0.018)
    p.side(x - half).line([(z, y), (z, y + height)], RED, 0.018)
    p.flat(y + height).line([(x, z - half), (x, z + half)], RED, 0.018)
    p.flat(y + height).line([(x - half, z), (x + half, z)], RED, 0.018)


def crate(p, x, y, z, size):
    half = size / 2
    p.box(x - half, x + half, y, y + size, z - half, z + half, dark(PINE, 0.15))
    for plane, middle, colour in ((p.front(z - half), x, PINE), (p.side(x - half), z, dark(PINE, 0.15))):
        u0, u1 = middle - half, middle + half
        for v in steps(y, y + size, 5)[1:-1]:
            plane.line([(u0, v), (u1, v)], dark(PINE, 0.5))
        plane.poly([(u0, y), (u0 + 0.09, y), (u1, y + size), (u1 - 0.09, y + size)], colour)
        for u in (u0, u1 - 0.07):
            plane.rect(u, u + 0.07, y, y + size, colour)
    for a in steps(x - half, x + half, 5)[1:-1]:
        p.flat(y + size).line([(a, z - half), (a, z + half)], dark(PINE, 0.45))


def sack(p, x, y, z, size=1.0, colour=SACKING):
    plane = p.upright(x, y, z)
    def shape(points, **style):
        plane.poly([(u * size, v * size) for u, v in points], ("across", dark(colour), light(colour, 0.15), colour), **style)
    shape([(0, 0.5), (-0.15, 0.72), (0, 0.67), (0.16, 0.73)], round=0.03)
    shape([(-0.36, -0.1), (-0.33, 0.36), (0, 0.62), (0.33, 0.36), (0.36, -0.1)], round=0.2 * size)
    plane.line([(-0.08 * size, 0.55 * size), (0.08 * size, 0.55 * size)], WALNUT, 0.035)
    envelope(plane, 0.02, 0.17 * size, 0.11 * size, light(colour, 0.5))


def plank(plane, u0, v0, u1, v1, width=0.16, colour=OAK):
    length = math.hypot(u1 - u0, v1 - v0)
    a, b = (v0 - v1) / length * width / 2, (u1 - u0) / length * width / 2
    plane.poly([(u0 + a, v0 + b), (u1 + a, v1 + b), (u1 - a, v1 - b), (u0 - a, v0 - b)], colour)
    def along(share):
        return u0 + (u1 - u0) * share, v0 + (v1 - v0) * share
    plane.line([along(0.25), along(0.6)], dark(colour, 0.3))
    for share in (0.07, 0.93):
        plane.disc(*along(share), 0.016, IRON, edge=False)


def crack(p, plane, u, v, length, down=-1):
    points = [(u, v)]
    for _ in range(4):
        points.append((points[-1][0] + p.random.uniform(-0.3, 0.3) * length, points[-1][1] + down * length / 4))
    plane.line(points, INK, 0.014, 0.6)
    plane.line([points[2], (points[2][0] + length * 0.25, points[2][1] + down * length * 0.1)], INK, 0.01, 0.6)


def blotch(p, plane, u, v, width, height, colour, **style):
    points = [(u + a * width * p.random.uniform(0.65, 1.1), v + b * height * p.random.uniform(0.65, 1.1))
              for a, b in around(9, 1)]
    plane.poly(points, colour, **style)


def web(plane, u, v, size, first, last):
    """Spun from a point, between two angles in degrees."""
    rays = [(math.cos(math.radians(a)), math.sin(math.radians(a))) for a in steps(first, last, 5)]
    plane.poly([(u, v)] + [(u + a * size * 0.85, v + b * size * 0.85) for a, b in rays], "#ffffff", opacity=0.16)
    for a, b in rays:
        plane.line([(u, v), (u + a * size, v + b * size)], "#ffffff", 0.012, 0.85)
    for reach in (0.3 * size, 0.58 * size, 0.86 * size):
        for (a, b), (c, d) in zip(rays, rays[1:]):
            sag = (u + (a + c) * reach * 0.42, v + (b + d) * reach * 0.42)
            plane.line([(u + a * reach, v + b * reach), sag, (u + c * reach, v + d * reach)], "#ffffff", 0.01, 0.85, True)


def bronze_cat(cat, bronze="#e8a552"):
    cat.line([(0.12, 0.03), (0.36, 0.05), (0.26, 0.36)], dark(bronze, 0.2), 0.06, smooth=True)
    cat.poly([(-0.22, -0.05), (-0.1, 0.45), (0.1, 0.45), (0.22, -0.05)], bronze, round=0.12)
    for side in (-1, 1):
        cat.poly([(side * 0.15, 0.5), (side * 0.15, 0.69), (side * 0.02, 0.58)], bronze, round=0.015)
    cat.oval(0, 0.48, 0.17, 0.14, bronze)
    for side in (-1, 1):
        cat.line([(side * 0.1, 0.49), (side * 0.07, 0.53), (side * 0.04, 0.49)], INK, 0.014, smooth=True)
    cat.disc(0, 0.45, 0.015, RED, edge=False)


def flames(plane, u, v, size):
    for share, colour in ((1, "#f2622e"), (0.72, "#fba73a"), (0.42, "#ffec8a")):
        points = [(-0.5, 0), (-0.62, 0.5), (-0.32, 0.95), (-0.22, 0.6), (0.05, 1.45), (0.25, 0.65), (0.42, 0.95), (0.62, 0.4), (0.5, 0)]
        plane.poly([(u + a * size * share, v + b * size * share) for a, b in points], colour, round=0.04, edge=False)


def dust_sheet(p, x0, x1, z0, z1, height):
    """Over whatever stands there."""
    cloth = "#f4eee4"
    def hem(count):
        return [0.04 + 0.07 * (i % 2) for i in range(count)]
    p.face([(x0, height, z0), (x0, height, z1)] + [(x0 - 0.06, y, z) for z, y in zip(steps(z1, z0 - 0.06, 5), hem(5))],
           dark(cloth, 0.2), round=0.06)
    p.face([(x0, height, z0), (x1, height, z0)] + [(x, y, z0 - 0.06) for x, y in zip(steps(x1 + 0.05, x0 - 0.06, 7), hem(7))],
           dark(cloth, 0.06), round=0.06)
    p.flat(height).rect(x0 - 0.02, x1 + 0.02, z0 - 0.02, z1 + 0.02, cloth, round=0.08, edge=dark(cloth, 0.3))
    for x in steps(x0, x1, 4)[1:]:
        p.front(z0 - 0.03).line([(x - 0.08, height - 0.1), (x - 0.12, 0.16)], INK, 0.014, 0.2)


def seat(p, width, colour, back, pillows, stripes=None):
    """A sofa or an armchair; its back is "round", "straight" or "wings"."""
    half, places = width / 2, max(1, round(width / 0.75))
    p.shadow(-half, half, -0.38, 0.38)
    legs(p, -half + 0.05, half - 0.05, -0.34, 0.34, 0.12, WALNUT)
    top = {"round": 0.98, "straight": 0.86, "wings": 1.15}[back]
    rise = 0.3 if back == "round" else 0.1
    for z, shade in ((0.38, 0.25), (0.33, 0.12), (0.27, 0.04)):
        p.front(z).arch(-half + 0.04, half - 0.04, 0.12, top, dark(colour, shade), rise=rise, edge=shade != 0.12)
    for x in steps(-half + 0.3, half - 0.3, places * 2 + 1):
        if stripes:
            p.front(0.27).rect(x - 0.045, x + 0.045, 0.4, top - 0.06, stripes, edge=False)
        else:
            for y in (top - 0.22, top - 0.4):
                p.front(0.27).disc(x, y, 0.018, dark(colour, 0.4), edge=False)
    def arm(x):
        if back == "wings":
            p.cushion(x, x + 0.12, 0.5, top - 0.12, 0.02, 0.34, colour)
        p.cushion(x - 0.03, x + 0.19, 0.11, 0.6, -0.38, 0.3, colour, 0.11)
    arm(half - 0.17)
    p.cushion(-half + 0.14, half - 0.16, 0.11, 0.28, -0.36, 0.27, dark(colour, 0.1), 0.04)
    for x0, x1 in reversed(spans(-half + 0.17, half - 0.19, places)):
        p.cushion(x0, x1, 0.27, 0.41, -0.39, 0.26, light(colour, 0.1), 0.07)
        for x in steps(x0 + 0.14, x1 - 0.14, 3) if stripes else []:
            p.flat(0.4).rect(x - 0.04, x + 0.04, -0.37, 0.22, stripes, edge=False)
    for x, pillow in zip((half - 0.42, -half + 0.52), pillows):
        p.cushion(x - 0.16, x + 0.16, 0.4, 0.7, 0.08, 0.2, pillow, 0.1)
        blossom(p.front(0.08), x, 0.55, 0.07, PAPER if pillow != CREAM else RED)
    arm(-half)
    if p.worn:
        p.front(0.27).rect(0.02, 0.26, 0.55, 0.76, MUSTARD, round=0.02)
        blotch(p, p.flat(0.41), 0, -0.1, 0.17, 0.15, CREAM)
        p.upright(0, 0.41, -0.1).line([(0.06 * (-1) ** i, i * 0.035) for i in range(9)], IRON, 0.018, smooth=True)


def chair(p, x, z, colour, pad, back):
    """Its back is on the side of greater "x" or "z"; "" makes it a stool."""
    legs(p, x - 0.19, x + 0.19, z - 0.19, z + 0.19, 0.34, colour, 0.05)
    if back:
        plane, middle = (p.side(x + 0.19), z) if back == "x" else (p.front(z + 0.19), x)
        for u in steps(middle - 0.16, middle + 0.16, 4):
            plane.rect(u - 0.022, u + 0.022, 0.36, 0.78, colour)
        plane.arch(middle - 0.21, middle + 0.21, 0.72, 0.88, colour, rise=0.08)
    p.box(x - 0.21, x + 0.21, 0.33, 0.38, z - 0.21, z + 0.21, colour)
    if pad:
        p.cushion(x - 0.18, x + 0.17, 0.37, 0.44, z - 0.18, z + 0.17, pad, 0.06)
