"""The old tree, the meadows and the railway."""
import cast
import cat as cats
from iso import dark, light, mix
from props import BRICK, MUSTARD, ROSE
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
    s.place(cast.marta("wave", skull=12), 1230, 1832, 0.44, flip=True)
    s.place(cast.cat("look_up", cats.GINGER), 1128, 1838, 0.2, flip=True)
    s.tufts(90, 0, 1760, 1800, 1890, "#3f7a2a", 15)
    s.flowers(46, 0, 1760, 1812, 1888, ["#ffffff", "#ff9ec4", "#ffd34d", "#b488e0"], 11)
    return s


PICTURES = {"minievents/nestling/tree": tree}
