#!/usr/bin/env python3
"""Draws the pictures of the jigsaws into content/art/minievents: their ground, and each part in colour and as a sketch.
A layout beside those of their windows puts the parts together. The cushion and the rug are drawn by hand."""
import dataclasses, json, math, pathlib

content = pathlib.Path(__file__).resolve().parent.parent / "content"


@dataclasses.dataclass
class Shape:
    """Points that a line runs through, from left to right and downwards."""
    points: list
    fill: str = "none"
    edge: str = ""
    width: float = 4
    smooth: bool = True
    closed: bool = True
    alpha: float = 1

    def path(self):
        p, n = self.points, len(self.points)
        text = f"M{p[0][0]:.0f} {p[0][1]:.0f}"
        for i in range(n if self.closed else n - 1):
            a, b, c, d = (p[k % n] if self.closed else p[min(max(k, 0), n - 1)] for k in range(i - 1, i + 3))
            if self.smooth:
                text += "C" + " ".join(f"{x:.0f} {y:.0f}" for x, y in [(b[0] + (c[0] - a[0]) / 6, b[1] + (c[1] - a[1]) / 6),
                                                                      (c[0] - (d[0] - b[0]) / 6, c[1] - (d[1] - b[1]) / 6), c])
            else:
                text += f"L{c[0]:.0f} {c[1]:.0f}"
        return text + ("Z" if self.closed else "")

    def svg(self, sketch=""):
        if sketch:
            return f'<path d="{self.path()}" fill="none" stroke="{sketch}" stroke-width="2.5" stroke-linejoin="round" stroke-linecap="round"/>\n' if self.edge else ""
        edge = f' stroke="{self.edge}" stroke-width="{self.width:g}" stroke-linejoin="round" stroke-linecap="round"' if self.edge else ""
        alpha = f' fill-opacity="{self.alpha:g}"' if self.alpha < 1 else ""
        return f'<path d="{self.path()}" fill="{self.fill}"{alpha}{edge}/>\n'


def blob(points, fill, edge="", **more):
    return Shape(points, fill, edge, **more)


def poly(points, fill, edge="", **more):
    return Shape(points, fill, edge, smooth=False, **more)


def line(points, color, width=4, **more):
    return Shape(points, edge=color, width=width, closed=False, **more)


def around(x, y, rx, ry, count=12, start=0.0):
    return [(x + rx * math.cos(start + math.tau * i / count), y + ry * math.sin(start + math.tau * i / count)) for i in range(count)]


def oval(x, y, rx, ry, fill, edge="", **more):
    return blob(around(x, y, rx, ry), fill, edge, **more)


def box(x, y, w, h, r, fill, edge="", **more):
    """By its middle, with round corners."""
    corners = [(x + sx * (w / 2 - r) + r * math.cos(a), y + sy * (h / 2 - r) + r * math.sin(a))
               for sx, sy, turn in ((1, 1, 0), (-1, 1, 1), (-1, -1, 2), (1, -1, 3)) for a in (math.pi / 2 * (turn + k / 3) for k in range(4))]
    return poly(corners, fill, edge, **more)


def wedge(x, y, r0, r1, begin, end, fill, edge="", **more):
    """A piece of a ring between two angles, in degrees."""
    angles = [math.radians(begin + (end - begin) * i / 6) for i in range(7)]
    inner = [(x + r0 * math.cos(a), y + r0 * math.sin(a)) for a in reversed(angles)] if r0 else [(x, y)]
    return poly([(x + r1 * math.cos(a), y + r1 * math.sin(a)) for a in angles] + inner, fill, edge, **more)


def placed(shapes, x, y, turn=0.0, size=1.0):
    """Moved from the origin, turned by so many degrees."""
    c, s = math.cos(math.radians(turn)) * size, math.sin(math.radians(turn)) * size
    return [dataclasses.replace(one, points=[(x + px * c - py * s, y + px * s + py * c) for px, py in one.points]) for one in shapes]


def shine(x, y, rx, ry, alpha=0.45):
    return oval(x, y, rx, ry, "#ffffff", alpha=alpha)


# Things that are in several pictures, about 40 wide, at the origin

def leaf(fill="#6fae4a", edge="#3c6b25", length=44, width=11):
    return [blob([(0, 0), (length * 0.35, -width), (length, 0), (length * 0.35, width)], fill, edge, width=3), line([(4, 0), (length * 0.75, 0)], edge, 2)]


def rose(fill, edge, light):
    return [blob([(r * math.cos(a), r * math.sin(a)) for i in range(10) for a, r in [(math.tau * i / 10, 25 if i % 2 else 21)]], fill, edge),
            blob(around(0, -1, 14, 13, 7), light, edge, width=3), line([(-7, 0), (0, -7), (7, -1), (2, 6), (-3, 2)], edge, 3)]


def daisy(fill, edge, heart="#f7c63c", petals=8):
    turned = [one for i in range(petals) for one in placed([oval(16, 0, 11, 7, fill, edge, width=3)], 0, 0, 360 * i / petals)]
    return turned + [oval(0, 0, 9, 9, heart, "#b87812", width=3)]


def tulip(fill, edge, light):
    return [blob([(-19, -16), (-18, 8), (0, 20), (18, 8), (19, -16), (8, -6), (0, -22), (-8, -6)], fill, edge),
            blob([(-7, -4), (0, -22), (7, -4), (6, 14), (-6, 14)], light, edge, width=3)]


def bellflower(fill, edge):
    return [blob([(-8, -18), (8, -18), (13, 4), (20, 15), (0, 12), (-20, 15), (-13, 4)], fill, edge), oval(0, 17, 4, 5, "#fff3c4", edge, width=2)]


def star(fill, edge, points=5, outer=26, inner=12, **more):
    return poly([((outer if i % 2 == 0 else inner) * math.sin(math.pi * i / points), -(outer if i % 2 == 0 else inner) * math.cos(math.pi * i / points))
                 for i in range(2 * points)], fill, edge, **more)


def shamrock(fill="#5fc04f", edge="#2a7030"):
    return [line([(0, 4), (4, 30)], edge, 6)] + [one for turn in (-90, 30, 150) for one in placed([blob([(0, 0), (12, -14), (26, -12), (24, 0), (26, 12), (12, 14)], fill, edge)], 0, 0, turn)]


def bow(fill="#e2484f", edge="#8f1f2c", light="#f47a78"):
    return [poly([(-4, 4), (-30, 42), (-16, 40), (-10, 50), (6, 8)], fill, edge), poly([(4, 4), (30, 42), (16, 40), (10, 50), (-6, 8)], fill, edge),
            blob([(0, 0), (-22, -22), (-44, -16), (-42, 14), (-20, 16)], light, edge), blob([(0, 0), (22, -22), (44, -16), (42, 14), (20, 16)], light, edge),
            oval(0, 0, 10, 11, fill, edge)]


def bauble(fill, edge, light):
    return [box(0, -23, 11, 9, 2, "#f3c13a", "#a9761a", width=3), oval(0, 0, 20, 20, fill, edge), blob([(-19, -2), (0, 4), (19, -2), (18, 7), (0, 13), (-18, 7)], light), shine(-7, -8, 5, 4)]


def plate(r, fill="#ffffff", edge="#8fa3bd", rim="#dfe8f4"):
    return [oval(0, 0, r, r, fill, edge), oval(0, 0, r * 0.72, r * 0.72, rim, edge, width=2)]


def bowl(fill, edge):
    return [blob([(-44, -2), (44, -2), (36, 24), (16, 36), (-16, 36), (-36, 24)], fill, edge), oval(0, -2, 46, 12, "#fff8ea", edge)]


# The pictures: their size, their ground, the colour of the sketches, and what each win adds

STONE, STONE_EDGE, STONE_LIGHT = "#c9cbd6", "#6a6c80", "#e4e5ee"


def sculpture():
    """A lion that guards the front of the house."""
    ground = [box(186, 186, 364, 364, 26, "#d9eaf4", "#7fa0b5"), poly([(60, 356), (60, 150), (92, 72), (186, 34), (280, 72), (312, 150), (312, 356)], "#f0f7fb", "#a9c3d3"),
              box(186, 344, 364, 46, 20, "#9cc47a", "#5f8a45")]
    mane = [(r * math.cos(a) + 186, r * math.sin(a) + 128) for i in range(20) for a, r in [(math.tau * i / 20, 74 if i % 2 else 60)]]
    return 372, 372, ground, "#93a5b5", [
        [box(186, 336, 232, 30, 6, STONE, STONE_EDGE), line([(84, 328), (288, 328)], STONE_LIGHT, 3)],
        [box(186, 306, 200, 32, 4, STONE_LIGHT, STONE_EDGE), line([(112, 306), (260, 306)], STONE_EDGE, 3)],
        [blob([(256, 284), (300, 262), (304, 214), (282, 196), (292, 176), (312, 190), (322, 230), (306, 282), (266, 296)], STONE, STONE_EDGE)],
        [blob([(96, 290), (92, 252), (122, 226), (160, 250), (160, 291)], STONE, STONE_EDGE), line([(104, 282), (118, 276), (132, 282)], STONE_EDGE, 3)],
        [blob([(276, 290), (280, 252), (250, 226), (212, 250), (212, 291)], STONE, STONE_EDGE), line([(268, 282), (254, 276), (240, 282)], STONE_EDGE, 3)],
        [blob([(138, 168), (234, 168), (240, 230), (222, 290), (150, 290), (132, 230)], STONE_LIGHT, STONE_EDGE)],
        [box(164, 262, 38, 62, 14, STONE, STONE_EDGE), line([(154, 290), (154, 280)], STONE_EDGE, 3), line([(168, 290), (168, 280)], STONE_EDGE, 3)],
        [box(208, 262, 38, 62, 14, STONE, STONE_EDGE), line([(204, 290), (204, 280)], STONE_EDGE, 3), line([(218, 290), (218, 280)], STONE_EDGE, 3)],
        [blob(mane, STONE, STONE_EDGE), oval(142, 78, 15, 15, STONE_LIGHT, STONE_EDGE), oval(230, 78, 15, 15, STONE_LIGHT, STONE_EDGE)],
        [blob([(146, 106), (186, 88), (226, 106), (226, 146), (204, 174), (168, 174), (146, 146)], STONE_LIGHT, STONE_EDGE),
         oval(167, 124, 7, 9, "#4d4f60"), oval(205, 124, 7, 9, "#4d4f60"), shine(169, 121, 2.5, 3, 0.9), shine(207, 121, 2.5, 3, 0.9),
         blob([(176, 140), (196, 140), (186, 152)], STONE_EDGE), line([(186, 152), (178, 162), (168, 158)], STONE_EDGE, 3), line([(186, 152), (194, 162), (204, 158)], STONE_EDGE, 3)],
    ]


def drips(left, right, top, depth, fill, edge, count):
    """Icing that runs down from an edge."""
    step = (right - left) / (2 * count)
    lower = [(right - step * i, top + (depth if i % 2 else depth * 0.4)) for i in range(2 * count + 1)]
    return blob([(left, top - 6), ((left + right) / 2, top - 12), (right, top - 6)] + lower, fill, edge)


def cake():
    """The Greens' favourite, in three tiers."""
    ground = [box(186, 186, 364, 364, 26, "#ffe9ee", "#d893a6")] + [oval(x, y, 7, 7, "#ffd3dd") for x in range(40, 360, 48) for y in range(36, 300, 48)] + [box(186, 338, 364, 60, 20, "#c98a55", "#8a5528")]
    berry = [blob([(-15, -10), (0, -14), (15, -10), (11, 8), (0, 17), (-11, 8)], "#ee4a4f", "#981f2b", width=3), poly([(-12, -13), (0, -8), (12, -13), (0, -20)], "#6fae4a", "#3c6b25", width=2), shine(-6, -3, 2, 3, 0.8), shine(5, 2, 2, 3, 0.8)]
    swirl = [blob([(-15, 8), (-12, -4), (0, -18), (12, -4), (15, 8), (0, 13)], "#fffaf2", "#c79a7c", width=3), line([(-9, 0), (9, -2)], "#e2c3a8", 3)]
    return 372, 372, ground, "#cf9fae", [
        [oval(186, 330, 150, 17, "#dfe8f4", "#7f93ae"), poly([(166, 338), (206, 338), (220, 360), (152, 360)], "#c9d6e8", "#7f93ae")],
        [box(186, 286, 236, 78, 12, "#8a4f2d", "#4f2811"), line([(76, 292), (296, 292)], "#f6e2bd", 7)],
        [drips(70, 302, 254, 30, "#ffb7c8", "#c25b7a", 7)],
        [box(186, 210, 172, 74, 12, "#f7d489", "#a8742a"), line([(106, 216), (266, 216)], "#fffaf0", 7)],
        [drips(102, 270, 180, 28, "#fff6ea", "#c79a7c", 5)],
        [box(186, 140, 108, 68, 12, "#f8a9bd", "#b04f6c"), line([(138, 146), (234, 146)], "#ffe2e9", 6)],
        [drips(134, 238, 112, 26, "#7a4223", "#43200c", 3)],
        [one for x in (86, 126, 166, 206, 246, 286) for one in placed(berry, x, 240, size=0.95)],
        [one for x in (118, 152, 186, 220, 254) for one in placed(swirl, x, 166, size=0.95)],
        [line([(186, 74), (192, 46), (206, 32)], "#3c6b25", 4), oval(186, 86, 20, 19, "#d8283c", "#7d1020"), shine(179, 79, 5, 5, 0.7)]
        + placed(leaf(length=30, width=8), 205, 33, 20) + placed(swirl, 150, 98, size=0.8) + placed(swirl, 222, 98, size=0.8),
    ]


def burst(colors, r, rays=12):
    """A firework at its height."""
    shapes = []
    for i in range(rays):
        a, color = math.tau * i / rays, colors[i % len(colors)]
        near, far = r * 0.3, r * (1 if i % 2 else 0.78)
        shapes += [line([(near * math.cos(a), near * math.sin(a)), (far * math.cos(a), far * math.sin(a))], color, r / 11),
                   oval(far * 1.12 * math.cos(a), far * 1.12 * math.sin(a), r / 13, r / 13, color, color, width=1)]
    return shapes


def rocket(fill, edge, light):
    return [line([(0, 30), (0, 92)], "#a9713c", 7), box(0, 4, 34, 62, 6, fill, edge), box(0, 4, 34, 14, 2, light, edge, width=3), poly([(-23, -26), (0, -62), (23, -26)], light, edge)]


def night(w, h, top, glow):
    stars = [oval(x * 97 % (w - 40) + 20, 16 + x * 53 % (h - 150), 2 + x % 2, 2 + x % 2, "#fff6cf", alpha=0.8) for x in range(3, 26)]
    return [box(w / 2, h / 2, w - 8, h - 8, 26, top, "#141238"), oval(w / 2, h - 76, w * 0.47, 62, glow, alpha=0.35), oval(w / 2, h - 62, w * 0.46, 46, glow, alpha=0.5)] + stars


def patrick():
    """Fireworks with luck in them."""
    ground = night(520, 372, "#1d2f57", "#2c6a5a") + [box(260, 344, 508, 46, 20, "#2f7a3d", "#174a22")]
    pot = [blob([(-44, -14), (44, -14), (50, 14), (30, 42), (-30, 42), (-50, 14)], "#4a4d66", "#22243a"), box(0, -14, 102, 14, 6, "#62667f", "#22243a")]
    gold = [oval(x, y, 15, 10, "#ffd23f", "#a8740f", width=3) for x, y in ((-28, -24), (0, -28), (28, -24), (-14, -36), (14, -36), (0, -46))]
    return 520, 372, ground, "#7f93c4", [
        [box(260, 318, 300, 30, 6, "#a9713c", "#5c3414"), line([(120, 318), (400, 318)], "#c9935a", 4), box(140, 338, 18, 22, 3, "#8a5528", "#5c3414"), box(380, 338, 18, 22, 3, "#8a5528", "#5c3414")],
        placed(rocket("#3fa650", "#1c5a2a", "#f4f7e4"), 150, 216), placed(rocket("#f29a2e", "#94520c", "#ffe2a8"), 208, 216),
        placed(rocket("#3fa650", "#1c5a2a", "#f4f7e4"), 370, 216), placed(rocket("#f29a2e", "#94520c", "#ffe2a8"), 312, 216),
        placed(pot, 260, 262) + placed(gold, 260, 262),
        placed(burst(["#8df06a", "#d8ffb0"], 56), 82, 92), placed(burst(["#ffb04a", "#ffe08a"], 56), 440, 96), placed(burst(["#fff4a8", "#ffffff"], 34, 10), 176, 58) + placed(burst(["#fff4a8", "#ffffff"], 34, 10), 346, 62),
        placed(burst(["#b8ff8f", "#ffffff"], 76, 16), 260, 104) + placed(shamrock(), 260, 102, size=1.5),
    ]


def wing(x, y, left, right, height, wall, edge, windows=0):
    """Part of a building as the house is seen: its near corner stands at the point, and its sides lead back from there."""
    shade = {"#dccbf2": "#b49fdc", "#efe3fb": "#c9b3e6"}[wall]
    far = (x - left + right, y - (left + right) / 2)
    shapes = [poly([(x, y), (x - left, y - left / 2), (x - left, y - left / 2 - height), (x, y - height)], shade, edge),
              poly([(x, y), (x + right, y - right / 2), (x + right, y - right / 2 - height), (x, y - height)], wall, edge),
              poly([(x, y - height), (x - left, y - left / 2 - height), (far[0], far[1] - height), (x + right, y - right / 2 - height)], "#f4ecfd", edge)]
    for side, length in ((-1, left), (1, right)):
        for i in range(windows):
            u = length * (i + 0.5) / windows
            foot = y - u / 2 - height * 0.3
            shapes.append(poly([(x + side * (u - 5), foot + 2.5), (x + side * (u + 5), foot - 2.5), (x + side * (u + 5), foot - 25), (x + side * u, foot - 31), (x + side * (u - 5), foot - 20)],
                               "#ffe08a" if side > 0 else "#ffc862", edge, width=2))
    return shapes


def tower(x, y, height, radius=25):
    """Round, with a light in its window and a pointed roof."""
    top, eaves, edge = y - height, radius + 9, "#84234c"
    rim = [(x + radius * math.cos(a), radius * 0.5 * math.sin(a)) for a in (math.pi * i / 10 for i in range(11))]
    wall = [(px, y + py) for px, py in rim] + [(x - radius, top), (x + radius, top)]
    lit = [(x + radius * 0.2, y + radius * 0.48), (x + radius * 0.8, y + radius * 0.28), (x + radius * 0.8, top), (x + radius * 0.2, top)]
    hem = [(x + eaves * math.cos(a), top + eaves * 0.5 * math.sin(a)) for a in (math.pi * i / 10 for i in range(11))]
    return [poly(wall, "#c9b3e6", "#5b3f8c"), poly(lit, "#e9dcf9"), poly(hem + [(x, top - 62)], "#d04a7c", edge), poly(hem[:4] + [(x, top - 62)], "#f487ac"),
            box(x - 4, y - height * 0.55, 13, 26, 6, "#ffe08a", "#5b3f8c", width=2), line([(x, top - 62), (x, top - 82)], edge, 3), poly([(x, top - 82), (x + 18, top - 76), (x, top - 70)], "#ffd23f", "#a8740f", width=2)]


def palace():
    """Fireworks above the palace."""
    lawn, hedge = "#3d4a86", ("#35658a", "#1c2f58")
    ground = night(520, 372, "#2c1c5a", "#8a3f7a") + [poly([(260, 356), (30, 262), (260, 176), (490, 262)], lawn, "#232a5c"), poly([(266, 328), (288, 317), (322, 330), (300, 339)], "#8c7fc0")]
    ground += [oval(x, y, 17, 14, *hedge, width=3) for x, y in ((84, 262), (112, 276), (140, 290), (436, 262), (408, 276), (380, 290))] + [shine(x + 4, y - 5, 6, 4, 0.25) for x, y in ((84, 262), (112, 276), (140, 290), (436, 262), (408, 276), (380, 290))]
    dome = [oval(260, 178, 43, 21, "#dccbf2", "#5b3f8c"), poly([(217, 178), (217, 164), (303, 164), (303, 178)], "#dccbf2"), line([(217, 178), (217, 164)], "#5b3f8c", 4), line([(303, 178), (303, 164)], "#5b3f8c", 4),
            blob([(212, 166), (222, 138), (260, 116), (298, 138), (308, 166), (260, 184)], "#4f9fe0", "#245a8c"), blob([(266, 122), (294, 142), (300, 164), (274, 172)], "#9fd4f7"), line([(260, 116), (260, 98)], "#245a8c", 4), oval(260, 97, 6, 6, "#ffd23f", "#a8740f", width=3)]
    gate = wing(260, 330, 34, 34, 62, "#efe3fb", "#5b3f8c") + [poly([(268, 326), (286, 317), (286, 292), (277, 286), (268, 300)], "#ffd76a", "#5b3f8c", width=3)]
    return 520, 372, ground, "#8f7fc4", [
        wing(260, 312, 124, 124, 70, "#dccbf2", "#5b3f8c", 4) + gate,
        tower(136, 252, 96), tower(384, 252, 96),
        dome,
        placed(burst(["#ff7fa8", "#ffd0e0"], 52), 66, 90), placed(burst(["#7fd4ff", "#e0f6ff"], 52), 456, 90),
        placed(burst(["#ffd23f", "#fff4b8"], 40), 168, 58), placed(burst(["#b48cff", "#e8dcff"], 40), 352, 58),
        placed(burst(["#8df0a8", "#e0ffe8"], 27, 10), 52, 196) + placed(burst(["#ffb04a", "#ffe08a"], 27, 10), 468, 196),
        placed(burst(["#ff5f6a", "#ffd23f"], 50, 16), 260, 60) + placed([star("#fff4b8", "#d8892a", outer=20, inner=9)], 260, 60),
    ]


def vase_side(y):
    """Half of the vase's width at a height."""
    form = [(196, 46), (206, 34), (222, 34), (250, 66), (282, 76), (314, 66), (344, 40), (360, 46)]
    for (y0, w0), (y1, w1) in zip(form, form[1:]):
        if y <= y1:
            t = (y - y0) / (y1 - y0)
            return w0 + (w1 - w0) * (3 * t * t - 2 * t * t * t)
    return form[-1][1]


def shard(top, bottom, left, right, fill, edge="#2c5a86"):
    """A piece of the vase between two heights, and two shares of its width from -1 to 1."""
    heights = [top + (bottom - top) * i / 5 for i in range(6)]
    shape = poly([(280 + left * vase_side(y), y) for y in heights] + [(280 + right * vase_side(y), y) for y in reversed(heights)], fill, edge)
    return [shape]


def bouquet():
    """First the broken vase, then ten flowers."""
    ground = [box(280, 186, 412, 364, 26, "#eaf4e4", "#8fb07c"), box(280, 346, 412, 44, 20, "#d6a873", "#8a5a2c")] + [oval(x, y, 5, 5, "#d5e8ca") for x in range(98, 480, 52) for y in range(40, 300, 52)]
    blue, pale, deep = "#7fb8e6", "#d9ecfb", "#4f8fc9"
    dots = [oval(280, 298, 9, 9, "#fff4d0", "#2c5a86", width=3)]
    parts = {
        "vase_part01": shard(344, 360, -1, 1, deep), "vase_part02": shard(312, 344, -1, 0.1, pale), "vase_part03": shard(312, 344, 0.1, 1, blue),
        "vase_part04_01": shard(278, 312, -1, -0.35, blue), "vase_part04_02": shard(278, 312, 0.35, 1, pale),
        "vase_part05": shard(248, 278, -1, -0.2, pale), "vase_part05_02": shard(248, 278, 0.4, 1, deep),
        "vase_part06_front": shard(278, 312, -0.35, 0.35, deep) + dots, "vase_part07": shard(248, 278, -0.2, 0.4, blue),
        "vase_part08": shard(212, 248, -1, 1, pale) + [line([(252, 230), (264, 222), (280, 230), (296, 222), (308, 230)], deep, 4)], "vase_part09": shard(196, 212, -1, 1, deep),
    }
    flowers = [(rose("#ee6a86", "#9c2a48", "#ffb0c0"), 280, 130, 1.25), (tulip("#f7b53c", "#a8660f", "#ffdc8a"), 222, 112, 1.2), (tulip("#c77fe0", "#6f2c8c", "#ecc4f7"), 340, 112, 1.2),
               (daisy("#ffffff", "#8f9cae"), 250, 64, 1.1), (daisy("#9fd0ff", "#3a6ea8"), 314, 62, 1.1), (rose("#ff9c5a", "#a84a12", "#ffd0a0"), 176, 76, 1.05),
               (rose("#f7e07a", "#a8861a", "#fff4b8"), 386, 76, 1.05), (bellflower("#8f8cf0", "#3f3c9c"), 168, 146, 1.05), (bellflower("#8f8cf0", "#3f3c9c"), 394, 146, 1.05),
               (tulip("#ee5a5f", "#8f1f2c", "#ff9c98"), 282, 34, 0.95)]
    for number, (flower, x, y, size) in enumerate(flowers, 1):
        foot = 280 + (x - 280) * 0.16
        stem = [line([(x, y + 10), ((x + foot) / 2 + (x - 280) * 0.12, (y + 200) / 2), (foot, 198)], "#4d8a35", 5)]
        green = placed(leaf(length=34), (x + foot) / 2 + (x - 280) * 0.12, (y + 200) / 2, -20 if x > 280 else 200)
        parts[f"flowers_part{number:02}"] = stem + green + placed(flower, x, y, size=size)
    return 420, 372, placed(ground, -70, 0), "#a5b598", {f"puzzle_06_bouquet_{name}": placed(shapes, -70, 0) for name, shapes in parts.items()}


def stained_glass():
    """A rose window: its heart first, then the ring."""
    lead = "#3a3448"
    ground = [oval(186, 186, 182, 182, "#b9a58c", "#6f5c46"), oval(186, 186, 168, 168, "#8f7c66", "#6f5c46"), oval(186, 186, 162, 162, "#e9e2d4")]
    petals, glass = ["#ee5a6f", "#f7a23c"], ["#4fb0e0", "#5cc08a", "#8f7fe6", "#f0cf4a", "#e07fb4"]
    parts = {"base01_part01": [oval(186, 186, 30, 30, "#ffd84a", lead, width=6), star("#fff4b8", "#d8892a", 6, 17, 8, width=2)]}
    parts["base01_part01"][1:] = placed(parts["base01_part01"][1:], 186, 186)
    for i in range(8):
        parts[f"base01_part{i + 2:02}"] = [wedge(186, 186, 30, 100, 45 * i - 90, 45 * i - 45, petals[i % 2], lead, width=6), *placed([oval(66, 0, 15, 10, "#ffffff", alpha=0.35)], 186, 186, 45 * i - 67.5)]
    for i in range(10):
        parts[f"base02_part{i + 1:02}"] = [wedge(186, 186, 100, 160, 36 * i - 90, 36 * i - 54, glass[i % 5], lead, width=6),
                                           *placed([oval(130, 0, 15, 17, "#ffffff", lead, width=4, alpha=0.4)], 186, 186, 36 * i - 72)]
    return 372, 372, ground, "#a99d8c", parts


def wreath():
    """Branches round about, and then all that hangs on them."""
    ground = [box(186, 186, 364, 364, 26, "#a83f3a", "#5f1c1c")] + [line([(x, 12), (x, 360)], "#8f302d", 4) for x in (98, 186, 274)] + [oval(186, 186, 120, 120, "none", "#c9955a", width=16)]
    parts = []
    for i in range(9):
        twig = []
        for k in range(6):
            a = 40 * i + 7 * k - 90
            for tilt, r in ((62, 118), (118, 122)):
                x, y = 186 + r * math.cos(math.radians(a)), 186 + r * math.sin(math.radians(a))
                twig += placed(leaf("#4f9a4c" if (k + tilt) % 2 else "#3c8242", "#1f5228", 46, 9)[:1], x, y, a + (tilt - 90) * 2 + (0 if tilt > 90 else 0))
        parts.append(twig)
    ring = lambda angle: (186 + 120 * math.cos(math.radians(angle)), 186 + 120 * math.sin(math.radians(angle)))
    bell = [blob([(-7, -20), (7, -20), (14, 2), (22, 14), (-22, 14), (-14, 2)], "#ffd23f", "#a8740f"), oval(0, 18, 6, 6, "#d8892a", "#8a5212", width=3)]
    cane = [line([(8, 26), (8, -10), (0, -22), (-10, -16)], "#8f1f2c", 14), line([(8, 26), (8, -10), (0, -22), (-10, -16)], "#fff4f0", 8), line([(4, 14), (12, 8)], "#e2484f", 4), line([(4, 0), (12, -6)], "#e2484f", 4)]
    cone = [blob([(-14, -10), (0, -20), (14, -10), (12, 12), (0, 24), (-12, 12)], "#a8703c", "#5c3414"), line([(-12, -4), (0, 3), (12, -4)], "#5c3414", 3), line([(-10, 8), (0, 14), (10, 8)], "#5c3414", 3)]
    holly = placed(leaf(length=34), -2, 2, 200) + placed(leaf(length=34), 2, 2, -20) + [oval(-5, 2, 8, 8, "#e2484f", "#8f1f2c", width=3), oval(7, 5, 8, 8, "#e2484f", "#8f1f2c", width=3), oval(1, -7, 8, 8, "#f47a78", "#8f1f2c", width=3)]
    hung = [(bauble("#e2484f", "#8f1f2c", "#f7b0ac"), 218), (bauble("#4f8fe0", "#1f4a8c", "#bcd8fb"), 322), (bell, 178), (bell, 2), (cone, 146), (cone, 34), (cane, 250), (holly, 290), (bauble("#ffd23f", "#a8740f", "#fff0b0"), 62)]
    parts += [placed(thing, *ring(angle)) for thing, angle in hung]
    parts.append(placed(bow(), 186, 312, size=1.15))
    return 372, 372, ground, "#d9a08c", parts


def table(fill, check, edge):
    """A cloth with stripes both ways."""
    stripes = [poly([(x, 10), (x + 24, 10), (x + 24, 362), (x, 362)], check, alpha=0.35) for x in range(28, 530, 56)]
    stripes += [poly([(10, y), (550, y), (550, y + 24), (10, y + 24)], check, alpha=0.35) for y in range(28, 340, 56)]
    return [box(280, 186, 552, 364, 26, fill, edge)] + stripes


def italia():
    """A pizza, slice by slice, and what goes with it."""
    parts = [[oval(280, 186, 122, 122, "#c98f55", "#7a4a1e"), oval(280, 186, 108, 108, "#dba86c")]]
    for i in range(8):
        begin = 45 * i - 90
        slice_ = [wedge(280, 186, 0, 112, begin, begin + 45, "#e0a04a", "#8a5212"), wedge(280, 186, 6, 96, begin + 3, begin + 42, "#ffdf7a")]
        for r, a, size in ((78, 12, 11), (72, 33, 10), (44, 22, 9)):
            x, y = 280 + r * math.cos(math.radians(begin + a)), 186 + r * math.sin(math.radians(begin + a))
            slice_ += [oval(x, y, size, size, "#d8433a", "#8f1f1c", width=3)] if (a + i) % 3 else placed(leaf(length=24, width=8)[:1], x - 6, y, begin)
        parts.append(slice_)
    pasta = plate(52) + [blob([(r * math.cos(a), r * math.sin(a)) for i in range(12) for a, r in [(math.tau * i / 12, 34 if i % 2 else 28)]], "#ffd978", "#b8862a", width=3),
                         line([(-20, -4), (-6, -14), (10, -8), (20, 4)], "#b8862a", 3), line([(-18, 10), (0, 2), (16, 14)], "#b8862a", 3), oval(0, 0, 13, 10, "#d8433a", "#8f1f1c", width=3)]
    jug = [line([(26, -22), (46, -14), (42, 14), (26, 20)], "#7f9cc0", 8), blob([(-20, -46), (20, -46), (30, 8), (24, 42), (-24, 42), (-30, 8)], "#e3eefb", "#7f9cc0"), blob([(-26, -10), (26, -10), (29, 10), (23, 38), (-23, 38), (-29, 10)], "#ff9c3c", alpha=0.9), shine(-14, 8, 5, 16)]
    bread = [blob([(-50, 8), (-40, -18), (0, -26), (40, -18), (50, 8), (30, 22), (-30, 22)], "#e0a04a", "#8a5212")] + [line([(x, -14), (x + 12, 6)], "#fbe0a8", 6) for x in (-28, -6, 16)]
    cheese = [poly([(-46, 18), (40, -22), (46, 18)], "#ffd84a", "#b8862a"), poly([(-46, 18), (46, 18), (46, 34), (-46, 34)], "#f7bf2e", "#b8862a"), oval(14, 6, 8, 6, "#e0a01f"), oval(-10, 26, 7, 5, "#d8921a"), oval(28, 26, 6, 4, "#d8921a")]
    olives = bowl("#e2584a", "#8f2a1c") + [oval(x, y, 10, 8, "#7d9c3a", "#42581a", width=3) for x, y in ((-24, -6), (-2, -10), (22, -6), (10, 0), (-12, 0))]
    cake_ = plate(48) + [box(0, 0, 52, 40, 6, "#f4dcb4", "#8a5a2c"), box(0, -10, 52, 18, 5, "#8a4f2d", "#4f2811"), line([(-22, 8), (22, 8)], "#8a4f2d", 5)]
    tomato = [oval(0, 2, 24, 21, "#e8483c", "#8f1f1c"), poly([(-12, -16), (0, -12), (12, -16), (4, -24), (-4, -24)], "#6fae4a", "#3c6b25", width=3), shine(-9, -4, 5, 5)]
    basil = placed(leaf(length=34, width=13), 0, 8, -30) + placed(leaf(length=34, width=13), 0, 8, 210) + placed(leaf(length=36, width=14), 0, 14, -90)
    pepper = lambda fill, edge: [box(0, 6, 26, 40, 8, fill, edge), blob([(-14, -12), (0, -28), (14, -12)], "#dfe6f0", "#7f8ca0"), oval(-4, -17, 2, 2, "#5f6c80"), oval(5, -17, 2, 2, "#5f6c80")]
    parts += [placed(pasta, 80, 72), placed(jug, 480, 72, size=0.95), placed(bread, 80, 190), placed(cheese, 484, 188, size=0.95), placed(olives, 80, 298), placed(cake_, 480, 300),
              placed(tomato, 182, 42), placed(basil, 378, 40), placed(pepper("#ffffff", "#8f9cae"), 180, 330, size=0.9), placed(pepper("#6f7488", "#363a4c"), 380, 330, size=0.9)]
    return 560, 372, table("#fff4ea", "#e0584f", "#b8453c"), "#c9a08f", parts


def hawaii():
    """A platter of fruit, and the rest of a feast on the beach."""
    parts = [[oval(280, 186, 122, 122, "#a9713c", "#5c3414"), oval(280, 186, 108, 108, "#c98f55")]]
    fruits = [("#4f9a4c", "#ff6a6f", "#3a1f1c"), ("#a8703c", "#9cd05a", "#2c4a1c"), ("#f0902a", "#ffc45a", "#fff4d0"), ("#d8489c", "#fff4fa", "#4a3448")]
    for i in range(8):
        begin, (rind, flesh, seed) = 45 * i - 90, fruits[i % 4]
        seeds = [(280 + r * math.cos(math.radians(begin + a)), 186 + r * math.sin(math.radians(begin + a))) for r, a in ((74, 11), (74, 34), (56, 22), (38, 14), (38, 30))]
        parts.append([wedge(280, 186, 0, 112, begin, begin + 45, rind, "#5c3414"), wedge(280, 186, 6, 98, begin + 3, begin + 42, flesh)] + [oval(x, y, 4, 4, seed) for x, y in seeds])
    coconut = [line([(14, -14), (30, -58)], "#e2484f", 7), oval(0, 10, 38, 34, "#8a5a34", "#4a2a12"), oval(0, -8, 32, 14, "#fffaf0", "#4a2a12"), oval(0, -7, 24, 9, "#dff0f7")] + placed(daisy("#ff8fb8", "#a83a68"), -22, -16, size=0.8)
    pineapple = [one for turn in (-150, -120, -90, -60, -30) for one in placed(leaf(length=40, width=9)[:1], 0, -22, turn)] + [blob([(-24, -20), (24, -20), (32, 14), (18, 46), (-18, 46), (-32, 14)], "#ffc23c", "#a8660f")]
    pineapple += [line([(-26, y), (26, y + 16)], "#d8892a", 3) for y in (-10, 8, 24)] + [line([(26, y), (-26, y + 16)], "#d8892a", 3) for y in (-10, 8, 24)]
    fish = plate(52) + [blob([(-34, 0), (-8, -17), (22, -8), (40, -20), (36, 0), (40, 20), (22, 8), (-8, 17)], "#ff9c6a", "#a84a1c", width=3), oval(-20, -3, 3, 3, "#4a2a12"), line([(-4, -10), (0, 0), (-4, 10)], "#a84a1c", 3), line([(8, -8), (12, 0), (8, 8)], "#a84a1c", 3)]
    skewers = [one for turn in (-14, 14) for one in placed([line([(-56, 0), (56, 0)], "#a9713c", 5)] + [oval(x, 0, 12, 12, color, edge, width=3) for x, color, edge in
               ((-34, "#ff8f6a", "#a84a1c"), (-10, "#ffd84a", "#b8862a"), (14, "#6fae4a", "#3c6b25"), (36, "#ff8f6a", "#a84a1c"))], 0, 0, turn)]
    poke = bowl("#3fa8b4", "#1c5a66") + [oval(-22, -8, 14, 8, "#ff8f6a", "#a84a1c", width=3), oval(4, -10, 14, 8, "#9cd05a", "#4a7a1c", width=3), oval(26, -6, 11, 7, "#ffd84a", "#b8862a", width=3)]
    bananas = [blob([(-42, -22 + d), (-30, 6 + d), (6, 20 + d), (42, 6 + d), (46, 14 + d), (8, 38 + d), (-38, 20 + d), (-50, -18 + d)], "#ffdf5a", "#a8861a") for d in (4, -12)]
    mango = [blob([(-26, 4), (-14, -22), (14, -24), (28, 0), (12, 24), (-14, 24)], "#ff9c3c", "#a84a12"), blob([(-18, 2), (-8, -16), (10, -16), (0, 4)], "#ffd05a", alpha=0.8)] + placed(leaf(length=26, width=8), 6, -24, -30)
    torch = [line([(0, 0), (0, 44)], "#8a5a34", 9), poly([(-13, -6), (13, -6), (8, 16), (-8, 16)], "#c98f55", "#5c3414"), blob([(-12, -8), (-9, -26), (0, -46), (9, -26), (12, -8)], "#ff9c2a", "#b84a12"), blob([(-6, -9), (0, -28), (6, -9)], "#ffe27a")]
    hibiscus = lambda fill, edge: placed(leaf(length=34), 8, 8, 40) + [one for i in range(5) for one in placed([oval(15, 0, 14, 11, fill, edge, width=3)], 0, 0, 72 * i - 90)] + [line([(0, 0), (12, -14)], "#ffd23f", 5)]
    parts += [placed(coconut, 78, 84, size=0.95), placed(pineapple, 484, 74, size=0.95), placed(fish, 80, 196), placed(skewers, 482, 194, size=0.95), placed(poke, 80, 300), placed(bananas, 482, 300, size=0.95),
              placed(hibiscus("#ff6a8f", "#a82a4f"), 182, 42), placed(hibiscus("#ffb04a", "#a8580f"), 378, 42), placed(mango, 182, 332), placed(torch, 378, 328, size=0.85)]
    return 560, 372, table("#e2f6f2", "#5ac0b4", "#2f8a80"), "#8fbab2", parts


# By the folder of its art and that of its layout: the picture, and what its parts are called.
PICTURES = {
    ("sculpture", "02_sculpture"): (sculpture, "puzzle_02_sculpture_part"), ("cake", "03_cake"): (cake, "puzzle_03_cake_part"),
    ("patrick", "04_stpatrick22"): (patrick, "part"), ("palace", "05_fireworks22"): (palace, "part"), ("bouquet", "06_bouquet22"): (bouquet, ""),
    ("glass", "07_stained_glass22"): (stained_glass, ""), ("wreath", "09_christmas_wreath22"): (wreath, "part"),
    ("italia", "10_cuisine_italia23"): (italia, "part"), ("hawaii", "11_cuisine_hawaii23"): (hawaii, "part"),
}


def write_svg(file, x, y, w, h, shapes, sketch=""):
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(f'<svg xmlns="http://www.w3.org/2000/svg" width="{w}" height="{h}" viewBox="{x} {y} {w} {h}">\n{"".join(one.svg(sketch) for one in shapes)}</svg>\n')


def bounds(shapes):
    """With room for the lines, in whole numbers."""
    reach = max(one.width for one in shapes) + 2
    xs, ys = ([point[k] for one in shapes for point in one.points] for k in (0, 1))
    left, top = math.floor(min(xs) - reach), math.floor(min(ys) - reach)
    return left, top, math.ceil(max(xs) + reach) - left, math.ceil(max(ys) + reach) - top


def draw(art, folder, make, prefix):
    width, height, ground, sketch, parts = make()
    if isinstance(parts, list):
        parts = {f"{prefix}{number:02}": shapes for number, shapes in enumerate(parts, 1)}
    pictures = content / "art/minievents" / art
    write_svg(pictures / "ground.svg", 0, 0, width, height, ground)
    children = {"complete_parts_glow_vfx": {"active": False, "layout": "kit/rays", "rect": {"size": [620, 620]}}} if len(parts) == 10 else {}
    for name, shapes in parts.items():
        x, y, w, h = bounds(shapes)
        short = name.split("_", 3)[-1] if name.startswith("puzzle") else name
        write_svg(pictures / f"{short}.svg", x, y, w, h, shapes)
        write_svg(pictures / f"{short}_sketch.svg", x, y, w, h, shapes, sketch)
        place = [half // 2 if half % 2 == 0 else half / 2 for half in (2 * x + w - width, height - 2 * y - h)]
        children[name] = {"layout": "ui/event/puzzle/part", "values": {"part": f"minievents/{art}/{short}"}, "rect": {"position": place, "size": [w, h]}}
    layout = {"rect": {"size": [width, height]}, "image": {"sprite": f"minievents/{art}/ground", "takes_pointer": False}, "children": children}
    rows = ",\n".join(f"    {json.dumps(name)}: {json.dumps(child)}" for name, child in children.items())
    head = ",\n".join(f"  {json.dumps(key)}: {json.dumps(value)}" for key, value in layout.items() if key != "children")
    (content / "layouts/ui/event/puzzle" / folder).mkdir(parents=True, exist_ok=True)
    (content / "layouts/ui/event/puzzle" / folder / "picture.json").write_text(f"// {make.__doc__}\n{{\n{head},\n  \"children\": {{\n{rows}\n  }}\n}}\n")


if __name__ == "__main__":
    for (art, folder), (make, prefix) in PICTURES.items():
        draw(art, folder, make, prefix)
