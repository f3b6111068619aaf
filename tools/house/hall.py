"""The hall: the post office's counter, and a fireplace to sit by."""
import shell
from iso import INK, Plane, around, dark, light, spans, steps
from plan import FLOOR, ON_WALL, RUG, WALL, Room, Thing
from props import *

PAPER_COLOUR = "#7fc0ae"


def walls(p):
    """Both back walls, seen from (6, 1.4)."""
    left = Plane(p, lambda x, y: p.pixels(x - 6, y, 4.6))
    right = Plane(p, lambda z, y: p.pixels(0, y, z - 1.4))
    shell.wall(p, left, 0, 6, PAPER_COLOUR, shell.stripes, OAK)
    shell.wall(p, right, 0, 6, PAPER_COLOUR, shell.stripes, OAK)
    right.rect(0, 6, 0, shell.HEIGHT, INK, opacity=0.1)
    thick = shell.THICK
    p.flat(shell.HEIGHT).poly([(-6, 4.6), (0, 4.6), (0, -1.4), (thick, -1.4), (thick, 4.6 + thick), (-6, 4.6 + thick)], dark(WALNUT, 0.05))
    if p.worn:
        return
    shell.framed(right, 0.8, 1.55, 0.32, 0.24)
    shell.framed(right, 1.65, 1.68, 0.2, 0.2, "#ffd9a8")
    shell.framed(right, 4.75, 1.6, 0.22, 0.28)
    shell.framed(left, 0.42, 1.55, 0.18, 0.24, "#ffd9a8")


def cobwebs(p):
    corner = Plane(p, lambda x, y: p.pixels(x + 0.4, y, 0.4))
    other = Plane(p, lambda z, y: p.pixels(0.4, y, z + 0.4))
    for plane, places in ((corner, (0, -3.1)), (other, (0, -4.2))):
        web(plane, 0, 2.25, 1.15, 180, 270)
        web(plane, places[1], 2.25, 0.7, 190, 350)
    spider(other, -1.0, 1.35, 0.85)


def spider(plane, u, v, thread):
    plane.line([(u, v), (u, v + thread)], "#ffffff", 0.01, 0.85)
    for side in (-1, 1):
        for lift in (-0.05, 0, 0.05):
            plane.line([(u, v), (u + side * 0.12, v + lift + 0.05), (u + side * 0.17, v + lift - 0.04)], INK, 0.014)
    plane.oval(u, v, 0.09, 0.075, IRON)
    for side in (-1, 1):
        plane.disc(u + side * 0.035, v, 0.026, PAPER, edge=False)
        plane.disc(u + side * 0.03, v - 0.004, 0.011, INK, edge=False)


def cobwebs_icon(p):
    p.upright().disc(0, 0, 0.62, dark(PAPER_COLOUR, 0.3))
    web(p.upright(), -0.36, 0.4, 0.85, 270, 360)
    spider(p.upright(), 0.12, -0.25, 0.4)


def crates(p):
    p.shadow(-0.45, 0.5, -0.7, 0.8)
    crate(p, 0, 0, 0.45, 0.7)
    crate(p, 0.03, 0.7, 0.45, 0.48)
    crate(p, -0.08, 0, -0.33, 0.56)
    parcel(p, -0.08, 0.56, -0.33, 0.3, 0.18)
    p.lathe(0.5, -0.62, [(0.12, 0), (0.17, 0.28)], light(IRON, 0.3), top=dark(IRON))
    scatter_letters(p, 0.2, -1.0, 0.25, 3)


def door(p):
    plane, colour = p.front(0), dark(OAK, 0.25) if p.worn else RED
    plane.arch(-0.62, 0.62, 0, 2.02, CREAM, rise=0.42)
    plane.arch(-0.52, 0.52, 0, 1.93, colour, rise=0.36)
    panels(plane, -0.46, 0.46, 0.14, 0.72, 2, colour, None)
    plane.disc(0, 1.46, 0.27, BRASS)
    plane.disc(0, 1.46, 0.22, dark(IRON) if p.worn else ("down", "#7fcdf2", "#dcf5fb"))
    plane.line([(-0.22, 1.46), (0.22, 1.46)], BRASS, 0.02)
    plane.line([(0, 1.24), (0, 1.68)], BRASS, 0.02)
    plane.rect(-0.2, 0.2, 0.88, 1.0, BRASS, round=0.02)
    plane.line([(-0.14, 0.94), (0.14, 0.94)], INK, 0.022)
    p.ball(0.4, 0.92, -0.04, 0.045, BRASS)
    if p.worn:
        crack(p, plane, -0.3, 1.7, 0.9)
        plank(plane, -0.58, 0.3, 0.5, 0.62)
        blotch(p, plane, 0.28, 0.14, 0.17, 0.14, INK)
        return
    p.flat().rect(-0.5, 0.5, -0.62, -0.08, MUSTARD, round=0.06)
    p.flat().rect(-0.42, 0.42, -0.55, -0.15, light(MUSTARD, 0.35), round=0.05, edge=False)
    envelope(p.flat(), 0, -0.35, 0.17)
    shell.sconce(p, 0.95, 1.55)


def fireplace(p):
    p.shadow(-0.85, 0.85, -0.45, 0.3)
    p.box(-0.58, 0.58, 1.1, shell.HEIGHT, 0.05, 0.3, CREAM, top=dark(WALNUT, 0.05))
    p.box(-0.9, 0.9, 0, 0.06, -0.5, 0.3, STONE)
    p.box(-0.75, 0.75, 0.06, 1.05, -0.15, 0.3, BRICK)
    face = p.front(-0.15)
    for row, (y0, y1) in enumerate(spans(0.06, 1.05, 8)):
        cuts = [-0.75] + steps(-0.5, 0.5, 5) + [0.75] if row % 2 else [-0.75] + steps(-0.625, 0.625, 6) + [0.75]
        for x0, x1 in zip(cuts, cuts[1:]):
            face.rect(x0, x1, y0, y1, light(BRICK, p.random.uniform(0, 0.25)), edge=light(BRICK, 0.55))
    face.arch(-0.52, 0.52, 0.06, 0.9, STONE, rise=0.3)
    face.arch(-0.42, 0.42, 0.06, 0.8, INK if p.worn else ("down", "#43231a", "#b8501f"), rise=0.24)
    p.box(-0.86, 0.86, 1.05, 1.14, -0.25, 0.3, WALNUT)
    if p.worn:
        blotch(p, face, 0, 0.82, 0.5, 0.2, INK, round=0.2, opacity=0.4)
        crack(p, p.front(0.05), 0.1, 2.25, 0.9)
        blotch(p, p.flat(0.06), 0, -0.33, 0.42, 0.16, IRON, round=0.1)
        for x, z in ((0.5, -0.4), (-0.3, -0.68), (0.25, -0.75)):
            p.box(x, x + 0.22, 0, 0.1, z, z + 0.12, BRICK)
        return
    p.flat().oval(0, -0.65, 0.8, 0.5, "#ffd36a", opacity=0.2)
    flames(face, 0, 0.14, 0.38)
    p.rod([(-0.26, 0.12, -0.2), (0.22, 0.18, -0.17)], WALNUT, 0.07)
    p.rod([(0.26, 0.1, -0.25), (-0.12, 0.17, -0.2)], dark(OAK), 0.07)
    post_horn(p.front(0.05), 0, 1.78, 0.3)
    plant(p, 0.62, 1.14, -0.08, 0.8, BLUE)
    for x, height in ((-0.52, 0.22), (-0.68, 0.15)):
        p.lathe(x, -0.1, [(0.03, 1.14), (0.03, 1.14 + height)], PAPER)
        flames(p.upright(x, 1.15 + height, -0.1), 0, 0, 0.05)


def post_horn(plane, u, v, size):
    coil = [(u + a, v + b - size * 0.2) for a, b in around(16, size * 0.45)]
    pipe = [(u - size, v + size * 0.35), (u - size * 0.6, v - size * 0.7), (u + size * 0.5, v - size * 0.7), (u + size * 0.8, v + size * 0.1)]
    for colour, width in ((dark(BRASS, 0.55), size * 0.2), (BRASS, size * 0.13)):
        plane.line(coil + coil[:1], colour, width)
        plane.line(pipe, colour, width, smooth=True)
    plane.poly([(u + size * 0.66, v - size * 0.15), (u + size * 0.6, v + size * 0.55), (u + size * 1.3, v + size * 0.25)], BRASS, round=0.02)


def clock(p):
    p.shadow(-0.26, 0.26, -0.2, 0.2)
    p.box(-0.26, 0.26, 0, 0.36, -0.2, 0.2, WALNUT)
    p.box(-0.2, 0.2, 0.36, 1.3, -0.15, 0.18, WALNUT)
    p.front(-0.15).arch(-0.13, 0.13, 0.44, 1.22, dark(WALNUT, 0.55))
    swing = -0.07 if p.worn else 0.03
    p.front(-0.15).line([(0, 1.18), (swing, 0.64)], BRASS, 0.02)
    p.front(-0.15).disc(swing, 0.62, 0.075, BRASS)
    p.box(-0.27, 0.27, 1.3, 1.8, -0.2, 0.2, WALNUT)
    face = p.front(-0.2)
    face.arch(-0.29, 0.29, 1.76, 1.98, light(WALNUT, 0.1), rise=0.18)
    panels(face, -0.22, 0.22, 0.07, 0.3, 1, WALNUT, None)
    face.disc(0, 1.55, 0.22, BRASS)
    face.disc(0, 1.55, 0.18, PAPER)
    for a, b in around(12, 0.15):
        face.disc(a, 1.55 + b, 0.01, INK, edge=False)
    face.line([(0, 1.69), (0, 1.55)], INK, 0.018)  # six, before and after: the cat counts on it
    face.line([(0, 1.55), (0, 1.45)], INK, 0.028)
    if p.worn:
        face.line([(0.05 + 0.05 * (-1) ** i + i * 0.03, 1.6 + i * 0.035) for i in range(8)], IRON, 0.014, smooth=True)
        crack(p, face, -0.08, 1.72, 0.3)
    else:
        p.ball(0, 2.02, -0.2, 0.045, BRASS)


def cat_bed(p):
    p.round_shadow(0, 0, 0.38)
    p.lathe(0, 0, [(0.32, 0), (0.41, 0.2)], PINE, top=dark(PINE, 0.35))
    for a, b in around(22, 1):
        if a + b < 0.2:
            p.rod([(a * 0.33, 0.02, b * 0.33), (a * 0.4, 0.18, b * 0.4)], light(PINE), 0.012)
    p.flat(0.19).disc(0, 0, 0.34, RED)
    p.flat(0.22).disc(0, 0, 0.27, light(RED, 0.25), edge=False)
    p.flat(0.22).oval(-0.04, -0.04, 0.08, 0.08, CREAM, edge=False)
    for a, b in ((0.11, -0.04), (0.08, 0.08), (-0.04, 0.11)):
        p.flat(0.22).disc(a, b, 0.036, CREAM, edge=False)
    p.flat().line([(-0.2, -0.55), (-0.5, -0.6), (-0.4, -0.3), (-0.7, -0.3)], BLUE, 0.015, smooth=True)
    p.ball(-0.15, 0.08, -0.55, 0.085, BLUE)


def sofa(p, style):
    seat(p, 1.8, *[(PLUM, "straight", []), (RED, "round", [MUSTARD, CREAM]), (BLUE, "straight", [ROSE, ROSE], CREAM),
                   (MUSTARD, "wings", [TEAL, RED])][style])


def rug(p, style):
    floor = p.flat()
    if style == 0:
        floor.poly([(-1.1, -0.9), (0.3, -0.9), (0.45, -0.6), (0.7, -0.85), (1.1, -0.5), (1.1, 0.9), (-0.6, 0.9), (-1.1, 0.4)], RED)
        floor.poly([(-0.6, 0.9), (-1.1, 0.4), (-0.55, 0.38)], SACKING)
        for x, z in ((0.4, 0.3), (-0.4, -0.35)):
            blotch(p, floor, x, z, 0.25, 0.2, dark(OAK, 0.4))
        floor.rect(0.5, 0.85, -0.3, 0.0, MUSTARD)
    elif style == 1:
        for radius, colour in zip(steps(1.25, 0.25, 7), [TEAL, CREAM, MUSTARD, RED, CREAM, TEAL, MUSTARD]):
            floor.disc(0, 0, radius, colour, edge=dark(colour, 0.3))
        for a, b in around(28, 1.17):
            floor.disc(a, b, 0.03, CREAM, edge=False)
    elif style == 2:
        for z in steps(-0.95, 0.95, 20):
            floor.line([(-1.37, z), (1.37, z)], CREAM, 0.025)
        for inset, colour in ((0, dark(RED)), (0.1, MUSTARD), (0.16, "#35507f"), (0.34, MUSTARD), (0.38, RED)):
            floor.rect(-1.25 + inset, 1.25 - inset, -1 + inset, 1 - inset, colour, edge=inset == 0)
        for size, colour in ((1, CREAM), (0.85, "#35507f"), (0.5, MUSTARD), (0.25, RED)):
            floor.poly([(0.7 * size, 0), (0, 0.52 * size), (-0.7 * size, 0), (0, -0.52 * size)], colour, edge=False)
        for x in steps(-1, 1, 9):
            for z in (-0.75, 0.75):
                blossom(floor, x, z, 0.06, CREAM)
    else:
        for inset, colour in ((0, "#35507f"), (0.09, CREAM), (0.15, BLUE)):
            floor.rect(-1.2 + inset, 1.2 - inset, -1.1 + inset, 1.1 - inset, colour, round=0.25, edge=inset == 0)
        floor.disc(0, 0, 0.66, CREAM, edge=False)
        floor.disc(0, 0, 0.58, light(BLUE), edge=False)
        for reach, turn in ((0.55, 0.785), (0.88, 0)):
            for a, b in around(4, 1, turn):
                for side, colour in ((1, MUSTARD), (-1, PAPER)):
                    floor.poly([(0, 0), (a * reach, b * reach), ((a - side * b) * 0.14, (b + side * a) * 0.14)], colour)


def counter(p, style):
    body, top = [(OAK, OAK), (WALNUT, dark(TEAL, 0.1)), (RED, CREAM), (light(BLUE, 0.25), PINE)][style]
    p.shadow(-0.95, 0.95, -0.28, 0.28)
    p.box(-0.95, 0.95, 0, 0.68, -0.26, 0.26, body)
    face = p.front(-0.26)
    if style == 3:
        for y0, y1 in spans(0.06, 0.66, 2, 0.03):
            panels(face, -0.9, 0.9, y0, y1, 5, body)
    else:
        panels(face, -0.9, 0.9, 0.1, 0.6, 3, body, None)
    p.box(-1.02, 1.02, 0.68, 0.75, -0.32, 0.32, top)
    if style == 0:
        blotch(p, face, 0.55, 0.3, 0.2, 0.2, INK)
        plank(face, -0.8, 0.15, -0.1, 0.55)
        dust_sheet(p, -0.3, 0.4, -0.33, 0.3, 0.76)
        return
    if style == 1:
        post_horn(face, 0, 0.38, 0.17)
        for x in steps(0.95, 0.15, 7):
            p.rod([(x, 0.75, 0.2), (x, 1.25 - (x - 0.55) ** 2 * 0.9, 0.2)], BRASS, 0.014)
        p.rod([(0.95, 1.1, 0.2), (0.55, 1.42, 0.2), (0.15, 1.1, 0.2)], BRASS, 0.028, True)
        books(p, -0.15, 0.75, 0.05, 2)
    elif style == 2:
        envelope(face, 0, 0.36, 0.19)
        parcel(p, 0.65, 0.75, 0.03, 0.36, 0.22)
        parcel(p, 0.65, 0.97, 0.03, 0.22, 0.15, CREAM)
        envelope(p.flat(0.75), 0.05, -0.05, turn=0.4)
    else:
        lamp(p, 0.7, 0.75, 0.08, MUSTARD)
        plant(p, 0.15, 0.75, 0.08, 0.9, PAPER, ROSE)
    p.lathe(-0.65, -0.05, [(0.1, 0.75), (0.09, 0.8), (0.05, 0.86), (0.015, 0.87), (0.015, 0.91)], BRASS)


ROOM = Room("hall", middle=(3, 3), things=[
    Thing("floor", "repair", (3, 3), lambda p: shell.boards_floor(p, "#e2a862"), FLOOR),
    Thing("walls", "repair", (6, 1.4), walls, WALL, height=1.3),
    Thing("window", "repair", (3.7, 6), lambda p: shell.window(p, MUSTARD), ON_WALL, height=1.5),
    Thing("door", "repair", (1.5, 6), door, ON_WALL, height=1),
    Thing("cobwebs", "mess", (5.6, 5.6), cobwebs, offset=3, height=1.8, icon=cobwebs_icon),
    Thing("crates", "mess", (0.8, 4.2), crates, height=0.4),
    Thing("fireplace", "repair", (5.7, 3.3), fireplace, turned=True, height=0.7, life=("embers", -0.11, 0.18)),
    Thing("clock", "repair", (5.5, 5.6), clock, height=1.1),
    Thing("cat_bed", "new", (5.3, 4.7), cat_bed, height=0.2),
    Thing("sofa", "decor", (3.7, 5.4), sofa, height=0.4),
    Thing("rug", "decor", (3.5, 3.3), rug, RUG),
    Thing("counter", "decor", (4.3, 0.8), counter, height=0.5),
])
