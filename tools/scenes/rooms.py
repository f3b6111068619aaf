"""Whole screens of the mini-events: a nursery, a worktable, a square in winter, a night sky, a window sill."""
from banners import window
from country import hive
from iso import around, dark, light, mix
from stage import Stage


def nursery():
    """The foundling sits on the left, and a list lies on the right."""
    s = Stage("nursery room")
    s.expanse(0, 540, ("#ffdcc0", "#ffe9cf", "#ffd9b4"))
    s.line("".join(f"M{x} 0V540" for x in range(30, 1334, 74)), "#fbcba8", 13, 0.5)
    for x in range(67, 1334, 148):
        for y in (60, 210, 360):
            s.line(f"M{x} {y}h.1M{x - 9} {y - 9}h.1M{x + 9} {y - 9}h.1", "#f4a890", 12, 0.6)
    # a window into the evening
    window(s, 112, 372, 170, 262, ("#31407e", "#6f68ac", "#e0a0a0"), "#fffaf0", "#e98aa0")
    s.disc(146, 206, 20, "#fff2b8")
    s.line("M60 190h.1M90 240h.1M128 262h.1M170 256h.1", "#fff6d8", 5)
    s.rect(14, 372, 196, 16, "#fffaf0", edge="#9a6a4c", pen=4)
    # the fireplace lights the room
    s.fill("M560 548V330H792V548Z", ("#e0a184", "#c47c62"), "#6a3428", 5)
    s.line("M560 372h60M640 372h74M732 372h60M586 412h34M732 412h34M560 452h50M746 452h46M586 492h28M738 492h34", "#a8604a", 4, 0.7)
    s.rect(536, 306, 280, 28, "#9a5c34", edge="#5a3018", pen=5)
    s.fill("M612 548V452a64 64 0 0 1 128 0V548Z", "#3c1c18", "#6a3428", 6)
    s.glow(676, 500, 210, "#ffb04a", 0.5)
    s.line("M626 546h100", "#6a3a20", 15)
    for x, colour, tall in ((566, "#5b8fcf", 40), (600, "#fff4dc", 30), (748, "#6fb04a", 34), (786, "#f7a825", 44)):
        s.fill(f"M{x - 13} 305v{-tall + 8}q0 -8 8 -8h10q8 0 8 8v{tall - 8}Z", colour, dark(colour, 0.5), 4)
    s.rect(640, 216, 74, 78, "#fff4dc", edge="#a8682c", pen=9)
    s.fill("M648 286l20 -32l14 16l10 -10l14 26Z", "#8fc95c")
    s.disc(692, 238, 8, "#ffd34d")
    # the floor, a rug and toys
    s.rect(0, 528, 1334, 20, "#fffaf0", edge="#b98a6a", pen=4)
    s.expanse(548, 750, ("#b06a44", "#c98658"))
    s.line("".join(f"M{x0} 550L{x1} 750" for x0, x1 in zip(range(-100, 1500, 120), range(-620, 2060, 200))), "#96562f", 4, 0.6)
    s.disc(330, 650, 330, "#d9607c", "#9a3a54", 5, flat=0.24)
    s.disc(330, 648, 280, "#f7b4c4", flat=0.23)
    s.disc(330, 646, 220, "#ee8fa8", flat=0.22)
    for x, y, colour in ((596, 690, "#3fa39b"), (648, 690, "#eab23e"), (622, 642, "#e5533f")):
        s.rect(x, y, 48, 46, (light(colour, 0.2), colour), edge=dark(colour, 0.5), pen=4)
        s.line(f"M{x + 24} {y + 14}v18M{x + 15} {y + 23}h18", light(colour, 0.6), 5)
    s.disc(738, 706, 28, "#5b8fcf", "#2c4a74", 4)
    s.line("M718 690q26 12 36 34M714 712q24 -2 50 -24", "#fff4dc", 5)
    s.line("M766 716q40 -30 64 6t60 -4", "#5b8fcf", 4)
    return s


def flames():
    """In the nursery's fireplace."""
    s = Stage("flames", 110, 112)
    s.fill("M9 110q-10 -40 16 -66q4 22 18 22q-2 -42 28 -62q-2 36 18 50q10 -8 10 -22q24 34 8 78Z", "#ff8f2e")
    s.fill("M27 110q-4 -28 16 -40q6 14 16 -10q20 22 18 50Z", "#ffe07a")
    return s


def snow():
    """It falls before the square; its foot goes on where its top ends."""
    s = Stage("snow", 1344, 756)
    for count, size, strength in ((70, 5, 0.7), (34, 8, 0.85), (12, 12, 0.9)):
        s.line("".join(f"M{s.random.uniform(8, 1336):.0f} {s.random.uniform(8, 748):.0f}h.1" for _ in range(count)), "#ffffff", size, strength)
    return s


def table():
    """A worktable by lamplight; the needlework lies in the middle."""
    s = Stage("table")
    s.rect(0, 0, 1334, 750, "#a36b43")
    for i in range(6):
        y = i * 126
        s.rect(0, y, 1334, 126, ("#a56c44", "#ad744a", "#9e663f")[i % 3])
        s.line("".join(f"M{s.random.uniform(-60, 1260):.0f} {y + s.random.uniform(14, 112):.0f}q60 {s.random.uniform(-8, 8):.0f} {s.random.uniform(110, 260):.0f} 0" for _ in range(9)), "#8a5634", 4, 0.5)
        s.line(f"M0 {y}H1334", "#6f4227", 6)
        s.line(f"M0 {y + 6}H1334", "#c08a5e", 3, 0.6)
    s.glow(667, 340, 620, "#ffdc9a", 0.42)
    def spool(x, y, colour, size=1.0):
        s.place(f'<path d="M-26 20h52M-26 -30h52" fill="none" stroke="#5a3018" stroke-width="20"/><path d="M-26 20h52M-26 -30h52" fill="none" stroke="#e8bd7c" stroke-width="13"/><path d="M-22 -22h44v34h-44Z" fill="{colour}" stroke="{dark(colour, 0.5)}" stroke-width="4"/>'
                f'<path d="M-20 -14h40M-20 -5h40M-20 4h40" fill="none" stroke="{dark(colour, 0.2)}" stroke-width="3"/>', x, y, size)
    spool(1106, 196, "#e5533f")
    spool(1172, 214, "#3fa39b", 0.9)
    spool(1136, 262, "#eab23e", 0.86)
    s.line("M1128 196q60 -50 96 6t70 30", "#e5533f", 4)
    s.place('<path d="M-8 -8L70 -70M-8 8L70 70" fill="none" stroke="#5a5e6c" stroke-width="19"/><path d="M-8 -8L70 -70M-8 8L70 70" fill="none" stroke="#dfe4ec" stroke-width="12"/><path d="M-20 -22a22 22 0 1 0 -42 12a22 22 0 1 0 42 -2ZM-20 22a22 22 0 1 0 -42 -12a22 22 0 1 0 42 2Z" fill="none" stroke="#7a2820" stroke-width="17"/>'
            '<path d="M-20 -22a22 22 0 1 0 -42 12a22 22 0 1 0 42 -2ZM-20 22a22 22 0 1 0 -42 -12a22 22 0 1 0 42 2Z" fill="none" stroke="#e5533f" stroke-width="10"/><path d="M-4 0h.1" fill="none" stroke="#5a5e6c" stroke-width="12"/>', 1210, 388, 0.9, turn=-64)
    for x, y, r, colour in ((60, 640, 24, "#5b8fcf"), (116, 676, 20, "#fff4dc"), (70, 700, 17, "#e98aa8")):
        s.disc(x, y, r, colour, dark(colour, 0.5), 4)
        s.line(f"M{x - r * .3:.0f} {y - r * .3:.0f}h.1M{x + r * .3:.0f} {y - r * .3:.0f}h.1M{x - r * .3:.0f} {y + r * .3:.0f}h.1M{x + r * .3:.0f} {y + r * .3:.0f}h.1", dark(colour, 0.5), r * 0.26)
    s.disc(1226, 652, 78, "#fffaf0", "#8a6a58", 5)
    s.disc(1226, 652, 50, "#fffaf0", "#b89a88", 4)
    s.disc(1226, 652, 41, "#9a5a2c")
    s.disc(1214, 640, 14, "#c98248", opacity=0.7)
    s.line("M1274 642q34 -2 32 20t-38 12", "#8a6a58", 16)
    s.line("M1274 642q34 -2 32 20t-38 12", "#fffaf0", 9)
    s.line("M1216 602q-14 -20 2 -36t-2 -32M1240 606q-12 -18 2 -32t-2 -28", "#ffffff", 8, 0.35)
    s.place('<path d="M-46 0Q-46 -40 0 -40Q46 -40 46 0Q46 26 0 26Q-46 26 -46 0Z" fill="#e5533f" stroke="#7a2820" stroke-width="5"/><path d="M-34 -14L-52 -44M-10 -20L-16 -54M16 -18L24 -50" fill="none" stroke="#5a5e6c" stroke-width="4"/>'
            '<path d="M-52 -44h.1M-16 -54h.1M24 -50h.1" fill="none" stroke="#ffd34d" stroke-width="14"/><path d="M-40 4Q0 20 40 4" fill="none" stroke="#f58a74" stroke-width="5"/>', 64, 200, 0.86)
    return s


def winter_square():
    """The square before the calendar's gifts."""
    s = Stage("winter square")
    s.expanse(0, 520, ("#1f3a78", "#3c5ca0", "#7f8fc8", "#e8b8c4"))
    s.stars(70, 330)
    s.disc(1080, 110, 34, "#fff6d4")
    s.hill([(0, 470), (260, 420), (560, 474), (860, 416), (1334, 470)], "#8fa4d4")
    walls, roofs = ["#f2cfa8", "#e8b8a4", "#d8d0e0", "#f0d8a8"], ["#f4f8ff", "#e8f0fc"]
    for i in range(11):
        x = 40 + i * 126
        s.house(x, 560, 118, 74 + i * 13 % 26, walls[i % 4], roofs[i % 2], lit="#ffd76a" if i % 3 != 1 else "#ffe9a8", air=("#5a6cb0", 0.3), chimney=i % 2 == 0)
    for x in (166, 670, 1174):
        s.smoke(x + 30, 420, 16, "#e4e4f4", 0.4)
    s.garland(0, 392, 440, 372, 30, ["#ffd34d", "#ff8a6a", "#8fe0c4"], "lanterns", 26, glow="#ffe08a")
    s.garland(440, 372, 900, 372, 30, ["#ff8a6a", "#8fe0c4", "#ffd34d"], "lanterns", 26, glow="#ffe08a")
    s.garland(900, 372, 1334, 392, 30, ["#8fe0c4", "#ffd34d", "#ff8a6a"], "lanterns", 26, glow="#ffe08a")
    s.hill([(0, 566), (300, 548), (700, 560), (1040, 546), (1334, 564)], "#e4eefa", edge="#a8bede")
    s.hill([(0, 640), (360, 622), (800, 646), (1334, 618)], "#ffffff")
    for x, y, size in ((1250, 690, 230), (1130, 650, 130), (30, 600, 120)):
        s.line(f"M{x} {y}v{-size * .2:.0f}", "#6a4430", size * 0.09)
        for i, w in enumerate((0.42, 0.34, 0.25)):
            foot = y - size * (0.12 + i * 0.26)
            s.fill(f"M{x - w * size:.0f} {foot:.0f}Q{x - w * size * .3:.0f} {foot - size * .12:.0f} {x} {foot - size * .42:.0f}Q{x + w * size * .3:.0f} {foot - size * .12:.0f} {x + w * size:.0f} {foot:.0f}Q{x} {foot + size * .07:.0f} {x - w * size:.0f} {foot:.0f}Z", "#3a7a68", "#204840", 4)
            s.line(f"M{x - w * size * .6:.0f} {foot - size * .06:.0f}Q{x - w * size * .2:.0f} {foot - size * .2:.0f} {x} {foot - size * .36:.0f}", "#ffffff", size * 0.045, 0.9)
        s.line("".join(f"M{x + a * size * .3:.0f} {y - size * b:.0f}h.1" for a, b in ((-0.7, 0.2), (0.1, 0.22), (0.8, 0.18), (-0.4, 0.46), (0.5, 0.44), (0, 0.7))), "#ffd34d", size * 0.065)
    return s


def starry():
    """The sky over the hills, from which the horoscope is read."""
    s = Stage("starry")
    s.expanse(0, 750, ("#1b1f52", "#2c2c74", "#4c4296", "#8a5cb0", "#d08aae"))
    s.fill("M-40 260Q300 60 700 190T1374 60V230Q1000 330 700 330T-40 420Z", "#6a5cc0", opacity=0.22)
    s.fill("M-40 300Q300 130 700 240T1374 110V180Q1000 280 700 290T-40 380Z", "#a08ae0", opacity=0.2)
    s.stars(150, 600)
    s.line("".join(f"M{s.random.uniform(0, 1334):.0f} {s.random.uniform(0, 500):.0f}h.1" for _ in range(26)), "#fff2b8", 6)
    for points in (((90, 150), (140, 110), (200, 134), (232, 84), (296, 100)), ((60, 330), (110, 372), (90, 430), (150, 462)), ((1120, 560), (1180, 520), (1240, 548), (1290, 500)), ((980, 90), (1030, 140), (1092, 120))):
        s.line("M" + " ".join(f"{x} {y}" for x, y in points), "#b8b0f0", 2.5, 0.6)
        s.line("".join(f"M{x} {y}h.1" for x, y in points), "#fff6cc", 10)
    s.line("M420 60l-60 38M1290 250l-54 34", "#fff6d8", 4, 0.7)
    s.hill([(0, 660), (240, 600), (520, 668), (860, 610), (1334, 664)], "#3c3a7c")
    s.hill([(0, 700), (300, 680), (640, 710), (1000, 678), (1334, 702)], "#2c2e64")
    ink = "#1b1c44"
    s.fill("M96 690V600h84v90Z", "#5a58a0", ink, 4)
    s.fill("M84 602a54 50 0 0 1 108 0Z", "#7a78c4", ink, 4)
    s.fill("M140 566L190 522l14 16L156 582Z", "#ffcf6a", ink, 4)
    s.glow(138, 652, 40, "#ffd87a", 0.6)
    s.fill("M126 690v-36a12 12 0 0 1 24 0v36Z", "#ffd87a", ink, 3)
    s.house(966, 690, 92, 58, "#5a58a0", "#7a5a94", lit="#ffd87a")
    return s


def sill():
    """The garden behind the pots."""
    s = Stage("sill", 980, 232)
    s.sky(170, "#7cc6ec", "#d8f0ee", "#fff3cc")
    for x, y, size in ((120, 44, 34), (430, 36, 28), (640, 54, 36), (880, 40, 30)):
        s.cloud(x, y, size)
    s.hill([(0, 136), (200, 112), (460, 138), (720, 110), (980, 136)], "#b4d69a", "#9ccc74")
    s.house(226, 150, 66, 42, "#f7e0b4", "#b9584c", air=("#e4f0d8", 0.15))
    s.grove(270, 420, 152, 17, "#86b85e")
    s.grove(700, 860, 148, 17, "#86b85e")
    s.hill([(0, 160), (300, 150), (640, 162), (980, 150)], "#a4d468", "#6fa844")
    for x, colour in ((470, "#ee9a9a"), (516, "#eab23e"), (562, "#8fb3dd")):
        hive(s, x, 192, 34, colour)
    s.flowers(60, 0, 980, 176, 226, ["#ffffff", "#ff9ec4", "#ffd34d", "#e5533f"], 8)
    for x in (4, 330, 652, 976):
        s.line(f"M{x} 0V232", "#b08a62", 17)
        s.line(f"M{x} 0V232", "#fffaf0", 11)
    s.line("M0 4H980", "#b08a62", 17)
    s.line("M0 4H980", "#fffaf0", 11)
    for x in (6, 332, 654):
        s.fill(f"M{x + 4} 10h70q-4 44 -70 74Z", "#ee8fa8", "#a8506c", 3)
        s.fill(f"M{x + 314} 10h-70q4 44 70 74Z", "#ee8fa8", "#a8506c", 3)
    return s


def far_bank():
    """Behind the boats of a film."""
    s = Stage("far bank", 900, 150)
    s.hill([(0, 70), (180, 36), (420, 74), (660, 30), (900, 68)], "#b4d2ac")
    s.house(236, 84, 56, 34, "#f3d9ae", "#b8584a", lit="#ffe08a", air=("#e4efd4", 0.15))
    s.house(288, 88, 44, 28, "#f2c9a4", "#7f8fb0", lit="#ffe08a", air=("#e4efd4", 0.15))
    s.hill([(0, 92), (260, 80), (560, 96), (900, 78)], "#97cb62", rim="#d6ec98", edge="#5c8a3a")
    s.grove(30, 190, 98, 19, "#74ad4a", "#4a7a34")
    s.grove(560, 800, 100, 20, "#74ad4a", "#4a7a34")
    s.flowers(40, 0, 900, 102, 142, ["#ffffff", "#ff9ec4", "#ffd34d"], 6)
    return s


def level_garden():
    """Behind the board: calm in the middle, and pale, so that the pieces stand out."""
    s = Stage("level garden", 1750, 1000)
    air = ("#e2f0d8", 0.4)
    def far(colour, share=0.4):
        return mix(colour, air[0], share)
    s.expanse(0, 560, ("#b4dfee", "#d3ecea", "#f3f1d6"))
    s.glow(1280, 250, 250, "#fff6cc", 0.8)
    for x, y, size in ((330, 210, 74), (700, 160, 52), (1230, 220, 80), (1540, 170, 58)):
        s.cloud(x, y, size, "#fbfdf6", "#dcebe8", 0.85)
    s.hill([(0, 520), (330, 446), (700, 516), (1060, 452), (1420, 512), (1750, 462)], "#c8e0cc", "#d4e6c4")
    s.hill([(0, 570), (420, 520), (860, 566), (1300, 518), (1750, 572)], "#c6dfa8", "#cfe4ac", rim="#eaf4cc")
    for x, width, height in ((1420, 130, 78), (1330, 84, 56), (1508, 84, 56)):
        s.house(x, 574, width, height, "#f7e4c4", "#d9958a", lit="#fff2c0", air=(air[0], 0.2))
    s.smoke(1462, 440, 15, "#ffffff", 0.6)
    s.grove(0, 330, 584, 34, far("#7fb45a"))
    s.grove(560, 860, 568, 22, far("#7fb45a", 0.5))
    s.grove(1580, 1760, 584, 36, far("#7fb45a"))
    s.hill([(0, 604), (500, 580), (1100, 588), (1750, 606)], "#b9dc90", "#a4cf80", rim="#dcefb4")
    for x, size in ((262, 118), (1512, 126)):
        s.line(f"M{x} 690v{-size}", far("#6a4630", 0.3), 32)
        s.line(f"M{x} 690v{-size}", far("#b07a50", 0.3), 22)
        s.leaves(x, 690 - size * 1.45, size * .86, size * .72, far("#6cae42", 0.3))
        s.line("".join(f"M{x + a * size * .6:.0f} {690 - size * 1.4 + b * size * .45:.0f}h.1" for a, b in around(6, 0.9)), far("#e5533f", 0.2), 15)
    posts = "".join(f"M{x} 742V694l11 -14l11 14V742Z" for x in range(6, 1750, 36))
    s.line("M0 706H1750M0 728H1750", "#cdbf9c", 11)
    s.line("M0 706H1750M0 728H1750", "#fbf6e6", 6)
    s.fill(posts, "#fdf9ec", "#cdbf9c", 3)
    s.hill([(0, 748), (600, 740), (1200, 742), (1750, 750)], "#aed584", "#8fc26a")
    s.tufts(60, 0, 1750, 770, 980, "#86b860", 15)
    for x0, x1 in ((0, 560), (1190, 1750)):
        s.flowers(46, x0, x1, 764, 970, ["#fffdf6", "#f7a8c0", "#f7d36a", "#c4a4e4"], 12)
    s.flowers(16, 560, 1190, 780, 970, ["#fffdf6", "#f7d36a"], 9)
    return s


def level_room():
    """The sorting room by day, behind the hard levels and whoever tries on a dress."""
    s = Stage("level room", 1750, 1000)
    s.expanse(0, 660, ("#e6c6ae", "#eed2ba"))
    s.line("".join(f"M{x} 0V650" for x in range(44, 1750, 88)), "#dfbba2", 34, 0.75)
    for x in (330, 1420):
        window(s, x, 470, 210, 330, ("#b8e0ee", "#dcefdc", "#c4dea0"), "#fbf3e2", "#d99a94")
        s.grove(x - 96, x + 60, 462, 22, "#b4d49a")
        s.line(f"M{x} 470v-330M{x - 105} 322h210", "#fbf3e2", 8)
        s.rect(x - 132, 468, 264, 20, "#fbf3e2", edge="#b58f74", pen=4)
        for pot, bloom in ((-70, "#e98a8a"), (66, "#f2c860")):
            s.leaves(x + pot, 432, 30, 24, "#a4c88a", clumps=7)
            s.flowers(5, x + pot - 18, x + pot + 18, 414, 440, [bloom], 10)
            s.fill(f"M{x + pot - 19} 442h38l-6 26h-26Z", "#d9a080", "#a87058", 4)
    # pigeonholes between the windows, faded by the light
    s.rect(640, 92, 470, 330, "#c99c7c", edge="#a87a5c", pen=8)
    for column in range(6):
        for row in range(4):
            x, y = 652 + column * 75, 104 + row * 78
            s.rect(x, y, 70, 72, "#b98a6a")
            if (column * 5 + row * 3) % 4:
                s.rect(x + 10, y + 72 - 26 - (column + row) % 3 * 9, 46, 26 + (column + row) % 3 * 9, ("#f3e6d0", "#e6dccb", "#efd9bc")[(column + row) % 3], edge="#c8ac8c", pen=3)
    s.rect(0, 596, 1750, 64, "#f3e3cc", edge="#c8a284", pen=4)
    s.line("M0 616H1750", "#dcc2a4", 5)
    s.expanse(660, 1000, ("#b98560", "#cc9a72"))
    s.line("".join(f"M{x0} 662L{x1} 1000" for x0, x1 in zip(range(-200, 2000, 120), range(-1000, 2900, 212))), "#a87550", 5, 0.6)
    s.disc(875, 860, 560, "#cf8f84", "#a86a60", 5, flat=0.2)
    s.disc(875, 858, 490, "#e6bdae", flat=0.19)
    s.disc(875, 856, 410, "#d9a296", flat=0.18)
    return s


PICTURES = {"backgrounds/garden": level_garden, "backgrounds/room": level_room, "event/hills": far_bank, "minievents/baby/room": nursery, "minievents/baby/flames": flames, "minievents/advent/snow": snow, "minievents/common/table": table, "minievents/advent/winter": winter_square, "minievents/horoscope/sky": starry, "event/window": sill}
