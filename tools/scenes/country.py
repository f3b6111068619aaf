"""The old tree, the meadows and the railway."""
import cast
import cat as cats
from iso import dark, light, mix
from props import MUSTARD, ROSE
from stage import Stage

BARK = "#a06a42"


def branch(s, x0, y0, x1, y1, width):
    """From the trunk to where a leaf lies."""
    for colour, more in ((dark(BARK, 0.5), 8), (BARK, 0)):
        path = f"M{x0} {y0 - width}Q{(x0 + x1) / 2:.0f} {y0 - 2:.0f} {x1} {y1}Q{(x0 + x1) / 2:.0f} {y0 + width * 1.1:.0f} {x0} {y0 + width * 1.6:.0f}Z"
        s.fill(path, colour, colour, more or 1)
    s.line(f"M{x0} {y0 - width * .5:.0f}Q{(x0 + x1) / 2:.0f} {y0 + 1:.0f} {x1 - (x1 - x0) * .15:.0f} {y1}", light(BARK, 0.3), 4, 0.7)


def hive(s, x, y, size, colour):
    ink = dark(colour, 0.55)
    s.fill(f"M{x - size * .5:.0f} {y}v{-size * .95:.0f}h{size:.0f}v{size * .95:.0f}Z", ("across", dark(colour, 0.08), light(colour, 0.2)), ink, 3)
    s.line(f"M{x - size * .5:.0f} {y - size * .34:.0f}h{size:.0f}m{-size:.0f} {-size * .3:.0f}h{size:.0f}", ink, 2.5)
    s.fill(f"M{x - size * .66:.0f} {y - size * .92:.0f}L{x} {y - size * 1.4:.0f}L{x + size * .66:.0f} {y - size * .92:.0f}Z", "#fbeccb", ink, 3)
    s.disc(x, y - size * .16, size * .1, "#43231a")


def tree():
    """Its branches end where the nestling's leaves lie: from the middle of the foot, right and up."""
    s = Stage("tree", 1760, 1900)
    s.sky(1900, "#4fa9e2", "#7cc4ea", "#a9dcec", "#cfeadd", "#ffedc2", "#ffd9a6")
    s.glow(1330, 330, 260, "#fff2b4", 0.75)
    s.disc(1330, 330, 60, "#fff6c8")
    for x, y, size in ((380, 250, 96), (1480, 560, 88), (330, 880, 80), (1450, 1080, 92), (360, 1290, 64), (1310, 1330, 54)):
        s.cloud(x, y, size, "#fffaf2", "#f4dccb", 0.92)
    for x, y in ((1290, 760), (1350, 735), (1400, 780), (420, 620), (470, 590)):
        s.line(f"M{x - 22} {y - 8}q12 -10 22 8q8 -18 22 -10", "#5a6f8c", 5)
    # the country below
    s.hill([(0, 1520), (260, 1470), (560, 1530), (900, 1490), (1240, 1540), (1500, 1480), (1760, 1520)], "#a8cbb0", "#c3dca8")
    s.hill([(0, 1570), (340, 1590), (700, 1550), (1080, 1590), (1420, 1540), (1760, 1580)], "#a5cf7c", "#bcd97e", rim="#eef3b4")
    air = ("#ffe6b8", 0.25)
    s.house(1340, 1592, 150, 84, "#f7e0b4", "#b9584c", lit="#ffe38c", air=air)
    s.house(1430, 1598, 92, 60, "#f3cdb0", "#b9584c", lit="#ffe38c", air=air)
    s.smoke(1390, 1450, 16, "#fffaf0", 0.6)
    s.grove(1490, 1760, 1600, 34, mix("#6fa64c", *air))
    s.grove(-10, 320, 1600, 36, mix("#6fa64c", *air))
    # the tree
    s.leaves(880, 150, 560, 190, "#5da23e", clumps=14)
    marks = ((1030, 1580), (730, 1460), (1040, 1340), (570, 1196), (1030, 1090), (730, 980), (1040, 865), (560, 726), (1030, 625), (730, 525), (1020, 430))
    for x, y in marks:
        side = 1 if x > 880 else -1
        far = abs(x - 880) > 200
        if not far:
            s.leaves(x + side * 236, y - 10, 132, 78, mix("#86bf55", "#5da23e", (1900 - y) / 1700))
        else:
            s.leaves(x + side * 40, y + 20, 150, 84, mix("#86bf55", "#5da23e", (1900 - y) / 1700))
        branch(s, 880 + side * 40, y + 84, x + side * (40 if far else 190), y + (46 if far else 30), 17 if far else 14)
    s.fill("M690 1792Q792 1740 806 1600Q826 1200 820 800Q818 480 850 250H912Q944 480 940 800Q934 1200 956 1600Q972 1740 1078 1792Q980 1770 930 1812Q880 1770 826 1812Q780 1776 690 1792Z",
           ("across", "#7c4c30", "#a9714a", "#c08a5c", "#9c6540", "#7a4a2e"), "#4f2d1c", 7)
    bark = "".join(f"M{838 + (i * 37) % 84} {300 + i * 47}q{8 if i % 2 else -8} 26 0 {44 + i % 3 * 14}" for i in range(30))
    s.line(bark, "#6a3f28", 5, 0.75)
    s.disc(882, 1250, 34, "#3c2218", "#c08a5c", 9, flat=1.3)
    s.place('<path d="M-20 26V-4Q-22 -24 -14 -30L-8 -22H8L14 -30Q22 -24 20 -4V26Z" fill="#b98a5c" stroke="#4f2d1c" stroke-width="3"/><path d="M-8 -8h.1M8 -8h.1" fill="none" stroke="#fff2b0" stroke-width="15"/>'
            '<path d="M-8 -8h.1M8 -8h.1" fill="none" stroke="#2a1a14" stroke-width="7"/><path d="M-3 0L3 0L0 7Z" fill="#f5a52c"/>', 882, 1262, 1.1)
    s.place('<path d="M-26 0Q-62 -10 -52 -46Q-44 -70 -22 -62Q-40 -50 -30 -34Q-20 -22 -14 -14Z" fill="#d9793a" stroke="#6a3418" stroke-width="4"/><path d="M-24 0Q-24 -34 0 -36Q18 -30 16 0Z" fill="#e58a46" stroke="#6a3418" stroke-width="4"/>'
            '<path d="M-4 -44a18 17 0 1 1 28 8Q14 -30 4 -32Z" fill="#e58a46" stroke="#6a3418" stroke-width="4"/><path d="M0 -56l-2 -14l10 8Z" fill="#e58a46" stroke="#6a3418" stroke-width="3"/>'
            '<path d="M14 -47h.1" fill="none" stroke="#2a1a14" stroke-width="6"/><path d="M10 -18q8 -10 16 0q-8 12 -16 0Z" fill="#a5632f" stroke="#5a3018" stroke-width="3"/>', 1196, 1616, 1)
    # those who look up
    s.hill([(0, 1766), (300, 1742), (700, 1790), (900, 1800), (1200, 1778), (1500, 1742), (1760, 1764)], "#93c957", "#5c9a38", rim="#d9ee96", edge="#4c7d30")
    for x, colour in ((330, ROSE), (404, MUSTARD), (478, "#8fb3dd")):
        hive(s, x, 1782 + (x - 330) * .05, 58, colour)
    s.place(cast.beekeeper("point_up"), 600, 1826, 0.46)
    s.place(cast.marta("wave", skull=12), 1090, 1832, 0.44, flip=True)
    s.place(cast.cat("look_up", cats.GINGER), 1180, 1846, 0.2, flip=True)
    s.tufts(90, 0, 1760, 1800, 1890, "#3f7a2a", 15)
    s.flowers(46, 0, 1760, 1812, 1888, ["#ffffff", "#ff9ec4", "#ffd34d", "#b488e0"], 11)
    return s


RAILS = ((0, 460), (170, 435), (366, 380), (562, 367), (758, 405), (954, 466), (1150, 503), (1346, 489), (1542, 434), (1738, 379), (1934, 367), (2130, 406), (2326, 467), (2522, 504), (2700, 490))


def cow(s, x, y, size, flip=False):
    s.place('<path d="M-30 -12v16M-20 -12v16M12 -12v16M22 -12v16" fill="none" stroke="#4a2f24" stroke-width="9"/><path d="M-38 -34Q-38 -44 -24 -44H18Q30 -44 30 -30Q30 -10 16 -10H-26Q-38 -10 -38 -22Z" fill="#fffaf0" stroke="#4a2f24" stroke-width="4"/>'
            '<path d="M-28 -44q4 18 18 14q10 -6 4 -14ZM6 -12q-4 -14 10 -16q10 4 8 16Z" fill="#7a4a34"/><path d="M24 -52h20q6 0 6 8l-4 16q-2 6 -10 6t-10 -6l-6 -14Z" fill="#fffaf0" stroke="#4a2f24" stroke-width="4"/>'
            '<path d="M30 -30h16l-2 6q-6 6 -12 0Z" fill="#ffb3a6" stroke="#4a2f24" stroke-width="2.5"/><path d="M32 -42h.1M43 -42h.1" fill="none" stroke="#2a1a14" stroke-width="5"/><path d="M-38 -34q-8 6 -6 18" fill="none" stroke="#4a2f24" stroke-width="4"/>', x, y, size, flip)


def windmill(s, x, y, size):
    ink = "#5a3a2c"
    s.fill(f"M{x - size * .2:.0f} {y}L{x - size * .12:.0f} {y - size * .8:.0f}h{size * .24:.0f}L{x + size * .2:.0f} {y}Z", ("across", "#fff4dc", "#e8c8a4"), ink, 3)
    s.fill(f"M{x - size * .16:.0f} {y - size * .78:.0f}L{x} {y - size:.0f}L{x + size * .16:.0f} {y - size * .78:.0f}Z", "#c9604e", ink, 3)


def sails():
    """The windmill's, which turn."""
    s = Stage("sails", 120, 120)
    ink = "#5a3a2c"
    for a, b in ((0.94, 0.34), (-0.34, 0.94), (-0.94, -0.34), (0.34, -0.94)):
        s.line(f"M60 60l{a * 52:.0f} {b * 52:.0f}", ink, 4)
        s.fill(f"M{60 + a * 13:.0f} {60 + b * 13:.0f}L{60 + a * 52:.0f} {60 + b * 52:.0f}l{-b * 13:.0f} {a * 13:.0f}L{60 + a * 13 - b * 13:.0f} {60 + b * 13 + a * 13:.0f}Z", "#fff4dc", ink, 2)
    s.disc(60, 60, 5, ink)
    return s


def journey_sky():
    s = Stage("journey sky", 1334, 420)
    s.sky(420, "#5f8fd0", "#a8b8de", "#f4c4ac", "#ffe0a4", "#fff0c4")
    s.sun(1010, 206, 38, "#fff6cc", "#ffdf94")
    return s


def distance():
    """The farther it lies, the paler."""
    s = Stage("journey hills", 2000, 260)
    s.hill([(0, 120), (220, 60), (470, 120), (720, 44), (960, 118), (1240, 52), (1500, 116), (1760, 66), (2000, 118)], "#c4b8cc")
    s.hill([(0, 150), (260, 120), (560, 156), (860, 116), (1180, 158), (1480, 120), (1760, 152), (2000, 138)], "#c8c890", rim="#f0e8b4")
    for x in (300, 860, 1400):
        s.house(x, 140, 40, 26, "#f7dcb4", "#c9705a", lit="#ffe9a0", air=("#f0d8b4", 0.4))
        s.house(x + 38, 142, 34, 22, "#f3cdb0", "#c9705a", lit="#ffe9a0", air=("#f0d8b4", 0.4))
    return s


def journey():
    """The railway's country: the coast, the woods and the town's gardens."""
    s = Stage("journey", 2700, 750)
    s.hill([(0, 292), (260, 280), (540, 300), (860, 276), (1160, 300), (1500, 278), (1860, 300), (2200, 280), (2700, 296)], "#b7cf6c", rim="#e6eca0")
    # the bay
    s.fill("M0 300Q190 286 350 296T620 318Q560 350 400 346T160 372T0 366Z", "#7fc4d4", "#f4e2b0", 9)
    s.line("M60 318h50M180 312h40M300 322h60M120 344h46M420 326h40", "#e4f6f4", 4, 0.8)
    s.fill("M236 316l26 -36v32ZM266 312v-40l20 38ZM228 318h66l-12 12h-42Z", "#fffaf0", "#5a3a38", 3)
    # fields behind the rails
    for points, colour in (("M660 330Q800 300 980 326L930 380Q800 350 690 376Z", "#e8cf6a"), ("M2040 318Q2200 296 2380 322L2340 372Q2210 346 2080 366Z", "#e8cf6a"), ("M1430 322Q1560 306 1690 322L1660 360Q1560 340 1460 362Z", "#a4c45a")):
        s.fill(points, colour)
    s.line("M700 362Q800 334 930 366M720 348Q810 322 944 350M2090 356Q2210 332 2346 358M2100 342Q2220 318 2356 342", "#cfae4a", 4, 0.8)
    windmill(s, 848, 336, 96)
    s.grove(1010, 1420, 336, 36, "#6f9f4a", "#456a34")
    s.grove(1700, 1900, 330, 28, "#7fae52", "#4f7838")
    for i in range(7):
        s.house(2400 + i * 46, 336 + i % 2 * 5, 48, 32 + i * 5 % 9, ["#fff0d4", "#f7d3b4", "#ffe2a8"][i % 3], ["#c9604e", "#7f8fb0", "#b5584a"][i % 3], lit="#ffe9a0", chimney=i % 2 == 0)
    # the bank of the railway, and what lies before it
    s.hill([(x, y + 34) for x, y in RAILS], "#97c050", rim="#dcea94")
    s.line("M" + " ".join(f"{x} {y + 26}" for x, y in RAILS), "#cfae84", 26, 0.55)
    s.hill([(0, 560), (300, 536), (640, 520), (980, 570), (1300, 600), (1640, 560), (1980, 520), (2320, 580), (2700, 600)], "#7fae42", rim="#c4dc7c")
    s.hill([(0, 660), (340, 640), (760, 668), (1180, 690), (1600, 652), (2100, 676), (2700, 688)], "#689a38", rim="#a4cc64")
    s.fill("M1380 574Q1520 548 1680 566T1820 606Q1700 640 1540 630T1380 574Z", "#7fc4d4", "#4f8030", 5)
    s.line("M1450 584h60M1580 606h70M1660 578h50M1520 616h40", "#e4f6f4", 4, 0.8)
    s.line("M0 612H560" + "".join(f"M{x} 590v40" for x in range(20, 560, 60)), "#6a4430", 9)
    s.line("M0 612H560" + "".join(f"M{x} 590v40" for x in range(20, 560, 60)), "#d9a870", 5)
    for x, y, size, flip in ((690, 604, 0.9, False), (800, 628, 1.0, True), (2180, 610, 0.85, False), (2290, 632, 0.95, True)):
        cow(s, x, y, size, flip)
    for x, y in ((980, 646), (1070, 664), (1130, 640)):
        s.disc(x, y, 27, "#eac65a", "#9a7424", 3, flat=0.9)
        s.line(f"M{x - 14} {y}a14 12 0 1 0 14 -13a8 7 0 1 0 4 14", "#c49a34", 3)
    for x, y, size in ((60, 740, 92), (1270, 746, 84), (1960, 742, 88), (2600, 744, 100)):
        s.line(f"M{x} {y}v{-size * .7:.0f}", "#5f3a24", 20)
        s.line(f"M{x} {y}v{-size * .7:.0f}", "#a06a42", 12)
        s.leaves(x, y - size * 1.05, size * .72, size * .56, "#6cae42")
    s.tufts(80, 0, 2700, 600, 745, "#44742a", 13)
    s.flowers(60, 0, 2700, 650, 742, ["#ffffff", "#e5533f", "#ffd34d"], 10)
    return s


def sheep_land(name, width):
    """The sheep's way over the hills, towards the fold."""
    def draw():
        s = Stage(name, width, 470)
        s.sky(300, "#7aa8e0", "#bcd8ee", "#ffe9cc", "#ffd8b0")
        s.sun(width * 0.74, 176, 26, "#fff6cc", "#ffe2a0")
        def ridge(y, rise, step, shift=0):
            return [(x, y - (rise if i % 2 else 0)) for i, x in enumerate(range(-shift, width + step, step))]
        s.hill(ridge(250, 46, 260), "#b4c8d4")
        s.hill(ridge(276, 34, 310, 120), "#b8d294", rim="#e6eeb4")
        for x in range(180, width, 520):
            s.house(x, 268, 44, 28, "#f7e0b4", "#b9584c", lit="#ffe9a0", air=("#f0e4c4", 0.3))
            s.grove(x + 40, x + 190, 274, 15, "#93b872")
        s.hill(ridge(318, 26, 350, 60), "#9ccb58", rim="#dcee9c")
        for x in range(70, width, 430):
            s.line(f"M{x} 340v-50", "#5f3a24", 15)
            s.line(f"M{x} 340v-50", "#a06a42", 9)
            s.leaves(x, 272, 50, 40, "#6cae42", clumps=8)
        for x in range(250, width, 860):
            s.line(f"M{x} 336h150" + "".join(f"M{x + i * 30} 322v28" for i in range(6)), "#6a4430", 8)
            s.line(f"M{x} 336h150" + "".join(f"M{x + i * 30} 322v28" for i in range(6)), "#f0d8b0", 4.5)
        s.hill(ridge(392, 14, 420, 200), "#7fb445", rim="#c0e07c")
        s.tufts(width // 16, 0, width, 400, 464, "#4c8230", 11)
        s.flowers(width // 26, 0, width, 404, 462, ["#ffffff", "#ff9ec4", "#ffd34d", "#b488e0"], 8)
        return s
    return draw


def pieces(name, draw, across, down, width, height):
    """They lie over one another by two pixels."""
    return {f"{name}_{column + row * across + 1}": lambda left=column * width, top=row * height: draw().cut(left, top, width + 2 * (across > 1), height + 2 * (down > 1))
            for row in range(down) for column in range(across)}


PICTURES = {**pieces("minievents/nestling/tree", tree, 1, 4, 1760, 475), **pieces("minievents/train/coast", journey, 3, 1, 900, 750),
            "minievents/train/sky": journey_sky, "minievents/train/hills": distance, "minievents/train/sails": sails,
            **pieces("competitions/meadow", sheep_land("meadow", 2360), 2, 1, 1180, 470), "competitions/short_meadow": sheep_land("short meadow", 1010)}
