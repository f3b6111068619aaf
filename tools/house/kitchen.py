"""The kitchen."""
import shell
from iso import INK, around, dark, light, spans, steps
from plan import FLOOR, ON_WALL, WALL, Room, Thing
from props import *


def walls(p):
    plane = p.front(0)
    shell.wall(p, plane, -4, 2, "#f6cf72", shell.sprigs, "#6fb4d6", is_tiled=True)
    shell.wall_body(p, -4, 2)
    p.front(-0.02).rect(1.92, 2.04, 0, shell.HEIGHT, WALNUT)


def pot(p, x, y, z, radius, height, colour):
    p.lathe(x, z, [(radius * 0.85, y), (radius, y + height * 0.3), (radius, y + height)], colour, top=dark(colour, 0.55))
    p.rod([(x + radius * 0.7, y + height * 0.8, z - radius * 0.7), (x + radius * 1.25, y + height * 0.9, z - radius * 1.25)], IRON, 0.03)


def pots(p):
    blotch(p, p.flat(), -0.1, -0.1, 0.8, 0.7, "#7d8a3a", round=0.3, opacity=0.45)
    pot(p, 0.15, 0, 0.25, 0.3, 0.36, light(IRON))
    pot(p, 0.18, 0.34, 0.22, 0.23, 0.22, COPPER)
    pot(p, 0.12, 0.55, 0.26, 0.16, 0.18, BLUE)
    for i in range(7):
        p.lathe(0.35 + 0.02 * (-1) ** i, -0.35, [(0.12, i * 0.05), (0.2, i * 0.05 + 0.04)], CREAM)
    pot(p, -0.4, 0, 0.15, 0.2, 0.22, RED)
    teapot(p, -0.25, 0, -0.35, light(IRON, 0.3))
    cup(p, 0.35, 0.35, -0.35)


def sink(p):
    colour = "#8cc7b4"
    p.shadow(-0.85, 0.85, -0.32, 0.38)
    p.box(-0.85, 0.85, 0, 0.64, -0.28, 0.38, colour)
    panels(p.front(-0.28), -0.8, 0.8, 0.08, 0.58, 4, colour)
    p.box(-0.9, 0.9, 0.64, 0.71, -0.33, 0.38, PINE)
    p.box(-0.42, 0.42, 0.5, 0.76, -0.37, 0.22, PAPER)
    p.flat(0.76).rect(-0.35, 0.35, -0.3, 0.15, "#6f7a3a" if p.worn else WATER, round=0.06)
    p.rod([(0, 0.74, 0.28), (0, 1.1, 0.28), (0, 1.1, 0.02), (0, 0.95, 0.02)], COPPER if p.worn else BRASS, 0.035, True)
    if p.worn:
        p.front(-0.28).rect(0.43, 0.78, 0.08, 0.58, INK)
        plank(p.front(-0.34), 0.5, 0.02, 0.75, 0.5, 0.3, colour)
        crack(p, p.front(-0.37), -0.1, 0.76, 0.25)
        blotch(p, p.flat(), -0.1, -0.65, 0.45, 0.25, WATER, round=0.2, opacity=0.5)
        return
    for x, z, radius in ((0.2, 0, 0.05), (0.12, -0.1, 0.04), (-0.2, -0.1, 0.045)):
        p.ball(x, 0.79, z, radius, "#f0fbff")
    for i in range(4):
        p.lathe(0.66, 0, [(0.1, 0.71 + i * 0.035), (0.16, 0.74 + i * 0.035)], PAPER if i % 2 else BLUE)
    p.front(-0.34).rect(-0.78, -0.55, 0.36, 0.71, RED, round=0.02)
    p.front(-0.34).line([(-0.78, 0.44), (-0.55, 0.44)], PAPER, 0.025)


def honey(p):
    p.shadow(-0.5, 0.5, -0.2, 0.2)
    for x in (0.46, -0.5):
        p.box(x, x + 0.05, 0, 1.05, 0.14, 0.19, OAK)
    p.box(0.46, 0.51, 0, 1.05, -0.19, -0.14, OAK)
    for y in (0.1, 0.55, 1.0):
        p.box(-0.52, 0.52, y, y + 0.05, -0.2, 0.2, PINE)
        for x in steps(0.33, -0.33, 4):
            jar(p, x, y + 0.05, -0.06, light(HONEY, p.random.uniform(0, 0.3)), p.random.choice([RED, CREAM, TEAL]), 1.2)
    p.box(-0.5, -0.45, 0, 1.0, -0.2, -0.15, OAK)


def stove(p, style):
    colour = [IRON, IRON, CREAM, TEAL][style]
    p.shadow(-0.65, 0.65, -0.4, 0.45)
    if style == 2:
        p.box(-0.68, 0.68, 0, 1.25, -0.3, 0.5, colour)
        p.box(-0.74, 0.74, 1.25, 1.33, -0.36, 0.5, BRICK)
        p.box(-0.35, 0.35, 1.33, shell.HEIGHT, 0.05, 0.5, colour, top=dark(WALNUT))
        face = p.front(-0.3)
        for x in steps(-0.54, 0.54, 6):
            face.rect(x - 0.09, x + 0.09, 1.03, 1.21, PAPER)
            blossom(face, x, 1.12, 0.06, BLUE)
        face.arch(-0.44, 0.44, 0.45, 0.98, BRICK, rise=0.35)
        face.arch(-0.35, 0.35, 0.45, 0.9, ("down", "#43231a", "#b8501f"), rise=0.28)
        flames(face, 0, 0.46, 0.25)
        p.box(-0.6, 0.6, 0.38, 0.45, -0.48, -0.3, BRICK)
        for x in steps(-0.4, 0.4, 6):
            face.disc(x, 0.12, 0.075, PINE)
        p.cushion(0.2, 0.52, 0.45, 0.56, -0.47, -0.32, OAK)
        return
    legs(p, -0.58, 0.58, -0.33, 0.4, 0.14, IRON if style < 3 else BRASS, 0.09)
    pipe = COPPER if style == 3 else IRON
    p.cushion(-0.62, 0.62, 0.12, 0.74, -0.36, 0.45, colour, 0.05)
    p.box(-0.66, 0.66, 0.72, 0.78, -0.4, 0.45, dark(IRON, 0.1))
    p.lathe(0.3, 0.3, [(0.11, 0.78), (0.11, 1.35 if style == 0 else shell.HEIGHT)], pipe, top=INK)
    face = p.front(-0.36)
    for x0, x1 in spans(-0.56, 0.56, 2, 0.08):
        face.rect(x0, x1, 0.2, 0.58, CREAM if style == 3 else light(colour, 0.15), round=0.05)
        face.rect(x0 + 0.08, x1 - 0.08, 0.27, 0.5, INK, round=0.04)
        if style:
            flames(face, (x0 + x1) / 2, 0.28, 0.14)
    for x in steps(-0.45, 0.45, 5):
        face.disc(x, 0.65, 0.028, BRASS)
    for x in (0.28, -0.3):
        p.flat(0.78).disc(x, -0.12, 0.18, dark(IRON, 0.5))
    if style == 0:
        p.rod([(-0.45, 0.88, 0.25), (0.05, 0.88, -0.2)], IRON, 0.17)
        blotch(p, p.front(0.5), 0.3, 1.75, 0.4, 0.4, INK, round=0.2, opacity=0.35)
        return
    pot(p, 0.28, 0.78, -0.12, 0.16, 0.18, COPPER if style == 1 else MUSTARD)
    teapot(p, -0.3, 0.78, -0.12, RED)
    for i in range(3):
        p.upright(-0.3, 0.78, -0.12).disc(0.22 + 0.04 * (-1) ** i, 0.26 + i * 0.1, 0.04 + i * 0.015, "#ffffff", opacity=0.55)


def table(p, style):
    wood, pad = [(OAK, None), (OAK, RED), (PAPER, ROSE), (WALNUT, TEAL)][style]
    p.shadow(-0.8, 0.8, -0.55, 0.55, 0.45 if style == 2 else 0.2)
    if style:
        chair(p, 0.95, 0, wood, pad, "x")
        chair(p, 0, 0.75, wood, pad, "z")
    if style == 2:
        p.lathe(0, 0, [(0.32, 0), (0.08, 0.1), (0.08, 0.5)], wood)
        p.lathe(0, 0, [(0.76, 0.42), (0.72, 0.64)], light(BLUE, 0.4))
        for a, b in around(10, 0.58) + around(5, 0.3):
            p.flat(0.64).disc(a, b, 0.04, PAPER, edge=False)
    else:
        legs(p, -0.72, 0.72, -0.46, 0.46, 0.56, wood, 0.1)
        p.box(-0.8, 0.8, 0.55, 0.64, -0.54, 0.54, wood)
    top = p.flat(0.64)
    if style == 0:
        crack(p, top, 0.1, 0.5, 0.9)
        books(p, -0.67, 0, -0.41, 3)
        pot(p, 0.4, 0.64, 0.1, 0.15, 0.14, light(IRON))
        blotch(p, top, -0.35, 0, 0.25, 0.2, INK, round=0.1, opacity=0.2)
        return
    if style == 1:
        for row, (z0, z1) in enumerate(spans(-0.54, 0.54, 6)):
            for column, (x0, x1) in enumerate(spans(-0.63, 0.63, 7)):
                top.rect(x0, x1, z0, z1, [PAPER, ROSE, RED][row % 2 + column % 2], edge=False)
                if row == 0:
                    p.front(-0.55).rect(x0, x1, 0.46, 0.64, [ROSE, RED][column % 2], edge=False)
        p.lathe(0.15, 0.05, [(0.18, 0.64), (0.24, 0.72)], PINE, top=light(OAK))
        for x in (-0.1, 0, 0.1):
            p.flat(0.72).line([(0.15 + x, -0.13), (0.15 + x, 0.23)], RED, 0.022)
    elif style == 2:
        teapot(p, 0.15, 0.64, 0.15, ROSE)
    else:
        top.rect(-0.8, 0.8, -0.18, 0.18, CREAM)
        p.lathe(0.15, 0, [(0.07, 0.64), (0.11, 0.76), (0.06, 0.9)], BLUE)
        for x, z in around(4, 0.07):
            flower(p, 0.15 + x, 0.88, z, 0.2 + x, MUSTARD, 0.08)
    cup(p, 0.5, 0.64, -0.25)
    cup(p, -0.38, 0.64, 0.15)
    chair(p, -0.1, -0.8, wood, pad, "")


def dresser(p, style):
    colour = [OAK, BLUE, OAK, CREAM][style]
    p.shadow(-0.7, 0.7, -0.28, 0.38)
    p.box(-0.7, 0.7, 0, 0.66, -0.25, 0.38, colour)
    panels(p.front(-0.25), -0.66, 0.66, 0.07, 0.44, 2 if style != 3 else 3, colour)
    panels(p.front(-0.25), -0.66, 0.66, 0.48, 0.62, 3, colour)
    p.box(-0.74, 0.74, 0.66, 0.72, -0.29, 0.38, PINE)
    p.box(-0.66, 0.66, 0.72, 1.8, 0.1, 0.38, colour)
    face = p.front(0.1)
    face.rect(-0.6, 0.6, 0.74, 1.72, dark(colour, 0.45))
    for y in (1.04, 1.38):
        if style == 0:
            plank(face, -0.6, y, 0.6, y - 0.25 * (y > 1.2), 0.05)
            continue
        p.box(-0.62, 0.62, y - 0.04, y, 0.03, 0.1, colour)
        for x in steps(0.44, -0.44, 4):
            if style == 2:
                jar(p, x, y, 0.07, p.random.choice([RED, LEAF, HONEY, PLUM]), CREAM, 1.15)
            else:
                face.disc(x, y + 0.135, 0.125, PAPER)
                face.disc(x, y + 0.135, 0.075, BLUE if style == 1 else ROSE, edge=False)
    p.box(-0.72, 0.72, 1.76, 1.84, 0.04, 0.38, colour)
    if style == 0:
        web(face, -0.6, 1.72, 0.5, 270, 360)
        p.front(-0.25).rect(0.03, 0.63, 0.07, 0.44, INK)
        return
    if style == 3:
        for x0, x1 in spans(-0.62, 0.62, 2):
            p.front(0.02).rect(x0, x1, 1.0, 1.74, SKY, opacity=0.3)
            p.front(0.02).line([(x0, 1.0), (x1, 1.0), (x1, 1.74), (x0, 1.74), (x0, 1.0)], CREAM, 0.04)
    if style == 1:
        p.front(0.04).arch(-0.5, 0.5, 1.84, 2.02, colour, rise=0.17)
    else:
        plant(p, 0.35, 1.84, 0.2, 0.9, BRICK if style == 2 else TEAL)
    teapot(p, 0.35, 0.72, -0.1, [MUSTARD, TEAL, RED][style - 1])
    cup(p, -0.3, 0.72, -0.1)


ROOM = Room("kitchen", middle=(-3, 3), laziness="Lazy", is_locked=True, things=[
    Thing("floor", "repair", (-3, 3), lambda p: shell.tiled_floor(p, CREAM, "#e39a72"), FLOOR),
    Thing("walls", "repair", (-2, 6), walls, WALL, height=1.3),
    Thing("window", "repair", (-3.1, 6), lambda p: shell.window(p, RED), ON_WALL, height=1.5),
    Thing("boards", "mess", (0, 2.1), shell.boards, turned=True, offset=1, height=0.5),
    Thing("pots", "mess", (-1.3, 4.0), pots, height=0.3),
    Thing("sink", "repair", (-3.1, 5.6), sink, height=0.6),
    Thing("honey", "new", (-0.45, 3.45), honey, turned=True, height=0.6),
    Thing("stove", "decor", (-1.1, 5.5), stove, height=0.7, life=("steam", 0.27, 0.9)),
    Thing("table", "decor", (-3.8, 2.9), table, height=0.5),
    Thing("dresser", "decor", (-5.0, 5.6), dresser, height=0.9),
])
