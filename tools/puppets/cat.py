"""The ginger cat, and the foundling. They sit, stand on their feet or sit up, and so have three bodies under one head."""
from dataclasses import dataclass

from parts import Bone, darker, dot, eyes, limb, line, moved, oval, shape, variants

HEIGHT = 400
INK, WHITE = "#4a2408", "#ffffff"


@dataclass
class Look:
    fur: str
    stripe: str
    cream: str
    iris: str
    collar: str = None  # who has one belongs to somebody


GINGER = Look("#f7a247", "#d87320", "#fff3dd", "#b9e06a", collar="#35b6c4")
GREY = Look("#aebccd", "#8394aa", "#ffffff", "#7cc9f2")
FACES = {"eyes": ["open", "happy", "shut", "wide", "narrow", "sad"], "mouth": ["smile", "talk", "sad", "round"]}
LEGS = {"hind_left": -70, "fore_left": 64, "hind_right": -100, "fore_right": 30}


def skeleton():
    def leg(name):
        return Bone(f"leg_{name}", (LEGS[name], -96), box=(LEGS[name] - 36, -132, LEGS[name] + 48, 10), part="body")
    skull = Bone("skull", children=[
        Bone("ear_right", (-62, -316), box=(-124, -418, -14, -280), part="body"),
        Bone("ear_left", (82, -316), box=(34, -418, 144, -280), part="body"),
        Bone("face", box=(-160, -376, 186, -104), part="body"),
        *eyes(FACES["eyes"], (24, -254), (-76, -312, 124, -216)),
        *variants("mouth", FACES["mouth"], (-20, -222, 72, -168), "smile"),
        Bone("brought", (26, -200), prop="envelope", shown=False)])
    on_feet = Bone("on_feet", children=[leg("hind_left"), leg("fore_left"), leg("hind_right"), leg("fore_right"),
                                        Bone("trunk", box=(-150, -204, 116, -46), part="body")], shown=False)
    upright = Bone("upright", children=[
        Bone("paw_left", (74, -126), box=(42, -154, 106, -18), part="body"),
        Bone("belly", box=(-120, -196, 130, 16), part="body"),
        Bone("paw_right", (-58, -126), box=(-90, -154, -26, -18), part="body")], shown=False)
    body = Bone("hips", children=[Bone("tail", (-84, -44), box=(-206, -226, -50, -8), part="body"), on_feet,
                                  Bone("seated", box=(-116, -196, 124, 12), part="body"), upright,
                                  Bone("nape", (10, -170), [Bone("neck", children=[skull])])])
    return Bone("Root_M", (0, 0), [Bone("shadow", box=(-160, -36, 160, 36)), Bone("bed", prop="bed", shown=False),
                                   Bone("box_inside", prop="box_inside", shown=False), body, Bone("box", prop="box", shown=False)])


def eye(x, kind, look):
    if kind == "happy":
        return line(f"M{x - 22} -250 Q{x} -286 {x + 22} -250", INK, 11)
    if kind == "shut":
        return line(f"M{x - 22} -256 Q{x} -238 {x + 22} -256", INK, 10)
    pupil = 8 if kind == "wide" else 17
    shapes = [oval(x, -260, 26, 30, look.iris, 7), oval(x + 3, -260, pupil, pupil + 7, INK), dot(x - 5, -272, 8, WHITE), dot(x + 11, -249, 4, WHITE)]
    inner = 1 if x < 20 else -1
    lids = {"narrow": (-268, -264), "sad": (-266, -288)}
    if kind in lids:
        outside, inside = lids[kind]
        edge = f"M{x - 31 * inner} {outside} L{x + 31 * inner} {inside}"
        shapes += [shape(f"{edge} V-297 H{x - 31 * inner} Z", look.fur, 0), line(edge, INK, 8)]
    return "".join(shapes)


def bonnet():
    """It came with her in the basket."""
    wool, pale = "#f49ab8", "#ffd9e4"
    return [shape("M-104 -314 C-92 -402 112 -402 122 -314 Q10 -358 -104 -314 Z", wool, 9), line("M-58 -360 Q10 -388 78 -360", pale, 9),
            limb("M-106 -316 Q10 -362 124 -316", pale, 20, 7), dot(10, -388, 22, pale, 8)]


def cat(look=GINGER):
    fur, stripe, cream = look.fur, look.stripe, look.cream
    collar = [limb("M-60 -168 Q14 -122 86 -168", look.collar, 18, 7), dot(20, -128, 16, "#ffd23f", 6), dot(15, -133, 4, WHITE)] if look.collar else []
    ear = [shape("M-48 26 L-50 -84 Q-48 -96 -36 -88 L38 -24 Z", fur, 9), shape("M-32 -6 L-33 -62 L8 -26 Z", "#ffb3a6", 0)]
    result = {
        "shadow": [oval(0, 0, 152, 32, INK, opacity=0.1), oval(0, 0, 120, 22, INK, opacity=0.14)],
        "tail": [limb("M-84 -44 C-170 -44 -182 -110 -160 -150 Q-150 -170 -164 -190", fur, 34, 9), line("M-157 -174 Q-158 -182 -164 -190", cream, 34),
                 line("M-180 -112 l24 4 M-164 -66 l18 -14", stripe, 10)],
        "seated": [oval(-72, -14, 36, 18, cream, 8), oval(84, -14, 32, 18, cream, 8),
                   shape("M-88 -18 C-116 -90 -72 -186 8 -186 C88 -186 122 -90 96 -18 Q4 4 -88 -18 Z", fur, 9),
                   shape("M-24 -14 C-44 -80 -24 -150 18 -150 C60 -150 74 -80 58 -14 Z", cream, 0),
                   line("M-88 -92 l26 8 M-92 -62 l28 4 M98 -88 l-16 6", stripe, 10),
                   line("M-34 -80 L-32 -24 M14 -70 V-20 M62 -80 L60 -24", darker(fur, 0.7), 6),
                   oval(-10, -14, 27, 18, cream, 8), oval(42, -14, 27, 18, cream, 8)],
        "trunk": [shape("M-138 -116 C-138 -190 -60 -194 0 -188 C70 -196 106 -170 104 -120 C102 -66 50 -58 -16 -58 C-90 -58 -138 -62 -138 -116 Z", fur, 9),
                  oval(58, -108, 36, 40, cream), line("M-98 -172 l8 34 M-64 -182 l4 40 M-30 -182 l0 34", stripe, 12)],
        "belly": [shape("M-84 -14 C-112 -80 -84 -186 8 -186 C92 -186 122 -80 94 -14 Q4 6 -84 -14 Z", fur, 9),
                  shape("M-40 -10 C-62 -70 -40 -146 12 -148 C62 -146 76 -70 58 -10 Z", cream, 0),
                  line("M-88 -84 l26 6 M-92 -56 l28 3 M100 -84 l-20 5 M104 -56 l-22 3", stripe, 10),
                  oval(-34, -14, 38, 21, cream, 8), oval(54, -14, 38, 21, cream, 8)],
        **{f"paw_{side}": [limb(f"M{x} -126 V-58", fur, 34, 8), dot(x, -46, 20, cream, 8)] for side, x in (("left", 74), ("right", -58))},
        "ear_right": [moved(ear, -62, -316)],
        "ear_left": [f'<g transform="translate(82 -316) scale(-1 1)">{"".join(ear)}</g>'],
        "face": [*collar,
                 shape("M10 -366 C92 -366 142 -320 142 -256 C142 -192 86 -156 10 -156 C-66 -156 -122 -192 -122 -256 C-122 -320 -72 -366 10 -366 Z", fur, 9),
                 line("M20 -358 v40 M-10 -355 l5 32 M50 -354 l-5 30", stripe, 12), line("M-114 -262 l26 6 M-110 -230 l24 -2 M134 -260 l-14 4", stripe, 10),
                 oval(26, -204, 64, 40, cream), oval(-62, -214, 18, 11, "#ff7a6b", opacity=0.4), oval(108, -214, 13, 10, "#ff7a6b", opacity=0.4),
                 shape("M12 -230 Q26 -238 40 -230 Q36 -216 26 -215 Q16 -216 12 -230 Z", "#e8665a", 4),
                 line("M-92 -208 l-58 -10 M-90 -194 l-56 8 M124 -208 l52 -10 M122 -194 l50 8", WHITE, 6)],
        "mouth_smile": [line("M-4 -204 Q10 -188 26 -208 Q42 -188 56 -204 M26 -214 v6", INK, 7)],
        "mouth_talk": [shape("M0 -206 Q14 -200 26 -208 Q38 -200 52 -206 Q46 -174 26 -174 Q6 -174 0 -206 Z", "#b5333a", 6), oval(26, -184, 12, 6, "#ff9a9a")],
        "mouth_sad": [line("M4 -190 Q14 -204 26 -204 Q38 -204 48 -190 M26 -214 v10", INK, 7)],
        "mouth_round": [oval(26, -192, 11, 14, "#b5333a", 6)]}
    for name, x in LEGS.items():
        far = name.endswith("left")
        result[f"leg_{name}"] = [limb(f"M{x} -96 V-24", darker(fur, 0.9) if far else fur, 36, 8),
                                 oval(x + 7, -15, 28, 17, darker(cream, 0.94) if far else cream, 8)]
    result.update({f"eyes_{kind}": [eye(-30, kind, look), eye(78, kind, look)] for kind in FACES["eyes"]})
    if not look.collar:
        result["face"] += bonnet()
        result["boxes"] = {"face": (-160, -420, 186, -104)}
    return result
