"""Windows' paper and frames: one for each kind of event. The corners keep their size, and what lies between them is stretched."""
import math

from iso import dark, light

SIZE, CORNER = 300, 124


class Panel:
    """Painted wood around paper."""

    def __init__(self, wood, paper="#ffefd2", corner=CORNER):
        self.wood, self.paper, self.corner = wood, paper, corner
        self.behind, self.before, self.low = [], [], []

    def both(self, shapes, over=True, low=False):
        """In a left corner and, mirrored, in the right one."""
        (self.low if low else self.before if over else self.behind).append(f'{shapes}<g transform="translate({SIZE} 0) scale(-1 1)">{shapes}</g>')

    def card(self):
        """The same for what is small: without what lies in the corners."""
        return Panel(self.wood, self.paper, 56)

    def headed(self):
        """The same around what would cover the lower corners."""
        self.low = []
        return self

    def svg(self):
        def ring(x, y, right, foot, radius, fill):
            return f'<rect x="{x}" y="{y}" width="{SIZE - x - right}" height="{SIZE - y - foot}" rx="{radius}" fill="{fill}"/>'
        ink = dark(self.wood, 0.62)
        return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{SIZE}" height="{SIZE}" viewBox="0 0 {SIZE} {SIZE}" data-border="{self.corner} {self.corner} {self.corner} {self.corner}">\n'
                f'<defs><linearGradient id="f" x1="0%" y1="0%" x2="0%" y2="100%"><stop offset="0" stop-color="{light(self.wood, 0.16)}"/><stop offset="1" stop-color="{dark(self.wood, 0.12)}"/></linearGradient>'
                f'<linearGradient id="p" x1="0%" y1="0%" x2="0%" y2="100%"><stop offset="0" stop-color="#fffaf0"/><stop offset="1" stop-color="{self.paper}"/></linearGradient></defs>\n'
                f'<rect x="2" y="8" width="{SIZE - 4}" height="{SIZE - 10}" rx="42" fill="#5a2e10" fill-opacity="0.10"/>'
                f'<rect x="4" y="7" width="{SIZE - 8}" height="{SIZE - 12}" rx="40" fill="#5a2e10" fill-opacity="0.16"/>\n'
                + ring(6, 4, 6, 8, 38, ink) + ring(6, 4, 6, 13, 38, "url(#f)") + ring(10, 7, 10, 17, 34, light(self.wood, 0.42))
                + ring(13, 10, 13, 19, 31, self.wood) + ring(18, 15, 18, 22, 27, dark(self.wood, 0.3)) + ring(20, 17, 20, 23, 25, "url(#p)")
                + '\n<g stroke-linejoin="round" stroke-linecap="round">' + "\n".join(self.behind + self.low + self.before) + "</g>\n</svg>\n")


def path(d, fill="none", edge=None, width=2.5, opacity=1):
    stroke = f' stroke="{edge}" stroke-width="{width}"' if edge else ""
    return f'<path d="{d}" fill="{fill}"{stroke}' + (f' opacity="{opacity}"' if opacity < 1 else "") + "/>"


def disc(x, y, r, fill, edge=None, width=2.5):
    return path(f"M{x - r:.1f} {y:.1f}a{r} {r} 0 1 0 {2 * r} 0a{r} {r} 0 1 0 {-2 * r} 0Z", fill, edge, width)


def star(x, y, r, fill, edge=None):
    points = " ".join(f"{x + math.sin(math.pi * i / 5) * r * (0.46 if i % 2 else 1):.1f} {y - math.cos(math.pi * i / 5) * r * (0.46 if i % 2 else 1):.1f}" for i in range(10))
    return path(f"M{points}Z", fill, edge)


def blossom(x, y, r, colour):
    petals = "".join(disc(x + math.cos(a) * r * .62, y + math.sin(a) * r * .62, round(r * .5, 1), colour, dark(colour, 0.45), 2) for a in (math.tau * i / 5 - 1.57 for i in range(5)))
    return petals + disc(x, y, round(r * .36, 1), "#ffd34d", "#a8741c", 1.5)


def leaf(x, y, length, degrees, colour="#6fb04a"):
    return (f'<g transform="translate({x} {y}) rotate({degrees})">' + path(f"M0 0Q{length * .45:.0f} {-length * .36:.0f} {length} 0Q{length * .45:.0f} {length * .36:.0f} 0 0Z", colour, dark(colour, 0.45), 2.5)
            + path(f"M4 0H{length * .75:.0f}", edge=dark(colour, 0.25), width=2) + "</g>")


def sea():
    p = Panel("#3fa9a4", "#dff1ec")
    p.both(path("M22 232q12 -12 24 0t24 0q26 6 52 46H46Q22 274 22 250Z", "#a8dde0", opacity=0.8) + path("M22 248q12 -12 24 0t24 0q14 6 34 29H46Q22 274 22 252Z", "#6cc3d0", opacity=0.85))
    p.before.append(star(46, 252, 21, "#ff9a6a", "#a84a2c") + path("M38 250h.1M54 250h.1M46 262h.1M46 242h.1", edge="#fff0d8", width=4))
    p.before.append(path("M234 264Q226 236 252 232Q280 236 270 264Q252 272 234 264Z", "#fbd9cf", "#a8605c") + path("M252 266V236M243 264Q238 248 246 237M261 264Q266 248 258 237", edge="#d99088", width=2.5))
    return p


def honey():
    p = Panel("#eda52c", "#ffe9b4")
    def cell(x, y, fill):
        return path(f"M{x} {y - 15}l13 7.5v15l-13 7.5l-13 -7.5v-15Z", fill, "#d08a1e", 2.5)
    comb = "".join(cell(x, y, fill) for x, y, fill in ((38, 254, "#f7b733"), (64, 254, "#ffd873"), (90, 254, "#ffe9a8"), (51, 231.5, "#ffd873"), (38, 209, "#ffe9a8")))
    p.both(comb, low=True)
    p.both(path("M20 44Q20 17 46 17H123Q112 20 108 30Q104 42 97 42T86 30Q82 25 76 26Q68 28 66 44Q64 60 55 60T45 44Q42 36 36 38Q32 42 31 54Q28 66 20 62Z", "#ffc23a", "#b9741a") + path("M30 30Q36 23 52 22", edge="#fff0b0", width=4))
    bee = (path("M-6 -8Q-16 -24 -4 -24Q6 -22 2 -8ZM4 -8Q4 -24 14 -22Q22 -16 8 -7Z", "#eaf7ff", "#6a7f92", 2) + path("M-17 0Q-14 -11 0 -11Q16 -11 17 0Q16 11 0 11Q-14 11 -17 0Z", "#ffcf3a", "#6a3f14", 2.5)
           + path("M-6 -10V10M3 -11V11", edge="#5a3018", width=5) + path("M11 -2h.1", edge="#3a2010", width=4))
    p.low.append(f'<g transform="translate(98 264) rotate(-12) scale(0.8)">{bee}</g>')
    return p


def garden():
    p = Panel("#7cb84c", "#eef5cf")
    p.both(path("M22 196Q26 240 60 262Q84 274 120 272", edge="#5c9a38", width=5) + leaf(24, 206, 26, -30) + leaf(30, 232, 30, 20) + leaf(46, 254, 30, -50) + leaf(74, 268, 30, -38, "#86c35a") + leaf(98, 272, 24, -24)
           + blossom(42, 262, 17, "#ff9ec4") + blossom(26, 226, 11, "#ffffff") + blossom(78, 266, 11, "#ffe27a"), low=True)
    p.both(leaf(26, 58, 26, 70) + leaf(40, 28, 30, 12) + leaf(30, 40, 30, 40, "#86c35a") + blossom(32, 30, 12, "#ffffff"))
    return p


def post():
    p = Panel("#5b8fcf", "#e9f0fa")
    stripes = "".join(path(f"M{x} 277h14l8 -9h-14Z", colour) for x, colour in ((46, "#e5533f"), (76, "#fffaf0"), (106, "#e5533f")))
    p.both(stripes + "".join(path(f"M20 {y}v14l-8 8v-14Z", colour) for y, colour in ((228, "#e5533f"), (200, "#fffaf0"))))
    stamp = path("M-20 -24h40v48h-40Z", "#fffaf0", "#8a7a6a", 2.5) + path("M-14 -18h28v36h-28Z", "#8fc3e8") + path("M-14 10Q0 -4 14 8V18H-14Z", "#6fb04a") + path("M-5 8v-10h11v10Z", "#f6d9a8", "#8a4a34", 2) + path("M-8 -2l8 -8l9 8Z", "#d9553f", "#8a3a2c", 2)
    p.low.append(f'<g transform="translate(48 244) rotate(-9)">{stamp}</g>' + path("M58 222q14 6 28 0t26 0M60 232q14 6 28 0t24 0M62 242q14 6 26 0", edge="#7f8fb0", width=2.5, opacity=0.7))
    p.low.append(disc(252, 250, 21, "#d9453a", "#8a2820", 3) + disc(252, 250, 14, "#e8695a") + path("M243 245l9 7l9 -7v12h-18Z", "#fff0d8", "#8a2820", 2))
    return p


def ball():
    p = Panel("#9a6cc8", "#f3e6fa")
    p.both(path("M20 42Q20 17 44 17H124V22Q112 52 84 50Q66 50 56 42Q58 80 42 112Q34 124 20 126Z", "#b03f6a", "#6a1f44") + path("M34 20Q36 70 24 118M58 20Q52 34 56 42M86 20Q76 36 84 48M106 20Q104 34 96 46", edge="#7d2850", width=3)
           + path("M22 100Q32 106 42 102", edge="#ffd34d", width=6) + disc(41, 103, 5, "#ffe27a", "#a8741c", 2))
    p.both(star(42, 252, 17, "#ffd34d", "#a8741c") + star(72, 262, 9, "#ffe9a0", "#a8741c") + star(30, 224, 8, "#ffe9a0", "#a8741c"), low=True)
    return p


def icing():
    p = Panel("#ee8fb2", "#ffe9ee")
    p.both(path("M20 44Q20 17 46 17H124Q116 20 112 34Q108 46 100 46T88 34Q84 26 76 28Q68 32 67 46Q64 60 55 60T44 46Q40 40 34 44Q31 50 30 62Q27 72 20 68Z", "#fffafc", "#c9607f")
           + "".join(path(f"M{x} {y}l{a} {b}", edge=c, width=4.5) for x, y, a, b, c in ((34, 30, 6, 4, "#f2b233"), (52, 36, 2, 7, "#5fb6d6"), (60, 25, 7, -2, "#e8546b"), (80, 23, 6, 3, "#5fae4a"), (100, 30, 5, -5, "#b766c9"))))
    cake = path("M-16 8l4 20h24l4 -20Z", "#f7c06a", "#9a5a28") + path("M-8 10l2 16M0 10v16M8 10l-2 16", edge="#d9923c", width=2.5) + path("M-21 8Q-24 -6 -12 -8Q-10 -20 0 -20T12 -8Q24 -6 21 8Z", "#ff9ec4", "#a8406a") + disc(0, -23, 7, "#e5403f", "#8a2020", 2)
    p.both(f'<g transform="translate(46 246) scale(0.95)">{cake}</g>', low=True)
    return p


def night():
    p = Panel("#5a62b4", "#e6e8fb")
    lamp = path("M0 -30V-16", edge="#5a3a2c", width=3) + path("M-13 -14H13Q24 2 13 18H-13Q-24 2 -13 -14Z", "#f2762c", "#8a3418") + path("M-5 -13Q-11 2 -5 17M5 -13Q11 2 5 17", edge="#ffd76a", width=3) + path("M-10 -15h20M-10 19h20M0 21v10", edge="#8a3418", width=4)
    p.both(path("M26 24Q70 48 124 22", edge="#5a3a2c", width=2.5) + f'<g transform="translate(44 60) scale(0.9)">{lamp}</g>' + f'<g transform="translate(86 58) scale(0.62)">{lamp}</g>')
    p.before.append(path("M48 232a22 22 0 1 0 16 34a18 18 0 0 1 -16 -34Z", "#ffe27a", "#a8741c") + star(76, 244, 7, "#ffd34d") + star(32, 216, 6, "#ffd34d"))
    p.before.append(star(250, 252, 15, "#ffe27a", "#a8741c") + star(222, 264, 7, "#ffd34d") + star(268, 222, 7, "#ffd34d"))
    return p


def winter():
    p = Panel("#7fb3dc", "#e8f3fb")
    p.both(path("M12 50Q8 10 46 8H124Q116 24 100 22Q88 38 74 28Q60 36 50 30Q42 46 34 44Q34 60 22 62Q10 62 12 50Z", "#ffffff", "#8fb2d0") + path("M22 34Q28 18 48 16", edge="#dcebf6", width=4))
    flake = "".join(f'<g transform="rotate({a})">' + path("M0 0V-16M0 -9l-5 -5M0 -9l5 -5", edge="#8fbce0", width=3.5) + "</g>" for a in range(0, 360, 60))
    p.both(path("M20 250Q40 232 66 250Q92 262 124 277H46Q22 274 20 250Z", "#ffffff", "#b4cfe4") + f'<g transform="translate(44 218)">{flake}</g>' + f'<g transform="translate(84 240) scale(0.6)">{flake}</g>')
    return p


def fair():
    p = Panel("#d9604c", "#ffeed0")
    flags = "".join(path(f"M{x} {y}l20 {b}l-6 21Z", colour, dark(colour, 0.45), 2.5) for x, y, b, colour in ((26, 29, 7, "#ffd34d"), (50, 37, 2, "#5b8fcf"), (74, 38, -3, "#fffaf0"), (98, 33, -7, "#5fae4a")))
    p.both(path("M20 24Q70 56 124 22", edge="#6b4a38", width=3) + flags)
    balloon = path("M0 22Q6 40 -2 58", edge="#8a6a58", width=2.5) + path("M-18 -2a18 20 0 1 1 36 0Q14 16 0 22Q-14 16 -18 -2Z", "{c}", "{d}", 3) + path("M-9 -8Q-8 -14 -3 -16", edge="#ffffff", width=4, opacity=0.8)
    def one(x, y, size, colour):
        return f'<g transform="translate({x} {y}) scale({size})">{balloon.format(c=colour, d=dark(colour, 0.45))}</g>'
    p.both(one(40, 220, 0.95, "#e5533f") + one(64, 236, 0.7, "#5b8fcf") + one(30, 248, 0.5, "#ffd34d"), low=True)
    return p


DRESSES = {"plain": lambda: Panel("#cf8f4e"), "sea": sea, "honey": honey, "garden": garden, "post": post, "ball": ball, "icing": icing, "night": night, "winter": winter, "fair": fair}
PICTURES = {f"kit/panels/{name}": draw for name, draw in DRESSES.items()} | {f"kit/panels/{name}_card": lambda draw=draw: draw().card() for name, draw in DRESSES.items()} | {f"kit/panels/{name}_list": lambda draw=DRESSES[name]: draw().headed() for name in ("ball", "fair", "garden", "honey", "icing", "post")}
