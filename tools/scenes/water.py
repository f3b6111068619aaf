"""The river by the mill, and the harbour."""
import cast
from iso import around, dark, light
from stage import Stage

AIR = "#f6e3b8"


def willow(s, x, y, size, air=None):
    trunk, leaf = "#7a5236", "#86ad48"
    if air:
        trunk, leaf = (cast.tinted(c, *air) for c in (trunk, leaf))
    s.fill(f"M{x - size * .1:.0f} {y}q{size * .06:.0f} {-size * .5:.0f} {-size * .04:.0f} {-size * .8:.0f}h{size * .2:.0f}q{-size * .02:.0f} {size * .4:.0f} {size * .1:.0f} {size * .8:.0f}Z", trunk, dark(trunk, 0.5), 2.5)
    for colour, spread, drop, top in ((dark(leaf, 0.22), 1.0, 0.86, 1.12), (leaf, 0.84, 0.7, 1.1), (light(leaf, 0.22), 0.55, 0.42, 1.08)):
        path = f"M{x - size * .72 * spread:.0f} {y - size * (1 - drop):.0f}Q{x - size * .8 * spread:.0f} {y - size * top:.0f} {x:.0f} {y - size * top * 1.12:.0f}"
        path += f"Q{x + size * .8 * spread:.0f} {y - size * top:.0f} {x + size * .74 * spread:.0f} {y - size * (1 - drop):.0f}"
        count = 7
        for i in range(count):
            right = x + size * .74 * spread - (i + 1) * size * 1.46 * spread / count
            foot = y - size * (1 - drop) - (size * 0.12 if i % 2 else 0) - size * .1 * (3 - abs(i - 3))
            path += f"q{-size * .07 * spread:.0f} {-size * .24:.0f} {-size * .1 * spread:.0f} {-size * .26:.0f}L{right:.0f} {foot:.0f}"
        s.fill(path + "Z", colour, dark(leaf, 0.5) if spread == 1 else None, 2.5)


def duck(s, x, y, size, flip=False, head="#3f8f5a"):
    body = (f'<path d="M-26 -4Q-30 -18 -36 -20Q-14 -26 2 -16Q10 -14 14 -22L26 -20Q30 2 0 4Q-18 4 -26 -4Z" fill="#c99a6a" stroke="#5a3a28" stroke-width="3"/>'
            f'<path d="M-18 -8Q-4 -20 10 -8Q-2 2 -18 -8Z" fill="#a8774a"/><path d="M12 -18a11 11 0 1 1 18 -2Q30 -12 14 -14Z" fill="{head}" stroke="#2c4a38" stroke-width="3"/>'
            '<path d="M31 -28l13 4l-13 5Z" fill="#f5a52c" stroke="#8a5210" stroke-width="2.5"/><path d="M23 -29h.1" fill="none" stroke="#2a1a14" stroke-width="5"/>'
            '<path d="M-40 6q20 6 44 3q18 3 34 -2" fill="none" stroke="#ffffff" stroke-width="3" opacity=".7"/>')
    s.place(body, x, y, size, flip)


def frog(s, x, y, size):
    s.place('<path d="M-24 0Q-34 -18 -16 -22Q-14 -36 0 -34Q14 -36 16 -22Q34 -18 24 0Z" fill="#7fbf4a" stroke="#3a6a28" stroke-width="3"/>'
            '<path d="M-14 -6Q0 -14 14 -6Q10 0 0 0Q-10 0 -14 -6Z" fill="#d8eba0"/><path d="M-14 -20Q0 -10 14 -20" fill="none" stroke="#3a6a28" stroke-width="3"/>'
            '<path d="M-9 -34h.1M9 -34h.1" fill="none" stroke="#3a6a28" stroke-width="17"/><path d="M-9 -34h.1M9 -34h.1" fill="none" stroke="#fffbe0" stroke-width="11"/>'
            '<path d="M-8 -34h.1M10 -34h.1" fill="none" stroke="#2a1a14" stroke-width="6"/>', x, y, size)


def mill(s, x, y, air):
    s.house(x, y, 104, 66, "#f3d9ae", "#b8584a", lit="#ffe08a", air=air)
    s.smoke(x + 34, y - 102, 11, "#fff6e6", 0.6)


def wheel():
    """The mill's, which turns."""
    s = Stage("wheel", 88, 88)
    wood = "#98683f"
    s.line("".join(f"M44 44l{34 * a:.0f} {34 * b:.0f}" for a, b in around(8, 1)), dark(wood, 0.45), 7)
    s.line("".join(f"M44 44l{34 * a:.0f} {34 * b:.0f}" for a, b in around(8, 1)), wood, 4)
    s.disc(44, 44, 34, "none", dark(wood, 0.45), 9)
    s.disc(44, 44, 34, "none", wood, 5)
    s.line("".join(f"M{44 + 34 * a:.0f} {44 + 34 * b:.0f}l{6 * a:.0f} {6 * b:.0f}" for a, b in around(8, 1)), dark(wood, 0.3), 8)
    s.disc(44, 44, 7, wood, dark(wood, 0.45), 2)
    return s


def ducks():
    """A family on its way."""
    s = Stage("ducks", 150, 48)
    duck(s, 112, 34, 0.6)
    duck(s, 62, 40, 0.46, head="#b58a5a")
    duck(s, 24, 42, 0.42, head="#b58a5a")
    return s


def bridge(s, x0, x1, y, rise, air):
    stone = cast.tinted("#cbb79a", *air)
    ink, middle = dark(stone, 0.5), (x0 + x1) / 2
    s.fill(f"M{x0} {y}Q{middle} {y - rise * 2} {x1} {y}v14H{x1 - 22}Q{middle} {y - rise * 1.25} {x0 + 22} {y + 14}H{x0}Z", (light(stone, 0.25), stone), ink, 2.5)
    s.line(f"M{x0} {y - 14}Q{middle} {y - rise * 2 - 14} {x1} {y - 14}", ink, 6)
    s.line(f"M{x0} {y - 14}Q{middle} {y - rise * 2 - 14} {x1} {y - 14}", light(stone, 0.3), 3)


def river():
    s = Stage("river")
    s.sky(200, "#74bfe6", "#b9e0e2", "#ffe9b4", "#ffd894")
    s.sun(980, 92, 34)
    for x, y, size in ((180, 62, 54), (520, 44, 40), (760, 80, 30), (1240, 52, 46)):
        s.cloud(x, y, size, "#fffaf0", "#f3d5b4")
    s.hill([(0, 150), (170, 104), (360, 140), (560, 96), (780, 146), (1010, 108), (1200, 140), (1334, 112)], "#b6d3b4", "#c9dcae")
    s.hill([(0, 168), (230, 138), (470, 166), (740, 142), (960, 168), (1334, 146)], "#a3cc8c", "#b9d68e", rim="#eaf0b8")
    far = (AIR, 0.32)
    for i, (x, wall, roof) in enumerate(((92, "#f2c9a4", "#b55a4c"), (140, "#f6e6c4", "#5f8fa8"), (622, "#f6e6c4", "#b55a4c"), (672, "#e9b8a8", "#8a5a78"))):
        s.house(x, 168 + i % 2 * 3, 40, 24, wall, roof, lit="#ffe9a0", air=far)
    s.grove(170, 330, 176, 17, cast.tinted("#6fa64c", *far))
    s.grove(720, 905, 172, 15, cast.tinted("#6fa64c", *far))
    # the far bank
    s.water(186, "#f3dfae", "#8fcfd0", "#4fa9c6", "#3a8dba", "#2f78a8")
    near = (AIR, 0.12)
    s.fill("M0 182Q130 172 300 188T520 200Q560 208 520 218Q430 226 330 222T150 236T0 232Z", ("#a9d468", "#7fb64a"), "#557a34", 3)
    s.fill("M1334 176Q1180 164 1020 190T838 204Q806 212 850 222Q960 232 1060 228T1230 246T1334 240Z", ("#a9d468", "#7fb64a"), "#557a34", 3)
    s.line("M0 240Q90 244 150 243T330 229T520 224M850 229Q960 239 1060 235T1230 253T1334 247", "#e6f6ee", 4, 0.7)
    bridge(s, 498, 866, 210, 24, near)
    for x, arms, hair, coat, skirt in ((628, "wave", "#6b4226", "#d9556b", True), (660, "up", "#3a2418", "#3f86c9", False), (706, "wave", "#b5642c", "#e9a52f", True)):
        s.folk(x, 186, 46, coat, hair, arms=arms, skirt=skirt)
    s.line("M498 196Q682 148 866 196", "#a08a6c", 3)
    mill(s, 330, 214, near)
    willow(s, 70, 224, 92, near)
    willow(s, 196, 212, 66, (AIR, 0.2))
    willow(s, 948, 214, 74, near)
    s.grove(1290, 1360, 190, 26, "#7fae4c", "#4c7a34")
    s.garland(985, 130, 1130, 118, 14, ["#e5533f", "#ffd34d", "#5b8fcf", "#fffaf0"], size=13)
    s.line("M985 214V126M1130 212V114", "#7a5236", 5)
    s.folk(1010, 220, 50, "#5b8fcf", hat="#35589c")
    s.folk(1040, 223, 44, "#e98aa8", "#2c1c14", "#96603a", "wave", True)
    s.folk(1072, 220, 52, "#5fae4a")
    s.folk(1104, 223, 46, "#f2a91c", "#b5642c", arms="wave", skirt=True)
    s.tufts(26, 10, 480, 194, 224, "#5f9438", 7)
    s.tufts(26, 860, 1330, 196, 236, "#5f9438", 7)
    s.flowers(20, 20, 470, 196, 224, ["#ffffff", "#ff9ec4", "#ffd34d"], 4)
    s.flowers(18, 880, 1150, 200, 226, ["#ffffff", "#ff9ec4", "#e5533f"], 4)
    # the water
    s.shimmer(980, 256, 560, 120, "#fff3c4", 0.5)
    s.line("M20 262q60 8 130 2M190 254q70 8 160 0M1120 262q60 8 140 0", "#7fb870", 9, 0.35)
    s.ripples(90, 0, 1300, 262, 740, "#d8f3f6", 0.55)
    s.ripples(50, 0, 1300, 280, 740, "#1f6a98", 0.35)
    # the near banks
    s.fill("M0 610Q70 600 108 640T196 706Q236 726 250 750H0Z", ("#8cc653", "#4f8a34"), "#3c6428", 4)
    s.fill("M1334 574Q1280 580 1256 626T1170 690T1096 750H1334Z", ("#8cc653", "#4f8a34"), "#3c6428", 4)
    s.line("M2 604Q74 594 114 634T202 700Q242 720 258 750M1332 568Q1276 574 1250 620T1164 684T1088 750", "#e6f6ee", 4, 0.6)
    s.tufts(40, 0, 170, 640, 745, "#3f742a", 13)
    s.tufts(40, 1180, 1334, 630, 745, "#3f742a", 13)
    s.flowers(16, 10, 170, 660, 740, ["#ffffff", "#ff9ec4", "#ffd34d"], 9)
    s.flowers(18, 1190, 1320, 640, 740, ["#ffffff", "#b488e0", "#ffd34d"], 9)
    s.reeds(36, 640, 7, 130)
    s.reeds(1296, 606, 7, 120)
    frog(s, 150, 700, 1.1)
    return s


def lighthouse(s, x, y, size):
    ink = "#4a2f3a"
    s.fill(f"M{x - size * .16:.0f} {y}L{x - size * .1:.0f} {y - size:.0f}h{size * .2:.0f}L{x + size * .16:.0f} {y}Z", ("across", "#fffaf0", "#f0dcc8"), ink, 3)
    for low, high in ((0.14, 0.32), (0.5, 0.68)):
        half = [size * (0.16 - 0.06 * at) for at in (low, high)]
        s.fill(f"M{x - half[0]:.1f} {y - size * low:.0f}L{x - half[1]:.1f} {y - size * high:.0f}H{x + half[1]:.1f}L{x + half[0]:.1f} {y - size * low:.0f}Z", ("across", "#e8695a", "#c94a44"))
    s.glow(x, y - size * 1.1, size * 0.55, "#fff0a8", 0.7)
    s.fill(f"M{x - size * .14:.0f} {y - size:.0f}h{size * .28:.0f}v{-size * .05:.0f}h{-size * .28:.0f}Z", "#7a4a4a", ink, 2.5)
    s.fill(f"M{x - size * .08:.0f} {y - size * 1.05:.0f}h{size * .16:.0f}v{-size * .14:.0f}h{-size * .16:.0f}Z", "#ffef9a", ink, 2.5)
    s.fill(f"M{x - size * .12:.0f} {y - size * 1.19:.0f}h{size * .24:.0f}L{x} {y - size * 1.34:.0f}Z", "#d9554c", ink, 2.5)


def gull(s, x, y, size):
    s.line(f"M{x - size} {y - size * .3:.0f}q{size * .6:.0f} {-size * .5:.0f} {size} {size * .3:.0f}q{size * .4:.0f} {-size * .8:.0f} {size} {-size * .3:.0f}", "#6a7a92", size * 0.2 + 1)
    s.line(f"M{x - size} {y - size * .3:.0f}q{size * .6:.0f} {-size * .5:.0f} {size} {size * .3:.0f}q{size * .4:.0f} {-size * .8:.0f} {size} {-size * .3:.0f}", "#ffffff", size * 0.13 + 0.5)


def sail(s, x, y, size, colour, hull):
    ink = "#5a3a38"
    s.line(f"M{x} {y - size * .1:.0f}V{y - size:.0f}", ink, size * 0.05)
    s.fill(f"M{x + size * .05:.0f} {y - size * .95:.0f}Q{x + size * .5:.0f} {y - size * .6:.0f} {x + size * .46:.0f} {y - size * .2:.0f}H{x + size * .05:.0f}Z", colour, ink, 2)
    s.fill(f"M{x - size * .05:.0f} {y - size * .8:.0f}L{x - size * .34:.0f} {y - size * .2:.0f}H{x - size * .05:.0f}Z", light(colour, 0.5), ink, 2)
    s.fill(f"M{x - size * .45:.0f} {y - size * .14:.0f}h{size:.0f}q{-size * .08:.0f} {size * .18:.0f} {-size * .24:.0f} {size * .18:.0f}h{-size * .5:.0f}q{-size * .18:.0f} 0 {-size * .26:.0f} {-size * .18:.0f}Z", hull, ink, 2)


def sea():
    """A fresh morning; the middle lies behind the race and its title."""
    s = Stage("harbour", 1800, 900)
    s.sky(250, "#5fb2e8", "#a6daf2", "#fdf0d4", "#ffdcc0")
    s.sun(1120, 176, 28, "#fff6cc", "#ffe6a8")
    for x, y, size in ((430, 150, 46), (640, 108, 34), (1130, 120, 40), (1420, 150, 48), (140, 90, 60), (1660, 90, 56)):
        s.cloud(x, y, size, "#ffffff", "#f6d6c6")
    air = ("#f7dcc8", 0.42)
    s.hill([(0, 196), (260, 164), (480, 196), (720, 222), (900, 232), (1120, 222), (1380, 176), (1600, 204), (1800, 176)], "#b9d0c4", "#cfe0c4")
    s.water(236, "#f4e4cc", "#9ad6dc", "#55b4d2", "#3a97c4", "#2b7eb2", "#2670a4")
    # the town climbs from its quay on the left
    roofs, walls = ["#c9604e", "#b5584a", "#7f8fb0", "#d98a4c"], ["#fff0d4", "#f7d3b4", "#ffe2a8", "#f2c4bc", "#d8e6ea"]
    s.fill("M0 150Q160 140 300 172T560 214Q600 224 640 244H0Z", ("#a9cf84", "#86b466"), "#66904c", 2.5)
    for row, (foot, size, share) in enumerate(((186, 34, 0.3), (212, 42, 0.16), (242, 50, 0.02))):
        for i in range(8 if row else 6):
            x = 20 + row * 22 + i * size * 1.62 + s.random.uniform(-4, 4)
            if x < 470 + row * 40:
                s.house(x, foot + i * (3 if row < 2 else 0), size * 1.15, size * s.random.uniform(0.66, 0.95), walls[(i * 2 + row) % 5], roofs[(i + row) % 4], air=(air[0], share) if share else None, chimney=i % 2 == 0, lit="#fff0b4" if (i + row) % 3 == 0 else None)
    s.fill("M0 242H640q14 0 14 10t-14 10H0Z", ("#e6d2b0", "#b99c78"), "#7a5a48", 3)
    s.line("M20 262v14M110 262v14M200 262v14M290 262v14M380 262v14M470 262v14M560 262v14M630 262v12", "#7a5a48", 7)
    s.garland(300, 188, 620, 196, 16, ["#e5533f", "#ffd34d", "#5b8fcf", "#fffaf0", "#5fae4a"], size=13)
    s.line("M620 242V190", "#7a5236", 5)
    for x, coat, arms, skirt in ((520, "#5b8fcf", "up", False), (545, "#e98aa8", "wave", True), (572, "#f2a91c", "up", False), (598, "#5fae4a", "wave", True)):
        s.folk(x, 243, 34, coat, s.random.choice(["#6b4226", "#3a2418", "#b5642c"]), arms=arms, skirt=skirt)
    # the cape on the right
    s.fill("M1800 186Q1620 188 1470 214T1220 246Q1200 256 1230 262H1800Z", ("#b4d486", "#8fb566"), "#66904c", 3)
    s.line("M1226 262Q1400 270 1560 264T1800 268", "#f6ecd4", 6, 0.9)
    lighthouse(s, 1268, 252, 88)
    s.house(1340, 246, 46, 30, "#fff0d4", "#c9604e", lit="#fff0b4")
    s.grove(1420, 1790, 232, 20, "#7fae5c", "#57803f")
    for x, y, size, colour, hull in ((760, 264, 34, "#fffaf0", "#c9604e"), (1010, 258, 26, "#ffd98a", "#5f8fa8")):
        sail(s, x, y, size, colour, hull)
    s.shimmer(1120, 276, 640, 150, "#fff3d0", 0.55)
    s.ripples(120, 0, 1760, 280, 890, "#dcf4fa", 0.5)
    s.ripples(80, 0, 1760, 290, 890, "#1c5f92", 0.3)
    for x, y, size in ((690, 150, 13), (742, 170, 9), (1180, 176, 11), (380, 108, 12), (1350, 124, 9)):
        gull(s, x, y, size)
    for x, y in ((376, 700), (1452, 640)):  # dolphins look on beside the lanes
        s.place('<path d="M-46 10Q-40 -28 4 -30Q30 -30 50 -10L66 -8Q58 4 44 4Q10 -6 -18 12Q-26 20 -46 10Z" fill="#6f9fc8" stroke="#2f5578" stroke-width="3.5"/>'
                '<path d="M0 -30Q-6 -48 -24 -50Q-16 -36 -18 -24Z" fill="#6f9fc8" stroke="#2f5578" stroke-width="3.5"/><path d="M-20 8Q14 -10 46 2" fill="none" stroke="#dcecf6" stroke-width="5"/>'
                '<path d="M38 -12h.1" fill="none" stroke="#22384c" stroke-width="6"/><path d="M-62 14q16 -10 32 0t32 0t32 0t32 0" fill="none" stroke="#ffffff" stroke-width="5" opacity=".8"/>', x, y, 0.8, flip=x > 900)
    return s


def crew(*people):
    """They stand behind the side of a boat, which is as wide as the picture and begins at its foot."""
    s = Stage("crew", 280, 140)
    for svg, x, foot, size in people:
        s.place(svg, x, foot, size)
    return s


PICTURES = {"event/boat_marta": lambda: crew((cast.marta("wave", shadow=False), 88, 178, 0.36), (cast.cat("glad", shadow=False), 196, 156, 0.24)),
            "event/boat_beekeeper": lambda: crew((cast.beekeeper("wave", shadow=False), 92, 182, 0.36)),
            "competitions/river_rumble/wheel": wheel, "competitions/river_rumble/ducks": ducks, "competitions/river_rumble/river": river, "competitions/regatta/sea": sea}
