"""Where the events' windows say what is about to begin: wide pictures, with room for an emblem in the middle."""
import cast
from iso import around, dark, light
from stage import Stage

WIDTH, HEIGHT = 740, 250
FLAGS = ["#e5533f", "#ffd34d", "#5b8fcf", "#fffaf0", "#5fae4a"]


def banner(name):
    return Stage(name, WIDTH, HEIGHT)


def floor(s, top, wood, boards=9):
    s.rect(0, top, WIDTH, HEIGHT - top, (dark(wood, 0.12), wood))
    lines = "".join(f"M{WIDTH / 2 + (i - boards / 2) * 44:.0f} {top}L{WIDTH / 2 + (i - boards / 2) * 190:.0f} {HEIGHT}" for i in range(boards + 1))
    s.line(lines, dark(wood, 0.28), 2.5, 0.7)
    s.line(f"M0 {top}H{WIDTH}", dark(wood, 0.5), 4)


def window(s, x, y, width, height, view, frame="#fff4dc", curtain=None):
    """A tall one with a round top; the view is a colour or a gradient."""
    r, ink = width / 2, dark(frame, 0.5)
    shape = f"M{x - r:.0f} {y}v{-height + r:.0f}a{r:.0f} {r:.0f} 0 0 1 {width} 0v{height - r:.0f}Z"
    s.fill(shape, view, ink, 11)
    s.line(shape, frame, 6)
    s.line(f"M{x} {y}v{-height}M{x - r:.0f} {y - height * .45:.0f}h{width}", frame, 4)
    if curtain:
        for side in (-1, 1):
            s.fill(f"M{x + side * r * 1.5:.0f} {y - height - 10}Q{x + side * r * .2:.0f} {y - height * .7:.0f} {x + side * r * 1.05:.0f} {y - height * .3:.0f}L{x + side * r * 1.35:.0f} {y + 8}H{x + side * r * 1.75:.0f}L{x + side * r * 1.75:.0f} {y - height - 10}Z",
                   curtain, dark(curtain, 0.45), 3)


def chandelier(s, x, y, size):
    s.line(f"M{x} 0V{y}", "#8a5a1c", 4)
    s.glow(x, y + size * .1, size * 1.6, "#ffe9a0", 0.65)
    arms = "".join(f"M{x} {y}Q{x + a * size * .5:.0f} {y + size * .5:.0f} {x + a * size:.0f} {y + size * .1:.0f}" for a in (-1, -0.5, 0.5, 1))
    s.line(arms, "#8a5a1c", 7)
    s.line(arms, "#ffcf4a", 4)
    for a in (-1, -0.5, 0, 0.5, 1):
        s.line(f"M{x + a * size:.0f} {y + size * .06:.0f}v{-size * .16:.0f}", "#fff8e8", 6)
        s.disc(x + a * size, y - size * .2, size * .07, "#ffef9a", "#e8963a", 2, flat=1.5)


def ball():
    """The society's ball, by moonlight."""
    s = banner("ball")
    s.rect(0, 0, WIDTH, 176, ("#5a4a94", "#7d68b4"))
    s.line("".join(f"M{x} 0V176" for x in range(30, WIDTH, 46)), "#6c59a6", 8, 0.6)
    for x in (112, 262, 478, 628):
        window(s, x, 150, 74, 124, ("#26356e", "#5d6fb4", "#a38fc4"), "#ffe9c4", "#b03f6a")
        s.line(f"M{x - 18} 54h.1M{x + 14} 70h.1M{x + 20} 44h.1M{x - 8} 84h.1", "#fff6d0", 3.5)
    s.disc(484, 66, 12, "#fff3c0")
    floor(s, 176, "#c98a5a")
    s.disc(WIDTH / 2, 214, 190, ("glow", "#ffe9a0", 0.5), flat=0.22)
    chandelier(s, WIDTH / 2, 34, 62)
    s.place(cast.marta("offer", "moonlight"), 186, 238, 0.43)
    s.place(cast.neighbour("offer", "crop", "#4d3320", "#3d5a9e", trousers="#2f3a5e"), 546, 238, 0.43, flip=True)
    for x, coat, hair, skirt in ((54, "#d9556b", "#b5642c", True), (88, "#4a7a6a", "#3a2418", False), (652, "#e9a52f", "#6b4226", True), (688, "#8a5aa8", "#d8d4d0", False)):
        s.folk(x, 206, 62, coat, hair, arms="wave", skirt=skirt)
    return s


def salon():
    """High society takes its tea here."""
    s = banner("salon")
    s.rect(0, 0, WIDTH, 176, ("#b8503f", "#d4735a"))
    s.line("".join(f"M{x} {y}l9 12l-9 12l-9 -12Z" for x in range(24, WIDTH, 46) for y in (10, 68, 126)), "#c25e48", 4)
    s.rect(0, 150, WIDTH, 26, "#fbe3b8", edge="#9a5a34", pen=3)
    for x, y, w, h, colour, face in ((92, 82, 66, 84, "#5f8fa8", "#e4e0e6"), (236, 78, 56, 70, "#7a9a5a", "#6b4226"), (504, 78, 56, 70, "#8a6aa8", "#b5642c"), (650, 82, 66, 84, "#c98a4a", "#3a2418")):
        s.rect(x - w / 2, y - h / 2, w, h, colour, edge="#8a5a1c", pen=11)
        s.rect(x - w / 2, y - h / 2, w, h, "none", edge="#ffcf4a", pen=6)
        s.folk(x, y + h / 2 - 3, h * .8, light(colour, 0.4), face, arms="down")
    floor(s, 176, "#a8663c")
    s.disc(WIDTH / 2, 222, 250, "#d9a04a", "#8a5a1c", 4, flat=0.14)
    s.disc(WIDTH / 2, 220, 215, "#e8695a", flat=0.13)
    chandelier(s, WIDTH / 2, 22, 54)
    s.place(cast.marta("wave", "festive"), 172, 240, 0.44)
    s.place(cast.beekeeper("wave"), 566, 240, 0.43, flip=True)
    s.place(cast.cat("sit"), 656, 236, 0.17, flip=True)
    return s


def town(s, top, light_colour="#ffe9a0", air=("#ffe3b8", 0.12)):
    """The market square's houses in a row."""
    walls, roofs = ["#fff0d4", "#f7d3b4", "#ffe2a8", "#d8e6ea", "#f2c4bc"], ["#c9604e", "#7f8fb0", "#b5584a", "#d98a4c"]
    for i in range(9):
        s.house(20 + i * 88, top, 84, 54 + (i * 7) % 18, walls[i % 5], roofs[i % 4], lit=light_colour if i % 3 != 1 else None, air=air, chimney=i % 2 == 0)


def square():
    """The clubs meet on the market square."""
    s = banner("square")
    s.sky(170, "#6fbdea", "#c4e8f2", "#fff0cc")
    s.cloud(110, 42, 34)
    s.cloud(590, 34, 40)
    town(s, 168)
    s.rect(0, 166, WIDTH, 84, ("#e8cfa4", "#cfae7e"))
    s.line("".join(f"M{x} {y}h26" for y, shift in ((186, 0), (208, 20), (232, 6)) for x in range(shift, WIDTH, 58)), "#b99668", 4, 0.7)
    s.garland(0, 60, 250, 40, 22, FLAGS, size=18)
    s.garland(490, 40, 740, 60, 22, FLAGS, size=18)
    for x, coat, hair, skin, arms, skirt in ((30, "#5b8fcf", "#6b4226", "#f7c59f", "up", False), (268, "#5fae4a", "#3a2418", "#c98a56", "up", True), (470, "#e98aa8", "#b5642c", "#f7c59f", "wave", True), (712, "#f2a91c", "#3a2418", "#96603a", "up", False)):
        s.folk(x, 222, 70, coat, hair, skin, arms, skirt)
    s.place(cast.neighbour("lift", "cap", "#35589c", "#35589c", left=cast.flag("#5b8fcf")), 92, 240, 0.42)
    s.place(cast.marta("cheer"), 196, 238, 0.43)
    s.place(cast.neighbour("lift", "tails", "#2c1c14", "#e5533f", skin="#96603a", skirt=True, left=cast.flag("#e5533f")), 646, 240, 0.42, flip=True)
    s.place(cast.neighbour("cheer", "bun", "#b5642c", "#5fae4a", skirt=True), 548, 238, 0.42, flip=True)
    return s


def bakery():
    """Cupcakes come from this oven."""
    s = banner("bakery")
    s.rect(0, 0, WIDTH, 180, ("#ffe3c4", "#ffd0a8"))
    s.line("".join(f"M{x} 0V180" for x in range(20, WIDTH, 40)), "#f9c498", 10, 0.6)
    for x0 in (24, 500):
        for y in (58, 112):
            s.rect(x0, y, 216, 9, "#b9744a", edge="#6a3a22", pen=2.5)
            for i in range(6):
                colour = ["#e5533f", "#f7a825", "#6fb04a", "#5b8fcf", "#ee9a9a", "#fff4dc"][(i * 5 + y // 54) % 6]
                x, tall = x0 + 22 + i * 35, 22 + (i * 5 + y) % 12
                s.fill(f"M{x - 11} {y}v{-tall}q0 -4 4 -4h14q4 0 4 4v{tall}Z", colour, dark(colour, 0.5), 2.5)
                s.line(f"M{x - 9} {y - tall - 5}h18", "#8a5236", 5)
    window(s, 370, 96, 90, 84, ("#8fd0ee", "#fdf0c8"), "#fffaf0", "#e5533f")
    floor(s, 180, "#d99a62")
    s.fill("M556 216V132q0 -26 26 -26h82q26 0 26 26v84Z", ("#d97a5a", "#b5543e"), "#6a2c20", 4)
    s.glow(623, 174, 74, "#ffb43a", 0.7)
    s.fill("M584 206V164a39 39 0 0 1 78 0V206Z", "#4a241c", "#6a2c20", 4)
    s.fill("M594 206q-6 -22 8 -36q2 12 10 12q0 -22 14 -30q-2 20 10 24q6 -4 6 -12q14 18 8 42Z", "#ff9a2e")
    s.fill("M606 206q-2 -14 8 -20q4 8 10 -6q12 10 10 26Z", "#ffe27a")
    s.rect(40, 186, 210, 12, "#fff4dc", edge="#8a5a34", pen=3)
    s.rect(52, 198, 186, 52, ("#8fc3b0", "#6aa896"), edge="#3c6a5c", pen=3)
    tray = [cast.oval(6, -2, 56, 12, "#cfd4dc", 4), *[cast.moved(['<path d="M-12 2l4 18h16l4 -18Z" fill="#f7c06a" stroke="#9a5a28" stroke-width="3"/><path d="M-16 2Q-18 -12 -8 -14Q0 -24 8 -14Q18 -12 16 2Z" fill="#ff9ec4" stroke="#a8406a" stroke-width="3"/>'], x, -22) for x in (-24, 6, 36)]]
    s.place(cast.marta("offer", "overalls", left=tray), 122, 244, 0.47)
    s.place(cast.cat("look_up"), 496, 240, 0.2)
    return s


def hedge_garden():
    """The garden's paths, where beetles are counted."""
    s = banner("walk")
    s.sky(140, "#7cc6ec", "#d2eef0", "#fff3cc")
    s.sun(600, 46, 18)
    s.cloud(150, 40, 34)
    s.cloud(430, 34, 26)
    s.grove(0, 740, 128, 24, "#8fbf72")
    s.hill([(0, 124), (200, 118), (420, 128), (740, 116)], "#a9d468", "#6fa844")
    s.fill("M300 250Q330 180 352 124h36Q410 180 440 250Z", ("#f7e3b4", "#e2bf84"), "#b08a52", 3)
    for x, y, w, h in ((20, 190, 210, 60), (520, 190, 210, 60), (130, 140, 130, 30), (486, 140, 130, 30)):
        s.fill(f"M{x} {y}v{-h}q0 -12 12 -12h{w - 24}q12 0 12 12v{h}Z", ("#7cb94c", "#4f8f38"), "#36662a", 3)
        s.line("".join(f"M{x + 14 + (i * 29) % (w - 28)} {y - h + 6 + (i * 17) % h}q5 7 10 0" for i in range(round(w * h / 420))), "#9fd468", 3, 0.9)
    for x, y, r in ((64, 112, 26), (676, 112, 26)):
        s.leaves(x, y, r * 1.3, r * 1.3, "#6cae42", clumps=8)
    s.flowers(36, 0, 280, 200, 244, ["#ffffff", "#ff9ec4", "#e5533f"], 9)
    s.flowers(36, 460, 740, 200, 244, ["#ffffff", "#ffd34d", "#b488e0"], 9)
    s.place(cast.marta("point", "meadow"), 176, 242, 0.45)
    s.place(cast.cat("walk"), 574, 240, 0.2, flip=True)
    return s


def tea_garden():
    """A club's tea party."""
    s = banner("tea")
    s.sky(150, "#8fcbe8", "#fbe6c4", "#ffd49c")
    s.sun(604, 70, 22, "#fff0a8")
    s.cloud(130, 44, 32, "#fffaf0", "#f6d2ba")
    s.hill([(0, 126), (180, 104), (380, 126), (560, 108), (740, 124)], "#a8cc88", "#bfdc88")
    s.grove(-10, 200, 146, 26, "#7fb45a")
    s.grove(560, 760, 146, 26, "#7fb45a")
    s.hill([(0, 146), (370, 136), (740, 146)], "#9fd062", "#67a040")
    s.garland(30, 40, 370, 26, 26, ["#ffd34d", "#ff9a5a", "#ee7a8a"], "lanterns", 20, glow="#ffe08a")
    s.garland(370, 26, 710, 40, 26, ["#ff9a5a", "#ee7a8a", "#ffd34d"], "lanterns", 20, glow="#ffe08a")
    s.place(cast.neighbour("offer", "bun", "#d8d4d0", "#8f62b8", skirt=True), 136, 236, 0.42)
    s.place(cast.beekeeper("wave"), 606, 236, 0.42, flip=True)
    s.place(cast.marta("offer", "festive"), 222, 230, 0.41)
    s.place(cast.neighbour("wave", "crop", "#3a2418", "#3f86c9", skin="#c98a56"), 520, 230, 0.41, flip=True)
    s.fill("M176 196H564L594 250H146Z", ("#fffaf0", "#f3dfc4"), "#b08a6a", 3.5)
    s.line("M160 226H580M232 196L214 250M320 196L312 250M420 196L428 250M508 196L526 250", "#e8695a", 6, 0.55)
    for x in (216, 262, 478, 524):
        s.disc(x, 204, 17, "#ffffff", "#9a7a5a", 2.5, flat=0.4)
        s.fill(f"M{x - 9} 190h18l-3 12h-12Z", ["#5fb6b0", "#e98aa8"][x % 4 == 0], "#5a3a34", 2.5)
    return s


def racecourse():
    """The horses run before these stands."""
    s = Stage("derby", 780, 230)
    s.sky(130, "#62b4ea", "#bfe4f2", "#fff2d0")
    s.cloud(120, 40, 34)
    s.cloud(420, 30, 28)
    s.hill([(0, 104), (200, 90), (430, 106), (780, 88)], "#b3d69a", "#a4cc7c")
    s.grove(300, 560, 116, 15, "#86b85e")
    for x in (20, 566):
        s.fill(f"M{x} 118V66h200v52Z", ("#f2d9b0", "#dcb988"), "#7a4a34", 3)
        s.fill(f"M{x - 12} 66L{x + 14} 38h172l26 28Z", "#d9604c", "#7a2c24", 3)
        s.line("".join(f"M{x + 14 + i * 28} 38l{-8 + i * 2} 28" for i in range(7)), "#fff0d4", 8)
        for i in range(13):
            s.disc(x + 14 + i * 14.3, 82 + (i % 2) * 17, 5.5, ["#f7c59f", "#c98a56", "#96603a"][i % 3], "#5a3424", 1.5)
            s.line(f"M{x + 14 + i * 14.3:.0f} {93 + (i % 2) * 17}h.1", FLAGS[i % 5], 10)
        s.line(f"M{x + 100} 38V14", "#7a4a34", 4)
        s.fill(f"M{x + 101} 14l26 8l-26 8Z", "#ffd34d", "#a8741c", 2)
    s.rect(0, 112, 780, 118, ("#9fd062", "#6fae46"))
    s.rect(0, 138, 780, 72, ("#e8c48c", "#cf9f66"), edge="#a87a48", pen=3)
    s.line("M20 160h60M180 152h40M330 176h60M500 156h50M640 186h70M90 196h50M420 198h60", "#b98850", 3, 0.7)
    s.line("M0 124H780M0 134H780" + "".join(f"M{x} 118V142" for x in range(16, 780, 62)), "#8a9a9a", 7)
    s.line("M0 124H780M0 134H780" + "".join(f"M{x} 118V142" for x in range(16, 780, 62)), "#ffffff", 4)
    s.tufts(24, 0, 780, 216, 230, "#4c8a30", 10)
    return s


def rainbow():
    """After the rain."""
    s = Stage("rainbow", 720, 240)
    s.sky(190, "#5aa2e2", "#a6d6f2", "#fdf0d2")
    for i, colour in enumerate(("#e8604f", "#f79a3c", "#ffd84d", "#6fc25a", "#4f9fe0", "#8f6fd0")):
        r = 196 - i * 15
        s.line(f"M{360 - r * 1.25:.0f} 216A{r * 1.25:.0f} {r} 0 0 1 {360 + r * 1.25:.0f} 216", colour, 16, 0.9)
    s.cloud(88, 70, 50)
    s.cloud(648, 58, 54)
    s.hill([(0, 164), (160, 150), (340, 170), (540, 152), (720, 166)], "#9ccc84", "#83ba5c", rim="#d4ec9c")
    for x, wall, roof in ((300, "#fff0d4", "#c9604e"), (352, "#f7d3b4", "#7f8fb0"), (404, "#ffe2a8", "#b5584a"), (452, "#d8e6ea", "#d98a4c")):
        s.house(x, 176, 46, 30, wall, roof, air=("#dff0f6", 0.2))
    s.hill([(0, 190), (220, 180), (480, 190), (720, 178)], "#93cb56", "#5f9c3a", rim="#d9ee96")
    s.disc(250, 222, 56, "#8fd0ee", "#5f9ab0", 3, flat=0.16)
    s.disc(486, 226, 44, "#8fd0ee", "#5f9ab0", 3, flat=0.16)
    s.line("M40 20l-6 14M120 112l-6 14M560 20l-6 14M690 104l-6 14M210 34l-5 12", "#e4f4ff", 4)
    s.place(cast.marta("cheer"), 124, 228, 0.42)
    s.place(cast.neighbour("wave", "tails", "#2c1c14", "#f2a91c", skin="#96603a", skirt=True), 606, 230, 0.4, flip=True)
    s.flowers(24, 180, 560, 198, 232, ["#ffffff", "#ff9ec4", "#ffd34d"], 7)
    return s


def lily(s, x, y, size):
    s.disc(x, y + size * .1, size, "#2f6f8a", flat=0.36, opacity=0.5)
    s.disc(x, y, size, "#6fbf4a", "#2f6a30", 3, flat=0.36)
    s.line("".join(f"M{x} {y}l{a * size * .8:.0f} {b * size * .29:.0f}" for a, b in around(7, 1, 0.3)), "#4c9a38", 2.5)
    s.line(f"M{x - size * .7:.0f} {y - size * .14:.0f}Q{x - size * .2:.0f} {y - size * .32:.0f} {x + size * .4:.0f} {y - size * .27:.0f}", "#c4ec94", 3.5)


def leaping():
    """From lily to lily, towards the gold."""
    s = riverside("leaping", "#74bfe6", "#ffe9b4")
    s.place(cast.marta("cheer", "harbor", hips=(0, 40), leg_left=34, leg_right=-28, shadow=False), 228, 214, 0.42)
    return s


def fallen():
    """A lily has tipped over."""
    s = riverside("fallen", "#74bfe6", "#ffe9b4")
    s.place(cast.marta("surprise", "harbor", shadow=False), 290, 262, 0.42)
    s.fill("M226 250q4 -36 30 -34q34 10 68 0q26 -2 30 34Z", "#469fc2")
    s.line("M236 224q14 -10 28 0t28 0t28 0t26 0M222 238q16 -8 30 0M322 240q16 -8 30 0", "#ffffff", 4, 0.9)
    s.line("M238 206q-14 -12 -22 -8M232 194q-8 -18 -20 -18M346 206q14 -12 22 -8M350 194q8 -18 20 -18", "#e4f6fc", 6)
    return s


def uncrossed():
    """The lilies have closed for today."""
    s = riverside("uncrossed", "#7a6ab4", "#ffc48a")
    s.place(cast.marta("shrug", "harbor"), 176, 240, 0.42)
    return s


def riverside(name, high, low):
    s = banner(name)
    s.sky(110, high, low)
    s.sun(560, 52, 18)
    s.cloud(150, 38, 30, "#fffaf0", "#f3d5b4")
    s.cloud(420, 30, 24, "#fffaf0", "#f3d5b4")
    s.hill([(0, 96), (200, 74), (420, 98), (740, 76)], "#b6d3b4", "#b9d68e")
    s.house(250, 100, 54, 34, "#f3d9ae", "#b8584a", lit="#ffe08a", air=("#f6e3b8", 0.2))
    s.grove(300, 520, 106, 15, "#86b85e")
    s.water(104, "#f0dcae", "#8fcfd0", "#4fa9c6", "#3a8dba")
    s.ripples(50, 0, 710, 116, 240, "#ffffff", 0.5)
    for x, y, size in ((226, 206, 62), (356, 176, 50), (464, 200, 56)):
        lily(s, x, y, size)
    s.place('<path d="M0 -26Q-14 -12 -26 -14Q-18 2 0 2Q18 2 26 -14Q14 -12 0 -26Z" fill="#ff9ec4" stroke="#a8406a" stroke-width="3"/><path d="M0 -30Q-10 -14 0 0Q10 -14 0 -30Z" fill="#ffd0e2" stroke="#a8406a" stroke-width="3"/>', 384, 174, 0.8)
    s.fill("M-10 190Q70 168 128 196T176 250H-10Z", ("#a9d468", "#6fa844"), "#4c7d30", 3)
    s.fill("M750 160Q640 150 590 178T548 250H750Z", ("#a9d468", "#6fa844"), "#4c7d30", 3)
    s.reeds(24, 214, 5, 70)
    s.reeds(726, 176, 4, 56)
    s.flowers(12, 20, 130, 214, 244, ["#ffffff", "#ff9ec4"], 7)
    coins = "".join(f"M{636 + (i - row / 2) * 25:.0f} {214 - (5 - row) * 15}h.1" for row in range(6) for i in range(row))
    s.line(coins, "#9a5a14", 25)
    s.line(coins, "#ffc93a", 19)
    s.line(coins, "#ffe88a", 9)
    s.place(cast.beekeeper("wave"), 94, 238, 0.4)
    return s


def harbour():
    """Before the regatta."""
    s = banner("harbour")
    s.sky(130, "#5fb2e8", "#c4e8f4", "#ffe8cc")
    s.cloud(250, 40, 32)
    s.cloud(520, 32, 36)
    s.hill([(0, 112), (180, 100), (400, 122), (740, 100)], "#b9d0c4", "#cfe0c4")
    for i in range(5):
        s.house(24 + i * 46, 124, 46, 30 + i * 3 % 7, ["#fff0d4", "#f7d3b4", "#d8e6ea"][i % 3], ["#c9604e", "#7f8fb0"][i % 2], air=("#f7dcc8", 0.15), chimney=False)
    s.water(120, "#c8e6e4", "#6fc2d6", "#3a97c4")
    s.ripples(50, 0, 710, 132, 240, "#ffffff", 0.6)
    s.fill("M0 206H214q10 0 10 10v34H0ZM740 206H526q-10 0 -10 10v34h224Z", ("#e0b98a", "#b98a5c"), "#6a4430", 3.5)
    s.line("M0 222H220M520 222H740M60 206v44M130 206v44M196 206v44M560 206v44M630 206v44M700 206v44", "#9a6e48", 3)
    s.garland(0, 40, 210, 60, 18, FLAGS, size=17)
    s.garland(530, 60, 740, 40, 18, FLAGS, size=17)
    s.line("M212 206V54M528 206V54", "#7a5236", 6)
    s.place(cast.marta("wave", "harbor"), 134, 234, 0.43)
    s.place(cast.cat("sit"), 44, 232, 0.18)
    s.place(cast.neighbour("lift", "cap", "#2c3f6b", "#2c3f6b", left=cast.flag("#e5533f")), 622, 234, 0.42, flip=True)
    return s


PICTURES = {"competitions/river_rumble/leaping": leaping, "competitions/river_rumble/fallen": fallen, "competitions/river_rumble/uncrossed": uncrossed, "competitions/regatta/harbour": harbour, "tournaments/ball": ball, "tournaments/salon": salon, "tournaments/square": square, "tournaments/kitchen": bakery, "tournaments/garden": hedge_garden,
            "tournaments/tea_garden": tea_garden, "competitions/derby/meadow": racecourse, "competitions/rainbow_rush/sky": rainbow}
