"""Draws things as the world's camera sees them: boxes, turned shapes and flat figures, given in world units.

A picture is painted back to front, around the point of the ground on which the thing stands. Everything is drawn as if
it stood against a wall behind it and faced -z; a turned picture faces -x.
"""
import math
import random

PIXELS = 76  # to a unit
ACROSS, DEEP, HIGH = math.sqrt(0.5), math.sqrt(0.125), math.sqrt(0.75)  # on the screen, of a unit of x or z, and of y
INK, LIGHT, DUST = "#43231a", "#fff8e0", "#857a6c"
LINE = 0.012  # an outline's width


def mix(a, b, share):
    channels = (int(a[i:i + 2], 16) * (1 - share) + int(b[i:i + 2], 16) * share for i in (1, 3, 5))
    return "#" + "".join(f"{round(channel):02x}" for channel in channels)


def dark(colour, share=0.2):
    return mix(colour, INK, share)


def light(colour, share=0.2):
    return mix(colour, LIGHT, share)


def steps(first, last, count):
    """So many values at equal distances, both ends included."""
    return [first + (last - first) * i / max(count - 1, 1) for i in range(count)]


def spans(first, last, count, gap=0.0):
    """The stretch cut into so many equal ones."""
    cuts = steps(first, last, count + 1)
    return [(a + gap / 2, b - gap / 2) for a, b in zip(cuts, cuts[1:])]


def around(count, radius, turn=0.0):
    """Points on a circle."""
    return [(radius * math.cos(turn + math.tau * i / count), radius * math.sin(turn + math.tau * i / count))
            for i in range(count)]


def on_screen(x, y, z):
    """In units, y up."""
    return (x - z) * ACROSS, (x + z) * DEEP + y * HIGH


def hull(points):
    def half(ordered):
        chain = []
        for x, y in ordered:
            while len(chain) > 1 and ((chain[-1][0] - chain[-2][0]) * (y - chain[-2][1])
                                      <= (chain[-1][1] - chain[-2][1]) * (x - chain[-2][0]) + 1e-6):
                chain.pop()
            chain.append((x, y))
        return chain[:-1]
    ordered = sorted(set(points))
    return half(ordered) + half(ordered[::-1])


def _number(value):
    return f"{value:.1f}".removesuffix(".0")


def _point(point):
    return f"{_number(point[0])} {_number(point[1])}"


def _outline(points, radius=0.0):
    """A closed path; its corners are rounded by the radius, in pixels."""
    if not radius:
        return "M" + " ".join(map(_point, points)) + "Z"
    path = ""
    for i, corner in enumerate(points):
        def towards(other):
            share = min(0.5, radius / (math.dist(corner, other) or 1))
            return _point([c + (o - c) * share for c, o in zip(corner, other)])
        path += f"{'L' if path else 'M'}{towards(points[i - 1])}Q{_point(corner)} {towards(points[(i + 1) % len(points)])}"
    return path + "Z"


class Plane:
    """Flat figures on a wall, on the floor or facing the camera. A style is `edge` (an outline) and `opacity`."""

    def __init__(self, picture, to_pixels):
        self.picture, self.to_pixels = picture, to_pixels

    def poly(self, points, colour, round=0.0, **style):
        pixels = [self.to_pixels(*point) for point in points]
        self.picture.fill(_outline(pixels, round * PIXELS), pixels, colour, **style)

    def rect(self, u0, u1, v0, v1, colour, **style):
        self.poly([(u0, v0), (u1, v0), (u1, v1), (u0, v1)], colour, **style)

    def arch(self, u0, u1, v0, v1, colour, rise=None, **style):
        """A rectangle with a round top."""
        half = (u1 - u0) / 2
        rise = rise or half
        top = [(u0 + half + half * math.cos(a), v1 - rise + rise * math.sin(a)) for a in steps(0, math.pi, 15)]
        self.poly([(u0, v0), (u1, v0)] + top, colour, **style)

    def oval(self, u, v, ru, rv, colour, **style):
        k = 0.5523
        ring = [(1, 0), (1, k), (k, 1), (0, 1), (-k, 1), (-1, k), (-1, 0), (-1, -k), (-k, -1), (0, -1), (k, -1), (1, -k), (1, 0)]
        pixels = [self.to_pixels(u + a * ru, v + b * rv) for a, b in ring]
        self.picture.fill(f"M{_point(pixels[0])}C{' '.join(map(_point, pixels[1:]))}Z", pixels, colour, **style)

    def disc(self, u, v, radius, colour, **style):
        self.oval(u, v, radius, radius, colour, **style)

    def line(self, points, colour, width=LINE, opacity=1.0, smooth=False):
        self.picture.stroke([self.to_pixels(*point) for point in points], colour, width, opacity, smooth)


class Picture:
    def __init__(self, seed, worn=False, turned=False):
        self.worn = worn  # its colours have faded; what is broken is up to who draws it
        self.turned = turned
        self.random = random.Random(seed)
        self.shapes, self.gradients = [], {}
        self.extent, self.body = [], []  # points of all that is drawn, and of what is solid

    # Where to draw

    def pixels(self, x, y, z):
        right, up = on_screen(z, y, x) if self.turned else on_screen(x, y, z)
        return right * PIXELS, -up * PIXELS

    def front(self, z):
        return Plane(self, lambda x, y: self.pixels(x, y, z))

    def side(self, x):
        return Plane(self, lambda z, y: self.pixels(x, y, z))

    def flat(self, y=0.0):
        return Plane(self, lambda x, z: self.pixels(x, y, z))

    def upright(self, x=0.0, y=0.0, z=0.0):
        """Faces the camera, around this point."""
        left, top = self.pixels(x, y, z)
        return Plane(self, lambda u, v: (left + u * PIXELS, top - v * PIXELS))

    # Paint

    def tone(self, colour):
        return mix(colour, DUST, 0.45) if self.worn else colour

    def paint(self, colour):
        """A colour, or ("across" or "down", colours...) for a gradient."""
        if isinstance(colour, str):
            return self.tone(colour)
        return f"url(#g{self.gradients.setdefault(colour, len(self.gradients))})"

    def fill(self, path, points, colour, edge=True, opacity=1.0):
        style = f'fill="{self.paint(colour)}"'
        if opacity < 1:
            style += f' opacity="{opacity:g}"'
        elif edge:
            ink = dark(colour if isinstance(colour, str) else colour[-1], 0.55) if edge is True else edge
            style += f' stroke="{dark(self.tone(ink), 0.25) if self.worn else ink}"'
        self.shapes.append(f'<path d="{path}" {style}/>')
        self.extent += points
        if opacity == 1:
            self.body += points

    def stroke(self, points, colour, width, opacity=1.0, smooth=False):
        path = "M" + " ".join(map(_point, points))
        if smooth:
            middles = [[(a + b) / 2 for a, b in zip(*pair)] for pair in zip(points[1:-2], points[2:-1])] + [points[-1]]
            path = f"M{_point(points[0])}" + "".join(f"Q{_point(c)} {_point(m)}" for c, m in zip(points[1:], middles))
        faded = f' opacity="{opacity:g}"' if opacity < 1 else ""
        self.shapes.append(f'<path d="{path}" fill="none" stroke="{self.tone(colour)}" '
                           f'stroke-width="{width * PIXELS:.2g}"{faded}/>')
        reach = width * PIXELS / 2
        self.extent += [(x + d, y + d) for x, y in points for d in (-reach, reach)]

    # Solids

    def face(self, corners, colour, round=0.0, **style):
        pixels = [self.pixels(*corner) for corner in corners]
        self.fill(_outline(pixels, round * PIXELS), pixels, colour, **style)

    def rod(self, points, colour, width=0.03, smooth=False):
        pixels = [self.pixels(*point) for point in points]
        self.stroke(pixels, dark(colour, 0.55), width + 2 * LINE, smooth=smooth)
        self.stroke(pixels, colour, width, smooth=smooth)

    def box(self, x0, x1, y0, y1, z0, z1, colour, top=None):
        ink = dark(colour, 0.58)
        self.side(x0).rect(z0, z1, y0, y1, dark(colour, 0.2), edge=ink)
        self.front(z0).rect(x0, x1, y0, y1, colour, edge=ink)
        self.flat(y1).rect(x0, x1, z0, z1, top or light(colour, 0.22), edge=ink)

    def cushion(self, x0, x1, y0, y1, z0, z1, colour, round=0.09):
        corners = hull([self.pixels(x, y, z) for x in (x0, x1) for y in (y0, y1) for z in (z0, z1)])
        path = _outline(corners, round * PIXELS)
        self.fill(path, corners, dark(colour, 0.18), edge=dark(colour, 0.58))
        self.front(z0).rect(x0 + 0.01, x1 - 0.02, y0 + 0.02, y1 - 0.01, colour, round=round, edge=False)
        self.flat(y1 - 0.012).rect(x0 + 0.01, x1 - 0.02, z0, z1 - 0.02, light(colour, 0.22), round=round, edge=False)

    def lathe(self, x, z, profile, colour, top=None):
        """A round thing, by its (radius, height) from the bottom up."""
        rings = [[self.pixels(x + a, y, z + b) for a, b in around(24 if r > 0.12 else 12, r)] for r, y in profile]
        pieces = [hull(lower + upper) for lower, upper in zip(rings, rings[1:])]
        for piece in pieces:
            self.stroke(piece + piece[:1], dark(colour, 0.58), 2 * LINE)
        shading = ("across", dark(colour, 0.22), colour, light(colour, 0.22), colour)
        for piece in pieces:
            self.fill(_outline(piece), piece, shading, edge=False)
        radius, height = profile[-1]
        if radius > 0.03:
            self.flat(height).disc(x, z, radius, top or light(colour, 0.25), edge=dark(colour, 0.5))

    def ball(self, x, y, z, radius, colour):
        plane = self.upright(x, y, z)
        plane.disc(0, 0, radius, colour)
        plane.disc(radius * 0.28, radius * 0.32, radius * 0.35, light(colour, 0.55), edge=False)

    def foliage(self, x, y, z, width, height, colour, clumps=9):
        plane = self.upright(x, y, z)
        size = min(width, height) * min(0.52, 4.4 / clumps)
        rim = [(a * (width - size), b * (height - size), size * self.random.uniform(0.85, 1.1))
               for a, b in around(clumps, 1, self.random.random())]
        for u, v, r in rim:
            plane.disc(u, v, r + LINE, dark(colour, 0.55), edge=False)
        shade, sunlit = mix(colour, "#1f5a3c" if colour[3:5] > colour[1:3] else "#a8401c", 0.33), mix(colour, "#eaf58a", 0.33)
        plane.oval(0, 0, width - size * 0.8, height - size * 0.8, shade, edge=False)
        for u, v, r in rim:
            plane.disc(u, v, r, shade, edge=False)
        plane.oval(0, size * 0.3, (width - size) * 0.9, (height - size) * 0.85, colour, edge=False)
        for u, v, r in rim:
            plane.disc(u * 0.9 + r * 0.06, v * 0.84 + r * 0.3, r * 0.85, colour, edge=False)
        for u, v, r in rim:
            if u / width + 2 * v / height > 0.1:
                plane.disc(u * 0.8 + r * 0.1, v * 0.76 + r * 0.42, r * 0.58, sunlit, edge=False)
        for u, v in around(7, 0.42, 1) if clumps > 9 else []:
            plane.line([(u * width - 0.09, v * height), (u * width, v * height - 0.1), (u * width + 0.09, v * height)], shade, 0.022, smooth=True)

    def shadow(self, x0, x1, z0, z1, round=0.2):
        for grown in (0.14, 0.05):
            self.flat().rect(x0 - grown * 1.6, x1 + grown, z0 - grown, z1 + grown * 0.3, INK, round=round, opacity=0.11)

    def round_shadow(self, x, z, radius):
        for grown in (1.25, 1.05):
            self.flat().disc(x - 0.04, z, radius * grown, INK, opacity=0.11)

    # The result

    def bounds(self):
        """Left, top, width and height in pixels, around the point on which it stands."""
        xs, ys = zip(*self.extent)
        left, top = math.floor(min(xs)) - 2, math.floor(min(ys)) - 2
        return left, top, math.ceil(max(xs)) + 2 - left, math.ceil(max(ys)) + 2 - top

    def silhouette(self):
        """A few points around it, in units."""
        reaches = [max(self.body, key=lambda point: point[0] * a + point[1] * b) for a, b in around(12, 1, 0.1)]
        return [[round(x / PIXELS, 2), round(-y / PIXELS, 2)] for x, y in dict.fromkeys(reaches)]

    def svg(self):
        left, top, width, height = self.bounds()
        pivot = f"{-left / width:.5f} {1 + top / height:.5f}"
        return self._document(width, height, f' data-pivot="{pivot}"', f"translate({-left} {-top})")

    def icon(self, size=160):
        left, top, width, height = self.bounds()
        scale = size / max(width, height)
        place = f"translate({size / 2} {size / 2}) scale({scale:.3f}) translate({-left - width / 2} {-top - height / 2})"
        return self._document(size, size, "", place)

    def _document(self, width, height, attributes, transform):
        gradients = ""
        for (direction, *colours), number in self.gradients.items():
            end = 'x2="100%" y2="0%"' if direction == "across" else 'x2="0%" y2="100%"'
            stops = "".join(f'<stop offset="{at:.2f}" stop-color="{self.tone(colour)}"/>'
                            for at, colour in zip(steps(0, 1, len(colours)), colours))
            gradients += f'<linearGradient id="g{number}" x1="0%" y1="0%" {end}>{stops}</linearGradient>\n'
        return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" '
                f'viewBox="0 0 {width} {height}"{attributes}>\n<defs>{gradients}</defs>\n'
                f'<g transform="{transform}" stroke-width="{LINE * PIXELS:.2g}" stroke-linejoin="round" stroke-linecap="round">\n'
                + "\n".join(self.shapes) + "\n</g>\n</svg>\n")
