"""What festivals bring: decor for the house's festive slots, and the themes of the fairground behind the garden."""
import math

from iso import INK, around, dark, light, steps
from plan import ON_WALL, ROAD, RUG, Room, Thing
from props import *

SEASONS = ("harvest", "lanterns", "winter")
LIGHTS = {1: (COPPER, HONEY, RED), 2: (RED, TEAL, MUSTARD), 3: (BLUE, PAPER, "#b488e0")}
SNOW = "#eef7ff"


def pumpkin(p, x, y, z, size):
    plane = p.upright(x, y, z)
    for u in (-0.6, 0.6, -0.3, 0.3, 0):
        plane.oval(u * size, size * 0.62, size * 0.5, size * 0.62, COPPER if u else light(COPPER, 0.15))
    plane.poly([(-0.08 * size, 1.15 * size), (0.02 * size, 1.5 * size), (0.14 * size, 1.46 * size), (0.08 * size, 1.15 * size)], LEAF)


def lantern(p, x, y, z, colour, size=0.16):
    plane = p.upright(x, y, z)
    plane.disc(0, 0, size * 2, "#fff3b0", opacity=0.25)
    plane.oval(0, 0, size, size * 1.15, colour)
    for u in (-0.5, 0, 0.5):
        plane.line([(u * size, size), (u * size * 1.4, 0), (u * size, -size)], dark(colour, 0.25), smooth=True)
    for v in (1.12, -1.12):
        plane.rect(-size * 0.4, size * 0.4, v * size - 0.02, v * size + 0.02, BRASS)


def globe(p):
    p.round_shadow(0, 0, 0.2)
    p.lathe(0, 0, [(0.17, 0), (0.07, 0.06), (0.035, 0.14), (0.035, 0.5), (0.09, 0.55)], WALNUT)
    plane = p.upright(0, 0.8, 0)
    plane.disc(0, 0, 0.28, BRASS)
    plane.disc(0, 0, 0.235, BLUE)
    for land in ([(-0.18, 0.08), (-0.08, 0.18), (0.01, 0.11), (-0.03, 0.0), (-0.11, -0.04)],
                 [(0.04, -0.01), (0.15, 0.04), (0.19, -0.06), (0.1, -0.17), (0.03, -0.11)]):
        plane.poly(land, LEAF, round=0.04)
    plane.line([(-0.14, -0.11), (-0.04, -0.07), (0.04, 0.04), (0.12, 0.1)], RED, smooth=True)


def portrait(p):
    plane = p.front(0)
    low = 1.72
    plane.rect(-0.36, 0.36, low, low + 0.84, BRASS, round=0.04)
    plane.rect(-0.29, 0.29, low + 0.07, low + 0.77, TEAL)
    for side in (-1, 1):
        plane.poly([(side * 0.17, low + 0.46), (side * 0.16, low + 0.68), (side * 0.04, low + 0.58)], COPPER)
    plane.disc(0, low + 0.43, 0.18, COPPER)
    plane.poly([(-0.23, low + 0.07), (-0.15, low + 0.28), (0.15, low + 0.28), (0.23, low + 0.07)], COPPER)
    plane.rect(-0.14, 0.14, low + 0.22, low + 0.285, BLUE, round=0.02)
    for side in (-1, 1):
        plane.disc(side * 0.07, low + 0.46, 0.026, INK, edge=False)
    plane.poly([(-0.026, low + 0.395), (0.026, low + 0.395), (0, low + 0.36)], ROSE, edge=False)


def hive(p):
    p.round_shadow(0, 0, 0.36)
    p.lathe(0, 0, [(0.34, 0), (0.34, 0.1)], OAK)
    for low, wide in ((0.1, 0.3), (0.26, 0.32), (0.42, 0.29), (0.58, 0.23), (0.74, 0.14)):
        p.lathe(0, 0, [(wide, low), (wide + 0.02, low + 0.08), (wide - 0.02, low + 0.16)], MUSTARD)
    p.upright(0, 0.3, -0.33).disc(0, 0, 0.075, INK)
    jar(p, 0.3, 0, -0.24, size=1.3)
    plane = p.upright(0, 0, -0.3)
    for u, v in ((-0.36, 0.75), (0.4, 0.62), (0.2, 1.02)):
        plane.oval(u, v, 0.05, 0.036, HONEY)
        plane.disc(u + 0.01, v + 0.05, 0.03, PAPER, opacity=0.8)


def parcels(p):
    p.round_shadow(0, 0, 0.4)
    parcel(p, 0.05, 0, 0.05, 0.56, 0.4)
    parcel(p, 0.08, 0.4, 0.04, 0.42, 0.3, ROSE)
    parcel(p, 0.04, 0.7, 0.06, 0.28, 0.22, BLUE)
    parcel(p, -0.3, 0, -0.26, 0.24, 0.2, CREAM)
    envelope(p.upright(0.05, 1.02, 0.05), 0, 0.02, 0.16, turn=0.25)


def candles(p):
    p.round_shadow(0, 0, 0.24)
    p.lathe(0, 0, [(0.22, 0), (0.08, 0.08), (0.035, 0.16), (0.035, 1.0)], IRON)
    plane = p.upright(0, 0, 0)
    for u, v in ((0.3, 1.0), (-0.3, 1.0), (0, 1.16)):
        plane.line([(0, 0.78), (u, 0.78), (u, v)], IRON, 0.045, smooth=True)
        plane.rect(u - 0.08, u + 0.08, v - 0.03, v + 0.02, BRASS, round=0.02)
        plane.rect(u - 0.045, u + 0.045, v + 0.02, v + 0.24, PAPER, round=0.02)
        plane.disc(u, v + 0.33, 0.17, "#fff3b0", opacity=0.25)
        flames(plane, u, v + 0.24, 0.09)


def cake(p):
    p.round_shadow(0, 0, 0.5)
    p.lathe(0, 0, [(0.46, 0), (0.46, 0.05)], BRASS, top=PAPER)
    for low, high, wide, colour in ((0.05, 0.42, 0.4, ROSE), (0.42, 0.74, 0.28, CREAM), (0.74, 1.0, 0.17, ROSE)):
        p.lathe(0, 0, [(wide, low), (wide, high)], colour, top=PAPER)
        for x, z in sorted(around(round(wide * 40), wide), key=lambda at: p.pixels(at[0], 0, at[1])[1]):
            p.ball(x, high, z, 0.045, PAPER)
    for x, z in ((0.08, 0.08), (0.09, -0.09), (-0.09, 0.09), (-0.08, -0.08)):
        candle = p.upright(x, 1.02, z)
        candle.rect(-0.022, 0.022, 0, 0.18, TEAL, round=0.01)
        flames(candle, 0, 0.18, 0.05)
    for x, y, z in ((-0.2, 0.2, -0.34), (-0.34, 0.2, -0.2), (-0.2, 0.56, -0.2)):
        blossom(p.upright(x, y, z), 0, 0, 0.06, RED)


def by_window(p, style):
    p.round_shadow(0, 0, 0.36)
    if style == 1:
        for x in (-0.14, 0, 0.14):
            tuft(p, x, 0.12, 0.95, MUSTARD, 5)
        p.upright(0, 0.42, 0).rect(-0.2, 0.2, -0.04, 0.05, RED, round=0.03)
        pumpkin(p, 0.2, 0, -0.22, 0.2)
        pumpkin(p, -0.22, 0, -0.16, 0.15)
    elif style == 2:
        p.rod([(0, 0, 0), (0, 1.5, 0), (0.3, 1.62, 0)], WALNUT, 0.05)
        for (x, y), colour in zip(((0.3, 1.36), (0.3, 0.98), (0.3, 0.6)), LIGHTS[2]):
            lantern(p, x, y, -0.02, colour)
        p.foliage(0, 0.16, -0.04, 0.34, 0.2, LEAF)
        vine = p.upright(0, 0, -0.06)
        for i, (u, v) in enumerate(((-0.22, 0.2), (0.02, 0.1), (0.2, 0.22), (0.03, 0.42), (-0.04, 0.72), (0.04, 1.02), (-0.02, 1.32))):
            blossom(vine, u, v, 0.085, (ROSE, PAPER, HONEY)[i % 3])
    else:
        for y, radius in ((0.3, 0.3), (0.75, 0.22), (1.08, 0.16)):
            p.ball(0, y, 0, radius, SNOW)
        face = p.upright(0, 1.08, 0)
        for side in (-1, 1):
            face.disc(side * 0.055, 0.04, 0.02, INK, edge=False)
        face.poly([(0, 0.02), (-0.17, -0.01), (0, -0.03)], COPPER)
        face.rect(-0.17, 0.17, -0.2, -0.11, RED, round=0.03)
        face.rect(-0.2, 0.2, 0.12, 0.17, IRON)
        face.rect(-0.12, 0.12, 0.16, 0.36, IRON, round=0.02)
        p.rod([(0.1, 0.82, -0.12), (0.34, 1.02, -0.2)], WALNUT, 0.03)
        lantern(p, 0.34, 0.8, -0.2, RED, 0.13)


PARTY = (RED, HONEY, BLUE, ROSE, TEAL)


def toy_balloon(plane, u, v, size, colour):
    plane.poly([(u - 0.25 * size, v - 1.25 * size), (u, v - size), (u + 0.25 * size, v - 1.25 * size)], colour)
    plane.oval(u, v, size * 0.88, size, colour)
    plane.oval(u + size * 0.3, v + size * 0.38, size * 0.2, size * 0.26, light(colour, 0.6), edge=False)


def balloons_from_a_box(p):
    p.round_shadow(0, 0, 0.34)
    plane = p.upright(0, 0.3, 0)
    places = ((-0.3, 0.95), (0.3, 1.0), (-0.12, 1.32), (0.2, 1.38), (0.0, 0.98))
    for u, v in places:
        plane.line([(0, 0), (u * 0.4, v * 0.5), (u, v - 0.2)], PAPER, 0.016, smooth=True)
    for (u, v), colour in zip(places, PARTY):
        toy_balloon(plane, u, v, 0.21, colour)
    parcel(p, 0, 0, 0, 0.5, 0.4, TEAL)


def wreath_of_balloons(p):
    plane = p.front(0)
    for i, (a, b) in enumerate(around(12, 0.36)):
        plane.disc(a, 2.25 + b, 0.125, PARTY[i % 5])
        plane.disc(a + 0.04, 2.29 + b, 0.035, PAPER, edge=False)
    bow(plane)


def bow(plane):
    for side in (-1, 1):
        plane.poly([(0, 1.9), (side * 0.2, 2.0), (side * 0.22, 1.8)], RED, round=0.03)
        plane.poly([(0, 1.88), (side * 0.06, 1.6), (side * 0.16, 1.64)], RED)


def wreath_of_letters(p):
    plane = p.front(0)
    for i, (a, b) in enumerate(around(11, 0.34)):
        envelope(plane, a, 2.25 + b, 0.14, (PAPER, CREAM, "#dcebf5")[i % 3], math.atan2(b, a) + 1.57)
    bow(plane)


def wreath_with_candles(p):
    plane = p.front(0)
    for i, (a, b) in enumerate(around(16, 0.36)):
        plane.disc(a, 2.25 + b, 0.12, light("#2f7350", 0.15) if i % 2 else "#2f7350")
    for u, v in ((-0.3, 2.08), (0.3, 2.08), (-0.16, 1.95), (0.16, 1.95)):
        plane.rect(u - 0.03, u + 0.03, v, v + 0.15, PAPER, round=0.01)
        plane.disc(u, v + 0.21, 0.11, "#fff3b0", opacity=0.3)
        flames(plane, u, v + 0.15, 0.06)
    bow(plane)


def wreath(p, style):
    plane = p.front(0)
    ring = around(16, 0.36)
    for i, (a, b) in enumerate(ring):
        leaf = (MUSTARD, LEAF, "#2f7350")[style - 1]
        plane.disc(a, 2.25 + b, 0.12, light(leaf, 0.15) if i % 2 else leaf)
    for i, (a, b) in enumerate(around(8, 0.36, 0.2)):
        colour = LIGHTS[style][i % 3]
        if style == 2:
            blossom(plane, a, 2.25 + b, 0.09, colour)
        else:
            plane.disc(a, 2.25 + b, 0.055, colour)
    bow(plane)


def gate_posts(p, colour):
    p.shadow(-0.75, 0.75, -0.1, 0.1)
    for x in (0.72, -0.72):
        p.box(x - 0.06, x + 0.06, 0, 1.6, -0.06, 0.06, colour)
    return p.front(0)


def gate_of_the_post(p):
    plane = gate_posts(p, BLUE)
    plane.poly([(0.74 * math.cos(a), 1.55 + 0.5 * math.sin(a)) for a in steps(0, math.pi, 13)] +
               [(0.58 * math.cos(a), 1.55 + 0.36 * math.sin(a)) for a in steps(math.pi, 0, 13)], MUSTARD, round=0.03)
    for i, a in enumerate(steps(0.35, math.pi - 0.35, 6)):
        u, v = 0.66 * math.cos(a), 1.55 + 0.43 * math.sin(a)
        plane.line([(u, v), (u, v - 0.16)], WALNUT, 0.014)
        envelope(plane, u, v - 0.22, 0.11, (PAPER, "#dcebf5")[i % 2], 0.12 * (-1) ** i)


def gate_of_balloons(p):
    plane = gate_posts(p, ROSE)
    for i, a in enumerate(steps(0, math.pi, 15)):
        toy_balloon(plane, 0.74 * math.cos(a), 1.55 + 0.5 * math.sin(a), 0.15 if i % 2 else 0.18, PARTY[i % 5])
    for a, b in zip(steps(-0.62, 0.4, 6), steps(-0.4, 0.62, 6)):
        plane.poly([(a, 1.5), (b, 1.5), ((a + b) / 2, 1.26)], PARTY[round((a + 0.62) * 5) % 5])


def captain(p):
    x, z, stone = 0.72, -0.1, light(STONE, 0.35)
    p.round_shadow(x, z, 0.4)
    p.lathe(x, z, [(0.36, 0), (0.36, 0.1)], STONE)
    p.lathe(x, z, [(0.28, 0.1), (0.26, 0.62)], stone)
    p.lathe(x, z, [(0.33, 0.62), (0.33, 0.72)], STONE)
    cat = p.upright(x, 0.76, z)
    bronze_cat(cat)
    cat.poly([(-0.3, 0.6), (-0.17, 0.78), (0, 0.86), (0.17, 0.78), (0.3, 0.6), (0, 0.54)], "#4b3a7a", round=0.05)
    cat.line([(-0.27, 0.61), (0, 0.57), (0.27, 0.61)], BRASS, 0.03, smooth=True)
    cat.disc(0, 0.7, 0.05, PAPER)
    cat.line([(0.16, 0.2), (0.42, 0.62)], "#dfe6ee", 0.045)
    cat.line([(0.12, 0.28), (0.24, 0.2)], BRASS, 0.04)


def gate_arch(p, style):
    leaf = (MUSTARD, LEAF, "#2f7350")[style - 1]
    plane = gate_posts(p, PAPER)
    for i, a in enumerate(steps(0, math.pi, 17)):
        plane.disc(0.74 * math.cos(a), 1.55 + 0.5 * math.sin(a), 0.15, leaf if i % 2 else light(leaf, 0.2))
    for i, a in enumerate(steps(0.15, math.pi - 0.15, 8)):
        u, v, colour = 0.74 * math.cos(a), 1.55 + 0.5 * math.sin(a), LIGHTS[style][i % 3]
        if style == 2:
            blossom(plane, u, v + 0.03, 0.1, (ROSE, PAPER, HONEY)[i % 3])
        else:
            plane.disc(u, v, 0.06, colour)
        if style == 3 or (style == 2 and i % 2):
            lantern(p, u, v - 0.2, -0.02, LIGHTS[2][i % 3], 0.09)
    for x in (0.72, -0.72) if style == 1 else ():
        pumpkin(p, x, 0, -0.25, 0.18)


# What else may stand in a festive slot. Albums give what is of the post, and each event has pieces of its own: when it
# begins, it takes back what it gives.
MORE = {"festive_figure": {"post": globe, "honey": hive, "mail": parcels, "candles": candles, "cake": cake,
                           "party": balloons_from_a_box},
        "festive_wreath": {"post": portrait, "mail": wreath_of_letters, "candles": wreath_with_candles, "party": wreath_of_balloons},
        "festive_gate": {"mail": gate_of_the_post, "captain": captain, "party": gate_of_balloons}}


def ground(p):
    for grown, colour in ((0.18, dark(PINE, 0.12)), (0, light(PINE, 0.4))):
        p.flat().rect(-2.4 - grown, 2.4 + grown, -2.1 - grown, 2.1 + grown, colour, round=1.3, edge=False)
    for _ in range(40):
        blotch(p, p.flat(), p.random.uniform(-2, 2), p.random.uniform(-1.7, 1.7), 0.09, 0.07, STONE, round=0.05, edge=False)


def square(p):
    for radius, colour in ((1.3, dark(STONE, 0.15)), (1.18, light(STONE, 0.3))):
        p.flat().disc(0, 0, radius, colour, edge=False)
    for radius in (0.4, 0.8):
        for a, b in around(round(radius * 14), radius):
            blotch(p, p.flat(), a, b, 0.2, 0.18, STONE, round=0.06, edge=dark(STONE, 0.2))


# The pieces of the fair

def stall(p, put=None):
    p.shadow(-0.7, 0.7, -0.35, 0.35)
    for x in (0.64, -0.64):
        p.box(x - 0.04, x + 0.04, 0, 1.5, 0.24, 0.32, WALNUT)
    p.box(-0.68, 0.68, 0, 0.6, -0.3, 0.1, OAK)
    for x, colour in zip(steps(0.5, -0.5, 5), (RED, HONEY, TEAL, ROSE, MUSTARD)):
        put(x, colour) if put else p.ball(x, 0.7, -0.1, 0.09, colour)
    cloth = p.front(-0.34)
    for i, (a, b) in enumerate(zip(steps(-0.76, 0.6, 8), steps(-0.57, 0.76, 8))):
        colour = PAPER if i % 2 else RED
        p.face([(a, 1.75, 0.34), (b, 1.75, 0.34), (b, 1.42, -0.34), (a, 1.42, -0.34)], colour)
        cloth.poly([(a, 1.42), (b, 1.42), (b, 1.28), ((a + b) / 2, 1.2), (a, 1.28)], dark(colour, 0.08), round=0.02)


def carousel(p):
    p.round_shadow(0, 0, 0.8)
    p.lathe(0, 0, [(0.8, 0), (0.78, 0.14)], TEAL, top=CREAM)
    p.lathe(0, 0, [(0.14, 0.14), (0.14, 1.4)], MUSTARD)
    for (a, b), colour in zip(sorted(around(6, 0.58, 0.3), key=lambda at: -at[0] - at[1]), (RED, PAPER, BLUE, HONEY, ROSE, PAPER)):
        p.rod([(a, 0.14, b), (a, 1.4, b)], BRASS, 0.02)
        horse = p.upright(a, 0.55, b)
        horse.poly([(-0.18, 0.02), (-0.16, 0.14), (0.06, 0.13), (0.14, 0.3), (0.24, 0.22), (0.15, 0), (0.17, -0.16), (0.08, -0.02),
                    (-0.1, -0.02), (-0.16, -0.16)], colour, round=0.03)
    p.lathe(0, 0, [(0.86, 1.4), (0.86, 1.52), (0.05, 2.0)], RED)
    p.ball(0, 2.05, 0, 0.07, BRASS)


def picnic(p):
    p.shadow(-0.6, 0.6, -0.45, 0.45)
    p.flat(0.02).rect(-0.6, 0.6, -0.45, 0.45, RED, round=0.06)
    for x in steps(-0.5, 0.5, 6):
        p.flat(0.02).line([(x, -0.45), (x, 0.45)], PAPER, 0.03)
    p.cushion(-0.25, 0.15, 0.02, 0.28, -0.05, 0.25, SACKING, 0.05)
    p.ball(0.35, 0.09, -0.1, 0.08, RED)
    jar(p, -0.4, 0.02, -0.2)
    cup(p, 0.1, 0.02, -0.28)


def balloon(p):
    p.round_shadow(0, 0, 0.3)
    for x in (-0.16, 0.16):
        p.rod([(x, 0.3, 0), (x * 2, 1.0, 0)], WALNUT, 0.015)
    p.lathe(0, 0, [(0.19, 0.02), (0.24, 0.32)], SACKING, top=WALNUT)
    plane = p.upright(0, 1.75, 0)
    plane.poly([(-0.2, -0.95), (-0.78, -0.1), (-0.6, 0.62), (0, 0.88), (0.6, 0.62), (0.78, -0.1), (0.2, -0.95)], RED, round=0.3)
    for u, colour in ((0.48, CREAM), (0.2, TEAL)):
        plane.poly([(-u * 0.25, -0.9), (-u, -0.05), (-u * 0.7, 0.7), (u * 0.7, 0.7), (u, -0.05), (u * 0.25, -0.9)], colour, round=0.2, edge=False)
    envelope(plane, 0, 0.1, 0.2)


def bower(style):
    return lambda p: gate_arch(p, style)


def figure(style):
    return lambda p: by_window(p, style)


def table(style):
    def draw(p):
        p.round_shadow(0, 0, 0.4)
        p.lathe(0, 0, [(0.08, 0), (0.06, 0.42)], WALNUT)
        p.lathe(0, 0, [(0.4, 0.42), (0.4, 0.47)], LIGHTS[style][0], top=CREAM)
        if style == 1:
            pumpkin(p, 0.05, 0.47, 0.05, 0.13)
        else:
            teapot(p, 0.05, 0.47, 0.05, LIGHTS[style][1])
        cup(p, -0.2, 0.47, -0.1)
    return draw


# Each piece: its name, place and picture. The last crowns the theme.
THEMES = {
    "fair": [Thing("picnic", "piece", (-1.3, -0.9), picnic, height=0.2), Thing("stall", "piece", (1.5, -0.7), stall, height=0.8),
             Thing("carousel", "piece", (-0.8, 1.0), carousel, height=1), Thing("balloon", "piece", (1.1, 1.2), balloon, height=1.2)],
    "square_harvest": [Thing("harvest_table", "piece", (-0.5, -0.4), table(1)), Thing("harvest_figure", "piece", (0.6, -0.3), figure(1)),
                       Thing("harvest_bower", "piece", (0.2, 0.6), bower(1))],
    "square_lanterns": [Thing("lantern_table", "piece", (-0.5, -0.4), table(2)), Thing("lantern_figure", "piece", (0.6, -0.3), figure(2)),
                        Thing("lantern_bower", "piece", (0.2, 0.6), bower(2))],
}

def map_stand(p):
    """Upright, for a map that hangs on a wall in the house."""
    for z in (-0.62, 0.56):
        p.box(0, 0.06, 0, 2.1, z, z + 0.06, WALNUT)
    p.box(0, 0.04, 0.7, 2.0, -0.58, 0.58, OAK)


# What the albums of cards give stands on the square, each room's things in one style. Where they stand there:
DISPLAYS = {
    "hall": {"hall_rug": (0, 0), "hall_sofa": (-0.2, 1.1), "hall_counter": (0.2, -1.1)},
    "kitchen": {"kitchen_stove": (1.0, 0.4), "kitchen_dresser": (-0.6, 1.2), "kitchen_table": (-0.4, -0.6)},
    "sorting_room": {"sorting_room_map": (0.7, 0.7), "sorting_room_armchair": (-0.6, 0.9), "sorting_room_desk": (-0.2, -0.7)},
    "backyard": {"backyard_fountain": (0.5, 0.5), "backyard_bench": (-0.9, 0.7), "backyard_flowerbed": (0.4, -1.0)},
}
MAP_STAND = Thing("map_stand", "piece", (0, 0), map_stand)

FAIR, SQUARE = (2.7, -8.5), (-8.5, 3.2)
TAPS = {"rotation": [90, 0, 0], "box_collider": {"size": [2.6, 2.6]}, "festival_square_tap_handler": {"zone": "FestSquareCenter"}}
ROOM = Room("fairground", middle=FAIR, laziness="Lazy", things=[
    Thing("ground", "fixed", FAIR, ground, ROAD),
    Thing("square", "fixed", SQUARE, square, ROAD),
], extra={"fair_theme": {"position": [FAIR[0], 0, FAIR[1]]}, "square_theme": {"position": [SQUARE[0], 0, SQUARE[1]]},
          "square_taps": {"position": [SQUARE[0], 0, SQUARE[1]]} | TAPS})
ZONES = [{"zone": "GeoSociety", "theme_visuals_root": "visual(Clone)/fairground/fair_theme"},
         {"zone": "FestSquareCenter", "theme_visuals_root": "visual(Clone)/fairground/square_theme"}]


def paving(p):
    for radius, colour in ((0.85, dark(STONE, 0.2)), (0.78, light(STONE, 0.2)), (0.5, STONE), (0.44, light(STONE, 0.2))):
        p.flat().disc(0, 0, radius, colour)


HALL = [Thing("festive_figure", "festive", (2.55, 5.55), by_window, height=0.7, art="BallroomNextToWindowLeft"),
        Thing("festive_wreath", "festive", (5.35, 2.92), wreath, turned=True, height=2.2, art="BallroomWall01")]
BACKYARD = [Thing("festive_gate", "festive", (-7.5, -5.5), gate_arch, turned=True, offset=6, height=1, art="GardenGate"),
            Thing("season_decor", "season", (-4.1, -6.1), paving, RUG, height=0.7)]


def is_free(x, z):
    return math.dist((x, z), FAIR) > 3 and math.dist((x, z), SQUARE) > 1.9
