"""What the seasons of the battle pass bring: it stands in the hall, and later behind the house."""
import festival
from iso import around, dark, light, steps
from plan import Thing
from props import *


def parcels(p):
    p.shadow(-0.55, 0.55, -0.35, 0.35)
    parcel(p, 0.26, 0, 0.08, 0.5, 0.46)
    parcel(p, 0.22, 0.46, 0.06, 0.32, 0.26, CREAM)
    parcel(p, -0.3, 0, -0.04, 0.44, 0.36, ROSE)


def signpost(p):
    p.round_shadow(0, 0, 0.25)
    tuft(p, 0.18, 0.05, 0.3, LEAF, 4)
    p.lathe(0, 0, [(0.06, 0), (0.05, 1.5)], WALNUT)
    for height, side, colour in ((1.3, 1, BLUE), (0.98, -1, RED)):
        board = p.upright(0, height, 0)
        board.poly([(-0.42 * side, 0.12), (0.4 * side, 0.12), (0.56 * side, 0), (0.4 * side, -0.12), (-0.42 * side, -0.12)], colour, round=0.02)
        if side > 0:
            envelope(board, 0, 0, 0.09)
        else:
            board.line([(-0.24, 0), (0.26, 0)], PAPER, 0.04)
    tuft(p, -0.15, -0.05, 0.25, LEAF, 4)


def wheel(p, x, z):
    plane = p.front(z)
    plane.disc(x, 0.24, 0.24, WALNUT)
    plane.disc(x, 0.24, 0.17, light(OAK, 0.2))
    for a, b in around(4, 0.16, 0.3):
        plane.line([(x - a, 0.24 - b), (x + a, 0.24 + b)], WALNUT, 0.03)
    plane.disc(x, 0.24, 0.05, BRASS)


def cart(p):
    p.shadow(-0.6, 0.6, -0.35, 0.35)
    p.rod([(-0.6, 0.42, 0.2), (-1.0, 0.6, 0.2)], WALNUT, 0.04)
    p.box(-0.6, 0.6, 0.28, 0.34, -0.3, 0.3, WALNUT)
    p.side(0.58).rect(-0.3, 0.3, 0.34, 0.62, BLUE)
    p.front(0.28).rect(-0.6, 0.6, 0.34, 0.62, dark(BLUE, 0.1))
    parcel(p, 0.3, 0.34, 0.1, 0.34, 0.4)
    parcel(p, -0.25, 0.34, 0.1, 0.4, 0.3, ROSE)
    parcel(p, 0.02, 0.34, -0.1, 0.3, 0.36, CREAM)
    p.front(-0.3).rect(-0.6, 0.6, 0.34, 0.62, BLUE)
    envelope(p.front(-0.3), 0, 0.48, 0.1)
    p.side(-0.6).rect(-0.3, 0.3, 0.34, 0.62, dark(BLUE, 0.2))
    for x in (0.36, -0.36):
        wheel(p, x, -0.34)
    p.rod([(-0.6, 0.42, -0.24), (-1.0, 0.6, -0.24), (-1.0, 0.6, 0.2)], WALNUT, 0.04)


def dovecote(p):
    p.round_shadow(0, 0, 0.35)
    p.lathe(0, 0, [(0.09, 0), (0.07, 0.8)], WALNUT)
    p.box(-0.36, 0.36, 0.78, 0.84, -0.36, 0.36, WALNUT)
    p.box(-0.3, 0.3, 0.84, 1.36, -0.3, 0.3, PAPER)
    for plane in (p.front(-0.3), p.side(-0.3)):
        for u in (-0.14, 0.14):
            plane.arch(u - 0.07, u + 0.07, 0.92, 1.14, dark(WALNUT, 0.4))
    for corners in ([(-0.42, 1.34, -0.42), (-0.42, 1.34, 0.42), (0, 1.8, 0)], [(-0.42, 1.34, -0.42), (0.42, 1.34, -0.42), (0, 1.8, 0)]):
        p.face(corners, RED if corners[1][2] < 0 else dark(RED, 0.15))
    p.ball(0, 1.82, 0, 0.05, BRASS)
    for x, y, z in ((0.2, 0.9, -0.4), (-0.42, 0.9, 0.1)):
        dove = p.upright(x, y, z)
        dove.oval(0, 0, 0.11, 0.075, PAPER)
        dove.disc(0.1, 0.09, 0.055, PAPER)
        dove.poly([(0.15, 0.1), (0.2, 0.08), (0.15, 0.07)], COPPER)
        dove.poly([(-0.08, 0.03), (-0.22, 0.02), (-0.1, -0.04)], dark(PAPER, 0.15))


def honey_stall(p):
    festival.stall(p, lambda x, _: jar(p, x, 0.6, -0.1))


def lanterns(p):
    p.shadow(-0.75, 0.75, -0.1, 0.1)
    for x in (0.72, -0.72):
        p.rod([(x, 0, 0), (x, 1.6, 0)], WALNUT, 0.06)
    rope = p.front(0)
    rope.line([(-0.72, 1.55), (-0.3, 1.3), (0.3, 1.3), (0.72, 1.55)], WALNUT, 0.02, smooth=True)
    for i, x in enumerate(steps(0.48, -0.48, 4)):
        festival.lantern(p, x, 1.12 + 0.3 * x * x, 0, festival.LIGHTS[2][i % 3], 0.15)


PROPS = [Thing("parcels", "piece", (0, 0), parcels), Thing("signpost", "piece", (0, 0), signpost), Thing("cart", "piece", (0, 0), cart), Thing("dovecote", "piece", (0, 0), dovecote),
         Thing("stall", "piece", (0, 0), honey_stall), Thing("lanterns", "piece", (0, 0), lanterns)]
