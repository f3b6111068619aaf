"""The places of the live events and mini-events, for the windows that begin and end them."""
import cast
from banners import FLAGS, banner, floor, town, window
from country import hive
from iso import dark, light
from water import gull


def palm(s, x, y, size, lean):
    tip = x + lean * size
    s.line(f"M{x} {y}Q{x + lean * size * .2:.0f} {y - size * .6:.0f} {tip:.0f} {y - size}", "#5f3a22", size * 0.12)
    s.line(f"M{x} {y}Q{x + lean * size * .2:.0f} {y - size * .6:.0f} {tip:.0f} {y - size}", "#b07a48", size * 0.075)
    for a, b in ((-0.62, 0.16), (-0.5, -0.2), (0.62, 0.16), (0.5, -0.2), (-0.2, 0.36), (0.3, 0.36)):
        ex, ey = tip + a * size, y - size + b * size
        s.fill(f"M{tip:.0f} {y - size:.0f}Q{tip + a * size * .5:.0f} {y - size - size * .26:.0f} {ex:.0f} {ey:.0f}Q{tip + a * size * .45:.0f} {y - size - size * .02:.0f} {tip:.0f} {y - size:.0f}Z", "#6fb04a", "#34662c", 2.5)


def island():
    """Pirates have sailed to the fair."""
    s = banner("island")
    s.sky(140, "#4fb0e4", "#a8e0ee", "#fff2cc")
    s.sun(92, 44, 18)
    for x, y, size in ((250, 40, 32), (520, 32, 36)):
        s.cloud(x, y, size)
    s.water(126, "#a4e2e0", "#57c0d0", "#3aa4c4")
    s.ripples(40, 0, 720, 136, 230, "#ffffff", 0.6)
    ink = "#4a2f24"
    s.fill("M262 138Q272 172 300 176H438Q466 170 476 128L440 136H300Z", ("#b0703e", "#8a4f2a"), ink, 3)
    s.line("M276 152H466", "#e8b46a", 4)
    s.line("M330 136V26M404 134V36", ink, 6)
    for x, y, w, h in ((330, 34, 54, 42), (330, 82, 66, 44), (404, 44, 48, 38), (404, 88, 58, 38)):
        s.fill(f"M{x - w / 2} {y}Q{x} {y + 8} {x + w / 2} {y}Q{x + w * .64:.0f} {y + h / 2} {x + w / 2} {y + h}Q{x} {y + h - 10} {x - w / 2} {y + h}Q{x - w * .36:.0f} {y + h / 2} {x - w / 2} {y}Z", "#fff4dc", ink, 2.5)
    s.fill("M331 24q16 -12 30 0v18q-14 -10 -30 0Z", "#3d3a4a", ink, 2)
    s.disc(345, 29, 4, "#fff4dc")
    s.fill("M0 250V196Q90 168 200 190T270 250ZM740 250V188Q650 170 560 194T474 250Z", ("#ffe6b0", "#f0c682"), "#b98a4c", 3)
    palm(s, 44, 204, 120, 0.2)
    palm(s, 706, 200, 128, -0.22)
    s.place(cast.marta("point_up", "harbor"), 164, 240, 0.43)
    s.place(cast.neighbour("wave", "cap", "#3d3a4a", "#d9453a", left=(), skin="#c98a56"), 574, 240, 0.42, flip=True)
    s.place(cast.cat("sit"), 646, 238, 0.18, flip=True)
    for x, y in ((214, 70), (560, 84)):
        gull(s, x, y, 10)
    return s


def castle():
    """The old castle opens its gates at night."""
    s = banner("castle")
    s.sky(190, "#2c2a5e", "#5a4a8e", "#b0709a", "#f0a07a")
    s.stars(34, 90)
    s.fill("M560 24a28 28 0 1 0 26 40a24 24 0 0 1 -26 -40Z", "#fff2c0")
    s.hill([(0, 150), (200, 120), (370, 108), (540, 122), (740, 152)], "#4f4a7e", "#3c3a66")
    stone, ink = "#8478a8", "#2c2448"
    for x, w, h in ((286, 42, 92), (330, 80, 64), (410, 80, 64), (454, 42, 92), (370, 50, 112)):
        s.fill(f"M{x - w / 2} 150V{150 - h}h{w}V150Z", ("across", light(stone, 0.12), stone, dark(stone, 0.15)), ink, 3)
        if w < 60:
            s.fill(f"M{x - w * .68:.0f} {150 - h}L{x} {150 - h - 36}L{x + w * .68:.0f} {150 - h}Z", "#b5486a", ink, 3)
    s.fill("M352 150v-34a18 18 0 0 1 36 0v34Z", "#ffc85a", ink, 3)
    for x, y in ((286, 84), (454, 84), (370, 66), (322, 112), (418, 112)):
        s.glow(x, y, 18, "#ffd06a", 0.6)
        s.fill(f"M{x - 6} {y + 9}v-12a6 6 0 0 1 12 0v12Z", "#ffe08a", ink, 2)
    for x, y in ((196, 48), (232, 66), (500, 84)):
        s.fill(f"M{x} {y}q-8 -12 -20 -8q6 4 6 12q8 -4 14 2q6 -6 14 -2q0 -8 6 -12q-12 -4 -20 8Z", "#2c2448")
    s.hill([(0, 176), (370, 160), (740, 178)], "#5c6a5a", "#3c4a48", edge="#2c3438")
    s.fill("M318 250Q352 200 356 164h28Q388 200 430 250Z", "#c8a684", "#5a4438", 3)
    for x, y, r in ((60, 226, 20), (98, 236, 14), (690, 228, 20), (650, 238, 13)):
        s.glow(x, y, r * 2, "#ffb04a", 0.5)
        s.disc(x, y, r, "#f28a2c", "#8a3c14", 3, flat=0.82)
        s.line(f"M{x} {y - r * .8:.0f}q2 -6 6 -8", "#5a7a3a", 4)
        s.line(f"M{x - r * .35:.0f} {y - 3}h.1M{x + r * .35:.0f} {y - 3}h.1M{x - r * .4:.0f} {y + r * .3:.0f}q{r * .4:.0f} {r * .35:.0f} {r * .8:.0f} 0", "#ffe27a", r * 0.22)
    s.glow(246, 190, 80, "#ffc85a", 0.55)
    s.place(cast.marta("lift", left=cast.lantern()), 176, 242, 0.43)
    s.glow(508, 190, 80, "#ffc85a", 0.55)
    s.place(cast.beekeeper("lift", left=cast.lantern("#e5533f")), 570, 242, 0.42, flip=True)
    return s


def observatory():
    """A night of falling stars."""
    s = banner("observatory")
    s.sky(200, "#1f2560", "#3a3a8a", "#7a5cb0", "#c88ab4")
    s.stars(60, 150)
    for points in (((440, 40), (478, 62), (520, 48), (548, 82), (592, 70)), ((250, 34), (284, 60), (262, 92), (306, 104)), ((640, 30), (668, 56), (704, 42))):
        s.line("M" + " ".join(f"{x} {y}" for x, y in points), "#c8c4f4", 1.8, 0.6)
        s.line("".join(f"M{x} {y}h.1" for x, y in points), "#fff2b0", 8)
    s.line("M420 16l-34 22M690 96l-30 20", "#fff6d0", 3.5, 0.8)
    s.hill([(0, 176), (180, 160), (420, 184), (740, 168)], "#4a4a8c", "#3a3c74")
    s.hill([(0, 206), (240, 196), (520, 210), (740, 196)], "#56769a", "#3c587c", edge="#2a3c60")
    ink = "#2c2448"
    s.fill("M46 214V130h96v84Z", ("across", "#fff0d4", "#e2c8b8"), ink, 3)
    s.fill("M34 132a60 56 0 0 1 120 0Z", ("#7f8fd0", "#5a68ac"), ink, 3)
    s.fill("M96 98L150 52l12 14L112 116Z", "#ffcf4a", ink, 3)
    s.fill("M148 46l18 -8l12 14l-12 16Z", "#fff4dc", ink, 3)
    s.glow(94, 176, 34, "#ffd87a", 0.6)
    s.fill("M80 214v-36a14 14 0 0 1 28 0v36Z", "#ffd87a", ink, 3)
    s.place(cast.marta("point_up", "moonlight"), 240, 242, 0.43)
    s.place(cast.cat("look_up"), 306, 240, 0.18, flip=True)
    s.place(cast.beekeeper("point_up"), 600, 242, 0.42, flip=True)
    return s


def engine(s, x, y, size):
    parts = ('<path d="M-92 -20V-96h52v76Z" fill="#2f8f94" stroke="#4a241c" stroke-width="4"/><path d="M-100 -96h68v-10h-68Z" fill="#d9453a" stroke="#4a241c" stroke-width="4"/><path d="M-80 -84h28v26h-28Z" fill="#dff2f0" stroke="#4a241c" stroke-width="4"/>'
             '<path d="M-40 -22V-72h84q18 0 18 25t-18 25Z" fill="#e5533f" stroke="#4a241c" stroke-width="4"/><path d="M-34 -60H48" fill="none" stroke="#ff9a84" stroke-width="6"/><path d="M-14 -72v50M14 -72v50" fill="none" stroke="#ffcf4a" stroke-width="5"/>'
             '<path d="M20 -72l-4 -28h26l-4 28Z" fill="#3d3a4a" stroke="#4a241c" stroke-width="4"/><path d="M10 -102h38" fill="none" stroke="#4a241c" stroke-width="12"/><path d="M10 -102h38" fill="none" stroke="#ffcf4a" stroke-width="5"/>'
             '<path d="M-26 -72q0 -16 12 -16t12 16Z" fill="#ffcf4a" stroke="#4a241c" stroke-width="4"/><path d="M60 -54h.1" fill="none" stroke="#4a241c" stroke-width="24"/><path d="M60 -54h.1" fill="none" stroke="#fff2b0" stroke-width="16"/>'
             '<path d="M-100 -22H62l18 20H-100Z" fill="#7a3a30" stroke="#4a241c" stroke-width="4"/>')
    wheels = "".join(f'<path d="M{cx} -6h.1" fill="none" stroke="#4a241c" stroke-width="{w}"/><path d="M{cx} -6h.1" fill="none" stroke="#ffcf4a" stroke-width="{w - 10}"/><path d="M{cx} -6h.1" fill="none" stroke="#4a241c" stroke-width="8"/>' for cx, w in ((-74, 40), (-30, 40), (14, 34), (48, 34)))
    s.place(parts + wheels, x, y, size)


def platform():
    """The train for the seaside."""
    s = banner("platform")
    s.sky(170, "#f0a070", "#ffcf94", "#ffedc4")
    s.sun(650, 66, 20, "#fff4c4", "#ffdf9a")
    s.cloud(560, 36, 30, "#fff2e4", "#f4b89a")
    s.cloud(120, 30, 26, "#fff2e4", "#f4b89a")
    s.hill([(0, 140), (180, 118), (400, 140), (600, 122), (740, 138)], "#c8b89a", "#a8bc84")
    s.hill([(0, 160), (300, 150), (740, 162)], "#a9c468", "#86a850")
    s.fill("M0 176V60H236V176Z", ("#f7dcb4", "#e8bf90"), "#6a3a2c", 3)
    s.fill("M-10 62L20 26H222l34 36Z", ("#c9604e", "#a84a40"), "#6a2c24", 3)
    s.disc(118, 44, 15, "#fffaf0", "#6a3a2c", 4)
    s.line("M118 44v-8M118 44l6 4", "#6a3a2c", 3)
    for x in (48, 186):
        window(s, x, 142, 40, 58, "#ffe9a0", "#fffaf0")
    s.fill("M98 176V104h40v72Z", "#3f8f94", "#6a3a2c", 3)
    s.rect(0, 174, 740, 14, "#8a5a3c")
    s.line("M0 182H740", "#cfd4dc", 5)
    s.line("".join(f"M{x} 190h22" for x in range(250, 740, 44)), "#6a4430", 6)
    s.smoke(456, 70, 24, "#ffffff", 0.75)
    engine(s, 420, 178, 1.0)
    s.rect(0, 196, 740, 54, ("#e0bd8e", "#c49a68"))
    s.line("M0 197H740", "#fff4dc", 6)
    s.line("M0 202H740", "#8a6040", 3)
    case = [cast.limb("M0 -2v10", "#5a3018", 5, 2), '<path d="M-34 8h68v46h-68Z" fill="#b5703c" stroke="#5a3018" stroke-width="4"/><path d="M-20 8v46M20 8v46" fill="none" stroke="#7a4424" stroke-width="6"/><path d="M-8 24h16v10h-16Z" fill="#ffcf4a" stroke="#5a3018" stroke-width="3"/>']
    s.place(cast.marta("wave", right=case), 206, 244, 0.42)
    s.place(cast.neighbour("lift", "cap", "#35589c", "#35589c", left=cast.flag("#5fae4a")), 560, 244, 0.42, flip=True)
    s.place(cast.cat("walk"), 476, 242, 0.17, flip=True)
    return s


def nest():
    """High up in the old tree."""
    s = banner("nest")
    s.sky(250, "#6fc0ec", "#bfe6ee", "#fff0c8")
    s.sun(120, 50, 20)
    s.cloud(250, 44, 32)
    s.cloud(610, 54, 38)
    s.hill([(0, 226), (240, 206), (520, 228), (740, 210)], "#b4d69a", "#9ccc74")
    s.leaves(690, 60, 130, 90, "#6cae42")
    s.leaves(20, 214, 110, 62, "#7dbb50")
    s.fill("M760 178Q560 196 430 190T230 198Q330 212 430 214T600 232T760 250Z", ("#b07a50", "#8a5636"), "#4f2d1c", 4)
    s.line("M700 200Q560 212 440 202M680 222Q600 218 540 216", "#6a3f28", 4, 0.7)
    s.leaves(560, 236, 70, 34, "#7dbb50", clumps=7)
    s.leaves(236, 190, 58, 34, "#6cae42", clumps=7)
    s.place(cast.marta("point_up", "overalls"), 96, 262, 0.44)
    s.line("M168 250L150 96M206 250L188 96M153 124h36M157 156h36M161 188h36M165 220h36", "#6a3f28", 9)
    s.line("M168 250L150 96M206 250L188 96M153 124h36M157 156h36M161 188h36M165 220h36", "#d9a060", 5)
    return s


def birthday():
    """The cat's own feast."""
    s = banner("birthday")
    s.rect(0, 0, 740, 184, ("#a8dcd4", "#cdeee0"))
    s.line("".join(f"M{x} {y}h.1" for x in range(24, 740, 48) for y in range(20, 184, 48)) + "".join(f"M{x} {y}h.1" for x in range(48, 740, 48) for y in range(44, 184, 48)), "#8fcabf", 9)
    floor(s, 184, "#d99a62")
    s.disc(370, 226, 220, "#ee8fb2", "#b05a7c", 3, flat=0.13)
    s.garland(0, 26, 370, 20, 30, FLAGS, size=22)
    s.garland(370, 20, 740, 26, 30, FLAGS, size=22)
    for x, y, colour in ((40, 96, "#e5533f"), (74, 78, "#ffd34d"), (20, 70, "#5b8fcf"), (700, 96, "#5fae4a"), (666, 78, "#ee8fb2"), (720, 70, "#b488e0")):
        s.line(f"M{x} {y}Q{x - 4} {y + 50} {48 if x < 370 else 692} 196", "#8a6a58", 2)
        s.disc(x, y, 19, colour, dark(colour, 0.45), 3, flat=1.14)
        s.line(f"M{x - 8} {y - 8}q1 -6 6 -8", "#ffffff", 4, 0.8)
    s.place(cast.marta("cheer", "festive"), 168, 240, 0.43)
    s.place(cast.beekeeper("cheer"), 590, 240, 0.42, flip=True)
    return s


def winter():
    """The house under snow."""
    s = banner("winter")
    s.sky(190, "#2f4a8e", "#6f86c4", "#e0b4cc", "#ffd9b8")
    s.stars(30, 80)
    s.hill([(0, 150), (180, 126), (420, 150), (740, 128)], "#b8c8e8", "#dce6f6")
    for x, size in ((28, 66), (700, 72), (640, 50), (92, 46)):
        for i, (w, h) in enumerate(((0.5, 0.0), (0.4, 0.34), (0.28, 0.66))):
            y = 186 - h * size
            s.fill(f"M{x - w * size:.0f} {y:.0f}L{x} {y - size * .62:.0f}L{x + w * size:.0f} {y:.0f}Z", "#3f7a6a", "#24483f", 2.5)
            s.line(f"M{x - w * size * .55:.0f} {y - size * .28:.0f}L{x} {y - size * .62:.0f}L{x + w * size * .55:.0f} {y - size * .28:.0f}", "#ffffff", 5)
    s.house(256, 180, 110, 68, "#f7dcb4", "#e8f0fa", lit="#ffdc7a")
    s.house(494, 180, 110, 68, "#f2c4a8", "#e8f0fa", lit="#ffdc7a")
    s.smoke(290, 74, 13, "#f2ecf4", 0.7)
    for x in (256, 494):
        s.glow(x, 152, 80, "#ffd06a", 0.35)
    s.hill([(0, 186), (260, 174), (500, 178), (740, 188)], "#ffffff", "#d4e2f4", edge="#a8bede")
    s.place(cast.marta("wave", "winter"), 160, 242, 0.43)
    ball = "#ffffff"
    s.disc(578, 216, 27, ball, "#8fa8c8", 3)
    s.disc(578, 178, 20, ball, "#8fa8c8", 3)
    s.line("M570 173h.1M586 173h.1", "#3a2a34", 6)
    s.fill("M577 178l22 4l-22 4Z", "#f58a2c", "#8a4a14", 2)
    s.line("M560 192q18 8 36 0M590 194l6 18", "#d9453a", 8)
    s.line("M552 208l-24 -18M604 208l22 -20", "#7a5236", 5)
    s.fill("M560 162h36l-4 -6h-4v-18h-20v18h-4Z", "#3d3a4a", "#1f1c28", 2.5)
    s.place(cast.cat("look_up"), 656, 240, 0.18, flip=True)
    s.line("".join(f"M{s.random.uniform(0, 740):.0f} {s.random.uniform(0, 240):.0f}h.1" for _ in range(70)), "#ffffff", 5, 0.9)
    return s


def lantern_road():
    """Every evening one more lantern is lit."""
    s = banner("lanterns")
    s.sky(180, "#2f3a7e", "#6a5aa4", "#d98a94", "#ffc08a")
    s.stars(34, 70)
    town(s, 176, "#ffd87a", ("#4a4a8c", 0.42))
    s.rect(0, 174, 740, 76, ("#8a7aa0", "#6a5c84"))
    s.line("".join(f"M{x} {y}h26" for y, shift in ((190, 0), (210, 20), (234, 6)) for x in range(shift, 740, 58)), "#574a70", 4, 0.7)
    s.disc(370, 226, 230, ("glow", "#ffc870", 0.55), flat=0.2)
    s.garland(0, 30, 250, 22, 26, ["#f2762c", "#ffb43a", "#e5533f"], "lanterns", 26, glow="#ffc870")
    s.garland(250, 22, 490, 22, 20, ["#ffb43a", "#e5533f", "#f2762c"], "lanterns", 26, glow="#ffc870")
    s.garland(490, 22, 740, 30, 26, ["#e5533f", "#f2762c", "#ffb43a"], "lanterns", 26, glow="#ffc870")
    s.place(cast.marta("lift", "lanterns", left=cast.lantern()), 166, 242, 0.43)
    s.place(cast.neighbour("lift", "cap", "#35589c", "#35589c", left=cast.lantern("#e5533f")), 586, 242, 0.42, flip=True)
    s.folk(60, 214, 62, "#e98aa8", "#b5642c", arms="wave", skirt=True)
    s.folk(676, 216, 62, "#5fae4a", "#3a2418", "#c98a56", "wave")
    return s


def stall(s, x, y, width, colours, goods):
    ink = "#5a3428"
    s.line(f"M{x - width * .46:.0f} {y}v-86M{x + width * .46:.0f} {y}v-86", ink, 7)
    s.rect(x - width * .5, y - 42, width, 42, ("#d9a066", "#b9794a"), edge=ink, pen=3)
    for i in range(5):
        s.disc(x - width * .38 + i * width * .19, y - 50, 9, goods[i % len(goods)], dark(goods[i % len(goods)], 0.5), 2.5)
    cloth = width * 1.16 / 6
    for i in range(6):
        left = x - width * .58 + i * cloth
        s.fill(f"M{left + cloth * .12 * (3 - i) * .6:.1f} {y - 118}h{cloth * .88:.1f}L{left + cloth:.1f} {y - 86}a{cloth / 2:.1f} 9 0 0 1 {-cloth:.1f} 0Z", colours[i % 2], ink, 2.5)


def fair():
    """The fair on the square, at the end of a long day."""
    s = banner("fair")
    s.sky(180, "#7a6ab4", "#e08a90", "#ffc47e", "#ffe6a8")
    s.sun(370, 130, 24, "#fff0a8", "#ffdf8a")
    town(s, 174, "#ffe08a", ("#c87a8a", 0.25))
    s.rect(0, 172, 740, 78, ("#e0b48a", "#c08c64"))
    s.line("".join(f"M{x} {y}h26" for y, shift in ((190, 0), (212, 20), (236, 6)) for x in range(shift, 740, 58)), "#a87850", 4, 0.7)
    stall(s, 82, 206, 126, ("#e5533f", "#fff4dc"), ["#ffd34d", "#e5533f", "#8fc95c"])
    stall(s, 658, 206, 126, ("#3fa39b", "#fff4dc"), ["#f7a825", "#ee9a9a", "#fff4dc"])
    s.garland(150, 84, 370, 60, 20, FLAGS, size=17)
    s.garland(370, 60, 590, 84, 20, FLAGS, size=17)
    s.place(cast.marta("wave"), 212, 242, 0.42)
    s.place(cast.beekeeper("wave"), 536, 242, 0.41, flip=True)
    s.place(cast.cat("sit"), 610, 242, 0.16, flip=True)
    return s


def apiary():
    """An evening among the hives."""
    s = banner("apiary")
    s.sky(170, "#f09a5a", "#ffc874", "#fff0b4")
    s.sun(370, 86, 28, "#fff6c4", "#ffe28a")
    s.hill([(0, 140), (180, 120), (420, 142), (740, 122)], "#d8b878", "#b8bc68")
    s.grove(-10, 190, 156, 26, "#8fa848")
    s.grove(560, 760, 156, 26, "#8fa848")
    s.hill([(0, 156), (370, 146), (740, 158)], "#b8c85a", "#7f9c3c", edge="#66803a")
    for x, colour in ((40, "#ee9a9a"), (106, "#eab23e"), (634, "#8fb3dd"), (700, "#eab23e")):
        hive(s, x, 200, 54, colour)
    s.flowers(44, 0, 740, 204, 246, ["#ffffff", "#ffd34d", "#e5533f", "#b488e0"], 8)
    jar = ['<path d="M-16 -40h36q12 8 10 28q0 20 -16 20h-26q-16 0 -16 -20q-2 -22 12 -28Z" fill="#f5a623" stroke="#8a5210" stroke-width="4"/><path d="M-18 -54h40l5 16q-25 6 -50 0Z" fill="#e5533f" stroke="#7a2820" stroke-width="3"/><path d="M-8 -18q10 -8 20 0q-2 14 -10 14t-10 -14Z" fill="#fff4dc"/>']
    s.place(cast.beekeeper("lift", left=jar), 186, 242, 0.42)
    s.place(cast.marta("offer", "meadow"), 560, 242, 0.42, flip=True)
    s.line("".join(f"M{x} {y}h.1" for x, y in ((70, 120), (236, 96), (280, 150), (480, 104), (520, 140), (664, 116))), "#5a3018", 12)
    s.line("".join(f"M{x} {y}h.1" for x, y in ((70, 120), (236, 96), (280, 150), (480, 104), (520, 140), (664, 116))), "#ffcf3a", 7)
    return s


def post_office():
    """Where lost letters wait."""
    s = banner("post")
    s.rect(0, 0, 740, 184, ("#b97a4c", "#d09a66"))
    for column in range(14):
        for row in range(4):
            x, y = 10 + column * 52, 10 + row * 42
            s.rect(x, y, 46, 36, "#7a4a30", edge="#5a3424", pen=2)
            kind = (column * 3 + row * 5) % 4
            if kind:
                colour = ["#fffaf0", "#fbe3c0", "#dcebf5"][kind - 1]
                s.fill(f"M{x + 6} {y + 34}v{-12 - kind * 4}h{20 + kind * 4}v{12 + kind * 4}Z", colour, "#a88a6a", 2)
                s.line(f"M{x + 12} {y + 27 - kind * 2}h.1", "#d9453a", 5)
    floor(s, 180, "#a8663c")
    s.fill("M30 250Q14 190 52 180Q86 170 116 184Q144 200 130 250Z", ("#e8c894", "#c49a64"), "#7a5230", 3.5)
    for x, y, turn in ((52, 172, -18), (86, 164, 8), (112, 174, 26), (640, 232, -8), (682, 238, 14), (300, 236, 6), (440, 238, -12)):
        s.place('<path d="M-17 -11h34v22h-34Z" fill="#fffaf0" stroke="#a88a6a" stroke-width="2.5"/><path d="M-16 -10L0 3L16 -10" fill="none" stroke="#a88a6a" stroke-width="2.5"/><path d="M0 3h.1" fill="none" stroke="#d9453a" stroke-width="7"/>', x, y, 1, turn=turn)
    s.place(cast.marta("lift", "postmistress", left=cast.letter()), 206, 242, 0.43)
    s.place(cast.neighbour("surprise", "cap", "#35589c", "#35589c"), 560, 242, 0.42, flip=True)
    s.place(cast.cat("sleep"), 660, 214, 0.18, flip=True)
    return s


def greenhouse():
    """Under the old glass roof."""
    s = banner("greenhouse")
    s.rect(0, 0, 740, 190, ("#b8e4f0", "#e4f6dc"))
    s.leaves(120, 160, 90, 46, "#b4d8a0")
    s.leaves(640, 160, 100, 50, "#b4d8a0")
    s.line("".join(f"M{x} 0V190" for x in range(10, 740, 72)) + "M0 48H740M0 118H740", "#6a9a8a", 9)
    s.line("".join(f"M{x} 0V190" for x in range(10, 740, 72)) + "M0 48H740M0 118H740", "#fffaf0", 5)
    s.line("M30 20l24 60M246 6l26 70M462 20l22 58M676 8l22 60", "#ffffff", 7, 0.6)
    s.rect(0, 188, 740, 62, ("#d9b48a", "#b88c60"))
    s.line("M0 189H740", "#8a6040", 4)
    for x, bloom in ((36, "#e5533f"), (86, "#ffd34d"), (650, "#ff9ec4"), (704, "#b488e0")):
        s.leaves(x, 168, 30, 26, "#5fae4a", clumps=7)
        s.flowers(5, x - 20, x + 20, 152, 180, [bloom], 9)
        s.fill(f"M{x - 20} 192h40l-6 36h-28Z", ("#e08a5c", "#b9603c"), "#6a3420", 3)
        s.line(f"M{x - 22} 193h44", "#8a4428", 8)
        s.line(f"M{x - 22} 192h44", "#e89a6c", 4)
    for x in (190, 370, 550):
        s.line(f"M{x} 0v22", "#6a5a48", 3)
        s.leaves(x, 40, 34, 18, "#6cb84a", clumps=7)
    can = ['<path d="M-18 -6h36l4 38h-44Z" fill="#5b8fcf" stroke="#2c4a74" stroke-width="4"/><path d="M20 22L46 -4l8 6L24 36Z" fill="#5b8fcf" stroke="#2c4a74" stroke-width="4"/><path d="M-14 -6Q0 -24 14 -6" fill="none" stroke="#2c4a74" stroke-width="6"/>']
    s.place(cast.marta("lift", "overalls", left=can), 176, 244, 0.42)
    s.place(cast.beekeeper("offer"), 572, 244, 0.41, flip=True)
    return s


def nursery():
    """Where the foundling has been taken in."""
    s = banner("nursery")
    s.rect(0, 0, 740, 182, ("#ffd9c4", "#ffe9d0"))
    s.line("".join(f"M{x} 0V182" for x in range(18, 740, 36)), "#fbc8b0", 7, 0.6)
    window(s, 370, 110, 84, 92, ("#3a4a8e", "#8a7ab8"), "#fffaf0", "#ee8fb2")
    s.disc(384, 56, 10, "#fff2b0")
    floor(s, 182, "#c98a5a")
    s.disc(370, 228, 230, "#f2a8bc", "#b0607c", 3, flat=0.12)
    s.glow(96, 96, 80, "#ffe08a", 0.6)
    s.line("M96 190V112", "#8a5a34", 6)
    s.fill("M66 114l14 -38h32l14 38Z", "#ffcf6a", "#9a6a24", 3)
    s.fill("M612 206V112h98v94Z", ("#b9794a", "#9a5c34"), "#5a3018", 3)
    s.line("M612 142h98M612 174h98", "#5a3018", 5)
    s.line("M624 138v-18M634 138v-20M644 138v-16M658 138v-20M668 138v-18", "#e5533f", 8)
    s.line("M629 170v-18M652 170v-20M676 170v-18M690 170v-16", "#3fa39b", 8)
    s.place(cast.beekeeper("offer"), 176, 242, 0.42)
    s.place(cast.marta("offer", "overalls"), 556, 242, 0.42, flip=True)
    return s


NAMED = {"island": island, "castle": castle, "observatory": observatory, "platform": platform, "nest": nest, "birthday": birthday, "winter": winter, "lanterns": lantern_road,
         "fair": fair, "apiary": apiary, "post_office": post_office, "greenhouse": greenhouse, "nursery": nursery}
PICTURES = {f"events/places/{name}": draw for name, draw in NAMED.items()}
