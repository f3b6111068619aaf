"""What the puppets are made of: SVG shapes, pictures with a joint, and skeletons that become layouts.

All is drawn in the figure's own pixels: the feet stand at (0, 0), y grows downwards, and the figure looks to the right.
"""
import json
import pathlib
from dataclasses import dataclass, field

CONTENT = pathlib.Path(__file__).resolve().parents[2] / "content"
PIXELS_PER_UNIT = 76
MADE_HERE = "// Made by tools/puppets/draw.py.\n"


def write(path, text):
    file = CONTENT / path
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(text)


def to_json(value, indent=""):
    """What is short, or holds no further records, stays on one line."""
    line = json.dumps(value, ensure_ascii=False)
    if not isinstance(value, dict) or len(line) < 100 or not any(isinstance(v, dict) for v in value.values()):
        return line
    members = [f'{indent}  "{key}": {to_json(item, indent + "  ")}' for key, item in value.items()]
    return "{\n" + ",\n".join(members) + f"\n{indent}}}"


def write_json(path, value):
    write(path + ".json", MADE_HERE + to_json(value) + "\n")


def darker(color, share=0.5):
    """The outline or the shade that goes with a colour: darker, and a little warmer."""
    red, green, blue = (int(color[i:i + 2], 16) for i in (1, 3, 5))
    warmth = (1 - share) * min(red, green, blue) / 255  # what is pale would turn grey
    return "#%02x%02x%02x" % (int(red * (share + 0.05)), int(green * (share - 0.24 * warmth)), int(blue * (share - 0.55 * warmth)))


def paint(fill, outline, opacity):
    text = f'fill="{fill}"' + (f' fill-opacity="{opacity}"' if opacity < 1 else "")
    return text + (f' stroke="{darker(fill)}" stroke-width="{outline}" stroke-linejoin="round"' if outline else "")


def shape(path, fill, outline=4, opacity=1):
    return f'<path d="{path}" {paint(fill, outline, opacity)}/>'


def oval(x, y, rx, ry, fill, outline=0, opacity=1):
    return f'<ellipse cx="{x}" cy="{y}" rx="{rx}" ry="{ry}" {paint(fill, outline, opacity)}/>'


def dot(x, y, radius, fill, outline=0):
    return oval(x, y, radius, radius, fill, outline)


def line(path, color, width=4):
    return (f'<path d="{path}" fill="none" stroke="{color}" stroke-width="{width}" stroke-linecap="round" '
            'stroke-linejoin="round"/>')


def limb(path, color, width, outline=4):
    return line(path, darker(color), width + 2 * outline) + line(path, color, width)


def moved(shapes, x=0, y=0, degrees=0, scale=1):
    return f'<g transform="translate({x} {y}) rotate({degrees}) scale({scale})">{"".join(shapes)}</g>'


def picture(path, box, joint, shapes):
    """Writes what lies within (left, top, right, bottom) as a picture that turns about the joint."""
    left, top, right, bottom = box
    width, height = right - left, bottom - top
    pivot = f"{(joint[0] - left) / width:.4f} {(bottom - joint[1]) / height:.4f}"
    head = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" '
            f'viewBox="0 0 {width} {height}" data-pivot="{pivot}">')
    write(f"art/{path}.svg", "\n".join([head, f'<g transform="translate({-left} {-top})">', *shapes, "</g>", "</svg>\n"]))
    return path


@dataclass
class Bone:
    """Its picture is drawn before those of its children, and those in their order."""
    name: str
    joint: tuple = None  # none: its parent's
    children: list = field(default_factory=list)
    box: tuple = None  # within which its picture lies; none for a bone that never has one
    part: str = None  # what a skin takes it for: "body" or "dress"
    shown: bool = True
    prop: str = None  # a picture below characters/items/ that all figures share

    def walk(self, path="", parent_joint=(0, 0)):
        """Every bone with its path and its joint."""
        joint = self.joint or parent_joint
        yield self, path + self.name, joint
        for child in self.children:
            yield from child.walk(f"{path}{self.name}/", joint)

    def draw(self, folder, drawings):
        """Writes a picture for each bone that the drawings name; answers their paths by bone.

        "boxes" among the drawings gives a picture more room than its bone's own box.
        """
        boxes = drawings.get("boxes", {})
        return {bone.name: picture(f"{folder}/{bone.name}", boxes.get(bone.name, bone.box), joint, drawings[bone.name])
                for bone, _, joint in self.walk() if bone.name in drawings}

    def layout(self, pictures, parent_joint=(0, 0)):
        joint = self.joint or parent_joint
        result = {} if self.shown else {"active": False}
        if joint != parent_joint:
            result["position"] = [round((joint[0] - parent_joint[0]) / PIXELS_PER_UNIT, 3),
                                  round((parent_joint[1] - joint[1]) / PIXELS_PER_UNIT, 3)]
        if self.prop:
            result["sprite"] = {"sprite": f"characters/items/{self.prop}"}
        elif self.box:
            result["sprite"] = {"sprite": pictures[self.name]} if self.name in pictures else {}
        if self.part:
            result["material_manager"] = {"part": self.part}
        if self.children:
            result["children"] = {child.name: child.layout(pictures, joint) for child in self.children}
        return result

    def posed(self, drawings, pose, faces, held=None, parent_joint=(0, 0)):
        """The whole figure as a still one: its drawings, turned about the joints as in a clip."""
        joint = self.joint or parent_joint
        kind, _, variant = self.name.partition("_")
        if kind in faces and pose[kind] != variant or pose.get(self.name) is False:
            return ""
        inside = "".join(drawings.get(self.name, []))
        inside += "".join(child.posed(drawings, pose, faces, held, joint) for child in self.children)
        if held and self.name in held:
            turned = pose["chest"] + pose[f"arm_{self.name[5:]}"] + pose[f"forearm_{self.name[5:]}"]
            inside += moved(held[self.name], *joint, turned)
        change = pose.get(self.name, 0)
        if isinstance(change, tuple):
            return f'<g transform="translate({change[0]} {-change[1]})">{inside}</g>'
        return f'<g transform="rotate({-change} {joint[0]} {joint[1]})">{inside}</g>' if change and not isinstance(change, bool) else inside


def props(kind, names):
    """Things of which a clip shows one at a time, and none at rest."""
    return [Bone(f"{kind}_{name}", prop=name, shown=False) for name in names]


def variants(kind, names, box, at_rest=None):
    """Pictures of which a clip shows one at a time."""
    return [Bone(f"{kind}_{name}", box=box, shown=name == at_rest) for name in names]


def eyes(names, middle, box):
    """Those that are open lie on a bone of their own, which blinks about their middle, until the lids take their place."""
    closed = [name for name in names if name in ("happy", "shut")]
    seeing = [name for name in names if name not in closed]
    return [Bone("gaze", middle, variants("eyes", seeing, box, "open")), *variants("eyes", closed, box), Bone("lids", box=box, shown=False)]
