#!/usr/bin/env python3
"""Draws the locations: their pictures, layouts and records below content/. Run it after a change; the files are kept."""
import dataclasses
import json
import pathlib
import shutil
import sys
import zlib

sys.dont_write_bytecode = True
import festival
import mansion
import seasons
import theatre
from iso import PIXELS, Picture, on_screen

CONTENT = pathlib.Path(__file__).resolve().parents[2] / "content"
NOTE = "// Made by tools/house/draw.py.\n"
FACING = [30, 45, 0]
STYLES = (1, 2, 3)


def write(path, text):
    file = CONTENT / path
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(text)


def spell(value, indent=""):
    """JSON with every child on a line of its own, and more lines where that is too long."""
    line = json.dumps(value, ensure_ascii=False)
    if len(line) < 170 or not isinstance(value, (dict, list)):
        return line
    inner = indent + "  "
    if isinstance(value, list):
        return "[\n" + ",\n".join(inner + spell(item, inner) for item in value) + f"\n{indent}]"
    return "{\n" + ",\n".join(f'{inner}"{key}": {spell(item, inner)}' for key, item in value.items()) + f"\n{indent}}}"


def write_layout(path, layout):
    write(f"layouts/{path}.json", NOTE + spell(layout) + "\n")


def position(at):
    return [at[0], 0, at[1]]


def paint(thing, art, *style, worn=False):
    picture = Picture(art.removesuffix("_old"), worn, thing.turned)
    thing.draw(picture, *style)
    write(f"art/{art}.svg", picture.svg())
    return picture


def sprite(thing, art, **more):
    fields = {"sprite": art} | ({"order": thing.order} if thing.order else {})
    return {"rotation": FACING, "sprite": fields} | more


def restored(thing, art, **more):
    look = sprite(thing, art, **more)
    if thing.life:
        effect, *place = thing.life
        look["children"] = {effect: {"layout": f"locations/life/{effect}", "position": place}}
    return look


def sorted_by_place(thing):
    return {} if thing.order else {"iso_depth": {"offset": thing.offset} if thing.offset else {}}


def screen_box(thing, pictures):
    """Left, bottom, right and top in the camera's space."""
    right, up = on_screen(*position(thing.at))
    boxes = [picture.bounds() for picture in pictures]
    return (right + min(box[0] for box in boxes) / PIXELS, up - max(box[1] + box[3] for box in boxes) / PIXELS,
            right + max(box[0] + box[2] for box in boxes) / PIXELS, up - min(box[1] for box in boxes) / PIXELS)


def as_rect(box):
    return [round(value, 2) for value in (box[0], box[1], box[2] - box[0], box[3] - box[1])]


class RoomWriter:
    """Each kind of thing answers its children of the room, and its pictures: first that of its task."""

    def __init__(self, place, room):
        self.place, self.room = place, room
        self.at_first = {}  # what is seen before the story has changed anything
        self.boxes = []

    def write(self):
        children = {}
        for thing in self.room.things:
            objects, pictures = getattr(self, thing.kind)(thing)
            children |= objects
            self.boxes.append(screen_box(thing, pictures))
            if thing.kind not in ("fixed", "festive", "season"):
                self.write_icon(thing, pictures[0])
        children["middle"] = {"position": position(self.room.middle)}
        lock = {"location_object": {"state": 0}, "lock_part": {"lock_material": "locked_room"}} if self.room.is_locked else {}
        write_layout(self.layout(), lock | {"children": children | self.room.extra})
        if self.room.hidden_until:
            write_layout(self.layout() + "_closed", {"children": self.at_first})
        if self.room.laziness != "None":
            self.write_box()
        return self.part()

    def layout(self):
        return f"locations/{self.place.name}/{self.room.name}"

    def part(self):
        part = {"prefab": self.layout(), "parent_id": 1, "laziness": self.room.laziness}
        if self.room.hidden_until:
            part |= {"hidden_until_chapter": self.room.hidden_until, "hidden_placeholder": self.layout() + "_closed"}
        return part

    def write_box(self):
        lefts, bottoms, rights, tops = zip(*self.boxes)
        box = as_rect((min(lefts), min(bottoms), max(rights), max(tops)))
        info = dict(zip(("aabb_x", "aabb_y", "aabb_w", "aabb_h"), box))
        write(f"files/ext_config/location_lazy_loading/{self.room.name}.json", json.dumps(info) + "\n")

    def write_icon(self, thing, picture):
        if thing.icon:
            picture = Picture(thing.name)
            thing.icon(picture)
        write(f"art/quests/{self.room.name}_{thing.name}.svg", picture.icon())

    def art(self, thing):
        return f"{self.layout()}/{thing.name}"

    def body(self, thing, behaviour, looks):
        """What can come, go and change. A large flat thing only fades; others bounce."""
        flat = "_flat" if thing.order else ""
        return {"layout": f"locations/kinds/{behaviour}{flat}"} | sorted_by_place(thing) | {"children": looks}

    def see_at_first(self, thing, name, art):
        look = sprite(thing, art)
        look["sprite"]["material"] = "locked_room"
        self.at_first[name] = {"position": position(thing.at)} | sorted_by_place(thing) | look

    def fixed(self, thing):
        return {thing.name: scenery(thing, self.art(thing))}, [paint(thing, self.art(thing))]

    def mess(self, thing, *style, name=None):
        name = name or thing.name
        art = f"{self.layout()}/{name}"
        picture = paint(thing, art, *style, worn=bool(style))
        self.see_at_first(thing, name, art)
        placed = {"position": position(thing.at), "location_object": {}}
        return {name: placed | self.body(thing, "piece", {"pic": sprite(thing, art)})}, [picture]

    def new(self, thing):
        placed = {"position": position(thing.at), "location_object": {"is_enabled": False}}
        body = self.body(thing, "piece", {"pic": restored(thing, self.art(thing))})
        return {thing.name: placed | body}, [paint(thing, self.art(thing))]

    def repair(self, thing):
        art = self.art(thing)
        self.see_at_first(thing, thing.name, art + "_old")
        looks = {"old": sprite(thing, art + "_old"), "new": restored(thing, art, active=False)}
        placed = {"position": position(thing.at), "location_object": {"state": 0}}
        return {thing.name: placed | self.body(thing, "repair", looks)}, [paint(thing, art), paint(thing, art + "_old", worn=True)]

    def decor(self, thing):
        options = [f"decor/{self.room.name}_{thing.name}_{style}" for style in STYLES]
        pictures = [paint(thing, option, style) for option, style in zip(options, STYLES)]
        for option, picture in zip(options, pictures):
            look = restored(thing, option, polygon_collider={"points": picture.silhouette()})
            write_layout(option, self.body(thing, "choice", {"pic": look}))
        placeholder = {
            "position": position(thing.at), "location_object": {"is_enabled": False},
            "decor_placeholder": {"strid": f"locations_{self.place.name}/visual/{self.room.name}/{thing.name}", "prefab_options": options},
            "spatial_data": as_rect(screen_box(thing, pictures)),
            "decor_viewport": {"size": 2, "focus_on_child": True, "position": [0, thing.height, 0]}}
        old, _ = self.mess(thing, 0, name=thing.name + "_old")
        return old | {thing.name: placeholder}, pictures

    def festive(self, thing):
        """A slot, which the thing's art names, for what festivals bring."""
        more = festival.MORE[thing.name]
        options = [f"decor/festive/{thing.name}_{name}" for name in (*festival.SEASONS, *more)]
        pictures = [paint(thing, option, style) for style, option in enumerate(options[:len(festival.SEASONS)], 1)]
        pictures += [paint(dataclasses.replace(thing, draw=draw), option) for draw, option in zip(more.values(), options[len(pictures):])]
        for option, picture in zip(options, pictures):
            look = sprite(thing, option, polygon_collider={"points": picture.silhouette()})
            write_layout(option, self.body(thing, "choice", {"pic": look}))
        placeholder = {
            "position": position(thing.at),
            "decor_placeholder_festive": {"strid": f"locations_{self.place.name}/visual/{self.room.name}/{thing.name}", "slot": thing.art},
            "spatial_data": as_rect(screen_box(thing, pictures)),
            "decor_viewport": {"size": 2, "focus_on_child": True, "position": [0, thing.height, 0]}}
        return {thing.name: placeholder}, pictures

    def season(self, thing):
        """A spot on the ground for what seasons of the battle pass have brought."""
        art = self.art(thing)
        picture = paint(thing, art)
        placeholder = {
            "position": position(thing.at),
            "decor_placeholder_battle_pass": {"strid": f"locations_{self.place.name}/visual/{self.room.name}/{thing.name}"},
            "spatial_data": as_rect(screen_box(thing, [picture])),
            "decor_viewport": {"size": 2, "focus_on_child": True, "position": [0, thing.height, 0]}}
        for prop in seasons.PROPS:  # each comes with its paving
            write_layout(f"decor/seasons/{prop.name}", {"children": {"ground": sprite(thing, art), "prop": {"layout": f"props/seasons/{prop.name}"}}})
        return {thing.name: placeholder}, [picture]


def write_theme(name, things):
    """The whole look of a festival zone; its pieces appear as they are won."""
    children = {}
    for thing in things:
        art = f"decor/festival/{thing.name}"
        picture = paint(thing, art)
        write(f"art/items/festival/{thing.name}.svg", picture.icon())
        viewport = {"size": 2.5, "focus_on_child": True, "position": [0, thing.height, 0]}
        children[thing.name] = {"position": position(thing.at), "decor_viewport": viewport, "layout": "locations/kinds/piece",
                                "iso_depth": {}, "children": {"pic": sprite(thing, art)}}
    write_layout(f"locations/festival/{name}", {"children": children})


def write_displays():
    """Taps go through the things to the square, where another set can be chosen."""
    empty = Picture("square")
    festival.square(empty)
    write("art/decor/event_icons/festival_sqaure/default_decor/theme_icon.svg", empty.icon())
    stand = festival.MAP_STAND
    paint(stand, f"decor/festival/{stand.name}")
    for room, things in festival.DISPLAYS.items():
        for style in (2, 3):
            children = {name: {"position": position(at), "layout": f"decor/{name}_{style}",
                               "decor_viewport": {"size": 2.5, "focus_on_child": True, "position": [0, 0.5, 0]},
                               "children": {"pic": {"polygon_collider": {"enabled": False}}}} for name, at in things.items()}
            if board := children.get("sorting_room_map"):  # its own layout hangs on a wall
                board |= {"layout": "locations/kinds/piece", "iso_depth": {}, "children": {
                    "stand": sprite(stand, f"decor/festival/{stand.name}"), "pic": sprite(stand, f"decor/sorting_room_map_{style}")}}
            write_layout(f"locations/festival/{room}_{style}", {"children": children})


def write_season(thing):
    art = f"decor/seasons/{thing.name}"
    picture = paint(thing, art)
    write(f"art/battle_pass/{thing.name}.svg", picture.icon())
    look = sprite(thing, art, polygon_collider={"points": picture.silhouette()})
    write_layout(f"props/seasons/{thing.name}", {"layout": "locations/kinds/piece", "iso_depth": {}, "children": {"pic": look}})


def scenery(thing, art):
    return {"position": position(thing.at)} | sorted_by_place(thing) | sprite(thing, art)


def write_place(place):
    def art(thing):
        return f"locations/scenery/{thing.art or thing.name}"
    for thing in {art(thing): thing for thing in place.scenery}.values():
        paint(thing, art(thing))
    x, z, width, height = place.view
    bounds = {"soft": [width, height], "hard": [width + 1.5, height + 1.5], "stage": "default"}
    children = {"bounds/default": {"position": position((x, z)), "idle_camera_bounds": bounds},
                "scenery": {"children": {thing.name: scenery(thing, art(thing)) for thing in place.scenery}}}
    children |= {f"points/{point.lower()}": {"position": position(at)} for point, at in place.points.items()}
    visual = f"locations/{place.name}/visual"
    write_layout(visual, {"children": children})
    return place.record | {
        "_name": place.title,
        "prefabs": [{"id": 1, "prefab": visual, "instance_name": "visual(Clone)"}] + [RoomWriter(place, room).write() for room in place.rooms],
        "sprite_binding_indicator": f"visual(Clone)/scenery/{place.scenery[0].name}",
        "cutscene_points": [{"point": point, "path": f"visual(Clone)/points/{point.lower()}"} for point in place.points]}


def lock_parts(place):
    return [{"name": room.name, "uuid": zlib.crc32(f"locations_{place.name}/visual(Clone)/{room.name}".encode())}
            for room in place.rooms if room.is_locked]


def main():
    shutil.rmtree(CONTENT / "art/locations/scenery", ignore_errors=True)
    records = {f"@locations/{place.name}": write_place(place) for place in (mansion.PLACE, theatre.PLACE)}
    records["@locations/rooms_mansion"] = {"class": "ConfLockPartUUIDs", "mapping": lock_parts(mansion.PLACE)}
    for name, things in festival.THEMES.items():
        write_theme(name, things)
    write_displays()
    for thing in seasons.PROPS:
        write_season(thing)
    write("configs/locations.json", NOTE + spell(records) + "\n")


if __name__ == "__main__":
    main()
