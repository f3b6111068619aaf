"""A picture in layers, painted from the sky to the nearest grass, in pixels from its upper left corner."""
import math
import pathlib
import random
import re

from cast import tinted
from iso import INK, Picture, dark, light, mix

CONTENT = pathlib.Path(__file__).resolve().parents[2] / "content"


def _number(value):
    return f"{value:.1f}".removesuffix(".0")


def smooth(points):
    """A line through all of them, without its M."""
    path = ""
    for i in range(len(points) - 1):
        before, a, b, after = points[max(i - 1, 0)], points[i], points[i + 1], points[min(i + 2, len(points) - 1)]
        handles = [a[k] + (b[k] - before[k]) / 6 for k in (0, 1)] + [b[k] - (after[k] - a[k]) / 6 for k in (0, 1)]
        path += "C" + " ".join(map(_number, (*handles, *b)))
    return path


def extent(part):
    """Left, top, right and bottom of a part, or a little more."""
    if part.startswith("<g"):
        x, y, size = (float(value) for value in re.match(r'<g transform="translate\((\S+) (\S+)\).*? scale\(-?([\d.]+)', part).groups())
        return x - 260 * size, y - 460 * size, x + 260 * size, y + 80 * size
    pen = float((re.findall(r'stroke-width="([\d.]+)"', part) or [0])[0])
    x = y = 0.0
    xs, ys = [], []
    for command, text in re.findall(r"([A-Za-z])([^A-Za-z]*)", re.search(r' d="([^"]*)"', part)[1]):
        numbers = [float(value) for value in re.findall(r"-?[\d.]+", text)]
        moves, kind = command.islower(), command.lower()
        count = {"h": 1, "v": 1, "q": 4, "c": 6, "a": 7}.get(kind, 2)
        for i in range(0, len(numbers), count):
            group = numbers[i:i + count]
            if kind == "a":
                reach, group = max(group[:2]), group[5:]
                xs += [x - 2 * reach, x + 2 * reach]
                ys += [y - 2 * reach, y + 2 * reach]
            if kind in "hv":
                group = [group[0], 0 if moves else y] if kind == "h" else [0 if moves else x, group[0]]
            points = [(a + x * moves, b + y * moves) for a, b in zip(group[::2], group[1::2])]
            x, y = points[-1]
            xs += [a for a, _ in points]
            ys += [b for _, b in points]
    return min(xs) - pen, min(ys) - pen, max(xs) + pen, max(ys) + pen


class Front(Picture):
    """The house's things, seen from the front and a little from above."""

    def pixels(self, x, y, z):
        return x * 70, -(y * 68 + z * 26)


class View(Picture):
    """A corner of the house as its camera sees it: everything stands where it is put, the farthest first."""

    def __init__(self, stage, point, place, zoom):
        super().__init__(f"{point} {place}")
        self.corner = (0, 0)  # where the thing stands that is being drawn
        left, top = self.pixels(*point)
        self.place, self.zoom = (place[0] - left * zoom, place[1] - top * zoom), zoom
        self.frame = [(edge - at) / zoom for edge, at in zip((0, 0, stage.width, stage.height), 2 * self.place)]

    def pixels(self, x, y, z):
        left, top = super().pixels(x, y, z)
        return left + self.corner[0], top + self.corner[1]

    def put(self, draw, x, z, *style, turned=False):
        self.corner, self.turned = (0, 0), False
        self.corner, self.turned = self.pixels(x, 0, z), turned
        draw(self, *style)

    def is_seen(self, points):
        xs, ys = zip(*points)
        left, top, right, bottom = self.frame
        return max(xs) > left and min(xs) < right and max(ys) > top and min(ys) < bottom

    def fill(self, path, points, *style, **more):
        if self.is_seen(points):
            super().fill(path, points, *style, **more)

    def stroke(self, points, *style, **more):
        if self.is_seen(points):
            super().stroke(points, *style, **more)


class Stage:
    def __init__(self, seed, width=1334, height=750):
        self.width, self.height = width, height
        self.random = random.Random(seed)
        self.parts, self.gradients, self.corner = [], {}, (0, 0)

    # Paint

    def paint(self, colour):
        """A colour, or a tuple of them for a gradient from top to bottom; "across" or "glow" in front change its way.

        "light" (from the middle) and "shade" (from above) come before stops of their own: place, colour and opacity.
        """
        if isinstance(colour, str):
            return colour
        return f"url(#s{self.gradients.setdefault(colour, len(self.gradients))})"

    def add(self, svg):
        self.parts.append(svg)

    def fill(self, path, colour, edge=None, pen=3, opacity=1):
        style = f' stroke="{edge}" stroke-width="{pen:g}"' if edge else ""
        style += f' opacity="{opacity:g}"' if opacity < 1 else ""
        self.add(f'<path d="{path}" fill="{self.paint(colour)}"{style}/>')

    def line(self, path, colour, width=3, opacity=1):
        faded = f' opacity="{opacity:g}"' if opacity < 1 else ""
        self.add(f'<path d="{path}" fill="none" stroke="{self.paint(colour)}" stroke-width="{width:g}"{faded}/>')

    def disc(self, x, y, radius, colour, edge=None, pen=3, opacity=1, flat=1.0):
        rx, ry = _number(radius), _number(radius * flat)
        self.fill(f"M{_number(x - radius)} {_number(y)}a{rx} {ry} 0 1 0 {_number(2 * radius)} 0a{rx} {ry} 0 1 0 {_number(-2 * radius)} 0Z", colour, edge, pen, opacity)

    def rect(self, x, y, across, down, colour, **style):
        self.fill(f"M{_number(x)} {_number(y)}h{_number(across)}v{_number(down)}h{_number(-across)}Z", colour, **style)

    def place(self, svg, x, y, scale=1.0, flip=False, air=None, turn=0):
        """Puts a figure of the cast, or any other drawing, on its feet here. Air is a colour and how much of it lies between."""
        if air:
            svg = tinted(svg, *air)
        across = -scale if flip else scale
        size = f"{scale:.3g}" if not flip else f"{across:.3g} {scale:.3g}"
        turned = f" rotate({turn})" if turn else ""
        self.add(f'<g transform="translate({_number(x)} {_number(y)}){turned} scale({size})">{svg}</g>')

    def thing(self, draw, x, y, scale=1.0, *style, air=None, flip=False):
        """What tools/house draws."""
        picture = Front(f"{x} {y}")
        draw(picture, *style)
        self.house_picture(picture, x, y, scale, air, flip)

    def view(self, point, place, zoom):
        """A look into the house, in which this point of it lies at this place of the picture."""
        return View(self, point, place, zoom)

    def show(self, view):
        self.house_picture(view, *view.place, view.zoom)

    def house_picture(self, picture, x, y, scale=1.0, air=None, flip=False):
        """Puts a picture of tools/house here, with its gradients."""
        for colours, number in picture.gradients.items():
            way, *stops = colours
            colour = tuple(stops) if way == "down" else ("across", *stops)
            if air:
                colour = tuple(mix(c, *air) if c[0] == "#" else c for c in colour)
            picture.shapes = [shape.replace(f'"url(#g{number})"', f'"{self.paint(colour)}"') for shape in picture.shapes]
        self.place(f'<g stroke-width="1.5">{"".join(picture.shapes)}</g>', x, y, scale, flip, air)

    # The country

    def expanse(self, top, foot, colours):
        """Sky or water: narrow bands where a gradient over so large an area would take twice as long to draw."""
        if self.width * (foot - top) < 250_000:
            self.rect(0, top, self.width, foot - top, colours)
            return
        count = min(96, round((foot - top) / 6))
        for i in range(count):
            at = i / (count - 1) * (len(colours) - 1)
            first = min(int(at), len(colours) - 2)
            y = top + (foot - top) * i / count
            self.rect(0, round(y), self.width, round((foot - top) / count) + 2, mix(colours[first], colours[first + 1], at - first))

    def sky(self, foot, *colours):
        self.expanse(0, foot, colours)

    def glow(self, x, y, radius, colour, strength=0.5):
        """Light around a lamp or the sun."""
        self.disc(x, y, radius, ("glow", colour, strength))

    def sun(self, x, y, radius, colour="#fff3b8", halo="#ffe9a0"):
        self.glow(x, y, radius * 4.5, halo, 0.6)
        self.disc(x, y, radius, colour)

    def stars(self, count, below, colour="#fff6d8"):
        dots = "".join(f"M{self.random.uniform(0, self.width):.0f} {self.random.uniform(0, below):.0f}h.1" for _ in range(count))
        self.line(dots, colour, 2.6, 0.8)

    def cloud(self, x, y, size, colour="#ffffff", shade=None, opacity=0.9):
        """A flat foot and round heads."""
        def heads(grown, lift):
            rim = [(-1.2, -0.02), (-1.0, -0.3), (-0.5, -0.62), (0.2, -0.68), (0.72, -0.4), (1.15, -0.26), (1.2, -0.02)]
            points = [(x + a * size * grown, y - lift + b * size * grown) for a, b in rim]
            path = f"M{_number(points[0][0])} {_number(points[0][1])}"
            for a, b in zip(points, points[1:]):
                r = _number(math.dist(a, b) * 0.56)
                path += f"A{r} {r} 0 0 1 {_number(b[0])} {_number(b[1])}"
            return path + "Z"
        self.fill(heads(1, 0), shade or mix(colour, "#9fb8d8", 0.25), opacity=opacity)
        self.fill(heads(0.86, size * 0.09), colour, opacity=opacity)

    def hill(self, points, *colours, rim=None, edge=None):
        """Land from this line of points down to the picture's foot."""
        ridge = f"M{_number(points[0][0])} {_number(points[0][1])}" + smooth(points)
        self.fill(f"{ridge}V{self.height}H{_number(points[0][0])}Z", colours if len(colours) > 1 else colours[0])
        if edge:
            self.line(ridge, edge, 3)
        if rim:
            lowered = [(x, y + 5) for x, y in points]
            self.line(f"M{_number(lowered[0][0])} {_number(lowered[0][1])}" + smooth(lowered), rim, 4, 0.55)

    def grove(self, x0, x1, y, size, colour, edge=None):
        """Distant trees as one mass with lit crowns."""
        crowns, x = [], x0
        while x < x1:
            r = size * self.random.uniform(0.7, 1.25)
            crowns.append((x, y - r * self.random.uniform(0.85, 1.1), r))
            x += r * 1.15
        def discs(share, dx=0.0, dy=0.0):
            return "".join(f"M{_number(cx + dx * r - r * share)} {_number(cy + dy * r)}a{_number(r * share)} {_number(r * share)} 0 1 0 {_number(2 * r * share)} 0"
                           f"a{_number(r * share)} {_number(r * share)} 0 1 0 {_number(-2 * r * share)} 0Z" for cx, cy, r in crowns)
        first, last = crowns[0][0], crowns[-1][0]
        foot = f"M{_number(first)} {_number(y - size * 0.6)}V{_number(y)}H{_number(last)}V{_number(y - size * 0.6)}Z"
        if edge:
            self.fill(discs(1) + foot, edge, edge, 6)
        self.fill(discs(1) + foot, colour)
        self.fill(discs(0.62, 0.12, -0.22), light(colour, 0.18))

    def leaves(self, x, y, width, height, colour, air=None, clumps=9):
        """A clump of foliage, lit from above."""
        if air:
            colour = mix(colour, *air)
        ring = [(x + math.cos(math.tau * i / clumps) * width * .62, y + math.sin(math.tau * i / clumps) * height * .58, min(width, height) * self.random.uniform(0.42, 0.56))
                for i in range(clumps)]
        def discs(share, dx, dy, kept=lambda cy: True):
            return "".join(f"M{cx + dx * r - r * share:.0f} {cy + dy * r:.0f}a{r * share:.0f} {r * share:.0f} 0 1 0 {2 * r * share:.0f} 0a{r * share:.0f} {r * share:.0f} 0 1 0 {-2 * r * share:.0f} 0Z"
                           for cx, cy, r in ring if kept(cy))
        shade, sunlit = mix(colour, "#1f5a3c", 0.28), mix(colour, "#eaf58a", 0.2)
        self.fill(discs(1, 0, 0), dark(colour, 0.45), dark(colour, 0.45), 6)
        self.disc(x, y, width * .7, shade, flat=height / width)
        self.fill(discs(1, 0, 0), shade)
        self.fill(discs(0.86, 0.04, -0.16), colour)
        self.disc(x, y - height * .1, width * .62, colour, flat=height / width)
        self.fill(discs(0.56, 0.1, -0.36, lambda cy: cy < y - height * .1), sunlit)
        curls = bright = ""
        for _ in range(round(width / 9)):
            a, r = self.random.uniform(0, math.tau), self.random.uniform(0.1, 0.95)
            u, v, size = x + math.cos(a) * r * width * .85, y + math.sin(a) * r * height * .8, self.random.uniform(9, 15)
            curl = f"M{u:.0f} {v:.0f}q{size / 2:.0f} {size * .7:.0f} {size:.0f} 0"
            if v > y - height * .25:
                curls += curl
            else:
                bright += curl
        self.line(curls, shade, 4)
        if bright:
            self.line(bright, mix(colour, "#f4fab0", 0.45), 4)

    def tufts(self, count, x0, x1, y0, y1, colour, size=9):
        """Blades of grass, larger where they are nearer."""
        path = ""
        for _ in range(count):
            x, y = self.random.uniform(x0, x1), self.random.uniform(y0, y1)
            s = size * (0.6 + 0.7 * (y - y0) / max(y1 - y0, 1))
            path += f"M{x:.0f} {y:.0f}q{-s * .2:.1f} {-s * .6:.1f} {-s * .6:.1f} {-s * .9:.1f}m{s * .6:.1f} {s * .9:.1f}q0 {-s * .7:.1f} {s * .1:.1f} {-s * 1.2:.1f}m{-s * .1:.1f} {s * 1.2:.1f}q{s * .2:.1f} {-s * .5:.1f} {s * .7:.1f} {-s * .8:.1f}"
        self.line(path, colour, 2.4)

    def flowers(self, count, x0, x1, y0, y1, colours, size=5):
        """Dots of colour in the grass."""
        heads = {colour: "" for colour in colours}
        hearts = ""
        for number in range(count):
            x, y = self.random.uniform(x0, x1), self.random.uniform(y0, y1)
            s = size * (0.6 + 0.6 * (y - y0) / max(y1 - y0, 1))
            for i in range(5):
                a = math.tau * i / 5 - 1.57
                heads[colours[number % len(colours)]] += f"M{x + math.cos(a) * s * .62:.1f} {y + math.sin(a) * s * .62:.1f}h.1"
            hearts += f"M{x:.1f} {y:.1f}h.1"
        for colour, path in heads.items():
            self.line(path, colour, size * 0.95)
        self.line(hearts, "#ffd34d", size * 0.6)

    # Water

    def water(self, top, *colours):
        self.expanse(top, self.height, colours)

    def ripples(self, count, x0, x1, y0, y1, colour="#ffffff", opacity=0.4):
        """Shorter and closer together towards the far shore."""
        path = ""
        for _ in range(count):
            near = self.random.random()
            x, y, s = self.random.uniform(x0, x1), y0 + (y1 - y0) * near ** 1.5, 12 + 30 * near
            path += f"M{x:.0f} {y:.0f}q{s / 2:.0f} {-2 - 3 * near:.1f} {s:.0f} 0"
        self.line(path, colour, 2.5, opacity)

    def shimmer(self, x, y0, y1, width, colour, opacity=0.6):
        """The sun's or a lamp's way over the water."""
        path, y = "", y0
        while y < y1:
            near = (y - y0) / (y1 - y0)
            half = width * (0.35 + near) * self.random.uniform(0.5, 1) / 2
            path += f"M{x - half + self.random.uniform(-6, 6):.0f} {y:.0f}h{2 * half:.0f}"
            y += 7 + 9 * near
        self.line(path, colour, 4, opacity)

    def reeds(self, x, y, count, height, colour="#5f8f3c", air=None):
        stems = heads = ""
        for i in range(count):
            lean, tall = self.random.uniform(-0.22, 0.22), height * self.random.uniform(0.65, 1.1)
            x0 = x + (i - count / 2) * height * 0.1
            stems += f"M{x0:.0f} {y:.0f}q{lean * tall * .2:.0f} {-tall * .6:.0f} {lean * tall:.0f} {-tall:.0f}"
            if i % 2:
                heads += f"M{x0 + lean * tall:.0f} {-tall + y:.0f}l{-lean * tall * .08:.1f} {tall * .2:.0f}"
        self.line(stems, dark(colour, 0.45), height * 0.07)
        self.line(stems, colour, height * 0.04)
        self.line(heads, "#5a3420", height * 0.12)
        self.line(heads, "#9a6238", height * 0.08)

    # What people have built

    def house(self, x, y, width, height, wall, roof, lit=None, air=None, chimney=True):
        """A cottage from the front, its foot's middle at the point."""
        edge = mix(INK, wall, 0.12)
        if air:
            wall, roof, edge = (mix(c, *air) for c in (wall, roof, edge))
            lit = lit and mix(lit, air[0], air[1] * 0.5)
        w, h = width / 2, height
        pen = max(1.2, width * 0.022)
        if chimney:
            self.fill(f"M{_number(x + w * .42)} {_number(y - h * 1.5)}h{_number(w * .26)}v{_number(h * .5)}h{_number(-w * .26)}Z", dark(roof, 0.15), edge, pen)
        self.fill(f"M{_number(x - w)} {_number(y)}V{_number(y - h)}H{_number(x + w)}V{_number(y)}Z", (light(wall, 0.25), wall), edge, pen)
        self.fill(f"M{_number(x - w * 1.18)} {_number(y - h * .96)}Q{_number(x - w * .7)} {_number(y - h * 1.1)} {_number(x - w * .55)} {_number(y - h * 1.55)}"
                  f"H{_number(x + w * .55)}Q{_number(x + w * .7)} {_number(y - h * 1.1)} {_number(x + w * 1.18)} {_number(y - h * .96)}Z", (light(roof, 0.12), roof), edge, pen)
        glass = lit or "#cfe9f2"
        door = f"M{_number(x - w * .16)} {_number(y)}v{_number(-h * .5)}a{_number(w * .16)} {_number(w * .16)} 0 0 1 {_number(w * .32)} 0v{_number(h * .5)}Z"
        self.fill(door, mix(dark(roof, 0.3), wall, 0.1), edge, pen)
        panes = "".join(f"M{_number(x + side * w * .6 - w * .2)} {_number(y - h * .75)}h{_number(w * .4)}v{_number(h * .38)}h{_number(-w * .4)}Z" for side in (-1, 1))
        self.fill(panes, glass, edge, pen)
        if width > 50:
            bars = "".join(f"M{_number(x + side * w * .6)} {_number(y - h * .75)}v{_number(h * .38)}m{_number(-w * .2)} {_number(-h * .19)}h{_number(w * .4)}" for side in (-1, 1))
            self.line(bars, "#fff8e8" if not lit else mix("#fff8e8", roof, 0.3), pen)
        return x + w * .55, y - h * 1.5

    def folk(self, x, y, height, coat, hair="#6b4226", skin="#f7c59f", arms="up", skirt=False, hat=None):
        """Somebody far off, with arms "up", "down" or one "wave"."""
        ink, h = "#4a2408", height
        pen = max(1.2, h * 0.028)
        self.line(f"M{x - h * .07:.1f} {y - h * .2:.1f}V{y:.1f}m{h * .14:.1f} 0v{-h * .2:.1f}", ink, h * 0.1)
        hands = {"up": ((-1, -0.66), (1, -0.66)), "down": ((-0.8, -0.2), (0.8, -0.2)), "wave": ((-0.8, -0.2), (1.05, -0.62))}[arms]
        reach = "".join(f"M{x + side * h * .12:.1f} {y - h * .44:.1f}L{x + a * h * .3:.1f} {y - h * .05 + b * h:.1f}" for side, (a, b) in zip((-1, 1), hands))
        self.line(reach, ink, h * 0.13)
        self.line(reach, coat, h * 0.08)
        wide = 0.24 if skirt else 0.16
        self.fill(f"M{x - h * .13:.1f} {y - h * .5:.1f}h{h * .26:.1f}L{x + h * wide:.1f} {y - h * .15:.1f}H{x - h * wide:.1f}Z", coat, ink, pen)
        self.disc(x, y - h * .7, h * .21, skin, ink, pen)
        self.fill(f"M{x - h * .22:.1f} {y - h * .68:.1f}a{h * .22:.1f} {h * .24:.1f} 0 0 1 {h * .44:.1f} 0q{-h * .1:.1f} {-h * .12:.1f} {-h * .22:.1f} {-h * .12:.1f}t{-h * .22:.1f} {h * .12:.1f}Z", hat or hair, ink, pen)
        self.line(f"M{x - h * .06:.1f} {y - h * .67:.1f}h.1m{h * .14:.1f} 0h.1", ink, h * 0.055)

    def smoke(self, x, y, size, colour="#ffffff", opacity=0.5):
        for i in range(4):
            self.disc(x + i * i * size * 0.22, y - (i + 0.6) * size * 1.1, size * (0.4 + i * 0.18), colour, opacity=opacity * (1 - i * 0.18))

    def garland(self, x0, y0, x1, y1, sag, colours, kind="flags", size=20, glow=None):
        """Flags or lanterns on a string."""
        def at(t):
            return x0 + (x1 - x0) * t, y0 + (y1 - y0) * t + sag * 4 * t * (1 - t)
        count = max(2, round(math.hypot(x1 - x0, y1 - y0) / size / 1.7))
        self.line(f"M{x0:.0f} {y0:.0f}Q{(x0 + x1) / 2:.0f} {(y0 + y1) / 2 + 2 * sag:.0f} {x1:.0f} {y1:.0f}", "#6b4a38", 2.5)
        for i in range(count):
            x, y = at((i + 0.5) / count)
            colour = colours[i % len(colours)]
            if kind == "flags":
                self.fill(f"M{x - size / 2:.1f} {y:.1f}h{size:.1f}l{-size / 2:.1f} {size * 1.15:.1f}Z", colour, dark(colour, 0.45), 2)
            else:
                if glow:
                    self.glow(x, y + size * .6, size * 2, glow, 0.55)
                self.disc(x, y + size * .62, size * 0.5, colour, dark(colour, 0.5), 2, flat=1.12)
                self.disc(x, y + size * .62, size * 0.22, light(colour, 0.6), flat=1.7)
                self.line(f"M{x - size * .25:.1f} {y + size * .08:.1f}h{size * .5:.1f}m{-size * .5:.1f} {size * 1.1:.1f}h{size * .5:.1f}", "#8a4a28", size * 0.14)

    def lamp_post(self, x, y, height, glow="#ffd87a", strength=0.6):
        self.line(f"M{x} {y}v{-height}", "#4a2f2a", height * 0.07)
        self.line(f"M{x} {y}v{-height}", "#7a5a4a", height * 0.035)
        self.glow(x, y - height * 1.08, height * 0.75, glow, strength)
        self.fill(f"M{x - height * .1:.1f} {y - height:.1f}h{height * .2:.1f}l{height * .05:.1f} {-height * .2:.1f}h{-height * .3:.1f}Z", "#ffeeb0", "#4a2f2a", 2.5)
        self.fill(f"M{x - height * .18:.1f} {y - height * 1.2:.1f}h{height * .36:.1f}l{-height * .18:.1f} {-height * .12:.1f}Z", "#7a4a3a", "#4a2f2a", 2.5)

    # The result

    def cut(self, left, top, width, height):
        """A part of the picture: only what the player sees of a long one is drawn."""
        piece = Stage("", width, height)
        inside = [(part, extent(part)) for part in self.parts]
        piece.parts = [part for part, (x0, y0, x1, y1) in inside if x0 < left + width and x1 > left and y0 < top + height and y1 > top]
        piece.gradients, piece.corner = self.gradients, (left, top)
        return piece

    def svg(self):
        defs = ""
        shapes = "\n".join(self.parts)
        for colours, number in self.gradients.items():
            if f"url(#s{number})" not in shapes:
                continue
            if colours[0] == "glow":
                _, colour, strength = colours
                colours = ("light", (0, colour, strength), (0.45, colour, round(strength * 0.35, 2)), (1, colour, 0))
            if colours[0] in ("light", "shade"):
                tag, way = ("radialGradient", "") if colours[0] == "light" else ("linearGradient", ' x1="0%" y1="0%" x2="0%" y2="100%"')
                defs += (f'<{tag} id="s{number}"{way}>' + "".join(f'<stop offset="{at}" stop-color="{c}" stop-opacity="{share}"/>' for at, c, share in colours[1:])
                         + f"</{tag}>")
                continue
            across = colours[0] == "across"
            stops = colours[1:] if across else colours
            way = 'x2="100%" y2="0%"' if across else 'x2="0%" y2="100%"'
            defs += (f'<linearGradient id="s{number}" x1="0%" y1="0%" {way}>'
                     + "".join(f'<stop offset="{i / max(len(stops) - 1, 1):.2f}" stop-color="{c}"/>' for i, c in enumerate(stops)) + "</linearGradient>")
        return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{self.width}" height="{self.height}" viewBox="{self.corner[0]} {self.corner[1]} {self.width} {self.height}">\n'
                f'<defs>{defs}</defs>\n<g stroke-linejoin="round" stroke-linecap="round">\n{shapes}\n</g>\n</svg>\n')
