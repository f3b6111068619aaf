"""The mapmaker with her outfits, and the beekeeper. They share one skeleton, and so their clips."""
from parts import Bone, darker, dot, eyes, limb, line, moved, oval, props, shape, variants

HEIGHT = 380
INK, WHITE, BRASS, LEATHER, STRAW = "#4a2408", "#fffaf0", "#ffd23f", "#a5632f", "#f3d27a"
FACES = {"eyes": ["open", "happy", "shut", "wide", "narrow"], "brows": ["calm", "up", "sad", "angry"],
         "mouth": ["smile", "talk", "laugh", "sad", "round", "flat"], "held": ["letter", "lantern", "cup", "watch", "gift", "handkerchief"],
         "hugged": ["parcel", "cat", "chart"]}


def arm(side, x):
    held = props("held", FACES["held"]) if side == "left" else []
    hand = Bone(f"hand_{side}", (x, -128), [Bone(f"grip_{side}", (x, -120), held)], (x - 22, -146, x + 22, -102), "body")
    forearm = Bone(f"forearm_{side}", (x, -166), [hand], (x - 22, -186, x + 22, -118), "dress")
    return Bone(f"arm_{side}", (x, -204), [forearm], (x - 24, -226, x + 24, -146), "dress")


def leg(side, x):
    return Bone(f"leg_{side}", (x, -118), box=(x - 26, -140, x + 42, 6), part="dress")


def skeleton(shoulders):
    """The near arm and leg are the right ones."""
    skull = Bone("skull", children=[
        Bone("face", box=(-112, -392, 96, -190), part="body"),
        *eyes(FACES["eyes"], (16, -279), (-38, -312, 68, -256)),
        *variants("mouth", FACES["mouth"], (-10, -260, 46, -222), "smile"),
        Bone("hair", box=(-96, -384, 92, -220), part="body"),
        *variants("brows", FACES["brows"], (-38, -330, 68, -296), "calm"),
        Bone("hat", box=(-128, -428, 128, -280), part="dress")])
    chest = Bone("chest", children=[
        arm("left", shoulders - 4),
        Bone("skirt", box=(-76, -150, 76, -46), part="dress"),
        Bone("torso", box=(-74, -238, 74, -84), part="dress"),
        *props("hugged", FACES["hugged"]),
        Bone("neck", (0, -222), [skull]),
        arm("right", -shoulders)])
    hips = Bone("hips", (0, -125), [leg("left", 17), leg("right", -17), chest])
    return Bone("Root_M", (0, 0), [Bone("shadow", box=(-70, -22, 78, 22)), Bone("seat", prop="suitcase", shown=False), hips])


def limbs(shoulders, sleeve, forearm, cuff, trousers, boots, arm_width=21, leg_width=22, boot_top=-44):
    result = {}
    for side, x, hip, light in (("left", shoulders - 4, 17, 0.93), ("right", -shoulders, -17, 1)):
        def lit(color):
            return color if light == 1 else darker(color, light)
        result[f"arm_{side}"] = [limb(f"M{x} -204 V-166", lit(sleeve), arm_width + 2)]
        result[f"forearm_{side}"] = [limb(f"M{x} -164 V-140", lit(forearm), arm_width - 2),
                                     line(f"M{x} -171 V-164", lit(sleeve if sleeve == forearm else forearm), arm_width - 2)]
        if cuff:
            y = -140 if sleeve == forearm else -166
            result[f"forearm_{side}"].append(limb(f"M{x - arm_width / 2 + 1} {y} h{arm_width - 2}", lit(cuff), 8, 3))
        half = leg_width / 2 + 3
        result[f"leg_{side}"] = [
            limb(f"M{hip} -118 V-30", lit(trousers), leg_width),
            shape(f"M{hip - half} {boot_top} H{hip + half} V-24 Q{hip + 34} -22 {hip + 34} -6 V-1 H{hip - half} Z", lit(boots)),
            line(f"M{hip - half + 1} -2 H{hip + 33}", darker(boots, 0.45), 6),
            limb(f"M{hip - half + 1} {boot_top} H{hip + half - 1}", lit(darker(boots, 0.86)), 7, 3),
            oval(hip + 21, -15, 6, 3, WHITE, opacity=0.3)]
    return result


def hands(shoulders, skin, size):
    return {f"hand_{side}": [oval(x + size - 2, -127, 5, 7, skin, 3), dot(x, -122, size, skin, 3.5)]
            for side, x in (("left", shoulders - 4), ("right", -shoulders))}


def eye(x, kind, iris, size, lashes, skin):
    outward = -1 if x < 16 else 1
    if kind == "happy":
        return [line(f"M{x - 12} -278 Q{x} -297 {x + 12} -278", INK, 5.5)]
    if kind == "shut":
        return [line(f"M{x - 12} -281 Q{x} -271 {x + 12} -281", INK, 5)]
    rx, ry = 11.5 * size, 15.5 * size
    if kind == "wide":
        return [oval(x, -284, rx + 3, ry + 3, WHITE, 3), dot(x + 1, -283, 7.5, INK), dot(x - 1.5, -286, 2.6, WHITE)]
    shapes = [oval(x, -283, rx, ry, INK), oval(x + 0.5, -283 + ry * 0.36, rx * 0.7, ry * 0.48, iris),
              oval(x + 1, -283, rx * 0.5, ry * 0.5, INK), dot(x - rx * 0.3, -283 - ry * 0.42, 4.6 * size, WHITE),
              dot(x + rx * 0.42, -283 + ry * 0.35, 2 * size, WHITE)]
    if kind == "narrow":
        return shapes + [shape(f"M{x - 14} -301 h28 v13 h-28 Z", skin, 0), line(f"M{x - 13} -288 h26", INK, 4.5)]
    return shapes + ([line(f"M{x + outward * 8} -292 l{outward * 8} -5", INK, 4)] if lashes else [])


def expressions(iris, eye_size, lashes, skin, brow, brow_width):
    result = {f"eyes_{kind}": [s for x in (-12, 44) for s in eye(x, kind, iris, eye_size, lashes, skin)] for kind in FACES["eyes"]}
    for kind, (outer, middle, inner) in {"calm": (-308, -315, -310), "up": (-313, -324, -316), "sad": (-304, -308, -317),
                                         "angry": (-315, -311, -303)}.items():
        path = f"M-24 {outer} Q-12 {middle} -1 {inner} M56 {outer} Q45 {middle} 34 {inner}"
        result[f"brows_{kind}"] = [limb(path, brow, brow_width, 2) if brow_width > 5 else line(path, brow, brow_width)]
    tongue, inside = "#ff9a9a", "#a82f3a"
    result.update(
        mouth_smile=[line("M5 -251 Q18 -238 31 -251", "#8a3324", 4.5)],
        mouth_talk=[shape("M7 -251 Q18 -249 29 -251 Q29 -235 18 -235 Q7 -235 7 -251 Z", inside, 3), oval(18, -239.5, 6, 3, tongue)],
        mouth_laugh=[shape("M1 -254 Q18 -251 35 -254 Q33 -229 18 -229 Q3 -229 1 -254 Z", inside, 3), oval(18, -235, 8, 4.5, tongue),
                     line("M7 -249.5 Q18 -248 29 -249.5", WHITE, 4)],
        mouth_sad=[line("M7 -241 Q18 -252 29 -241", "#8a3324", 4.5)],
        mouth_round=[oval(18, -242, 7, 9, inside, 3)],
        mouth_flat=[line("M10 -244 Q19 -243 28 -248", "#8a3324", 4.5)])
    return result


def head(skin):
    return [shape("M-70 -298 C-70 -348 -36 -366 2 -366 C44 -366 74 -344 74 -296 C78 -252 52 -221 8 -221 C-36 -221 -70 -248 -70 -298 Z", skin),
            oval(-68, -277, 11, 14, skin, 3.5), line("M-70 -282 q6 3 2 11", darker(skin, 0.78), 3),
            oval(-27, -257, 14, 9, "#ff7a6b", opacity=0.38), oval(57, -257, 11, 8, "#ff7a6b", opacity=0.38)]


SHADOW = [oval(4, 0, 68, 19, INK, opacity=0.1), oval(4, 0, 52, 13, INK, opacity=0.14)]

# The mapmaker

HER_SHOULDERS, HER_SKIN, HER_HAIR = 38, "#ffd9b3", "#a8482a"
BODICE = "M-30 -220 Q0 -230 30 -220 Q42 -212 40 -186 L36 -132 Q0 -122 -36 -132 L-42 -186 Q-44 -212 -30 -220 Z"


def mapmaker():
    shine, shade = "#d0703f", darker(HER_HAIR, 0.8)
    pencil = moved([limb("M-40 0 H26", BRASS, 6, 2.5), shape("M27 -5 L38 0 L27 5 Z", "#ffe9c4", 2.5), line("M-40 0 h4", "#ff8a8a", 6)],
                   -72, -358, 142)
    behind = [dot(-62, -348, 29, HER_HAIR, 4), line("M-80 -350 q6 -16 24 -14 M-74 -338 q0 -12 10 -14", shine, 4), pencil,
              shape("M-74 -310 C-96 -270 -90 -232 -72 -218 Q-58 -208 -48 -220 Q-30 -210 -20 -226 H50 Q70 -212 80 -230 "
                    "C90 -250 86 -290 76 -312 Z", shade)]
    freckles = [dot(x, y, 1.7, "#c9794a") for x, y in ((-33, -260), (-25, -256), (-20, -262), (53, -260), (61, -257))]
    fringe = shape("M-66 -272 C-92 -310 -76 -376 2 -376 C62 -376 90 -336 77 -278 C70 -296 66 -318 44 -336 "
                   "C34 -322 10 -320 -2 -322 Q4 -328 4 -334 C-12 -320 -34 -316 -48 -316 Q-52 -290 -58 -268 Q-60 -280 -66 -272 Z", HER_HAIR)
    return {"shadow": SHADOW,
            "face": behind + head(HER_SKIN) + freckles + [line("M19 -268 q7 4 0 8", "#d98a5c", 3.5)],
            "hair": [fringe, line("M-50 -344 Q-30 -364 0 -364 M14 -363 q12 1 20 6", shine, 6), line("M44 -336 q-2 -14 -10 -22", shade, 3.5)],
            **hands(HER_SHOULDERS, HER_SKIN, 12), **expressions("#4fa06a", 1, True, HER_SKIN, "#7a3018", 4.5)}


def flared_skirt(color, hem, width):
    outline = f"M-36 -138 H36 Q{width - 8} -110 {width} {hem} Q0 {hem + 18} {-width} {hem} Q{8 - width} -110 -36 -138 Z"
    return [shape(outline, color), line(f"M-22 -120 L{-width * 0.6} {hem - 2} M24 -120 L{width * 0.6} {hem - 2}", darker(color, 0.82), 3.5)]


def sun_hat(band):
    return [moved([oval(0, 0, 112, 23, STRAW, 4), shape("M-58 -2 C-60 -62 56 -62 56 -2 Q0 14 -58 -2 Z", STRAW),
                   shape("M-57 -18 Q0 -4 55 -18 L56 -2 Q0 14 -58 -2 Z", band, 3),
                   line("M-92 2 q14 9 34 11 M66 12 q16 -3 26 -10 M-30 -38 q14 -6 28 -6", darker(STRAW, 0.84), 3)], 2, -347, -6)]


def travel():
    coat, scarf = "#2fa39a", "#f6b93b"
    satchel = [line("M30 -214 L-26 -134", darker(LEATHER), 11), line("M30 -214 L-26 -134", LEATHER, 6),
               limb("M-44 -132 l-12 -22", "#fff1cf", 11, 3), shape("M-58 -136 h44 v30 q0 9 -9 9 h-26 q-9 0 -9 -9 Z", LEATHER),
               shape("M-58 -136 h44 v12 q-22 12 -44 0 Z", "#c07c42", 3), dot(-36, -118, 4, BRASS, 2)]
    return {**limbs(HER_SHOULDERS, coat, coat, "#fff1cf", "#5b4a63", LEATHER, leg_width=18),
            "skirt": flared_skirt(coat, -78, 54) + [line("M12 -130 L15 -70", darker(coat), 3.5)],
            "torso": [shape(BODICE, coat), line("M10 -210 L12 -128", darker(coat), 3.5), dot(22, -168, 4, BRASS, 2), dot(22, -150, 4, BRASS, 2),
                      *satchel, shape("M12 -212 l22 -2 l6 40 l-22 4 Z", scarf), line("M19 -182 l17 -3", "#e0603a", 4),
                      limb("M-28 -218 Q2 -200 32 -218", scarf, 16)]}


def overalls():
    denim, shirt, red = "#4f86c6", "#fff4e0", "#e5533f"
    stripes = line("M-39 -200 H37 M-39 -184 H37 M-37 -168 H36", red, 5)
    knot = [shape("M0 0 Q-26 -34 -34 -10 Q-24 4 0 0 Z", red), shape("M0 0 Q18 -40 32 -18 Q26 0 0 0 Z", red), dot(0, -1, 8, red, 3.5)]
    return {**limbs(HER_SHOULDERS, shirt, HER_SKIN, red, denim, "#f6b93b", leg_width=27, boot_top=-32),
            "skirt": [shape("M-37 -138 H37 Q40 -112 33 -100 H-33 Q-40 -112 -37 -138 Z", denim, 0),
                      line("M-37 -138 Q-39 -116 -33 -100 M37 -138 Q39 -116 33 -100", darker(denim), 4)],
            "torso": [shape(BODICE, shirt), stripes, limb("M-16 -188 L-22 -219 M24 -188 L24 -219", denim, 7, 3),
                      shape("M-22 -192 H30 V-158 L38 -150 L37 -128 Q0 -120 -37 -128 L-39 -150 L-22 -158 Z", denim),
                      limb("M12 -168 l4 -16", LEATHER, 4, 2), shape("M-8 -172 h26 v14 q-13 12 -26 0 Z", "#6ea0da", 3),
                      dot(-15, -186, 4, BRASS, 2), dot(23, -186, 4, BRASS, 2), dot(-24, -138, 5, WHITE), dot(-16, -143, 2.5, WHITE)],
            "hat": [limb("M-72 -312 C-56 -352 10 -376 62 -350", red, 15), moved(knot, 22, -368, 10),
                    *[dot(x, y, 3, WHITE) for x, y in ((-62, -326), (-44, -344), (-22, -354), (0, -360), (46, -356), (2, -384), (42, -382))]]}


def postmistress():
    navy, red = "#3d5a9e", "#d9453a"
    cap = [shape("M-54 0 L-62 -36 Q0 -62 62 -36 L54 0 Q0 12 -54 0 Z", navy), shape("M-57 -14 Q0 -2 57 -14 L54 0 Q0 12 -54 0 Z", red, 3),
           shape("M-14 6 Q30 8 54 0 Q78 8 78 18 Q30 26 -14 6 Z", "#4a4258"), shape("M4 -38 h28 v18 h-28 Z", BRASS, 2.5),
           line("M5 -37 l13 9 l13 -9", darker(BRASS), 2.5)]
    return {**limbs(HER_SHOULDERS, navy, navy, red, "#fff4e0", "#5a4048", leg_width=17, boot_top=-30),
            "skirt": flared_skirt(red, -68, 60) + [line("M-53 -76 Q0 -60 53 -76", BRASS, 4)],
            "torso": [shape(BODICE, navy), shape("M-38 -142 H37 L46 -116 Q20 -108 8 -124 Q-12 -106 -47 -116 Z", navy),
                      shape("M-14 -222 H26 L7 -188 Z", WHITE, 3), shape("M7 -208 l-14 -7 v14 Z M7 -208 l14 -7 v14 Z", red, 2.5),
                      *[dot(x, y, 3.8, BRASS, 2) for x in (-6, 20) for y in (-178, -161)],
                      limb("M-35 -141 Q0 -135 35 -141", LEATHER, 7, 2.5), shape("M1 -145 h13 v13 h-13 Z", BRASS, 2.5)],
            "hat": [moved(cap, 4, -354, -5)]}


def flower(x, y, color):
    petals = [dot(x + dx, y + dy, 7, color, 2) for dx, dy in ((0, -9), (9, -3), (6, 8), (-6, 8), (-9, -3))]
    return "".join(petals) + dot(x, y, 5, BRASS, 2)


def festive():
    plum, cream = "#c45a9a", "#fff4e0"
    wreath = ((-62, -328, cream), (-36, -352, "#ff9ec4"), (-4, -364, cream), (30, -362, "#ffb45e"), (58, -346, cream))
    return {**limbs(HER_SHOULDERS, cream, HER_SKIN, plum, HER_SKIN, plum, leg_width=16, boot_top=-24),
            "skirt": [*[dot(x, -62 - abs(x) * abs(x) / 420, 9, cream, 2.5) for x in range(-60, 61, 15)], *flared_skirt(plum, -72, 66),
                      flower(-30, -90, cream), flower(32, -90, cream)],
            "torso": [shape(BODICE, cream), shape("M-41 -194 Q-16 -186 6 -194 Q24 -188 39 -194 L36 -132 Q0 -122 -36 -132 Z", plum),
                      line("M-2 -184 l16 10 l-16 10 l16 10 M14 -184 l-16 10 l16 10 l-16 10", cream, 2.5),
                      limb("M-35 -136 Q0 -128 35 -136", BRASS, 8, 2.5)],
            "hat": [limb("M-72 -314 C-56 -356 14 -380 68 -338", "#6fb04a", 8, 3), *[flower(*place) for place in wreath]]}


def winter():
    blue, fur = "#5fa3d8", "#fffaf0"
    cap = [shape("M-68 0 C-74 -76 74 -76 68 0 Z", blue), line("M-34 -44 l8 10 m0 -10 l-8 10 M22 -46 l8 10 m0 -10 l-8 10", fur, 3),
           limb("M-66 0 Q0 16 66 0", fur, 24), dot(2, -62, 15, fur, 4)]
    return {**limbs(HER_SHOULDERS, blue, blue, fur, "#5b4a63", "#e5533f", leg_width=18),
            "skirt": flared_skirt(blue, -78, 58) + [limb("M-55 -80 Q0 -60 55 -80", fur, 13)],
            "torso": [shape(BODICE, blue), limb("M4 -206 L5 -134", fur, 9, 3), limb("M-36 -138 Q0 -130 36 -138", "#e5533f", 8, 3),
                      limb("M-28 -218 Q2 -200 32 -218", fur, 17)],
            "hat": [moved(cap, 2, -344, -5)]}


def sailor():
    navy, red, socks = "#3a62ad", "#e5533f", "#fff4e0"
    cap = [shape("M-60 -14 C-96 -46 -52 -74 4 -74 C60 -74 98 -44 60 -14 Z", WHITE), line("M-56 -44 q14 -14 40 -18", "#d8e2f0", 5),
           shape("M-58 -22 Q0 -6 58 -22 L56 4 Q0 20 -56 4 Z", navy), line("M-40 -3 Q0 6 40 -3", BRASS, 4),
           dot(0, -72, 9, red, 3.5)]
    ribbons = [shape("M-48 -330 q-20 14 -40 12 l6 18 q26 -2 42 -22 Z", navy, 3), shape("M-46 -326 q-12 24 -28 30 l14 12 q18 -14 24 -36 Z", navy, 3)]
    pleats = line(" ".join(f"M{x} -132 L{x * 1.7} -82" for x in (-20, -7, 7, 20)), darker(navy, 0.7), 3.5)
    legs = {f"leg_{side}": [limb(f"M{hip} -118 V-50", HER_SKIN, 16), limb(f"M{hip} -50 V-28", socks, 16), line(f"M{hip - 7} -46 h14", red, 4),
                            *shoe(hip, red)] for side, hip in (("left", 17), ("right", -17))}
    return {**limbs(HER_SHOULDERS, WHITE, WHITE, navy, HER_SKIN, navy), **legs,
            "skirt": [*flared_skirt(navy, -78, 62), pleats, line("M-55 -86 Q0 -68 55 -86", WHITE, 4.5)],
            "torso": [shape(BODICE, WHITE), line("M-37 -142 Q0 -132 37 -142", navy, 6),
                      shape("M-34 -222 Q-46 -204 -44 -180 L-14 -178 L7 -158 L24 -180 L42 -182 Q44 -206 34 -222 L22 -220 L7 -186 L-12 -220 Z", navy),
                      line("M-37 -188 L-12 -187 L7 -169 L22 -188 L36 -189", WHITE, 3.5),
                      shape("M7 -172 l-20 30 l15 -3 l5 9 l6 -9 l13 1 Z", red, 3), dot(7, -172, 7, red, 3)],
            "hat": [*ribbons, moved(cap, 4, -334, -7)]}


def moonlight():
    night, silver, gloves = "#4550a8", "#e4ecff", "#b9c4f4"
    stars = "".join(star(x, y, size, BRASS) for x, y, size in ((-34, -66, 8), (10, -88, 6), (38, -50, 9), (-8, -38, 7), (-22, -106, 5), (24, -118, 4)))
    moon = moved([shape("M8 -26 A22 22 0 1 0 22 8 A18 18 0 0 1 8 -26 Z", BRASS, 3.5)], 6, -372, 20)
    pearls = [dot(x, y, 5, WHITE, 2.5) for x, y in ((-52, -336), (-34, -349), (-15, -357), (32, -357), (50, -349), (66, -335))]
    return {**limbs(HER_SHOULDERS, HER_SKIN, gloves, silver, HER_SKIN, silver, leg_width=16, boot_top=-20),
            "boxes": {"skirt": (-80, -150, 80, -2)},
            "skirt": [shape("M-34 -138 H34 Q46 -90 72 -26 Q40 -10 0 -8 Q-40 -10 -72 -26 Q-46 -90 -34 -138 Z", night),
                      shape("M-72 -26 Q-40 -10 0 -8 Q40 -10 72 -26 L66 -40 Q36 -26 0 -24 Q-36 -26 -66 -40 Z", silver, 3),
                      line("M-16 -126 Q-24 -80 -34 -42 M18 -126 Q24 -90 30 -70", darker(night, 0.75), 3.5), stars],
            "torso": [shape("M-34 -196 Q-16 -208 2 -194 Q20 -208 36 -196 L36 -132 Q0 -122 -36 -132 Z", night),
                      limb("M-32 -210 Q2 -186 36 -210", silver, 12, 3.5), star(4, -190, 10, BRASS), limb("M-34 -137 Q0 -129 35 -137", silver, 6, 2.5)],
            "hat": [limb("M-62 -328 C-40 -366 48 -374 74 -328", silver, 5, 2.5), *pearls, moon]}


def meadow():
    green, cream, yellow = "#6fb65a", "#fff8e4", "#f6c23b"
    checks = line("M-30 -124 L-46 -82 M-10 -124 L-14 -74 M10 -124 L14 -74 M30 -124 L44 -84 M-40 -114 Q0 -102 40 -114 M-50 -92 Q0 -78 50 -92", "#b9e09a", 6)
    puffs = {f"arm_{side}": [limb(f"M{x} -204 V-166", HER_SKIN, 15), oval(x, -202, 17, 19, cream, 4), limb(f"M{x - 9} -184 h18", green, 5, 2.5)]
             for side, x in (("left", HER_SHOULDERS - 4), ("right", -HER_SHOULDERS))}
    return {**limbs(HER_SHOULDERS, HER_SKIN, HER_SKIN, None, HER_SKIN, "#c98a4a", leg_width=16, boot_top=-16), **puffs,
            "skirt": [*flared_skirt(green, -78, 64), checks, shape("M-24 -138 H26 Q36 -110 34 -88 Q4 -72 -32 -88 Q-34 -110 -24 -138 Z", cream, 3.5),
                      flower(-12, -102, "#ff9ec4"), flower(14, -108, yellow)],
            "torso": [shape(BODICE, green), line("M-36 -196 H36 M-38 -178 H37 M-37 -160 H36 M-20 -214 V-130 M2 -214 V-128 M24 -214 V-130", "#b9e09a", 5),
                      shape("M-22 -222 Q4 -186 30 -222 L38 -210 Q6 -170 -32 -208 Z", cream, 3.5), limb("M-35 -138 Q0 -130 36 -138", yellow, 7, 2.5)],
            "hat": [*sun_hat(green), flower(-44, -354, "#ff9ec4"), flower(-24, -350, WHITE), flower(38, -362, yellow)]}


def lanterns():
    amber, red, gold = "#f2922c", "#d9433a", "#ffd76a"
    sleeves = {f"forearm_{side}": [line(f"M{x} -150 V-134", darker(HER_SKIN), 20), line(f"M{x} -150 V-134", HER_SKIN, 13),
                                   shape(f"M{x - 10} -178 H{x + 10} L{x + 19} -140 Q{x} -130 {x - 19} -140 Z", amber),
                                   line(f"M{x - 15} -143 Q{x} -135 {x + 15} -143", red, 5)] for side, x in (("left", HER_SHOULDERS - 4), ("right", -HER_SHOULDERS))}
    globe = [shape("M-34 -138 H34 C76 -128 78 -76 38 -62 H-38 C-78 -76 -76 -128 -34 -138 Z", amber),
             line("M-18 -134 C-42 -116 -42 -82 -20 -66 M18 -134 C42 -116 42 -82 20 -66 M0 -134 V-66", "#ffc46a", 5), limb("M-36 -62 H36", red, 8, 3)]
    lamp = [line("M0 -20 V-10", BRASS, 3.5), shape("M-9 -12 H9 C22 -8 22 12 9 16 H-9 C-22 12 -22 -8 -9 -12 Z", red, 3), line("M-4 -9 q-6 10 0 22 M5 -9 q6 10 0 22", gold, 2.5),
            limb("M-7 -12 h14 M-7 16 h14", gold, 3.5, 1.5), line("M0 18 v12", gold, 4)]
    return {**limbs(HER_SHOULDERS, amber, amber, None, "#fff4e0", red, leg_width=16, boot_top=-22), **sleeves,
            "skirt": globe,
            "torso": [shape(BODICE, amber), shape("M-24 -222 L8 -166 L34 -222 L22 -224 L7 -196 L-12 -224 Z", gold, 3), line("M8 -168 L0 -148", gold, 4),
                      shape("M-38 -162 Q0 -152 37 -162 L36 -132 Q0 -122 -37 -132 Z", red), line("M-35 -147 Q0 -137 35 -147", gold, 4)],
            "hat": [limb("M-68 -318 C-50 -362 14 -380 70 -336", red, 8, 3), moved(lamp, -58, -318, -8), moved(lamp, 66, -330, 8),
                    flower(-34, -354, gold), flower(-14, -364, "#fff4e0")]}


def star(x, y, size, color):
    points = " ".join(f"L{px * size:.1f} {py * size:.1f}" for px, py in ((0.28, -0.28), (1, 0), (0.28, 0.28), (0, 1), (-0.28, 0.28), (-1, 0), (-0.28, -0.28)))
    return moved([shape(f"M0 {-size} {points} Z", color, 2)], x, y)


def shoe(hip, color):
    return [shape(f"M{hip - 11} -28 H{hip + 11} V-22 Q{hip + 32} -20 {hip + 32} -6 V-1 H{hip - 11} Z", color),
            line(f"M{hip - 10} -2 H{hip + 31}", darker(color, 0.45), 6), oval(hip + 20, -14, 6, 3, WHITE, opacity=0.3)]


def outfits():
    return {"travel": travel(), "overalls": overalls(), "postmistress": postmistress(), "festive": festive(),
            "moonlight": moonlight(), "meadow": meadow(), "winter": winter(), "lanterns": lanterns(), "harbor": sailor()}


# The beekeeper

HIS_SHOULDERS, HIS_SKIN = 52, "#f7c59f"


def bee(x, y):
    return moved([oval(-3, -11, 6, 8, "#e6f6ff", 2), oval(6, -10, 5, 7, "#e6f6ff", 2), oval(0, 0, 13, 9, BRASS, 2.5),
                  line("M-5 -7 v14 M2 -7 v14", INK, 3.5), dot(8, -2, 1.8, INK)], x, y, -12)


def top_hat(color, band):
    return [moved([shape("M-46 0 L-52 -66 Q0 -78 52 -66 L46 0 Z", color), shape("M-48 -22 Q0 -10 48 -22 L46 0 Q0 12 -46 0 Z", band, 3),
                   oval(0, 2, 84, 15, color, 4), shape("M-13 -24 h26 v22 h-26 Z", BRASS, 3), line("M-36 -58 q10 -5 24 -6", WHITE, 4)], 2, -348, -6)]


def beekeeper(apron="#e9a52f"):
    grey, smock = "#f1ece4", "#fff4dc"
    beard = shape("M-62 -274 Q-50 -246 -26 -244 Q18 -270 58 -246 Q70 -250 75 -270 C84 -226 56 -196 14 -196 C-36 -196 -70 -226 -62 -274 Z", grey)
    moustache = shape("M19 -262 C4 -272 -10 -252 -24 -256 C-18 -240 8 -242 19 -253 C30 -242 52 -241 58 -256 C46 -252 34 -272 19 -262 Z", WHITE, 3.5)
    veil = shape("M-104 -340 Q-116 -310 -100 -288 Q-84 -296 -74 -290 L-66 -340 Z", "#ffffff", 0, 0.6) + line(
        "M-104 -340 Q-116 -310 -100 -288 Q-84 -296 -74 -290 M-92 -336 q-6 22 2 44 M-108 -314 h36", "#c9bfae", 2)
    comb = "".join(shape(f"M{x} {y - 8} l7 4 v8 l-7 4 l-7 -4 v-8 Z", "#ffe08a", 2) for x, y in ((2, -166), (17, -166), (9.5, -153)))
    return {**limbs(HIS_SHOULDERS, smock, smock, apron, "#8a6a48", "#5f9a48", 26, 28, -52),
            **hands(HIS_SHOULDERS, HIS_SKIN, 14), **expressions("#5a8fc0", 0.78, False, HIS_SKIN, grey, 8),
            "shadow": SHADOW,
            "face": head(HIS_SKIN) + [beard, line("M-30 -222 q6 10 14 12 M44 -216 q8 -4 12 -12", "#cfc6b8", 3)],
            "hair": [shape("M-72 -330 Q-86 -306 -72 -290 Q-62 -296 -56 -284 Q-48 -306 -52 -330 Z", grey, 3.5), moustache,
                     oval(20, -268, 13, 10.5, "#f5a085", 3), oval(16, -272, 4, 2.5, WHITE, opacity=0.6)],
            "hat": [veil, *sun_hat("#5f9a48"), bee(88, -392)],
            "skirt": [shape("M-58 -134 H58 L54 -92 Q0 -78 -54 -92 Z", smock)],
            "torso": [shape("M-38 -222 Q0 -232 38 -222 C62 -206 68 -150 58 -116 Q0 -100 -58 -116 C-66 -150 -62 -206 -38 -222 Z", smock),
                      limb("M-18 -190 L-26 -220 M34 -190 L34 -220", apron, 6, 3),
                      shape("M-24 -194 H40 Q44 -160 56 -146 Q58 -116 50 -96 Q6 -84 -40 -96 Q-46 -120 -44 -146 Q-28 -160 -24 -194 Z", apron),
                      comb, shape("M-14 -132 h46 v14 q-23 16 -46 0 Z", darker(apron, 0.9), 3)]}
