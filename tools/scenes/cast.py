"""The game's people and cats as still figures: the puppets' parts, turned about their joints as in a clip.

They stand at (0, 0) and look to the right, HEIGHT pixels tall.
"""
import re

import cat as cats
import people
from clips import CAT_AT_REST, PERSON_AT_REST, arms
from parts import dot, limb, line, moved, oval, shape

HEIGHT = people.HEIGHT
AKIMBO = dict(arm_right=-48, forearm_right=88)

POSES = {
    "wave": dict(mouth="laugh", brows="up", skull=6, chest=2, **arms(-12, 12, 128, 26)),
    "cheer": dict(eyes="happy", brows="up", mouth="laugh", skull=4, hips=(0, 14), leg_right=-12, leg_left=10, **arms(-142, -18, 142, 18)),
    "point": dict(mouth="talk", brows="up", chest=-4, **AKIMBO, arm_left=96, forearm_left=6),
    "point_up": dict(mouth="laugh", brows="up", skull=9, chest=3, **AKIMBO, arm_left=138, forearm_left=4),
    "lift": dict(mouth="laugh", brows="up", skull=5, **arms(-10, 14, 98, 34)),
    "offer": dict(mouth="laugh", brows="up", chest=-3, **arms(30, 52, 44, 44)),
    "shrug": dict(brows="up", mouth="flat", skull=8, **arms(-38, -80, 38, 80)),
    "surprise": dict(eyes="wide", brows="up", mouth="round", chest=4, skull=3, **arms(-46, -100, 50, 96)),
}
CAT_POSES = {
    "sit": dict(skull=4),
    "glad": dict(eyes="happy", mouth="talk", skull=8, tail=-10),
    "look_up": dict(skull=14, tail=-12),
    "sleep": dict(seated=False, on_feet=True, hips=(0, -50), nape=(66, -66), tail=(-30, 40), skull=-10, eyes="shut",
                  leg_fore_right=84, leg_fore_left=84, leg_hind_right=84, leg_hind_left=84),
    "walk": dict(seated=False, on_feet=True, nape=(74, 0), tail=(-24, 92), leg_fore_right=24, leg_hind_left=24, leg_fore_left=-20, leg_hind_right=-20),
}


def _person(skeleton, drawings, pose, held, shadow, **changes):
    pose = {**PERSON_AT_REST, **POSES[pose], **changes}
    drawings = drawings if shadow else {**drawings, "shadow": []}
    return skeleton.posed(drawings, pose, people.FACES, {f"grip_{side}": shapes for side, shapes in held.items()})


def marta(pose, dress="travel", shadow=True, left=(), right=(), **changes):
    """Her left hand is the far one, on the right of the picture."""
    drawings = {**people.mapmaker(), **people.outfits()[dress]}
    return _person(people.skeleton(people.HER_SHOULDERS), drawings, pose, {"left": left, "right": right}, shadow, **changes)


def beekeeper(pose, shadow=True, left=(), right=(), **changes):
    return _person(people.skeleton(people.HIS_SHOULDERS), people.beekeeper(), pose, {"left": left, "right": right}, shadow, **changes)


def _hair(kind, colour):
    """What lies behind the head, and what before it."""
    fringe = shape("M-72 -290 C-84 -352 -40 -378 4 -378 C52 -378 84 -350 77 -296 C62 -312 52 -322 44 -338 C14 -316 -26 -314 -54 -322 Z", colour)
    return {"bob": ([shape("M-70 -330 C-100 -290 -96 -246 -70 -232 H76 C98 -250 98 -296 72 -334 Z", colour)], [fringe]),
            "bun": ([dot(-4, -382, 28, colour, 4)], [fringe]),
            "tails": ([dot(-82, -330, 26, colour, 4), dot(84, -334, 26, colour, 4)], [fringe]),
            "crop": ([], [shape("M-72 -292 C-82 -350 -44 -380 6 -378 L22 -390 L30 -374 C66 -368 82 -340 75 -306 C60 -334 -10 -346 -52 -326 L-60 -292 Z", colour)]),
            "cap": ([], [shape("M-72 -306 Q-84 -282 -70 -268 Q-58 -276 -54 -300 L-50 -330 H66 L74 -290 Q86 -310 74 -336 Z", "#b5642c"),
                         shape("M18 -260 C4 -270 -8 -254 -20 -256 C-12 -240 10 -244 18 -252 C26 -244 48 -240 56 -256 C44 -254 32 -270 18 -260 Z", "#b5642c"), shape("M-74 -332 C-88 -392 88 -402 76 -336 Z", colour), shape("M-40 -334 Q40 -348 96 -324 Q40 -314 -40 -334 Z", "#3d3a4a")])}[kind]


def neighbour(pose, hair, colour, coat, skin="#f7c59f", trousers="#6b5a6e", skirt=False, shadow=True, left=(), right=(), **changes):
    """Somebody of the town."""
    behind, before = _hair(hair, colour)
    drawings = {**people.limbs(people.HER_SHOULDERS, coat, coat, None, trousers, "#7a4a34", leg_width=20),
                **people.hands(people.HER_SHOULDERS, skin, 12), **people.expressions("#6a4a2a", 0.9, skirt, skin, "#4a3020" if hair == "cap" else people.darker(colour, 0.8), 4.5),
                "shadow": people.SHADOW, "face": behind + people.head(skin), "hair": before + [line("M19 -268 q7 4 0 8", people.darker(skin, 0.75), 3.5)],
                "torso": [shape(people.BODICE, coat), shape("M-14 -223 H26 L7 -192 Z", "#fffaf0", 3)],
                "skirt": people.flared_skirt(coat, -70, 52) if skirt else [shape("M-37 -138 H37 Q40 -116 34 -104 H-34 Q-40 -116 -37 -138 Z", coat)]}
    return _person(people.skeleton(people.HER_SHOULDERS), drawings, pose, {"left": left, "right": right}, shadow, **changes)


def cat(pose, look=cats.GINGER, shadow=True, **changes):
    pose = {**CAT_AT_REST, **CAT_POSES[pose], **changes}
    drawings = cats.cat(look) | ({} if shadow else {"shadow": []})
    return cats.skeleton().posed(drawings, pose, cats.FACES)


# What a hand holds, drawn around it.

def lantern(colour="#f2922c"):
    return [line("M0 -4 V18", "#6b4a2c", 4), shape("M-22 22 H22 Q40 50 22 78 H-22 Q-40 50 -22 22 Z", colour), shape("M-9 24 Q-20 50 -9 76 M9 24 Q20 50 9 76", "#ffd76a", 0),
            line("M-9 25 Q-20 50 -9 75 M9 25 Q20 50 9 75", "#ffd76a", 4), limb("M-18 21 h36 M-18 79 h36", "#a5482f", 7, 3), oval(0, 50, 10, 16, "#fff2a8")]


def letter():
    return [moved([shape("M-42 -28 h84 v56 h-84 Z", "#fff4dc"), line("M-41 -27 L0 6 L41 -27", "#b08a5a", 4), dot(0, 6, 10, "#d9453a", 3)], 18, -18, -8)]


def flag(colour="#e5533f"):
    return [limb("M0 30 V-86", "#a5632f", 6, 3), shape("M4 -84 Q34 -96 56 -80 Q76 -68 92 -78 L88 -36 Q64 -26 48 -40 Q26 -54 4 -42 Z", colour)]


def tinted(svg, colour, share):
    """The same, as seen through air or light of this colour."""
    tone = [int(colour[i:i + 2], 16) for i in (1, 3, 5)]

    def mixed(found):
        own = [int(found[0][i:i + 2], 16) for i in (1, 3, 5)]
        return "#" + "".join(f"{round(a * (1 - share) + b * share):02x}" for a, b in zip(own, tone))
    return re.sub(r"#[0-9a-fA-F]{6}\b", mixed, svg)
