#!/usr/bin/env python3
"""Draws the players' avatars into content/art/avatars: the cast from their puppets' parts, and the people of the town."""
import pathlib, re

art = pathlib.Path(__file__).resolve().parent.parent / "content/art"
INK = "#4a2408"


def part(name):
    """A puppet's part where it lies on the puppet."""
    return re.search(r'<g transform="translate[^>]*>(.*)</g>', (art / f"characters/{name}.svg").read_text(), re.S)[1].strip()


def shape(path, fill):
    return f'<path d="{path}" fill="{fill}" stroke="{INK}" stroke-opacity="0.7" stroke-width="4" stroke-linejoin="round"/>'


def line(path, color=INK, width=4):
    return f'<path d="{path}" fill="none" stroke="{color}" stroke-width="{width}" stroke-linecap="round"/>'


def disc(x, y, r, fill):
    return shape(f"M{x - r} {y} a{r} {r} 0 1 0 {2 * r} 0 a{r} {r} 0 1 0 {-2 * r} 0Z", fill)


def shoulders(coat):
    return shape("M-84 -160 C-84 -214 -40 -228 6 -228 C52 -228 92 -214 92 -160Z", coat) + shape("M-22 -226 L6 -196 L34 -226Z", "#fff8ec")


HEAD = "M-70 -298 C-70 -348 -36 -366 2 -366 C44 -366 74 -344 74 -296 C78 -252 52 -221 8 -221 C-36 -221 -70 -248 -70 -298Z"
FRINGE = "M-72 -290 C-84 -352 -40 -378 4 -378 C52 -378 84 -350 77 -296 C62 -312 52 -322 44 -338 C14 -316 -26 -314 -54 -322Z"
CROP = "M-72 -292 C-82 -350 -44 -380 6 -378 L22 -390 L30 -374 C66 -368 82 -340 75 -306 C60 -334 -10 -346 -52 -326 L-60 -292Z"
LONG = "M-70 -330 C-104 -280 -100 -216 -76 -196 H84 C104 -220 102 -290 72 -334Z"
BOB = "M-70 -330 C-100 -290 -96 -246 -70 -232 H76 C98 -250 98 -296 72 -334Z"

# What lies behind the head, and what before it.
HAIR = {
    "long": lambda c: (shape(LONG, c), shape(FRINGE, c)),
    "bob": lambda c: (shape(BOB, c), shape(FRINGE, c)),
    "bun": lambda c: (disc(-4, -382, 28, c), shape(FRINGE, c)),
    "tails": lambda c: (disc(-82, -330, 26, c) + disc(84, -334, 26, c), shape(FRINGE, c)),
    "curls": lambda c: ("".join(disc(x, y, 30, c) for x, y in [(-72, -290), (76, -296), (-66, -338), (68, -342), (-26, -372), (26, -372)]), shape(FRINGE, c)),
    "crop": lambda c: ("", shape(CROP, c)),
    "bald": lambda c: (disc(-68, -312, 19, c) + disc(72, -314, 16, c), ""),
}
GLASSES = line("M-34 -283 a22 22 0 1 0 44 0 a22 22 0 1 0 -44 0 M22 -283 a22 22 0 1 0 44 0 a22 22 0 1 0 -44 0 M10 -286 H22", "#8f5606")


def moustache(color):
    return shape("M18 -260 C4 -270 -8 -254 -20 -256 C-12 -240 10 -244 18 -252 C26 -244 48 -240 56 -256 C44 -254 32 -270 18 -260Z", color)


def cap(color):
    return shape("M-74 -332 C-88 -392 88 -402 76 -336Z", color) + shape("M-40 -334 Q40 -348 96 -324 Q40 -314 -40 -334Z", "#3d3a4a") + disc(14, -360, 9, "#ffd23f")


def townsperson(skin, hair, color, coat, eyes="open", mouth="smile", extra=""):
    behind, before = HAIR[hair](color)
    cheeks = "".join(f'<ellipse cx="{x}" cy="-257" rx="12" ry="8" fill="#ff7a6b" fill-opacity="0.38"/>' for x in (-27, 57))
    looks = part(f"{'veraz' if hair in ('crop', 'bald') else 'rire'}/eyes_{eyes}") + part(f"rire/mouth_{mouth}") + line("M19 -268 q7 4 0 8", "#a8633a", 3.5)
    return behind + shoulders(coat) + shape(HEAD, skin) + disc(-68, -277, 12, skin) + cheeks + looks + before + extra


def cast(who, coat, *parts):
    return shoulders(coat) + "".join(part(f"{who}/{name}") for name in ("face", "eyes_open", "mouth_smile", "brows_calm", "hair") + parts)


def cat():
    whole = re.search(r"<svg[^>]*>(.*)</svg>", (art / "characters/cat_happy.svg").read_text(), re.S)[1]
    return f'<g transform="translate(-140 -412) scale(0.8)">{whole}</g>'


FAIR, TAN, BROWN, DARK = "#ffd9b3", "#f0b98a", "#c98a56", "#96603a"
AVATARS = {
    "woman": ("#f6c9d4", townsperson(FAIR, "bob", "#6b4226", "#d9556b")),
    "man": ("#bfe0f5", townsperson(TAN, "crop", "#4d3320", "#3f86c9")),
    "mapmaker": ("#cdeab4", cast("rire", "#3f9c8f")),
    "beekeeper": ("#ffe9a0", cast("veraz", "#f4ead2", "hat")),
    "cat": ("#bfe9e2", cat()),
    "postman": ("#ffd9a8", townsperson(FAIR, "crop", "#b5642c", "#35589c", extra=moustache("#b5642c") + cap("#35589c"))),
    "painter": ("#dccbf2", townsperson(BROWN, "curls", "#3a2418", "#f2a91c", mouth="laugh")),
    "grandmother": ("#f9d5bd", townsperson(FAIR, "bun", "#e4e0e6", "#8f62b8", "happy", extra=GLASSES)),
    "grandfather": ("#d3e6c0", townsperson(TAN, "bald", "#eeeae6", "#7a8f45", extra=moustache("#eeeae6"))),
    "singer": ("#bfe0f5", townsperson(FAIR, "long", "#f5cb5c", "#d9556b")),
    "schoolgirl": ("#ffe9a0", townsperson(DARK, "tails", "#2c1c14", "#4fa06a")),
    "captain": ("#bfe9e2", townsperson(BROWN, "crop", "#d8d4d0", "#2c3f6b", "happy", "laugh", cap("#fff8ec"))),
    "librarian": ("#f6c9d4", townsperson(DARK, "crop", "#2c1c14", "#c9603a", extra=GLASSES)),
    "florist": ("#cdeab4", townsperson(TAN, "long", "#2f2430", "#e98aa8", "happy", extra=disc(-50, -346, 17, "#ff8aa8") + disc(-50, -346, 6, "#ffd23f"))),
    # Won in an event, with the dress.
    "events/lanterns": ("#ffd9a8", cast("rire", "#e28a2b") + part("dresses/lanterns/hat")),
    # Won in a season.
    "courier": ("#ffe08a", townsperson(FAIR, "tails", "#b5642c", "#3f9c8f", "happy", "laugh", cap("#d9556b"))),
}

# One that is won is also shown by itself, and so has a frame of its own.
WON = {"events/lanterns", "courier"}
FRAME = ('<rect x="8" y="8" width="224" height="224" rx="21" fill="none" stroke="#ffe9b0" stroke-width="10"/>\n'
         '<rect x="2.5" y="2.5" width="235" height="235" rx="26" fill="none" stroke="#a8701a" stroke-width="5"/>\n')

(art / "avatars").mkdir(exist_ok=True)
for name, (background, figure) in AVATARS.items():
    (art / f"avatars/{name}.svg").write_text(
        '<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240" viewBox="0 0 240 240">\n'
        f'<rect width="240" height="240" rx="26" fill="{background}"/>\n<g transform="translate(116 414)">\n{figure}\n</g>\n'
        f'{FRAME if name in WON else ""}</svg>\n')
