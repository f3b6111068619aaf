"""The boxes of rewards: each colour has a shape of its own. A box and its lid lie in separate pictures, and once more together."""
from iso import dark, light

WIDTH, BOX, LID = 240, 170, 130
GOLD, GOLD_INK = "#ffcf4a", "#8f5a10"


def path(d, fill="none", edge=None, width=7, opacity=1):
    stroke = f' stroke="{edge}" stroke-width="{width}"' if edge else ""
    return f'<path d="{d}" fill="{fill}"{stroke}' + (f' opacity="{opacity}"' if opacity < 1 else "") + "/>"


def disc(x, y, r, fill, edge=None, width=5):
    return path(f"M{x - r} {y}a{r} {r} 0 1 0 {2 * r} 0a{r} {r} 0 1 0 {-2 * r} 0Z", fill, edge, width)


def shadow(half=112):
    return path(f"M{120 - half} 156a{half} 13 0 1 0 {2 * half} 0a{half} 13 0 1 0 {-2 * half} 0Z", "#4a2408", opacity=0.25)


def bow(y, colour, ink):
    return (path(f"M120 {y}C98 {y - 46} 54 {y - 68} 44 {y - 40}C36 {y - 14} 78 {y + 2} 120 {y}ZM120 {y}C142 {y - 46} 186 {y - 68} 196 {y - 40}C204 {y - 14} 162 {y + 2} 120 {y}Z", colour, ink, 6)
            + path(f"M108 {y - 8}Q88 {y - 34} 66 {y - 36}M132 {y - 8}Q152 {y - 34} 174 {y - 36}", edge=dark(colour, 0.25), width=6) + disc(120, y - 4, 17, light(colour, 0.25), ink, 6))


def hat_box():
    """Round, with stripes."""
    blue, ink = "#5aa2e6", "#22508c"
    stripes = "".join(path(f"M{x - 9} 8h18V{y}h-18Z", "#e6f2fd") for x, y in ((54, 147), (98, 154), (142, 154), (186, 147)))
    box = shadow() + path("M24 6V128Q26 156 120 158Q214 156 216 128V6Z", blue, ink) + stripes + path("M27 12H213V30H27Z", ink, opacity=0.3) + path("M24 6V128Q26 156 120 158Q214 156 216 128V6Z", edge=ink)
    lid = (path("M8 88Q8 64 120 62Q232 64 232 88V106Q230 124 120 126Q10 124 8 106Z", blue, ink) + path("M12 90Q22 106 120 108Q218 106 228 90", edge=ink, width=4, opacity=0.5)
           + path("M30 82Q60 72 120 72", edge="#ffffff", width=8, opacity=0.6) + path("M104 66h32v58h-32Z", "#fff4dc", ink, 5) + bow(72, "#fff4dc", ink))
    return box, lid


def coffer():
    """A trunk of painted wood with an arched lid."""
    purple, ink = "#9a68d0", "#4a2874"
    planks = path("M30 56H210M30 104H210", edge=dark(purple, 0.3), width=5)
    bands = "".join(path(f"M{x} 4h26v150h-26Z", GOLD, GOLD_INK, 5) + disc(x + 13, 40, 4, GOLD_INK) + disc(x + 13, 132, 4, GOLD_INK) for x in (46, 168))
    box = shadow() + path("M20 4H220V142Q220 156 206 156H34Q20 156 20 142Z", purple, ink) + planks + path("M24 8H216V30H24Z", ink, opacity=0.3) + bands
    lid = (path("M8 124V92Q8 34 66 34H174Q232 34 232 92V124Z", light(purple, 0.1), ink) + path("M26 92Q28 52 66 50H112", edge="#ffffff", width=8, opacity=0.45)
           + "".join(path(f"M{x} 124V{36}h26V124Z", GOLD, GOLD_INK, 5) for x in (46, 168)) + path("M8 104H232V124H8Z", dark(purple, 0.12), ink, 6)
           + path("M98 90h44v30q-22 16 -44 0Z", GOLD, GOLD_INK, 6) + disc(120, 104, 6, GOLD_INK) + path("M120 106v10", edge=GOLD_INK, width=6))
    return box, lid


def treasure():
    """Of gold, with stones and a crown."""
    gold, ink = "#f7b92e", "#8a4f08"
    stones = "".join(path(f"M{x} 60l17 20l-17 24l-17 -24Z", colour, dark(colour, 0.5), 5) + path(f"M{x - 6} 78l6 -8", edge="#ffffff", width=5, opacity=0.8) for x, colour in ((62, "#e8546b"), (178, "#4aa8e0")))
    box = (shadow() + path("M16 4H224L214 144Q212 156 198 156H42Q28 156 26 144Z", gold, ink) + path("M22 8H218V30H22Z", ink, opacity=0.3) + path("M26 130H214", edge=light(gold, 0.5), width=8)
           + path("M34 40H206M36 122H204", edge=dark(gold, 0.22), width=5) + stones + path("M96 22h48v74q-24 18 -48 0Z", "#fff0b0", ink, 6) + disc(120, 56, 9, ink) + path("M120 58v20", edge=ink, width=8))
    crown = path("M72 50L62 2L96 22L120 -6L144 22L178 2L168 50Z", "#ffe27a", ink, 6) + disc(62, 6, 8, "#e8546b", ink, 4) + disc(120, 6, 9, "#e8546b", ink, 4) + disc(178, 6, 8, "#e8546b", ink, 4)
    lid = (f'<g transform="translate(0 8)">{crown}</g>' + path("M6 124V96Q8 50 62 50H178Q232 50 234 96V124Z", light(gold, 0.16), ink) + path("M24 94Q28 66 62 66H116", edge="#ffffff", width=8, opacity=0.6)
           + path("M6 102H234V124H6Z", gold, ink, 6) + "".join(disc(x, 113, 5, "#fff4c8") for x in (30, 62, 94, 146, 178, 210)))
    return box, lid


def basket():
    """Wickerwork under a chequered cloth."""
    straw, ink = "#dca65c", "#7a4a1c"
    weave = "".join(path(f"M{34 + (row % 2) * 12 + i * 25} {44 + row * 27}q12 -12 24 0", edge=dark(straw, 0.32), width=7) for row in range(4) for i in range(6 if row % 2 else 7))
    box = shadow() + path("M18 6H222L206 142Q204 156 190 156H50Q36 156 34 142Z", straw, ink) + weave + path("M18 6H222L220 28H20Z", light(straw, 0.25), ink, 6) + path("M38 144H202", edge=ink, width=5, opacity=0.5)
    cloth, red = "#fffaf0", "#5fae4a"
    checks = "".join(path(f"M{x} {74 if 60 < x < 190 else 84}V122", edge=red, width=11, opacity=0.75) for x in (40, 72, 104, 136, 168, 200)) + path("M18 100H222", edge=red, width=9, opacity=0.6)
    lid = (path("M36 88Q38 18 120 18T204 88", edge=ink, width=24) + path("M36 88Q38 18 120 18T204 88", edge=straw, width=12) + path("M8 120Q4 86 40 78Q70 56 120 60T200 78Q236 86 232 120L212 112L192 126L168 114L144 127L120 114L96 127L72 114L48 126L28 112Z", cloth, ink)
           + checks + path("M8 120Q4 86 40 78Q70 56 120 60T200 78Q236 86 232 120L212 112L192 126L168 114L144 127L120 114L96 127L72 114L48 126L28 112Z", edge=ink) + disc(120, 70, 12, "#ff9ec4", "#a8406a", 5) + disc(120, 70, 4, "#ffd34d"))
    return box, lid


def trunk():
    """It has travelled far."""
    teal, ink, leather = "#3fb0a6", "#155a58", "#a5632f"
    straps = "".join(path(f"M{x} 4h24v150h-24Z", leather, "#5a3018", 5) for x in (48, 168))
    box = (shadow() + path("M18 4H222V140Q222 156 206 156H34Q18 156 18 140Z", teal, ink) + path("M22 8H218V30H22Z", ink, opacity=0.3) + straps
           + f'<g transform="rotate(-8 120 92)">{path("M92 64h56v52h-56Z", "#fff4dc", "#8a6a3c", 4)}{path("M98 108l14 -20l12 12l8 -8l10 16Z", "#6fb04a")}{disc(134, 78, 7, "#ffb43a")}</g>'
           + path("M18 124v16q0 16 16 16h18M222 124v16q0 16 -16 16h-18", edge=GOLD_INK, width=13) + path("M18 124v16q0 16 16 16h18M222 124v16q0 16 -16 16h-18", edge=GOLD, width=6))
    lid = (path("M88 60V44q0 -14 14 -14h36q14 0 14 14v16", edge="#5a3018", width=20) + path("M88 60V44q0 -14 14 -14h36q14 0 14 14v16", edge=leather, width=9)
           + path("M8 124V80Q8 60 30 60H210Q232 60 232 80V124Z", light(teal, 0.12), ink) + path("M24 78H108", edge="#ffffff", width=8, opacity=0.5)
           + "".join(path(f"M{x} 62h24v62h-24Z", leather, "#5a3018", 5) + path(f"M{x - 2} 92h28v20h-28Z", GOLD, GOLD_INK, 5) for x in (48, 168)) + path("M104 92h32v30h-32Z", GOLD, GOLD_INK, 5) + disc(120, 105, 5, GOLD_INK))
    return box, lid


def cake_box():
    """From the confectioner's."""
    pink, ink = "#f58ab0", "#a13a64"
    lace = "M22 8H218V40" + "".join(f"q{-9.8} 16 {-19.6} 0" for _ in range(10)) + "Z"
    box = shadow() + path("M22 4H218V138Q218 156 200 156H40Q22 156 22 138Z", pink, ink) + path(lace, "#fff6fa", ink, 4) + "".join(path(f"M{x} {y}q-12 -14 -12 -4q0 8 12 16q12 -8 12 -16q0 -10 -12 4Z", "#ffd0e0") for x, y in ((58, 88), (120, 78), (182, 88), (88, 124), (152, 124)))
    frill = "M6 104V92Q8 70 34 70H206Q232 70 234 92V104" + "".join("q-11.4 26 -22.8 0" for _ in range(10)) + "Z"
    lid = (path("M66 74Q62 40 96 40Q102 16 126 18Q152 18 152 42Q180 44 176 74Z", "#fff6fa", ink, 6) + path("M84 58q8 -8 16 0M116 34q8 -8 16 0M140 58q8 -8 16 0", edge="#f7b4ca", width=5) + disc(122, 14, 13, "#e8404a", "#7a1c2c", 5) + path("M117 10l3 -4", edge="#ffffff", width=5)
           + path(frill, light(pink, 0.16), ink, 6) + path("M26 84H110", edge="#ffffff", width=8, opacity=0.55))
    return box, lid


def document(width, height, view, shapes):
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="{view}">\n'
            f'<g stroke-linejoin="round" stroke-linecap="round">{shapes}</g>\n</svg>\n')


class Drawing:
    def __init__(self, text):
        self.text = text

    def svg(self):
        return self.text


def pictures(name, draw, icon=None):
    box, lid = draw()
    whole = f'<g transform="translate(0 90)">{box}</g>{lid}'
    result = {f"kit/box_{name}": document(WIDTH, BOX, f"0 0 {WIDTH} {BOX}", box), f"kit/lid_{name}": document(WIDTH, LID, f"0 0 {WIDTH} {LID}", lid),
              f"kit/gift_{name}": document(WIDTH, 260, f"0 0 {WIDTH} 260", whole)}
    if icon:
        result[f"tournaments/gift_{icon}"] = document(80, 80, "-10 0 260 260", whole)
    return {path: lambda text=text: Drawing(text) for path, text in result.items()}


PICTURES = (pictures("blue", hat_box, 2) | pictures("purple", coffer, 5) | pictures("gold", treasure, 1) | pictures("green", basket, 4) | pictures("teal", trunk) | pictures("pink", cake_box))
